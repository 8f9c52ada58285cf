/*
 * Follows the player's own levels through saving, copying, importing, uploading, downloading and
 * exporting. An own level consists of an entry in the local list, a level file, and a run of its
 * author with a replay file, and the tests check that these stay together or are given up in the
 * right order. The files lie in temporary folders, the lists in the global LocalData, which is
 * loaded anew for each test. Server requests wait until the test answers them, while replays are
 * handed over at once.
 */
#include "src/client/session/levels/LevelUtils.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/JsonBinding.h"
#include "engine/files/Gzip.h"
#include "engine/input/Input.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/levels/LevelLoaderController.h"
#include "src/client/session/levels/ReplayLoaderController.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/level/files/LevelShareData.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/StockLevels.h"
#include "src/shared/replay/ReplayFolders.h"
#include "src/shared/texts/Localization.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/session/Messages.h"
#include "tests/engine/TemporaryContent.h"

namespace Brastel {

// Answers before LoadReplay returns. An empty path stands for a replay that can't be had, any
// other is passed on as a success.
struct ReplayLoaderInTest : ReplayLoaderController {
    std::string path, asked;
    void LoadReplay(
        const std::string& levelId, int32_t levelVersion, const std::string& runId,
        Callback callback) override {
        asked = levelId + " " + std::to_string(levelVersion) + " " + runId;
        callback(
            path.empty() ? ReplayLoaderResult::ERROR_REPLAY_UNAVAILABLE : ReplayLoaderResult::SUCCESS, path,
            nullptr);
    }
};

class LevelUtilsTest : public testing::Test {
protected:
    // Loads first, so that the list comes from the temporary folders of this test and not from the
    // test before. The reference points into LocalData and sees later changes.
    static RecordList<LocalLevel>& LoadList() {
        LocalData::Load();
        return LocalData::Instance().GetLocalLevelList().localLevels;
    }
    template <class T>
    T* Add() {
        return runtime.AddScene("part").Add()->Add<T>();
    }

    // An own level, on the list and with its file, that its author has run.
    std::shared_ptr<LocalLevel> MakeLevel() {
        // The id that the entry comes with is used for the replay path, the run list and the level
        // file alike, which is what ties the parts together. The author time of 5000 is the sum of
        // the laps, 2000 and 3000.
        auto entry = std::make_shared<LocalLevel>();
        entry->name = "Mine";
        entry->authorTime = 5000;
        entry->authorLapTimes = std::vector<int64_t>{2000, 3000};
        entry->version = 3;
        entry->authorRunId = "run";
        const std::string replay = ReplayFolders::GetEditorFilePath(entry->id, "run");
        // Not a real replay. The tests only compare the text to see whose file arrived where.
        Files::Write(replay, "replay");
        auto run = std::make_shared<LocalRun>();
        run->id = "run";
        run->replayPath = replay;
        LocalData::Instance().GetEditorRunList(entry->id).localRuns.push_back(run);

        const auto level = LevelData::NewRavuLevel();
        // Set before saving, because the level file is found by this id later.
        level->id = entry->id;
        LevelUtils::SaveLevel(entry, *level);
        return entry;
    }
    static std::shared_ptr<LevelData> Load(const std::string& id) {
        // Reads from the disk on each call, so the tests see what was written and not what is
        // still in memory. The error is dropped; callers look only at the level.
        std::exception_ptr error;
        return LevelDataSerializer::LoadLocalLevelData(id, error);
    }
    static std::string AuthorReplay(const LocalLevel& level) {
        // Follows the same path as the game data does: from the entry to the run with its
        // authorRunId, and from there to the file. Gives an empty text if no run has that id.
        for (const auto& run : LocalData::Instance().GetEditorRunList(level.id).localRuns) {
            if (run->id == level.authorRunId) return Files::ReadText(run->replayPath);
        }
        return "";
    }
    // What a callback was given.
    LevelUtils::Callback Keep() {
        // Both members keep their values until the next callback. A test that expects no callback
        // has to clear entry before.
        return [this](auto newEntry, auto newLevel) {
            entry = newEntry;
            level = newLevel;
        };
    }

