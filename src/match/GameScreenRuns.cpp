// The end of a run: its time, its medal, and what comes next.
#include <algorithm>

#include "engine/object/Runtime.h"
#include "src/core/local/LocalData.h"
#include "src/core/local/LocalProgress.h"
#include "src/core/local/LocalRunList.h"
#include "src/core/records/Catalogues.h"
#include "src/core/records/GameParams.h"
#include "src/level/LevelLoaderController.h"
#include "src/match/Context.h"
#include "src/match/GameScreen.h"
#include "src/match/GameUI.h"
#include "src/match/LevelFinishedUI.h"
#include "src/screens/Screens.h"
#include "src/ui/ErrorHandler.h"
#include "src/ui/dialogs/Dialogs.h"

namespace Brastel {

namespace {

constexpr float FINISH_TIME_SCALE = 0.2f;  // the last moment is worth a look

// The better medal of two stores, the local progress and the pending one. Only this exact version
// of the level counts; without an entry in either, the default value remains.
MedalType StoredMedal(const LevelData& level) {
    const LocalProgress& progress = LocalData::Instance().GetLocalProgress();
    MedalType medal{};
    for (const auto* levels : {&progress.localLevelProgresses, &progress.pendingLevelProgresses}) {
        const auto* versions = levels->Find(level.id);
        const LocalLevelProgress* found = versions ? versions->Find(level.version) : nullptr;
        if (found) medal = std::max(medal, found->medalType);
    }
    return medal;
}

}

// FileRun compares with PrevMedalType, so this has to come before the run is filed.
void GameScreen::UpdateBestRun() {
    BestRun = LocalData::Instance().GetLocalRunList(LevelData->id, LevelData->version).bestRun;
    PrevMedalType = StoredMedal(*LevelData);
}

void GameScreen::OnGameEnding() {
    // Multiplied by the game's own scale: 1.5 becomes 0.3. OnGameEnded sets it back to 1.
    GetClock().SetTimeScale(FINISH_TIME_SCALE * game->timeScale);
    gameCamera->StopFollow();
    gameCamera->SetBlurRefreshRate(10);
    // A new record for each run, since FileRun hands this one over to the list of runs.
    LocalRun = std::make_shared<Brastel::LocalRun>();
    LocalRun->levelId = LevelData->id;
    LocalRun->levelVersion = LevelData->version;
    LocalRun->time = game->GetTimeMillis();
    // Without a character the lap times stay as the new record has them.
    if (Character) *LocalRun->lapTimes = Character->lapTimes;
    Log::Info("game ended time=" + std::to_string(game->time));
    // Tutorial runs leave no medal, stored run or best time.
    if (!IsTutorial()) FileRun();
}

void GameScreen::FileRun() {
    MedalType medal = LevelData->GetMedalType(LocalRun->time);
    NewMedalType = std::max(PrevMedalType, medal);
    LocalData& data = LocalData::Instance();
    // Only an improvement is stored. CHAMPION is never entered as pending, though NewMedalType
    // still carries it.
    if (medal > PrevMedalType && medal != MedalType::CHAMPION) {
        data.GetLocalProgress().pendingLevelProgresses[LevelData->id][LevelData->version].medalType = medal;
        data.GetLocalProgress().Save();
    }
    LocalRunList& runs = data.GetLocalRunList(LevelData->id, LevelData->version);
    runs.localRuns.push_back(LocalRun);
    // An equal time keeps the earlier best run.
    if (!runs.bestRun || LocalRun->time < runs.bestRun->time) runs.bestRun = RunTimeData(*LocalRun);
    runs.Save(false);
}

void GameScreen::OnGameEnded() {
    GetClock().SetTimeScale(1);
    gameCamera->SetBlurRefreshRate(0);
    gameRenderer->ResetOnGameEnded();
    // Negative for a level outside the tutorial. Tutorial levels lead straight to the next one,
    // without the dialog of results.
    int tutorial = GetCatalogues().levels.GetTutorialLevelIndex(LevelData->id);
    if (tutorial >= 0) {
        Run(OpenNextTutorial(tutorial + 1));
        return;
    }
    Dialogs::Get<GameUI>().Close();
    Dialogs::Get<LevelFinishedUI>().Open(*this);
    // Updated after the dialog has opened, so Open still finds the earlier best to compare with.
    if (!ContextBestRun || LocalRun->time < ContextBestRun->time) ContextBestRun = RunTimeData(*LocalRun);
}

Routine GameScreen::OpenNextTutorial(int index) {
    // Leaves OnGameEnded first; the screen is changed in a later frame.
    co_await NextFrame();
    const std::vector<StockLevel>& levels = GetCatalogues().levels.tutorialLevels;
    // With three levels, finishing the last (index 2) asks for index 3, which leads to the menu.
    if (size_t(index) >= levels.size()) {
        LocalData::Instance().tutorialSkipped = true;  // nothing is left of it
        LocalData::Save();
        Screens::Instance().OpenMenu();
        co_return;
    }
    // A copy, which the callback copies again, because loading may end after this routine has.
    StockLevel next = levels[size_t(index)];
    LevelLoaderController::Instance().LoadLevel(
        next.id, next.version,
        [next](LevelLoaderResult result, std::shared_ptr<Brastel::LevelData> level, std::exception_ptr exception) {
            // No level means that loading failed: the error is handled and no game opens.
            if (!level) return ErrorHandler::HandleLevelLoaderError(result, exception);
            auto params = std::make_shared<PracticeGameParams>();
            params->levelId = next.id;
            params->levelVersion = next.version;
            auto context = std::make_shared<Context>();
            // The new context starts with fresh parameters but keeps where the player came from.
            context->origin = Context::Instance()->origin;
            context->gameParams = std::move(params);
            // Must precede OpenGame, which takes the level away by move.
            level->UpdateLevelInfo(next);
            Screens::Instance().OpenGame(std::move(level), std::move(context));
        });
}

}
