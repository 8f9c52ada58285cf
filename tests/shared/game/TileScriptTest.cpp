// Tile scripts: what their actions do to entities, in which step, and that none can hold up the game.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/level/scripts/GameScript.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

using enum GameScriptActionType;
using testing::ElementsAre;
using Texts = std::initializer_list<std::pair<std::string_view, std::string_view>>;

// Runs tile scripts on a small level and counts the fixed steps that they take. A test puts
// actions into a script by their text properties, starts it on the unit, and steps the game until
// the unit's runningScriptCount is 0 or for a given number of steps. The entities keep their state
// between the scripts of one test, so later expectations build on earlier ones. Scripts may be
// added after the game was loaded, because the game and the tests share one level.
class TileScriptTest : public testing::Test {
protected:
    // Entity 1 is a unit at (3, 1), 2 and 3 are points at (5, 1) and (1, 1), 4 is the character, who falls
    // into the trigger 5.
    TileScriptTest() {
        // Ids are given in the order of these calls, starting at 1. A new entity has to go to the
        // end, or the numbers in the tests' targets mean others.
        auto put = [&](std::string_view name, Vector2Int cell) {
            auto id = int32_t(level->objectTiles.Count()) + 1;
            level->objectTiles.Set(
                cell, std::make_shared<ObjectTileData>(Runs::FindTile(name), id, Vector2()));
        };
        put("Unit", {3, 1});
        put("Point", {5, 1});
        put("Point", {1, 1});
        put("Character", {30, 30});
        put("Trigger", {30, 27});
        game = &Runs::Load(runtime, level);
        Runs::Start(*game);
        unit = game->GetEntityWithId<UnitEntity>(1);
        // Whole numbers for place and initial place, so the ends of motions can be worked out in
        // the head and the values relative to the start are known.
        unit->pos = unit->initialPos = {3, 1};
        other = game->GetEntityWithId(2);
        other->pos = other->initialPos = {5, 1};
    }
    std::shared_ptr<GameScript> AddScript() {
        auto script = std::make_shared<GameScript>();
        level->scripts.Set(script->id, script);
        return script;
    }
    // The properties are given as text and turned into values by SetProperty, so the tests cover
    // the reading of ranges, lists and names too. With wait false the script goes on to its next
    // action at once.
    static void Add(GameScript& script, GameScriptActionType type, Texts properties = {}, bool wait = true) {
        std::shared_ptr<GameScriptAction> action = Create(type);
        for (auto [name, text] : properties) action->SetProperty(name, text);
        action->wait = wait;
        script.actions.push_back(action);
    }
    void Start(const std::shared_ptr<GameScript>& script) { unit->RunScript(script, {}); }
    // One action on the unit, which needs that many steps.
    int StepsOf(GameScriptActionType type, Texts properties) {
        std::shared_ptr<GameScript> script = AddScript();
        Add(*script, type, properties);
        Start(script);
        return StepsToEnd();
    }
    // Gives up after the most steps, so a script that never ends makes a wrong count and not a
    // test that hangs.
    int StepsToEnd(int most = 1000) {
        int steps = 0;
        for (; unit->runningScriptCount > 0 && steps < most; ++steps) Step();
        return steps;
    }
    void Step(int count = 1) {
        for (int n = 0; n < count; ++n) game->Step(Game::FIXED_STEP, false);
    }

    Runtime runtime;
    std::shared_ptr<LevelData> level = std::make_shared<LevelData>();
    Game* game = nullptr;
    UnitEntity* unit = nullptr;
    Entity* other = nullptr;
};

