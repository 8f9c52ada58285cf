// The recording of each run, from its first step to the file.
#include <limits>

#include "src/client/local/LocalData.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Context.h"
#include "src/client/ui/ToastController.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplayFolders.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

void GameScreen::InitializeReplay() {
    replay = nullptr;
    if (LevelData->disableReplays) return;
    replay = std::make_unique<Replay>(*game);
    baseGameState = {};
    game->SaveState(baseGameState, Replay::VERSION);
}

bool GameScreen::ShouldRecordReplay() const {
    return replay && !tutorialController->Enabled && !Context::Instance()->spectator;
}

void GameScreen::StartReplay() {
    if (!ShouldRecordReplay()) return;
    TryToRecord([this] {
        replay->Reset();
        replay->StartRecord(Replay::VERSION);
        replay->RecordFrame(replayTime = 0, baseGameState);
    });
}

void GameScreen::RecordReplayFrame(float dt) {
    if (!replay || replay->State != ReplayState::RECORDING) return;
    TryToRecord([&] { replay->RecordFrame(replayTime += double(dt), baseGameState); });
    static const int64_t MAX_SIZE = ServerConstants().maxReplaySize;
    if (replay->Size <= MAX_SIZE) return;
    replay->Reset();
    ToastController::Instance().Show(Localization::Get("replay_too_long"));
}

// The run goes on without a recording.
void GameScreen::TryToRecord(const std::function<void()>& work) {
    try {
        work();
    } catch (...) {
        Log::Error("recording a replay failed: " + Log::CurrentException());
        ToastController::Instance().Show(Localization::Get("replay_error"), std::current_exception());
        replay->ResetState();
    }
}

// Only runs that have reached the finish are kept.
void GameScreen::FinalizeRun() {
    if (!LocalRun || !replay || replay->State != ReplayState::RECORDING) return;
    const std::string path =
        ReplayFolders::GetLocalFilePath(LocalRun->levelId, LocalRun->levelVersion, LocalRun->id);
    // Another run, or another screen, may have begun by then.
    auto saved = [run = LocalRun, path](const std::optional<NoResult>& result, std::exception_ptr error) {
        if (!result) {
            Log::Error("saving the replay failed: " + path);
            ToastController::Instance().Show(Localization::Get("save_replay_error"), error);
            return;
        }
        Log::Info("saved replay to " + path);
        run->replayPath = path;
        LocalData::Instance().GetLocalRunList(run->levelId, run->levelVersion).Save(false);
    };
    TaskRunner::Instance().Run<NoResult>(replay->EndRecordAsync(path), std::numeric_limits<float>::infinity(),
                                         saved);
}

}
