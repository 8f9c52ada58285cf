// The game around its entities: the clock of a run, what scripts start on, broken levels, and questions about
// what lies where.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/files/Picture.h"
#include "src/shared/core/Pool.h"
#include "src/shared/game/objects/RavuLayerRef.h"
#include "src/shared/game/scripts/RavuScriptInstance.h"
#include "src/shared/graphics/GameTextures.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

using enum RavuPrefabPropertyId;
using testing::ElementsAre;
using testing::IsEmpty;
using Value = RavuPropertyValue;
using Trigger = RavuScriptActivationType;

// Builds small levels in memory, plays them in fixed steps and compares the state of the game with
// what was expected. Put and AddScript write into the shared level, Load hands that level to the
// runtime and starts a run, and Run moves it on while setting the jump button. Objects and scripts
// therefore have to be in the level before Load, and steps or questions about the game come after
// it. Starts then reads back how often a script was set off.
class GameTest : public testing::Test {
protected:
    // Enters the object in the level and lists its id in the layer, so it loads as a top-level
    // object. The reference stays good because the level shares ownership. A test that wants a
    // child takes the id off the layer again and names it in a group's childrenIds.
    RavuObjectData& Put(
        std::string_view name, Vector2 position, PhysicsType physics = PhysicsType::NONE, size_t layer = 0) {
        auto data = std::make_shared<RavuObjectData>();
        data->id = nextId++;
        data->prefabId = Runs::FindPrefab(name).id;
        data->pos = position;
        data->scale = {1, 1};
        data->layerId = level->layers[layer]->id;
        data->properties.Set(PHYSICS_TYPE, Value::Int(int32_t(physics)));
        level->objects.Set(data->id, data);
        level->layers[layer]->objectIds.push_back(data->id);
        return *data;
    }
    // A script without actions; how often it started is what tests look at.
    RavuScript& AddScript(Trigger type, std::initializer_list<RavuValuePtr> values = {}) {
        auto script = std::make_shared<RavuScript>();
        // Ids follow the number of scripts already there, so they stay unique as long as no script
        // is taken out of the level.
        script->id = int32_t(level->ravuScripts.Count()) + 1;
        auto activation = Create(type);
        size_t n = 0;
        // Values fill the slots from the front; slots that are not given keep what Create put
        // there.
        for (const RavuValuePtr& value : values) activation->values[n++] = value;
        script->activations.push_back(activation);
        level->ravuScripts.Set(script->id, script);
        return *script;
    }
    Game& Load() {
        game = &Runs::Load(runtime, level);
        Runs::Start(*game);
        return *game;
    }
    // The button is set before each step, so a call without the second argument lets it go.
    void Run(int steps, bool jump = false) {
        for (int n = 0; n < steps; ++n) {
            game->inputState.jump = jump;
            game->Step(Game::FIXED_STEP, false);
        }
    }
    // The count belongs to the instance in the running game, not to the script in the level, hence
    // the lookup by id.
    int Starts(const RavuScript& script) const { return game->scripts->all.At(script.id)->activationCount; }

    Runtime runtime;
    std::shared_ptr<LevelData> level = LevelData::NewRavuLevel();
    // Lower ids are left to the level itself: one test asks the loaded game for object 2 without
    // ever having put it.
    int32_t nextId = 3;
    // Null until a test loads a level. The game lives in a scene of the runtime and is not owned
    // here.
    Game* game = nullptr;
};

// End cuts short whichever phase is on: called in the countdown it leads to playing, called while
// playing it leads to the ending.
TEST_F(GameTest, ARunCountsDownPlaysAndEnds) {
    Load();
    Run(60);
    EXPECT_EQ(game->logicState, GameLogicState::STARTING);
    game->End();
    Run(1);
    EXPECT_EQ(game->logicState, GameLogicState::PLAYING);
    // The step that switches to playing adds no time yet; the clock moves with the one after it.
    EXPECT_EQ(game->time, 0);
    Run(1);
    EXPECT_FLOAT_EQ(float(game->time), Game::FIXED_STEP);

    game->SetSound("boom");
    // A sound id stays readable for four steps and is cleared by the fifth, so what reads it has a
    // few steps to notice.
    Run(4);
    EXPECT_EQ(game->soundId, "boom");
    Run(1);
    EXPECT_EQ(game->soundId, "");

    game->End();
    // The ending takes 24 steps: after 23 it must still be going on.
    Run(23);
    EXPECT_EQ(game->logicState, GameLogicState::ENDING);
    Run(1);
    EXPECT_EQ(game->logicState, GameLogicState::ENDED);
}

