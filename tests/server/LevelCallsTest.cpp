// Levels that players upload, and the runs on them.
#include <cstring>
#include <filesystem>

#include "engine/content/ContentFiles.h"
#include "engine/files/Base64.h"
#include "engine/files/BinaryWriter.h"
#include "engine/files/Gzip.h"
#include "engine/files/Picture.h"
#include "src/server/events/Events.h"
#include "src/server/levels/LevelJobs.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/match/Matches.h"
#include "src/server/players/Players.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/replay/GameSerializer.h"
#include "src/shared/replay/ReplayFolders.h"
#include "tests/server/PlayersFixture.h"

namespace Brastel {

namespace {

// A replay without frames that says anything.
std::string MakeReplay(size_t frames = 1) {
    // The same header that MakeRunReplay writes: four letters, an int32 and the seed as an int64,
    // followed by the length in seconds. The frames hold no game state, so this only serves where
    // the size is judged. A frame takes 16 bytes before compression, 8 for its time, 4 for the
    // length and 4 for the filler, so a million of them are 16 MB.
    BinaryWriter writer;
    writer.WriteBytes(AsBytes("VEK~"));
    writer.WriteInt32(15);
    writer.WriteInt64(7);
    writer.WriteDouble(1);
    for (size_t n = 0; n < frames; ++n) {
        // A frame is its time, the number of bytes that follow and those bytes. The 4 is the size
        // of the int32 after it and must change with it, or a reader loses its place at the next
        // frame.
        writer.WriteDouble(double(n));
        writer.WriteInt32(4);
        writer.WriteInt32(0x12345678);
    }
    return ToBase64(Gzip::Compress(writer.data));
}

// The replay of somebody who stands still until the run is over, with the countdown before it and the moment
// after the finish.
std::string MakeRunReplay(
    int64_t time, int64_t seed, GameLogicState end = GameLogicState::ENDING, size_t steps = 1) {
    // Half a millisecond on top keeps the time clear of the border between two milliseconds. A
    // time of 10000 becomes 10.0005 seconds, which cuts down to 10000 again even if the floating
    // point loses a little.
    const double seconds = (double(time) + 0.5) / 1000;
    BinaryWriter writer;
    writer.WriteBytes(AsBytes("VEK~"));
    writer.WriteInt32(15);
    writer.WriteInt64(seed);
    // One second of countdown, the run, and 0.4 seconds behind the finish. For a time of 10000
    // that is 11.4005, while the last frame stands at 11.0005.
    writer.WriteDouble(seconds + 1.4);
    // Frames are written as the difference to the start state, so both states need the same
    // entities. One character in each is enough for somebody who stands still.
    GameState start, state;
    for (GameState* each : {&start, &state})
        each->entityStates.push_back(std::make_unique<CharacterEntityState>());
    // Step 0 is the start at time 0 and is still PLAYING. The steps after it all stand at the
    // finish time in the given end state. With PLAYING as the end the run never finishes, and with
    // 4000 steps it has 4000 frames at the finish instead of one.
    for (size_t step = 0; step <= steps; ++step) {
        const double passed = step == 0 ? 0 : seconds;
        state.logicState = step == 0 ? GameLogicState::PLAYING : end;
        state.time = passed;
        std::array<uint8_t, 1024> buffer;
        GameStateWriter frame(buffer);
        GameSerializer::Serialize(frame, GameInputState(), 15);
        GameSerializer::Serialize(frame, state, start, 15);
        // Flush comes before GetLength, so that the length written in front of the frame covers
        // all that was serialized. Only that part of the 1024 bytes goes into the replay.
        frame.Flush();
        writer.WriteDouble(1 + passed);
        writer.WriteInt32(int32_t(frame.GetLength()));
        writer.WriteBytes(ByteSpan(buffer).first(size_t(frame.GetLength())));
    }
    return ToBase64(Gzip::Compress(writer.data));
}

// Sends the calls of a client to a test server and builds the bodies for them. Upload and Run make
// bodies that the server accepts, and a test then spoils one thing in them, so that the error code
// can come from nothing else. GoogleTest makes a new object for each test, so no level, run or
// player is carried from one test to the next.
class LevelCalls : public PlayersFixture {
protected:
    // The right is granted to the name admin before that player is added. The other four have no
    // rights, so a call that succeeds for them needs none.
    LevelCalls() : PlayersFixture({.grants = {{"admin", Right::ADMIN}}}) {
        for (const char* id : {"ann", "bob", "carl", "dora", "admin"}) AddPlayer(id);
    }

