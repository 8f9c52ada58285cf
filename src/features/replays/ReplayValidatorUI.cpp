/*
 * Shows the validator's progress and findings as four lines of text. Open ties it to a screen,
 * ResetState puts the lines back to their blank values, and Update fills them anew from the
 * screen's validator, so nothing found is kept here.
 */
#include "src/features/replays/ReplayValidatorUI.h"

#include "src/features/replays/ReplayValidatorScreen.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(ReplayValidatorUI)

void ReplayValidatorUI::Open(ReplayValidatorScreen& screen) {
    // Set before the base opens, so that it is there for whatever reads it from then on.
    replayValidatorScreen = &screen;
    RecordedRunUI::Open(screen);
}

void ReplayValidatorUI::ResetState() {
    RecordedRunUI::ResetState();
    ShowCounters(0, "-", 0, false);
}

void ReplayValidatorUI::Update() {
    if (!IsOpen() || !replayValidatorScreen) return;
    // Has to come before Validator() is dereferenced below, as that is null while the screen is
    // closed.
    if (replayValidatorScreen->State == ReplayScreenState::DISABLED) return;
    clock->ShowFrame(
        *replayValidatorScreen->game, replayValidatorScreen->State == ReplayScreenState::PLAYING);
    const ReplayValidator& validator = *replayValidatorScreen->Validator();
    ShowCounters(
        validator.CurrentFrame(),
        StringUtils::GetTimerString(
            int64_t(validator.Duration() * 1000), TimerFormat::SHOW_NON_ZERO, false, true),
        validator.Result().differences, validator.Result().replayEndedBeforeFinish);
}

void ReplayValidatorUI::ShowCounters(
    int32_t frame, const std::string& duration, int32_t differences, bool endedBeforeFinish) {
    currentFrameLabel->SetText("Frame: " + std::to_string(frame));
    replayDurationLabel->SetText("Duration: " + duration);
    differencesLabel->SetText("Differences: " + std::to_string(differences));
    endedBeforeFinishLabel->SetText(
        std::string("Ended before finish: ") + (endedBeforeFinish ? "True" : "False"));
}

}
