// Two families of texts go through here. Up to version 2 they hold the level's own members: maps are records
// by key or lists of {Key, Value}. From version 3 on maps are lists whose elements carry their keys. Both are
// read alike; the second is written.
#include "src/shared/level/files/LevelJson.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

// Enumerations of levels are numbers in these texts.
static Json ToJson(FillMode value) { return static_cast<int32_t>(value); }
static Json ToJson(BlendMode value) { return static_cast<int32_t>(value); }
static Json ToJson(ObjectSortingLayer value) { return static_cast<int32_t>(value); }

static Json ToJson(const SharedText& text) { return text.Get(); }
static void FromJson(const Json& json, SharedText& text) { text = FromJson<std::string>(json); }

// Of a list, or of a record whose member names are the keys.
template <class Read>
static void ReadEach(const Json& json, Read&& read) {
    // A missing value is no error: nothing is read and the target keeps what it held.
    if (json.IsNone()) return;
    if (json.GetKind() == Json::Kind::LIST) {
        for (const Json& element : json.GetElements()) read(element);
    } else {
        // The member names are dropped here, so `read` has to find the key inside the value.
        for (const Json::Member& member : json.GetMembers()) read(member.value);
    }
}

// A property value is a record with one member for each kind of value.

static std::string_view MemberName(RavuPropertyKind kind) {
    // The position in this list is the number of the kind. It has to follow the order of
    // RavuPropertyKind, and a new kind needs its name here, or the lookup below runs past the end.
    static constexpr std::string_view NAMES[] = {"boolValue",    "intValue",        "floatValue",
                                                 "stringValue",  "vectorValue",     "colorValue",
                                                 "intListValue", "vectorListsValue"};
    return NAMES[static_cast<int>(kind)];
}

static RavuPropertyValue ReadValue(RavuPrefabPropertyId id, const Json& json) {
    // The id decides which member counts, not the text. If the kind is the one for floatValue, an
    // intValue beside it is ignored.
    const RavuPropertyKind kind = GetKind(id);
    const Json* value = json.Find(MemberName(kind));
    return RavuPropertyValue::OfKind(kind, [value](auto content) {
        // With a missing or null member, the content stays as OfKind passed it in.
        if (value && !value->IsNone()) FromJson(*value, content);
        return content;
    });
}

static Json ToJson(const RavuPropertyValue& value) {
    // Writes all eight members whatever the kind; ReadValue later picks the right one by the id.
    return Json::Record(
        {{"boolValue", value.BoolValue()},
         {"intValue", value.IntValue()},
         {"floatValue", value.FloatValue()},
         {"stringValue", value.StringValue()},
         {"vectorValue", ToJson(value.VectorValue())},
         {"colorValue", ToJson(value.ColorValue())},
         {"intListValue", ToJson(value.IntListValue())},
         {"vectorListsValue", ToJson(value.VectorListsValue())}});
}

static void FromJson(const Json& json, RavuPropertyMap& properties) {
    if (json.IsNone()) return;
    if (json.GetKind() == Json::Kind::LIST) {
        for (const Json& entry : json.GetElements()) {
            const auto id = FromJson<RavuPrefabPropertyId>(entry["id"]);
            properties.Set(id, ReadValue(id, entry["value"]));
        }
    } else {
        // In the record form the member name is the id, and the value stands there directly,
        // without the {id, value} entry of the list form.
        for (const auto& [name, value] : json.GetMembers()) {
            const auto id = FromJson<RavuPrefabPropertyId>(name);
            properties.Set(id, ReadValue(id, value));
        }
    }
}

static Json ToJson(const RavuPropertyMap& properties) {
    Json list = Json::List();
    // This map hands out the value before the id, the other way round from the other maps here.
    for (const auto& [value, id] : properties) {
        list.Add(Json::Record({{"id", static_cast<int32_t>(id)}, {"value", ToJson(value)}}));
    }
    return list;
}

