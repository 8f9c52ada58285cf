// Which objects and layers a level names by their numbers: in links of buttons, in triggers, in scripts.
//
// A number means something in its own level only, and only as long as nothing else gets it. Whoever numbers
// objects anew, or carries a record to another level, changes what names them:
//
//     ChangeLinks(*button, [&](int32_t id) { return newIds.GetOr(id, id); });
#pragma once

#include <functional>

#include "engine/data/OrderedSet.h"
#include "src/shared/level/LevelData.h"

namespace Brastel {

// Gives the number that is to stand there instead; 0 names nothing, and lists leave it out.
using LinkChange = std::function<int32_t(int32_t id)>;

// For objects, object tiles, both kinds of scripts and lists of actions (ObjectLinks.cpp has all). Where
// several objects come together, as in a template, only what leads out of them counts.
template <class Record>
void ChangeLinks(
    Record& record, const LinkChange& object, const LinkChange& layer = [](int32_t id) { return id; });

// For what comes from another level, where these numbers are those of others.
template <class Record>
void ForgetLinks(Record& record) {
    const LinkChange none = [](int32_t) { return 0; };
    ChangeLinks(record, none, none);
}

// All that a level names, whether it is there or not.
struct ObjectLinks {
    explicit ObjectLinks(const LevelData& level);
    OrderedSet<int32_t> objects, layers;
};

}
