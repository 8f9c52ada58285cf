// Where textures keep their pixels once there are graphics, as textures and triangles see it.
#pragma once

#include <span>

#include "engine/draw/Texture.h"

namespace Brastel {

class TextureStore {
public:
    static constexpr uint32_t SHARED = 1;  // the page of all small textures

    static TextureStore* Current() { return current; }  // null without graphics

    // The texture's place; brings the pixels there first.
    virtual const TexturePlace& Bring(const Texture& texture) = 0;
    virtual void Write(
        const Texture& texture, Vector2Int corner, Vector2Int size, std::span<const uint8_t> pixels) = 0;
    virtual Bytes Read(const Texture& texture) = 0;
    virtual void Copy(
        const Texture& source, Vector2Int sourceCorner, Vector2Int size, const Texture& target,
        Vector2Int corner) = 0;
    virtual void Free(const Texture& texture) = 0;
    // Back to memory; what was drawn with it has to find its new place.
    virtual void Withdraw(const Texture& texture) = 0;

protected:
    TextureStore() { current = this; }
    ~TextureStore() { current = nullptr; }

private:
    static inline TextureStore* current = nullptr;
};

}
