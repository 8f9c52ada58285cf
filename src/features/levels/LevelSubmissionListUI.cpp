/*
 * Lets reviewers judge the levels handed in to a contest, in three tabs: those they haven't
 * judged, those they have, and all ranked by average score. Opening asks the server for the
 * submissions of one code, for administrators also for the users behind the reviews, and only then
 * fills the dialog. UpdateUI turns the submissions into sorted rows and hands them to a pool of
 * cards. Cards, menus and server callbacks share each submission by pointer: once the server has
 * answered, the callback changes that object and calls UpdateUI, which counts, sorts and draws
 * anew.
 */
#include "src/features/levels/LevelSubmissionListUI.h"

#include <algorithm>

#include "engine/data/NumberText.h"
#include "src/client/backend/CacheManager.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/session/Context.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/levels/EditReviewUI.h"
#include "src/shared/core/Colors.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(LevelSubmissionItem)
REGISTER_COMPONENT(LevelSubmissionListUI)

namespace {

constexpr const char* VAULT = "clubLeague";
constexpr size_t TOP_COUNT = 13;  // how many a contest takes

const User& Reviewer() { return *Session().User; }
// Null means that the signed-in user hasn't reviewed the submission. This decides the tab a row
// belongs to, the counts and the menu options.
const LevelSubmissionReview* FindOwnReview(const LevelSubmission& submission) {
    return submission.reviews.Find(Reviewer().id);
}

std::string Quiet(const std::string& text) {
    return "<br><size=75%><color=#B194FF>" + text + "</color></size>";
}

LevelSubmissionListUI& List() { return Dialogs::Get<LevelSubmissionListUI>(); }

void PostReview(std::shared_ptr<LevelSubmission> submission, float score, const std::string& text) {
    // The first callback sends the same score and text again. The second stores the review as the
    // server returned it, not as it was typed, under the user's own id.
    LevelService::PostLevelSubmissionReview(
        submission->id, score, text,
        WhenAnswered(
            [=] { PostReview(submission, score, text); },
            [=](std::shared_ptr<LevelSubmissionReview> review) {
                submission->reviews.Set(Reviewer().id, *review);
                List().UpdateUI();
                ShowToast("update_review_success");
            }));
}

void EditReview(std::shared_ptr<LevelSubmission> submission) {
    const LevelSubmissionReview* own = FindOwnReview(*submission);
    // Without an earlier review the editor begins with score 0 and no text. Its callback holds the
    // shared pointer, so the submission lives on even if the list is filled anew meanwhile.
    Dialogs::Get<EditReviewUI>().Open(
        own ? own->score : 0, own ? own->text : "",
        [=](float score, const std::string& text) { PostReview(submission, score, text); });
}

void DeleteReview(std::shared_ptr<LevelSubmission> submission) {
    LevelService::DeleteLevelSubmissionReview(
        submission->id, WhenAnswered(
                            [=] { DeleteReview(submission); },
                            [=] {
                                // With the own review gone, UpdateUI counts the level as new again
                                // and moves it back to the unreviewed tab.
                                submission->reviews.Remove(Reviewer().id);
                                List().UpdateUI();
                                ShowToast("delete_review_success");
                            }));
}

void AddToVault(std::shared_ptr<LevelSubmission> submission) {
    // Unlike the review calls, this passes no callback for sending it again. `vault` changes only
    // after the answer, as cards and menus read it as the present state.
    LevelService::AddLevelSubmissionToVault(submission->id, VAULT, WhenAnswered(nullptr, [=] {
                                                submission->vault = VAULT;
                                                List().UpdateUI();
                                            }));
}
void RemoveFromVault(std::shared_ptr<LevelSubmission> submission) {
    LevelService::RemoveLevelSubmissionFromVault(submission->id, WhenAnswered(nullptr, [=] {
                                                     submission->vault.clear();
                                                     List().UpdateUI();
                                                 }));
}

}

// --- Cards ------------------------------------------------------------------------------------------------

void LevelSubmissionItem::Initialize(const LevelSubmissionItemData& newData) {
    // The copy shares its submission with the list, and the click handlers read it later. A card
    // can be given another row, so every part has to be set again here, also those to be hidden.
    data = newData;
    const LevelSubmission& submission = *data.levelSubmission;
    Show(submission, List().ShowNames);
    vaultGo->SetActive(Reviewer().admin && !submission.vault.empty());
    vaultLabel->SetText(submission.vault);
    scoreGo->SetActive(data.score >= 0);
    scoreLabel->SetColor(data.isInTop ? GetColors().goldColor : Color::White());
    scoreLabel->SetText(GetScoreText(false));
}

