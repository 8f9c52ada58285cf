// A run as races carry it: where the runner was, twenty times a second. It runs against people who would
// otherwise wait for others.
//
// The snapshots are never decoded for good: they are differences from the start of the level, which only the
// clients have.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/files/Bytes.h"
#include "src/shared/game/GameState.h"

namespace Brastel {

class RecordedRun {
public:
    // The stream of a bot's run, of any version. An InvalidDataError when that holds no run from the start to
    // the finish.
    explicit RecordedRun(ByteSpan stream);

    std::string id;
    int64_t time = 0;  // milliseconds
    std::vector<int64_t> lapTimes;

    // The same way in `factor` times the time.
    RecordedRun Slowed(double factor) const;

    const Bytes& ToStream() const { return data; }
    Bytes ToFrame(int playerId) const;  // as the match server sends it

    double GetFinishSeconds() const;  // from the first snapshot to the finish
    double GetSeconds() const;        // to the last one

private:
    friend class RunCutter;
    struct Snapshot {
        size_t start = 0, end = 0;  // in the bytes
        double time = 0;
        GameLogicState state{};
    };
    RecordedRun();
    static std::vector<Snapshot> ReadSnapshots(ByteSpan data, size_t start, int32_t version);
    void Append(ByteSpan data, const Snapshot& snapshot);
    size_t FindFirst(GameLogicState state) const;

    Bytes data;  // the head with its version, then the snapshots, back to back
    std::vector<Snapshot> snapshots;
};

// Keeps what runners send during a race, and cuts their best runs out of it.
class RunCutter {
public:
    void Add(int playerId, std::shared_ptr<const Bytes> frame);
    // The newest run that took that long. Null when a part of it is missing.
    std::optional<RecordedRun> Cut(int playerId, int64_t time) const;

private:
    std::map<int, std::vector<std::shared_ptr<const Bytes>>> frames;
};

}
