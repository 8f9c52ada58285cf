// Over the game: written runs, which help to test a level, and for those who make the runs of bots, what they
// need for it.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"

namespace Brastel {

class AutorunTools final : public Component {
public:
    void Show();  // hidden from everybody else

    void OnClickAutoruns();
    void OnClickToggleAutorunSpeed();
    void OnClickToggleBotRunDifficulty();
    void OnClickUploadBotRun();
    void OnClickBotRunInfo();

private:
    DESCRIBED_PRIVATELY(AutorunTools)

    Ref<Object> botRunGo;
    Ref<Image> autorunImage;  // lit while an autorun holds the controls
    Ref<Label> autorunSpeedLabel, botRunDifficultyLabel;
};
DESCRIBE(
    AutorunTools, botRunGo, autorunImage, autorunSpeedLabel, botRunDifficultyLabel, OnClickAutoruns,
    OnClickToggleAutorunSpeed, OnClickToggleBotRunDifficulty, OnClickUploadBotRun, OnClickBotRunInfo)

}
