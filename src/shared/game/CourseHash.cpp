// The level is copied without what is only looked at, in an order that no editor changes, and written as its
// file would be. Where objects are stands beside it, as groups round that: see CoursePlaces.h.
//
// Scripts can ask for any object, so all of them count where there are some. Groups count only where a run
// can tell that they are there: as a body, or to a script that gets hold of them.
#include "src/shared/game/CourseHash.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/files/Base64.h"
#include "engine/files/Cipher.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/CoursePlaces.h"
#include "src/shared/game/objects/ObjectKinds.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataWriter.h"
#include "src/shared/level/scripts/RavuScriptActions.h"
#include "src/shared/level/scripts/ScriptReach.h"

namespace Brastel {

namespace {

// Rebuilds a map in the order of its keys, so that the order in which entries were added doesn't
// reach the digest. In a map of records the result has its own, which callers may strip while the
// level stays as it is.
template <class Map>
Map Sorted(const Map& map) {
    const Map copy = map;  // with records of its own
    std::vector<typename Map::Entry> entries(copy.begin(), copy.end());
    std::ranges::sort(entries, {}, &Map::Entry::key);
    Map sorted;
    sorted.Reserve(entries.size());
    for (auto& [key, value] : entries) sorted.Set(key, std::move(value));
    return sorted;
}

// A tile that the catalogue doesn't know counts as a picture too.
bool IsPicture(const ObjectTileData& object) {
    const Tile* tile = GetLevelCatalogue().FindTile(object.tileId);
    return !tile || tile->prefab == "prefabs/objects/tile_image" ||
           tile->prefab == "prefabs/objects/tile_text";
}

// Tells objects that only show something from those that can affect a run. Spawns, entities and
// whatever reacts to touch are never pictures; the rest are when they have no physics. An unknown
// prefab is one.
bool IsPicture(const RavuObjectData& object, const LevelData& level) {
    using enum RavuPrefabPropertyId;
    const RavuPrefab* prefab = GetLevelCatalogue().FindRavuPrefab(object.prefabId);
    if (!prefab) return true;
    const ObjectKind& kind = ObjectKinds::Get(prefab->info->type);
    if (kind.type == RavuPrefabType::SPAWN || kind.entity || !kind.touches.empty()) return false;
    // An object without a physics type of its own takes the default of its prefab, which can
    // depend on the level.
    const int32_t standard = prefab->GetDefaultIntValue(PHYSICS_TYPE, level);
    return PhysicsType(object.GetIntProperty(PHYSICS_TYPE, standard)) == PhysicsType::NONE;
}

void DropLooks(ObjectTileData& object) {
    constexpr std::array LOOKS{"blendMode", "layer", "orderInLayer", "staticColor"};
    const Tile* tile = GetLevelCatalogue().FindTile(object.tileId);
    for (const auto& [name, value] : object.properties) {
        const TileProperty* property = tile ? tile->FindProperty(name) : nullptr;
        const bool isColor = property && property->type == TilePropertyType::COLOR;
        if (isColor || Contains(LOOKS, name)) object.properties.Remove(name);
    }
    // Sorted, so that the order in which properties were set doesn't count.
    object.properties = Sorted(object.properties);
}

void DropLooks(RavuObjectData& object) {
    const RavuPropertyMap all = std::exchange(object.properties, {});
    // Going through the enum rather than the map puts the properties back in one fixed order.
    for (const auto& [name, id] : ENUM_ENTRIES<RavuPrefabPropertyId>) {
        const RavuPropertyValue* value = all.Find(id);
        if (value && !IsLook(id)) object.properties.Set(id, *value);
    }
}

// --- Objects, and the groups around them

// From the space of an object to that of the level, as the game has it: groups may skew what is in them.
struct Frame {
    // (xx, xy) is where the x axis ends up, (yx, yy) where the y axis does, and (x, y) the origin.
    // It starts as a frame that changes nothing.
    double xx = 1, xy = 0, yx = 0, yy = 1, x = 0, y = 0;

