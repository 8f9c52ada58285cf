// Helpers of the records' texts, icons and colours.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Color.h"
#include "engine/data/Describe.h"
#include "engine/data/Text.h"

namespace Brastel {

// The name of an enumeration's value as keys of texts and names of sprites use it: "team_race".
template <DescribedEnum T>
std::string LowerCaseName(T value) {
    return ToLower(EnumName(value));
}

// The address of a picture of the interface: those that belong together share an atlas.
std::string UiSprite(std::string_view atlas, std::string_view name);

// A colour of the palette by its name; white, and a line in the log, when it has no such colour.
Color PaletteColor(std::string_view name);

}
