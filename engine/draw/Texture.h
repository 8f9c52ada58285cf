// A picture that can be drawn: RGBA, 8 bits a channel, row 0 at the bottom.
//
// A texture works without a display too; it then keeps its pixels in memory. With one they move to the
// graphics side when it is first drawn, where all textures share a few large pages, so that things with
// different pictures still go out together. A side of up to Texture::PAGE_SIDE fits into a page; a larger
// texture stands alone. Main thread only.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>

#include "engine/base/Color.h"
#include "engine/base/Vector.h"
#include "engine/files/Picture.h"

namespace Brastel {

enum class TextureEdge { CLAMP, REPEAT };

// Where the pixels of a texture lie on the graphics side.
struct TexturePlace {
    uint32_t page = 0;  // which texture array (TexturePages.h); 0: the pixels are in memory
    uint16_t layer = 0, x = 0, y = 0;
    int32_t listed = -1;  // place in the list of all that are there
};

class Texture {
public:
    static constexpr int PAGE_SIDE = 2048;

    // Transparent. It takes no memory before it is written to or drawn: all that bounds need is a size.
    Texture(int width, int height, TextureEdge edge = TextureEdge::CLAMP);
    explicit Texture(const Picture& picture, TextureEdge edge = TextureEdge::CLAMP);
    Texture(Vector2Int size, Bytes rowsFromBottom);
    // Asks for its picture, of that size, when somebody first needs the pixels.
    Texture(Vector2Int size, TextureEdge edge, std::function<Picture()> source);
    ~Texture();
    Texture(const Texture&) = delete;

    static const std::shared_ptr<Texture>& White();
    // What is shown in place of a picture that is missing.
    static const std::shared_ptr<Texture>& Missing();

    Vector2Int Size() const { return size; }
    TextureEdge Edge() const { return edge; }

    // Replaces everything; the texture takes the picture's size.
    void Write(const Picture& picture);
    // Replaces a part: rows from the bottom, four bytes a pixel. What lies outside is an ArgumentError.
    void Write(Vector2Int corner, Vector2Int partSize, std::span<const uint8_t> pixels);
    // The same with one byte a pixel, which becomes the alpha of white: glyphs, masks.
    void WriteAlpha(Vector2Int corner, Vector2Int partSize, std::span<const uint8_t> alphas);

    // On the graphics side where the pixels are there; the source may be destroyed right after.
    void CopyFrom(const Texture& source);  // of the same size
    void CopyFrom(const Texture& source, Vector2Int sourceCorner, Vector2Int partSize, Vector2Int corner);

    Picture Read() const;
    // The colour at a place in fractions, between pixels mixed. Brings the pixels back to memory.
    Color Sample(Vector2 place);

private:
    friend class TexturePages;

    Bytes& Pixels() const;  // those in memory
    void Check(Vector2Int corner, Vector2Int partSize) const;

    Vector2Int size;
    TextureEdge edge;
    // Rows from the bottom. Empty as long as nothing was written, and once they are on the graphics side.
    mutable Bytes pixels;
    mutable std::function<Picture()> source;  // until it was asked
    mutable TexturePlace place;
};

}
