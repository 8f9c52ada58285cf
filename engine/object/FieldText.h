// Reads the values that templates write as text: "3.5", "true", "1 2", "#ff004a", "ADDITIVE", "a, b".
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Rect.h"
#include "engine/base/Vector.h"
#include "engine/data/Describe.h"

namespace Brastel {

// Each answers whether the whole text is a value of that type, and leaves the value alone when not.
bool ParseField(std::string_view text, bool& value);
bool ParseField(std::string_view text, int32_t& value);
bool ParseField(std::string_view text, int64_t& value);
bool ParseField(std::string_view text, float& value);
bool ParseField(std::string_view text, double& value);
bool ParseField(std::string_view text, std::string& value);
bool ParseField(std::string_view text, Vector2& value);  // "x y"; one number serves for both
bool ParseField(std::string_view text, Vector3& value);  // "x y" or "x y z"
bool ParseField(std::string_view text, Vector2Int& value);
bool ParseField(std::string_view text, Rect& value);   // "x y width height"
bool ParseField(std::string_view text, Color& value);  // "#rrggbb", "#rrggbbaa" or a name of the theme

template <DescribedEnum T>
bool ParseField(std::string_view text, T& value) {
    return TryParseEnum(text, value);
}

// Elements are parted by commas.
std::vector<std::string_view> SplitFieldList(std::string_view text);
template <class T>
    requires requires(std::string_view text, T& value) { ParseField(text, value); }
bool ParseField(std::string_view text, std::vector<T>& values) {
    std::vector<T> read;
    for (std::string_view part : SplitFieldList(text)) {
        T value{};
        if (!ParseField(part, value)) return false;
        read.push_back(std::move(value));
    }
    values = std::move(read);
    return true;
}

// Colours that texts may call by name: the theme registers its palette here.
void SetNamedColor(std::string name, Color color);
bool FindNamedColor(std::string_view name, Color& color);

}
