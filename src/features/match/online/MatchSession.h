// What makes a run one of several: the line to the match server, what the server says, the ghosts of the
// others, and the course of each mode from the first record to the result.
//
// It stands beside the game screen, which asks it in each step and frame. What is known of the match stands
// in the current Context: the server sends the whole record at every change. The stages of a match follow the
// record, not single messages, so that none is missed with a line that was cut for a while.
//
// MatchSession.cpp has the line, MatchSessionJoining.cpp the way from the first record to the level,
// MatchSessionMessages.cpp what is said in texts, MatchSessionGhosts.cpp the snapshots and who is watched,
// MatchSessionEvents.cpp what team-mates do to each other's games, MatchSessionEnds.cpp the ends of races,
// MatchSessionRounds.cpp rounds and cups. What the records have in common is in MatchRecord.h.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <string>

#include "src/client/animation/AnimController.h"
#include "src/client/backend/MatchConnection.h"
#include "src/client/render/OnlineGhost.h"
#include "src/features/match/online/EventItemController.h"
#include "src/features/match/online/LobbyGame.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/SecretSkinEventController.h"
#include "src/features/match/online/StageClock.h"
#include "src/shared/level/AudioPreset.h"
#include "src/shared/records/match/GameParams.h"

namespace Brastel {

class GameScreen;
struct LocalRun;
enum class RunEnd;

class MatchSession final : public Component {
public:
    static constexpr int SNAPSHOT_INTERVAL = 3;                                               // steps
    static constexpr int SNAPSHOT_GROUP_COUNT = 20, SNAPSHOT_GROUP_COUNT_TEAM_SURVIVAL = 10;  // in a frame
    static constexpr int SNAPSHOT_BUFFER_SIZE = 8192;
    static constexpr float REVIVE_DISTANCE = 1;  // to a fallen team-mate

    static GameMode Mode();
    // Every mode but a practice of one's own.
    static bool IsOnline();
    bool IsSpectator() const;
    bool IsPlayer() const;  // has a run of one's own in this stage

    // --- What the game screen tells, in the order of a game.

    void Open();        // connects; the level starts once the match does
    void LevelBuilt();  // its game and character are there
    void EnterStage();  // the player has seen the start: does what the match is at
    void RunBegins();
    void Step(float dt);                                 // after each step of the game
    void ShowFrame();                                    // after each frame of it
    void TellRun(const std::shared_ptr<LocalRun>& run);  // the own one has reached the finish
    // Whether a death is the end of a run that can't be begun anew. Then the player watches the others.
    bool IsDeathFinal() const;
    bool CanBeHelped() const;  // by team-mates, for whom the dead wait
    void TellDeath();
    void WatchOthers();
    void Close();
    void ResetState();
    std::shared_ptr<const AudioPreset> PortalMusic() const;  // none without a portal that is open

    // --- The line

    bool IsConnected() const { return connection && connection->IsConnected(); }
    void Reconnect();
    void SendEmoteMessage(const std::string& emote);
    void SendCupSpectateMessage(int division, int playerId);
    void SendGameEventMessage(GameEventType type, Json data = Json::Record());
    float TimerOffset = 0;  // seconds by which the server's clock is ahead
    LobbyGame lobbyGame;

    // --- The others

    bool IsPlayerEnded(int playerId) const;
    bool IsPlayerDead(int playerId) const;
    void UpdateFollowCamera();     // after the next was changed
    int FollowCameraPlayerId = 0;  // whom a spectator watches; 0: nobody, the camera is free
    std::map<int, OnlineGhost> Ghosts;

    void OnStart() override;

    Ref<GameScreen> gameScreen;
    Ref<MatchConnection> connection;

private:
    DESCRIBED_PRIVATELY(MatchSession)

    // Joining
    Routine Join();
    void Cancel();
    static void LeaveJoining();  // for the menu

    // Texts
    void ReceiveMessage(SocketJsonMessageType type, const Json& message);
    template <class Record>
    std::shared_ptr<Record> TakeRecord(std::shared_ptr<Record>& current, const Json& json);
    void ReceivePractice(const Json& message);
    void ReceiveRace(const Json& message);
    void ReceiveTeamRace(const Json& message);
    void ReceiveTeamSurvivalRace(const Json& message);
    void ReceiveRoundsRace(const Json& message);
    void ReceiveCup(const Json& message);
    void ReceiveRun(const Json& message);
    void ReceiveEmote(const Json& message);
    void JoinError(const char* textKey);
    Routine SendRun(std::shared_ptr<LocalRun> run);

    // Snapshots and ghosts
    void AddSnapshot();
    void SendFrame();
    void ReceiveFrame(const std::shared_ptr<const Bytes>& frame);
    OnlineGhost& GetOrCreateOnlineGhost(const Player& player);
    void UpdateGhosts(float dt);
    int GetSpectatedPlayerId() const;
    void DestroyGhosts();
    void FollowOwnCharacter();

    // Events of the game
    void Listen();
    void StopListening();
    Routine RepeatGameEvent(GameEventType type, Json data);
    void ReceiveGameEvent(const Json& message);
    void ProcessGameEvent(const Json& message);
    void ProcessDueEvents(OnlineGhost& ghost);
    void ReviveTeamMates();
    static std::vector<EventType> FindEventItems();
    void InitializeEvents();

    // Stages and ends
    void CheckStage();
    bool HaveAllEnded() const;  // in this round
    void EndStage(RunEnd end, const std::shared_ptr<const AudioPreset>& sound);
    Routine EndRace();
    Routine EndTeamSurvivalRace();
    Routine ShowResults(std::function<void()> open);
    void ApplyRaceResult();
    void EnterRound();
    void PrepareRoundsRaceRound();
    void StartRound();
    void PlayMusicAgain();
    void EndRoundsRaceRound();
    void EnterCupStage();
    void EndCupStage();
    void ShowSpectatedPlayer();
    void ApplyCupResult();
    void RememberCup();

    Ref<AnimController> transitionAnimController;  // covers the change to the results
    Ref<SecretSkinEventController> secretSkinEventController;
    Ref<EventItemController> eventItems;
    std::shared_ptr<const AudioPreset> endCountdownStepAudioPreset, countdownEndedAudioPreset,
        victoryAudioPreset, eliminatedAudioPreset, portalActiveMusicAudioPreset;

    std::unique_ptr<SecretSkinRace> portalRace;

    bool joinError = false;
    bool hasSeenStart = false;  // was there before the match began

    std::array<uint8_t, SNAPSHOT_BUFFER_SIZE> snapshotBuffer{};
    GameStateWriter snapshotWriter{snapshotBuffer};
    OnlineSnapshot snapshot;
    double snapshotTime = 0;  // seconds of play since the game was opened
    int snapshotInterval = 0, snapshotCount = 0;
    GameLogicState toldState{};  // of the own game

    std::vector<std::string> gameEventsReceivedByServer, processedGameEvents;  // by id

    StageClock stageClock;
    bool isDeathTold = false;
    bool cupResultProcessed = false;
    bool isMusicOver = false;  // that of the level; a result has its own
};
DESCRIBE(MatchSession, gameScreen, connection, transitionAnimController, secretSkinEventController,
         eventItems, endCountdownStepAudioPreset, countdownEndedAudioPreset, victoryAudioPreset,
         eliminatedAudioPreset, portalActiveMusicAudioPreset)

}
