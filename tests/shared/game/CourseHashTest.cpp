// What makes a level another course, and what is only looked at.
#include "src/shared/game/CourseHash.h"

#include <gtest/gtest.h>

#include "src/shared/core/VectorExtensions.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "tests/shared/game/ScriptLevel.h"

namespace Brastel {

namespace {

using namespace Scripts;
using enum RavuPrefabPropertyId;

// One edit to a level that was just built, and whether runs on the result belong to another
// course.
struct Change {
    const char* name;
    bool isAnotherCourse;
    std::function<void(LevelData&)> make;
};

// Builds a new level for each change, so the edits never add up and each is compared with the
// untouched one.
void ExpectHashes(
    const std::function<std::shared_ptr<LevelData>()>& build, const std::vector<Change>& changes) {
    const std::string hash = GetCourseHash(*build());
    std::exception_ptr error;
    // Saving must not lose or round anything that goes into the hash, or a level would become
    // another course by being loaded.
    const auto read = LevelDataSerializer::LoadStockLevelData(LevelDataSerializer::ToBytes(*build()), error);
    EXPECT_EQ(GetCourseHash(*read), hash) << "it is the same after saving and loading";
    for (const Change& change : changes) {
        const std::shared_ptr<LevelData> level = build();
        change.make(*level);
        EXPECT_EQ(!IsSameCourse(GetCourseHash(*level), hash), change.isAnotherCourse) << change.name;
        // Both orders, because the comparison must not depend on which of the two hashes comes
        // first.
        EXPECT_EQ(!IsSameCourse(hash, GetCourseHash(*level)), change.isAnotherCourse) << change.name;
    }
}

// As the editor does it.
void Ungroup(LevelData& level, int32_t groupId) {
    // A copy, as the group itself is removed at the end.
    const RavuObjectData group = *level.objects.At(groupId);
    for (int32_t id : group.childrenIds) {
        RavuObjectData& child = *level.objects.At(id);
        // A child's place is relative to its group: it is scaled first, then turned, then moved.
        // In the unrotated group below, at (0.3, 7.7) with scale 1.1, the child at (5, -2) comes
        // to (5.8, 5.5).
        child.pos = group.pos + Rotated(child.pos * group.scale, group.rotation);
        child.scale = group.scale * child.scale;
        child.rotation += group.rotation;
        child.parentId = group.parentId;
    }
    level.objects.Remove(groupId);
}

}

TEST(CourseHash, OfTiles) {
    const Runtime runtime;  // has the catalogue
    const auto build = [] {
        auto level = std::make_shared<LevelData>();
        const auto put = [&](std::string_view name, Vector2Int cell) {
            // Ids count up from 1 in the order of placing.
            const auto id = int32_t(level->objectTiles.Count()) + 1;
            level->objectTiles.Set(
                cell, std::make_shared<ObjectTileData>(Runs::FindTile(name), id, Vector2()));
        };
        for (int32_t x = 0; x < 9; ++x) {
            level->terrainTiles.Set({x, 0}, GenericTileData(Runs::FindTile("Terrain")));
        }
        put("Character", {1, 1});
        put("Finish", {8, 1});
        put("Spikes", {4, 1});
        put("Image", {5, 5});
        return level;
    };
    // Sets a property of the object tile in that cell, which therefore has to exist in the level
    // that build makes.
    const auto setOf = [](Vector2Int cell, const char* name, const char* value) {
        return [=](LevelData& level) { level.objectTiles.At(cell)->properties.Set(name, value); };
    };
    ExpectHashes(
        build, {{"longer ground", true,
                 [](LevelData& level) {
                     level.terrainTiles.Set({9, 0}, GenericTileData(Runs::FindTile("Terrain")));
                 }},
                {"gravity", true, [](LevelData& level) { level.gravity.y = -70; }},
                {"laps", true, [](LevelData& level) { level.laps = 2; }},
                {"larger spikes", true, setOf({4, 1}, "scaleX", "2")},
                {"colour", false, setOf({4, 1}, "color", "#00FF00FF")},
                {"another picture", false, setOf({5, 5}, "sprite", "shapes_decoration#star")},
                {"decoration", false,
                 [](LevelData& level) {
                     level.backgroundDecorationTiles.Set(
                         {3, 3}, GenericTileData(Runs::FindTile("Shape: star")));
                 }},
                {"theme, name and times", false,
                 [](LevelData& level) {
                     level.theme = "halloween";
                     level.levelName = "Other";
                     level.authorTime = 5;
                     ++level.version;
                 }},
                {"ground that was built in another order", false, [](LevelData& level) {
                     // The same tile goes back into the same cell, so only the order in which the
                     // tiles were added can differ.
                     const GenericTileData tile = level.terrainTiles.At({0, 0});
                     level.terrainTiles.Remove({0, 0});
                     level.terrainTiles.Set({0, 0}, tile);
                 }}});
}

TEST(CourseHash, OfObjects) {
    // Written by build and read by the changes, so they hold the ids of the level that was built
    // last.
    int32_t ground = 0, star = 0, group = 0;
    const auto build = [&] {
        ScriptLevel made;
        made.Put("Start", {0, 0});
        made.Put("Finish", {20, 0});
        // Numbers like 0.3 and 1.1 have no exact binary form. Taking the group apart may therefore
        // shift the ground by a rounding error, which must not make it another course.
        group = made.Put("Group", {0.3f, 7.7f});
        made.level->objects.At(group)->scale = {1.1f, 1.1f};
        ground = made.Put("Square", {5, -2}, PhysicsType::STATIC, group);
        star = made.Put("Star", {5, 9});
        return made.level;
    };
    build();
    // The id is held by reference to the variable of the test, so it is looked up when the change
    // is made and not when the list is written.
    const auto set = [](const int32_t& id, RavuPrefabPropertyId property, RavuPropertyValue value) {
        return [=, &id](LevelData& level) { level.objects.At(id)->properties.Set(property, value); };
    };
    const auto move = [](const int32_t& id) {
        return [&id](LevelData& level) { level.objects.At(id)->pos.x += 1; };
    };
    const auto addScript = [](LevelData& level) {
        auto script = std::make_shared<RavuScript>();
        Add<MoveRavuScriptAction>(script->actions, {});
        level.ravuScripts.Set(1, script);
    };
    ExpectHashes(
        build, {{"ground elsewhere", true, move(ground)},
                {"the group that it is in elsewhere", true, move(group)},
                {"ground without its group", false, [&](LevelData& level) { Ungroup(level, group); }},
                {"a group that falls", true, set(group, PHYSICS_TYPE, RavuPropertyValue::Int(3))},
                {"slippery ground", true, set(ground, FRICTION, RavuPropertyValue::Float(0.5f))},
                {"colour of the ground", false, set(ground, COLOR, RavuPropertyValue::Color(Color::Clear()))},
                {"a star elsewhere", false, move(star)},
                {"one that is now ground", true, set(star, PHYSICS_TYPE, RavuPropertyValue::Int(1))},
                {"a hidden layer", true, [](LevelData& level) { level.layers.front()->hidden = true; }},
                {"the theme's colours", false,
                 [](LevelData& level) {
                     level.theme = "custom";
                     level.customTerrainColor = Color::Clear();
                 }},
                {"a script", true, addScript}});
    // The same star moved unnoticed above. Once the level has a script, its place counts, since a
    // script can read it, while the name of the script and its folding in the editor still do not.
    ExpectHashes(
        [&] {
            auto level = build();
            addScript(*level);
            return level;
        },
        {{"a star, which the script may ask for", true, move(star)},
         {"what the script does", true,
          [](LevelData& level) { AddWait(level.ravuScripts.At(1)->actions, 1); }},
         {"how its author sees the script", false, [](LevelData& level) {
              RavuScript& script = *level.ravuScripts.At(1);
              script.name = "other";
              script.actions.front()->collapsed = true;
          }}});
}

// Runs of players tell them.
TEST(CourseHash, OfEarlierVersions) {
    // These belong to exactly the level that is built below, so neither can be edited alone. The
    // first of each pair is for the level without a script, the second for the one with it.
    const char* const grouped[] = {
        "TyHIKkDhnpmzkACQ2dFwEd37pDma3X0pttgbFtM+HUI=", "FqJIFY3N90GVndgfB+oTSH+9VgAh8THWRbrCQ6KtKaQ="};
    const char* const ungrouped[] = {
        "2C1WlaTx84pDRp70ausGncQ4dbic1/d9//sKv/Sc/FE=", "RXRqDrGS4u8B/KVUuVd3YzAb5DAKaAbPhyrFfWdZqzA="};
    for (const bool isScripted : {false, true}) {
        ScriptLevel made;
        const int32_t group = made.Put("Group", {0.5f, 2});
        made.Put("Square", {5, -2}, PhysicsType::STATIC, group);
        made.Put("Star", {5, 9}, PhysicsType::NONE, group);
        if (isScripted) AddWait(made.AddScript(Trigger::LEVEL_START).actions, 1);
        const std::vector<std::string> former = GetFormerCourseHashes(*made.level);
        // The order matters: first the hash with the group in place, then the one with the group
        // taken apart.
        EXPECT_EQ(former, (std::vector<std::string>{grouped[isScripted], ungrouped[isScripted]}));
        EXPECT_TRUE(IsFormerCourseHash(former[0], *made.level));
        // The present hash is not a former one, so the two kinds can be told apart.
        EXPECT_FALSE(IsFormerCourseHash(GetCourseHash(*made.level), *made.level));
    }
    const Runtime runtime;
    const auto tiles = LevelData::NewLevel();
    EXPECT_FALSE(IsFormerCourseHash(GetCourseHash(*tiles), *tiles)) << "they have always had this one";
}

TEST(CourseHash, OfGroupsThatSkewWhatIsInThem) {
    ScriptLevel made;
    const int32_t group = made.Put("Group", {3, 4});
    const int32_t ground = made.Put("Square", {5, -2}, PhysicsType::STATIC, group);
    // Stretching a square that is turned by 30 degrees makes it a slanted shape. No place, scale
    // and rotation of its own can describe that, so the ground really is another one without the
    // group.
    made.level->objects.At(group)->scale = {2, 1};
    made.level->objects.At(ground)->rotation = 30;
    const std::string hash = GetCourseHash(*made.level);
    Ungroup(*made.level, group);
    EXPECT_FALSE(IsSameCourse(GetCourseHash(*made.level), hash));
}

// Who gets hold of a group, or places what is in it, notices that it is gone.
TEST(CourseHash, OfGroupsWithScripts) {
    // The platform is in the inner group and that one in the outer. Only the inner one is taken
    // apart, so the question is which scripts can tell.
    int32_t outer = 0, inner = 0, platform = 0;
    const auto build = [&](auto addActions) {
        ScriptLevel made;
        made.Put("Start", {0, 0});
        outer = made.Put("Group", {3.3f, 0});
        inner = made.Put("Group", {5.1f, 2}, PhysicsType::NONE, outer);
        platform = made.Put("Square", {5.7f, -2}, PhysicsType::STATIC, inner);
        // Comes last, because the actions refer to the ids that were assigned just above.
        addActions(made.AddScript(Trigger::LEVEL_START).actions);
        return made.level;
    };
    struct Case {
        const char* name;
        bool noticesInner;
        std::function<void(RavuScriptActionList&)> add;
    };
    const auto moved = [&](std::initializer_list<std::pair<std::string_view, RavuValuePtr>> properties) {
        // Copies the properties into a vector, since the initializer list does not outlive the
        // call to moved.
        return [&, all = std::vector(properties)](RavuScriptActionList& actions) {
            auto& move = Add<MoveRavuScriptAction>(actions, {{"targetObjects", AnObject(platform)}});
            for (const auto& [name, value] : all) move.SetProperty(name, value);
        };
    };
    // Takes a function and not the objects themselves: the ids are still 0 while the cases are
    // listed and are known only when build adds the actions.
    const auto enabled = [](auto getObjects) {
        return [getObjects](RavuScriptActionList& actions) {
            Add<SetEnabledRavuScriptAction>(actions, {{"targetObjects", getObjects()}});
        };
    };
    // The position of the object that is being moved, for moving it on from where it is.
    const RavuValuePtr place = Of(VECTOR_OBJECT_POS, {Of(OBJECT_TARGET_OBJECT)});
    // A script notices when it reaches the inner group itself, by id, as a child, as a parent or
    // among all objects. It also notices when it gives the platform a place relative to its group,
    // because the same numbers then mean another spot. A place in the level, or a step on from its
    // own position, comes out the same either way, as these groups are neither scaled nor turned.
    const Case cases[] = {
        {"hides the platform", false, enabled([&] { return AnObject(platform); })},
        {"hides the group", true, enabled([&] { return Objects({inner}); })},
        {"hides the other group", false, enabled([&] { return Objects({outer}); })},
        {"hides what is in the other group", true,
         enabled([&] { return Of(OBJECT_SET_CHILDREN, {AnObject(outer), Bool(true)}); })},
        {"hides what the platform is in", true,
         enabled([&] { return Of(OBJECT_PARENT, {AnObject(platform)}); })},
        {"hides all", true, enabled([&] { return Of(OBJECT_SET_ALL_OBJECTS, {Bool(true)}); })},
        {"moves the platform to a place in its group", true, moved({})},
        {"moves it to a place in the level", false, moved({{"global", Bool(true)}})},
        {"moves it on", false, moved({{"position", Of(VECTOR_ADD, {place, Vector(5, 0)})}})},
    };
    for (const Case& c : cases) {
        const auto level = build(c.add);
        const std::string hash = GetCourseHash(*level);
        // The platform now hangs directly in the outer group, at the same spot as before.
        Ungroup(*level, inner);
        EXPECT_EQ(!IsSameCourse(GetCourseHash(*level), hash), c.noticesInner) << "a script that " << c.name;
    }
}

}
