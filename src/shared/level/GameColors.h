// Colours that always mean the same, whatever the theme.
#pragma once

#include "engine/base/Color.h"

namespace Brastel {

inline constexpr Color KILL_COLOR = Color::FromBytes(255, 0, 74);
inline constexpr Color PURPLE_COLOR = Color::FromBytes(127, 42, 255);
inline constexpr Color DARK_PURPLE_COLOR = Color::FromBytes(85, 0, 212);
inline constexpr Color GREEN_COLOR = Color::FromBytes(0, 255, 102);
inline constexpr Color YELLOW_COLOR = Color::FromBytes(255, 255, 0);

}
