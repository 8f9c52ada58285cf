// Reports about players, levels and clubs, and the penalties that follow.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

enum class ClubReportType : int32_t;
enum class LevelReportType : int32_t;
enum class UserReportType : int32_t;
struct UserReport;

template <template <class...> class Side>
struct ReportCalls {
    template <class... Types>
    using Call = Side<ReportServiceResult, Types...>;

    // Those before that date, the latest first.
    static constexpr Call<Takes<std::string, DateTime>, std::vector<UserReport>> GetUserReports{
        "report/getUserReport", {"reportedUserId", "lastDate"}, {"userReports"}};
    // The run, race, event and chat line that it is about, each where there is one, and the reporter's words.
    static constexpr Call<
        Takes<std::string, UserReportType, std::string, std::string, std::string, std::string, std::string>>
        ReportUser{
            "report/reportUser",
            {"reportedUserId", "type", "runId", "raceId", "eventId", "messageText", "text"}};
    static constexpr Call<Takes<std::string, LevelReportType, std::string>> ReportLevel{
        "report/reportLevel", {"levelId", "type", "text"}};
    static constexpr Call<Takes<std::string, ClubReportType, std::string>> ReportClub{
        "report/reportClub", {"clubId", "type", "text"}};
    static constexpr Call<Takes<std::string>> MarkPenaltyAsSeen{"report/markPenaltyAsSeen", {"penaltyId"}};
};

}
