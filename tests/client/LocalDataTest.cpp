/*
 * Checks that what the player keeps on this device survives restarts, older versions, damaged
 * files and a full disk. A restart is played by calling LocalData::Load again, which replaces what
 * Instance returns; references taken before it must not be used after it. Tests put a document in
 * place with Store, load it, and then look at both the values in memory and the bytes in the
 * folder. The rule behind many of them is that a file which wasn't understood or fully moved is
 * kept, byte for byte.
 */
#include "src/client/local/LocalData.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <linux/capability.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "engine/files/Files.h"
#include "engine/object/Runtime.h"
#include "src/client/local/LocalAutorunList.h"
#include "src/client/local/LocalCache.h"
#include "src/client/local/LocalFile.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/replay/ReplayFolders.h"
#include "tests/ResourceLimit.h"
#include "tests/TemporaryFolders.h"

namespace Brastel {

// Joins text and detail with a space. The Show for exceptions ends in this one as well, so
// failures are recorded too.
struct ToastRecorder : ToastController {
    std::vector<std::string> shown;
    void Show(const std::string& text, const std::string& detail) override {
        shown.push_back(text + " " + detail);
    }
};

// Root may read any file. Not while this lives.
class StrictRights {
public:
    // Clears two bits of the effective rights, which lets file modes count for root. The permitted
    // rights stay as they are, and this is what allows the destructor to raise the effective ones
    // again. Both bits are in the low 32, hence the first of the two structs.
    StrictRights() {
        syscall(SYS_capget, &header, before);
        __user_cap_data_struct fewer[2] = {before[0], before[1]};
        fewer[0].effective &= ~(1u << CAP_DAC_OVERRIDE | 1u << CAP_DAC_READ_SEARCH);
        syscall(SYS_capset, &header, fewer);
    }
    ~StrictRights() { syscall(SYS_capset, &header, before); }

private:
    // A process id of 0 means the calling thread, so other threads keep their rights.
    __user_cap_header_struct header{_LINUX_CAPABILITY_VERSION_3, 0};
    __user_cap_data_struct before[2]{};
};

class LocalDataTest : public testing::Test {
protected:
    // The switch is shared by the process; each test leaves it on for the next.
    ~LocalDataTest() override { LocalFile::Encrypt = true; }
    // Puts a document in place of the local data, as it would have been saved.
    void Store(const std::string& json) {
        std::exception_ptr exception;
        // The name leads to localData.bin, the file at path. Saving through LocalFile gives the
        // document the real file format, while its content can be one that LocalData would not
        // write.
        static constexpr LocalFileKind KIND{"localData", "test", "", 0, 99};
        ASSERT_TRUE(LocalFile(KIND, Folders::Data()).Save(Json::Parse(json), exception));
    }

