#include "src/shared/replay/SameRun.h"

#include <cmath>

#include "engine/files/BinaryReader.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/replay/GameSerializer.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplayValidator.h"

namespace Brastel {

namespace {

// Even the best hit the very step that another player has hit in one of four presses at most.
constexpr int LEAST_COMMON_PRESSES = 10;

// Goes through a replay step by step. Nobody has built its level here: where a recording says only that the
// character stands as at the start, its place is unknown.
class RecordedSteps {
public:
    explicit RecordedSteps(ByteSpan replay) : input(replay) {
        input.ReadCharacters(Replay::REPLAY_MAGIC_NUMBER.size());
        version = input.ReadInt32();
        input.ReadInt64();   // the seed
        input.ReadDouble();  // its duration
        auto character = std::make_unique<CharacterEntityState>();
        character->pos = {UNKNOWN, UNKNOWN};
        start.entityStates.push_back(std::move(character));
    }

    bool Next() {
        if (input.IsAtEnd()) return false;
        const bool wasDown = inputState.jump;
        input.ReadDouble();
        const ByteSpan frame = input.ReadBytes(size_t(input.ReadCount(1)));
        reader.SetBuffer(frame);
        reader.SetLength(frame.size());
        GameSerializer::Deserialize(reader, inputState, version);
        GameSerializer::Deserialize(reader, state, start, version);
        isPress = inputState.jump && !wasDown;
        return true;
    }
    double Time() const { return state.time; }
    GameLogicState Phase() const { return state.logicState; }
    bool IsPress() const { return isPress; }
    bool IsWhere(const RecordedSteps& other) const {
        const Vector2 here = state.entityStates[0]->pos, there = other.state.entityStates[0]->pos;
        return IsNear(here.x, there.x) && IsNear(here.y, there.y);
    }

private:
    static constexpr float UNKNOWN = 1e30f;

    // Each may be off by what is tolerated when the run is simulated again.
    static bool IsNear(float a, float b) {
        return a == UNKNOWN || b == UNKNOWN || std::abs(a - b) <= 3 * float(ReplayValidator::TOLERANCE);
    }

    BinaryReader input;
    GameStateReader reader;
    int32_t version = 0;
    GameInputState inputState;
    GameState state, start;
    bool isPress = false;
};

}

bool AreSameRun(ByteSpan replay, ByteSpan other, int64_t time) {
    // The finish lies within the last step, and nobody looks at what is recorded after it.
    const double end = double(time) / 1000 - double(Game::FIXED_STEP);
    try {
        RecordedSteps one(replay), two(other);
        int commonPresses = 0;
        while (one.Next() && two.Next() && one.Time() < end) {
            if (!one.IsWhere(two)) return false;
            commonPresses += one.Time() > 0 && one.IsPress() && two.IsPress();  // not in the countdown
        }
        return commonPresses >= LEAST_COMMON_PRESSES;
    } catch (const Error&) {
        return false;
    }
}

int64_t GetRecordedFinish(ByteSpan replay) {
    // Steps that follow: about 120, and more where a level slows the game. Nobody keeps what is added behind
    // them.
    constexpr int LONGEST_END = 3600;
    try {
        RecordedSteps steps(replay);
        bool hasPlayed = false;
        while (steps.Next()) {
            if (hasPlayed && steps.Phase() == GameLogicState::ENDING) {
                const int64_t finish = int64_t(steps.Time() * 1000);
                int more = 0;
                while (more <= LONGEST_END && steps.Next()) ++more;
                return more <= LONGEST_END ? finish : 0;
            }
            hasPlayed = steps.Phase() == GameLogicState::PLAYING;
        }
    } catch (const Error&) {  // it says nothing then
    }
    return 0;
}

}
