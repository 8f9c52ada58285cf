// What lies over a running game: the time, the best time, laps, and the ways to start again and to leave.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/RunClock.h"
#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel {

class GameScreen;
struct Cup;
struct CupPlayer;
struct Practice;
struct Race;
struct RoundsRace;
struct TeamRace;
struct TeamSurvivalRace;

class GameUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/game_ui";

    void Open(GameScreen& screen);
    void Back() override;  // leaves the game
    void ResetState();     // the level starts anew
    void GameLogicStateChanged(GameLogicState previous);
    void CharacterLapsChanged(int32_t laps);
    void UpdateBestRunUI();
    void UpdateRankedUI();
    void ShowHintRestartButton();  // what the tutorial advises

    // What the match server has said, and what was known before; none to show it once more.
    void UpdatePracticeUI(const Practice& practice, const Practice* prevPractice = nullptr);
    void UpdateRaceUI(const Race& race, const Race* prevRace = nullptr);
    void UpdateTeamRaceUI(const TeamRace& race, const TeamRace* prevRace = nullptr);
    void UpdateTeamSurvivalRaceUI(const TeamSurvivalRace& race, const TeamSurvivalRace* prevRace = nullptr);
    void UpdateRoundsRaceUI(const RoundsRace& race, const RoundsRace* prevRace = nullptr);
    void UpdateCupUI(const Cup& cup, const Cup* prevCup = nullptr);

    // The ends of races and rounds.
    void ShowRaceFinished();
    void ShowTeamRaceFinished();
    void ShowTeamSurvivalRaceFinished();
    void ShowTeamSurvivalRaceEliminated();
    void ShowRoundsRaceRoundStarting();
    void ShowRoundsRaceRoundFinished();
    void ShowCupQualificationFinished();
    void ShowCupRoundFinished();
    void ShowWaitingForResult();

    // Whom the camera follows.
    void UpdateSpectateUI();
    void SpectatedPlayerChanged(const CupPlayer& player);

    void OnClickRestart();
    void OnLongPressRestart();
    void OnClickMenu() { Back(); }

    void Update() override;

private:
    DESCRIBED_PRIVATELY(GameUI)
    Ref<GameScreen> gameScreen;
    Ref<Object> menuButton, tutorialGo, bestTimeGo, timerContainerGo, restartButton;
    Ref<Label> tutorialStepLabel, bestTimeLabel, levelNameLabel;
    Ref<RunClock> clock;
};
DESCRIBE_DERIVED(GameUI, BaseUI, menuButton, tutorialGo, bestTimeGo, timerContainerGo, restartButton,
                 tutorialStepLabel, bestTimeLabel, levelNameLabel, clock, OnClickRestart, OnLongPressRestart,
                 OnClickMenu)

}
