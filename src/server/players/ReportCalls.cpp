// Reports against players, levels and clubs, for moderators to look at.
#include "engine/base/Unicode.h"
#include "src/server/Call.h"
#include "src/server/players/Names.h"
#include "src/server/players/Players.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/calls/ServiceResults.h"

namespace Brastel {

namespace {

using enum ReportServiceResult;

constexpr int PAGE = 20, LONGEST_TEXT = 500, LONGEST_ID = 64;

std::string ReadText(const Call& call, std::string_view member) {
    const std::string text = Cleaned(call.Text(member));
    return std::string(Unicode::Part(text, 0, LONGEST_TEXT));
}

std::string ReadId(const Call& call, std::string_view member) {
    std::string id = call.Text(member);
    Require(id.size() <= LONGEST_ID);
    return id;
}

void RequireNoBan(const Call& call) {
    if (IsBanned(call.GetUser(), call.now)) throw Refusal(INVALID_DATA, 403);
}

// Keeps it in place of the same one of before. Nobody gets anybody up the list alone: the caller's reports of
// a type count once, until a moderator has looked at them all.
void Keep(Call& call, Report report, std::string_view type, int& pendingReports) {
    const std::string id = call.userId + "." + report._targetId + "." + std::string(type);
    report.reporterUserId = call.userId;
    report.date = call.now;
    report._type = type;
    const Report* old = call.store.Find<Report>(id);
    if (pendingReports == 0 || !old || !old->_isPending) ++pendingReports;
    call.store.Make<Report>(id, std::move(report));
}

Json GetUserReport(Call& call) {
    const ListQuery query{
        .scope = call.Text("reportedUserId"),
        .limit = PAGE,
        .descending = true,
        .after = std::pair<ListValue, std::string>(Moment(call.Get<DateTime>("lastDate")), "")};
    std::vector<UserReport> reports;
    for (const std::string& id : call.store.List("reports", query))
        reports.push_back(call.store.Get<Report>(id));
    return Json::Record({{"userReports", ToJson(reports)}});
}

Json ReportUser(Call& call) {
    Report report;
    report.userId = report._targetId = call.Text("reportedUserId");
    report.type = call.Get<UserReportType>("type");
    report.runId = ReadId(call, "runId");
    report.raceId = ReadId(call, "raceId");
    report.eventId = ReadId(call, "eventId");
    report.messageText = ReadText(call, "messageText");
    report.text = ReadText(call, "text");
    Require(report.userId != call.userId);
    RequireNoBan(call);
    if (!call.store.Find<User>(report.userId)) throw Refusal(USER_NOT_FOUND);
    const std::string_view type = EnumName(report.type);
    Keep(call, report, type, call.store.Edit<User>(report.userId).pendingReports);
    return Json::Record();
}

Json ReportLevel(Call& call) {
    Report report;
    report._targetId = call.Text("levelId");
    const auto type = call.Get<LevelReportType>("type");
    report.text = ReadText(call, "text");
    RequireNoBan(call);
    const StoredLevel* level = call.store.Find<StoredLevel>(report._targetId);
    if (!level || level->_isDeleted) throw Refusal(LEVEL_NOT_FOUND);
    Keep(call, report, EnumName(type), call.store.Edit<StoredLevel>(report._targetId).pendingReports);
    return Json::Record();
}

Json ReportClub(Call& call) {
    Report report;
    report._targetId = call.Text("clubId");
    const auto type = call.Get<ClubReportType>("type");
    report.text = ReadText(call, "text");
    RequireNoBan(call);
    if (!call.store.Find<Club>(report._targetId)) throw Refusal(CLUB_NOT_FOUND);
    Keep(call, report, EnumName(type), call.store.Edit<Club>(report._targetId).pendingReports);
    return Json::Record();
}

Json MarkPenaltyAsSeen(Call& call) {
    UserPenalty* penalty = FindBy(call.EditUser().penalties, &UserPenalty::id, call.Text("penaltyId"));
    if (penalty) penalty->seen = true;
    return Json::Record();
}

}

void AddReportCalls(Routes& routes) {
    routes.Add("report/getUserReport", GetUserReport, {.right = Right::MODERATOR});
    routes.Add("report/reportUser", ReportUser);
    routes.Add("report/reportLevel", ReportLevel);
    routes.Add("report/reportClub", ReportClub);
    routes.Add("report/markPenaltyAsSeen", MarkPenaltyAsSeen);
}

}
