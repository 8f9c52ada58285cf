// A member of the player's lobby. The host has buttons in the row: to watch, to play in a team, and to leave.
#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/social/Lobby.h"

namespace Brastel {

class LobbyMemberItem final : public Component, public IPoolItem<LobbyMember> {
public:
    void Initialize(const LobbyMember& member) override;

    void OnClickSelect();
    void OnClickSpectator();
    void OnClickPlayer();
    void OnClickRemove();
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(LobbyMemberItem)

    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel;
    Ref<Object> hostGo, spectatorButton, playerButton, removeButton;

    LobbyMember member;
};
DESCRIBE(
    LobbyMemberItem, playerIconView, skinView, displayNameLabel, clubLabel, hostGo, spectatorButton,
    playerButton, removeButton, OnClickSelect, OnClickSpectator, OnClickPlayer, OnClickRemove,
    OnLongPressTooltip)

}