    // The id and version go into both the level file and the record beside it. The change touches
    // the record alone and laps the file alone, which lets a test make the two contradict each
    // other. The replay has a fixed seed and time, so uploading the same id, version and laps
    // twice sends the same files.
    Json Upload(
        const std::string& id, int version = 1, const std::function<void(LocalLevel&)>& change = {},
        int laps = 1) {
        LevelData data;
        data.id = id;
        data.version = version;
        data.laps = laps;
        LocalLevel record;
        record.id = id;
        record.version = version;
        record.name = "Level " + std::to_string(version);
        record.authorTime = 10000;
        record.goldMedalTime = 13000;
        record.silverMedalTime = 18000;
        // The change comes last, so that it can overwrite the defaults, and before ToJson, which
        // takes the record as it is then. An empty function, the default, is skipped, since
        // calling one throws.
        if (change) change(record);
        return Json::Record(
            {{"localLevel", ToJson(record)},
             {"levelData", ToBase64(LevelDataSerializer::ToBytes(data))},
             {"replayData", MakeRunReplay(10000, 7)},
             {"force", false}});
    }
    // The version is 1 and the one lap takes the whole time, so tests of other versions or laps
    // set those fields afterwards. The replay's seed comes from the run's id: two runs of the same
    // time have different replays, while the same id and time give the same replay again within
    // one run of the program.
    Json Run(const std::string& id, int64_t time, const std::string& levelId, const char* medal = "NONE") {
        return Json::Record(
            {{"runId", id},
             {"levelId", levelId},
             {"levelVersion", 1},
             {"season", 1},
             {"global", true},
             {"raceId", nullptr},
             {"clubLeague", false},
             {"time", time},
             {"lapTimes", Json::List({time})},
             {"medalType", medal},
             {"replayData", MakeRunReplay(time, int64_t(std::hash<std::string>()(id)))}});
    }
    // Asks as bob, who has uploaded nothing in the tests that use this, so the answer is what a
    // stranger sees. The last level is the record of the entry that the previous page ended with;
    // without it the list starts at the front.
    std::vector<std::string> List(
        const std::string& order, const Json& last = {}, const std::string& name = "") {
        const Json answer =
            Ask("bob", "level/getLevels",
                Json::Record(
                    {{"sortOrder", order}, {"sortDirection", "desc"}, {"name", name}, {"lastLevel", last}}));
        std::vector<std::string> ids;
        for (const Json& level : answer["levels"].GetElements()) ids.push_back(level["id"].ToText());
        return ids;
    }
};

Json IdOf(const std::string& id) { return Json::Record({{"levelId", id}}); }
// Version 1 is what Run sends too, so this finds the ranking in which those runs stand.
Json LevelOf(const std::string& id) { return Json::Record({{"levelId", id}, {"levelVersion", 1}}); }

}

// What counts is whether somebody else already depends on a version. Until bob has a run on it,
// ann may send version 1 with other laps. After that the course is fixed, and a change needs a
// higher version. The order of the calls matters, since each builds on what the one before has
// stored.
TEST_F(LevelCalls, UploadsKeepWhatOthersHave) {
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("mine")), "");
    const auto rename = [](LocalLevel& level) {
        level.name = "Renamed";
        level.privateLevel = true;
    };
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("mine", 1, rename)), "")
        << "its answer may have been lost";
    EXPECT_EQ(Get<StoredLevel>("mine").name, "Renamed") << "what was changed since counts";
    EXPECT_TRUE(Get<StoredLevel>("mine").privateLevel);
    // Taken after the second upload and compared after the third. If an upload added its files to
    // the sum without taking off those it replaces, the number would grow here.
    const int64_t size = Get<StoredLevel>("mine")._size;
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("mine")), "");
    EXPECT_EQ(Get<StoredLevel>("mine")._size, size) << "the same files count once";
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("mine", 1, {}, 3)), "") << "nobody has a run on it yet";
    EXPECT_EQ(Code("bob", "level/uploadLevel", Upload("mine", 2)), "NOT_THE_AUTHOR");
    EXPECT_EQ(Code("bob", "run/addRun", Run("r1", 12000, "mine")), "");
    // The stored file has 3 laps by now, and bob's run stands on it. The same version with 2 laps
    // would put his time on another course.
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("mine", 1, {}, 2)), "INVALID_VERSION");
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("mine", 2)), "");
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("mine", 1)), "INVALID_VERSION");

    // This id belongs to a level that ships with the game, found in the catalogue by other tests,
    // so no player can take it.
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("night_walk")), "LEVEL_ID_ALREADY_EXISTS");
    EXPECT_EQ(
        Code("ann", "level/uploadLevel", Upload("x", 1, [](LocalLevel& level) { level.name = "You idiot"; })),
        "BAD_NAME");
    // The id becomes part of file names, as in replays/mine-1/, so one with a path in it is
    // refused before anything is written.
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("../x")), "INVALID_DATA");
    EXPECT_EQ(
        Code("ann", "level/uploadLevel", Upload("y", 1, [](LocalLevel& level) { level.id = "z"; })),
        "INVALID_DATA")
        << "the file is another level";
    // Most of the refused uploads use the id x, and each starts from a fresh body with one thing
    // wrong. That no level x is found after them shows that a refusal leaves nothing behind.
    Json broken = Upload("x");
    broken.Set("levelData", ToBase64(AsBytes("no level")));
    EXPECT_EQ(Code("ann", "level/uploadLevel", broken), "INVALID_DATA");
    broken = Upload("x");
    broken.Set("replayData", MakeReplay(1000000));
    EXPECT_EQ(Code("ann", "level/uploadLevel", broken), "REPLAY_TOO_BIG");
    // Two lap times for a file with one lap. With a replay this is refused. Further down the same
    // record comes without a replay and is taken, but then its author time is set to 0 and its lap
    // times are dropped, as nothing proves them.
    const auto addLap = [](LocalLevel& level) { *level.authorLapTimes = {5000, 5000}; };
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("x", 1, addLap)), "INVALID_DATA") << "it has one lap";
    broken = Upload("x");
    broken.Set("replayData", MakeRunReplay(10000, 7, GameLogicState::PLAYING));
    EXPECT_EQ(Code("ann", "level/uploadLevel", broken), "INVALID_DATA") << "its author never got there";
    EXPECT_EQ(Code("ann", "level/getLevelData", LevelOf("x")), "LEVEL_NOT_FOUND");

    // The record claims 1 ms while the replay takes 10000. The server goes by the replay and
    // writes its time both into the stored record and into the level file that players load, so
    // the two can't differ.
    const auto claim = [](LocalLevel& level) { level.authorTime = 1; };
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("claimed", 1, claim)), "");
    EXPECT_EQ(Get<StoredLevel>("claimed").authorTime, 10000) << "as the replay says";
    std::exception_ptr error;
    const Json file = Ask("bob", "level/getLevelData", LevelOf("claimed"))["levelData"];
    const auto seen = LevelDataSerializer::LoadStockLevelData(FromBase64(file.ToText()), error);
    EXPECT_EQ(seen->authorTime, 10000) << "players see what the file says";
    Json sketch = Upload("sketch", 1, addLap);
    sketch.Set("replayData", "");
    EXPECT_EQ(Code("ann", "level/uploadLevel", sketch), "");
    EXPECT_EQ(Get<StoredLevel>("sketch").authorTime, 0);
    EXPECT_TRUE(Get<StoredLevel>("sketch").authorLapTimes->empty());

    // This comes last, because ann's uploads are refused from here on. The end date is counted
    // from the server's clock, which the tests move, and not from the real time.
    Change<User>("ann", [&](User& user) {
        user.penalties.push_back(
            {.type = PenaltyType::TEMPORARY_LEVEL_UPLOAD_BAN,
             .endDate = server.clock.Now() + TimeSpan::FromDays(1)});
    });
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("new")), "USER_BANNED");
}

TEST_F(LevelCalls, ListsShowPublicLevelsInPages) {
    // Starting at 10 gives names of the same length. The minute between two uploads gives each its
    // own creation date; with equal dates the order of the pages would not be settled.
    for (int n = 10; n < 35; ++n) {
        ASSERT_EQ(Code("ann", "level/uploadLevel", Upload("level" + std::to_string(n))), "");
        Skip(TimeSpan::FromMinutes(1));
    }
    ASSERT_EQ(
        Code(
            "ann", "level/uploadLevel",
            Upload("secret", 1, [](LocalLevel& level) { level.privateLevel = true; })),
        "");
    // There are 25 public levels and a page holds 20, so it runs from level34 down to level15. The
    // secret one is newer than all of them and would stand first if private levels were shown.
    const std::vector<std::string> first = List("creationDate");
    ASSERT_EQ(first.size(), 20u);
    EXPECT_EQ(first.front(), "level34");
    // Fetched before the level is deleted, because the next page is asked for with this record.
    // The server must find the place from the values in it and can't look the level up: level15 is
    // gone, and the page still goes on with level14.
    const Json last = Ask("bob", "level/getSpecificLevels",
                          Json::Record({{"levelIds", Json::List({first.back()})}}))["levels"]
                          .GetElements()[0];
    EXPECT_EQ(last["author"]["displayName"].ToText(), "ann");
    Ask("ann", "level/deleteLevel", IdOf(first.back()));
    EXPECT_EQ(
        List("creationDate", last),
        (std::vector<std::string>{"level14", "level13", "level12", "level11", "level10"}))
        << "the last one may be gone";
    const Json own = Ask("ann", "level/getUserLevels")["levels"];
    // Ann has 24 public levels left after the deletion and one private, which makes 25: a page of
    // 20 and a rest of 5.
    ASSERT_EQ(own.GetElements().size(), 20u);
    EXPECT_EQ(own.GetElements()[0]["id"].ToText(), "secret") << "his private ones too";
    const Json rest = Json::Record({{"lastLevel", own.GetElements()[19]}});
    EXPECT_EQ(Ask("ann", "level/getUserLevels", rest)["levels"].GetElements().size(), 5u);
    const Json twice = Json::Record({{"levelIds", Json::List({"level20", "level20"})}});
    EXPECT_EQ(Ask("bob", "level/getSpecificLevels", twice)["levels"].GetElements().size(), 1u);

    // The same like is sent twice, as after a lost answer, and counts once: the level has one
    // like, not two.
    EXPECT_EQ(
        Code("bob", "level/setLevelLikeV2", Json::Record({{"levelId", "level20"}, {"like", true}})), "");
    EXPECT_EQ(
        Code("bob", "level/setLevelLikeV2", Json::Record({{"levelId", "level20"}, {"like", true}})), "");
    // Kept before the clock moves on. Sixty days later it is another month, and the like that is
    // taken back must leave the month in which it was given, not the current one.
    const std::string month = server.clock.Now().Format("yyyyMM");
    EXPECT_EQ(List("likesPerTimeFrame." + month), std::vector<std::string>{"level20"});
    EXPECT_EQ(Get<StoredLevel>("level20").likes, 1);
    Skip(TimeSpan::FromDays(60));
    EXPECT_EQ(
        Code("bob", "level/setLevelLikeV2", Json::Record({{"levelId", "level20"}, {"like", false}})), "");
    EXPECT_TRUE(List("likesPerTimeFrame." + month).empty()) << "it counted in that month";
    // Stored levels do have a field of this name, but the sort order of a request is not used as a
    // field name unchecked. A player who could sort by it would learn which levels are reported.
    EXPECT_EQ(
        Code(
            "bob", "level/getLevels",
            Json::Record(
                {{"sortOrder", "pendingReports"},
                 {"sortDirection", "desc"},
                 {"name", ""},
                 {"lastLevel", nullptr}})),
        "INVALID_DATA");
}

