/*
 * Checks the outlines and meshes of the level's figures against each other and against areas
 * worked out by hand. Signed areas do most of the work: one helper sums them along a path, another
 * over the triangles of a mesh, so a gap, an overlap or a triangle turned round shows as a
 * difference. A table takes the simple figures through the same checks, and the later tests look
 * at single points, extreme arguments, rounded corners and free paths with a border.
 */
#include "src/shared/graphics/GameMeshCreator.h"

#include <gtest/gtest.h>

#include <functional>
#include <numeric>

#include "engine/base/Error.h"
#include "engine/base/FixedMath.h"
#include "engine/draw/Mesh.h"

namespace Brastel {

namespace {

using Creator = GameMeshCreator;

// Half the sum of the cross products of neighbouring points, positive when the path runs
// counterclockwise. The remainder closes the path: for (0,0), (1,0), (1,1), (0,1) the products are
// 0, 1, 1 and 0, which gives 1.
float AreaOf(const Path& path) {
    float area = 0;
    for (size_t n = 0; n < path.size(); ++n) area += Cross(path[n], path[(n + 1) % path.size()]) / 2;
    return area;
}

struct MeshArea {
    float sum = 0;
    bool isOneWay = true;  // all triangles run the same way
};

// Triangles that run opposite ways cancel out in the sum, so it tells the covered area only
// together with isOneWay.
MeshArea AreaOf(const Mesh& mesh) {
    MeshArea area;
    float leastArea = 0, mostArea = 0;
    for (size_t n = 0; n < mesh.Triangles().size(); n += 3) {
        auto at = [&](size_t k) { return mesh.Vertices()[mesh.Triangles()[n + k]].XY(); };
        float triangle = Cross(at(1) - at(0), at(2) - at(0)) / 2;
        area.sum += triangle;
        leastArea = std::min(leastArea, triangle);
        mostArea = std::max(mostArea, triangle);
    }
    // One of the two extremes has to be zero but for rounding. A mesh without triangles counts as
    // one way.
    area.isOneWay = leastArea > -1e-6f || mostArea < 1e-6f;
    return area;
}

Path PathOf(const std::function<void(Path&)>& create) {
    Path path;
    create(path);
    return path;
}

void ExpectNear(Vector2 a, Vector2 b) {
    EXPECT_NEAR(a.x, b.x, 1e-5f);
    EXPECT_NEAR(a.y, b.y, 1e-5f);
}

}

// Every figure with its number of points, its area (0: only compared with the mesh) and the counts of its
// mesh.
TEST(GameMeshCreatorTest, OutlinesAndMeshesCoverTheSame) {
    // Moved, stretched to double width and turned by a quarter, so every area in the table is
    // doubled in the result.
    const ShapePlacement placement{{3, -1}, {2, 1}, 90};
    const ShapeTexture plain;
    const Color color = Color::White();
    struct Case {
        const char* name;
        size_t points;
        float area;
        size_t vertices, triangles;
        std::function<void(const ShapePlacement&, Path&)> outline;
        std::function<void(const ShapePlacement&, Mesh&)> mesh;
    };
    // Round figures repeat their first point: a circle of 16 parts has 17 points, and its mesh one
    // vertex more for the centre. The half circle has its centre in the outline already, so both
    // counts are 18. A rounded corner of 4 parts has 5 points, which makes 20 for four corners.
    const std::vector<Case> cases{
        {"square", 4, 2, 4, 2, [](auto& p, Path& v) { Creator::CreateSquarePolygon(p, 2, 1, v); },
         [&](auto& p, Mesh& m) { Creator::CreateSquareMesh(color, p, 2, 1, plain, m); }},
        {"rounded square", 20, 0, 21, 20,
         [](auto& p, Path& v) { Creator::CreateRoundedSquarePolygon(p, 2, 1, 4, 0.3f, v); },
         [&](auto& p, Mesh& m) { Creator::CreateRoundedSquareMesh(color, p, 2, 1, 4, 0.3f, plain, m); }},
        {"circle", 17, 0, 18, 16,
         [](auto& p, Path& v) { Creator::CreateCirclePolygon(p, 0.5f, 1, 16, 360, v); },
         [&](auto& p, Mesh& m) { Creator::CreateCircleMesh(color, p, 0.5f, 1, 16, 360, plain, m); }},
        {"half circle", 18, 0, 18, 16,
         [](auto& p, Path& v) { Creator::CreateCirclePolygon(p, 1, 1, 16, 180, v); },
         [&](auto& p, Mesh& m) { Creator::CreateCircleMesh(color, p, 1, 1, 16, 180, plain, m); }},
        {"triangle", 4, 0.32475953f, 5, 3, [](auto& p, Path& v) { Creator::CreateTrianglePolygon(p, v); },
         [&](auto& p, Mesh& m) { Creator::CreateTriangleMesh(color, p, plain, m); }},
        {"right triangle", 3, 0.5f, 3, 1, [](auto& p, Path& v) { Creator::CreateRightTrianglePolygon(p, v); },
         [&](auto& p, Mesh& m) { Creator::CreateRightTriangleMesh(color, p, plain, m); }},
        {"octagon", 9, 0, 10, 8, [](auto& p, Path& v) { Creator::CreateRegularPolygonPolygon(p, 8, v); },
         [&](auto& p, Mesh& m) { Creator::CreateRegularPolygonMesh(color, p, 8, plain, m); }},
        {"star", 11, 0, 12, 10, [](auto& p, Path& v) { Creator::CreateStarPolygon(p, 0.5f, 5, v); },
         [&](auto& p, Mesh& m) { Creator::CreateStarMesh(color, p, 0.5f, 5, plain, m); }},
        {"cross", 12, 2 * 0.4f + 0.4f * 0.6f, 13, 12,
         [](auto& p, Path& v) { Creator::CreateCrossPolygon(p, 2, 1, 0.2f, v); },
         [&](auto& p, Mesh& m) { Creator::CreateCrossMesh(color, p, 2, 1, 0.2f, plain, m); }},
        {"heart", 34, 0, 34, 32, [](auto& p, Path& v) { Creator::CreateHeartPolygon(p, 16, v); },
         [&](auto& p, Mesh& m) { Creator::CreateHeartMesh(color, p, 16, plain, m); }},
        {"moon", 32, 0, 32, 30, [](auto& p, Path& v) { Creator::CreateMoonPolygon(p, 0.4f, 0.3f, 16, v); },
         [&](auto& p, Mesh& m) { Creator::CreateMoonMesh(color, p, 0.4f, 0.3f, 16, plain, m); }},
        {"rhombus", 4, 0.25f, 4, 2, [](auto& p, Path& v) { Creator::CreateRhombusPolygon(p, v); },
         [&](auto& p, Mesh& m) { Creator::CreateRhombusMesh(color, p, plain, m); }},
        {"drop", 18, 0, 18, 16, [](auto& p, Path& v) { Creator::CreateDropPolygon(p, 16, v); },
         [&](auto& p, Mesh& m) { Creator::CreateDropMesh(color, p, 16, plain, m); }},
        {"slope", 18, 0, 18, 16, [](auto& p, Path& v) { Creator::CreateSlopePolygon(p, 16, v); },
         [&](auto& p, Mesh& m) { Creator::CreateSlopeMesh(color, p, 16, plain, m); }},
        {"trapezoid", 4, 0.48f, 4, 2, [](auto& p, Path& v) { Creator::CreateTrapezoidPolygon(p, 0.6f, v); },
         [&](auto& p, Mesh& m) { Creator::CreateTrapezoidMesh(color, p, 0.6f, plain, m); }},
        {"ring", 34, 0, 34, 32,
         [](auto& p, Path& v) { Creator::CreateCircleOutlinePolygon(p, 1, 1, 16, 360, 0.2f, v); },
         [&](auto& p, Mesh& m) {
             Creator::CreateCircleOutlineMesh(color, p, 1, 1, 16, 360, 0.2f, plain, m);
         }},
        {"square outline", 4, 2 - 1.6f * 0.6f, 8, 8,
         [](auto& p, Path& v) {
             Path inner;
             Creator::CreateSquareOutlinePolygon(p, 2, 1, 0.2f, v, inner);
             // A border of 0.2 leaves 1.6 by 0.6 inside, and the placement doubles that. The inner
             // path comes separately, so v holds the outer one alone.
             EXPECT_NEAR(AreaOf(inner), 1.6f * 0.6f * 2, 1e-5f);
         },
         [&](auto& p, Mesh& m) { Creator::CreateSquareOutlineMesh(color, p, 2, 1, 0.2f, plain, m); }},
        {"rounded outline", 12, 0, 24, 24,
         [](auto& p, Path& v) {
             Path inner;
             Creator::CreateRoundedSquareOutlinePolygon(p, 2, 1, 2, 0.2f, 0.3f, v, inner);
             EXPECT_EQ(inner.size(), 12u);
         },
         [&](auto& p, Mesh& m) {
             Creator::CreateRoundedSquareOutlineMesh(color, p, 2, 1, 2, 0.2f, 0.3f, plain, m);
         }}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Path path{{100, 100}};  // is added to, and left alone
        c.outline(placement, path);
        EXPECT_EQ(path.front(), (Vector2{100, 100}));
        // Takes the foreign point away again, so that count and area are those of the figure.
        path.erase(path.begin());
        EXPECT_EQ(path.size(), c.points);
        Mesh mesh;
        c.mesh(placement, mesh);
        // Made twice on purpose: unlike a path, a mesh is replaced and not added to. Otherwise the
        // counts below would double.
        c.mesh(placement, mesh);
        EXPECT_EQ(mesh.Vertices().size(), c.vertices);
        EXPECT_EQ(mesh.Colors().size(), c.vertices);
        EXPECT_EQ(mesh.Triangles().size(), c.triangles * 3);
        MeshArea area = AreaOf(mesh);
        EXPECT_TRUE(area.isOneWay);
        bool isDrop = std::string_view(c.name) == "drop",
             isOutline = std::string_view(c.name).ends_with("outline");
        // The triangles of the drop run clockwise, those of all other figures counterclockwise.
        EXPECT_EQ(area.sum < 0, isDrop);
        // For the two outlines the path is the outer edge alone and covers more than the mesh. The
        // ring is compared, as its one path holds both circles.
        if (!isOutline) {
            EXPECT_NEAR(area.sum, AreaOf(path), 1e-5f);
        }
        if (c.area > 0) {
            EXPECT_NEAR(area.sum, c.area * 2, 1e-5f);  // by the scale
        }
        if (c.name != std::string_view("ring")) {  // an arc turns by any angle
            // Other figures take no angle of 45 degrees and have to say so by an exception.
            EXPECT_THROW(c.mesh({{}, {1, 1}, 45}, mesh), ArgumentError);
        }
    }
}

TEST(GameMeshCreatorTest, KnownPoints) {
    // The corner (-1, -0.5) turns to (0.5, -1) and moves to (10.5, -1). The comparison is exact,
    // so a quarter turn may not bring in any rounding.
    Path square = PathOf([](Path& v) { Creator::CreateSquarePolygon({{10, 0}, {1, 1}, 90}, 2, 1, v); });
    EXPECT_EQ(square, (Path{{10.5f, -1}, {10.5f, 1}, {9.5f, 1}, {9.5f, -1}}));
    Path triangle = PathOf([](Path& v) { Creator::CreateTrianglePolygon({}, v); });
    ExpectNear(triangle[0], {0, 0.5f});
    ExpectNear(triangle[1], {-0.4330127f, -0.25f});
    Path heart = PathOf([](Path& v) { Creator::CreateHeartPolygon({}, 16, v); });
    EXPECT_EQ(heart[0], (Vector2{0, -0.5f}));
    ExpectNear(heart[17], {0, 0.20710677f});  // the notch
    Path drop = PathOf([](Path& v) { Creator::CreateDropPolygon({}, 16, v); });
    // The two sides of the drop have to mirror each other exactly, not just nearly.
    EXPECT_EQ(drop.back(), (Vector2{-drop[1].x, drop[1].y}));
    Path ring =
        PathOf([](Path& v) { Creator::CreateCircleOutlinePolygon({{}, {1, 1}, 45}, 1, 1, 4, 90, 0.5f, v); });
    ExpectNear(ring[0], {0.70710677f, 0.70710677f});
    // Where the inner circle is a point, or the outer one itself, nothing is divided by zero.
    for (float radius : {0.0f, 0.5f, 0.3f}) {
        for (float offset : {0.0f, 1.0f}) {
            Path moon = PathOf([&](Path& v) { Creator::CreateMoonPolygon({}, radius, offset, 16, v); });
            EXPECT_TRUE(std::ranges::all_of(moon, &Vector2::IsFinite));
            // With an offset of 0 the inner circle lies in the middle and takes out its share,
            // (radius / 0.5) squared: a radius of 0.3 leaves 0.64 of the area, and 0.5 leaves
            // nothing. With an offset of 1 it lies outside and takes nothing.
            float area = offset == 1 ? 0.7653f : 0.7653f * (1 - 4 * radius * radius);  // a 16-sided circle's
            EXPECT_NEAR(AreaOf(moon), area, 0.002f) << radius << " " << offset;
        }
    }
    // What a level may ask for at most.
    EXPECT_EQ(
        PathOf([](Path& v) { Creator::CreateCirclePolygon({}, 1, 1, 2000000000, 360, v); }).size(), 1025u);
    // A negative number of tips is raised to one, which gives two points and the first one again.
    EXPECT_EQ(PathOf([](Path& v) { Creator::CreateStarPolygon({}, 0.5f, -7, v); }).size(), 3u);

    Mesh mesh;
    Creator::CreateSquareMesh(Color::Black(), {}, 2, 1, {}, mesh);
    EXPECT_EQ(
        std::vector(mesh.TexturePlaces().begin(), mesh.TexturePlaces().end()),
        (Path{{0, 0}, {1, 0}, {1, 1}, {0, 1}}));
    EXPECT_EQ(mesh.Colors()[3], Color::Black());
    // Here the texture follows the place instead of the figure's size: twice the vertex plus the
    // offset. The corner (-1, -0.5) gives (-1.5, -1).
    Creator::CreateSquareMesh(Color::Black(), {}, 2, 1, {true, {2, 2}, {0.5f, 0}}, mesh);
    EXPECT_EQ(
        std::vector(mesh.TexturePlaces().begin(), mesh.TexturePlaces().end()),
        (Path{{-1.5f, -1}, {2.5f, -1}, {2.5f, 1}, {-1.5f, 1}}));
}

TEST(GameMeshCreatorTest, RoundedCorners) {
    const Paths square{{{0, 0}, {4, 0}, {4, 4}, {0, 4}}};
    Path rounded = Creator::RoundCorners(square, 1, 8, false)[0];
    // Each corner becomes 8 parts with 9 points, so points 9 to 17 are the arc of the corner at
    // (4, 0), around (3, 1).
    ASSERT_EQ(rounded.size(), 36u);
    ExpectNear(rounded[9], {3, 0});
    ExpectNear(rounded[17], {4, 1});
    for (int n = 9; n < 18; ++n) EXPECT_NEAR((rounded[n] - Vector2{3, 1}).Length(), 1, 1e-5f);
    // More than fits: half an edge each.
    rounded = Creator::RoundCorners(square, 3, 8, false)[0];
    for (Vector2 p : rounded) EXPECT_NEAR((p - Vector2{2, 2}).Length(), 2, 1e-5f);

    // An L: its inner corner stays sharp, or gains an arc outside of the shape.
    const Paths corner{{{0, 0}, {4, 0}, {4, 2}, {2, 2}, {2, 4}, {0, 4}}};
    // The L covers 12, and each of its five outer corners loses a square of 1 less a quarter
    // circle. That leaves about 10.93. With 200 parts an arc is close enough to a true circle for
    // the tolerance.
    float sharp = 12 - 5 * (1 - FixedMath::PI / 4);
    EXPECT_NEAR(AreaOf(Creator::RoundCorners(corner, 1, 200, false)[0]), sharp, 0.001f);
    EXPECT_NEAR(
        AreaOf(Creator::RoundCorners(corner, 1, 200, true)[0]), sharp + 1 - FixedMath::PI / 4, 0.001f);

    // No points, a single one, two, and a line with a repeated point: none has a corner to round,
    // so all come back unchanged.
    const Paths odd{{}, {{1, 1}}, {{0, 0}, {1, 1}}, {{0, 0}, {2, 0}, {4, 0}, {4, 0}}};
    EXPECT_EQ(Creator::RoundCorners(odd, 1, 8, true), odd);
}

TEST(GameMeshCreatorTest, FreePathsGiveAFillAndABorder) {
    // The hole runs against the outer path and is taken off: 100 - 16 = 84.
    const Paths frame{{{0, 0}, {10, 0}, {10, 10}, {0, 10}}, {{3, 3}, {3, 7}, {7, 7}, {7, 3}}};
    Mesh fill, border;
    auto create = [&](float thickness) {
        Creator::CreateMeshesFromPaths(
            frame, Color::White(), Color::Black(), {}, thickness, {}, fill, border);
        EXPECT_TRUE(AreaOf(fill).isOneWay && AreaOf(border).isOneWay);
    };
    create(0);
    EXPECT_NEAR(AreaOf(fill).sum, 84, 1e-3f);
    EXPECT_TRUE(border.Vertices().empty());
    create(1);
    // The border grows into the shape from both edges: the outside shrinks to 8 by 8 and the hole
    // widens to 6 by 6. This leaves 28 for the fill and 56 for the border.
    EXPECT_NEAR(AreaOf(fill).sum, 64 - 36, 1e-3f);
    EXPECT_NEAR(AreaOf(border).sum, 84 - 28, 1e-3f);
    EXPECT_EQ(border.Colors()[0], Color::Black());
    // The texture is stretched over the fill alone.
    for (size_t n = 0; n < fill.Vertices().size(); ++n) {
        // The fill reaches from 1 to 9, so taking off 1 and dividing by 8 gives places from 0 to
        // 1.
        ExpectNear(fill.TexturePlaces()[n], (fill.Vertices()[n].XY() - Vector2{1, 1}) / 8);
    }
    // The outside would shrink to 6 by 6 and the hole widen to 8 by 8, so no fill is left and the
    // border takes the whole 84.
    create(2);
    EXPECT_TRUE(fill.Vertices().empty());
    EXPECT_NEAR(AreaOf(border).sum, 84, 1e-3f);
}

}
