/*
 * Finds, overwrites and removes entries by a search on the key; Set searches before it appends, so
 * an id stands in the list at most once.
 */
#include "src/shared/level/objects/RavuPropertyMap.h"

#include <algorithm>

namespace Brastel {

const RavuPropertyValue* RavuPropertyMap::Find(RavuPrefabPropertyId id) const {
    const auto entry = std::ranges::find(entries, id, &Entry::key);
    return entry == entries.end() ? nullptr : &entry->value;
}

RavuPropertyValue* RavuPropertyMap::Find(RavuPrefabPropertyId id) {
    return const_cast<RavuPropertyValue*>(std::as_const(*this).Find(id));
}

void RavuPropertyMap::Set(RavuPrefabPropertyId id, RavuPropertyValue value) {
    // An overwritten value keeps its place in the order; a new id goes to the end.
    if (RavuPropertyValue* old = Find(id)) {
        *old = std::move(value);
    } else {
        entries.push_back({std::move(value), id});
    }
}

bool RavuPropertyMap::Remove(RavuPrefabPropertyId id) {
    return std::erase_if(entries, [id](const Entry& entry) { return entry.key == id; }) > 0;
}

}