// The userPrefabId and userPrefabObjectId of an object aren't listed, so these texts don't carry
// them.
DESCRIBE(RavuObjectData, id, prefabId, pos, scale, rotation, tag, properties, layerId, parentId, childrenIds)
DESCRIBE(
    RavuLayer, id, name, active, hidden, locked, sortingLayer, parallaxFactor, parallaxFixedSize, objectIds)

// Tiles stand as {pos, ...} or as {Key, Value}.

template <class Tile>
static void ReadTile(const Json& element, Vector2Int& cell, Tile& tile) {
    // A "Value" member tells the two forms apart. In {"Key": cell, "Value": {"tileId": 5}} the
    // tile is the inner record; in {"pos": cell, "tileId": 5} its fields stand beside the cell, so
    // the whole element is read as the tile.
    const Json* pair = element.Find("Value");
    FromJson(element[pair ? "Key" : "pos"], cell);
    FromJson(pair ? *pair : element, tile);
}

static void FromJson(const Json& json, TileLayer& tiles) {
    ReadEach(json, [&](const Json& element) {
        Vector2Int cell;
        // Made anew for each element, so a field that one tile leaves out isn't taken over from
        // the tile before.
        GenericTileData tile;
        ReadTile(element, cell, tile);
        tiles.Set(cell, tile);
    });
}

static Json ToJson(const TileLayer& tiles) {
    Json list = Json::List();
    for (const auto& [cell, tile] : tiles) {
        // The form without "Value", which ReadTile reads from the element itself.
        list.Add(Json::Record({{"pos", ToJson(cell)}, {"tileId", tile.tileId}}));
    }
    return list;
}

// The texts of a tile or an action stand as a record by name or as a list of {name, value}.
static void FromJson(const Json& json, OrderedMap<std::string, std::string>& texts) {
    if (json.IsNone()) return;
    if (json.GetKind() == Json::Kind::LIST) {
        for (const Json& text : json.GetElements()) {
            texts.Set(FromJson<std::string>(text["name"]), FromJson<std::string>(text["value"]));
        }
    } else {
        for (const auto& [name, value] : json.GetMembers()) texts.Set(name, FromJson<std::string>(value));
    }
}

static Json ToJson(const OrderedMap<std::string, std::string>& texts) {
    Json list = Json::List();
    for (const auto& [name, value] : texts) list.Add(Json::Record({{"name", name}, {"value", value}}));
    return list;
}

DESCRIBE(ObjectTileData, tileId, entityId, offset, properties)

using ObjectTiles = RecordMap<Vector2Int, ObjectTileData>;

static void FromJson(const Json& json, ObjectTiles& tiles) {
    ReadEach(json, [&](const Json& element) {
        Vector2Int cell;
        // The map keeps the pointer, so each cell needs a record of its own; with a shared one,
        // all cells would show the last tile read.
        auto tile = std::make_shared<ObjectTileData>();
        ReadTile(element, cell, *tile);
        tiles.Set(cell, tile);
    });
}

static Json ToJson(const ObjectTiles& tiles) {
    Json list = Json::List();
    for (const auto& [cell, tile] : tiles) {
        Json record = ToJson(*tile);
        // The cell is the key of the map and no member of the tile, so it has to be added for
        // ReadTile to find it.
        record.Set("pos", ToJson(cell));
        list.Add(std::move(record));
    }
    return list;
}

// Objects and scripts carry their ids.

using Objects = RecordMap<int32_t, RavuObjectData>;

static void FromJson(const Json& json, Objects& objects) {
    ReadEach(json, [&](const Json& element) {
        auto object = std::make_shared<RavuObjectData>(FromJson<RavuObjectData>(element));
        // The key is the id inside the object. If the objects stand in a record, its member names
        // don't matter.
        objects.Set(object->id, object);
    });
}

static Json ToJson(const Objects& objects) {
    Json list = Json::List();
    for (const auto& [id, object] : objects) list.Add(ToJson(*object));
    return list;
}

using Scripts = RecordMap<std::string, GameScript>;

