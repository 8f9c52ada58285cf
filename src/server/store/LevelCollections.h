// Where the store keeps levels, runs, results and rankings, as Collections.h does it for players.
#pragma once

#include <string>
#include <vector>

#include "src/server/store/Collections.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/players/Leaderboard.h"

namespace Brastel {

// "night_walk-1": in scopes and names of files.
inline std::string LevelVersion(std::string_view levelId, int levelVersion) {
    return std::string(levelId) + "-" + std::to_string(levelVersion);
}

// When a run was run, from its value in lists that begin with the fastest one. In whole seconds.
DateTime DateOfTimeRank(int64_t rank);

// An uploaded level. Its author has only the id, and there is no thumbnail: both are filled in when it is
// sent. What is left of a deleted one keeps its id and version from being used again.
struct StoredLevel : Level {
    bool _isDeleted = false;
    std::vector<int> _versions;         // whose files are there
    std::vector<int> _deletedVersions;  // on which there may still be runs
    int64_t _size = 0;                  // of all its files
};
DESCRIBE_DERIVED(StoredLevel, Level, _isDeleted, _versions, _deletedVersions, _size)
template <>
struct Collection<StoredLevel> {
    static constexpr const char* NAME = "levels";
    // Public ones: levels.SORTORDER, as the client names it; levels.author.likes and
    // levels.author.creationDate by author; levels.reports. All: levels.own and levels.size by author. And
    // levels.deletedVersions, also of those that are gone.
    static Places GetPlaces(const StoredLevel&);
};

template <>
struct Collection<LevelSubmission> {
    static constexpr const char* NAME = "levelSubmissions";
    static Places GetPlaces(const LevelSubmission&);  // levelSubmissions by code, .level and .vault
};
template <>
struct Collection<DailyLevelSubmission> {
    static constexpr const char* NAME = "dailyLevelSubmissions";
    static Places GetPlaces(const DailyLevelSubmission&);  // by state
};

struct StoredRun : Run {
    bool _isOfBanned = false;  // its runner is banned for ever: it stands in no ranking
};
DESCRIBE_DERIVED(StoredRun, Run, _isOfBanned)
template <>
struct Collection<StoredRun> {
    static constexpr const char* NAME = "runs";
    // runs by LEVEL, LEVEL.COUNTRY, LEVEL.SEASON, LEVEL.SEASON.COUNTRY and LEVEL.league.SEASON.LEAGUE.GROUP,
    // the fastest first, where LEVEL is one version; runs.shadow the same for hidden ones; runs.level by
    // LEVEL; runs.time by LEVEL, the fastest first, and runs.raceTime the same for those that are kept for
    // their race alone; runs.user by USER and USER.LEVEL; runs.unanswered: those that the validation service
    // hasn't seen yet, the oldest first
    static Places GetPlaces(const StoredRun&);
};
template <>
struct Collection<TeamSurvivalRun> {
    static constexpr const char* NAME = "teamSurvivalRuns";
    static Places GetPlaces(const TeamSurvivalRun&);  // by LEVEL.TAG; teamSurvivalRuns.user by LEVEL.USER
};
template <>
struct Collection<BotRun> {
    static constexpr const char* NAME = "botRuns";
    static Places GetPlaces(const BotRun&);  // by LEVEL, the fastest first
};

// A match with its results.
struct StoredMatch {
    std::string levelId;
    int levelVersion = 0;
    std::vector<std::string> userIds;
    DateTime date;
    Json record;
};
DESCRIBE(StoredMatch, levelId, levelVersion, userIds, date, record)
template <>
struct Collection<StoredMatch> {
    static constexpr const char* NAME = "races";
    static Places GetPlaces(const StoredMatch& match) { return {{"races", "", Moment(match.date)}}; }
};

// Two players who race as a team, under both ids in their order.
struct StoredTeam : Competitive2v2LeaderboardTeam {
    int _season = 0, _maxElo = 0, _maxLeagueNum = 0;
    DateTime _eloUpdateDate;
};
DESCRIBE_DERIVED(StoredTeam, Competitive2v2LeaderboardTeam, _season, _maxElo, _maxLeagueNum, _eloUpdateDate)
template <>
struct Collection<StoredTeam> {
    static constexpr const char* NAME = "competitiveTeams";
    static Places GetPlaces(const StoredTeam&);  // competitiveTeams by season
};

// The final list of a season, under KIND.SEASON.
struct FinalList {
    Json leaderboard;
};
DESCRIBE(FinalList, leaderboard)
template <>
struct Collection<FinalList> : WithoutLists<FinalList> {
    static constexpr const char* NAME = "leaderboards";
};

struct StoredRankedPack : RankedLevelPack {
    int _place = 0;  // among those of its season
};
DESCRIBE_DERIVED(StoredRankedPack, RankedLevelPack, _place)
template <>
struct Collection<StoredRankedPack> {
    static constexpr const char* NAME = "rankedLevels";
    static Places GetPlaces(const StoredRankedPack& pack) {
        return {{"rankedLevels", "", pack.requiredSeason + pack._place / 1000.0}};
    }
};
struct StoredRanked : UserRanked {
    std::string _userId;
    DateTime _date;          // of the newest points
    bool _isBanned = false;  // from ranked levels
};
DESCRIBE_DERIVED(StoredRanked, UserRanked, _userId, _date, _isBanned)
template <>
struct Collection<StoredRanked> {
    static constexpr const char* NAME = "userRanked";
    static Places GetPlaces(const StoredRanked&);  // userRanked: the most speed points first; userRanked.all
};

}
