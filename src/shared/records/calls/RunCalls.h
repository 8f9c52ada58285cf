// Runs: their replays, the rankings of a level, and the recorded runs that play as bots.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

// Describes the calls that fetch, rank, store and delete runs, with solo runs, team survival runs
// and bot runs kept apart by type and path. A level is given by its id and its version together.
// Seasonal calls take a season number after these two, and the global ones leave it out. Rankings
// of solo runs answer with a list and a position, the team survival ranking with a list alone.
// Types and names are matched by position, which matters where neighbours share a type, as version
// and season do.
enum class BotRunDifficulty : int32_t;
enum class Country : int32_t;
enum class MedalType : int32_t;
struct BotRun;
struct Reward;
struct Run;
struct TeamSurvivalRun;
struct UserRankedLevel;

template <template <class...> class Side>
struct RunCalls {
    // Puts the service's result type first, so the calls below give just Takes and their answers.
    template <class... Types>
    using Call = Side<RunServiceResult, Types...>;

    // One run; null when the player has none there.
    static constexpr Call<Takes<std::string>, std::shared_ptr<Run>> GetRun{"run/getRun", {"runId"}, {"run"}};
    // Answers with bytes, not with a Run. It takes the level and version besides the run id, while
    // GetRun needs the run id alone.
    static constexpr Call<Takes<std::string, int32_t, std::string>, std::vector<uint8_t>> GetReplayData{
        "run/getReplayData", {"levelId", "levelVersion", "runId"}, {"replayData"}};
    // Version and season are both int32_t, so swapping them compiles. Arguments of 2 and 7 after
    // the level id mean version 2, season 7.
    static constexpr Call<Takes<std::string, int32_t, int32_t>, std::shared_ptr<Run>> GetUserBestSeasonRun{
        "run/getUserBestSeasonRun", {"levelId", "levelVersion", "season"}, {"run"}};
    // Without a season, unlike the call above; no user id is passed in either.
    static constexpr Call<Takes<std::string, int32_t>, std::shared_ptr<Run>> GetUserBestGlobalRun{
        "run/getUserBestGlobalRun", {"levelId", "levelVersion"}, {"run"}};
    // The tag narrows the search; the global call below has the same answer type but takes no tag.
    static constexpr Call<Takes<std::string, int32_t, std::string>, std::shared_ptr<TeamSurvivalRun>>
        GetUserBestTagTeamSurvivalRun{
            "run/getUserBestTagTeamSurvivalRun", {"levelId", "levelVersion", "tag"}, {"run"}};
    static constexpr Call<Takes<std::string, int32_t>, std::shared_ptr<TeamSurvivalRun>>
        GetUserBestGlobalTeamSurvivalRun{
            "run/getUserBestGlobalTeamSurvivalRun", {"levelId", "levelVersion"}, {"run"}};

    // Rankings, best first, and the player's own place in them.
    static constexpr Call<Takes<std::string, int32_t, int32_t>, std::vector<Run>, int32_t>
        GetBestSeasonWorldRuns{
            "run/getBestSeasonWorldRuns", {"levelId", "levelVersion", "season"}, {"runs", "position"}};
    // The same as the world ranking with a Country added at the end, so the first three arguments
    // keep their places.
    static constexpr Call<Takes<std::string, int32_t, int32_t, Country>, std::vector<Run>, int32_t>
        GetBestSeasonRegionRuns{
            "run/getBestSeasonRegionRuns",
            {"levelId", "levelVersion", "season", "country"},
            {"runs", "position"}};
    static constexpr Call<Takes<std::string, int32_t>, std::vector<Run>, int32_t> GetBestGlobalWorldRuns{
        "run/getBestGlobalWorldRuns", {"levelId", "levelVersion"}, {"runs", "position"}};
    static constexpr Call<Takes<std::string, int32_t, Country>, std::vector<Run>, int32_t>
        GetBestGlobalRegionRuns{
            "run/getBestGlobalRegionRuns", {"levelId", "levelVersion", "country"}, {"runs", "position"}};
    // Version, season, leagueNum and group are four int32_t in a row, so the compiler can't notice
    // a wrong order; the names list is the one guide.
    static constexpr Call<Takes<std::string, int32_t, int32_t, int32_t, int32_t>, std::vector<Run>, int32_t>
        GetBestClubLeagueRuns{
            "run/getBestClubLeagueRuns",
            {"levelId", "levelVersion", "season", "leagueNum", "group"},
            {"runs", "position"}};
    // There is no position in the answer, so code written for the solo rankings can't read one
    // here.
    static constexpr Call<Takes<std::string, int32_t, std::string>, std::vector<TeamSurvivalRun>>
        GetBestTeamSurvivalRuns{"run/getBestTeamSurvivalRuns", {"levelId", "levelVersion", "tag"}, {"runs"}};