// Administrators see all reviews, the best first. With comments it is for an alert, which shows no tags.
std::string LevelSubmissionItem::GetScoreText(bool withComments) const {
    if (!Reviewer().admin) return FormatNumber(data.score, "0.##");
    // Copied into pairs so that they can be put in order of score. The sort is stable: scores 3, 5
    // and 4 come out as 5, 4, 3, and equal ones keep the order of the map.
    std::vector<std::pair<std::string, LevelSubmissionReview>> reviews;
    for (const auto& [userId, review] : data.levelSubmission->reviews) reviews.emplace_back(userId, review);
    std::ranges::stable_sort(reviews, std::greater(), [](const auto& each) { return each.second.score; });
    std::string lines;
    for (const auto& [userId, review] : reviews) {
        // Each line begins with a break, so the first one lands below the number that is put in
        // front at the end.
        lines +=
            "\n" + Localization::Get(
                       "name_and_value", List().GetReviewerName(userId), FormatNumber(review.score, "0.##"));
        if (withComments && !review.text.empty()) lines += " \"" + EscapeTags(review.text) + "\"";
    }
    if (!withComments) lines = "<size=75%><color=#B194FF>" + lines + "</color></size>";
    return FormatNumber(data.score, "0.##") + lines;
}

void LevelSubmissionItem::OnClickScore() {
    if (Reviewer().admin) AlertController::Instance().Open(GetScoreText(true), {AlertButton::Ok()});
}

void LevelSubmissionItem::OnClickPlay() {
    LevelActions::Play(*data.levelSubmission, ContextOrigin::SUBMISSION);
}
void LevelSubmissionItem::OnClickAuthorInfo() { TooltipBuilder::ShowUser(data.levelSubmission->userId); }

void LevelSubmissionItem::OnLongPressTooltip() {
    // Not `data`: by the time that something is chosen the card may show another one.
    const std::shared_ptr<LevelSubmission> submission = data.levelSubmission;
    TooltipBuilder::Options options;
    // Adding and editing share one callback, since EditReview itself looks for an earlier review
    // to start from.
    if (FindOwnReview(*submission)) {
        options.push_back({.key = "edit_review", .callback = [=] { EditReview(submission); }});
        options.push_back({.key = "delete_review", .callback = [=] { DeleteReview(submission); }});
    } else {
        options.push_back({.key = "add_review", .callback = [=] { EditReview(submission); }});
    }
    options.push_back(NamesOption<LevelSubmissionListUI>());
    // Read once, when the menu opens, so that the text and the action of the option agree even if
    // `vault` changes before it is chosen.
    const bool isInVault = !submission->vault.empty();
    options.push_back(
        {.text = isInVault ? "Remove from vault" : "Add to vault",
         .callback = [=] { isInVault ? RemoveFromVault(submission) : AddToVault(submission); },
         .role = TooltipOptionRole::ADMIN,
         .order = int(TooltipOrder::ADMIN_SPECIFIC)});
    LevelMenu::Show(*submission, *object, std::move(options));
}

// --- The list ---------------------------------------------------------------------------------------------

namespace {

// Who has judged; the list shows administrators their names.
std::vector<std::string> GetReviewerIds(const std::vector<LevelSubmission>& submissions) {
    // Each id comes once, in the order of first appearance, so somebody who reviewed ten levels is
    // asked for once.
    std::vector<std::string> ids;
    for (const LevelSubmission& submission : submissions) {
        for (const auto& [userId, review] : submission.reviews) {
            if (!Contains(ids, userId)) ids.push_back(userId);
        }
    }
    return ids;
}

// Only administrators see names, so for others the list opens at once without reviewers. For
// administrators the spinner closes before either outcome, and if the users can't be loaded the
// list isn't opened.
void ShowSubmissions(const std::string& code, const std::vector<LevelSubmission>& submissions) {
    LevelSubmissionListUI& list = List();
    if (!Reviewer().admin) return list.Open(code, submissions, {});
    SpinnerController::Instance().Open();
    CacheManager::Instance().GetUsersAdminOnly(
        GetReviewerIds(submissions), [=, &list](bool isOk, std::vector<std::shared_ptr<User>> reviewers) {
            SpinnerController::Instance().Close();
            if (isOk) return list.Open(code, submissions, std::move(reviewers));
            ShowAlert("generic_error");
        });
}

}

void LevelSubmissionListUI::Open() {
    // A code set on the user goes before the one in the game settings. If both are empty, nothing
    // opens and the server isn't asked.
    const std::string& forced = Reviewer().levelReviewerForceSubmission;
    const std::string code = forced.empty() ? Session().GameSettings->levelSubmissionCode : forced;
    if (code.empty()) return;
    LevelService::GetLevelSubmissions(
        code, WhenAnswered(nullptr, [=](const std::vector<LevelSubmission>& submissions) {
            ShowSubmissions(code, submissions);
        }));
}

void LevelSubmissionListUI::Open(
    const std::string& newCode, const std::vector<LevelSubmission>& newSubmissions,
    std::vector<std::shared_ptr<User>> newReviewers) {
    BaseUI::Open();
    code = newCode;
    reviewers = std::move(newReviewers);
    // Each submission is copied into a shared object of its own. Menus and callbacks from an
    // earlier opening keep theirs alive after this clear.
    levelSubmissions.clear();
    for (const LevelSubmission& submission : newSubmissions) {
        levelSubmissions.push_back(std::make_shared<LevelSubmission>(submission));
    }
    // std::exchange stores the new id and returns the old one. A changed context thus resets the
    // tab, while opening again in the same one keeps it.
    if (std::exchange(lastContextId, Context::Instance()->id) != Context::Instance()->id) currentTab = {};
    UpdateUI();
}

