/*
 * Checks three helpers that keep things for later use: a pool of list rows in a scene, a pool of
 * plain objects, and a counter that averages recent values. The fixture builds a list with a
 * header and three rows, and its tests read back what the active rows show. A row that isn't
 * needed is hidden, not removed, so the number of items and the number of active ones are checked
 * apart.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/object/Runtime.h"
#include "engine/object/Scene.h"
#include "src/client/backend/CacheValue.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/core/Counter.h"
#include "src/shared/core/Pool.h"

namespace Brastel {

struct NumberRow : Component, IPoolItem<int> {
    int shown = 0, copied = 0;
    bool wasActive = false;
    void Initialize(const int& data) override {
        shown = data;
        // Notes whether the row was already visible when it got its data, which includes its
        // parents being active.
        wasActive = object->IsActiveInTree();
    }
};
DESCRIBE(NumberRow, copied)

class ItemPoolTest : public testing::Test {
protected:
    // The header has no NumberRow, so the pool must leave it alone and keep it in front of the
    // rows.
    ItemPoolTest() {
        Object::Make(*list, "header");
        for (int n = 0; n < 3; ++n) Object::Make(*list, "row")->Add<NumberRow>();
    }
    // The numbers that the list shows, in its own order.
    std::vector<int> Shown() {
        std::vector<int> shown;
        for (NumberRow* row : GetComponentsInDirectChildren<NumberRow>(*list)) {
            // Hidden rows remain children of the list, so they have to be left out here.
            if (row->object->IsActive()) shown.push_back(row->shown);
        }
        return shown;
    }

    // Must stay declared before the list, which is made from it while the members initialize.
    Runtime runtime;
    Object* list = runtime.AddScene("main").Add("list");
};

TEST_F(ItemPoolTest, ReusesCopiesAndHidesRows) {
    int bound = 0;
    // Runs after Initialize: wasActive begins as false and could not be true here otherwise.
    ItemPool<NumberRow, int> pool(*list, [&](NumberRow& row) {
        EXPECT_TRUE(row.wasActive);
        ++bound;
    });
    // Creating the pool already hides the rows it finds.
    EXPECT_THAT(Shown(), testing::ElementsAre());
    // The list has three rows, so two more have to be copied from them.
    pool.Set({1, 2, 3, 4, 5});
    EXPECT_THAT(Shown(), testing::ElementsAre(1, 2, 3, 4, 5));
    EXPECT_EQ(bound, 5);
    pool.Set({6, 7});
    EXPECT_THAT(Shown(), testing::ElementsAre(6, 7));
    // Two numbers are shown, but the other three rows are kept for later.
    EXPECT_EQ(pool.Items().size(), 5u);
    pool.AddRange({8});
    // Whichever row is used for 8, it has to be the last child, so that the order on screen is the
    // order of adding.
    EXPECT_EQ(list->Children().back()->Get<NumberRow>()->shown, 8);
    EXPECT_EQ(pool.GetActiveItems().size(), 3u);
    pool.Set({1, 2, 3}, true);
    EXPECT_THAT(Shown(), testing::ElementsAre(1, 2, 3));
    EXPECT_EQ(list->Children().front()->name, "header");
    pool.Reset();
    EXPECT_THAT(Shown(), testing::ElementsAre());
}

TEST_F(ItemPoolTest, WithoutRowsShowsNothing) {
    Object* empty = runtime.AddScene("other").Add("empty");
    ItemPool<NumberRow, int> pool(*empty);
    // There is neither a row nor a template to copy, so nothing is made, and Add answers with
    // null, which callers have to expect.
    pool.Set({1, 2});
    EXPECT_EQ(pool.Add(1), nullptr);
    EXPECT_TRUE(empty->Children().empty());

    std::unique_ptr<Object> holder = Object::MakeDetached();
    Object::Make(*holder, "row")->Add<NumberRow>();
    // The template takes over the detached holder, and rows can be made from it although the
    // parent has none of its own.
    ItemPool<NumberRow, int> withTemplate(*empty, std::make_shared<Template>("row", std::move(holder)));
    withTemplate.Set({1, 2});
    EXPECT_EQ(empty->Children().size(), 2u);
}

TEST(Pool, HandsOutTheLastOneThatCameBack) {
    // A type local to this test, so its pool starts out empty whatever other tests have freed.
    struct Thing {
        int value = 0;
    };
    std::unique_ptr<Thing> a = Pool::Get<Thing>(), b = Pool::Get<Thing>();
    a->value = 1;
    b->value = 2;
    Pool::Free(std::move(a));
    Pool::Free(std::move(b));
    // The last one freed comes out first, and its value is still 2: objects are not reset on their
    // way through the pool. Lists are different, as the end of this test shows.
    EXPECT_EQ(Pool::Get<Thing>()->value, 2);
    auto list = Pool::GetList<int>();
    list->push_back(1);
    Pool::Free(std::move(list));
    EXPECT_TRUE(Pool::GetList<int>()->empty());
}

TEST(Counter, AveragesItsWindow) {
    // A size of 0 means no window at all, so the average covers whatever was added.
    Counter counter(3), everything(0);
    for (float value : {1, 2, 3, 4}) {
        counter.Add(value);
        everything.Add(value);
    }
    // The 1 has left the window of three: (2 + 3 + 4) / 3 = 3. Without a window it is 10 / 4 =
    // 2.5.
    EXPECT_EQ(counter.GetAverage(), 3);
    EXPECT_EQ(everything.GetAverage(), 2.5f);
    // The smallest value is still 1, so these cover more than the window does.
    EXPECT_TRUE(counter.min == 1 && counter.max == 4 && counter.last == 4);
    counter.Reset();
    // With nothing added the average is 0, not a division by zero.
    EXPECT_EQ(counter.GetAverage(), 0);
}

}