TEST_F(LevelCalls, DeletedLevelsNeverComeBackAsOthers) {
    // Starts at version 3 so that there is a number to remember. After the deletion the server
    // still knows the author, the last version and the likes: bob can't take the id, version 3
    // can't be used again, and version 4 goes on with bob's like.
    ASSERT_EQ(Code("ann", "level/uploadLevel", Upload("mine", 3)), "");
    Ask("bob", "level/setLevelLikeV2", Json::Record({{"levelId", "mine"}, {"like", true}}));
    EXPECT_EQ(Code("bob", "level/deleteLevel", IdOf("mine")), "NOT_THE_AUTHOR");
    EXPECT_EQ(Code("ann", "level/deleteLevel", IdOf("mine")), "");
    // Deleting twice succeeds, so a client that missed the first answer can simply ask again.
    EXPECT_EQ(Code("ann", "level/deleteLevel", IdOf("mine")), "");
    EXPECT_EQ(Code("bob", "run/addRun", Run("r", 12000, "mine")), "LEVEL_NOT_FOUND");
    EXPECT_EQ(Code("bob", "level/uploadLevel", Upload("mine", 4)), "NOT_THE_AUTHOR");
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("mine", 3)), "INVALID_VERSION")
        << "clients keep its files for ever";
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("mine", 4)), "");
    EXPECT_EQ(Get<StoredLevel>("mine").likes, 1) << "bob's heart is red still";
}

TEST_F(LevelCalls, ManyRunsLeaveSomeAtATime) {
    // Puts the runs and their files straight into the store, without replays that would have to
    // pass the checks. The version is a text because it begins the run's id and the folder's name,
    // as in 1.0 and replays/mine-1/.
    const auto addRuns = [&](const std::string& version, int count) {
        server.store.Commit([&] {
            for (int n = 0; n < count; ++n) {
                // The fixture has a method named Run, which hides the type inside the tests, so
                // the type needs its namespace here.
                Brastel::Run run{
                    .id = version + "." + std::to_string(n),
                    .levelId = "mine",
                    .levelVersion = std::stoi(version)};
                run.user.id = "bob";
                server.store.Make<StoredRun>(run.id, {run});
                server.store.PutFile(ReplayFile("mine", run.levelVersion, run.id), Bytes(1));
            }
        });
    };
    const auto count = [&](const std::string& version) {
        size_t files = 0;
        server.store.Commit([&] { files = server.store.ListFiles("replays/mine-" + version + "/").size(); });
        return files;
    };
    ASSERT_EQ(Code("ann", "level/uploadLevel", Upload("mine")), "");
    addRuns("1", 35);
    EXPECT_EQ(Code("ann", "level/deleteLevel", IdOf("mine")), "");
    // There are 36 files, 35 of runs and the author's. More than 20 left means that the call
    // itself removed fewer than 16 and the rest is left to later work.
    EXPECT_GT(count("1"), 20u) << "the others wait meanwhile";
    // The new version arrives while files of the old one are still waiting to be removed. The
    // clearing must go by version and not by level id alone, or it would take the 3 new runs and
    // the author's replay with it.
    ASSERT_EQ(Code("ann", "level/uploadLevel", Upload("mine", 2)), "");
    addRuns("2", 3);
    for (int n = 0; n < 5; ++n) Wait(TimeSpan::FromSeconds(1));
    EXPECT_EQ(count("1"), 0u);
    EXPECT_EQ(count("2"), 4u) << "with the author's";
}

TEST_F(LevelCalls, DailyLevelComesFromTheQueue) {
    for (const char* id : {"liked", "queued"}) ASSERT_EQ(Code("ann", "level/uploadLevel", Upload(id)), "");
    Ask("bob", "level/setLevelLikeV2", Json::Record({{"levelId", "liked"}, {"like", true}}));
    // The submission has the id of its level. Force is off unless asked for, and without it a
    // submission that has been judged can't be judged again.
    auto state = [](const char* name, bool force = false) {
        return Json::Record(
            {{"dailyLevelSubmissionId", "queued"},
             {"state", name},
             {"tags", Json::List({"race"})},
             {"force", force}});
    };
    const Json submission = Json::Record({{"levelId", "queued"}, {"tags", Json::List({"race"})}});
    // A submission that an admin makes from a level counts as reviewed at once, which the refused
    // REJECTED below shows. A second one for the same level is refused.
    EXPECT_EQ(Code("admin", "level/createDailyLevelSubmissionFromLevel", submission), "");
    EXPECT_EQ(
        Code("admin", "level/createDailyLevelSubmissionFromLevel", submission),
        "DAILY_LEVEL_SUBMISSION_ALREADY_EXISTS");
    EXPECT_EQ(
        Code("admin", "level/setDailyLevelSubmissionState", state("REJECTED")),
        "DAILY_LEVEL_SUBMISSION_ALREADY_REVIEWED");
    // Even force doesn't set FEATURED by hand. That state belongs to FeatureDailyLevel, which also
    // gives the level its day.
    EXPECT_EQ(
        Code("admin", "level/setDailyLevelSubmissionState", state("FEATURED", true)), "INVALID_REQUEST");
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("queued", 2)), "LEVEL_LOCKED")
        << "nobody can swap what was reviewed";
    // Does what the daily job does and returns the levels that have had a day, latest first. The
    // queued level goes before the liked one, and the liked one gets its day when the queue is
    // empty.
    auto feature = [&] {
        server.store.Commit([&] { FeatureDailyLevel(server); });
        return List("dailyFeatureDate");
    };
    EXPECT_EQ(feature(), std::vector<std::string>{"queued"});
    EXPECT_EQ(Code("ann", "level/deleteLevel", IdOf("queued")), "LEVEL_DELETE_LOCKED");

    // 12500 is under the 13000 for gold and over the author's 10000. The stars are a sum of three
    // parts, 7 in all, while the answer holds a single reward for the client to show.
    const Json paid = Ask("bob", "run/addRun", Run("r1", 12500, "queued"));
    EXPECT_EQ(paid["rewardedMedalType"].ToText(), "GOLD");
    EXPECT_EQ(paid["rewards"].GetElements().size(), 1u) << "shown as one";
    EXPECT_EQ(Get<UserInventory>("bob").stars, 2 + 2 + 3);
    Skip(TimeSpan::FromDays(1));
    EXPECT_EQ(feature(), (std::vector<std::string>{"liked", "queued"}));
    Skip(TimeSpan::FromDays(1));
    feature();
    // 9000 beats the author's 10000 and bob has no more than gold on this level, so a medal would
    // be due if the day still counted.
    EXPECT_EQ(Ask("bob", "run/addRun", Run("r2", 9000, "queued"))["rewardedMedalType"].ToText(), "NONE")
        << "its day is over";

    // Version 2 must be there before the calendar picks a level for the cup, since the test is
    // whether the cup keeps to version 1. The upload is possible again because the level's day is
    // over.
    ASSERT_EQ(Code("ann", "level/uploadLevel", Upload("queued", 2)), "");
    Skip(TimeSpan::FromDays(8));
    RunCalendar(server);
    std::string cup;
    server.store.Commit([&] {
        for (const auto& event : GetRunningAndComing(server)) {
            if (const auto* one = dynamic_cast<const CupEvent*>(event.get()))
                cup = LevelVersion(one->levelId, one->levelVersion);
        }
    });
    EXPECT_EQ(cup, "queued-1") << "as it was judged";
}

