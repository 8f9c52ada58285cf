/*
 * Sets a text in a box around the object's origin and hands its letters over as geometry. Arrange
 * brings the layout up to date, and Corner calls it, so Corner has to run before the layout is
 * read. LateUpdate picks the resolution of the letters from the first camera that shows the
 * object's layer.
 */
#include "engine/text/TextRenderer.h"

#include <cmath>

#include "engine/base/Unicode.h"
#include "engine/draw/Geometry.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/Camera.h"
#include "engine/renderers/DrawList.h"
#include "engine/text/GlyphAtlas.h"

namespace Brastel {

REGISTER_COMPONENT(TextRenderer)

namespace {

constexpr int MOST_LETTERS = 2000;  // a page full; each takes a kilobyte, and scripts can make any number

}

void TextRenderer::SetText(std::string_view value) {
    // Cut before comparing, so that setting the same overlong text again changes nothing.
    value = Unicode::Part(value, 0, MOST_LETTERS);
    if (text == value) return;
    text = value;
    MarkChanged();
}

void TextRenderer::SetFontSize(float value) {
    if (fontSize == value) return;
    fontSize = value;
    MarkChanged();
}

void TextRenderer::SetBoxSize(Vector2 value) {
    if (box == value) return;
    box = value;
    MarkChanged();
}

const TextLayout& TextRenderer::Arrange() const {
    const TextStyle& look = FindTextStyle(style);
    layout.SetText(text, look.GetFont(), tags);
    TextSetting setting{fontSize, look.lineHeight, look.letterSpacing};
    if (box.x > 0) setting.width = box.x;
    setting.alignment = align.at.x < 0.25f   ? TextAlignment::LEFT
                        : align.at.x < 0.75f ? TextAlignment::CENTER
                                             : TextAlignment::RIGHT;
    layout.Set(setting);
    return layout;
}

Vector2 TextRenderer::Corner() const {
    // What the text leaves free in the box; negative when it sticks out. A text of 6 by 2 in a box
    // of 10 by 4, aligned at 0.5, leaves 4 by 2 and starts at (-3, 1).
    Vector2 left = box - Arrange().Size();
    return {-box.x / 2 + left.x * align.at.x, box.y / 2 - left.y * (1 - align.at.y)};
}

Bounds TextRenderer::LocalBounds() const {
    if (text.empty()) return {};
    Vector2 corner = Corner(), size = layout.Size();
    return {{corner.x, corner.y - size.y, 0}, {corner.x + size.x, corner.y, 0}};
}

void TextRenderer::LateUpdate() {
    int generation = GlyphAtlas::Current().Generation();
    if (std::exchange(atlasGeneration, generation) != generation) MarkChanged();
    // Letters are redrawn when the view comes much nearer or goes much farther away.
    for (const Camera* camera : Runtime::Current().Service<DrawList>().Cameras()) {
        if (!camera->layers.Has(object->RenderLayer())) continue;
        float height = camera->HalfHeight() * 2;
        float scale = camera->ViewportInPixels().height / height * std::abs(object->Scale().y);
        if (!(scale > 0) || !std::isfinite(scale)) return;
        // Rounds up to the next half power of two, so small moves of the camera change nothing: 50
        // becomes 64, and 40 becomes about 45.3.
        float step = std::exp2(std::ceil(std::log2(scale) * 2) / 2);
        if (step == pixelsPerUnit) return;
        pixelsPerUnit = step;
        MarkChanged();
        return;
    }
}

void TextRenderer::Build(Geometry& geometry) const {
    Vector2 corner = Corner();
    // The scale already moves in steps, so the letters are made for exactly this one.
    mesh.Update(layout, FindTextStyle(style), GetColor(), pixelsPerUnit, true);
    mesh.AddTo(geometry, corner);
}

}
