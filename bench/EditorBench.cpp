// What the object editor takes on a large level: 10,000 objects in one layer. A frame of 60 a second has 16
// ms.
#include <benchmark/benchmark.h>

#include "bench/ThreadTime.h"
#include "engine/object/Runtime.h"
#include "src/App.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Screens.h"
#include "src/features/editor/objects/EditorHistory.h"
#include "src/features/editor/objects/ObjectCreation.h"
#include "src/features/editor/objects/ObjectGroups.h"
#include "src/features/editor/objects/ObjectProperties.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/features/editor/objects/ShapePainter.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "tests/TemporaryFolders.h"

namespace Brastel {

namespace {

// The program with the editor open on such a level.
struct OpenEditor {
    OpenEditor() {
        LocalData::Load();
        LocalData::Instance().settings.general.languageSet = true;
        LocalData::Instance().tutorialSkipped = LocalData::Instance().termsAccepted = true;
        AddMainScene(runtime);
        while (!Screens::Instance().CurrentScreen()) runtime.RunFrame(0.001);
        editor = runtime.Scenes().front()->Root().GetInTree<RavuEditorScreen>();
        editor->NewLevelPerformanceTest = 2;
        Screens::Instance().OpenRavuEditor();
        editor->NewLevel();
        runtime.RunFrame(0.01);
    }
    void Select(size_t count) {
        editor->selection->Selection.Clear();
        for (const auto& [id, object] : editor->LevelData->objects) {
            if (editor->selection->Selection.Count() < count) editor->selection->Selection.Add(id);
        }
        editor->RegisterSelectionChange();
        editor->selection->UpdateSelection();
    }

    TemporaryFolders folders;
    Runtime runtime;
    RavuEditorScreen* editor = nullptr;
};

// Each round is the work and the frame after it, which draws what has changed.
template <class Work>
void Measure(benchmark::State& state, OpenEditor& open, Work&& work) {
    for (auto _ : state) {
        const double start = ThreadSeconds();
        work(*open.editor);
        open.runtime.RunFrame(0.001);
        state.SetIterationTime(ThreadSeconds() - start);
    }
}

void BM_EditorPan(benchmark::State& state) {
    OpenEditor open;
    float x = 0;
    Measure(state, open, [&](RavuEditorScreen& editor) { editor.canvas->MoveCamera({x += 0.1f, 0}); });
}
BENCHMARK(BM_EditorPan)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorZoom(benchmark::State& state) {
    OpenEditor open;
    Measure(state, open, [&, far = false](RavuEditorScreen& editor) mutable {
        editor.canvas->ApplyZoom((far = !far) ? 60.0f : 18.0f);
    });
}
BENCHMARK(BM_EditorZoom)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorSelect(benchmark::State& state) {
    OpenEditor open;
    float x = 0;
    Measure(state, open, [&](RavuEditorScreen& editor) {
        if (editor.selection->SelectPoint({x += 0.75f, 0})) editor.RegisterSelectionChange();
        editor.selection->UpdateSelection();
    });
}
BENCHMARK(BM_EditorSelect)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorSelectAll(benchmark::State& state) {
    OpenEditor open;
    Measure(state, open, [&](RavuEditorScreen& editor) {
        editor.selection->SelectAll();
        editor.selection->ClearSelection();
    });
}
BENCHMARK(BM_EditorSelectAll)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorPaint(benchmark::State& state, const char* name) {
    OpenEditor open;
    for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
        if (prefab->name == name) open.editor->creation->SelectPrefab(prefab, true);
    }
    int n = 0;
    Measure(state, open, [&](RavuEditorScreen& editor) {
        ++n;
        editor.creation->Create({float(n % 60) - 30, float(n / 60) - 10});
        if (n % 20 == 0) editor.RegisterChange("editor_change_place_objects", true);
    });
}
BENCHMARK_CAPTURE(BM_EditorPaint, bumpers, "Bumper")->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_EditorPaint, ground, "Terrain")->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorMove(benchmark::State& state) {
    OpenEditor open;
    open.Select(1000);
    SelectionEdit edit;
    edit.Start(*open.editor, "editor_change_move_objects");
    float x = 0;
    Measure(state, open, [&](RavuEditorScreen& editor) { editor.properties->ApplyPosX(x += 1, true); });
}
BENCHMARK(BM_EditorMove)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorUndoMove(benchmark::State& state) {
    OpenEditor open;
    open.Select(1000);
    SelectionEdit edit;
    edit.Start(*open.editor, "editor_change_move_objects");
    open.editor->properties->ApplyPosX(5, true);
    edit.Commit();
    Measure(state, open, [](RavuEditorScreen& editor) { editor.CanRedo() ? editor.Redo() : editor.Undo(); });
}
BENCHMARK(BM_EditorUndoMove)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorDeleteAndUndo(benchmark::State& state) {
    OpenEditor open;
    open.Select(1000);
    open.editor->groups->DeleteSelection();
    Measure(state, open, [](RavuEditorScreen& editor) { editor.CanRedo() ? editor.Redo() : editor.Undo(); });
}
BENCHMARK(BM_EditorDeleteAndUndo)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorSave(benchmark::State& state) {
    OpenEditor open;
    Measure(state, open, [](RavuEditorScreen& editor) {
        editor.SaveLevel(true);
        editor.SavePendingLevel();
    });
}
BENCHMARK(BM_EditorSave)->UseManualTime()->Unit(benchmark::kMillisecond);

}

}
