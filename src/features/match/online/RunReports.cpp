/*
 * Reports finished runs of online matches. Tell ties the run to its race and then either hands it
 * to the team events or starts Send, which repeats the message until the record holds a time as
 * good or the match has moved on. The helpers derive the round, the kind of message and its
 * content from the context.
 */
#include "src/features/match/online/RunReports.h"

#include "engine/data/JsonBinding.h"
#include "src/client/session/Context.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/online/TeamEvents.h"
#include "src/shared/records/levels/LocalRun.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"

namespace Brastel {

REGISTER_COMPONENT(RunReports)

namespace {

constexpr double BEFORE_RUN_IS_REPEATED = 3;  // seconds

// Without rounds the answer stays 0, so the comparison of rounds in Send holds for those modes
// too.
int RoundOf(const Context& context) {
    return context.roundsRace ? context.roundsRace->round : context.cup ? context.cup->round : 0;
}

SocketJsonMessageType RunMessageOf(const Context& context) {
    if (!context.cup) return SocketJsonMessageType::RUN;
    return context.cup->state == CupState::QUALIFICATION ? SocketJsonMessageType::CUP_QUALIFICATION_RUN
                                                         : SocketJsonMessageType::CUP_ROUND_RUN;
}

// A qualification run tells its time alone, a run in a round adds the round, and the others add
// their id and lap times.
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

void RunReports::Tell(const std::shared_ptr<LocalRun>& run) {
    if (!MatchSession::IsOnline()) return;
    const Context& context = *Context::Instance();
    if (MatchSession::Mode() == GameMode::TEAM_SURVIVAL_RACE) {
        run->id = TeamSurvivalRun::GetReplayId(context.teamSurvivalRace->id, context.playerId);
        run->teamSurvivalRaceId = context.teamSurvivalRace->id;
        // TeamEvents repeats this event by itself until it is acknowledged, so Send isn't started
        // for it.
        return match->teamEvents->Send(GameEventType::FINISH, Json::Record({{"time", run->time}}));
    }
    if (MatchSession::Mode() == GameMode::RACE || MatchSession::Mode() == GameMode::TEAM_RACE)
        run->raceId = MatchRecord::GetId(context);
    if (MatchRecord::GetPhase(context) == MatchPhase::RUNNING) Run(Send(run));
}

Routine RunReports::Send(std::shared_ptr<LocalRun> run) {
    // The routine holds on to the context in which the run was made. If the current one is
    // replaced meanwhile, the run is still judged by its own match.
    const std::shared_ptr<Context> context = Context::Instance();
    const int round = RoundOf(*context);
    const SocketJsonMessageType type = RunMessageOf(*context);
    // Round and type are those from the start of the routine. A run of round 2 is given up once
    // the record shows round 3, and a qualification run once the cup has left that state.
    auto isWanted = [=] {
        return MatchRecord::GetPhase(*context) == MatchPhase::RUNNING && RoundOf(*context) == round &&
               RunMessageOf(*context) == type;
    };
    while (isWanted()) {
        while (!connection->IsConnected()) co_await NextFrame();
        connection->Send(type, DescribeRun(*run, type, round));
        co_await RealSeconds(BEFORE_RUN_IS_REPEATED);
        const int64_t known = MatchRecord::GetOwnTime(*context);
        // Less time is better. If the record shows 12000, runs of 12000 and 12500 are settled, but
        // one of 11800 is told again. A value of 0 or less settles nothing.
        if (known > 0 && run->time >= known) co_return;
    }
}

}
