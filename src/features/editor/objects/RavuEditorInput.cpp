// What pointers and keys do in the object editor.
//
// A press is one of these, by the mode in which it begins: it looks around, selects, paints a stroke, or
// moves what is selected. Strokes and moves are one step of the history each; nothing else edits the level
// before they end.
#include <algorithm>
#include <cmath>

#include "engine/debug/LogConsole.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"
#include "src/client/ui/UIUtils.h"
#include "src/features/editor/objects/EditorHistory.h"
#include "src/features/editor/objects/ObjectClipboard.h"
#include "src/features/editor/objects/ObjectCreation.h"
#include "src/features/editor/objects/ObjectGroups.h"
#include "src/features/editor/objects/ObjectPicking.h"
#include "src/features/editor/objects/ObjectProperties.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/features/editor/objects/ShapePainter.h"

namespace Brastel {

using enum RavuEditorMode;

namespace {

// Longest gap between two presses of one series, measured on GetClock().realTime. CountTap and
// MayTapAgain share it, so the wait for a second tap lasts as long as that tap can still count.
constexpr float MULTI_TAP_DELAY = 0.3f;

}

// The mode being left is kept in prevMode, which OnPointerUp goes back to when the change was only
// for the length of a press. Each call sets that flag anew, so a plain change also cancels a
// return that was pending.
void RavuEditorScreen::ChangeMode(RavuEditorMode mode, bool resetPrevModeOnTouchUp) {
    if (isStroke || isMove) {  // a second finger has chosen it; the first one is done
        // EndMove calls ChangeMode(SELECT) itself. It clears isMove first, so that inner call does
        // not come back here, and the outer call then finds SELECT as the mode to remember instead
        // of MOVE.
        if (isMove) EndMove(canvas->GetWorldPos(canvas->PointerPos()));
        // Must run while Mode is still that of the stroke, because EndStroke names the history
        // step by it.
        EndStroke();
        canvas->ForgetPointers();
    }
    canvas->HideSelectionBox();
    Log::Info("set mode to " + std::string(EnumName(mode)));
    ResetPrevModeOnTouchUp = resetPrevModeOnTouchUp;
    prevMode = Mode;
    Mode = mode;
    UpdateUI();
}

// Zero when no group is entered or the group has no such property.
Vector2 RavuEditorScreen::GetGridOffset() const {
    const auto group = tree->Find(selection->ActiveObjectId);
    return group ? group->GetVectorProperty(RavuPrefabPropertyId::GRID_OFFSET, {}) : Vector2();
}

// --- Pointers ---------------------------------------------------------------------------------------------

void RavuEditorScreen::OnPointerDown(const PointerEvent& event) {
    switch (canvas->Press(event, Mode == CAMERA_PAN)) {
        case EditorCanvas::PressKind::IGNORED:
            return;
        case EditorCanvas::PressKind::PINCH:
            return ChangeMode(CAMERA_ZOOM, false);
        case EditorCanvas::PressKind::PRIMARY:
            break;
    }
    // Asked at every primary press, also one that only looks around: MayEdit closes an edit that a
    // panel left open, so its changes become a step before this gesture adds any.
    const bool mayEdit = MayEdit();
    // The middle button pans and the right one erases just while held. From SELECT, a right press
    // makes prevMode SELECT and Mode ERASE, and the release restores SELECT. If the mode is ERASE
    // already, the press is an ordinary stroke with nothing to restore.
    if (event.pointer == PointerEvent::MOUSE_MIDDLE && Mode != CAMERA_PAN && Mode != CAMERA_ZOOM) {
        ChangeMode(CAMERA_PAN, true);
    } else if (
        event.pointer == PointerEvent::MOUSE_RIGHT && mayEdit && Mode != ERASE && Mode != CAMERA_ZOOM) {
        ChangeMode(ERASE, true);
    }
    const Vector2 worldPos = canvas->GetWorldPos(event.position);
    // Cleared for modes that don't count taps, or a later drag in SELECT could move what an
    // earlier press had hit.
    pointerDownObjectId = 0;
    switch (Mode) {
        case SELECT:
            return CountTap(worldPos, selection->ActiveObjectId);
        case SELECT_LINK:
            return CountTap(worldPos, picking->SelectLinkActiveObjectId);
        case ERASE:
        case CREATE:
        case BRUSH:
            // When editing is refused, isStroke stays false, and that alone keeps Update and
            // OnPointerUp from painting.
            if (mayEdit) StartStroke(worldPos);
            return;
        default:
            return;
    }
}

void RavuEditorScreen::OnDrag(const PointerEvent& event) {
    if (!canvas->IsValidPointer(event)) return;
    canvas->Drag(event);
    if (Mode == CAMERA_ZOOM) canvas->Pinch();
    if (Mode == CAMERA_PAN && canvas->IsPrimary(event)) canvas->Pan(event);
    // A successful StartMove changes the mode to MOVE, so later drag events pass this line by. If
    // it refuses, the mode stays SELECT and the next drag event asks again.
    if (Mode == SELECT && pointerDownObjectId != 0) StartMove();
}

void RavuEditorScreen::OnPointerUp(const PointerEvent& event) {
    if (!canvas->IsValidPointer(event)) return;
    // Read before Release and used after it, when the canvas may no longer know the pointer.
    const bool isPrimary = canvas->IsPrimary(event);
    const Vector2 worldPos = canvas->GetWorldPos(event.position);
    switch (Mode) {
        case CAMERA_PAN:
            EndTap(worldPos);
            break;
        case CAMERA_ZOOM:
            if (!canvas->IsPinched()) ChangeMode(CAMERA_PAN, false);
            UpdatePattern();
            break;
        case SELECT:
            EndSelecting(worldPos);
            break;
        case SELECT_LINK:
            EndLinkSelecting(worldPos);
            break;
        case SELECT_POS:
            PickPosition(worldPos);
            break;
        case ERASE:
        case CREATE:
        case BRUSH:
            // The pointer may have moved since the last Update, so the stroke is brought up to its
            // final place before it ends. A stroke that was already ended by a mode change is not
            // continued.
            if (isStroke) ContinueStroke(canvas->GetWorldPos(canvas->PointerPos()));
            EndStroke();
            break;
        case MOVE:
            EndMove(worldPos);
            break;
    }
    // Comes after the switch, because EndSelecting and EndLinkSelecting still need the count. With
    // the count at 0, the next press starts a new series and MayTapAgain is false.
    if (canvas->IsDragged()) multiTapCount = 0;  // that wasn't a tap
    canvas->Release(event);
    // Last, so that the gesture has been finished and named under its own mode. A finished move
    // has already cleared the flag through ChangeMode(SELECT).
    if (isPrimary && ResetPrevModeOnTouchUp) ChangeMode(prevMode, false);
}

void RavuEditorScreen::OnScroll(const PointerEvent& event) {
    canvas->Scroll(event);
    UpdatePattern();
}

void RavuEditorScreen::UpdatePattern() {
    RavuEditorUIBase* ui = FindUI();
    if (ui && ui->PatternSelection) ui->UpdatePattern();
}

// Strokes and moves advance here once a frame, not in OnDrag: near the border the camera may move
// under a pointer that stands still, and the painted or moved place must follow.
void RavuEditorScreen::Update() {
    if (!IsOpen() || !LevelData || !ShowsLevel()) return;
    ProcessShortcuts();
    if (!canvas->IsPressed()) return;
    const Vector2 worldPos = canvas->GetWorldPos(canvas->PointerPos());
    const Vector2 startWorldPos = canvas->GetWorldPos(canvas->PointerStartPos());
    switch (Mode) {
        case SELECT:
        case SELECT_LINK:
            canvas->ProcessCameraBorderDrag();
            canvas->ShowSelectionBox(startWorldPos, worldPos);
            break;
        case ERASE:
        case CREATE:
        case BRUSH:
            // A press in a painting mode need not be a stroke: editing may have been refused or no
            // parent found.
            if (!isStroke) break;
            canvas->ProcessCameraBorderDrag();
            ContinueStroke(worldPos);
            break;
        case MOVE:
            canvas->ProcessCameraBorderDrag();
            MoveSelection(worldPos, startWorldPos);
            // The exchange lets the sound play once for each move, in the first frame that carries
            // it out.
            if (!std::exchange(moveStartSoundPlayed, true)) Audio::PlaySound(moveStartAudioPreset);
            break;
        default:
            break;
    }
}

void RavuEditorScreen::LateUpdate() {
    if (!IsOpen() || !LevelData || !ShowsLevel()) return;
    tree->ApplyOrder();
    selection->UpdateMarkers();  // layers may follow the camera
    const float scale = canvas->ZoomFactor();
    for (const Ref<Object>& marker : {pivotMarker, parentPivotMarker, positionMarker}) {
        marker->SetLocalScale(Vector2(scale, scale));  // as large on the screen at any zoom
    }
}

// What is under way ends as if the pointer had been released.
void RavuEditorScreen::EndGestures() {
    // A level that isn't shown gets no steps, but the pointers are forgotten in either case.
    // EndMove needs the pointer's place, so forgetting comes last.
    if (LevelData && ShowsLevel()) {
        if (isMove) EndMove(canvas->GetWorldPos(canvas->PointerPos()));
        if (isStroke) EndStroke();
        picking->Reset();
        EndOpenEdit();
        // LateUpdate does this each frame; here it is done at once, so that the caller doesn't go
        // on with an order still waiting to be applied.
        tree->ApplyOrder();
    }
    canvas->HideSelectionBox();
    canvas->ForgetPointers();
}

// --- Strokes ----------------------------------------------------------------------------------------------

void RavuEditorScreen::StartStroke(Vector2 worldPos) {
    const auto parent = tree->RequireActiveParent();
    const Object* space = parent ? tree->TransformOf(*parent) : nullptr;
    if (!space) return;
    // Clearing the selection is a step of its own, registered before the stroke adds changes.
    // Undoing the stroke therefore leaves the selection empty, and a second undo brings it back.
    if (!selection->Selection.IsEmpty()) {
        selection->Selection.Clear();
        RegisterSelectionChange();
        selection->UpdateSelection();
    }
    isStroke = true;
    const Vector2 localPos = ObjectTree::ToLocal(*space, worldPos);
    // Brushes follow the pointer freely and use none of the cell fields below; ContinueStroke
    // branches off at the same point.
    if (Mode == BRUSH) return creation->StartBrush(localPos);

    // Without snapping, the cells of this stroke lie around its first touch.
    const Vector2Int touched = EditorCanvas::GetGridPos(localPos);
    // The offset is added to a place to find its cell and subtracted to get from a cell to its
    // place. Say tiles are 1 wide with corners at whole numbers: a touch at (3.2, 5.9) lies in
    // cell (3, 5), whose centre is (3.5, 5.5), so the offset is (0.3, -0.4). PaintCell takes it
    // off again and places the first object exactly at (3.2, 5.9), with the others whole tiles
    // away.
    paintGridOffset = GridSnapping ? GetGridOffset()
                                   : EditorCanvas::GetCellCorner(touched) + Game::TILE_SIZE * 0.5f - localPos;
    paintGridPositions.Clear();
    paintGridPos = EditorCanvas::GetGridPos(localPos + paintGridOffset);
    // Painted at the press, so a tap without any movement still places or erases once.
    PaintCell(paintGridPos);
}

void RavuEditorScreen::ContinueStroke(Vector2 worldPos) {
    const auto parent = tree->FindActiveParent();
    const Object* space = parent ? tree->TransformOf(*parent) : nullptr;
    if (!space) return;
    const Vector2 localPos = ObjectTree::ToLocal(*space, worldPos);
    if (Mode == BRUSH) return creation->ProcessBrushMovement(localPos);
    const Vector2Int cell = EditorCanvas::GetGridPos(localPos + paintGridOffset);
    // A fast pointer can cross several cells between two frames, so those between the last cell
    // and this one are painted too. The exchange makes this cell the start of the next stretch. A
    // cell that turns up in two stretches is dropped by PaintCell.
    for (Vector2Int passed : EditorCanvas::GetCellsBetween(std::exchange(paintGridPos, cell), cell))
        PaintCell(passed);
}

void RavuEditorScreen::PaintCell(Vector2Int cell) {
    // Add fails for a cell that this stroke has already painted, so lingering or crossing back
    // doesn't stack objects.
    if (!paintGridPositions.Add(cell)) return;
    const Vector2 place = EditorCanvas::GetCellCorner(cell) + Game::TILE_SIZE * 0.5f - paintGridOffset;
    if (Mode == ERASE) {
        shapes->Erase(place);
    } else {
        creation->Create(place);
    }
}

void RavuEditorScreen::EndStroke() {
    // Clearing the flag first makes a second call harmless. A stroke that changed nothing, such as
    // erasing where nothing lies, leaves no step and saves nothing.
    if (!std::exchange(isStroke, false) || !HistoryHasChanges()) return;
    RegisterChange(Mode == ERASE ? "editor_change_erase_objects" : "editor_change_place_objects", true);
}

// --- Moving -----------------------------------------------------------------------------------------------

void RavuEditorScreen::StartMove() {
    if (!tree->Find(pointerDownObjectId)) return;  // deleted meanwhile
    const bool isSelected = selection->Selection.Has(pointerDownObjectId);
    if (!isSelected && selection->IsSelectAdditive()) return;  // it draws a box
    if (!MayEdit()) return;
    // Dragging an unselected object selects it alone, as a step before the move. Undoing the move
    // thus keeps it selected.
    if (!isSelected) {
        selection->Selection = {pointerDownObjectId};
        RegisterSelectionChange();
        selection->UpdateSelection();
    }
    // Must come before isMove is set: ChangeMode ends a move that is under way, so the other order
    // would finish this one at once.
    ChangeMode(MOVE, false);
    isMove = true;
    moveStartSoundPlayed = false;
    // Both snapshots must be taken before anything moves: the copies give the history its state
    // before the move, and the start data is what MoveFromStart adds the distance to.
    StartEditSelection();
    properties->UpdateTransformStartData();
    canvas->HideSelectionBox();
}

// Works with the whole distance from the start, not with what was added since the last frame, so
// repeated calls don't add up and rounding errors don't gather. Both points are taken into the
// space of the entered group, whose rotation or scale would otherwise distort the movement.
void RavuEditorScreen::MoveSelection(Vector2 worldPos, Vector2 startWorldPos) {
    const Object* space = selection->GetActiveTransform();
    if (!space) return;
    Vector2 now = ObjectTree::ToLocal(*space, worldPos), start = ObjectTree::ToLocal(*space, startWorldPos);
    // Snapping both ends makes the distance a whole number of cells, while objects keep their
    // place within a cell. With tiles 1 wide and no offset, dragging from 0.9 to 1.1 moves by 1,
    // and from 0.1 to 0.9 by 0. The offset cancels out in the difference, so it isn't subtracted.
    if (GridSnapping) {
        const Vector2 offset = GetGridOffset();
        now = EditorCanvas::GetCellCorner(EditorCanvas::GetGridPos(now + offset));
        start = EditorCanvas::GetCellCorner(EditorCanvas::GetGridPos(start + offset));
    }
    properties->MoveFromStart(now - start);
}

void RavuEditorScreen::EndMove(Vector2 worldPos) {
    if (!std::exchange(isMove, false)) return;
    // Takes the move to the place of release before EndAllEdits makes the copies of how the
    // objects have become.
    MoveSelection(worldPos, canvas->GetWorldPos(canvas->PointerStartPos()));
    history->EndAllEdits();
    RegisterChange("editor_change_move_objects", true);
    ChangeMode(SELECT, false);
    Audio::PlaySound(moveEndAudioPreset);
}

// --- Selecting --------------------------------------------------------------------------------------------

void RavuEditorScreen::CountTap(Vector2 worldPos, int32_t parentObjectId) {
    const int32_t hit = tree->FindAt(worldPos, parentObjectId);
    const int32_t tapped = hit == 0 ? tree->FindUnderFinger(worldPos, parentObjectId) : hit;
    // What is selected can be dragged by its surroundings; elsewhere a drag draws a box.
    pointerDownObjectId = selection->Selection.Has(tapped) ? tapped : hit;
    const double now = GetClock().realTime;
    // Time runs from press to press, and both must mean the same object. Two taps on empty ground
    // match as well, with 0 and 0, which is how a group is left. A third quick tap counts 3 and
    // acts as a single one, because the callers test for exactly 2.
    const bool isNext =
        multiTapCount > 0 && now - multiTapTime <= MULTI_TAP_DELAY && tapped == multiTapObjectId;
    multiTapCount = isNext ? multiTapCount + 1 : 1;
    multiTapTime = now;
    multiTapObjectId = tapped;
}

bool RavuEditorScreen::MayTapAgain() const {
    return multiTapCount == 1 && GetClock().realTime - multiTapTime <= MULTI_TAP_DELAY;
}

// A double tap enters a group, or leaves the one that is entered. False when there is neither.
bool RavuEditorScreen::EnterOrLeave(int32_t& parentObjectId) const {
    // The parameter is changed in place, so the same rule serves the selection and the picking of
    // links. A double tap on an object that isn't a group does nothing, even inside a group. On
    // empty ground it climbs one level, to the parent of the entered group.
    if (const auto hit = tree->Find(multiTapObjectId)) {
        if (tree->TypeOf(*hit) != RavuPrefabType::GROUP) return false;
        parentObjectId = hit->id;
        return true;
    }
    const auto group = tree->Find(parentObjectId);
    if (!group) return false;
    parentObjectId = group->parentId;
    return true;
}

// Callers change the selection or the entered group first; this records and shows the result.
void RavuEditorScreen::SelectionHasChanged() {
    RegisterSelectionChange();
    selection->UpdateSelection();
    Audio::PlaySound(selectAudioPreset);
}

void RavuEditorScreen::EndTap(Vector2 worldPos) {
    // SelectPoint changes the selection, so it stands last, behind the checks that this was a tap
    // and that editing is allowed.
    if (!canvas->IsDragged() && MayEdit() && selection->SelectPoint(worldPos)) SelectionHasChanged();
    UpdatePattern();
}

void RavuEditorScreen::EndSelecting(Vector2 worldPos) {
    canvas->HideSelectionBox();
    if (!MayEdit()) return;
    if (multiTapCount == 2 && !canvas->IsDragged()) {
        if (!EnterOrLeave(selection->ActiveObjectId)) return;
        // The first tap has usually selected the group. Emptying the selection together with the
        // change of group makes entering one step, as SelectionHasChanged records both.
        selection->Selection.Clear();
        return SelectionHasChanged();
    }
    const bool changed = canvas->IsDragged()
                             ? selection->SelectBox(canvas->GetWorldPos(canvas->PointerStartPos()), worldPos)
                             : selection->SelectPoint(worldPos);
    if (changed) SelectionHasChanged();
}

// Doesn't ask MayEdit, which refuses as long as picking is on. Nothing is recorded in the history
// here either: what changes is the picked set, not the selection.
void RavuEditorScreen::EndLinkSelecting(Vector2 worldPos) {
    canvas->HideSelectionBox();
    if (multiTapCount == 2 && !canvas->IsDragged()) {
        if (!EnterOrLeave(picking->SelectLinkActiveObjectId)) return;
        UpdateUI();
    } else {
        const bool changed =
            canvas->IsDragged()
                ? picking->LinkSelectBox(canvas->GetWorldPos(canvas->PointerStartPos()), worldPos)
                : picking->LinkSelectPoint(worldPos);
        if (!changed) return;
        picking->UpdateLinkSelection();
    }
    Audio::PlaySound(selectAudioPreset);
}

void RavuEditorScreen::PickPosition(Vector2 worldPos) {
    const auto parent = tree->RequireActiveParent();
    const Object* space = parent ? tree->TransformOf(*parent) : nullptr;
    if (!space) return;
    Vector2 localPos = ObjectTree::ToLocal(*space, worldPos);
    // Moves the place to the centre of its cell. With tiles 1 wide and an offset of 0.25, a local
    // 2.9 becomes 3.15, falls in cell 3 and ends at 3.5 - 0.25 = 3.25.
    if (GridSnapping) {
        const Vector2 offset = GetGridOffset();
        localPos = EditorCanvas::GetCellCorner(EditorCanvas::GetGridPos(localPos + offset)) +
                   Game::TILE_SIZE * 0.5f - offset;
    }
    picking->MovePosSelection(ObjectTree::ToWorld(*space, localPos));
}

// --- Keys -------------------------------------------------------------------------------------------------

void RavuEditorScreen::ProcessShortcuts() {
    // Keys typed into a text field or the console belong to it; otherwise Delete there would
    // delete objects.
    if (UIUtils::IsInputFieldFocused() || LogConsole::Current().isShown) return;
    const Input& input = Input::Current();
    const RavuEditorUIBase* ui = FindUI();
    // Where there is no editor view, the focus of the screen itself decides. While a script editor
    // has the focus, only undo and redo get through.
    if (ui ? ui->IsFocused() : IsFocused()) {
        if (!input.IsControlHeld()) return ProcessPlainShortcuts();
        input.IsShiftHeld() ? ProcessShiftShortcuts() : ProcessControlShortcuts();
    } else if (const ScriptEditorUIBase* scripts = OpenScriptEditor(); scripts && scripts->IsFocused()) {
        if (input.IsControlHeld()) ProcessHistoryShortcuts();
    }
}

bool RavuEditorScreen::ProcessHistoryShortcuts() {
    const Input& input = Input::Current();
    if (input.WentDown(Key::Z)) return Undo(), true;
    if (input.WentDown(Key::Y)) return Redo(), true;
    return false;
}

void RavuEditorScreen::ProcessShiftShortcuts() {
    const Input& input = Input::Current();
    // The key is tested before MayEdit here and below, because asking ends a panel's open edit.
    // Asked first, it would break off that edit in every frame with Control and Shift held.
    if (input.WentDown(Key::S) && MayEdit()) return SaveLevelAsNew();
    if (input.WentDown(Key::G)) groups->UngroupSelection();
}

void RavuEditorScreen::ProcessControlShortcuts() {
    const Input& input = Input::Current();
    // After an undo or redo the level list isn't opened, but the keys below are still tested in
    // the same frame.
    if (!ProcessHistoryShortcuts() && input.WentDown(Key::O) && MayEdit() &&
        Dialogs::Exists(EditorLevelListUIBase::VIEW)) {
        Dialogs::Get<EditorLevelListUIBase>().Open(true);
    }
    if (input.WentDown(Key::N)) return MayEdit() ? NewLevel() : void();
    if (input.WentDown(Key::X)) return clipboard->Cut();
    if (input.WentDown(Key::C)) return clipboard->Copy();
    if (input.WentDown(Key::V)) return clipboard->Paste();
    if (input.WentDown(Key::D)) return clipboard->Duplicate();
    if (input.WentDown(Key::A)) return selection->SelectAll();
    if (input.WentDown(Key::G)) return groups->GroupSelection();
}

// If several of these keys go down in one frame, the first in this order wins and the rest are
// dropped.
void RavuEditorScreen::ProcessPlainShortcuts() {
    const Input& input = Input::Current();
    if (input.WentDown(Key::RETURN)) return MayEdit() ? PlayLevel() : void();
    if (input.WentDown(Key::DELETE)) return groups->DeleteSelection();
    if (input.WentDown(Key::END)) return groups->OrderBottom();
    if (input.WentDown(Key::PAGE_DOWN)) return groups->OrderDown();
    if (input.WentDown(Key::PAGE_UP)) return groups->OrderUp();
    if (input.WentDown(Key::HOME)) return groups->OrderTop();
    if (input.WentDown(Key::I)) return WriteLevelAsJson();
}

}
