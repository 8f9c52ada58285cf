/*
 * Lets a moderator see, add and delete one player's penalties and page through the reports about
 * that player. Open copies the player, makes fresh report pages and fills the dropdowns, and
 * UpdateUI then draws the chosen tab. Adding and deleting go to the server first; the dialog's own
 * copy of the player changes when the answer comes, and UpdateUI redraws from it. The dropdowns
 * work by index, so their options have to stay in step with the arrays and the enum behind them.
 */
#include "src/features/moderation/ManagePenaltiesUI.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/ReportService.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(PenaltyItem)
REGISTER_COMPONENT(ReportItem)
REGISTER_COMPONENT(ManagePenaltiesUI)

namespace {

// Open makes one option for each entry, in this order, and AddPenalty uses the chosen index to
// read the array again: index 2 is 7 days.
constexpr std::array DURATIONS_DAYS{1, 3, 7, 14, 21, 28};
// A page of reports with fewer rows than this counts as the last: 20 rows keep the list going, 19
// end it. If the server gave smaller pages than this, the list would stop after its first one.
constexpr size_t PENALTIES_A_PAGE = 20;

// Whatever end the call for it has carried.
bool IsForEver(PenaltyType type) {
    using enum PenaltyType;
    return type == PERMANENT_BAN || type == PERMANENT_LEVEL_UPLOAD_BAN || type == PERMANENT_RANKED_BAN;
}

// Backwards in time, from now.
std::shared_ptr<Pages<UserReport>> GetReports(const std::string& userId) {
    // The date of the last known row is where the next page starts, so the rows must stay in the
    // order in which they came. With none known there is no last row, and the server's present
    // time takes its place.
    return std::make_shared<Pages<UserReport>>([userId](const std::vector<UserReport>& known, auto answer) {
        ReportService::GetUserReports(
            userId, known.empty() ? ServerTime::Now() : known.back().date,
            [answer](ReportServiceResult result, const std::vector<UserReport>& page) {
                answer(result, page, page.size() < PENALTIES_A_PAGE);
            });
    });
}

}

// --- Rows -------------------------------------------------------------------------------------------------

void PenaltyItem::Initialize(const UserPenalty& newPenalty) {
    penalty = newPenalty;
    typeLabel->SetText(StringUtils::NicifySlug(EnumName(penalty.type)));
    textLabel->SetText(penalty.text);
    textLabel->object->SetActive(!penalty.text.empty());
    creationDateLabel->SetText(StringUtils::GetDateTimeString(penalty.creationDate));
    // Hidden and not just emptied: AddPenalty sends an end date whatever the type, so a permanent
    // ban would otherwise show an end that means nothing.
    endDateLabel->object->SetActive(!IsForEver(penalty.type));
    endDateLabel->SetText(StringUtils::GetDateTimeString(penalty.endDate));
    seenLabel->SetText(penalty.seen ? "True" : "False");
}

void PenaltyItem::OnClickTooltip() {
    auto* dialog = object->GetInParents<ManagePenaltiesUI>();
    // Both callbacks run later, so they hold the id by value and the dialog by Ref. Should the
    // dialog be gone when the moderator confirms, nothing is deleted.
    const auto ask = [dialog = Ref(dialog), id = penalty.id] {
        Ask("delete_penalty_confirm", [=] {
            if (dialog) dialog->DeletePenalty(id);
        });
    };
    TooltipBuilder::ShowGenericTooltip(
        *object, {{.key = "delete", .callback = ask, .type = TooltipOptionType::DANGER_BUTTON}},
        TooltipSide::RIGHT);
}

void ReportItem::Initialize(const UserReport& report) {
    reasonLabel->SetText(GetText(report.type));
    std::string text = report.text;
    std::ranges::replace(text, '\n', ' ');  // one report doesn't fill the screen
    textLabel->SetText(text);
    dateLabel->SetText(StringUtils::GetDateTimeString(report.date));
    contextLabel->object->SetActive(!report.messageText.empty());
    contextLabel->SetText(report.messageText);
}

// --- The dialog -------------------------------------------------------------------------------------------

void ManagePenaltiesUI::OnCreate() {
    penaltyPool.emplace(*penaltyContainer);
    reportPool.emplace(*reportContainer);
    reportPages.emplace(*reportList);
    // Reads the member at the time of the call, so `reports` must already point at the pages that
    // are being shown. Open sets it before UpdateUI for that reason.
    reportPages->onShow = [this] { reportPool->Set(reports->Rows()); };
    std::vector<Dropdown::Option> types;
    // The options follow the order of the enum, because AddPenalty casts the index straight back
    // to PenaltyType. That works as long as the values run from 0 without gaps.
    for (const auto& [name, type] : ENUM_ENTRIES<PenaltyType>)
        types.push_back({StringUtils::NicifySlug(name)});
    penaltiesAddPenaltyTypeDropdown->SetOptions(std::move(types));
}