TEST_F(GameTest, TheButtonKeepsItsEdgesUntilTheNextPress) {
    Load();
    game->inputState.direction = -1;
    Run(1, true);
    EXPECT_TRUE(game->inputDown && game->inputHeld && !game->inputReleased);
    // Run touches only the jump button, so the direction set here stays until a test changes it.
    // It goes back to 0 together with the release, and heldSide must still tell the side of the
    // press.
    game->inputState.direction = 0;
    Run(1);
    EXPECT_TRUE(game->inputDown && !game->inputHeld && game->inputReleased);
    EXPECT_EQ(game->heldSide, -1) << "scripts ask on which side it was let go";
    Run(1);
    EXPECT_TRUE(game->inputDown && !game->inputReleased);
    // Two steps, because the first is a new press and raises the edge again; only the second,
    // which merely holds the button, clears it.
    Run(2, true);
    EXPECT_FALSE(game->inputDown);
}

// Counts starts per trigger over 91 steps, then restarts the run twice to tell the two level start
// triggers apart.
TEST_F(GameTest, ScriptsStartOnTime) {
    RavuScript& start = AddScript(Trigger::LEVEL_START);
    RavuScript& once = AddScript(Trigger::LEVEL_START_ONCE);
    RavuScript& interval = AddScript(Trigger::EVERY_INTERVAL, {RavuValue::Float(0.5f)});
    // An interval of 0 means no start at all, not one in each step.
    RavuScript& never = AddScript(Trigger::EVERY_INTERVAL, {RavuValue::Float(0)});
    RavuScript& countdown = AddScript(Trigger::LEVEL_COUNTDOWN_END);
    RavuScript& limited = AddScript(Trigger::EVERY_FRAME);
    // With two activations for the same trigger, both fire in the first step before the limit of 1
    // is looked at again. That gives 2 starts, and the 90 steps after it add none.
    limited.activations.push_back(Create(Trigger::EVERY_FRAME));
    limited.maxActivationCount = 1;
    RavuScript& refused = AddScript(Trigger::EVERY_FRAME);
    refused.condition = RavuValue::Bool(false);

    Load();
    EXPECT_EQ(Starts(start), 1);
    EXPECT_EQ(Starts(once), 1);
    // Half a second is not over after 30 steps but is after 31. The countdown is still running
    // then, so intervals do not wait for play to begin.
    Run(30);
    EXPECT_EQ(Starts(interval), 0);
    Run(1);
    EXPECT_EQ(Starts(interval), 1);
    Run(60);
    EXPECT_EQ(Starts(never), 0);
    EXPECT_EQ(Starts(countdown), 1);
    EXPECT_EQ(Starts(limited), 2) << "the limit is looked at once a step";
    EXPECT_EQ(Starts(refused), 0);

    // A plain restart sets the counts back. LEVEL_START fires again and shows 1, while
    // LEVEL_START_ONCE is already spent and shows 0. Only ShutdownPartial before the start makes
    // it fire anew.
    Runs::Start(*game);
    EXPECT_EQ(Starts(start), 1);
    EXPECT_EQ(Starts(once), 0);
    game->ShutdownPartial();
    Runs::Start(*game);
    EXPECT_EQ(Starts(once), 1);
}

// Ground that is pushed and falls has a weight, and lands on ground that stays.
TEST_F(GameTest, DynamicGroundFallsAndLands) {
    // One closed outline of four corners around the object's own position; half is the distance
    // from the centre to a side.
    const auto square = [](float half) {
        const std::vector<Vector2> outline{{-half, -half}, {half, -half}, {half, half}, {-half, half}};
        return std::make_shared<VectorListsPtr::element_type>(1, outline);
    };
    // This ground reaches from x 18 to 22 and its top lies at -5 + 2 = -3. A piece with half size
    // 0.5 must come to rest with its centre at -3 + 0.5 = -2.5.
    Put("Terrain", {20, -5}, PhysicsType::STATIC).properties.Set(PATHS, Value::VectorLists(square(2)));
    RavuObjectData& falling = Put("Terrain", {20, 5}, PhysicsType::DYNAMIC);
    falling.properties.Set(PATHS, Value::VectorLists(square(0.5f)));
    // Beside the first piece, not above it: the two cover x 19.5 to 20.5 and 21 to 22, so neither
    // lands on the other.
    RavuObjectData& group = Put("Group", {21.5f, 5}, PhysicsType::DYNAMIC);
    RavuObjectData& part = Put("Terrain", {0, 0}, PhysicsType::STATIC);
    part.properties.Set(PATHS, Value::VectorLists(square(0.5f)));
    // The part must load only through its group. Its position then counts from the group, and its
    // own STATIC does not hold up the falling group.
    level->layers[0]->objectIds.pop_back();
    group.childrenIds = {part.id};
    Load();
    Run(300);
    EXPECT_NEAR(game->GetRavuObject(falling.id)->transform->Position().y, -2.5f, 0.1f);
    EXPECT_NEAR(game->GetRavuObject(part.id)->transform->Position().y, -2.5f, 0.1f);
}

