// Runs: storing them with what they pay, their replays, and the rankings of a level.
#include <algorithm>
#include <cmath>

#include "engine/files/Base64.h"
#include "src/server/Call.h"
#include "src/server/economy/Rewards.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/levels/Runs.h"
#include "src/server/match/Matches.h"
#include "src/server/match/RecordedRun.h"
#include "src/server/matchmaking/Opponents.h"
#include "src/server/players/Players.h"
#include "src/server/social/ClubLeagues.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/ServiceResults.h"

namespace Brastel {

namespace {

using enum RunServiceResult;

constexpr int MOST_BOT_RUNS = 1000;

Json Done() { return Json::Record(); }

// An optional record, as null when there is none.
template <class T>
Json OrNull(const T* record) {
    return record ? ToJson(*record) : Json();
}

Bytes ReadBytes(const Call& call, std::string_view name) {
    try {
        return FromBase64(call.Text(name));
    } catch (const FormatError&) {
        throw InvalidData();
    }
}

std::string GetLevelScope(const Call& call) {
    return LevelVersion(call.Text("levelId"), call.Get<int>("levelVersion"));
}

// --- Rankings ---------------------------------------------------------------------------------------------

Json GetRun(Call& call) {
    const Run* run = call.store.Find<Run>(call.Text("runId"));
    const bool isSeen = run && (!run->shadowRun || run->user.id == call.userId ||
                                call.server.HasRight(call.userId, Right::ADMIN));
    if (!isSeen) throw Refusal(RUN_NOT_FOUND);
    return Json::Record({{"run", ToJson(*run)}});
}

Json GetReplayData(Call& call) {
    const std::optional<Bytes> replay = call.store.FindFile(
        ReplayFile(call.Text("levelId"), call.Get<int>("levelVersion"), call.Text("runId")));
    if (!replay) throw Refusal(RUN_NOT_FOUND);
    return Json::Record({{"replayData", ToBase64(*replay)}});
}

Json GetUserBestSeasonRun(Call& call) {
    const int season = call.Get<int>("season");
    const Run* run = season < 1 ? nullptr
                                : FindBestRun(call.server, call.userId, call.Text("levelId"),
                                              call.Get<int>("levelVersion"), season);
    return Json::Record({{"run", OrNull(run)}});
}

Json GetUserBestGlobalRun(Call& call) {
    return Json::Record({{"run", OrNull(FindBestRun(call.server, call.userId, call.Text("levelId"),
                                                    call.Get<int>("levelVersion")))}});
}

// The first hundred, and the caller's place in the whole list. Hidden runs are there for admins only.
Json SendRanking(Call& call, const std::string& scope) {
    const int most = Constants::LEADERBOARD_ENTRY_COUNT;
    std::vector<Run> runs;
    for (const std::string& id : call.store.List("runs", {.scope = scope, .limit = most}))
        runs.push_back(call.store.Get<Run>(id));
    if (call.server.HasRight(call.userId, Right::ADMIN)) {
        for (const std::string& id : call.store.List("runs.shadow", {.scope = scope, .limit = most})) {
            runs.push_back(call.store.Get<Run>(id));
        }
        std::ranges::stable_sort(runs, {},
                                 [](const Run& run) { return std::pair(run.time, run.date.ticks); });
        if (int(runs.size()) > most) runs.resize(size_t(most));
    }
    int position = POSITION_MISSING;
    for (const std::string& id :
         call.store.List("runs.user", {.scope = call.userId + "." + GetLevelScope(call)})) {
        for (const Place& place : Collection<Run>::GetPlaces(call.store.Get<Run>(id))) {
            if (place.list != "runs" || place.scope != scope) continue;
            position = call.store.Count("runs", {.scope = scope, .after = std::pair(place.value, id)});
        }
    }
    const int known = call.server.numbers["serverConstants"]["runLeaderboardCacheEntryCount"].ToInt32();
    return Json::Record(
        {{"runs", ToJson(runs)}, {"position", position < known ? position : POSITION_MISSING}});
}

std::string GetCountry(const Call& call) { return std::string(EnumName(call.Get<Country>("country"))); }
std::string GetSeason(const Call& call) { return std::to_string(call.Get<int>("season")); }

Json GetBestSeasonWorldRuns(Call& call) {
    return SendRanking(call, GetLevelScope(call) + "." + GetSeason(call));
}
Json GetBestSeasonRegionRuns(Call& call) {
    return SendRanking(call, GetLevelScope(call) + "." + GetSeason(call) + "." + GetCountry(call));
}
Json GetBestGlobalWorldRuns(Call& call) { return SendRanking(call, GetLevelScope(call)); }
Json GetBestGlobalRegionRuns(Call& call) {
    return SendRanking(call, GetLevelScope(call) + "." + GetCountry(call));
}
Json GetBestClubLeagueRuns(Call& call) {
    return SendRanking(call, GetLevelScope(call) + ".league." + GetSeason(call) + "." +
                                 std::to_string(call.Get<int>("leagueNum")) + "." +
                                 std::to_string(call.Get<int>("group")));
}

// --- Team survival ----------------------------------------------------------------------------------------

std::string GetTag(const Call& call) {
    const std::string tag = call.Text("tag");
    Require(tag == "event" ||
            (tag.size() == 6 && tag.starts_with("team_") && tag[5] >= '1' && tag[5] <= '8'));
    return tag;
}

Json SendBestTeamRun(Call& call, const std::string& tag) {
    for (const std::string& id :
         call.store.List("teamSurvivalRuns.user", {.scope = GetLevelScope(call) + "." + call.userId})) {
        const TeamSurvivalRun& run = call.store.Get<TeamSurvivalRun>(id);
        if (tag.empty() || run.tag == tag) return Json::Record({{"run", ToJson(run)}});
    }
    return Json::Record({{"run", nullptr}});
}

Json GetUserBestTagTeamSurvivalRun(Call& call) { return SendBestTeamRun(call, GetTag(call)); }
Json GetUserBestGlobalTeamSurvivalRun(Call& call) { return SendBestTeamRun(call, ""); }

Json GetBestTeamSurvivalRuns(Call& call) {
    Json runs = Json::List();
    const ListQuery query{.scope = GetLevelScope(call) + "." + GetTag(call),
                          .limit = Constants::LEADERBOARD_ENTRY_COUNT};
    for (const std::string& id : call.store.List("teamSurvivalRuns", query))
        runs.Add(ToJson(call.store.Get<TeamSurvivalRun>(id)));
    return Json::Record({{"runs", std::move(runs)}});
}

Json AddTeamSurvivalReplay(Call& call) {
    const std::string raceId = call.Text("raceId"), runId = call.Text("runId");
    const TeamSurvivalRun* run = call.store.Find<TeamSurvivalRun>(raceId);
    if (!run) throw Refusal(RUN_NOT_FOUND);
    const TeamSurvivalRunUser* own = FindBy(run->users, &TeamSurvivalRunUser::id, call.userId);
    if (!own || runId != TeamSurvivalRun::GetReplayId(raceId, own->playerId)) throw Refusal(INVALID_REQUEST);
    const Bytes replay = ReadBytes(call, "replayData");
    RequireReplay(call.server, replay);
    const std::string file = ReplayFile(run->levelId, run->levelVersion, runId);
    if (!call.store.HasFile(file)) call.store.PutFile(file, replay);
    return Json::Record({{"run", ToJson(*run)}});
}

Json DeleteTeamSurvivalRun(Call& call) {
    RemoveTeamSurvivalRun(call.server, call.Text("runId"));
    return Done();
}

// --- Medals -----------------------------------------------------------------------------------------------

void KeepMedal(Call& call, const KnownLevel& level, MedalType medal) {
    UserProgressPart& progress = call.store.Edit<UserProgressPart>(call.userId);
    MedalType& best =
        progress.levelProgresses[level.id].levelVersionProgresses[std::to_string(level.version)].medalType;
    best = std::max(best, medal);
    call.EditUser().medals = CountMedals(progress);
}

// --- Storing ----------------------------------------------------------------------------------------------

Json AnswerRun(Call& call, const Run& run, const PaidMedals& paid) {
    Json answer = Json::Record({{"run", ToJson(run)},
                                {"rewards", ToJson(paid.rewards)},
                                {"rewardedMedalType", paid.medal},
                                {"userRankedLevel", nullptr},
                                {"speedPoints", 0},
                                {"rankedPosition", POSITION_MISSING}});
    const StoredRanked* ranked = call.store.Find<StoredRanked>(call.userId);
    const auto* versions = ranked ? ranked->levels.Find(run.levelId) : nullptr;
    const UserRankedLevel* result = versions ? versions->Find(run.levelVersion) : nullptr;
    if (result) {
        answer.Set("userRankedLevel", ToJson(*result));
        answer.Set("speedPoints", int(std::nearbyint(ranked->speedPoints)));
        answer.Set("rankedPosition", GetRankedPosition(call.server, call.userId));
    }
    return answer;
}

Run ReadRun(Call& call, const KnownLevel& level) {
    Run run{.id = call.Text("runId"),
            .levelId = level.id,
            .levelVersion = level.version,
            .time = call.Get<int64_t>("time"),
            .lapTimes = call.Get<std::vector<int64_t>>("lapTimes"),
            .date = call.now};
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

// A faster run takes over the place. What is left without any is forgotten.
void TakePlace(Call& call, Run& run, const Run* old, bool isSeason) {
    if (old) {
        Run& edited = call.store.Edit<Run>(old->id);
        if (isSeason) {
            edited.season = 0;
        } else {
            edited.global = false;
            edited.clubLeagueSeason = 0;
        }
        if (!edited.global && edited.season == 0 && edited.raceId.empty()) DeleteRun(call.server, edited.id);
    }
    if (isSeason) {
        run.season = call.server.SeasonNumber();
    } else {
        run.global = true;
    }
}

// The race in which the run says to have been, if the runner was in it.
std::string FindRaceId(Call& call, const Run& run) {
    const std::string raceId = call.Text("raceId");
    const StoredMatch* stored = raceId.empty() ? nullptr : call.store.Find<StoredMatch>(raceId);
    const bool wasThere =
        stored ? stored->levelId == run.levelId && stored->levelVersion == run.levelVersion &&
                     Contains(stored->userIds, call.userId)
               : !raceId.empty() && GetMatches(call.server).IsRacing(call.userId, raceId, run.levelId);
    return wasThere ? raceId : "";
}

Json AddRun(Call& call) {
    const std::string runId = call.Text("runId");
    Require(IsClientId(runId));
    if (const Run* known = call.store.Find<Run>(runId)) {
        if (known->user.id != call.userId) throw Refusal(INVALID_REQUEST);
        return AnswerRun(call, *known, {});
    }
    if (IsBanned(call.GetUser(), call.now)) throw Refusal(USER_BANNED);
    const std::optional<KnownLevel> level =
        FindLevel(call.server, call.Text("levelId"), call.Get<int>("levelVersion"));
    if (!level) throw Refusal(INVALID_REQUEST);
    Run run = ReadRun(call, *level);
    const Bytes replay = ReadBytes(call, "replayData");
    const bool hasReplay = !replay.empty();
    if (hasReplay) RequireHonestRun(call.server, *level, call.userId, run.time, replay);
    if (level->kind == LevelKind::RANKED && IsBannedFromRanked(call.GetUser(), call.now)) {
        throw Refusal(YOU_CANT_PARTICIPATE_IN_RANKED);
    }

    run.state = call.server.sentRunState;
    run.raceId = FindRaceId(call, run);
    bool isBest = false;
    if (hasReplay) {
        const int season = call.server.SeasonNumber();
        const Run* best = FindBestRun(call.server, call.userId, level->id, level->version);
        const Run* seasonBest = FindBestRun(call.server, call.userId, level->id, level->version, season);
        isBest = !best || run.time < best->time;
        const bool isSeasonBest = !seasonBest || run.time < seasonBest->time;
        const std::string seasonBestId = seasonBest ? seasonBest->id : "";
        if (isBest) TakePlace(call, run, best, false);
        // The same run may have held both places, and be gone now.
        if (isSeasonBest) TakePlace(call, run, call.store.Find<Run>(seasonBestId), true);
    }
    const bool isKept = run.global || run.season > 0 || !run.raceId.empty();
    if (isKept) {
        if (isBest) CountInClubLeague(call.server, run);
        call.store.Make<Run>(run.id, run);
        if (hasReplay) call.store.PutFile(ReplayFile(run.levelId, run.levelVersion, run.id), replay);
        if (isBest && level->kind == LevelKind::RANKED) AddRankedResult(call.server, run);
    }

    const MedalType reached = level->GetMedalType(run.time);
    // The client may know of an earlier run that was never sent.
    KeepMedal(call, *level, std::min(std::max(reached, call.Get<MedalType>("medalType")), MedalType::AUTHOR));
    PaidMedals paid;
    // A run that got no answer pays once it has one.
    if (hasReplay && run.state != RunState::VALIDATION_ERROR)
        paid = PayMedals(call.server, call.userId, *level, reached, call.now);
    return AnswerRun(call, run, paid);
}

Json CheckRunRewards(Call& call) {
    const std::optional<KnownLevel> level =
        FindLevel(call.server, call.Text("levelId"), call.Get<int>("levelVersion"));
    if (!level || !IsDaily(call.server, level->id, call.now)) throw Refusal(NOT_DAILY_LEVEL);
    const Run* best = FindBestRun(call.server, call.userId, level->id, level->version);
    if (!best || best->state == RunState::VALIDATION_ERROR) throw Refusal(INVALID_REQUEST);
    const PaidMedals paid =
        PayMedals(call.server, call.userId, *level,
                  std::min(level->GetMedalType(best->time), call.Get<MedalType>("medalType")), call.now);
    return Json::Record({{"rewards", ToJson(paid.rewards)}, {"rewardedMedalType", paid.medal}});
}

Run& EditRun(Call& call) {
    const std::string runId = call.Text("runId");
    if (!call.store.Find<Run>(runId)) throw Refusal(RUN_NOT_FOUND);
    return call.store.Edit<Run>(runId);
}

Json SetShadowRun(Call& call) {
    Run& run = EditRun(call);
    run.shadowRun = call.Get<bool>("shadowRun");
    run.shadowDate = run.shadowRun ? std::optional(call.now) : std::nullopt;
    return Done();
}

Json DeleteOneRun(Call& call) {
    const Run* run = call.store.Find<Run>(call.Text("runId"));
    if (!run) return Done();
    Require(run->user.id == call.userId || call.server.HasRight(call.userId, Right::MODERATOR));
    DeleteRun(call.server, run->id);
    return Done();
}

Json UpdateRunInfo(Call& call) {
    Run& run = EditRun(call);
    if (run.user.id != call.userId) throw Refusal(INVALID_REQUEST);
    run.UpdateUserInfo(call.GetUser());
    return Done();
}

// --- Recorded runs ----------------------------------------------------------------------------------------

Json AddBotRun(Call& call) {
    BotRun run{.id = call.Text("runId"),
               .userId = call.userId,
               .levelId = call.Text("levelId"),
               .levelVersion = call.Get<int>("levelVersion"),
               .duration = call.Get<double>("duration"),
               .difficulty = call.Get<BotRunDifficulty>("difficulty"),
               .time = call.Get<int64_t>("time"),
               .lapTimes = call.Get<std::vector<int64_t>>("lapTimes"),
               .date = call.now};
    Require(IsClientId(run.id) && run.time >= 0 && run.duration >= 0);
    if (!FindLevel(call.server, run.levelId, run.levelVersion)) throw Refusal(INVALID_REQUEST);
    if (call.store.Find<BotRun>(run.id)) return Done();
    const Bytes replay = ReadBytes(call, "replayData"), stream = ReadBytes(call, "characterReplayData");
    RequireReplay(call.server, replay);
    const int64_t largest = call.server.numbers["serverConstants"]["maxReplaySize"].ToInt64();
    if (int64_t(stream.size()) > largest) throw Refusal(REPLAY_TOO_BIG);
    try {
        // Races send it as it is.
        if (run.time > 0) RecordedRun recorded(stream);
    } catch (const Error&) {
        throw InvalidData();
    }
    call.store.PutFile(RecordedRunFile(run.id), stream);
    call.store.PutFile(ReplayFile(run.levelId, run.levelVersion, run.id), replay);
    call.store.Make<BotRun>(run.id, std::move(run));
    return Done();
}

Json DeleteBotRun(Call& call) {
    RemoveBotRun(call.server, call.Text("runId"));
    return Done();
}

Json GetBotRuns(Call& call) {
    Json runs = Json::List();
    for (const std::string& id :
         call.store.List("botRuns", {.scope = GetLevelScope(call), .limit = MOST_BOT_RUNS})) {
        runs.Add(ToJson(call.store.Get<BotRun>(id)));
    }
    return Json::Record({{"botRuns", std::move(runs)}});
}

}

void AddRunCalls(Routes& routes) {
    constexpr size_t LARGEST_RUN = 2 << 20, LARGEST_BOT_RUN = 4 << 20;
    const RouteOptions stores{.keepsAnswer = true, .largestBody = LARGEST_RUN};
    routes.Add("run/getRun", GetRun);
    routes.Add("run/getReplayData", GetReplayData);
    routes.Add("run/getUserBestSeasonRun", GetUserBestSeasonRun);
    routes.Add("run/getUserBestGlobalRun", GetUserBestGlobalRun);
    routes.Add("run/getBestSeasonWorldRuns", GetBestSeasonWorldRuns);
    routes.Add("run/getBestSeasonRegionRuns", GetBestSeasonRegionRuns);
    routes.Add("run/getBestGlobalWorldRuns", GetBestGlobalWorldRuns);
    routes.Add("run/getBestGlobalRegionRuns", GetBestGlobalRegionRuns);
    routes.Add("run/getBestClubLeagueRuns", GetBestClubLeagueRuns);
    routes.Add("run/getUserBestTagTeamSurvivalRun", GetUserBestTagTeamSurvivalRun);
    routes.Add("run/getUserBestGlobalTeamSurvivalRun", GetUserBestGlobalTeamSurvivalRun);
    routes.Add("run/getBestTeamSurvivalRuns", GetBestTeamSurvivalRuns);
    routes.Add("run/addRun", AddRun, stores);
    routes.Add("run/checkRunRewards", CheckRunRewards, {.keepsAnswer = true});
    routes.Add("run/addTeamSurvivalReplay", AddTeamSurvivalReplay, stores);
    routes.Add("run/setShadowRun", SetShadowRun, {.right = Right::ADMIN});
    routes.Add("run/deleteRun", DeleteOneRun);
    routes.Add("run/addBotRun", AddBotRun,
               {.right = Right::BOT_RUNNER, .keepsAnswer = true, .largestBody = LARGEST_BOT_RUN});
    routes.Add("run/deleteBotRun", DeleteBotRun, {.right = Right::BOT_RUNNER});
    routes.Add("run/getBotRuns", GetBotRuns);
    routes.Add("run/updateRunInfo", UpdateRunInfo);
    routes.Add("run/deleteTeamSurvivalRun", DeleteTeamSurvivalRun, {.right = Right::MODERATOR});
}

}
