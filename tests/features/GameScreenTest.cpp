/*
 * Plays short runs on the real game screen and checks what they leave behind: medal, local
 * history, replay, music, hints and the way to the next lesson. The fixture opens a practice level
 * and waits for it to run, so a test begins in the middle of an attempt; one that needs another
 * level id or origin calls Open or Play again. Touches and keys are fed between simulated frames,
 * while files and levels that come from the background are awaited with RunUntil or WaitForRunOn.
 * Session and LocalData are shared, so tests set the values they depend on.
 */
#include "src/features/match/GameScreen.h"

#include "engine/platform/Application.h"
#include "src/client/audio/Audio.h"
#include "src/client/local/LocalFile.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/popups/HandController.h"
#include "src/features/match/LevelFinishedUI.h"
#include "src/features/match/hud/GameUI.h"
#include "src/features/replays/ReplayScreen.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/level/scripts/GameScript.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/replay/ReplayFolders.h"
#include "tests/features/GameScreenFixture.h"

namespace Brastel {

class GameScreenTest : public GameScreenFixture {
protected:
    GameScreenTest() {
        Open();
        WaitUntil([&] { return screen.Running; });
    }
};

TEST_F(GameScreenTest, ARunEndsWithItsTimeAndAnotherTry) {
    EXPECT_TRUE(CanRead("3"));
    auto& finished = Dialogs::Get<LevelFinishedUI>();
    ASSERT_TRUE(HopUntil([&] { return finished.IsOpen(); }));
    // The level's gold time is a minute, far more than these few hops take.
    EXPECT_EQ(screen.runs.NewMedalType, MedalType::GOLD);
    int64_t time = screen.runs.LocalRun->time;
    EXPECT_GT(time, 1000);
    EXPECT_EQ(LocalData::Instance().GetLocalRunList(level->id, level->version).bestRun->time, time);

    finished.OnClickRestart();
    EXPECT_FALSE(finished.IsOpen());
    // The attempt that has just ended must already be the one to beat when the next one starts.
    EXPECT_EQ(screen.runs.BestRun->time, time);
    EXPECT_EQ(screen.game->logicState, GameLogicState::STARTING);
    ASSERT_TRUE(HopUntil([&] { return finished.IsOpen(); }));
    finished.Back();
    EXPECT_FALSE(screen.IsOpen());
    EXPECT_FALSE(screen.Running);
}

TEST_F(GameScreenTest, AFinishedRunLeavesItsReplay) {
    // LocalRun is set at the flag, before the finished dialog opens, so the restart below comes in
    // between.
    ASSERT_TRUE(HopUntil([&] { return bool(screen.runs.LocalRun); }));
    // Holds the run itself, since the screen goes on to another attempt while the replay is being
    // written.
    auto run = screen.runs.LocalRun;
    screen.Character->checkpointEntityId = 1;  // nothing to return to any more
    Dialogs::Get<GameUI>().OnClickRestart();   // whoever is in a hurry loses nothing
    EXPECT_EQ(screen.game->logicState, GameLogicState::STARTING);
    ASSERT_TRUE(RunUntil(runtime, [&] { return !run->replayPath.empty(); }));
    constexpr int64_t SMALLEST_FRAME = 28;
    // Sixty steps a second, each of at least 28 bytes: a run of 5000 ms has 300 steps and must
    // give more than 8400 bytes.
    EXPECT_GT(int64_t(Files::Read(run->replayPath).size()), run->time * 60 / 1000 * SMALLEST_FRAME);
}

// Somebody turns over, comes back to where they last stood, and goes on from there.
TEST_F(GameScreenTest, AReplayFallsAsItsRunnerFell) {
    std::map<int64_t, float> fallen;  // by time
    const auto note = [&] { fallen[screen.game->GetTimeMillis()] = screen.Character->gravity.y; };
    // The comma operator notes the gravity each time the condition is asked, and only its right
    // side decides.
    ASSERT_TRUE(HopUntil([&] { return note(), screen.Character->pos.x > 6; }));
    screen.Character->SetGravity({0, 75});
    // The condition is never true, so the character stays turned over for the full 0.3 seconds,
    // which is 18 frames.
    WaitUntil([&] { return note(), false; }, 0.3);
    screen.Character->ReadyToRevive();
    screen.Character->Revive();
    EXPECT_LT(screen.Character->gravity.y, 0);
    ASSERT_TRUE(HopUntil([&] { return note(), bool(screen.runs.LocalRun); }));
    const auto run = screen.runs.LocalRun;
    // The replay is opened from a copy of the run, so the path has to be there before the copy is
    // made.
    ASSERT_TRUE(RunUntil(runtime, [&] { return !run->replayPath.empty(); }));

    Screens::Instance().OpenReplay(
        {std::make_shared<RunData>(*run, *Session().User)}, level,
        Context::ForPractice(ContextOrigin::PRACTICE, level->id, 1));
    auto& replay = *Runtime::Current().Scenes().front()->Root().GetInTree<ReplayScreen>();
    ASSERT_TRUE(WaitUntil([&] { return replay.State == ReplayScreenState::PAUSED; }));
    const auto watch = [&] {
        int others = 0, upwards = 0;
        replay.Play();
        WaitUntil([&] {
            // Finds the first noted step at or after the replay's clock. Where the clock lies
            // between two steps as gravity turns, the later one may differ, hence the few
            // mismatches allowed below.
            const auto then = fallen.lower_bound(replay.game->GetTimeMillis());
            others += then != fallen.end() && then->second != replay.Character->gravity.y;
            upwards += replay.Character->gravity.y > 0;
            return replay.State == ReplayScreenState::ENDED;
        });
        EXPECT_LE(others, 3) << "steps, where a frame lies between two";
        return upwards;
    };
    // The 18 frames upside down, give or take three for the different rhythm of the frames.
    EXPECT_NEAR(watch(), 18, 3);
    // Seek takes seconds and the run's time is in milliseconds. From the end on, no frame may show
    // the character upside down.
    replay.Seek(double(run->time) / 1000);
    EXPECT_EQ(watch(), 0);
}

TEST_F(GameScreenTest, NoScriptHoldsWhoHasFinished) {
    ASSERT_TRUE(HopUntil([&] { return bool(screen.runs.LocalRun); }));
    // At a hundredth of the speed, a second of the game would take 100 seconds, but WaitUntil
    // gives up after 20. The dialog can open in time only if the finish shakes off this scale.
    screen.game->timeScale = 0.01f;
    EXPECT_TRUE(WaitUntil([&] { return Dialogs::Get<LevelFinishedUI>().IsOpen(); }));
}

// The slow motion after the flag isn't over yet.
TEST_F(GameScreenTest, WhoLeavesTheProgramAtTheFlagFindsTheRunAtTheNextStart) {
    ASSERT_TRUE(HopUntil([&] { return bool(screen.runs.LocalRun); }));
    const std::string id = screen.runs.LocalRun->id;
    // Raises what the platform raises when the program goes to the background. What follows is
    // read from the files, not from memory, as a new start would do.
    Application::Current().onPaused.Raise(true);
    const auto list = LocalRunList::GetFile(level->id, level->version).LoadOrMake<LocalRunList>();
    // LoadOrMake gives an empty list when there is no file, so this also tells whether anything
    // was saved.
    ASSERT_FALSE(list->localRuns.empty());
    const LocalRun& run = *list->localRuns.back();
    EXPECT_EQ(run.id, id);
    EXPECT_EQ(run.uploadState, LocalRunUploadState::PENDING);
    // The saved run names its replay's path already, while the file itself may still be on its
    // way.
    EXPECT_TRUE(RunUntil(runtime, [&] { return Files::Exists(run.replayPath); }));
    const auto progress = LocalProgress::GetFile().LoadOrMake<LocalProgress>();
    EXPECT_EQ(progress->unsentRuns.At(level->id).At(level->version), id);
}

TEST_F(GameScreenTest, AReplayThatCantBeWrittenIsKeptForSending) {
    const std::string path = ReplayFolders::GetLocalFilePath(level->id, level->version, "run");
    // Puts a file where the replay's folder would be, so that the folder can't be made and writing
    // must fail. This has to happen before the run ends.
    Files::Write(path.substr(0, path.rfind('/')), "in the way");
    ASSERT_TRUE(HopUntil([&] { return bool(screen.runs.LocalRun); }));
    auto run = screen.runs.LocalRun;
    EXPECT_TRUE(WaitUntil([&] { return bool(run->unsavedReplay); }));
    // The path stays empty and the replay stays with the run; the two together tell that it is
    // still only in memory.
    EXPECT_TRUE(run->replayPath.empty());
}

TEST_F(GameScreenTest, EachRunBeginsWithTheMusicOfItsLevel) {
    const auto hears = [&](const std::function<bool(const std::shared_ptr<const AudioPreset>&)>& music) {
        return RunUntil(runtime, [&] {
            // Silence is passed on as a null preset, so that isAny and its negation can tell music
            // from none.
            const AudioInstance heard = Audio::MusicAudioInstance();
            return music(heard.IsPlaying() ? heard.Preset() : nullptr);
        });
    };
    const auto isAny = [](const auto& music) { return bool(music); };
    EXPECT_TRUE(hears(isAny));
    screen.game->SetMusic("_none");
    EXPECT_TRUE(hears(std::not_fn(isAny)));
    screen.Restart();
    EXPECT_TRUE(hears(isAny));

    // What a script plays at the start comes after that.
    const auto& tracks = AudioCollection::Current().musicAudioPresets;
    level->defaultMusic = false;
    // With a single track to choose from, the level's music is certain. The script plays the last
    // track of the collection, so the two can be told apart.
    level->musicIds = {tracks.front()->id};
    auto script = std::make_shared<GameScript>();
    script->actions = {Create(GameScriptActionType::PLAY_MUSIC)};
    script->actions.front()->SetProperty("musicTrack", tracks.back()->id);
    level->scripts.Set("start", script);
    for (const bool isPlaying : {true, false}) {
        screen.Character->startScriptId = isPlaying ? "start" : "";
        // The second restart starts from the music that the first has left, where a script's track
        // might otherwise linger or be drowned out.
        for (int n = 0; n < 2; ++n) {
            screen.Restart();
            EXPECT_TRUE(hears(
                [&](const auto& music) { return music == (isPlaying ? tracks.back() : tracks.front()); }));
        }
    }
}

TEST_F(GameScreenTest, WhoDiesStartsAnewWithinASecond) {
    ASSERT_TRUE(HopUntil([&] { return screen.Character->pos.x > 5; }));
    screen.Character->Die();
    // Time for 66 frames: the second, and a few frames to spare.
    EXPECT_TRUE(WaitUntil([&] { return screen.game->logicState == GameLogicState::STARTING; }, 1.1));
    EXPECT_LT(screen.Character->pos.x, 3);
    PressBack();
    EXPECT_FALSE(screen.IsOpen());
}

TEST_F(GameScreenTest, APressReachesTheNextStep) {
    // Only a character on the ground can jump, and a run that hasn't begun takes no steps.
    ASSERT_TRUE(WaitUntil([&] { return screen.game->time > 0 && screen.Character->onGround; }));
    // NONE stands for the touch here, so both ways to jump go through the same checks.
    for (Key key : {Key::NONE, Key::SPACE}) {
        // The frames below are shorter than a step of the game, so some pass without one. The
        // press must survive them and count in the very next step, as the loop stops at the first.
        int32_t jumps = screen.Character->jumpCounter.Value, frame = screen.game->frame;
        key == Key::NONE ? input.FeedTouch(0, TouchPhase::BEGAN, {640, 300}) : input.FeedKey(key, true);
        while (screen.game->frame == frame) runtime.RunFrame(1 / 144.0);
        EXPECT_NE(screen.Character->jumpCounter.Value, jumps);
        key == Key::NONE ? input.FeedTouch(0, TouchPhase::ENDED, {640, 300}) : input.FeedKey(key, false);
        // Right after the press the character may still count as standing, so the landing can be
        // awaited only once it has left the ground.
        ASSERT_TRUE(WaitUntil([&] { return !screen.Character->onGround; }));
        ASSERT_TRUE(WaitUntil([&] { return screen.Character->onGround; }));
    }
}

TEST_F(GameScreenTest, TheFirstLessonShowsWhatToPressUntilItIsPressed) {
    // The id alone makes this the first lesson; the map stays the short one of the fixture.
    level->id = GetCatalogues().levels.tutorialLevels.front().id;
    Open();
    auto& robot = DialogController::Instance();
    ASSERT_TRUE(WaitUntil([&] { return robot.IsOpen(); }));
    Wait(1.1);
    EXPECT_FALSE(screen.Running);
    robot.OnClickDismiss();
    ASSERT_TRUE(WaitUntil([&] { return screen.game->time > 1; }));
    // The hand points at what to press as long as nobody has pressed, and the first hops below
    // must take it away.
    EXPECT_TRUE(HandController::Instance().IsOpen());
    ASSERT_TRUE(HopUntil([&] { return screen.Character->pos.x > 4; }));
    EXPECT_FALSE(HandController::Instance().IsOpen());

    robot.OnClickSkipTutorial();
    EXPECT_FALSE(screen.IsOpen());
}

TEST_F(GameScreenTest, WhoStandsHelplessIsHelped) {
    auto& robot = DialogController::Instance();
    // An ASSERT in here leaves only this function, not the test that calls it.
    auto standAt = [&](size_t lesson, std::string_view tag, int32_t direction) {
        const StockLevel& entry = GetCatalogues().levels.tutorialLevels[lesson];
        GameScreen::Play(entry, ContextOrigin::PRACTICE);
        ASSERT_TRUE(WaitForRunOn(entry.id));
        auto triggers = screen.game->GetEntitiesWithType<TriggerEntity>();
        auto trigger = std::ranges::find(triggers, tag, &TriggerEntity::triggerTag);
        ASSERT_NE(trigger, triggers.end());
        screen.Character->pos = (*trigger)->pos;
        screen.Character->direction = direction;
        // The position was set by hand, so the transform has to be brought in line with it.
        screen.Character->SynchronizeTransform();
    };
    standAt(2, "longJumpHint", 1);
    // Together these two lines fix the moment: no hand in the first 2.9 seconds, but one by 3.5.
    EXPECT_FALSE(WaitUntil([] { return HandController::Instance().IsOpen(); }, 2.9));
    EXPECT_TRUE(WaitUntil([] { return HandController::Instance().IsOpen(); }, 0.6));
    standAt(3, "grabberFailHint", -1);
    EXPECT_TRUE(WaitUntil([&] { return robot.IsOpen(); }, 1));
}

TEST_F(GameScreenTest, AFinishedLessonLeadsToTheNext) {
    Session().User->tutorial = {};  // other tests may have been through all
    const auto& lessons = GetCatalogues().levels.tutorialLevels;
    level->id = lessons.front().id;
    Open(ContextOrigin::FIRST_LAUNCH);
    ASSERT_TRUE(WaitForRunOn(level->id));
    PressBack();
    EXPECT_TRUE(screen.IsOpen()) << "there is no menu yet to go back to";
    // Ends the lesson on the spot, without hopping through it.
    screen.game->End();
    ASSERT_TRUE(WaitForRunOn(lessons[1].id));
    EXPECT_EQ(Context::Instance()->origin, ContextOrigin::FIRST_LAUNCH);
    EXPECT_EQ(LocalData::Instance().lessonsComplete, 1) << "whatever the servers hear of it";

    // After the last lesson there is no next one, so the robot's closing words lead out of the
    // screen.
    GameScreen::Play(lessons.back(), ContextOrigin::FIRST_LAUNCH);
    ASSERT_TRUE(WaitForRunOn(lessons.back().id));
    screen.game->End();
    auto& robot = DialogController::Instance();
    ASSERT_TRUE(WaitUntil([&] { return robot.IsOpen(); }));
    EXPECT_FALSE(Seen("skipButton")) << "nothing is left to skip";
    Wait(1.1);
    Tap(*Seen("continueButton"));
    Wait(0.5);
    EXPECT_FALSE(screen.IsOpen());
}

TEST_F(GameScreenTest, WhoeverHasAnAccountSignsInBeforeTheFirstLesson) {
    level->id = GetCatalogues().levels.tutorialLevels.front().id;
    Open(ContextOrigin::FIRST_LAUNCH);
    ASSERT_TRUE(WaitUntil([&] { return DialogController::Instance().IsOpen(); }));
    Wait(0.5);
    Tap(*Seen("loginPanelGo"));
    Wait(3);
    // Gives null when no such dialog is open, so this is also the check that the tap led to the
    // login.
    auto* login = Dialogs::FindOpen<LoginUIBase>();
    ASSERT_TRUE(login);
    EXPECT_FALSE(screen.Running) << "the lesson waits";
    login->Close();
    ASSERT_TRUE(WaitUntil([&] { return Seen("skipButton") != nullptr; }))
        << "who changes their mind can skip";
    Wait(1.1);
    Tap(*Seen("continueButton"));
    EXPECT_TRUE(WaitUntil([&] { return screen.Running; }));
}

#ifdef __SANITIZE_ADDRESS__
// Supplied by the sanitizer's runtime, which is why the test exists only in builds with the
// address sanitizer.
extern "C" int __sanitizer_install_malloc_and_free_hooks(
    void (*)(const volatile void*, size_t), void (*)(const volatile void*));

TEST_F(GameScreenTest, TheDisplayTakesNoMemoryWhileARunGoesOn) {
    // Being static, it can be used by the hooks without a capture; a lambda with a capture
    // couldn't be passed as a plain function pointer.
    static thread_local int allocations;  // of this thread: others go on with their own work
    __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, size_t) { ++allocations; }, [](const volatile void*) {});
    LocalData::Instance().settings.game.showSpeedMeter = true;
    screen.Restart();
    ASSERT_TRUE(WaitUntil([&] { return screen.game->time > 1; }));
    allocations = 0;
    // Proves that the hook counts. A counter stuck at zero would let the expectation at the end
    // pass for nothing.
    std::make_unique<int>(1);
    ASSERT_EQ(allocations, 1);
    auto& display = Dialogs::Get<GameUI>();
    int taken = 0;
    for (int n = 0; n < 60; ++n) {
        runtime.RunFrame(1 / 60.0);
        // Set back after the frame and right before the update, so that only what the display
        // itself takes is added up.
        allocations = 0;
        display.Update();
        taken += allocations;
    }
    EXPECT_EQ(taken, 0);
    LocalData::Instance().settings.game.showSpeedMeter = false;
}
#endif

}
