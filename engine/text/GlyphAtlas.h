// Letters drawn to textures, each at exactly the size at which it is shown, so that type is crisp everywhere.
#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/base/Rect.h"

namespace Brastel {

class Font;
class Texture;

// A glyph as a part of a texture. `place` leads from the pen, in whole pixels.
struct AtlasGlyph {
    const Texture* texture;
    Rect place, source;
};

class GlyphAtlas {
public:
    GlyphAtlas();
    static GlyphAtlas& Current();
    ~GlyphAtlas();

    // Sizes are rounded to quarters of a pixel. `quarter` (0 to 3) moves the glyph that part of a pixel to
    // the right: letters keep their exact distances.
    const AtlasGlyph& Get(const Font& font, uint32_t glyph, float pixelSize, int quarter, float outline);

    // Grows when the atlas starts anew, as too much had gathered. Glyphs from before are then gone.
    int Generation() const { return generation; }

private:
    struct Key {
        const Font* font;
        uint32_t glyph;
        uint16_t size, outline;  // in quarters of a pixel
        uint8_t quarter;

        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        size_t operator()(const Key& key) const;
    };
    // Filled in rows from the bottom.
    struct Page {
        std::shared_ptr<Texture> texture;
        int x = 0, y = 0, rowHeight = 0;
    };

    void Tidy();
    Page& MakeRoom(int width, int height);

    std::unordered_map<Key, AtlasGlyph, KeyHash> glyphs;
    std::vector<Page> pages;
    int generation = 0;
};

}