TEST_F(LevelCalls, ReviewersJudgeWhatGoesOut) {
    // Sends the version that the reviewer has looked at along with the verdict. Force is on, so a
    // refusal here comes from the version or the level and not from an earlier verdict.
    const auto choose = [&](const char* state, int version) {
        return Code(
            "admin", "level/setDailyLevelSubmissionState",
            Json::Record(
                {{"dailyLevelSubmissionId", "hills"},
                 {"state", state},
                 {"tags", Json::List()},
                 {"force", true},
                 {"levelVersion", version}}));
    };
    const auto submit = [&](int version) {
        const Json body =
            Json::Record({{"levelId", "hills"}, {"tags", Json::List()}, {"levelVersion", version}});
        return Code("admin", "level/createDailyLevelSubmissionFromLevel", body);
    };
    const auto upload = [&](int version, const std::function<void(LocalLevel&)>& change = {}, int laps = 1) {
        return Code("ann", "level/uploadLevel", Upload("hills", version, change, laps));
    };
    for (int version : {1, 2}) ASSERT_EQ(upload(version), "");
    // Version 2 is the current one, so a submission of version 1 is refused.
    EXPECT_EQ(submit(1), "INVALID_VERSION");
    EXPECT_EQ(submit(2), "");
    EXPECT_EQ(choose("REJECTED", 2), "");

    // The hour makes the new update date differ from the date of the submission. Without it the
    // checks on the dates could not tell a date that moved from one that stayed.
    Skip(TimeSpan::FromHours(1));
    ASSERT_EQ(upload(3), "");
    // A rejected submission follows its level to the new version by itself, with its name, and
    // takes the date of the upload. The copy is kept to compare with after version 4, when the
    // submission is PENDING and the date must stay as it is.
    const DailyLevelSubmission mended = Get<DailyLevelSubmission>("hills");
    EXPECT_EQ(mended.levelVersion, 3);
    EXPECT_EQ(mended.levelName, "Level 3");
    EXPECT_EQ(mended.date, Get<StoredLevel>("hills").updateDate) << "the reviewers see it first";
    EXPECT_EQ(choose("PENDING", 3), "");
    Skip(TimeSpan::FromHours(1));
    ASSERT_EQ(upload(4), "");
    EXPECT_EQ(Get<DailyLevelSubmission>("hills").date, mended.date) << "it keeps its place in line";
    EXPECT_EQ(choose("QUEUED", 3), "INVALID_VERSION") << "nobody has looked at the new one";

    EXPECT_EQ(upload(4), "") << "its answer may have been lost";
    // From here on version 4 is sent with one difference at a time. What a reviewer sees, such as
    // laps, name and picture, is fixed while the version is handed in; sending the same again is
    // fine, and so is hiding the level.
    EXPECT_EQ(upload(4, {}, 3), "INVALID_VERSION") << "it may have been looked at";
    EXPECT_EQ(upload(4, [](LocalLevel& level) { level.name = "Now bad"; }), "INVALID_VERSION");
    const std::string picture = ToBase64(EncodePng({1, 1, Bytes(4)}));
    EXPECT_EQ(upload(4, [&](LocalLevel& level) { level.thumbnail = picture; }), "INVALID_VERSION");
    EXPECT_EQ(upload(4, [](LocalLevel& level) { level.privateLevel = true; }), "");
    // A private level can't go into the queue. Sending version 4 unchanged makes it public again,
    // and then the same verdict is accepted.
    EXPECT_EQ(choose("QUEUED", 4), "INVALID_REQUEST");
    EXPECT_EQ(upload(4), "");
    EXPECT_EQ(choose("QUEUED", 4), "");
    EXPECT_EQ(upload(5), "LEVEL_LOCKED");
}

TEST_F(LevelCalls, NoDayIsForALevelThatSomethingSpeaksAgainst) {
    // Each call is a new day. An empty id means that the day has no level, which happens when none
    // is fit for it; a level that has had its day isn't taken again.
    const auto feature = [&] {
        Skip(TimeSpan::FromDays(1));
        std::string id;
        server.store.Commit([&] {
            FeatureDailyLevel(server);
            if (const StoredLevel* level = FindDailyLevel(server)) id = level->id;
        });
        return id;
    };
    Json unfinished = Upload("unfinished");
    unfinished.Set("replayData", "");
    ASSERT_EQ(Code("ann", "level/uploadLevel", unfinished), "");
    const auto hide = [](LocalLevel& level) { level.privateLevel = true; };
    ASSERT_EQ(Code("ann", "level/uploadLevel", Upload("hidden", 1, hide)), "");
    for (const char* id : {"declined", "reported", "good"}) {
        ASSERT_EQ(Code("ann", "level/uploadLevel", Upload(id)), "");
    }
    // Written straight into the store, as the calls would refuse some of this: a private level
    // can't be queued, for one. The three that must not be chosen get 5 likes, so that by likes
    // alone they would go before the good one, which has none.
    server.store.Commit([&] {
        server.store.Make<DailyLevelSubmission>(
            "declined", {.id = "declined", .state = DailyLevelSubmissionState::REJECTED});
        server.store.Make<DailyLevelSubmission>(
            "hidden", {.id = "hidden", .state = DailyLevelSubmissionState::QUEUED});
        server.store.Edit<StoredLevel>("reported").pendingReports = 3;
        server.store.Edit<StoredLevel>("good").pendingReports = 2;  // as many as one player can make
        for (const char* id : {"unfinished", "declined", "reported"})
            server.store.Edit<StoredLevel>(id).likes = 5;
    });
    // They come once the ban is lifted.
    for (const char* id : {"liked", "accepted"}) ASSERT_EQ(Code("bob", "level/uploadLevel", Upload(id)), "");
    server.store.Commit([&] {
        server.store.Edit<StoredLevel>("liked").likes = 9;
        server.store.Make<DailyLevelSubmission>(
            "accepted", {.id = "accepted", .state = DailyLevelSubmissionState::QUEUED});
    });
    // While bob is banned, his queued level and the one with 9 likes are both passed over, and
    // good wins with no likes at all. Once the ban is gone they get their days in the usual order,
    // the queued one first.
    Change<User>("bob", [](User& user) { user.penalties = {{.type = PenaltyType::PERMANENT_BAN}}; });
    EXPECT_EQ(feature(), "good");
    EXPECT_EQ(feature(), "");
    Change<User>("bob", [](User& user) { user.penalties.clear(); });
    EXPECT_EQ(feature(), "accepted");
    EXPECT_EQ(feature(), "liked");
    EXPECT_EQ(feature(), "");
    // Version 2 is public, and its submission goes from QUEUED back to PENDING. As a private level
    // it was not locked, so the verdict on version 1 must not be carried over.
    EXPECT_EQ(Code("ann", "level/uploadLevel", Upload("hidden", 2)), "") << "it is still hers";
    EXPECT_EQ(Get<DailyLevelSubmission>("hidden").state, DailyLevelSubmissionState::PENDING)
        << "no reviewer has seen what it is now";
}

