/*
 * Keeps a texture's pixels either in memory or in the TextureStore; a `place.page` other than 0
 * means the store. Reading and writing ask for that first and then either pass the work on or do
 * it on Pixels(), which creates the memory when it is first needed. A Picture has its rows from
 * the top and a texture from the bottom, so rows are turned on the way in and again in Read.
 */
#include "engine/draw/Texture.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "engine/base/Error.h"
#include "engine/draw/TextureStore.h"

namespace Brastel {

namespace {

Bytes RowsTurned(const Picture& picture) {
    size_t row = size_t(picture.width) * 4;
    Bytes turned(picture.pixels.size());
    for (int y = 0; y < picture.height; ++y) {
        std::memcpy(&turned[size_t(picture.height - 1 - y) * row], &picture.pixels[size_t(y) * row], row);
    }
    return turned;
}

// The constructors call this for their first member, so a bad size throws before any pixels are
// turned. A side of 0 is allowed.
Vector2Int CheckedSize(int width, int height) {
    if (width < 0 || height < 0 || width > LARGEST_PICTURE_SIDE || height > LARGEST_PICTURE_SIDE) {
        throw ArgumentError(
            "a texture of " + std::to_string(width) + " × " + std::to_string(height) + " pixels");
    }
    return {width, height};
}

}

Texture::Texture(int width, int height, TextureEdge edge) : size(CheckedSize(width, height)), edge(edge) {}

Texture::Texture(const Picture& picture, TextureEdge edge)
    : size(CheckedSize(picture.width, picture.height)), edge(edge), pixels(RowsTurned(picture)) {}

Texture::Texture(Vector2Int size, Bytes rowsFromBottom)
    : size(CheckedSize(size.x, size.y)), edge(TextureEdge::CLAMP), pixels(std::move(rowsFromBottom)) {
    if (pixels.size() != size_t(size.x) * size.y * 4)
        throw ArgumentError("pixels that don't fit the texture's size");
}

Texture::Texture(Vector2Int size, TextureEdge edge, std::function<Picture()> source)
    : size(CheckedSize(size.x, size.y)), edge(edge), source(std::move(source)) {}

Texture::~Texture() {
    if (place.page) TextureStore::Current()->Free(*this);
}

const std::shared_ptr<Texture>& Texture::White() {
    static const auto WHITE = std::make_shared<Texture>(Picture{2, 2, Bytes(16, 255)});
    return WHITE;
}

const std::shared_ptr<Texture>& Texture::Missing() {
    static const auto MISSING = [] {
        Picture picture{16, 16, {}};
        for (int n = 0; n < 256; ++n) {
            // Squares of 4 × 4 pixels: n / 4 changes every 4 pixels along a row, n / 64 every 4
            // rows of 16.
            bool dark = (n / 4 + n / 64) % 2;
            picture.pixels.insert(
                picture.pixels.end(), {uint8_t(dark ? 40 : 255), 0, uint8_t(dark ? 40 : 255), 255});
        }
        return std::make_shared<Texture>(picture);
    }();
    return MISSING;
}

// Not for a texture whose pixels are in the store: the memory is empty then, and this would fill
// it with transparent ones.
Bytes& Texture::Pixels() const {
    // The source is taken out before it is called, so it is asked once, even if it throws.
    if (source) pixels = RowsTurned(std::exchange(source, nullptr)());
    // Memory for a texture never written to is taken here, as zeros. For a source's picture this
    // changes only the length, not the rows, so its size has to be the one announced.
    pixels.resize(size_t(size.x) * size.y * 4);
    return pixels;
}

void Texture::Check(Vector2Int corner, Vector2Int partSize) const {
    // Compared with the room that is left instead of adding up, which could overflow: from corner
    // 10 in a width of 16 there are 6 pixels.
    if (corner.x < 0 || corner.y < 0 || partSize.x < 0 || partSize.y < 0 || partSize.x > size.x - corner.x ||
        partSize.y > size.y - corner.y) {
        throw ArgumentError("a part outside of its texture");
    }
}

void Texture::Write(const Picture& picture) {
    // Otherwise the next Pixels() would put the old source's picture over this one.
    source = nullptr;
    if (place.page && Vector2Int{picture.width, picture.height} == size)
        return Write({0, 0}, size, RowsTurned(picture));
    // Checked before Withdraw, so that a refused size doesn't cost the texture its place. `size`
    // itself changes last, so Withdraw still sees the old one.
    Vector2Int newSize = CheckedSize(picture.width, picture.height);
    if (place.page) TextureStore::Current()->Withdraw(*this);
    pixels = RowsTurned(picture);
    size = newSize;
}

void Texture::Write(Vector2Int corner, Vector2Int partSize, std::span<const uint8_t> rows) {
    Check(corner, partSize);
    size_t row = size_t(partSize.x) * 4;
    // The rows lie without gaps, at the width of the part and not of the texture.
    if (rows.size() < row * partSize.y) throw ArgumentError("fewer pixels than the part has");
    if (partSize.x == 0 || partSize.y == 0) return;
    if (place.page) return TextureStore::Current()->Write(*this, corner, partSize, rows);
    for (int y = 0; y < partSize.y; ++y) {
        // In a texture 16 wide the pixel at (3, 2) begins at byte (2 * 16 + 3) * 4 = 140.
        std::memcpy(&Pixels()[(size_t(corner.y + y) * size.x + corner.x) * 4], &rows[y * row], row);
    }
}

void Texture::WriteAlpha(Vector2Int corner, Vector2Int partSize, std::span<const uint8_t> alphas) {
    Bytes white(alphas.size() * 4, 255);
    // An alpha of 128 becomes 255, 255, 255, 128. If there are too few alphas for the part, Write
    // throws.
    for (size_t n = 0; n < alphas.size(); ++n) white[n * 4 + 3] = alphas[n];
    Write(corner, partSize, white);
}

void Texture::CopyFrom(const Texture& source) {
    if (source.size != size) throw ArgumentError("textures of different sizes");
    CopyFrom(source, {0, 0}, size, {0, 0});
}

void Texture::CopyFrom(
    const Texture& source, Vector2Int sourceCorner, Vector2Int partSize, Vector2Int corner) {
    source.Check(sourceCorner, partSize);
    Check(corner, partSize);
    if (partSize.x == 0 || partSize.y == 0 || &source == this) return;
    // One side in the store is enough; the other may still have its pixels in memory.
    if (source.place.page || place.page) {
        return TextureStore::Current()->Copy(source, sourceCorner, partSize, *this, corner);
    }
    for (int y = 0; y < partSize.y; ++y) {
        std::memcpy(
            &Pixels()[(size_t(corner.y + y) * size.x + corner.x) * 4],
            &source.Pixels()[(size_t(sourceCorner.y + y) * source.size.x + sourceCorner.x) * 4],
            size_t(partSize.x) * 4);
    }
}

Picture Texture::Read() const {
    Picture picture{size.x, size.y, place.page ? TextureStore::Current()->Read(*this) : Pixels()};
    picture.pixels = RowsTurned(picture);
    return picture;
}

Color Texture::Sample(Vector2 at) {
    if (place.page) TextureStore::Current()->Withdraw(*this);
    auto side = [](float fraction, int length, int& first, int& second) {
        // Colours sit in the middle of pixels, hence the half. With 4 pixels, 0.5 gives 1.5:
        // pixels 1 and 2, half each. At 0 it gives -0.5, and both neighbours become pixel 0. This
        // holds at the edges of repeating textures too, and what isn't finite counts as 0.
        float middle = std::clamp(std::isfinite(fraction) ? fraction : 0, 0.0f, 1.0f) * length - 0.5f;
        float floor = std::floor(middle);
        first = std::max(int(floor), 0);
        second = std::min(int(floor) + 1, length - 1);
        return middle - floor;
    };
    int left, right, bottom, top;
    float x = side(at.x, size.x, left, right), y = side(at.y, size.y, bottom, top);
    auto pixel = [&](int column, int row) {
        const uint8_t* p = &Pixels()[(size_t(row) * size.x + column) * 4];
        return Color::FromBytes(p[0], p[1], p[2], p[3]);
    };
    return Lerp(
        Lerp(pixel(left, bottom), pixel(right, bottom), x), Lerp(pixel(left, top), pixel(right, top), x), y);
}

}