void ManagePenaltiesUI::Open(const Brastel::User& user) {
    ManagePenaltiesUIBase::Open();
    // The dialog works on its own copy, which AddPenalty and DeletePenalty change after the server
    // has answered.
    User = user;
    currentTab = ManagePenaltiesTab::PENALTIES;
    reports = GetReports(user.id);
    displayNameLabel->SetText(user.displayName);
    std::vector<Dropdown::Option> durations;  // in the language of this moment
    for (int days : DURATIONS_DAYS) {
        durations.push_back(
            {StringUtils::GetShortDurationString(TimeSpan::FromDays(days), DurationFormat::ABBREVIATION)});
    }
    penaltiesAddPenaltyDurationDropdown->SetOptions(std::move(durations));
    SetTextOptions();
    // Comes after the options and predefinedTexts are filled, since it picks the first of each and
    // copies the first text into the field.
    ResetAddUI();
    UpdateUI();
}

// The settings may have brought others since the dialog was last open.
void ManagePenaltiesUI::SetTextOptions() {
    std::vector<Dropdown::Option> options;
    predefinedTexts.clear();
    for (const auto& [key, text] : Session().GameSettings->predefinedPenaltyTexts) {
        options.push_back({StringUtils::NicifySlug(key)});
        // Grows in step with the options. "Custom" gets no text here, so its index is the size of
        // this vector: 3 when there are three predefined texts.
        predefinedTexts.push_back(text);
    }
    options.push_back({"Custom"});
    penaltiesAddPenaltyTextDropdown->SetOptions(std::move(options));
}

void ManagePenaltiesUI::ResetAddUI() {
    penaltiesAddPenaltyTypeDropdown->SetIndexWithoutNotify(0);
    penaltiesAddPenaltyTextDropdown->SetIndexWithoutNotify(0);
    penaltiesAddPenaltyDurationDropdown->SetIndexWithoutNotify(0);
    // Called by hand, because the silent index change above doesn't run the handler and the field
    // would keep its old text and state.
    OnChangePenaltiesTextDropdown();
}

void ManagePenaltiesUI::OnChangePenaltiesTextDropdown() {
    // No choice, a negative index, counts as the first option. With three predefined texts, 0 to 2
    // fill the field and lock it, while 3 empties it for the moderator's own words.
    const auto index = size_t(std::max(penaltiesAddPenaltyTextDropdown->Index(), 0));
    const bool isCustom = index >= predefinedTexts.size();
    penaltiesAddPenaltyTextInputField->SetText(isCustom ? "" : predefinedTexts[index]);
    penaltiesAddPenaltyTextInputField->SetInteractable(isCustom);
}

void ManagePenaltiesUI::OnChooseTab(int index) {
    // The toggles have to stand in the order of ManagePenaltiesTab, as their index is cast to it.
    currentTab = ManagePenaltiesTab(index);
    UpdateUI();
}

void ManagePenaltiesUI::UpdateUI() {
    const bool isPenalties = currentTab == ManagePenaltiesTab::PENALTIES;
    tabs->ChooseWithoutNotify(int(currentTab));
    penaltiesGo->SetActive(isPenalties);
    reportList->object->SetActive(!isPenalties);
    // The reports need nothing more from here: the paged list fills the pool through onShow.
    if (!isPenalties) return reportPages->Show(reports);
    // Sorted as a copy, oldest first, so User.penalties keeps the order in which it was received
    // and added to.
    std::vector<UserPenalty> penalties = User.penalties;
    std::ranges::stable_sort(penalties, {}, &UserPenalty::creationDate);
    penaltyPool->Set(penalties);
    penaltiesNoPenaltyGo->SetActive(penalties.empty());
}

// --- Actions ----------------------------------------------------------------------------------------------

void ManagePenaltiesUI::OnClickPenaltiesAdd() {
    Ask("add_penalty_confirm", [this] { AddPenalty(); });
}

// An answer about another player than the one that is shown by then changes nothing here.
void ManagePenaltiesUI::AddPenalty() {
    // The dropdowns are read after the confirmation, and the end is counted from the server's
    // clock at that moment: index 3 gives 14 days from then.
    const int days = DURATIONS_DAYS[size_t(std::max(penaltiesAddPenaltyDurationDropdown->Index(), 0))];
    UserService::AddPenalty(
        User.id, PenaltyType(penaltiesAddPenaltyTypeDropdown->Index()),
        penaltiesAddPenaltyTextInputField->Text(), ServerTime::Now() + TimeSpan::FromDays(days),
        WhenAnswered(nullptr, [this, userId = User.id](std::shared_ptr<UserPenalty> penalty) {
            ShowToast("add_penalty_success");
            // Asked twice for the same, the server gives the one that it has.
            if (userId != User.id || !penalty || FindBy(User.penalties, &UserPenalty::id, penalty->id))
                return;
            User.penalties.push_back(*penalty);
            ResetAddUI();
            UpdateUI();
        }));
}

void ManagePenaltiesUI::DeletePenalty(const std::string& penaltyId) {
    UserService::DeletePenalty(User.id, penaltyId, WhenAnswered(nullptr, [=, this] {
                                   // The list changes only after the server's answer. An id that
                                   // is no longer in it erases nothing, so a repeated deletion
                                   // merely redraws.
                                   std::erase_if(User.penalties, [&](const UserPenalty& penalty) {
                                       return penalty.id == penaltyId;
                                   });
                                   UpdateUI();
                                   ShowToast("delete_penalty_success");
                               }));
}

}
