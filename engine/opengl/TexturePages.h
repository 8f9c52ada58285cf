// The graphics side of textures: a few large pages that many textures share, so that what shows them can be
// drawn together. Only the opengl room includes this.
//
// Pages are layers of one texture array, which grows. A texture too large for a page, and each picture that
// is drawn into, has an array of its own. Pixels lie there multiplied by their alpha, so that mixing
// neighbours leaves no fringes. Each texture lies beside or above another one, as low as it can.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/draw/TextureStore.h"

namespace Brastel {

class TexturePages final : public TextureStore {
public:
    TexturePages();
    ~TexturePages();  // brings all pixels back to memory

    const TexturePlace& Bring(const Texture& texture) override;
    void Write(
        const Texture& texture, Vector2Int corner, Vector2Int size, std::span<const uint8_t> pixels) override;
    Bytes Read(const Texture& texture) override;
    void Copy(
        const Texture& source, Vector2Int sourceCorner, Vector2Int size, const Texture& target,
        Vector2Int corner) override;
    void Free(const Texture& texture) override;
    void Withdraw(const Texture& texture) override;
    int Moves() const { return moves; }  // how often that was

    // A page that is a texture array of its own: its name in OpenGL with a mark.
    static uint32_t OwnPage(uint32_t name) { return name | OWN; }
    uint32_t NameOf(uint32_t page) const { return page & OWN ? page & ~OWN : shared; }

    // Back to straight colours.
    static void DivideByAlpha(Bytes& pixels);

private:
    static constexpr uint32_t OWN = 0x80000000;

    TexturePlace Allocate(Vector2Int size);
    void AddLayer();
    void Attach(uint32_t target, const TexturePlace& place);

    uint32_t shared = 0;
    uint32_t readFrame = 0, drawFrame = 0;
    int layerCapacity = 0;
    int moves = 0;
    std::vector<const Texture*> textures;
    Bytes scratch;
};

}
