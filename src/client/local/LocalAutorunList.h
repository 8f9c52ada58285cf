// The autoruns that were written for one level.
#pragma once

#include <string>

#include "engine/data/Describe.h"
#include "src/shared/core/RecordList.h"
#include "src/shared/replay/Autorun.h"

namespace Brastel {

class LocalFile;

struct LocalAutorunList {
    int32_t version = 4;
    std::string levelId;
    RecordList<Autorun> autoruns;

    void Save() const;  // a failure is shown to the player
    static LocalFile GetFile(const std::string& levelId);
};
DESCRIBE(LocalAutorunList, version, levelId, autoruns)

}
