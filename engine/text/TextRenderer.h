// A text in the world.
#pragma once

#include <string>

#include "engine/renderers/TextShape.h"
#include "engine/text/Alignment.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextMesh.h"
#include "engine/text/TextStyle.h"

namespace Brastel {

// Setters and LateUpdate mark a change; LocalBounds and Build bring the layout up to date
// themselves. Both are const, so layout and mesh are mutable.
class TextRenderer final : public TextShape {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string_view value) override;
    void SetFontSize(float value) override;
    void SetBoxSize(Vector2 value) override;

    void LateUpdate() override;

    Bounds LocalBounds() const override;
    void Build(Geometry& geometry) const override;

private:
    DESCRIBED_PRIVATELY(TextRenderer)
    const TextLayout& Arrange() const;
    Vector2 Corner() const;

    std::string text;
    std::string style;
    float fontSize = 1;
    // Centered on the object; with a width of zero, no line is broken to fit.
    Vector2 box;
    // From 0 to 1, left to right and bottom to top.
    Alignment align{{0.5f, 0.5f}};
    bool tags = true;

    // Made when somebody looks, with or without a display.
    mutable TextLayout layout;
    mutable TextMesh mesh;
    float pixelsPerUnit = 32;  // at which letters are drawn
    // The atlas generation seen last; a different one marks a change.
    int atlasGeneration = 0;
};
DESCRIBE_DERIVED(TextRenderer, Renderer, text, style, fontSize, box, align, tags)

}
