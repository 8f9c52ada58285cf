// The cells that are selected in the tile editor. Only layers that are switched on take part.
#pragma once

#include "src/features/editor/tiles/EditorLevelData.h"

namespace Brastel {

class EditorScreen;

// A box of cells, whichever two of its corners it is given by.
struct CellBox {
    Vector2Int min, max;

    CellBox(Vector2Int a, Vector2Int b);
    bool Has(Vector2Int cell) const {
        return cell.x >= min.x && cell.x <= max.x && cell.y >= min.y && cell.y <= max.y;
    }
    int64_t Count() const { return (int64_t(max.x) - min.x + 1) * (int64_t(max.y) - min.y + 1); }
};

class TileSelection {
public:
    explicit TileSelection(EditorScreen& editor) : editor(editor) {}

    CellSet Cells;
    bool SelectAdditive = false;  // taps and boxes add to it; so does the Control key
    bool IsSelectAdditive() const;

    bool HasSelectableTileAt(Vector2Int cell) const;
    // These tell whether the selection has become another one. The caller records it.
    bool SelectPoint(Vector2Int cell);  // an additive tap on a selected cell takes it out
    bool SelectBox(Vector2Int start, Vector2Int end, bool additive);

    // These record themselves.
    void SelectAll();
    void ClearSelection();
    void DeleteSelection();
    void RegisterSelectionChange();

    void ClearSelectionInternal();
    void DeleteSelectionInternal();
    void UpdateSelection();  // shows it

    static CellBox GetSelectionBox(const CellSet& cells);
    static Vector2Int GetSelectionCenter(const CellSet& cells);

private:
    EditorScreen& editor;
};

}
