// The properties of one object, in the order in which they were set.
//
// An object has a handful of them and a level has thousands of objects, so this is a plain list that is
// searched from the front.
#pragma once

#include <vector>

#include "src/shared/level/objects/RavuPropertyValue.h"

namespace Brastel {

class RavuPropertyMap {
public:
    struct Entry {
        [[no_unique_address]] RavuPropertyValue value;
        RavuPrefabPropertyId key;  // fits into the end of the value, which saves a quarter of the memory
    };

    size_t Count() const { return entries.size(); }
    bool IsEmpty() const { return entries.empty(); }
    bool Has(RavuPrefabPropertyId id) const { return Find(id) != nullptr; }
    // Null when the object doesn't set it. Valid until the next change of the map.
    const RavuPropertyValue* Find(RavuPrefabPropertyId id) const;
    RavuPropertyValue* Find(RavuPrefabPropertyId id);

    void Set(RavuPrefabPropertyId id, RavuPropertyValue value);
    bool Remove(RavuPrefabPropertyId id);
    void Clear() { entries.clear(); }
    void Reserve(size_t count) { entries.reserve(count); }

    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    std::vector<Entry> entries;
};

}