TEST_F(LevelCalls, ReviewersGetAllThatWasHandedIn) {
    // 203 entries less the 2 reviewed leave 201 to judge, one more than the 200 pictures an answer
    // carries. So all the pictures go to entries without a review, and the reviewed ones at the
    // front get none.
    constexpr int COUNT = 203, REVIEWED = 2;
    server.store.Commit([&] {
        for (int n = 0; n < COUNT; ++n) {
            const std::string id = "entry" + std::to_string(n);
            server.store.Make<LevelSubmission>(
                id, {.id = id,
                     .userId = "ann",
                     .code = "summer",
                     .levelId = id,
                     .levelVersion = 1,
                     .date = server.clock.Now() + TimeSpan::FromSeconds(n)});
            server.store.PutFile(PictureFile(id, 1), Bytes{1});
        }
    });
    // The letter takes two bytes in UTF-8. 500 of them are 1000 bytes and pass, 501 don't, so the
    // limit counts letters and not bytes.
    const auto review = [&](int entry, int letters) {
        std::string text;
        for (int n = 0; n < letters; ++n) text += "é";
        const Json body = Json::Record(
            {{"levelSubmissionId", "entry" + std::to_string(entry)}, {"score", 50}, {"text", text}});
        return Code("admin", "level/postLevelSubmissionReview", body);
    };
    for (int n = 0; n < REVIEWED; ++n) EXPECT_EQ(review(n, 500), "");
    // The refused review must leave this entry unjudged, since it is the one expected to have a
    // picture below.
    EXPECT_EQ(review(REVIEWED, 501), "INVALID_DATA");

    const Json answer = Ask("admin", "level/getLevelSubmissions", Json::Record({{"code", "summer"}}));
    const Json::Elements& entries = answer["levelSubmissions"].GetElements();
    ASSERT_EQ(int(entries.size()), COUNT);
    const auto hasPicture = [](const Json& entry) { return !entry["levelThumbnail"].IsNone(); };
    EXPECT_EQ(std::ranges::count_if(entries, hasPicture), 200);
    EXPECT_FALSE(hasPicture(entries[0])) << "those to judge have them first";
    EXPECT_TRUE(hasPicture(entries[REVIEWED]));
}

TEST_F(LevelCalls, RunsTakePlacesAndPayMedalsOnce) {
    const StockLevel& level = *GetCatalogues().levels.Find("night_walk");
    // Exactly the silver time still gives silver, so the limits belong to their medals. The same
    // holds for the author's time further down.
    const Json first = Ask("ann", "run/addRun", Run("slow", level.silverMedalTime, level.id));
    EXPECT_EQ(first["rewardedMedalType"].ToText(), "SILVER");
    EXPECT_EQ(Get<UserInventory>("ann").coins, 25);
    EXPECT_EQ(Get<User>("ann").medals.stock.silver, 1);
    // The same id from the same player is a repetition: the answer is the stored run with its old
    // time, and the 1 ms is ignored. From another player the id is refused.
    EXPECT_EQ(
        Ask("ann", "run/addRun", Run("slow", 1, level.id))["run"]["time"].ToInt64(), level.silverMedalTime)
        << "known already";
    EXPECT_EQ(Code("bob", "run/addRun", Run("slow", 1, level.id)), "INVALID_REQUEST");
    // The time is 5 ms too slow for silver and no improvement, so nothing is paid and the run
    // isn't kept. The claimed gold is counted among the medals all the same.
    EXPECT_EQ(
        Ask("ann", "run/addRun",
            Run("slower", level.silverMedalTime + 5, level.id, "GOLD"))["rewardedMedalType"]
            .ToText(),
        "NONE");
    EXPECT_EQ(Get<User>("ann").medals.stock.gold, 1) << "won in a run that was never sent; it pays nothing";
    EXPECT_EQ(Code("ann", "run/getRun", Json::Record({{"runId", "slower"}})), "RUN_NOT_FOUND");

    EXPECT_EQ(
        Ask("ann", "run/addRun", Run("fast", level.authorTime, level.id))["rewardedMedalType"].ToText(),
        "AUTHOR");
    EXPECT_EQ(Get<UserInventory>("ann").diamonds, 3);
    EXPECT_EQ(Code("ann", "run/getRun", Json::Record({{"runId", "slow"}})), "RUN_NOT_FOUND")
        << "it has lost its places";
    // Bob is 100 ms behind ann, which puts him second. Positions count from 0, so he reads 1, and
    // 0 once ann's run is hidden.
    Ask("bob", "run/addRun", Run("other", level.authorTime + 100, level.id));

    const Json ranking = Ask("bob", "run/getBestGlobalWorldRuns", LevelOf(level.id));
    EXPECT_EQ(ranking["runs"].GetElements().size(), 2u);
    EXPECT_EQ(ranking["runs"].GetElements()[0]["id"].ToText(), "fast");
    EXPECT_EQ(ranking["position"].ToInt32(), 1);
    EXPECT_EQ(
        Code("bob", "run/setShadowRun", Json::Record({{"runId", "fast"}, {"shadowRun", true}})),
        "INVALID_DATA")
        << "for admins";
    EXPECT_EQ(Code("admin", "run/setShadowRun", Json::Record({{"runId", "fast"}, {"shadowRun", true}})), "");
    EXPECT_EQ(Ask("bob", "run/getBestGlobalWorldRuns", LevelOf(level.id))["position"].ToInt32(), 0);
    EXPECT_EQ(Code("bob", "run/getRun", Json::Record({{"runId", "fast"}})), "RUN_NOT_FOUND");
    EXPECT_EQ(Code("bob", "run/deleteRun", Json::Record({{"runId", "fast"}})), "INVALID_DATA") << "another's";
    EXPECT_EQ(Code("bob", "run/updateRunInfo", Json::Record({{"runId", "fast"}})), "INVALID_REQUEST");
    // A hidden run is gone for bob, but ann can still delete it, as it remains hers.
    EXPECT_EQ(Code("ann", "run/deleteRun", Json::Record({{"runId", "fast"}})), "");
    EXPECT_TRUE(Ask("ann", "run/getUserBestGlobalRun", LevelOf(level.id))["run"].IsNone());

    // What a moderator has deleted is answered as a run without a place, so that the client stops sending it.
    ASSERT_EQ(Code("admin", "run/deleteRun", Json::Record({{"runId", "other"}})), "");
    const Json again = Ask("bob", "run/addRun", Run("other", level.authorTime + 100, level.id));
    EXPECT_FALSE(again["run"]["global"].ToBool());
    EXPECT_TRUE(Ask("bob", "run/getUserBestGlobalRun", LevelOf(level.id))["run"].IsNone());
    // The deletion holds for the id of that run and not for bob: a new run of his is ranked. He
    // stands at 0, because ann's run was deleted above.
    EXPECT_EQ(Code("bob", "run/addRun", Run("next", level.authorTime + 200, level.id)), "");
    EXPECT_EQ(Ask("bob", "run/getBestGlobalWorldRuns", LevelOf(level.id))["position"].ToInt32(), 0);

    Json impossible = Run("x", 5000, level.id);
    // The laps must add up to the time, and 6000 is not 5000.
    impossible.Set("lapTimes", Json::List({6000}));
    EXPECT_EQ(Code("ann", "run/addRun", impossible), "INVALID_REQUEST");
    EXPECT_EQ(Code("ann", "run/addRun", Run("x", 0, level.id)), "INVALID_REQUEST");
}

