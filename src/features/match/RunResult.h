// What a run of one's own has brought: its time, how it compares with the best one, the medal, and the next
// one to win. A new medal comes after a breath, with light and paper.
#pragma once

#include "engine/renderers/ParticleSystem.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"
#include "src/client/ui/TimeDifferenceLabel.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/shared/level/AudioPreset.h"
#include "src/shared/level/MedalType.h"

namespace Brastel {

class GameScreen;

class RunResult final : public Component {
public:
    void Show(const GameScreen& screen);

    // The times of the level that is being played, in their own dialog.
    void OnClickShowMedals();

private:
    DESCRIBED_PRIVATELY(RunResult)
    void ShowMedal(MedalType medal);
    Routine WinMedal(MedalType medal);
    void ShowNextMedal(const GameScreen& screen);

    Ref<Label> timeLabel, nextMedalLabel, nextMedalTimeLabel;
    Ref<TimeDifferenceLabel> timeDifferenceLabel;
    // None of these where medals can't be won.
    Ref<Image> medalImage, nextMedalImage;
    Ref<AnimController> medalAnimController;
    Ref<Object> nextMedalGo;
    Ref<SkinView> runnerSkinView;                     // who has run; optional
    std::vector<Ref<ParticleSystem>> medalParticles;  // of each medal, from bronze to champion
    std::shared_ptr<const AudioPreset> newMedalAudioPreset, authorMedalAudioPreset, championMedalAudioPreset;
};
DESCRIBE(
    RunResult, timeLabel, nextMedalLabel, nextMedalTimeLabel, timeDifferenceLabel, medalImage, nextMedalImage,
    medalAnimController, nextMedalGo, runnerSkinView, medalParticles, newMedalAudioPreset,
    authorMedalAudioPreset, championMedalAudioPreset, OnClickShowMedals)

}
