// How builders set the time of their level: with test runs that anybody could repeat.
#include "src/client/session/levels/AuthorRuns.h"

#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/LevelFinishedUI.h"
#include "src/features/match/bots/AutorunController.h"
#include "src/shared/replay/Autorun.h"
#include "tests/features/GameScreenFixture.h"

namespace Brastel {

// Puts an entry for the level of the fixture into the builder's local list. The list and the test
// share that object, so the tests can read the times and medals there after each run.
class AuthorRunsTest : public GameScreenFixture {
protected:
    AuthorRunsTest() {
        own->id = level->id;
        LocalData::Instance().GetLocalLevelList().localLevels.push_back(own);
    }
    // Copies the tile before it clears the old place, so the two places must differ.
    void MoveFinish(Vector2Int from, Vector2Int to) {
        level->objectTiles.Set(to, level->objectTiles.At(from));
        level->objectTiles.Remove(from);
    }
    // Hops to the finish and returns the time of the run. The level has to be opened or restarted
    // before, or an earlier run could be taken for the new one.
    int64_t Finish() {
        EXPECT_TRUE(HopUntil([&] { return bool(screen.runs.LocalRun); }));
        return screen.runs.LocalRun->time;
    }
    // Adds the runs made from the editor to those filed for version 1 of the level, so a run
    // counts wherever it was filed.
    size_t CountFiled() const {
        LocalData& data = LocalData::Instance();
        return data.GetEditorRunList(level->id).localRuns.size() +
               data.GetLocalRunList(level->id, 1).localRuns.size();
    }

    const std::shared_ptr<LocalLevel> own = std::make_shared<LocalLevel>();
};

TEST_F(AuthorRunsTest, CountForTheLevelOnWhichTheyWereMade) {
    // A finish at column 10 instead of 26 makes the first run much shorter than any that follows.
    MoveFinish({26, 1}, {10, 1});
    Open(ContextOrigin::EDITOR);
    const int64_t first = Finish();
    EXPECT_EQ(own->authorTime, first);
    AuthorRuns::SetMedalTimes(*own);

    Screens::Instance().OpenMenu();
    MoveFinish({10, 1}, {26, 1});
    Open(ContextOrigin::EDITOR);
    const int64_t second = Finish();
    EXPECT_GT(second, first);
    // A slower time replaces a faster one here, because the level has changed in between. On an
    // unchanged level, as below, the faster one stays.
    EXPECT_EQ(own->authorTime, second) << "the first one can't be reached any more";
    EXPECT_EQ(level->authorTime, second);
    EXPECT_GT(own->goldMedalTime, second);

    screen.Restart();
    // The condition never comes true, so this just lets two seconds of the run go by.
    WaitUntil([] { return false; }, 2);  // now a slow one
    EXPECT_GT(Finish(), second);
    EXPECT_EQ(own->authorTime, second);
    // Filing doesn't depend on being the best: the short run, the long one and the slow one are
    // all kept.
    EXPECT_EQ(CountFiled(), 3u);

    AuthorRuns::Set(*own, nullptr);  // as for an upload without it
    EXPECT_EQ(own->goldMedalTime, 0);
    screen.Restart();
    // EXPECT_GT takes its arguments by reference and compares them after both are evaluated. So
    // the gold time is the one that Finish has brought, not the zero from before.
    EXPECT_GT(own->goldMedalTime, Finish()) << "the next run brings the medals back";
}

// Else whoever allows replays again could upload no time before beating the one that nobody can watch.
TEST_F(AuthorRunsTest, WithoutReplayGiveWayToTheNextThatHasOne) {
    level->disableReplays = true;
    Open(ContextOrigin::EDITOR);
    const int64_t hidden = Finish();
    EXPECT_EQ(own->authorTime, hidden);
    Screens::Instance().OpenMenu();
    level->disableReplays = false;
    Open(ContextOrigin::EDITOR);
    // Waits so that this run is surely slower than the hidden one. Being taken all the same, it
    // shows that having a replay matters more than the time here.
    WaitUntil([&] { return screen.game->time > 2; });
    const int64_t shown = Finish();
    EXPECT_GT(shown, hidden);
    EXPECT_EQ(own->authorTime, shown);
}

TEST_F(AuthorRunsTest, WithHelpShowOnlyTheirTime) {
    Open(ContextOrigin::EDITOR);
    WaitUntil([&] { return screen.game->time > 0; });
    // Using the teleport marks the run as helped. It still ends with a result on screen, but is
    // not filed and gives the level no author run.
    Tap(*Seen("editorTeleportButton"));
    Tap(*Seen("editorTeleportOverlayGo"));
    Tap(*Seen("editorTeleportButton"));
    Finish();
    EXPECT_TRUE(CanRead(Localization::Get("helped_run")));
    EXPECT_EQ(own->authorRunId, "");
    EXPECT_EQ(CountFiled(), 0u);

    // In practice an autorun wins no medal.
    Screens::Instance().OpenMenu();
    Open();
    WaitUntil([&] { return screen.Running; });
    auto autorun = std::make_shared<Autorun>();
    // Each round waits 20 frames and then holds jump for 5, which makes 2500 frames in all, meant
    // to last until the finish.
    for (int n = 0; n < 100; ++n) {
        autorun->steps.push_back({.frames = 20});
        autorun->steps.push_back({.frames = 5});
        autorun->steps.back().inputState.jump = true;
    }
    screen.autoruns->LoadAutorun(autorun);
    auto& finished = Dialogs::Get<LevelFinishedUI>();
    ASSERT_TRUE(WaitUntil([&] { return finished.IsOpen(); }));
    // Reaching the finish opens the dialog as usual, but the run is neither filed nor worth a
    // medal.
    EXPECT_EQ(CountFiled(), 0u);
    EXPECT_EQ(Session().GetLevelMedal(level->id, 1), MedalType::NONE);
    screen.autoruns->UnloadAutorun();
    finished.Close();
    // The same level finished without the autorun is filed, so it was the autorun that kept the
    // other run out.
    Finish();
    EXPECT_EQ(CountFiled(), 1u);
}

}
