// Triangles that a MeshRenderer shows: made and changed by code, read back for picking.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Rect.h"
#include "engine/base/Vector.h"

namespace Brastel {

class MeshRenderer;

class Mesh {
public:
    Mesh() = default;
    Mesh(const Mesh&) = delete;

    void Clear();
    // Replaces everything; memory is kept and reused. Colours and texture places are one for each vertex, or
    // empty: white and (0, 0). Triangles are indices, three each; one that names no vertex is left out.
    void Set(
        std::span<const Vector3> vertices, std::span<const Color> colors,
        std::span<const Vector2> texturePlaces, std::span<const int32_t> triangles);
    // The shape stays. The cheap way for fades.
    void SetColors(std::span<const Color> colors);
    void SetColors(Color color);  // all of them

    std::span<const Vector3> Vertices() const { return vertices; }
    std::span<const Color> Colors() const { return colors; }
    std::span<const Vector2> TexturePlaces() const { return texturePlaces; }
    std::span<const int32_t> Triangles() const { return triangles; }
    const Bounds& LocalBounds() const { return bounds; }

private:
    friend class MeshRenderer;
    void TellUsers();

    std::vector<Vector3> vertices;
    std::vector<Color> colors;
    std::vector<Vector2> texturePlaces;
    std::vector<int32_t> triangles;
    Bounds bounds;
    std::vector<MeshRenderer*> users;  // those that are shown
};

}
