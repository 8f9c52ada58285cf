// The file of the local data: in the data folder, or in that of a player who has left.
#pragma once

#include "engine/files/Folders.h"
#include "src/client/local/LocalFile.h"

namespace Brastel {

inline LocalFile GetLocalDataFile(const std::string& folder = Folders::Data()) {
    static constexpr LocalFileKind KIND{"localData", "local data", "D", 3, 4};
    return {KIND, folder};
}

}
