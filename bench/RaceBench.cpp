// What a race adds to a frame of the player's own game: the ghosts of the others, and the interface over it.
#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

#include "bench/Allocations.h"
#include "bench/ThreadTime.h"
#include "engine/base/Random.h"
#include "engine/draw/Display.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/DrawList.h"
#include "src/App.h"
#include "src/client/local/LocalData.h"
#include "src/client/render/OnlineGhost.h"
#include "src/client/render/character/Rivals.h"
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/hud/GameUI.h"
#include "tests/shared/game/Runs.h"
#include "tests/shared/game/ShownGame.h"

namespace Brastel {

namespace {

// Each runs a little behind the one before.
class Rivals {
public:
    Rivals(ShownGame& shown, int count) : shown(shown), ghosts(size_t(count)) {
        // This one state of the player's character is the base for both writing and reading the
        // snapshots, and the start of the rivals' paths.
        shown.game.GetEntityWithType<CharacterEntity>()->SaveState(base);
        for (OnlineGhost& ghost : ghosts) {
            ghost.characterView = &shown.renderer.AddGhost("Rival", false, nullptr);
            ghost.character = ghost.characterView->Get<CharacterEntity>();
        }
    }

    // As the game screen does it, with a bundle of snapshots a second.
    void Frame() {
        // A bundle comes at frames 0, 60, 120 and so on. The counter has already moved on when
        // Receive reads it, but 1 / 60 and 61 / 60 still give the whole seconds 0 and 1.
        if (frame++ % 60 == 0) Receive();
        for (OnlineGhost& ghost : ghosts) {
            if (ghost.CanInterpolate()) ghost.Interpolate(Game::FIXED_STEP);
            // This is checked after Interpolate, and a ghost that is not enabled is neither
            // rendered nor passed to KeepRivalsClear.
            if (!ghost.interpolationEnabled) continue;
            ghost.characterView->Render();
            seen.push_back(ghost.characterView.Get());
        }
        KeepRivalsClear(shown.game.GetEntityWithType<CharacterEntity>(), seen);
        // Clearing keeps the capacity, so later frames can fill the list without asking for
        // memory.
        seen.clear();
    }

private:
    void Receive() {
        for (size_t number = 0; number < ghosts.size(); ++number) {
            GameStateWriter writer(buffer);
            for (int n = 0; n < 20; ++n) {
                // The division is of whole numbers: the second bundle, at frame 61, covers 1.00 to
                // 1.95 seconds and so follows on the first, which ends at 0.95.
                snapshot.time = frame / 60 + n * 0.05;
                snapshot.gameLogicState = GameLogicState::PLAYING;
                snapshot.characterEntityState = base;
                // Ghost 3 starts 3 units behind the base and is 6.5 ahead of it in its last
                // snapshot. The next bundle begins at the base again.
                snapshot.characterEntityState.pos.x += float(n) * 0.5f - float(number);
                snapshot.Write(writer, base);
            }
            // The writer is flushed before its length is taken, and the reader gets only that part
            // of the buffer, which still holds bytes of earlier bundles behind it.
            writer.Flush();
            GameStateReader reader(ByteSpan(buffer).first(writer.GetLength()));
            reader.SetLength(writer.GetLength());
            // The base must be the one that the snapshots were written with.
            ghosts[number].AddSnapshots(reader, base, Replay::VERSION);
        }
    }

