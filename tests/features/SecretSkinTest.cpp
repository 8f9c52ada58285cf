/*
 * Checks which secret stage the settings lead to and how its portal takes over a running match.
 * The fixture is itself the SecretSkinRace that the controller works with: it hands over the
 * player and two friends, and notes disabled input and level changes in fields that the tests read
 * back. A test initializes the controller, moves characters to the item spawn and lets the time
 * run.
 */
#include "src/features/match/items/SecretSkinEventController.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/physics/Body.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/ServerConstants.h"
#include "tests/shared/game/Course.h"

namespace Brastel {

TEST(SecretSkin, SettingsBeyondTheServersStagesStartNothing) {
    ServerConstants constants;
    constants.secretSkinLevelIds = {"a", "b"};
    constants.secretSkinLevelVersions = {1, 2};
    constants.secretSkinRequiredPlayers = {3};
    // Index 1 has an id and a version but no number of required players, so only index 0 is
    // covered by all three lists.
    for (int32_t index : {-1, 0, 1, 9}) {
        GameSettings settings;
        settings.secretSkinCurrentIndex = index;
        EXPECT_EQ(SecretSkinStage::Find(settings, constants).has_value(), index == 0) << index;
    }
}

class SecretSkinTest : public testing::Test, public SecretSkinRace {
protected:
    // The player and two friends, of whom one is dead.
    SecretSkinTest() {
        friends = course.game->GetEntitiesWithType<CharacterEntity>();
        friends.erase(friends.begin());
        friends[1]->Die();
        Object* made =
            Content::Current().Get<Template>("prefabs/events/secret_skin")->Instantiate(*course.game->object);
        controller = made->Get<SecretSkinEventController>();
    }

    CharacterEntity* Character() const override { return course.character; }
    std::vector<Ghost> Ghosts() const override { return {{friends[0], true}, {friends[1], true}}; }
    void DisableInput() override { isInputDisabled = true; }
    void ChangeLevel(const SecretSkinStage& stage) override { changes.push_back(stage.levelId); }

    void RunSeconds(float seconds) {
        // Game and runtime advance together by a sixtieth of a second: 3 seconds are 180 rounds.
        for (int n = 0; n < int(seconds * 60); ++n) {
            course.Run(1);
            course.runtime.RunFrame(1 / 60.0);
        }
    }

    // The dot is in column 6 of the third row from below, so its middle is {6.5, 2.5}, where the
    // tests put the player.
    Course course{{"      . ", "CCC     ", "########"}, {{'.', {{"tag", "itemSpawn"}}}}};
    std::vector<CharacterEntity*> friends;
    SecretSkinEventController* controller;
    bool isInputDisabled = false;
    std::vector<std::string> changes;
};

TEST_F(SecretSkinTest, TakesTheMatchOnOnceAllWhoLiveAreInside) {
    controller->Initialize({0, "secret", 1, 3}, true, *course.game, *this);
    CharacterEntity& character = *course.character;
    character.pos = {6.5f, 2.5f};
    RunSeconds(3);
    EXPECT_TRUE(isInputDisabled);
    EXPECT_EQ(character.object->LocalScale().x, 0);
    EXPECT_FALSE(character.body->IsSimulated());
    EXPECT_TRUE(changes.empty());
    // Until now this living friend was outside, which held the change back. The dead one is not
    // waited for.
    friends[0]->pos = {6, 2.5f};
    RunSeconds(4);
    EXPECT_EQ(changes, std::vector<std::string>{"secret"});

    controller->ResetState();
    course.Restart();
    EXPECT_TRUE(character.body->IsSimulated());
    EXPECT_EQ(character.object->LocalScale().x, 1);
}

TEST_F(SecretSkinTest, StaysClosedForOthers) {
    controller->Initialize({0, "secret", 1, 3}, false, *course.game, *this);
    course.character->pos = {6.5f, 2.5f};
    RunSeconds(1);
    EXPECT_FALSE(isInputDisabled);
    EXPECT_EQ(controller->object->Children().size(), 1u) << "the closed portal";
}

}
