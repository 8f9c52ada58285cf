// What pointers and keys do in the tile editor.
#include "engine/base/Log.h"
#include "engine/debug/LogConsole.h"
#include "engine/input/Input.h"
#include "src/client/audio/Audio.h"
#include "src/client/ui/UIUtils.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/features/editor/tiles/EditorUI.h"

namespace Brastel {

Vector2Int EditorScreen::PressedCell() const {
    return EditorCanvas::GetGridPos(canvas->GetWorldPos(canvas->PointerStartPos()));
}
Vector2Int EditorScreen::PointerCell() const {
    return EditorCanvas::GetGridPos(canvas->GetWorldPos(canvas->PointerPos()));
}

void EditorScreen::ChangeMode(EditorMode mode, bool resetPrevModeOnTouchUp) {
    // A short look around while something is pasted keeps it.
    if (!resetPrevModeOnTouchUp && mode != EditorMode::PASTE_TILE) ghosts->ClearDragSelection();
    // Remembers where LeavePasteMode returns to. The flag still has its old value here, so coming
    // back from a short look around doesn't count: from SELECT to PASTE_TILE, then CAMERA_PAN
    // while the middle button is held, then PASTE_TILE again, it stays SELECT. Setting the flag
    // before this line would break that.
    if (!ResetPrevModeOnTouchUp && mode == EditorMode::PASTE_TILE) modeBeforePaste = Mode;
    Log::Info("set mode to " + std::string(EnumName(mode)));
    prevMode = std::exchange(Mode, mode);
    ResetPrevModeOnTouchUp = resetPrevModeOnTouchUp;
    UpdateUI();
}

// ChangeMode also drops the ghosts of the tiles that were to be pasted.
void EditorScreen::LeavePasteMode() { ChangeMode(modeBeforePaste, false); }

// --- Pointers ---------------------------------------------------------------------------------------------

void EditorScreen::OnPointerDown(const PointerEvent& event) {
    const auto press = canvas->Press(event, Mode == EditorMode::CAMERA_PAN);
    if (press == EditorCanvas::PressKind::IGNORED) return;
    // A second finger turns any mode into zooming. It isn't marked as lasting for the press only,
    // so the mode from before the pinch doesn't come back; zooming ends in CAMERA_PAN.
    if (press == EditorCanvas::PressKind::PINCH) ChangeMode(EditorMode::CAMERA_ZOOM, false);
    const bool movesView = Mode == EditorMode::CAMERA_PAN || Mode == EditorMode::CAMERA_ZOOM;
    if (event.pointer == PointerEvent::MOUSE_MIDDLE && !movesView) ChangeMode(EditorMode::CAMERA_PAN, true);
    // Erases only while the right button is held, then the previous mode returns. If ERASE is
    // already chosen the mode is left alone, and so remains after the release.
    if (event.pointer == PointerEvent::MOUSE_RIGHT && MayEdit() && Mode != EditorMode::CAMERA_ZOOM &&
        Mode != EditorMode::ERASE) {
        ChangeMode(EditorMode::ERASE, true);
    }

    // Set after the mode is settled and before the first tile, as ContinueStroke goes on from this
    // cell in the next frames.
    strokeCell = PointerCell();
    if (Mode == EditorMode::ERASE) {
        placing->EraseTileWithSize(strokeCell);
        // Clears the selection without a step of its own. The step that EndPress records on
        // release covers the stroke and the emptied selection together.
        selection->ClearSelectionInternal();
    } else if (Mode == EditorMode::PLACE_TILE) {
        if (placing->ActiveTile) placing->PlaceTile(*placing->ActiveTile, strokeCell);
        selection->ClearSelectionInternal();
    }
}

void EditorScreen::OnDrag(const PointerEvent& event) {
    if (!canvas->IsValidPointer(event)) return;
    canvas->Drag(event);
    switch (Mode) {
        case EditorMode::CAMERA_PAN:
            canvas->Pan(event);
            break;
        case EditorMode::CAMERA_ZOOM:
            canvas->Pinch();
            break;
        case EditorMode::SELECT:
            // If no move starts, the mode stays SELECT and ProcessPress goes on drawing the box.
            // Once one has started the mode is MOVE_TILE, and this case isn't reached again.
            StartMove(PressedCell());
            break;
        default:
            break;
    }
}

// A drag that starts on a tile takes it along, or all of the selection that it belongs to.
bool EditorScreen::StartMove(Vector2Int start) {
    if (!selection->HasSelectableTileAt(start)) return false;
    if (!selection->Cells.Has(start)) {
        if (selection->IsSelectAdditive()) return false;  // it draws a box
        // An unselected tile becomes the whole selection before it moves. That is recorded as a
        // step of its own, so undoing the move leaves the tile selected.
        selection->SelectBox(start, start, false);
        RegisterChange("editor_change_change_selection", true);
        selection->UpdateSelection();
    }
    // Must come before the move begins, because ChangeMode clears the ghosts of dragged tiles.
    ChangeMode(EditorMode::MOVE_TILE, false);
    canvas->HideSelectionBox();
    clipboard->StartMove();
    clipboard->DragMove(PointerCell() - start);
    return true;
}

// In every frame of a press.
void EditorScreen::ProcessPress() {
    const bool isDragging = Mode == EditorMode::MOVE_TILE || Mode == EditorMode::PASTE_TILE;
    // Plays once for each press: the flag is only set while something is dragged, and EndPress
    // clears it.
    if (isDragging && !std::exchange(moveTileStartSoundPlayed, true))
        Audio::PlaySound(moveTileStartAudioPreset);
    switch (Mode) {
        case EditorMode::SELECT:
        case EditorMode::SELECT_LINK:
            // Comes before the pointer is turned into a world position, so that the box fits the
            // view after the camera has moved. The other cases keep the same order.
            canvas->ProcessCameraBorderDrag();
            canvas->ShowSelectionBox(
                canvas->GetWorldPos(canvas->PointerStartPos()), canvas->GetWorldPos(canvas->PointerPos()));
            break;
        case EditorMode::ERASE:
        case EditorMode::PLACE_TILE:
            canvas->ProcessCameraBorderDrag();
            ContinueStroke();
            break;
        case EditorMode::MOVE_TILE:
            canvas->ProcessCameraBorderDrag();
            // The whole way since the press began, not the part since the last frame: pressed at
            // (4, 2) and now at (6, 1), it is (2, -1).
            clipboard->DragMove(PointerCell() - PressedCell());
            break;
        case EditorMode::PASTE_TILE:
            canvas->ProcessCameraBorderDrag();
            clipboard->DragPaste(PointerCell() - PressedCell());
            break;
        default:
            break;
    }
}

void EditorScreen::ContinueStroke() {
    const Vector2Int cell = PointerCell();
    // Works through the cells between the last one reached and the pointer, so that a fast pointer
    // leaves no gaps: if it jumps from (2, 5) to (6, 5) within a frame, the cells at x 3, 4 and 5
    // are covered too. The exchange moves strokeCell on for the next call.
    for (Vector2Int passed : EditorCanvas::GetCellsBetween(std::exchange(strokeCell, cell), cell)) {
        if (Mode == EditorMode::ERASE) {
            placing->EraseTileWithSize(passed);
        } else if (placing->ActiveTile) {
            placing->PlaceTile(*placing->ActiveTile, passed);
        }
    }
}

void EditorScreen::OnPointerUp(const PointerEvent& event) {
    if (!canvas->IsValidPointer(event)) return;
    // Comes first, as it needs the mode of the press and the place where it began. Only then may
    // the mode go back and the canvas let go of the pointer.
    EndPress(event.position);
    // With several pointers down, only the primary one ends a mode that lasts for a press.
    if (canvas->IsPrimary(event) && ResetPrevModeOnTouchUp) ChangeMode(prevMode, false);
    canvas->Release(event);
}

void EditorScreen::EndGestures() {
    if (!canvas->IsPressed()) return;
    const bool selects =
        Mode == EditorMode::CAMERA_PAN || Mode == EditorMode::SELECT || Mode == EditorMode::SELECT_LINK;
    if (selects && !canvas->IsDragged()) {
        canvas->HideSelectionBox();  // a thumb that rests on the level hasn't tapped it
    } else {
        // There is no event to take a position from, so the press ends at the pointer's last known
        // place. A running stroke, move or paste is thus completed and not dropped.
        EndPress(canvas->PointerPos());
    }
    if (ResetPrevModeOnTouchUp) ChangeMode(prevMode, false);
    // EndPress keeps zooming while the canvas still counts as pinched, which it may here with both
    // fingers down.
    if (Mode == EditorMode::CAMERA_ZOOM) ChangeMode(EditorMode::CAMERA_PAN, false);
    canvas->ForgetPointers();
}

// Completes what the press did in its mode, for a release as well as for EndGestures. A whole
// stroke is recorded here as one step, so a single undo takes back all of its cells.
void EditorScreen::EndPress(Vector2 screenPos) {
    const Vector2Int cell = EditorCanvas::GetGridPos(canvas->GetWorldPos(screenPos)), start = PressedCell();
    switch (Mode) {
        case EditorMode::CAMERA_PAN:
            // SelectPoint changes the selection, so it stands last, behind the checks that must
            // hold first. A tap selects even while panning, but a drag only moves the view.
            if (MayEdit() && !canvas->IsDragged() && selection->SelectPoint(cell)) {
                selection->RegisterSelectionChange();
            }
            break;
        case EditorMode::CAMERA_ZOOM:
            if (!canvas->IsPinched()) ChangeMode(EditorMode::CAMERA_PAN, false);
            break;
        case EditorMode::SELECT:
        case EditorMode::SELECT_LINK:
            canvas->HideSelectionBox();
            EndSelecting(cell, start);
            break;
        case EditorMode::SELECT_POS:
            picking->MovePosSelection(CellCenter(cell));
            break;
        case EditorMode::ERASE:
            // Covers the way since the last frame before the step is recorded; otherwise the final
            // cells would be missing from it.
            ContinueStroke();
            RegisterChange("editor_change_erase_objects", true);
            break;
        case EditorMode::PLACE_TILE:
            ContinueStroke();
            RegisterChange("editor_change_place_objects", true);
            break;
        case EditorMode::MOVE_TILE:
            // Dropped on the cell where it was picked up, the selection stays as it is. A paste
            // has no such check, since it adds tiles even at an offset of zero.
            if (cell != start) clipboard->MoveSelection(cell - start);
            ChangeMode(EditorMode::SELECT, false);
            Audio::PlaySound(moveTileEndAudioPreset);
            break;
        case EditorMode::PASTE_TILE:
            clipboard->EndPaste(cell - start);
            // After EndPaste, so that the step contains the pasted tiles.
            RegisterChange("editor_change_paste_objects", true);
            selection->UpdateSelection();
            ChangeMode(EditorMode::SELECT, false);
            Audio::PlaySound(moveTileEndAudioPreset);
            break;
    }
    // Reached from every mode, so the next press starts with no stroke and no sound left over.
    placing->EndPress();
    moveTileStartSoundPlayed = false;
}

void EditorScreen::EndSelecting(Vector2Int cell, Vector2Int start) {
    const bool isTap = !canvas->IsDragged();
    if (Mode == EditorMode::SELECT) {
        const bool hasChanged = isTap ? selection->SelectPoint(cell)
                                      : selection->SelectBox(start, cell, selection->IsSelectAdditive());
        // A tap or box that changes nothing leaves no empty step in the history.
        if (hasChanged) selection->RegisterSelectionChange();
        return;
    }
    // Picking links works like selecting, but records no step here.
    const bool hasChanged = isTap ? picking->LinkSelectPoint(cell)
                                  : picking->LinkSelectBox(start, cell, picking->IsSelectLinkAdditive());
    if (!hasChanged) return;
    picking->UpdateLinkSelection();
    Audio::PlaySound(selectTileAudioPreset);
}

// --- Every frame ------------------------------------------------------------------------------------------

void EditorScreen::Update() {
    if (!IsOpen()) return;
    ProcessShortcuts();
    // Asked again, because a shortcut may have closed the screen.
    if (IsOpen() && canvas->IsPressed()) ProcessPress();
}

void EditorScreen::ProcessShortcuts() {
    // While a text field has the focus, keys such as Delete and Ctrl+C belong to the text.
    if (!MayEdit() || UIUtils::IsInputFieldFocused() || LogConsole::Current().isShown) return;
    const auto* scripts = OpenScriptEditor();
    const EditorUI* ui = FindUI();
    const bool isOnCanvas = ui && ui->IsFocused();
    if (!isOnCanvas && !(scripts && scripts->IsFocused())) return;

    // `withScripts` marks the shortcuts that also work while the script editor has the focus,
    // which are undo and redo.
    struct Shortcut {
        Key key;
        bool control, shift, withScripts;
        void (*work)(EditorScreen& editor);
    };
    static constexpr Shortcut SHORTCUTS[] = {
        {Key::S, true, true, false, [](EditorScreen& editor) { editor.SaveLevelAsNew(); }},
        {Key::Z, true, false, true, [](EditorScreen& editor) { editor.Undo(); }},
        {Key::Y, true, false, true, [](EditorScreen& editor) { editor.Redo(); }},
        {Key::O, true, false, false,
         [](EditorScreen&) { Dialogs::Get<EditorLevelListUIBase>().Open(false); }},
        {Key::N, true, false, false, [](EditorScreen& editor) { editor.NewLevel(); }},
        {Key::X, true, false, false, [](EditorScreen& editor) { editor.clipboard->Cut(); }},
        {Key::C, true, false, false, [](EditorScreen& editor) { editor.clipboard->Copy(); }},
        {Key::V, true, false, false, [](EditorScreen& editor) { editor.clipboard->Paste(); }},
        {Key::A, true, false, false, [](EditorScreen& editor) { editor.selection->SelectAll(); }},
        {Key::RETURN, false, false, false, [](EditorScreen& editor) { editor.PlayLevel(); }},
        {Key::DELETE, false, false, false, [](EditorScreen& editor) { editor.selection->DeleteSelection(); }},
    };
    const Input& input = Input::Current();
    for (const Shortcut& shortcut : SHORTCUTS) {
        if (!input.WentDown(shortcut.key) || shortcut.control != input.IsControlHeld()) continue;
        // Shift only counts together with Control and on the canvas. There Ctrl+Shift+S saves as
        // new while Ctrl+S matches no row; in the script editor Ctrl+Shift+Z undoes just as Ctrl+Z
        // does.
        if (shortcut.control && isOnCanvas && shortcut.shift != input.IsShiftHeld()) continue;
        if (!isOnCanvas && !shortcut.withScripts) continue;
        // Finishes a running stroke or drag first, so that the shortcut works on a level whose
        // last change is recorded. Returning afterwards limits it to one shortcut a frame.
        EndGestures();
        return shortcut.work(*this);
    }
}

}
