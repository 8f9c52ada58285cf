/*
 * Turns clicks and drags on the viewer's controls into calls on the ReplayScreen given to Open,
 * and reads that screen's state back into labels, buttons and bar at each Update. The playing
 * state isn't kept here, so a change made elsewhere shows at the next Update. The progress bar
 * works both ways: Update moves it along with the run, while a drag moves the run, and the seeking
 * flag keeps the two apart. Ghost runs picked in a browser come back through a callback and add
 * targets for the camera.
 */
#include "src/features/replays/ReplayUI.h"

#include "engine/data/NumberText.h"
#include "engine/input/Input.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/features/replays/EditorRunBrowserUI.h"
#include "src/features/replays/ReplayScreen.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(ReplayUI)

namespace {

// The place of a value is its option in the dropdown: OnChangeSpeed reads by index and ResetState
// looks the index up again. That lookup compares exactly, so the screen's TimeScale has to be one
// of these.
constexpr float TIME_SCALE_VALUES[] = {2, 1, 0.5f, 0.2f, 0.1f};

// Goes from seconds to whole milliseconds and cuts the rest: 12.3456 becomes 12345.
std::string TimeText(double seconds) {
    return StringUtils::GetTimerString(int64_t(seconds * 1000), TimerFormat::SHOW_NON_ZERO, false, true);
}

const LocalGameSettings& GameSettingsOfPlayer() { return LocalData::Instance().settings.game; }

}

void ReplayUI::OnCreate() {
    std::vector<Dropdown::Option> speeds;
    for (const float speed : TIME_SCALE_VALUES) speeds.push_back({NumberText(speed) + "x"});
    speedDropdown->SetOptions(std::move(speeds));
    // The highlight lasts as long as the button is held, so it needs both ends of the press and
    // not a click.
    highlightButton->AddTrigger(PointerKind::DOWN, this, [this](PointerEvent&) { OnPointerDownHighlight(); });
    highlightButton->AddTrigger(PointerKind::UP, this, [this](PointerEvent&) { OnPointerUpHighlight(); });
}

void ReplayUI::Open(ReplayScreen& screen) {
    // Set first, because Show and ResetState read the screen through it.
    replayScreen = &screen;
    RecordedRunUI::Open(screen);
    Show();
}

// --- What is shown ----------------------------------------------------------------------------------------

void ReplayUI::Show() {
    hidden = false;
    topBarGo->SetActive(true);
    // A team survival run has no comparison with others, so its button is away.
    compareButton->SetActive(!replayScreen->RunData->teamSurvival);
    replayBarGo->SetActive(true);
    adminPanel->object->SetActive(true);
    adminPanel->Initialize();
    showButton->SetActive(false);
}

void ReplayUI::Hide() {
    // Kept for GameLogicStateChanged, which tells the clock whether the bars are in view.
    hidden = true;
    topBarGo->SetActive(false);
    replayBarGo->SetActive(false);
    adminPanel->object->SetActive(false);
    showButton->SetActive(true);
    // Comes at each hiding until the player dismisses it, which is what sets the flag.
    if (!LocalData::Instance().replayTutorialShown) tutorialAnimController->PlayAnimation("Open");
}

void ReplayUI::OnClickShow() {
    if (IsOpen()) Show();
}
void ReplayUI::OnClickHide() {
    if (IsOpen()) Hide();
}

void ReplayUI::OnClickDismissTutorial() {
    tutorialAnimController->PlayAnimation("Close", true);
    LocalData::Instance().replayTutorialShown = true;
    LocalData::Save();
}

void ReplayUI::ResetState() {
    RecordedRunUI::ResetState();
    // Lets go of a drag under way; the next OnChangeProgress takes hold again.
    seeking = false;
    speedLabel->object->SetActive(GameSettingsOfPlayer().showSpeedMeter);
    speedLabel->SetText("0 u/s");
    playButton->SetActive(true);
    pauseButton->SetActive(false);
    replayTimeLabel->SetText("-");
    replayDurationLabel->SetText("/ -");
    // Without notice, or setting the bar could come back as OnChangeProgress and seek in the run.
    progressSlider->SetValueWithoutNotify(0);
    // The distance from the start of the array is the option: a TimeScale of 0.5 gives 2.
    const float* speed = std::ranges::find(TIME_SCALE_VALUES, replayScreen->TimeScale);
    speedDropdown->SetIndexWithoutNotify(int(speed - TIME_SCALE_VALUES));
    // Put away here because Update leaves it alone while the setting for shown input is off.
    jumpGo->SetActive(false);
    ShowSelector();
}

void ReplayUI::Update() {
    if (!IsOpen() || !replayScreen || replayScreen->State == ReplayScreenState::DISABLED) return;
    const bool plays = replayScreen->State == ReplayScreenState::PLAYING;
    clock->ShowFrame(*replayScreen->game, plays);
    // The two buttons are opposites of one state, so a run that has ended offers play, as a paused
    // one does.
    playButton->SetActive(!plays);
    pauseButton->SetActive(plays);
    ShowProgress();
    if (GameSettingsOfPlayer().showSpeedMeter) ShowSpeed();
    if (GameSettingsOfPlayer().showInputDuringReplay) jumpGo->SetActive(replayScreen->game->inputState.jump);
}

void ReplayUI::ShowProgress() {
    // Without a replay the duration is 0, and the bar stays at the start instead of dividing by
    // it. Otherwise 15 of 60 seconds put it at 0.25.
    const double duration = replayScreen->Replay ? replayScreen->Replay->Duration : 0;
    const double time = replayScreen->InterpolationTime;
    if (!seeking) progressSlider->SetValueWithoutNotify(duration > 0 ? float(time / duration) : 0);
    replayTimeLabel->SetText(TimeText(time));
    replayDurationLabel->SetText("/ " + TimeText(duration));
}

