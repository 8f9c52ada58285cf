// Short messages at the edge of the screen, one after the other.
//
//     ShowToast("not_enough_coins");
#pragma once

#include <exception>
#include <string>
#include <vector>

#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"
#include "src/shared/core/Singleton.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

struct Toast {
    std::string text, detail;

    bool operator==(const Toast&) const = default;
};

class ToastController : public Singleton<ToastController> {
public:
    static constexpr double DURATION = 3;    // seconds of real time until it starts to close
    static constexpr double BRIEFLY = 1.5;   // the same while another one waits
    static constexpr size_t MAX_TOASTS = 3;  // with the one that is seen; the oldest that waits gives way

    void OnCreate() override;

    // The detail is a second, smaller line; none when it is empty.
    virtual void Show(const std::string& text, const std::string& detail = "");
    // With the name of the exception's type as the detail.
    void Show(const std::string& text, std::exception_ptr exception);

private:
    DESCRIBED_PRIVATELY(ToastController)
    void ShowNext();
    Routine HideInTime();

    Ref<AnimController> animController;
    Ref<Label> label, detailLabel;

    std::vector<Toast> queue;  // the first is seen
    bool isShowing = false;
};
DESCRIBE(ToastController, animController, label, detailLabel)

// The text of a key, with its arguments.
template <class Key, class... Arguments>
void ShowToast(const Key& key, const Arguments&... arguments) {
    ToastController::Instance().Show(Localization::Get(key, arguments...));
}

}
