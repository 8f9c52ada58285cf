// Texts about the match in the current context, whatever its mode.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Brastel {

struct LevelData;

namespace MatchTexts {

// How long the race or the phase still lasts, as "1:05": whole seconds, rounded up. In the buffer that all
// times share.
int64_t RemainingSeconds();
std::string_view RemainingTime();
std::string_view RemainingTime(float timerOffset);  // for a screen with a clock of its own

std::string RemainingDuration();   // the same as "8s"
std::string Canceled();            // and who kept the others waiting
std::string NextRound(int round);  // "Round 3 starts in 8s" after the one with that index

// The name, and below it, smaller, whose it is: in the words of a key, else the author's name alone.
std::string LevelTitle(const LevelData* level, std::string_view authorKey = "");

}
}
