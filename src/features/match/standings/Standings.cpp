/*
 * Turns the match records of the game's modes into row data for the lists, and holds small helpers
 * for team colours and signed numbers. An Of overload settles the order of the players, has a
 * RowOf helper build each row and then adds what its mode shows. The RowOf helpers build on each
 * other: identity first, then place and time, then the details of a race. Sorting works on
 * pointers into the record, so the record has to outlive the call, while the rows are returned by
 * value.
 */
#include "src/features/match/standings/Standings.h"

#include <algorithm>
#include <numeric>

#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/shared/core/Colors.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/Practice.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "src/shared/records/players/Looks.h"
#include "src/shared/records/players/User.h"

namespace Brastel::Standings {

namespace {

constexpr const char* TROPHY_ICON = "ui/text[trophy]";
constexpr const char* RATING_ICON = "ui/text[elo]";

RacePlayerItemData RowOf(const Player& player) {
    RacePlayerItemData row;
    row.player = player;
    // An id of 0 never counts as the player's own, even while the context's id is 0 too.
    row.isMine = player.playerId != 0 && player.playerId == Context::Instance()->playerId;
    return row;
}

// A player who runs for a place and a time.
template <class Racer>
RacePlayerItemData RowOf(const Racer& player, int64_t bestTime) {
    RacePlayerItemData row = RowOf(player);
    row.position = player.position;
    row.time = player.time;
    row.bestTime = bestTime;
    return row;
}

// Stable, so that ties keep the order of the record.
template <class T>
std::vector<const T*> Sorted(const std::vector<const T*>& players) {
    // The copy leaves the caller's order alone. GetSortValue is called through the pointers, and
    // lower values come first.
    std::vector<const T*> sorted = players;
    std::ranges::stable_sort(sorted, {}, &T::GetSortValue);
    return sorted;
}
// Collects addresses of the elements, so the vector must neither go away nor grow while the result
// is in use.
template <class T>
std::vector<const T*> Sorted(const std::vector<T>& players) {
    std::vector<const T*> pointers;
    for (const T& player : players) pointers.push_back(&player);
    return Sorted(pointers);
}

// Players are gathered team by team before sorting, so among ties those of an earlier team come
// first.
template <class Race>
auto SortedOfAllTeams(const Race& race) {
    // The expression inside decltype is never evaluated, so a race without teams is fine here and
    // gives an empty list.
    std::vector<decltype(&race.teams[0].players[0])> players;
    for (const auto& team : race.teams) {
        for (const auto& player : team.players) players.push_back(&player);
    }
    return Sorted(players);
}

int SumOf(const std::vector<int>& points) { return std::accumulate(points.begin(), points.end(), 0); }

RacePlayerItemData RowOf(const Race& race, const RacePlayer& player, int64_t bestTime) {
    RacePlayerItemData row = RowOf(player, bestTime);
    row.disconnected = player.disconnected;
    // The result can be null, in which case the row counts as fair and the gain further down is
    // not set.
    row.unfairRace = player.result && player.result->unfairRace;
    row.runId = player.runId;
    row.emote = player.emote;
    row.about = {.runId = player.runId, .raceId = race.id};
    // Rated duels show the rating and its change, other queues the trophies. A change of 12 gives
    // "+12", and without a result the gain stays as it was.
    if (race.queueType == QueueType::COMPETITIVE_1V1) {
        row.valueIcon = RATING_ICON;
        row.total = std::to_string(player.competitive1v1Elo);
        if (player.competitive1v1EventResult) row.gain = Signed(player.competitive1v1EventResult->eloChange);
    } else {
        row.valueIcon = TROPHY_ICON;
        row.total = std::to_string(player.trophies);
        if (player.result) row.gain = Signed(player.result->trophyChange);
    }
    return row;
}

RacePlayerItemData RowOf(const TeamRace& race, const TeamRacePlayer& player, int64_t bestTime) {
    RacePlayerItemData row = RowOf(player, bestTime);
    row.teamId = player.teamId;
    row.disconnected = player.disconnected;
    row.emote = player.emote;
    row.about.raceId = race.id;
    return row;
}

// The overload of RowOf is chosen by the type of the race. These overloads must be declared above
// this template: the argument types live in the outer namespace, so a later overload in this one
// would not be found.
template <class AnyRace, class Players>
Rows RowsInOrder(const AnyRace& race, const Players& players) {
    Rows rows;
    for (const auto* player : players) rows.push_back(RowOf(race, *player, race.GetBestTime()));
    return rows;
}

}

// A negative number brings its own minus sign, so just zero and above need a prefix.
std::string Signed(int change) { return (change < 0 ? "" : "+") + std::to_string(change); }

std::optional<Color> FindTeamColor(int teamId) {
    const std::vector<Color>& colors = GetColors().teamColors;
    // Team 1 has index 0. An id of 0 becomes -1 and wraps to the largest size_t, so the one
    // comparison below turns away ids that are too low as well as too high.
    const auto team = size_t(teamId - 1);
    return team < colors.size() ? std::optional(colors[team]) : std::nullopt;
}

void PaintTeam(StyledBox& box, int teamId) {
    const std::optional<Color> color = FindTeamColor(teamId);
    // The reset matters when a box is used again, as it would otherwise keep the colour of the
    // team before.
    color ? box.SetColor(*color) : box.ResetColor();
}

// GetWinner asks this when nobody has the first place: a duel then counts as a draw, another mode
// just has no winner.
bool IsDrawWithoutWinner(QueueType queueType) { return IsDuel(queueType); }

Rows Of(const Practice& practice) {
    Rows rows;
    for (const PracticePlayer* player : Sorted(practice.players)) {
        // The reference is good until the next emplace_back, which may move the rows, so a row is
        // completed within its own turn of the loop.
        RacePlayerItemData& row = rows.emplace_back(RowOf(*player, practice.GetBestTime()));
        row.valueIcon = TROPHY_ICON;
        row.total = std::to_string(player->trophies);
        row.about.runId = player->runId;
    }
    return rows;
}

Rows Of(const Race& race) { return RowsInOrder(race, Sorted(race.players)); }
Rows Of(const TeamRace& race) { return RowsInOrder(race, SortedOfAllTeams(race)); }
Rows Of(const TeamRace& race, const TeamRaceTeam& team) { return RowsInOrder(race, Sorted(team.players)); }

// Rows keep the order of the record, and place and time are not set, since this mode shows counts
// instead.
Rows Of(const TeamSurvivalRace& race) {
    Rows rows;
    for (const TeamSurvivalRacePlayer& player : race.players) {
        RacePlayerItemData& row = rows.emplace_back(RowOf(player));
        // The values are matched by position, so their order has to agree with the fields of
        // counts.
        row.counts = {player.revives, player.deaths, player.damage};
        row.about.raceId = race.id;
    }
    return rows;
}

// Shows the points of the last round as the gain and the sum of all rounds in brackets. Points of
// 3 and 5 give "+5" and "(8)"; before the first round it is "+0" and "(0)".
Rows Of(const RoundsRace& race) {
    Rows rows;
    for (const RoundsRacePlayer* player : SortedOfAllTeams(race)) {
        RacePlayerItemData& row = rows.emplace_back(RowOf(*player, race.GetBestTime()));
        row.teamId = player->teamId;
        row.gain = "+" + std::to_string(player->points.empty() ? 0 : player->points.back());
        row.total = "(" + std::to_string(SumOf(player->points)) + ")";
        row.about.raceId = race.id;
    }
    return rows;
}

// Ranks one team's players by their points over all rounds. Place and time are left unset, as they
// don't decide the order here.
Rows Of(const RoundsRace& race, const RoundsRaceTeam& team) {
    std::vector<const RoundsRacePlayer*> players;
    for (const RoundsRacePlayer& player : team.players) players.push_back(&player);
    // The greater comparison puts the highest sum first: 4 + 5 = 9 comes before 3 + 5 = 8. Equal
    // sums keep the order of the team.
    std::ranges::stable_sort(players, std::greater(), [](auto* player) { return SumOf(player->points); });
    Rows rows;
    for (const RoundsRacePlayer* player : players) {
        RacePlayerItemData& row = rows.emplace_back(RowOf(*player));
        row.teamId = player->teamId;
        row.gain = std::to_string(SumOf(player->points));
        row.about.raceId = race.id;
    }
    return rows;
}

// Does not sort: the rows follow the order in which the caller passes the players.
Rows Of(const Cup& cup, const std::vector<CupPlayer>& players) {
    Rows rows;
    for (const CupPlayer& player : players) {
        RacePlayerItemData& row = rows.emplace_back(RowOf(player, cup.GetBestTime()));
        row.about.eventId = cup.id;
    }
    return rows;
}

// Builds a player from the cup's own place and time and the looks of the account, so the row can
// be made even when no list contains the player.
RacePlayerItemData OfLocalPlayer(const Cup& cup) {
    const User& user = *Session().User;
    CupPlayer player;
    player.playerId = cup.playerId;
    player.id = user.id;
    CopyLooks(player, user);
    player.position = cup.position;
    player.time = cup.time;
    RacePlayerItemData row = RowOf(player, cup.GetBestTime());
    // Set outright, whatever the comparison with the context's id in RowOf has given.
    row.isMine = true;
    row.about.eventId = cup.id;
    return row;
}

void ShowOwnBelow(const std::vector<CupPlayer>& listed, RacePlayerItem& row, const Cup& cup) {
    const bool isListed = FindBy(listed, &CupPlayer::playerId, cup.playerId);
    // A spectator is left out only without a place. One who watches but holds place 3 still gets a
    // row, and so does a player without a place who isn't watching.
    const bool isShown = !isListed && !(cup.spectating && cup.position < 0);
    row.object->SetActive(isShown);
    if (isShown) row.Initialize(OfLocalPlayer(cup));
}

}
