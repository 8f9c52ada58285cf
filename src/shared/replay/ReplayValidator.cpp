/*
 * Plays a recorded run again in a game of its own and counts the frames in which the two differ.
 * Validate builds the stage and lets PlayAll go through the replay, up to twelve times where turns
 * have to be guessed. For each step the frame is read, the buttons it hints at are pressed, the
 * step is simulated, and Compare takes the recording over where it differs. The set of misjudged
 * frames outlives a play and changes the guesses of the next.
 */
#include "src/shared/replay/ReplayValidator.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <optional>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/data/NumberText.h"
#include "engine/object/Runtime.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

namespace {

// A scene that is there for one run.
class Stage {
public:
    Stage() : scene(Runtime::Current().AddScene("validation")) {}
    ~Stage() {
        Runtime::Current().RemoveScene(scene);
        // ProcessFrame sets the scale of a clock that outlives this scene, so a slowed run would
        // slow what comes after it.
        GetClock().SetTimeScale(1);
    }
    Stage(const Stage&) = delete;

    Game& Build(std::shared_ptr<LevelData> level) {
        Game& game =
            *Content::Current().Get<Template>("prefabs/game")->Instantiate(scene.Root())->Get<Game>();
        const bool hasObjects = level->ravuLevel;
        game.Initialize(std::move(level));
        game.ResetState(true);
        if (hasObjects) game.SpawnCharacter();
        return game;
    }

private:
    Scene& scene;
};

double Seconds(std::chrono::steady_clock::duration time) {
    return std::chrono::duration<double>(time).count();
}

std::string Text(Vector2 value) { return "[" + NumberText(value.x) + ", " + NumberText(value.y) + "]"; }

// Gives the first character among the entities, or null. The pointer leads into the state and is
// good only as long as that entity is.
const CharacterEntityState* FindCharacter(const GameState& state) {
    for (const auto& entity : state.entityStates) {
        if (auto* character = dynamic_cast<const CharacterEntityState*>(entity.get())) return character;
    }
    return nullptr;
}

bool StartsScriptsOnce(const LevelData& level) {
    return std::ranges::any_of(level.ravuScripts, [](const auto& entry) {
        return std::ranges::any_of(entry.value->activations, [](const auto& activation) {
            return activation->type == RavuScriptActivationType::LEVEL_START_ONCE;
        });
    });
}

// Whether something in the step that leads to that state may have turned the character around.
bool MayTurnByItself(const CharacterState& character, const CharacterState& next) {
    // Tested for unequal, not for greater, so that a counter that starts over still shows as
    // advanced.
    auto hasAdvanced = [&](auto counter) { return (character.*counter).Value != (next.*counter).Value; };
    // The slingshot counts only in the step that begins its use, and a dash only when its duration
    // has grown.
    return hasAdvanced(&CharacterState::jumpCounter) || hasAdvanced(&CharacterState::bumperCounter) ||
           hasAdvanced(&CharacterState::switcherCounter) ||
           hasAdvanced(&CharacterState::gravityPortalCounter) || next.dashDuration > character.dashDuration ||
           (next.usingSlingshot && !character.usingSlingshot);
}

}

ReplayValidationResult ReplayValidator::Validate(
    std::shared_ptr<LevelData> level, const std::string& path, std::shared_ptr<const Bytes> data,
    int64_t claimedTime, const std::function<bool()>& isWanted) {
    const auto start = std::chrono::steady_clock::now();
    // Both are read now because level is moved into Build below. The stage is declared before the
    // validator, so its scene is removed only after the validator, which refers to the game in it,
    // is gone.
    const bool startsScriptsOnce = StartsScriptsOnce(*level), allowsTurning = level->allowDirectionChange;
    Stage stage;
    ReplayValidator validator(stage.Build(std::move(level)), claimedTime);
    try {
        validator.Open(path, std::move(data));
    } catch (...) {
        Log::Error(Log::CurrentException());
        return {.error = "Replay validation error: could not open replay"};
    }
    // Whoever can turn around may have done so before other steps than it looked like. And it may have been a
    // later attempt, in which such scripts don't start again.
    const int tries = allowsTurning ? 6 : 1;
    std::optional<ReplayValidationResult> best;
    bool isReadable = true;
    for (const bool isLater : {false, true}) {
        if (isLater && !startsScriptsOnce) break;
        validator.misjudged.clear();
        // Each play fills misjudged for the next one, so the tries differ in their turns. A play
        // without differences ends the search, for the second round as well.
        for (int n = 0; n < tries && isReadable && !(best && best->differences == 0); ++n) {
            validator.game.scripts->levelStartOnceDone = isLater;
            isReadable = validator.PlayAll(isWanted);
            if (!best || validator.result.differences < best->differences) best = validator.result;
        }
    }
    // The best play may be an earlier, complete one, so the error is set after its result is
    // restored. The frames logged are those of the last play, the seconds those of all.
    validator.result = *best;
    if (!isReadable) validator.result.error = "Replay validation error: state is disabled";
    Log::Info(
        "processed " + std::to_string(validator.currentFrame) + " frames in " +
        NumberText(Seconds(std::chrono::steady_clock::now() - start)) + " seconds");
    return validator.result;
}

