/*
 * Decides in each frame whether a stage is over. While a match with a time limit runs, the
 * remaining time decides and its end is noted on the own clock; once the record says ENDED, that
 * noted time tells whether to hold on a little. In modes without a limit only the record counts.
 */
#include "src/features/match/online/StageClock.h"

#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/match/GameParams.h"

namespace Brastel {

bool StageClock::IsOver(float timerOffset, const std::shared_ptr<const AudioPreset>& tick) {
    const Context& context = *Context::Instance();
    const MatchPhase phase = MatchRecord::GetPhase(context);
    const GameMode mode = context.gameParams->gameMode;
    const bool hasLimit = mode != GameMode::PRACTICE && mode != GameMode::TEAM_SURVIVAL_RACE;
    const double now = GetClock().realTime;
    if (phase == MatchPhase::RUNNING && hasLimit) {
        const int64_t remaining = MatchRecord::GetRemainingTimeMillis(context, timerOffset);
        // Renewed in every running frame, to be at hand when the phase changes: at 50 seconds with
        // 2500 ms left, the end is 52.5. If the stage is never seen running, it stays 0 and ENDED
        // counts at once.
        endTime = now + double(remaining) / 1000;
        CountDown(remaining, tick);
        return remaining == 0;
    }
    if (phase != MatchPhase::ENDED) return false;
    // Everybody gets the time that the clock has promised, unless the settings say otherwise.
    return !hasLimit || Session().GameSettings->checkRaceEarlyFinish || now >= endTime;
}

void StageClock::CountDown(int64_t remainingMillis, const std::shared_ptr<const AudioPreset>& tick) {
    // Rounded down, so 10500 ms is still silent, 9999 gives the first sound as second 9, and the
    // last comes below 1000 as second 0. The stored second keeps further frames of the same one
    // quiet.
    const int second = int(remainingMillis / 1000);
    if (second >= END_COUNTDOWN_SECONDS || second == lastSecond) return;
    lastSecond = second;
    Audio::PlaySound(tick);
}

}
