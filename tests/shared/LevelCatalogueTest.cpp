/*
 * Holds the catalogue of tiles and prefabs against the enums, the pictures in the content, the ids
 * that levels use and the defaults that objects start with. The tests of the fixture look things
 * up in the catalogue from GetLevelCatalogue and pass a LevelData of their own to the default
 * getters, because some defaults depend on the level. The lists of level ids are compared with the
 * stock levels in the same way, id by id. The last two tests need no fixture: one feeds small JSON
 * texts to a catalogue of its own, the other turns texts into property values.
 */
#include "src/shared/level/LevelCatalogue.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/object/Runtime.h"
#include "src/shared/level/GameColors.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/LevelIds.h"
#include "src/shared/records/levels/StockLevels.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

using Value = RavuPropertyValue;
using enum RavuPrefabPropertyId;

// GoogleTest makes a new fixture for each test, so a test may change level, as KnowsDefaults does
// with the theme, without touching the others. The catalogue is only referred to and must stay
// const here.
class LevelCatalogueTest : public testing::Test {
protected:
    // Returns the first match in the order of the map, so for a type with several prefabs, such as
    // SLINGSHOT, the answer depends on that order. A missing type throws, which fails the test
    // with the name of the type instead of giving out a null reference. The reference points into
    // the catalogue and lives as long as that does.
    static const RavuPrefab& FirstOf(RavuPrefabType type) {
        for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
            if (prefab->info->type == type) return *prefab;
        }
        throw MissingValueError("no template of type " + std::string(EnumName(type)));
    }

    // Members are set up in the order of their declaration, so the runtime exists before the next
    // line asks for the catalogue, and it is destroyed after the level. Keep it first.
    Runtime runtime;
    const LevelCatalogue& catalogue = GetLevelCatalogue();
    LevelData level;
};

TEST_F(LevelCatalogueTest, HasEveryKindOfObjectAndEntity) {
    std::set<RavuPrefabType> types;
    for (const auto& [id, prefab] : catalogue.ravuPrefabs) types.insert(prefab->info->type);
    // The set counts a type once however many prefabs have it, so a new enum value without a
    // prefab makes the two numbers differ.
    EXPECT_EQ(types.size(), size_t(EnumCount<RavuPrefabType>()));

    std::set<std::string> prefabs;
    for (const auto& [id, tile] : catalogue.tiles) prefabs.insert(tile->prefab);
    // Only a lower bound: each kind must occur as the prefab of some tile, "fan" as
    // "prefabs/objects/fan" for example, but further prefabs don't disturb the test.
    for (const char* kind :
         {"booster",        "bumper",        "button",    "character",  "checkpoint", "dasher",
          "door",           "point",         "fan",       "end_flag",   "grabber",    "revive_pad",
          "gravity_portal", "saw",           "spikes",    "unit",       "switcher",   "trigger",
          "tile_image",     "double_jumper", "tile_text", "hook_anchor"}) {
        EXPECT_TRUE(prefabs.contains("prefabs/objects/" + std::string(kind))) << kind;
    }
}

TEST_F(LevelCatalogueTest, HasTheIdsThatLevelsName) {
    using enum RavuPrefabType;
    // Levels store these numbers, so an id must keep both its prefab and the type of it. Several
    // ids may share a type, as the four boosters do.
    const std::pair<int32_t, RavuPrefabType> prefabs[] = {
        {-1356673834, SPAWN},
        {1078723247, TERRAIN},
        {113491821, RavuPrefabType::SPRITE},
        {-284493993, RavuPrefabType::SPRITE},
        {1021410890, SLINGSHOT},
        {1308719934, SLINGSHOT},
        {1611983220, SLINGSHOT},
        {1787069168, UNIT},
        {-152083769, CHECKPOINT},
        {-1624426220, RavuPrefabType::SPRITE},
        {-1067600395, RavuPrefabType::SPRITE},
        {970946753, CHARACTER},
        {980351413, UNIT},
        {-1730457138, BOOSTER},
        {-1493226159, BOOSTER},
        {-1316016952, BOOSTER},
        {-329653198, BOOSTER},
        {-2023480174, SWITCHER},
        {-1829023042, SWITCHER}};
    for (const auto& [id, type] : prefabs) {
        const RavuPrefab* prefab = catalogue.FindRavuPrefab(id);
        // Ends the test at a missing id, because the next line reads through the pointer. A wrong
        // type is only noted and the loop goes on.
        ASSERT_TRUE(prefab) << id;
        EXPECT_EQ(prefab->info->type, type) << id;
    }
    EXPECT_EQ(catalogue.FindTile("ecc180c1-2dc6-4ffd-bd14-b4e5a62e9518")->tile, "tiles[square]");
    EXPECT_EQ(
        catalogue.FindTile("5bf45133-16c0-4566-ba72-281b217cf4bc")->prefab, "prefabs/objects/character");
    // An unknown id gives null and no exception, so callers have to check before they use the
    // result.
    EXPECT_EQ(catalogue.FindTile("unknown"), nullptr);
    // Two have got other ids since levels were made with them.
    EXPECT_EQ(catalogue.FindTile("817a2b20-a6bd-5862-af83-d2ebb2a24aa2")->name, "Unit");
    EXPECT_EQ(catalogue.FindTile("86499e4a-338a-5ecb-8087-e09520e19778")->name, "Image");
    EXPECT_EQ(FirstOf(CHARACTER).GetDefaultIntValue(DIRECTION, level), 1);
}

