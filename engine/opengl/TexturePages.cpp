/*
 * Moves the pixels of textures between memory and OpenGL, and decides where on the pages they lie.
 * Bring gives a texture its place at the first use and uploads through Write, which multiplies by
 * alpha; Withdraw takes the pixels back through Read, which divides again, and then gives up the
 * place. The list of placed textures is the only record of taken space: Allocate searches it, and
 * each place holds its own index in it. All of this needs the OpenGL context to be current, the
 * destructor too.
 */
#include "engine/opengl/TexturePages.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/base/Log.h"

namespace Brastel {

namespace {

// Adding 128 and then the product's own high byte divides by 255 with correct rounding and without
// a division. 200 at alpha 128: 25600 + 128 = 25728, plus 100 is 25828, and the shift gives 100.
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

// The size is fixed once the storage is made, so growing means a new array. It stays bound when
// this returns, and AddLayer copies into it on the strength of that.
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
        // Blits obey the scissor test, so a rectangle left over from drawing would cut off part of
        // a copy.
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
    // Arrays that belong to single textures went with them in Free, so only the shared one
    // remains. If no layer was ever made its name is 0, which OpenGL ignores.
    glDeleteTextures(1, &shared);
    glDeleteFramebuffers(1, &readFrame);
    glDeleteFramebuffers(1, &drawFrame);
}

void TexturePages::DivideByAlpha(Bytes& pixels) {
    for (size_t n = 0; n + 3 < pixels.size(); n += 4) {
        uint32_t alpha = pixels[n + 3];
        // Alpha 0 has no colour to bring back, and 255 changes nothing.
        if (alpha == 0 || alpha == 255) continue;
        for (int c = 0; c < 3; ++c) {
            // Additive colours may exceed their alpha, hence the limit: 200 at alpha 100 would
            // give 510. The way there and back isn't exact: 200 at alpha 128 is stored as 100 and
            // returns as 199.
            pixels[n + c] = uint8_t(std::min((pixels[n + c] * 255 + alpha / 2) / alpha, 255u));
        }
    }
}

// Leaves its framebuffer bound, so callers hold a KeepFramebuffers around it.
void TexturePages::Attach(uint32_t target, const TexturePlace& place) {
    glBindFramebuffer(target, target == GL_READ_FRAMEBUFFER ? readFrame : drawFrame);
    glFramebufferTextureLayer(target, GL_COLOR_ATTACHMENT0, NameOf(place.page), 0, place.layer);
}

void TexturePages::AddLayer() {
    int grown = layerCapacity + 1;  // each has 16 MB, and programs need few
    uint32_t larger = MakeArray(Texture::PAGE_SIDE, Texture::PAGE_SIDE, grown);
    if (shared) {
        KeepFramebuffers keep;
        for (int layer = 0; layer < layerCapacity; ++layer) {
            // This still finds the old array, because shared changes only after the copy. Layers
            // keep their numbers, so the places of textures stay valid, but a name got from NameOf
            // before is not.
            Attach(GL_READ_FRAMEBUFFER, {SHARED, uint16_t(layer)});
            glCopyTexSubImage3D(
                GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, Texture::PAGE_SIDE, Texture::PAGE_SIDE);
        }
        glDeleteTextures(1, &shared);
    }
    shared = larger;
    layerCapacity = grown;
}

// --- Space ------------------------------------------------------------------------------------------------

TexturePlace TexturePages::Allocate(Vector2Int size) {
    struct Area {
        int x, y, right, top;
    };
    std::vector<Area> taken;
    for (int layer = 0;; ++layer) {
        // The search ends here at the latest: a new layer is empty, and whatever is no larger than
        // a page fits at (0, 0).
        if (layer == layerCapacity) AddLayer();
        taken.clear();
        for (const Texture* texture : textures) {
            const TexturePlace& place = texture->place;
            if (place.page != SHARED || place.layer != layer) continue;
            taken.push_back({place.x, place.y, place.x + texture->size.x, place.y + texture->size.y});
        }
        // One row above the highest that fits, so each position that fits beats it. For a height
        // of 100 it is PAGE_SIDE - 99, and the test after the search then sees PAGE_SIDE + 1: no
        // room in this layer.
        int bestX = 0, bestY = Texture::PAGE_SIDE - size.y + 1;  // too high
        const auto consider = [&](int x, int y) {
            if (x + size.x > Texture::PAGE_SIDE || std::pair(y, x) >= std::pair(bestY, bestX)) return;
            const bool isFree = std::ranges::none_of(taken, [&](const Area& area) {
                return x < area.right && area.x < x + size.x && y < area.top && area.y < y + size.y;
            });
            if (isFree) bestX = x, bestY = y;
        };
        consider(0, 0);
        for (const Area& area : taken) {
            consider(area.right, area.y);
            consider(area.x, area.top);
        }
        if (bestY + size.y <= Texture::PAGE_SIDE)
            return {SHARED, uint16_t(layer), uint16_t(bestX), uint16_t(bestY)};
    }
}

void TexturePages::Free(const Texture& texture) {
    TexturePlace place = texture.place;
    texture.place = {};
    // The last texture fills the gap and learns its new index, so nothing else shifts. Space on a
    // shared page needs no more than this, as Allocate looks only at the list.
    textures[place.listed] = textures.back();
    textures[place.listed]->place.listed = place.listed;
    textures.pop_back();
    if (place.page == SHARED) return;
    uint32_t name = NameOf(place.page);
    glDeleteTextures(1, &name);
}

void TexturePages::Withdraw(const Texture& texture) {
    // Before Free, which forgets where the pixels lie.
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
    // Only now, since assigning the place above resets the index.
    texture.place.listed = int32_t(textures.size());
    textures.push_back(&texture);
    Write(texture, {0, 0}, size, texture.Pixels());
    Bytes().swap(texture.pixels);
    return texture.place;
}

void TexturePages::Write(
    const Texture& texture, Vector2Int corner, Vector2Int size, std::span<const uint8_t> pixels) {
    scratch.resize(size_t(size.x) * size.y * 4);
    Premultiply(pixels.first(scratch.size()), scratch.data());
    const TexturePlace& place = texture.place;
    glBindTexture(GL_TEXTURE_2D_ARRAY, NameOf(place.page));
    glTexSubImage3D(
        GL_TEXTURE_2D_ARRAY, 0, place.x + corner.x, place.y + corner.y, place.layer, size.x, size.y, 1,
        GL_RGBA, GL_UNSIGNED_BYTE, scratch.data());
    // A buffer of up to 1 MiB is kept for the next call: 512 by 512 pixels just stay within it,
    // one more row doesn't.
    if (scratch.size() > (1 << 20)) Bytes().swap(scratch);
}

Bytes TexturePages::Read(const Texture& texture) {
    KeepFramebuffers keep;
    Attach(GL_READ_FRAMEBUFFER, texture.place);
    Bytes pixels(size_t(texture.size.x) * texture.size.y * 4);
    glReadPixels(
        texture.place.x, texture.place.y, texture.size.x, texture.size.y, GL_RGBA, GL_UNSIGNED_BYTE,
        pixels.data());
    DivideByAlpha(pixels);
    return pixels;
}

void TexturePages::Copy(
    const Texture& source, Vector2Int sourceCorner, Vector2Int size, const Texture& target,
    Vector2Int corner) {
    // Both must have their places before either is read: the pages may grow.
    Bring(source);
    const TexturePlace& to = Bring(target);
    const TexturePlace& from = source.place;
    KeepFramebuffers keep;
    Attach(GL_READ_FRAMEBUFFER, from);
    Attach(GL_DRAW_FRAMEBUFFER, to);
    int x = from.x + sourceCorner.x, y = from.y + sourceCorner.y;
    int toX = to.x + corner.x, toY = to.y + corner.y;
    // Pixels are copied as they lie, multiplied by alpha, so they lose nothing to the rounding of
    // a way through memory.
    glBlitFramebuffer(
        x, y, x + size.x, y + size.y, toX, toY, toX + size.x, toY + size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}
