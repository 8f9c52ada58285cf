// The version of the game, and what asks for one.
#pragma once

#include <string_view>

namespace Brastel {

inline constexpr std::string_view APP_VERSION = "1.8.0";

namespace VersionUtils {

// Whether a version, by default this one, is at least the required one. Both have two to four numbers;
// anything else answers false. A missing number counts below 0: 1.2 comes before 1.2.0.
bool IsRequiredVersion(std::string_view version, std::string_view requiredVersion);
inline bool IsRequiredVersion(std::string_view requiredVersion) {
    return IsRequiredVersion(APP_VERSION, requiredVersion);
}

}
}
