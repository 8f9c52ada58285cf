// A team goes through a level together: whoever has fallen can be revived by the others. It is won when all
// who live have finished, and lost when nobody lives.
#pragma once

#include <map>

#include "src/server/match/Match.h"
#include "src/shared/records/match/TeamSurvivalRace.h"

namespace Brastel {

class TeamSurvivalMatch : public Match {
public:
    TeamSurvivalMatch(Server& server, const MatchSetup& setup);

    bool IsOver() const override { return race.state >= TeamSurvivalRaceState::ENDED; }
    bool IsCanceled() const override { return race.state == TeamSurvivalRaceState::CANCELED; }
    std::pair<std::string, int> GetLevel() const override { return {race.levelId, race.levelVersion}; }
    void End() override;
    void Cancel() override;
    const TeamSurvivalRace& GetRace() const { return race; }

protected:
    void GoOn() override;
    Json WriteUpdate(bool spectator) const override;
    void OnMessage(MatchMember&, SocketJsonMessageType, const Json&) override {}
    void OnGameEvent(MatchMember& sender, const Json& event) override;
    bool IsPlayedTogether() const override { return true; }
    void OnPresence(const MatchMember&) override { race.unreadyPlayerIds = GetMissing(); }
    // The team keeps it.
    void ForgetTime(const MatchMember& member) override { fates[member.player.playerId].isBanned = true; }
    uint8_t GetFrameType() const override { return 3; }
    bool IsStarting() const override { return race.state == TeamSurvivalRaceState::STARTING; }
    void Begin() override;
    // Who goes through the portal says that they leave the old level.
    bool IsQuittingFinal() const override { return !isBehindPortal; }

private:
    struct Fate {
        bool isDead = false;
        bool isBanned = false;  // and wins nothing
        int64_t time = 0;       // of the finish,
        TimeSpan passed;        // and when that was, from the level's start
    };

    void Change(TeamSurvivalRaceState state);
    void ChangeLevel(const Json& event);
    void Decide();

    TeamSurvivalRace race;
    std::map<int, Fate> fates;  // by player
    DateTime levelDate;         // since when they play this level
    bool isBehindPortal = false;
};

}
