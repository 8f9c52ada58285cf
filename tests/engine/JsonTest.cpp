/*
 * Checks that a JSON text survives being parsed and written again, and that described structs and
 * enums pass to JSON and back. Json::Parse and ToString carry the text; ToJson and FromJson sit on
 * top and go by what the DESCRIBE lines list. The structs between the tests are the material: each
 * member stands for one kind of value whose written form is pinned down. Later tests cover errors
 * with their paths, records whose class is chosen by a member, and the lenient reading of
 * FromNewerJson. The tests share types but no state, so their order doesn't matter.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/JsonBinding.h"
#include "engine/files/Bytes.h"

namespace Brastel {

TEST(Json, KeepsOrderKindsAndTexts) {
    const std::string text =
        R"({"b":1,"a":[true,null,-2.5,1.0,1e+25,9007199254740993],"t":"\"\\\n\u0001é😀/","e":{},"l":[]})";
    Json json = Json::Parse(text);
    EXPECT_EQ(json.ToString(), text);
    // 9007199254740993 is 2^53 + 1, which a double can't hold. A number that went through a double
    // would come back as ...992.
    EXPECT_EQ(json["a"].GetElements()[5].ToInt64(), 9007199254740993);
    EXPECT_EQ(json["b"].ToDouble(), 1);
    // Setting a key that exists keeps its place, so "b" stays first, while "new" goes to the end.
    // The float is written with the fewest digits that name it: 0.1, not the 0.10000000149 that it
    // becomes as a double.
    json.Set("b", 0.1f);
    json.Set("new", 0.1);
    json.Remove("a");
    json.Remove("t");
    EXPECT_EQ(json.ToString(true), "{\n  \"b\": 0.1,\n  \"e\": {},\n  \"l\": [],\n  \"new\": 0.1\n}");
    // Two texts joined: "100000.0", which keeps its ".0" as a sign of a real number, and "1e-07".
    EXPECT_EQ(Json(100000.0).ToString() + Json(1e-7f).ToString(), "100000.01e-07");
    EXPECT_EQ(Json::Parse(Json(1.0 / 3).ToString()).ToDouble(), 1.0 / 3);
}

TEST(Json, RefusesWhatDoesNotFit) {
    for (std::string bad : {"", "{", "[1,]", "{\"a\":1}x", "nul", "'a'", "[1 2]"}) {
        EXPECT_THROW(Json::Parse(bad), JsonError) << bad;
    }
    // Deep nesting must end in a JsonError as well, not in an exhausted stack.
    EXPECT_THROW(Json::Parse(std::string(100000, '[')), JsonError);
    Json json = Json::Parse(R"({"i":3000000000,"r":1.5,"t":"x"})");
    // 3000000000 is a whole number but above 2147483647, the largest int32_t. It is refused, not
    // wrapped around.
    EXPECT_THROW(json["i"].ToInt32(), JsonError);
    EXPECT_THROW(json["r"].ToInt32(), JsonError);
    EXPECT_THROW(json["t"].ToInt32(), JsonError);
    EXPECT_THROW(json["none"], JsonError);
    // Texts that another program cut in the middle of a character, and bytes that aren't valid UTF-8.
    EXPECT_EQ(
        Json::Parse(R"(["a\ud83d","\ude00","\ud83d\ude00","\\ud83d"])").ToString(),
        R"(["a�","�","😀","\\ud83d"])");
    // 0xFF can't occur in UTF-8. Reading goes on with the replacement character in its place.
    EXPECT_EQ(Json::Parse("\"a\xFF\"").ToText(), "a�");
}

// The names count from 0, so a 1 in a text reads as PEAR_TREE, and Fruit{} is APPLE.
DESCRIBED_ENUM(Fruit, APPLE, PEAR_TREE)
DESCRIBED_ENUM(Ribbon, UNSUPPORTED, GOLD)
UNKNOWN_NAMES_READ_AS_ZERO(Ribbon)

struct Basket {
    int32_t size = 7;
    Fruit fruit = Fruit::APPLE;
    bool IsLarge() const { return size > 5; }
};
// IsLarge is a method: its result is written like a member, and a text that contains it can still
// be read.
DESCRIBE(Basket, size, fruit, IsLarge)

struct Household {
    int64_t time = 0;
    float share = 0;
    std::string name;
    std::optional<std::string> motto;
    Bytes picture;
    Ribbon badge = Ribbon::UNSUPPORTED;
    DateTime since = UNIX_EPOCH;
    Basket basket;
    std::shared_ptr<Basket> second;
    // Isn't empty at the start, to show what reading does to a default: entries are appended to
    // it, and a null empties it.
    std::vector<std::string> words{"kept"};
    OrderedMap<std::string, Basket> baskets;
    OrderedMap<Fruit, int32_t> counts;
    OrderedMap<int32_t, std::vector<float>> lines;
    // A key that is a struct has no text form, so such a map is written as a list of Key and Value
    // pairs. Maps with enum or number keys become JSON objects.
    OrderedMap<Vector2Int, Basket> tiles;
    Color color;
    // Not among the described members, so it never shows up in the JSON. It counts how often
    // OnDeserialized ran.
    int reads = 0;
    void OnDeserialized() { ++reads; }
};
DESCRIBE(
    Household, time, share, name, motto, picture, badge, since, basket, second, words, baskets, counts, lines,
    tiles, color)

TEST(JsonBinding, WritesMembersInOrder) {
    Household house;
    house.name = "A \"b\"";
    house.share = 1;
    house.picture = {1, 2};
    house.baskets["x"] = {1, Fruit::PEAR_TREE};
    house.counts[Fruit::PEAR_TREE] = 2;
    house.lines[-3] = {0.1f};
    // No Fruit has the value 9, so the number itself is written. The size 6 is above 5, which
    // makes IsLarge true; the basket "x" with size 1 gets false.
    house.tiles[{3, -1}] = {6, Fruit(9)};
    const std::string text =
        R"({"time":0,"share":1.0,"name":"A \"b\"","motto":null,"picture":"AQI=","badge":"UNSUPPORTED",)"
        R"("since":"1970-01-01T00:00:00Z","basket":{"size":7,"fruit":"APPLE","IsLarge":true},"second":null,)"
        R"("words":["kept"],"baskets":{"x":{"size":1,"fruit":"PEAR_TREE","IsLarge":false}},)"
        R"("counts":{"PEAR_TREE":2},"lines":{"-3":[0.1]},)"
        R"("tiles":[{"Key":{"x":3,"y":-1},"Value":{"size":6,"fruit":9,"IsLarge":true}}],)"
        R"("color":{"r":0.0,"g":0.0,"b":0.0,"a":0.0}})";
    EXPECT_EQ(ToJson(house).ToString(), text);
    Household read = FromJson<Household>(Json::Parse(text));
    EXPECT_THAT(read.words, testing::ElementsAre("kept", "kept"));  // filled in place
    // Takes off the default entry, so that the remaining members can be compared with the text
    // that was read.
    read.words.pop_back();
    EXPECT_EQ(ToJson(read).ToString(), text);
    EXPECT_EQ(read.reads, 1);
}

TEST(JsonBinding, KeepsDefaultsAndForgivesWhatItMay) {
    // "NAME" finds name whatever its case, and "extra" and "name2" are ignored. The basket has no
    // size here and keeps its 7. The 1999999 nanoseconds are cut to whole milliseconds, which
    // gives 1.001 seconds.
    Household house = FromJson<Household>(Json::Parse(
        R"({"NAME":"n","extra":[1],"basket":{"fruit":"pear_tree"},"second":{"size":2,"fruit":1},"name2":0,)"
        R"("badge":"NEW_ONE","since":{"_seconds":1,"_nanoseconds":1999999},"picture":null,"words":null})"));
    EXPECT_EQ(house.name, "n");
    EXPECT_EQ(house.basket.size, 7);
    EXPECT_EQ(house.basket.fruit, Fruit::PEAR_TREE);
    EXPECT_EQ(house.second->fruit, Fruit::PEAR_TREE);
    EXPECT_EQ(house.badge, Ribbon::UNSUPPORTED);
    EXPECT_EQ(house.since.ToText(), "1970-01-01T00:00:01.001Z");
    EXPECT_TRUE(house.words.empty());
    // A null for such an enum itself is its zero value, but an optional around it takes the null
    // first and stays empty.
    EXPECT_EQ(FromJson<Ribbon>(Json()), Ribbon::UNSUPPORTED);
    EXPECT_FALSE(FromJson<std::optional<Ribbon>>(Json()).has_value());
    // A bare number counts as milliseconds since 1970.
    EXPECT_EQ(FromJson<DateTime>(Json(1000)).ToText(), "1970-01-01T00:00:01Z");
}

// The message starts with the path to the misfit: dots before members and map keys, brackets
// around places in lists, counted from 0. So "lines.1[1]" is the second number under the key "1".
// Color must be complete, whereas the members missing from a Basket keep their defaults.
TEST(JsonBinding, NamesTheMemberThatDoesNotFit) {
    for (auto [text, message] : std::initializer_list<std::pair<std::string, std::string>>{
             {R"({"time":null})", "time: expected a number, found null (Household)"},
             {R"({"baskets":{"k":{"fruit":"PLUM"}}})",
              R"(baskets.k.fruit: no Fruit is called "PLUM" (Basket))"},
             {R"({"lines":{"1":[0,"a"]}})", "lines.1[1]: expected a number, found a text"},
             {R"({"lines":{"a":[]}})", "lines.a: the key is not a number"},
             {R"({"color":{"r":1,"g":1,"b":1}})", "color.a: the member is missing"},
             {R"({"tiles":[{"Key":{"x":1,"y":1},"Value":{}},{"Key":{"x":1,"y":1},"Value":{}}]})",
              "tiles[1]: the key is there twice"},
             {R"({"since":"yesterday"})", "since: \"yesterday\" is not a date"},
             {R"({"picture":"*"})", "picture: a Base64 text has a length that is not a multiple of 4"}}) {
        try {
            FromJson<Household>(Json::Parse(text));
            // Reached only if nothing was thrown; without it a text that is wrongly accepted would
            // pass.
            ADD_FAILURE() << text;
        } catch (const JsonError& error) {
            EXPECT_EQ(error.what(), message);
        }
    }
}

// The virtual destructor makes the type polymorphic, which the dynamic_cast in the test below
// needs.
struct Animal {
    Fruit type{};
    virtual ~Animal() = default;
};
DESCRIBE(Animal, type)
HAS_JSON_FAMILY(Animal)

struct Bird : Animal {
    int32_t wings = 0;
};
// The members of the base come first, so "type" is written before "wings".
DESCRIBE_DERIVED(Bird, Animal, wings)

const JsonFamily<Animal>& FamilyOf(std::type_identity<Animal>) {
    static const JsonFamily<Animal> FAMILY =
        JsonFamily<Animal>("type", &Animal::type).With<Bird>(Fruit::PEAR_TREE);
    return FAMILY;
}

TEST(JsonBinding, ChoosesTheKindOfARecordByItsMember) {
    // "type" stands behind "wings" on purpose: the class has to be known before the other members
    // can be read, wherever the text names it.
    auto animals = FromJson<std::vector<std::shared_ptr<Animal>>>(
        Json::Parse(R"([{"wings":2,"type":"PEAR_TREE"},null])"));
    EXPECT_EQ(dynamic_cast<Bird&>(*animals[0]).wings, 2);
    EXPECT_EQ(animals.size(), 1u);  // nulls are left out
    animals.push_back(nullptr);
    EXPECT_EQ(ToJson(animals).ToString(), R"([{"type":"PEAR_TREE","wings":2},null])");
    // In turn: no type at all, a Fruit for which the family has no class, and a name that isn't a
    // Fruit.
    for (const char* bad : {R"([{"wings":2}])", R"([{"type":"APPLE"}])", R"([{"type":"X"}])"}) {
        EXPECT_THROW(FromJson<std::vector<std::shared_ptr<Animal>>>(Json::Parse(bad)), JsonError) << bad;
    }
}

// Holds a Fruit in each way that the next test needs: inside list entries, as a map key, in an
// optional, behind a pointer, and directly.
struct Stall {
    std::vector<std::shared_ptr<Animal>> animals;
    std::vector<Basket> baskets;
    OrderedMap<Fruit, int32_t> prices;
    std::optional<Basket> gift;
    std::shared_ptr<Basket> own;
    Fruit sign{};
};
DESCRIBE(Stall, animals, baskets, prices, gift, own, sign)

TEST(JsonBinding, ANameOfANewerVersionCostsOnlyWhatHoldsIt) {
    const Json newer = Json::Parse(
        R"({"animals":[{"type":"PLUM"},{"type":"PEAR_TREE"}],"baskets":[{"size":1,"fruit":"PLUM"},{"size":2}],)"
        R"("prices":{"PLUM":1,"APPLE":2},"gift":{"fruit":"PLUM"},"own":{"fruit":"PLUM","size":3}})");
    // PLUM costs the animal, the basket and the price that hold it, each as a whole, and the gift
    // becomes null. "own" loses just the fruit, which falls back to APPLE, and keeps its size of
    // 3.
    EXPECT_EQ(
        ToJson(FromNewerJson<Stall>(newer)).ToString(),
        R"({"animals":[{"type":"PEAR_TREE","wings":0}],"baskets":[{"size":2,"fruit":"APPLE","IsLarge":false}],)"
        R"("prices":{"APPLE":2},"gift":null,"own":{"size":3,"fruit":"APPLE","IsLarge":false},"sign":"APPLE"})");
    // Files, and what clients send, are whole or wrong; so is anything but a name.
    EXPECT_THROW(FromJson<Stall>(newer), JsonError);
    // The first bad text has the unknown name directly in the Stall, where nothing around it can
    // be dropped. The second has a text where a number belongs.
    for (const char* bad : {R"({"sign":"PLUM"})", R"({"baskets":[{"size":"PLUM"}]})"}) {
        EXPECT_THROW(FromNewerJson<Stall>(Json::Parse(bad)), JsonError) << bad;
    }
}

}
