/*
 * Keeps the set of selected cells and changes it by taps, boxes, select-all and deletion. `Cells`
 * is what counts, and UpdateSelection redraws the selection map from it, so it has to run after a
 * change. SelectPoint and SelectBox only change the set and report whether it differs; their
 * caller then uses RegisterSelectionChange. The Internal methods leave out the registration.
 */
#include "src/features/editor/tiles/TileSelection.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/renderers/TileMap.h"
#include "src/client/audio/Audio.h"
#include "src/features/editor/tiles/EditorScreen.h"

namespace Brastel {

// Sorts each axis by itself, so any two opposite corners will do: (5, 1) and (2, 4) give min (2,
// 1) and max (5, 4).
CellBox::CellBox(Vector2Int a, Vector2Int b)
    : min(std::min(a.x, b.x), std::min(a.y, b.y)), max(std::max(a.x, b.x), std::max(a.y, b.y)) {}

bool TileSelection::IsSelectAdditive() const { return SelectAdditive || Input::Current().IsControlHeld(); }

bool TileSelection::HasSelectableTileAt(Vector2Int cell) const {
    const StoredLevelData& level = *editor.LevelData;
    if (editor.ObjectLayerActive && level.objectTiles.Has(cell)) return true;
    for (size_t layer = 0; layer < TILE_LAYERS.size(); ++layer) {
        if (editor.IsLayerActive(layer) && (level.*TILE_LAYERS[layer]).Has(cell)) return true;
    }
    return false;
}

bool TileSelection::SelectPoint(Vector2Int cell) {
    const bool additive = IsSelectAdditive();
    // Only an additive tap toggles. A plain one goes on as a box of one cell, which drops the rest
    // of the selection, even if nothing lies in that cell.
    if (additive && Cells.Remove(cell)) return true;
    return SelectBox(cell, cell, additive);
}

bool TileSelection::SelectBox(Vector2Int start, Vector2Int end, bool additive) {
    const CellBox box(start, end);
    const size_t countBefore = Cells.Count();
    // Takes the shorter way: a small box is searched cell by cell, while for a box with more cells
    // than the level has objects the active cells are walked and filtered.
    if (box.Count() <= editor.LevelData->GetObjectCount()) {
        for (int32_t x = box.min.x; x <= box.max.x; ++x) {
            for (int32_t y = box.min.y; y <= box.max.y; ++y) {
                if (HasSelectableTileAt({x, y})) Cells.Add({x, y});
            }
        }
    } else {
        // At a far zoom the box reaches over many more cells than there are tiles.
        std::vector<Vector2Int> found;
        editor.ForEachActiveCell([&](Vector2Int cell) {
            if (box.Has(cell)) found.push_back(cell);
        });
        // Makes the order in which cells are added independent of the order in which they were
        // found.
        std::ranges::sort(found);
        for (Vector2Int cell : found) Cells.Add(cell);
    }
    // Compared before anything is dropped, while the count can only have grown. If one cell comes
    // in and another goes out, the count ends where it began although the selection is another
    // one.
    bool hasChanged = Cells.Count() != countBefore;
    if (additive) return hasChanged;
    for (Vector2Int cell : Cells) {
        if (!box.Has(cell)) hasChanged |= Cells.Remove(cell);
    }
    return hasChanged;
}

void TileSelection::RegisterSelectionChange() {
    editor.RegisterChange("editor_change_change_selection", true);
    UpdateSelection();
    Audio::PlaySound(editor.selectTileAudioPreset);
}

void TileSelection::SelectAll() {
    const size_t countBefore = Cells.Count();
    editor.ForEachActiveCell([&](Vector2Int cell) { Cells.Add(cell); });
    // Cells are only added here, so an equal count means that everything was selected already and
    // there is nothing to register.
    if (Cells.Count() != countBefore) RegisterSelectionChange();
}

void TileSelection::ClearSelectionInternal() {
    Cells.Clear();
    UpdateSelection();
}

void TileSelection::ClearSelection() {
    ClearSelectionInternal();
    editor.RegisterChange("editor_change_change_selection", true);
}

// Leaves the selection map as it was, so the caller has to run UpdateSelection afterwards.
void TileSelection::DeleteSelectionInternal() {
    for (Vector2Int cell : Cells) editor.placing->EraseTile(cell);
    Cells.Clear();
}

void TileSelection::DeleteSelection() {
    // While pasting, the command ends that mode and deletes nothing.
    if (editor.Mode == EditorMode::PASTE_TILE) return editor.LeavePasteMode();
    if (Cells.IsEmpty()) return;
    DeleteSelectionInternal();
    editor.RegisterChange("editor_change_delete_selection", true);
    UpdateSelection();
    editor.gameRenderer->ShowEditorInfo();
    Audio::PlaySound(editor.deleteTileAudioPreset);
}

void TileSelection::UpdateSelection() {
    editor.selectionTilemap->ClearTiles();
    for (Vector2Int cell : Cells) editor.selectionTilemap->SetTile(cell, editor.selectionTile);
    editor.UpdateUI();
}

CellBox TileSelection::GetSelectionBox(const CellSet& cells) {
    // An empty set still yields a box of one cell, so a caller to whom this matters must check for
    // emptiness first.
    if (cells.IsEmpty()) return {{}, {}};
    Vector2Int min = *cells.begin(), max = min;
    for (Vector2Int cell : cells) {
        min = {std::min(min.x, cell.x), std::min(min.y, cell.y)};
        max = {std::max(max.x, cell.x), std::max(max.y, cell.y)};
    }
    return {min, max};
}

Vector2Int TileSelection::GetSelectionCenter(const CellSet& cells) {
    const auto [min, max] = GetSelectionBox(cells);
    // Added in 64 bits, as two large coordinates could overflow 32. Halves are cut towards zero: 2
    // and 5 give 3, -5 and -2 give -3.
    return {int32_t((int64_t(min.x) + max.x) / 2), int32_t((int64_t(min.y) + max.y) / 2)};
}

}
