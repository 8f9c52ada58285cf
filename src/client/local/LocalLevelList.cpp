/*
 * Keeps the player's levels in a single file under "levels/local" in the data folder, and writes
 * the list there whole.
 */
#include "src/client/local/LocalLevelList.h"

#include "engine/files/Folders.h"
#include "src/client/local/LocalFile.h"

namespace Brastel {

LocalFile LocalLevelList::GetFile() {
    static constexpr LocalFileKind KIND{"levelList", "local level list", "L", 3, 4};
    return {KIND, Folders::Data() + "/levels/local"};
}

void LocalLevelList::Save() const { GetFile().SaveOrTell(ToJson(*this)); }

}