ReplayValidator::ReplayValidator(Game& game, int64_t claimedTime)
    : game(game),
      character(game.GetEntityWithType<CharacterEntity>()),
      replay(game),
      bases(game),
      claimedTime(claimedTime) {}

void ReplayValidator::Open(const std::string& path, std::shared_ptr<const Bytes> data) {
    replay.Open(path, std::move(data));
}

bool ReplayValidator::PlayAll(const std::function<bool()>& isWanted) {
    bool isReadable = Rewind();
    game.ResetState(true);
    isReadable = isReadable && Start();
    while (isReadable && !hasEnded) {
        // Being unwanted looks like an unreadable replay to Validate, which then stops its tries
        // and reports the same error.
        if (!isWanted()) return false;
        isReadable = ProcessFrame();
    }
    return isReadable;
}

// Turns whatever a read throws into false, so that the play can stop in order, and keeps it for
// Failure().
bool ReplayValidator::Try(const std::function<void()>& read) {
    try {
        read();
        return true;
    } catch (...) {
        Log::Error(Log::CurrentException());
        failure = std::current_exception();
        return false;
    }
}

bool ReplayValidator::Rewind() {
    currentFrame = 0;
    result = {};
    hasEnded = wasOff = false;
    return Try([this] { replay.Seek(0); });
}

bool ReplayValidator::ReadFrame() {
    return Try([this] { replay.ReadFrame(snapshot, bases.For(replay)); });
}

bool ReplayValidator::Start() {
    if (replay.Version > GameState::LAST_FULL_VERSION) game.SetRandomSeed(replay.RandomSeed);
    game.ProcessLevelStartScriptActivations();
    // The first frame is compared without a step, since it holds the start of the level. If it is
    // also the last, Compare ends the play here.
    if (!ReadFrame()) return false;
    Compare();
    return true;
}

// The input of a frame belongs to the step that leads to it.
bool ReplayValidator::ProcessFrame() {
    if (!ReadFrame()) return false;
    // The step before may have changed game.timeScale, so the clock gets it anew before
    // fixedDeltaTime is read.
    GetClock().SetTimeScale(game.timeScale);
    ActBetweenSteps();
    const GameLogicState before = game.logicState;
    game.inputState = snapshot.inputState;
    game.Step(GetClock().fixedDeltaTime, false);
    Compare();
    // Only the change to ENDING counts, not the steps after it. Compare comes first, so the finish
    // is timed after a differing state has been replaced.
    if (game.logicState == GameLogicState::ENDING && before != GameLogicState::ENDING) EndLevel();
    return true;
}

// Returning to the checkpoint, giving up and turning around are buttons, not inputs of a step. Recordings
// show them only by what the character has become.
void ReplayValidator::ActBetweenSteps() {
    const CharacterEntityState* next = character ? FindCharacter(snapshot.gameState) : nullptr;
    if (!next) return;
    const Sequence& returns = character->clearTrailCounter;  // nothing else advances it
    // The condition sees each revival, as returns refers to the live counter. The bound ends the
    // loop if the recorded value is never met: a range from 0 to 7 allows seven revivals.
    for (int n = returns.MinValue; n < returns.MaxValue && returns.Value != next->clearTrailCounter.Value;
         ++n) {
        character->ReviveAtCheckpoint();
    }
    // Who dies within a step has the whole time before them after it.
    const bool isDead = next->logicState == CharacterLogicState::DEAD;
    // A duration already below DIE_DURATION means that part of it has run off within the step, so
    // the death began earlier.
    if (isDead && next->logicStateDuration < CharacterEntity::DIE_DURATION) character->Die();
    if (!game.levelData->allowDirectionChange) return;
    // Scripts and units turn the character, too, within a step.
    const bool looksTurned = next->direction != character->direction && !MayTurnByItself(*character, *next);
    // Turns when exactly one of the two holds. If frame 40 looks turned, the first play turns it;
    // if that comes out wrong, the next play doesn't. A misjudged frame that doesn't look turned
    // is turned instead.
    if (looksTurned != misjudged.contains(currentFrame)) character->SetDirection(-character->direction);
}

