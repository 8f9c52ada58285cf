// How much faster than real time a game runs, where a step's time goes, and how often 10,000 steps ask for
// memory. `hash` must be that of Runs.h, in every build.
#include <benchmark/benchmark.h>

#include <chrono>

#include "bench/Allocations.h"
#include "engine/physics/PhysicsWorld.h"
#include "src/shared/game/scripts/RavuScriptInstance.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

using enum RavuPrefabPropertyId;

namespace {

using Clock = std::chrono::steady_clock;

// Plays prepared levels step by step and measures speed and requests for memory. BM_Game first
// proves by a hash that the run ends as expected, then starts the same game again for each
// measurement: memory, restart, speed and last the parts of a step. BM_Heap looks at the slowest
// step instead, with twelve bodies in one place. Runs::Start() goes before each of these runs,
// since they share one Game.
double Microseconds(Clock::duration time) { return std::chrono::duration<double, std::micro>(time).count(); }

// The parts of a step one by one, as Game::Step goes through them.
void MeasurePhases(benchmark::State& state, Game& game) {
    constexpr int STEPS = 2000;
    Clock::duration entities{}, physics{}, scripts{};
    Runs::Start(game);
    for (int n = 0; n < STEPS; ++n) {
        Runs::Step(game);  // keeps the run as it is in play; the parts below come on top
        Clock::time_point start = Clock::now();
        for (Entity* entity : game.entities) {
            // Entities with a ravuObject are passed over, so their cost isn't in this share.
            if (!entity->ravuObject) entity->Step(0);
        }
        // Counts towards the entities, as the clock is read after it.
        game.SyncronizeTransforms();
        Clock::time_point moved = Clock::now();
        game.physics->Step(0);
        Clock::time_point solved = Clock::now();
        game.ProcessRunningScripts(0);
        game.ProcessScriptActivations(0);
        entities += moved - start;
        physics += solved - moved;
        scripts += Clock::now() - solved;
    }
    // The sums cover all 2000 steps, so dividing gives the average of one step.
    state.counters["entities_us"] = Microseconds(entities) / STEPS;
    state.counters["physics_us"] = Microseconds(physics) / STEPS;
    state.counters["scripts_us"] = Microseconds(scripts) / STEPS;
}

void BM_Game(benchmark::State& state, std::shared_ptr<LevelData> (*makeLevel)(), uint64_t hash) {
    Runtime runtime;
    Game& game = Runs::Load(runtime, makeLevel());
    Runs::Start(game);
    for (int n = 0; n < Runs::STEPS; ++n) Runs::Step(game);
    // Times of a run that went another way couldn't be compared with earlier ones, so the
    // benchmark is marked as failed.
    if (Runs::HashOf(game) != hash) state.SkipWithError("the run ends otherwise than in the tests");

    Runs::Start(game);
    // A hundred steps go first, so that memory taken while the game's lists grow doesn't count.
    for (int n = 0; n < 100; ++n) Runs::Step(game);
    int64_t before = CountAllAllocations();
    for (int n = 0; n < Runs::STEPS; ++n) Runs::Step(game);
    int64_t allocations = CountAllAllocations() - before;

    Clock::time_point restart = Clock::now();
    Runs::Start(game);
    // The first step is part of the restart, so work that Start() leaves to it is included.
    Runs::Step(game);
    state.counters["restart_us"] = Microseconds(Clock::now() - restart);
    Clock::time_point start = Clock::now();
    for (auto _ : state) Runs::Step(game);
    double seconds = Microseconds(Clock::now() - start) / 1e6;
    // Time played over time needed: 10,000 steps of 1/60 s are 167 s of play, and if they take 0.5
    // s the result is 333.
    state.counters["times_real_time"] = double(state.iterations()) * Game::FIXED_STEP / seconds;
    state.counters["allocations"] = double(allocations);
    MeasurePhases(state, game);
}
// The number of rounds is fixed, so each build times the same stretch of the run, not just as many
// steps as it manages.
BENCHMARK_CAPTURE(BM_Game, tiles, Runs::MakeTileLevel, Runs::TILE_RUN_HASH)
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(Runs::STEPS);
BENCHMARK_CAPTURE(BM_Game, objects, Runs::MakeObjectLevel, Runs::OBJECT_RUN_HASH)
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(Runs::STEPS);

// Twelve falling objects put into one place, as levels from strangers may: the first five seconds, in which
// they push each other apart.
void BM_Heap(benchmark::State& state, const char* name) {
    std::shared_ptr<LevelData> level = LevelData::NewRavuLevel();
    level->GetRavuObject(2)->scale = {60, 1};  // the ground
    // Ids go from 3 to 14, after the ground's 2. All twelve share one position, so each overlaps
    // all the others from the first step.
    for (int32_t n = 0; n < 12; ++n) {
        Runs::AddObject(*level, 3 + n, name, {20, 5})
            .properties.Set(PHYSICS_TYPE, RavuPropertyValue::Int(int32_t(PhysicsType::DYNAMIC)));
    }
    Runtime runtime;
    Game& game = Runs::Load(runtime, level);
    // Kept over all steps of all rounds, because an average would hide a single slow step.
    Clock::duration longest{};
    int64_t allocations = 0;
    for (auto _ : state) {
        Runs::Start(game);
        for (int n = 0; n < 300; ++n) {
            // Read before the clock starts and again after it has stopped, so counting isn't part
            // of the step's time.
            const int64_t before = CountAllAllocations();
            const Clock::time_point start = Clock::now();
            Runs::Step(game);
            longest = std::max(longest, Clock::now() - start);
            allocations += CountAllAllocations() - before;
        }
    }
    state.counters["longest_step_us"] = Microseconds(longest);
    // Requests in one round of 300 steps.
    state.counters["allocations"] = double(allocations) / double(state.iterations());
}
BENCHMARK_CAPTURE(BM_Heap, square, "Square")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_Heap, circle, "Circle")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_Heap, square_outline, "Square outline")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_Heap, circle_outline, "Circle outline")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_Heap, rounded_square, "Rounded square")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_Heap, rounded_square_outline, "Rounded square outline")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_Heap, moon, "Moon")->Unit(benchmark::kMillisecond);

}

}
