// Brings replays of the two oldest versions, which the game can't read any more, to the oldest one that it
// can. The frames keep their bits; only the bytes of each 32-bit word change their order.
//
// Old installs list their runs in plain files, "runList.json". Each level's list takes a frame.
#pragma once

#include <string>

#include "engine/files/Bytes.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class ReplayMigration final : public Singleton<ReplayMigration> {
public:
    // All of them, after which the downloaded ones are deleted; or only the first one that is found.
    void MigrateReplays(bool allReplays) { Run(Migrate(allReplays)); }

    // Whether the file was an old one. Throws what is wrong with it, and leaves it as it is then.
    static bool MigrateReplay(const std::string& filePath);

private:
    Routine Migrate(bool allReplays);
    Routine MigrateFolder(std::string folder, bool isEditor, bool allReplays);

    int migratedCount = 0;
};
DESCRIBE(ReplayMigration)

}