TEST_F(GameTest, ScriptsHearOfContactsFromEitherSide) {
    // The crate starts above the zone and falls through it, which gives one enter and one exit.
    // Only the crate carries the detector.
    RavuObjectData& crate = Put("Square", {0.5f, 12}, PhysicsType::DYNAMIC);
    RavuObjectData& zone = Put("Square", {0.5f, 9}, PhysicsType::TRIGGER);
    crate.properties.Set(COLLISION_DETECTOR, Value::Bool(true));
    auto only = [](const RavuObjectData& object) { return RavuValue::ObjectSet({object.id}); };
    // The two scripts name the pair in opposite order, so both orders have to match whichever
    // object has the detector.
    RavuScript& enter = AddScript(Trigger::COLLISION_ENTER, {only(zone), only(crate)});
    RavuScript& exit = AddScript(Trigger::COLLISION_EXIT, {only(crate), only(zone)});
    // Zone against zone never happens; a match on one side alone must not start the script.
    RavuScript& other = AddScript(Trigger::COLLISION_ENTER, {only(zone), only(zone)});
    Load();
    std::vector<int32_t> heard;
    game->OnActivateRavuScript.Add(
        game, [&](RavuScriptInstance& instance) { heard.push_back(instance.context.collidedObjectRef->id); });
    Run(120);
    EXPECT_EQ(Starts(enter), 1);
    EXPECT_EQ(Starts(exit), 1);
    EXPECT_EQ(Starts(other), 0);
    // The context names the object that matched the second value: the crate on entering, the zone
    // on leaving.
    EXPECT_THAT(heard, ElementsAre(crate.id, zone.id));
}

TEST_F(GameTest, ScriptsHearOfThePadThatIsTouchedInAMovingGroup) {
    RavuObjectData& group = Put("Group", {0, 0}, PhysicsType::KINEMATIC);
    RavuObjectData& checkpoint = Put("Checkpoint", {0, 0});
    level->layers[0]->objectIds.pop_back();
    group.childrenIds = {checkpoint.id};
    // The second value names the checkpoint, not the group that moves it, so a contact reported
    // for the group would not start this script.
    RavuScript& touched = AddScript(
        Trigger::COLLISION_ENTER,
        {Create(RavuValueType::OBJECT_ANY_OBJECT), RavuValue::ObjectSet({checkpoint.id})});
    Load();
    // The character is set down on the checkpoint at the origin by hand instead of having to run
    // there.
    game->GetEntityWithType<CharacterEntity>()->pos = {};
    game->SyncronizeTransforms();
    Run(2);
    EXPECT_EQ(Starts(touched), 1);
}

TEST_F(GameTest, ScriptsHearOfIncidentsAndPointers) {
    RavuObjectData& door = Put("Point", {5, 5});
    RavuScript& death = AddScript(Trigger::OBJECT_DEATH, {RavuValue::ObjectSet({door.id})});
    RavuScript& slingshot =
        AddScript(Trigger::PLAYER_SLINGSHOT_END, {Create(RavuValueType::OBJECT_ANY_OBJECT)});
    RavuScript& either = AddScript(Trigger::POINTER_DOWN, {RavuValue::Int(0)});
    RavuScript& second = AddScript(Trigger::POINTER_DOWN, {RavuValue::Int(2)});
    Load();
    game->AddIncident({GameIncidentType::OBJECT_DEATH, game->GetRavuObject(door.id)});
    game->AddIncident({GameIncidentType::PLAYER_SLINGSHOT_END, game->GetRavuObject(2)});
    // Both pointers go down in the same step. Value 0 hears of either and starts twice, value 2
    // hears of the second pointer only and starts once.
    game->inputState.touch.state = game->inputState.secondaryTouch.state = GameInputTouchState::DOWN;
    Run(1);
    // Without the reset the next step would see the pointers down again.
    game->inputState.Reset();
    Run(1);
    EXPECT_EQ(Starts(death), 1);
    EXPECT_EQ(Starts(slingshot), 1);
    EXPECT_EQ(Starts(either), 2);
    EXPECT_EQ(Starts(second), 1);

    // No object has the id 77, yet the script starts: an unknown object does not stop an
    // activation.
    game->ActivateScript(either.id, 77);
    game->ActivateScript(12345, 0);  // from another player whose level is not ours
    EXPECT_EQ(Starts(either), 3);
}

