// Ids of things to wear, as commands check them.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Log.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

// Whether the catalogue has that id; the log lists all when not. `title` is what such a thing is called.
template <class Record>
bool IsKnown(const std::vector<Record>& catalogue, const std::string& id, std::string_view title) {
    std::string ids;
    for (const Record& record : catalogue) {
        if (record.id == id) return true;
        ids += (ids.empty() ? "" : ", ") + record.id;
    }
    Log::Error("invalid " + std::string(title) + ", possible values: " + ids);
    return false;
}

inline bool IsSkin(const std::string& id) { return IsKnown(GetCatalogues().skins, id, "skin"); }
inline bool IsGliderSkin(const std::string& id) {
    return IsKnown(GetCatalogues().gliderSkins, id, "glider skin");
}
inline bool IsHookSkin(const std::string& id) { return IsKnown(GetCatalogues().hookSkins, id, "hook skin"); }
inline bool IsTrail(const std::string& id, std::string_view title = "trail") {
    return IsKnown(GetCatalogues().blueprints, id, title);
}

}
