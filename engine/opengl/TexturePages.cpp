#include "engine/opengl/TexturePages.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/base/Log.h"

namespace Brastel {

namespace {

void Premultiply(std::span<const uint8_t> from, uint8_t* to) {
    for (size_t n = 0; n + 3 < from.size(); n += 4) {
        uint32_t alpha = from[n + 3];
        for (int c = 0; c < 3; ++c) {
            uint32_t product = from[n + c] * alpha + 128;
            to[n + c] = uint8_t((product + (product >> 8)) >> 8);
        }
        to[n + 3] = uint8_t(alpha);
    }
}

uint32_t MakeArray(int width, int height, int layers) {
    uint32_t name = 0;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D_ARRAY, name);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, width, height, layers);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
        glTexParameteri(GL_TEXTURE_2D_ARRAY, filter, GL_LINEAR);
    }
    for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glTexParameteri(GL_TEXTURE_2D_ARRAY, axis, GL_CLAMP_TO_EDGE);
    }
    return name;
}

// Work on framebuffers that leaves no trace in the state.
struct KeepFramebuffers {
    GLint read = 0, draw = 0;
    KeepFramebuffers() {
        glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &read);
        glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &draw);
        glDisable(GL_SCISSOR_TEST);
    }
    ~KeepFramebuffers() {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(read));
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, GLuint(draw));
    }
};

}

TexturePages::TexturePages() {
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glGenFramebuffers(1, &readFrame);
    glGenFramebuffers(1, &drawFrame);
}

TexturePages::~TexturePages() {
    while (!textures.empty()) Withdraw(*textures.back());
    glDeleteTextures(1, &shared);
    glDeleteFramebuffers(1, &readFrame);
    glDeleteFramebuffers(1, &drawFrame);
}

void TexturePages::DivideByAlpha(Bytes& pixels) {
    for (size_t n = 0; n + 3 < pixels.size(); n += 4) {
        uint32_t alpha = pixels[n + 3];
        if (alpha == 0 || alpha == 255) continue;
        for (int c = 0; c < 3; ++c) {
            pixels[n + c] = uint8_t(std::min((pixels[n + c] * 255 + alpha / 2) / alpha, 255u));
        }
    }
}

void TexturePages::Attach(uint32_t target, const TexturePlace& place) {
    glBindFramebuffer(target, target == GL_READ_FRAMEBUFFER ? readFrame : drawFrame);
    glFramebufferTextureLayer(target, GL_COLOR_ATTACHMENT0, NameOf(place.page), 0, place.layer);
}

void TexturePages::AddLayers() {
    int grown = layerCapacity + 1;  // each has 16 MB, and programs need few
    uint32_t larger = MakeArray(Texture::PAGE_SIDE, Texture::PAGE_SIDE, grown);
    if (shared) {
        KeepFramebuffers keep;
        for (int layer = 0; layer < layerCapacity; ++layer) {
            Attach(GL_READ_FRAMEBUFFER, {SHARED, uint16_t(layer)});
            glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, Texture::PAGE_SIDE,
                                Texture::PAGE_SIDE);
        }
        glDeleteTextures(1, &shared);
    }
    shared = larger;
    layerCapacity = grown;
}

// --- Space ------------------------------------------------------------------------------------------------

bool TexturePages::TakeGap(Shelf& shelf, int width, int& x) {
    for (Span& gap : shelf.gaps) {
        if (gap.width < width) continue;
        x = gap.x;
        gap.x += width;
        gap.width -= width;
        std::erase_if(shelf.gaps, [](const Span& g) { return g.width == 0; });
        return true;
    }
    return false;
}

TexturePages::Shelf* TexturePages::AddShelf(int height) {
    for (size_t layer = 0; layer < layerTops.size(); ++layer) {
        if (Texture::PAGE_SIDE - layerTops[layer] < height) continue;
        shelves.push_back({int(layer), layerTops[layer], height, {{0, Texture::PAGE_SIDE}}});
        layerTops[layer] += height;
        return &shelves.back();
    }
    return nullptr;
}

TexturePlace TexturePages::Allocate(Vector2Int size) {
    // First the lowest shelf that is high enough without much waste; then a new one.
    int wanted = std::min((size.y + 7) / 8 * 8, Texture::PAGE_SIDE), x = 0;
    auto take = [&](int highest) -> Shelf* {
        Shelf* best = nullptr;
        for (Shelf& shelf : shelves) {
            if (shelf.height < size.y || shelf.height > highest || (best && best->height <= shelf.height))
                continue;
            if (std::ranges::any_of(shelf.gaps, [&](const Span& gap) { return gap.width >= size.x; }))
                best = &shelf;
        }
        return best && TakeGap(*best, size.x, x) ? best : nullptr;
    };
    Shelf* shelf = take(wanted + wanted / 4);
    if (!shelf && (shelf = AddShelf(wanted))) TakeGap(*shelf, size.x, x);
    if (!shelf) shelf = take(Texture::PAGE_SIDE);
    if (!shelf) {
        if (int(layerTops.size()) == layerCapacity) AddLayers();
        layerTops.push_back(0);
        shelf = AddShelf(wanted);
        TakeGap(*shelf, size.x, x);
    }
    return {SHARED, uint16_t(shelf->layer), uint16_t(x), uint16_t(shelf->y)};
}

