// What client and match server tell each other in texts: the record of the match, runs and emotes.
//
// A run is told until the record shows it, or a better one: the server says nothing else to it.
#include "engine/data/JsonBinding.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/online/MatchPages.h"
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

namespace {

// Sorts incoming JSON messages by type and sends the player's runs and emotes. An update puts its
// record into the shared Context through TakeRecord; its handler then compares old and new to see
// what must start afresh, and refreshes the pages that are open. TellRun starts a SendRun routine
// that watches the same Context to learn whether it may stop. Sending thus depends on receiving:
// without new records a run would go out again and again.
constexpr double BEFORE_RUN_IS_REPEATED = 3;  // seconds

// Null while the display isn't open, so each use needs a check. Updates still change the record
// then.
GameUI* Display() { return Dialogs::FindOpen<GameUI>(); }

}

// --- Received ---------------------------------------------------------------------------------------------

void MatchSession::ReceiveMessage(SocketJsonMessageType type, const Json& message) {
    using enum SocketJsonMessageType;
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
            return ReceiveGameEvent(message);
        case GAME_EVENT_ACK:
            // An event may be acknowledged more than once; its id is kept a single time.
            if (!Contains(gameEventsReceivedByServer, message["eventId"].ToText()))
                gameEventsReceivedByServer.push_back(message["eventId"].ToText());
            return;
        case PRACTICE_NOT_FOUND:
        case CUP_NOT_FOUND:
            return JoinError("game_not_found");
        case PRACTICE_MAX_PLAYERS_REACHED:
        case CUP_MAX_PLAYERS_REACHED:
            return JoinError("game_max_participants_error");
        case AUTHOR_CANNOT_PARTICIPATE:
            return JoinError("level_author_cannot_participante");
        default:
            return;  // what only clients say
    }
}

// Puts the new record in the place of the old one, which it gives back. Whoever calls it has read all else of
// the message before: half a message changes nothing.
template <class Record>
std::shared_ptr<Record> MatchSession::TakeRecord(std::shared_ptr<Record>& current, const Json& json) {
    // Both this check and the parsing can throw, and both come before the exchange, so a bad
    // update leaves the old record in place.
    if (json.IsNone()) throw InvalidDataError("an update of the match has no record");
    auto record = FromJson<std::shared_ptr<Record>>(json);
    auto previous = std::exchange(current, std::move(record));
    // The phase is read from the record just put in, so this must follow the exchange. Once true
    // the flag stays true, however many later records show another phase.
    hasSeenStart |= MatchRecord::GetPhase(*Context::Instance()) == MatchPhase::STARTING;
    return previous;
}

