/*
 * Finds the numbers of objects and layers in the records of a level and hands each to a callback.
 * LinkWalk goes through the fields that Layout lists, and its Visit overloads pick out those that
 * hold links. ChangeLinks puts what the callbacks return in place of the old numbers. ObjectLinks
 * runs the same walk with callbacks that note each number and give it back unchanged.
 */
#include "src/shared/level/ObjectLinks.h"

#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/files/LevelLayout.h"

namespace Brastel {

namespace {

// The callback isn't asked about 0, as that names nothing.
void Change(int32_t& id, const LinkChange& change) {
    if (const int32_t changed = id == 0 ? 0 : change(id); changed != id) id = changed;
}

// Numbers that become 0 are dropped, but zeros that were there stay. With 5 changed to 9 and 7 to
// 0, the list 5, 0, 7 becomes 9, 0.
void Change(std::vector<int32_t>& ids, const LinkChange& change) {
    std::vector<int32_t> changed;
    for (int32_t id : ids) {
        const int32_t now = id == 0 ? 0 : change(id);
        if (now != 0 || id == 0) changed.push_back(now);
    }
    if (changed != ids) ids = std::move(changed);
}

// Goes through records as if it were their file, and stops where they name something.
class LinkWalk {
public:
    LinkWalk(const LinkChange& object, const LinkChange& layer) : object(object), layer(layer) {}

    template <class... Fields>
    void operator()(Fields&... fields) {
        (Visit(fields), ...);
    }
    void Optional(const RavuValuePtr& value) { Visit(value); }
    int Nest() const { return 0; }
    // Records in memory are walked in the layout of the current version.
    const int32_t version = LevelData::SERIALIZATION_VERSION;

private:
    template <class T>
    void Visit(T& field) {
        // Tells the kinds of fields apart by what they offer: a record with a layout, a shared
        // pointer, a list of pointers, a map of pointers. Anything else, such as a plain number or
        // text, is passed over without an error, so a new type that holds links needs its own
        // overload.
        if constexpr (LevelRecord<T>) {
            Layout(*this, field);
        } else if constexpr (requires { field.use_count(); }) {
            if (field) Visit(*field);
        } else if constexpr (requires { field.begin()->use_count(); }) {
            for (const auto& record : field) Visit(record);
        } else if constexpr (requires { field.begin()->value.use_count(); }) {
            for (const auto& [key, record] : field) Visit(record);
        }
    }

    // Levels of objects.
    void Visit(RavuObjectData& data) {
        // Linked objects count only for prefabs of type BUTTON. Where the catalogue doesn't know
        // the prefab, the list stays as it is.
        const IntListPtr links = data.GetIntListProperty(RavuPrefabPropertyId::LINKED_OBJECTS, nullptr);
        const RavuPrefab* prefab = links ? GetLevelCatalogue().FindRavuPrefab(data.prefabId) : nullptr;
        if (prefab && prefab->info->type == RavuPrefabType::BUTTON) Change(*links, object);
    }
    void Visit(RecordList<RavuObjectData>& together) {
        // All numbers are gathered before the first object is walked, since an object can link to
        // a later one of the group.
        OrderedSet<int32_t> own;
        for (const auto& data : together) own.Add(data->id);
        // Links within the group stay and don't reach the outer callback. If objects 3 and 4 link
        // to 4 and 9, only 9 is passed on.
        const LinkChange outwards = [&](int32_t id) { return own.Has(id) ? id : object(id); };
        for (const auto& data : together) LinkWalk(outwards, layer)(*data);
    }
    void Visit(RavuScriptAction& action) { Layout(*this, action); }
    void Visit(RavuValue& value) {
        if (value.type == RavuValueType::OBJECT_CONSTANT) Change(value.intValue, object);
        if (value.type == RavuValueType::LAYER_CONSTANT) Change(value.intValue, layer);
        if (value.type == RavuValueType::OBJECT_SET_CONSTANT && value.intListValue) {
            Change(*value.intListValue, object);
        }
        // Values nest, so constants deep within an expression are reached by this recursion.
        if (value.subValues) Visit(*value.subValues);
    }

    // Levels of tiles.
    void Visit(ObjectTileData& data) {
        const Tile* tile = GetLevelCatalogue().FindTile(data.tileId);
        if (!tile || data.properties.IsEmpty()) return;
        for (const TileProperty& property : tile->properties) {
            const bool isLink = property.type == TilePropertyType::LINK;
            std::string* text = isLink ? data.properties.Find(property.name) : nullptr;
            std::vector<int32_t> ids;
            // Links of tiles are stored as text. A text that can't be read as a list of numbers is
            // left alone.
            if (!text || !TryParse(*text, ids)) continue;
            Change(ids, object);
            if (std::string changed = ToText(ids); changed != *text) *text = std::move(changed);
        }
    }
    void Visit(GameScriptAction& action) {
        // LINK_ENTERING_ENTITY stands for no particular object, so it is kept and never given to
        // the callback, even when all links are being forgotten.
        const LinkChange entity = [this](int32_t id) {
            return id == GameScriptAction::LINK_ENTERING_ENTITY ? id : object(id);
        };
        for (GameScriptAction::AnyProperty* property : action.properties) {
            const GameScriptPropertyValue value = property->Get();
            // The variant holds pointers to the property's own value, so the change lands in the
            // action itself.
            if (auto* const* id = std::get_if<int32_t*>(&value)) Change(**id, entity);
            if (auto* const* ids = std::get_if<std::vector<int32_t>*>(&value)) Change(**ids, entity);
        }
    }

    // Only references: both callbacks must outlive the walk.
    const LinkChange &object, &layer;
};

}

template <class Record>
void ChangeLinks(Record& record, const LinkChange& object, const LinkChange& layer) {
    LinkWalk(object, layer)(record);
}
// The template's body is in this source file alone, so a record type that isn't listed here
// compiles elsewhere but doesn't link.
template void ChangeLinks(RavuObjectData&, const LinkChange&, const LinkChange&);
template void ChangeLinks(RecordList<RavuObjectData>&, const LinkChange&, const LinkChange&);
template void ChangeLinks(RavuUserPrefab&, const LinkChange&, const LinkChange&);
template void ChangeLinks(RavuScript&, const LinkChange&, const LinkChange&);
template void ChangeLinks(RavuValue&, const LinkChange&, const LinkChange&);
template void ChangeLinks(RecordList<RavuScriptAction>&, const LinkChange&, const LinkChange&);
template void ChangeLinks(ObjectTileData&, const LinkChange&, const LinkChange&);
template void ChangeLinks(GameScript&, const LinkChange&, const LinkChange&);

ObjectLinks::ObjectLinks(const LevelData& level) {
    // Returning the same number keeps the record as it is; returning 0 would erase the link.
    const LinkChange object = [this](int32_t id) { return objects.Add(id), id; };
    const LinkChange layer = [this](int32_t id) { return layers.Add(id), id; };
    LinkWalk(object, layer)(
        level.objects, level.userPrefabs, level.ravuScripts, level.variables, level.objectTiles,
        level.scripts);
}

}
