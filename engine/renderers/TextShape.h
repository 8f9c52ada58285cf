// A text in the world, for those who only say what it reads. Fonts are needed by who draws it
// (TextRenderer.h).
#pragma once

#include <string_view>

#include "engine/renderers/Renderer.h"

namespace Brastel {

class TextShape : public Renderer {
public:
    virtual void SetText(std::string_view value) = 0;  // with tags, unless tags="false"
    virtual void SetFontSize(float value) = 0;         // in units of the object
    virtual void SetBoxSize(
        Vector2 value) = 0;  // around the object; lines break at its width, unless that is 0
};

}
