// A link by which players invite each other: what it opens, and which one.
#pragma once

#include <string>

#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"

namespace Brastel {

DESCRIBED_ENUM(FirebaseLinkType, HALLOWEEN, CHRISTMAS, EASTER, LEVEL, LOBBY, PLAYER)

struct LinkWithParams {
    FirebaseLinkType type{};
    OrderedMap<std::string, std::string> parameters;  // all of the link, "link" with the name of its type too
};

}
