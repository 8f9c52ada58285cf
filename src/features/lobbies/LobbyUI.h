// The room of the player's lobby: who is there, what they say, what will be played. Whenever the lobby starts
// a game, the room takes the player into it, also while it is closed: the others wait for whoever still looks
// at the last results, or practises meanwhile.
#pragma once

#include "src/client/session/FeatureDialogs.h"
#include "src/features/lobbies/GameParamsView.h"
#include "src/features/lobbies/LobbyPeopleView.h"

namespace Brastel {

class LobbyUI final : public LobbyUIBase {
public:
    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    void Back() override;

    void ResetLastGameId() override { lastGameId.reset(); }
    void GoToGame(const Lobby& lobby, std::shared_ptr<LevelData> levelData) override;

    void OnClickSettings();
    void OnClickStartGame();
    void OnClickShareLink();
    void OnClickFriends();

private:
    DESCRIBED_PRIVATELY(LobbyUI)
    void OnLobbyChanged(std::shared_ptr<Lobby> lobby);
    void OnChooseTab(int index);
    void UpdateUI();
    void GoToList(const char* reason = nullptr);
    void GameStarted();
    void CompleteLevel(const Lobby& lobby, std::shared_ptr<LevelData> levelData);
    bool IsStillPlayed(const std::string& gameId) const;
    Routine StopGame(const std::string& gameId);

    Ref<Label> titleLabel, hostLabel;
    Ref<Object> hostGo, settingsButton, shareButton, startButton, waitingForHostGo, queueGo;
    Ref<GameParamsView> gameParamsView;
    Ref<LobbyPeopleView> peopleView;

    std::shared_ptr<Lobby> prevLobby;       // as it was last; null right after the room opened
    bool leaving = false;                   // the player has decided to go: nothing matters any more
    std::optional<std::string> lastGameId;  // that the room went to; it outlives the room
    RoutineHandle resetting;
};
DESCRIBE_DERIVED(
    LobbyUI, BaseUI, titleLabel, hostLabel, hostGo, settingsButton, shareButton, startButton,
    waitingForHostGo, queueGo, gameParamsView, peopleView, OnChooseTab, OnClickSettings, OnClickStartGame,
    OnClickShareLink, OnClickFriends)

}
