// What the interface of a game asks of the match in the current context, whatever its mode.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Brastel {

struct LevelData;
struct Player;
enum class GameMode : int32_t;

namespace CurrentMatch {

GameMode Mode();  // a practice when there is no game
// In the order of the record, team after team. They live as long as the record; none of a cup, which names
// whom one can watch instead.
std::vector<const Player*> Players();

// How long the race or the phase still lasts, on the server's clock.
int64_t RemainingMillis();
// "1:05": whole seconds, rounded up. In the buffer that all times share.
std::string_view RemainingTime();

std::string Duration(int64_t millis);                // "8 s"
std::string NextRound(int round, int64_t millis);  // "Round 3 starts in 8 s", after that with the index

// The name, and below it, smaller and as `authorFormat` writes it, whose it is.
std::string LevelTitle(const LevelData* level, std::string_view authorFormat);

}
}
