// Levels that players share, their submissions to contests and to the daily feature, and reports about them.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

enum class DailyLevelSubmissionState : int32_t;
struct DailyLevelSubmission;
struct Level;
struct LevelSubmission;
struct LevelSubmissionReview;
struct LocalLevel;

template <template <class...> class Side>
struct LevelCalls {
    template <class... Types>
    using Call = Side<LevelServiceResult, Types...>;

    // Reading. Pages go on after the last row that the caller has; the first one follows none. The order is a
    // member of Level, the direction "asc" or "desc".
    static constexpr Call<Takes<std::optional<Level>>, std::vector<Level>> GetUserLevels{
        "level/getUserLevels", {"lastLevel"}, {"levels"}};
    static constexpr Call<
        Takes<std::string, std::string, std::string, std::optional<Level>>, std::vector<Level>>
        GetLevels{"level/getLevels", {"sortOrder", "sortDirection", "name", "lastLevel"}, {"levels"}};
    static constexpr Call<Takes<std::vector<std::string>>, std::vector<Level>> GetSpecificLevels{
        "level/getSpecificLevels", {"levelIds"}, {"levels"}};
    static constexpr Call<
        Takes<std::string, std::string, std::string, std::optional<Level>>, std::vector<Level>>
        GetAuthorLevels{
            "level/getAuthorLevels", {"authorId", "sortOrder", "sortDirection", "lastLevel"}, {"levels"}};
    static constexpr Call<Takes<std::string, int32_t>, std::vector<Level>> GetTopReportedLevels{
        "level/getTopReportedLevels", {"lastLevelId", "lastPendingReports"}, {"levels"}};
    static constexpr Call<Takes<std::string, int32_t>, std::vector<uint8_t>> GetLevelData{
        "level/getLevelData", {"levelId", "levelVersion"}, {"levelData"}};

    // Sharing: the level's entry, its file as it is stored, and the compressed replay of its author, if there
    // is one. Forcing is a developers' wish that the server may grant.
    static constexpr Call<Takes<LocalLevel, std::vector<uint8_t>, std::vector<uint8_t>, bool>> UploadLevel{
        "level/uploadLevel", {"localLevel", "levelData", "replayData", "force"}};
    static constexpr Call<Takes<LocalLevel, std::vector<uint8_t>, std::vector<uint8_t>>> UploadRankedLevel{
        "level/uploadRankedLevel", {"localLevel", "levelData", "replayData"}};
    static constexpr Call<Takes<std::string>> DeleteLevel{"level/deleteLevel", {"levelId"}};
    static constexpr Call<Takes<std::string, bool>> SetLevelLike{"level/setLevelLikeV2", {"levelId", "like"}};

    // Contests.
    static constexpr Call<Takes<std::string>, std::vector<LevelSubmission>> GetLevelSubmissions{
        "level/getLevelSubmissions", {"code"}, {"levelSubmissions"}};
    static constexpr Call<Takes<std::string, float, std::string>, std::shared_ptr<LevelSubmissionReview>>
        PostLevelSubmissionReview{
            "level/postLevelSubmissionReview", {"levelSubmissionId", "score", "text"}, {"review"}};
    static constexpr Call<Takes<std::string>> DeleteLevelSubmissionReview{
        "level/deleteLevelSubmissionReview", {"levelSubmissionId"}};
    static constexpr Call<Takes<std::string, std::string>> AddLevelSubmissionToVault{
        "level/addLevelSubmissionToVault", {"levelSubmissionId", "vault"}};
    static constexpr Call<Takes<std::string>> RemoveLevelSubmissionFromVault{
        "level/removeLevelSubmissionFromVault", {"levelSubmissionId"}};

    // The level of the day. The statistics count what is pending and what is queued. Reviewers say which
    // version they have seen: its author may have gone on since.
    static constexpr Call<
        Takes<DailyLevelSubmissionState, std::string, DateTime>, std::vector<DailyLevelSubmission>>
        GetDailyLevelSubmissions{
            "level/getDailyLevelSubmissions",
            {"state", "sortDirection", "lastDate"},
            {"dailyLevelSubmissions"}};
    static constexpr Call<Takes<>, int32_t, int32_t> GetDailyLevelSubmissionStats{
        "level/getDailyLevelSubmissionStats", {}, {"pendingTotalCount", "queuedTotalCount"}};
    static constexpr Call<
        Takes<std::string, DailyLevelSubmissionState, std::vector<std::string>, bool, std::optional<int32_t>>>
        SetDailyLevelSubmissionState{
            "level/setDailyLevelSubmissionState",
            {"dailyLevelSubmissionId", "state", "tags", "force", "levelVersion"}};
    static constexpr Call<Takes<std::string, std::vector<std::string>, std::optional<int32_t>>>
        CreateDailyLevelSubmissionFromLevel{
            "level/createDailyLevelSubmissionFromLevel", {"levelId", "tags", "levelVersion"}};

    // Moderators.
    static constexpr Call<Takes<std::string>> DeleteAnyLevel{"level/deleteAnyLevel", {"levelId"}};
    static constexpr Call<Takes<std::string>> ResetPendingReports{"level/resetPendingReports", {"levelId"}};
};

}
