/*
 * Shows queued toasts in turn: the front one opens, waits in HideInTime, closes and is removed,
 * which starts the next. Until its closing ends, isShowing keeps Show from starting another.
 * Failures of LocalFile arrive here too.
 */
#include "src/client/ui/popups/ToastController.h"

#include "src/client/local/LocalFile.h"
#include "src/client/ui/ExceptionName.h"

namespace Brastel {

REGISTER_COMPONENT(ToastController)

void ToastController::OnCreate() {
    Singleton::OnCreate();
    LocalFile::ShowFailure = [](const std::string& text, std::exception_ptr) {
        // Looked up at each failure, so without an instance the message is dropped.
        if (ToastController* toasts = FindInstance()) toasts->Show(text, Localization::Get("file_problem"));
    };
}

void ToastController::Show(const std::string& text, std::exception_ptr exception) {
    Show(text, ExceptionName(exception));
}

void ToastController::Show(const std::string& text, const std::string& detail) {
    Toast toast{text, detail};
    if (!queue.empty() && queue.back() == toast) return;
    queue.push_back(std::move(toast));
    if (queue.size() > MAX_TOASTS) queue.erase(queue.begin() + 1);
    if (!isShowing) ShowNext();
}

void ToastController::ShowNext() {
    isShowing = true;
    animController->PlayAnimation("Open");
    label->SetText(queue.front().text);
    detailLabel->SetText(queue.front().detail);
    detailLabel->object->SetActive(!queue.front().detail.empty());
    Run(HideInTime());
}

Routine ToastController::HideInTime() {
    Until isSeen([this, start = GetClock().realTime] {
        // The limit depends on the queue at each check: a toast seen for 2 seconds closes once
        // another one waits.
        return GetClock().realTime - start >= (queue.size() > 1 ? BRIEFLY : DURATION);
    });
    co_await std::move(isSeen);
    animController->PlayAnimation("Close", true, [this] {
        // Removed only after closing, so that index 0 remains the visible toast when Show trims
        // the queue.
        queue.erase(queue.begin());
        isShowing = false;
        if (!queue.empty()) ShowNext();
    });
}

}
