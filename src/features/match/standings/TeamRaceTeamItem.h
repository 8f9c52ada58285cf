// A team in the result of a match, with its players below.
#pragma once

#include "src/features/match/standings/Standings.h"

namespace Brastel {

struct TeamRaceTeamItemData {
    int id = 0;
    int position = 0;             // below 0: none
    std::optional<int64_t> time;  // the average, in milliseconds; null where points count
    std::string points;
    std::string elo, eloChange;  // in rated races
    StandingsList::Rows players;

    static std::vector<TeamRaceTeamItemData> Of(const TeamRace& race);  // best first
    static std::vector<TeamRaceTeamItemData> Of(const RoundsRace& race);
};

class TeamRaceTeamItem final : public Component, public IPoolItem<TeamRaceTeamItemData> {
public:
    void Initialize(const TeamRaceTeamItemData& data) override;
    void ShowEmote(int playerId, const std::string& emote) {
        if (players) players->ShowEmote(playerId, emote);
    }

private:
    DESCRIBED_PRIVATELY(TeamRaceTeamItem)

    Ref<PlaceTile> placeTile;
    Ref<StyledBox> teamColor;
    Ref<Label> nameLabel, timeLabel, pointLabel, eloLabel, eloChangeLabel;
    Ref<Object> eloGo;
    Ref<StandingsList> players;  // may be null
};
DESCRIBE(
    TeamRaceTeamItem, placeTile, teamColor, nameLabel, timeLabel, pointLabel, eloLabel, eloChangeLabel, eloGo,
    players)

}
