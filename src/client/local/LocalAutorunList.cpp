/*
 * Gives the autoruns of each level a file of their own under "autoruns" in the data folder, and
 * writes them there whole.
 */
#include "src/client/local/LocalAutorunList.h"

#include "engine/files/Folders.h"
#include "src/client/local/LocalFile.h"

namespace Brastel {

LocalFile LocalAutorunList::GetFile(const std::string& levelId) {
    static constexpr LocalFileKind KIND{"autorunList", "local autorun list", "AL", 3, 4};
    return {KIND, Folders::Data() + "/autoruns", levelId};
}

void LocalAutorunList::Save() const { GetFile(levelId).SaveOrTell(ToJson(*this)); }

}
