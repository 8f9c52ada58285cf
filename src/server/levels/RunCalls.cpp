// Runs: storing them with what they pay, their replays, and the rankings of a level.
#include <algorithm>
#include <cmath>
#include <set>

#include "src/server/Call.h"
#include "src/server/Postponed.h"
#include "src/server/economy/Rewards.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/levels/Runs.h"
#include "src/server/match/Matches.h"
#include "src/server/match/RecordedRun.h"
#include "src/server/players/PlayerLedger.h"
#include "src/server/players/Players.h"
#include "src/server/social/ClubLeagues.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/RunCalls.h"
#include "src/shared/records/levels/RunTags.h"

namespace Brastel {

namespace {

using enum RunServiceResult;

// The longest list GetBotRuns gives for one version of a level. Runs further down are left out.
constexpr int MOST_BOT_RUNS = 1000;

// --- Rankings ---------------------------------------------------------------------------------------------

const Run* GetRun(Call& call, const std::string& runId) {
    const Run* run = call.store.Find<StoredRun>(runId);
    // A hidden run is there for its runner and for admins. All others get the same refusal as for
    // an id that doesn't exist.
    const bool isSeen = run && (!run->shadowRun || run->user.id == call.userId ||
                                call.server.HasRight(call.userId, Right::ADMIN));
    if (!isSeen) throw Refusal(RUN_NOT_FOUND);
    return run;
}

// Goes by the name of the file alone and asks for no stored run. So it also finds the replays that
// AddTeamSurvivalReplay and AddBotRun put under names of the same form.
Bytes GetReplayData(Call& call, const std::string& levelId, int levelVersion, const std::string& runId) {
    std::optional<Bytes> replay = call.store.FindFile(ReplayFile(levelId, levelVersion, runId));
    if (!replay) throw Refusal(RUN_NOT_FOUND);
    return std::move(*replay);
}

// Season 0 marks a run that is the best of no season, so a number below 1 finds nothing.
const Run* GetUserBestSeasonRun(Call& call, const std::string& levelId, int levelVersion, int season) {
    return season < 1 ? nullptr : FindBestRun(call.server, call.userId, levelId, levelVersion, season);
}

const Run* GetUserBestGlobalRun(Call& call, const std::string& levelId, int levelVersion) {
    return FindBestRun(call.server, call.userId, levelId, levelVersion);
}

// The first hundred, and the caller's position in the whole list. Hidden runs are there for admins only.
std::pair<std::vector<Run>, int> ListRuns(
    Call& call, const std::string& level, std::initializer_list<std::string> parts = {}) {
    // The parts are appended with dots: "league", "7", "2", "4" turn the level's own text into
    // that text plus ".league.7.2.4". This has to match the scopes that StoredRun gives its
    // places, parts in the same order, as both the list and the caller's position are looked up by
    // it.
    std::string scope = level;
    for (const std::string& part : parts) scope += "." + part;
    const int most = Constants::LEADERBOARD_ENTRY_COUNT;
    std::vector<Run> runs;
    for (const std::string& id : call.store.List("runs", {.scope = scope, .limit = most}))
        runs.push_back(call.store.Get<StoredRun>(id));
    // Hidden runs are in a list of their own. The first ones of each list are enough, as no more
    // than that many can be among the first of both together. They are sorted by time, then by
    // date, and cut to the usual length.
    if (call.server.HasRight(call.userId, Right::ADMIN)) {
        for (const std::string& id : call.store.List("runs.shadow", {.scope = scope, .limit = most})) {
            runs.push_back(call.store.Get<StoredRun>(id));
        }
        std::ranges::stable_sort(
            runs, {}, [](const Run& run) { return std::pair(run.time, run.date.ticks); });
        if (int(runs.size()) > most) runs.resize(size_t(most));
    }
    int position = POSITION_MISSING;
    // The caller may have several runs on this level: the best ever, the best of a season, one
    // kept for a race. Only one that has a place in exactly this ranking gives a position. Without
    // such a run it stays POSITION_MISSING.
    for (const std::string& id : call.store.List("runs.user", {.scope = call.userId + "." + level})) {
        for (const Place& place : Collection<StoredRun>::GetPlaces(call.store.Get<StoredRun>(id))) {
            if (place.list != "runs" || place.scope != scope) continue;
            position = call.store.Count("runs", {.scope = scope, .after = std::pair(place.value, id)});
        }
    }
    // Positions count only up to this number. If it were 1000, 999 would be told and 1000 would
    // become POSITION_MISSING.
    const int known = call.server.numbers["serverConstants"]["runLeaderboardCacheEntryCount"].ToInt32();
    return {std::move(runs), position < known ? position : POSITION_MISSING};
}

auto GetBestSeasonWorldRuns(Call& call, const std::string& levelId, int levelVersion, int season) {
    return ListRuns(call, LevelVersion(levelId, levelVersion), {std::to_string(season)});
}
auto GetBestSeasonRegionRuns(
    Call& call, const std::string& levelId, int levelVersion, int season, Country country) {
    return ListRuns(
        call, LevelVersion(levelId, levelVersion), {std::to_string(season), std::string(EnumName(country))});
}
auto GetBestGlobalWorldRuns(Call& call, const std::string& levelId, int levelVersion) {
    return ListRuns(call, LevelVersion(levelId, levelVersion));
}
auto GetBestGlobalRegionRuns(Call& call, const std::string& levelId, int levelVersion, Country country) {
    return ListRuns(call, LevelVersion(levelId, levelVersion), {std::string(EnumName(country))});
}
auto GetBestClubLeagueRuns(
    Call& call, const std::string& levelId, int levelVersion, int season, int leagueNum, int group) {
    return ListRuns(
        call, LevelVersion(levelId, levelVersion),
        {"league", std::to_string(season), std::to_string(leagueNum), std::to_string(group)});
}

// --- Team survival ----------------------------------------------------------------------------------------

void RequireTag(const std::string& tag) { Require(Contains(AllRunTags(), tag)); }

// The first run in the player's list that fits is the best, so the order of that list decides. An
// empty tag fits every run. Null when there is none.
const TeamSurvivalRun* FindBestTeamRun(
    Call& call, const std::string& levelId, int levelVersion, const std::string& tag) {
    const std::string scope = LevelVersion(levelId, levelVersion) + "." + call.userId;
    for (const std::string& id : call.store.List("teamSurvivalRuns.user", {.scope = scope})) {
        const TeamSurvivalRun& run = call.store.Get<TeamSurvivalRun>(id);
        if (tag.empty() || run.tag == tag) return &run;
    }
    return nullptr;
}

const TeamSurvivalRun* GetUserBestTagTeamSurvivalRun(
    Call& call, const std::string& levelId, int levelVersion, const std::string& tag) {
    RequireTag(tag);
    return FindBestTeamRun(call, levelId, levelVersion, tag);
}
const TeamSurvivalRun* GetUserBestGlobalTeamSurvivalRun(
    Call& call, const std::string& levelId, int levelVersion) {
    return FindBestTeamRun(call, levelId, levelVersion, "");
}

std::vector<TeamSurvivalRun> GetBestTeamSurvivalRuns(
    Call& call, const std::string& levelId, int levelVersion, const std::string& tag) {
    RequireTag(tag);
    std::vector<TeamSurvivalRun> runs;
    const ListQuery query{
        .scope = LevelVersion(levelId, levelVersion) + "." + tag,
        .limit = Constants::LEADERBOARD_ENTRY_COUNT};
    std::set<std::vector<std::string>> teams;  // an event keeps a run of each that an earlier one has, too
    for (const std::string& id : call.store.List("teamSurvivalRuns", query)) {
        const TeamSurvivalRun& run = call.store.Get<TeamSurvivalRun>(id);
        // The first run of a team in the list stays and later ones are dropped. The limit counts
        // before that, so the answer may be shorter than the limit.
        if (teams.insert(run.userIds).second) runs.push_back(run);
    }
    return runs;
}

// What the reading step hands to AddTeamSurvivalReplay. The race's id is the key of the stored
// team run, the run's id names the replay file of one of its players.
struct TeamSurvivalReplay {
    std::string runId, raceId;
    SentReplay replay;
};

// Has the server but no call, so it can't look at who is sending. Trouble with the replay is
// carried along in its problem field and thrown by AddTeamSurvivalReplay, after the run and the
// sender are known to be right.
TeamSurvivalReplay ReadTeamSurvivalReplay(
    const Server& server, std::string runId, std::string raceId, Bytes replay) {
    return {std::move(runId), std::move(raceId), ReadSentReplay(server, std::move(replay))};
}

TeamSurvivalRun AddTeamSurvivalReplay(Call& call, const TeamSurvivalReplay& sent) {
    const TeamSurvivalRun* run = call.store.Find<TeamSurvivalRun>(sent.raceId);
    if (!run) throw Refusal(RUN_NOT_FOUND);
    const TeamSurvivalRunUser* own = FindBy(run->users, &TeamSurvivalRunUser::id, call.userId);
    // The id must be the one that follows from the race and the caller's own place in it. So
    // players can only send their own replay, not that of a teammate.
    if (!own || sent.runId != TeamSurvivalRun::GetReplayId(sent.raceId, own->playerId))
        throw Refusal(INVALID_REQUEST);
    if (sent.replay.problem) std::rethrow_exception(sent.replay.problem);
    Require(!sent.replay.packed.empty());
    const std::string file = ReplayFile(run->levelId, run->levelVersion, sent.runId);
    // The first replay stays. Sending it again changes nothing and gets the same run as answer.
    if (!call.store.HasFile(file)) call.store.PutFile(file, sent.replay.packed);
    return *run;
}

void DeleteTeamSurvivalRun(Call& call, const std::string& runId) {
    RemoveTeamSurvivalRun(call.server, runId);
}

// --- Medals -----------------------------------------------------------------------------------------------

void KeepMedal(Call& call, const KnownLevel& level, MedalType medal) {
    UserProgressPart& progress = call.store.Edit<UserProgressPart>(call.userId);
    // A reference into the progress: levels and versions that aren't there yet are made on the
    // way.
    MedalType& best =
        progress.levelProgresses[level.id].levelVersionProgresses[std::to_string(level.version)].medalType;
    // A medal only ever rises here. It has to be set before CountMedals, which counts anew from
    // this progress.
    best = std::max(best, medal);
    call.EditUser().medals = CountMedals(progress);
}

// --- Storing ----------------------------------------------------------------------------------------------

// The run, what it paid, the best medal that was paid, and the runner's standing in ranked play.
using RunAnswer = std::tuple<Run, std::vector<Reward>, MedalType, std::optional<UserRankedLevel>, int, int>;

RunAnswer AnswerRun(Call& call, const Run& run, const PaidMedals& paid) {
    const StoredRanked* ranked = call.store.Find<StoredRanked>(call.userId);
    const auto* versions = ranked ? ranked->levels.Find(run.levelId) : nullptr;
    const UserRankedLevel* result = versions ? versions->Find(run.levelVersion) : nullptr;
    // Without a result on this very version of the level there is no standing to tell, even if the
    // player has points from other levels.
    if (!result) return {run, paid.rewards, paid.medal, std::nullopt, 0, POSITION_MISSING};
    // Points are rounded to whole ones for the answer only. In the default rounding mode halves go
    // to the even neighbour: 10.5 gives 10, 11.5 gives 12.
    return {
        run,
        paid.rewards,
        paid.medal,
        *result,
        int(std::nearbyint(ranked->speedPoints)),
        GetRankedPosition(call.server, call.userId)};
}

// Takes only the times from the client. Level, date, name and country come from what the server
// knows. The run is in no ranking and no race yet: AddRun sees to that.
Run MakeRun(
    Call& call, const std::string& runId, const KnownLevel& level, int64_t time,
    const std::vector<int64_t>& lapTimes) {
    Run run{
        .id = runId,
        .levelId = level.id,
        .levelVersion = level.version,
        .time = time,
        .lapTimes = lapTimes,
        .date = call.now};
    // No lap may be longer than the whole run, and there may be no more laps than the level has,
    // or one if it has none. With a time of 60000, laps of 20000, 19000 and 21000 pass on a level
    // with three laps, while a single 61000 doesn't. Their sum isn't compared with the time, and
    // an empty list passes.
    const bool areLapsPossible =
        int(run.lapTimes.size()) <= std::max(level.laps, 1) &&
        std::ranges::all_of(run.lapTimes, [&](int64_t lap) { return lap >= 0 && lap <= run.time; });
    if (run.time < 1 || !areLapsPossible) throw Refusal(INVALID_REQUEST);
    const User& user = call.GetUser();
    run.user.id = user.id;
    run.UpdateUserInfo(user);
    run.country = user.country;
    return run;
}

// A stored run lives as long as one of three things holds it: best of all time, best of a season,
// or a race. Whoever takes one away calls this afterwards, and mustn't use the run any more then.
// AddRun has the same condition for storing a run at all.
void DeleteIfOutdone(Call& call, const Run& run) {
    if (!run.global && run.season == 0 && run.raceId.empty()) DeleteRun(call.server, run.id);
}

// Of all time or of the season. The run that was the best before is forgotten when nothing else keeps it.
void MakeBest(Call& call, Run& run, const Run* old, bool isSeason) {
    if (old) {
        Run& edited = call.store.Edit<StoredRun>(old->id);
        if (isSeason) {
            edited.season = 0;
        } else {
            edited.global = false;
            // Its place in the club league hangs on being the best of all time, so it goes with
            // that. Losing only the season leaves it.
            edited.clubLeagueSeason = 0;
        }
        DeleteIfOutdone(call, edited);
    }
    if (isSeason) {
        run.season = call.server.SeasonNumber();
    } else {
        run.global = true;
    }
}

// The race in which the run says to have been, if the runner was in it. Not every race leaves a result, so it
// gets a record with its first run: all its runs go with that.
std::string FindRaceId(Call& call, const Run& run, const std::string& raceId) {
    // A race that can't be confirmed doesn't refuse the run. It is then treated as one driven
    // outside of races.
    if (raceId.empty()) return "";
    const StoredMatch* stored = call.store.Find<StoredMatch>(raceId);
    const bool isThere = stored && stored->levelId == run.levelId && stored->levelVersion == run.levelVersion;
    if (isThere && Contains(stored->userIds, call.userId)) return raceId;
    if (!call.server.matches->IsRacing(call.userId, raceId, {run.levelId, run.levelVersion})) return "";
    StoredMatch& race = stored ? call.store.Edit<StoredMatch>(raceId)
                               : call.store.Make<StoredMatch>(raceId, {run.levelId, run.levelVersion});
    // The date moves on with each runner who is added. Once the caller is in the list, further
    // runs of that race are found above, without asking whether it is still going on.
    race.date = call.now;
    race.userIds.push_back(call.userId);
    return raceId;
}

// Of each runner's, only the fastest is one of the race.
void KeepFastest(Call& call, Run& run) {
    // The new run isn't stored yet, so it can't meet itself in this list.
    const std::string scope = call.userId + "." + LevelVersion(run.levelId, run.levelVersion);
    for (const std::string& id : call.store.List("runs.user", {.scope = scope})) {
        const Run& other = call.store.Get<StoredRun>(id);
        if (run.raceId.empty() || other.raceId != run.raceId) continue;
        // On equal times the earlier run stays in the race. Once the new one has lost its race,
        // the check above skips all the others.
        if (other.time <= run.time) {
            run.raceId.clear();
        } else {
            // The slower one stays stored if it is still a best run.
            Run& slower = call.store.Edit<StoredRun>(id);
            slower.raceId.clear();
            DeleteIfOutdone(call, slower);
        }
    }
}

// As it was sent. In which rankings it stands is worked out anew, as seasons and leagues may have ended
// since.
struct SentRun {
    std::string id, levelId;
    int levelVersion = 0;
    std::string raceId;
    int64_t time = 0;
    std::vector<int64_t> lapTimes;
    MedalType medalType{};
    SentReplay replay;
    // Shared, as the first pass of AddRun ends with an exception. The validator writes its verdict
    // in here, and the next pass with the same sent run finds it.
    std::shared_ptr<RunToCheck> check = std::make_shared<RunToCheck>();
};

// The unnamed parameters only hold the places of arguments that are sent but dropped.
SentRun ReadRun(
    const Server& server, std::string id, std::string levelId, int levelVersion, int, bool,
    std::string raceId, bool, int64_t time, std::vector<int64_t> lapTimes, MedalType medalType,
    Bytes replay) {
    return {std::move(id), std::move(levelId),  levelVersion, std::move(raceId),
            time,          std::move(lapTimes), medalType,    ReadSentReplay(server, std::move(replay))};
}

// What the validation service says of it, if there is one.
RunState RequireValid(Call& call, const SentRun& sent, const KnownLevel& level) {
    // Without a service runs are taken as they are, and marked as such.
    if (!call.server.checksRuns) return RunState::NOT_VALIDATED;
    RunToCheck& check = *sent.check;
    // The first pass gets this far without a verdict, fills in what the validator needs and gives
    // up. AddRun then starts from the top, so all it has worked out up to here is worked out
    // again. That matters, as other runs may have been stored in the meantime.
    if (!check.state) {
        check.userId = call.userId;
        check.isOfTheGame = level.kind != LevelKind::UPLOADED;
        check.run = {.id = sent.id, .levelId = level.id, .levelVersion = level.version, .time = sent.time};
        check.replay = sent.replay.packed;
        throw Postponed{.run = sent.check};
    }
    // Only a clear no refuses the run. VALIDATION_ERROR is passed on: the run is stored with it,
    // pays nothing yet, and is looked at again later.
    if (*check.state == RunState::INVALID) throw Refusal(INVALID_REQUEST);
    return *check.state;
}

// In the folder of a level's replays also lie those of its author, of teams, under RACE_PLAYER, and of
// recorded runs. Nobody takes their names.
bool IsRunId(const std::string& id) {
    return IsClientId(id) && id != Constants::AUTHOR_RUN_ID && id.find('_') == std::string::npos;
}

// DeleteOneRun notes the id in the ledger of the runner, not of the moderator, so it is found here
// when the runner's client sends the run once more.
bool HasModeratorDeleted(Call& call, const std::string& runId) {
    const PlayerLedger* ledger = call.store.Find<PlayerLedger>(call.userId);
    return ledger && Contains(ledger->deletedRuns, runId);
}

RunAnswer AddRun(Call& call, const SentRun& sent) {
    // Runs of players and recorded runs share the names of replay files, so an id may belong to
    // only one kind. AddBotRun checks the other way round.
    Require(IsRunId(sent.id) && !call.store.Find<BotRun>(sent.id));
    // A client that got no answer sends its run again. If it is stored already, nothing is stored
    // or paid twice, and the answer has no rewards. Another player's id is refused.
    if (const Run* known = call.store.Find<StoredRun>(sent.id)) {
        if (known->user.id != call.userId) throw Refusal(INVALID_REQUEST);
        return AnswerRun(call, *known, {});
    }
    RequireNoBan(call, USER_BANNED);
    const std::optional<KnownLevel> level = FindLevel(call.server, sent.levelId, sent.levelVersion);
    if (!level) throw Refusal(LEVEL_NOT_FOUND);
    Run run = MakeRun(call, sent.id, *level, sent.time, sent.lapTimes);
    if (HasModeratorDeleted(call, sent.id)) {
        KeepMedal(call, *level, std::min(sent.medalType, MedalType::AUTHOR));  // it may be another run's
        return AnswerRun(call, run, {});  // it has no place, so the client stops sending it
    }
    // Without a replay a run can't become a best one and pays nothing. It can still be kept for
    // its race, and its medal still counts in the progress.
    const bool hasReplay = !sent.replay.packed.empty();
    if (hasReplay) RequireHonestRun(call.server, *level, call.userId, run.time, sent.replay);
    if (level->kind == LevelKind::RANKED && IsBannedFromRanked(call.GetUser(), call.now)) {
        throw Refusal(YOU_CANT_PARTICIPATE_IN_RANKED);
    }

    // KeepFastest may take the race away again, so it comes second. Both come before the test of
    // whether the run is kept.
    run.raceId = FindRaceId(call, run, sent.raceId);
    KeepFastest(call, run);
    bool isBest = false;
    if (hasReplay) {
        const int season = call.server.SeasonNumber();
        const Run* best = FindBestRun(call.server, call.userId, level->id, level->version);
        const Run* seasonBest = FindBestRun(call.server, call.userId, level->id, level->version, season);
        // Only a faster run takes over. On equal times the earlier one stays the best.
        isBest = !best || run.time < best->time;
        const bool isSeasonBest = !seasonBest || run.time < seasonBest->time;
        // A best run that the service hasn't seen yet is none: what it reached may not be true.
        const auto isOpen = [](const Run* old) { return old && old->state == RunState::VALIDATION_ERROR; };
        // The service is asked only when it matters: if the run becomes a best one, or if an old
        // best one has no verdict yet. With an unanswered best of 50000, a run of 52000 is checked
        // too and can pay its medal, though it doesn't replace the other.
        if (isBest || isSeasonBest || isOpen(best) || isOpen(seasonBest))
            run.state = RequireValid(call, sent, *level);
        // Copied now, as the first MakeBest changes or deletes stored runs and the pointer may not
        // outlast that. The run is looked up anew by this id.
        const std::string seasonBestId = seasonBest ? seasonBest->id : "";
        if (isBest) MakeBest(call, run, best, false);
        // The same run may have been the best in both, and be gone now.
        if (isSeasonBest) MakeBest(call, run, call.store.Find<StoredRun>(seasonBestId), true);
    }
    // A run that nothing holds isn't stored, but it still gets its medal and an answer.
    const bool isKept = run.global || run.season > 0 || !run.raceId.empty();
    if (isKept) {
        // Before the run is stored, as Make gets a copy: what is set in this one later would be
        // missing there.
        if (isBest) CountInClubLeague(call.server, run);
        call.store.Make<StoredRun>(run.id, {run});
        if (hasReplay)
            call.store.PutFile(ReplayFile(run.levelId, run.levelVersion, run.id), sent.replay.packed);
        if (isBest && level->kind == LevelKind::RANKED) AddRankedResult(call.server, run);
    }

    // The medal that the time itself earns. Only this one is paid. The progress also takes the
    // client's word, up to the author medal, so it may show a better medal than the one paid here.
    const MedalType reached = level->GetMedalType(run.time);
    // The client may know of an earlier run that was never sent.
    KeepMedal(call, *level, std::min(std::max(reached, sent.medalType), MedalType::AUTHOR));
    PaidMedals paid;
    // A run that got no answer pays once it has one.
    if (hasReplay && run.state != RunState::VALIDATION_ERROR)
        paid = PayMedals(call.server, call.userId, *level, reached, call.now);
    return AnswerRun(call, run, paid);
}

std::tuple<std::vector<Reward>, MedalType> CheckRunRewards(
    Call& call, const std::string& levelId, int levelVersion, MedalType medalType) {
    const std::optional<KnownLevel> level = FindLevel(call.server, levelId, levelVersion);
    // A level that doesn't exist gets the same refusal as one that isn't a daily one.
    if (!level || !IsDaily(call.server, level->id, call.now)) throw Refusal(NOT_DAILY_LEVEL);
    const Run* best = FindBestRun(call.server, call.userId, level->id, level->version);
    // Only a best run with a verdict counts, as in AddRun, where unanswered runs pay nothing.
    if (!best || best->state == RunState::VALIDATION_ERROR) throw Refusal(INVALID_REQUEST);
    // The lower of two medals: the one asked for and the one the stored time earns. So asking for
    // too much gets no more than the run is worth.
    const PaidMedals paid = PayMedals(
        call.server, call.userId, *level, std::min(level->GetMedalType(best->time), medalType), call.now);
    return {paid.rewards, paid.medal};
}

Run& EditRun(Call& call, const std::string& runId) {
    if (!call.store.Find<StoredRun>(runId)) throw Refusal(RUN_NOT_FOUND);
    return call.store.Edit<StoredRun>(runId);
}

void SetShadowRun(Call& call, const std::string& runId, bool isShadow) {
    Run& run = EditRun(call, runId);
    run.shadowRun = isShadow;
    // The date is that of the hiding, and goes when the run is shown again.
    run.shadowDate = run.shadowRun ? std::optional(call.now) : std::nullopt;
    // Ranked results count only best runs of all time on ranked levels. For others the mark on the
    // run is all there is to do.
    if (!run.global || !FindRankedLevel(call.server, run.levelId)) return;
    isShadow ? RemoveRankedResult(call.server, run) : AddRankedResult(call.server, run);
}

void DeleteOneRun(Call& call, const std::string& runId) {
    const Run* run = call.store.Find<StoredRun>(runId);
    // Deleting what is gone already counts as done.
    if (!run) return;
    if (run->user.id != call.userId) {
        Require(call.server.HasRight(call.userId, Right::MODERATOR));
        // Noted before deleting, as the run is read from the store and gone afterwards. Players
        // who delete their own runs leave no note, so they may send them again.
        EditLedger(call.store, run->user.id).deletedRuns.push_back(run->id);
    }
    DeleteRun(call.server, run->id);
}

// Each run carries its own copy of the runner's details, taken when it was made. Runners call this
// to bring it up to date.
void UpdateRunInfo(Call& call, const std::string& runId) {
    Run& run = EditRun(call, runId);
    if (run.user.id != call.userId) throw Refusal(INVALID_REQUEST);
    run.UpdateUserInfo(call.GetUser());
}

// --- Recorded runs ----------------------------------------------------------------------------------------

void AddBotRun(
    Call& call, const std::string& runId, const std::string& levelId, int levelVersion, double duration,
    BotRunDifficulty difficulty, int64_t time, const std::vector<int64_t>& lapTimes, const Bytes& replay,
    const Bytes& stream) {
    BotRun run{
        .id = runId,
        .userId = call.userId,
        .levelId = levelId,
        .levelVersion = levelVersion,
        .duration = duration,
        .difficulty = difficulty,
        .time = time,
        .lapTimes = lapTimes,
        .date = call.now};
    // Unlike a player's run, a recorded one may have a time of 0. Its stream isn't read below
    // then.
    Require(IsRunId(run.id) && !call.store.Find<StoredRun>(run.id) && run.time >= 0 && run.duration >= 0);
    if (!FindLevel(call.server, run.levelId, run.levelVersion)) throw Refusal(INVALID_REQUEST);
    // Sent again, the recorded run that is there stays as it is.
    if (call.store.Find<BotRun>(run.id)) return;
    RequireReplay(call.server, replay);
    const int64_t largest = call.server.numbers["serverConstants"]["maxReplaySize"].ToInt64();
    // The stream has the same limit as a replay. One of exactly that size still passes.
    if (int64_t(stream.size()) > largest) throw Refusal(REPLAY_TOO_BIG);
    // The recording is read only to see whether it can be, and then thrown away. Whatever is wrong
    // with it becomes the one refusal for bad data.
    try {
        // Races send it as it is.
        if (run.time > 0) RecordedRun recorded(stream);
    } catch (const Error&) {
        throw InvalidData();
    }
    // Two files: the stream under a name of its own, and the replay where GetReplayData looks for
    // it.
    call.store.PutFile(RecordedRunFile(run.id), stream);
    call.store.PutFile(ReplayFile(run.levelId, run.levelVersion, run.id), replay);
    call.store.Make<BotRun>(run.id, std::move(run));
}

void DeleteBotRun(Call& call, const std::string& runId) { RemoveBotRun(call.server, runId); }

std::vector<BotRun> GetBotRuns(Call& call, const std::string& levelId, int levelVersion) {
    std::vector<BotRun> runs;
    const ListQuery query{.scope = LevelVersion(levelId, levelVersion), .limit = MOST_BOT_RUNS};
    for (const std::string& id : call.store.List("botRuns", query))
        runs.push_back(call.store.Get<BotRun>(id));
    return runs;
}

}

void AddRunCalls(Routes& routes) {
    using Calls = RunCalls<Served>;
    // 4 << 20 is 4 times 1,048,576, so a body may have 4,194,304 bytes.
    constexpr size_t LARGEST_RUN = 4 << 20, LARGEST_BOT_RUN = 4 << 20;
    const RouteOptions stores{.keepsAnswer = true, .largestBody = LARGEST_RUN};
    routes.Add(Calls::GetRun, GetRun);
    routes.Add(Calls::GetReplayData, GetReplayData);
    routes.Add(Calls::GetUserBestSeasonRun, GetUserBestSeasonRun);
    routes.Add(Calls::GetUserBestGlobalRun, GetUserBestGlobalRun);
    routes.Add(Calls::GetBestSeasonWorldRuns, GetBestSeasonWorldRuns);
    routes.Add(Calls::GetBestSeasonRegionRuns, GetBestSeasonRegionRuns);
    routes.Add(Calls::GetBestGlobalWorldRuns, GetBestGlobalWorldRuns);
    routes.Add(Calls::GetBestGlobalRegionRuns, GetBestGlobalRegionRuns);
    routes.Add(Calls::GetBestClubLeagueRuns, GetBestClubLeagueRuns);
    routes.Add(Calls::GetUserBestTagTeamSurvivalRun, GetUserBestTagTeamSurvivalRun);
    routes.Add(Calls::GetUserBestGlobalTeamSurvivalRun, GetUserBestGlobalTeamSurvivalRun);
    routes.Add(Calls::GetBestTeamSurvivalRuns, GetBestTeamSurvivalRuns);
    // An upload has two steps: ReadRun makes a SentRun from the arguments, and AddRun gets that
    // together with the call.
    routes.AddUpload(Calls::AddRun, ReadRun, AddRun, stores);
    routes.Add(Calls::CheckRunRewards, CheckRunRewards, {.keepsAnswer = true});
    routes.AddUpload(Calls::AddTeamSurvivalReplay, ReadTeamSurvivalReplay, AddTeamSurvivalReplay, stores);
    // SetShadowRun doesn't look at rights itself, so this entry has to demand them.
    routes.Add(Calls::SetShadowRun, SetShadowRun, {.right = Right::ADMIN});
    // Open to all, as players may delete their own runs. DeleteOneRun demands the moderator's
    // right for those of others.
    routes.Add(Calls::DeleteRun, DeleteOneRun);
    routes.Add(
        Calls::AddBotRun, AddBotRun,
        {.right = Right::BOT_RUNNER, .keepsAnswer = true, .largestBody = LARGEST_BOT_RUN});
    routes.Add(Calls::DeleteBotRun, DeleteBotRun, {.right = Right::BOT_RUNNER});
    routes.Add(Calls::GetBotRuns, GetBotRuns);
    routes.Add(Calls::UpdateRunInfo, UpdateRunInfo);
    routes.Add(Calls::DeleteTeamSurvivalRun, DeleteTeamSurvivalRun, {.right = Right::MODERATOR});
}

}
