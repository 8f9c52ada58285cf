// A reviewer's judgement of a level: a score and a few words.
#pragma once

#include "engine/controls/Slider.h"
#include "engine/controls/TextField.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Dialogs.h"

namespace Brastel {

class EditReviewUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/edit_review";
    using Callback = std::function<void(float score, const std::string& text)>;
    using BaseUI::Open;
    void Open(
        float score, const std::string& text,
        Callback newCallback);  // only called back when it is saved

    void OnChangeScore(float score);
    void OnClickSave();

    static std::string GetScoreDetailKey(int score);

private:
    DESCRIBED_PRIVATELY(EditReviewUI)

    Ref<Slider> scoreSlider;
    Ref<Label> scoreDetailLabel;
    Ref<TextField> textInputField;
    Callback callback;
};
DESCRIBE_DERIVED(
    EditReviewUI, BaseUI, scoreSlider, scoreDetailLabel, textInputField, OnChangeScore, OnClickSave)

}
