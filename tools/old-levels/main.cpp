// Writes one small level the way that older versions of the game did, into the folder that it is given: the
// fixtures in tests/fixtures/levels come from here.
//
// It repeats the layout on purpose, so that a mistake in the game's reader can't hide in its writer. Run it
// again only to add a version.
#include <cstdio>
#include <initializer_list>
#include <string>

#include "engine/files/BinaryWriter.h"
#include "engine/files/Files.h"
#include "engine/files/Gzip.h"

namespace Brastel {

namespace {

// One instance writes one file: its methods append to the same `out`, which nothing clears, so
// take a fresh writer for each file and call Write or WriteShare on it once. The fields carry no
// names, so their order is the format. `version` goes into the header and switches fields on at
// 12, 13, 14, 15 and 17; 18 differs from 17 in the header's number alone.
class OldLevelWriter {
public:
    explicit OldLevelWriter(int version) : version(version) {}

    Bytes Write() {
        out.WriteCharacters("VEK%");
        Ints({version});
        Level();
        return out.data;
    }

    // The entry of its author's library stands before the level, their run behind it.
    Bytes WriteShare() {
        out.WriteCharacters("VEK^");
        Ints({version});
        // Level writes the same id again, so it stands twice in this file.
        Text("0b9f6c1e-7a4d-4f0e-9d53-2f6a1c8e4b70");
        Ints({3});
        Text("Old");
        Text("AQID");  // its picture
        Longs({FIRST_OF_2020, FIRST_OF_2020});
        Times();
        Flags({true, true});  // private, of objects
        Level();
        // The run: a count, then as many bytes.
        Ints({2});
        for (uint8_t byte : {1, 2}) out.WriteByte(byte);
        return out.data;
    }

private:
    // Steps of 100 nanoseconds since the start of the year 1: 737424 days of 864000000000. Bit 62
    // marks UTC, as in .NET's binary dates; the steps stay far below that bit, so the two don't
    // mix.
    static constexpr int64_t FIRST_OF_2020 = 637134336000000000 | int64_t(1) << 62;  // in UTC

    // Shared by Write and WriteShare. A field that is left out or moved shifts what follows, so
    // each version check has to stand exactly where the field stands in the layout.
    void Level() {
        Text("0b9f6c1e-7a4d-4f0e-9d53-2f6a1c8e4b70");
        Ints({3});
        out.WriteBool(true);  // of objects
        Tiles();
        Objects();
        if (version >= 12) TemplatesBrushesAndPatterns();
        if (version >= 17) {
            Ints({1});
            Floats({1, 0.5f, 0.25f, 1});
        }
        Times();
        out.WriteBool(true);  // centred camera
        TileScripts();
        if (version >= 13) ObjectScripts();
        Look();
    }

    void Times() {
        Longs({61000});
        Ints({2});
        // The first two add up to the 61000 above.
        Longs({30000, 31000, 90000, 75000});
        Ints({2});  // laps
    }

    // The helper's name picks the width that a number takes in the file, so a 2 in Ints and a 2 in
    // Longs aren't interchangeable. The braces also refuse constants that don't fit.
    void Ints(std::initializer_list<int32_t> values) {
        for (int32_t value : values) out.WriteInt32(value);
    }
    void Longs(std::initializer_list<int64_t> values) {
        for (int64_t value : values) out.WriteInt64(value);
    }
    void Floats(std::initializer_list<float> values) {
        for (float value : values) out.WriteFloat(value);
    }
    void Flags(std::initializer_list<bool> values) {
        for (bool value : values) out.WriteBool(value);
    }
    void Text(std::string_view text) { out.WriteString(text); }

    void Tiles() {
        // A list starts with its count, so an empty one is a lone 0.
        Ints({0, 0});      // under and background decoration
        Ints({1, -2, 5});  // terrain: one at (-2, 5)
        Text("terrain");
        Ints({0});        // floating zones
        Ints({1, 1, 1});  // objects: one at (1, 1)
        Text("saw");
        Ints({7});               // its entity
        Floats({0.5f, -0.25f});  // its offset
        // One property, as a pair of texts: even the number 45 is written as text.
        Ints({1});
        Text("rotation");
        Text("45");
        Ints({0});  // foreground decoration
    }

    // The head that objects of the level and of templates share. The caller has to go on with the
    // count of properties, the properties, then layer, parent and children.
    void ObjectStart(int32_t id, int32_t prefabId) {
        Ints({id, prefabId});
        // 21 is the number of the template that TemplatesBrushesAndPatterns writes.
        if (version >= 12) Ints({21, 22});  // from a user template
        Floats({1, 2, 3, 4, 90});           // position, scale, rotation
        // The template's object has the id 1 too, so it also gets "hero".
        if (version >= 13) Text(id == 1 ? "hero" : "");
    }

