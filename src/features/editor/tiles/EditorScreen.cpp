/*
 * Sets up and clears the level being edited, and records each change as a step that undo and redo
 * can restore. A change goes into the level first and is recorded afterwards: RegisterChange
 * builds the step from the level, the selected cells and the step before it. Undo and Redo move
 * through the history and end in RestoreStep, which writes the step that is now applied back into
 * the level and brings game, theme, selection and script editor in line. InitializeState records
 * the first step, on which the later ones rest.
 */
#include "src/features/editor/tiles/EditorScreen.h"

#include "src/client/local/LocalData.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/tiles/EditorUI.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/graphics/BackWall.h"
#include "src/shared/graphics/EditedGround.h"
#include "src/shared/graphics/TileGround.h"

namespace Brastel {

REGISTER_COMPONENT(EditorScreen)

EditorScreen::EditorScreen()
    : placing(std::make_unique<TilePlacing>(*this)),
      selection(std::make_unique<TileSelection>(*this)),
      clipboard(std::make_unique<TileClipboard>(*this)),
      picking(std::make_unique<TilePicking>(*this)),
      properties(std::make_unique<SelectedTileProperties>(*this)) {}

EditorScreen::~EditorScreen() = default;

EditorScreen& EditorScreen::Current() {
    // The cast also fails for an open level editor of another kind, so that case ends in the throw
    // as well.
    if (auto* editor = dynamic_cast<EditorScreen*>(FindOpen())) return *editor;
    throw MissingValueError("the tile editor isn't open");
}

EditorUI* EditorScreen::FindUI() const {
    return Dialogs::Exists(EditorUI::VIEW) ? &Dialogs::Get<EditorUI>() : nullptr;
}
EditorUIBase* EditorScreen::UI() { return FindUI(); }
ScriptEditorUIBase* EditorScreen::OpenScriptEditor() { return Dialogs::FindOpen<GameScriptUIBase>(); }
std::string& EditorScreen::LastLevelId() { return LocalData::Instance().lastEditorLocalLevelId; }

bool EditorScreen::IsLayerActive(size_t layer) const {
    // Must keep the order of TILE_LAYERS, whose index ForEachActiveCell passes in. Objects have no
    // entry, as their flag is asked for separately.
    const bool active[] = {
        UnderDecorationLayerActive, BackgroundDecorationLayerActive, TerrainLayerActive,
        FloatingZoneLayerActive, ForegroundDecorationLayerActive};
    return active[layer];
}

Vector2Int EditorScreen::GetViewportCenter() const {
    const Vector2 screenPos = Rectangle::Of(*FindUI()->viewportCenterTransform)->OnScreen().Center();
    return EditorCanvas::GetGridPos(canvas->GetWorldPos(screenPos));
}

// --- The level --------------------------------------------------------------------------------------------

void EditorScreen::ResetState() {
    // A level that stays shown keeps its running game and its history, and only modes, gestures
    // and selection start afresh. InitializeState asks the same question to choose between a
    // partial and a full start.
    if (!ShowsLevel()) {
        gameRenderer->Shutdown();
        game->Shutdown();
        history.Clear();
    }
    // Set directly, as ChangeMode would refresh the UI and keep the old mode as the previous one.
    Mode = prevMode = EditorMode::CAMERA_PAN;
    ResetPrevModeOnTouchUp = false;
    placing->ActiveTile = nullptr;
    placing->EndPress();
    canvas->ForgetPointers();
    canvas->HideTrajectory();
    picking->Reset();
    ghosts->ClearDragSelection();
    selection->ClearSelectionInternal();
    UpdateScriptEditor();
}

void EditorScreen::InitializeState() {
    // Gives the history its starting point, which later steps are built upon and which undo never
    // takes back. Nothing has changed yet, so it isn't saved.
    if (history.Count() == 0) RegisterChange("editor_change_initial_state", false);
    if (ShowsLevel()) {
        game->InitializePartial();
    } else {
        game->Initialize(LevelData);
        gameRenderer->Initialize();
    }
    ShowEditedGround(true);
    ShowEditorInfo();
    UpdateTheme();

    const auto* character = game->GetEntityWithType<CharacterEntity>();
    if (character) DressCharacter(gameRenderer->GetEntityView(*character));
    // Without a character there is no position to start from, and null is passed instead.
    PlaceView(character ? &character->pos : nullptr);
    UpdateUI();
}

void EditorScreen::ShowEditorInfo() {
    gameRenderer->ShowEditorInfo();
    selectionTilemap->object->SetActive(true);
}

void EditorScreen::HideEditorInfo() {
    gameRenderer->HideEditorInfo();
    selectionTilemap->object->SetActive(false);
}

// In place of the ground that games show, which is made as a whole.
void EditorScreen::ShowEditedGround(bool value) {
    for (const Ref<TileMap>& map : {game->terrainTilemap, game->iceTilemap, game->floatingZoneTilemap}) {
        map->SetEnabled(value);
        // The opposite of the map itself, so that the edited tiles and the ground made from them
        // aren't drawn over each other. Not each map needs to have a ground or a wall.
        if (auto* ground = map->object->Get<TileGround>()) ground->SetEnabled(!value);
        if (auto* wall = map->object->Get<BackWall>()) wall->SetEnabled(!value);
    }
}

void EditorScreen::HideMarks() {
    ShowEditedGround(false);
    // Emptied directly, so the history gets no step for it.
    selection->Cells.Clear();
    selectionTilemap->ClearTiles();
    ghosts->ClearDragSelection();
    picking->Reset();
}

bool EditorScreen::MayEdit() const {
    const EditorUI* ui = FindUI();
    return LevelData && !picking->IsOn() && !(ui && ui->ThumbnailSelection);
}

bool EditorScreen::CheckLevel() {
    // The base's check comes first, so the toast about the character only appears when nothing
    // else stopped the level.
    if (!LevelEditorScreen::CheckLevel()) return false;
    if (game->GetEntityWithType<CharacterEntity>()) return true;
    ShowToast("character_required");
    return false;
}

void EditorScreen::UpdateTheme() {
    LevelEditorScreen::UpdateTheme();
    ghosts->SetTerrainColor(LevelData->GetTerrainColor());
    if (auto* ground = dynamic_cast<EditedGround*>(game->terrainTilemap.Get())) {
        ground->SetBorderColor(LevelData->GetTerrainBorderColor());
    }
}

void EditorScreen::UpdateLevelProperties() {
    game->UpdateLevelProperties(*LevelData);
    gameRenderer->ShowEditorInfo();
}

GameScript* EditorScreen::EditScript(const std::string& id) {
    std::shared_ptr<GameScript>* script = LevelData->scripts.Find(id);
    if (!script) return nullptr;
    *script = std::make_shared<GameScript>(**script);
    // Points into the fresh copy. A pointer from an earlier call still leads to the older script,
    // so changes made through that one wouldn't reach the level.
    return script->get();
}

// --- The history ------------------------------------------------------------------------------------------

void EditorScreen::RegisterChange(const std::string& key, bool save) {
    static const EditorLevelData NOTHING;
    // The step that the level now shows is at Applied() - 1: with three steps of which one is
    // undone, Applied() is 2 and the new step builds on step 1. Before the first step an empty one
    // stands in, static so that the reference stays valid.
    const EditorLevelData& last = history.Applied() > 0 ? history[history.Applied() - 1] : NOTHING;
    EditorLevelData step(*LevelData, selection->Cells, last);
    step.key = key;
    AddStep(std::move(step), save);
}

void EditorScreen::RegisterSettingsChange(const LevelSettings& before) {
    // Needs a step to build on, which InitializeState has recorded by then.
    EditorLevelData step(*LevelData, selection->Cells, history[history.Applied() - 1]);
    step.key = "editor_change_edit_level_settings";
    // Holds the settings from both sides of the change, so that Undo can return to `before` and
    // Redo to `after`. LocalLevel and LevelData must already have the new values when this is
    // called.
    step.settingsChange = std::make_shared<const EditorLevelData::SettingsChange>(
        EditorLevelData::SettingsChange{before, LevelSettings(*LocalLevel, *LevelData)});
    AddStep(std::move(step), true);
}

void EditorScreen::AddStep(EditorLevelData step, bool save) {
    history.Add(std::move(step));
    if (save) SaveLevel(true);
    // After the step is added, since the undo and redo buttons depend on the history. The script
    // editor has buttons of its own for them.
    UpdateUI();
    if (auto* scripts = OpenScriptEditor()) scripts->UpdateUndoRedoButtons();
}

void EditorScreen::Undo() {
    if (!CanUndo()) return;
    // This is the step that is taken back, which gives the name to show and the settings to
    // reverse. The level itself comes from the step before: with steps 0, 1 and 2 applied, this
    // returns step 2 and RestoreStep reads step 1.
    const EditorLevelData& undone = history.Undo();
    ShowHistoryStep("undo", undone.key);
    if (const auto& change = undone.settingsChange) {
        change->before.RestoreLocalLevel(change->after, *LocalLevel);
    }
    RestoreStep();
}

void EditorScreen::Redo() {
    if (!CanRedo()) return;
    const EditorLevelData& redone = history.Redo();
    ShowHistoryStep("redo", redone.key);
    if (const auto& change = redone.settingsChange) {
        change->after.RestoreLocalLevel(change->before, *LocalLevel);
    }
    RestoreStep();
}

void EditorScreen::RestoreStep() {
    // Restores level and selected cells first and yields what differs, so that only those changes
    // have to be shown in the game. What follows reads the restored level and must come after it.
    const auto changes = history[history.Applied() - 1].Restore(*LevelData, selection->Cells);
    placing->ShowChanges(changes);
    SaveLevel(true);
    UpdateTheme();
    UpdateLevelProperties();
    selection->UpdateSelection();
    UpdateScriptEditor();
}

}
