// What players unlock on their way up the trophy road.
#pragma once

#include <string>

namespace Brastel {

enum class Feature : int32_t;

bool HasFeature(Feature feature);
// "Reach 500 trophies to join clubs".
std::string GetLockText(Feature feature);
// Whether the player has it; else a toast says how to get it.
bool CheckFeature(Feature feature);

}