    void Objects() {
        Ints({2});
        ObjectStart(1, 1078723247);
        Ints({3});  // properties
        // Property 16 holds two lists of points: three points, which are the six floats, and an
        // empty one, which is the 0 after them. Then come property 0 with four floats and property
        // 42 with two numbers, 5 and 6. No property tells its own size, so a reader must know the
        // type from the number.
        Ints({16, 2, 3});
        Floats({0, 0, 1, 0, 1, 1});
        Ints({0});
        Ints({0});
        Floats({1, 0, 0, 1});
        Ints({42, 2, 5, 6});
        Ints({1, 0, 1, 2});  // layer, parent, one child
        // The child of object 1. The link is written from both sides: the parent lists 2 as its
        // child, and this one ends with layer 1, parent 1 and no children.
        ObjectStart(2, 113491821);
        Ints({4});
        Ints({45});
        Text("Hello");
        Ints({43});
        Flags({true});
        Ints({60, 9});
        Ints({84});
        Floats({0.125f});
        Ints({1, 1, 0});

        Ints({1, 1});  // one layer
        Text("Ground");
        Flags({true, false, true});
        Ints({1});
        // These stand between the sorting layer and the list of objects, not at the end of the
        // layer.
        if (version >= 12) {
            Floats({0.5f, 0.25f});
            Flags({true});
        }
        Ints({1, 1});
    }

    void TemplatesBrushesAndPatterns() {
        // One template with the number 21, and the count of the three bytes that follow.
        Ints({1, 21, 3});
        for (uint8_t byte : {1, 2, 3}) out.WriteByte(byte);
        Ints({1});
        ObjectStart(1, 113491821);
        // The rest that ObjectStart leaves to its caller: no properties, layer 0, no parent, no
        // children.
        Ints({0, 0, 0, 0});

        Ints({1, 31});
        Floats({1, 2, 3});
        Ints({1, 2});
        Ints({1, 113491821, 0});
        Floats({1, 0.5f, 0.25f});
        Flags({true, false});

        // 41 is the number that Look refers to; the 2 counts the bytes behind it.
        Ints({1, 41, 1, 2});
        for (uint8_t byte : {8, 9}) out.WriteByte(byte);
    }

    void TileScripts() {
        Ints({1});
        Text("script-1");
        Text("Jump");
        Longs({FIRST_OF_2020});
        Ints({1, 5});  // one action: JUMP
        Flags({false});
        // Counts pairs of name and value, so twelve texts follow.
        Ints({6});
        for (std::string_view text :
             {"target", "", "pos", "1,2,3,4", "height", "0", "valueType", "ABSOLUTE", "duration", "0.5,2",
              "setDirection", "False"}) {
            Text(text);
        }
    }

    // A value has the same fields whatever its type, so those that a type doesn't use are written
    // as zeros. `number` matters to types 38 and 141 here.
    void Value(int32_t type, int32_t number = 0) {
        Ints({type});
        Flags({type == 0});
        Ints({number});
        Floats({0});
        Flags({false});
        Floats({0, 0, 0, 0, 0, 0});
        Flags({false, false});
    }

    // Only the start of an action. Its values must follow at once and no count precedes them: how
    // many there are depends on the type and the version.
    void Action(int32_t type) {
        Ints({type});
        Flags({false, true});
    }

    void ObjectScripts() {
        Ints({1, 51});
        Text("Spin");
        if (version >= 14) Flags({true});
        Ints({4});
        Value(0);         // the condition
        Ints({1, 3, 1});  // one trigger: EVERY_INTERVAL, one value
        Value(56);
        if (version >= 14) {
            Ints({1, 61});
            Text("speed");
            Ints({2});
            Value(56);
        }
        // Action 9 below names this variable by its number, 62.
        Ints({1, 62});
        Text("count");
        Ints({1});
        Value(38, 12);

        // Counts the outer actions: 8, 33, 49 and 9. Action 25 belongs to the list inside 49.
        Ints({4});
        Action(8);  // ROTATE_AROUND: targets, pivot, rotation, global, rotateTarget, duration, easing
        Value(134);
        Value(103);
        Value(56);
        // Added in the middle, not at the end: six values follow this action in version 14, seven
        // from 15 on.
        if (version >= 15) Value(0);
        Value(0);
        Value(56);
        Value(141, 3);
        Action(33);  // PLAY_SOUND: sound, volume, pitch, loop, fadeIn
        Value(119);
        Value(56);
        Value(56);
        if (version >= 15) {
            Value(0);
            Value(56);
        }
        Action(49);  // REPEAT_FOR_EACH_OBJECT: actions, targets
        // Before version 15 the action has its targets alone.
        if (version >= 15) {
            Ints({1});
            Action(25);
        }
        Value(134);
        Action(9);  // SET_VARIABLE without a value
        Ints({62});
        // False says that no value follows, so there is no call of Value here.
        Flags({false});

        Ints({1, 71});  // variables of the level
        Text("score");
        Ints({1});
        Value(38, 5);
    }

