/*
 * Shows the current step of the start as a text and a share of the bar.
 */
#include "src/client/session/start/LoadingUI.h"

#include "engine/data/Text.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(LoadingUI)

std::string GetText(LoadingStep step) { return Localization::Get("loading_" + ToLower(EnumName(step))); }

void LoadingUI::Open() {
    BaseUI::Open();
    ShowLoadingStep(LoadingStep::INITIALIZING);
}

void LoadingUI::ShowLoadingStep(LoadingStep step) {
    // Six steps make five intervals: LOAD_DATA is number 3, so 3 / 5 = 0.6.
    slider->SetValue(float(step) / float(EnumCount<LoadingStep>() - 1));
    label->SetText(GetText(step));
}

}
