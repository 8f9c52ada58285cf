// What a game is played with: the mode, the level and how long things last. Lobbies exchange it.
#pragma once

#include <string>
#include <utility>

#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(GameMode, PRACTICE, RACE, TEAM_RACE, TEAM_SURVIVAL_RACE, ROUNDS_RACE, CUP)

std::string GetText(GameMode mode);
bool HasTeams(GameMode mode);

// The member gameMode tells which of the records below it is.
struct GameParams {
    GameMode gameMode{};

    explicit GameParams(GameMode gameMode = {}) : gameMode(gameMode) {}
    virtual ~GameParams() = default;
    // Empty and 0 for a cup, whose event names the level.
    virtual std::pair<std::string, int> GetLevelIdAndVersion() const { return {}; }
};
DESCRIBE(GameParams, gameMode)
HAS_JSON_FAMILY(GameParams)

// The modes whose level the parameters name.
struct LevelGameParams : GameParams {
    std::string levelId;
    int levelVersion = 0;

    using GameParams::GameParams;
    std::pair<std::string, int> GetLevelIdAndVersion() const override { return {levelId, levelVersion}; }
};
DESCRIBE_DERIVED(LevelGameParams, GameParams, levelId, levelVersion)

struct PracticeGameParams : LevelGameParams {
    PracticeGameParams() : LevelGameParams(GameMode::PRACTICE) {}
};
DESCRIBE_DERIVED(PracticeGameParams, LevelGameParams)

struct RaceGameParams : LevelGameParams {
    int durationSeconds = 0;

    RaceGameParams() : LevelGameParams(GameMode::RACE) {}
};
DESCRIBE_DERIVED(RaceGameParams, LevelGameParams, durationSeconds)

struct TeamRaceGameParams : LevelGameParams {
    int durationSeconds = 0;

    TeamRaceGameParams() : LevelGameParams(GameMode::TEAM_RACE) {}
};
DESCRIBE_DERIVED(TeamRaceGameParams, LevelGameParams, durationSeconds)

struct TeamSurvivalRaceGameParams : LevelGameParams {
    TeamSurvivalRaceGameParams() : LevelGameParams(GameMode::TEAM_SURVIVAL_RACE) {}
};
DESCRIBE_DERIVED(TeamSurvivalRaceGameParams, LevelGameParams)

struct RoundsRaceGameParams : LevelGameParams {
    int roundCount = 0;
    int maxRoundDurationSeconds = 0;

    RoundsRaceGameParams() : LevelGameParams(GameMode::ROUNDS_RACE) {}
};
DESCRIBE_DERIVED(RoundsRaceGameParams, LevelGameParams, roundCount, maxRoundDurationSeconds)

struct CupGameParams : GameParams {
    std::string levelId;
    int levelVersion = 0;
    int qualificationDuration = 0, qualificationEndDuration = 0;  // seconds
    int roundDuration = 0, roundEndDuration = 0;

    CupGameParams() : GameParams(GameMode::CUP) {}
};
DESCRIBE_DERIVED(
    CupGameParams, GameParams, levelId, levelVersion, qualificationDuration, qualificationEndDuration,
    roundDuration, roundEndDuration)

}
