/*
 * Links the game screen with the match server: updates from the line become records in the current
 * Context, and the frame loop reads them back to see when a stage is over. OnStart sets the
 * callbacks of the connection and so has to run before Open connects. An update of a mode goes
 * through TakeRecord, which swaps the record and hands back the old one, so that display, pages
 * and stages can react to the difference. ShowFrame ends in CheckStage, which joins the phase of
 * the record with the stage clock and leaves the ending to the part for races or for rounds.
 */
#include "src/features/match/online/MatchSession.h"

#include "engine/data/JsonBinding.h"
#include "engine/object/Runtime.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/match/items/HiddenItems.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchPages.h"
#include "src/features/match/online/MatchRounds.h"
#include "src/features/match/online/MatchStart.h"
#include "src/features/match/online/RaceEnd.h"
#include "src/features/match/online/RunReports.h"
#include "src/features/match/online/SnapshotSender.h"
#include "src/features/match/online/Spectating.h"
#include "src/features/match/online/TeamEvents.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/Practice.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(MatchSession)

namespace {

// Gives null while no display is open, so callers test it before they pass a record on.
GameUI* Display() { return Dialogs::FindOpen<GameUI>(); }

}

GameMode MatchSession::Mode() {
    // Without game parameters the mode counts as PRACTICE, so this may be asked before a match is
    // chosen.
    const auto& params = Context::Instance()->gameParams;
    return params ? params->gameMode : GameMode::PRACTICE;
}

bool MatchSession::IsOnline() {
    // A practice with the origin LOBBY is online, a practice with another origin isn't; the other
    // modes are online whatever their origin.
    return Mode() != GameMode::PRACTICE || Context::Instance()->origin == ContextOrigin::LOBBY;
}

bool MatchSession::IsSpectator() const {
    const Context& context = *Context::Instance();
    // A cup keeps this in its own record and not in context.spectator, which ReceiveCup leaves as
    // it is.
    if (Mode() == GameMode::CUP) return context.cup && context.cup->spectating;
    return context.spectator;
}

bool MatchSession::IsPlayer() const {
    const Context& context = *Context::Instance();
    // In a cup this isn't the opposite of IsSpectator: before the first record both are false. In
    // the other modes exactly one of them is true.
    if (Mode() == GameMode::CUP) return context.cup && context.cup->IsPlaying();
    return !context.spectator;
}

// --- The line ---------------------------------------------------------------------------------------------

void MatchSession::OnStart() {
    // Joining hangs on the first opening alone, so a line that comes back after a cut doesn't join
    // a second time.
    connection->onFirstOpen.Add(this, [this] { start->Run(start->Join()); });
    connection->onMessage.Add(
        this, [this](SocketJsonMessageType type, const Json& message) { ReceiveMessage(type, message); });
    connection->onFrame.Add(
        this, [this](const std::shared_ptr<const Bytes>& frame) { ghosts->Receive(frame); });
    // After a refusal or an ended match a new line would bring nothing more. In other phases a cut
    // line is taken up again, and the next full record makes up for what was missed.
    connection->shouldReconnect = [this] {
        return !start->IsRefused() && MatchRecord::GetPhase(*Context::Instance()) != MatchPhase::ENDED;
    };
}

void MatchSession::Open() {
    const Context& context = *Context::Instance();
    const Analytics::Parameters league{{"league", Session().User->league}};
    if (Mode() == GameMode::RACE) {
        // A race that is over needs no line: its result page opens at once, and neither the log
        // nor the connection below is reached.
        if (context.race && context.race->state == RaceState::ENDED) {
            return Dialogs::Get<RaceFinishedUIBase>().Open(false);
        }
        // Set and saved before the line opens, so the note of a result still to be shown is stored
        // even if the game stops in the middle of the race.
        if (context.origin == ContextOrigin::RANKED) {
            LocalData::Instance().pendingRaceResultVisualisation = true;
            LocalData::Save();
            Analytics::LogEvent(Analytics::EVENT_START_RACE, league);
        }
    } else if (context.origin == ContextOrigin::EVENT) {
        if (Mode() == GameMode::TEAM_SURVIVAL_RACE)
            Analytics::LogEvent(Analytics::EVENT_START_TEAM_SURVIVAL_RACE, league);
        if (Mode() == GameMode::CUP) Analytics::LogEvent(Analytics::EVENT_START_CUP, league);
    }
    connection->Connect(context.webSocketUrl, context.token);
}

