// Sends finished runs to the backend, each with its replay, and takes over what they earn there.
//
// Only what beats the player's best of the season or of all time is sent, unless it is asked for. How it went
// stands in the run's upload state, which is saved at once: a failed one can be tried again.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "src/shared/core/Singleton.h"
#include "src/shared/level/MedalType.h"

namespace Brastel {

struct Context;
struct LevelData;
struct LocalRun;
struct Reward;
struct Run;
struct UserRankedLevel;

class RunUploadController final : public Singleton<RunUploadController> {
public:
    using Callback = std::function<void(bool done)>;

    // Done as well when the run isn't good enough to be sent: only SUCCESS says that the servers keep it.
    void UploadRun(
        const Context& context, std::shared_ptr<LocalRun> localRun, bool forceUpload,
        Callback callback = nullptr);
    void UploadTeamSurvivalReplay(std::shared_ptr<LocalRun> localRun, Callback callback = nullptr);

    // Asks for what a medal on the level of the day earns. Nothing for one that was rewarded before.
    void CheckRunRewards(const LevelData& level, const LocalRun& localRun);

    static std::string GetRaceId(const Context& context);  // empty in modes without

    Event<> onRankedChanged;  // the player's speed points and place

    void OnStart() override;

private:
    void SendUnsentRuns();
    struct Answer;
    void TakeOver(const LocalRun& localRun, MedalType sentMedal, const Answer& answer);
    void TakeOverRanked(const LocalRun& localRun, const Answer& answer);
};

}
