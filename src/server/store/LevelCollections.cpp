/*
 * Works out in which sorted lists a record stands, each place being a list, a scope within it and
 * a value to sort by. The store compares the places from before an edit with those after it and
 * writes just the difference, and it skips a record whose text hasn't changed. So GetPlaces must
 * depend on nothing but the record's stored fields, or old places would stay behind.
 */
#include "src/server/store/LevelCollections.h"

#include <cmath>

namespace Brastel {

namespace {

constexpr int64_t SECONDS = int64_t(1) << 31;  // since the first date
const DateTime FIRST_DATE = DateTime::Of(2020, 1, 1);
constexpr int REPORTS_AGAINST_A_DAY = 3;  // one player alone can make two

// Fast ones first, then who had it first.
int64_t TimeRank(int64_t time, DateTime date) {
    // The time fills the upper digits and the seconds since 2020 the lower 31 bits. A time of 5000
    // one minute into 2020 gives 5000 * 2^31 + 60 = 10737418240060. Both parts are capped at 2^31
    // - 1, so the sum stays below 2^62; dates before 2020 count as 0.
    return std::min(time, SECONDS - 1) * SECONDS +
           std::clamp<int64_t>((date - FIRST_DATE).ticks / TimeSpan::TICKS_PER_SECOND, 0, SECONDS - 1);
}

// Joins the parts with dots: "night_walk-1" and 7 give "night_walk-1.7". Numbers need to_string,
// as += would append one as a single character.
std::string Scope(const std::string& level, auto... parts) {
    std::string scope = level;
    auto add = [&](const auto& part) {
        scope += '.';
        if constexpr (std::is_integral_v<std::remove_cvref_t<decltype(part)>>) {
            scope += std::to_string(part);
        } else {
            scope += part;
        }
    };
    (add(parts), ...);
    return scope;
}

}

// The remainder is the lower part of TimeRank: 10737418240060 gives 60 seconds, one minute into
// 2020. A date that was clamped there comes back as the clamped one.
DateTime DateOfTimeRank(int64_t rank) { return FIRST_DATE + TimeSpan::FromSeconds(double(rank % SECONDS)); }

Places Collection<StoredLevel>::GetPlaces(const StoredLevel& level) {
    Places places;
    // Comes before the check for deletion, so that a deleted level keeps this one place.
    if (!level._deletedVersions.empty()) places.push_back({"levels.deletedVersions", "", 0});
    if (level._isDeleted) return places;
    const std::string& author = level.author.id;
    places.push_back({"levels.own", author, Moment(level.creationDate)});
    places.push_back({"levels.size", author, level._size});
    if (level.pendingReports > 0) places.push_back({"levels.reports", "", level.pendingReports});
    // Private levels have left by here, but still count for their author's lists and for reports.
    if (level.privateLevel) return places;
    places.push_back({"levels.creationDate", "", Moment(level.creationDate)});
    places.push_back({"levels.nameSearch", "", level.nameSearch});
    places.push_back({"levels.hotScore", "", level.hotScore});
    places.push_back({"levels.author.likes", author, level.likes});
    places.push_back({"levels.author.creationDate", author, Moment(level.creationDate)});
    for (const auto& [timeFrame, likes] : level.likesPerTimeFrame) {
        if (likes > 0) places.push_back({"levels.likesPerTimeFrame", timeFrame, likes});
    }
    // A level that has had its day is out of levels.neverDaily for good while the date is set.
    // Others need an author time, and with two pending reports they stay, with three they drop
    // out.
    if (level.dailyFeatureDate != DateTime()) {
        places.push_back({"levels.dailyFeatureDate", "", Moment(level.dailyFeatureDate)});
    } else if (level.authorTime > 0 && level.pendingReports < REPORTS_AGAINST_A_DAY) {
        places.push_back({"levels.neverDaily", "", level.likes});
    }
    return places;
}

// Where the value is 0, only membership counts, and a query sorts such places by id.
Places Collection<LevelSubmission>::GetPlaces(const LevelSubmission& submission) {
    return {
        {"levelSubmissions", submission.code, Moment(submission.date)},
        {"levelSubmissions.level", submission.levelId, 0},
        {"levelSubmissions.vault", submission.vault, 0}};
}

Places Collection<DailyLevelSubmission>::GetPlaces(const DailyLevelSubmission& submission) {
    return {{"dailyLevelSubmissions", std::string(EnumName(submission.state)), Moment(submission.date)}};
}

Places Collection<StoredRun>::GetPlaces(const StoredRun& run) {
    const std::string level = LevelVersion(run.levelId, run.levelVersion);
    const std::string country(EnumName(run.country));
    const int64_t rank = TimeRank(run.time, run.date);
    // Runs without a global or season place go to a list of their own, so that runs.time holds
    // none of them.
    const bool hasPlace = run.global || run.season > 0;
    Places places{
        {"runs.level", level, 0},
        {hasPlace ? "runs.time" : "runs.raceTime", level, run.time},
        {"runs.user", run.user.id, Moment(run.date)},
        {"runs.user", Scope(run.user.id, level), run.time}};
    if (run.state == RunState::VALIDATION_ERROR) places.push_back({"runs.unanswered", "", Moment(run.date)});
    // A banned runner's run keeps the places above, so it can still be found by level and by user.
    if (run._isOfBanned) return places;
    // Hidden runs use the same scopes in another list, so they never take a rank from the others.
    const std::string_view list = run.shadowRun ? "runs.shadow" : "runs";
    if (run.global) {
        places.push_back({list, level, rank});
        places.push_back({list, Scope(level, country), rank});
    }
    // A run that is both global and of season 7 stands in four scopes: the level's, the level's
    // with its country, and both again with the 7.
    if (run.season > 0) {
        places.push_back({list, Scope(level, run.season), rank});
        places.push_back({list, Scope(level, run.season, country), rank});
    }
    // The word "league" keeps these scopes apart from those that have a season in that position.
    if (run.clubLeagueSeason > 0) {
        places.push_back(
            {list, Scope(level, "league", run.clubLeagueSeason, run.clubLeagueNum, run.clubLeagueGroup),
             rank});
    }
    return places;
}

Places Collection<TeamSurvivalRun>::GetPlaces(const TeamSurvivalRun& run) {
    const std::string level = LevelVersion(run.levelId, run.levelVersion);
    Places places{{"teamSurvivalRuns", Scope(level, run.tag), TimeRank(run.time, run.date)}};
    // A run of three users has four places: one ranked by time and date, and one with the plain
    // time for each user.
    for (const std::string& userId : run.userIds) {
        places.push_back({"teamSurvivalRuns.user", Scope(level, userId), run.time});
    }
    return places;
}

Places Collection<BotRun>::GetPlaces(const BotRun& run) {
    return {{"botRuns", LevelVersion(run.levelId, run.levelVersion), run.time}};
}

Places Collection<StoredTeam>::GetPlaces(const StoredTeam& team) {
    return {{"competitiveTeams", std::to_string(team._season), RankOf(team.elo, team._eloUpdateDate)}};
}

Places Collection<StoredRanked>::GetPlaces(const StoredRanked& ranked) {
    Places places{{"userRanked.all", "", 0}};
    // Players without points and banned ones stay in userRanked.all alone.
    if (ranked.speedPoints > 0 && !ranked._isBanned) {
        // Two decimals of the points survive as a whole number: 12.34 becomes 1234.
        places.push_back(
            {"userRanked", "", RankOf(int(std::lround(ranked.speedPoints * 100)), ranked._date)});
    }
    return places;
}

}
