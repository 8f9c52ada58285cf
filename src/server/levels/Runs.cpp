/*
 * Judges new runs, pays their medals and removes runs with all that hangs on them. ReadSentReplay
 * unpacks a replay and keeps a refusal for later. RequireHonestRun throws that refusal, checks the
 * times and compares the replay with those of others, one batch per call: each batch leaves as a
 * thrown Postponed, and the call has to be made again with the same SentReplay once its work is
 * done. The shared Comparison carries the files already taken and the verdict from one call to the
 * next.
 */
#include "src/server/levels/Runs.h"

#include <algorithm>

#include "engine/content/ContentFiles.h"
#include "engine/files/BinaryReader.h"
#include "engine/files/Gzip.h"
#include "src/server/Call.h"
#include "src/server/Postponed.h"
#include "src/server/economy/Rewards.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/match/MatchLevels.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/ServiceResults.h"
#include "src/shared/records/levels/RunTags.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplayFolders.h"
#include "src/shared/replay/SameRun.h"

namespace Brastel {

namespace {

// What a recording lasts longer than the run: the countdown and, unless the player is in a hurry, the moment
// after the finish. Slow devices add a few steps.
constexpr double LEAST_MORE = 0.9, MOST_MORE = 2.5;

constexpr TimeSpan DAILY_LEVEL_GOES_ON = TimeSpan::FromMinutes(10);  // for runs that began on its day

// The seed lies behind the magic number and a 32-bit number, which are read only to get past them.
// Whoever changes the start of the replay format has to change this too.
int64_t ReadSeed(ByteSpan replay) {
    BinaryReader reader(replay);
    reader.ReadCharacters(Replay::REPLAY_MAGIC_NUMBER.size());
    reader.ReadInt32();
    return reader.ReadInt64();
}

std::vector<std::string> GetRunsOf(
    Server& server, const std::string& userId, const std::string& levelId, int levelVersion) {
    // The scope names one version of the level, so runs on its other versions aren't among these.
    return server.store.List("runs.user", {.scope = userId + "." + LevelVersion(levelId, levelVersion)});
}

// The replays that others have of runs that took about that time. Anybody can fetch them, and a copy may end
// some steps earlier.
std::vector<std::string> FindReplaysOfOthers(
    Server& server, const KnownLevel& level, const std::string& userId, int64_t time) {
    constexpr int64_t LARGEST_DIFFERENCE = 250;  // milliseconds
    constexpr int MOST_OF_OTHER_TIMES = 20;      // on each side
    std::vector<std::string> files;
    const std::string scope = LevelVersion(level.id, level.version);
    // Goes through a list twice, from the given time towards slower runs and then towards faster
    // ones, so that the nearest come first.
    const auto add = [&](const char* list, auto&& getOwner) {
        for (const bool areFaster : {false, true}) {
            const ListQuery nearest{
                .scope = scope,
                .limit = 100,
                .descending = areFaster,
                .after = std::pair(ListValue(time), std::string())};
            int ofOtherTimes = 0;
            for (const auto& [value, id] : server.store.ListValues(list, nearest)) {
                // The values move away from the time, so the first one too far off ends this
                // direction. For 60000 a run of 60250 is still compared, and 60251 ends the walk.
                const int64_t difference = std::abs(std::get<int64_t>(value) - time);
                if (difference > LARGEST_DIFFERENCE || ofOtherTimes == MOST_OF_OTHER_TIMES) break;
                if (getOwner(id) == userId) continue;
                files.push_back(ReplayFile(level.id, level.version, id));
                // Only runs with another time count towards the twenty. Many runs with exactly
                // this time therefore can't crowd out the near ones, though the query's limit
                // holds for all of them together.
                ofOtherTimes += difference > 0;
            }
        }
    };
    const auto getRunner = [&](const std::string& id) { return server.store.Get<StoredRun>(id).user.id; };
    add("runs.time", getRunner);
    add("runs.raceTime", getRunner);
    add("botRuns", [&](const std::string& id) { return server.store.Get<BotRun>(id).userId; });
    // A level that nobody uploaded isn't found here and so belongs to no player: its author's
    // replay is compared for everybody.
    const StoredLevel* uploaded = server.store.Find<StoredLevel>(level.id);
    const bool isOwn = uploaded && uploaded->author.id == userId;
    if (std::abs(level.times.authorTime - time) <= LARGEST_DIFFERENCE && !isOwn)
        files.push_back(ReplayFile(level.id, level.version, Constants::AUTHOR_RUN_ID));
    return files;
}

// The author's run of a level that comes with the game lies in its content. Empty for another file.
std::string FindShippedReplay(const KnownLevel& level, const std::string& file) {
    const StockLevel* stock = GetCatalogues().levels.Find(level.id);
    const bool isAuthors = file == ReplayFile(level.id, level.version, Constants::AUTHOR_RUN_ID);
    return stock && isAuthors ? ReplayFolders::GetStockFilePath(level.id, level.version, stock->group) : "";
}

// Each attempt draws its own seed, unless a team runs together. Where nothing is left to chance it can be
// changed: then the run itself tells.
bool IsSameRun(ByteSpan replay, int64_t seed, ByteSpan other, int64_t time) {
    // The cheap test comes first: only when seed or finish differ are the two recordings compared
    // in full.
    return (ReadSeed(other) == seed && GetRecordedFinish(other) == time) || AreSameRun(replay, other, time);
}

// Some replays of others at a time, as each of them takes a moment to unpack and go through.
void CompareWithOthers(
    Server& server, const KnownLevel& level, const std::string& userId, int64_t time,
    const SentReplay& replay) {
    constexpr size_t AT_ONCE = 1 << 20;  // bytes
    std::vector<std::function<Bytes()>> others;
    size_t size = 0;
    for (const std::string& file : FindReplaysOfOthers(server, level, userId, time)) {
        // Asked before a file is added, so a batch may go over the limit by its last file. Shipped
        // replays don't count towards it, as they are only read when the work runs.
        if (size >= AT_ONCE) break;
        // Marks the file as taken before it has been compared. The next call passes over it, so
        // every Postponed holds something new and the repeated calls come to an end.
        if (!replay.comparison->compared.insert(file).second) continue;
        if (const std::string shipped = FindShippedReplay(level, file); !shipped.empty()) {
            others.push_back([shipped] { return ReadContentFile("bytes", shipped).value(); });
        } else if (const std::optional<Bytes> packed = server.store.FindFile(file)) {
            size += packed->size();
            others.push_back([packed = *packed] { return Gzip::Decompress(packed); });
        }
    }
    if (others.empty()) return;
    // The work holds the comparison by shared pointer, and the seed and time by value, so it needs
    // nothing of the call that threw it. A copy found in an earlier batch stays found, and
    // RequireHonestRun sees it on its next call.
    throw Postponed{
        .work = [comparison = replay.comparison, seed = replay.head.seed, time, others = std::move(others)] {
            comparison->isCopied |= std::ranges::any_of(
                others, [&](const auto& read) { return IsSameRun(comparison->replay, seed, read(), time); });
        }};
}

// The level of the day pays as such, whatever its kind. Null means that the level pays no medals
// at all.
const char* GetMedalPay(LevelKind kind, bool isDaily) {
    if (isDaily) return "daily";
    switch (kind) {
        case LevelKind::OFFICIAL:
            return "official";
        case LevelKind::SEASON:
            return "season";
        case LevelKind::RANKED:
            return "ranked";
        default:
            return nullptr;
    }
}

}

// --- Judging ----------------------------------------------------------------------------------------------

SentReplay ReadSentReplay(const Server& server, Bytes packed) {
    SentReplay replay{.packed = std::move(packed)};
    // Without a replay there is no problem to report either; head and finish keep their defaults.
    if (replay.packed.empty()) return replay;
    try {
        replay.head = RequireReplay(server, replay.packed, &replay.comparison->replay);
        replay.finish = GetRecordedFinish(replay.comparison->replay);
    } catch (const Refusal&) {
        // Only a Refusal is kept, to be thrown by RequireHonestRun. Any other exception goes
        // straight to the caller.
        replay.problem = std::current_exception();
    }
    return replay;
}

void RequireHonestRun(
    Server& server, const KnownLevel& level, const std::string& userId, int64_t time,
    const SentReplay& replay) {
    if (replay.problem) std::rethrow_exception(replay.problem);
    // The recording is measured in seconds and the run in milliseconds. A run of 60000 with a
    // recording of 61.5 seconds leaves 1.5, which lies between the two limits; one of 63 seconds
    // leaves 3 and is refused.
    const double more = replay.head.seconds - double(time) / 1000;
    const bool isPossible =
        more > LEAST_MORE && more < MOST_MORE && replay.finish == time &&
        IsPossibleTime(level.id, level.version, time, TimeSpan::FromSeconds(replay.head.seconds));
    if (!isPossible || replay.comparison->isCopied) throw Refusal(RunServiceResult::INVALID_REQUEST);
    // Has to come last, as it may throw a Postponed. When it returns, no replay is left to compare
    // with.
    CompareWithOthers(server, level, userId, time, replay);
}

bool IsDaily(Server& server, const std::string& levelId, DateTime date) {
    const StoredLevel* level = server.store.Find<StoredLevel>(levelId);
    if (!level || level->dailyFeatureDate == DateTime()) return false;
    // The time of day is cut off before the day is added: a level featured at any hour of a Monday
    // still counts until ten past midnight on Tuesday, even when its flag is gone.
    return level->dailyFeature ||
           date < level->dailyFeatureDate.Date() + TimeSpan::FromDays(1) + DAILY_LEVEL_GOES_ON;
}

PaidMedals PayMedals(
    Server& server, const std::string& userId, const KnownLevel& level, MedalType reached, DateTime date) {
    PaidMedals paid;
    const char* pay = GetMedalPay(level.kind, IsDaily(server, level.id, date));
    if (!pay) return paid;
    const Json* rewards = server.numbers["medals"].Find(pay);
    if (!rewards) return paid;
    // Kept by the level's id without its version, so a new version doesn't pay the same medals
    // again.
    LevelProgress& progress = server.store.Edit<UserProgressPart>(userId).levelProgresses[level.id];
    std::vector<ClaimableReward> due;
    // Starts behind the last medal paid: with 1 paid and 3 reached, 2 and 3 are looked up. One
    // without a reward is skipped and doesn't count as paid by itself, but a higher one that pays
    // moves the mark past it.
    for (int32_t number = int32_t(progress.rewardedMedalType) + 1; number <= int32_t(reached); ++number) {
        const Json* reward = rewards->Find(EnumName(MedalType(number)));
        if (!reward) continue;
        due.push_back(ReadReward(*reward));
        paid.medal = progress.rewardedMedalType = MedalType(number);
    }
    if (!due.empty()) paid.rewards.push_back(Give(server, server.store.Edit<UserInventory>(userId), due));
    return paid;
}

// --- Storing ----------------------------------------------------------------------------------------------

void DeleteRun(Server& server, const std::string& runId) {
    const Run* found = server.store.Find<StoredRun>(runId);
    if (!found) return;
    // A copy, because the record is removed below while its fields are still needed for the ranked
    // result.
    const Run run = *found;
    server.store.RemoveFile(ReplayFile(run.levelId, run.levelVersion, runId));
    server.store.Remove<StoredRun>(runId);
    if (run.global) RemoveRankedResult(server, run);
}

// The caller's budget goes down with each run removed, across all three lists, so a long deletion
// can be spread over several calls.
bool DeleteRuns(Server& server, const std::string& levelId, int levelVersion, int& most) {
    const std::string level = LevelVersion(levelId, levelVersion);
    const auto remove = [&](const char* list, const std::string& scope, auto removeOne) {
        const std::vector<std::string> ids = server.store.List(list, {.scope = scope, .limit = most});
        for (const std::string& id : ids) removeOne(server, id);
        most -= int(ids.size());
    };
    remove("runs.level", level, DeleteRun);
    for (const std::string& tag : AllRunTags())
        remove("teamSurvivalRuns", level + "." + tag, RemoveTeamSurvivalRun);
    remove("botRuns", level, RemoveBotRun);
    // A budget used up means "perhaps more", even if the last run has just gone: with 100 left and
    // exactly 100 bot runs this returns false, and the next call finds nothing and returns true.
    if (most == 0) return false;
    // The author's replay, and those of no run.
    for (const std::string& file : server.store.ListFiles("replays/" + level + "/"))
        server.store.RemoveFile(file);
    return true;
}

bool HasRunOfOthers(Server& server, const std::string& levelId, int levelVersion, const std::string& userId) {
    // Only runs of this list count here, not bot runs or those of team survival.
    const std::vector<std::string> ids =
        server.store.List("runs.level", {.scope = LevelVersion(levelId, levelVersion)});
    return std::ranges::any_of(
        ids, [&](const std::string& id) { return server.store.Get<StoredRun>(id).user.id != userId; });
}

void RemoveBotRun(Server& server, const std::string& runId) {
    const BotRun* run = server.store.Find<BotRun>(runId);
    if (!run) return;
    server.store.RemoveFile(RecordedRunFile(runId));
    server.store.RemoveFile(ReplayFile(run->levelId, run->levelVersion, runId));
    // The record goes last, as the name of the replay's file is read from it.
    server.store.Remove<BotRun>(runId);
}

void RemoveTeamSurvivalRun(Server& server, const std::string& raceId) {
    const TeamSurvivalRun* run = server.store.Find<TeamSurvivalRun>(raceId);
    if (!run) return;
    // Each member of the team has a replay of their own, filed under an id made from the race and
    // the player.
    for (const TeamSurvivalRunUser& user : run->users) {
        const std::string replay = TeamSurvivalRun::GetReplayId(raceId, user.playerId);
        server.store.RemoveFile(ReplayFile(run->levelId, run->levelVersion, replay));
    }
    server.store.Remove<TeamSurvivalRun>(raceId);
}

void RemoveRace(Server& server, const std::string& raceId) {
    const StoredMatch race = server.store.Get<StoredMatch>(raceId);
    for (const std::string& userId : race.userIds) {
        for (const std::string& runId : GetRunsOf(server, userId, race.levelId, race.levelVersion)) {
            if (server.store.Get<StoredRun>(runId).raceId != raceId) continue;
            Run& run = server.store.Edit<StoredRun>(runId);
            // The link to the match goes in any case. The run itself stays if it has a place in
            // the list of all time or in a season, and is deleted otherwise.
            run.raceId.clear();
            if (!run.global && run.season == 0) DeleteRun(server, runId);
        }
    }
    server.store.Remove<StoredMatch>(raceId);
}

const Run* FindBestRun(
    Server& server, const std::string& userId, const std::string& levelId, int levelVersion, int season) {
    for (const std::string& id : GetRunsOf(server, userId, levelId, levelVersion)) {
        const Run& run = server.store.Get<StoredRun>(id);
        // Season 0 asks for the list of all time. The pointer leads into the store, so whoever
        // removes that run needs a copy first, as in DeleteRun.
        if (season > 0 ? run.season == season : run.global) return &run;
    }
    return nullptr;
}

}
