/*
 * Reads the kinds of tiles and prefabs from JSON and answers lookups by id. For each kind a
 * recursive `add` builds the record, resolves its shared properties, checks its defaults,
 * registers it and then does the same for its variants, which VariantsOf has first filled up with
 * the parent's members. Records refer to their parents by plain pointers, so Register keeps even
 * those alive that a later duplicate pushes out. GetLevelCatalogue runs the whole reading once and
 * keeps the result.
 */
#include "src/shared/level/LevelCatalogue.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/content/ContentFiles.h"
#include "engine/data/ColorText.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/TextFormat.h"
#include "src/shared/core/Colors.h"

namespace Brastel {

namespace {

// What levels may call tiles that have got other ids since.
constexpr std::pair<std::string_view, std::string_view> FORMER_TILE_IDS[] = {
    {"817a2b20-a6bd-5862-af83-d2ebb2a24aa2", "f634ab21-3066-494a-adeb-1797488a511f"},   // units
    {"86499e4a-338a-5ecb-8087-e09520e19778", "e4961bc6-f7cb-479d-8e61-12c8d474e123"}};  // images

// The variants inside a kind, each with what it takes over from it.
std::vector<Json> VariantsOf(Json kind, std::string_view member) {
    std::vector<Json> variants;
    if (!kind.Find(member)) return variants;
    // A copy, since the member is removed from the kind next. If it stayed, each variant would
    // inherit the list it stands in and the recursion in `add` would never end.
    const Json list = kind[member];
    kind.Remove(member);
    for (const Json& variant : list.GetElements()) {
        Json& whole = variants.emplace_back(kind);
        // Members are replaced whole, not merged: a variant with its own "defaults" has none of
        // its parent's. One that gives no id keeps its parent's id and so counts as a duplicate of
        // it.
        for (const auto& [name, value] : variant.GetMembers()) whole.Set(name, value);
    }
    return variants;
}

// Each property stands there whole, or as the name under which it stands among the shared ones.
template <class Property>
std::vector<Property> ReadProperties(const Json& list, const Json& shared, std::string_view key) {
    std::vector<Property> properties;
    for (const Json& entry : list.GetElements()) {
        Json property = entry.GetKind() == Json::Kind::TEXT ? shared[entry.ToText()] : entry;
        // A shared property needn't repeat its name: the entry "speed" takes shared["speed"] and,
        // if that lacks the key, gets "speed" under it.
        if (!property.Find(key)) property.Set(key, entry);
        properties.push_back(FromJson<Property>(property));
    }
    return properties;
}

template <class Kind>
void ReadColors(const Json& json, Kind& kind) {
    const auto read = [&](std::string_view member, Color& color) {
        // A missing member leaves the colour that the kind already has.
        if (const Json* text = json.Find(member)) color = ParseColor(text->ToText(), color);
    };
    read("editorItemSpriteColor", kind.editorItemSpriteColor);
    read("editorParentItemSpriteColor", kind.editorParentItemSpriteColor);
}

}

template <class Id, class Kind>
void LevelCatalogue::Register(
    OrderedMap<Id, std::shared_ptr<const Kind>>& kinds, const std::shared_ptr<Kind>& kind,
    std::string_view what) {
    if (const auto* existing = kinds.Find(kind->id)) {
        Log::Error(FormatText(
            "Duplicate {0} id {1} name={2} existing={3}",
            {Json(what), Json(kind->id), Json(kind->name), Json((*existing)->name)}));
        // Must come before Set, which drops the map's hold on the old kind while its variants
        // still point to it.
        replaced.push_back(*existing);
    }
    kinds.Set(kind->id, kind);
}

void LevelCatalogue::ReadTiles(std::string_view json) {
    const Json document = Json::Parse(json);
    // The lambda gets itself as an argument because it can't call itself by name. `json` is one
    // kind with its inherited members, while `document` stays the whole text with the shared
    // properties.
    const auto add = [&](const auto& add, const Json& json,
                         const Tile* parent) -> std::shared_ptr<const Tile> {
        auto tile = FromJson<std::shared_ptr<Tile>>(json);
        ReadColors(json, *tile);
        // A top-level tile is its own parent, so the pointer is never null; `subtile` tells the
        // two cases apart.
        tile->parentTile = parent ? parent : tile.get();
        tile->subtile = parent != nullptr;
        if (const Json* list = json.Find("properties")) {
            tile->properties = ReadProperties<TileProperty>(*list, document["properties"], "name");
        }
        if (const Json* defaults = json.Find("defaults")) {
            for (const auto& [name, value] : defaults->GetMembers()) {
                const auto property = std::ranges::find(tile->properties, name, &TileProperty::name);
                // Variants go through this as well. If a parent has the properties a and b and a
                // default for b, a variant that lists only a, without defaults of its own,
                // inherits the one for b and throws.
                if (property == tile->properties.end()) {
                    throw InvalidDataError(
                        "the tile " + tile->id + " has a default for " + name + ", which it lacks");
                }
                property->defaultValue = value.ToText();
            }
        }
        // Before the variants, so that they follow their parent in the map. The map points to this
        // same record, so subtiles added below show up there too.
        Register(tiles, tile, "tile");
        for (const Json& variant : VariantsOf(json, "subtiles")) {
            tile->subtiles.push_back(add(add, variant, tile.get()));
        }
        return tile;
    };
    for (const Json& tile : document["tiles"].GetElements()) add(add, tile, nullptr);
}

void LevelCatalogue::ReadRavuPrefabs(std::string_view json) {
    const Json document = Json::Parse(json);
    // Read before the prefabs, which look up their type here. Prefabs of one type share one info.
    OrderedMap<RavuPrefabType, std::shared_ptr<const RavuPrefabInfo>> infos;
    for (const auto& [name, list] : document["types"].GetMembers()) {
        auto info = std::make_shared<RavuPrefabInfo>();
        info->type = FromJson<RavuPrefabType>(name);
        info->properties = ReadProperties<RavuPrefabProperty>(list, document["properties"], "id");
        infos.Set(info->type, info);
    }

    const auto add = [&](const auto& add, const Json& json,
                         const RavuPrefab* parent) -> std::shared_ptr<const RavuPrefab> {
        auto prefab = FromJson<std::shared_ptr<RavuPrefab>>(json);
        ReadColors(json, *prefab);
        prefab->parentPrefab = parent ? parent : prefab.get();
        prefab->subprefab = parent != nullptr;
        prefab->info = infos.At(FromJson<RavuPrefabType>(json["type"]));
        for (const RavuPrefabProperty& property : prefab->info->properties) {
            const auto& excluded = prefab->excludedProperties;
            // These point into the info's own vector, which therefore must not change once prefabs
            // refer to it.
            if (std::ranges::find(excluded, property.id) == excluded.end())
                prefab->properties.push_back(&property);
        }
        if (const Json* defaults = json.Find("defaults")) {
            for (const auto& [name, value] : defaults->GetMembers()) {
                const auto id = FromJson<RavuPrefabPropertyId>(name);
                const auto& known = prefab->info->properties;
                // Checked against all properties of the type, so a default for an excluded
                // property is accepted.
                if (std::ranges::find(known, id, &RavuPrefabProperty::id) == known.end()) {
                    throw InvalidDataError(
                        "the prefab " + prefab->name + " has a default for " + name + ", which it lacks");
                }
                prefab->defaults.emplace_back(id, Parse(id, value.ToText()));
            }
        }
        Register(ravuPrefabs, prefab, "prefab");
        for (const Json& variant : VariantsOf(json, "subprefabs")) {
            prefab->subprefabs.push_back(add(add, variant, prefab.get()));
        }
        return prefab;
    };
    for (const Json& prefab : document["prefabs"].GetElements()) add(add, prefab, nullptr);
}

void LevelCatalogue::ReadTextures(std::string_view json) {
    const Json document = Json::Parse(json);
    FromJson(document["patterns"], patterns);
    FromJson(document["particleTextures"], particleTextures);
}

const Tile* LevelCatalogue::FindTile(std::string_view id) const {
    if (const auto* tile = tiles.Find(id)) return tile->get();
    const auto former =
        std::ranges::find(FORMER_TILE_IDS, id, &std::pair<std::string_view, std::string_view>::first);
    // Current ids are tried first, so a former id counts only while no tile bears it. The new id
    // goes through the same search and may itself be unknown, which gives null. Two entries that
    // name each other would recurse without end if neither tile existed.
    return former == std::end(FORMER_TILE_IDS) ? nullptr : FindTile(former->second);
}

const RavuPrefab* LevelCatalogue::FindRavuPrefab(int32_t id) const {
    const auto* prefab = ravuPrefabs.Find(id);
    return prefab ? prefab->get() : nullptr;
}

const LevelCatalogue& GetLevelCatalogue() {
    // Initialised once, even if several threads ask at the same time. If reading throws, nothing
    // is kept and the next call tries again.
    static const LevelCatalogue CATALOGUE = [] {
        const auto text = [](std::string_view address) {
            const std::optional<Bytes> text = ReadContentFile("text", address);
            if (!text) throw MissingValueError("The content has no " + std::string(address));
            return std::string(AsText(*text));
        };
        GetColors();  // levels and objects name them
        LevelCatalogue catalogue;
        catalogue.ReadTiles(text("data/tiles"));
        catalogue.ReadRavuPrefabs(text("data/ravuPrefabs"));
        catalogue.ReadTextures(text("data/levelTextures"));
        return catalogue;
    }();
    return CATALOGUE;
}

}