std::string LevelSubmissionListUI::GetReviewerName(const std::string& userId) const {
    const auto* reviewer = FindBy(reviewers, [](const auto& user) { return user->id; }, userId);
    return reviewer ? (*reviewer)->displayName : "";
}

void LevelSubmissionListUI::UpdateUI() {
    const size_t all = levelSubmissions.size();
    const size_t reviewed = size_t(std::ranges::count_if(
        levelSubmissions, [](const auto& submission) { return FindOwnReview(*submission) != nullptr; }));
    // Both labels count against the whole list, whichever tab is open: with 20 submissions, 3 of
    // them reviewed by the user, they get 17/20 and 3/20.
    const auto count = [=](const char* key, size_t number) {
        return Localization::Get(key) + Quiet(std::to_string(number) + "/" + std::to_string(all));
    };
    title->SetText(Localization::Get("level_submissions") + Quiet(EscapeTags(StringUtils::NicifySlug(code))));
    unreviewedLabel->SetText(count("new", all - reviewed));
    reviewedLabel->SetText(count("reviewed", reviewed));
    tabs->ChooseWithoutNotify(int(currentTab));
    sortGo->SetActive(currentTab == LevelSubmissionListTab::REVIEWED);
    const bool isByScore = reviewedCurrentSortOrder == LevelReviewSortOrder::SCORE;
    reviewedSortScore->Show(isByScore, reviewedCurrentSortOrderDesc);
    reviewedSortDate->Show(!isByScore, reviewedCurrentSortOrderDesc);

    // Made on the first update and kept; later updates only hand it new rows.
    if (!submissionPool) submissionPool.emplace(*submissionList->object);
    submissionPool->Set(GetRows());
}

std::vector<LevelSubmissionItemData> LevelSubmissionListUI::GetRows() const {
    using enum LevelSubmissionListTab;
    std::vector<LevelSubmissionItemData> rows;
    for (const auto& submission : levelSubmissions) {
        // The reviewed tab takes rows with an own review, the unreviewed tab those without. Both
        // carry the user's own score, or -1 to hide it, while the top tab takes every row with its
        // average.
        const LevelSubmissionReview* own = FindOwnReview(*submission);
        if (currentTab == TOP) {
            rows.push_back({submission, submission->GetAverageScore()});
        } else if ((currentTab == REVIEWED) == (own != nullptr)) {
            rows.push_back({submission, own ? own->score : -1});
        }
    }
    if (currentTab == UNREVIEWED) {
        std::ranges::stable_sort(rows, {}, [](const auto& row) { return row.levelSubmission->date; });
    } else if (currentTab == TOP) {
        std::ranges::stable_sort(rows, std::greater(), &LevelSubmissionItemData::score);
        // The smaller number keeps the index within the rows: of 20 rows, 0 to 12 are marked, of 5
        // all are. If the thirteenth and fourteenth score the same, the one earlier in the list
        // gets the mark.
        for (size_t n = 0; n < std::min(rows.size(), TOP_COUNT); ++n) rows[n].isInTop = true;
    } else {
        SortReviewed(rows);
    }
    return rows;
}

// Each row must have a review by the user, as the comparison by date dereferences it. GetRows
// calls this for the reviewed tab alone, where that holds.
void LevelSubmissionListUI::SortReviewed(std::vector<LevelSubmissionItemData>& rows) const {
    const bool isByScore = reviewedCurrentSortOrder == LevelReviewSortOrder::SCORE;
    const auto comesFirst = [=](const LevelSubmissionItemData& a, const LevelSubmissionItemData& b) {
        return isByScore ? a.score < b.score
                         : FindOwnReview(*a.levelSubmission)->creationDate <
                               FindOwnReview(*b.levelSubmission)->creationDate;
    };
    // Descending order swaps the arguments instead of negating the result. Negated, two equal rows
    // would each come before the other, which std::ranges::stable_sort doesn't allow.
    std::ranges::stable_sort(rows, [&](const auto& a, const auto& b) {
        return reviewedCurrentSortOrderDesc ? comesFirst(b, a) : comesFirst(a, b);
    });
}

void LevelSubmissionListUI::OnChooseTab(int tab) {
    currentTab = LevelSubmissionListTab(tab);
    ScrollViewExtensions::ScrollToTop(*submissionList);
    UpdateUI();
}

void LevelSubmissionListUI::Sort(LevelReviewSortOrder order) {
    // Choosing the current order again flips its direction, and another order starts descending.
    // From score descending, score gives ascending, and date then gives descending. This has to
    // precede the next line, as it compares with the old order.
    reviewedCurrentSortOrderDesc = order != reviewedCurrentSortOrder || !reviewedCurrentSortOrderDesc;
    reviewedCurrentSortOrder = order;
    ScrollViewExtensions::ScrollToTop(*submissionList);
    UpdateUI();
}

}
