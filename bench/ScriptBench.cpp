// How long a step takes with many scripts: honest ones, and those that take all that a game lets them have.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "src/shared/game/scripts/RavuScriptInstance.h"
#include "src/shared/level/scripts/GameScript.h"
#include "tests/shared/game/Runs.h"
#include "tests/shared/game/ScriptLevel.h"

namespace Brastel {

using namespace Scripts;

namespace {

// Two kinds of scripts are measured in a running game: action lists that loop for ever over an
// object each, and tile scripts run by an entity. Both benchmarks set up their scripts first, time
// only the turns that advance them, and end with a check that the expected number still runs,
// since ended scripts would make the time look too good.
constexpr int SCRIPTS = 1000;

// The position expression is built once and shared by the move, the colour and the test, so all
// three read the same target.
void AddWork(RavuScriptActionList& actions, int32_t object, int32_t counter) {
    RavuValuePtr target = AnObject(object), position = Of(VECTOR_OBJECT_POS, {target});
    Add<MoveRavuScriptAction>(
        actions, {{"targetObjects", target},
                  {"position", Of(VECTOR_ADD, {position, Vector(0.01f, 0)})},
                  {"duration", Int(0)}});
    Add<SetColorRavuScriptAction>(
        actions, {{"targetObjects", target},
                  {"color", Of(COLOR_VALUES, {Of(FLOAT_VECTOR_X, {position}), Float(0), Float(1), Float(1)})},
                  {"duration", Int(0)}});
    // The objects start at x = 198 at most and move by 0.01 a pass, so the test stays false for
    // some 80,000 passes: what is measured is the test and not the count inside.
    auto& test = Add<ConditionBlockRavuScriptAction>(
        actions, {{"condition", Of(BOOL_GREATER, {Of(FLOAT_VECTOR_X, {position}), Float(1000)})}});
    AddCount(test.actions, counter);
}

// A thousand scripts that move, colour and test an object each.
void BM_Scripts(benchmark::State& state) {
    ScriptLevel level;
    int32_t counter = level.AddVariable(Int(0));
    for (int n = 0; n < SCRIPTS; ++n) {
        int32_t object = level.Put("Square", {float(n % 100) * 2, 10 + float(n / 100) * 2});
        auto& loop = Add<RepeatWhileRavuScriptAction>(level.AddScript(Trigger::LEVEL_START).actions);
        AddWork(loop.actions, object, counter);
        // Both durations above are 0, so this wait is the only thing in the loop that takes a
        // frame.
        Add<WaitFramesRavuScriptAction>(loop.actions);
    }
    Game& game = level.Start();
    // Runs ahead so that the start of the scripts and the first growth of buffers stay out of the
    // allocation count.
    level.Run(100);
    int64_t before = CountAllAllocations();
    for (auto _ : state) game.ProcessRunningScripts(Game::FIXED_STEP);
    state.counters["allocations"] = double(CountAllAllocations() - before);
    if (game.scripts->running.size() != SCRIPTS) state.SkipWithError("scripts have ended");
}
BENCHMARK(BM_Scripts)->Unit(benchmark::kMicrosecond);

// Tile scripts: `running` motions at once, and `started` scripts in every step.
void BM_TileScripts(benchmark::State& state) {
    auto running = int(state.range(0)), started = int(state.range(1));
    Runtime runtime;
    auto level = std::make_shared<LevelData>();
    level->objectTiles.Set({3, 1}, std::make_shared<ObjectTileData>(Runs::FindTile("Unit"), 1, Vector2()));
    Game& game = Runs::Load(runtime, level);
    Runs::Start(game);
    auto script = std::make_shared<GameScript>();
    for (int n = 0; n < running; ++n) {
        std::shared_ptr<GameScriptAction> move = Create(GameScriptActionType::MOVE);
        // The long duration keeps the motions going through the whole benchmark, and without wait
        // = false each would hold up the one after it.
        move->SetProperty("duration", "1000000");
        move->SetProperty("pos", "100,0");
        move->wait = false;
        script->actions.push_back(move);
    }
    Entity& entity = *game.GetEntityWithId(1);
    entity.RunScript(script, {});
    auto empty = std::make_shared<GameScript>();
    for (auto _ : state) {
        for (int n = 0; n < started; ++n) entity.RunScript(empty, {});
        GameScript::ForgetWork(game.scripts->load);
        game.scripts->sleepers.BeginTurn();
        game.scripts->sleepers.EndTurn();
    }
    if (int(game.scripts->load.running.size()) != running) state.SkipWithError("scripts have ended");
}
// The second and third rows differ only in the 20,000 empty scripts started in each step, so their
// difference is the cost of starting those.
BENCHMARK(BM_TileScripts)
    ->Args({1000, 0})
    ->Args({10'000, 0})
    ->Args({10'000, 20'000})
    ->Unit(benchmark::kMicrosecond);

}
}
