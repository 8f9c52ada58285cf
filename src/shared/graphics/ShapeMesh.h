// A mesh in the making: corners and triangles, which are then placed, coloured and textured.
#pragma once

#include <array>
#include <vector>

#include "engine/base/Rect.h"
#include "engine/draw/Mesh.h"
#include "src/shared/graphics/GameMeshCreator.h"

namespace Brastel {

struct ShapeMesh {
    std::vector<Vector2> vertices;
    std::vector<int32_t> triangles;

    // Kept between calls, so that building shapes allocates nothing. Main thread only.
    static ShapeMesh& Start();

    void Add(Vector2 vertex) { vertices.push_back(vertex); }
    void AddTriangle(int32_t a, int32_t b, int32_t c) { triangles.insert(triangles.end(), {a, b, c}); }
    // Triangles around vertex 0; closed: the last one goes back to vertex 1.
    void AddFan(bool closed);
    // Quads between pairs of an inner and an outer vertex; closed: the last pair joins the first.
    void AddStrip(bool closed);

    // `frame` is the part of the figure's space that a stretched texture covers.
    void Finish(
        Color color, const ShapePlacement& placement, const ShapeTexture& texture, Rect frame, Mesh& mesh);
};

}
