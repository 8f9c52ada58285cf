// Reads levels in the layout of any version.
//
// Whatever the data holds, reading ends in a level or in a named error, and takes memory in proportion to the
// data, up to a limit that no level of an author reaches.
#pragma once

#include <memory>

#include "engine/files/BinaryReader.h"

namespace Brastel {

struct LevelData;
struct LocalLevel;

class LevelDataReader : public BinaryReader {
public:
    using BinaryReader::BinaryReader;

    std::shared_ptr<LevelData> ReadLevelData(int32_t serializationVersion);
    LocalLevel ReadLocalLevel(int32_t serializationVersion);
};

}
