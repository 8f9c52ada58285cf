#include "src/features/match/LevelFinishedUI.h"

#include "src/client/audio/Audio.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(LevelFinishedUI)

void LevelFinishedUI::Open(GameScreen& screen) {
    gameScreen = &screen;
    BaseUI::Open();
    int64_t time = screen.LocalRun->time;
    timeLabel->SetText(StringUtils::GetRunTimeString(time));
    timeDifferenceLabel->GetObject().SetActive(screen.ContextBestRun.has_value());
    if (screen.ContextBestRun) timeDifferenceLabel->Initialize(time, screen.ContextBestRun->time);
    medalIcon->Initialize(screen.NewMedalType);
    if (screen.NewMedalType == screen.PrevMedalType) {
        medalAnimController->SetAnimationFinalState("Show");
    } else {
        Run(ShowNewMedal());
    }
    ShowNextMedal();
}

Routine LevelFinishedUI::ShowNewMedal() {
    medalAnimController->SetAnimationInitialState("Show");
    co_await RealSeconds(0.7);
    MedalType medal = gameScreen->NewMedalType;
    Audio::PlaySound(medal == MedalType::CHAMPION ? championMedalAudioPreset
                     : medal == MedalType::AUTHOR ? authorMedalAudioPreset
                                                  : newMedalAudioPreset);
    co_await RealSeconds(0.03);
    medalAnimController->PlayAnimation("Show");
}

void LevelFinishedUI::ShowNextMedal() {
    const LevelData& level = *gameScreen->LevelData;
    MedalType next = gameScreen->NewMedalType < MedalType::AUTHOR
                         ? MedalType(int(gameScreen->NewMedalType) + 1)
                         : MedalType::AUTHOR;
    int64_t time = next == MedalType::SILVER ? level.silverMedalTime
                   : next == MedalType::GOLD ? level.goldMedalTime
                                             : level.authorTime;
    nextMedalIcon->Initialize(next);
    nextMedalTimeLabel->SetText(time < 1 ? "--" : StringUtils::GetRunTimeString(time));
}

void LevelFinishedUI::OnClickRestart() {
    if (!IsOpen() || !gameScreen || !gameScreen->Running) return;
    Close();
    Dialogs::Get<GameUI>().Open(*gameScreen);
    gameScreen->Restart();
}

void LevelFinishedUI::Back() {
    if (!IsOpen()) return;
    Close();
    gameScreen->EndPracticeSession();
}

}
