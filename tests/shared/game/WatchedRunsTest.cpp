// The runs that come with the levels. Their inputs give the same again, whatever was before; and whoever
// watches one sees the level as its runner has met it: it hears the same of them, in the same steps.
#include <gtest/gtest.h>

#include <algorithm>
#include <tuple>

#include "src/shared/game/entities/CharacterRecord.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/replay/ReplayValidator.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

namespace {

// Play and Watch both stop here at the latest, so that their reports cover the same stretch of a
// long run.
constexpr int MOST_STEPS = 900;  // of each level

// The witness has nothing to save. What it has heard stays outside the state, so loading a
// snapshot in the middle of a run doesn't take it away.
struct NoState final : EntityState {};

// Hears what happens in each step, before the scripts do.
class Witness final : public Entity {
public:
    std::unique_ptr<EntityState> MakeState() const override { return std::make_unique<NoState>(); }
    void PostStep(float) override {
        for (const GameIncident& incident : game->incidents) {
            // Incidents without a source are kept too, with 0 as their id.
            const int32_t source = incident.sourceObjectRef ? incident.sourceObjectRef->id : 0;
            heard.emplace_back(game->frame, EnumName(incident.type), source);
        }
    }

    // No script can tell in which order different things of one step have happened.
    auto Report() {
        // The frame comes first in each tuple, so sorting keeps the steps in order and only evens
        // out the order within a step.
        std::ranges::sort(heard);
        // Two reports are compared index by index, so the order in which places are added has to
        // be the same for each way of running the level.
        std::vector<Vector2> places;
        for (const Entity* entity : game->entities) {
            places.push_back(entity->pos);
            const auto* button = dynamic_cast<const ButtonEntity*>(entity);
            // A button's state goes in as a place of its own, (1, 0) or (0, 0). A button that
            // differs is then 1 apart, far beyond the tolerance of the test.
            if (button) places.emplace_back(float(button->activated), 0);
        }
        for (const auto& [id, object] : game->ravuObjects) {
            if (object->transform) places.push_back(object->transform->Position().XY());
        }
        // The events are moved out, so a witness can report only once.
        return std::pair(std::move(heard), std::move(places));
    }

private:
    std::vector<std::tuple<int32_t, std::string_view, int32_t>> heard;
};

// One level with its replay, loaded and ready. Play lets the validator run it, Watch feeds it the
// recorded states, and Repeat uses the recorded inputs alone.
struct WatchedRun {
    WatchedRun(const std::string& levelPath, const std::string& replayPath)
        : file(Content::Current().Get<Bytes>(replayPath)), path(replayPath) {
        std::exception_ptr error;
        level = LevelDataSerializer::LoadStockLevelData(*Content::Current().Get<Bytes>(levelPath), error);
        game = &Runs::Load(runtime, level);
        game->ResetState(true);
        witness = Object::Make(*game->object)->Add<Witness>();
        witness->Initialize(*game);
        // Added at the back, so that the entities of the level keep their indices.
        game->entities.push_back(witness);
    }

    auto Play() {
        ReplayValidator run(*game, 0);
        run.Open(path, file);
        run.Start();
        while (!run.HasEnded() && game->frame < MOST_STEPS) run.ProcessFrame();
        return witness->Report();
    }

    // At its own speed.
    auto Watch() {
        const BaseGameStates bases(*game);
        Replay replay(*game);
        replay.Open(path, file);
        CharacterEntity& runner = *game->GetEntityWithType<CharacterEntity>();
        runner.partialSimulation = true;
        // The seed comes before the start scripts, so that whatever they draw at random follows
        // the replay.
        game->SetRandomSeed(replay.RandomSeed);
        game->ProcessLevelStartScriptActivations();
        ReplaySnapshot from, to;
        // The first frame only fills the starting side; each pass of the loop then has a pair of
        // neighboring snapshots to compare.
        replay.ReadFrame(from, bases.For(replay));
        while (game->logicState < GameLogicState::ENDING && game->frame < MOST_STEPS) {
            replay.ReadFrame(to, bases.For(replay));
            // Retell and HitUnit have to come before LoadState, while the runner is still as the
            // last step left it. They work out from the two snapshots what happened between them.
            Retell(runner, CharacterOf(from), CharacterOf(to));
            HitUnit(runner, CharacterOf(from), CharacterOf(to));
            game->LoadState(to.gameState, replay.Version);
            // The loaded state already has the runner turned. It gets its old direction back so
            // that the script meets it as it did in the run and makes the turn itself; gravity
            // that depends on the facing would otherwise come out differently.
            if (IsTurnedByScript(CharacterOf(from), CharacterOf(to))) {
                runner.direction = CharacterOf(from).direction;
            }
            game->inputState = to.inputState;
            // The step is as long as the time between the two snapshots, not a fixed one.
            game->Step(float(to.time - from.time), true);
            // The newer snapshot becomes the older one without a copy, and the next read
            // overwrites the other.
            std::swap(from, to);
        }
        return witness->Report();
    }