TEST_F(TileScriptTest, MotionsTakeTheirSteps) {
    struct Case {
        GameScriptActionType type;
        Texts properties;
        int steps;
        Vector2 end;
    };
    // The cases run one after another on the same unit, and each starts where the one before
    // ended: 3, 5, 7, then 3 + 2 = 5 again, as RELATIVE_TO_INITIAL counts from the initial place.
    // Half a second takes 30 steps, one second 61 and two 121. Turning by 90 degrees in ABSOLUTE
    // terms with an end distance of 4 puts the unit straight above object 2, at (5, 5). A missing
    // centre ends the action at once, whereas a missing target still takes the time of the motion.
    for (const Case& c : std::initializer_list<Case>{
             {MOVE, {{"pos", "2,0"}}, 61, {5, 1}},
             {MOVE, {{"pos", "2,0"}, {"duration", "0.5"}}, 30, {7, 1}},
             {MOVE, {{"pos", "2,0"}, {"valueType", "RELATIVE_TO_INITIAL"}, {"duration", "2"}}, 121, {5, 1}},
             {MOVE, {{"pos", "3,1"}, {"valueType", "ABSOLUTE"}, {"duration", "auto"}}, 0, {3, 1}},
             {JUMP, {{"pos", "4,0"}, {"height", "3"}}, 61, {7, 1}},
             {CHARGE, {{"pos", "-4,0"}}, 61, {3, 1}},
             {ROTATE_AROUND, {{"object", "2"}, {"rotation", "180"}}, 61, {7, 1}},
             {ROTATE_AROUND,
              {{"object", "2"}, {"rotation", "90"}, {"valueType", "ABSOLUTE"}, {"endDistance", "4"}},
              61,
              {5, 5}},
             {ROTATE_AROUND, {{"object", "99"}, {"rotation", "90"}}, 0, {5, 5}},
             {MOVE, {{"target", "99"}, {"pos", "2,0"}}, 61, {5, 5}},
             {WAIT_FRAMES, {{"frames", "3"}}, 3, {5, 5}},
             {WAIT_FRAMES, {{"frames", "0"}}, 0, {5, 5}},
         }) {
        EXPECT_EQ(StepsOf(c.type, c.properties), c.steps) << EnumName(c.type);
        EXPECT_NEAR((unit->pos - c.end).Length(), 0, 1e-5f)
            << EnumName(c.type) << " " << unit->pos.x << "," << unit->pos.y;
    }
    // The charge went to the left and the unit still faces there. Its charging must have ended
    // with the action.
    EXPECT_EQ(unit->direction, -1);
    EXPECT_FALSE(unit->charging);
}

// After 30 of the 60 steps the unit is at the top: half of the 4 to the side gives x 5, and the
// full height of 3 gives y 4.
TEST_F(TileScriptTest, JumpsRiseHalfTheTime) {
    std::shared_ptr<GameScript> script = AddScript();
    Add(*script, JUMP, {{"pos", "4,0"}, {"height", "3"}, {"setDirection", "True"}});
    Start(script);
    // Starting doesn't move the unit yet. The first step does.
    EXPECT_EQ(unit->pos, Vector2(3, 1));
    Step(30);
    EXPECT_NEAR(unit->pos.x, 5, 0.001f);
    EXPECT_NEAR(unit->pos.y, 4, 0.01f);
    EXPECT_EQ(unit->direction, 1);
}

// Not by the clock of the frames: a run is checked without any.
TEST_F(TileScriptTest, PausesAreCountedInSteps) {
    EXPECT_EQ(StepsOf(WAIT, {{"duration", "0.5"}}), 30);

    std::shared_ptr<GameScript> script = AddScript();
    // At step 40 the unit hangs above its goal, already at x 7 and still near height 4. With the
    // 33 steps that follow the whole takes 73, which is the 61 of a motion of one second and 12
    // for the pause of 0.2.
    Add(*script, SLAM, {{"pos", "4,0"}, {"height", "3"}, {"pauseDuration", "0.2"}});
    // Compared as a difference, so it doesn't matter how often the unit has slammed before.
    int32_t slams = unit->slamCounter.Value;
    Start(script);
    Step(40);
    EXPECT_EQ(unit->pos.x, 7);
    EXPECT_NEAR(unit->pos.y, 4, 0.1f);
    EXPECT_EQ(StepsToEnd(), 33);
    EXPECT_EQ(unit->pos, Vector2(7, 1));
    EXPECT_EQ(unit->slamCounter.Value, slams + 1);
}

