// Players who press at random, on levels that do what scripts can do to a run. Recorded as the game screen
// does it, each of their attempts has to be what the game makes of its inputs.
#include <gtest/gtest.h>

#include <random>

#include "src/shared/replay/ReplayValidator.h"
#include "tests/shared/game/ScriptLevel.h"

namespace Brastel {

using namespace Scripts;

// Each test first adds its scripts and objects to the level, then calls ExpectThatAllCount, which
// plays, records and validates. Tests that depend on something happening by chance also check a
// counter afterwards.
class RandomPlayers : public testing::Test, protected ScriptLevel {
protected:
    RandomPlayers() {
        // Twelve platforms, 6 apart, at heights 0, 0.5 and 1 in turn.
        for (int n = 0; n < 12; ++n) Put("Square", {6.0f * float(n), n % 3 * 0.5f}, PhysicsType::STATIC);
        // Reaches from id 3 to the last one given out, so it relies on the ids that the base class
        // has used before.
        for (int32_t id = 3; id < nextId; ++id) level->GetRavuObject(id)->scale = {7, 1};
    }

    // Each call takes from the same generator, so adding or moving a call changes the rest of the
    // play.
    bool Chance(double share) { return std::uniform_real_distribution<>()(random) < share; }

    // An attempt of at most ten seconds.
    Bytes Play(Game& game, const BaseGameStates& bases) {
        auto& character = *game.GetEntityWithType<CharacterEntity>();
        Clock& clock = GetClock();
        game.ResetState(true);
        // Seeded after the reset and before the start scripts run, as those may already draw
        // random numbers.
        game.SetRandomSeed(int64_t(random()));
        game.ProcessLevelStartScriptActivations();
        // A start script may have changed the speed already, before the first step.
        clock.SetTimeScale(game.timeScale);
        Replay replay(game);
        replay.StartRecord(Replay::VERSION);
        replay.RecordFrame(0, bases.baseGameState);
        // Also stops when a script halts time, as an attempt could not go on by itself. The time
        // advances inside the loop, where the frame is recorded.
        for (double time = 0; time < 10 && game.logicState < GameLogicState::ENDING && clock.timeScale > 0;) {
            // Toggles the button instead of setting it, so a press lasts ten steps on average.
            if (Chance(0.1)) game.inputState.jump ^= true;
            game.inputState.direction = level->allowDirectionChange && game.inputState.jump ? 1 : 0;
            if (character.checkpointEntityId != 0) {
                // The comma keeps both parts under the condition, so returns counts exactly the
                // revivals made here.
                if (Chance(0.01)) ++returns, character.ReviveAtCheckpoint();
                if (Chance(0.002)) character.Die();
            }
            if (level->allowDirectionChange && Chance(0.05)) character.SetDirection(-character.direction);
            game.Step(clock.fixedDeltaTime, false);
            // Advances by the same delta that the step has just used. The clock's speed may
            // therefore change only after this line.
            replay.RecordFrame(time += double(clock.fixedDeltaTime), bases.baseGameState);
            clock.SetTimeScale(game.timeScale);
            slowSteps += game.timeScale < 1;
        }
        // The clock outlives the attempt, so the next one and the validation would otherwise start
        // at the speed this one ended with.
        clock.SetTimeScale(1);
        return replay.EndRecord();
    }

    void ExpectThatAllCount() {
        // Holds the recordings beyond the block below, at whose end the played game is removed.
        // Validation then has just the level and the bytes to work from.
        std::vector<std::shared_ptr<Bytes>> attempts;
        {
            Scene& scene = runtime.AddScene("player");
            Game& played =
                *Content::Current().Get<Template>("prefabs/game")->Instantiate(scene.Root())->Get<Game>();
            played.Initialize(level);
            played.ResetState(true);
            // Has to come before Play, which takes the character for granted.
            played.SpawnCharacter();
            const BaseGameStates bases(played);
            // All eight attempts use the same game, so anything that a reset leaves behind would
            // show as a difference.
            for (int n = 0; n < 8; ++n) attempts.push_back(std::make_shared<Bytes>(Play(played, bases)));
            runtime.RemoveScene(scene);
        }
        for (size_t n = 0; n < attempts.size(); ++n) {
            const auto result = ReplayValidator::Validate(level, "memory", attempts[n], 0);
            EXPECT_TRUE(result.error.empty());
            EXPECT_EQ(result.differences, 0) << "in attempt " << n;
        }
    }

