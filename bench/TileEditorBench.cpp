// What the tile editor takes on a level of 1,000 × 200 cells.
#include <malloc.h>

#include "bench/EditorProgram.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

namespace {

// Goes through the tiles one by one until a name fits. The benchmarks that call it in their
// measured body pay for this search as well.
const Tile& FindTile(std::string_view name) {
    for (const auto& [id, tile] : GetLevelCatalogue().tiles) {
        if (tile->name == name) return *tile;
    }
    throw MissingValueError("no tile " + std::string(name));
}

// Ground of that size, with a hole in every tenth column.
struct OpenTileEditor : EditorProgram<EditorScreen> {
    // The level is filled and given the id of its entry before both go to the editor. One frame
    // runs after that, before anything is measured.
    OpenTileEditor() {
        auto level = LevelData::NewLevel();
        const GenericTileData ground(FindTile("Terrain"));
        for (int x = 0; x < 1000; ++x) {
            for (int y = -200; y < 0; ++y) {
                // A cell stays empty only where both remainders are 0: x = 0, 10, 20… and y = -7,
                // -14… down to -196. That makes 100 × 28 = 2,800 holes among 200,000 cells.
                if (x % 10 != 0 || y % 7 != 0) level->terrainTiles.Set({x, y}, ground);
            }
        }
        auto entry = std::make_shared<LocalLevel>();
        level->id = entry->id;
        Screens::Instance().OpenEditor(entry, level);
        runtime.RunFrame(0.01);
    }
};

// Where a finger passes over the next cell.
void BM_TileEditorPlace(benchmark::State& state) {
    OpenTileEditor().Measure(state, [x = 0](EditorScreen& editor) mutable {
        // The count x stays in the lambda between calls. It fills row 1 from x = 0 to 999 and then
        // goes on at {0, 2}, above the ground, whose highest row is -1.
        editor.placing->PlaceTile(FindTile("Terrain"), {x % 1000, 1 + x / 1000});
        ++x;
    });
}
BENCHMARK(BM_TileEditorPlace)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_TileEditorRegister(benchmark::State& state) {
    OpenTileEditor().Measure(state, [x = 0](EditorScreen& editor) mutable {
        // The same placing as in BM_TileEditorPlace, so the difference between the two results is
        // the price of RegisterChange.
        editor.placing->PlaceTile(FindTile("Terrain"), {x % 1000, 1 + x / 1000});
        ++x;
        editor.RegisterChange("editor_change_place_objects", false);
    });
}
BENCHMARK(BM_TileEditorRegister)->UseManualTime()->Unit(benchmark::kMillisecond);

// What a step of the history takes, beside a copy of the whole level.
void BM_TileEditorMemory(benchmark::State& state) {
    // Bytes in use on the heap, plus those of large blocks that malloc maps on their own. A big
    // level may hold both kinds, so neither number is enough alone.
    const auto inUse = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
    OpenTileEditor().Measure(state, [&, x = 0](EditorScreen& editor) mutable {
        // The work is done once: x ends at 100, and later calls return here. The counters are the
        // result, not the time.
        if (x > 0) return;
        double before = inUse();
        // Must live until the last reading. If it were freed during the loop, its bytes would be
        // taken off the history's.
        const auto copy = std::make_unique<LevelData>(*editor.LevelData);
        state.counters["level_bytes"] = inUse() - before;
        before = inUse();
        for (; x < 100; ++x) {
            // A hundred separate cells from x = 0 to 990, each registered as its own step. The
            // counter holds the sum of all hundred, with the placed tiles.
            editor.placing->PlaceTile(FindTile("Terrain"), {x * 10, 1});
            editor.RegisterChange("editor_change_place_objects", false);
        }
        state.counters["history_bytes"] = inUse() - before;
    });
}
BENCHMARK(BM_TileEditorMemory)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_TileEditorUndoAndRedo(benchmark::State& state) {
    OpenTileEditor().Measure(state, [isReady = false](EditorScreen& editor) mutable {
        // True only in the first call, which gives the history one change to go back and forth
        // over.
        if (!std::exchange(isReady, true)) {
            editor.placing->PlaceTile(FindTile("Terrain"), {5, 5});
            editor.RegisterChange("editor_change_place_objects", false);
        }
        // The first call undoes, the next one redoes, and so on, so the time is a mean of both.
        editor.CanRedo() ? editor.Redo() : editor.Undo();
    });
}
BENCHMARK(BM_TileEditorUndoAndRedo)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_TileEditorSelectAll(benchmark::State& state) {
    OpenTileEditor().Measure(state, [](EditorScreen& editor) {
        // Selecting and clearing take turns, so the time is a mean of both.
        editor.selection->Cells.IsEmpty() ? editor.selection->SelectAll()
                                          : editor.selection->ClearSelection();
    });
}
BENCHMARK(BM_TileEditorSelectAll)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_TileEditorPan(benchmark::State& state) {
    // x grows before each move, so the first one goes to 0.5 and the next to 1. It does not wrap
    // around.
    OpenTileEditor().Measure(
        state, [x = 0.0f](EditorScreen& editor) mutable { editor.canvas->MoveCamera({x += 0.5f, -20}); });
}
BENCHMARK(BM_TileEditorPan)->UseManualTime()->Unit(benchmark::kMillisecond);

}

}
