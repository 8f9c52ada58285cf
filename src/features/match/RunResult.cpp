/*
 * Fills the result panel once a run of the player's own is over. Show is the way in: it writes the
 * time and its difference to the best run, then takes the medals from what the screen knows about
 * its runs. A medal that differs from the previous one goes through the WinMedal routine with
 * pauses, sound and particles; an unchanged one is put up at once by ShowMedal. In the editor the
 * medal comes straight from the time, and there is no next one to aim for.
 */
#include "src/features/match/RunResult.h"

#include "engine/content/Content.h"
#include "src/client/audio/Audio.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/StringUtils.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(RunResult)

namespace {

// Large, on its ribbon.
std::shared_ptr<const Sprite> PictureOf(MedalType medal) {
    return Content::Current().Get<Sprite>(UiSprite("medals", LowerCaseName(medal)));
}

}

void RunResult::Show(const GameScreen& screen) {
    // A WinMedal still in its pause from an earlier Show would otherwise play its sound and
    // animation over the new result.
    StopRoutines();
    const int64_t time = screen.runs.LocalRun->time;
    timeLabel->SetText(StringUtils::GetRunTimeString(time));
    timeDifferenceLabel->object->SetActive(screen.runs.ContextBestRun.has_value());
    if (screen.runs.ContextBestRun) timeDifferenceLabel->Initialize(time, screen.runs.ContextBestRun->time);
    if (runnerSkinView) runnerSkinView->Initialize(Session().User->skin);
    // Without a medal image the panel ends here; the steps below use the medal widgets without
    // checking them.
    if (!medalImage) return;

    const bool isEditor = Context::Instance()->origin == ContextOrigin::EDITOR;
    nextMedalGo->SetActive(!isEditor);
    if (isEditor) return ShowMedal(screen.LevelData->GetMedalType(time));
    ShowNextMedal(screen);
    // Both ways out come after ShowNextMedal, so the next medal is set whether or not this one is
    // new.
    if (screen.runs.NewMedalType == screen.runs.PrevMedalType) return ShowMedal(screen.runs.NewMedalType);
    Run(WinMedal(screen.runs.NewMedalType));
}

void RunResult::ShowMedal(MedalType medal) {
    if (medal == MedalType::NONE) return medalAnimController->object->SetActive(false);
    medalImage->SetSprite(PictureOf(medal));
    medalAnimController->SetAnimationFinalState("Show");
}

Routine RunResult::WinMedal(MedalType medal) {
    medalImage->SetSprite(PictureOf(medal));
    // Holds the clip at its start during the pause, so the medal isn't seen in its final state
    // before it is won.
    medalAnimController->SetAnimationInitialState("Show");
    co_await RealSeconds(0.7);
    Audio::PlaySound(
        medal == MedalType::CHAMPION ? championMedalAudioPreset
        : medal == MedalType::AUTHOR ? authorMedalAudioPreset
                                     : newMedalAudioPreset);
    co_await RealSeconds(0.03);
    medalAnimController->PlayAnimation("Show");
    if (runnerSkinView) runnerSkinView->Get<AnimController>()->PlayAnimation("Show");
    // Counted from BRONZE, which gives 0. A value below BRONZE wraps round to a huge size_t, so
    // the one comparison with the size catches it as well as a list that is too short.
    const size_t index = size_t(medal) - size_t(MedalType::BRONZE);
    if (index < medalParticles.size()) medalParticles[index]->Play();
}

void RunResult::ShowNextMedal(const GameScreen& screen) {
    const LevelData& level = *screen.LevelData;
    // The gold case keeps these values, and so does the default case when the level has no ranked
    // record.
    MedalType next = MedalType::AUTHOR;
    int64_t time = level.authorTime;
    switch (screen.runs.NewMedalType) {
        case MedalType::NONE:
            return nextMedalGo->SetActive(false);
        case MedalType::BRONZE:
            next = MedalType::SILVER;
            time = level.silverMedalTime;
            break;
        case MedalType::SILVER:
            next = MedalType::GOLD;
            time = level.goldMedalTime;
            break;
        case MedalType::GOLD:
            break;
        default:
            if (auto* ranked = Session().TryGetRankedLevel(level.id, level.version)) {
                next = MedalType::CHAMPION;
                time = ranked->championMedalTime;
            }
    }
    // With the author medal won and no ranked record, next stays AUTHOR, which isn't greater than
    // the medal won, so the label is hidden. A ranked record makes it CHAMPION, and the label is
    // seen.
    nextMedalLabel->object->SetActive(
        next > screen.runs.NewMedalType);  // else it is the best one of the level
    nextMedalImage->SetSprite(PictureOf(next));
    nextMedalTimeLabel->SetText(time < 1 ? "--" : StringUtils::GetRunTimeString(time));
}

void RunResult::OnClickShowMedals() {
    const LevelData& level = *GameScreen::Instance().LevelData;
    Dialogs::Get<LevelMedalsUIBase>().Open(
        level.id, level.version, level.silverMedalTime, level.goldMedalTime, level.authorTime);
}

}
