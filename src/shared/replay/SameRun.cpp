#include "src/shared/replay/SameRun.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "engine/files/BinaryReader.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/replay/GameSerializer.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplayValidator.h"

namespace Brastel {

namespace {

// Fewer may be chance: of good players who imitate the same ghost on a short level and a slow device, up to
// one in ten hits 14 changes of the button like another one.
constexpr int LEAST_IN_COMMON = 20;
constexpr int LARGEST_SHIFT = 15;  // steps that one run may be ahead of its copy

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
        places.fill(character->pos);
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
        hasChanged = inputState.jump != wasDown;
        places = {state.entityStates[0]->pos, places[0], places[1], places[2]};
        // Whoever jumps on landing may have pressed at any time before.
        if (hasChanged && HasTurned(0) && !(inputState.jump && HasTurned(1))) deeds.push_back(steps);
        ++steps;
        return true;
    }
    double Time() const { return state.time; }
    GameLogicState Phase() const { return state.logicState; }
    bool HasChanged() const { return hasChanged; }  // the button went down or up
    // The steps in which the button went down or up and the character took another course at once. Of all
    // that a replay tells, the game can confirm the button and the places alone.
    const std::vector<int>& Deeds() const { return deeds; }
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

    // In the last step, or some before it: more than gravity does.
    bool HasTurned(size_t ago) const {
        return (places[ago] - places[ago + 1] * 2 + places[ago + 2]).Length() > 0.03f;
    }

    BinaryReader input;
    GameStateReader reader;
    int32_t version = 0;
    GameInputState inputState;
    GameState state, start;
    bool hasChanged = false;
    std::array<Vector2, 4> places;  // the last one first
    int steps = 0;
    std::vector<int> deeds;
};

// How many steps are in both. Where one of the players has waited longer all that follows is later: that
// costs one each time.
int CountCommon(const std::vector<int>& steps, const std::vector<int>& others) {
    std::array<int, 2 * LARGEST_SHIFT + 1> common;  // by how much later the others are by now
    common.fill(-1);
    common[LARGEST_SHIFT] = 0;
    for (int step : steps) {
        const int most = std::ranges::max(common);
        for (int n = 0; n < int(common.size()); ++n) {
            const bool isCommon = std::ranges::binary_search(others, step + n - LARGEST_SHIFT);
            common[size_t(n)] = std::max(common[size_t(n)], most - 1) + isCommon;
        }
    }
    return std::ranges::max(common);
}

// Even the best hit the very step that another player has hit in one of four times, and more often where both
// devices are slow. So what differs counts for more.
bool AreMostlyCommon(int common, size_t one, size_t two) {
    const int different = int(std::min(one, two)) - common;
    return common - 3 * different >= LEAST_IN_COMMON;
}

}

bool AreSameRun(ByteSpan replay, ByteSpan other, int64_t time) {
    // The finish lies within the last step, and nobody looks at what is recorded after it.
    const double end = double(time) / 1000 - double(Game::FIXED_STEP);
    try {
        RecordedSteps one(replay), two(other);
        size_t changes = 0, otherChanges = 0;
        int commonChanges = 0;
        bool isSameWay = true;
        while (one.Next() && two.Next() && one.Time() < end) {
            isSameWay &= one.IsWhere(two);
            if (one.Time() <= 0) continue;  // the countdown
            changes += one.HasChanged();
            otherChanges += two.HasChanged();
            commonChanges += one.HasChanged() && two.HasChanged();
        }
        const int commonDeeds = CountCommon(one.Deeds(), two.Deeds());
        return AreMostlyCommon(commonDeeds, one.Deeds().size(), two.Deeds().size()) ||
               (isSameWay && AreMostlyCommon(commonChanges, changes, otherChanges));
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
