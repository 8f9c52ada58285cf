// Values of scripts as texts, for those who write scripts: a line for each node, indented by its depth.
#pragma once

#include <string>

#include "src/shared/level/scripts/RavuScript.h"

namespace Brastel {

struct LevelData;

namespace RavuValueText {

// "Player on ground"
std::string Type(RavuValueType type);

// Rich text with a colour for each depth. References go by name; missing ones stand out. Without a script its
// variables and parameters are unknown.
std::string ToValueString(const RavuValue& value, const LevelData& level, const RavuScript* script,
                          int* lineCount = nullptr);

// The whole script in plain text, without the values of its actions.
std::string ToShareString(const RavuScript& script, const LevelData& level);

}
}
