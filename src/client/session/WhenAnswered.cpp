/*
 * Puts the session number, the spinner, alerts and toasts behind plain functions that hand each
 * request to its controller.
 */
#include "src/client/session/WhenAnswered.h"

#include "src/client/session/DataController.h"
#include "src/client/ui/AlertController.h"
#include "src/client/ui/SpinnerController.h"
#include "src/client/ui/ToastController.h"

namespace Brastel::Detail {

int CurrentSession() { return DataController::Instance().SessionId(); }
void CoverScreen() { SpinnerController::Instance().Open(); }
void UncoverScreen() { SpinnerController::Instance().Close(); }

void ShowProblem(const std::string& text, std::function<void()> retry) {
    std::vector<AlertButton> buttons{AlertButton::Ok()};
    // Retry is offered only when there is something to run again; Cancel then takes the place of
    // Ok as the way out.
    if (retry) buttons = {AlertButton::Retry(std::move(retry)), AlertButton::Cancel()};
    AlertController::Instance().Open(text, std::move(buttons));
}

void ShowProblemToast(const std::string& text) { ToastController::Instance().Show(text); }

}