// Also of one that leaves no result, as those of teams and those that the host stops.
TEST_F(LevelCalls, OfARaceTheFastestRunIsKeptForAWhile) {
    auto params = std::make_shared<TeamRaceGameParams>();
    params->levelId = "night_walk";
    params->levelVersion = 1;
    MatchSetup setup{.id = "race", .params = params};
    setup.members.emplace_back().player.id = "ann";
    server.store.Commit([&] { server.matches->Start(setup); });
    // An ordinary run that is faster than all those of the race. It must not count against them,
    // or none of them would be kept, and it must outlast them.
    ASSERT_EQ(Code("ann", "run/addRun", Run("record", 40000, "night_walk")), "");
    // Tells whether the answer still names the race. It does for 60000 and then for 50000, which
    // replaces it; 55000 is slower than the one kept, so it loses the race and is not stored.
    const auto race = [&](const char* id, int64_t time) {
        Json run = Run(id, time, "night_walk");
        run.Set("raceId", "race");
        return !Ask("ann", "run/addRun", run)["run"]["raceId"].IsNone();
    };
    EXPECT_TRUE(race("first", 60000));
    EXPECT_TRUE(race("faster", 50000));
    EXPECT_FALSE(race("slower", 55000));
    const auto isThere = [&](const char* id) {
        return Code("ann", "run/getRun", Json::Record({{"runId", id}})) == "";
    };
    EXPECT_FALSE(isThere("first"));
    EXPECT_TRUE(isThere("faster"));
    EXPECT_FALSE(isThere("slower"));
    Wait(TimeSpan::FromDays(31));
    EXPECT_FALSE(isThere("faster"));
    EXPECT_TRUE(isThere("record"));

    for (int version : {1, 2}) ASSERT_EQ(Code("bob", "level/uploadLevel", Upload("mine", version)), "");
    // The setup points to the same params object, so changing it here changes the level of the
    // next match. That one is on version 2, while Run sends version 1: the run is accepted but is
    // no run of the race.
    params->levelId = "mine";
    params->levelVersion = 2;
    setup.id = "newest";
    server.store.Commit([&] { server.matches->Start(setup); });
    Json old = Run("old", 60000, "mine");
    old.Set("raceId", "newest");
    EXPECT_TRUE(Ask("ann", "run/addRun", old)["run"]["raceId"].IsNone()) << "nobody races on that version";
}

// What shows without playing them again.
TEST_F(LevelCalls, ForgedRunsAreRefused) {
    const StockLevel& level = *GetCatalogues().levels.Find("night_walk");
    const Json honest = Run("honest", level.authorTime, level.id);
    ASSERT_EQ(Code("ann", "run/addRun", honest), "");
    // A third of the author's time is too good to be believed, whatever the replay shows.
    EXPECT_EQ(Code("bob", "run/addRun", Run("quick", level.authorTime / 3, level.id)), "INVALID_REQUEST");

    const auto withReplayOf = [](Json run, const Json& other) {
        run.Set("replayData", other["replayData"]);
        return run;
    };
    // The time is 2000 ms shorter than the replay borrowed from the honest run, and the two must
    // agree.
    const Json faster = Run("faster", level.authorTime - 2000, level.id);
    EXPECT_EQ(Code("bob", "run/addRun", withReplayOf(faster, honest)), "INVALID_REQUEST") << "its length";
    Json unfinished = Run("unfinished", level.authorTime, level.id);
    unfinished.Set("replayData", MakeRunReplay(level.authorTime, 1, GameLogicState::PLAYING));
    EXPECT_EQ(Code("bob", "run/addRun", unfinished), "INVALID_REQUEST") << "it never gets there";
    Json endless = Run("endless", level.authorTime, level.id);
    endless.Set("replayData", MakeRunReplay(level.authorTime, 1, GameLogicState::ENDING, 4000));
    EXPECT_EQ(Code("bob", "run/addRun", endless), "INVALID_REQUEST") << "it goes on behind the finish";
    // The time equals ann's. With her replay the run is refused, and with its own, whose seed
    // comes from another id, it passes. So an equal time alone is no reason to refuse.
    const Json same = Run("same", level.authorTime, level.id);
    EXPECT_EQ(Code("bob", "run/addRun", withReplayOf(same, honest)), "INVALID_REQUEST") << "it is ann's";
    EXPECT_EQ(Code("bob", "run/addRun", same), "");

    Bytes played =
        *ReadContentFile("bytes", ReplayFolders::GetStockFilePath(level.id, level.version, level.group));
    // Changes the first byte of the seed, which follows the four letters and the int32 at offset
    // 8. It works on the unpacked bytes, shared between the calls, so that two results with
    // different seeds are equal in all the rest.
    const auto playedWith = [&](const char* id, uint8_t seed, const std::string& levelId) {
        constexpr size_t SEED_OFFSET = 8;
        played[SEED_OFFSET] = seed;
        Json run = Run(id, level.authorTime, levelId);
        run.Set("replayData", ToBase64(Gzip::Compress(played)));
        return run;
    };
    EXPECT_EQ(Code("carl", "run/addRun", playedWith("shipped", 1, level.id)), "INVALID_REQUEST")
        << "everybody has the author's";
    ASSERT_EQ(Code("ann", "level/uploadLevel", Upload("other")), "");
    // The replay that was refused on its own level is accepted on this one, where nobody has sent
    // it before. From now on it is carl's there.
    ASSERT_EQ(Code("carl", "run/addRun", playedWith("played", 1, "other")), "");
    // A hundred runs with the very time of the copy. A search that stops after a number of runs of
    // similar time, without leaving out the sender's own, would not get as far as carl's.
    server.store.Commit([&] {  // dora's own of that time hide nothing
        for (int n = 0; n < 100; ++n) {
            const std::string id = "a" + std::to_string(n);
            Brastel::Run own{
                .id = id, .levelId = "other", .levelVersion = 1, .raceId = "race", .time = level.authorTime};
            own.user.id = "dora";
            server.store.Make<StoredRun>(id, {own});
        }
    });
    EXPECT_EQ(Code("dora", "run/addRun", playedWith("copied", 2, "other")), "INVALID_REQUEST")
        << "with another seed";
    // Now the copy is 100 ms faster than its source. The comparison must therefore cover times
    // close by and not just equal ones.
    Change<StoredRun>("played", [](StoredRun& run) { run.time += 100; });
    EXPECT_EQ(Code("dora", "run/addRun", playedWith("copied", 2, "other")), "INVALID_REQUEST")
        << "which is a little faster";
}

