/*
 * Runs what result pages share. Begin() clears away what an earlier opening left, the page then
 * sets its texts and winner, and LeadOnAfter() opens the way on when the page's own routine has
 * ended.
 */
#include "src/features/match/results/ResultFrame.h"

#include "src/client/audio/Audio.h"
#include "src/client/session/Context.h"

namespace Brastel {

REGISTER_COMPONENT(ResultFrame)

void ResultFrame::Begin() {
    // The waiting routine goes first, so that ending the old show can't open the way on of the new
    // page.
    waiting.Stop();
    showing.Stop();
    if (emoteBar) emoteBar->HideImmediate();
    if (winnerAnimController) winnerAnimController->object->SetActive(false);
    wayOnAnimController->object->SetActive(false);
}

void ResultFrame::DressWinner(const std::string& skin, const std::string& trail) {
    winnerSkinView->Initialize(skin);
    winnerTrailView->Initialize(trail);
    winnerTrailView->object->SetActive(trail != "notrail");  // the picture of none is a dotted line
}

void ResultFrame::SetTitle(const std::string& title) { titleLabel->SetText(title); }

void ResultFrame::SetLevel(const std::string& title) { levelNameLabel->SetText(title); }

void ResultFrame::PlayMusic(bool isCheered) {
    if (isCheered) Audio::PlaySound(crowdCheerAudioPreset);
    Audio::PlayMusic(musicAudioPreset);
}

void ResultFrame::LeadOnAfter(RoutineHandle routine, bool withEmotes) {
    // Kept so that Begin() can stop the show; the copy must be made before the next line moves the
    // handle away.
    showing = routine;
    waiting = Run(WaitAndLeadOn(std::move(routine), withEmotes));
}

Routine ResultFrame::WaitAndLeadOn(RoutineHandle routine, bool withEmotes) {
    co_await routine;  // which the log knows if it has failed
    LeadOn(withEmotes);
}

void ResultFrame::LeadOn(bool withEmotes) {
    // The emote bar is optional, so it is tested before use; the way on opens in either case.
    if (withEmotes && emoteBar && !Context::Instance()->spectator) emoteBar->Show();
    wayOnAnimController->PlayAnimation("Open");
}

RoutineHandle ResultFrame::Play(AnimController& animController, const std::string& animation) {
    animController.PlayAnimation(animation);
    return Run(PlayToEnd(&animController));
}

// The Ref is tested before each use, so the routine ends when it is empty as well as when the
// animation is over.
Routine ResultFrame::PlayToEnd(Ref<AnimController> animController) {
    while (animController && animController->IsPlaying()) co_await NextFrame();
}

}