// It starts in the middle of a step, at whose end those that run already go on.
TEST_F(TileScriptTest, WhatATriggerStartsWaitsAsLong) {
    auto& trigger = *game->GetEntityWithId<TriggerEntity>(5);
    // Starts the script through the trigger that the character falls into, and counts from the
    // step in which it fired. Each call begins a new run, which puts the character back up and
    // lets the trigger fire again. The search for that step ends at frame 1000 if the trigger is
    // never reached.
    const auto stepsOf = [&](GameScriptActionType type, Texts properties) {
        std::shared_ptr<GameScript> script = AddScript();
        Add(*script, type, properties);
        trigger.activationScriptId = script->id;
        Runs::Start(*game);
        while (trigger.CanActivate() && game->frame < 1000) Step();
        int steps = 0;
        for (; trigger.runningScriptCount > 0; ++steps) Step();
        return steps;
    };
    EXPECT_EQ(stepsOf(WAIT_FRAMES, {{"frames", "0"}}), 0);
    // A wait of one frame must not be used up by the end of the very step in which the trigger
    // fired. The counts are the same as for scripts that are started between two steps.
    EXPECT_EQ(stepsOf(WAIT_FRAMES, {{"frames", "1"}}), 1);
    EXPECT_EQ(stepsOf(WAIT_FRAMES, {{"frames", "3"}}), 3);
    EXPECT_EQ(stepsOf(MOVE, {{"target", "2"}}), 61);
}

TEST_F(TileScriptTest, ScaleRotateAndColorGoFromWhatIs) {
    unit->initialScale = {1, 3};
    // Each part is multiplied by the initial one: 2 * 1 and 0.5 * 3.
    EXPECT_EQ(StepsOf(SCALE, {{"scale", "2,0.5"}, {"valueType", "RELATIVE_TO_INITIAL"}}), 61);
    EXPECT_EQ(unit->scale, Vector2(2, 1.5f));
    StepsOf(SCALE, {{"duration", "0"}});
    EXPECT_EQ(unit->scale, Vector2(0, 0));
    Step(3);

    // Initial and present rotation differ, which tells the two bases apart: 10 + 90 = 100, where
    // the present one would give 130.
    unit->initialRotation = 10;
    unit->rotation = 40;
    StepsOf(ROTATE, {{"rotation", "90"}, {"valueType", "RELATIVE_TO_INITIAL"}});
    EXPECT_NEAR(unit->rotation, 100, 0.001f);

    // The colour is multiplied with what is there. 80 in hexadecimal is about half, so green goes
    // from 1 to 0.5 in the first round and to 0.25 in the second.
    for (float green : {0.5f, 0.25f}) {
        StepsOf(GameScriptActionType::COLOR, {{"target", "0,2"}, {"color", "#FF80FFFF"}});
        EXPECT_NEAR(unit->GetColor().g, green, 0.01f);
    }
}

// No step is taken between Start and the first checks, so whatever they find was done within the
// call.
TEST_F(TileScriptTest, InstantActionsActInTheStepOfTheirStart) {
    std::shared_ptr<GameScript> script = AddScript();
    Add(*script, SET_VULNERABLE, {{"enabled", "True"}});
    Add(*script, SET_DIRECTION, {{"direction", "-3"}});
    // Target 0 is the entity that runs the script. 99 and -1 belong to nobody and are passed over
    // without ending the script.
    Add(*script, DAMAGE, {{"target", "0,2,99,-1"}, {"amount", "4"}});
    // Names no target and still changes the gravity of the character, as the check below shows,
    // not that of the unit.
    Add(*script, SET_GRAVITY, {{"gravity", "0,5"}});
    Add(*script, SET_VELOCITY, {{"target", "4"}, {"velocity", "1,2"}});
    Add(*script, SET_CINEMATIC, {{"enabled", "True"}});
    Add(*script, SET_INPUT_ENABLED);
    Add(*script, PLAY_SOUND, {{"sound", "boom"}});
    Add(*script, PLAY_MUSIC);
    Add(*script, ACTIVATE);
    Add(*script, DEACTIVATE);
    // Text and camera would last 2 and 3 seconds. They aren't waited for, so the script is over at
    // once while both go on.
    Add(*script, SHOW_GAME_TEXT, {{"text", "hello"}, {"duration", "2"}}, false);
    Add(*script, PAN_CAMERA_TO_OBJECT, {{"object", "0"}, {"duration", "3"}}, false);
    Start(script);
    EXPECT_EQ(unit->runningScriptCount, 0);
    EXPECT_TRUE(unit->vulnerable);
    EXPECT_EQ(unit->direction, -1);
    EXPECT_EQ(unit->health, 6);
    const auto& character = *game->GetEntityWithId<CharacterEntity>(4);
    EXPECT_EQ(character.gravity, Vector2(0, 5));
    EXPECT_EQ(character.velocity, Vector2(1, 2));
    EXPECT_TRUE(game->cinematic && !game->inputEnabled);
    // Joined into one string: the sound boom, _none for music without a name, and the text hello.
    EXPECT_EQ(game->soundId + game->musicId + game->gameText, "boom_nonehello");
    EXPECT_EQ(game->gameTextDuration, 2);
    // The object 0 of the action has become the unit's own id.
    EXPECT_EQ(game->panCameraToEntityId, 1);
    EXPECT_EQ(game->panCameraDuration, 3);

    script = AddScript();
    Add(*script, CAMERA_FOLLOW_PLAYER);
    Add(*script, KILL);
    Add(*script, FINISH);
    Step(61);
    Start(script);
    EXPECT_EQ(game->panCameraToEntityId, 0);
    EXPECT_TRUE(unit->IsDead());
}

