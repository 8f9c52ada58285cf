// Which versions of the game may see what the servers offer: news, skins, cups.
#pragma once

#include "src/shared/core/VersionUtils.h"

namespace Brastel {

// What asks for no version is for all of them.
inline bool MeetsRequiredVersion(std::string_view requiredVersion, std::string_view version = APP_VERSION) {
    return requiredVersion.empty() || VersionUtils::IsRequiredVersion(version, requiredVersion);
}

}
