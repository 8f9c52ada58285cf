// Watching recorded runs, on the run that came with a level.
#include "src/features/replays/ReplayScreen.h"

#include "engine/content/Content.h"
#include "engine/debug/LogConsole.h"
#include "src/client/audio/Audio.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/debug/DebugController.h"
#include "src/features/replays/EditorRunBrowserUI.h"
#include "src/features/replays/ReplayUI.h"
#include "src/features/replays/ReplayValidatorScreen.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/graphics/GameSprite.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/level/scripts/GameScript.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/replay/ReplayFolders.h"
#include "tests/RunUntil.h"
#include "tests/client/session/ShellFixture.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

// Plays the recorded run of a stock level on the real replay screen and checks what then shows:
// clock, positions, camera, ghosts and a hash of the game. Choose() loads a level with its replay,
// MakeRun() wraps the replay as a run, and Watch() opens the screen with it; the order matters,
// since each step uses what the one before has stored. From there Play() lets time pass, while
// JumpTo() seeks and waits without letting time pass. The screen and its controls belong to the
// running shell, so a test sees the same objects even after it has opened several replays.
class ReplayScreenTest : public ShellFixture {
protected:
    // The first tutorial level is the default. A test that wants another calls Choose() again
    // before it makes its runs.
    ReplayScreenTest() { Choose(GetCatalogues().levels.tutorialLevels.front()); }

    // Replaces the stock record, the level and the replay together. MakeRun() takes the id, the
    // time and the bytes from these fields, so changing just one of them would pair a run with a
    // level it wasn't recorded on.
    void Choose(const StockLevel& chosen) {
        stock = chosen;
        std::exception_ptr error;
        level = LevelDataSerializer::LoadStockLevelData(
            *Content::Current().Get<Bytes>(LevelDataSerializer::GetStockFilePath(stock.id, 1, stock.group)),
            error);
        replay = *Content::Current().Get<Bytes>(ReplayFolders::GetStockFilePath(stock.id, 1, stock.group));
    }

    // Each call makes a new record with its own replay bytes, so a test can cut the replay of one
    // run and leave the others whole. The name serves as the id too, which lets tests tell runs
    // apart by it.
    std::shared_ptr<RunData> MakeRun(const std::string& name) const {
        auto run = std::make_shared<RunData>();
        run->id = run->displayName = name;
        run->levelId = stock.id;
        run->levelVersion = 1;
        run->time = stock.authorTime;
        run->replayData = replay;
        run->skin = run->gliderSkin = run->hookSkin = run->trail = "default";
        return run;
    }
    void Watch(std::vector<std::shared_ptr<RunData>> runs) {
        // The first run is the one the screen plays itself; those after it become ghosts.
        Screens::Instance().OpenReplay(
            std::move(runs), level, Context::ForPractice(ContextOrigin::PRACTICE, stock.id, 1));
        // One very short frame lets the screen take up what was opened before a test looks at it,
        // without moving the replay noticeably.
        runtime.RunFrame(0.001);
    }
    // Runs whole frames of a sixtieth of a second, so other durations are rounded up: 0.02 takes
    // two frames. Rounding in the subtraction can also add a frame, which is why checks of the
    // time allow more than 1/60.
    void Play(double seconds) {
        for (; seconds > 0; seconds -= 1 / 60.0) runtime.RunFrame(1 / 60.0);
    }
    // Until the level has come after.
    void JumpTo(double place, const std::function<void()>& look = [] {}) {
        screen.Seek(place);
        // No frame has the number -1, so the loop runs at least once.
        int before = -1;
        // The exchange stores the present frame and compares the one before with it, so the loop
        // ends after a pass in which the game made no step. As the passes take no time, any step
        // made here belongs to the jump and not to normal playing. The callback also runs after
        // the last pass, when the level has arrived.
        while (std::exchange(before, screen.game->frame) != screen.game->frame) {
            runtime.RunFrame(0);
            look();
        }
    }
    StockLevel stock;
    std::shared_ptr<LevelData> level;
    Bytes replay;
    // Fields are set before the body of the constructor runs, so the shell must have its front
    // scene by then.
    ReplayScreen& screen = *Runtime::Current().Scenes().front()->Root().GetInTree<ReplayScreen>();
    ReplayUI& controls = Dialogs::Get<ReplayUI>();
};