TEST_F(TileScriptTest, DrawsComeInTheirOrder) {
    // A copy of the generator foretells the draws. They must come in the order x, y, height,
    // duration, because another order would give other numbers to runs that are played again from
    // the same seed.
    SeededRandom random = game->random;
    float x = random.NextFloat() * 2, y = random.NextFloat() * 3;
    float height = random.NextFloat() * 5, duration = 1 + random.NextFloat();
    std::shared_ptr<GameScript> script = AddScript();
    Add(*script, JUMP, {{"target", "0,2"}, {"pos", "0,0,2,3"}, {"height", "0,5"}, {"duration", "1,2"}});
    Start(script);
    // Equal seeds mean that exactly these four numbers were drawn: one set for both targets, not
    // one for each.
    EXPECT_EQ(game->random.seed, random.seed);
    int steps = StepsToEnd();
    EXPECT_NEAR(float(steps), duration * 60, 1);
    EXPECT_EQ(unit->pos, Vector2(3, 1) + Vector2(x, y));
    EXPECT_EQ(other->pos, Vector2(5, 1) + Vector2(x, y));
    EXPECT_GT(height, 0);
    // A range of about a billion values at the low end of the integers. Drawing from it has to
    // come to an end.
    GameScriptIntValue extreme(INT32_MIN + 1, -(1 << 30));
    for (int n = 0; n < 100; ++n) extreme.GetValue(random);  // ends
}

// One pass of the inner script takes 30 steps and runs on both targets at once, so two passes take
// 60 and move each target by 2. The call of the outer script from itself and the call of an
// unknown one must add no step.
TEST_F(TileScriptTest, PassesWaitForTheSlowestTarget) {
    std::shared_ptr<GameScript> inner = AddScript(), outer = AddScript();
    Add(*inner, MOVE, {{"pos", "1,0"}, {"duration", "0.5"}});
    Add(*outer, RUN_SCRIPT, {{"target", "0,2"}, {"script", inner->id}, {"runCount", "2"}});
    Add(*outer, RUN_SCRIPT, {{"script", outer->id}});
    Add(*outer, RUN_SCRIPT, {{"script", "nothing"}});
    Start(outer);
    // The outer script and the inner one that it waits for both run on the unit.
    EXPECT_EQ(unit->runningScriptCount, 2);
    EXPECT_EQ(StepsToEnd(), 60);
    EXPECT_EQ(unit->pos, Vector2(5, 1));
    EXPECT_EQ(other->pos, Vector2(7, 1));
}

