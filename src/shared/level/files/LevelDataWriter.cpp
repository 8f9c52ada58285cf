/*
 * Writes levels through LayoutWriter and, for hashes, finds the oldest layout that still holds
 * everything.
 */
#include "src/shared/level/files/LevelDataWriter.h"

#include "src/shared/level/files/LayoutWriter.h"
#include "src/shared/level/files/LevelDataReader.h"

namespace Brastel {

namespace {

Bytes WriteIn(int32_t version, const StoredLevelData& level) {
    BinaryWriter file;
    LayoutWriter(file, version)(level);
    return std::move(file.data);
}

}

void LevelDataWriter::Write(const StoredLevelData& level) { LayoutWriter{*this}(level); }
void LevelDataWriter::Write(const LocalLevel& level) { LayoutWriter{*this}(level); }

void LevelDataWriter::WriteSince(int32_t serializationVersion, const StoredLevelData& level) {
    constexpr int32_t NEWEST = LevelData::SERIALIZATION_VERSION;
    const Bytes all = WriteIn(NEWEST, level);
    // Stops at the first layout whose file, read back and written in the newest one, gives the
    // same bytes. Starting at 12, a level with a tagged object fails there, since tags came with
    // 13.
    for (int32_t version = serializationVersion; version < NEWEST; ++version) {
        const Bytes file = WriteIn(version, level);
        if (WriteIn(NEWEST, *LevelDataReader(file).ReadLevelData(version)) == all) return WriteBytes(file);
    }
    WriteBytes(all);
}

}