// The first replay of a session, which has its own record of the level already.
TEST_F(ReplayScreenTest, ShowsTheBestTimeThatIsKnown) {
    // The namespace is needed here: inside a test class the bare name would find the Run() member
    // of the test framework.
    auto best = std::make_shared<Brastel::Run>();
    best->levelId = stock.id;
    best->levelVersion = 1;
    // Milliseconds, which the screen writes as 1.234.
    best->time = 1234;
    best->global = true;
    Session().AddUserRun(best);
    Watch({MakeRun("Ada")});
    EXPECT_TRUE(CanRead("1.234"));
}

TEST_F(ReplayScreenTest, HasTheMusicOfTheLevelWhereTheMenuHasNone) {
    const auto isHeard = [] { return Audio::MusicAudioInstance().IsPlaying(); };
    // A reference into the settings themselves, so the change takes effect at once and has to be
    // undone at the end of the test.
    float& menuMusicVolume = LocalData::Instance().settings.audio.menuMusicVolume;
    menuMusicVolume = 0;
    Screens::Instance().OpenMenu();
    // Silence has to come first. Otherwise music left over from the menu could satisfy the second
    // wait, and the replay would have proved nothing.
    EXPECT_TRUE(RunUntil(runtime, std::not_fn(isHeard)));
    Watch({MakeRun("Ada")});
    EXPECT_TRUE(RunUntil(runtime, isHeard));
    menuMusicVolume = 1;
}

TEST_F(ReplayScreenTest, PlaysStopsAndJumps) {
    Watch({MakeRun("Ada")});
    ASSERT_EQ(screen.State, ReplayScreenState::PAUSED);
    const float start = screen.Character->pos.x;
    // The screen opens paused, so a second of frames must leave its time at zero.
    Play(1);
    EXPECT_EQ(screen.InterpolationTime, 0);
    controls.OnClickPlay();
    Play(2);
    EXPECT_NEAR(screen.InterpolationTime, 2, 0.05);
    const float afterTwo = screen.Character->pos.x;
    EXPECT_GT(afterTwo, start);
    // The 4 is a setting of the control and no factor: the second that follows moves the replay by
    // just 0.1, from 2 to 2.1.
    controls.OnChangeSpeed(4);
    Play(1);
    EXPECT_NEAR(screen.InterpolationTime, 2.1, 0.05);

    controls.OnChangeSpeed(1);
    // Skips about one second, from 2.1 to 3.1, and takes effect without a frame in between.
    controls.OnClickSeekForward();
    EXPECT_NEAR(screen.InterpolationTime, 3.1, 0.1);
    // Going back must give the place that playing gave at two seconds. The tolerance is there
    // because playing may have stopped a frame beside it.
    screen.Seek(2);
    EXPECT_NEAR(screen.Character->pos.x, afterTwo, 1);
    // A place far behind the end means the end itself, so tests needn't know how long a run is.
    screen.Seek(1e9);
    EXPECT_EQ(screen.State, ReplayScreenState::ENDED);
    EXPECT_EQ(screen.Character->logicState, CharacterLogicState::WON);
    // Playing from the end starts over, hence a time below 0.6 after half a second.
    controls.OnClickPlay();
    EXPECT_EQ(screen.State, ReplayScreenState::PLAYING);
    Play(0.5);
    EXPECT_LT(screen.InterpolationTime, 0.6);

    controls.Back();
    EXPECT_FALSE(screen.IsOpen());
    // The clock is shared with the rest of the program, so a slowed or stopped replay must not
    // leave its time scale behind.
    EXPECT_EQ(GetClock().timeScale, 1);
    screen.Close(nullptr);  // may be closed twice
}