    ShownGame& shown;
    std::vector<OnlineGhost> ghosts;
    std::vector<CharacterEntityView*> seen;
    CharacterEntityState base;
    OnlineSnapshot snapshot;
    std::array<uint8_t, 8192> buffer{};
    int frame = 0;
};

}

// The difference between none and eight is what they cost.
static void BM_GhostsInFrame(benchmark::State& state) {
    if (!OffScreenWindow()) return state.SkipWithError("there are no graphics");
    Runtime runtime;
    ShownGame shown(runtime, Runs::Load(runtime, Runs::MakeTileLevel()));
    shown.Play(1);
    Rivals rivals(shown, int(state.range(0)));
    // These are frames 0 to 59, so the first measured frame receives the second bundle. After
    // that, one measured frame in 60 pays for a bundle.
    for (int n = 0; n < 60; ++n) {
        shown.Frame();
        rivals.Frame();
    }
    Camera& camera = *shown.game.camera;
    // With the camera off, the frame does not draw through it; Look below gathers what it would
    // have seen, so that this work is still measured.
    camera.SetEnabled(false);
    DrawList& list = runtime.Service<DrawList>();
    for (auto _ : state) {
        const double start = ThreadSeconds();
        shown.Frame();
        rivals.Frame();
        list.Refresh();
        const Bounds view = camera.View();
        const Rect place{view.min.x, view.min.y, view.Size().x, view.Size().y};
        benchmark::DoNotOptimize(list.Look(&camera, place, camera.layers, 30));
        // The time is that of this thread, so waiting and the work of other threads are left out.
        state.SetIterationTime(ThreadSeconds() - start);
    }
}
BENCHMARK(BM_GhostsInFrame)->Arg(0)->Arg(8)->UseManualTime()->Unit(benchmark::kMillisecond);

// `allocations` a frame of a run, without the interface over it and with it. Those without it come from a
// look for received links each second.
static void BM_RunWithInterface(benchmark::State& state) {
    if (!OffScreenWindow()) return state.SkipWithError("there are no graphics");
    // The random name keeps runs apart. The folders have to be set before LocalData::Load and the
    // main scene, and the whole folder is deleted at the end.
    const std::string folder = "/tmp/brastel-bench-" + Random::Guid();
    Folders::SetData(folder + "/data");
    Folders::SetCache(folder + "/cache");
    Files::MakeFolder(Folders::Data());
    Files::MakeFolder(Folders::Cache());
    Runtime runtime;
    LocalData::Load();
    LocalData::Instance().settings.general.languageSet = true;
    LocalData::Instance().settings.game.showSpeedMeter = true;
    LocalData::Instance().tutorialSkipped = LocalData::Instance().termsAccepted = true;
    AddMainScene(runtime);
    // Each try gives other threads a real millisecond and moves the game on by 1/60 second. After
    // 6000 tries, 100 seconds of game time, it returns whether the condition holds or not.
    auto wait = [&](const std::function<bool()>& condition) {
        for (int n = 0; n < 6000 && !condition(); ++n) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            runtime.RunFrame(1 / 60.0);
        }
    };
    wait([] { return Screens::Instance().CurrentScreen() != nullptr; });
    auto level = Runs::MakeTileLevel();
    level->disableReplays = true;  // a recording grows
    Screens::Instance().OpenGame(level, Context::ForPractice(ContextOrigin::PRACTICE, level->id, 1));
    GameScreen& screen = GameScreen::Instance();
    // Running is tested first, so screen.game is not touched before the screen runs.
    wait([&] { return screen.Running && screen.game->logicState == GameLogicState::PLAYING; });
    if (!state.range(0)) Dialogs::Get<GameUI>().Close();
    // 660 frames are 11 seconds of game time, enough for a seconds digit to pass through 0 to 9
    // before the count starts.
    for (int n = 0; n < 11 * 60; ++n) runtime.RunFrame(1 / 60.0);  // until each digit has been drawn once
    const int64_t before = CountAllocations();
    for (auto _ : state) {
        const double start = ThreadSeconds();
        runtime.RunFrame(1 / 60.0);
        state.SetIterationTime(ThreadSeconds() - start);
    }
    state.counters["allocations"] = double(CountAllocations() - before) / double(state.iterations());
    Files::DeleteFolder(folder);
}
// 60 iterations of 1/60 second make one second of the game, so work done once a second falls into
// the count once.
BENCHMARK(BM_RunWithInterface)
    ->Arg(0)
    ->Arg(1)
    ->Iterations(60)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

}
