// The catalogue's entry for one kind of object: what object levels name by its id.
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "src/shared/level/objects/RavuPrefabType.h"
#include "src/shared/level/objects/RavuPropertyValue.h"

namespace Brastel {

struct LevelData;

// How the editor shows a property.
DESCRIBED_ENUM(
    RavuPrefabPropertyType, BOOL, INT, FLOAT, STRING, ENUM, SPRITE, SCRIPT, LINK, COLOR, UNRESTRICTED_INT,
    UNRESTRICTED_FLOAT, VECTOR, PATTERN, PARTICLE_TEXTURE)

// A condition: the property has one of the values, which are parted by commas.
struct RavuPrefabPropertyValue {
    RavuPrefabPropertyId id{};
    std::string value;
};
DESCRIBE(RavuPrefabPropertyValue, id, value)

// Something that the author can set on an object.
struct RavuPrefabProperty {
    RavuPrefabPropertyId id{};
    RavuPrefabPropertyType type{};
    float min = 0, max = 0, step = 0;
    float dragSpeed = 0.1f;  // change for each dragged unit
    bool dragSpeedBasedOnZoom = false;
    int32_t maxLength = 0;  // of a text; 0: no limit
    std::vector<std::string> enumValues;
    int32_t maxLinks = 0;                             // 0: no limit
    std::vector<RavuPrefabPropertyValue> conditions;  // shown only when all hold

    // Whether objects with this property and with the other one can be edited together.
    bool IsCompatible(const RavuPrefabProperty& other) const;
};
DESCRIBE(
    RavuPrefabProperty, id, type, min, max, step, dragSpeed, dragSpeedBasedOnZoom, maxLength, enumValues,
    maxLinks, conditions)

// What templates of one kind share.
struct RavuPrefabInfo {
    RavuPrefabType type{};
    std::vector<RavuPrefabProperty> properties;  // in the order of the editor's panel
};
DESCRIBE(RavuPrefabInfo, type, properties)

struct RavuPrefab {
    int32_t id = 0;
    std::string name;    // for developers
    std::string prefab;  // the template of the objects that the game makes
    RavuPrefabMeshType meshType{};

    // Where the visual sits inside the object: at offset + scaledOffset * scale.
    Vector2 offset, scaledOffset, scale{1, 1};
    float rotation = 0;  // degrees

    // How the editor's picker shows the template, and its family.
    std::string editorItemPrefab, editorItemSprite, editorItemSpriteText;
    Color editorItemSpriteColor = Color::White();
    std::string editorParentItemPrefab, editorParentItemSprite, editorParentItemSpriteText;
    Color editorParentItemSpriteColor = Color::White();
    bool editorItemIgnoreOffsetAndScale = false;  // only the signs of the scale mirror the item

    bool usePlaceSize = false;                             // placed by dragging out a size
    bool hidden = false;                                   // not offered in the picker
    bool initOnTransformChange = false;                    // its look depends on its transform
    std::vector<RavuPrefabPropertyId> excludedProperties;  // of the shared ones

    // Set when the catalogue is read.
    std::vector<std::shared_ptr<const RavuPrefab>> subprefabs;  // its variants
    std::shared_ptr<const RavuPrefabInfo> info;
    const RavuPrefab* parentPrefab = nullptr;  // itself, unless it is another one's variant
    bool subprefab = false;
    std::vector<const RavuPrefabProperty*> properties;  // without the excluded ones
    // Where this template differs from others of its kind.
    std::vector<std::pair<RavuPrefabPropertyId, RavuPropertyValue>> defaults;

    const RavuPrefabProperty* FindProperty(RavuPrefabPropertyId id) const;  // null when the template lacks it

    // The value of an object that stores none. Terrain follows the theme of the level, so ask each time. All
    // throw an ArgumentError for a property of another kind and for one without a default (GRID_OFFSET,
    // PATHS).
    RavuPropertyValue GetDefaultValue(RavuPrefabPropertyId propertyId, const LevelData& level) const;
    bool GetDefaultBoolValue(RavuPrefabPropertyId propertyId, const LevelData& level) const;
    int32_t GetDefaultIntValue(RavuPrefabPropertyId propertyId, const LevelData& level) const;
    float GetDefaultFloatValue(RavuPrefabPropertyId propertyId, const LevelData& level) const;
    std::string GetDefaultStringValue(
        RavuPrefabPropertyId propertyId,
        const LevelData& level) const;  // empty: none
    Vector2 GetDefaultVectorValue(RavuPrefabPropertyId propertyId, const LevelData& level) const;
    Color GetDefaultColorValue(RavuPrefabPropertyId propertyId, const LevelData& level) const;
    IntListPtr GetDefaultIntListValue(RavuPrefabPropertyId propertyId, const LevelData& level) const;
};
DESCRIBE(
    RavuPrefab, id, name, prefab, meshType, offset, scaledOffset, scale, rotation, editorItemPrefab,
    editorItemSprite, editorItemSpriteText, editorParentItemPrefab, editorParentItemSprite,
    editorParentItemSpriteText, editorItemIgnoreOffsetAndScale, usePlaceSize, hidden, initOnTransformChange,
    excludedProperties)

// What all objects of a kind have in common where they store nothing; null for what is usual. The rules of
// the game know it: their row for each kind stands in src/shared/game/objects/ObjectKinds.cpp.
const RavuPropertyValue* FindKindDefault(RavuPrefabType type, RavuPrefabPropertyId id);

// A value from its text in the catalogue. Throws a FormatError for a text that doesn't fit and an
// ArgumentError for properties without a text form; what isn't a colour becomes white.
RavuPropertyValue Parse(RavuPrefabPropertyId id, std::string_view text);

}