TEST_F(GameTest, BrokenLevelsPlayWithoutWhatIsBroken) {
    RavuObjectData& outer = Put("Group", {0, 0});
    RavuObjectData& inner = Put("Square", {3, 3});
    level->layers[0]->objectIds.pop_back();
    // A child named twice, the group as its own child, and an id that nothing has.
    outer.childrenIds = {inner.id, inner.id, outer.id, 999};
    RavuObjectData& unknown = Put("Square", {0, 0});
    unknown.prefabId = 31337;
    RavuObjectData& last = Put("Square", {9, 9});
    // Put has listed it already, so the layer now names the same object twice.
    level->layers[0]->objectIds.push_back(last.id);
    RavuObjectData& far = Put("Square", {9, 9});
    // Changed after Put, so the level still files the object under its old id while the data
    // claims the highest one.
    far.id = INT32_MAX;
    far.pos = {NAN, INFINITY};
    level->terrainTiles.Set({0, 0}, GenericTileData(std::string("no such tile")));

    // Done by hand instead of by Load, because the answer of Initialize is under test: false says
    // that something was left out, not that the level can't be played.
    Object& root = runtime.AddScene("run").Root();
    game = Content::Current().Get<Template>("prefabs/game")->Instantiate(root)->Get<Game>();
    EXPECT_FALSE(game->Initialize(level));
    EXPECT_TRUE(game->GetRavuObject(inner.id) && game->GetRavuObject(last.id));
    EXPECT_FALSE(game->GetRavuObject(unknown.id));
    EXPECT_LT(game->cameraBounds.max.y, 100) << "nothing far out moves the kill zone";
    ASSERT_TRUE(game->SpawnCharacter());
    Runs::Start(*game);
    Run(100);
    game->Shutdown();
    EXPECT_TRUE(game->entities.empty() && game->ravuObjects.IsEmpty());
    // After Shutdown the same game must take a new level, and a sound one gives true.
    EXPECT_TRUE(game->Initialize(LevelData::NewLevel()));
}

TEST_F(GameTest, ObjectsLieInTheOrderOfTheirLoading) {
    RavuObjectData& group = Put("Group", {0, 0});
    RavuObjectData& child = Put("Square", {0, 0});
    level->layers[0]->objectIds.pop_back();
    group.childrenIds = {child.id};
    RavuObjectData& next = Put("Square", {0, 0});
    RavuObjectData& front = Put("Square", {0, 0}, PhysicsType::NONE, 1);
    Load();
    // Places are counted within a layer. The child comes right after its group with 2, although
    // the layer does not list it, and next follows with 3. In layer 1 the count begins again at 0.
    auto depth = [&](const RavuObjectData& object) {
        return game->GetRavuObject(object.id)->transform->Position().z;
    };
    EXPECT_EQ(depth(group), 0);
    EXPECT_EQ(depth(child), Game::GetZPos(2));
    EXPECT_EQ(depth(next), Game::GetZPos(3));
    EXPECT_EQ(depth(front), Game::GetZPos(0));
    // A group draws nothing of its own but lists the renderers of its child.
    EXPECT_EQ(
        game->GetRavuObject(group.id)->renderers.size(), game->GetRavuObject(child.id)->renderers.size());
    // The four objects took 3 to 6, which leaves nextId at 7. The character got 7, so the next
    // free id is 8.
    EXPECT_EQ(game->GetNextRavuObjectId(), nextId + 1) << "the character took one";
}

