#include "src/features/editor/tiles/TileClipboard.h"

#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

// Levels from strangers have tiles at the ends of all numbers: there the places go round, and none is lost.
Vector2Int Moved(Vector2Int cell, Vector2Int way) {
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
    clipboard = std::make_shared<CopiedTiles>(*editor.LevelData, editor.selection->Cells);
    editor.selection->DeleteSelection();
    editor.ShowStep(Localization::Get("selection_cut"));
}

void TileClipboard::Paste() {
    if (editor.Mode == EditorMode::PASTE_TILE || !clipboard) return;
    pasteOffset = WayBetween(TileSelection::GetSelectionCenter(clipboard->cells), editor.GetViewportCenter());
    editor.ChangeMode(EditorMode::PASTE_TILE, false);
    editor.selection->ClearSelectionInternal();
    DragPaste({});
}

void TileClipboard::DragPaste(Vector2Int way) {
    editor.ghosts->UpdateDragSelection(editor, clipboard, Moved(pasteOffset, way));
}

void TileClipboard::EndPaste(Vector2Int way) {
    editor.selection->Cells.Clear();
    Place(*clipboard, Moved(pasteOffset, way), true);
}

void TileClipboard::StartMove() {
    moved = std::make_shared<CopiedTiles>(*editor.LevelData, editor.selection->Cells);
}

void TileClipboard::DragMove(Vector2Int way) { editor.ghosts->UpdateDragSelection(editor, moved, way); }

void TileClipboard::MoveSelection(Vector2Int way) {
    editor.selection->DeleteSelectionInternal();
    Place(*moved, way, false);
    editor.RegisterChange("editor_change_move_objects", true);
    editor.selection->UpdateSelection();
    editor.gameRenderer->ShowEditorInfo();
}

void TileClipboard::Place(const CopiedTiles& tiles, Vector2Int offset, bool asCopy) {
    for (size_t layer = 0; layer < TILE_LAYERS.size(); ++layer) {
        if (!editor.IsLayerActive(layer)) continue;
        for (const auto& [cell, data] : tiles.tiles[layer]) {
            editor.placing->SetTile(layer, Moved(cell, offset), data);
        }
    }
    if (editor.ObjectLayerActive) {
        for (const auto& [cell, data] : tiles.objects) {
            auto copy = std::make_shared<ObjectTileData>(*data);
            if (asCopy && editor.game->GetEntityWithId(copy->entityId)) {
                copy->entityId = editor.game->GetNextEntityId();
            }
            editor.placing->PlaceTile(std::move(copy), Moved(cell, offset));
        }
    }
    for (Vector2Int cell : tiles.cells) editor.selection->Cells.Add(Moved(cell, offset));
}

}
