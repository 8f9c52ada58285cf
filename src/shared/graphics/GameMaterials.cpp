/*
 * Picks the plain material for a blend mode; only additive and subtractive keep a blending of
 * their own.
 */
#include "src/shared/graphics/GameMaterials.h"

namespace Brastel {

namespace {

Blending BlendingOf(BlendMode mode) {
    return mode == BlendMode::ADDITIVE || mode == BlendMode::SUBTRACTIVE ? Blending(mode) : Blending::ALPHA;
}

}

const std::shared_ptr<const DrawMaterial>& GetMaterial(BlendMode mode) {
    return DrawMaterial::Plain(BlendingOf(mode));
}

}
