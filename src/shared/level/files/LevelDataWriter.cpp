#include "src/shared/level/files/LevelDataWriter.h"

#include "src/shared/level/files/LayoutWriter.h"

namespace Brastel {

void LevelDataWriter::Write(const StoredLevelData& level) { LayoutWriter{*this}(level); }
void LevelDataWriter::Write(const LocalLevel& level) { LayoutWriter{*this}(level); }

}
