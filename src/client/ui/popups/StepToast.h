// Notes of which only the newest stays: each sends the others out.
#pragma once

#include "src/client/ui/popups/ToastItems.h"

namespace Brastel {

class StepToastItem final : public ToastItem {
public:
    void Skip();  // goes now
};
DESCRIBE_DERIVED(StepToastItem, ToastItem)

class StepToast final : public Component {
public:
    void OnCreate() override;
    void OnDisable() override { Clear(); }  // else a note that was hidden halfway would stay
    void Show(const std::string& text);
    void Clear() { toastItems.HideAll(); }

private:
    ToastItems<StepToastItem> toastItems;
};

}
