/*
 * Checks what a level computes from its data: transforms through chains of parents, deep copies,
 * medals for a time, and a grid of objects for measuring. The smaller parts follow: the order in
 * which a tile property finds its value, the equality of property values and the weighted choice
 * of a brush part. Much of it is about bad input, such as circles of parents or unreadable texts,
 * which must lead to a defined result.
 */
#include "src/shared/level/LevelData.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

#include "src/shared/level/MedalType.h"
#include "src/shared/level/Tile.h"

namespace Brastel {

using testing::ElementsAre;
using Value = RavuPropertyValue;

// Links the object to its parent by parentId alone and leaves the children of the parent as they
// are. The caller gets the same object that the level holds, so later changes through either are
// seen by both. The parent id 0 stands for none.
static std::shared_ptr<RavuObjectData> Add(
    LevelData& level, int32_t id, int32_t parentId, Vector2 pos, Vector2 scale = {1, 1}, float rotation = 0) {
    auto object = std::make_shared<RavuObjectData>();
    object->id = id;
    object->parentId = parentId;
    object->pos = pos;
    object->scale = scale;
    object->rotation = rotation;
    level.objects.Set(id, object);
    return object;
}

TEST(LevelDataTransforms, GoThroughTheParents) {
    LevelData level;
    Add(level, 1, 0, {5, 5}, {1, 2}, 30);
    Add(level, 2, 1, {10, 0}, {2, 2}, 90);
    const auto child = Add(level, 3, 2, {1, 0}, {3, 1}, 15);
    const RavuTransform there = level.GetGlobalTransform(*child);
    // The way back has to undo the way there through both parents, so the child's own position,
    // scale and rotation come out again.
    const RavuTransform back = level.GetLocalTransform(*child, there);
    EXPECT_NEAR(back.pos.x, 1, 1e-5);
    EXPECT_NEAR(back.pos.y, 0, 1e-5);
    EXPECT_NEAR(back.scale.x, 3, 1e-5);
    EXPECT_EQ(back.rotation, 15);

    // Object 2 now has no parent. The child's (1, 0) is scaled by 2 to (2, 0), turned by 90
    // degrees to (0, 2) and moved by (10, 0) to (10, 2).
    level.objects.At(2)->parentId = 0;
    EXPECT_NEAR(level.GetGlobalTransform(*child).pos.x, 10, 1e-5);
    EXPECT_NEAR(level.GetGlobalTransform(*child).pos.y, 2, 1e-5);

    // Levels from strangers: a flat parent, a circle, a parent that isn't there.
    level.objects.At(2)->scale = {0, 1};
    EXPECT_TRUE(std::isfinite(level.GetLocalTransform(*child, there).pos.x));
    // Object 2 and the child are now each other's parents, so the walk upwards must end by itself.
    level.objects.At(2)->parentId = 3;
    EXPECT_TRUE(std::isfinite(level.GetGlobalTransform(*child).pos.x));
    child->parentId = 99;
    // A parent that can't be found counts as none, and the local position is the global one.
    EXPECT_EQ(level.GetGlobalTransform(*child).pos, Vector2(1, 0));
}

TEST(LevelData, IsCopiedWhole) {
    const auto level = LevelData::NewRavuLevel();
    level->levelName = "Name";
    level->championMedalTime = 5;
    LevelData copy = *level;
    EXPECT_EQ(copy.id, level->id);
    // The copy keeps the id but starts with an empty name and without a champion time.
    EXPECT_EQ(copy.levelName, "");
    EXPECT_EQ(copy.championMedalTime, 0);

    // Nothing in it is shared.
    copy.layers[0]->objectIds.clear();
    // These lists lie behind pointers, so copying the pointers alone would empty the original as
    // well.
    copy.GetRavuObject(2)->GetVectorListsProperty(RavuPrefabPropertyId::PATHS, nullptr)->clear();
    copy.authorLapTimes->push_back(1);
    EXPECT_EQ(level->layers[0]->objectIds.size(), 2u);
    EXPECT_EQ(
        level->GetRavuObject(2)->GetVectorListsProperty(RavuPrefabPropertyId::PATHS, nullptr)->size(), 1u);
    EXPECT_TRUE(level->authorLapTimes->empty());
}

TEST(LevelData, GivesMedals) {
    LevelData level;
    // No limit is set yet, and a time of 1 earns only bronze.
    EXPECT_EQ(level.GetMedalType(1), MedalType::BRONZE);
    level.authorTime = 10;
    level.goldMedalTime = 20;
    level.silverMedalTime = 30;
    // Limits are inclusive: 10 still earns the author's medal, and 31 is just too slow for silver.
    EXPECT_EQ(level.GetMedalType(10), MedalType::AUTHOR);
    EXPECT_EQ(level.GetMedalType(20), MedalType::GOLD);
    EXPECT_EQ(level.GetMedalType(30), MedalType::SILVER);
    EXPECT_EQ(level.GetMedalType(31), MedalType::BRONZE);
    level.championMedalTime = 8;
    // 8 is also within the author's 10, so the champion's limit has to come first.
    EXPECT_EQ(level.GetMedalType(8), MedalType::CHAMPION);
}

TEST(LevelData, FillsAGridToMeasureSpeed) {
    const auto level = LevelData::NewRavuPerformanceTestLevel(10, false, 1);
    // The count is cut down to a full square: 10 gives 3 by 3. Ids run along the rows, so object 2
    // is the second of the first row and object 4 begins the second.
    EXPECT_EQ(level->GetObjectCount(), 9);
    EXPECT_EQ(level->GetRavuObject(2)->pos, Vector2(-0.5f, -1.5f));
    EXPECT_EQ(level->GetRavuObject(4)->pos, Vector2(-1.5f, -0.5f));
}

TEST(ObjectTileDataProperties, FallBackToTheCatalogueAndThenToTheCaller) {
    Tile tile;
    tile.properties = {
        {.name = "count", .defaultValue = "5"},
        {.name = "links", .defaultValue = "7"},
        {.name = "text", .defaultValue = "usual"},
        {.name = "color", .defaultValue = "no colour"},
        {.name = "broken", .defaultValue = "?"}};
    ObjectTileData data;
    EXPECT_EQ(data.GetIntProperty(tile, "count", 1), 5);
    EXPECT_EQ(data.GetIntProperty(tile, "unknown", 1), 1);
    // A broken default in the catalogue is an error; the caller's value steps in only where the
    // catalogue lacks the property.
    EXPECT_THROW(data.GetFloatProperty(tile, "broken", 1), FormatError);
    EXPECT_EQ(data.GetColorProperty(tile, "color", {}), Color::White());

    data.properties = {{"count", "many"}, {"links", "1,,2, 3"},   {"text", ""},
                       {"on", "TRUE"},    {"color", "#FF000080"}, {"mode", "ADDITIVE"}};
    // A value of the object that can't be read is passed over, and the default "5" counts again.
    EXPECT_EQ(data.GetIntProperty(tile, "count", 1), 5);
    EXPECT_THAT(data.GetIntListProperty(tile, "links", {}), ElementsAre(1, 2, 3));
    // An empty text is a value like any other and keeps both "usual" and "given" out.
    EXPECT_EQ(data.GetStringProperty(tile, "text", "given"), "");
    EXPECT_TRUE(data.GetBoolProperty(tile, "on", false));
    EXPECT_EQ(data.GetColorProperty(tile, "color", {}), Color(1, 0, 0, 128 / 255.0f));
    EXPECT_EQ(data.GetEnumProperty(tile, "mode", BlendMode::ALPHA), BlendMode::ADDITIVE);
    data.properties.Set("links", "1,two");
    // One bad part spoils the whole list: the 1 is not kept, and the default "7" is used.
    EXPECT_THAT(data.GetIntListProperty(tile, "links", {}), ElementsAre(7));
}

TEST(RavuPropertyValues, AreEqualWhenTheEditorShowsTheSame) {
    // Colours may differ by a millionth, while the floats in the next line must match exactly.
    EXPECT_TRUE(Value::Color({1, 0, 0, 1}).PropertyEquals(Value::Color({1, 0, 0.000001f, 1})));
    EXPECT_FALSE(Value::Float(0.5f).PropertyEquals(Value::Float(0.5000001f)));
    const auto list = [](std::vector<int32_t> ids) {
        return Value::IntList(std::make_shared<std::vector<int32_t>>(ids));
    };
    // The lists are separate objects, so contents and order are compared. Null is not the same as
    // an empty list.
    EXPECT_TRUE(list({1, 2}).PropertyEquals(list({1, 2})));
    EXPECT_FALSE(list({1, 2}).PropertyEquals(list({2, 1})));
    EXPECT_FALSE(list({}).PropertyEquals(Value::IntList(nullptr)));
}

TEST(RavuBrushes, ChooseTheirPartsByWeight) {
    const auto brush = RavuBrush::NewBrush();
    EXPECT_EQ(brush->GetRandomPart(), brush->parts[0]);
    brush->parts.push_back(std::make_shared<RavuBrushPart>());  // without weight
    // Repeated because the choice is random: a single draw could miss the weightless part by luck.
    for (int n = 0; n < 100; ++n) EXPECT_EQ(brush->GetRandomPart(), brush->parts[0]);
    brush->parts.clear();
    EXPECT_FALSE(brush->GetRandomPart());
}

}