// Compares hashes of the game at the same frame, reached in different ways. If a speed or a jump
// skipped or repeated a step, the hashes would differ.
TEST_F(ReplayScreenTest, ShowsTheSameLevelAtEverySpeedAndAfterJumps) {
    for (const StockLevel* chosen : GetCatalogues().levels.GetAll()) {
        SCOPED_TRACE(chosen->id);
        Choose(*chosen);
        Watch({MakeRun("Ada")});
        // A frame takes some steps, but the last ones come one by one.
        const auto playAt = [&](float speed, double steps, std::initializer_list<double> jumps = {}) {
            // Starting over makes the passes independent of each other, so the first can serve as
            // the measure for the rest.
            screen.Restart(ReplayScreenState::PLAYING);
            screen.SetSpeed(speed);
            for (const double place : jumps) JumpTo(place);
            while (screen.State == ReplayScreenState::PLAYING && screen.game->frame < 600) {
                // Dividing by the speed cancels the factor the screen applies: four steps at speed
                // 4 take 4/60/4, a sixtieth of a second. From frame 590 a pass brings 0.9 of a
                // step, so with what is left over it can't make two, and the loop stops at exactly
                // 600. Passes of four steps could overshoot and compare different frames.
                runtime.RunFrame((screen.game->frame < 590 ? steps : 0.9) / 60 / double(speed));
            }
            return Runs::HashOf(*screen.game);
        };
        const uint64_t shown = playAt(1, 1);
        EXPECT_EQ(playAt(0.3f, 1), shown);
        EXPECT_EQ(playAt(4, 4), shown);
        // Forwards twice, back, and forwards again, all before frame 600, which is ten seconds in.
        EXPECT_EQ(playAt(1, 1, {5, 9, 2, 3}), shown);
    }
}

TEST_F(ReplayScreenTest, AJumpToTheEndShowsWhatTheRunHasLeftBehind) {
    for (const char* id : {"seven_stars", "pumpkin_king"}) {
        SCOPED_TRACE(id);
        Choose(*GetCatalogues().levels.Find(id));
        Watch({MakeRun("Ada")});
        screen.Play();
        while (screen.State == ReplayScreenState::PLAYING) runtime.RunFrame(1 / 60.0);
        // The hash after playing straight through is the measure for the jump below.
        const uint64_t end = Runs::HashOf(*screen.game);
        // Going back first means that the second jump has to work through nearly the whole run
        // again.
        JumpTo(1);
        // Checked after each pass of the jump, not just at its end: a unit is visible exactly as
        // long as it has health.
        JumpTo(1e9, [&] {
            for (const UnitEntity* unit : screen.game->GetEntitiesWithType<UnitEntity>()) {
                EXPECT_EQ(unit->gameSprite->spriteRenderer->object->IsActive(), unit->health > 0);
            }
        });
        EXPECT_EQ(Runs::HashOf(*screen.game), end);
    }
}

TEST_F(ReplayScreenTest, TheCameraStaysWhereAScriptHoldsItAfterAJump) {
    // Any placed object will do as the target of the camera, so the first is taken.
    const auto& [cell, place] = *level->objectTiles.begin();
    auto script = std::make_shared<GameScript>();
    std::shared_ptr<GameScriptAction> pan = Create(GameScriptActionType::PAN_CAMERA_TO_OBJECT);
    pan->SetProperty("object", std::to_string(place->entityId));
    script->actions.push_back(pan);
    // The level is changed before Watch() hands it over. The script is filed under its own id, by
    // which the object's startScript property then finds it.
    level->scripts.Set(script->id, script);
    place->properties.Set("startScript", script->id);
    Watch({MakeRun("Ada")});
    controls.OnClickPlay();
    Play(0.5);
    // Half a second in, the camera is still moving; after two seconds it has arrived. These two
    // positions are what the jumps must reproduce.
    const Vector2 onItsWay = screen.gameCamera->Position();
    Play(1.5);
    const Vector2 held = screen.gameCamera->Position();
    // Demands exact equality, so the pan must be over by 1.5 seconds, and a jump must finish it as
    // playing does.
    JumpTo(1.5);
    EXPECT_EQ(screen.gameCamera->Position(), held);
    // In the middle of the movement one frame more or less shows, so here a distance below 1 is
    // enough.
    JumpTo(0.5);
    EXPECT_LT((screen.gameCamera->Position() - onItsWay).Length(), 1);
    JumpTo(1.5);
    EXPECT_EQ(screen.gameCamera->Position(), held) << "from the middle of the way";
    // Back from the end, half a second plus one second of playing is 1.5 again, where the camera
    // is held.
    JumpTo(1e9);
    JumpTo(0.5);
    Play(1);
    EXPECT_EQ(screen.gameCamera->Position(), held);
}

