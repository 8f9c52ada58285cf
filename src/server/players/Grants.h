// Rights as they are given at the start: "USER=moderator".
#pragma once

#include <string>
#include <utility>

#include "src/server/Routes.h"

namespace Brastel {

// An ArgumentError for anything else.
std::pair<std::string, Right> ReadGrant(const std::string& text);

}
