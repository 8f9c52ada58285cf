/*
 * Ties the progress to one file that lies directly in the data folder and is written whole.
 */
#include "src/client/local/LocalProgress.h"

#include "engine/files/Folders.h"
#include "src/client/local/LocalFile.h"

namespace Brastel {

LocalFile LocalProgress::GetFile() {
    static constexpr LocalFileKind KIND{"progress", "local progress", "P", 3, 4};
    return {KIND, Folders::Data()};
}

void LocalProgress::Save() const { GetFile().SaveOrTell(ToJson(*this)); }

}
