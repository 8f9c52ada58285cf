/*
 * Checks the shared geometry helpers, the fixed-precision functions and the curve generator
 * against results worked out by hand. The cases sit mostly at borders: values already on a step,
 * points on an edge, parallel lines, empty polygons and ranges without width. Most tests compare
 * exactly and allow a tolerance where rounding enters. The last test compares raw bits, because
 * there even a difference in the last place matters.
 */
#include "src/shared/core/MathUtils.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <bit>
#include <cmath>

#include "engine/base/Error.h"
#include "engine/base/FixedMath.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/graphics/BezierPath.h"

namespace Brastel {

using namespace MathUtils;

TEST(MathUtils, TurnsAndSteps) {
    // Takes the short way round: from 350 to 10 is +20, half of that is 10, and 350 + 10 gives
    // 360. The result isn't brought back below a full turn.
    EXPECT_EQ(LerpAngleUnclamped(350, 10, 0.5f), 360);
    EXPECT_EQ(LerpAngleUnclamped(10, 350, 0.5f), 0);
    // A factor above 1 runs past the target: 0 + 2 * 90 = 180.
    EXPECT_EQ(LerpAngleUnclamped(0, 90, 2), 180);
    EXPECT_EQ(Step(7.9f, 2), 6);
    // Rounds toward zero: -7.9 / 2 is -3.95, cut to -3 and so -6, where rounding down would give
    // -8.
    EXPECT_EQ(Step(-7.9f, 2), -6);
    // Steps are counted from the lower limit, so they fall on 1, 3, 5 and so on. Counted from 0,
    // the result would be 4.
    EXPECT_EQ(Step(5, 2, 1, 10), 5);
    // 0.1f has no exact binary form, so a quotient can land just below a whole number. Cutting it
    // there would lose a whole step of 0.1, far more than the tolerance.
    for (int tenths = 0; tenths <= 600; ++tenths) {  // what lies on a step stays there
        EXPECT_NEAR(Step(float(tenths) / 10, 0.1f, 0, 60), float(tenths) / 10, 1e-4f);
    }
    EXPECT_EQ(ClampAngle(-90), 270);
    EXPECT_EQ(ClampAngle(720), 0);
    // A full turn backwards gives 360 while two turns forwards give 0, so callers can meet both
    // ends of the range.
    EXPECT_EQ(ClampAngle(-360), 360);
    EXPECT_EQ(ClampAngleBetweenValues(350, -45, 45), 350);
    // 200 is the same direction as -160, which lies below -45. The answer is that lower limit,
    // written as 315. An angle within the limits, such as 350 for -10, comes back as it was given.
    EXPECT_EQ(ClampAngleBetweenValues(200, -45, 45), 315);
    // Comparisons with NaN are false, so a clamp that returns its input when neither limit is
    // passed would hand NaN on. Here the lower limit comes out.
    EXPECT_EQ(Clamp(std::nan(""), 1.0, 2.0), 1);
    // A range without width would divide by zero, and 0 is the agreed answer.
    EXPECT_EQ(InverseLerp(3, 3, 7), 0);
}

TEST(MathUtils, KnowsInsideFromOutside) {
    const std::vector<Vector2> square{{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    // The upper and right edges belong to the square, the lower and left ones don't.
    EXPECT_TRUE(IsPointInPolygon({0.5f, 1}, square) && IsPointInPolygon({1, 0.5f}, square));
    EXPECT_FALSE(IsPointInPolygon({0.5f, 0}, square) || IsPointInPolygon({0, 0.5f}, square));
    EXPECT_FALSE(IsPointInPolygon({0, 0}, {}));
    const std::vector<Vector3> vertices{{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    const std::vector<int32_t> triangles{0, 1, 2, 0, 2, 3};
    // The point lies above the diagonal, so the second triangle holds it and the search has to go
    // past the first three indices.
    EXPECT_TRUE(IsPointInMesh2D({0.2f, 0.7f}, vertices, triangles));

    const Vector2 x{1, 0}, y{0, 1};
    // The point is exactly one extent away on both axes, so the border counts as inside.
    EXPECT_TRUE(IsPointInRect({2, 1}, {1, 0}, x, y, {1, 1}));
    EXPECT_FALSE(IsPointInRect({2.1f, 1}, {1, 0}, x, y, {1, 1}));
    // Inside, around, crossing without a corner inside, and apart.
    EXPECT_TRUE(CheckRectVSPolygon({0.5f, 0.5f}, x, y, {0.1f, 0.1f}, square));
    // From -4.5 to 5.5 the rectangle holds the whole square. None of its corners is in the
    // polygon, so the check must also look for the polygon's points in the rectangle.
    EXPECT_TRUE(CheckRectVSPolygon({0.5f, 0.5f}, x, y, {5, 5}, square));
    // Neither shape has a corner in the other here, and just the crossing edges give them away.
    EXPECT_TRUE(CheckRectVSMesh2D({0.5f, 0.5f}, x, y, {5, 0.1f}, vertices, triangles));
    EXPECT_FALSE(CheckRectVSMesh2D({3, 0.5f}, x, y, {1, 1}, vertices, triangles));
}

TEST(MathUtils, FindsWhereLinesMeet) {
    // Starts with a value that no case produces, so the checks below prove that the call wrote to
    // it, also when it finds nothing.
    Vector2 met{9, 9};
    // Segments that merely share an end point do meet.
    EXPECT_TRUE(IntersectSegments({0, 0}, {1, 1}, {1, 1}, {2, 0}, met));
    EXPECT_EQ(met, Vector2(1, 1));
    EXPECT_FALSE(IntersectSegments({0, 0}, {1, 1}, {3, 0}, {3, 9}, met));
    EXPECT_EQ(met, Vector2());
    // The same four points as above, but taken as endless lines: y = x reaches x = 3 at (3, 3),
    // beyond the first segment's end.
    EXPECT_TRUE(IntersectLines({0, 0}, {1, 1}, {3, 0}, {3, 9}, met));
    EXPECT_EQ(met, Vector2(3, 3));
    EXPECT_FALSE(IntersectLines({0, 0}, {1, 1}, {1, 0}, {2, 1}, met));
    EXPECT_EQ(FindNearestPointOnLine({0, 0}, {4, 0}, {3, 5}), Vector2(3, 0));
    // Two equal points give no direction to project on, so the point itself is the answer.
    EXPECT_EQ(FindNearestPointOnLine({2, 2}, {2, 2}, {3, 5}), Vector2(2, 2));

    std::vector<Vector2> clockwise{{0, 0}, {0, 1}, {1, 1}, {1, 0}}, turned = clockwise;
    // An empty polygon counts as clockwise.
    EXPECT_TRUE(IsClockwise(clockwise) && IsClockwise({}));
    EnsureCounterClockwise(turned);
    EXPECT_FALSE(IsClockwise(turned));
    EnsureClockwise(turned);
    EXPECT_EQ(turned, clockwise);
}

TEST(MathUtils, MakesVectorsAndCurves) {
    Vector2 v{1, 2};
    EXPECT_EQ(Rotate90(v, 90), Vector2(-2, 1));
    // Quarter turns can be done by swapping and negating coordinates, which leaves them exact. An
    // angle of 45 has no such form and is refused instead of rounded.
    EXPECT_THROW(Rotated90(v, 45), ArgumentError);
    EXPECT_NEAR(Rotated({1, 0}, 90).y, 1, 1e-6);
    EXPECT_EQ(ToExactString(Vector3(0.5f, -2, 1e8f)), "(0.5, -2, 1E+08)");
    std::vector<Vector2> points;
    // Four segments need five points. The middle one, at t = 0.5, is 0.375 * (0, 1) + 0.375 * (1,
    // 1) + 0.125 * (1, 0) = (0.5, 0.75).
    BezierPath::CalculateBezierCurve({0, 0}, {0, 1}, {1, 1}, {1, 0}, 4, points);
    EXPECT_EQ(points.size(), 5u);
    EXPECT_TRUE(
        points.front() == Vector2(0, 0) && points[2] == Vector2(0.5f, 0.75f) &&
        points.back() == Vector2(1, 0));
    EXPECT_EQ(GenerateRandomPolygon({}, 1, 0, 0, 5).size(), 5u);
    for (Vector2 point : GenerateRandomPolygon({}, 1, 0, 0, 5)) EXPECT_NEAR(point.Length(), 1, 1e-5);
}

// Replays stand on these bits: whatever machine, compiler or build type runs this, they are the same.
TEST(FixedMath, GivesTheSameBitsEverywhere) {
    struct Case {
        float (*function)(float);
        float argument;
        uint32_t bits;
    };
    using namespace FixedMath;
    // The arguments include large and negative ones: 1e6 is about 159155 turns, so the way an
    // angle is brought into range shows in the bits too.
    for (const Case& c : std::initializer_list<Case>{
             {Sin, 1, 0x3F576AA4},
             {Sin, -100.5f, 0x3CFD9FC2},
             {Sin, 1e6f, 0xBEB33259},
             {Cos, 0.7853982f, 0x3F3504F3},
             {Cos, 3, 0xBF7D7026},
             {Tan, 1.5f, 0x41619F6B},
             {Asin, 0.3f, 0x3E9C00AD},
             {Acos, -0.9f, 0x402C323B},
             {Atan, 7, 0x3FB6E62C},
             {Exp2, -3.3f, 0x3DCFEFC6},
             {Log, 0.01f, 0xC0935D8E}}) {
        // Comparing bits also tells 0 from -0, which a comparison of floats would not. The
        // argument is printed to show which row failed.
        EXPECT_EQ(std::bit_cast<uint32_t>(c.function(c.argument)), c.bits) << c.argument;
    }
    EXPECT_EQ(std::bit_cast<uint32_t>(Atan2(-1, -2)), 0xC02B6374u);
    EXPECT_EQ(std::bit_cast<uint32_t>(Pow(1.7f, 3.1f)), 0x40A5C89Cu);
}

}