TEST_F(GameTest, PickingFindsWhatIsSeenInFront) {
    RavuObjectData& back = Put("Square", {20, 20});
    RavuObjectData& front = Put("Square", {20.5f, 20});
    RavuObjectData& circle = Put("Circle", {30, 20}, PhysicsType::NONE, 1);
    Load();
    // 0 stands for nothing found, as ids handed out by Put begin at 3.
    auto at = [&](Vector2 point) {
        RavuObjectRef* found = game->PointQuery(point, 0, 0);
        return found ? found->id : 0;
    };
    // The squares cover x 19.5 to 20.5 and 20 to 21. At 20.2 both are hit and the one put later
    // wins; 19.7 lies in the first alone.
    EXPECT_EQ(at({20.2f, 20}), front.id);
    EXPECT_EQ(at({19.7f, 20}), back.id);
    EXPECT_EQ(at({30, 20}), circle.id);
    // The point is about 0.64 from the centre, outside the radius of 0.5 but still inside the
    // square around the circle.
    EXPECT_EQ(at({30.45f, 20.45f}), 0) << "a corner beside the circle";

    auto in = [&](Vector2 center, Vector2 extents, const std::vector<int32_t>* only = nullptr) {
        std::vector<int32_t> ids;
        for (const QueryResult& found : game->BoxQuery(center, extents, 0, 0, only)) {
            ids.push_back(found.objectRef->id);
        }
        return ids;
    };
    std::vector<int32_t> circles{circle.prefabId};
    // Results come from back to front, with the second layer last.
    EXPECT_THAT(in({25, 20}, {10, 1}), ElementsAre(back.id, front.id, circle.id));
    EXPECT_THAT(in({25, 20}, {10, 1}, &circles), ElementsAre(circle.id));
    // Set in the level after loading: queries look at the lock when they are asked, so no reload
    // is needed.
    level->layers[0]->locked = true;
    EXPECT_THAT(in({25, 20}, {10, 1}), ElementsAre(circle.id));
    EXPECT_EQ(at({20, 20}), 0);
}

TEST_F(GameTest, TheRunnerMayBeRemovedAfterAScriptMovedIt) {
    Load();
    RavuObjectRef& runner = *game->startObjects.front();
    // A pending update and a tag both refer to the runner, so removing it has to cope with more
    // than the list of entities.
    game->MarkRavuObjectUpdated(runner, RavuObjectUpdate::ALL);
    game->UpdateObjectTag(runner, "hero", "");
    EXPECT_EQ(game->GetRavuObjectWithTag("hero"), &runner);
    game->ShutdownPartial();
    game->ResetState(false);
    EXPECT_THAT(game->entities, IsEmpty());
    EXPECT_EQ(game->GetRavuObject(runner.id), nullptr);
}

TEST_F(GameTest, PatternsOfStrangersDontFillTheMemory) {
    auto pattern = std::make_shared<RavuPattern>(), later = std::make_shared<RavuPattern>();
    // One colour makes a tiny file, but decoded each picture takes 2048 * 2048 * 4 bytes, about
    // 16.8 million, and a hundred of them about 1.7 billion. What counts is the decoded size.
    pattern->textureDatas.assign(100, EncodePng(Picture{2048, 2048, Bytes(2048 * 2048 * 4)}));
    later->textureDatas = {EncodePng(Picture{1, 1, Bytes(4)})};
    level->patterns = {pattern, later};
    Load();
    EXPECT_LT(game->GetRavuPatternTextures(pattern->id).size(), 20);
    // Even a single pixel is refused once the room is used up, and the default stands in.
    EXPECT_EQ(game->GetRavuPatternTextures(later->id), GetDefaultPatternTextures(0));
    // Its author makes room.
    game->DeleteRavuPatternTextures(pattern->id);
    // Asking again is enough once there is room; the level is not loaded anew.
    EXPECT_NE(game->GetRavuPatternTextures(later->id), GetDefaultPatternTextures(0));
}

TEST_F(GameTest, PatternsOfStrangersNeverLeaveAShapeWithoutTexture) {
    auto pattern = std::make_shared<RavuPattern>();
    // Three bytes that are no picture. Like an unknown id, they lead to the default textures and
    // not to an empty list.
    pattern->textureDatas = {Bytes{1, 2, 3}};
    level->patterns.push_back(pattern);
    Load();
    EXPECT_EQ(game->GetRavuPatternTextures(pattern->id), GetDefaultPatternTextures(0));
    EXPECT_EQ(game->GetRavuPatternTextures(-5), GetDefaultPatternTextures(0));
}

TEST_F(GameTest, AnEmptyLevelHasBoundsAndAKillZone) {
    // Replaces the level from NewRavuLevel, so this has to come before Load.
    level = std::make_shared<LevelData>();
    Load();
    EXPECT_EQ(game->cameraBounds.min.XY(), Vector2(-1, -20));
    EXPECT_EQ(game->cameraBounds.max.XY(), Vector2(1, 30));
    // The zone is 5 high around -22.5, from -25 to -20, so its top meets the lower bound. Its
    // width of 102 is the 2 of the bounds and 50 more on either side.
    EXPECT_EQ(game->killZoneTransform->Position().XY(), Vector2(0, -22.5f));
    EXPECT_EQ(game->killZoneTransform->LocalScale().XY(), Vector2(102, 5));
}

}
