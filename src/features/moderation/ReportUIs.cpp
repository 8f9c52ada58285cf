/*
 * Runs the three report dialogs, which share one form. Open remembers what is being reported and
 * resets the form with the reasons of the matching enum; a click on the report button sends the
 * chosen reason and the text to the server. ThenClose handles the answer for all three, closing
 * the dialog and thanking the player only when the report has gone through, with the same click
 * handler as the retry.
 */
#include "src/features/moderation/ReportUIs.h"

#include "src/client/backend/calls/ReportService.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

REGISTER_COMPONENT(ReportForm)
REGISTER_COMPONENT(UserReportUI)
REGISTER_COMPONENT(ClubReportUI)
REGISTER_COMPONENT(LevelReportUI)

namespace {

// In the language of this moment.
template <class Type>
std::vector<std::string> GetReasons() {
    // The order of the enum is kept, because the dialogs cast the chosen index back to the same
    // type. This needs values that count up from 0.
    std::vector<std::string> texts;
    for (const auto& [name, type] : ENUM_ENTRIES<Type>) texts.push_back(GetText(type));
    return texts;
}

// The form stays as it is until the report has arrived.
auto ThenClose(BaseUI& dialog, std::function<void()> retry) {
    // The dialog is held by Ref, as it may be gone by the time of the answer. The alert is shown
    // either way.
    return WhenAnswered(std::move(retry), [dialog = Ref(&dialog)] {
        if (dialog) dialog->Close();
        ShowAlert("report_success");
    });
}

}

void ReportForm::Reset(std::vector<std::string> reasons) {
    std::vector<Dropdown::Option> options;
    for (std::string& reason : reasons) options.push_back({std::move(reason)});
    reasonDropdown->SetOptions(std::move(options));
    reasonDropdown->SetIndexWithoutNotify(0);
    textInputField->SetText("");
}

void UserReportUI::Open(
    const std::string& newUserId, const std::string& runId, const std::string& raceId,
    const std::string& eventId, const std::string& messageText) {
    UserReportUIBase::Open();
    userId = newUserId;
    // Copied in the order of the struct's fields, and kept until the click, when the caller's
    // strings may no longer exist.
    context = {runId, raceId, eventId, messageText};
    form->Reset(GetReasons<UserReportType>());
}

void UserReportUI::OnClickReport() {
    // This is also the retry, which may come after the dialog was closed; then nothing is sent. A
    // retry reads the form anew, so changes made in between go with it.
    if (!IsOpen()) return;
    ReportService::ReportUser(
        userId, UserReportType(form->Reason()), context.runId, context.raceId, context.eventId,
        context.messageText, form->Text(), ThenClose(*this, [this] { OnClickReport(); }));
}

void ClubReportUI::Open(const std::string& newClubId) {
    ClubReportUIBase::Open();
    clubId = newClubId;
    form->Reset(GetReasons<ClubReportType>());
}

void ClubReportUI::OnClickReport() {
    if (!IsOpen()) return;
    ReportService::ReportClub(
        clubId, ClubReportType(form->Reason()), form->Text(), ThenClose(*this, [this] { OnClickReport(); }));
}

void LevelReportUI::Open(const std::string& newLevelId) {
    LevelReportUIBase::Open();
    levelId = newLevelId;
    form->Reset(GetReasons<LevelReportType>());
}

void LevelReportUI::OnClickReport() {
    if (!IsOpen()) return;
    ReportService::ReportLevel(
        levelId, LevelReportType(form->Reason()), form->Text(),
        ThenClose(*this, [this] { OnClickReport(); }));
}

}