// Every picture is there, every default can be read, and every widget suits its property.
TEST_F(LevelCatalogueTest, IsSound) {
    Content& content = Content::Current();
    for (const auto& [id, tile] : catalogue.tiles) {
        // Without properties of its own, the data makes each getter below fall back to the default
        // text in the catalogue. A default that doesn't fit its type then shows up as an
        // exception.
        const ObjectTileData data;
        for (const std::string& sprite :
             {tile->editorItemSprite, tile->editorParentItemSprite, tile->decorationTile, tile->tile,
              tile->iceTile, tile->floatingZoneTile}) {
            // A tile may leave any of these pictures out; only a name that is given has to exist
            // as a sprite.
            EXPECT_TRUE(sprite.empty() || content.Has<Sprite>(sprite)) << tile->name << ": " << sprite;
        }
        for (const TileProperty& property : tile->properties) {
            const std::string& name = property.name;
            EXPECT_NO_THROW({
                switch (property.type) {
                    case TilePropertyType::BOOL:
                        data.GetBoolProperty(*tile, name, false);
                        break;
                    case TilePropertyType::INT:
                    case TilePropertyType::UNRESTRICTED_INT:
                        data.GetIntProperty(*tile, name, 0);
                        break;
                    case TilePropertyType::FLOAT:
                    case TilePropertyType::UNRESTRICTED_FLOAT:
                        data.GetFloatProperty(*tile, name, 0);
                        break;
                    case TilePropertyType::LINK:
                        data.GetIntListProperty(*tile, name, {});
                        break;
                    case TilePropertyType::COLOR:
                        // GetColorProperty turns a text such as "no colour" into white, so reading
                        // the default through it could not reveal a bad one.
                        Parse<Color>(property.defaultValue);
                        break;
                    // Types without a case of their own pass unchecked, so a new type whose text
                    // needs parsing needs a case here too.
                    default:
                        break;
                }
            }) << tile->name
               << " " << name;
        }
    }

    // Indexed by the number of the property's kind, so the order of the sets must follow the enum
    // that GetKind returns; a kind put in between shifts all that come after it. The last set is
    // empty: a property of that kind fails as soon as a prefab lists it, whatever its widget.
    const std::set<RavuPrefabPropertyType> widgets[] = {
        {RavuPrefabPropertyType::BOOL},
        {RavuPrefabPropertyType::INT, RavuPrefabPropertyType::ENUM, RavuPrefabPropertyType::PATTERN},
        {RavuPrefabPropertyType::FLOAT, RavuPrefabPropertyType::UNRESTRICTED_FLOAT},
        {RavuPrefabPropertyType::STRING, RavuPrefabPropertyType::SPRITE,
         RavuPrefabPropertyType::PARTICLE_TEXTURE},
        {RavuPrefabPropertyType::VECTOR},
        {RavuPrefabPropertyType::COLOR},
        {RavuPrefabPropertyType::LINK},
        {}};
    for (const auto& [id, prefab] : catalogue.ravuPrefabs) {
        EXPECT_TRUE(content.Has<Sprite>(prefab->editorItemSprite))
            << prefab->name << ": " << prefab->editorItemSprite;
        EXPECT_FALSE(prefab->prefab.empty()) << prefab->name;
        for (const RavuPrefabProperty* property : prefab->properties) {
            EXPECT_TRUE(widgets[int(GetKind(property->id))].contains(property->type))
                << prefab->name << " " << EnumName(property->id);
            for (const RavuPrefabPropertyValue& condition : property->conditions) {
                // A condition can only be judged by a property that the same prefab has.
                EXPECT_TRUE(prefab->FindProperty(condition.id))
                    << prefab->name << " " << EnumName(property->id);
                // The value of a condition may name several alternatives. "1,2" is tried as "1"
                // and as "2", and both must be readable as values of the property that the
                // condition names.
                for (std::string_view value : Split(condition.value, ',')) {
                    EXPECT_NO_THROW(Parse(condition.id, value)) << EnumName(property->id);
                }
            }
        }
        // Every property has a default of its own kind.
        for (const auto& [name, property] : ENUM_ENTRIES<RavuPrefabPropertyId>) {
            // The loop goes through the whole enum and not just through what the prefab lists, so
            // a default has to exist for unlisted properties too. These two are the exceptions and
            // must throw.
            if (property == GRID_OFFSET || property == PATHS) {
                EXPECT_THROW(prefab->GetDefaultValue(property, level), ArgumentError);
            } else {
                EXPECT_NO_THROW(prefab->GetDefaultValue(property, level)) << name;
            }
        }
    }
    for (const auto& pictures : catalogue.patterns) {
        // Patterns are looked up as textures, while the pictures of tiles, prefabs and particles
        // are looked up as sprites.
        for (const std::string& picture : pictures) EXPECT_TRUE(content.Has<Texture>(picture)) << picture;
    }
    for (const auto& [id, picture] : catalogue.particleTextures)
        EXPECT_TRUE(content.Has<Sprite>(picture)) << picture;
    EXPECT_TRUE(catalogue.particleTextures.Has("circle"));
}

