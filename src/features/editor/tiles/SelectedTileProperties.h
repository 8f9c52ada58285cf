// What the selected object tiles have in common, and changes of all of them at once.
//
// With `registerChange` an edit ends with a step of the history. A drag or a slider says so only at its end.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "src/features/editor/tiles/EditorLevelData.h"
#include "src/shared/level/Tile.h"

namespace Brastel {

class EditorScreen;
class Entity;

class SelectedTileProperties {
public:
    explicit SelectedTileProperties(EditorScreen& editor) : editor(editor) {}

    struct Common {
        std::vector<const TileProperty*> properties;  // as the first one's kind has them
        std::vector<std::shared_ptr<const ObjectTileData>> tiles;
        Entity* firstEntity = nullptr;  // null when the game has none
    };
    // Without tiles when no object is selected.
    Common GetSelectionCommonProperties() const;
    // Null when two of them differ.
    std::optional<std::string> GetSelectionUniqueValue(const TileProperty& property) const;

    void ApplyOffset(float offsetX, bool additiveX, float offsetY, bool additiveY, bool registerChange);
    void ApplyProperty(const TileProperty& property, const std::string& value, bool registerChange);
    void ApplyPropertyColorAlpha(const TileProperty& property, float alpha, bool registerChange);
    void ResetProperty(const TileProperty& property);

    // For answers that come later, when something else may be selected: those that are still there get it.
    std::vector<int32_t> GetSelectedIds() const;
    void ApplyProperty(
        const TileProperty& property, const std::string& value, const std::vector<int32_t>& entityIds);

private:
    // With the cell, the data and its kind.
    template <class Call>
    void ForSelected(Call&& call) const {
        ForObjects(SelectedCells(), call);
    }
    template <class Call>
    void ForObjects(const CellSet& cells, Call&& call) const;
    const CellSet& SelectedCells() const;
    // Stores the text that `valueOf` gives for each one.
    template <class ValueOf>
    void Apply(const CellSet& cells, const TileProperty& property, bool registerChange, ValueOf&& valueOf);

    EditorScreen& editor;
};

}