    // Declared first, so that the folders are redirected before the components are made and
    // LoadList reads from them.
    TemporaryFolders folders;
    Runtime runtime;
    AlertInTest* alert = Add<AlertInTest>();
    SpinnerInTest* spinner = Add<SpinnerInTest>();
    LevelLoaderController* loader = Add<LevelLoaderController>();
    RequestsInTest* requests = Add<RequestsInTest>();
    ReplayLoaderInTest* replays = Add<ReplayLoaderInTest>();
    RecordList<LocalLevel>& list = LoadList();
    std::shared_ptr<LocalLevel> entry;
    std::shared_ptr<LevelData> level;
};

TEST_F(LevelUtilsTest, SavesALevelOnceAndAsAnother) {
    const auto mine = MakeLevel();
    // Saving the same entry again must not put it on the list a second time.
    LevelUtils::SaveLevel(mine, *Load(mine->id));
    EXPECT_EQ(list.size(), 1u);

    LevelUtils::SaveLevelAsNew(*mine, Load(mine->id), Keep());
    ASSERT_EQ(list.size(), 2u);
    EXPECT_EQ(list[1], entry);
    EXPECT_NE(entry->id, mine->id);
    // The copy has a run of its own under the new id, with the replay copied along. Its version
    // starts again at 1, while the author time is kept.
    EXPECT_EQ(AuthorReplay(*entry), "replay");
    EXPECT_EQ(Load(entry->id)->version, 1);
    EXPECT_EQ(Load(entry->id)->authorTime, 5000);
    EXPECT_TRUE(Load(mine->id));
    // Level, entry and run have one list of lap times.
    level->authorLapTimes->push_back(7);
    // Two laps from MakeLevel and the one just added through the level.
    EXPECT_EQ(entry->authorLapTimes->size(), 3u);

    // A replay that is gone costs the run, not the level.
    Files::DeleteFolder(ReplayFolders::GetEditorFolderPath());
    LevelUtils::SaveLevelAsOtherId(mine, Load(mine->id), "other", 8, Keep());
    EXPECT_EQ(alert->said, "[copy_level_replay_error]|FileError|ok");
    EXPECT_EQ(entry->authorRunId, "");
    EXPECT_EQ(Load("other")->version, 8);
    // Saving under another id doesn't add a third entry.
    EXPECT_EQ(list.size(), 2u);
}

TEST_F(LevelUtilsTest, AsksBeforeAnImportReplacesALevel) {
    const auto mine = MakeLevel();
    LevelShareData share{mine->CreateShareable(), Load(mine->id), Bytes{'n', 'e', 'w'}};
    // Marks the level that was shared. The own file keeps -75, so gravity tells below which of the
    // two was written.
    share.levelData->gravity = {0, -5};
    std::exception_ptr error;
    ASSERT_TRUE(LevelDataSerializer::Save(share, error));
    const std::string path = LevelDataSerializer::GetShareFilePath("Mine");

    LevelUtils::ImportLevel(path, Keep());
    EXPECT_EQ(alert->said, "[overwrite_level_confirm]||overwrite|import_as_new|cancel");
    // Nothing may be handed over until the player has answered.
    EXPECT_FALSE(entry);
    // Buttons count from 0, so this is import_as_new. The copy gets a new id and the shared
    // replay, and the own level stays untouched.
    alert->Press(1);
    EXPECT_NE(entry->id, mine->id);
    EXPECT_EQ(AuthorReplay(*entry), "new");
    EXPECT_EQ(Load(entry->id)->gravity, Vector2(0, -5));
    EXPECT_EQ(Load(mine->id)->gravity, Vector2(0, -75));

    LevelUtils::ImportLevel(path, Keep());
    // This is overwrite: the entry keeps its id and version, its file now has the shared gravity,
    // and the list doesn't grow.
    alert->Press(0);
    EXPECT_EQ(entry->id, mine->id);
    EXPECT_EQ(entry->version, 3);
    EXPECT_EQ(Load(mine->id)->gravity, Vector2(0, -5));
    EXPECT_EQ(list.size(), 2u);

    // An id that would leave the folder of levels.
    share.localLevel.id = "../level";
    // The name is still "Mine", so this goes to the same path and replaces the earlier share.
    ASSERT_TRUE(LevelDataSerializer::Save(share, error));
    LevelUtils::ImportLevel(path, Keep());
    EXPECT_EQ(alert->said, "[open_level_error]||ok");
    Bytes newer = Gzip::Decompress(Files::Read(path));
    // The file still has the unusable id, yet the answer below is about the format. The format is
    // therefore checked before the id.
    newer[4] = 99;
    Files::Write(path, Gzip::Compress(newer));
    LevelUtils::ImportLevel(path, Keep());
    EXPECT_EQ(alert->said, "[unsupported_level_format]||ok");
    EXPECT_EQ(list.size(), 2u);
}

TEST_F(LevelUtilsTest, UploadsTheLevelWithTheReplayOfItsAuthor) {
    const auto mine = MakeLevel();
    bool done = false;
    const auto upload = [&] { LevelUtils::UploadLevel(*mine, [&] { done = true; }); };
    // The frame lets the input take in the key, so control counts as held when the upload starts.
    // The request is then expected to carry force as true.
    Input::Current().FeedKey(Key::LEFT_CONTROL, true);
    runtime.RunFrame(0.01);
    upload();
    EXPECT_TRUE(spinner->open);
    ASSERT_EQ(requests->open.size(), 1u);
    const Json sent = *requests->open[0].body;
    EXPECT_EQ(requests->open[0].route, "level/uploadLevel");
    EXPECT_EQ(sent["localLevel"]["id"].ToText(), mine->id);
    EXPECT_TRUE(sent["force"].ToBool());
    // The level is sent just as it lies on the disk, while the replay is packed for the upload.
    EXPECT_EQ(
        FromJson<Bytes>(sent["levelData"]), Files::Read(LevelDataSerializer::GetLocalFilePath(mine->id)));
    EXPECT_EQ(AsText(Gzip::Decompress(FromJson<Bytes>(sent["replayData"]))), "replay");
    requests->Refuse("REPLAY_TOO_BIG");
    // A refusal closes the spinner and doesn't call back. Its code chooses the text:
    // REPLAY_TOO_BIG becomes result_replay_too_big.
    EXPECT_FALSE(spinner->open || done);
    EXPECT_EQ(alert->said, "[result_replay_too_big]||ok");
    upload();
    requests->Answer();
    EXPECT_TRUE(done);

    // Without the replay of its author a level has no time of theirs: others would ask for the replay.
    const auto level = Load(mine->id);
    // Gives the file a time of 5000, so that the 0 in the uploaded bytes shows that it was taken
    // out on the way.
    level->authorTime = mine->authorTime;
    std::exception_ptr error;
    const auto expectUploadWithoutTime = [&] {
        // A failed assertion leaves only this lambda, and the test goes on after it.
        ASSERT_TRUE(LevelDataSerializer::Save(*level, error));
        upload();
        ASSERT_EQ(requests->open.size(), 1u);
        // A reference into the open request, so it has to be read before the request is answered
        // and leaves the list.
        const Json& body = *requests->open[0].body;
        EXPECT_TRUE(FromJson<Bytes>(body["replayData"]).empty());
        const Bytes file = FromJson<Bytes>(body["levelData"]);
        EXPECT_EQ(LevelDataSerializer::LoadStockLevelData(file, error)->authorTime, 0);
        requests->Answer();
    };
    level->disableReplays = true;  // nobody sees how others went
    expectUploadWithoutTime();
    level->disableReplays = false;
    // Takes the id out and remembers it, because the cases further down need the entry to name its
    // run again.
    const std::string runId = std::exchange(mine->authorRunId, "");  // from a file that was shared without it
    expectUploadWithoutTime();
    mine->authorRunId = runId;

    // The text takes the code of what is missing.
    LocalRunList& runs = LocalData::Instance().GetEditorRunList(mine->id);
    Localization::SetTables({.strings = {{"level_upload_error", "code {0}"}}});
    // The parts are taken away from the last one checked to the first, so the code counts down: 4
    // for the replay file, 3 for its path, 2 for the run, 1 for the level file. Only 4 and 1 come
    // from reading a file, so only they name a FileError.
    Files::Delete(runs.localRuns[0]->replayPath);
    upload();
    EXPECT_EQ(alert->said, "code 4|FileError|ok");
    runs.localRuns[0]->replayPath.clear();
    upload();
    EXPECT_EQ(alert->said, "code 3||ok");
    runs.localRuns.clear();
    upload();
    EXPECT_EQ(alert->said, "code 2||ok");
    LevelUtils::DeleteLevel(*mine);
    upload();
    EXPECT_EQ(alert->said, "code 1|FileError|ok");
    Localization::SetTables({});
    // None of the four failed attempts has sent anything.
    EXPECT_EQ(requests->Asked(), "");
    EXPECT_TRUE(list.empty());
}

TEST_F(LevelUtilsTest, DownloadsUnderTheIdThatWasAskedFor) {
    // The storage holds a file that names the player's own level.
    const auto mine = MakeLevel();
    std::exception_ptr error;
    // Puts the file where the loader keeps finished downloads of "theirs" in version 3, so it is
    // found without a download. Inside it still bears the id of the own level.
    Files::Copy(
        LevelDataSerializer::GetLocalFilePath(mine->id),
        LevelDataSerializer::GetDownloadedFilePath("theirs", 3));
    // Taken before the download, to show afterwards that the own file was not overwritten.
    const Bytes before = Files::Read(LevelDataSerializer::GetLocalFilePath(mine->id));
    replays->path = Folders::Cache() + "/author.replay";
    Files::Write(replays->path, "fast");
    Level theirs;
    theirs.id = "theirs";
    theirs.version = 3;
    // An author time makes the replay necessary, which is what the call below asks for.
    theirs.authorTime = 100;

    LevelUtils::DownloadLevel(theirs, true, Keep());
    EXPECT_EQ(replays->asked, "theirs 3 author");
    ASSERT_TRUE(entry);
    EXPECT_EQ(AuthorReplay(*entry), "fast");
    // With the flag set the version goes from 3 to 4. The last call of this test passes false and
    // stays at 3.
    EXPECT_EQ(Load("theirs")->version, 4);
    EXPECT_EQ(Files::Read(LevelDataSerializer::GetLocalFilePath(mine->id)), before);
    EXPECT_FALSE(spinner->open);

    LevelUtils::DownloadLevel(theirs, true, Keep());
    EXPECT_EQ(alert->said, "[level_already_in_local_list]||ok");

    // Without a replay of its author a level isn't taken in; one that nobody has run needs none.
    LevelUtils::DeleteLevel(*entry);
    // Keep leaves the earlier entry in place, which would look like a success below.
    entry = nullptr;
    replays->path.clear();
    LevelUtils::DownloadLevel(theirs, true, Keep());
    EXPECT_EQ(alert->said, "[replay_loader_error_replay_unavailable]||ok");
    EXPECT_FALSE(entry || spinner->open);
    // Goes by id and version alone, so no author time is known and the unavailable replay doesn't
    // matter. The name is a default for the same reason.
    LevelUtils::DownloadLevel("theirs", 3, false, Keep());
    EXPECT_EQ(entry->name, "Downloaded level");
    EXPECT_EQ(entry->version, 3);
}

TEST_F(LevelUtilsTest, TurnsBuiltInLevelsIntoOwnOnesAndBack) {
    StockLevel stock;
    stock.name = "First steps";
    stock.authorTime = 5000;
    const auto content = LevelData::NewLevel();
    content->authorTime = 5000;
    // The copy gets an id of its own and loses the author time of 5000, since no run of the player
    // stands behind it.
    LevelUtils::ImportStockLevel(stock, content, Keep());
    EXPECT_NE(entry->id, stock.id);
    EXPECT_EQ(Load(entry->id)->authorTime, 0);

    // Has to exist before SaveStockLevel, because the export is written below its folder.
    const TemporaryContent exported;
    entry->group = "Tutorial";
    entry->thumbnail = "AQI=";
    LevelUtils::SaveStockLevel(*entry);
    const std::string folder = exported.folder + "/_Levels/Tutorial/";
    // The file name ends in the version, here 1, and the group has become a folder.
    EXPECT_EQ(
        Files::Read(folder + "LevelData/" + entry->id + "-1.bytes"),
        Files::Read(LevelDataSerializer::GetLocalFilePath(entry->id)));
    // The entry holds the thumbnail as Base64 text, but the file has to contain the plain bytes.
    EXPECT_EQ(Files::Read(folder + "Thumbnails/" + entry->id + ".png"), (Bytes{1, 2}));
    EXPECT_THAT(Files::ReadText(folder + "Meta/" + entry->id + ".json"), testing::HasSubstr("First steps"));
}

}
