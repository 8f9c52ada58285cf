// What the object editor takes on a large level: 10,000 objects in one layer.
#include "bench/EditorProgram.h"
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

namespace Brastel {

namespace {

// Times single pieces of editing on a large level, each together with the frame after it. A
// benchmark makes an OpenEditor, prepares a selection or a change where it needs one, and hands a
// lambda to Measure(), which calls it once a round and reports the time itself. What goes before
// Measure() is therefore not timed. Several lambdas carry a position or a switch from round to
// round, so that a repeated call still has something to change.
struct OpenEditor : EditorProgram<RavuEditorScreen> {
    OpenEditor() {
        editor->NewLevelPerformanceTest = 2;
        Screens::Instance().OpenRavuEditor();
        editor->NewLevel();
        // The first frame of the new level runs here, outside the measurements.
        runtime.RunFrame(0.01);
    }
    // Takes the first `count` ids in the order of the level's objects, or all of them if there are
    // fewer. It fills the selection directly, so the two calls at the end have to tell the editor
    // about it.
    void Select(size_t count) {
        editor->selection->Selection.Clear();
        for (const auto& [id, object] : editor->LevelData->objects) {
            if (editor->selection->Selection.Count() < count) editor->selection->Selection.Add(id);
        }
        editor->RegisterSelectionChange();
        editor->selection->UpdateSelection();
    }
};

void BM_EditorPan(benchmark::State& state) {
    OpenEditor open;
    float x = 0;
    open.Measure(state, [&](RavuEditorScreen& editor) { editor.canvas->MoveCamera({x += 0.1f, 0}); });
}
BENCHMARK(BM_EditorPan)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorZoom(benchmark::State& state) {
    OpenEditor open;
    open.Measure(state, [&, far = false](RavuEditorScreen& editor) mutable {
        // Starts with 60 and then takes turns with 18, so no round asks for the zoom that is
        // already set.
        editor.canvas->ApplyZoom((far = !far) ? 60.0f : 18.0f);
    });
}
BENCHMARK(BM_EditorZoom)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorSelect(benchmark::State& state) {
    OpenEditor open;
    float x = 0;
    open.Measure(state, [&](RavuEditorScreen& editor) {
        // The point walks right by 0.75 a round. The change is registered when SelectPoint()
        // returns true, while the selection is updated either way.
        if (editor.selection->SelectPoint({x += 0.75f, 0})) editor.RegisterSelectionChange();
        editor.selection->UpdateSelection();
    });
}
BENCHMARK(BM_EditorSelect)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorSelectAll(benchmark::State& state) {
    OpenEditor open;
    // Clearing is part of the round, so the next one selects everything from nothing again.
    open.Measure(state, [&](RavuEditorScreen& editor) {
        editor.selection->SelectAll();
        editor.selection->ClearSelection();
    });
}
BENCHMARK(BM_EditorSelectAll)->UseManualTime()->Unit(benchmark::kMillisecond);

// With all of it selected, the panel has the properties of 10,000 objects to compare.
void BM_EditorShowSelection(benchmark::State& state) {
    OpenEditor open;
    open.editor->selection->SelectAll();
    open.Measure(state, [](RavuEditorScreen& editor) { editor.UpdateUI(); });
}
BENCHMARK(BM_EditorShowSelection)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorPaint(benchmark::State& state, const char* name) {
    OpenEditor open;
    for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
        // The name must match the catalogue's exactly, or no prefab is chosen here.
        if (prefab->name == name) open.editor->creation->SelectPrefab(prefab, true);
    }
    int n = 0;
    open.Measure(state, [&](RavuEditorScreen& editor) {
        ++n;
        // Fills rows of 60 from left to right, so each object gets a free place of the grid: the
        // first goes to (-29, -10) and the 60th to (-30, -9).
        editor.creation->Create({float(n % 60) - 30, float(n / 60) - 10});
        // Twenty objects make one change, as in a stroke of painting. One round in twenty bears
        // its cost, which the average spreads.
        if (n % 20 == 0) editor.RegisterChange("editor_change_place_objects", true);
    });
}
BENCHMARK_CAPTURE(BM_EditorPaint, bumpers, "Bumper")->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_EditorPaint, ground, "Terrain")->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorMove(benchmark::State& state) {
    OpenEditor open;
    open.Select(1000);
    // Started once the objects are selected and left open, so all rounds belong to one edit. Being
    // declared after `open`, it is destroyed while the editor still exists.
    SelectionEdit edit;
    edit.Start(*open.editor, "editor_change_move_objects");
    float x = 0;
    open.Measure(state, [&](RavuEditorScreen& editor) { editor.properties->ApplyPosX(x += 1, true); });
}
BENCHMARK(BM_EditorMove)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorUndoMove(benchmark::State& state) {
    OpenEditor open;
    open.Select(1000);
    SelectionEdit edit;
    edit.Start(*open.editor, "editor_change_move_objects");
    open.editor->properties->ApplyPosX(5, true);
    // Closes the edit before measuring, so that the move is there to be undone.
    edit.Commit();
    // The first round finds nothing to redo and undoes; the next one redoes. The result is the
    // average of both directions.
    open.Measure(state, [](RavuEditorScreen& editor) { editor.CanRedo() ? editor.Redo() : editor.Undo(); });
}
BENCHMARK(BM_EditorUndoMove)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_EditorDeleteAndUndo(benchmark::State& state) {
    OpenEditor open;
    open.Select(1000);
    open.editor->groups->DeleteSelection();
    open.Measure(state, [](RavuEditorScreen& editor) { editor.CanRedo() ? editor.Redo() : editor.Undo(); });
}
BENCHMARK(BM_EditorDeleteAndUndo)->UseManualTime()->Unit(benchmark::kMillisecond);

// What the frame takes in which a change is a second old.
void BM_EditorSave(benchmark::State& state) {
    OpenEditor open;
    open.Measure(state, [&](RavuEditorScreen& editor) {
        editor.SaveLevel(true);
        // Lets more than a second pass in one frame, on top of the short frame that Measure()
        // adds.
        open.runtime.RunFrame(1.1);
    });
    // Has to come before the function ends, as `open` takes its temporary folders with it.
    LevelDataSerializer::FinishSaving();
}
BENCHMARK(BM_EditorSave)->UseManualTime()->Unit(benchmark::kMillisecond);

}

}
