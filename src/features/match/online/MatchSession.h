// What makes a run one of several: the line to the match server, what the server says, and the course of each
// mode from the first record to the result.
//
// It stands beside the game screen, which asks it in each step and frame. What is known of the match stands
// in the current Context: the server sends the whole record at every change. The stages of a match follow the
// record, not single messages, so that none is missed with a line that was cut for a while. What the records
// have in common is in MatchRecord.h.
//
// Its parts stand beside it:
//
//     start        from the first record to the level         (MatchStart.h)
//     ghosts       the others, and what moves them            (MatchGhosts.h)
//     snapshots    how the own character moves, for them      (SnapshotSender.h)
//     runs         the own runs, told until they are known    (RunReports.h)
//     spectating   whom the camera follows                    (Spectating.h)
//     teamEvents   what team-mates do to each other's games   (TeamEvents.h)
//     hiddenItems  what events hide in the level              (HiddenItems.h)
//     rounds       rounds races and cups                      (MatchRounds.h)
//     end          how races end                              (RaceEnd.h)
#pragma once

#include <memory>
#include <string>

#include "src/client/backend/MatchConnection.h"
#include "src/features/match/online/LobbyGame.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/StageClock.h"
#include "src/shared/level/AudioPreset.h"
#include "src/shared/records/match/GameParams.h"

namespace Brastel {

class GameScreen;
class HiddenItems;
class MatchGhosts;
class MatchRounds;
class MatchStart;
class RaceEnd;
class RunReports;
class SnapshotSender;
class Spectating;
class TeamEvents;

class MatchSession final : public Component {
public:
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
    void Step(float dt);  // after each step of the game
    void ShowFrame();     // after each frame of it
    // Whether a death is the end of a run that can't be begun anew. Then the player watches the others.
    bool IsDeathFinal() const;
    bool CanBeHelped() const;  // by team-mates, for whom the dead wait
    void Close();
    void ResetState();

    // --- The line

    bool IsConnected() const { return connection && connection->IsConnected(); }
    void SendEmoteMessage(const std::string& emote);
    void SendCupSpectateMessage(int division, int playerId);
    float TimerOffset = 0;  // seconds by which the server's clock is ahead
    LobbyGame lobbyGame;

    void OnStart() override;
    void Update() override;

    Ref<GameScreen> gameScreen;
    Ref<MatchConnection> connection;
    Ref<MatchStart> start;
    Ref<MatchGhosts> ghosts;
    Ref<SnapshotSender> snapshots;
    Ref<RunReports> runs;
    Ref<Spectating> spectating;
    Ref<TeamEvents> teamEvents;
    Ref<HiddenItems> hiddenItems;
    Ref<MatchRounds> rounds;
    Ref<RaceEnd> end;

private:
    DESCRIBED_PRIVATELY(MatchSession)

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
    void CheckStage();

    std::shared_ptr<const AudioPreset> endCountdownStepAudioPreset;
    StageClock stageClock;
};
DESCRIBE(
    MatchSession, gameScreen, connection, start, ghosts, snapshots, runs, spectating, teamEvents, hiddenItems,
    rounds, end, endCountdownStepAudioPreset)

}