TEST_F(LevelCalls, TheAuthorsReplayIsNobodysRun) {
    // Any level of the first shipped pack will do. The lambda is called at once, so that the
    // result can be constant although it is filled inside the commit.
    const RankedLevel ranked = [&] {
        RankedLevel first;
        server.store.Commit([&] {
            first =
                server.store.Get<StoredRankedPack>(server.store.List("rankedLevels").front()).levels.front();
        });
        return first;
    }();
    const std::string file = ReplayFile(ranked.id, ranked.version, "author");
    Json copy = Run("copy", ranked.authorTime, ranked.id);
    copy.Set("levelVersion", ranked.version);
    // Everybody can fetch the author's replay under the run id author, so time and replay fit
    // together perfectly here. It is refused because it is the author's.
    copy.Set(
        "replayData", Ask("ann", "run/getReplayData",
                          Json::Record(
                              {{"levelId", ranked.id},
                               {"levelVersion", ranked.version},
                               {"runId", "author"}}))["replayData"]);
    EXPECT_EQ(Code("ann", "run/addRun", copy), "INVALID_REQUEST");

    // Nor can anybody put something in its place, or in that of a team's or a recorded run.
    server.store.Commit([&] { server.store.Make<BotRun>("recorded", {.id = "recorded"}); });
    for (const char* id : {"author", "race_2", "recorded"})
        EXPECT_EQ(Code("ann", "run/addRun", Run(id, 50000, "night_walk")), "INVALID_DATA") << id;

    // Does what a start of the server does with the shipped levels and then looks for the file.
    // The file is removed just before, so finding it means that it was written again although the
    // level itself was still in the store.
    const auto has = [&] {
        bool isThere = false;
        server.store.Commit([&] {
            TakeShippedRankedLevels(server);
            isThere = server.store.HasFile(file);
        });
        return isThere;
    };
    server.store.Commit([&] { server.store.RemoveFile(file); });
    EXPECT_TRUE(has()) << "the next start brings it back";
}

TEST_F(LevelCalls, RankedLevelsGiveSpeedPoints) {
    ASSERT_EQ(Code("admin", "level/uploadRankedLevel", Upload("surf")), "");
    EXPECT_TRUE(Ask("ann", "ranked/initializeRanked")["rankedLevels"]["packs"].GetElements().empty())
        << "still locked";
    Change<UserInventory>(
        "ann", [](UserInventory& inventory) { inventory.features = {Feature::RANKED_LEVELS}; });
    const Json ranked = Ask("ann", "ranked/initializeRanked");
    EXPECT_EQ(ranked["allRankedLevelParams"].GetElements().size(), 7u) << "six come with the game";
    // The author's time is 10000, so 15000 is slower by half of it, which is the x of 0.5. At the
    // author's own time x is 0 and the points are the full 100.
    EXPECT_EQ(Ask("ann", "run/addRun", Run("a", 15000, "surf"))["speedPoints"].ToInt32(), 38);  // x is 0.5
    EXPECT_EQ(Ask("bob", "run/addRun", Run("b", 10000, "surf"))["speedPoints"].ToInt32(), 100);
    const Json leaderboard = Ask("ann", "ranked/getRankedLeaderboard");
    EXPECT_EQ(leaderboard["position"].ToInt32(), 1);
    EXPECT_EQ(leaderboard["leaderboard"]["users"].GetElements()[0]["id"].ToText(), "bob");
    // Hiding bob's run moves ann up to 0 and showing it again puts her back at 1, so the ranking
    // follows the mark both ways.
    for (const bool isHidden : {true, false}) {
        Ask("admin", "run/setShadowRun", Json::Record({{"runId", "b"}, {"shadowRun", isHidden}}));
        EXPECT_EQ(Ask("ann", "ranked/getRankedLeaderboard")["position"].ToInt32(), isHidden ? 0 : 1);
    }
    // Time passes twice, but the timeline may hold one point, as both steps together cover a
    // single new day.
    Wait(TimeSpan::FromDays(1));
    Wait(TimeSpan::FromSeconds(1));
    for (const auto& [id, position] : {std::pair("bob", 0), std::pair("ann", 1)}) {
        const auto stats = Get<User>(id).rankedStats;
        ASSERT_TRUE(stats) << id;
        EXPECT_EQ(stats->position, position) << id;
        EXPECT_EQ(stats->timeline.size(), 1u) << "one point a day";
    }
    Change<User>(
        "bob", [](User& user) { user.penalties.push_back({.type = PenaltyType::PERMANENT_RANKED_BAN}); });
    EXPECT_EQ(Code("bob", "run/addRun", Run("c", 9000, "surf")), "YOU_CANT_PARTICIPATE_IN_RANKED");
}

TEST_F(LevelCalls, ARankingIsOfOneCourse) {
    // Unpacks the level file, sets the theme and packs it again, because Upload can't change the
    // file beyond its laps. The theme stands for looks and the laps for the course: the first may
    // change within a version, the second may not.
    const auto upload = [&](int version, int laps, const char* theme = "mountains") {
        Json sent = Upload("surf", version, {}, laps);
        std::exception_ptr error;
        const auto level =
            LevelDataSerializer::LoadStockLevelData(FromBase64(sent["levelData"].ToText()), error);
        level->theme = theme;
        sent.Set("levelData", ToBase64(LevelDataSerializer::ToBytes(*level)));
        return Code("admin", "level/uploadRankedLevel", sent);
    };
    ASSERT_EQ(upload(1, 2), "");
    EXPECT_EQ(upload(1, 2, "halloween"), "") << "it looks better";
    EXPECT_EQ(upload(1, 3), "INVALID_VERSION") << "whoever has opened it keeps what they have";
    EXPECT_EQ(Code("ann", "run/addRun", Run("run", 15000, "surf")), "");
    EXPECT_EQ(upload(2, 3), "");
    // Run sends version 1 while version 2 is the ranked one. The run gets its place and its medal
    // on version 1, but no speed points, as those belong to the current course.
    const Json late = Ask("bob", "run/addRun", Run("late", 10000, "surf"));
    EXPECT_TRUE(late["run"]["global"].ToBool()) << "it was under way, or on a device that has the old one";
    EXPECT_EQ(late["rewardedMedalType"].ToText(), "AUTHOR");
    EXPECT_EQ(late["speedPoints"].ToInt32(), 0);
    // Unlike a player's own level, a ranked one may go back to a lower version, if the course is
    // the one that version had. Ann's run from before is then still in its place.
    EXPECT_EQ(upload(1, 2, "halloween"), "") << "back to the one before";
    EXPECT_FALSE(Ask("ann", "run/getUserBestGlobalRun", LevelOf("surf"))["run"].IsNone());
}

