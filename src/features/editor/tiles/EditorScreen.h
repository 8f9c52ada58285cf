// The screen on which players build levels of tiles.
//
// Everything that changes the level goes through it, so that the level, the running game that shows it and
// the history agree at every moment. What it can do stands in its parts, one for each idea:
//
//     placing      puts tiles into level and game, and takes them out    (TilePlacing.h)
//     selection    the selected cells                                    (TileSelection.h)
//     clipboard    moving, cutting, copying and pasting                  (TileClipboard.h)
//     picking      objects and places that a property asks for           (TilePicking.h)
//     properties   offsets and properties of the selected objects        (SelectedTileProperties.h)
//     ghosts       what is seen of tiles that are dragged                (TileGhosts.h)
//
// EditorScreen.cpp has the life of the level and its history, EditorScreenInput.cpp the modes, pointers and
// keys.
#pragma once

#include "src/features/editor/HistorySteps.h"
#include "src/features/editor/LevelCopy.h"
#include "src/features/editor/LevelEditorScreen.h"
#include "src/features/editor/tiles/SelectedTileProperties.h"
#include "src/features/editor/tiles/TileClipboard.h"
#include "src/features/editor/tiles/TileGhosts.h"
#include "src/features/editor/tiles/TilePicking.h"
#include "src/features/editor/tiles/TilePlacing.h"
#include "src/features/editor/tiles/TileSelection.h"

namespace Brastel {

// What a pointer does on the canvas.
DESCRIBED_ENUM(
    EditorMode, CAMERA_PAN, CAMERA_ZOOM, SELECT, SELECT_LINK, SELECT_POS, ERASE, PLACE_TILE, MOVE_TILE,
    PASTE_TILE)

class EditorUI;

class EditorScreen final : public LevelEditorScreen {
public:
    EditorScreen();
    ~EditorScreen() override;
    static EditorScreen& Current();  // throws a MissingValueError while it isn't open

    // --- Modes
    // With `resetPrevModeOnTouchUp` only until the pointer is released.
    void ChangeMode(EditorMode mode, bool resetPrevModeOnTouchUp);
    void LeavePasteMode();  // without pasting
    EditorMode Mode{};
    bool ResetPrevModeOnTouchUp = false;

    // --- Layers: only those that are on are selected, erased, moved, copied and pasted
    bool UnderDecorationLayerActive = true, BackgroundDecorationLayerActive = true, TerrainLayerActive = true,
         FloatingZoneLayerActive = true, ForegroundDecorationLayerActive = true, ObjectLayerActive = true;
    bool IsLayerActive(size_t layer) const;  // of those in TILE_LAYERS
    // Calls with every cell that has something in an active layer, maybe more than once.
    template <class Call>
    void ForEachActiveCell(Call&& call) const {
        for (size_t layer = 0; layer < TILE_LAYERS.size(); ++layer) {
            if (!IsLayerActive(layer)) continue;
            for (const auto& [cell, data] : (*LevelData).*TILE_LAYERS[layer]) call(cell);
        }
        if (!ObjectLayerActive) return;
        for (const auto& [cell, data] : LevelData->objectTiles) call(cell);
    }

    // --- The level
    // False while the thumbnail is framed, or objects or a place are picked: nothing else happens then.
    bool MayEdit() const;
    bool CheckLevel() override;
    void UpdateTheme() override;
    void UpdateLevelProperties() override;

    // A script of the level, to be changed: a copy in its place, as the history holds on to the old one.
    GameScript* EditScript(const std::string& id);  // null unless the level has it
    LevelCopy<GameScript> ScriptClipboard;

    // --- The history
    void RegisterChange(const std::string& key, bool save) override;
    void RegisterSettingsChange(const LevelSettings& before) override;
    bool CanUndo() const override { return history.Applied() > 1; }  // the first step is the start
    bool CanRedo() const override { return history.CanRedo(); }
    void Undo() override;
    void Redo() override;

    // --- The canvas
    void ChangeToCameraPan() override { ChangeMode(EditorMode::CAMERA_PAN, false); }
    void ShowEditorInfo() override;
    void HideEditorInfo() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    // Ends a press as if the finger were lifted: before anything else happens to the level.
    void EndGestures() override;
    Vector2Int GetViewportCenter() const;  // the cell in the middle of what the panels leave free

    void Update() override;

    const std::unique_ptr<TilePlacing> placing;
    const std::unique_ptr<TileSelection> selection;
    const std::unique_ptr<TileClipboard> clipboard;
    const std::unique_ptr<TilePicking> picking;
    const std::unique_ptr<SelectedTileProperties> properties;
    Ref<TileGhosts> ghosts;

    using LevelEditorScreen::ShowStep;
    using LevelEditorScreen::UpdateUI;

    Ref<TileMap> selectionTilemap, linkSelectionTilemap;
    std::shared_ptr<const Sprite> selectionTile;  // marks a cell in them
    Ref<Object> selectPosTransform;
    std::shared_ptr<const AudioPreset> placeTileAudioPreset, deleteTileAudioPreset, moveTileStartAudioPreset,
        moveTileEndAudioPreset, selectTileAudioPreset;

private:
    DESCRIBED_PRIVATELY(EditorScreen)

    EditorUI* FindUI() const;
    EditorUIBase* UI() override;
    ScriptEditorUIBase* OpenScriptEditor() override;
    std::string& LastLevelId() override;
    std::shared_ptr<Brastel::LevelData> CreateLevelData() override { return Brastel::LevelData::NewLevel(); }
    bool HasSelection() const override { return !selection->Cells.IsEmpty(); }
    void ClearSelection() override { selection->ClearSelection(); }
    void ResetState() override;
    void InitializeState() override;
    void HideMarks() override;
    void ShowEditedGround(bool value);

    void AddStep(EditorLevelData step, bool save);
    void RestoreStep();

    void ProcessShortcuts();
    void ProcessPress();
    void ContinueStroke();
    void EndPress(Vector2 screenPos);
    bool StartMove(Vector2Int start);
    void EndSelecting(Vector2Int cell, Vector2Int start);
    Vector2Int PressedCell() const;  // where the press began
    Vector2Int PointerCell() const;

    HistorySteps<EditorLevelData> history;  // each is the level as it was after a change
    EditorMode prevMode{}, modeBeforePaste{};
    bool moveTileStartSoundPlayed = false;
    Vector2Int strokeCell;  // where a press that places or erases has come
};
DESCRIBE_DERIVED(
    EditorScreen, LevelEditorScreen, ghosts, selectionTilemap, linkSelectionTilemap, selectionTile,
    selectPosTransform, placeTileAudioPreset, deleteTileAudioPreset, moveTileStartAudioPreset,
    moveTileEndAudioPreset, selectTileAudioPreset)

}
