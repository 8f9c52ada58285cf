/*
 * Keeps drawn glyphs in the pages of textures. Get looks a glyph up by font, size, outline and
 * shift; when it is new, the font draws it, MakeRoom finds it a place and Get writes it there.
 * Tidy empties everything once too many pages have gathered, and `generation` then tells holders
 * that their glyphs are gone.
 */
#include "engine/text/GlyphAtlas.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Texture.h"
#include "engine/object/Runtime.h"
#include "engine/text/Font.h"

namespace Brastel {

namespace {

constexpr int PAGE_SIDE = 1024;
constexpr size_t MOST_PAGES = 8;
// Larger letters are drawn at this size and stretched.
constexpr float LARGEST_SIZE = 400;

}

size_t GlyphAtlas::KeyHash::operator()(const Key& key) const {
    size_t hash = std::hash<const void*>()(key.font);
    for (size_t part : {size_t(key.glyph), size_t(key.size) << 16 | key.outline, size_t(key.quarter)}) {
        hash = (hash ^ part) * 0x9E3779B97F4A7C15ull;
        hash ^= hash >> 32;
    }
    return hash;
}

GlyphAtlas& GlyphAtlas::Current() { return Runtime::Current().Service<GlyphAtlas>(); }

GlyphAtlas::GlyphAtlas() {
    Runtime::Current().AddPhaseWork(FramePhase::UPDATE, [this] { Tidy(); });
}

GlyphAtlas::~GlyphAtlas() = default;

void GlyphAtlas::Tidy() {
    // Done in the update phase and not in Get, so that glyphs fetched one after another stay valid
    // together.
    if (pages.size() <= MOST_PAGES) return;
    glyphs.clear();
    pages.clear();
    ++generation;
}

GlyphAtlas::Page& GlyphAtlas::MakeRoom(int width, int height) {
    // Looks just at the newest page. At x 1000 a width of 30 passes the side of 1024, so a new row
    // begins above the tallest glyph of the last. Get moves `x` on once the glyph is written.
    if (!pages.empty()) {
        Page& page = pages.back();
        if (page.x + width > PAGE_SIDE) {
            page.x = 0;
            page.y += page.rowHeight;
            page.rowHeight = 0;
        }
        if (page.y + height <= PAGE_SIDE) return page;
    }
    pages.push_back({std::make_shared<Texture>(PAGE_SIDE, PAGE_SIDE)});
    return pages.back();
}

const AtlasGlyph& GlyphAtlas::Get(
    const Font& font, uint32_t glyph, float pixelSize, int quarter, float outline) {
    // Size 800 is drawn at 400 with a stretch of 2; an outline of 4 pixels is then drawn with 2,
    // which is 8 quarters in the key.
    float drawnSize = std::clamp(pixelSize, 1.0f, LARGEST_SIZE);
    float stretch = pixelSize / drawnSize;
    Key key{
        &font, glyph, uint16_t(std::lround(drawnSize * 4)), uint16_t(std::lround(outline / stretch * 4)),
        uint8_t(quarter)};
    auto [found, isNew] = glyphs.try_emplace(key);
    AtlasGlyph& entry = found->second;
    if (!isNew) return entry;

    // Draws from the rounded values of the key, so that the picture suits whatever size finds it
    // later.
    GlyphMask mask = font.Draw(glyph, float(key.size) / 4, float(quarter) / 4, float(key.outline) / 4);
    // A free pixel around each keeps neighbours apart.
    Page& page = MakeRoom(mask.width + 2, mask.height + 2);
    Vector2Int corner{page.x + 1, page.y + 1};
    entry.texture = page.texture.get();
    // The lower edge lies at top - height: a top of 10 and a height of 12 reach 2 pixels below the
    // baseline.
    entry.place =
        Rect{float(mask.left), float(mask.top - mask.height), float(mask.width), float(mask.height)};
    entry.source = {
        float(corner.x) / PAGE_SIDE, float(corner.y) / PAGE_SIDE, entry.place.width / PAGE_SIDE,
        entry.place.height / PAGE_SIDE};
    if (stretch != 1) {
        entry.place = {
            entry.place.x * stretch, entry.place.y * stretch, entry.place.width * stretch,
            entry.place.height * stretch};
    }
    // A blank has no pixels but keeps its entry, so that it isn't drawn again.
    if (mask.width == 0 || mask.height == 0) return entry;
    // Textures count their rows from the bottom.
    const bool isPicture = !mask.colors.empty();
    const std::vector<uint8_t>& bytes = isPicture ? mask.colors : mask.coverage;
    const int rowLength = mask.width * (isPicture ? 4 : 1);
    std::vector<uint8_t> rows;
    rows.reserve(bytes.size());
    for (int row = mask.height; row-- > 0;) {
        auto start = bytes.begin() + row * rowLength;
        rows.insert(rows.end(), start, start + rowLength);
    }
    if (isPicture) {
        page.texture->Write(corner, {mask.width, mask.height}, rows);
    } else {
        page.texture->WriteAlpha(corner, {mask.width, mask.height}, rows);
    }
    page.x += mask.width + 2;
    page.rowHeight = std::max(page.rowHeight, mask.height + 2);
    return entry;
}

}
