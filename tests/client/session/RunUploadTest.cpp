// Which runs are sent, and what comes back.
#include "src/client/session/levels/RunUploadController.h"

#include <gtest/gtest.h>

#include "engine/data/JsonBinding.h"
#include "engine/files/Base64.h"
#include "engine/files/Gzip.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Run.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/session/Messages.h"

namespace Brastel {

// Follows one finished run from UploadRun to the server's answer, while RequestsInTest holds each
// request open until a test answers or refuses it. The fixture makes the managers and a run with
// time 5000 on version 2 of a level. A test sets what the player already has, through AddBest or
// PendingMedal, starts the upload, looks at the request, and then checks the run's uploadState,
// done and the player's progress.
class RunUploadTest : public testing::Test {
protected:
    RunUploadTest() {
        LocalData::Load();
        localRun->levelId = "level";
        localRun->levelVersion = 2;
        localRun->time = 5000;
    }
    template <class T>
    T* Add() {
        return runtime.AddScene("part").Add()->Add<T>();
    }
    void Upload(bool force = false) {
        // Empty until the callback comes, so the answer to an earlier upload isn't taken for this
        // one's.
        done.reset();
        uploads->UploadRun(Context(), localRun, force, [this](bool value) { done = value; });
    }
    void AddBest(int64_t time, int season, bool global) {
        // Written with its namespace because testing::Test has a method Run, which hides the type
        // in here.
        auto run = std::make_shared<Brastel::Run>();
        run->levelId = "level";
        run->levelVersion = 2;
        run->time = time;
        run->season = season;
        run->global = global;
        data->AddUserRun(run);
    }
    MedalType& PendingMedal() {
        return LocalData::Instance().GetLocalProgress().pendingLevelProgresses["level"][2].medalType;
    }

    TemporaryFolders folders;
    Runtime runtime;
    RequestsInTest* requests = Add<RequestsInTest>();
    ToastInTest* toast = Add<ToastInTest>();
    DataController* data = Add<DataController>();
    RunUploadController* uploads = Add<RunUploadController>();
    std::shared_ptr<LocalRun> localRun = std::make_shared<LocalRun>();
    std::optional<bool> done;
};

TEST_F(RunUploadTest, SendsOnlyWhatIsBetter) {
    // An equal time isn't better: 5000 against 5000 is skipped, which still counts as done. Below,
    // 4999 is sent.
    AddBest(5000, data->SeasonNumber(), true);
    Upload();
    EXPECT_EQ(done, true);
    EXPECT_EQ(localRun->uploadState, LocalRunUploadState::SKIPPED);
    Upload();
    // A skipped run isn't tried a second time, and the callback says so with false. That is why
    // the state is put back to PENDING below.
    EXPECT_EQ(done, false);
    EXPECT_TRUE(requests->open.empty());

    localRun->uploadState = LocalRunUploadState::PENDING;
    localRun->time = 4999;
    Upload();
    EXPECT_TRUE(requests->Asked().starts_with("run/addRun")) << requests->Asked();
    requests->Refuse("INTERNAL_ERROR");
    EXPECT_EQ(done, false);
    EXPECT_EQ(localRun->uploadState, LocalRunUploadState::FAILED);
    EXPECT_FALSE(toast->said.empty());
}

// Without it the run would get no place.
TEST_F(RunUploadTest, SendsTheReplayThatFoundNoRoomOnTheDisk) {
    // There is no replay file this time: the bytes in memory have to arrive in the same field,
    // compressed and in Base64.
    localRun->unsavedReplay =
        std::make_shared<const Bytes>(AsBytes("replay").begin(), AsBytes("replay").end());
    Upload();
    const Json& sent = *requests->open.at(0).body;
    EXPECT_EQ(AsText(Gzip::Decompress(FromBase64(sent["replayData"].ToText()))), "replay");
}

// A late answer takes nothing from what was won meanwhile.
TEST_F(RunUploadTest, KeepsTheBetterMedal) {
    localRun->replayPath = Folders::Data() + "/a.replay";
    Files::Write(localRun->replayPath, "replay");
    PendingMedal() = MedalType::SILVER;
    Upload();
    const Json& sent = *requests->open.at(0).body;
    EXPECT_EQ(sent["medalType"].ToText(), "SILVER");
    EXPECT_EQ(AsText(Gzip::Decompress(FromBase64(sent["replayData"].ToText()))), "replay");

    // While the request with SILVER is under way, both the pending medal and the known one get
    // better.
    PendingMedal() = MedalType::GOLD;
    data->GetLevelVersionProgress("level", 2).medalType = MedalType::AUTHOR;
    Brastel::Run stored;
    stored.levelId = "level";
    stored.levelVersion = 2;
    stored.global = true;
    stored.time = 5000;
    requests->Answer(
        {{"run", ToJson(stored)},
         {"rewards", Json::List()},
         {"rewardedMedalType", "SILVER"},
         {"userRankedLevel", nullptr},
         {"speedPoints", 0},
         {"rankedPosition", 0}});
    EXPECT_EQ(done, true);
    // The SILVER in the answer lowers neither GOLD nor AUTHOR; it is noted just as the medal that
    // was rewarded.
    EXPECT_EQ(PendingMedal(), MedalType::GOLD);
    EXPECT_EQ(data->GetLevelVersionProgress("level", 2).medalType, MedalType::AUTHOR);
    EXPECT_EQ(data->GetLevelProgress("level").rewardedMedalType, MedalType::SILVER);
    EXPECT_EQ(data->GetGlobalUserRun("level", 2)->time, 5000);
}

TEST_F(RunUploadTest, SendsAtTheStartWhatWasFinishedAtTheEnd) {
    localRun->replayPath = Folders::Data() + "/a.replay";
    Files::Write(localRun->replayPath, "replay");
    // unsentRuns holds just the id, so the run itself has to be found in the level's local list.
    LocalData::Instance().GetLocalRunList("level", 2).localRuns.push_back(localRun);
    LocalProgress& progress = LocalData::Instance().GetLocalProgress();
    progress.unsentRuns["level"][2] = localRun->id;
    runtime.RunFrame(0.1);
    data->OnDataInitialized.Raise();
    ASSERT_TRUE(requests->Asked().starts_with("run/addRun")) << requests->Asked();
    requests->Refuse("INTERNAL_ERROR");
    EXPECT_EQ(localRun->uploadState, LocalRunUploadState::FAILED) << "the list of runs offers another try";
    // The mark goes even after a refusal, so the run isn't sent again by itself at the next start.
    EXPECT_TRUE(progress.unsentRuns.IsEmpty());
}

}
