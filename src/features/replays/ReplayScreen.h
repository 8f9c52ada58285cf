// The screen that plays recorded runs: one on its level, and any others beside it to compare.
//
// The characters aren't simulated: they are shown between the two frames of their replays that lie around the
// clock, which may run at any speed, stand, or jump. The rest of the level is stepped around them, and comes
// after them when they jump; only old replays hold all of it.
//
// ReplayScreen.cpp has the clock and the main run, ReplayScreenJumps.cpp what a jump takes,
// ReplayScreenGhosts.cpp the compared runs, ReplayHighlight.h the slow motion.
#pragma once

#include "src/client/render/ReplayGhost.h"
#include "src/features/replays/RecordedRunScreen.h"
#include "src/features/replays/ReplayHighlight.h"
#include "src/shared/replay/BaseGameStates.h"

namespace Brastel {

class ReplayUI;

class ReplayScreen final : public RecordedRunScreen {
public:
    using Runs = std::vector<std::shared_ptr<Brastel::RunData>>;

    void Open(Runs runDatas, std::shared_ptr<Brastel::LevelData> levelData) override;

    void Restart(ReplayScreenState state) override;
    void Seek(double position);  // in seconds; at the beginning it waits
    void SetSpeed(float timeScale);
    void StartHighlight(bool zoom, float timescale);
    void StopHighlight();

    // Keeps those that are shown already, and starts anew.
    void SetGhostRuns(const Runs& runDatas);
    Runs GetGhostRuns() const;
    void ToggleGhostSkins();  // numbered ones, or those of the runners
    void FollowCharacter(int index);
    const Brastel::RunData& FollowedRun() const;
    CharacterEntity* FollowedCharacter() const;

    void FixedUpdate() override;
    void Update() override;

    std::unique_ptr<Brastel::Replay> Replay;  // of the main run
    double InterpolationTime = 0;             // of the clock
    float TimeScale = 1;                      // chosen by the player
    std::vector<std::unique_ptr<ReplayGhost>> Ghosts;
    int FollowCameraIndex = 0;  // 0 the main run, 1 the first ghost

private:
    DESCRIBED_PRIVATELY(ReplayScreen)

    RecordedRunUI& UI() override;
    ReplayUI& Controls();
    void UpdateTimeScale() override;
    void ShutdownReplays() override;

    Routine StartLevel(Runs others);
    bool Try(const std::function<void()>& read);
    void ReadFrame(Brastel::Replay& replay, ReplaySnapshot& snapshot);
    bool SeekReplays(double position);
    bool InitializeSnapshots();
    void ShowJump();
    bool IsLevelStepped() const;
    void StartScripts();
    void StepRun();
    void LeaveLevel();
    bool ReturnToLevel();
    bool RewindLevel();
    void BringLevel();
    void WaitForLevel(float dt);
    void Interpolate(float dt);
    void ShowMainRun();
    void ReplayEnded();
    void ProcessHighlightKeys();
    void UpdateHighlight();

    void AddGhost(const std::shared_ptr<Brastel::RunData>& run);
    void RemoveGhosts(const std::function<bool(const ReplayGhost&)>& condition);
    void StartGhost(ReplayGhost& ghost);
    void MoveGhost(ReplayGhost& ghost);
    static void ShowGhost(ReplayGhost& ghost, double time);
    void DressGhost(size_t index);
    bool IsTeamRun() const;
    void ListTeam();

    std::unique_ptr<BaseGameStates> bases;
    std::unique_ptr<ReplaySnapshot> baseSnapshot = std::make_unique<ReplaySnapshot>(),
                                    targetSnapshot = std::make_unique<ReplaySnapshot>();
    std::vector<CharacterEntityView*> shownGhosts;  // in this frame
    bool ghostSkins = false;
    bool isFirstStart = false;  // of the level: some scripts start only then

    // Where a jump has left the level, until it has come after.
    struct LevelPlace {
        double frameTime, time;  // of the run's last frame there, and of the clock
        Vector2 gravity;         // of the runner
        GameView view;           // to where the scripts have taken the camera
        float wait = 0;          // seconds since the jump
    };
    std::optional<LevelPlace> leftLevel;
    ReplayHighlight highlight;
};
DESCRIBE_DERIVED(ReplayScreen, RecordedRunScreen)

}