    // Its inputs, on a level that a run has left after some steps; with snapshots taken and put back at
    // times.
    uint64_t Repeat(int stepsBefore, int snapshotInterval) {
        game->ResetState(true);
        const BaseGameStates bases(*game);
        ReplaySnapshot recorded;
        GameState state;
        // The first pass only leaves the level used, and the second is the one that gets hashed.
        // With 0 steps before, the first pass still resets the level and runs its start scripts.
        for (const int steps : {stepsBefore, MOST_STEPS}) {
            Replay replay(*game);
            replay.Open(path, file);
            replay.ReadFrame(recorded, bases.For(replay));
            game->ResetState(true);
            game->SetRandomSeed(replay.RandomSeed);
            game->ProcessLevelStartScriptActivations();
            while (!replay.IsEnded() && game->frame < steps) {
                replay.ReadFrame(recorded, bases.For(replay));
                // Only the inputs are taken over. The recorded state is never loaded, so the
                // simulation has to arrive at the same end by itself.
                game->inputState = recorded.inputState;
                // Slow motion shortens the step, but a time scale above 1 doesn't lengthen it: 0.5
                // gives half a step, 2 a whole one.
                game->Step(std::min(game->timeScale, 1.0f) * Game::FIXED_STEP, false);
                // Testing for 0 first also keeps the modulo from dividing by zero. An interval of
                // 50 takes snapshots at frames 50, 100 and so on.
                if (snapshotInterval == 0 || game->frame % snapshotInterval != 0) continue;
                // Saving and at once loading the same state must not change how the run goes on.
                game->SaveState(state, Replay::VERSION);
                game->LoadState(state, Replay::VERSION);
                game->SyncronizeTransforms();
            }
        }
        return Runs::HashOf(*game);
    }

    Vector2 Gravity() const { return game->GetEntityWithType<CharacterEntity>()->gravity; }

private:
    static const CharacterEntityState& CharacterOf(const ReplaySnapshot& snapshot) {
        // Counts on the character's state being the first; with another type there the cast
        // throws. The reference points into the snapshot, so it is good only until that is read
        // into again.
        return dynamic_cast<const CharacterEntityState&>(*snapshot.gameState.entityStates.front());
    }

    // Has to stay the first member: members are built in this order, and the initializer of file
    // already reads from Content.
    Runtime runtime;
    std::shared_ptr<const Bytes> file;
    std::string path;
    std::shared_ptr<LevelData> level;
    Game* game;
    Witness* witness;
};

const std::string FOLDER = "/LevelData/";

std::vector<std::string> FindLevels(const std::string& name = "") {
    Runtime runtime;
    std::vector<std::string> levels = Content::Current().Addresses<Bytes>();
    // The name is matched right behind the folder, so it works as a prefix, and an empty one keeps
    // every level.
    std::erase_if(
        levels, [&](const std::string& path) { return path.find(FOLDER + name) == std::string::npos; });
    return levels;
}

// The path must contain the folder, as those from FindLevels do; replace throws otherwise.
std::string ReplayOf(std::string path) { return path.replace(path.find(FOLDER), FOLDER.size(), "/Replays/"); }

}

TEST(KeptRuns, AreTheSameFreshRestartedAndAcrossSnapshots) {
    for (const std::string& path : FindLevels()) {
        SCOPED_TRACE(path);
        const std::string replay = ReplayOf(path);
        const uint64_t fresh = WatchedRun(path, replay).Repeat(0, 0);
        WatchedRun again(path, replay);
        // The same object is used for both calls, so the second starts on a level that has already
        // been through a whole run.
        EXPECT_EQ(again.Repeat(500, 0), fresh);
        EXPECT_EQ(again.Repeat(70, 50), fresh);
    }
}

TEST(WatchedRuns, TellTheirLevelsWhatTheRunnersDid) {
    size_t events = 0;
    for (const std::string& path : FindLevels()) {
        SCOPED_TRACE(path);
        const std::string replay = ReplayOf(path);
        const auto [played, playedLevel] = WatchedRun(path, replay).Play();
        const auto [watched, watchedLevel] = WatchedRun(path, replay).Watch();
        EXPECT_EQ(played, watched);
        // Stops the test here, as the loop below uses one index for both lists.
        ASSERT_EQ(playedLevel.size(), watchedLevel.size());
        float farthest = 0;
        for (size_t n = 0; n < playedLevel.size(); ++n) {
            farthest = std::max(farthest, (playedLevel[n] - watchedLevel[n]).Length());
        }
        EXPECT_LT(farthest, 0.001f) << "all stands where it stood";
        events += played.size();
    }
    // Two empty reports would be equal as well, so at least one run must have had something to
    // hear.
    EXPECT_GT(events, 0u);
}

// Each jump there turns gravity by where the runner faces, and then the runner: the camera follows both.
TEST(WatchedRuns, FallAsTheScriptsOfTheirLevelsHaveIt) {
    const std::vector<std::string> levels = FindLevels("two_towns");
    ASSERT_FALSE(levels.empty());
    const std::string &path = levels.front(), replay = ReplayOf(path);
    // Takes the method as a pointer, so both ways go through the same steps, each on a newly
    // loaded level.
    const auto gravityAfter = [&](auto run) {
        WatchedRun runner(path, replay);
        (runner.*run)();
        return runner.Gravity().y;
    };
    EXPECT_EQ(gravityAfter(&WatchedRun::Play), gravityAfter(&WatchedRun::Watch));
}

}
