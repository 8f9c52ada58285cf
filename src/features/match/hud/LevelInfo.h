// What is known of the level that is played: the best time, with the ways to other runs and their ghosts, its
// ranked points and its name, to like and to share.
#pragma once

#include <functional>

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"

namespace Brastel {

class LevelInfo final : public Component {
public:
    void Open();
    void ResetState();  // the level starts anew
    void ShowBestRun();

    void OnClickRunBrowser();
    void OnLongPressRunBrowser();
    void OnClickPracticeGhost();
    void OnClickLike();
    void OnClickShare();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(LevelInfo)

    void ShowRanked();
    void ShowLevel();
    void ShowPracticeGhost();
    void ShowRunBrowser();
    void ShowTeamSurvivalRunBrowser();

    Ref<Object> bestTimeGo, practiceGhostInfoGo, rankedGo, levelInfoGo, likeGo, likeButton, likeSpinnerGo,
        shareGo;
    Ref<Label> bestTimeLabel, practiceGhostLabel, rankedSpeedPointLabel, rankedMaxSpeedPointLabel,
        levelNameLabel, levelVersionLabel;
    Ref<Image> likeIcon;
};
DESCRIBE(
    LevelInfo, bestTimeGo, practiceGhostInfoGo, rankedGo, levelInfoGo, likeGo, likeButton, likeSpinnerGo,
    shareGo, bestTimeLabel, practiceGhostLabel, rankedSpeedPointLabel, rankedMaxSpeedPointLabel,
    levelNameLabel, levelVersionLabel, likeIcon, OnClickRunBrowser, OnLongPressRunBrowser,
    OnClickPracticeGhost, OnClickLike, OnClickShare)

}