TEST_F(LevelCatalogueTest, KnowsDefaults) {
    using Type = RavuPrefabType;
    const auto number = [&](Type type, RavuPrefabPropertyId id) {
        return FirstOf(type).GetDefaultFloatValue(id, level);
    };
    EXPECT_EQ(number(Type::FAN, SIZE), 10);
    EXPECT_EQ(number(Type::GRAVITY_PORTAL, SIZE), 5);
    EXPECT_EQ(number(Type::BUMPER, IMPULSE), 32);
    // The same property has another default for another type: 32 for the bumper above, 0 here.
    EXPECT_EQ(number(Type::DOOR, IMPULSE), 0);
    EXPECT_EQ(FirstOf(Type::KILLER).GetDefaultColorValue(COLOR, level), KILL_COLOR);
    EXPECT_EQ(FirstOf(Type::UNIT).GetDefaultStringValue(SPRITE, level), "skins#generic");
    EXPECT_EQ(
        FirstOf(Type::PARTICLE_SYSTEM).GetDefaultColorValue(START_COLOR_MULTIPLIER, level), Color::White());
    EXPECT_EQ(FirstOf(Type::DOOR).GetDefaultColorValue(START_COLOR_MULTIPLIER, level), Color::Clear());
    // Getters don't convert: a colour that is asked for as an int throws.
    EXPECT_THROW(FirstOf(Type::DOOR).GetDefaultIntValue(COLOR, level), ArgumentError);

    const RavuPrefab& slingshot = FirstOf(Type::SLINGSHOT);
    EXPECT_EQ(slingshot.GetDefaultVectorValue(ANCHOR_POS, level), Vector2(0.5f, 0));
    EXPECT_EQ(slingshot.GetDefaultFloatValue(WIDTH, level), 5);
    // Defaults can differ between prefabs of one type. This slingshot has the width 3 and the
    // first one 5, so they must be two different prefabs.
    EXPECT_EQ(catalogue.FindRavuPrefab(1021410890)->GetDefaultFloatValue(WIDTH, level), 3);
    EXPECT_TRUE(catalogue.FindRavuPrefab(1787069168)->GetDefaultBoolValue(KILLER, level));

    // Two buttons never share their links.
    const RavuPrefab& button = FirstOf(Type::BUTTON);
    // Compares pointers, not contents: both lists hold the same ids, yet each call has to make a
    // new one. With a shared list, linking one button would link the other.
    EXPECT_NE(
        button.GetDefaultIntListValue(LINKED_OBJECTS, level),
        button.GetDefaultIntListValue(LINKED_OBJECTS, level));

    // Terrain follows the theme.
    const RavuPrefab& terrain = FirstOf(Type::TERRAIN);
    // Kept as a copy from before the theme changes, to compare with below.
    const Color mountains = terrain.GetDefaultColorValue(COLOR, level);
    level.theme = "custom";
    level.customTerrainColor = {0.25f, 0.5f, 0.75f};
    // Shows that the custom colour isn't the former default by chance; otherwise the next line
    // would pass even if the theme had no effect.
    EXPECT_NE(mountains, level.customTerrainColor);
    EXPECT_EQ(terrain.GetDefaultColorValue(COLOR, level), level.customTerrainColor);
}