static void FromJson(const Json& json, Scripts& scripts) {
    ReadEach(json, [&](const Json& element) {
        // Scripts pass through SerializedGameScript in both directions; ToSerialized is the way
        // back.
        auto script = std::make_shared<GameScript>(FromJson<SerializedGameScript>(element));
        // A record by key is the old form. Its scripts are accepted only while they have no
        // actions; one with actions fails the whole level rather than being loaded without them.
        if (json.GetKind() == Json::Kind::RECORD && !script->actions.empty()) {
            throw JsonError("the scripts of such an old level can't be read");
        }
        scripts.Set(script->id, script);
    });
}

static Json ToJson(const Scripts& scripts) {
    Json list = Json::List();
    for (const auto& [id, script] : scripts) list.Add(ToJson(script->ToSerialized()));
    return list;
}

// What isn't listed is neither read nor written, so userPrefabs, brushes, patterns, colorPalette,
// ravuScripts and variables keep what a new level holds. Something has to follow
// serializationVersion, because ExtractSerializationVersion looks for the comma behind its number.
DESCRIBE(
    StoredLevelData, id, version, serializationVersion, ravuLevel, underDecorationTiles,
    backgroundDecorationTiles, terrainTiles, floatingZoneTiles, objectTiles, foregroundDecorationTiles,
    objects, layers, authorTime, authorLapTimes, silverMedalTime, goldMedalTime, laps, centerCamera, scripts,
    theme, customBackgroundColor, customTerrainFillMode, customTerrainPatternId, customTerrainPatternTiling,
    customTerrainPatternOffset, customTerrainColor, customTerrainSecondaryColor, customTerrainBlendMode,
    customTerrainBorderColor, customTerrainBorderThickness, customTerrainCornerRadius,
    customTerrainRoundReflexAngles, customTerrainRoundCollider, customTerrainFriction, defaultMusic, musicIds,
    allowDirectionChange, disableReplays, disableRevivePads, disableStartAnimation, gravity)

static std::shared_ptr<LevelData> ReadLevel(const Json& json) {
    // Share texts come through here too, so a share whose levelData is null ends in this error.
    if (json.IsNone()) throw JsonError("the text has no level data");
    auto level = std::make_shared<LevelData>();
    FromJson(json, static_cast<StoredLevelData&>(*level));
    // Has to come after FromJson, which fills this member from the text. The level now has the
    // members of the newest version; if it kept a 9, Encode would write it as text again and lose
    // what that form can't hold.
    level->serializationVersion = LevelData::SERIALIZATION_VERSION;
    return level;
}

namespace LevelJson {

int32_t ExtractSerializationVersion(std::string_view json) {
    constexpr std::string_view KEY = "serializationVersion\":";
    // A plain search, so the version is known before the text is parsed. It finds the name only if
    // the colon follows the quote without a space.
    const size_t key = json.find(KEY);
    // If the key wasn't found, this search starts at npos and finds nothing either, so one check
    // below covers both.
    const size_t end = json.find(',', key);
    if (key == std::string_view::npos || end == std::string_view::npos) {
        throw FormatError("The text has no serialization version");
    }
    // In {"id":"a","serializationVersion":9,"laps":3} the key is found at 11 and is 22 characters
    // long, so the number starts at 33. The comma is at 34, which leaves 34 - 11 - 22 = 1
    // character, the 9.
    return Parse<int32_t>(json.substr(key + KEY.size(), end - key - KEY.size()));
}

std::shared_ptr<LevelData> ReadLevelData(std::string_view json) { return ReadLevel(Json::Parse(json)); }

LevelShareData ReadLevelShareData(std::string_view text) {
    const Json json = Json::Parse(text);
    LevelShareData share;
    share.localLevel = FromJson<LocalLevel>(json["localLevel"]).CreateShareable();
    share.levelData = ReadLevel(json["levelData"]);
    // The replay may be missing; the share then keeps what a new one holds. The level data may
    // not, as ReadLevel throws without it.
    if (const Json* replay = json.Find("authorReplay")) FromJson(*replay, share.authorReplay);
    return share;
}

std::string Write(const LevelData& level) {
    // The cast picks the described base, so only the members listed for StoredLevelData are
    // written. The version in the text is the level's own and isn't raised here.
    return ToJson(static_cast<const StoredLevelData&>(level)).ToString();
}

}
}
