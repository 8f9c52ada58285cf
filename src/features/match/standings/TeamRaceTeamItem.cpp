/*
 * Builds one entry per team from a race record and shows it as a block with the team's place,
 * name, result and players. Both Of overloads first create the entries in the order of the record,
 * then fill in what their mode counts, and sort last. Initialize hides the labels for which an
 * entry has no value.
 */
#include "src/features/match/standings/TeamRaceTeamItem.h"

#include <algorithm>

#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(TeamRaceTeamItem)

namespace {

// Entries stay parallel to race.teams: entry n belongs to team n. The callers rely on this until
// they sort.
template <class Race>
std::vector<TeamRaceTeamItemData> RowsOf(const Race& race) {
    std::vector<TeamRaceTeamItemData> rows;
    for (const auto& team : race.teams) {
        TeamRaceTeamItemData& row = rows.emplace_back();
        row.id = team.id;
        row.position = team.position;
        row.players = Standings::Of(race, team);
    }
    return rows;
}

void SortByPlace(std::vector<TeamRaceTeamItemData>& rows) {
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return SortValueOf(row.position); });
}

}

std::vector<TeamRaceTeamItemData> TeamRaceTeamItemData::Of(const TeamRace& race) {
    std::vector<TeamRaceTeamItemData> rows = RowsOf(race);
    // Must run before SortByPlace, since afterwards index n no longer leads to the same team.
    for (size_t n = 0; n < rows.size(); ++n) rows[n].time = int64_t(race.teams[n].GetAverageTimeMillis());
    SortByPlace(rows);
    return rows;
}

std::vector<TeamRaceTeamItemData> TeamRaceTeamItemData::Of(const RoundsRace& race) {
    std::vector<TeamRaceTeamItemData> rows = RowsOf(race);
    for (size_t n = 0; n < rows.size(); ++n) {
        const RoundsRaceTeam& team = race.teams[n];
        rows[n].points = std::to_string(team.GetPoints());
        // The rating texts stay empty in other queues, which makes Initialize hide their labels.
        if (race.queueType != QueueType::COMPETITIVE_2V2) continue;
        rows[n].elo = std::to_string(team.competitive2v2Elo);
        const auto& result = team.competitive2v2EventResult;
        if (result) rows[n].eloChange = Standings::Signed(result->eloChange);
    }
    SortByPlace(rows);
    return rows;
}

void TeamRaceTeamItem::Initialize(const TeamRaceTeamItemData& data) {
    placeTile->Initialize(data.position);
    Standings::PaintTeam(*teamColor, data.id);
    nameLabel->SetText(Localization::Get("team_x", data.id));
    timeLabel->object->SetActive(data.time.has_value());
    const int64_t time = data.time.value_or(0);
    // A missing time hides the label, while a time of 0 or less leaves it visible with the
    // placeholder.
    timeLabel->SetText(time < 1 ? "--:---" : StringUtils::GetRunTimeString(time));
    pointLabel->object->SetActive(!data.points.empty());
    pointLabel->SetText(data.points);
    eloGo->SetActive(!data.elo.empty());
    eloLabel->SetText(data.elo);
    eloChangeLabel->object->SetActive(!data.eloChange.empty());
    eloChangeLabel->SetText(data.eloChange);
    if (players) players->Set(data.players);
}

}
