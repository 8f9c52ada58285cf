// What lies over a running game: the time, laps, how the run or the race stands, and the ways to start again
// and to leave. Its parts stand beside it:
//
//     matchPlace     one's place among the others of a match    (MatchPlace.h)
//     levelInfo      what is known of the level, and its runs   (LevelInfo.h)
//     spectateBar    whom one watches                           (SpectateBar.h)
//     authorTools    for authors who try their level            (AuthorTools.h)
//     autorunTools   written runs, and those of bots            (AutorunTools.h)
//
// While a run goes on nothing here takes memory: what changes in every frame is written into labels that have
// room for it.
#pragma once

#include "src/client/ui/RunClock.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/features/match/hud/LevelInfo.h"
#include "src/features/match/hud/MatchPlace.h"

namespace Brastel {

class AuthorTools;
class AutorunTools;
class FreeCameraZone;
class GameScreen;
class SpectateBar;

class GameUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/game_ui";

    using BaseUI::Open;
    void Open(GameScreen& screen);
    void Close(std::function<void()> callback = nullptr) override;
    void Back() override { OnClickMenu(); }
    void ResetState();  // the level starts anew
    void GameLogicStateChanged(GameLogicState previous);
    void CharacterLapsChanged(int32_t laps);
    void UpdateBestRunUI();
    void UpdateSpectateUI();
    void ShowHintRestartButton();  // what the tutorial advises

    // What the match server has said, and what was known before.
    void UpdatePracticeUI(const Practice& practice, const Practice* previous) {
        matchPlace->Show(practice, previous);
    }
    void UpdateRaceUI(const Race& race, const Race* previous) { matchPlace->Show(race, previous); }
    void UpdateTeamRaceUI(const TeamRace& race, const TeamRace* previous) {
        matchPlace->Show(race, previous);
    }
    void UpdateTeamSurvivalRaceUI(const TeamSurvivalRace& race, const TeamSurvivalRace* previous) {
        matchPlace->Show(race, previous);
    }
    void UpdateRoundsRaceUI(const RoundsRace& race, const RoundsRace* previous) {
        matchPlace->Show(race, previous);
    }
    void UpdateCupUI(const Cup& cup, const Cup* previous) { matchPlace->Show(cup, previous); }

    // The ends of races and rounds.
    void ShowRaceFinished();
    void ShowTeamRaceFinished();
    void ShowTeamSurvivalRaceFinished();
    void ShowRoundsRaceRoundStarting();
    void ShowRoundsRaceRoundFinished();
    void ShowCupQualificationFinished();
    void ShowCupRoundFinished();
    void ShowWaitingForResult();
    void ShowWaitingForTeam();

    void OnClickRestart();
    void OnLongPressRestart();
    void OnClickMenu();
    void OnClickChangeDirection();

    void Update() override;

    // The way out of a game, wherever it was begun; asks first where that costs something.
    static void Leave(GameScreen& screen);
    // The editor from which the level is being tried.
    static void ReturnToEditor(const GameScreen& screen);

private:
    DESCRIBED_PRIVATELY(GameUI)

    void ShowSpeed();
    void HideRun();
    void ShowStatus(const std::string& text);
    bool CanRestart() const;  // or return to a checkpoint, or give up where there is one try

    Ref<GameScreen> gameScreen;
    Ref<RunClock> clock;
    Ref<MatchPlace> matchPlace;
    Ref<LevelInfo> levelInfo;
    Ref<SpectateBar> spectateBar;
    Ref<FreeCameraZone> freeCamera;
    Ref<AuthorTools> authorTools;
    Ref<AutorunTools> autorunTools;

    Ref<Object> menuButton, restartButton, restartHintButton, changeDirectionGo, lostConnectionGo;
    Ref<Object> tutorialGo, timerContainerGo;
    Ref<Label> tutorialStepLabel, timerLabel, speedLabel;
    Ref<AnimController> statusAnimController;
    Ref<Label> statusLabel;
};
DESCRIBE_DERIVED(
    GameUI, BaseUI, clock, matchPlace, levelInfo, spectateBar, freeCamera, authorTools, autorunTools,
    menuButton, restartButton, restartHintButton, changeDirectionGo, lostConnectionGo, tutorialGo,
    timerContainerGo, tutorialStepLabel, timerLabel, speedLabel, statusAnimController, statusLabel,
    OnClickRestart, OnLongPressRestart, OnClickMenu, OnClickChangeDirection)

}
