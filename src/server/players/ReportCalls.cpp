// Reports against players, levels and clubs, for moderators to look at.
#include "src/shared/records/calls/ReportCalls.h"

#include <algorithm>

#include "engine/base/Unicode.h"
#include "src/server/Call.h"
#include "src/server/players/Names.h"
#include "src/server/players/Players.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/core/Find.h"

namespace Brastel {

namespace {

using enum ReportServiceResult;

// All of these limit what one caller can ask for or store: the size of a page for moderators, the
// free text of a report, and each id that is sent along with it.
constexpr int PAGE = 20, LONGEST_TEXT = 500, LONGEST_ID = 64;
constexpr int MOST_QUOTES = 10;  // of a player, by the same reporter for the same reason

// The text is cleaned first and cut afterwards, so the 500 are counted in what is really kept.
std::string Shortened(const std::string& text) {
    return std::string(Unicode::Part(Cleaned(text), 0, LONGEST_TEXT));
}

// The same refusal for each kind of report. The calls below ask for it before they edit the
// target, so a banned caller changes no counter.
void RequireNoBan(const Call& call) { RequireNoBan(call, INVALID_DATA, 403); }

// Keeps it in place of the same one of before; one about another line or name is another one. Nobody gets
// anybody up the list alone: the caller's reports of a type count once, until a moderator has looked at them
// all.
void Keep(
    Call& call, Report report, std::string_view type, int& pendingReports, const std::string& quote = "") {
    // Reporter, target and type make the id, so a second report of the same kind lands on the
    // first. It also serves as the prefix for counting, which is why the quote is added only
    // later.
    std::string id = call.userId + "." + report._targetId + "." + std::string(type);
    const std::vector<std::string> pending = call.store.List("reports.pending", {.scope = report._targetId});
    // Counted before Make, or the new report would find itself and never raise the counter. Two
    // different lines by the same player, reported by one caller for one reason, make two records
    // but raise pendingReports by 1.
    const auto own = std::ranges::count_if(pending, [&](auto& other) { return other.starts_with(id); });
    if (pendingReports == 0 || own == 0) ++pendingReports;
    // With ten of them pending, the hash is left out: each further line then shares the plain id
    // and replaces the one before it, so the number of records stays bounded.
    if (!quote.empty() && own < MOST_QUOTES) id += "." + HashToken(quote);
    report.reporterUserId = call.userId;
    report.date = call.now;
    report._type = type;
    call.store.Make<Report>(id, std::move(report));
}

std::vector<UserReport> GetUserReports(Call& call, const std::string& userId, DateTime lastDate) {
    // Newest first, going on from the date that the caller passes, at most 20 at a time.
    const ListQuery query{
        .scope = userId,
        .limit = PAGE,
        .descending = true,
        .after = std::pair(ListValue(Moment(lastDate)), std::string())};
    std::vector<UserReport> reports;
    for (const std::string& id : call.store.List("reports", query))
        reports.push_back(call.store.Get<Report>(id));
    return reports;
}

// Whether that player has said so where the reporter is, and may have left since.
bool HasSaid(const Call& call, const std::string& userId, const std::string& text) {
    // Both the speaker and the whole text must match exactly, so the text has to be compared as it
    // came, before anything cleans or shortens it.
    const auto isLine = [&](const auto& event) {
        const Json *speaker = event.data.Find("userId"), *said = event.data.Find("text");
        return speaker && said && *speaker == Json(userId) && *said == Json(text);
    };
    // A lobby or group that isn't found counts as one where nothing was said.
    const auto isLineIn = [&](const auto* room) {
        return room && std::ranges::any_of(room->lastEvents, isLine);
    };
    const UserRoom& room = call.GetRoom();
    // The rooms and the club are those of the reporter, not of the accused: only what the reporter
    // could have read there is confirmed.
    return isLineIn(call.store.Find<StoredLobby>(room.lobbyId)) ||
           isLineIn(call.store.Find<Group>(room.groupId)) ||
           std::ranges::any_of(
               call.store.List("clubEvents", {.scope = call.GetUser().club.clubId}),
               [&](const std::string& id) { return isLine(call.store.Get<StoredClubEvent>(id)); });
}

void ReportUser(
    Call& call, const std::string& userId, UserReportType type, const std::string& runId,
    const std::string& raceId, const std::string& eventId, const std::string& messageText,
    const std::string& text) {
    for (const std::string* id : {&runId, &raceId, &eventId}) Require(id->size() <= LONGEST_ID);
    Report report;
    report.userId = report._targetId = userId;
    report.type = type;
    report.runId = runId;
    report.raceId = raceId;
    report.eventId = eventId;
    // What isn't there, or no longer, is the reporter's word.
    const bool isName = type == UserReportType::INAPPROPRIATE_NAME,
               isQuote = !isName && HasSaid(call, userId, messageText);
    if (isQuote) report.messageText = messageText;
    // An unconfirmed line goes into the reporter's own text, in quotation marks: "hi" with the
    // text rude becomes "hi", a line break, then rude. A confirmed one stands alone in
    // messageText. The cut comes last, so the quotation counts towards the 500.
    report.text = Shortened(isQuote || messageText.empty() ? text : '"' + messageText + "\"\n" + text);
    Require(report.userId != call.userId);
    RequireNoBan(call);
    if (!call.store.Find<User>(report.userId)) throw Refusal(USER_NOT_FOUND);
    User& user = call.store.Edit<User>(report.userId);
    if (isName) report.messageText = user.displayName;  // it may be another one when a moderator looks
    // The name or line tells reports of one type apart. The line is passed even when it wasn't
    // confirmed, so that different claims don't replace each other.
    Keep(call, report, EnumName(type), user.pendingReports, isName ? user.displayName : messageText);
}

void ReportLevel(Call& call, const std::string& levelId, LevelReportType type, const std::string& text) {
    Report report;
    report._targetId = levelId;
    report.text = Shortened(text);
    RequireNoBan(call);
    const StoredLevel* level = call.store.Find<StoredLevel>(report._targetId);
    // A level marked as deleted still has its record, so finding one isn't enough.
    if (!level || level->_isDeleted) throw Refusal(LEVEL_NOT_FOUND);
    // Keep raises the counter through this reference. Without a quote there is one record for each
    // reporter, level and type.
    Keep(call, report, EnumName(type), call.store.Edit<StoredLevel>(report._targetId).pendingReports);
}

void ReportClub(Call& call, const std::string& clubId, ClubReportType type, const std::string& text) {
    Report report;
    report._targetId = clubId;
    report.text = Shortened(text);
    RequireNoBan(call);
    if (!call.store.Find<Club>(report._targetId)) throw Refusal(CLUB_NOT_FOUND);
    Keep(call, report, EnumName(type), call.store.Edit<Club>(report._targetId).pendingReports);
}

void MarkPenaltyAsSeen(Call& call, const std::string& penaltyId) {
    // Looked up among the caller's own penalties only, so the id of somebody else's finds nothing,
    // and an unknown id changes nothing.
    UserPenalty* penalty = FindBy(call.EditUser().penalties, &UserPenalty::id, penaltyId);
    if (penalty) penalty->seen = true;
}

}

void AddReportCalls(Routes& routes) {
    using Calls = ReportCalls<Served>;
    // This call alone names a right, as it shows what others have reported.
    routes.Add(Calls::GetUserReports, GetUserReports, {.right = Right::MODERATOR});
    routes.Add(Calls::ReportUser, ReportUser);
    routes.Add(Calls::ReportLevel, ReportLevel);
    routes.Add(Calls::ReportClub, ReportClub);
    routes.Add(Calls::MarkPenaltyAsSeen, MarkPenaltyAsSeen);
}

}
