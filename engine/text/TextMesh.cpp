/*
 * Turns a set layout into rectangles that point into the glyph atlas, grouped in runs of one
 * texture, with pictures kept apart. Update rebuilds these lists when scale, look, layout or atlas
 * call for it, and AddLetters adds one pass of letters at a time. Draw and AddTo only read what
 * the last Update left, so Update has to come first. Places are in units of the layout.
 */
#include "engine/text/TextMesh.h"

#include <cmath>

#include "engine/draw/TextSprite.h"
#include "engine/opengl/Painter.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextStyle.h"

namespace Brastel {

void TextMesh::Update(
    const TextLayout& layout, const TextStyle& style, Color color, float pixelsPerUnit, bool exactly) {
    // Two calls in a row with the same scale count as steady. Say the letters were made at 32:
    // calls with 40 and then 44 lie between 16 and 48 and keep them, and a second call with 44
    // makes them anew at 44.
    bool isSteady = exactly || pixelsPerUnit == lastScale;
    lastScale = pixelsPerUnit;
    bool fitsRoughly = scale > 0 && pixelsPerUnit < scale * 1.5f && pixelsPerUnit > scale * 0.5f;
    bool isRightSize = pixelsPerUnit == scale || (!isSteady && fitsRoughly);
    int generation = GlyphAtlas::Current().Generation();
    if (isRightSize && builtStyle == &style && builtColor == color && builtChanges == layout.Changes() &&
        builtGeneration == generation) {
        return;
    }
    if (!isRightSize) scale = pixelsPerUnit;
    builtStyle = &style;
    builtColor = color;
    builtChanges = layout.Changes();
    // Read before glyphs are fetched, so if fetching raises the generation, the next Update builds
    // again.
    builtGeneration = generation;

    letters.clear();
    runs.clear();
    pictures.clear();
    if (!(scale > 0)) return;
    float size = layout.Setting().size;
    // The order of the passes is the order of painting: shadow, outline, letters on top. The
    // shadow takes the outline's width too, so that it matches the outlined shape.
    if (style.shadow != 0) {
        AddLetters(
            layout, style.shadowColor.WithAlpha(style.shadowColor.a * color.a), style.outline,
            {0, -size * style.shadow}, true);
    }
    if (style.outline > 0) {
        AddLetters(
            layout, style.outlineColor.WithAlpha(style.outlineColor.a * color.a), style.outline, {}, true);
    }
    AddLetters(layout, color, 0, {}, false);

    for (const TextGlyph& glyph : layout.Glyphs()) {
        const TextSpan& span = layout.Spans()[glyph.span];
        if (!span.sprite || !span.sprite->sprite || glyph.isCut) continue;
        float width = glyph.advance - glyph.shapedAdvance * size * span.scale;  // without the gap before it
        float height = width / span.sprite->aspect;
        float middle = glyph.position.y + size * span.scale * style.GetFont().CapHeight() / 2;
        Color tint = !span.tinted ? Color(1, 1, 1, color.a) : span.colored ? span.color : color;
        pictures.push_back(
            {span.sprite->sprite.get(), {glyph.position.x, middle - height / 2, width, height}, tint});
    }
}

void TextMesh::AddLetters(
    const TextLayout& layout, Color color, float outline, Vector2 shift, bool inOneColor) {
    GlyphAtlas& atlas = GlyphAtlas::Current();
    for (const TextGlyph& glyph : layout.Glyphs()) {
        if (!glyph.font || glyph.isSpace || glyph.isCut || (inOneColor && glyph.font->IsColored())) continue;
        const TextSpan& span = layout.Spans()[glyph.span];
        float pixelSize = layout.Setting().size * span.scale * scale;
        // Letters stand on whole pixels upright and on quarters sideways.
        Vector2 pen = (glyph.position + shift) * scale;
        // Rounds to the nearest quarter of a pixel; shift and mask then split off the whole
        // pixels, also left of zero. 10.6 gives 42, so column 10 and two quarters; -0.3 gives -1,
        // so column -1 and three quarters.
        auto quarters = static_cast<int>(std::floor(pen.x * 4 + 0.5f));
        int column = quarters >> 2;
        float row = std::floor(pen.y + 0.5f);
        const AtlasGlyph& drawn =
            atlas.Get(*glyph.font, glyph.glyph, pixelSize, quarters & 3, outline * pixelSize);
        if (!(drawn.place.width > 0)) continue;
        // Runs keep the order of the letters, so a texture that comes back later starts another
        // run.
        if (runs.empty() || runs.back().texture != drawn.texture) {
            runs.push_back({drawn.texture, letters.size(), 0});
        }
        ++runs.back().count;
        Rect place{
            (float(column) + drawn.place.x) / scale, (row + drawn.place.y) / scale, drawn.place.width / scale,
            drawn.place.height / scale};
        Color own = span.colored && !inOneColor ? span.color.WithAlpha(span.color.a * color.a) : color;
        // Colored glyphs keep their own colors and take over only the opacity.
        if (glyph.font->IsColored()) own = Color(1, 1, 1, own.a);
        letters.push_back({place, drawn.source, own});
    }
}

void TextMesh::Draw(Painter& painter, Vector2 corner) const {
    for (const Run& run : runs) {
        painter.DrawGlyphs(std::span(letters).subspan(run.first, run.count), *run.texture, corner);
    }
    // Pictures come after all letters and so lie on top where they overlap.
    for (const Picture& picture : pictures) {
        Rect place = picture.place;
        painter.DrawSprite(
            {place.x + corner.x, place.y + corner.y, place.width, place.height}, *picture.sprite,
            picture.color);
    }
}

void TextMesh::AddTo(Geometry& geometry, Vector2 corner) const {
    for (const Run& run : runs) {
        Paint paint;
        paint.texture = run.texture;
        geometry.SetPaint(paint);
        geometry.AddGlyphs(std::span(letters).subspan(run.first, run.count), corner);
    }
    for (const Picture& picture : pictures) {
        Paint paint;
        paint.texture = picture.sprite->texture.get();
        paint.part = picture.sprite->area;
        geometry.SetPaint(paint);
        Rect place = picture.place;
        geometry.AddQuad(
            {place.x + corner.x, place.y + corner.y, place.width, place.height}, {0, 0, 1, 1}, picture.color);
    }
}

}
