// Levels as JSON: the form of level and share files before version 10.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "src/shared/level/files/LevelShareData.h"

namespace Brastel::LevelJson {

// The number behind the first "serializationVersion" of a text. Throws a FormatError without one.
int32_t ExtractSerializationVersion(std::string_view json);

std::shared_ptr<LevelData> ReadLevelData(std::string_view json);
LevelShareData ReadLevelShareData(std::string_view json);

// Without what came with later versions: user templates, brushes, patterns, palette, object scripts and
// variables.
std::string Write(const LevelData& level);

}
