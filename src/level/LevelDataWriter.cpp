/*
 * Writes either kind of level by handing this writer to a LayoutWriter.
 */
#include "src/level/LevelDataWriter.h"

#include "src/level/LayoutWriter.h"

namespace Brastel {

void LevelDataWriter::Write(const StoredLevelData& level) { LayoutWriter{*this}(level); }
void LevelDataWriter::Write(const LocalLevel& level) { LayoutWriter{*this}(level); }

}