// The order counts here. The result is taken first, then the routines stop so that none goes on
// working on a closed match, and only then the line is given up.
void MatchSession::Close() {
    end->TakeResult();
    // The list type is spelled out because its pointers have different types, from which the
    // compiler couldn't deduce a common one.
    for (Component* part : std::initializer_list<Component*>{
             this, start.Get(), end.Get(), rounds.Get(), runs.Get(), teamEvents.Get()}) {
        part->StopRoutines();
    }
    // Has to come before Disconnect, since it still needs the line.
    connection->Send(SocketJsonMessageType::LEAVE);
    connection->Disconnect();
    // The session's own ResetState leaves this part out, so it is reset here, once its routines
    // have stopped.
    end->ResetState();
}

// Clears what belongs to one game, but neither the connection nor the records in the Context. An
// offset of 0 means that both clocks agree; the first record of a cup sets it anew.
void MatchSession::ResetState() {
    teamEvents->ResetState();
    ghosts->DestroyAll();
    hiddenItems->ResetState();
    snapshots->ResetState();
    start->ResetState();
    rounds->ResetState();
    TimerOffset = 0;
    spectating->ResetState();
    stageClock.Reset();
    lobbyGame.Reset();
}

void MatchSession::SendEmoteMessage(const std::string& emote) {
    connection->Send(SocketJsonMessageType::EMOTE, Json::Record({{"emote", emote}}));
}

// Only asks. The view changes in ReceiveCup, once a record names another watched player.
void MatchSession::SendCupSpectateMessage(int division, int playerId) {
    connection->Send(
        SocketJsonMessageType::CUP_SPECTATE, Json::Record({{"division", division}, {"playerId", playerId}}));
}

// --- The course -------------------------------------------------------------------------------------------

void MatchSession::LevelBuilt() {
    // Only somebody who plays in a team has events to tell. Game and character must exist by now,
    // as the listeners are attached to them.
    if (!IsSpectator() && Mode() == GameMode::TEAM_SURVIVAL_RACE) teamEvents->Listen();
    hiddenItems->LevelBuilt();
}

// The level may take longer than the wait for the first round. It asks again once it is built.
void MatchSession::EnterStage() {
    // A call that comes too early is dropped, not remembered. After a refusal no stage may begin,
    // even if the level is there.
    if (!gameScreen->IsLevelBuilt() || start->IsRefused()) return;
    switch (Mode()) {
        case GameMode::ROUNDS_RACE:
            return rounds->EnterRound();
        case GameMode::CUP:
            return rounds->EnterCupStage();
        default:
            return gameScreen->BeginToPlay();
    }
}

void MatchSession::RunBegins() {
    ghosts->CatchUp();
    snapshots->RunBegins();
    teamEvents->RunBegins();
}

void MatchSession::Step(float dt) {
    if (!IsOnline()) return;
    // If the snapshots ask for it, the ghosts catch up before their own step, so that this step
    // already starts from the right place.
    if (snapshots->Step(dt)) ghosts->CatchUp();
    ghosts->Step(dt);
    // Comes after the ghosts have moved, so the distance to a fallen team-mate is measured to
    // where he is now.
    if (Mode() == GameMode::TEAM_SURVIVAL_RACE) teamEvents->ReviveTeamMates();
}

void MatchSession::ShowFrame() {
    if (!IsOnline()) return;
    ghosts->ShowFrame();
    teamEvents->ShowFrame();
    // Comes after ghosts and events have been shown, because it may stop the game in this frame.
    CheckStage();
    if (gameScreen->IsOpen() && Context::Instance()->origin == ContextOrigin::LOBBY) {
        spectating->LetGoOfWhoLeft();
    }
}

