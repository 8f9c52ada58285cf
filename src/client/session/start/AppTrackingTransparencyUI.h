// Explains why the device is about to ask whether the game may recognise it in other programs.
#pragma once

#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel {

class AppTrackingTransparencyUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/app_tracking_transparency";

    void OnClickNext() { Close(); }
    void Back() override {}

private:
    DESCRIBED_PRIVATELY(AppTrackingTransparencyUI)
};
DESCRIBE_DERIVED(AppTrackingTransparencyUI, BaseUI, OnClickNext)

}
