// After a run: its time, the medal it won and the next one to win, and another try.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/MedalIcon.h"
#include "src/client/ui/TimeDifferenceLabel.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class GameScreen;

class LevelFinishedUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/level_finished";

    void Open(GameScreen& screen);
    void Back() override;  // to the menu
    void OnClickRestart();
    void OnClickMenu() { Back(); }

private:
    DESCRIBED_PRIVATELY(LevelFinishedUI)
    Routine ShowNewMedal();
    void ShowNextMedal();

    Ref<GameScreen> gameScreen;
    Ref<Label> timeLabel, nextMedalTimeLabel;
    Ref<TimeDifferenceLabel> timeDifferenceLabel;
    Ref<MedalIcon> medalIcon, nextMedalIcon;
    Ref<AnimController> medalAnimController;
    std::shared_ptr<const AudioPreset> newMedalAudioPreset, authorMedalAudioPreset, championMedalAudioPreset;
};
DESCRIBE_DERIVED(LevelFinishedUI, BaseUI, timeLabel, nextMedalTimeLabel, timeDifferenceLabel, medalIcon,
                 nextMedalIcon, medalAnimController, newMedalAudioPreset, authorMedalAudioPreset,
                 championMedalAudioPreset, OnClickRestart, OnClickMenu)

}
