// Where the game, replay or validation of this moment was started from, in which mode, and with whom.
//
// Whoever starts a game fills a new context and hands it to the switcher of screens, which makes it current
// right before the target opens.
#pragma once

#include <memory>
#include <string>

#include "engine/data/Describe.h"

namespace Brastel {

struct Cup;
struct GameParams;
struct Practice;
struct Race;
struct RoundsRace;
struct TeamRace;
struct TeamSurvivalRace;
struct UserProfile;

// The names that end in GAME are those of replays opened from inside such a game.
DESCRIBED_ENUM(
    ContextOrigin, NONE, FIRST_LAUNCH, RANKED, EVENT, LOBBY, PRACTICE, LEVEL_BROWSER, PROFILE, PROFILE_RANKED,
    PRACTICE_CUP_LEVEL, SUBMISSION, DAILY_SUBMISSION, CLUB_LEAGUE, EDITOR, BROADCAST_LEVELS, ONLINE_GAME,
    ENDED_RACE_GAME, PRACTICE_GAME, LEVEL_BROWSER_GAME, PROFILE_GAME, PROFILE_RANKED_GAME,
    PRACTICE_CUP_LEVEL_GAME, SUBMISSION_GAME, DAILY_SUBMISSION_GAME, CLUB_LEAGUE_GAME, EDITOR_GAME,
    BROADCAST_LEVELS_GAME)

struct Context {
    std::string id;  // new each time it becomes current
    ContextOrigin origin{};
    std::shared_ptr<Context> prevContext;  // what was current before; that one has none any more

    std::shared_ptr<GameParams> gameParams;
    int playerId = 0;                 // in the match; 0 offline
    std::string webSocketUrl, token;  // of the match server

    // What is known of the match, by mode; the server's updates replace it.
    std::shared_ptr<Practice> practice;
    std::shared_ptr<Race> race;
    std::shared_ptr<TeamRace> teamRace;
    std::shared_ptr<TeamSurvivalRace> teamSurvivalRace;
    std::shared_ptr<RoundsRace> roundsRace;
    std::shared_ptr<Cup> cup;

    std::shared_ptr<UserProfile> userProfile;  // from which the level was opened
    bool spectator = false;
    bool dailyLevel = false;  // the level is today's

    Context();
    // For a run alone on that level.
    static std::shared_ptr<Context> ForPractice(
        ContextOrigin origin, std::string levelId, int32_t levelVersion);

    // The current one; an empty one at first.
    static const std::shared_ptr<Context>& Instance();
    static void SetContext(std::shared_ptr<Context> context);
    static void ResetContext();  // to a new, empty one
};

}
