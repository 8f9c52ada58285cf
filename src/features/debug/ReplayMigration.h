// Brings replays of the two oldest versions, which the game can't read any more, to the oldest one that it
// can. The frames keep their bits; only the bytes of each 32-bit word change their order.
//
// Old installs list their runs in plain files, "runList.json". Each level's list takes a frame.
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "src/shared/core/Singleton.h"

namespace Brastel {

class ReplayMigration final : public Singleton<ReplayMigration> {
public:
    // All of them, after which the downloaded ones are deleted; or only the first one that is found. It ends
    // at a damaged file.
    void MigrateReplays(bool allReplays) { Run(Migrate(allReplays)); }

    // Both answer whether the file was an old one. They throw what is wrong with it, and leave it as it is
    // then. A compressed one is a gzip stream; the footprint is for version 1, which has none of its own.
    static bool MigrateReplay(const std::string& filePath, bool compressed = false,
                              std::span<const int16_t> entityFootprint = {});
    static bool MigrateCharacterReplay(const std::string& filePath);  // the run of a bot

private:
    Routine Migrate(bool allReplays);
};
DESCRIBE(ReplayMigration)

}
