/*
 * Reads and edits the properties and offsets of all selected objects at once. Both go through
 * ForObjects, which pairs cells with the level's objects and their kinds in the catalogue.
 * Property edits meet in Apply, where a lambda gives the text for each object. An edit takes a
 * fresh copy of the data from EditObject, changes it, and then has UpdateEntity bring the game's
 * entity in line.
 */
#include "src/features/editor/tiles/SelectedTileProperties.h"

#include <set>

#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

namespace {

// What the editor shows: also what old levels store under an earlier name.
const std::string& ShownValue(const ObjectTileData& data, const TileProperty& property) {
    // The current name wins over earlier ones, which are tried in their order. The result refers
    // into the data or the property, so it must not be kept across an edit of the object.
    if (const std::string* value = data.properties.Find(property.name)) return *value;
    for (const std::string& name : property.prevNames) {
        if (const std::string* value = data.properties.Find(name)) return *value;
    }
    return property.defaultValue;
}

}

const CellSet& SelectedTileProperties::SelectedCells() const { return editor.selection->Cells; }

// Walks the shorter side: with 5000 cells and 40 objects, the 40 objects are checked against the
// cells. So the order of visits depends on the sizes. A call may replace the data of its cell, as
// EditObject does, but must not add or remove objects.
template <class Call>
void SelectedTileProperties::ForObjects(const CellSet& cells, Call&& call) const {
    const auto& objects = editor.LevelData->objectTiles;
    auto visit = [&](Vector2Int cell, const std::shared_ptr<ObjectTileData>& data) {
        if (const Tile* tile = GetLevelCatalogue().FindTile(data->tileId)) call(cell, data, *tile);
    };
    if (cells.Count() > objects.Count()) {
        for (const auto& [cell, data] : objects) {
            if (cells.Has(cell)) visit(cell, data);
        }
        return;
    }
    for (Vector2Int cell : cells) {
        if (const auto* data = objects.Find(cell)) visit(cell, *data);
    }
}

// The first object's kind gives the list, and later kinds strike out what they lack or hold in an
// incompatible form: A, B, C followed by a kind with only B leaves B. A kind equal to the last one
// visited can strike out nothing more and is skipped.
SelectedTileProperties::Common SelectedTileProperties::GetSelectionCommonProperties() const {
    Common common;
    const Tile* last = nullptr;
    ForSelected([&](Vector2Int, const std::shared_ptr<ObjectTileData>& data, const Tile& tile) {
        if (common.tiles.empty()) {
            for (const TileProperty& property : tile.properties) common.properties.push_back(&property);
            common.firstEntity = editor.game->GetEntityWithId(data->entityId);
        } else if (&tile != last) {
            std::erase_if(common.properties, [&](const TileProperty* property) {
                const TileProperty* own = tile.FindProperty(property->name);
                return !own || !own->IsCompatible(*property);
            });
        }
        last = &tile;
        common.tiles.push_back(data);
    });
    return common;
}

// Compares texts as shown, so a default counts like a stored value. Objects without the property
// have no say; if none has it, the result is empty too.
std::optional<std::string> SelectedTileProperties::GetSelectionUniqueValue(
    const TileProperty& property) const {
    std::optional<std::string> unique;
    bool differs = false;
    ForSelected([&](Vector2Int, const std::shared_ptr<ObjectTileData>& data, const Tile& tile) {
        const TileProperty* own = tile.FindProperty(property.name);
        if (!own || differs) return;
        const std::string& value = ShownValue(*data, *own);
        if (!unique) unique = value;
        differs = *unique != value;
    });
    return differs ? std::nullopt : unique;
}

template <class ValueOf>
void SelectedTileProperties::Apply(
    const CellSet& cells, const TileProperty& property, bool registerChange, ValueOf&& valueOf) {
    ForObjects(cells, [&](Vector2Int cell, const std::shared_ptr<ObjectTileData>& data, const Tile& tile) {
        const TileProperty* own = tile.FindProperty(property.name);
        if (!own) return;
        // Copied before EditObject replaces the data that the text may come from.
        const std::string value = valueOf(*data, *own);
        ObjectTileData& edited = editor.placing->EditObject(cell);
        // The kind's own default decides: for the text 3, a kind with default 3 drops its entry,
        // while one with default 1 stores it.
        if (value != own->defaultValue) {
            edited.properties.Set(own->name, value);
        } else {
            // The default is never stored. What an old level has under an earlier name would show through.
            edited.properties.Remove(own->name);
            for (const std::string& name : own->prevNames) edited.properties.Remove(name);
        }
        editor.placing->UpdateEntity(cell);
    });
    // Once after the loop, so the whole selection makes a single step of the history.
    if (registerChange) editor.RegisterChange("editor_change_edit_object_properties", true);
}

void SelectedTileProperties::ApplyProperty(
    const TileProperty& property, const std::string& value, bool registerChange) {
    Apply(SelectedCells(), property, registerChange, [&](const ObjectTileData&, const TileProperty&) {
        return value;
    });
}

void SelectedTileProperties::ApplyPropertyColorAlpha(
    const TileProperty& property, float alpha, bool registerChange) {
    // The text is worked out for each object, so a red and a blue one stay red and blue and share
    // only the alpha.
    Apply(
        SelectedCells(), property, registerChange, [&](const ObjectTileData& data, const TileProperty& own) {
            Color color = Color::White();
            TryParse(data.properties.GetOr(own.name, own.defaultValue), color);
            color.a = alpha;
            return ToText(color);
        });
}

void SelectedTileProperties::ResetProperty(const TileProperty& property) {
    Apply(SelectedCells(), property, true, [&](const ObjectTileData&, const TileProperty& own) {
        return own.defaultValue;
    });
}

std::vector<int32_t> SelectedTileProperties::GetSelectedIds() const {
    std::vector<int32_t> ids;
    ForSelected([&](Vector2Int, const std::shared_ptr<ObjectTileData>& data, const Tile&) {
        ids.push_back(data->entityId);
    });
    return ids;
}

void SelectedTileProperties::ApplyProperty(
    const TileProperty& property, const std::string& value, const std::vector<int32_t>& entityIds) {
    const std::set<int32_t> wanted(entityIds.begin(), entityIds.end());
    CellSet cells;
    // Ids are looked up in the level as it is now, so an object that has moved is still found, and
    // one that was deleted matches nothing.
    for (const auto& [cell, data] : editor.LevelData->objectTiles) {
        if (wanted.contains(data->entityId)) cells.Add(cell);
    }
    Apply(cells, property, true, [&](const ObjectTileData&, const TileProperty&) { return value; });
}

void SelectedTileProperties::ApplyOffset(
    float offsetX, bool additiveX, float offsetY, bool additiveY, bool registerChange) {
    ForSelected([&](Vector2Int cell, const std::shared_ptr<ObjectTileData>&, const Tile&) {
        Vector2& offset = editor.placing->EditObject(cell).offset;
        // Each axis adds or replaces by itself: from {0.5, 0}, an additive 0.25 for x and a plain
        // 1 for y give {0.75, 1}.
        offset = {additiveX ? offset.x + offsetX : offsetX, additiveY ? offset.y + offsetY : offsetY};
        editor.placing->UpdateEntity(cell);
    });
    if (registerChange) editor.RegisterChange("editor_change_edit_object_properties", true);
}

}
