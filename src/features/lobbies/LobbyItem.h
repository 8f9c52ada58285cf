// A lobby in the list. A tap joins it.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/social/Lobby.h"

namespace Brastel {

// Initialize has to run before the click handlers are of use, and runs again whenever the row is
// given another lobby.
class LobbyItem final : public Component, public IPoolItem<LobbyInfo> {
public:
    void Initialize(const LobbyInfo& lobbyInfo) override;

    void OnClickJoin();
    void OnClickHostInfo();
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(LobbyItem)
    void DeleteLobby(const LobbyInfo& deleted);

    Ref<Label> nameLabel, hostLabel, gameModeLabel, memberLabel;
    Ref<Image> memberIcon;

    // A copy rather than a reference, so the row does not depend on the list it was filled from.
    // Callbacks that outlast a tap must capture what they need from it.
    LobbyInfo lobbyInfo;
};
DESCRIBE(
    LobbyItem, nameLabel, hostLabel, gameModeLabel, memberLabel, memberIcon, OnClickJoin, OnClickHostInfo,
    OnLongPressTooltip)

}
