// The lobbies that one can join, asked for anew every few seconds while the list is open.
#pragma once

#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/lobbies/LobbyItem.h"

namespace Brastel {

class LobbyListUI final : public LobbyListUIBase {
public:
    static constexpr double REFRESH_INTERVAL = 5;  // seconds of real time

    void Open() override;
    void Back() override;

    void OnCreate() override { lobbyPool.emplace(*lobbyList); }

private:
    DESCRIBED_PRIVATELY(LobbyListUI)
    void OnClickCreate();
    void UpdateUI();
    void StartRefreshing();
    Routine RefreshLobbies();

    Ref<Object> lobbyList, noLobbiesGo, failedGo, spinnerGo;
    Ref<Label> failedLabel;

    std::vector<LobbyInfo> lobbyInfos;
    std::optional<ItemPool<LobbyItem, LobbyInfo>> lobbyPool;
    RoutineHandle refreshing;
};
DESCRIBE_DERIVED(
    LobbyListUI, BaseUI, lobbyList, noLobbiesGo, failedGo, spinnerGo, failedLabel, OnClickCreate,
    StartRefreshing)

}
