// A race: everybody runs the level again and again, and his best time counts when the time is up. Recorded
// runs take part as players of their own.
#pragma once

#include "src/server/match/Match.h"
#include "src/shared/records/Race.h"

namespace Brastel {

class RaceMatch : public Match {
public:
    RaceMatch(Server& server, const MatchSetup& setup);

    void Advance() override;
    bool IsOver() const override { return race.state >= RaceState::ENDED; }
    bool IsCanceled() const override { return race.state == RaceState::CANCELED; }
    std::pair<std::string, int> GetLevel() const override { return {race.levelId, race.levelVersion}; }
    void End() override;
    void Cancel() override;
    const Race& GetRace() const { return race; }

protected:
    Json WriteUpdate(bool spectator) const override;
    void OnMessage(MatchMember& sender, const std::string& type, const Json& message) override;
    void OnPresence(const MatchMember& member) override;
    void OnFrame(MatchMember& sender, const std::shared_ptr<const Bytes>& frame) override;
    uint8_t GetFrameType() const override { return 0; }
    bool IsStarting() const override { return race.state == RaceState::STARTING; }
    void Begin() override;

private:
    // A recorded run that is being sent, again and again until the race is over.
    struct Repetition {
        MatchMember* member;
        std::shared_ptr<const Bytes> frame;
        DateTime startDate;
        bool hasFinished = false;
    };

    void Finish(MatchMember& member);
    void AdvanceRecordedRuns();

    Race race;
    std::vector<Repetition> repetitions;
    std::vector<MatchMember*> runners;  // whose clients have built the level: before that they drop frames
    RunCutter cutter;
};

}
