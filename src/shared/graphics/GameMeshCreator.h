// Builds the outlines and meshes of shape objects from a handful of numbers, or from free paths.
//
// Outlines feed colliders and brushes, meshes are drawn; both stand on the same points. Each figure has a
// space of its own, mostly one unit wide around the origin, and is then placed. Curves take `resolution`
// segments; that and `corners` are held between 1 and 1024, whatever a level asks for. Angles are degrees.
#pragma once

#include <span>

#include "engine/base/Color.h"
#include "engine/geometry/Path.h"

namespace Brastel {

class Mesh;

// Scaled, then turned by 0, 90, 180 or 270 degrees (else an ArgumentError), then moved.
struct ShapePlacement {
    Vector2 offset;
    Vector2 scale{1, 1};
    float rotation = 0;
};

// What part of a texture a mesh shows: stretched once over the figure, or tiled in the object's units.
struct ShapeTexture {
    bool tileUVs = false;
    Vector2 uvTiling{1, 1}, uvOffset;
};

class GameMeshCreator {
public:
    // Outlines are added to the end of the list. They run counter-clockwise (the drop: clockwise) and close
    // by themselves. Some repeat points: full turns end where they began, corners may have no radius.
    static void CreateSquarePolygon(
        const ShapePlacement& placement, float width, float height, Path& vertices);
    static void CreateSquareOutlinePolygon(
        const ShapePlacement& placement, float width, float height, float thickness, Path& outerVertices,
        Path& innerVertices);
    static void CreateRoundedSquarePolygon(
        const ShapePlacement& placement, float width, float height, int resolution, float cornerRadius,
        Path& vertices);
    static void CreateRoundedSquareOutlinePolygon(
        const ShapePlacement& placement, float width, float height, int resolution, float thickness,
        float cornerRadius, Path& outerVertices, Path& innerVertices);
    static void CreateCirclePolygon(
        const ShapePlacement& placement, float radiusX, float radiusY, int resolution, float totalAngle,
        Path& vertices);
    // Here the rotation turns the arc and may be any.
    static void CreateCircleOutlinePolygon(
        const ShapePlacement& placement, float radiusX, float radiusY, int resolution, float totalAngle,
        float thickness, Path& vertices);
    static void CreateTrianglePolygon(const ShapePlacement& placement, Path& vertices);
    static void CreateRightTrianglePolygon(const ShapePlacement& placement, Path& vertices);
    static void CreateRegularPolygonPolygon(const ShapePlacement& placement, int corners, Path& vertices);
    static void CreateStarPolygon(
        const ShapePlacement& placement, float thickness, int corners, Path& vertices);
    static void CreateCrossPolygon(
        const ShapePlacement& placement, float width, float height, float thickness, Path& vertices);
    static void CreateHeartPolygon(const ShapePlacement& placement, int resolution, Path& vertices);
    static void CreateMoonPolygon(
        const ShapePlacement& placement, float innerCircleRadius, float innerCircleOffset, int resolution,
        Path& vertices);
    static void CreateRhombusPolygon(const ShapePlacement& placement, Path& vertices);
    static void CreateDropPolygon(const ShapePlacement& placement, int resolution, Path& vertices);
    static void CreateSlopePolygon(const ShapePlacement& placement, int resolution, Path& vertices);
    static void CreateSlopeInPolygon(const ShapePlacement& placement, int resolution, Path& vertices);
    static void CreateSlopeOutPolygon(const ShapePlacement& placement, int resolution, Path& vertices);
    static void CreateTrapezoidPolygon(const ShapePlacement& placement, float thickness, Path& vertices);

    // Meshes are filled anew; a refill allocates nothing.
    static void CreateSquareMesh(
        Color color, const ShapePlacement& placement, float width, float height, const ShapeTexture& texture,
        Mesh& mesh);
    static void CreateSquareOutlineMesh(
        Color color, const ShapePlacement& placement, float width, float height, float thickness,
        const ShapeTexture& texture, Mesh& mesh);
    static void CreateRoundedSquareMesh(
        Color color, const ShapePlacement& placement, float width, float height, int resolution,
        float cornerRadius, const ShapeTexture& texture, Mesh& mesh);
    static void CreateRoundedSquareOutlineMesh(
        Color color, const ShapePlacement& placement, float width, float height, int resolution,
        float thickness, float cornerRadius, const ShapeTexture& texture, Mesh& mesh);
    static void CreateCircleMesh(
        Color color, const ShapePlacement& placement, float radiusX, float radiusY, int resolution,
        float totalAngle, const ShapeTexture& texture, Mesh& mesh);
    static void CreateCircleOutlineMesh(
        Color color, const ShapePlacement& placement, float radiusX, float radiusY, int resolution,
        float totalAngle, float thickness, const ShapeTexture& texture, Mesh& mesh);
    static void CreateTriangleMesh(
        Color color, const ShapePlacement& placement, const ShapeTexture& texture, Mesh& mesh);
    static void CreateRightTriangleMesh(
        Color color, const ShapePlacement& placement, const ShapeTexture& texture, Mesh& mesh);
    static void CreateRegularPolygonMesh(
        Color color, const ShapePlacement& placement, int corners, const ShapeTexture& texture, Mesh& mesh);
    static void CreateStarMesh(
        Color color, const ShapePlacement& placement, float thickness, int corners,
        const ShapeTexture& texture, Mesh& mesh);
    static void CreateCrossMesh(
        Color color, const ShapePlacement& placement, float width, float height, float thickness,
        const ShapeTexture& texture, Mesh& mesh);
    static void CreateHeartMesh(
        Color color, const ShapePlacement& placement, int resolution, const ShapeTexture& texture,
        Mesh& mesh);
    static void CreateMoonMesh(
        Color color, const ShapePlacement& placement, float innerCircleRadius, float innerCircleOffset,
        int resolution, const ShapeTexture& texture, Mesh& mesh);
    static void CreateRhombusMesh(
        Color color, const ShapePlacement& placement, const ShapeTexture& texture, Mesh& mesh);
    static void CreateDropMesh(
        Color color, const ShapePlacement& placement, int resolution, const ShapeTexture& texture,
        Mesh& mesh);
    static void CreateSlopeMesh(
        Color color, const ShapePlacement& placement, int resolution, const ShapeTexture& texture,
        Mesh& mesh);
    static void CreateTrapezoidMesh(
        Color color, const ShapePlacement& placement, float thickness, const ShapeTexture& texture,
        Mesh& mesh);

    // Free paths: outer contours run counter-clockwise, holes clockwise. (GameMeshCreatorPaths.cpp)

    // Arcs in place of sharp corners; one never takes more than half of an edge. Reflex corners stay sharp
    // unless asked for.
    static Paths RoundCorners(
        const Paths& paths, float cornerRadius, int resolution, bool includeReflexAngles);
    // The area without a border of that thickness, and the border.
    static void CreateMeshesFromPaths(
        const Paths& paths, Color color, Color borderColor, const ShapePlacement& placement,
        float borderThickness, const ShapeTexture& texture, Mesh& innerMesh, Mesh& borderMesh);

    static void TransformVertices(std::span<Vector2> vertices, const ShapePlacement& placement);
};

}