// The host may also end a game between two rounds, or while its result is awaited. What is over stays, so
// that everybody sees how it was.
void MatchSession::Update() {
    if (!gameScreen->IsLevelBuilt() || Context::Instance()->origin != ContextOrigin::LOBBY) return;
    const MatchPhase phase = MatchRecord::GetPhase();
    // Outside these two phases the lobby isn't watched, so a finished or canceled match isn't
    // closed under the player's eyes.
    if (phase != MatchPhase::RUNNING && phase != MatchPhase::BETWEEN) return;
    lobbyGame.Watch([this] { gameScreen->EndPracticeSession(); });
}

// Only while the own game runs: whatever ends it here stops it, so nothing ends twice.
void MatchSession::CheckStage() {
    const MatchPhase phase = MatchRecord::GetPhase(*Context::Instance());
    // Tested before clock and mode, so a canceled match ends the same way in each mode. Running is
    // cleared first; otherwise the next frame would cancel again.
    if (phase == MatchPhase::CANCELED) {
        gameScreen->Running = false;
        return start->Cancel();
    }
    // Asked ahead of the switch, so the clock gets the offset and the countdown sound in each
    // mode, even in PRACTICE, where its answer isn't used.
    const bool isOver = stageClock.IsOver(TimerOffset, endCountdownStepAudioPreset);
    switch (Mode()) {
        case GameMode::PRACTICE:
            return;
        case GameMode::RACE:
        case GameMode::TEAM_RACE:
            // The routine runs on the part named end, which is how Close can stop it.
            if (isOver) end->Run(end->EndRace());
            return;
        case GameMode::TEAM_SURVIVAL_RACE:
            if (isOver) end->Run(end->EndTeamSurvivalRace());
            return;
        case GameMode::ROUNDS_RACE:
            // Outside RUNNING the round has been ended already or hasn't begun. Within it one
            // reason is enough: if nobody is still on the way, the round ends although the clock
            // has time left.
            if (phase == MatchPhase::RUNNING && (isOver || rounds->HaveAllEnded()))
                rounds->EndRoundsRaceRound();
            return;
        case GameMode::CUP:
            if (phase == MatchPhase::RUNNING && isOver) rounds->EndCupStage();
            return;
    }
}

bool MatchSession::IsDeathFinal() const {
    return Mode() == GameMode::TEAM_SURVIVAL_RACE || Mode() == GameMode::ROUNDS_RACE;
}

bool MatchSession::CanBeHelped() const {
    // The mode is tested first, so LevelData is only read in a team survival race and has to be
    // there by then.
    return Mode() == GameMode::TEAM_SURVIVAL_RACE && !gameScreen->LevelData->disableRevivePads;
}

// --- What the server says ---------------------------------------------------------------------------------

void MatchSession::ReceiveMessage(SocketJsonMessageType type, const Json& message) {
    using enum SocketJsonMessageType;
    // Practice and cup share their refusals: a full practice and a full cup both end in the same
    // Refuse call.
    switch (type) {
        case PRACTICE_UPDATE:
            return ReceivePractice(message);
        case RACE_UPDATE:
            return ReceiveRace(message);
        case TEAM_RACE_UPDATE:
            return ReceiveTeamRace(message);
        case TEAM_SURVIVAL_RACE_UPDATE:
            return ReceiveTeamSurvivalRace(message);
        case ROUNDS_RACE_UPDATE:
            return ReceiveRoundsRace(message);
        case CUP_UPDATE:
            return ReceiveCup(message);
        case RUN:
        case CUP_ROUND_RUN:
            return ReceiveRun(message);
        case EMOTE:
            return ReceiveEmote(message);
        case GAME_EVENT:
            return teamEvents->Receive(message);
        case GAME_EVENT_ACK:
            return teamEvents->Acknowledge(message["eventId"].ToText());
        case PRACTICE_NOT_FOUND:
        case CUP_NOT_FOUND:
            return start->Refuse("game_not_found");
        case PRACTICE_MAX_PLAYERS_REACHED:
        case CUP_MAX_PLAYERS_REACHED:
            return start->Refuse("game_max_participants_error");
        case AUTHOR_CANNOT_PARTICIPATE:
            return start->Refuse("level_author_cannot_participante");
        default:
            return;  // what only clients say
    }
}

