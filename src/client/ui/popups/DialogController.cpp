/*
 * Shows a queue of texts, one per tap. Each tap that counts drops the front text, and after the
 * last one the box closes with dismissed set; the login and skip buttons close it with dismissed
 * still false. All of them go through Close, which hands that flag to the callback.
 */
#include "src/client/ui/popups/DialogController.h"

#include "src/client/audio/Audio.h"

namespace Brastel {

REGISTER_COMPONENT(DialogController)

void DialogController::Open(
    std::vector<std::string> newTexts, std::function<void(bool)> newCallback, bool showLoginPanel,
    bool canSkipTutorial) {
    if (newTexts.empty()) throw ArgumentError("the robot dialog needs at least one text");
    SingletonUI::Open();
    texts = std::move(newTexts);
    callback = std::move(newCallback);
    openTime = GetClock().realTime;
    dismissed = false;
    loginPanelGo->SetActive(showLoginPanel);
    skipButton->SetActive(canSkipTutorial);
    ShowNext();
    Audio::PlaySound(robotDialogAudioPreset);
}

void DialogController::ShowNext() { label->SetText(texts.front()); }

void DialogController::OnClickDismiss() {
    // The delay runs from Open, not from each text, so later pages can be tapped away at once.
    if (!IsOpen() || GetClock().realTime - openTime < NON_CLOSABLE_DELAY) return;
    texts.erase(texts.begin());
    if (!texts.empty()) return ShowNext();
    dismissed = true;
    Close();
}

void DialogController::Close(std::function<void()> closed) {
    SingletonUI::Close([this, closed = std::move(closed)] {
        if (closed) closed();
        // The member is emptied before the call, so the report comes once, and the callback may
        // open the box again with a new one.
        if (auto report = std::exchange(callback, nullptr)) report(dismissed);
    });
}

void DialogController::OnClickLogin() {
    Close();
    onLogin.Raise();
}

void DialogController::OnClickSkipTutorial() {
    Close();
    onSkipTutorial.Raise();
}

}
