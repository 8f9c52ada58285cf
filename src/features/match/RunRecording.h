// The recording of a run, from its first step to the file. Where it fails, the run goes on without one.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "src/shared/replay/BaseGameStates.h"

namespace Brastel {

class RunRecording final {
public:
    explicit RunRecording(Game& game)
        : Bases(game), replay(game) {}  // which stands at the start of the level

    void Begin();
    void RecordFrame(float dt);
    void Drop() {
        if (IsOn()) replay.Reset();
    }
    bool IsOn() const { return replay.State == ReplayState::RECORDING; }
    int64_t Size() const { return replay.Size; }
    // Another run may be recorded meanwhile. Gives the replay back when it couldn't be written.
    void Save(const std::string& path, std::function<void(std::shared_ptr<const Bytes> unsaved)> callback);

    const BaseGameStates Bases;  // which the frames of replays are read against

private:
    void Try(const std::function<void()>& work);

    Replay replay;
    double time = 0;  // of the last frame
};

}