void ReplayValidator::Compare() {
    // EndReplay and JudgeTurn look at what the simulation has made, so both come before LoadState
    // puts the recording in its place.
    if (snapshot.time >= replay.Duration) EndReplay();
    if (game.levelData->allowDirectionChange) JudgeTurn();
    if (HasDifferences(snapshot.gameState)) {
        ++result.differences;
        game.LoadState(snapshot.gameState, replay.Version);
        game.SyncronizeTransforms();
    }
    ++currentFrame;
}

// Whether the player has turned around before a step shows only in what has come out of it. Scripts may go on
// from there, so that the frames behind a wrong one are wrong, too.
void ReplayValidator::JudgeTurn() {
    const CharacterEntityState* recorded = character ? FindCharacter(snapshot.gameState) : nullptr;
    if (!recorded) return;
    const auto differ = [](Vector2 one, Vector2 other) {
        // Written as "not within", so that NaN differs too. Squares are compared: 0.002 apart
        // gives 0.000004, above the limit of 0.000001.
        return !((one - other).LengthSquared() <= float(TOLERANCE * TOLERANCE));
    };
    const bool facesOther = character->direction != recorded->direction;
    const bool isOff =
        differ(character->pos, recorded->pos) || differ(character->velocity, recorded->velocity);
    const bool isWrong = facesOther || (isOff && !wasOff);
    // A frame that is wrong again leaves the set, which brings back its first guess. If frame 40
    // is off and 41 still is, only 40 is flipped, unless 41 also faces the other way.
    if (isWrong && !misjudged.insert(currentFrame).second) misjudged.erase(currentFrame);
    wasOff = isOff;
    if (facesOther) character->SetDirection(-character->direction);  // as the player may before the next step
}

// Anything that isn't within the tolerance counts, numbers that are none included.
bool ReplayValidator::HasDifferences(const GameState& recorded) const {
    const double timeDifference = std::abs(game.time - recorded.time);
    if (!(timeDifference <= TOLERANCE)) {
        LogDifference(
            "invalid time actual=" + NumberText(game.time) + " ref=" + NumberText(recorded.time) +
            " diff=" + NumberText(timeDifference) + " tolerance=" + NumberText(TOLERANCE));
        return true;
    }
    if (!character) return false;
    const CharacterEntityState* state = FindCharacter(recorded);
    if (!state) {
        LogDifference("missing state");
        return true;
    }
    const float distance = (character->pos - state->pos).LengthSquared();
    // The distance is still squared here; the root is taken only for the log.
    if (distance <= float(TOLERANCE * TOLERANCE)) return false;
    LogDifference(
        "invalid pos actual=" + Text(character->pos) + " ref=" + Text(state->pos) +
        " diff=" + NumberText(std::sqrt(distance)) + " tolerance=" + NumberText(TOLERANCE));
    return true;
}

void ReplayValidator::LogDifference(const std::string& what) const {
    if (logDifferences) {
        Log::Info("difference detected at frame " + std::to_string(currentFrame) + ": " + what);
    }
}

void ReplayValidator::EndReplay() {
    hasEnded = true;
    // Looks at the state after the last step: a finish reached in that very step has left PLAYING,
    // so it isn't taken for an early end.
    result.replayEndedBeforeFinish = game.logicState == GameLogicState::PLAYING;
    Log::Info(result.replayEndedBeforeFinish ? "replay ended before finish" : "replay ended");
}

void ReplayValidator::EndLevel() {
    hasEnded = true;
    // Compared to the millisecond, without tolerance: 12345 against a claimed 12346 adds one
    // difference, on top of one that the same frame may have. In a play that never gets here, time
    // stays 0.
    result.time = game.GetTimeMillis();
    if (result.time != claimedTime) {
        Log::Info(
            "difference detected at the end: invalid time actual=" + std::to_string(result.time) +
            " ref=" + std::to_string(claimedTime));
        ++result.differences;
    }
    Log::Info(
        "validation ended with " + std::to_string(result.differences) + " differences. actual time: " +
        std::to_string(result.time) + " ref time: " + std::to_string(claimedTime));
}

}
