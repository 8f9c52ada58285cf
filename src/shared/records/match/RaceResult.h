// What a game has brought the player: the backend's answer after it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/economy/Pass.h"
#include "src/shared/records/economy/Reward.h"
#include "src/shared/records/players/UserBadge.h"

namespace Brastel {

// Tokens split by where they come from.
struct RacePlayerTokenChange {
    int tokensUsed = 0, newLeagueBonus = 0, levelUpBonus = 0, tokenDoublersUsed = 0;

    // All four parts count as gains: 10 used, a league bonus of 5, no level bonus and 10 from
    // doublers make 25.
    int GetTotalTokens() const { return tokensUsed + newLeagueBonus + levelUpBonus + tokenDoublersUsed; }
};
DESCRIBE(RacePlayerTokenChange, tokensUsed, newLeagueBonus, levelUpBonus, tokenDoublersUsed)

// Fields named "prev" tell what was before the race, their counterparts what is after it.
struct RacePlayerResult {
    // Can be told apart from trophies, which is the total after the race and not the difference.
    int trophyChange = 0;
    bool unfairRace = false;
    int trophies = 0;
    DateTime trophiesUpdateDate;
    std::string league;
    int maxTrophies = 0;
    std::string maxLeague;
    // Pairs with trophies above, as prevLeague does with league, so a change of league shows when
    // the two ids differ.
    int prevTrophies = 0;
    std::string prevLeague;
    // Held apart from the claimed ones below, since unlocking a reward doesn't by itself grant it.
    std::vector<std::string> trophyRoadRewardsUnlocked;
    std::vector<std::string> trophyRoadRewardsClaimed;  // the backend has granted them already
    std::vector<Reward> rewards;
    int xpChange = 0;
    int level = 0, xp = 0;
    int prevLevel = 0, prevXp = 0;
    // Always present, unlike the offer below; without any tokens its parts are simply 0.
    RacePlayerTokenChange tokenChange;
    int tokenDoublers = 0, prevTokenDoublers = 0;
    UserPass userPass;
    // Unlike the other "prev" fields, these three have no counterpart of the same name in this
    // struct.
    int prevTokens = 0, prevTokensAvailable = 0, prevStep = 0;
    int adFreeRaceCount = 0;
    bool showAd = false;
    bool tokenRefillAvailable = false;
    // Empty when there is no new offer, so test it before reading.
    std::optional<AdOffer> adOffer;  // a new one
    int adOfferRaceCount = 0;
};
// Names must match the fields above; one that is missing here keeps its default when a record is
// read.
DESCRIBE(
    RacePlayerResult, trophyChange, unfairRace, trophies, trophiesUpdateDate, league, maxTrophies, maxLeague,
    prevTrophies, prevLeague, trophyRoadRewardsUnlocked, trophyRoadRewardsClaimed, rewards, xpChange, level,
    xp, prevLevel, prevXp, tokenChange, tokenDoublers, prevTokenDoublers, userPass, prevTokens,
    prevTokensAvailable, prevStep, adFreeRaceCount, showAd, tokenRefillAvailable, adOffer, adOfferRaceCount)

// The new rating after a duel.
struct RacePlayerCompetitive1v1EventResult {
    // The change and the resulting rating are both sent, so nothing here has to be computed from
    // prevElo.
    int eloChange = 0, elo = 0;
    DateTime eloUpdateDate;
    // A number, where the trophy league in RacePlayerResult is a text id.
    int leagueNum = 0;
    int maxElo = 0, maxLeagueNum = 0;
    int prevElo = 0, prevLeagueNum = 0;
};
DESCRIBE(
    RacePlayerCompetitive1v1EventResult, eloChange, elo, eloUpdateDate, leagueNum, maxElo, maxLeagueNum,
    prevElo, prevLeagueNum)

// The same for a team of two.
struct RacePlayerCompetitive2v2EventResult {
    // One rating is shared by the team: RoundsRaceTeam holds this result, not its players.
    int eloChange = 0, elo = 0;
    DateTime eloUpdateDate;
    int leagueNum = 0;
    int maxElo = 0, maxLeagueNum = 0;
    int prevElo = 0, prevLeagueNum = 0;
};
DESCRIBE(
    RacePlayerCompetitive2v2EventResult, eloChange, elo, eloUpdateDate, leagueNum, maxElo, maxLeagueNum,
    prevElo, prevLeagueNum)

struct TeamSurvivalRacePlayerResult {
    // Rewards are all this mode brings; it has neither trophies nor a rating here.
    std::vector<Reward> rewards;
};
DESCRIBE(TeamSurvivalRacePlayerResult, rewards)

struct CupPlayerResult {
    // Empty when the cup brought no badge.
    std::optional<UserBadge> badge;
};
DESCRIBE(CupPlayerResult, badge)

}
