/*
 * Lets a score and a text be edited; Open fills the fields, and OnClickSave closes the dialog and
 * hands both to the callback.
 */
#include "src/features/levels/EditReviewUI.h"

#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(EditReviewUI)

std::string EditReviewUI::GetScoreDetailKey(int score) {
    static constexpr std::pair<int, const char*> DETAILS[] = {
        {90, "submission_favorite"},
        {70, "submission_loved_it"},
        {50, "submission_no_bad_points"},
        {30, "submission_rough_edges"},
        {10, "submission_way_too_hard_or_easy"}};
    // The first match wins, so the limits must fall: 75 gives submission_loved_it, 9 gives
    // submission_invalid.
    for (const auto& [from, key] : DETAILS) {
        if (score >= from) return key;
    }
    return "submission_invalid";
}

void EditReviewUI::Open(float score, const std::string& text, Callback newCallback) {
    BaseUI::Open();
    callback = std::move(newCallback);
    scoreSlider->SetValueWithoutNotify(score);
    // The slider was set without a notification, so the label is updated here.
    OnChangeScore(scoreSlider->Value());  // older ones weren't whole
    textInputField->SetText(text);
}

void EditReviewUI::OnChangeScore(float score) {
    scoreDetailLabel->SetText(
        std::to_string(int(score)) + " · " + Localization::Get(GetScoreDetailKey(int(score))));
}

void EditReviewUI::OnClickSave() {
    Close();
    // A copy, as the call may open this dialog again and replace callback.
    const Callback save = callback;
    save(scoreSlider->Value(), textInputField->Text());
}

}
