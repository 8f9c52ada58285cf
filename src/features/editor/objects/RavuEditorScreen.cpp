/*
 * Carries a level through its life in the editor and turns edits into history steps. ResetState
 * and InitializeState bring the running game and the editor's own state in line with the level's
 * record, and do less when that level is already shown. Edits pass MayEdit, gather as pending
 * changes and become one step in RegisterChange, which can also save and refreshes the views. Undo
 * and redo share one path that saves without adding a step. A SelectionEdit holds a lasting edit
 * by a number matched against the screen's openEdit, so that anything else that edits can end it.
 */
#include "src/features/editor/objects/RavuEditorScreen.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "src/client/local/LocalData.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/editor/objects/EditorHistory.h"
#include "src/features/editor/objects/EditorVisuals.h"
#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/features/editor/objects/ObjectCreation.h"
#include "src/features/editor/objects/ObjectGroups.h"
#include "src/features/editor/objects/ObjectLayers.h"
#include "src/features/editor/objects/ObjectPicking.h"
#include "src/features/editor/objects/ObjectProperties.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/ShapePainter.h"
#include "src/features/editor/objects/UserTemplates.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/objects/RavuLayerRef.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/graphics/Parallax.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/files/LevelJson.h"

namespace Brastel {

REGISTER_COMPONENT(RavuEditorScreen)

RavuEditorScreen::RavuEditorScreen()
    : tree(std::make_unique<ObjectTree>(*this)),
      history(std::make_unique<EditorHistory>(*this)),
      visuals(std::make_unique<EditorVisuals>(*this)),
      selection(std::make_unique<ObjectSelection>(*this)),
      picking(std::make_unique<ObjectPicking>(*this)),
      layers(std::make_unique<ObjectLayers>(*this)),
      creation(std::make_unique<ObjectCreation>(*this)),
      shapes(std::make_unique<ShapePainter>(*this)),
      clipboard(std::make_unique<ObjectClipboard>(*this)),
      groups(std::make_unique<ObjectGroups>(*this)),
      properties(std::make_unique<ObjectProperties>(*this)),
      templates(std::make_unique<UserTemplates>(*this)) {}

// Defined here because the header only declares the classes of the parts, and unique_ptr needs
// them complete to delete them.
RavuEditorScreen::~RavuEditorScreen() = default;

// --- The level --------------------------------------------------------------------------------------------

std::string& RavuEditorScreen::LastLevelId() { return LocalData::Instance().lastRavuEditorLocalLevelId; }

std::shared_ptr<Brastel::LevelData> RavuEditorScreen::CreateLevelData() {
    static constexpr int32_t COUNTS[] = {1000, 10000, 100000};
    // The test number counts from 1 and the array from 0: 2 gives COUNTS[1], 10,000 objects. Any
    // number outside 1 to 3 gives an ordinary new level.
    if (NewLevelPerformanceTest < 1 || NewLevelPerformanceTest > 3) return Brastel::LevelData::NewRavuLevel();
    return Brastel::LevelData::NewRavuPerformanceTestLevel(COUNTS[NewLevelPerformanceTest - 1], true, 0.75f);
}

void RavuEditorScreen::ResetState() {
    // When the level is already shown, the running game and the steps that can be undone are kept,
    // and only the state of the editor starts afresh.
    if (!ShowsLevel()) {
        gameRenderer->Shutdown();
        game->Shutdown();
        ObjectTree::Mend(*LevelData);
        history->Clear();
    }
    history->DropChanges();
    // Any SelectionEdit still held stops being open, without a step. lastEdit is not reset, so an
    // old number can't match an edit started later.
    openEdit = 0;
    selection->Reset();
    picking->Reset();
    creation->ActivePrefab = nullptr;
    creation->ActiveUserPrefab = nullptr;
    templates->ForgetPictures();
    Mode = prevMode = RavuEditorMode::CAMERA_PAN;
    ResetPrevModeOnTouchUp = false;
    canvas->ForgetPointers();
    pointerDownObjectId = multiTapCount = 0;
    canvas->HideTrajectory();
    UpdateUI();
    UpdateScriptEditor();
}

void RavuEditorScreen::InitializeState() {
    // Must agree with the same test in ResetState: a game that was shut down there is built in
    // full here, and one that was kept is only partly initialized.
    if (ShowsLevel()) {
        game->InitializePartial();
    } else {
        game->Initialize(LevelData);
        gameRenderer->Initialize();
        creation->CurrentBrush = RavuBrush::NewBrush();
    }
    ShowEditorInfo();
    UpdateTheme();
    UpdateParallax();
    const RavuObjectRef* start = game->GetRavuObjectWithPrefabType(RavuPrefabType::SPAWN);
    const Vector2 place = start && start->transform ? start->transform->Position().XY() : Vector2();
    // The view starts at the spawn object; null stands for a level without one. The markers come
    // after it, since layers may shift with the camera.
    PlaceView(start && start->transform ? &place : nullptr);
    selection->UpdateMarkers();
    UpdateUI();
}

// Parallax is turned on for every layer that has it, but ParallaxEnabled keeps the author's choice
// for the next UpdateParallax.
void RavuEditorScreen::HideMarks() {
    ResetParallax();
    for (const Ref<Object>& marker : {pivotMarker, parentPivotMarker, positionMarker})
        marker->SetActive(false);
    selectionFrame->object->SetActive(false);
    templates->ForgetPictures();
}

// The records stand in the file as in the level, whatever was deleted and brought back meanwhile.
void RavuEditorScreen::PrepareToStore() { tree->ArrangeRecords(); }

// Looks for the spawn object in the running game, so a record that the game could not build
// doesn't count.
bool RavuEditorScreen::CheckLevel() {
    if (!LevelEditorScreen::CheckLevel()) return false;
    const RavuObjectRef* start = game->GetRavuObjectWithPrefabType(RavuPrefabType::SPAWN);
    if (start && start->transform) return true;
    ShowToast("start_required");
    return false;
}

void RavuEditorScreen::UpdateLevelProperties() {
    game->UpdateLevelProperties(*LevelData);
    ShowEditorInfo();
}

std::shared_ptr<RavuObjectData> RavuEditorScreen::CopiedTerrain() const {
    // Just one copied object qualifies; a group copied with its children is more than one record.
    // The result is the clipboard's own record and not a copy, so changing it would change what is
    // pasted.
    const auto& copied = clipboard->Clipboard;
    if (!copied || copied->objectDatas.size() != 1) return nullptr;
    const auto& object = copied->objectDatas.front();
    const RavuPrefab* prefab = GetLevelCatalogue().FindRavuPrefab(object->prefabId);
    return prefab && prefab->info->type == RavuPrefabType::TERRAIN ? object : nullptr;
}

void RavuEditorScreen::UpdateParallax() {
    for (const auto& [id, layer] : game->ravuLayers) {
        if (layer->parallax) layer->parallax->SetEnabled(ParallaxEnabled);
    }
    // Switching parallax can shift the layers, and the markers have to follow the objects on them.
    selection->UpdateMarkers();
}

void RavuEditorScreen::ResetParallax() {
    for (const auto& [id, layer] : game->ravuLayers) {
        if (layer->parallax) layer->parallax->SetEnabled(true);
    }
}

void RavuEditorScreen::RepairLevel() {
    // Written out before anything is removed, so the dump still holds the dropped records. It goes
    // to disk only if something was dropped.
    const std::string before = LevelJson::Write(*LevelData);
    bool isRepaired = false;
    for (const auto& [id, object] : LevelData->objects) {
        if (tree->FindRunning(id)) continue;
        Log::Error(
            "object without object ref id=" + std::to_string(id) +
            " prefab=" + std::to_string(object->prefabId));
        LevelData->objects.Remove(id);
        isRepaired = true;
    }
    if (!isRepaired) return;
    ObjectTree::Mend(*LevelData);
    Files::Write(Folders::Dumps() + "/level-before-repair.json", before);
}

// Logs the counts of the record next to those of the running game, so that a difference between
// the two shows at once.
void RavuEditorScreen::WriteLevelAsJson() {
    Log::Info(
        "object count=" + std::to_string(LevelData->objects.Count()) +
        " game object count=" + std::to_string(game->ravuObjects.Count()) +
        "\nlayer count=" + std::to_string(LevelData->layers.size()) +
        " game layer count=" + std::to_string(game->ravuLayers.Count()));
    const std::string json = LevelJson::Write(*LevelData);
    Log::Info(json);
    Files::Write(Folders::Dumps() + "/level.json", json);
}

// --- Edits ------------------------------------------------------------------------------------------------

bool RavuEditorScreen::MayEdit() {
    const RavuEditorUIBase* ui = FindUI();
    const bool isCaptured = ui && (ui->ThumbnailSelection || ui->PatternSelection);
    if (!LevelData || !ShowsLevel() || isStroke || isMove || isCaptured || picking->IsOn()) return false;
    EndOpenEdit();
    return true;
}

void RavuEditorScreen::EndOpenEdit() {
    // The key has to be chosen before openEdit is cleared. Changes left pending without a
    // SelectionEdit get the general key.
    const std::string key = openEdit == 0 ? "editor_change_edit_object_properties" : openEditKey;
    openEdit = 0;
    history->EndAllEdits();
    // A panel that was touched but changed nothing leaves no step and causes no save.
    if (history->HasChanges()) RegisterChange(key, true);
}

void RavuEditorScreen::StartEditSelection() {
    // Selected ids without a record are passed over. The copies stay open until EndAllEdits
    // compares or completes them, so every start needs an end.
    for (int32_t id : selection->Selection) {
        if (const auto object = tree->Find(id)) history->StartEditObject(*object);
    }
}

void RavuEditorScreen::EndEditSelection() { history->EndAllEdits(); }

void RavuEditorScreen::AddChange(EditorHistoryChange change) { history->AddChange(std::move(change)); }

void RavuEditorScreen::AddChanges(std::vector<EditorHistoryChange> changes) {
    for (EditorHistoryChange& change : changes) AddChange(std::move(change));
}

// Call it after changing the selection and before UpdateSelection. The other way round, the
// previous and the current selection would be the same and undo would restore nothing.
void RavuEditorScreen::AddSelectionChange() {
    AddChange(ChangeSelectionEditorHistoryChange{
        selection->PrevSelection(), selection->PrevActiveObjectId(), selection->Selection,
        selection->ActiveObjectId});
}

// Doesn't save, since only the selection has changed. Register pending edits of the level first,
// or they would end up in this step.
void RavuEditorScreen::RegisterSelectionChange() {
    AddSelectionChange();
    RegisterChange("editor_change_change_selection", false);
}

void RavuEditorScreen::RegisterChange(const std::string& key, bool save) {
    // Only reported; the rest still runs, so the level is saved and the views refreshed even then.
    if (!history->HasChanges()) {
        Log::Error("registering change with key " + key + " with no pending changes");
    }
    history->RegisterChange(key);
    if (save) SaveLevel(true);
    // After the history has taken the step, so that the undo and redo buttons show the new state.
    // An open script editor has buttons of its own.
    UpdateUI();
    if (ScriptEditorUIBase* scripts = OpenScriptEditor()) scripts->UpdateUndoRedoButtons();
}

void RavuEditorScreen::RegisterSettingsChange(const LevelSettings& before) {
    EndGestures();  // of another finger: they are a step of their own
    // The caller has already applied the new settings: the old ones come in as an argument, and
    // the new ones are read from the level here.
    AddChange(EditLevelPropertiesEditorHistoryChange{before, LevelSettings(*LocalLevel, *LevelData)});
    RegisterChange("editor_change_edit_level_settings", true);
}

bool RavuEditorScreen::HistoryHasChanges() const { return history->HasChanges(); }
bool RavuEditorScreen::CanUndo() const { return history->CanUndo(); }
bool RavuEditorScreen::CanRedo() const { return history->CanRedo(); }

void RavuEditorScreen::Undo() { Replay(true); }
void RavuEditorScreen::Redo() { Replay(false); }

void RavuEditorScreen::Replay(bool undo) {
    // Refused during any press, also one that only pans. MayEdit first turns an open panel edit
    // into a step, so an undo while a value is being typed takes back that typing and not the step
    // before it.
    if (canvas->IsPressed() || !MayEdit()) return;
    const EditorHistoryData* step = undo ? history->Undo() : history->Redo();
    if (!step) return;
    ShowHistoryStep(undo ? "undo" : "redo", step->key);
    SaveLevel(true);
    // The step may have changed the selection or the selected objects. This also makes the result
    // the previous selection for the next AddSelectionChange.
    selection->UpdateSelection();
    UpdateScriptEditor();
}

bool SelectionEdit::Start(RavuEditorScreen& screen, const std::string& key) {
    // Ends this object's former edit first; MayEdit then ends one that another SelectionEdit
    // holds. openEditKey may be overwritten only after both, because EndOpenEdit names the old
    // step by it.
    Commit();
    if (!screen.MayEdit() || screen.selection->Selection.IsEmpty()) return false;
    editor = &screen;
    screen.StartEditSelection();
    screen.properties->UpdateTransformStartData();
    screen.openEditKey = key;
    // Each edit gets a fresh number. If one panel holds 1 and another starts, openEdit becomes 2,
    // and the first finds itself closed without being told.
    number = screen.openEdit = ++screen.lastEdit;
    return true;
}

// The test for 0 matters: after Commit the number is 0, and so is openEdit when nothing is open,
// so the two would match.
bool SelectionEdit::IsOpen() const { return editor && number != 0 && editor->openEdit == number; }

void SelectionEdit::Commit() {
    // If something else has ended this edit, only the number is cleared; ending regardless would
    // cut off an edit that another panel has started since.
    if (IsOpen()) editor->EndOpenEdit();
    number = 0;
}

// --- What lies over it ------------------------------------------------------------------------------------

RavuEditorUIBase* RavuEditorScreen::FindUI() const {
    return Dialogs::Exists(RavuEditorUIBase::VIEW) ? &Dialogs::Get<RavuEditorUIBase>() : nullptr;
}

// Finds the script editor only while it is open, whereas FindUI returns the editor's view wherever
// it exists.
ScriptEditorUIBase* RavuEditorScreen::OpenScriptEditor() {
    return Dialogs::FindOpen<RavuScriptEditorUIBase>();
}

void RavuEditorScreen::UpdateLayerPanel() {
    if (RavuEditorUIBase* ui = FindUI()) ui->UpdateLayerPanel();
}

void RavuEditorScreen::ShowEditorInfo() {
    visuals->ShowEditorInfo();
    selection->ShowMarks(true);
}

void RavuEditorScreen::HideEditorInfo() {
    visuals->HideEditorInfo();
    selection->ShowMarks(false);
}

bool RavuEditorScreen::HasSelection() const { return !selection->Selection.IsEmpty(); }
void RavuEditorScreen::ClearSelection() { selection->ClearSelection(); }

}
