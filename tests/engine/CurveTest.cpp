/*
 * Checks the values of curves between and beyond their keys, and which texts are read as a curve.
 */
#include "engine/data/Curve.h"

#include <gtest/gtest.h>

namespace Brastel {

TEST(CurveTest, GoesThroughItsKeysAndOnAsItIsTold) {
    Curve line;
    for (float t : {0.0f, 0.25f, 0.7f, 1.0f}) EXPECT_FLOAT_EQ(line.At(t), t);
    EXPECT_EQ(line.At(-3), 0);
    EXPECT_EQ(line.At(3), 1);

    Curve arch;
    // A key is a time and a value, with two slopes if wanted. These make the parabola 4t(1 - t):
    // 0.75 at 0.25 and 0.36 at 0.9.
    ASSERT_TRUE(ParseField("0 0 4 4, 0.5 1 0 0, 1 0 -4 -4", arch));
    EXPECT_FLOAT_EQ(arch.At(0.5f), 1);
    EXPECT_FLOAT_EQ(arch.At(0.25f), 0.75f);
    EXPECT_FLOAT_EQ(arch.At(0.9f), 0.36f);

    // The word before the keys rules the time before them, the word after them the time after.
    // With keys at 1 and 3, REPEAT takes 0.5 to 2.5, and SWING mirrors 3.5 at 3, also to 2.5: both
    // give 1.5. A single key has no length to repeat and gives its value everywhere.
    struct {
        const char* text;
        float time, value;
    } cases[] = {{"REPEAT, 1 0, 3 2, SWING", 0.5f, 1.5f}, {"REPEAT, 1 0, 3 2, SWING", 3.5f, 1.5f},
                 {"REPEAT, 1 0, 3 2, SWING", 5.5f, 0.5f}, {"0 0, 1 1, REPEAT", 7.25f, 0.25f},
                 {"SWING, 0 0, 1 1", -0.25f, 0.25f},      {"2 7, REPEAT", 100, 7}};
    for (const auto& one : cases) {
        Curve curve;
        ASSERT_TRUE(ParseField(one.text, curve)) << one.text;
        EXPECT_FLOAT_EQ(curve.At(one.time), one.value) << one.text << " at " << one.time;
    }
    // Refused are too few or too many numbers, times that run backwards, and words that aren't
    // known.
    for (const char* text : {"", "0", "0 0 1", "1 0, 0 0", "0 0, x 1", "LOOP, 0 0"}) {
        Curve curve;
        EXPECT_FALSE(ParseField(text, curve)) << text;
    }
}

}