void TexturePages::Free(const Texture& texture) {
    TexturePlace place = texture.place;
    texture.place = {};
    textures[place.listed] = textures.back();
    textures[place.listed]->place.listed = place.listed;
    textures.pop_back();
    if (place.page != SHARED) {
        uint32_t name = NameOf(place.page);
        glDeleteTextures(1, &name);
        return;
    }
    auto shelf = std::ranges::find_if(
        shelves, [&](const Shelf& s) { return s.layer == place.layer && s.y == place.y; });
    auto& gaps = shelf->gaps;
    auto next = std::ranges::find_if(gaps, [&](const Span& gap) { return gap.x > place.x; });
    next = gaps.insert(next, {place.x, texture.size.x});
    if (next + 1 != gaps.end() && next->x + next->width == (next + 1)->x) {
        next->width += (next + 1)->width;
        gaps.erase(next + 1);
    }
    if (next != gaps.begin() && (next - 1)->x + (next - 1)->width == next->x) {
        (next - 1)->width += next->width;
        gaps.erase(next);
    }
    // Empty shelves at the top of a layer give their height back.
    for (bool found = true; found;) {
        found = false;
        for (size_t n = 0; n < shelves.size() && !found; ++n) {
            const Shelf& s = shelves[n];
            found = s.y + s.height == layerTops[s.layer] && s.gaps.size() == 1 &&
                    s.gaps[0].width == Texture::PAGE_SIDE;
            if (!found) continue;
            layerTops[s.layer] = s.y;
            shelves.erase(shelves.begin() + std::ptrdiff_t(n));
        }
    }
}

void TexturePages::Withdraw(const Texture& texture) {
    texture.pixels = Read(texture);
    Free(texture);
    ++moves;
}

// --- Pixels -----------------------------------------------------------------------------------------------

const TexturePlace& TexturePages::Bring(const Texture& texture) {
    static const TexturePlace NOTHING{SHARED};
    if (texture.place.page) return texture.place;
    Vector2Int size = texture.size;
    if (size.x == 0 || size.y == 0) return NOTHING;
    if (size.x <= Texture::PAGE_SIDE && size.y <= Texture::PAGE_SIDE) {
        texture.place = Allocate(size);
    } else {
        texture.place = {OwnPage(MakeArray(size.x, size.y, 1))};
    }
    texture.place.listed = int32_t(textures.size());
    textures.push_back(&texture);
    Write(texture, {0, 0}, size, texture.Pixels());
    Bytes().swap(texture.pixels);
    return texture.place;
}

void TexturePages::Write(const Texture& texture, Vector2Int corner, Vector2Int size,
                         std::span<const uint8_t> pixels) {
    scratch.resize(size_t(size.x) * size.y * 4);
    Premultiply(pixels.first(scratch.size()), scratch.data());
    const TexturePlace& place = texture.place;
    glBindTexture(GL_TEXTURE_2D_ARRAY, NameOf(place.page));
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, place.x + corner.x, place.y + corner.y, place.layer, size.x,
                    size.y, 1, GL_RGBA, GL_UNSIGNED_BYTE, scratch.data());
    if (scratch.size() > (1 << 20)) Bytes().swap(scratch);
}

Bytes TexturePages::Read(const Texture& texture) {
    KeepFramebuffers keep;
    Attach(GL_READ_FRAMEBUFFER, texture.place);
    Bytes pixels(size_t(texture.size.x) * texture.size.y * 4);
    glReadPixels(texture.place.x, texture.place.y, texture.size.x, texture.size.y, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.data());
    DivideByAlpha(pixels);
    return pixels;
}

void TexturePages::Copy(const Texture& source, Vector2Int sourceCorner, Vector2Int size,
                        const Texture& target, Vector2Int corner) {
    // Both must have their places before either is read: the pages may grow.
    Bring(source);
    const TexturePlace& to = Bring(target);
    const TexturePlace& from = source.place;
    KeepFramebuffers keep;
    Attach(GL_READ_FRAMEBUFFER, from);
    Attach(GL_DRAW_FRAMEBUFFER, to);
    int x = from.x + sourceCorner.x, y = from.y + sourceCorner.y;
    int toX = to.x + corner.x, toY = to.y + corner.y;
    glBlitFramebuffer(x, y, x + size.x, y + size.y, toX, toY, toX + size.x, toY + size.y, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
}

}
