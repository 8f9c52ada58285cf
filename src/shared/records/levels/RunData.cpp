/*
 * Turns runs from several sources into one common record for playback and browsing. Each
 * constructor copies the level, time and replay from its source, then the name and skins from
 * whichever record describes the runner. A second, smaller record keeps only the times.
 */
#include "src/shared/records/levels/RunData.h"

#include "src/shared/level/LevelData.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/levels/LocalRun.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

namespace {

// From any record of somebody who runs.
void TakeLooks(RunData& run, const auto& user) {
    // Works for any type that has these six members, so users, race players and both kinds of run
    // user share it. Renaming one of them in any of those types breaks the build here.
    run.displayName = user.displayName;
    run.skin = user.skin;
    run.gliderSkin = user.gliderSkin;
    run.hookSkin = user.hookSkin;
    run.trail = user.trail;
    run.secondaryTrail = user.secondaryTrail;
}

}

RunBrowserData::RunBrowserData(const LevelData& level)
    : LevelTimes(level),
      levelId(level.id),
      levelVersion(level.version),
      authorSkin(level.authorSkin),
      authorGliderSkin(level.authorGliderSkin),
      authorHookSkin(level.authorHookSkin),
      authorTrail(level.authorTrail),
      authorSecondaryTrail(level.authorSecondaryTrail) {}

// A local run stores nothing about its runner's looks, so they come from the given user. A filled
// survival race id is what marks the run as team survival.
RunData::RunData(const LocalRun& run, const User& user)
    : id(run.id),
      levelId(run.levelId),
      levelVersion(run.levelVersion),
      time(run.time),
      lapTimes(run.lapTimes),
      replayPath(run.replayPath),
      teamSurvival(!run.teamSurvivalRaceId.empty()) {
    UpdateFromUser(user);
}

// Inside the initializer, the moved replayPath is the parameter, not the member of the same name.
RunData::RunData(const Run& run, std::string replayPath)
    : id(run.id),
      levelId(run.levelId),
      levelVersion(run.levelVersion),
      time(run.time),
      lapTimes(run.lapTimes),
      replayPath(std::move(replayPath)) {
    TakeLooks(*this, run.user);
}

// Players of one team run share its id, so the player id is appended: run "abc" and player 2 give
// "abc_2". lapTimes stays empty, as the team run has none.
RunData::RunData(const TeamSurvivalRun& run, const TeamSurvivalRunUser& user, std::string replayPath)
    : id(TeamSurvivalRun::GetReplayId(run.id, user.playerId)),
      levelId(run.levelId),
      levelVersion(run.levelVersion),
      time(run.time),
      replayPath(std::move(replayPath)),
      teamSurvival(true) {
    TakeLooks(*this, user);
}

// The level comes from the race, while the id, times and looks come from the player.
RunData::RunData(const Race& race, const RacePlayer& player, std::string replayPath)
    : id(player.runId),
      levelId(race.levelId),
      levelVersion(race.levelVersion),
      time(player.time),
      lapTimes(player.lapTimes),
      replayPath(std::move(replayPath)) {
    TakeLooks(*this, player);
}

// All author runs share one constant id, so the id alone doesn't tell which level a run belongs
// to.
RunData::RunData(const RunBrowserData& level, std::string replayPath, Bytes replayData)
    : id(Constants::AUTHOR_RUN_ID),
      levelId(level.levelId),
      levelVersion(level.levelVersion),
      time(level.authorTime),
      lapTimes(level.authorLapTimes),
      replayPath(std::move(replayPath)),
      replayData(std::move(replayData)),
      displayName("Author"),
      skin(level.authorSkin),
      gliderSkin(level.authorGliderSkin),
      hookSkin(level.authorHookSkin),
      trail(level.authorTrail),
      secondaryTrail(level.authorSecondaryTrail) {}

// Can be called again after the user changes; the id, times and replay stay as they are.
void RunData::UpdateFromUser(const User& user) { TakeLooks(*this, user); }

RunTimeData::RunTimeData(const LocalRun& run) : time(run.time), lapTimes(run.lapTimes) {}
RunTimeData::RunTimeData(const Run& run) : time(run.time), lapTimes(run.lapTimes) {}
RunTimeData::RunTimeData(const TeamSurvivalRun& run) : time(run.time) {}

}
