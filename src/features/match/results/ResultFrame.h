// What all pages after a match share: a title, the winner, whose level it was, music, and the way on. A page
// says which of them it hasn't.
//
// That way opens, with the emotes where there are any, once everything has been shown. It opens as well when
// showing it has failed: nobody is left on a page without a way out.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"
#include "src/features/match/results/EmoteBar.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class ResultFrame final : public Component {
public:
    void Begin();  // the page opens: no way on yet
    void SetTitle(const std::string& title);
    void SetLevel(const std::string& title);
    void PlayMusic(bool isCheered);
    // Who jumps for joy, with the trail that they wear; it ends as they land.
    template <class Winner>
    RoutineHandle ShowWinner(const Winner& winner) {
        DressWinner(winner.skin, winner.trail);
        return Play(*winnerAnimController, "Show");
    }
    template <class Winner>
    void ShowWinnerStanding(const Winner& winner) {
        DressWinner(winner.skin, winner.trail);
        winnerAnimController->SetAnimationFinalState("Show");
    }

    // Emotes are for players: who only watches stands in no list, and nobody would see theirs.
    void LeadOnAfter(RoutineHandle showing, bool withEmotes = true);
    void LeadOn(bool withEmotes);  // at once

    // Plays an animation of the page; the routine ends with it.
    RoutineHandle Play(AnimController& animController, const std::string& animation);

    Ref<EmoteBar> emoteBar;  // may be null

private:
    DESCRIBED_PRIVATELY(ResultFrame)
    void DressWinner(const std::string& skin, const std::string& trail);
    Routine WaitAndLeadOn(RoutineHandle showing, bool withEmotes);
    Routine PlayToEnd(Ref<AnimController> animController);

    Ref<Label> titleLabel, levelNameLabel;
    Ref<AnimController> wayOnAnimController, winnerAnimController;
    Ref<SkinView> winnerSkinView;
    Ref<TrailView> winnerTrailView;
    std::shared_ptr<const AudioPreset> musicAudioPreset, crowdCheerAudioPreset;

    RoutineHandle showing, waiting;
};
DESCRIBE(
    ResultFrame, emoteBar, titleLabel, levelNameLabel, wayOnAnimController, winnerAnimController,
    winnerSkinView, winnerTrailView, musicAudioPreset, crowdCheerAudioPreset)

}
