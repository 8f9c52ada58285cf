// Writes levels in the newest layout. Equal levels give equal bytes, which is how the editors notice a
// change.
#pragma once

#include "engine/files/BinaryWriter.h"

namespace Brastel {

struct LocalLevel;
struct StoredLevelData;

class LevelDataWriter : public BinaryWriter {
public:
    // Throws an ArgumentError for an unknown property and a MissingValueError for a script that lacks a
    // value.
    void Write(const StoredLevelData& level);
    void Write(const LocalLevel& level);
    // For hashes: in the oldest layout since that version that loses nothing. So a newer field only changes
    // the bytes of levels that use it.
    void WriteSince(int32_t serializationVersion, const StoredLevelData& level);
};

}