    // Storing. Times are milliseconds, replays gzip streams; a run may come without one. Behind the stored
    // run stand what it earned, the medal that was rewarded, and the player's new standing in ranked play,
    // which counts only with a record.
    static constexpr Call<
        Takes<
            std::string, std::string, int32_t, int32_t, bool, std::string, bool, int64_t,
            std::vector<int64_t>, MedalType, std::vector<uint8_t>>,
        std::shared_ptr<Run>, std::vector<Reward>, MedalType, std::shared_ptr<UserRankedLevel>, int32_t,
        int32_t>
        AddRun{
            "run/addRun",
            {"runId", "levelId", "levelVersion", "season", "global", "raceId", "clubLeague", "time",
             "lapTimes", "medalType", "replayData"},
            {"run", "rewards", "rewardedMedalType", "userRankedLevel", "speedPoints", "rankedPosition"}};
    // Takes a medal but no run, time or replay. Its two answers carry the same names and types as
    // in AddRun, and the medal sent as "medalType" is kept apart from the one that comes back as
    // "rewardedMedalType".
    static constexpr Call<Takes<std::string, int32_t, MedalType>, std::vector<Reward>, MedalType>
        CheckRunRewards{
            "run/checkRunRewards",
            {"levelId", "levelVersion", "medalType"},
            {"rewards", "rewardedMedalType"}};
    // Passes the replay by run id and race id, with no level or version, and answers with the team
    // survival run.
    static constexpr Call<
        Takes<std::string, std::string, std::vector<uint8_t>>, std::shared_ptr<TeamSurvivalRun>>
        AddTeamSurvivalReplay{"run/addTeamSurvivalReplay", {"runId", "raceId", "replayData"}, {"run"}};
    // With the runner's name and looks of today.
    static constexpr Call<Takes<std::string>> UpdateRunInfo{"run/updateRunInfo", {"runId"}};
    // The flag is passed as a value, so the same call sets and clears it; it is not a toggle.
    static constexpr Call<Takes<std::string, bool>> SetShadowRun{"run/setShadowRun", {"runId", "shadowRun"}};
    static constexpr Call<Takes<std::string>> DeleteRun{"run/deleteRun", {"runId"}};
    // Has its own path, since DeleteRun takes the same single string and the type couldn't tell
    // the two kinds of run apart.
    static constexpr Call<Takes<std::string>> DeleteTeamSurvivalRun{"run/deleteTeamSurvivalRun", {"runId"}};

    // Bots.
    static constexpr Call<Takes<
        std::string, std::string, int32_t, double, BotRunDifficulty, int64_t, std::vector<int64_t>,
        std::vector<uint8_t>, std::vector<uint8_t>>>
        AddBotRun{
            "run/addBotRun",
            {"runId", "levelId", "levelVersion", "duration", "difficulty", "time", "lapTimes", "replayData",
             "characterReplayData"}};
    static constexpr Call<Takes<std::string>> DeleteBotRun{"run/deleteBotRun", {"runId"}};
    // The answer is a list without a position, as bot runs are fetched by level and version and no
    // player's place is given.
    static constexpr Call<Takes<std::string, int32_t>, std::vector<BotRun>> GetBotRuns{
        "run/getBotRuns", {"levelId", "levelVersion"}, {"botRuns"}};
};

}
