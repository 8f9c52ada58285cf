// Teams run the same level several times. Each round brings every player points for their place.
#pragma once

#include <set>

#include "src/server/match/Match.h"
#include "src/shared/records/match/RoundsRace.h"

namespace Brastel {

// The state of the race decides what a call does: runs and deaths count only during ROUND. On the
// running race only Change sets it; End puts the last state into a copy for Conclude.
class RoundsMatch : public Match {
public:
    RoundsMatch(Server& server, const MatchSetup& setup);

    // Compares by order, so states declared after ENDED count as over too.
    bool IsOver() const override { return race.state >= RoundsRaceState::ENDED; }
    bool IsCanceled() const override { return race.state == RoundsRaceState::CANCELED; }
    std::pair<std::string, int> GetLevel() const override { return {race.levelId, race.levelVersion}; }
    void End() override;
    void Cancel() override;
    const RoundsRace& GetRace() const { return race; }

protected:
    void GoOn() override;
    Json WriteUpdate(bool spectator) const override;
    void OnMessage(MatchMember& sender, SocketJsonMessageType type, const Json& message) override;
    void OnGameEvent(MatchMember& sender, const Json& event) override;
    uint8_t GetFrameType() const override { return 8; }
    bool IsStarting() const override { return race.state == RoundsRaceState::STARTING; }
    // Goes past PrepareRound, which would raise the round number; the first round is number 0.
    void Begin() override { Change(RoundsRaceState::ROUND_STARTING); }

private:
    void Change(RoundsRaceState state);
    void PrepareRound();
    void CountRound();
    bool HasEnded(const MatchMember& member) const;  // this round, with or without a time
    bool HaveAllEnded() const;
    int GetPoints(int position) const;
    std::vector<RoundsRacePlayer*> GetRacePlayers();

    RoundsRace race;
    // Whoever dies gets no time. Without this set, a round would wait for them until its time is
    // up.
    std::set<int> dead;  // players, in this round
};

}
