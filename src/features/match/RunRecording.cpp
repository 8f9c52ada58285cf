/*
 * Records a run frame by frame and writes it to a file at the end. Begin sets the time to 0 and
 * RecordFrame adds to it, both inside Try, which turns an exception into a log entry and a toast.
 * Save reports through its callback once the writing is over.
 */
#include "src/features/match/RunRecording.h"

#include <limits>

#include "engine/base/Log.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

void RunRecording::Begin() {
    Try([this] {
        replay.Reset();
        replay.StartRecord(Replay::VERSION);
        replay.RecordFrame(time = 0, Bases.baseGameState);
    });
}

void RunRecording::RecordFrame(float dt) {
    if (!IsOn()) return;
    Try([&] { replay.RecordFrame(time += double(dt), Bases.baseGameState); });
    // Measured after the frame is added: a size equal to the limit still passes, anything above it
    // drops the whole recording.
    if (replay.Size <= Session().ServerConstants->maxReplaySize) return;
    replay.Reset();
    ShowToast("replay_too_long");
}

void RunRecording::Try(const std::function<void()>& work) {
    try {
        work();
    } catch (...) {
        Log::Error("recording a replay failed: " + Log::CurrentException());
        ToastController::Instance().Show(Localization::Get("replay_error"), std::current_exception());
        // The exception goes no further, so the run itself carries on.
        replay.ResetState();
    }
}

void RunRecording::Save(
    const std::string& path, std::function<void(std::shared_ptr<const Bytes> unsaved)> callback) {
    std::shared_ptr<const Bytes> content;
    const Task<> writing = replay.EndRecordAsync(path, &content);
    // Captures copies, as it may be called after Save has returned.
    auto saved = [=](const std::optional<NoResult>& result, std::exception_ptr error) {
        if (result) {
            Log::Info("saved replay to " + path);
        } else {
            Log::Error("saving the replay failed: " + path);
            ToastController::Instance().Show(Localization::Get("save_replay_error"), error);
        }
        // Null tells the caller that the file is written; after a failure it gets the content
        // instead.
        callback(result ? nullptr : content);
    };
    TaskRunner::Instance().Run<NoResult>(writing, std::numeric_limits<float>::infinity(), saved);
}

}