// The move covers 6 in 60 steps, so after 10 steps it has brought the unit from 3 to about 4.
// Stopping the scripts must also end this move, though it was started without waiting, so the unit
// stays where it is for the next 10 steps.
TEST_F(TileScriptTest, AScriptMayStopItself) {
    for (bool wait : {true, false}) {
        std::shared_ptr<GameScript> script = AddScript();
        Add(*script, MOVE, {{"pos", "6,0"}}, false);
        Add(*script, WAIT_FRAMES, {{"frames", "10"}});
        Add(*script, STOP_SCRIPTS, {}, wait);
        // Tells the two rounds apart. When the stop is waited for, this action must not be
        // reached: it would set True where False was set before the start. Otherwise it is reached
        // and sets False, and the wait after it keeps the last action from setting True.
        Add(*script, SET_VULNERABLE, {{"enabled", wait ? "True" : "False"}});
        Add(*script, WAIT_FRAMES);
        Add(*script, SET_VULNERABLE, {{"enabled", "True"}});
        unit->pos = {3, 1};
        unit->vulnerable = !wait;
        Start(script);
        Step(10);
        Vector2 place = unit->pos;
        EXPECT_NEAR(place.x, 4, 0.11f);
        Step(10);
        EXPECT_EQ(unit->pos, place);
        EXPECT_FALSE(unit->vulnerable);  // one that isn't waited for lets the script run on to its next wait
        EXPECT_EQ(unit->runningScriptCount, 0);
    }
    std::shared_ptr<GameScript> script = AddScript();
    // The unit dies by its own script, which must not leave a running script behind in the count.
    Add(*script, KILL, {}, false);
    Start(script);
    EXPECT_EQ(unit->runningScriptCount, 0);
}

// Loops without a pause, chains that lead back, scripts that breed: the step ends, and soon all is quiet.
TEST_F(TileScriptTest, NoScriptHoldsUpTheGame) {
    std::shared_ptr<GameScript> empty = AddScript(), a = AddScript(), b = AddScript(), loops = AddScript();
    // Loops over a script without actions take no time, so nothing in them would ever end the
    // step. Both loops have to be held up by a limit of the game, or the first Step would not
    // return.
    Add(*loops, RUN_SCRIPT, {{"script", empty->id}, {"runIndefinitely", "True"}}, false);
    Add(*loops, RUN_SCRIPT, {{"script", empty->id}, {"runCount", "2000000000"}}, false);
    Start(loops);
    Step(5);
    unit->StopScripts();

    // Each round goes back from b to a and multiplies: a starts b on two entities, and each of
    // those starts a on three, which makes six times as many in every round.
    Add(*a, RUN_SCRIPT, {{"script", b->id}, {"target", "2,3"}});
    Add(*b, RUN_SCRIPT, {{"script", a->id}, {"target", "1,2,3"}});
    Start(a);
    Step(5);
    for (Entity* entity : game->entities) entity->StopScripts();

    // Now each script starts the other endlessly and leaves a move of 1000 seconds behind, so the
    // running ones pile up instead of ending. The scripts are emptied first and used again.
    for (const auto& [from, to] : {std::pair(a, b), std::pair(b, a)}) {
        from->actions.clear();
        Add(*from, MOVE, {{"duration", "1000"}, {"pos", "3e38,3e38"}}, false);
        Add(*from, RUN_SCRIPT, {{"script", to->id}, {"target", "1,2,3"}, {"runIndefinitely", "True"}}, false);
    }
    Start(a);
    Step(20);
    // None is left after 20 steps, though the moves alone would last 1000 seconds. The frame count
    // shows that no step was dropped: 5 + 5 + 20 = 30.
    EXPECT_EQ(game->GetRunningScriptCount(), 0);
    EXPECT_TRUE(game->scripts->load.running.empty());
    EXPECT_EQ(game->frame, 30);

    // The next run begins with nothing of this one.
    Start(loops);
    // Two steps are few enough that scripts still run, so that ResetState has something to clear.
    // The work counted so far must go as well, or the next run would reach its limit sooner than
    // one from a fresh start.
    Step(2);
    EXPECT_FALSE(game->scripts->load.running.empty());
    game->ResetState(true);
    EXPECT_TRUE(game->scripts->load.running.empty());
    EXPECT_EQ(game->scripts->load.runningWork, 0);

    // Others go on.
    EXPECT_EQ(StepsOf(WAIT_FRAMES, {{"frames", "3"}}), 3);

    // With no time allowed the script is cut off somewhere in its 30 harmless actions, even though
    // none of them waits. The last action would show that it had got through.
    game->scripts->load.mostSeconds = 0;
    std::shared_ptr<GameScript> slow = AddScript();
    for (int n = 0; n < 30; ++n) Add(*slow, SET_DIRECTION);
    Add(*slow, SET_VULNERABLE, {{"enabled", "True"}});
    Start(slow);
    EXPECT_FALSE(unit->vulnerable);
}

}
