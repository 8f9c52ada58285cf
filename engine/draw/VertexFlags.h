// What the shader does with a vertex; Shaders.h holds the same numbers.
#pragma once

#include <cstdint>

namespace Brastel::VertexFlags {

inline constexpr uint16_t TEXTURE = 1;   // has a texture
inline constexpr uint16_t REPEAT = 2;    // which repeats
inline constexpr uint16_t GRADIENT = 4;  // `shape` is the area of a gradient texture
inline constexpr uint16_t ADDITIVE = 8;  // adds light
inline constexpr uint16_t BOX = 16;      // `shape` is a rounded box around the middle of the texture places
inline constexpr uint16_t HOLE = 32;     // the outside of that box
inline constexpr uint16_t BEHIND = 64;   // the texture lies behind everything, at the pixel's own place
inline constexpr uint16_t THIN = 128;    // smooth sides where v is 0 and 1

}
