// The end of a run: its time, its medal, and what comes next.
#include <algorithm>

#include "engine/object/Runtime.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Context.h"
#include "src/client/session/ErrorHandler.h"
#include "src/client/session/LevelLoaderController.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/DialogController.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/LevelFinishedUI.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

constexpr float FINISH_TIME_SCALE = 0.2f;  // the last moment is worth a look

// The very first screen may be the one that can't be opened.
void ShowSomething() {
    if (!Screens::Instance().CurrentScreen()) Screens::Instance().OpenMenu();
}

}

void GameScreen::UpdateBestRun() {
    BestRun = ContextBestRun =
        LocalData::Instance().GetLocalRunList(LevelData->id, LevelData->version).bestRun;
    PrevMedalType = LocalData::Instance().GetLocalProgress().GetMedal(LevelData->id, LevelData->version);
}

void GameScreen::OnGameEnding() {
    GetClock().SetTimeScale(FINISH_TIME_SCALE * game->timeScale);
    gameCamera->StopFollow();
    gameCamera->SetBlurRefreshRate(10);
    LocalRun = std::make_shared<Brastel::LocalRun>();
    LocalRun->levelId = LevelData->id;
    LocalRun->levelVersion = LevelData->version;
    LocalRun->time = game->GetTimeMillis();
    if (Character) *LocalRun->lapTimes = Character->lapTimes;
    Log::Info("game ended time=" + std::to_string(game->time) +
              " replaySize=" + std::to_string(replay ? replay->Size : 0));
    if (!IsTutorial()) FileRun();
}

void GameScreen::FileRun() {
    MedalType medal = LevelData->GetMedalType(LocalRun->time);
    NewMedalType = std::max(PrevMedalType, medal);
    LocalData& data = LocalData::Instance();
    if (medal > PrevMedalType && medal != MedalType::CHAMPION) {
        data.GetLocalProgress().pendingLevelProgresses[LevelData->id][LevelData->version].medalType = medal;
        data.GetLocalProgress().Save();
    }
    LocalRunList& runs = data.GetLocalRunList(LevelData->id, LevelData->version);
    runs.localRuns.push_back(LocalRun);
    if (!runs.bestRun || LocalRun->time < runs.bestRun->time) runs.bestRun = RunTimeData(*LocalRun);
    runs.Save(false);
}

void GameScreen::OnGameEnded() {
    GetClock().SetTimeScale(1);
    gameCamera->SetBlurRefreshRate(0);
    FinalizeRun();
    gameRenderer->ResetOnGameEnded();
    if (IsTutorial()) {
        Run(OpenNextTutorial());
        return;
    }
    Dialogs::Get<GameUI>().Close();
    Dialogs::Get<LevelFinishedUI>().Open(*this);
}

Routine GameScreen::OpenNextTutorial() {
    co_await NextFrame();
    const StockLevels& levels = GetCatalogues().levels;
    const size_t next = size_t(levels.GetTutorialLevelIndex(LevelData->id)) + 1;
    if (next < levels.tutorialLevels.size()) {
        Play(levels.tutorialLevels[next], Context::Instance()->origin);
    } else {
        DialogController::Instance().Open(Localization::Get("tutorial_end"), [this](bool) {
            if (IsOpen()) SkipTutorial();
        });
    }
}

void GameScreen::SkipTutorial() {
    LocalData::Instance().tutorialSkipped = true;
    LocalData::Save();
    Screens::Instance().OpenMenu();
}

void GameScreen::Play(const StockLevel& stockLevel, ContextOrigin origin) {
    LevelLoaderController::Instance().LoadLevel(
        stockLevel.id, stockLevel.version,
        [=](LevelLoaderResult result, std::shared_ptr<Brastel::LevelData> level,
            std::exception_ptr exception) {
            if (!level) return ErrorHandler::HandleLevelLoaderError(result, exception, ShowSomething);
            level->UpdateLevelInfo(stockLevel);
            Screens::Instance().OpenGame(std::move(level),
                                         Context::ForPractice(origin, stockLevel.id, stockLevel.version));
        });
}

}
