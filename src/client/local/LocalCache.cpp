/*
 * Stores the whole cache as one file in the data folder; reading and writing hand their errors
 * back, deleting only logs them.
 */
#include "src/client/local/LocalCache.h"

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "src/client/local/LocalFile.h"

namespace Brastel {

static LocalFile GetFile() {
    // The last value turns keepsUnreadable off: a cache that can't be read is simply overwritten
    // by the next save.
    static constexpr LocalFileKind KIND{"localCache", "local cache", "C", 1, 1, false};
    return {KIND, Folders::Data()};
}

bool LocalCache::Save(std::exception_ptr& exception) const {
    return GetFile().Save(ToJson(*this), exception);
}

std::unique_ptr<LocalCache> LocalCache::Load(std::exception_ptr& exception) {
    return GetFile().Load<LocalCache>(exception);
}

void LocalCache::Clear() {
    try {
        Files::Delete(GetFile().GetPath());
    } catch (...) {
        Log::Error("can't delete the local cache: " + Log::CurrentException());
    }
}

}
