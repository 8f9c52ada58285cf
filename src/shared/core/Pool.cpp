/*
 * Lists the shelves, each of which enters itself when its type is first used, and logs their free
 * and made objects.
 */
#include "src/shared/core/Pool.h"

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"

namespace Brastel {

Pool::ShelfBase::ShelfBase(const std::type_info& type) : type(type) { Shelves().push_back(this); }

std::vector<Pool::ShelfBase*>& Pool::Shelves() {
    // Made on first call, so it exists before any shelf registers.
    static std::vector<ShelfBase*> shelves;
    return shelves;
}

void Pool::DumpInfo() {
    std::string info = "Pool info:\n";
    for (const ShelfBase* shelf : Shelves()) {
        if (shelf->total == 0) continue;
        info += TypeName(shelf->type) + ": " + std::to_string(shelf->Available()) + " (" +
                std::to_string(shelf->total) + ")\n";
    }
    Log::Info(info);
}

}
