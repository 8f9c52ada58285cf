// What the match server says of the players in each mode, as the rows that show it: best first, and those
// without a place last.
#pragma once

#include "src/features/match/standings/StandingsList.h"

namespace Brastel {

struct Cup;
struct CupPlayer;
struct Practice;
struct Race;
struct RoundsRace;
struct RoundsRaceTeam;
struct TeamRace;
struct TeamRaceTeam;
struct TeamSurvivalRace;
enum class QueueType : int32_t;

namespace Standings {

using Rows = StandingsList::Rows;

Rows Of(const Practice& practice);
Rows Of(const Race& race);
Rows Of(const TeamRace& race);
Rows Of(const TeamRace& race, const TeamRaceTeam& team);
Rows Of(const TeamSurvivalRace& race);
Rows Of(const RoundsRace& race);                              // of the last round
Rows Of(const RoundsRace& race, const RoundsRaceTeam& team);  // of all rounds
Rows Of(const Cup& cup, const std::vector<CupPlayer>& players);
RacePlayerItemData OfLocalPlayer(const Cup& cup);
// The player's own row below a list, which they may be too slow for; hidden when they are in it, or have only
// watched.
void ShowOwnBelow(const std::vector<CupPlayer>& listed, RacePlayerItem& row, const Cup& cup);

std::string Signed(int change);                  // "+8", "-8", "+0"
std::optional<Color> FindTeamColor(int teamId);  // from 1 on; null where there are no teams
void PaintTeam(StyledBox& box, int teamId);

// Who has won, a player or a team. Null when nobody has reached the goal, or when two share the first place.
template <class T>
struct Winner {
    const T* winner = nullptr;
    bool isDraw = false;
};
bool IsDrawWithoutWinner(QueueType queueType);

// Of players or teams that are sorted by their place.
template <class T>
Winner<T> GetWinner(const std::vector<T>& sorted, QueueType queueType) {
    if (sorted.empty()) return {};
    if (sorted.size() == 1) return {sorted[0].position == 0 ? &sorted[0] : nullptr, false};
    if (sorted[0].position != 0) return {nullptr, IsDrawWithoutWinner(queueType)};
    if (sorted[1].position == 0) return {nullptr, true};
    return {&sorted[0], false};
}

}
}
