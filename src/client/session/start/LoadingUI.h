// What the player sees between the start of the program and the first screen, which closes it.
#pragma once

#include "engine/controls/Slider.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel {

DESCRIBED_ENUM(LoadingStep, INITIALIZING, LOGIN, LOAD_ASSETS, LOAD_DATA, LOAD_GLOBAL_ASSETS, DONE)

std::string GetText(LoadingStep step);

class LoadingUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/loading";

    void Open() override;
    void ShowLoadingStep(LoadingStep step);
    void Back() override {}

private:
    DESCRIBED_PRIVATELY(LoadingUI)

    Ref<Slider> slider;
    Ref<Label> label;
};
DESCRIBE_DERIVED(LoadingUI, BaseUI, slider, label)

}
