// The clock over a run, live or recorded: it counts down to the start, then shows the time, each new lap, and
// how the run compares with the best one.
//
// The owner calls ShowFrame in every frame, and tells what changes in the game.
#pragma once

#include <optional>

#include "engine/widgets/Label.h"
#include "src/client/ui/TimeDifferenceLabel.h"
#include "src/shared/game/Game.h"
#include "src/shared/level/AudioPreset.h"
#include "src/shared/records/levels/RunData.h"

namespace Brastel {

class RunClock final : public Component {
public:
    void Hide();   // before the first start
    void Reset();  // the level starts anew
    // Unheard, the countdown is shown without its sounds; they come as soon as it is heard again.
    void ShowFrame(const Game& game, bool isHeard);
    void ShowUnknownTime();  // instead of the game's
    void GameLogicStateChanged(const Game& game, GameLogicState previous, int32_t laps, bool isHeard);
    // `time` is the one at the end of the last lap; null: it isn't compared.
    void ShowLaps(const Game& game, int32_t laps, std::optional<int64_t> time);

    std::optional<RunTimeData> best;  // null: it compares with nothing
    bool comparesEnd = true;          // also the time at the finish

private:
    DESCRIBED_PRIVATELY(RunClock)
    static constexpr int COUNTDOWN_STEPS = 3;
    static constexpr float SHOW_LAP_DURATION = 3;

    void ShowTime(int64_t time);
    void ShowCountdown(float left, bool isHeard);
    void CompareEnd(int64_t time);
    void Compare(std::optional<int64_t> time, std::optional<int64_t> bestTime);

    Ref<Object> countdownGo;
    Ref<Label> countdownLabel, timeLabel, lapsLabel;
    Ref<TimeDifferenceLabel> timeDifferenceLabel;
    std::shared_ptr<const AudioPreset> countdownStepAudioPreset, countdownStartAudioPreset;

    int countdown = -1, playingCountdown = -1;  // the number that is shown, and the last one heard
    float showLapDuration = 0;                  // seconds until the lap is hidden; 0: it stays
    int64_t endTime = 0;                        // the one at the finish that was compared last
};
DESCRIBE(
    RunClock, countdownGo, countdownLabel, timeLabel, lapsLabel, timeDifferenceLabel,
    countdownStepAudioPreset, countdownStartAudioPreset)

}
