// Values of scripts as texts: see LevelSource.h.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "src/shared/level/scripts/RavuScript.h"

namespace Brastel {

// What names in a source stand for.
struct SourceNames {
    std::map<std::string, int32_t, std::less<>> objects, layers, variables, scripts;
};

// A value that one of the categories accepts. Throws a FormatError.
RavuValuePtr ReadValue(
    std::string_view text, const std::vector<RavuValueCategory>& categories, const SourceNames& names);

}
