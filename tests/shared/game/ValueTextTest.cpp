// How values read in the script editor.
#include "engine/draw/RichText.h"
#include "src/shared/level/scripts/RavuValueText.h"
#include "src/shared/texts/Localization.h"
#include "tests/shared/game/ScriptFixture.h"

namespace Brastel {

using namespace Scripts;

// Each test gets a fixture of its own, so the string tables are in place before its body runs and
// are emptied after it.
class ValueTextTest : public ScriptFixture {
protected:
    // Only the texts that the cases below look up by key are given. The {0} in the second takes
    // the id of the object, so 999 reads "Missing object 999".
    ValueTextTest() {
        LanguageTables tables;
        tables.strings.Set("missing_variable", "Missing variable");
        tables.strings.Set("missing_object", "Missing object {0}");
        tables.strings.Set("no_music", "No music");
        Localization::SetTables(tables);
    }
    // The tables are set for the whole program, not for this object, so they would otherwise still
    // be there for the next test.
    ~ValueTextTest() override { Localization::SetTables({}); }

    std::string TextOf(const RavuValue& value) const {
        return RavuValueText::ToValueString(value, *level, nullptr);
    }
};

TEST_F(ValueTextTest, LeavesReadAsTheirAuthorsWroteThem) {
    RavuValuePtr music = Create(MUSIC_CONSTANT), sprite = Create(SPRITE_CONSTANT);
    music->stringValue = "_none";
    int32_t variable = AddVariable(Bool(true));
    level->variables.At(variable)->name = "door <b>open</b>";
    int32_t box = Put("Square", {0, 0});
    // Numbers keep at most three decimals and drop trailing zeros: 0.0005 rounds up to 0.001, and
    // -0.0001 becomes 0 without its minus sign. Id 0 means nothing is chosen and reads "--", while
    // a constant without a name, such as 77, shows its number. In the color, alpha 0.5 of 255
    // rounds to 128, which is 80 in hex.
    const std::pair<RavuValuePtr, std::string> cases[] = {
        {Float(1.5f), "1.5"},
        {Float(2), "2"},
        {Float(0.0005f), "0.001"},
        {Float(-0.12345f), "-0.123"},
        {Float(-0.0001f), "0"},
        {Float(2e9f), "2000000000"},
        {Vector(1, -0.5f), "(1, -0.5)"},
        {Id(EASING_CONSTANT, 1), "Ease in out"},
        {Id(TRANSITION_CONSTANT, 77), "77"},
        {sprite, "Shapes decoration / Square"},
        {music, "No music"},
        {AnObject(0), "--"},
        {AnObject(box), "Sprite 3"},
        {Id(BOOL_VARIABLE, 0), "--"},
        {Id(BOOL_VARIABLE, variable), EscapeTags("door <b>open</b>")},
        {RavuValue::Color({1, 0, 0, 0.5f}),
         "<sprite name=\"color_background\"><color=#FF000080><sprite name=\"color_square\" tint=1></color>"},
    };
    for (const auto& [value, text] : cases) EXPECT_EQ(TextOf(*value), text);
    // An id that is set but not found gets a colored warning instead of "--". The color itself is
    // left open.
    EXPECT_THAT(TextOf(*Id(BOOL_VARIABLE, 999)), testing::HasSubstr(">Missing variable</color>"));
    EXPECT_THAT(TextOf(*AnObject(999)), testing::HasSubstr(">Missing object 999</color>"));
}

TEST_F(ValueTextTest, EachDepthHasItsLineAndColor) {
    int lines = 0;
    RavuValuePtr objects = Objects({1, 1, 1, 1, 1, 1, 1});
    std::string text = RavuValueText::ToValueString(
        *Of(BOOL_OBJECTS_COLLIDING, {objects, Of(OBJECT_PLAYER)}), *level, nullptr, &lines);
    // One line more than there are line breaks. The seven objects can't have a line each, as the
    // heading and the player would make that nine.
    EXPECT_EQ(lines, 7);
    EXPECT_EQ(std::ranges::count(text, '\n'), 6);
    EXPECT_THAT(text, testing::HasSubstr(">Objects colliding</color>\n  <color=#"));
    EXPECT_THAT(text, testing::HasSubstr("Spawn 1...</color>\n  <color=#"));
    EXPECT_THAT(text, testing::EndsWith(">Player</color>"));
}

TEST_F(ValueTextTest, ScriptsAreSharedAsPlainText) {
    RavuScript& script = AddScript(Trigger::EVERY_INTERVAL, {Of(FLOAT_ADD, {Int(1), Int(2)})});
    // Gives the "Max activations: 3" line; the false in the wait below gives "(no wait)".
    script.maxActivationCount = 3;
    AddWait(script.actions, 1, false);
    EXPECT_EQ(
        RavuValueText::ToShareString(script, *level),
        "script 1 (script)\nMax activations: 3\nActivations\n1. Every interval\n  Seconds\n    Add\n      1\n"
        "      2\nActions\n1. Wait (no wait)\n  duration\n");
}

// All but the three that are kept for old levels, each once.
TEST_F(ValueTextTest, TheEditorOffersEveryKindByTopic) {
    std::vector<RavuValueType> all;
    for (const auto& [name, category] : ENUM_ENTRIES<RavuValueCategory>) {
        std::vector<RavuValueType> types = GetSortedValueTypes(category);
        for (RavuValueType type : types) EXPECT_EQ(GetCategory(type), category);
        all.insert(all.end(), types.begin(), types.end());
    }
    EXPECT_EQ(all.size(), 194);
    // unique only finds equal neighbors, so the list has to be sorted first. What it returns is
    // the leftover tail, which is empty when no type was offered twice.
    std::ranges::sort(all);
    EXPECT_EQ(std::ranges::unique(all).size(), 0);
    using testing::ElementsAre;
    // ElementsAre also checks the order, so moving a type within its topic fails here.
    EXPECT_THAT(
        GetSortedValueTypes(RavuValueCategory::OBJECT_SET),
        ElementsAre(
            OBJECT_SET_CONSTANT, OBJECT_SET_VARIABLE, OBJECT_SET_PARAMETER, OBJECT_SET_UNION,
            OBJECT_SET_INTERSECTION, OBJECT_SET_DIFFERENCE, OBJECT_SET_REMOVE_AT_INDEX,
            OBJECT_SET_ALL_OBJECTS, OBJECT_SET_PLAYERS, OBJECT_SET_CHILDREN, OBJECT_SET_OBJECTS_WITH_TAG,
            OBJECT_SET_OBJECTS_IN_LAYER, OBJECT_SET_OBJECTS_IN_CIRCLE));
    EXPECT_THAT(
        GetSortedValueTypes(RavuValueCategory::STRING),
        ElementsAre(
            STRING_CONSTANT, STRING_VARIABLE, STRING_PARAMETER, STRING_FROM_INT, STRING_FROM_FLOAT,
            STRING_CONCAT, STRING_SUBSTRING, STRING_OBJECT_TAG));
    EXPECT_THROW(GetSortedValueTypes(RavuValueCategory(15)), ArgumentError);
}

}
