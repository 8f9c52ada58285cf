// Which objects the scripts of a level can get hold of, and what they see of the groups around them.
//
// Scripts name objects by numbers and tags, or come to them from others. What is known in the run alone, say
// a variable or what was touched, is taken for any object that some script gets hold of.
#pragma once

#include "engine/data/OrderedSet.h"

namespace Brastel {

struct LevelData;

struct ScriptReach {
    explicit ScriptReach(const LevelData& level);

    OrderedSet<int32_t> held;
    // Those whose place in the group around them is asked for or set, and those whose size and angle there
    // are.
    OrderedSet<int32_t> placedInGroup, turnedInGroup;
    bool asksForLayers = false;
};

}