// Puts the new record in the place of the old one, which it gives back. Whoever calls it has read all else of
// the message before: half a message changes nothing.
template <class Record>
std::shared_ptr<Record> MatchSession::TakeRecord(std::shared_ptr<Record>& current, const Json& json) {
    // Thrown before anything is touched, so a message without a record leaves the old one in
    // place.
    if (json.IsNone()) throw InvalidDataError("an update of the match has no record");
    auto record = FromNewerJson<std::shared_ptr<Record>>(json);
    // The new record is fully parsed by now. The old one is null the first time, which callers
    // take as the sign that the match has just come in.
    auto previous = std::exchange(current, std::move(record));
    // Told after the exchange, so that whoever waits for a record finds it in the Context.
    start->RecordHasCome();
    return previous;
}

void MatchSession::ReceivePractice(const Json& message) {
    Context& context = *Context::Instance();
    // Kept in a local until the record is taken, so that flag and record change together or not at
    // all. The race modes below do the same.
    const bool isSpectator = message["spectator"].ToBool();
    const auto previous = TakeRecord(context.practice, message["practice"]);
    const Practice& practice = *context.practice;
    context.spectator = isSpectator;
    // Only the first record settles who the own player is. A user who isn't among the players gets
    // 0.
    if (!previous) {
        const PracticePlayer* own = practice.GetPlayerWithUserId(Session().User->id);
        context.playerId = own ? own->playerId : 0;
    }
    // A player has turned into a spectator during the game. The test for the character keeps later
    // records from doing all this again once it is gone.
    if (context.spectator && gameScreen->Character) {
        gameScreen->RemoveCharacter();
        ghosts->DestroyAll();  // they come again, with more room for what is watched
        spectating->UpdateCamera();
        if (Display()) Display()->UpdateSpectateUI();
    }
    if (Display()) Display()->UpdatePracticeUI(practice, previous.get());
    if (auto* page = Dialogs::FindOpen<PracticePositionsUIBase>()) page->UpdatePracticeUI(practice);
}

void MatchSession::ReceiveRace(const Json& message) {
    Context& context = *Context::Instance();
    const bool isSpectator = message["spectator"].ToBool();
    const auto previous = TakeRecord(context.race, message["race"]);
    context.spectator = isSpectator;
    if (Display()) Display()->UpdateRaceUI(*context.race, previous.get());
    if (auto* page = Dialogs::FindOpen<RaceLevelFinishedUIBase>()) page->UpdateRaceUI(*context.race);
    if (auto* page = Dialogs::FindOpen<RacePositionsUIBase>()) page->UpdateRaceUI(*context.race);
}

void MatchSession::ReceiveTeamRace(const Json& message) {
    Context& context = *Context::Instance();
    const bool isSpectator = message["spectator"].ToBool();
    // The record is called "race" in each of the race modes; only the type of the message tells
    // which kind it is.
    const auto previous = TakeRecord(context.teamRace, message["race"]);
    context.spectator = isSpectator;
    if (Display()) Display()->UpdateTeamRaceUI(*context.teamRace, previous.get());
    if (auto* page = Dialogs::FindOpen<TeamRaceLevelFinishedUIBase>()) page->UpdateRaceUI(*context.teamRace);
    if (auto* page = Dialogs::FindOpen<TeamRacePositionsUIBase>()) page->UpdateRaceUI(*context.teamRace);
}

void MatchSession::ReceiveTeamSurvivalRace(const Json& message) {
    Context& context = *Context::Instance();
    const bool isSpectator = message["spectator"].ToBool();
    const auto previous = TakeRecord(context.teamSurvivalRace, message["race"]);
    const TeamSurvivalRace& race = *context.teamSurvivalRace;
    context.spectator = isSpectator;
    if (Display()) Display()->UpdateTeamSurvivalRaceUI(race, previous.get());
    if (auto* page = Dialogs::FindOpen<TeamSurvivalRacePositionsUIBase>()) page->UpdateUI();
    // A first record is no change of level. After that either part counts: from level 7 version 2
    // to level 7 version 3 is a change, just like going on to level 8.
    const bool isElsewhere =
        previous && (race.levelId != previous->levelId || race.levelVersion != previous->levelVersion);
    // Comes last, so display and page have the new record before the level beneath them changes.
    if (isElsewhere) gameScreen->ChangeLevel(race.levelId, race.levelVersion);
}

