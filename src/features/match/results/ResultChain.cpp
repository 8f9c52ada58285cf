/*
 * Decides whether a page for a new league comes before the page with the reward. Both functions
 * wrap the opening of the reward page in a callback, then look up the old and the new league. They
 * run the callback at once or hand it to the promotion page.
 */
#include "src/features/match/results/ResultChain.h"

#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/results/LeaguePromotionUI.h"
#include "src/features/match/results/RaceEloRewardUI.h"
#include "src/features/match/results/RaceRewardUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/match/RaceResult.h"

namespace Brastel::ResultChain {

void ShowReward(const std::string& name, const RacePlayerResult& result) {
    auto reward = [] { Dialogs::Get<RaceRewardUI>().Open(); };
    const League* league = FindBy(Constants::LEAGUES, &League::id, result.league);
    const League* prevLeague = FindBy(Constants::LEAGUES, &League::id, result.prevLeague);
    // Leagues are ranked by their trophies, so an equal or lower one goes straight to the reward,
    // as does an unknown one. The null tests must come first.
    if (!league || !prevLeague || prevLeague->trophies >= league->trophies) return reward();
    Dialogs::Get<LeaguePromotionUI>().Open(name, *league, *prevLeague, reward);
}

void ShowRating(const std::string& name, const Rating& rating, std::vector<int> leagueSteps) {
    // The lambda owns its data, because it may run after this function has returned.
    auto reward = [data = RaceEloRewardData{
                       rating.eloChange, rating.elo, rating.leagueNum, rating.prevElo, rating.prevLeagueNum,
                       std::move(leagueSteps)}] { Dialogs::Get<RaceEloRewardUI>().Open(data); };
    const auto& leagues = Constants::COMPETITIVE_LEAGUES;
    const GenericLeague* league = FindBy(leagues, &GenericLeague::num, rating.leagueNum);
    const GenericLeague* prevLeague = FindBy(leagues, &GenericLeague::num, rating.prevLeagueNum);
    // The number itself is the rank here: 3 to 4 is a promotion, 4 to 4 or 4 to 3 is not.
    if (!league || !prevLeague || rating.prevLeagueNum >= rating.leagueNum) return reward();
    Dialogs::Get<LeaguePromotionUI>().Open(name, *league, *prevLeague, reward);
}

}
