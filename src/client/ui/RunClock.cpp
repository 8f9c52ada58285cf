/*
 * Shows a game's state as a countdown, a running time and comparisons with the best run.
 * GameLogicStateChanged chooses which labels are visible, while ShowFrame updates the number or
 * the time and runs down the timer that hides a lap. Laps and finish both end in Compare, which
 * takes its reference from best.
 */
#include "src/client/ui/RunClock.h"

#include <algorithm>

#include "engine/object/Runtime.h"
#include "src/client/animation/AnimController.h"
#include "src/client/audio/Audio.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(RunClock)

namespace {

// Its entrance, where the view has one.
void Pop(Object& part) {
    if (auto* animations = part.Get<AnimController>()) animations->PlayAnimation("Show");
}

}

void RunClock::Hide() {
    countdownGo->SetActive(false);
    timeLabel->GetObject().SetActive(false);
    timeDifferenceLabel->GetObject().SetActive(false);
    lapsLabel->GetObject().SetActive(false);
}

void RunClock::Reset() {
    Hide();
    // No countdown number is -1, so the first one counts as new both for the display and for the
    // sound.
    countdown = playingCountdown = -1;
    showLapDuration = 0;
    countdownGo->SetActive(true);
    countdownLabel->SetText(std::to_string(COUNTDOWN_STEPS));
}

void RunClock::ShowFrame(const Game& game, bool isHeard) {
    if (game.logicState == GameLogicState::STARTING) {
        ShowCountdown(game.logicStateDuration, isHeard);
    } else {
        const int64_t time = game.GetTimeMillis();
        ShowTime(time);
        // Who watches may have chosen somebody else behind the finish.
        if (game.logicState != GameLogicState::PLAYING && time != endTime) CompareEnd(time);
    }
    // At 0 there is nothing to run down, so the labels stay as they are. A running timer stops at
    // exactly 0 and hides them once.
    if (showLapDuration <= 0) return;
    showLapDuration = std::max(showLapDuration - GetClock().deltaTime, 0.0f);
    if (showLapDuration > 0) return;
    lapsLabel->GetObject().SetActive(false);
    timeDifferenceLabel->GetObject().SetActive(false);
}

void RunClock::ShowTime(int64_t time) { timeLabel->SetText(StringUtils::GetRunTimeString(time)); }

void RunClock::ShowUnknownTime() { timeLabel->SetText("--:---"); }

void RunClock::ShowCountdown(float left, bool isHeard) {
    // The part left, from 0 to 1, becomes a number from 3 down to 1: 0.5 gives int(1.5) + 1 = 2. A
    // full 1 would give 4, hence the upper limit.
    const int number =
        std::min(int(float(COUNTDOWN_STEPS) * std::clamp(left, 0.0f, 1.0f)) + 1, COUNTDOWN_STEPS);
    if (number != countdown) {
        countdownLabel->SetText(std::to_string(countdown = number));
        Pop(*countdownGo);
    }
    // An unheard number isn't recorded as played, so it still sounds if hearing returns while it
    // is shown.
    if (number == playingCountdown || !isHeard) return;
    playingCountdown = number;
    Audio::PlaySound(countdownStepAudioPreset);
}

void RunClock::GameLogicStateChanged(const Game& game, GameLogicState previous, int32_t laps, bool isHeard) {
    if (game.logicState == GameLogicState::STARTING) {
        Hide();
        countdownGo->SetActive(true);
        return;
    }
    countdownGo->SetActive(false);
    timeLabel->GetObject().SetActive(true);
    // Clears an older comparison; ShowLaps or CompareEnd below may show a new one.
    timeDifferenceLabel->GetObject().SetActive(false);
    if (game.logicState == GameLogicState::PLAYING) {
        if (game.laps > 1) ShowLaps(game, laps, game.GetTimeMillis());
        // The entrance and the start sound belong to the end of the countdown, so entering play
        // from another state has neither.
        if (previous == GameLogicState::STARTING) Pop(timeLabel->GetObject());
        if (previous == GameLogicState::STARTING && isHeard) Audio::PlaySound(countdownStartAudioPreset);
        return;
    }
    const int64_t time = game.GetTimeMillis();
    ShowTime(time);
    // With all laps done, ShowLaps leaves the comparison to CompareEnd, which respects
    // comparesEnd.
    if (game.laps > 1) ShowLaps(game, game.laps, time);
    CompareEnd(time);
}

void RunClock::CompareEnd(int64_t time) {
    endTime = time;
    Compare(time, best && comparesEnd ? std::optional(best->time) : std::nullopt);
}

void RunClock::ShowLaps(const Game& game, int32_t laps, std::optional<int64_t> time) {
    lapsLabel->GetObject().SetActive(true);
    lapsLabel->SetText(Localization::Get("lap_x_y", laps, game.laps));
    // The last lap gets no timer, so its label stays.
    showLapDuration = laps < game.laps ? SHOW_LAP_DURATION : 0;
    if (laps <= 0 || laps >= game.laps) return;
    // The best run may hold fewer lap times. After lap 2 the entry at index 1 is read, so at least
    // two are needed.
    const bool hasTime = best && best->lapTimes.size() >= size_t(laps);
    Compare(time, hasTime ? std::optional(best->lapTimes[size_t(laps - 1)]) : std::nullopt);
}

void RunClock::Compare(std::optional<int64_t> time, std::optional<int64_t> bestTime) {
    // If either time is missing, the label is hidden rather than left with an old difference.
    timeDifferenceLabel->GetObject().SetActive(time && bestTime);
    if (time && bestTime) timeDifferenceLabel->Initialize(*time, *bestTime);
}

}
