/*
 * Pins down the random generator on which replays depend: the same seed has to give the same
 * numbers on each platform. It compares fixed values, then counts the draws by letting a second
 * generator with the same seed take the raw steps. The seeds of both must stay equal, as one draw
 * more or less would shift everything drawn later.
 */
#include "src/shared/core/SeededRandom.h"

#include <gtest/gtest.h>

#include <vector>

namespace Brastel {

// The generator is the published one with 48 bits of state; these values come from its description.
TEST(SeededRandom, GivesTheValuesThatReplaysStandOn) {
    SeededRandom random(0);
    EXPECT_EQ(random.seed, 0x5DEECE66D);
    EXPECT_EQ(random.NextInt(), -1155484576);
    EXPECT_EQ(random.NextInt(), -723955400);
    // A negative seed is cut to 48 bits before it is mixed.
    EXPECT_EQ(SeededRandom(-1).seed, 0xFFFFFFFFFFFF ^ 0x5DEECE66D);

    SeededRandom dice(42);
    std::vector<int32_t> drawn;
    for (int n = 0; n < 8; ++n) drawn.push_back(dice.NextInt(10));
    EXPECT_EQ(drawn, (std::vector<int32_t>{0, 3, 8, 4, 0, 5, 5, 8}));
    EXPECT_EQ(SeededRandom(42).NextFloat() * 0x1p24f, 12206493.0f);
}

TEST(SeededRandom, DrawsAsOftenAsItShould) {
    // A bound just above half the range refuses nearly every second draw.
    constexpr int32_t BOUND = (1 << 30) + 1;
    SeededRandom random(7), counted(7);
    for (int n = 0; n < 100; ++n) {
        int32_t value = random.NextInt(BOUND);
        int32_t drawn;
        do {
            drawn = counted.Next(31);
        } while (drawn >= BOUND);
        ASSERT_EQ(value, drawn);
        ASSERT_EQ(random.seed, counted.seed);
    }
}

TEST(SeededRandom, EndsForEveryBound) {
    for (int32_t bound : {1, 0, -1, -2, -7, -1000, -(1 << 30), -(1 << 30) - 1, -INT32_MAX}) {
        SeededRandom random(3), once(3);
        once.Next(31);
        // For these bounds one draw has to do, and the sign of the bound is ignored.
        int32_t value = random.NextInt(bound);
        EXPECT_TRUE(value >= 0 && value < std::max<int64_t>(std::abs(int64_t(bound)), 1)) << bound;
        EXPECT_EQ(random.seed, once.seed) << bound;
    }
    EXPECT_LE(SeededRandom(3).NextInt(INT32_MIN), 0);
}

}
