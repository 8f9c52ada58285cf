// A race of teams: as a race, and the team whose players are fastest on average wins. Only lobbies start it.
#pragma once

#include "src/server/match/Match.h"
#include "src/shared/records/TeamRace.h"

namespace Brastel {

class TeamRaceMatch : public Match {
public:
    TeamRaceMatch(Server& server, const MatchSetup& setup);

    void Advance() override;
    bool IsOver() const override { return race.state >= TeamRaceState::ENDED; }
    bool IsCanceled() const override { return race.state == TeamRaceState::CANCELED; }
    std::pair<std::string, int> GetLevel() const override { return {race.levelId, race.levelVersion}; }
    void End() override;
    void Cancel() override;
    const TeamRace& GetRace() const { return race; }

protected:
    Json WriteUpdate(bool spectator) const override;
    void OnMessage(MatchMember& sender, const std::string& type, const Json& message) override;
    void OnPresence(const MatchMember& member) override;
    uint8_t GetFrameType() const override { return 9; }
    bool IsStarting() const override { return race.state == TeamRaceState::STARTING; }
    void Begin() override;

private:
    void UpdatePlaces();

    TeamRace race;
};

}
