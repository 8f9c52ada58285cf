// The player's runs of the level that is played: what one is compared with, its recording, what it brings,
// and what is kept and sent of it.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "src/shared/level/MedalType.h"
#include "src/shared/records/levels/LocalRun.h"
#include "src/shared/records/levels/RunData.h"

namespace Brastel {

class GameScreen;
class RunRecording;
struct LocalRunList;

// Why a run is over, or given up.
enum class RunEnd {
    FINISHED_OR_RESTARTED,
    LEFT,  // together with the game
    RACE_OVER,
    TEAM_SURVIVAL_RACE_OVER
};

class LevelRuns final {
public:
    explicit LevelRuns(GameScreen& screen);
    ~LevelRuns();

    // --- What the game screen tells, in the order of a game.

    void LevelOpened();
    void LevelBuilt();
    void Prepare();             // for the next run, of which nothing is known yet
    void Begin();               // records from here
    void Finish();              // the character has reached the goal: takes the time, and what it brings
    void Finalize(RunEnd end);  // saves and sends what there is to keep
    void ResetState();
    // The program may not come back: what was finished a moment ago is written now, and sent by the next
    // start.
    void KeepUnsent();

    std::shared_ptr<Brastel::LocalRun> LocalRun;  // that has just ended; null while one is under way
    // Of this level, and of the session: alone that is the same.
    std::optional<RunTimeData> BestRun, ContextBestRun;
    MedalType PrevMedalType{}, NewMedalType{};  // before the run and after it
    // By an autorun, or by what authors try their level with: it shows its time and isn't filed.
    bool IsHelped = false;

    bool HasReplay() const { return LocalRun && recordedRun == LocalRun; }
    RunRecording* Recording() const { return recording.get(); }  // null when the level forbids it
    int64_t ReplaySize() const;                                  // in bytes

private:
    LocalRunList& List() const;
    std::shared_ptr<Brastel::LocalRun> MakeRun() const;
    void UpdateBestRun();
    void FetchUserRuns();
    bool ShouldRecord() const;
    void File();
    void FileAuthorRun();
    void FileTeamSurvivalRun();
    std::shared_ptr<Brastel::LocalRun> FileUnfinishedRun();
    void SaveReplay(std::shared_ptr<Brastel::LocalRun> run, std::function<void()> callback);

    GameScreen& screen;
    std::unique_ptr<RunRecording> recording;
    std::shared_ptr<Brastel::LocalRun> sentRun;      // the last one that was handed to the upload,
    std::shared_ptr<Brastel::LocalRun> recordedRun;  // and the last finished one with a replay
    std::string courseHash;                          // of the own level that is tried, see CourseHash.h
};

}
