// A race of teams: as a race, and the team whose players are fastest on average wins. Only lobbies start it.
#pragma once

#include "src/server/match/TimedRace.h"
#include "src/shared/records/match/TeamRace.h"

namespace Brastel {

class TeamRaceMatch : public TimedRace<TeamRace> {
public:
    TeamRaceMatch(Server& server, const MatchSetup& setup);

protected:
    Json WriteUpdate(bool spectator) const override;
    uint8_t GetFrameType() const override { return 9; }
    void UpdatePlaces() override;
};

}
