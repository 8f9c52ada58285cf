// Values of scripts as texts, for those who write scripts: a line for each node, indented by its depth.
#pragma once

#include <string>
#include <vector>

#include "src/shared/level/scripts/RavuScript.h"

namespace Brastel {

struct LevelData;

namespace RavuValueText {

// "Player on ground"
std::string Type(RavuValueType type);

// Rich text with a colour for each depth. References go by name; missing ones stand out. Without a script its
// variables and parameters are unknown.
std::string ToValueString(
    const RavuValue& value, const LevelData& level, const RavuScript* script, int* lineCount = nullptr);
// Objects by their names, each on a line of its own, however many.
std::string ToObjectLines(const std::vector<int32_t>& ids, const LevelData& level);

// The whole script in plain text, without the values of its actions.
std::string ToShareString(const RavuScript& script, const LevelData& level);

}
}
