/*
 * Reads, writes and damages level files in the binary format, in the older text format and as
 * share files. Whole files go through LevelDataSerializer, which reports failures through an
 * exception_ptr, while bare payloads go straight to LevelDataReader or LevelJson, which throw. Two
 * levels are compared by writing both with BodyOf and comparing the bytes. A binary payload begins
 * with 8 bytes, the magic number and the format version, which belong to neither the reader nor
 * the writer, so the tests skip them or pass the version separately.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/files/BinaryReader.h"
#include "engine/files/Files.h"
#include "engine/files/Gzip.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataReader.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/level/files/LevelDataWriter.h"
#include "src/shared/level/files/LevelJson.h"
#include "src/shared/level/files/LevelShareData.h"
#include "src/shared/level/scripts/GameScriptActions.h"
#include "src/shared/level/scripts/RavuScriptActions.h"
#include "tests/SourceFolder.h"
#include "tests/TemporaryFolders.h"

namespace Brastel {

using testing::ElementsAre;
using testing::HasSubstr;
using enum RavuPrefabPropertyId;

static constexpr int32_t NEWEST = LevelData::SERIALIZATION_VERSION;

static std::string FixturePath(int version) {
    return SourceFolder() + "/tests/fixtures/levels/version-" + std::to_string(version) + ".level";
}

// Without its compression. tools/old-levels made the files.
static Bytes Fixture(int version) { return Gzip::Decompress(Files::Read(FixturePath(version))); }

// Rethrows the stored error to get at its type and text, as in "InvalidDataError: Level data file
// is empty". No error gives an empty text. An exception that isn't an Error isn't caught here and
// fails the test that asked.
static std::string Message(std::exception_ptr error) {
    try {
        if (error) std::rethrow_exception(error);
    } catch (const Error& e) {
        return std::string(e.TypeName()) + ": " + e.what();
    }
    return "";
}

// Gives the bytes after the head, in the newest layout, so whoever reads them must pass NEWEST.
// Equal bytes mean that the levels agree in whatever is written, including fields that no test
// names.
static Bytes BodyOf(const LevelData& level) {
    LevelDataWriter writer;
    writer.Write(level);
    return writer.data;
}

class OldLevels : public testing::TestWithParam<int> {};
// Only binary versions belong here, since the test compares bytes after the head; 2 and 9 are
// texts and have their own test below.
INSTANTIATE_TEST_SUITE_P(Binary, OldLevels, testing::Values(11, 12, 13, 14, 15, 17, 18));

// Each version lacks what came later, and only that.
TEST_P(OldLevels, AreRead) {
    const int version = GetParam();
    std::exception_ptr error;
    const auto level = LevelDataSerializer::LoadLevelDataFromFile(FixturePath(version), error);
    ASSERT_TRUE(level) << Message(error);

    // The format version is raised on reading, whichever version the file had. The version in the
    // next line is the level's own and stays.
    EXPECT_EQ(level->serializationVersion, NEWEST);
    EXPECT_EQ(level->version, 3);
    EXPECT_EQ(level->terrainTiles.At({-2, 5}).tileId, "terrain");
    EXPECT_EQ(level->objectTiles.At({1, 1})->properties.At("rotation"), "45");
    EXPECT_THAT(*level->authorLapTimes, ElementsAre(30000, 31000));
    EXPECT_EQ(level->goldMedalTime, 75000);
    EXPECT_EQ(level->musicIds, std::vector<std::string>{"caves"});
    EXPECT_EQ(level->gravity, Vector2(0, -50));

    const GameScript& jump = *level->scripts.At("script-1");
    EXPECT_EQ(jump.creationDate, DateTime::Of(2020, 1, 1));
    // A cast to a reference throws if the action has another type, so a wrong type fails the test
    // instead of leading to a null pointer.
    EXPECT_EQ(dynamic_cast<JumpGameScriptAction&>(*jump.actions[0]).duration->max, 2);

    const RavuObjectData& ground = *level->GetRavuObject(1);
    // Where a field is newer than the file, its default is expected. This one came with version
    // 12, so a file of version 11 gives 0.
    EXPECT_EQ(ground.userPrefabObjectId, version >= 12 ? 22 : 0);
    EXPECT_EQ(ground.tag, version >= 13 ? "hero" : "");
    // The second path is empty and must stay in the list, since dropping it would change the
    // number of paths.
    EXPECT_THAT(
        *ground.GetVectorListsProperty(PATHS, nullptr),
        ElementsAre(ElementsAre(Vector2(0, 0), Vector2(1, 0), Vector2(1, 1)), ElementsAre()));
    EXPECT_THAT(*ground.GetIntListProperty(LINKED_OBJECTS, nullptr), ElementsAre(5, 6));
    EXPECT_EQ(ground.childrenIds, std::vector{2});
    const RavuObjectData& text = *level->GetRavuObject(2);
    EXPECT_EQ(text.GetStringProperty(TEXT, ""), "Hello");
    EXPECT_TRUE(text.GetBoolProperty(FLIP_X, false));
    EXPECT_EQ(text.GetFloatProperty(OFFSET, 0), 0.125f);
    EXPECT_EQ(level->layers[0]->parallaxFactor, version >= 12 ? Vector2(0.5f, 0.25f) : Vector2());
    EXPECT_EQ(level->layers[0]->objectIds, std::vector{1});

    EXPECT_EQ(level->userPrefabs.size(), version >= 12 ? 1 : 0);
    EXPECT_EQ(level->brushes.size(), version >= 12 ? 1 : 0);
    EXPECT_EQ(level->patterns.size(), version >= 12 ? 1 : 0);
    EXPECT_EQ(level->colorPalette.size(), version >= 17 ? 1 : 0);
    EXPECT_EQ(level->customTerrainColor, Color(0.4f, 0.5f, 0.6f));
    EXPECT_EQ(level->customTerrainSecondaryColor, version >= 12 ? Color(0.7f, 0.8f, 0.9f) : Color());
    EXPECT_EQ(level->customTerrainBorderThickness, 0.75f);
    // The default isn't always zero: without a stored value the friction is 1.
    EXPECT_EQ(level->customTerrainFriction, version >= 12 ? 0.25f : 1);
    EXPECT_EQ(level->disableStartAnimation, version >= 13);

    // Must stop the test on a mismatch, because the script with the id 51 is fetched next.
    ASSERT_EQ(level->ravuScripts.Count(), version >= 13 ? 1 : 0);
    if (version >= 13) {
        const RavuScript& script = *level->ravuScripts.At(51);
        EXPECT_EQ(script.function, version >= 14);
        EXPECT_EQ(script.parameters.size(), version >= 14 ? 1 : 0);
        EXPECT_EQ(script.variables[0]->initialValue->intValue, 12);
        ASSERT_EQ(script.actions.size(), 4);
        EXPECT_EQ(dynamic_cast<RotateAroundRavuScriptAction&>(*script.actions[0]).easing->intValue, 3);
        // What is inside the loop action is stored since version 15. Older files give the action
        // itself, but empty.
        EXPECT_EQ(
            dynamic_cast<RepeatForEachObjectRavuScriptAction&>(*script.actions[2]).actions.size(),
            version >= 15 ? 1 : 0);
        // A value that was not set stays null and isn't replaced by an empty one.
        EXPECT_FALSE(dynamic_cast<SetVariableRavuScriptAction&>(*script.actions[3]).value);
        EXPECT_EQ(level->variables.At(71)->initialValue->intValue, 5);
    }

    // What is written is read as the same level and written alike.
    TemporaryFolders folders;
    // Save puts the level where LoadLocalLevelData finds it by its id, so both need the temporary
    // folders that were made before.
    ASSERT_TRUE(LevelDataSerializer::Save(*level, error));
    const auto again = LevelDataSerializer::LoadLocalLevelData(level->id, error);
    ASSERT_TRUE(again) << Message(error);
    EXPECT_EQ(BodyOf(*again), BodyOf(*level));
    // Without anything newer, also as it was written then.
    const Bytes old = Fixture(version);
    LevelDataWriter writer;
    writer.WriteSince(version, *level);
    // The first 8 bytes of the fixture are the magic number and the version, 4 each, which the
    // writer doesn't produce. All after them must match byte for byte.
    EXPECT_EQ(Bytes(old.begin() + 8, old.end()), writer.data);
}

// Their hashes stand on it, and so do the runs of their authors.
TEST(LevelFiles, LackPropertiesOfLaterVersions) {
    // A wait action with one property more, whose first version is 99.
    struct LaterWait : WaitGameScriptAction {
        Property<bool> later{*this, {.name = "later", .type = PropertyType::BOOL, .firstVersion = 99}};
    };
    LevelData level;
    const auto script = std::make_shared<GameScript>();
    level.scripts.Set(script->id, script);
    script->actions.push_back(Create(GameScriptActionType::WAIT));
    const Bytes now = BodyOf(level);
    // The level holds the same script through a pointer, so this changes what BodyOf writes next.
    // The additional property must leave no trace in the bytes.
    script->actions.back() = std::make_shared<LaterWait>();
    EXPECT_EQ(BodyOf(level), now);
}

TEST(LevelFiles, OfTextsAreRead) {
    for (int version : {2, 9}) {
        std::exception_ptr error;
        const auto level = LevelDataSerializer::LoadLevelDataFromFile(FixturePath(version), error);
        ASSERT_TRUE(level) << Message(error);
        EXPECT_EQ(level->serializationVersion, NEWEST);
        EXPECT_EQ(level->version, 4);
        EXPECT_EQ(level->terrainTiles.At({-2, 5}).tileId, "terrain");
        EXPECT_EQ(level->objectTiles.At({1, 1})->properties.At("rotation"), "45");
        EXPECT_EQ(level->authorTime, 61000);
        EXPECT_EQ(level->customTerrainColor, Color(0, 1, 0));
        EXPECT_EQ(level->gravity, Vector2(0, -50));
        // The fixture of version 2 is compared no further; objects, layers and actions are checked
        // for version 9 only.
        if (version == 2) continue;

        EXPECT_EQ(level->GetRavuObject(3)->GetColorProperty(COLOR, {}), Color(1, 0, 0));
        EXPECT_EQ(level->layers[0]->sortingLayer, ObjectSortingLayer::FOREGROUND);
        EXPECT_EQ(level->customTerrainFillMode, FillMode::LINEAR_GRADIENT);
        EXPECT_EQ(
            dynamic_cast<WaitGameScriptAction&>(*level->scripts.At("script-1")->actions[0]).duration->max, 2);

        // The same texts can still be written.
        TemporaryFolders folders;
        // This switch is static and would hold for later tests too, so it is reset right after
        // saving. The check in between must stay an EXPECT, because an ASSERT would leave the
        // function with the switch still on.
        LevelDataSerializer::SerializationPerformanceTest = LevelDataSerializer::LevelWriter::JSON;
        EXPECT_TRUE(LevelDataSerializer::Save(*level, error)) << Message(error);
        LevelDataSerializer::SerializationPerformanceTest = {};
        // The loader isn't told the format: it has to recognise the text by itself.
        EXPECT_EQ(BodyOf(*LevelDataSerializer::LoadLocalLevelData("old-level", error)), BodyOf(*level));
    }
}

// Before version 10 the whole payload is text; later ones have the head of 8 bytes, which is
// skipped. A binary payload must therefore have at least 8 bytes. The version comes from the
// caller and isn't read from the head.
static std::shared_ptr<LevelData> Read(int version, ByteSpan payload) {
    if (version < 10) return LevelJson::ReadLevelData(AsText(payload));
    return LevelDataReader(payload.subspan(8)).ReadLevelData(version);
}

// Whatever happened to the data: a level that can be copied and saved, or an error with a name.
TEST(LevelFiles, SurviveDamage) {
    // The fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(1);
    int readable = 0;
    for (int version : {2, 9, 11, 12, 13, 14, 15, 17, 18}) {
        const Bytes payload = Fixture(version);
        for (int round = 0; round < 1000; ++round) {
            Bytes damaged = payload;
            // Gives a position from 8 to the last byte. The head stays whole, and a shortened
            // payload keeps at least the 8 bytes that Read skips. The payload must be longer than
            // 8, or the remainder would divide by zero.
            const auto anywhere = [&] { return 8 + random() % (payload.size() - 8); };
            // The rounds take turns: 0, 4, 8 and so on cut the payload short, the others overwrite
            // one, two or three bytes.
            if (round % 4 == 0) damaged.resize(anywhere());
            for (int flips = 0; flips < round % 4; ++flips) damaged[anywhere()] = uint8_t(random());
            std::shared_ptr<LevelData> level;
            try {
                level = Read(version, damaged);
            } catch (const Error&) {
                continue;
            }
            // A damaged level that was accepted must also get through copying and writing, where
            // bad references between its parts could still do harm.
            BodyOf(LevelData(*level));
            ++readable;
        }
    }
    // Of 9000 rounds more than 1000 have to give a level, or the copying above would hardly be
    // tried.
    EXPECT_GT(readable, 1000);
}

TEST(LevelFiles, RefuseWhatWouldFillTheMemoryOrTheStack) {
    LevelData level;
    auto variable = std::make_shared<RavuVariable>();
    // Each round wraps the former value as the only part of a new one, which ends in 2000 values
    // inside each other. The writer still manages this; the reader must refuse before its own
    // recursion gets that deep.
    for (int depth = 0; depth < 2000; ++depth) {
        auto outer = std::make_shared<RavuValue>();
        outer->subValues.emplace().push_back(variable->initialValue);
        variable->initialValue = outer;
    }
    level.variables.Set(variable->id, variable);
    EXPECT_THROW(LevelDataReader(BodyOf(level)).ReadLevelData(NEWEST), InvalidDataError);

    LevelData busy;
    const auto script = std::make_shared<GameScript>();
    // The vector holds 100001 pointers to one action, which costs little here, but the file then
    // contains each as an action of its own.
    script->actions.resize(100001, Create(GameScriptActionType::FINISH));
    busy.scripts.Set(script->id, script);
    EXPECT_THROW(LevelDataReader(BodyOf(busy)).ReadLevelData(NEWEST), InvalidDataError);

    // Empty records take little of a file and much more of the memory.
    LevelData hollow;
    hollow.layers.resize(2'000'000, std::make_shared<RavuLayer>());
    EXPECT_THROW(LevelDataReader(BodyOf(hollow)).ReadLevelData(NEWEST), InvalidDataError);
    // The counterpart to the refusals: an ordinary level of about 100000 objects must still be
    // readable, so the limits can't be drawn much tighter.
    EXPECT_TRUE(LevelDataReader(BodyOf(*LevelData::NewRavuPerformanceTestLevel(100'000, true, 0.75f)))
                    .ReadLevelData(NEWEST));

    std::exception_ptr error;
    std::string text = R"({"serializationVersion":9,"objects":[0)";
    // Together with the first 0 this makes 4000001 values, and the closing brackets are added
    // below. The expected message is about their number, not about their being no objects.
    for (int n = 0; n < 4'000'000; ++n) text += ",0";
    EXPECT_FALSE(LevelDataSerializer::LoadStockLevelData(Gzip::Compress(AsBytes(text + "]}")), error));
    EXPECT_EQ(Message(error), "InvalidDataError: The level has too many values");

    // The number of terrain tiles stands behind the id, the version, a flag and two other numbers.
    for (const auto& [byte, what] : {std::pair(0x80, "a negative number"), {0x7F, "a huge number"}}) {
        Bytes body = BodyOf(LevelData());
        // The index is 53: one byte for the length of the id, 36 for its characters, 4 for the
        // version, 1 for the flag, 4 and 4 for the two numbers, and 3 more to the highest byte of
        // the count. As the count was 0, 0x80 makes it -2147483648 and 0x7F makes it 2130706432. A
        // new field before the count moves this position.
        body[1 + 36 + 4 + 1 + 4 + 4 + 3] = uint8_t(byte);
        EXPECT_THROW(LevelDataReader(body).ReadLevelData(NEWEST), Error) << what;
    }
}

TEST(LevelFiles, SayWhyTheyCannotBeRead) {
    // Compresses the payload properly, so the reported error comes from the contents and not from
    // the compression.
    const auto failure = [](ByteSpan payload) {
        std::exception_ptr error;
        EXPECT_FALSE(LevelDataSerializer::LoadStockLevelData(Gzip::Compress(payload), error));
        return Message(error);
    };
    using namespace std::string_view_literals;
    // The suffix sv keeps the zero bytes inside the text; a plain literal would end at the first
    // of them and lose part of the version.
    EXPECT_EQ(failure(AsBytes("VEK^\x12\0\0\0"sv)), "InvalidDataError: Invalid magic number VEK^");
    EXPECT_EQ(
        failure(AsBytes("VEK%\xFF\0\0\0"sv)),
        "UnsupportedLevelVersionException: Unsupported serialization version 255");
    EXPECT_EQ(failure(AsBytes("")), "InvalidDataError: Level data file is empty");
    EXPECT_THAT(failure(AsBytes(R"({"serializationVersion" : 9, "id": ""})")), HasSubstr("FormatError"));

    std::exception_ptr error;
    EXPECT_FALSE(LevelDataSerializer::LoadStockLevelData(AsBytes("no gzip data"), error));
    EXPECT_TRUE(error);
    TemporaryFolders folders;
    EXPECT_FALSE(LevelDataSerializer::LoadLocalLevelData("missing", error));
    // A level that isn't there gives null but is no error. The error of the call before must also
    // be gone, so the function clears it.
    EXPECT_FALSE(error);
    // An id that leads out of the folder is refused with an error, unlike one that is merely
    // missing.
    EXPECT_FALSE(LevelDataSerializer::LoadLocalLevelData("../elsewhere", error));
    EXPECT_THAT(Message(error), HasSubstr("ArgumentError"));
}

TEST(LevelFiles, TravelInShareFiles) {
    TemporaryFolders folders;
    LevelShareData share;
    share.levelData = LevelData::NewRavuLevel();
    share.localLevel.name = "up/down";
    share.localLevel.authorLapTimes = std::vector<int64_t>{5, 6};
    share.localLevel.group = "stays here";
    share.authorReplay = {1, 2, 3, 4, 5};
    std::exception_ptr error;
    ASSERT_TRUE(LevelDataSerializer::Save(share, error)) << Message(error);
    // The file is named after the level, with "/" replaced by "_", because a slash would point
    // into another folder.
    const auto read = LevelDataSerializer::LoadLevelShareData(Folders::Cache() + "/up_down.dravlvl", error);
    ASSERT_TRUE(read) << Message(error);
    EXPECT_EQ(read->localLevel.id, share.localLevel.id);
    EXPECT_EQ(read->localLevel.updateDate, share.localLevel.updateDate);
    EXPECT_THAT(*read->localLevel.authorLapTimes, ElementsAre(5, 6));
    // The group belongs to the local player's own list and isn't written into the share file.
    EXPECT_EQ(read->localLevel.group, "");
    EXPECT_EQ(BodyOf(*read->levelData), BodyOf(*share.levelData));
    EXPECT_EQ(read->authorReplay, share.authorReplay);

    // One that somebody has kept.
    const auto kept = LevelDataSerializer::LoadLevelShareData(
        SourceFolder() + "/tests/fixtures/levels/version-18.dravlvl", error);
    ASSERT_TRUE(kept) << Message(error);
    EXPECT_EQ(kept->localLevel.name, "Old");
    EXPECT_EQ(kept->localLevel.laps, 2);
    EXPECT_TRUE(kept->localLevel.ravuLevel);
    EXPECT_EQ(kept->levelData->gravity, Vector2(0, -50));
    EXPECT_EQ(kept->authorReplay, (Bytes{1, 2}));

    // Those of old versions are texts.
    const std::string level(AsText(Fixture(9)));
    // Puts the text of a version 9 level unchanged into the outer object. The replay is Base64
    // here: "AQI=" stands for the bytes 1 and 2.
    const std::string text =
        R"({"localLevel":{"id":"a","version":2,"name":"Old","authorRunId":"b","creationDate":)"
        R"("2020-01-01T00:00:00.0000000Z"},"levelData":)" +
        level + R"(,"authorReplay":"AQI="})";
    Files::Write(Folders::Cache() + "/old.dravlvl", Gzip::Compress(AsBytes(text)));
    const auto old = LevelDataSerializer::LoadLevelShareData(Folders::Cache() + "/old.dravlvl", error);
    ASSERT_TRUE(old) << Message(error);
    EXPECT_EQ(old->localLevel.name, "Old");
    EXPECT_EQ(old->localLevel.authorRunId, "");  // the run gets its id here
    // Comes from the level inside; the 2 in the outer record is a separate number and doesn't
    // replace it.
    EXPECT_EQ(old->levelData->version, 4);
    EXPECT_EQ(old->authorReplay, (Bytes{1, 2}));

    // Without a level it is refused.
    const std::string empty = R"({"localLevel":{"id":"a"},"levelData":null,"serializationVersion":9,"x":1})";
    Files::Write(Folders::Cache() + "/empty.dravlvl", Gzip::Compress(AsBytes(empty)));
    EXPECT_FALSE(LevelDataSerializer::LoadLevelShareData(Folders::Cache() + "/empty.dravlvl", error));
    EXPECT_THAT(Message(error), HasSubstr("no level data"));
}

}