void ReplayUI::ShowSpeed() {
    // With nobody to follow, the label keeps its last text.
    const CharacterEntity* character = replayScreen->FollowedCharacter();
    if (character) speedLabel->SetText(FormatNumber(character->velocity.Length(), "0.0") + " u/s");
}

void ReplayUI::GameLogicStateChanged(GameLogicState previous) {
    // Set anew before each change reaches the clock, since the player may have put the bars away
    // in between.
    clock->comparesEnd = !hidden;
    const CharacterEntity* character = replayScreen->Character.Get();
    clock->GameLogicStateChanged(
        *replayScreen->game, previous, character ? character->laps : 0,
        replayScreen->State == ReplayScreenState::PLAYING);
}

// The lap took what the run's own record says: the clock may have jumped over its end.
void ReplayUI::CharacterLapsChanged(int32_t laps) {
    const std::vector<int64_t>& times = replayScreen->RunData->lapTimes;
    // Laps count from 1 and the times from 0: lap 2 reads times[1]. With two recorded times, lap 3
    // is unknown and the clock gets no time. Testing laps > 0 first keeps a negative number out of
    // the unsigned cast.
    const bool isKnown = laps > 0 && size_t(laps) <= times.size();
    clock->ShowLaps(
        *replayScreen->game, laps, isKnown ? std::optional(times[size_t(laps) - 1]) : std::nullopt);
}

// --- Playing ----------------------------------------------------------------------------------------------

void ReplayUI::OnClickPlay() {
    // TogglePlay works both ways, so the state is checked to keep this button from pausing.
    if (IsOpen() && replayScreen->State != ReplayScreenState::PLAYING) replayScreen->TogglePlay();
}

void ReplayUI::OnClickPause() {
    if (IsOpen() && replayScreen->State == ReplayScreenState::PLAYING) replayScreen->Pause();
}

void ReplayUI::OnChangeProgress(float value) {
    if (!IsOpen() || !replayScreen->Replay) return;
    // The bar gives a share of the run: 0.25 of 80 seconds seeks to 20.
    replayScreen->Seek(double(value) * replayScreen->Replay->Duration);
    // Set after the seek: one to 0 restarts the run, and a ResetState on that way would clear the
    // flag.
    seeking = true;
}

void ReplayUI::OnPointerUpProgress(float) { seeking = false; }

void ReplayUI::OnChangeSpeed(int value) {
    if (IsOpen()) replayScreen->SetSpeed(TIME_SCALE_VALUES[value]);
}

void ReplayUI::OnClickSeekBackward() { SeekBy(-1); }
void ReplayUI::OnClickSeekForward() { SeekBy(1); }

void ReplayUI::SeekBy(double seconds) {
    // May go below zero: from 0.4 a step back asks for -0.6, which Seek takes as a restart,
    // paused.
    if (IsOpen() && replayScreen->Replay) replayScreen->Seek(replayScreen->Replay->Position + seconds);
}

void ReplayUI::OnPointerDownHighlight() {
    if (!IsOpen()) return;
    // The keys count at the moment of the press; letting go of them later doesn't change the
    // highlight.
    const Input& input = Input::Current();
    replayScreen->StartHighlight(
        input.IsHeld(Key::LEFT_CONTROL),
        input.IsHeld(Key::LEFT_SHIFT) ? ReplayHighlight::TIMESCALE_FASTER : ReplayHighlight::TIMESCALE);
}

void ReplayUI::OnPointerUpHighlight() {
    if (IsOpen()) replayScreen->StopHighlight();
}

// --- Compared runs ----------------------------------------------------------------------------------------

void ReplayUI::OnClickCompare() {
    if (!IsOpen()) return;
    auto show = [this](const Runs& runs) {
        // Asked again, as the viewer may have been closed while the browser was open.
        if (IsOpen()) replayScreen->SetGhostRuns(runs);
    };
    if (IsFromEditor()) {
        Dialogs::Get<EditorRunBrowserUI>().Open(
            replayScreen->LevelData->id, replayScreen->GetGhostRuns(), replayScreen->RunData, show);
    } else {
        Dialogs::Get<RunBrowserUIBase>().Open(
            RunBrowserData(*replayScreen->LevelData), replayScreen->GetGhostRuns(), replayScreen->RunData,
            show);
    }
}

void ReplayUI::OnClickToggleGhostSkins() {
    if (IsOpen()) replayScreen->ToggleGhostSkins();
}

void ReplayUI::ShowSelector() {
    replaySelectorGo->SetActive(!replayScreen->Ghosts.empty());
    replaySelectorLabel->SetText(replayScreen->FollowedRun().displayName);
}

void ReplayUI::OnClickPrevReplay() { FollowNext(-1); }
void ReplayUI::OnClickNextReplay() { FollowNext(1); }

void ReplayUI::FollowNext(int step) {
    if (!replayScreen || replayScreen->Ghosts.empty()) return;
    // One more than the ghosts, for the run itself. Adding count before the remainder keeps it
    // from going negative: with two ghosts, a step back from 0 gives (0 - 1 + 3) % 3 = 2.
    const int count = int(replayScreen->Ghosts.size()) + 1;
    replayScreen->FollowCharacter((replayScreen->FollowCameraIndex + step + count) % count);
    ShowSelector();
}

// --- Administrators ---------------------------------------------------------------------------------------

void ReplayUI::OnClickValidate() {
    if (!IsOpen()) return;
    Screens::Instance().OpenReplayValidator(
        replayScreen->RunData, replayScreen->LevelData, Context::Instance());
}

}
