// What the records of all modes have in common, read from that of the current Context.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"

namespace Brastel {

struct Context;
struct Player;

enum class MatchPhase {
    UNKNOWN,   // no record has come yet
    STARTING,  // waits for everybody
    RUNNING,   // runs count
    BETWEEN,   // two rounds
    ENDED,
    CANCELED
};

// Calls `use` with each player of a record, whether there are teams or not. Cups list none.
template <class Record>
void ForEachPlayer(const Record& record, const auto& use) {
    if constexpr (requires { record.teams; }) {
        for (const auto& team : record.teams) {
            for (const auto& player : team.players) use(player);
        }
    } else if constexpr (requires { record.players; }) {
        for (const auto& player : record.players) use(player);
    }
}

// Null while nobody has a time, or while several share the best.
template <class Record>
const Player* FindLeader(const Record& record) {
    const Player* leader = nullptr;
    int count = 0;
    ForEachPlayer(record, [&](const auto& player) {
        if (player.position != 0) return;
        leader = &player;
        ++count;
    });
    return count == 1 ? leader : nullptr;
}

namespace MatchRecord {

MatchPhase GetPhase(const Context& context);
MatchPhase GetPhase();  // of the match that the player is in
std::string GetId(const Context& context);
std::string GetText(const Context& context);    // for the log
DateTime GetPhaseDate(const Context& context);  // since when it is in this phase, by the server's clock
int64_t GetRemainingTimeMillis(const Context& context, float timerOffset);  // of the phase; 0 without a limit
float FindTimerOffset(
    const Context& context, bool hasSeenStart);  // seconds from ServerTime::Steady() to the match's clock
int64_t GetOwnTime(const Context& context);      // that the server knows of this stage; 0 or less: none
std::vector<Player> GetPlayers(const Context& context);
int GetTeamId(const Context& context, int playerId);               // 0: none
std::vector<std::string> GetUnreadyNames(const Context& context);  // who kept it from starting

}
}
