// Several notes at a time, the newest on top.
#pragma once

#include "src/client/ui/popups/ToastItems.h"

namespace Brastel {

class StackToastItem final : public ToastItem {};
DESCRIBE_DERIVED(StackToastItem, ToastItem)

class StackToast final : public Component {
public:
    void OnCreate() override;
    void Show(const std::string& text);
    void Clear() { toastItems.HideAll(); }

private:
    DESCRIBED_PRIVATELY(StackToast)

    int32_t maxConcurrentToasts = 5;  // older ones disappear
    ToastItems<StackToastItem> toastItems;
};
DESCRIBE(StackToast, maxConcurrentToasts)

}