TEST_F(ReplayScreenTest, ComparesRuns) {
    auto broken = MakeRun("Bo");
    // Ten bytes are no replay. The run is left out, so four runs give one character and two
    // ghosts, and Otto is the second ghost.
    broken->replayData.resize(10);
    Watch({MakeRun("Ada"), MakeRun("Mira"), broken, MakeRun("Otto")});
    ASSERT_EQ(screen.Ghosts.size(), 2u);
    // Ghosts start with the run, so the offset is set before the restart. One second ahead, the
    // first ghost is further right, while the second, with the same replay and no offset, stays
    // beside the character.
    screen.Ghosts[0]->offset = 1;
    screen.Restart(ReplayScreenState::PLAYING);
    Play(2);
    EXPECT_GT(screen.Ghosts[0]->character->pos.x, screen.Character->pos.x);
    EXPECT_NEAR(screen.Ghosts[1]->character->pos.x, screen.Character->pos.x, 0.01);

    controls.OnClickNextReplay();
    EXPECT_EQ(screen.FollowedRun().displayName, "Mira");
    screen.Pause();
    // Back to Ada, and from there once more to Otto: the choice goes round at the ends. Snapping
    // the camera must not move it, which proves that it was already at its target while paused.
    controls.OnClickPrevReplay();
    const Vector2 view = screen.gameCamera->Position();
    screen.gameCamera->SnapToTarget();
    EXPECT_EQ(view, screen.gameCamera->Position()) << "it is there, though nothing moves";
    controls.OnClickPrevReplay();
    EXPECT_EQ(screen.FollowedRun().displayName, "Otto");
    screen.Seek(1e9);  // a shorter run stays on its last frame
    Play(0.2);
    // Ref tells whether its object still exists, so it can be asked after the ghost was removed; a
    // plain pointer couldn't.
    const Ref<CharacterEntity> gone = screen.Ghosts[0]->character;
    screen.SetGhostRuns({screen.Ghosts[1]->runData});
    EXPECT_EQ(screen.Ghosts.size(), 1u);
    EXPECT_FALSE(gone);
    EXPECT_EQ(screen.State, ReplayScreenState::PAUSED);
}

TEST_F(ReplayScreenTest, TeamMatesOpenGatesForEachOther) {
    Choose(*GetCatalogues().levels.Find("other_side"));
    auto own = MakeRun("Ada"), other = MakeRun("Mira");
    // Plays the same two runs with one flag changed, so a difference in the count can come from
    // nothing else.
    const auto countPressed = [&](bool isTeam) {
        own->teamSurvival = other->teamSurvival = isTeam;
        Watch({own, other});
        // at() throws if the ghost is missing, which ends the test with an error rather than
        // reading past the end.
        screen.Ghosts.at(0)->offset = 2;  // seconds ahead
        screen.Restart(ReplayScreenState::PLAYING);
        int pressed = 0;  // each for as long as it stays so
        // Twelve looks at half a second each cover six seconds. A button held down for two seconds
        // counts about four times, so the sum grows with the time gates stay open.
        for (int n = 0; n < 12; ++n) {
            Play(0.5);
            const auto buttons = screen.game->GetEntitiesWithType<ButtonEntity>();
            pressed += int(std::ranges::count_if(buttons, &ButtonEntity::activated));
        }
        return pressed;
    };
    const int alone = countPressed(false);
    EXPECT_GT(countPressed(true), alone);
}

// Needs no screen: the highlight is advanced by hand. The second start asks for no zoom but comes
// 0.05 seconds into a return of 0.1, so it has to lead the view the rest of the way to normal
// size, and Zooms() stays true for that.
TEST(ReplayHighlightTest, LeavesNoZoomBehind) {
    ReplayHighlight highlight;
    highlight.Start(true, 0.1f);
    highlight.Advance(1);
    EXPECT_EQ(highlight.ViewSize(), ReplayHighlight::ZOOM_SIZE);
    highlight.Stop();
    highlight.Advance(0.05f);
    highlight.Start(false, 0.1f);  // before the view is back
    highlight.Advance(1);
    EXPECT_TRUE(highlight.Zooms());
    EXPECT_EQ(highlight.ViewSize(), ReplayHighlight::NORMAL_SIZE);
}

