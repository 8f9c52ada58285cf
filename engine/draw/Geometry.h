// Collects triangles. Renderers write into it what they look like; the painter hands it to the graphics side.
//
// Places go through the matrix in force, colours through the paint in force.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Matrix.h"
#include "engine/base/Rect.h"
#include "engine/draw/BatchPlan.h"
#include "engine/draw/DrawMaterial.h"
#include "engine/draw/HalfColor.h"
#include "engine/draw/Texture.h"

namespace Brastel {

// What colours a surface (see DrawMaterial.h).
struct Paint {
    const Texture* texture = nullptr;  // null: white
    Rect part;  // of the texture, in pixels: where texture places lie; empty: all of it
    const Texture* gradient = nullptr;  // null: white
    Color color = Color::White();
    Color gradientColor{0, 0, 0, 0};
    Color tint{0, 0, 0, 0};
    Blending blending = Blending::ALPHA;
};

// One letter or icon: where it stands, and which part of the texture it shows in fractions of the texture.
struct Glyph {
    Rect place, source;
    Color color = Color::White();
};

// A point of a line that may change its width and colour on the way.
struct LinePoint {
    Vector2 place;
    float width = 0.1f;
    Color color = Color::White();
};

// A corner of a triangle in the form that the shader reads.
struct Vertex {
    float x, y;
    float u, v;                     // place in the texture, in fractions
    std::array<float, 4> shape;     // gradient texture: its area; box: half width, half height, radius, edge
    std::array<uint16_t, 4> area;   // of the texture in its page, in pixels
    HalfColor color, second, tint;  // `second`: of the gradient or the border
    uint8_t layer, shapeLayer;      // of the page, for the texture and the gradient texture
    uint16_t flags;
    uint32_t motion;  // row in the table of motions (SmoothMotion.h)
};

class Geometry {
public:
    void SetMatrix(const Matrix& local) { matrix = local; }
    void SetPaint(const Paint& paint);

    // `source` in fractions of the texture's part. Colours multiply the paint's.
    void AddQuad(Rect place, Rect source = {0, 0, 1, 1}, Color color = Color::White());
    // Corners counter-clockwise from the lower left.
    void AddQuad(const std::array<Vector2, 4>& corners, Rect source, Color color = Color::White());
    // A quad that keeps the widths of its borders: left, bottom, right, top, in local units and in fractions.
    void AddSliced(Rect place, std::array<float, 4> border, Rect source, std::array<float, 4> sourceBorder);
    void AddGlyphs(std::span<const Glyph> glyphs, Vector2 offset = {});
    // Joints are round. The texture is as high as the line is wide, and runs along it.
    void AddLine(std::span<const LinePoint> points, bool closed, bool roundEnds);
    // Empty colours or texture places count as white and (0, 0).
    void AddMesh(
        std::span<const Vector3> places, std::span<const Color> colors,
        std::span<const Vector2> texturePlaces, std::span<const int32_t> triangles);

    void Clear();
    // Pixels of the texture along each unit, in the triangle that begins there.
    float Detail(size_t firstIndex) const;

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;  // three a triangle
    BatchState state;               // of all of it

private:
    friend class Painter;
    void Set(Vertex& vertex, Vector2 place, Vector2 texturePlace) const;
    Vertex* Append(size_t count);
    void AddQuadIndices(uint32_t first);

    Matrix matrix;
    Vertex sample{};  // what all vertices of the paint have in common
    Color paintColor = Color::White();
    std::vector<LinePoint> lineScratch;
};

}
