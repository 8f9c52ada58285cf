// The screen on which players build levels of objects.
//
// Everything that changes the level goes through it, so that the record of the level, the running game that
// shows it and the history agree at every moment. What it can do stands in its parts, one for each idea:
//
//     selection    what is selected, and which group is entered             (ObjectSelection.h)
//     picking      objects and places that a property asks for              (ObjectPicking.h)
//     layers       their order, and which are active, hidden and locked     (ObjectLayers.h)
//     creation     templates and brushes that place objects                 (ObjectCreation.h)
//     shapes       painting and erasing free outlines                       (ShapePainter.h)
//     clipboard    cut, copy, paste, duplicate                              (ObjectClipboard.h)
//     groups       group, ungroup, delete, order, centre the pivot          (ObjectGroups.h)
//     properties   place, size, tag and properties of the selection         (ObjectProperties.h)
//     templates    the author's own templates and their pictures            (UserTemplates.h)
//     visuals      what is seen of objects only while they are edited       (EditorVisuals.h)
//     tree         keeps level and game alike as objects come, go and move  (ObjectTree.h)
//     history      the steps that can be undone                             (EditorHistory.h)
//
//     editor.selection->SelectAll();
//
// RavuEditorScreen.cpp has the life of the level, RavuEditorInput.cpp the modes, pointers and keys.
#pragma once

#include "src/features/editor/LevelEditorScreen.h"
#include "src/features/editor/objects/EditorHistoryChanges.h"
#include "src/features/editor/objects/RavuEditorUIBase.h"

namespace Brastel {

class EditorHistory;
class EditorVisuals;
class ObjectClipboard;
class ObjectCreation;
class ObjectGroups;
class ObjectLayers;
class ObjectPicking;
class ObjectProperties;
class ObjectSelection;
class ObjectTree;
class ShapePainter;
class UserTemplates;

// What a pointer does on the canvas.
DESCRIBED_ENUM(
    RavuEditorMode, CAMERA_PAN, CAMERA_ZOOM, SELECT, SELECT_LINK, SELECT_POS, ERASE, CREATE, BRUSH, MOVE)

class RavuEditorScreen final : public LevelEditorScreen {
public:
    RavuEditorScreen();
    ~RavuEditorScreen() override;

    // --- Modes
    // With `resetPrevModeOnTouchUp` only until the pointer is released.
    void ChangeMode(RavuEditorMode mode, bool resetPrevModeOnTouchUp);
    RavuEditorMode Mode{};
    bool ResetPrevModeOnTouchUp = false;
    bool GridSnapping = true;     // moves, creation, erasing and picked places keep to the cells
    int32_t PlaceSize = 1;        // of created shapes and of the eraser: 1, 3 or 5
    bool ParallaxEnabled = true;  // layers follow the camera while they are edited

    // --- Edits
    // One edit of a panel that lasts, such as a drag or typing, is best held by a SelectionEdit. Others:
    //     if (!editor.MayEdit()) return;
    //     editor.StartEditSelection();      copies of the selected objects as they are
    //     ...                               the change, in the level and in the game
    //     editor.EndEditSelection();        and as they have become
    //     editor.AddChange(...);            what else has changed
    //     editor.RegisterChange(key, true);
    // What the parts say they record by themselves needs none of it.

    // False while a gesture on the canvas, a capture or the picking of objects and places is under way: the
    // edit must not happen then. An edit that a panel has left open is ended by this.
    bool MayEdit();
    void EndOpenEdit();
    void StartEditSelection();
    void EndEditSelection();
    void AddChange(EditorHistoryChange change);
    void AddChanges(std::vector<EditorHistoryChange> changes);
    void AddSelectionChange();       // from what it was at the last UpdateSelection
    void RegisterSelectionChange();  // as a step of its own
    void RegisterChange(const std::string& key, bool save) override;
    void RegisterSettingsChange(const LevelSettings& before) override;
    bool HistoryHasChanges() const;  // since the last step
    bool CanUndo() const override;
    bool CanRedo() const override;
    void Undo() override;
    void Redo() override;

    // --- The level
    bool CheckLevel() override;
    void UpdateLevelProperties() override;
    std::shared_ptr<RavuObjectData> CopiedTerrain() const override;
    void UpdateParallax();
    void ResetParallax();
    void RepairLevel();  // drops records that the game could not build, and keeps a copy of the level

    // --- The canvas
    Vector2 GetGridOffset() const;  // of the cells in the entered group
    void ChangeToCameraPan() override { ChangeMode(RavuEditorMode::CAMERA_PAN, false); }
    void ShowEditorInfo() override;
    void HideEditorInfo() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;
    bool MayTapAgain() const;  // what was just tapped, which a double tap enters

    void Update() override;
    void LateUpdate() override;

