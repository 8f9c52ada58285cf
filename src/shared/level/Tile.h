// The catalogue's entry for one kind of tile: what tile levels name by its id.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"

namespace Brastel {

DESCRIBED_ENUM(
    TilePropertyType, BOOL, INT, FLOAT, STRING, ENUM, SPRITE, SCRIPT, LINK, COLOR, UNRESTRICTED_INT,
    UNRESTRICTED_FLOAT)

// Something that the author can set on an object tile. Values are texts.
struct TileProperty {
    std::string name;
    std::vector<std::string> prevNames;  // the editor also shows what old levels store under these
    TilePropertyType type{};
    std::string defaultValue;
    float min = 0, max = 0, step = 0;
    float dragSpeed = 0.1f;  // change for each dragged unit
    bool dragSpeedBasedOnZoom = false;
    int32_t maxLength = 0;  // of a text; 0: no limit
    std::vector<std::string> enumValues;
    int32_t maxLinks = 0;  // 0: no limit
    bool advanced = false;
    bool optional = false;

    // Whether tiles with this property and with the other one can be edited together.
    bool IsCompatible(const TileProperty& other) const;
};
DESCRIBE(
    TileProperty, name, prevNames, type, defaultValue, min, max, step, dragSpeed, dragSpeedBasedOnZoom,
    maxLength, enumValues, maxLinks, advanced, optional)

struct Tile {
    std::string id;
    std::string name;  // for developers

    // Pictures by layer; empty where the tile doesn't go.
    std::string decorationTile, tile, iceTile, floatingZoneTile;
    std::string prefab;  // the template of the entity that an object tile becomes

    // How the editor's picker shows the tile, and its family.
    std::string editorItemPrefab, editorItemSprite, editorItemSpriteText;
    Color editorItemSpriteColor = Color::White();
    std::string editorParentItemPrefab, editorParentItemSprite, editorParentItemSpriteText;
    Color editorParentItemSpriteColor = Color::White();
    float editorItemRotation = 0;

    std::vector<TileProperty> properties;
    bool editorOnly = false;     // not offered in the picker
    bool usePlaceSize = false;   // placed by dragging out a size
    bool usePlaceAlign = false;  // with a choice of where in the cell
    bool deprecated = false;     // not offered any more; still loads

    // Set when the catalogue is read.
    std::vector<std::shared_ptr<const Tile>> subtiles;  // its variants
    const Tile* parentTile = nullptr;                   // itself, unless it is another one's variant
    bool subtile = false;

    const TileProperty* FindProperty(std::string_view name) const;  // null when the tile lacks it
};
DESCRIBE(
    Tile, id, name, decorationTile, tile, iceTile, floatingZoneTile, prefab, editorItemPrefab,
    editorItemSprite, editorItemSpriteText, editorItemSpriteColor, editorParentItemPrefab,
    editorParentItemSprite, editorParentItemSpriteText, editorParentItemSpriteColor, editorItemRotation,
    editorOnly, usePlaceSize, usePlaceAlign, deprecated)

}