void MatchSession::ReceivePractice(const Json& message) {
    Context& context = *Context::Instance();
    // Read before TakeRecord, so that nothing can fail between the new record and the fields that
    // belong to it.
    const bool isSpectator = message["spectator"].ToBool();
    const auto previous = TakeRecord(context.practice, message["practice"]);
    const Practice& practice = *context.practice;
    context.spectator = isSpectator;
    // The own number is looked up by user only with the first record. It is 0 for somebody who
    // isn't among the players.
    if (!previous) {
        const PracticePlayer* own = practice.GetPlayerWithUserId(DataController::Instance().User->id);
        context.playerId = own ? own->playerId : 0;
    }
    // A spectator has no character of his own. It is removed before the camera is set, so that the
    // camera is not left on it.
    if (context.spectator && gameScreen->Character) {
        gameScreen->RemoveCharacter();
        UpdateFollowCamera();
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
    // The old record goes along for comparison and is null at the first update, which the display
    // has to allow for. The local pointer keeps it alive until the handler returns.
    if (Display()) Display()->UpdateRaceUI(*context.race, previous.get());
    if (auto* page = Dialogs::FindOpen<RaceLevelFinishedUIBase>()) page->UpdateRaceUI(*context.race);
    if (auto* page = Dialogs::FindOpen<RacePositionsUIBase>()) page->UpdateRaceUI(*context.race);
}

void MatchSession::ReceiveTeamRace(const Json& message) {
    Context& context = *Context::Instance();
    const bool isSpectator = message["spectator"].ToBool();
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
    // The first record never counts as a change of level, as there is nothing to compare it with.
    // A new version of the same level does count.
    const bool isElsewhere =
        previous && (race.levelId != previous->levelId || race.levelVersion != previous->levelVersion);
    // This comes last, when the display has already taken in the new record.
    if (isElsewhere) gameScreen->ChangeLevel(race.levelId, race.levelVersion);
}

void MatchSession::ReceiveRoundsRace(const Json& message) {
    Context& context = *Context::Instance();
    const bool isSpectator = message["spectator"].ToBool();
    const auto previous = TakeRecord(context.roundsRace, message["race"]);
    const RoundsRace& race = *context.roundsRace;
    context.spectator = isSpectator;
    // A stage is entered at the first record and whenever state or round differs. From round 1 to
    // 2 in the same state it is entered again; an update that changes only times just refreshes
    // the display.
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
        // The offset is the server's time less the local one, in seconds, taken once from the
        // first record. A message time of 10000 against a local 7500 gives 2.5; a local clock that
        // is ahead gives a negative offset. The division is done in double, so the fraction
        // survives.
        TimerOffset = float(double(now - DateTime::Now().ToTimestamp()) / 1000);
        Log::Info("cup started timerOffset=" + std::to_string(TimerOffset));
    }
    RememberCup();
    ApplyCupResult();
    // Whoever has asked to watch needn't wait for the next round.
    const bool isNewStage = !previous || cup.state != previous->state || cup.round != previous->round ||
                            cup.division != previous->division || cup.spectating != previous->spectating;
    // The stage is entered before the display and pages are updated, so they are refreshed on top
    // of the new stage.
    if (isNewStage) EnterStage();
    auto watched = [](const Cup& of) { return of.spectatedPlayer ? of.spectatedPlayer->playerId : 0; };
    // Only a new person is shown: going from player 4 to 9 does it, while 4 again or nobody at all
    // does not.
    if (watched(cup) != 0 && (!previous || watched(*previous) != watched(cup))) ShowSpectatedPlayer();
    if (Display()) Display()->UpdateCupUI(cup, previous.get());
    if (auto* page = Dialogs::FindOpen<CupLevelFinishedUIBase>()) page->UpdateUI();
    if (auto* page = Dialogs::FindOpen<CupPositionsUIBase>()) page->UpdateUI();
}

// The time of somebody else, for who watches him.
void MatchSession::ReceiveRun(const Json& message) {
    auto ghost = Ghosts.find(message["playerId"].ToInt32());
    // A run of somebody without a ghost is dropped, for there is nowhere to keep its time.
    if (ghost != Ghosts.end()) ghost->second.lastRunTime = message["time"].ToInt64();
}

void MatchSession::ReceiveEmote(const Json& message) {
    const int playerId = message["playerId"].ToInt32();
    const std::string& emote = message["emote"].ToText();
    for (std::string_view view :
         {RaceFinishedUIBase::VIEW, TeamRaceFinishedUIBase::VIEW, TeamSurvivalRaceFinishedUIBase::VIEW,
          RoundsRaceRoundFinishedUIBase::VIEW, CupRoundFinishedUIBase::VIEW}) {
        // Pages that were made may be closed by now, hence the second check. The first open page
        // in the list gets the emote; with none open it is lost. A page that was never made gives
        // null here, and the cast leaves it null.
        auto* page = dynamic_cast<EmotesBase*>(Dialogs::FindMade(view));
        if (page && page->IsOpen()) return page->ShowEmote(playerId, emote);
    }
}

// --- Sent -------------------------------------------------------------------------------------------------

void MatchSession::SendEmoteMessage(const std::string& emote) {
    connection->Send(SocketJsonMessageType::EMOTE, Json::Record({{"emote", emote}}));
}

