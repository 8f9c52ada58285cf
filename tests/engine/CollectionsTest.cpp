/*
 * Checks that the ordered map and set keep entries in the order of arrival, through replacing,
 * removing and adding again. The map is also driven through thousands of random steps side by side
 * with a std::map, which serves as the model of what it should hold. That model knows nothing of
 * arrival, so order is checked in the small examples alone.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "engine/data/OrderedMap.h"
#include "engine/data/OrderedSet.h"

namespace Brastel {

TEST(OrderedMap, KeepsTheOrderOfArrival) {
    OrderedMap<std::string, int> map{{"b", 1}, {"a", 2}, {"c", 3}};
    // A new value for a known key leaves it in its place, while "a", removed and added again, goes
    // to the end: b4, c3, a5.
    map.Set("b", 4);
    EXPECT_TRUE(map.Remove("a"));
    EXPECT_FALSE(map.Remove("a"));
    map["a"] = 5;
    // Add refuses a key that is there and leaves its value at 3.
    EXPECT_FALSE(map.Add("c", 9));
    std::string said;
    for (auto& [key, value] : map) said += key + std::to_string(value);
    EXPECT_EQ(said, "b4c3a5");
    EXPECT_EQ(map.GetOr("x", 7), 7);
    EXPECT_THROW(map.At("x"), MissingValueError);
    EXPECT_EQ(map, (OrderedMap<std::string, int>{{"b", 4}, {"c", 3}, {"a", 5}}));
}

TEST(OrderedMap, BehavesLikeAnyMapWhateverHappens) {
    // A fixed seed gives the same steps in each run, so a failure can be repeated.
    std::mt19937 random(1);
    OrderedMap<int, int> map;
    std::map<int, int> model;
    for (int n = 0; n < 20000; ++n) {
        // 300 keys in 20000 steps are met again and again. As multiples of 64 they share their six
        // lowest bits, which is hard on a hash table that goes by those.
        int key = int(random() % 300) * 64;
        switch (random() % 4) {
            case 0:
                EXPECT_EQ(map.Remove(key), model.erase(key) == 1);
                break;
            case 1:
                map[key] += n;
                model[key] += n;
                break;
            case 2:
                EXPECT_EQ(map.Has(key), model.contains(key));
                break;
            case 3:
                map.Set(key, n);
                model[key] = n;
                break;
        }
    }
    std::map<int, int> read;
    for (auto& [key, value] : map) {
        read[key] = value;
        // Takes away the entry the walk stands on; the walk must still meet each of the others
        // once. 128 goes, 64 stays.
        if (key % 128 == 0) map.Remove(key);  // allowed during a walk
    }
    EXPECT_EQ(read, model);
    EXPECT_EQ(map.Count(), std::ranges::count_if(model, [](auto& entry) { return entry.first % 128 != 0; }));
}

TEST(OrderedSet, KeepsTheOrderOfArrival) {
    // The second "b" adds nothing. Removed and added again, "b" comes after "a".
    OrderedSet<std::string> set{"b", "a", "b"};
    set.Remove("b");
    set.Add("b");
    EXPECT_THAT(std::vector<std::string>(set.begin(), set.end()), testing::ElementsAre("a", "b"));
    EXPECT_TRUE(set.Has("a") && !set.Has("c"));
}

}
