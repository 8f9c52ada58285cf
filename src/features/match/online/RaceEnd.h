// How races end: the banner, the wait for the result, and the change to its page behind a curtain.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/object/Object.h"
#include "src/client/animation/AnimController.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class GameScreen;
class MatchSession;
enum class RunEnd;

class RaceEnd final : public Component {
public:
    Routine EndRace();
    Routine EndTeamSurvivalRace();
    // What the race has brought, as soon as it is known: once, also for whoever leaves before it is shown.
    void TakeResult();
    // Of a round too: the game stands still from here on.
    void EndStage(RunEnd end, const std::shared_ptr<const AudioPreset>& sound);
    void ResetState();

    std::shared_ptr<const AudioPreset> countdownEndedAudioPreset;

private:
    DESCRIBED_PRIVATELY(RaceEnd)

    Routine ShowResults(std::function<void()> open);

    Ref<GameScreen> gameScreen;
    Ref<MatchSession> match;
    Ref<AnimController> transitionAnimController;  // covers the change to the results
    std::shared_ptr<const AudioPreset> victoryAudioPreset, eliminatedAudioPreset;
    std::string takenRaceId;
};
DESCRIBE(
    RaceEnd, gameScreen, match, transitionAnimController, countdownEndedAudioPreset, victoryAudioPreset,
    eliminatedAudioPreset)

}
