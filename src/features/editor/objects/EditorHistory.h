// The history of an object level: steps that can be undone and redone any number of times.
//
// A step is collected while an operation is under way, and costs what it changes, not the size of the level.
// The order within one: first all objects that are edited in place are opened, then each is closed, then the
// other records follow, that of the selection last. See RavuEditorScreen.h.
#pragma once

#include "src/features/editor/HistorySteps.h"
#include "src/features/editor/objects/EditorHistoryChanges.h"

namespace Brastel {

class RavuEditorScreen;

class EditorHistory {
public:
    explicit EditorHistory(RavuEditorScreen& editorScreen) : editorScreen(editorScreen) {}

    void Clear();

    // Errors in their order are ArgumentErrors of the caller, and change nothing.
    void StartEditObject(const RavuObjectData& objectData);
    void EndEditObject(const RavuObjectData& objectData);
    void AddChange(EditorHistoryChange change);
    void RegisterChange(const std::string& key);

    bool HasChanges() const { return !currentData.changes.empty(); }
    // Closes what was opened, as it is now. What is no longer in the level is left out.
    void EndAllEdits();
    void DropChanges();

    bool CanUndo() const { return steps.CanUndo(); }
    bool CanRedo() const { return steps.CanRedo(); }
    // The step that was replayed, or null.
    const EditorHistoryData* Undo();
    const EditorHistoryData* Redo();
    size_t Count() const { return steps.Count(); }
    size_t Applied() const { return steps.Applied(); }  // of them

private:
    void NotePlaces();
    void NotePlace(EditorHistoryChange& change);
    void Restore(const EditorHistoryData& data, bool undo);

    RavuEditorScreen& editorScreen;
    HistorySteps<EditorHistoryData> steps;
    EditorHistoryData currentData;
    size_t openEdits = 0;                         // records of objects that aren't closed yet
    bool ending = false;                          // no further object may be opened
    std::vector<int32_t> scriptIds, variableIds;  // of the level, in their order
};

}