    // Scales, then turns, then moves. With scale (2, 1), rotation 90 and position (5, 0), the
    // point (1, 0) becomes (2, 0), then (0, 2), then (5, 2).
    void PutInto(const RavuObjectData& around) {
        const double angle = double(around.rotation) * std::numbers::pi / 180;
        const double sine = std::sin(angle), cosine = std::cos(angle);
        // Axes are directions and pass 0 for `isPoint`, so that the position is added to the
        // origin alone.
        const auto put = [&](double& u, double& v, double isPoint) {
            const double wide = u * double(around.scale.x), high = v * double(around.scale.y);
            u = cosine * wide - sine * high + isPoint * double(around.pos.x);
            v = sine * wide + cosine * high + isPoint * double(around.pos.y);
        };
        put(xx, xy, 0);
        put(yx, yy, 0);
        put(x, y, 1);
    }
};

// Goes from the object outward through its parents, since each one's transform applies to the
// result of those inside it. An id that isn't found leaves the frame unchanged.
Frame FrameOf(const LevelData& level, int32_t objectId) {
    constexpr int DEEPEST = 100;  // levels from strangers may hold circles
    Frame frame;
    auto object = level.GetRavuObject(objectId);
    for (int depth = 0; object && depth < DEEPEST; ++depth) {
        frame.PutInto(*object);
        object = level.GetRavuObject(object->parentId);
    }
    return frame;
}

// Chooses the objects that belong to the course and splits each in two: what it is goes into the
// course for the digest, where it is goes into the places. It reads parents and transforms from
// the level itself, so changes to the copies don't disturb objects that come later.
class CourseObjects {
public:
    CourseObjects(const LevelData& level, bool isScripted)
        : level(level), isScripted(isScripted), reach(level) {}

    // Whatever isn't a picture counts. A group that is one counts only if a script holds it, other
    // pictures as soon as the level has any script.
    bool Count(const RavuObjectData& object) const {
        if (!IsPicture(object, level)) return true;
        const RavuPrefab* prefab = GetLevelCatalogue().FindRavuPrefab(object.prefabId);
        const bool isGroup = prefab && prefab->info->type == RavuPrefabType::GROUP;
        return isGroup ? reach.held.Has(object.id) : isScripted;
    }

    // The nearest one around it that counts; 0 for none.
    int32_t ParentOf(const RavuObjectData& object) const {
        // Remembers the ids already seen, so that parents in a circle end the search with 0.
        OrderedSet<int32_t> visited;
        for (int32_t id = object.parentId; id != 0 && visited.Add(id);) {
            const auto parent = level.GetRavuObject(id);
            if (!parent || Count(*parent)) return parent ? id : 0;
            // Groups that don't count are skipped: an object in such a group, itself inside a
            // moving body, gets the body as its parent.
            id = parent->parentId;
        }
        return 0;
    }

    void AddTo(StoredLevelData& course, CoursePlaces& places) const {
        OrderedSet<int32_t> hiddenLayers;
        for (const auto& layer : level.layers) {
            if (layer->hidden) hiddenLayers.Add(layer->id);
        }
        course.objects = Sorted(level.objects);
        for (const auto& [id, object] : course.objects) {
            if (!Count(*object)) {
                course.objects.Remove(id);
                continue;
            }
            // Has to come before `parentId` is replaced, as it needs the direct parent, even one
            // that doesn't count.
            TakePlace(*object, places);
            object->parentId = ParentOf(*object);
            object->userPrefabId = object->userPrefabObjectId = 0;
            if (hiddenLayers.Has(object->layerId)) {
                object->layerId = -1;  // it isn't there
            } else if (!reach.asksForLayers) {
                // Without a script that asks for layers, moving an object between visible ones
                // changes nothing.
                object->layerId = 0;
            }
            object->childrenIds.clear();
            // Comes after TakePlace, which may set PATHS anew, and so settles the final order of
            // the properties.
            DropLooks(*object);
        }
    }

private:
    // Collects the object's place as numbers in the space of the level and clears it in the
    // object, so that the digest doesn't depend on it. The order of the numbers matters, since
    // they are stored without names.
    void TakePlace(RavuObjectData& object, CoursePlaces& places) const {
        std::vector<double> numbers;
        const auto addPoint = [&](const Frame& frame, Vector2 point) {
            numbers.push_back(frame.xx * double(point.x) + frame.yx * double(point.y) + frame.x);
            numbers.push_back(frame.xy * double(point.x) + frame.yy * double(point.y) + frame.y);
        };
        const auto addAxes = [&](const Frame& frame) {
            constexpr double FAR = 30;  // what is turned or stretched moves most at its ends
            // An axis part that differs by 0.001 shows as 0.03, as it would at a point 30 units
            // out.
            for (double part : {frame.xx, frame.xy, frame.yx, frame.yy}) numbers.push_back(FAR * part);
        };
        const Frame own = FrameOf(level, object.id), around = FrameOf(level, object.parentId);
        addAxes(own);

        // The middle of an outline is where its author wants it, unless a script turns it about there.
        using enum RavuPrefabPropertyId;
        const VectorListsPtr paths = object.GetVectorListsProperty(PATHS, nullptr);
        if (paths && !reach.held.Has(object.id)) {
            const auto lengths = std::make_shared<std::vector<std::vector<Vector2>>>();
            for (const auto& path : *paths) {
                // Points are taken in level space, so moving the object's origin while the outline
                // stays where it is leaves them the same.
                for (Vector2 point : path) addPoint(own, point);
                // Keeps the number of points but not their values: a path of three becomes three
                // zero vectors, so the digest still notices an added point.
                lengths->emplace_back(path.size());
            }
            object.properties.Set(PATHS, RavuPropertyValue::VectorLists(lengths));
        } else {
            // The origin of the object itself, for those without an outline or held by a script.
            addPoint(own, {});
        }

        const bool isPlaced = reach.placedInGroup.Has(object.id);
        // A script that places an object within its group works in the group's space, so the
        // group's origin and axes count too. For one that only turns it, the axes are enough.
        if (isPlaced) addPoint(around, {});
        if (isPlaced || reach.turnedInGroup.Has(object.id)) addAxes(around);
        object.pos = object.scale = {};
        object.rotation = 0;
        places.Add(object.id, numbers);
    }

