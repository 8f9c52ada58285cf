// How properties of tiles and of script actions are named and shown.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"

namespace Brastel::PropertyTexts {

// The name of a property, with a note below if it may be left open.
std::string Title(std::string_view name, bool optional);
std::string Number(float value);  // at most three decimals
// What stands for the values of objects that differ.
inline constexpr std::string_view MIXED = "-";

// The objects by their names, a line for each; those that are gone say so.
std::string Links(const std::vector<int32_t>& entityIds);
void ShowLinks(Label& label, const std::vector<int32_t>& entityIds);
void ShowScript(Label& label, const std::string& scriptId);
// Of a text such as "shapes_decoration#star".
void ShowSprite(Image& image, std::string_view sprite);

}
