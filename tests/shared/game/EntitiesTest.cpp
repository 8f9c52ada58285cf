// What stands in a level besides the character.
#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/physics/PolygonCollider.h"
#include "src/shared/game/entities/CourseMarkers.h"
#include "src/shared/game/entities/Displays.h"
#include "src/shared/game/entities/Hazards.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/level/scripts/GameScriptActions.h"
#include "tests/shared/game/Course.h"

namespace Brastel {

// Builds small levels from rows of characters, one character a tile with the lowest row at y = 0,
// and checks what the tiles become. Properties belong to the character, so tiles with the same one
// share them. A test fetches its entities from the Course and drives them directly, by Activate or
// Damage, or by placing the character and running steps. Where snapshots matter, the state is
// saved, the course restarted and the state loaded, and the restart must have undone the effect
// for the load to prove anything.
TEST(Entities, TakeTheirFieldsFromTheirTiles) {
    Course course(
        {"AFOUItS ", "C       ", "########"},
        {{'A', {{"size", "4"}, {"rotation", "90"}}},
         {'F', {{"scaleX", "2"}, {"scaleY", "0"}}},
         {'O', {{"staticPos", "True"}}},
         {'U', {{"sprite", "skins#robot"}, {"tint", "1,0,0,1"}, {"physicsType", "KINEMATIC_SOLID"}}},
         {'I', {{"sprite", "shapes_decoration#star"}, {"flipX", "True"}, {"layer", "FOREGROUND"}}},
         {'t', {{"text", "Go!"}, {"fontSize", "3"}}}});
    auto& fan = course.Get<FanEntity>();
    EXPECT_EQ(fan.rotation, 90);
    EXPECT_EQ(fan.scaleTransform->LocalScale().y, 4);
    // The inverse of the flag's scale: 2 gives 0.5, and 0 gives 0 instead of a division by zero.
    EXPECT_EQ(course.Get<EndFlagEntity>().unscaleTransform->LocalScale(), Vector3(0.5f, 0, 1));
    EXPECT_TRUE(course.Get<SawEntity>().isStaticPos);
    auto& unit = course.Get<UnitEntity>();
    EXPECT_EQ(unit.spriteName, "robot");
    EXPECT_FALSE(unit.colliderRef->IsTrigger());
    EXPECT_TRUE(unit.colliderRef->Contains(unit.pos)) << "the outline of its picture";
    auto& image = course.Get<SpriteEntity>();
    EXPECT_EQ(image.spriteName, "star");
    EXPECT_TRUE(image.flipX);
    EXPECT_EQ(image.layer, EntityLayer::FOREGROUND);
    EXPECT_EQ(course.Get<TextEntity>().text, "Go!");
}

TEST(Entities, SwitchersPointAlongTheGround) {
    Course course({"S ", "C ", "##"}, {{'S', {{"rotation", "90"}}}});
    auto& switcher = course.Get<SwitcherEntity>();
    // Turned by 90 degrees the switcher points up, so moving sideways has no direction for it,
    // while up and down give 1 and -1.
    EXPECT_EQ(switcher.GetDirection({1, 0}), 0);
    EXPECT_EQ(switcher.GetDirection({0, 1}), 1);
    EXPECT_EQ(switcher.GetDirection({0, -1}), -1);
}

TEST(Entities, ButtonsOpenDoorsThatNeedThemAll) {
    // Ids: 1 and 2 the buttons, 3 the door, 4 a pad that can't be activated.
    Course course(
        {"uudB", "C   ", "####"}, {{'u', {{"linkedObjects", "1,3,4,99"}, {"activationScript", "unknown"}}},
                                   {'d', {{"activationCount", "2"}}}});
    auto& door = course.Get<DoorEntity>();
    auto buttons = course.game->GetEntitiesWithType<ButtonEntity>();
    // Button 2 activates button 1 through the link, and each of them passes one activation to the
    // door, which makes the two it needs. Button 1 also links to itself, which must not go round
    // forever. Id 99 and the unknown script belong to nothing and must not stop the rest of the
    // list.
    buttons[1]->Activate(nullptr);
    EXPECT_TRUE(buttons[0]->activated) << "linked as well, and linked to the door";
    EXPECT_TRUE(door.IsActivated());
    EXPECT_FALSE(door.colliderRef->IsEnabled());
    // One activation more than needed leaves the count at 2.
    door.Activate(nullptr);
    EXPECT_EQ(door.activationCount, 2);

    // Taken while the door is open, so that loading it after the restart has to open the door
    // again.
    std::unique_ptr<EntityState> open = door.MakeState();
    door.SaveState(*open);
    course.Restart();
    EXPECT_TRUE(door.colliderRef->IsEnabled());
    EXPECT_FALSE(buttons[0]->activated);
    door.LoadState(*open);
    door.SynchronizeTransform();
    EXPECT_FALSE(door.colliderRef->IsEnabled());
}

TEST(Entities, TriggersFireForWhoEnters) {
    // A limit of 0 means no limit: five visits are heard five times, but once with a limit of 1
    // and three times with 3.
    for (int32_t limit : {0, 1, 3}) {
        Course course({" T ", "C  ", "###"}, {{'T', {{"activationCount", std::to_string(limit)}}}});
        auto& trigger = course.Get<TriggerEntity>();
        int32_t heard = 0;
        course.character->OnActivate.Add(nullptr, [&](Entity&) { ++heard; });
        for (int n = 0; n < 5; ++n) {
            // One step inside the trigger's tile and one far away, so that each round is a new
            // entry and not a longer stay.
            course.character->pos = {1.5f, 2.5f};
            course.Run(1);
            course.character->pos = {30, 2.5f};
            course.Run(1);
        }
        EXPECT_EQ(heard, limit == 0 ? 5 : limit);
        // Deactivating makes the trigger usable again even when its limit was used up.
        trigger.Deactivate(nullptr);
        EXPECT_TRUE(trigger.CanActivate());
    }
}

TEST(Entities, TriggersThatSetOffThemselvesStopSometime) {
    Course course(
        {"T  ", "C  ", "###"}, {{'T', {{"activationCount", "0"}, {"activationScript", "loop"}}}},
        [](LevelData& level) {
            auto script = std::make_shared<GameScript>();
            auto again = std::make_shared<ActivateGameScriptAction>();
            // This target leads back to the trigger that runs the script. With no limit on its
            // activations, only a bound on the nesting can end the chain.
            again->SetProperty("target", "0");
            script->actions.push_back(again);
            level.scripts.Set("loop", script);
        });
    auto& trigger = course.Get<TriggerEntity>();
    // The single call has to return. The count shows that the script did set off the trigger
    // again, and the upper bound keeps the chain well short of exhausting the stack.
    trigger.Activate(nullptr);
    EXPECT_GT(trigger.activationCount, 1);
    EXPECT_LT(trigger.activationCount, 100);
}

TEST(Entities, TriggersMayWaitForAllPlayers) {
    Course course({" T ", "C C", "###"}, {{'T', {{"allPlayers", "True"}}}});
    auto characters = course.game->GetEntitiesWithType<CharacterEntity>();
    course.game->otherCharacters.push_back(characters[1]);
    auto& trigger = course.Get<TriggerEntity>();
    // Gravity moves a character during the steps, so place and speed are both set anew before each
    // check.
    auto enter = [&](CharacterEntity& character) {
        character.pos = {1.5f, 2.5f};
        character.velocity = {};
    };
    enter(*characters[0]);
    course.Run(2);
    EXPECT_EQ(trigger.activationCount, 0);
    // The first character is put back as well, since both have to be inside at the same time.
    enter(*characters[0]);
    enter(*characters[1]);
    course.Run(2);
    EXPECT_EQ(trigger.activationCount, 1);
}

TEST(Entities, HearOfTeamMatesInReplays) {
    Course course({"  u T P", "C      ", "#######"}, {{'T', {{"activationCount", "0"}}}});
    CharacterEntity& ghost = *course.character;
    // With its body not simulated, the ghost gets its contacts from SimulateCollisions alone,
    // which is why visit calls it after each step.
    ghost.partialSimulation = true;
    ghost.body->SetSimulated(false);
    auto visit = [&](float x) {
        ghost.pos = {x, 2.4f};
        ghost.InitializeTransform();
        for (int n = 0; n < 3; ++n) {
            course.game->Step(Game::FIXED_STEP, true);
            course.game->SimulateCollisions(ghost);
        }
    };
    visit(2.5f);
    EXPECT_TRUE(course.Get<ButtonEntity>().activated);
    visit(4.5f);
    // Between the trigger's tile, which ends at 5, and the pad's, which begins at 6. Without
    // leaving, the next visit would be the same stay and the count would remain 1.
    visit(5.8f);
    visit(4.5f);
    EXPECT_EQ(course.Get<TriggerEntity>().activationCount, 2);
    visit(6.5f);
    EXPECT_EQ(ghost.gravity, Vector2(0, 75)) << "once, however long it stays";
}

TEST(Entities, SawsTurnOnTheirArms) {
    Course course({"o  ", "C  ", "###"}, {{'o', {{"direction", "-1"}, {"radius", "3"}}}});
    auto& saw = course.Get<SawEntity>();
    float before = saw.rotation;
    course.Run(30);
    // Thirty steps turn the arm by -90 degrees, 3 a step. The remainder drops whole turns, so it
    // doesn't matter whether the angle is kept within 360.
    EXPECT_NEAR(std::remainder(saw.rotation - before + 90, 360.0f), 0, 0.01f);
    EXPECT_NEAR((saw.bodyGo->Position().XY() - saw.pos).Length(), 3, 1e-4f);
}

TEST(Entities, LeaveNothingBehind) {
    Course course({"oUuHAP ", "C      ", "#######"});
    course.Run(5);
    course.game->RemoveTileEntity({0, 2});
    // The saw in the first column is gone. The other five entities and the character remain, and
    // the ground has no children here.
    EXPECT_EQ(course.game->entityContainer->Children().size(), 6u);
    course.game->Shutdown();
    EXPECT_TRUE(course.game->entityContainer->Children().empty());
}

TEST(Entities, UnitsDieOnce) {
    Course course({"U  ", "C  ", "###"}, {{'U', {{"health", "25"}, {"staticColor", "True"}}}});
    auto& unit = course.Get<UnitEntity>();
    unit.Damage(10);
    unit.Damage(10);
    EXPECT_TRUE(unit.colliderRef->IsEnabled());
    // 25 - 10 - 10 leaves 5, so this blow goes beyond what is left and health has to stop at 0.
    unit.Damage(10);
    EXPECT_EQ(unit.health, 0);
    EXPECT_FALSE(unit.colliderRef->IsEnabled());

    std::unique_ptr<EntityState> dead = unit.MakeState();
    unit.SaveState(*dead);
    course.Restart();
    EXPECT_FALSE(unit.IsDead());
    // Set after the snapshot was taken: if the colour were part of it, loading would bring the
    // older one back.
    unit.SetColor(Color::Black());
    unit.LoadState(*dead);
    EXPECT_TRUE(unit.IsDead());
    EXPECT_EQ(unit.GetColor(), Color::Black()) << "left out of snapshots";
}

}
