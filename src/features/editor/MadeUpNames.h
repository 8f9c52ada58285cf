// Names that the program gives to what nobody has named yet. Whoever taps such a name wants another one, so
// it is selected whole.
#pragma once

#include <string_view>

namespace Brastel {

// Whether a name is that beginning and a number: "Script 2".
inline bool IsNumbered(std::string_view name, std::string_view beginning) {
    return name.starts_with(beginning) && name.size() > beginning.size() &&
           name.find_first_not_of("0123456789", beginning.size()) == std::string_view::npos;
}

}