    void Look() {
        Text("custom");
        Floats({0.1f, 0.2f, 0.3f, 1});  // background
        if (version >= 12) {
            // Refers to pattern 41, which is written from version 12 on as well; the two checks
            // belong together.
            Ints({1, 41});
            Floats({2, 3, 4, 5});
        }
        Floats({0.4f, 0.5f, 0.6f, 1});  // terrain
        if (version >= 12) {
            Floats({0.7f, 0.8f, 0.9f, 1});
            Ints({1});
        }
        Floats({1, 0, 1, 1, 0.75f, 0.5f});  // border
        if (version >= 12) {
            Flags({true, true});
            Floats({0.25f});
        }
        Flags({false});
        Ints({1});
        Text("caves");
        Flags({true, true, true});
        if (version >= 13) Flags({true});
        Floats({0, -50});
    }

    const int version;
    BinaryWriter out;
};

// Maps are lists that carry their keys.
constexpr std::string_view VERSION_9 =
    R"({"id":"old-level","version":4,"serializationVersion":9,"ravuLevel":false,"underDecorationTiles":[],)"
    R"("terrainTiles":[{"pos":{"x":-2,"y":5},"tileId":"terrain"}],"objectTiles":[{"pos":{"x":1,"y":1},"tileId":"saw",)"
    R"("entityId":7,"offset":{"x":0.5,"y":0},"properties":[{"name":"rotation","value":"45"}]}],"objects":[{"id":3,)"
    R"("prefabId":113491821,"pos":{"x":1,"y":2},"scale":{"x":1,"y":1},"rotation":0,"tag":"","properties":[{"id":0,)"
    R"("value":{"boolValue":false,"intValue":0,"floatValue":0,"stringValue":"","vectorValue":{"x":0,"y":0},)"
    R"("colorValue":{"r":1,"g":0,"b":0,"a":1},"intListValue":[],"vectorListsValue":[]}}],"layerId":1,"parentId":0,)"
    R"("childrenIds":[]}],"layers":[{"id":1,"name":"","active":true,"hidden":false,"locked":false,"sortingLayer":1,)"
    R"("parallaxFactor":{"x":0,"y":0},"parallaxFixedSize":false,"objectIds":[3]}],"authorTime":61000,)"
    R"("authorLapTimes":[61000],"laps":1,"scripts":[{"id":"script-1","name":"Jump",)"
    R"("creationDate":"2020-01-01T00:00:00.0000000Z","actions":[{"type":"WAIT","wait":true,)"
    R"("properties":[{"name":"duration","value":"0.5,2"}]}]}],"theme":"custom","customTerrainFillMode":1,)"
    R"("customTerrainColor":{"r":0,"g":1,"b":0,"a":1},"defaultMusic":true,"gravity":{"x":0,"y":-50}})";

// The members of a level as they are; maps with cells as keys are lists of pairs.
constexpr std::string_view VERSION_2 =
    R"({"id":"old-level","version":4,"serializationVersion":2,"terrainTiles":[{"Key":{"x":-2,"y":5},)"
    R"("Value":{"tileId":"terrain"}}],"objectTiles":[{"Key":{"x":1,"y":1},"Value":{"tileId":"saw","entityId":7,)"
    R"("offset":{"x":0.5,"y":0.0},"properties":{"rotation":"45"}}}],"authorTime":61000,"theme":"custom",)"
    R"("customTerrainColor":{"r":0.0,"g":1.0,"b":0.0,"a":1.0},"gravity":{"x":0.0,"y":-50.0}})";

}

}

// The count includes the program's own name, so 2 means one argument, the folder.
int main(int count, char** arguments) {
    using namespace Brastel;
    if (count != 2) {
        std::puts("write-old-levels FOLDER");
        return 1;
    }
    const auto write = [&](int version, ByteSpan payload) {
        // The slash is part of the name, so the folder is given without one at its end: 9 becomes
        // FOLDER/version-9.level.
        const std::string name = "/version-" + std::to_string(version) + ".level";
        Files::Write(arguments[1] + name, Gzip::Compress(payload));
    };
    // The two oldest are JSON texts, packed as they stand; the later ones are binary and come from
    // OldLevelWriter.
    write(2, AsBytes(VERSION_2));
    write(9, AsBytes(VERSION_9));
    for (int version : {11, 12, 13, 14, 15, 17, 18}) write(version, OldLevelWriter(version).Write());
    Files::Write(
        arguments[1] + std::string("/version-18.dravlvl"), Gzip::Compress(OldLevelWriter(18).WriteShare()));
}
