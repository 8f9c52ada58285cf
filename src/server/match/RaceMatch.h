// A race: everybody runs the level again and again, and their best time counts when the time is up. Recorded
// runs take part as players of their own.
#pragma once

#include "src/server/match/TimedRace.h"
#include "src/shared/records/match/Race.h"

namespace Brastel {

class RaceMatch : public TimedRace<Race> {
public:
    RaceMatch(Server& server, const MatchSetup& setup);

    void End() override;

protected:
    void GoOn() override;
    Json WriteUpdate(bool spectator) const override;
    void OnFrame(MatchMember& sender, const std::shared_ptr<const Bytes>& frame) override;
    uint8_t GetFrameType() const override { return 0; }
    void UpdatePlaces() override;
    void ForgetTime(const MatchMember& member) override;

private:
    // A recorded run that is being sent, again and again until the race is over.
    struct Repetition {
        MatchMember* member;
        std::shared_ptr<const Bytes> frame;
        DateTime startDate;
        bool hasFinished = false;
    };

    void AdvanceRecordedRuns();

    std::vector<Repetition> repetitions;
    std::vector<MatchMember*> runners;  // whose clients have built the level: before that they drop frames
    RunCutter cutter;
};

}
