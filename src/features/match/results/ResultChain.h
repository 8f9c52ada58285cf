// What follows the result of a race: a new league if the player has reached one, and then what the race has
// brought.
#pragma once

#include <string>
#include <vector>

namespace Brastel {

struct RacePlayerResult;

namespace ResultChain {

void ShowReward(const std::string& name, const RacePlayerResult& result);  // of trophies

// Of the rated queues. The steps are where their leagues begin.
struct Rating {
    int eloChange = 0, elo = 0, leagueNum = 0, prevElo = 0, prevLeagueNum = 0;
};
void ShowRating(const std::string& name, const Rating& rating, std::vector<int> leagueSteps);
template <class Result>
void ShowRating(const std::string& name, const Result& result, const std::vector<int>& leagueSteps) {
    ShowRating(
        name, Rating{result.eloChange, result.elo, result.leagueNum, result.prevElo, result.prevLeagueNum},
        leagueSteps);
}

}
}
