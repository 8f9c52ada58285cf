// A part of a texture as something that can stand in the world or in the interface.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Rect.h"
#include "engine/draw/Texture.h"

namespace Brastel {

// Widths of the parts of a sprite that keep their size when it is stretched, in pixels.
struct SpriteBorder {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool IsEmpty() const { return left == 0 && bottom == 0 && right == 0 && top == 0; }
};

// Made once and shared as std::shared_ptr<const Sprite>; never changed afterwards, though its texture may be.
struct Sprite {
    std::string name;
    std::shared_ptr<Texture> texture;
    Rect area;                  // in pixels of the texture, from its lower left corner
    Vector2 pivot{0.5f, 0.5f};  // in fractions of the area; the point that lies on the object
    SpriteBorder border;
    float pixelsPerUnit = 100;
    // Polygons in local units for picking and colliders. Empty: the sprite's rectangle.
    std::vector<std::vector<Vector2>> outlines;

    // The whole texture with its pivot in the centre.
    static std::shared_ptr<const Sprite> Whole(std::shared_ptr<Texture> texture, float pixelsPerUnit = 100);
    static const std::shared_ptr<const Sprite>& Missing();

    Vector2 Size() const { return area.Size() / pixelsPerUnit; }  // in units
    Rect LocalRect() const;                                       // in units, around the pivot
    std::vector<std::vector<Vector2>> Outlines() const;           // never empty
};

}
