/*
 * Collects corners and triangle indices in one shared shape, then places them and fills a mesh
 * with positions, one colour and texture coordinates. Start empties the shape, so a reference from
 * an earlier call sees the new contents.
 */
#include "src/shared/graphics/ShapeMesh.h"

namespace Brastel {

ShapeMesh& ShapeMesh::Start() {
    static ShapeMesh shape;
    shape.vertices.clear();
    shape.triangles.clear();
    return shape;
}

void ShapeMesh::AddFan(bool closed) {
    int32_t last = static_cast<int32_t>(vertices.size()) - 1;
    // Five vertices give 0-1-2, 0-2-3 and 0-3-4; closing adds 0-4-1.
    for (int32_t n = 2; n <= last; ++n) AddTriangle(0, n - 1, n);
    if (closed) AddTriangle(0, last, 1);
}

void ShapeMesh::AddStrip(bool closed) {
    int32_t count = static_cast<int32_t>(vertices.size());
    // Six vertices are three pairs: two quads when open, three when closed, where the remainder
    // leads the last pair back to 0 and 1.
    for (int32_t n = 0; n < (closed ? count : count - 2); n += 2) {
        int32_t inner = (n + 2) % count, outer = (n + 3) % count;
        AddTriangle(n, n + 1, outer);
        AddTriangle(outer, inner, n);
    }
}

void ShapeMesh::Finish(
    Color color, const ShapePlacement& placement, const ShapeTexture& texture, Rect frame, Mesh& mesh) {
    static std::vector<Vector3> places;
    static std::vector<Color> colors;
    static std::vector<Vector2> texturePlaces;

    mesh.Clear();
    GameMeshCreator::TransformVertices(vertices, placement);
    places.clear();
    texturePlaces.clear();
    for (Vector2 v : vertices) {
        places.emplace_back(v);
        if (texture.tileUVs) {
            texturePlaces.push_back(v * texture.uvTiling + texture.uvOffset);
        } else {
            // A frame without width or height gives 0 instead of a division by zero.
            texturePlaces.emplace_back(
                frame.width == 0 ? 0 : (v.x - frame.x) / frame.width,
                frame.height == 0 ? 0 : (v.y - frame.y) / frame.height);
        }
    }
    colors.assign(vertices.size(), color);
    mesh.Set(places, colors, texturePlaces, triangles);
}

}
