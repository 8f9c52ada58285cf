// Finds out whether a recorded run is what the game itself makes of its inputs.
//
//     ReplayValidationResult result = ReplayValidator::Validate(level, "run 5", replayData, run.time);
//     if (!result.Confirms(run.time)) ...
//
// The run is simulated again from its seed and inputs, and compared with the recording after each step. Where
// they differ the recording is taken over, so that one early difference doesn't make all that follows differ.
//
// A run that the game has recorded has no difference at all. So all that a player can do between two steps is
// done here as well, and the clock follows the time scale of the game from step to step, as it does on the
// game screen.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <set>
#include <string>

#include "engine/data/Describe.h"
#include "src/shared/replay/BaseGameStates.h"

namespace Brastel {

struct LevelData;

struct ReplayValidationResult {
    std::string error;                     // why it couldn't be validated; else empty
    bool replayEndedBeforeFinish = false;  // in the middle of the run
    int32_t differences = 0;               // frames, and one more for another time at the finish
    int64_t time = 0;                      // in milliseconds at the finish; 0: it wasn't reached

    // Whether the game agrees with a run of that time in all that counts.
    bool Confirms(int64_t claimedTime) const {
        return error.empty() && !replayEndedBeforeFinish && differences == 0 && time == claimedTime;
    }
};
DESCRIBE(ReplayValidationResult, error, replayEndedBeforeFinish, differences, time)

class ReplayValidator {
public:
    static constexpr double TOLERANCE = 0.001;  // seconds, and units

    // In a game of its own. Damaged replays give a result with an error; what a broken level throws comes
    // through. With a buffer, the path only tells where it came from. Ends early, with an error, once nobody
    // wants to know any more.
    static ReplayValidationResult Validate(
        std::shared_ptr<LevelData> level, const std::string& replayPath,
        std::shared_ptr<const Bytes> replayData, int64_t claimedTime,
        const std::function<bool()>& isWanted = [] { return true; });

    // Of a game that was just reset and has its character.
    ReplayValidator(Game& game, int64_t claimedTime);

    // Throws when it can't be read.
    void Open(const std::string& path, std::shared_ptr<const Bytes> data);

    // Each gives false, and keeps the reason, when the replay is damaged.
    bool Rewind();  // the caller then resets the game,
    bool Start();   // and this compares the start of the level
    bool ProcessFrame();
    std::exception_ptr Failure() const { return failure; }

    bool HasEnded() const { return hasEnded; }
    int32_t CurrentFrame() const { return currentFrame; }  // that many are done
    const ReplayValidationResult& Result() const { return result; }
    double Duration() const { return replay.Duration; }

    bool logDifferences = false;

private:
    bool Try(const std::function<void()>& read);
    bool PlayAll(const std::function<bool()>& isWanted);
    bool ReadFrame();
    void ActBetweenSteps();
    void Compare();
    void JudgeTurn();
    bool HasDifferences(const GameState& recorded) const;
    void LogDifference(const std::string& what) const;
    void EndReplay();
    void EndLevel();

    Game& game;
    CharacterEntity* character;
    Replay replay;
    const BaseGameStates bases;
    ReplaySnapshot snapshot;
    const int64_t claimedTime;
    ReplayValidationResult result;
    int32_t currentFrame = 0;
    // Frames that came out wrong the last time: whether the player has turned around before them is decided
    // the other way then.
    std::set<int32_t> misjudged;
    bool wasOff = false;  // in the frame before, so that the next one may only follow from it
    bool hasEnded = false;
    std::exception_ptr failure;
};

}
