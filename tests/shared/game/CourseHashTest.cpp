// What makes a level another course, and what is only looked at.
#include "src/shared/game/CourseHash.h"

#include <gtest/gtest.h>

#include "src/shared/level/files/LevelDataSerializer.h"
#include "tests/shared/game/ScriptLevel.h"

namespace Brastel {

namespace {

using namespace Scripts;
using enum RavuPrefabPropertyId;

struct Change {
    const char* name;
    bool isAnotherCourse;
    std::function<void(LevelData&)> make;
};

void ExpectHashes(
    const std::function<std::shared_ptr<LevelData>()>& build, const std::vector<Change>& changes) {
    const std::string hash = GetCourseHash(*build());
    std::exception_ptr error;
    const auto read = LevelDataSerializer::LoadStockLevelData(LevelDataSerializer::ToBytes(*build()), error);
    EXPECT_EQ(GetCourseHash(*read), hash) << "it is the same after saving and loading";
    for (const Change& change : changes) {
        const std::shared_ptr<LevelData> level = build();
        change.make(*level);
        EXPECT_EQ(GetCourseHash(*level) != hash, change.isAnotherCourse) << change.name;
    }
}

}

TEST(CourseHash, OfTiles) {
    const auto build = [] {
        auto level = std::make_shared<LevelData>();
        const auto put = [&](std::string_view name, Vector2Int cell) {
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
                     const GenericTileData tile = level.terrainTiles.At({0, 0});
                     level.terrainTiles.Remove({0, 0});
                     level.terrainTiles.Set({0, 0}, tile);
                 }}});
}

TEST(CourseHash, OfObjects) {
    int32_t ground = 0, star = 0, group = 0;
    const auto build = [&] {
        ScriptLevel made;
        made.Put("Start", {0, 0});
        made.Put("Finish", {20, 0});
        group = made.Put("Group", {0, 0});
        ground = made.Put("Square", {5, -2}, PhysicsType::STATIC, group);
        star = made.Put("Star", {5, 9});
        return made.level;
    };
    build();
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

}
