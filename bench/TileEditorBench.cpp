// What the tile editor takes on a level of 1,000 × 200 cells. A frame of 60 a second has 16 ms.
#include <benchmark/benchmark.h>

#include "bench/ThreadTime.h"
#include "engine/object/Runtime.h"
#include "src/App.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Screens.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/level/LevelCatalogue.h"
#include "tests/TemporaryFolders.h"

namespace Brastel {

namespace {

const Tile& FindTile(std::string_view name) {
    for (const auto& [id, tile] : GetLevelCatalogue().tiles) {
        if (tile->name == name) return *tile;
    }
    throw MissingValueError("no tile " + std::string(name));
}

// The program with the editor open on ground of that size, with a hole in every tenth column.
struct OpenTileEditor {
    OpenTileEditor() {
        LocalData::Load();
        LocalData::Instance().settings.general.languageSet = true;
        LocalData::Instance().tutorialSkipped = LocalData::Instance().termsAccepted = true;
        AddMainScene(runtime);
        while (!Screens::Instance().CurrentScreen()) runtime.RunFrame(0.001);
        editor = runtime.Scenes().front()->Root().GetInTree<EditorScreen>();
        auto level = LevelData::NewLevel();
        const GenericTileData ground(FindTile("Terrain"));
        for (int x = 0; x < 1000; ++x) {
            for (int y = -200; y < 0; ++y) {
                if (x % 10 != 0 || y % 7 != 0) level->terrainTiles.Set({x, y}, ground);
            }
        }
        auto entry = std::make_shared<LocalLevel>();
        level->id = entry->id;
        Screens::Instance().OpenEditor(entry, level);
        runtime.RunFrame(0.01);
    }

    TemporaryFolders folders;
    Runtime runtime;
    EditorScreen* editor = nullptr;
};

// Each round is the work and the frame after it, which draws what has changed.
template <class Work>
void Measure(benchmark::State& state, Work&& work) {
    OpenTileEditor open;
    for (auto _ : state) {
        const double start = ThreadSeconds();
        work(*open.editor);
        open.runtime.RunFrame(0.001);
        state.SetIterationTime(ThreadSeconds() - start);
    }
}

// Where a finger passes over the next cell.
void BM_TileEditorPlace(benchmark::State& state) {
    Measure(state, [x = 0](EditorScreen& editor) mutable {
        editor.placing->PlaceTile(FindTile("Terrain"), {x % 1000, 1 + x / 1000});
        ++x;
    });
}
BENCHMARK(BM_TileEditorPlace)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_TileEditorRegister(benchmark::State& state) {
    Measure(state, [x = 0](EditorScreen& editor) mutable {
        editor.placing->PlaceTile(FindTile("Terrain"), {x % 1000, 1 + x / 1000});
        ++x;
        editor.RegisterChange("editor_change_place_objects", false);
    });
}
BENCHMARK(BM_TileEditorRegister)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_TileEditorUndoAndRedo(benchmark::State& state) {
    Measure(state, [isReady = false](EditorScreen& editor) mutable {
        if (!std::exchange(isReady, true)) {
            editor.placing->PlaceTile(FindTile("Terrain"), {5, 5});
            editor.RegisterChange("editor_change_place_objects", false);
        }
        editor.CanRedo() ? editor.Redo() : editor.Undo();
    });
}
BENCHMARK(BM_TileEditorUndoAndRedo)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_TileEditorSelectAll(benchmark::State& state) {
    Measure(state, [](EditorScreen& editor) {
        editor.selection->Cells.IsEmpty() ? editor.selection->SelectAll()
                                          : editor.selection->ClearSelection();
    });
}
BENCHMARK(BM_TileEditorSelectAll)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_TileEditorPan(benchmark::State& state) {
    Measure(state, [x = 0.0f](EditorScreen& editor) mutable { editor.canvas->MoveCamera({x += 0.5f, -20}); });
}
BENCHMARK(BM_TileEditorPan)->UseManualTime()->Unit(benchmark::kMillisecond);

}

}
