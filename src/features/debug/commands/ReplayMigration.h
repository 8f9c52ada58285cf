// Brings replays of the two oldest versions, which the game can't read any more, to the oldest one that it
// can. The frames keep their bits; only the bytes of each 32-bit word change their order.
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/object/Routine.h"

namespace Brastel::ReplayMigration {

// All those of old installs, which list their runs in plain files, "runList.json"; after that the downloaded
// ones are deleted. Or only the first one that is found. Each list takes a frame, and a damaged file ends it.
Routine MigrateReplays(bool allReplays);

// Both answer whether the file was an old one. They throw what is wrong with it, and leave it as it is then.
// A compressed one is a gzip stream; the footprint is for version 1, which has none of its own.
bool MigrateReplay(
    const std::string& filePath, bool compressed = false, std::span<const int16_t> entityFootprint = {});
bool MigrateCharacterReplay(const std::string& filePath);  // the run of a bot

}
