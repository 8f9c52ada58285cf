// Moving, cutting, copying and pasting of tiles. What was copied stays, also for other levels.
#pragma once

#include "src/features/editor/tiles/CopiedTiles.h"

namespace Brastel {

class EditorScreen;

class TileClipboard {
public:
    explicit TileClipboard(EditorScreen& editor) : editor(editor) {}

    void Cut();
    void Copy();
    bool HasCopy() const { return bool(clipboard); }
    void Paste();  // shows it in the middle of the view, where a drag takes it on

    // During a press in PASTE_TILE mode; `way` is that of the pointer, in cells.
    void DragPaste(Vector2Int way);
    void EndPaste(Vector2Int way);

    // The same with the selection, in MOVE_TILE mode.
    void StartMove();
    void DragMove(Vector2Int way);
    void MoveSelection(Vector2Int way);

private:
    // Puts it down at an offset, and selects it.
    void Place(const CopiedTiles& tiles, Vector2Int offset);
    CopiedTiles CopyForLevel() const;
    bool CanCopy() const;

    EditorScreen& editor;
    std::shared_ptr<const CopiedTiles> clipboard, moved;
    Vector2Int pasteOffset;
};

}
