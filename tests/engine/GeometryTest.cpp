/*
 * Checks triangulation, polygon clipping, cutting into convex pieces and outlines of grid cells.
 * Where more than one result would be right, the tests measure instead of comparing: pieces must
 * add up to the expected area, turn the right way and stay below a count. AreaOf and Circle supply
 * the measure and the shapes, and the three nested rings below serve several tests. Direction
 * matters throughout: counter-clockwise rings count as positive area, clockwise ones as negative,
 * so that holes subtract themselves in a sum.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/base/FixedMath.h"
#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/geometry/CellShape.h"
#include "engine/geometry/ClipperUtils.h"
#include "engine/geometry/ConvexShape.h"
#include "engine/geometry/Triangulator.h"
#include "tests/SourceFolder.h"

namespace Brastel {

namespace {

using Indices = std::vector<int32_t>;

// Adds half the cross product of each edge's ends, the last corner joining the first. SQUARE gives
// 100 and HOLE, which runs the other way, -36. An empty path gives 0.
float AreaOf(std::span<const Vector2> path) {
    float area = 0;
    for (size_t n = 0; n < path.size(); ++n) area += Cross(path[n], path[(n + 1) % path.size()]) / 2;
    return area;
}

// Corners run counter-clockwise from angle 0. The result is a polygon within the circle, so tests
// compare with its AreaOf and not with pi times the squared radius.
Path Circle(int corners, float radius, Vector2 center = {}) {
    Path path;
    for (int n = 0; n < corners; ++n) {
        float angle = 2 * FixedMath::PI * static_cast<float>(n) / static_cast<float>(corners);
        path.push_back(center + Vector2{FixedMath::Cos(angle), FixedMath::Sin(angle)} * radius);
    }
    return path;
}

// SQUARE and ISLAND turn counter-clockwise and HOLE clockwise. Nested in each other they cover 100
// - 36 + 4 = 68.
const Path SQUARE{{0, 0}, {10, 0}, {10, 10}, {0, 10}};
const Path HOLE{{2, 2}, {2, 8}, {8, 8}, {8, 2}};
const Path ISLAND{{4, 4}, {6, 4}, {6, 6}, {4, 6}};

}

TEST(TriangulatorTest, KnownTriangles) {
    EXPECT_EQ(Triangulator::Triangulate({}, {}, 2), Indices());
    EXPECT_EQ(
        Triangulator::Triangulate(std::vector<float>{10, 0, 0, 50, 60, 60, 70, 10}, {}, 2),
        (Indices{1, 0, 3, 3, 2, 1}));
    // The same four corners with a third number each. A dimension of 3 only widens the stride, so
    // the triangles stay the same.
    EXPECT_EQ(
        Triangulator::Triangulate(std::vector<float>{10, 0, 0, 0, 50, 0, 60, 60, 0, 70, 10, 0}, {}, 3),
        (Indices{1, 0, 3, 3, 2, 1}));
    auto flat = Triangulator::Flatten({{{0, 0}, {4, 0}, {4, 4}}, {{1, 1}, {2, 1}, {2, 2}}});
    EXPECT_EQ(flat.vertices, (std::vector<float>{0, 0, 4, 0, 4, 4, 1, 1, 2, 1, 2, 2}));
    // Holes are given by the vertex they start at, not by the position in the coordinates: 3, not
    // 6.
    EXPECT_EQ(flat.holes, Indices{3});
    EXPECT_EQ(flat.dimension, 2);
}

TEST(TriangulatorTest, CoversPolygonsWithHolesCounterClockwise) {
    // A gear with holes, small enough for the plain search and large enough for the hashed one.
    for (int teeth : {3, 40, 400}) {
        PathsD paths(1);
        Path outline = Circle(teeth * 2, 10);
        // Every other corner moves in from radius 10 to 8, which makes the teeth. The holes reach
        // no further than 2.5 from the centre, well inside.
        for (size_t n = 0; n < outline.size(); n += 2) outline[n] = outline[n] * 0.8f;
        paths[0] = ClipperUtils::ToPath(outline);
        for (Vector2 center : {Vector2{0, 0}, {2, 0}, {0, 2}, {-2, 0.5f}}) {
            paths.push_back(ClipperUtils::ToPath(Circle(teeth, 0.5f, center)));
        }
        FlatPolygon polygon = ClipperUtils::Flatten(paths);
        Indices triangles = Triangulator::Triangulate(polygon.coordinates, polygon.holeIndices, 2);
        EXPECT_LT(Triangulator::Deviation(polygon.coordinates, polygon.holeIndices, 2, triangles), 1e-4f)
            << teeth;
        auto at = [&](int32_t n) {
            return Vector2{polygon.coordinates[n * 2], polygon.coordinates[n * 2 + 1]};
        };
        for (size_t n = 0; n < triangles.size(); n += 3) {
            // A negative product would be a clockwise triangle. Zero is allowed for corners that
            // lie on one line.
            EXPECT_GE(
                Cross(at(triangles[n + 1]) - at(triangles[n]), at(triangles[n + 2]) - at(triangles[n])), 0);
        }
    }
    // A hole of one point becomes a corner.
    Indices triangles =
        Triangulator::Triangulate(std::vector<float>{0, 0, 4, 0, 4, 4, 0, 4, 2, 1}, Indices{4}, 2);
    // Four triangles around the inner point. Two would mean that the point was ignored, and a
    // point inside the square can't be surrounded by fewer than three.
    EXPECT_EQ(triangles.size(), 12u);
    EXPECT_GE(std::ranges::count(triangles, 4), 3);
}

// Outlines that are hard to cut up, and how many triangles each takes.
TEST(TriangulatorTest, SolvesTheFixtures) {
    const std::string folder = SourceFolder() + "/tests/fixtures/triangulator/";
    const Json expected = Json::Parse(Files::ReadText(folder + "expected.json"));
    for (const auto& [name, count] : FromJson<OrderedMap<std::string, int>>(expected["triangles"])) {
        std::vector<std::vector<std::vector<float>>> rings;
        FromJson(Json::Parse(Files::ReadText(folder + name + ".json")), rings);
        const auto flat = Triangulator::Flatten(rings);
        const Indices triangles = Triangulator::Triangulate(flat.vertices, flat.holes, flat.dimension);
        EXPECT_EQ(int(triangles.size()) / 3, count) << name;
        // Only some fixtures have an entry of their own for the deviation they may show; the
        // others must stay within 1e-4.
        const Json* error = expected["errors"].Find(name);
        EXPECT_LE(
            Triangulator::Deviation(flat.vertices, flat.holes, flat.dimension, triangles),
            error ? error->ToDouble() : 1e-4)
            << name;
    }
    // Edges that run back over each other must not keep it busy for ever.
    const std::vector<float> folded{1, 2, 2, 2, 1, 2, 1, 1, 1, 2, 4, 1, 5, 1, 3, 2, 4, 2, 4, 1};
    // Ten points, of which the last five are a hole. The result isn't looked at: the test passes
    // by coming back.
    Triangulator::Triangulate(folded, Indices{5}, 2);
}

TEST(ClipperUtilsTest, TreesFlattenWithTheirOwnHoles) {
    std::vector<std::string> log;
    // The listener writes into a local list, so it is taken off again at the end of the test.
    Log::SetListener([&](LogLevel, std::string_view line) { log.emplace_back(line); });
    PolyTreeD tree = ClipperUtils::Union(ClipperUtils::ToPaths({SQUARE, HOLE, ISLAND}));
    ClipperUtils::ShowPolyTreeStructure(tree);
    EXPECT_EQ(
        log, (std::vector<std::string>{"Polytree Root", "  Outer (1)", "    Hole (1)", "      Outer "}));

    // A polygon owns only the holes directly inside it. The island within the hole becomes a
    // second polygon without holes, and the square's hole starts after its 4 corners.
    std::vector<FlatPolygon> flat = ClipperUtils::Flatten(tree);
    ASSERT_EQ(flat.size(), 2u);
    EXPECT_EQ(flat[0].holeIndices, Indices{4});
    EXPECT_EQ(flat[1].holeIndices, Indices());
    std::vector<Paths> nested = ClipperUtils::FlattenToPaths(tree);
    ASSERT_EQ(nested.size(), 2u);
    EXPECT_EQ(AreaOf(nested[0][0]), 100);
    EXPECT_EQ(AreaOf(nested[0][1]), -36);
    EXPECT_EQ(AreaOf(nested[1][0]), 4);

    // Emptied so that the count below covers just the two refused unions. A coordinate that isn't
    // a number or is far too large yields an empty tree and a line in the log.
    log.clear();
    constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();
    EXPECT_TRUE(
        ClipperUtils::Union(ClipperUtils::ToPaths({{{0, 0}, {NOT_A_NUMBER, 0}, {0, 1}}})).children.empty());
    EXPECT_TRUE(
        ClipperUtils::Union(ClipperUtils::ToPaths({{{0, 0}, {1e30f, 0}, {0, 1e30f}}})).children.empty());
    EXPECT_EQ(log.size(), 2u);
    Log::SetListener({});
}

TEST(ConvexShapeTest, PiecesAreConvexSmallAndCoverTheShape) {
    Path star = Circle(10, 5);
    // Every other corner goes from radius 5 to 2, giving five points with inward corners between
    // them.
    for (size_t n = 0; n < star.size(); n += 2) star[n] = star[n] * 0.4f;
    Path backwards(star.rbegin(), star.rend());
    Path bow{{0, 0}, {4, 4}, {4, 0}, {0, 4}};  // crosses itself
    struct Case {
        Paths paths;
        float area;
        int mostPieces;
    };
    // The reversed star expects the same positive area, so a lone outline's direction doesn't
    // matter. The bow's own signed area is 0, but its two halves of 4 must both count. Two equal
    // squares cancel out, and a single point has no area. For the 30 corners, 5 pieces are the
    // minimum: they take 28 triangles, and a piece of 8 corners holds 6.
    for (const Case& c :
         {Case{{SQUARE}, 100, 1}, Case{{Circle(30, 5)}, AreaOf(Circle(30, 5)), 5},
          Case{{star}, AreaOf(star), 6}, Case{{backwards}, AreaOf(star), 6}, Case{{bow}, 8, 2},
          Case{{SQUARE, HOLE, ISLAND}, 68, 5}, Case{{SQUARE, SQUARE}, 0, 0}, Case{{{{1, 1}}}, 0, 0}}) {
        ConvexShape shape = ConvexShape::Cut(c.paths);
        EXPECT_LE(shape.PieceCount(), c.mostPieces);
        float area = 0, outlineArea = 0;
        for (int piece = 0; piece < shape.PieceCount(); ++piece) {
            std::span<const Vector2> corners = shape.Piece(piece);
            EXPECT_LE(corners.size(), 8u);
            for (size_t n = 0; n < corners.size(); ++n) {
                Vector2 p = corners[n], q = corners[(n + 1) % corners.size()],
                        r = corners[(n + 2) % corners.size()];
                // Strictly positive at each corner: the piece is convex and counter-clockwise, and
                // no three corners in a row lie on one line.
                EXPECT_GT(Cross(q - p, r - q), 0);
            }
            area += AreaOf(corners);
        }
        // Outlines of holes count negative, so this sum must meet the same area as the pieces.
        for (const Path& outline : shape.Outlines()) outlineArea += AreaOf(outline);
        EXPECT_NEAR(area, c.area, 1e-3f);
        EXPECT_NEAR(outlineArea, c.area, 1e-3f);
    }
}

// Rings stay closed, however thin they are.
TEST(ConvexShapeTest, CornersThatNobodySeesAreLeftOut) {
    struct Case {
        float hole;
        int mostPieces;
    };
    // The rings are 1 and 0.03 wide. The second is thinner than the 0.1 handed to Cut, so leaving
    // out corners by that measure alone could push one circle through the other.
    for (const Case& c : {Case{4, 30}, Case{4.97f, 100}}) {
        SCOPED_TRACE(c.hole);
        const ConvexShape shape = ConvexShape::Cut({Circle(100, 5), Circle(100, c.hole)}, 0.1f);
        EXPECT_LE(shape.PieceCount(), c.mostPieces);
        float area = 0, outlineArea = 0;
        for (int piece = 0; piece < shape.PieceCount(); ++piece) area += AreaOf(shape.Piece(piece));
        for (const Path& outline : shape.Outlines()) outlineArea += AreaOf(outline);
        ASSERT_EQ(shape.Outlines().size(), 2u);
        EXPECT_NEAR(area, outlineArea, 1e-3f) << "they cross";
        EXPECT_NEAR(area, AreaOf(Circle(100, 5)) - AreaOf(Circle(100, c.hole)), 5);
        // The thin ring covers only about 0.94, so the tolerance of 5 above would accept an empty
        // shape. This line rules that out.
        EXPECT_GT(area, 0.3f);
    }
}

TEST(CellShapeTest, NeighboursGrowTogether) {
    // ##.#
    // #.##   with a hole that opens only at a corner, and a block that touches only at one
    // ###.#
    std::vector<Vector2Int> cells;
    // Row 0 comes first here, while the drawing above has it at the bottom. The rows hold 4, 3 and
    // 3 cells, hence the area of 10, to which the repeated cell must add nothing.
    std::vector<std::string> rows{"###.#", "#.##", "##.#"};
    for (int y = 0; y < 3; ++y) {
        for (int x = 0; x < static_cast<int>(rows[y].size()); ++x) {
            if (rows[y][x] == '#') cells.push_back({x, y});
        }
    }
    cells.push_back(cells.front());  // twice
    float area = 0, covered = 0;
    for (const Path& outline : CellShape::Outlines(cells)) {
        area += AreaOf(outline);
        for (size_t n = 0; n < outline.size(); ++n) {
            Vector2 p = outline[n], q = outline[(n + 1) % outline.size()],
                    r = outline[(n + 2) % outline.size()];
            EXPECT_NE(Cross(q - p, r - q), 0);  // corners only
        }
    }
    // Rectangles that overlapped would sum to more than 10, ones that left a gap to less.
    for (const Rect& r : CellShape::Rectangles(cells)) covered += r.width * r.height;
    EXPECT_EQ(area, 10);
    EXPECT_EQ(covered, 10);

    std::vector<Vector2Int> floor;
    // Fills x from -10 to 39 and y from -2 to 1. A cell reaches one unit beyond its coordinates,
    // so the outline ends at 40 and 2.
    for (int n = 0; n < 200; ++n) floor.push_back({n % 50 - 10, n / 50 - 2});
    EXPECT_EQ(CellShape::Outlines(floor), (Paths{{{-10, -2}, {40, -2}, {40, 2}, {-10, 2}}}));
    EXPECT_EQ(CellShape::Rectangles(floor), (std::vector<Rect>{{-10, -2, 50, 4}}));
}

}
