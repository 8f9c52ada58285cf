/*
 * Keeps one invitation open until a tap, the end of the countdown or Hide closes it. Show stores
 * the callback and starts the routine that moves the bar; Answer closes the banner before it calls
 * back.
 */
#include "src/client/ui/popups/InvitationPopupController.h"

#include "engine/object/Clock.h"
#include "src/client/audio/Audio.h"

namespace Brastel {

REGISTER_COMPONENT(InvitationPopupController)

void InvitationPopupController::Show(const std::string& text, Callback newCallback) {
    isOpen = true;
    callback = std::move(newCallback);
    // The countdown of a replaced invitation would otherwise reject this one early.
    countdown.Stop();
    animController->PlayAnimation("Open");
    label->SetText(text);
    Audio::PlaySound(invitationAudioPreset);
    countdown = Run(CountDown());
}

Routine InvitationPopupController::CountDown() {
    for (float time = 0; time < DURATION; time += GetClock().unscaledDeltaTime) {
        timeSlider->SetValueWithoutNotify(1 - time / DURATION);
        co_await NextFrame();
    }
    Reject();
}

void InvitationPopupController::Hide() {
    isOpen = false;
    countdown.Stop();
    animController->PlayAnimation("Close", true);
}

// Its buttons can still be tapped while it closes.
void InvitationPopupController::Answer(bool accepted) {
    if (!isOpen) return;
    Hide();
    // Emptied before the call, so the callback may itself show another invitation.
    if (const Callback answer = std::exchange(callback, nullptr)) answer(accepted);
}

}