    const LevelData& level;
    const bool isScripted;
    const ScriptReach reach;
};

// As earlier versions had them, with all groups and to the last bit.
void AddFormerObjects(StoredLevelData& course, const LevelData& level, bool isScripted) {
    course.objects = Sorted(level.objects);
    for (const auto& [id, object] : course.objects) {
        if (!isScripted && IsPicture(*object, level)) {
            course.objects.Remove(id);
            continue;
        }
        // Worked out from the level, whose parents still have their own transforms, not from the
        // course being changed.
        const RavuTransform place = level.GetGlobalTransform(*object);
        std::tie(object->pos, object->scale, object->rotation) =
            std::tie(place.pos, place.scale, place.rotation);
        // `parentId` stays here; Ungrouped sets it to 0 beforehand.
        object->userPrefabId = object->userPrefabObjectId = object->layerId = 0;
        object->childrenIds.clear();
        DropLooks(*object);
    }
    for (const auto& layer : level.layers) {
        if (!layer->hidden) continue;
        course.layers.push_back(std::make_shared<RavuLayer>());
        // Of a hidden layer only the list of its objects is taken over; visible layers leave no
        // trace.
        course.layers.back()->objectIds = layer->objectIds;
    }
}

// Whether its author sees what is in a block.
void Unfold(const RavuScriptActionList& actions) {
    for (const auto& action : actions) {
        // Writes into the actions themselves, so the lists passed in must be copies, as those from
        // Sorted are.
        action->collapsed = false;
        if (const auto* block = dynamic_cast<ContainerRavuScriptAction*>(action.get()))
            Unfold(block->actions);
        // Both casts are tried on each action, so that a block of both kinds has both of its lists
        // visited.
        if (const auto* block = dynamic_cast<ConditionBlockRavuScriptAction*>(action.get()))
            Unfold(block->elseActions);
    }
}

// Names and dates of scripts are cleared, as they don't change what a script does. Variables are
// kept whole.
void AddScripts(StoredLevelData& course, const LevelData& level) {
    course.scripts = Sorted(level.scripts);
    for (const auto& [id, script] : course.scripts) {
        script->name.clear();
        script->creationDate = {};
    }
    course.variables = Sorted(level.variables);
    course.ravuScripts = Sorted(level.ravuScripts);
    for (const auto& [id, script] : course.ravuScripts) {
        script->name.clear();
        Unfold(script->actions);
    }
}

bool IsScripted(const LevelData& level) { return !level.scripts.IsEmpty() || !level.ravuScripts.IsEmpty(); }

// Everything but the objects.
StoredLevelData MakeCourse(const LevelData& level) {
    // Only what is copied by name below gets into the course, so a new level setting that affects
    // runs doesn't count until it is added here.
    StoredLevelData course;
    course.id.clear();
    course.ravuLevel = level.ravuLevel;
    course.laps = level.laps;
    course.gravity = level.gravity;
    course.allowDirectionChange = level.allowDirectionChange;
    AddScripts(course, level);

    course.terrainTiles = Sorted(level.terrainTiles);
    course.floatingZoneTiles = Sorted(level.floatingZoneTiles);
    course.objectTiles = Sorted(level.objectTiles);
    for (const auto& [cell, object] : course.objectTiles) {
        DropLooks(*object);
        // Pictures among the tiles stay as soon as there is a script, as with the other objects.
        if (!IsScripted(level) && IsPicture(*object)) course.objectTiles.Remove(cell);
    }
    course.customTerrainCornerRadius = level.GetTerrainCornerRadius();
    course.customTerrainRoundReflexAngles = level.GetTerrainRoundReflexAngles();
    course.customTerrainRoundCollider = level.GetTerrainRoundCollider();
    course.customTerrainFriction = level.GetTerrainFriction();
    return course;
}

// Players keep it with their runs, from version 18 of the files. Newer fields must not change it in levels
// that don't use them.
std::string DigestOf(const StoredLevelData& course) {
    LevelDataWriter writer;
    writer.WriteSince(18, course);
    // Base64 has no spaces, which lets GetCourseHash use one to set the places apart. Any change
    // in what the writer puts out changes the digest.
    return ToBase64(Sha256(writer.data));
}

std::string GetFormerHash(const LevelData& level) {
    StoredLevelData course = MakeCourse(level);
    AddFormerObjects(course, level, IsScripted(level));
    return DigestOf(course);
}

// The level as it was before its author put things in order.
std::shared_ptr<LevelData> Ungrouped(const LevelData& level) {
    // Built on the level that was passed in, not on the copy: both the choice of groups and the
    // global transforms need the parents that the loop removes.
    const CourseObjects objects(level, IsScripted(level));
    const auto ungrouped = std::make_shared<LevelData>(level);
    for (const auto& [id, object] : ungrouped->objects) {
        const auto source = level.GetRavuObject(id);
        const RavuTransform place = level.GetGlobalTransform(*source);
        std::tie(object->pos, object->scale, object->rotation) =
            std::tie(place.pos, place.scale, place.rotation);
        object->parentId = 0;
        // Drops only objects that have children and don't count; a group with a body or in the
        // hands of a script remains.
        if (!source->childrenIds.empty() && !objects.Count(*source)) ungrouped->objects.Remove(id);
    }
    return ungrouped;
}

}

// Gives the digest alone for tile levels, otherwise the digest, a space and the places. The two
// parts are compared differently, so they must stay separable.
std::string GetCourseHash(const LevelData& level) {
    if (!level.ravuLevel) return GetFormerHash(level);  // which has always been right for tiles
    StoredLevelData course = MakeCourse(level);
    CoursePlaces places;
    CourseObjects(level, IsScripted(level)).AddTo(course, places);
    return DigestOf(course) + ' ' + places.ToText();
}

bool IsSameCourse(std::string_view hash, std::string_view other) {
    const size_t end = hash.find(' ');  // of the digest
    // Without a space, find gives npos and substr the whole text, so a hash that is only a digest
    // is compared in full.
    if (hash.substr(0, end) != other.substr(0, other.find(' '))) return false;
    // When `hash` has no places, equal digests decide alone.
    return end == std::string_view::npos ||
           CoursePlaces::AreSame(hash.substr(end + 1), other.substr(end + 1));
}

bool IsFormerCourseHash(std::string_view hash, const LevelData& level) {
    // The missing space marks the former kind. Tile levels still use that form, so theirs are
    // never called former, and neither is an empty hash.
    return level.ravuLevel && !hash.empty() && hash.find(' ') == std::string_view::npos;
}

std::vector<std::string> GetFormerCourseHashes(const LevelData& level) {
    // First the level as it stands, then without its mere groups, so that a hash taken before the
    // author grouped things can still be matched.
    return {GetFormerHash(level), GetFormerHash(*Ungrouped(level))};
}

}