// The list for those who make levels names none that isn't there.
TEST_F(LevelCatalogueTest, KnowsTheBuiltInLevelsByTheirIds) {
    const auto read = [](std::string_view address) {
        return Json::Parse(*Content::Current().Get<std::string>(address));
    };
    const auto ids = FromJson<LevelIds>(read("data/levelIds"));
    const auto levels = FromJson<StockLevels>(read("data/levels"));
    const auto check = [&](const std::vector<std::string>& list) {
        // Goes one way only: a listed id must belong to a stock level, but a stock level that no
        // list names goes unnoticed.
        for (const std::string& id : list) EXPECT_TRUE(levels.Find(id)) << id;
    };
    check(ids.tutorialLevelIds);
    check(ids.eventLevelIds);
    for (const SeasonLevelIds& season : ids.seasonLevels) check(season.levelIds);
    // With an empty list the loop below would check nothing and the test would still pass.
    ASSERT_FALSE(ids.officialLevels.empty());
    for (const OfficialLevelIds& generation : ids.officialLevels) {
        check(generation.easyLevelIds);
        check(generation.mediumLevelIds);
        check(generation.hardLevelIds);
    }
}

TEST(LevelCatalogues, RefuseADefaultForAPropertyThatTheTileLacks) {
    LevelCatalogue damaged;
    // Makes a text with one known property, "size", and one tile, "fan", that has the default "3"
    // for it. The argument goes unchanged between the brackets of the tile's own list, so it must
    // be quoted JSON or nothing at all.
    const auto tile = [](const std::string& properties) {
        return R"({"properties":{"size":{"type":"FLOAT"}},"tiles":[{"id":"fan","defaults":{"size":"3"},)"
               R"("properties":[)" +
               properties + "]}]}";
    };
    damaged.ReadTiles(tile(R"("size")"));
    EXPECT_EQ(damaged.FindTile("fan")->properties[0].defaultValue, "3");
    // With an empty list the tile still has a default for "size" but no such property to give it
    // to. That has to be an error, or a misspelt name would go unnoticed.
    EXPECT_THROW(damaged.ReadTiles(tile("")), InvalidDataError);
}

TEST(RavuPrefabProperties, AreReadFromTexts) {
    // A colour that can't be read becomes white without an error, unlike the other kinds below,
    // which throw.
    EXPECT_EQ(Parse(COLOR, "no colour").ColorValue(), Color::White());
    EXPECT_EQ(Parse(COLOR, "#f00").ColorValue(), Color(1, 0, 0));
    EXPECT_EQ(Parse(PATTERN_TILING, "2|0.5").VectorValue(), Vector2(2, 0.5f));
    // An enum can be given by name or by number, and both lead to the same int. A name that the
    // enum lacks throws, as "WORLD" does below.
    EXPECT_EQ(Parse(FILL_MODE, "PATTERN").IntValue(), 3);
    EXPECT_EQ(Parse(FILL_MODE, "3").IntValue(), 3);
    EXPECT_EQ(*Parse(LINKED_OBJECTS, "1|2").IntListValue(), (std::vector{1, 2}));
    EXPECT_THROW(Parse(SIMULATION_SPACE, "WORLD"), FormatError);
    // An empty text is not an empty list but an error.
    EXPECT_THROW(Parse(LINKED_OBJECTS, ""), FormatError);
    // A vector needs two parts with "|" between them; here the second is missing.
    EXPECT_THROW(Parse(PATTERN_TILING, "2"), IndexError);
    EXPECT_THROW(Parse(PATHS, ""), ArgumentError);

    // many is copied from few before it gets its second value, so the two differ in "ADDITIVE"
    // alone.
    RavuPrefabProperty few{.id = BLENDING, .enumValues = {"ALPHA"}}, many = few;
    many.enumValues.push_back("ADDITIVE");
    // The relation has a direction: whatever few can hold, many can hold too, but "ADDITIVE" from
    // many has no place in few.
    EXPECT_TRUE(few.IsCompatible(many));
    EXPECT_FALSE(many.IsCompatible(few));
}

}
