// Over a run that is being checked: how far it is, and what was found.
#pragma once

#include "src/features/replays/RecordedRunUI.h"

namespace Brastel {

class ReplayValidatorScreen;

// Only reads from the validator: checking goes on the same whether this is open or not.
class ReplayValidatorUI final : public RecordedRunUI {
public:
    static constexpr std::string_view VIEW = "views/replay_validator";

    void Open(ReplayValidatorScreen& screen);
    // Needs no validator, so it can be called before there is one or after opening it has failed.
    void ResetState() override;

    void Update() override;

private:
    DESCRIBED_PRIVATELY(ReplayValidatorUI)
    void ShowCounters(
        int32_t frame, const std::string& duration, int32_t differences, bool endedBeforeFinish);

    // Null until Open; Update does nothing before that.
    Ref<ReplayValidatorScreen> replayValidatorScreen;
    Ref<Label> currentFrameLabel, replayDurationLabel, differencesLabel, endedBeforeFinishLabel;
};
DESCRIBE_DERIVED(
    ReplayValidatorUI, RecordedRunUI, currentFrameLabel, replayDurationLabel, differencesLabel,
    endedBeforeFinishLabel)

}