    const std::unique_ptr<ObjectTree> tree;
    const std::unique_ptr<EditorHistory> history;
    const std::unique_ptr<EditorVisuals> visuals;
    const std::unique_ptr<ObjectSelection> selection;
    const std::unique_ptr<ObjectPicking> picking;
    const std::unique_ptr<ObjectLayers> layers;
    const std::unique_ptr<ObjectCreation> creation;
    const std::unique_ptr<ShapePainter> shapes;
    const std::unique_ptr<ObjectClipboard> clipboard;
    const std::unique_ptr<ObjectGroups> groups;
    const std::unique_ptr<ObjectProperties> properties;
    const std::unique_ptr<UserTemplates> templates;

    RavuEditorUIBase* FindUI() const;  // null where the program has no such view
    using LevelEditorScreen::ShowStep;
    using LevelEditorScreen::UpdateUI;
    void UpdateLayerPanel();

    int32_t NewLevelPerformanceTest = 0;  // 1, 2, 3: new levels hold 1,000, 10,000, 100,000 objects

    std::shared_ptr<const AudioPreset> createAudioPreset, deleteAudioPreset, moveStartAudioPreset,
        moveEndAudioPreset, selectAudioPreset;
    Ref<Object> pivotMarker, parentPivotMarker, positionMarker;
    Ref<SpriteRenderer> selectionFrame;

private:
    DESCRIBED_PRIVATELY(RavuEditorScreen)
    friend class SelectionEdit;

    EditorUIBase* UI() override { return FindUI(); }
    ScriptEditorUIBase* OpenScriptEditor() override;
    std::string& LastLevelId() override;
    std::shared_ptr<Brastel::LevelData> CreateLevelData() override;
    bool HasSelection() const override;
    void ClearSelection() override;
    void ResetState() override;
    void InitializeState() override;
    void HideMarks() override;

    void EndGestures() override;
    void PrepareToStore() override;
    void Replay(bool undo);
    void WriteLevelAsJson();

    // --- Keys and pointers (RavuEditorInput.cpp)
    void ProcessShortcuts();
    bool ProcessHistoryShortcuts();
    void ProcessShiftShortcuts();
    void ProcessControlShortcuts();
    void ProcessPlainShortcuts();

    void CountTap(Vector2 worldPos, int32_t parentObjectId);
    void StartStroke(Vector2 worldPos);
    void ContinueStroke(Vector2 worldPos);
    void PaintCell(Vector2Int cell);
    void EndStroke();
    void StartMove();
    void MoveSelection(Vector2 worldPos, Vector2 startWorldPos);
    void EndMove(Vector2 worldPos);
    void EndTap(Vector2 worldPos);
    void EndSelecting(Vector2 worldPos);
    void EndLinkSelecting(Vector2 worldPos);
    void PickPosition(Vector2 worldPos);
    void SelectionHasChanged();
    bool EnterOrLeave(int32_t& parentObjectId) const;
    void UpdatePattern();

    RavuEditorMode prevMode{};
    int32_t pointerDownObjectId = 0;  // what the press hit; 0: nothing
    int32_t multiTapCount = 0;
    double multiTapTime = 0;
    bool moveStartSoundPlayed = false;
    bool isStroke = false, isMove = false;  // a gesture that edits is under way

    // The stroke: each cell is painted once.
    Vector2 paintGridOffset;
    Vector2Int paintGridPos;
    OrderedSet<Vector2Int> paintGridPositions;

    // The edit that a panel has open.
    std::string openEditKey;
    int32_t openEdit = 0, lastEdit = 0;

    int32_t multiTapObjectId = 0;  // what the taps select, also where they just miss it
};
DESCRIBE_DERIVED(
    RavuEditorScreen, LevelEditorScreen, createAudioPreset, deleteAudioPreset, moveStartAudioPreset,
    moveEndAudioPreset, selectAudioPreset, pivotMarker, parentPivotMarker, positionMarker, selectionFrame)

// An edit of the selected objects that lasts, as one step of the history: a drag of a number, a slider,
// typing into a field.
//
//     edit.Start(editor, "editor_change_move_objects");                        // pointer down
//     if (edit.IsOpen()) editor.properties->ApplyPosX(way, true);              // each movement
//     edit.Commit();                                                          // pointer up
//
// Whatever else edits the level, undoes, or changes the selection meanwhile ends it first, with what was
// changed so far: it is no longer open then, and further movements do nothing.
class SelectionEdit {
public:
    ~SelectionEdit() { Commit(); }

    // Takes the snapshot that additive changes build on as well. False when nothing may be edited now.
    bool Start(RavuEditorScreen& screen, const std::string& key);
    bool IsOpen() const;
    void Commit();  // harmless when it isn't open

private:
    Ref<RavuEditorScreen> editor;
    int32_t number = 0;
};

}
