/*
 * Copies the given geometry into the mesh's own lists, brings it into order and then marks each
 * MeshRenderer in `users` as changed.
 */
#include "engine/draw/Mesh.h"

#include <algorithm>

#include "engine/renderers/MeshRenderer.h"

namespace Brastel {

void Mesh::Clear() { Set({}, {}, {}, {}); }

void Mesh::Set(
    std::span<const Vector3> newVertices, std::span<const Color> newColors,
    std::span<const Vector2> newTexturePlaces, std::span<const int32_t> newTriangles) {
    vertices.assign(newVertices.begin(), newVertices.end());
    colors.assign(newColors.begin(), newColors.end());
    // From here on there is one colour for each vertex: missing ones are white, surplus ones are
    // dropped. SetColors relies on this length.
    colors.resize(vertices.size(), Color::White());
    texturePlaces.assign(newTexturePlaces.begin(), newTexturePlaces.end());
    texturePlaces.resize(vertices.size());
    triangles.clear();
    // One or two indices left over at the end are dropped: 7 indices give two triangles.
    for (size_t n = 0; n + 2 < newTriangles.size(); n += 3) {
        auto corners = newTriangles.subspan(n, 3);
        auto exists = [&](int32_t index) { return index >= 0 && size_t(index) < vertices.size(); };
        if (std::ranges::all_of(corners, exists))
            triangles.insert(triangles.end(), corners.begin(), corners.end());
    }
    bounds = {};
    for (Vector3 vertex : vertices) {
        // A vertex that isn't finite stays in the list, so that indices still fit, but would spoil
        // the bounds.
        if (vertex.IsFinite()) bounds.Add(vertex);
    }
    TellUsers();
}

void Mesh::SetColors(std::span<const Color> newColors) {
    // With fewer colours than vertices the rest keep theirs.
    std::copy_n(newColors.begin(), std::min(newColors.size(), colors.size()), colors.begin());
    TellUsers();
}

void Mesh::SetColors(Color color) {
    std::ranges::fill(colors, color);
    TellUsers();
}

void Mesh::TellUsers() {
    for (MeshRenderer* user : users) user->MarkChanged();
}

}
