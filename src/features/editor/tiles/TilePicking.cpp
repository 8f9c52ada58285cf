/*
 * Runs a request to pick objects or a place, from its start to its answer. A start drops the
 * request before it, stores the callbacks and switches the editor's mode; presses then change the
 * picks until they are saved or cancelled. Both ends first reset the state and return to SELECT
 * mode, and only then call back, so a callback may start the next request. Reset by itself answers
 * nobody.
 */
#include "src/features/editor/tiles/TilePicking.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/renderers/TileMap.h"
#include "src/features/editor/tiles/EditorScreen.h"

namespace Brastel {

// --- Objects ----------------------------------------------------------------------------------------------

void TilePicking::StartLinkSelection(
    const std::vector<int32_t>& entityIds, int32_t maxLinks,
    std::function<void(const std::vector<int32_t>&)> callback, std::function<void()> cancelled) {
    // Has to come first, as it clears the callbacks and picks that are set below.
    Reset();
    SelectLink = true;
    selectLinkMaxLinks = maxLinks;
    selectLinkCallback = std::move(callback);
    cancelCallback = std::move(cancelled);
    // Goes by the level's objects, so ids that no longer exist are dropped, and the first picks
    // stand in the level's order, not in that of the ids.
    for (const auto& [cell, data] : editor.LevelData->objectTiles) {
        if (std::ranges::find(entityIds, data->entityId) != entityIds.end()) selectLinkSelection.Add(cell);
    }
    editor.ChangeMode(EditorMode::SELECT_LINK, false);
    UpdateLinkSelection();
}

bool TilePicking::IsSelectLinkAdditive() const {
    return SelectLinkAdditive || Input::Current().IsControlHeld();
}

bool TilePicking::LinkSelectPoint(Vector2Int cell) {
    const bool additive = IsSelectLinkAdditive();
    // In additive mode, a press on a picked object takes it out. Any other press counts as a box
    // of one cell, so a plain press on an empty cell clears the picks.
    if (additive && selectLinkSelection.Remove(cell)) return true;
    return LinkSelectBox(cell, cell, additive);
}

bool TilePicking::LinkSelectBox(Vector2Int start, Vector2Int end, bool additive) {
    const CellBox box(start, end);
    std::vector<Vector2Int> found;
    for (const auto& [cell, data] : editor.LevelData->objectTiles) {
        if (box.Has(cell)) found.push_back(cell);
    }
    // Sorted by cell, so which picks the limit below drops doesn't hang on the order in which the
    // level stores its objects.
    std::ranges::sort(found);
    bool hasChanged = false;
    for (Vector2Int cell : found) hasChanged |= selectLinkSelection.Add(cell);
    for (Vector2Int cell : selectLinkSelection) {
        if (!additive && !box.Has(cell)) hasChanged |= selectLinkSelection.Remove(cell);
    }
    // The oldest picks give way: with a limit of 2 and A, B picked, adding C leaves B and C. A
    // limit of 1 simply swaps the pick.
    while (selectLinkMaxLinks > 0 && selectLinkSelection.Count() > size_t(selectLinkMaxLinks)) {
        hasChanged |= selectLinkSelection.Remove(*selectLinkSelection.begin());
    }
    return hasChanged;
}

void TilePicking::UpdateLinkSelection() {
    editor.linkSelectionTilemap->ClearTiles();
    for (Vector2Int cell : selectLinkSelection) {
        editor.linkSelectionTilemap->SetTile(cell, editor.selectionTile);
    }
}

void TilePicking::SaveLinkSelection() {
    if (!SelectLink) return;
    // Ids and callback are taken out before StopLinkSelection, which clears both. Cells whose
    // object has gone in the meantime give no id.
    std::vector<int32_t> ids;
    for (Vector2Int cell : selectLinkSelection) {
        if (const auto* data = editor.LevelData->objectTiles.Find(cell)) ids.push_back((*data)->entityId);
    }
    const auto callback = selectLinkCallback;
    StopLinkSelection();
    callback(ids);
}

void TilePicking::StopLinkSelection() {
    Reset();
    editor.ChangeMode(EditorMode::SELECT, false);
}

// --- A place ----------------------------------------------------------------------------------------------

void TilePicking::StartPosSelection(
    Vector2 worldPos, std::function<void(Vector2)> callback, std::function<void()> cancelled) {
    Reset();
    SelectPos = true;
    selectPosPosition = worldPos;
    selectPosCallback = std::move(callback);
    cancelCallback = std::move(cancelled);
    editor.ChangeMode(EditorMode::SELECT_POS, false);
    // Reset has hidden the marker; with SelectPos set again, it appears at the starting place.
    UpdateSelectPosMarker();
}

void TilePicking::MovePosSelection(Vector2 worldPos) {
    selectPosPosition = worldPos;
    UpdateSelectPosMarker();
}

void TilePicking::UpdateSelectPosMarker() {
    editor.selectPosTransform->SetActive(SelectPos);
    editor.selectPosTransform->SetPosition(selectPosPosition);
}

void TilePicking::SavePosSelection() {
    if (!SelectPos) return;
    const auto callback = selectPosCallback;
    StopPosSelection();
    // Reset leaves the position alone, so it can still be read after the stop.
    callback(selectPosPosition);
}

void TilePicking::StopPosSelection() {
    Reset();
    editor.ChangeMode(EditorMode::SELECT, false);
}

void TilePicking::Cancel() {
    // Taken out first, since stopping clears it. When nothing is being picked, this still ends in
    // SELECT mode.
    const auto cancelled = std::exchange(cancelCallback, nullptr);
    SelectLink ? StopLinkSelection() : StopPosSelection();
    if (cancelled) cancelled();
}

void TilePicking::Reset() {
    // The flags fall before the marker is updated, as it is shown or hidden by SelectPos. The mode
    // isn't touched; that is up to the Stop methods.
    SelectLink = SelectPos = false;
    selectLinkCallback = nullptr;
    selectPosCallback = nullptr;
    cancelCallback = nullptr;
    selectLinkSelection.Clear();
    UpdateLinkSelection();
    UpdateSelectPosMarker();
}

}
