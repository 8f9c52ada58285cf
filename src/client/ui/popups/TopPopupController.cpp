/*
 * Shows a banner and lets a delayed call hide it.
 */
#include "src/client/ui/popups/TopPopupController.h"

#include "src/client/audio/Audio.h"

namespace Brastel {

REGISTER_COMPONENT(TopPopupController)

void TopPopupController::Show(const std::string& text) {
    isOpen = true;
    // The delay left by an earlier banner would otherwise hide this one too soon.
    StopRoutines();
    animController->PlayAnimation("Open");
    label->SetText(text);
    Audio::PlaySound(showAudioPreset);
    CallAfterDelay(DURATION, [this] { Hide(); });
}

void TopPopupController::Hide() {
    isOpen = false;
    StopRoutines();
    animController->PlayAnimation("Close", true);
}

}