    // Must stand before path, which asks for the data folder when it is initialized and would
    // otherwise get the one from before the test.
    TemporaryFolders folders;
    const std::string path = Folders::Data() + "/localData.bin";
};

TEST_F(LocalDataTest, SurvivesARestart) {
    LocalData::Load();
    LocalData& fresh = LocalData::Instance();
    EXPECT_EQ(fresh.lastShownPatchNotes, APP_VERSION);
    EXPECT_THAT(fresh.lastSentEmotes, testing::ElementsAre("gasp", "cool", "crying", "gg"));
    // Loading without a file gives defaults and writes nothing.
    EXPECT_FALSE(Files::Exists(path));

    fresh.settings.audio.sfxVolume = 0.3f;
    fresh.userId = "me";
    fresh.lastSentEmotes = {"gg"};
    fresh.timedOffers[TimedOfferType::STARTER] = DateTime::Of(2030, 1, 1);
    fresh.seenFriendInvitations = {DateTime::Of(2024, 1, 1)};
    LocalData::Save();
    // Taken before the next Load, which replaces the object behind fresh.
    const std::string written = ToJson(fresh).ToString();
    Bytes firstFile = Files::Read(path);
    LocalData::Save();
    EXPECT_NE(Files::Read(path), firstFile);  // never the same start

    LocalData::Load();
    EXPECT_EQ(ToJson(LocalData::Instance()).ToString(), written);
    EXPECT_EQ(LocalData::Instance().settings.audio.sfxVolume, 0.3f);

    // Clearing this way keeps the settings but drops the user, and the emotes are the four
    // defaults again instead of the one saved.
    LocalData::Clear(true);
    EXPECT_EQ(LocalData::Instance().settings.audio.sfxVolume, 0.3f);
    EXPECT_EQ(LocalData::Instance().userId, "");
    EXPECT_EQ(LocalData::Instance().lastSentEmotes.size(), 4u);
    EXPECT_TRUE(Files::Exists(Folders::Data() + "/progress.bin"));
}

TEST_F(LocalDataTest, ReadsOlderAndStrangerDocuments) {
    Store(
        R"({"version":4,"settings":{"audio":{"masterVolume":0.5}},"lastSentEmotes":[],"unknown":{"x":[1]}})");
    LocalData::Load();
    EXPECT_EQ(LocalData::Instance().settings.audio.masterVolume, 0.5f);
    EXPECT_EQ(LocalData::Instance().settings.game.maxLocalRunHistorySize, 10);
    EXPECT_EQ(LocalData::Instance().lastSentEmotes.size(), 4u);
    EXPECT_EQ(LocalData::Instance().version, 4);
}

TEST_F(LocalDataTest, KeepsAFileThatItCannotRead) {
    Bytes damaged;
    // One round for a file that can't be read. Load falls back to defaults and leaves the file
    // alone; Save then puts it aside under a second name before writing a new one. So there are
    // two files, of which the second in the list holds the old bytes. It is deleted for the next
    // round. A failed ASSERT leaves just this lambda, not the test.
    auto check = [&](const std::string& what) {
        damaged = Files::Read(path);
        LocalData::Load();
        EXPECT_EQ(LocalData::Instance().userId, "") << what;
        EXPECT_EQ(Files::Read(path), damaged) << what;  // loading changes nothing
        LocalData::Save();
        std::vector<std::string> names = Files::List(Folders::Data());
        ASSERT_EQ(names.size(), 2u) << what;
        EXPECT_EQ(Files::Read(Folders::Data() + "/" + names[1]), damaged) << what;
        Files::Delete(Folders::Data() + "/" + names[1]);
        LocalData::Load();
        EXPECT_EQ(LocalData::Instance().version, 4) << what;
    };
    // The program writes version 4, so 5 comes from a newer one, and its data must outlive a start
    // of this one.
    Store(R"({"version":5,"userId":"from the future"})");
    check("newer");
    Store(R"({"version":4,"userId":"x","zptTeam1":"NOWHERE"})");
    check("unknown name");
    Store(R"({"userId":"no version"})");
    check("no version");
    Store(R"({"version":4,"userId":"me"})");
    // Forty bytes are the beginning of a good file, so the damage shows only on reading further.
    Files::Write(path, ByteSpan(Files::Read(path)).first(40));
    check("cut off");
    Files::Write(path, "short");
    check("short");

    // Nothing would be lost with an empty file, so no second one is kept.
    Files::Write(path, "");
    LocalData::Load();
    LocalData::Save();
    EXPECT_THAT(Files::List(Folders::Data()), testing::ElementsAre("localData.bin"));  // empty means none
}

TEST_F(LocalDataTest, MovesVersion3IntoFilesOfTheirOwn) {
    const std::string run = R"({"id":"run1","time":5000,"uploadState":"SUCCESS"})";
    // Good entries lie among broken ones: a run without a time, a level number that is a word, a
    // level with a number as its id, and a null. Each is left out by itself, and its neighbours
    // still move.
    Store(
        R"({"version":3,"userId":"me","settings":{"audio":{"masterVolume":0.1}},
        "localLevelProgresses":{"a":{"1":{"medalType":"GOLD","localRuns":[)" +
        run + R"(,{"time":null}]},
                                     "2":{"medalType":"SILVER"}},
                                "../b":{"1":{"medalType":"GOLD","localRuns":[)" +
        run + R"(]}},
                                "c":{"one":{}}},
        "localLevels":[{"id":"mine","version":3,"name":"Mine","authorRuns":[)" +
        run + R"(]},{"id":5},null]})");
    const Bytes old = Files::Read(path);
    LocalData::Load();
    LocalData& data = LocalData::Instance();
    EXPECT_EQ(data.userId, "me");
    EXPECT_EQ(data.version, 4);
    // The settings of version 3 are not taken over: 0.1 becomes the default again.
    EXPECT_EQ(data.settings.audio.masterVolume, 1);
    EXPECT_EQ(data.GetLocalProgress().localLevelProgresses["a"][2].medalType, MedalType::SILVER);
    ASSERT_EQ(data.GetLocalRunList("a", 1).localRuns.size(), 1u);
    EXPECT_EQ(data.GetLocalRunList("a", 1).localRuns[0]->uploadState, LocalRunUploadState::SUCCESS);
    ASSERT_EQ(data.GetLocalLevelList().localLevels.size(), 1u);
    EXPECT_EQ(data.GetLocalLevelList().localLevels[0]->name, "Mine");
    EXPECT_EQ(data.GetEditorRunList("mine").localRuns.size(), 1u);
    EXPECT_EQ(Files::Read(path + ".version3"), old);
    // Run lists lie in replays/local/level-number. With the id "../b" and the number 1 this would
    // be replays/b-1, a folder beside the right one, so such an id gets none.
    EXPECT_TRUE(Files::Find(Folders::Data(), "b-1").empty());
}

TEST_F(LocalDataTest, AFullDiskLosesNothingOfVersion3) {
    Store(R"({"version":3,"userId":"me",
        "localLevelProgresses":{"a":{"1":{"medalType":"GOLD","localRuns":[{"id":"run1","time":5000}]}}},
        "localLevels":[{"id":"mine","version":3,"name":"Mine","authorRuns":[{"id":"run2","time":1}]}]})");
    const Bytes old = Files::Read(path);
    auto check = [](const char* when) {
        LocalData& data = LocalData::Instance();
        EXPECT_EQ(data.userId, "me") << when;
        EXPECT_EQ(data.GetLocalProgress().localLevelProgresses["a"][1].medalType, MedalType::GOLD) << when;
        EXPECT_EQ(data.GetLocalRunList("a", 1).localRuns.size(), 1u) << when;
        ASSERT_EQ(data.GetLocalLevelList().localLevels.size(), 1u) << when;
        EXPECT_EQ(data.GetEditorRunList("mine").localRuns.size(), 1u) << when;
    };
    {
        // No file may grow beyond 0 bytes, so none of the new files can be written. The limit ends
        // with this block.
        ResourceLimit fullDisk(RLIMIT_FSIZE, 0);
        LocalData::Load();
        // Nothing could be moved, but the session must still show the player all of it from
        // memory.
        check("full");
    }
    // There is room again: a new medal is saved, but the old file stays until all that it holds has moved.
    LocalData::Instance().GetLocalProgress().pendingLevelProgresses["b"][1].medalType = MedalType::SILVER;
    LocalData::Instance().GetLocalProgress().Save();
    // Saving here would replace the old file by version 4 while runs and levels are still nowhere
    // else, so it has to hold back.
    LocalData::Save();
    EXPECT_EQ(Files::Read(path), old);

    // The move is tried again, now with room. Progress already has a newer file of its own, with
    // the medal for "b"; the old document must not overwrite it, which the last but one check
    // shows.
    LocalData::Load();
    check("next start");
    LocalData::Save();
    LocalData::Load();
    check("after the move");
    EXPECT_EQ(
        LocalData::Instance().GetLocalProgress().pendingLevelProgresses["b"][1].medalType, MedalType::SILVER);
    EXPECT_EQ(Files::Read(path + ".version3"), old);
}

TEST_F(LocalDataTest, AFileThatOnlyCouldNotBeOpenedStays) {
    Store(R"({"version":4,"userId":"me"})");
    const Bytes whole = Files::Read(path);
    // Without any rights the file can't be opened, though its content is whole. StrictRights is
    // needed for tests that run as root.
    chmod(path.c_str(), 0);
    {
        StrictRights rights;
        LocalData::Load();
    }
    chmod(path.c_str(), 0644);
    EXPECT_EQ(LocalData::Instance().userId, "");
    // Unlike a damaged file, this one is neither put aside nor replaced: the defaults in memory
    // say nothing about what it holds.
    LocalData::Save();
    EXPECT_THAT(Files::List(Folders::Data()), testing::ElementsAre("localData.bin"));
    EXPECT_EQ(Files::Read(path), whole);
    LocalData::Load();
    EXPECT_EQ(LocalData::Instance().userId, "me");
    // After a Load that worked, saving is allowed again.
    LocalData::Instance().userId = "you";
    LocalData::Save();
    EXPECT_NE(Files::Read(path), whole);
}

TEST_F(LocalDataTest, KeepsRunsAndAutorunsByLevel) {
    LocalData::Load();
    LocalRunList& runs = LocalData::Instance().GetLocalRunList("level", 2);
    // One object per level and number. Were it a copy, changes made through one reference would be
    // missing from what is saved.
    EXPECT_EQ(&runs, &LocalData::Instance().GetLocalRunList("level", 2));
    // The least time is the best. With 3000 removed, two runs of 4000 are left, and the earlier
    // one, at index 1, wins.
    for (int64_t time : {5000, 4000, 4000, 3000}) {
        runs.localRuns.push_back(std::make_shared<LocalRun>());
        runs.localRuns.back()->time = time;
        if (time == 3000) runs.localRuns.back()->raceId = "race";
    }
    EXPECT_EQ(runs.GetBestRaceLocalRun()->time, 3000);
    EXPECT_EQ(runs.GetBestRaceLocalRun("race")->time, 3000);
    // A race without runs gives null, which callers have to expect.
    EXPECT_EQ(runs.GetBestRaceLocalRun("other"), nullptr);
    runs.localRuns.pop_back();
    EXPECT_EQ(runs.GetBestRaceLocalRun(), runs.localRuns[1]);
    runs.Save(false);
    EXPECT_TRUE(Files::Exists(Folders::Data() + "/replays/local/level-2/runList.bin"));

    LocalAutorunList& autoruns = LocalData::Instance().GetLocalAutorunList("level");
    autoruns.autoruns.push_back(std::make_shared<Autorun>());
    autoruns.autoruns[0]->steps = {{30, {}}};
    autoruns.autoruns[0]->steps[0].inputState.jump = true;
    autoruns.Save();

    LocalData::Load();
    // Three and not four: the run of 3000 was taken out before saving.
    EXPECT_EQ(LocalData::Instance().GetLocalRunList("level", 2).localRuns.size(), 3u);
    EXPECT_TRUE(LocalData::Instance().GetLocalAutorunList("level").autoruns[0]->steps[0].inputState.jump);
}

// A copied or restored folder: what it names as its replays may be those of another one.
TEST_F(LocalDataTest, ReplaysAreThoseOfThisFolder) {
    // The path belongs to another folder, the id to this run. Loading has to build the path anew
    // from level, number and id.
    const auto makeRun = [] {
        auto run = std::make_shared<LocalRun>();
        run->id = "run";
        run->replayPath = "/somewhere/else/run.replay";
        return run;
    };
    LocalData::Load();
    LocalRunList &played = LocalData::Instance().GetLocalRunList("level", 2),
                 &tried = LocalData::Instance().GetEditorRunList("mine");
    // The second run has no path, and must not be given one that leads to no replay.
    played.unfinishedLocalRuns = {makeRun(), std::make_shared<LocalRun>()};
    tried.localRuns = {makeRun()};
    played.Save(false);
    tried.Save(true);

    LocalData::Load();
    const LocalRunList& loaded = LocalData::Instance().GetLocalRunList("level", 2);
    EXPECT_EQ(loaded.unfinishedLocalRuns[0]->replayPath, ReplayFolders::GetLocalFilePath("level", 2, "run"));
    EXPECT_EQ(loaded.unfinishedLocalRuns[1]->replayPath, "") << "it has none";
    EXPECT_EQ(
        LocalData::Instance().GetEditorRunList("mine").localRuns[0]->replayPath,
        ReplayFolders::GetEditorFilePath("mine", "run"));
}

TEST_F(LocalDataTest, TellsThePlayerWhatCouldNotBeSaved) {
    LocalData::Load();
    // A folder in the place of the file makes saving fail even for root. The first Save comes
    // before any toast controller exists and must get by without one.
    Files::MakeFolder(path);
    LocalData::Save();  // there are no toasts yet

    Runtime runtime;
    ToastRecorder* toasts = runtime.AddScene("main").Add()->Add<ToastRecorder>();
    LocalData::Save();
    // The brackets are from Localization, which gives a key back like this when no tables are
    // loaded.
    EXPECT_THAT(toasts->shown, testing::ElementsAre("[save_local_data_error] [file_problem]"));
    // An id that leads out of the folder fails like a full disk would, with the same toast, and
    // the search one level above the data finds no list.
    LocalData::Instance().GetEditorRunList("../../x").Save(true);
    EXPECT_EQ(toasts->shown.back(), "[save_local_data_error] [file_problem]");
    EXPECT_TRUE(Files::Find(Folders::Data() + "/..", "runList.bin").empty());
}

TEST_F(LocalDataTest, CachesTheSessionForAStartWithoutNetwork) {
    std::exception_ptr exception;
    // Having no cache is an ordinary case: null, and no exception. The last line checks this for
    // all the calls at once, as they share the variable.
    EXPECT_EQ(LocalCache::Load(exception), nullptr);
    LocalCache cache;
    cache.user = std::make_shared<User>();
    cache.user->id = "me";
    EXPECT_TRUE(cache.Save(exception));
    std::unique_ptr<LocalCache> read = LocalCache::Load(exception);
    EXPECT_EQ(read->user->id, "me");
    // What wasn't set stays null after reading, but the constants come with defaults, such as 8
    // for the lobby.
    EXPECT_EQ(read->gameSettings, nullptr);
    EXPECT_EQ(read->serverConstants->maxLobbySize, 8);
    LocalCache::Clear();
    EXPECT_EQ(LocalCache::Load(exception), nullptr);
    EXPECT_FALSE(exception);
}

}
