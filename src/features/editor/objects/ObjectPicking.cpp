/*
 * Lets the author point at objects or at a place, and hands the answer to a callback. A picking
 * begins with StartLinkSelection or StartPosSelection; input then changes the picks or the place
 * until saving, cancelling or Reset ends it. Saving and cancelling first leave the picking mode
 * and then call back, so the receiver can begin another picking at once. Both kinds share one
 * cancel callback, and the picks are kept apart from the editor's own selection.
 */
#include "src/features/editor/objects/ObjectPicking.h"

#include "engine/input/Input.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"

namespace Brastel {

// --- Objects ----------------------------------------------------------------------------------------------

void ObjectPicking::StartLinkSelection(
    const std::vector<int32_t>& objectIds, int32_t maxLinks,
    std::function<void(const std::vector<int32_t>&)> callback, std::function<void()> cancelled) {
    editor.EndOpenEdit();
    // Has to come before the picks are cleared: it goes through them to find what an earlier
    // picking has marked.
    HideLinkTint();
    SelectLink = true;
    SelectPos = false;
    editor.positionMarker->SetActive(false);
    SelectLinkActiveObjectId = editor.selection->ActiveObjectId;
    selectLinkSelection.Clear();
    selectLinkPrevSelection.Clear();
    for (int32_t id : objectIds) {
        // Ids whose objects are gone are left out without notice.
        if (editor.tree->Find(id)) selectLinkSelection.Add(id);
    }
    selectLinkMaxLinks = maxLinks;
    selectLinkCallback = std::move(callback);
    cancelCallback = std::move(cancelled);
    // Must precede UpdateLinkSelection, or a selected object that is also picked would lose its
    // mark again.
    editor.selection->ShowTint(false);  // only what is picked is marked
    editor.ChangeMode(RavuEditorMode::SELECT_LINK, false);
    UpdateLinkSelection();
}

bool ObjectPicking::IsSelectLinkAdditive() const {
    return SelectLinkAdditive || Input::Current().IsControlHeld();
}

bool ObjectPicking::LinkSelectPoint(Vector2 worldPos) {
    const int32_t hit = editor.tree->FindUnderFinger(worldPos, SelectLinkActiveObjectId);
    // Only the set changes here. The caller has to run UpdateLinkSelection afterwards, which takes
    // the tint from whatever was dropped.
    const bool changed = PickPoint(selectLinkSelection, hit, IsSelectLinkAdditive());
    ClampLinkSelection();
    return changed;
}

bool ObjectPicking::LinkSelectBox(Vector2 startPos, Vector2 endPos) {
    const auto hits = editor.tree->FindIn(startPos, endPos, SelectLinkActiveObjectId);
    if (!PickBox(selectLinkSelection, hits, IsSelectLinkAdditive())) return false;
    ClampLinkSelection();
    return true;
}

// The earliest picks give way.
void ObjectPicking::ClampLinkSelection() {
    if (selectLinkMaxLinks < 1) return;
    // The minimum keeps the unsigned difference from wrapping: one pick with a limit of 2 gives 1
    // - 1 = 0. With picks 4, 7, 9 and a limit of 2, extra is 1 and 4 goes.
    size_t extra =
        selectLinkSelection.Count() - std::min(selectLinkSelection.Count(), size_t(selectLinkMaxLinks));
    for (int32_t id : selectLinkSelection) {
        if (extra == 0) break;
        selectLinkSelection.Remove(id);
        --extra;
    }
}

void ObjectPicking::UpdateLinkSelection() {
    for (int32_t id : selectLinkPrevSelection) {
        if (!selectLinkSelection.Has(id)) SetTint(editor.tree->FindRunning(id), false);
    }
    for (int32_t id : selectLinkSelection) SetTint(editor.tree->FindRunning(id), true);
    selectLinkPrevSelection = selectLinkSelection;
    editor.UpdateUI();
}

void ObjectPicking::ClearLinkSelection() {
    selectLinkSelection.Clear();
    UpdateLinkSelection();
}

void ObjectPicking::SaveLinkSelection() {
    if (!SelectLink) return;
    const std::vector<int32_t> picked(selectLinkSelection.begin(), selectLinkSelection.end());
    // Picks and callback are taken out first, since the callback may start a picking that
    // overwrites both members.
    const auto callback = std::move(selectLinkCallback);
    StopLinkSelection();
    if (callback) callback(picked);
}

void ObjectPicking::StopLinkSelection() {
    if (!SelectLink) return;
    SelectLink = false;
    // Before ShowTint, so that an object both picked and selected ends up marked.
    HideLinkTint();
    editor.selection->ShowTint(true);
    editor.ChangeMode(RavuEditorMode::SELECT, false);
}

void ObjectPicking::HideLinkTint() {
    for (int32_t id : selectLinkSelection) SetTint(editor.tree->FindRunning(id), false);
}

void ObjectPicking::DropMissing() {
    for (int32_t id : selectLinkSelection) {
        if (!editor.tree->Find(id)) selectLinkSelection.Remove(id);
    }
    // An id of 0 means that no group is open, and the picking goes on at the top level.
    if (SelectLinkActiveObjectId != 0 && !editor.tree->Find(SelectLinkActiveObjectId)) {
        SelectLinkActiveObjectId = 0;
    }
}

// --- A place ----------------------------------------------------------------------------------------------

void ObjectPicking::StartPosSelection(
    Vector2 worldPos, std::function<void(Vector2)> callback, std::function<void()> cancelled) {
    editor.EndOpenEdit();
    // An unfinished picking of objects ends without an answer: neither of its callbacks is called.
    // It has to stop before the mode is set below, because stopping switches to SELECT.
    if (SelectLink) StopLinkSelection();
    SelectPos = true;
    selectPosCallback = std::move(callback);
    cancelCallback = std::move(cancelled);
    editor.positionMarker->SetActive(true);
    editor.ChangeMode(RavuEditorMode::SELECT_POS, false);
    MovePosSelection(worldPos);
}

void ObjectPicking::MovePosSelection(Vector2 worldPos) {
    selectPosPosition = worldPos;
    editor.positionMarker->SetPosition(worldPos);
}

void ObjectPicking::SavePosSelection() {
    if (!SelectPos) return;
    const auto callback = std::move(selectPosCallback);
    StopPosSelection();
    if (callback) callback(selectPosPosition);
}

void ObjectPicking::StopPosSelection() {
    if (!SelectPos) return;
    SelectPos = false;
    editor.positionMarker->SetActive(false);
    editor.ChangeMode(RavuEditorMode::SELECT, false);
}

void ObjectPicking::Cancel() {
    // Emptying the member first means that a second Cancel calls nothing, and that a picking
    // started inside the callback keeps its own.
    const auto cancelled = std::exchange(cancelCallback, nullptr);
    SelectLink ? StopLinkSelection() : StopPosSelection();
    if (cancelled) cancelled();
}

void ObjectPicking::Reset() {
    // Needs the picks that are cleared below. Neither the editor's mode nor the tint of its
    // selection is restored here.
    if (SelectLink) HideLinkTint();
    SelectLink = SelectPos = false;
    selectLinkSelection.Clear();
    selectLinkPrevSelection.Clear();
    selectLinkCallback = nullptr;
    selectPosCallback = nullptr;
    cancelCallback = nullptr;
    SelectLinkActiveObjectId = 0;
    editor.positionMarker->SetActive(false);
}

}
