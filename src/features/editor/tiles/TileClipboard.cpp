/*
 * Keeps two snapshots of tiles, one for pasting and one for moving, and puts them down again at an
 * offset. While the pointer drags, only the ghosts are shifted; the level changes when EndPaste or
 * MoveSelection hands a snapshot to Place. Pastes first get object ids that suit the level,
 * whereas a move keeps its ids, as the originals are deleted before.
 */
#include "src/features/editor/tiles/TileClipboard.h"

#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/level/ObjectLinks.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

// Levels from strangers have tiles at the ends of all numbers: there the places go round, and none is lost.
Vector2Int Moved(Vector2Int cell, Vector2Int way) {
    // Unsigned sums wrap round, where signed overflow would be undefined: x of 2147483647 moved by
    // 1 becomes -2147483648.
    return {int32_t(uint32_t(cell.x) + uint32_t(way.x)), int32_t(uint32_t(cell.y) + uint32_t(way.y))};
}
Vector2Int WayBetween(Vector2Int from, Vector2Int to) {
    return {int32_t(uint32_t(to.x) - uint32_t(from.x)), int32_t(uint32_t(to.y) - uint32_t(from.y))};
}

}

bool TileClipboard::CanCopy() const {
    return editor.Mode != EditorMode::PASTE_TILE && !editor.selection->Cells.IsEmpty();
}

void TileClipboard::Copy() {
    if (!CanCopy()) return;
    clipboard = std::make_shared<CopiedTiles>(*editor.LevelData, editor.selection->Cells);
    editor.UpdateUI();
    editor.ShowStep(Localization::Get("selection_copied"));
}

void TileClipboard::Cut() {
    if (!CanCopy()) return;
    // Taken before the deletion, while the level still holds the tiles.
    clipboard = std::make_shared<CopiedTiles>(*editor.LevelData, editor.selection->Cells);
    editor.selection->DeleteSelection();
    editor.ShowStep(Localization::Get("selection_cut"));
}

void TileClipboard::Paste() {
    if (editor.Mode == EditorMode::PASTE_TILE || !clipboard) return;
    // With the copy's centre at (10, 5) and the view's at (30, 5), the offset is (20, 0). It stays
    // fixed during the drag, so the ways given later count from the start of the press.
    pasteOffset = WayBetween(TileSelection::GetSelectionCenter(clipboard->cells), editor.GetViewportCenter());
    editor.ChangeMode(EditorMode::PASTE_TILE, false);
    editor.selection->ClearSelectionInternal();
    DragPaste({});
}

void TileClipboard::DragPaste(Vector2Int way) {
    editor.ghosts->UpdateDragSelection(editor, clipboard, Moved(pasteOffset, way));
}

void TileClipboard::EndPaste(Vector2Int way) {
    // Place adds to the selection, so it is emptied first and only the pasted cells end up
    // selected.
    editor.selection->Cells.Clear();
    Place(CopyForLevel(), Moved(pasteOffset, way));
}

void TileClipboard::StartMove() {
    moved = std::make_shared<CopiedTiles>(*editor.LevelData, editor.selection->Cells);
}

void TileClipboard::DragMove(Vector2Int way) { editor.ghosts->UpdateDragSelection(editor, moved, way); }

void TileClipboard::MoveSelection(Vector2Int way) {
    // Deleting comes first because old and new places may overlap: moving cells 0 and 1 by one
    // fills 1 and 2, and a later deletion would take the new tile at 1. StartMove must have made
    // the snapshot by then.
    editor.selection->DeleteSelectionInternal();
    Place(*moved, way);
    editor.RegisterChange("editor_change_move_objects", true);
    editor.selection->UpdateSelection();
    editor.gameRenderer->ShowEditorInfo();
}

// With new ids where the old ones are taken. Links among the copies follow; in another level, others end.
CopiedTiles TileClipboard::CopyForLevel() const {
    const bool isSameLevel = clipboard->levelId == editor.LevelData->id;
    CopiedTiles copies = *clipboard;
    OrderedMap<int32_t, int32_t> newIds;
    for (auto& [cell, data] : copies.objects) {
        // The copied lists still point to the clipboard's own objects, so a new id needs a
        // separate object.
        data = std::make_shared<ObjectTileData>(*data);
        int32_t& id = data->entityId;
        const int32_t sourceId = id;
        // After a cut, object 7 can come back as 7. While 7 is still in the level, or was used
        // earlier in this paste, the copy gets the next id.
        const bool isFree = isSameLevel && !newIds.Has(id) && !editor.game->GetEntityWithId(id);
        if (!isFree) id = editor.game->GetNextEntityId();
        newIds.Add(sourceId, id);
    }
    // A second pass, since a link may lead to a copy that got its id later. If 7 became 12, links
    // to 7 now say 12; a link to an object not copied stays in the same level and becomes 0 in
    // another.
    for (const auto& [cell, data] : copies.objects) {
        ChangeLinks(*data, [&](int32_t id) { return newIds.GetOr(id, isSameLevel ? id : 0); });
    }
    return copies;
}

void TileClipboard::Place(const CopiedTiles& tiles, Vector2Int offset) {
    for (size_t layer = 0; layer < TILE_LAYERS.size(); ++layer) {
        if (!editor.IsLayerActive(layer)) continue;
        for (const auto& [cell, data] : tiles.tiles[layer]) {
            editor.placing->SetTile(layer, Moved(cell, offset), data);
        }
    }
    if (editor.ObjectLayerActive) {
        for (const auto& [cell, data] : tiles.objects) {
            editor.placing->PlaceTile(data, Moved(cell, offset));
        }
    }
    for (Vector2Int cell : tiles.cells) editor.selection->Cells.Add(Moved(cell, offset));
}

}
