#include "src/features/match/GameUI.h"

#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(GameUI)

void GameUI::Open(GameScreen& screen) {
    gameScreen = &screen;
    BaseUI::Open();
    bool isTutorial = screen.IsTutorial();
    menuButton->SetActive(!isTutorial);
    tutorialGo->SetActive(isTutorial);
    bestTimeGo->SetActive(!isTutorial);
    if (isTutorial) {
        const StockLevels& levels = GetCatalogues().levels;
        int step = levels.GetTutorialLevelIndex(screen.LevelData->id) + 1;
        tutorialStepLabel->SetText(std::to_string(step) + "/" + std::to_string(levels.tutorialLevels.size()));
    }
    levelNameLabel->SetText(isTutorial ? "" : screen.LevelData->levelName);
    UpdateBestRunUI();
    clock->Hide();
    restartButton->SetActive(false);
}

void GameUI::ResetState() {
    UpdateBestRunUI();
    clock->best = gameScreen->ContextBestRun;
    clock->Reset();
    restartButton->SetActive(true);
}

void GameUI::UpdateBestRunUI() {
    const std::optional<RunTimeData>& best = gameScreen->BestRun;
    bestTimeLabel->SetText(best ? StringUtils::GetRunTimeString(best->time) : "--:---");
}

void GameUI::Update() {
    if (!IsOpen() || !gameScreen || !gameScreen->Running) return;
    const Game& game = *gameScreen->game;
    timerContainerGo->SetActive(game.timerEnabled);
    clock->ShowFrame(game, game.timerEnabled);
}

void GameUI::GameLogicStateChanged(GameLogicState previous) {
    const Game& game = *gameScreen->game;
    clock->GameLogicStateChanged(game, previous, 0, game.timerEnabled);
}

void GameUI::CharacterLapsChanged(int32_t laps) {
    clock->ShowLaps(*gameScreen->game, laps, gameScreen->game->GetTimeMillis());
}

void GameUI::OnClickRestart() {
    if (!gameScreen || !gameScreen->Running) return;
    if (gameScreen->Character && gameScreen->Character->checkpointEntityId != 0) {
        gameScreen->Character->ReviveAtCheckpoint();
    } else {
        gameScreen->Restart();
    }
}

void GameUI::OnLongPressRestart() {
    if (gameScreen && gameScreen->Running) gameScreen->Restart();
}

// Who plays for the first time has no menu to go back to yet.
void GameUI::Back() {
    if (!IsOpen() || !gameScreen || Context::Instance()->origin == ContextOrigin::FIRST_LAUNCH) return;
    gameScreen->EndPracticeSession();
}

void GameUI::UpdateRankedUI() {}
void GameUI::ShowHintRestartButton() {}
void GameUI::UpdatePracticeUI(const Practice&, const Practice*) {}
void GameUI::UpdateRaceUI(const Race&, const Race*) {}
void GameUI::UpdateTeamRaceUI(const TeamRace&, const TeamRace*) {}
void GameUI::UpdateTeamSurvivalRaceUI(const TeamSurvivalRace&, const TeamSurvivalRace*) {}
void GameUI::UpdateRoundsRaceUI(const RoundsRace&, const RoundsRace*) {}
void GameUI::UpdateCupUI(const Cup&, const Cup*) {}
void GameUI::ShowRaceFinished() {}
void GameUI::ShowTeamRaceFinished() {}
void GameUI::ShowTeamSurvivalRaceFinished() {}
void GameUI::ShowTeamSurvivalRaceEliminated() {}
void GameUI::ShowRoundsRaceRoundStarting() {}
void GameUI::ShowRoundsRaceRoundFinished() {}
void GameUI::ShowCupQualificationFinished() {}
void GameUI::ShowCupRoundFinished() {}
void GameUI::ShowWaitingForResult() {}
void GameUI::UpdateSpectateUI() {}
void GameUI::SpectatedPlayerChanged(const CupPlayer&) {}

}
