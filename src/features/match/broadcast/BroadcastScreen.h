// Shows a race of two teams to an audience: every racer at once, each in their own picture. It plays
// nothing itself and tells the match server nothing.
//
// Whoever opens it fills the context as for a player of that lobby's race, with the token of a spectator. The
// score of the tournament is kept on this device.
#pragma once

#include <map>

#include "src/client/animation/AnimController.h"
#include "src/client/backend/MatchConnection.h"
#include "src/client/session/Screen.h"
#include "src/features/match/broadcast/RacerView.h"
#include "src/features/match/online/LobbyGame.h"
#include "src/features/match/online/StageClock.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class BroadcastScreen final : public LevelScreen {
public:
    void Open(std::shared_ptr<Brastel::LevelData> levelData) override;
    void Close(
        const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData,
        std::function<void()> callback = nullptr) override;

    void DebugStartLevel();     // without waiting for a race
    void Restart();             // every picture begins anew
    void EndPracticeSession();  // leaves for the menu

    std::shared_ptr<Brastel::LevelData> LevelData;
    bool Running = false;                  // the pictures move
    float TimerOffset = 0;                 // seconds by which the server's clock is ahead
    std::map<int, RacerView> PlayerDatas;  // by player id
    LobbyGame lobbyGame;
    Ref<MatchConnection> connection;

    void OnStart() override;
    void OnDestroy() override { PlayerDatas.clear(); }
    void FixedUpdate() override;
    void Update() override;

private:
    DESCRIBED_PRIVATELY(BroadcastScreen)

    // From the first word of the server to the pictures.
    Routine StartLobbyTeamRace();
    void LobbyTeamRaceCanceled();
    Routine StartLevel(bool animate, bool start);
    Routine LoadTeamRaceLevel();

    void Receive(SocketJsonMessageType type, const Json& message);
    void ReceiveRace(const Json& message);
    void ReceiveFrame(const std::shared_ptr<const Bytes>& frame);

    Routine EndTeamRace();
    void CountTournamentScore();
    void ShutdownGame();

    // Of the program: what lies behind the pictures.
    Ref<Game> game;
    Ref<GameRenderer> gameRenderer;
    Ref<GameCamera> gameCamera;

    Ref<AnimController> transitionAnimController;
    std::shared_ptr<const AudioPreset> endCountdownStepAudioPreset, countdownEndedAudioPreset;

    StageClock stageClock;
    bool leaving = false;
};
DESCRIBE(
    BroadcastScreen, connection, game, gameRenderer, gameCamera, transitionAnimController,
    endCountdownStepAudioPreset, countdownEndedAudioPreset)

}