    // Each test gets a new fixture and so begins with the same seed, which makes a failure
    // repeatable on the same standard library.
    std::mt19937 random{1};
    int returns = 0, slowSteps = 0;
};

TEST_F(RandomPlayers, CountInSlowMotion) {
    for (const auto& [trigger, scale] :
         {std::pair(Trigger::LEVEL_START, 0.5f), std::pair(Trigger::PLAYER_JUMP, 0.2f),
          std::pair(Trigger::PLAYER_JUMP, 1.7f)}) {
        RavuScript& script = AddScript(trigger);
        Add<TimeScaleRavuScriptAction>(
            script.actions, {{"timeScale", Float(scale)}, {"duration", Float(0.3f)}});
        Add<TimeScaleRavuScriptAction>(script.actions, {{"timeScale", Float(1)}, {"duration", Float(0)}});
    }
    ExpectThatAllCount();
    // Without this, the test would pass even if no script had ever slowed the game. The script
    // with 1.7 doesn't add to this count.
    EXPECT_GT(slowSteps, 0);
}

TEST_F(RandomPlayers, CountWhateverTheirStartScriptsDo) {
    // The first variable takes its value from the next, and so on up to 105, which draws from 1 to
    // 5. This relies on AddVariable numbering from 100, and it makes the drawn number pass through
    // five others before a script uses it.
    const int32_t drawn = 100;
    for (int32_t next = 101; next <= 105; ++next) AddVariable(Id(FLOAT_VARIABLE, next));
    AddVariable(Of(FLOAT_RANDOM, {Float(1), Float(5)}));
    RavuScript& script = AddScript(Trigger::LEVEL_START);
    const auto besides = [&](RavuValuePtr way) {
        return Of(VECTOR_ADD, {Of(VECTOR_OBJECT_POS, {Of(OBJECT_PLAYER)}), std::move(way)});
    };
    Add<MoveRavuScriptAction>(
        script.actions, {{"targetObjects", Of(OBJECT_PLAYER)},
                         {"position", besides(Of(VECTOR_VALUES, {Id(FLOAT_VARIABLE, drawn), Int(4)}))},
                         {"duration", Float(0)}});
    // The target depends on the drawn number and on the time, so the replay must reproduce both to
    // put the object in the same place.
    Add<MoveRavuScriptAction>(
        script.actions, {{"targetObjects", AnObject(5)},
                         {"position", Of(VECTOR_VALUES, {Id(FLOAT_VARIABLE, drawn), Of(FLOAT_TIME)})},
                         {"duration", Float(2)}});
    RavuScript& once = AddScript(Trigger::LEVEL_START_ONCE);
    Add<MoveRavuScriptAction>(
        once.actions, {{"targetObjects", Of(OBJECT_PLAYER)},
                       {"position", besides(Vector(2, 1))},
                       {"duration", Float(0.5f)}});
    ExpectThatAllCount();
}

TEST_F(RandomPlayers, CountWithAllThatPlayersDoBetweenTheSteps) {
    // Lets Play turn the character between steps. The checkpoints do the same for its deaths and
    // revivals, which wait until one has been reached.
    level->allowDirectionChange = true;
    Put("Checkpoint", {3, 3});
    Put("Checkpoint", {12, 4});
    ExpectThatAllCount();
    // Makes sure that a checkpoint was reached and used, as the comparison alone would not tell.
    EXPECT_GT(returns, 0);
}

// Both may do so around the same step, and recordings show only what comes out of it.
TEST_F(RandomPlayers, CountWhereScriptsTurnThemToo) {
    level->allowDirectionChange = true;
    // Multiplies the current direction by -1, so two turns in one step cancel out and the order of
    // reading and writing matters.
    const auto addTurn = [](RavuScript& script) {
        Add<SetDirectionRavuScriptAction>(
            script.actions,
            {{"targetObjects", Of(OBJECT_PLAYER)},
             {"direction", Of(INT_MULTIPLY, {Int(-1), Of(INT_OBJECT_DIRECTION, {Of(OBJECT_PLAYER)})})}});
    };
    addTurn(AddScript(Trigger::EVERY_FRAME));
    // Turns and moves the player on the same press, while the other script turns on every frame.
    RavuScript& press = AddScript(Trigger::INPUT_DOWN);
    addTurn(press);
    Add<MoveRavuScriptAction>(
        press.actions,
        {{"targetObjects", Of(OBJECT_PLAYER)},
         {"position", Of(VECTOR_ADD, {Of(VECTOR_OBJECT_POS, {Of(OBJECT_PLAYER)}), Vector(1, 2)})},
         {"duration", Float(0.3f)}});
    addTurn(AddScript(Trigger::LEVEL_START_ONCE));
    ExpectThatAllCount();
}

}
