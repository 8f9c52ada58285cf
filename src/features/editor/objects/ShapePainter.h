// Painting and erasing free outlines: ground, ice, zones, areas.
//
// A stamp grows the shape of its kind that it touches instead of leaving another one, and joins shapes that
// it connects. The eraser cuts a square out of what lies in front; a shape that falls apart becomes several.
#pragma once

#include <memory>

#include "engine/base/Vector.h"

namespace Brastel {

class RavuEditorScreen;
struct RavuPrefab;

class ShapePainter {
public:
    explicit ShapePainter(RavuEditorScreen& editor) : editor(editor) {}

    // Places and records are those of ObjectCreation.h.
    void CreateShape(const std::shared_ptr<const RavuPrefab>& prefab, Vector2 localPos);
    void Erase(Vector2 localPos);

private:
    RavuEditorScreen& editor;
};

}
