#include "src/client/local/LocalProgress.h"

#include <algorithm>

#include "engine/files/Folders.h"
#include "src/client/local/LocalFile.h"

namespace Brastel {

LocalFile LocalProgress::GetFile() {
    static constexpr LocalFileKind KIND{"progress", "local progress", "P", 3, 4};
    return {KIND, Folders::Data()};
}

MedalType LocalProgress::GetMedal(const std::string& levelId, int32_t levelVersion) const {
    MedalType medal{};
    for (const Levels* levels : {&localLevelProgresses, &pendingLevelProgresses}) {
        const auto* versions = levels->Find(levelId);
        const LocalLevelProgress* found = versions ? versions->Find(levelVersion) : nullptr;
        if (found) medal = std::max(medal, found->medalType);
    }
    return medal;
}

void LocalProgress::Save() const { GetFile().SaveOrTell(ToJson(*this)); }

}
