// What surfaces have in common: how they are laid on what lies behind them, and which textures colour them.
//
// The colour of a pixel is: the renderer's or vertex's colour, mixed with the gradient's second colour where
// the gradient texture is dark; times the colour texture; mixed with the tint by the tint's alpha. So a white
// gradient changes nothing, and a tint of (0, 0, 0, 0) is none.
#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "engine/base/Color.h"
#include "engine/data/Describe.h"
#include "engine/draw/Texture.h"

namespace Brastel {

enum class Blending : int32_t { ALPHA, ADDITIVE, SUBTRACTIVE };
DESCRIBE_ENUM(Blending, ALPHA, ADDITIVE, SUBTRACTIVE)

// Renderers share materials; change a copy, not one that is in use. Textures that are null count as white.
struct DrawMaterial {
    Blending blending = Blending::ALPHA;
    std::shared_ptr<Texture> texture;   // multiplies; sprites bring their own
    std::shared_ptr<Texture> gradient;  // white keeps the colour, black gives gradientColor
    Color gradientColor{0, 0, 0, 0};
    Color tint{0, 0, 0, 0};

    // The plain material of a blending.
    static const std::shared_ptr<const DrawMaterial>& Plain(Blending blending);
};

// What one renderer has different from its material. What is empty is the material's.
struct MaterialOverrides {
    std::shared_ptr<Texture> texture, gradient;
    std::optional<Color> gradientColor, tint;
};

// Templates name a plain material by its blending: "ADDITIVE".
bool ParseField(std::string_view text, std::shared_ptr<const DrawMaterial>& material);

}
