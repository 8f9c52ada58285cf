/*
 * Drives a character over item places in a small course and checks which requests the item
 * controller opens, and what the inventory holds once a test has ended or answered them. The
 * fixture gives the test's requests and the data controller a scene of their own and fills the
 * inventory before the items prefab is instantiated. A test then picks the event with Initialize,
 * moves the character and looks at the open requests. The last test needs no course: it calls
 * TakePartInEvents on the shared session.
 */
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/object/Scene.h"
#include "src/client/session/DataController.h"
#include "src/client/session/economy/CollectionEvents.h"
#include "src/features/match/items/EventItemController.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/players/UserInventory.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/shared/game/Course.h"

namespace Brastel {

class EventItemsTest : public testing::Test {
protected:
    EventItemsTest() {
        Object& managers = *course.runtime.AddScene("managers").Add();
        requests = managers.Add<RequestsInTest>();
        inventory = managers.Add<DataController>()->UserInventory;
        inventory->pirateEvent.emplace();
        inventory->christmasEvent.emplace();
        // The number in a tag is the index in this list. Biscuit 1 is found already, 2 is still to
        // be found, 7 lies beyond the three entries, and "x" is no number.
        inventory->christmasEvent->foundBiscuits = {false, true, false};
        controller = Content::Current()
                         .Get<Template>("prefabs/events/items")
                         ->Instantiate(*course.game->object)
                         ->Get<EventItemController>();
    }
    // Sets the character down without any walking, so nothing between two places is touched. The
    // frame is a hundredth of a second, which keeps waiting times from running on by much.
    void MoveTo(Vector2 place) {
        course.character->pos = place;
        controller->Check(course.character);
        course.runtime.RunFrame(0.01);
    }
    int ItemCount() const { return int(controller->object->Children().size()); }

    // The place of the event's own item, then triggers for biscuits 2, 1, 7 and none.
    Course course{
        {".  T  T  T  T", "C            ", "#############"},
        {{'.', {{"tag", "itemSpawn"}}}},
        [](LevelData& level) {
            // The columns are those of the T's in the top row. Rows count from the bottom, so the
            // first of the three strings is y 2, and the middle of column 3 is (3.5, 2.5).
            const std::pair<int, const char*> tags[] = {{3, "2"}, {6, "1"}, {9, "7"}, {12, "x"}};
            for (const auto& [x, number] : tags) {
                level.objectTiles.At({x, 2})->properties.Set("tag", std::string("itemSpawn_") + number);
            }
        }};
    RequestsInTest* requests;
    std::shared_ptr<UserInventory> inventory;
    EventItemController* controller;
};

TEST_F(EventItemsTest, AreCountedOnceTheServerSaysSo) {
    controller->Initialize(EventType::PIRATE, *course.game);
    // A second call for the same event must leave one item, not two.
    controller->Initialize(EventType::PIRATE, *course.game);
    ASSERT_EQ(ItemCount(), 1);
    // The item is in the middle of its cell, at x 0.5: 1.5 is exactly one unit off, and 1.4 is 0.9
    // off.
    MoveTo({1.5f, 2.5f});
    EXPECT_EQ(requests->Asked(), "") << "a unit away is too far";
    MoveTo({1.4f, 2.5f});
    // Standing right on an item that has been taken must not open a second request.
    MoveTo({0.5f, 2.5f});
    ASSERT_EQ(requests->open.size(), 1u);
    EXPECT_EQ(requests->Asked(), "eventPirate/addKey");

    // One frame of a second after the failure nothing is open yet, so the retry has to wait; five
    // more such frames must bring it.
    requests->End(RequestResult::CONNECTION_ERROR);
    course.runtime.RunFrame(1);
    EXPECT_TRUE(requests->open.empty());
    for (int n = 0; n < 5; ++n) course.runtime.RunFrame(1);
    ASSERT_EQ(requests->open.size(), 1u) << "it is asked again";
    EXPECT_EQ(inventory->pirateEvent->keys, 0);
    requests->Answer();
    course.runtime.RunFrame(0.01);
    EXPECT_EQ(inventory->pirateEvent->keys, 1);
}

TEST_F(EventItemsTest, BiscuitsAreFoundOnceInTheEvent) {
    controller->Initialize(EventType::CHRISTMAS, *course.game);
    EXPECT_EQ(ItemCount(), 3) << "a candy cane, and the biscuits that the event has";
    MoveTo({6.5f, 2.5f});
    EXPECT_EQ(requests->Asked(), "") << "found in an earlier race";
    MoveTo({3.5f, 2.5f});
    EXPECT_EQ(requests->Asked(), R"(eventChristmas/addBiscuit {"index":2})");
    requests->Answer();
    course.runtime.RunFrame(0.01);
    EXPECT_EQ(inventory->christmasEvent->biscuits, 1);
    EXPECT_TRUE(inventory->christmasEvent->foundBiscuits[2]);

    // What is still asked for when the level goes is dropped.
    MoveTo({0.5f, 2.5f});
    // The candy cane's request is still open here. Its answer comes after the reset and must not
    // add to the inventory, nor may a retry follow.
    controller->ResetState();
    requests->Answer();
    for (int n = 0; n < 5; ++n) course.runtime.RunFrame(1);
    EXPECT_EQ(inventory->christmasEvent->candyCanes, 0);
    EXPECT_EQ(ItemCount(), 0);
}

TEST_F(EventItemsTest, EverybodyTakesPartInTheEventThatRuns) {
    auto event = std::make_shared<ChristmasEvent>();
    event->id = "this year";
    event->type = EventType::CHRISTMAS;
    event->startDate = DateTime::Now() - TimeSpan::FromDays(1);
    event->endDate = DateTime::Now() + TimeSpan::FromDays(1);
    Session().Events = {event};
    // An id that differs from the running event's is what makes the game ask. A refusal leaves it
    // as it is, so the next call asks again; once the answer has set it, the third call asks
    // nothing.
    inventory->christmasEvent->id = "last year";

    TakePartInEvents();
    EXPECT_EQ(requests->Asked(), R"(eventChristmas/initializeEvent {"eventId":"this year"})");
    requests->Refuse("EVENT_INACTIVE");
    EXPECT_EQ(inventory->christmasEvent->id, "last year");
    TakePartInEvents();
    ASSERT_EQ(requests->open.size(), 1u) << "the next menu tries again";
    requests->Answer({{"event", Json::Record({{"id", "this year"}, {"candyCanes", 0}})}});
    EXPECT_EQ(inventory->christmasEvent->id, "this year");
    TakePartInEvents();
    EXPECT_TRUE(requests->open.empty());
}

}