void MatchSession::ReceiveRoundsRace(const Json& message) {
    Context& context = *Context::Instance();
    const bool isSpectator = message["spectator"].ToBool();
    const auto previous = TakeRecord(context.roundsRace, message["race"]);
    const RoundsRace& race = *context.roundsRace;
    context.spectator = isSpectator;
    // A change of state or round enters the stage, for instance from round 2 to 3. A record in
    // which only the players differ doesn't, or the round would be entered again at each update.
    if (!previous || race.state != previous->state || race.round != previous->round) EnterStage();
    if (Display()) Display()->UpdateRoundsRaceUI(race, previous.get());
}

void MatchSession::ReceiveCup(const Json& message) {
    Context& context = *Context::Instance();
    const int64_t now = message["time"].ToInt64();
    const auto previous = TakeRecord(context.cup, message["cup"]);
    const Cup& cup = *context.cup;
    if (!previous) {
        context.playerId = cup.playerId;
        // Measured once, with the first record. A server time of 10500 ms against an own time of
        // 9000 ms gives 1.5 seconds. The difference is taken before it becomes a float, which
        // couldn't hold a whole timestamp exactly. The time the message spent on its way isn't
        // allowed for.
        TimerOffset = float(double(now - ServerTime::Steady().ToTimestamp()) / 1000);
        Log::Info("cup started timerOffset=" + std::to_string(TimerOffset));
    }
    // This and the next call run with each record of the cup, not only with a new stage, so both
    // have to bear being repeated.
    rounds->RememberCup();
    rounds->ApplyCupResult();
    // Whoever has asked to watch needn't wait for the next round.
    const bool isNewStage = !previous || cup.state != previous->state || cup.round != previous->round ||
                            cup.division != previous->division || cup.spectating != previous->spectating;
    if (isNewStage) EnterStage();
    // Nobody watched counts as 0, so two records without a watched player compare as equal.
    auto watched = [](const Cup& of) { return of.spectatedPlayer ? of.spectatedPlayer->playerId : 0; };
    // From 0 to 4 or from 4 to 9 the new player is shown. From 4 to 4, or from 4 to 0, the other
    // branch keeps to whom the camera has.
    if (watched(cup) != 0 && (!previous || watched(*previous) != watched(cup))) {
        rounds->ShowSpectatedPlayer();
    } else {
        spectating->KeepCupPlayer();
    }
    if (Display()) Display()->UpdateCupUI(cup, previous.get());
    if (auto* page = Dialogs::FindOpen<CupLevelFinishedUIBase>()) page->UpdateUI();
    if (auto* page = Dialogs::FindOpen<CupPositionsUIBase>()) page->UpdateUI();
}

// The time of somebody else, for whoever watches them.
void MatchSession::ReceiveRun(const Json& message) {
    // Looked up with find, so the time of a player without a ghost is dropped and no empty ghost
    // is made for him.
    auto ghost = ghosts->All.find(message["playerId"].ToInt32());
    if (ghost != ghosts->All.end()) ghost->second.lastRunTime = message["time"].ToInt64();
}

void MatchSession::ReceiveEmote(const Json& message) {
    const int playerId = message["playerId"].ToInt32();
    const std::string& emote = message["emote"].ToText();
    // The first of these pages that is open gets the emote and the search ends; if none is open,
    // the emote is dropped.
    for (std::string_view view :
         {RaceFinishedUIBase::VIEW, TeamRaceFinishedUIBase::VIEW, TeamSurvivalRaceFinishedUIBase::VIEW,
          RoundsRaceRoundFinishedUIBase::VIEW, CupRoundFinishedUIBase::VIEW}) {
        // A page that was never made gives null, and the cast leaves it null, so it is passed over
        // like a closed one.
        auto* page = dynamic_cast<EmotesBase*>(Dialogs::FindMade(view));
        if (page && page->IsOpen()) return page->ShowEmote(playerId, emote);
    }
}

}