void MatchSession::SendCupSpectateMessage(int division, int playerId) {
    // Nothing changes locally yet. The wish takes effect when a cup record comes back with another
    // spectated player or spectating state.
    connection->Send(SocketJsonMessageType::CUP_SPECTATE,
                     Json::Record({{"division", division}, {"playerId", playerId}}));
}

void MatchSession::TellRun(const std::shared_ptr<LocalRun>& run) {
    if (!IsOnline()) return;
    const Context& context = *Context::Instance();
    // This mode reports its finish as a game event and never reaches SendRun. The id is made from
    // race and player, and the shared run is changed, so its other holders see it too.
    if (Mode() == GameMode::TEAM_SURVIVAL_RACE) {
        run->id = TeamSurvivalRun::GetReplayId(context.teamSurvivalRace->id, context.playerId);
        run->teamSurvivalRaceId = context.teamSurvivalRace->id;
        return SendGameEventMessage(GameEventType::FINISH, Json::Record({{"time", run->time}}));
    }
    if (Mode() == GameMode::RACE || Mode() == GameMode::TEAM_RACE) run->raceId = MatchRecord::GetId(context);
    // The routine goes on by itself after this call returns. Outside the running phase none is
    // started.
    if (MatchRecord::GetPhase(context) == MatchPhase::RUNNING) Run(SendRun(run));
}

namespace {

// 0 in modes without rounds, where it stays the same and so never stops a routine.
int RoundOf(const Context& context) {
    return context.roundsRace ? context.roundsRace->round : context.cup ? context.cup->round : 0;
}

SocketJsonMessageType RunMessageOf(const Context& context) {
    if (!context.cup) return SocketJsonMessageType::RUN;
    return context.cup->state == CupState::QUALIFICATION ? SocketJsonMessageType::CUP_QUALIFICATION_RUN
                                                         : SocketJsonMessageType::CUP_ROUND_RUN;
}

// A qualification run carries just its time. Runs in rounds add the round they belong to, and all
// others their id and lap times.
Json DescribeRun(const LocalRun& run, SocketJsonMessageType type, int round) {
    Json message = Json::Record({{"time", run.time}});
    if (type == SocketJsonMessageType::CUP_QUALIFICATION_RUN) return message;
    if (type == SocketJsonMessageType::CUP_ROUND_RUN || MatchSession::Mode() == GameMode::ROUNDS_RACE) {
        message.Set("round", round);
    } else {
        message.Set("runId", run.id);
        message.Set("lapTimes", ToJson(run.lapTimes));
    }
    return message;
}

}

// The run is taken by value, so the routine holds its own share of it across the waits. Each run
// has its own routine, and several may be under way at once.
Routine MatchSession::SendRun(std::shared_ptr<LocalRun> run) {
    const std::shared_ptr<Context> context = Context::Instance();
    // Round and kind are fixed at the start. A run from round 2 keeps that number however long it
    // waits, and is no longer repeated once round 3 has begun.
    const int round = RoundOf(*context);
    const SocketJsonMessageType type = RunMessageOf(*context);
    // The lambda copies what it captures, including its share of the context, and asks the current
    // record each time it is called.
    auto isWanted = [=] {
        return MatchRecord::GetPhase(*context) == MatchPhase::RUNNING && RoundOf(*context) == round &&
               RunMessageOf(*context) == type;
    };
    while (isWanted()) {
        while (!IsConnected()) co_await NextFrame();
        connection->Send(type, DescribeRun(*run, type, round));
        co_await RealSeconds(BEFORE_RUN_IS_REPEATED);
        // A known time of 0 means the record has none yet. With 42000 known, a run of 42500 or
        // 42000 is finished with, while one of 41000 is sent again after the pause. A slower run
        // therefore stops as soon as a faster one has arrived.
        const int64_t known = MatchRecord::GetOwnTime(*context);
        if (known > 0 && run->time >= known) co_return;
    }
}

}