TEST_F(LevelCalls, RankedLevelsTakeNothingFromTheirAuthors) {
    // The level is uploaded by the admin, yet the name shown as its author is not the admin's.
    EXPECT_EQ(Code("admin", "level/uploadRankedLevel", Upload("whale_song", 9)), "");
    server.store.Commit(
        [&] { EXPECT_EQ(FindRankedLevel(server, "whale_song")->authorDisplayName, "Brastel"); });

    ASSERT_EQ(Code("ann", "level/uploadLevel", Upload("mine")), "");
    // Version 1 of this id is ann's, so a ranked level can't replace it. Version 2 is free, and
    // the two stand side by side: bob's run goes to her version 1.
    EXPECT_EQ(Code("admin", "level/uploadRankedLevel", Upload("mine")), "INVALID_VERSION") << "it is hers";
    EXPECT_EQ(Code("admin", "level/uploadRankedLevel", Upload("mine", 2)), "");
    EXPECT_EQ(Code("bob", "run/addRun", Run("run", 15000, "mine")), "") << "her own is still there";
}

// Nothing of theirs is deleted, and whoever was banned by mistake gets all of it back.
TEST_F(LevelCalls, RunsOfTheBannedStandInNoRanking) {
    constexpr int OTHERS = 45;  // more than are marked at once
    const auto addOthers = [&](Server& to) {
        for (int n = 0; n < OTHERS; ++n) {
            // Each run gets a version of its own and so a ranking of its own. Counting over all 45
            // rankings then tells how many of ann's runs have been marked so far.
            StoredRun run{{.id = "other" + std::to_string(n), .levelId = "other", .levelVersion = n}};
            run.user.id = "ann";
            run.global = true;
            to.store.Make<StoredRun>(run.id, run);
        }
    };
    const auto countOthers = [&](Server& in) {
        int count = 0;
        for (int n = 0; n < OTHERS; ++n) count += in.store.Count("runs", {.scope = LevelVersion("other", n)});
        return count;
    };
    server.store.Commit([&] { addOthers(server); });
    ASSERT_EQ(Code("admin", "level/uploadRankedLevel", Upload("surf")), "");
    for (const auto& [id, time] : {std::pair("ann", 10000), std::pair("bob", 15000)})
        ASSERT_EQ(Code(id, "run/addRun", Run(id, time, "surf")), "");
    // The last position is that of bob, who is the slower one: 1 of two runs, and 0 when ann's is
    // out and his is alone. So the check holds in both cases.
    const auto firstRun = [&] {
        const Json ranking = Ask("bob", "run/getBestGlobalWorldRuns", LevelOf("surf"));
        EXPECT_EQ(ranking["position"].ToInt32(), int(ranking["runs"].GetElements().size()) - 1);
        return ranking["runs"].GetElements()[0]["id"].ToText();
    };
    const auto firstRanked = [&] {
        const Json ranking = Ask("bob", "ranked/getRankedLeaderboard");
        return ranking["leaderboard"]["users"].GetElements()[0]["id"].ToText();
    };
    const auto ban = [&](const char* type) {
        return Ask(
            "admin", "user/addPenalty",
            Json::Record(
                {{"targetUserId", "ann"},
                 {"penaltyType", type},
                 {"text", ""},
                 {"endDate", ToJson(server.clock.Now() + TimeSpan::FromDays(1))}}))["penalty"]["id"];
    };
    const auto lift = [&](const Json& id) {
        Ask("admin", "user/deletePenalty", Json::Record({{"targetUserId", "ann"}, {"penaltyId", id}}));
    };
    // Ann has 46 runs, the 45 and the one on surf. They are marked in portions of 20, so three
    // portions are enough and five leave some room.
    const auto waitForMarks = [&](int portions = 5) {
        for (int n = 0; n < portions; ++n) Wait(TimeSpan::FromSeconds(1));
    };
    EXPECT_EQ(firstRun(), "ann");

    const Json permanent = ban("PERMANENT_BAN");
    // Checked without waiting: the ranked list leaves out a banned player at once, while the list
    // of runs changes when the marks are set.
    EXPECT_EQ(firstRanked(), "bob");
    waitForMarks();
    EXPECT_EQ(firstRun(), "bob");
    EXPECT_EQ(Ask("ann", "run/getUserBestGlobalRun", LevelOf("surf"))["run"]["id"].ToText(), "ann");
    Json copy = Run("copy", 10000, "surf");
    // Building ann's run again gives the same replay, as the seed comes from the id. Her run is
    // hidden at this point, and copies must be compared with hidden runs too.
    copy.Set("replayData", Run("ann", 10000, "surf")["replayData"]);
    EXPECT_EQ(Code("carl", "run/addRun", copy), "INVALID_REQUEST") << "it is still ann's";
    lift(permanent);
    EXPECT_EQ(firstRanked(), "ann");
    waitForMarks();
    EXPECT_EQ(firstRun(), "ann");

    // Two portions go through 40 of the 46 runs, then the ban is lifted. The marks already set
    // must be taken off again and no more added, so all 45 are back in their rankings.
    const Json wrong = ban("PERMANENT_BAN");
    waitForMarks(2);
    lift(wrong);  // while it is under way
    waitForMarks();
    server.store.Commit([&] { EXPECT_EQ(countOthers(server), OTHERS); });

    ban("TEMPORARY_RANKED_BAN");
    waitForMarks();
    EXPECT_EQ(firstRun(), "ann") << "that list is for all";
    EXPECT_EQ(firstRanked(), "bob");
    // The clock now stands at the end date of the ban. Ann then starts the game, and after that
    // she is back in the ranked list without anybody lifting the penalty.
    Skip(TimeSpan::FromDays(1));
    Ask("ann", "user/initializeUser",
        Json::Record({{"language", "EN"}, {"appVersion", "1.8.0"}, {"attribution", nullptr}}));
    EXPECT_EQ(firstRanked(), "ann");

    // Those who were banned before an update follow at the first start, however often it is killed.
    const std::string folder = testing::TempDir() + "/banned";
    // The folder outlives the test program, and what an earlier run left in it would change the
    // counts.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    for (int start = 0; start < 4; ++start) {
        // The server ends with the loop's body, which stands for the kill, and the next one opens
        // the same folder. What carries over is what the store has written there.
        Server other({.folder = folder});
        if (start == 0) {
            other.store.Commit([&] {
                // Without this date the job for old bans counts as not yet done. The penalty is
                // put in directly, so that no call starts the marking and the job has to find the
                // ban itself.
                other.store.Remove<JobDate>("oldBans");
                MakePlayer(other, "ann", "EN");
                other.store.Edit<User>("ann").penalties.push_back({.type = PenaltyType::PERMANENT_BAN});
                addOthers(other);
            });
        }
        for (int portion = 0; portion < start; ++portion) {
            other.clock.offset = other.clock.offset + TimeSpan::FromSeconds(1);
            other.schedule.RunDue();
        }
        // The counts are 45, 25, 5 and 0. Two portions at the third start leave 5 and not 0,
        // because the work begins anew with each start and its first portion meets the 20 that are
        // marked already.
        other.store.Commit([&] { EXPECT_EQ(countOthers(other), std::max(OTHERS - 20 * start, 0)); });
    }
}

TEST_F(LevelCalls, WhatNeedsARightIsRefusedWithout) {
    int refused = 0;
    // Goes through the server's own table, so a new route that needs a right is tested without
    // adding it here. The empty body shows that the right is checked first: the answer is 403 and
    // no complaint about missing fields.
    for (const auto& [route, options] : server.routes.All()) {
        if (options.right == Right::NONE) continue;
        ++refused;
        EXPECT_NE(Code("ann", route), "") << route;
        EXPECT_EQ(server.Answer("ann", route, "{}").status, 403) << route;
    }
    // Keeps the test from passing with nothing tested, should the table be empty or the rights be
    // lost from it.
    EXPECT_GT(refused, 20);
}

}
