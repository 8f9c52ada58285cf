// The controls of the replay viewer: how the run plays, whom the camera follows, and what it is compared
// with. They can be put away, for a clear view.
#pragma once

#include "engine/controls/Dropdown.h"
#include "engine/controls/EventTrigger.h"
#include "engine/controls/Slider.h"
#include "src/client/session/EnableForAdmin.h"
#include "src/features/replays/RecordedRunUI.h"

namespace Brastel {

class ReplayScreen;

// Holds no state of the run, just which screen it controls and how its own controls stand. Open
// has to come before ResetState and the two change handlers, which use the screen without asking
// for it.
class ReplayUI final : public RecordedRunUI {
public:
    static constexpr std::string_view VIEW = "views/replay";

    void Open(ReplayScreen& screen);
    void ResetState() override;
    void GameLogicStateChanged(GameLogicState previous) override;
    void CharacterLapsChanged(int32_t laps) override;
    bool IsSeeking() const { return seeking; }  // the progress bar is being dragged

    void OnClickPlay();
    void OnClickPause();
    // From 0 to 1, as a share of the run's duration.
    void OnChangeProgress(float value);
    void OnPointerUpProgress(float value);
    // An index into the list of speeds, not a speed.
    void OnChangeSpeed(int value);
    void OnClickSeekBackward();
    void OnClickSeekForward();
    void OnClickShow();
    void OnClickHide();
    void OnClickCompare();
    void OnClickValidate();
    void OnClickToggleGhostSkins();
    void OnClickPrevReplay();
    void OnClickNextReplay();
    void OnClickDismissTutorial();
    // These two aren't in the description below: OnCreate ties them to highlightButton itself.
    void OnPointerDownHighlight();
    void OnPointerUpHighlight();

    void OnCreate() override;
    void Update() override;

private:
    DESCRIBED_PRIVATELY(ReplayUI)

    void Show();
    void Hide();
    // Counts from the replay's position; negative goes back.
    void SeekBy(double seconds);
    // Goes round at both ends, and does nothing without ghosts.
    void FollowNext(int step);
    void ShowSelector();
    void ShowProgress();
    void ShowSpeed();

    // Null until the first Open, which is why Update checks it.
    Ref<ReplayScreen> replayScreen;
    Ref<Object> topBarGo, replayBarGo, compareButton, playButton, pauseButton, showButton, jumpGo,
        replaySelectorGo;
    Ref<EnableForAdmin> adminPanel;
    Ref<Label> replayTimeLabel, replayDurationLabel, replaySelectorLabel, speedLabel;
    Ref<Slider> progressSlider;
    Ref<Dropdown> speedDropdown;
    Ref<EventTrigger> highlightButton;
    Ref<AnimController> tutorialAnimController;

    // Seeking lasts from a change of the bar until the pointer goes up or ResetState; meanwhile
    // ShowProgress doesn't move the bar.
    bool seeking = false, hidden = false;
};
DESCRIBE_DERIVED(
    ReplayUI, RecordedRunUI, topBarGo, replayBarGo, compareButton, playButton, pauseButton, showButton,
    jumpGo, replaySelectorGo, adminPanel, replayTimeLabel, replayDurationLabel, replaySelectorLabel,
    speedLabel, progressSlider, speedDropdown, highlightButton, tutorialAnimController, OnClickPlay,
    OnClickPause, OnChangeProgress, OnPointerUpProgress, OnChangeSpeed, OnClickSeekBackward,
    OnClickSeekForward, OnClickShow, OnClickHide, OnClickCompare, OnClickValidate, OnClickToggleGhostSkins,
    OnClickPrevReplay, OnClickNextReplay, OnClickDismissTutorial)

}
