// Steps through the seasons of a ranking, from the first one to the one that runs.
#pragma once

#include "engine/controls/Button.h"
#include "engine/object/Event.h"
#include "engine/widgets/Label.h"

namespace Brastel {

class SeasonStepper final : public Component {
public:
    void Show(int season);

    Event<int> onChoose;

    void OnClickPrev() { Choose(shown - 1); }
    void OnClickNext() { Choose(shown + 1); }

private:
    DESCRIBED_PRIVATELY(SeasonStepper)
    void Choose(int season);

    Ref<Label> label;
    Ref<Button> prevButton, nextButton;

    int shown = 0;
};
DESCRIBE(SeasonStepper, label, prevButton, nextButton, onChoose, OnClickPrev, OnClickNext)

}