TEST_F(ReplayScreenTest, DevelopersShiftAndDressTheGhosts) {
    // Adds the developer tools to the scene, since the console commands below depend on them.
    Object& tools = *Object::Make(runtime.Scenes().front()->Root());
    tools.Add<DebugController>();
    Watch({MakeRun("Ada"), MakeRun("Mira"), MakeRun("Otto")});
    screen.Seek(1);
    // The first number is the index of the ghost, counted from zero. No frame runs before the
    // check, so the command itself must move the ghost.
    LogConsole::Current().Run("ghostOffset 1 0.5");  // while it stands still
    EXPECT_GT(screen.Ghosts[1]->character->pos.x, screen.Ghosts[0]->character->pos.x);

    const auto skinOf = [&](size_t ghost) { return screen.Ghosts[ghost]->characterView->Skin(); };
    LogConsole::Current().Run("ghostSkin 0 red");
    // A skin may take some frames to arrive, so the test waits for it instead of looking at once.
    EXPECT_TRUE(RunUntil(runtime, [&] { return skinOf(0) == "red"; }));
    EXPECT_EQ(skinOf(1), "default");
    LogConsole::Current().Run("randomSkins");
    EXPECT_TRUE(RunUntil(runtime, [&] { return skinOf(1) != "default" && skinOf(0) != skinOf(1); }));
    // The object hangs on the root of the scene, not on the fixture, so the test has to remove it.
    tools.Destroy();
}

TEST_F(ReplayScreenTest, StandsStillWhenTheReplayIsDamaged) {
    auto run = MakeRun("Ada");
    // With half of its bytes the replay can't be followed to the finish. Seeking there gives
    // DISABLED instead of ENDED, and pressing play doesn't lead out of it.
    run->replayData.resize(run->replayData.size() / 2);
    Watch({run});
    screen.Seek(1e9);
    EXPECT_EQ(screen.State, ReplayScreenState::DISABLED);
    controls.OnClickPlay();
    Play(0.1);
    EXPECT_EQ(screen.State, ReplayScreenState::DISABLED);
    // Six bytes are too few even to begin, so the screen is disabled right after opening.
    run->replayData.resize(6);
    Watch({run});
    EXPECT_EQ(screen.State, ReplayScreenState::DISABLED);
}

TEST_F(ReplayScreenTest, IsCheckedStepByStep) {
    auto& validator = *Runtime::Current().Scenes().front()->Root().GetInTree<ReplayValidatorScreen>();
    Screens::Instance().OpenReplayValidator(
        MakeRun("Ada"), level, Context::ForPractice(ContextOrigin::PRACTICE, stock.id, 1));
    runtime.RunFrame(0.001);
    EXPECT_TRUE(CanRead("Frame: 1"));
    validator.TogglePlay();
    // The author time is in milliseconds. The extra 1.5 seconds leave room for the finish to be
    // reached and judged.
    Play(double(stock.authorTime) / 1000 + 1.5);
    EXPECT_EQ(validator.State, ReplayScreenState::ENDED);
    EXPECT_TRUE(validator.Validator()->Result().Confirms(stock.authorTime));
}

TEST_F(ReplayScreenTest, TestRunsAreSortedAndChosen) {
    LocalRunList& runs = LocalData::Instance().GetEditorRunList("mine");
    // Added out of order to show the sorting, and the run of 2000 gets no replay. It is still
    // listed, but can't be chosen for a comparison.
    for (int64_t time : {3000, 1000, 2000}) {
        auto run = std::make_shared<LocalRun>();
        run->id = std::to_string(time);
        run->time = time;
        if (time != 2000) run->replayPath = "somewhere";
        runs.localRuns.push_back(run);
    }
    auto& browser = Dialogs::Get<EditorRunBrowserUI>();
    std::string chosen;
    // This form hands back one run as soon as its row is chosen; the form below collects several
    // and hands them over when confirmed.
    browser.Open("mine", false, [&](std::shared_ptr<RunData> run) { chosen = run->id; });
    runtime.RunFrame(0.001);
    std::vector<EditorRunBrowserItem*> rows;
    browser.object->CollectInTree(rows);
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_EQ(rows[0]->GetRun().time, 1000);
    rows[0]->OnClickSelect();
    EXPECT_EQ(chosen, "1000");

    std::vector<std::string> compared;
    browser.Open("mine", {}, MakeRun("1000"), [&](const EditorRunBrowserUI::Runs& selected) {
        for (const auto& run : selected) compared.push_back(run->id);
    });
    browser.OnClickSelectAll();  // not those without a replay, nor the one to compare with
    // True with a single row chosen, because the other two can't be. Otherwise the button for all
    // could never count as done here.
    EXPECT_TRUE(browser.AreAllRunsSelected());
    browser.OnClickSelect();
    EXPECT_EQ(compared, std::vector<std::string>{"3000"});
    // The list belongs to the local data and would keep these runs after the test.
    runs.localRuns.clear();
}

}
