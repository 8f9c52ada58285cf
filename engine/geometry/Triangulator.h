// Splits a polygon with holes into triangles by cutting off ears.
//
// Coordinates lie flat in one list, `dimension` floats for each vertex, of which x and y count. A hole index
// is the vertex at which a hole begins; the outline comes first. Triangles are vertex indices, three each,
// and run counter-clockwise whichever way the rings do.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/geometry/Path.h"

namespace Brastel {

class Triangulator {
public:
    // What is degenerate gives fewer triangles or none, never an error.
    static std::vector<int32_t> Triangulate(
        std::span<const float> data, std::span<const int32_t> holeIndices, int dimension);

    // How far the triangles' area is off the polygon's, relative to it.
    static float Deviation(
        std::span<const float> data, std::span<const int32_t> holeIndices, int dimension,
        std::span<const int32_t> triangles);

    struct FlatRings {
        std::vector<float> vertices;
        std::vector<int32_t> holes;
        int dimension = 0;
    };
    // Rings of vertices of coordinates.
    static FlatRings Flatten(const std::vector<std::vector<std::vector<float>>>& data);
};

}
