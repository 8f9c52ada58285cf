/*
 * Reads recorded runs from streams, slows them down, and cuts new ones out of the frames of a
 * race. A run is a head followed by snapshots as raw bytes, with an index of where each one lies,
 * its time and its state. The index and the bytes must agree, so Append extends both and Slowed
 * changes times in both. RunCutter gathers frames by player and puts them together only when Cut
 * is called.
 */
#include "src/server/match/RecordedRun.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/base/Error.h"
#include "src/shared/replay/OnlineSnapshot.h"
#include "src/shared/replay/Replay.h"

namespace Brastel {

namespace {

constexpr size_t FRAME_HEADER = 2;  // kind and player
constexpr uint8_t BOT_RUN_FRAME = 1;
constexpr size_t MOST_FRAMES = 600;  // of one runner: ten minutes

// The clients' reader loads whole words, and takes what is longer than a word for another snapshot.
void FillLastWord(Bytes& bytes) { bytes.resize((bytes.size() + 3) / 4 * 4); }

}

// Returns where each snapshot lies in `data`, with its time and state. The rest is read against an
// empty base and dropped, as it means nothing without the real one; it has to be read all the same
// to find the next snapshot.
std::vector<RecordedRun::Snapshot> RecordedRun::ReadSnapshots(ByteSpan data, size_t start, int32_t version) {
    Bytes words(data.begin(), data.end());
    FillLastWord(words);
    GameStateReader reader(words);
    reader.SetLength(words.size());
    for (size_t n = 0; n < start; ++n) reader.ReadByte();
    const CharacterEntityState base;
    OnlineSnapshot snapshot;
    std::vector<Snapshot> snapshots;
    // The size without the filling counts here: of 10 bytes filled up to 12, the last two must not
    // pass for a snapshot.
    while (data.size() > reader.GetPosition() + OnlineSnapshot::PADDING) {
        const size_t position = reader.GetPosition();
        snapshot.Read(reader, base, version);
        snapshots.push_back({position, reader.GetPosition(), snapshot.time, snapshot.gameLogicState});
    }
    return snapshots;
}

RecordedRun::RecordedRun() : data(OnlineSnapshot::HEAD_SIZE) {
    GameStateWriter writer(data);
    OnlineSnapshot::WriteHead(writer);
    writer.Flush();
}

RecordedRun::RecordedRun(ByteSpan stream) {
    constexpr size_t HEAD_SIZE = OnlineSnapshot::HEAD_SIZE;
    if (stream.size() < HEAD_SIZE) throw InvalidDataError("The stream is not a recorded run");
    GameStateReader head(stream);
    head.SetLength(HEAD_SIZE);
    const int32_t version = OnlineSnapshot::ReadHead(head);
    if (!Replay::IsVersionSupported(version)) {
        throw InvalidDataError("Unsupported version " + std::to_string(version));
    }
    data.assign(stream.begin(), stream.begin() + HEAD_SIZE);
    for (const Snapshot& snapshot : ReadSnapshots(stream, HEAD_SIZE, version)) Append(stream, snapshot);
    // The other methods index the snapshot of the finish without a check, so a run without one
    // must not come to exist here.
    if (FindFirst(GameLogicState::ENDING) == snapshots.size()) {
        throw InvalidDataError("The recorded run doesn't reach the finish");
    }
}

void RecordedRun::Append(ByteSpan from, const Snapshot& snapshot) {
    // Places move from the source to this run: bytes 2 to 32 of a frame become 100 to 130 when 100
    // bytes are there already. This has to precede the insert, which changes data.size().
    snapshots.push_back(
        {data.size(), data.size() + snapshot.end - snapshot.start, snapshot.time, snapshot.state});
    data.insert(data.end(), from.begin() + snapshot.start, from.begin() + snapshot.end);
}

size_t RecordedRun::FindFirst(GameLogicState state) const {
    return size_t(std::ranges::find(snapshots, state, &Snapshot::state) - snapshots.begin());
}

double RecordedRun::GetFinishSeconds() const {
    return snapshots[FindFirst(GameLogicState::ENDING)].time - snapshots.front().time;
}

double RecordedRun::GetSeconds() const { return snapshots.back().time - snapshots.front().time; }

// Stretches only the way from the first PLAYING snapshot to the finish. What comes before keeps
// its times, and what follows the finish is moved by the time added. With factor 1.2, a start at 3
// seconds and a finish at 33, a snapshot at 13 moves to 15, the finish to 39, and one at 35 to 41.
RecordedRun RecordedRun::Slowed(double factor) const {
    RecordedRun slowed = *this;
    slowed.time = std::llround(double(time) * factor);
    for (int64_t& lapTime : slowed.lapTimes) lapTime = std::llround(double(lapTime) * factor);
    const size_t first = FindFirst(GameLogicState::PLAYING), last = FindFirst(GameLogicState::ENDING);
    if (first >= last) return slowed;
    const double start = snapshots[first].time;
    const double added = (snapshots[last].time - start) * (factor - 1);
    for (size_t n = first; n < snapshots.size(); ++n) {
        double& moment = slowed.snapshots[n].time;
        moment = n < last ? start + (moment - start) * factor : moment + added;
        // The time is also written into the bytes, which are what clients get. This needs each
        // snapshot to begin with its time as a plain double.
        std::memcpy(slowed.data.data() + slowed.snapshots[n].start, &moment, sizeof moment);
    }
    return slowed;
}

Bytes RecordedRun::ToFrame(int playerId) const {
    Bytes frame = data;
    frame.insert(frame.begin(), {BOT_RUN_FRAME, uint8_t(playerId)});
    FillLastWord(frame);
    return frame;
}

void RunCutter::Add(int playerId, std::shared_ptr<const Bytes> frame) {
    std::vector<std::shared_ptr<const Bytes>>& kept = frames[playerId];
    // Frames are shared, not copied. Once the limit is reached, later ones are dropped, so Cut
    // can't find runs from after that.
    if (kept.size() < MOST_FRAMES) kept.push_back(std::move(frame));
}

// Puts the snapshots of all frames in a row, splits them into runs, and keeps the last one whose
// length fits `time`.
std::optional<RecordedRun> RunCutter::Cut(int playerId, int64_t time) const {
    const auto kept = frames.find(playerId);
    if (kept == frames.end()) return std::nullopt;
    std::optional<RecordedRun> found;
    RecordedRun run;
    auto finish = [&] {
        const size_t first = run.FindFirst(GameLogicState::PLAYING),
                     last = run.FindFirst(GameLogicState::ENDING);
        // A run counts only with a snapshot from before PLAYING, so that its beginning isn't cut
        // off, and with a finish after it.
        if (first == 0 || first >= last || last == run.snapshots.size()) return;
        const double seconds = run.snapshots[last].time - run.snapshots[first].time;
        // Snapshots come every third step.
        if (std::abs(seconds - double(time) / 1000) < 0.12) found = run;
    };
    try {
        for (const std::shared_ptr<const Bytes>& frame : kept->second) {
            for (const RecordedRun::Snapshot& snapshot :
                 RecordedRun::ReadSnapshots(*frame, FRAME_HEADER, Replay::VERSION)) {
                // Within a run the state only goes up; when it falls, a new run has begun. This
                // relies on the order of the values in GameLogicState.
                if (!run.snapshots.empty() && snapshot.state < run.snapshots.back().state) {
                    finish();
                    run = {};
                }
                run.Append(*frame, snapshot);
            }
        }
    } catch (const Error&) {
        return std::nullopt;  // whoever sends nonsense runs alone
    }
    // No fall in state follows the last run, so it is checked here.
    finish();
    // Snapshots give the length only roughly: 41.3 seconds may stand for 41250 milliseconds, and
    // the exact time is kept.
    if (found) found->time = time;
    return found;
}

}
