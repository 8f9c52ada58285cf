// Checks a recorded run before the eyes of a developer: step by step, with each difference in the log.
#pragma once

#include "src/features/replays/RecordedRunScreen.h"
#include "src/shared/replay/ReplayValidator.h"

namespace Brastel {

class ReplayValidatorScreen final : public RecordedRunScreen {
public:
    void Open(
        std::vector<std::shared_ptr<Brastel::RunData>> runDatas,
        std::shared_ptr<Brastel::LevelData> levelData) override;
    void Restart(ReplayScreenState state) override;
    const ReplayValidator* Validator() const { return validator.get(); }  // null while closed

    void FixedUpdate() override;
    void Update() override;

private:
    RecordedRunUI& UI() override;
    void UpdateTimeScale() override;
    void ShutdownReplays() override { validator = nullptr; }

    Routine StartLevel();

    std::unique_ptr<ReplayValidator> validator;
};
DESCRIBE_DERIVED(ReplayValidatorScreen, RecordedRunScreen)

}
