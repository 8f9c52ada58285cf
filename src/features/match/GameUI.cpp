#include "src/features/match/GameUI.h"

#include <algorithm>

#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/texts/Localization.h"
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
    countdownGo->SetActive(false);
    timeLabel->GetObject().SetActive(false);
    timeDifferenceLabel->GetObject().SetActive(false);
    lapsLabel->GetObject().SetActive(false);
    restartButton->SetActive(false);
}

void GameUI::ResetState() {
    countdown = -1;
    showLapDuration = 0;
    UpdateBestRunUI();
    countdownGo->SetActive(true);
    ShowCountdown();
    timeLabel->GetObject().SetActive(false);
    timeDifferenceLabel->GetObject().SetActive(false);
    lapsLabel->GetObject().SetActive(false);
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
    if (game.logicState == GameLogicState::PLAYING) ShowTime(game.GetTimeMillis());
    if (game.logicState == GameLogicState::STARTING) ShowCountdown();
    if (showLapDuration > 0) {
        showLapDuration = std::max(showLapDuration - GetClock().deltaTime, 0.0f);
        if (showLapDuration == 0) {
            lapsLabel->GetObject().SetActive(false);
            timeDifferenceLabel->GetObject().SetActive(false);
        }
    }
}

void GameUI::ShowTime(int64_t time) { timeLabel->SetText(StringUtils::GetRunTimeString(time)); }

void GameUI::ShowCountdown() {
    float passed = std::clamp(1 - gameScreen->game->logicStateDuration, 0.0f, 1.0f);
    int digit = std::min(COUNTDOWN_STEPS, int(float(COUNTDOWN_STEPS) - float(COUNTDOWN_STEPS) * passed) + 1);
    if (digit == countdown) return;
    countdown = digit;
    countdownLabel->SetText(std::to_string(digit));
    if (gameScreen->game->timerEnabled) Audio::PlaySound(countdownStepAudioPreset);
}

void GameUI::GameLogicStateChanged(GameLogicState state, GameLogicState previous) {
    const Game& game = *gameScreen->game;
    bool hasLaps = gameScreen->LevelData->laps > 1;
    switch (state) {
        case GameLogicState::STARTING:
            countdownGo->SetActive(true);
            timeLabel->GetObject().SetActive(false);
            timeDifferenceLabel->GetObject().SetActive(false);
            lapsLabel->GetObject().SetActive(false);
            break;
        case GameLogicState::PLAYING:
            countdownGo->SetActive(false);
            timeLabel->GetObject().SetActive(true);
            timeDifferenceLabel->GetObject().SetActive(false);
            if (hasLaps) ShowLaps(0);
            if (previous == GameLogicState::STARTING && game.timerEnabled)
                Audio::PlaySound(countdownStartAudioPreset);
            break;
        case GameLogicState::ENDING: {
            countdownGo->SetActive(false);
            timeLabel->GetObject().SetActive(true);
            ShowTime(game.GetTimeMillis());
            const std::optional<RunTimeData>& best = gameScreen->ContextBestRun;
            timeDifferenceLabel->GetObject().SetActive(best.has_value());
            if (best) timeDifferenceLabel->Initialize(game.GetTimeMillis(), best->time);
            if (hasLaps) ShowLaps(gameScreen->LevelData->laps);
            break;
        }
        case GameLogicState::ENDED:
            break;
    }
}

void GameUI::CharacterLapsChanged(int32_t laps) { ShowLaps(laps); }

void GameUI::ShowLaps(int32_t laps) {
    int32_t all = gameScreen->LevelData->laps;
    lapsLabel->GetObject().SetActive(true);
    lapsLabel->SetText(Localization::Get("lap_x_y", laps, all));
    showLapDuration = laps < all ? SHOW_LAP_DURATION : 0;
    if (laps <= 0 || laps >= all) return;
    const std::optional<RunTimeData>& best = gameScreen->ContextBestRun;
    bool hasTime = best && best->lapTimes.size() >= size_t(laps);
    timeDifferenceLabel->GetObject().SetActive(hasTime);
    if (hasTime)
        timeDifferenceLabel->Initialize(gameScreen->game->GetTimeMillis(), best->lapTimes[size_t(laps - 1)]);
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

}
