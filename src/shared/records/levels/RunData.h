// Runs as replays, ghosts and the run browser know them, wherever they come from.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Describe.h"
#include "engine/files/Bytes.h"
#include "src/shared/level/LevelTimes.h"

namespace Brastel {

struct LevelData;
struct LocalRun;
struct Race;
struct RacePlayer;
struct Run;
struct TeamSurvivalRun;
struct TeamSurvivalRunUser;
struct User;

// What the run browser needs of the level being played.
struct RunBrowserData : LevelTimes {
    std::string levelId;
    int levelVersion = 0;
    std::string authorSkin, authorGliderSkin, authorHookSkin, authorTrail, authorSecondaryTrail;

    RunBrowserData() = default;
    explicit RunBrowserData(const LevelData& level);
};

struct TeamSurvivalRunBrowserData {
    std::string levelId;
    int levelVersion = 0;
    std::string tag;
};

struct RunData {
    std::string id;
    std::string levelId;
    int levelVersion = 0;
    int64_t time = 0;
    std::vector<int64_t> lapTimes;
    std::string replayPath;  // the file to load,
    Bytes replayData;        // or the replay itself
    std::string displayName, skin, gliderSkin, hookSkin, trail, secondaryTrail;
    bool teamSurvival = false;

    RunData() = default;
    RunData(const LocalRun& run, const User& user);
    RunData(const Run& run, std::string replayPath);
    RunData(const TeamSurvivalRun& run, const TeamSurvivalRunUser& user, std::string replayPath);
    RunData(const Race& race, const RacePlayer& player, std::string replayPath);
    // The run of the level's author.
    RunData(const RunBrowserData& level, std::string replayPath, Bytes replayData);

    void UpdateFromUser(const User& user);
};

struct RunTimeData {
    int64_t time = 0;
    std::vector<int64_t> lapTimes;

    RunTimeData() = default;
    explicit RunTimeData(const LocalRun& run);
    explicit RunTimeData(const Run& run);
    explicit RunTimeData(const TeamSurvivalRun& run);
};
DESCRIBE(RunTimeData, time, lapTimes)

}
