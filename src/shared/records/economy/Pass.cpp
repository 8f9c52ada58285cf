/*
 * Moves a player through the steps of a pass, lists the rewards still to claim and works out how
 * many tokens have refilled. UpdateStep spends tokens on each step, so what remains counts towards
 * the next one, or towards end rewards after the last.
 */
#include "src/shared/records/economy/Pass.h"

#include <algorithm>
#include <cmath>

#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

using namespace Constants;

UserPass::UserPass() : tokensAvailable(TOKEN_LIMIT), freeSkips(SKIP_PASS_STEP_FREE_COUNT) {}

int UserPass::GetDays(DateTime now) const { return (now - creationDate).Days(); }

bool UserPass::HasUnclaimedRewards(const Pass& pass, int upToStep) const {
    return !GetUnclaimedRewards(pass, upToStep).empty();
}

std::vector<ClaimablePassReward> UserPass::GetUnclaimedRewards(const Pass& pass, int upToStep) const {
    std::vector<ClaimablePassReward> rewards;
    for (int i = 0; i <= std::min(upToStep, pass.LastStep()); ++i) {
        if (!Contains(freeStepsClaimed, i)) {
            rewards.push_back({pass.season, ClaimablePassRewardType::FREE, i, pass.steps[i].freeReward});
        }
        if (!Contains(paidStepsClaimed, i)) {
            rewards.push_back({pass.season, ClaimablePassRewardType::PAID, i, pass.steps[i].paidReward});
        }
    }
    if (upToStep >= pass.LastStep()) {
        // Each full batch gives one reward: with batches of 100, 250 tokens give two.
        for (int left = tokens; left >= PASS_END_REWARD_TOKENS; left -= PASS_END_REWARD_TOKENS) {
            rewards.push_back({pass.season, ClaimablePassRewardType::END, 0, PASS_END_REWARD});
        }
    }
    return rewards;
}

std::pair<int, DateTime> UserPass::GetTokensAvailable(DateTime now) const {
    // No clock takes tokens away, however far it is set back.
    const DateTime start = std::min(tokensUpdateDate, now);
    int64_t seconds = (now - start).ticks / TimeSpan::TICKS_PER_SECOND;
    int64_t refills = seconds / TOKEN_REFRESH_TIME_SECONDS;
    int available = int(std::min<int64_t>(tokensAvailable + refills * TOKEN_REFRESH_AMOUNT, TOKEN_LIMIT));
    // The refill that reaches the limit may bring less than a whole one.
    int counted = int(std::ceil(double(available - tokensAvailable) / TOKEN_REFRESH_AMOUNT));
    // The date moves only by the refills counted, so a started interval is not lost: with one
    // refill every 100 seconds and room left, 250 seconds move it by 200.
    return {available, start + TimeSpan::FromSeconds(counted * TOKEN_REFRESH_TIME_SECONDS)};
}

void UserPass::UpdateStep(const Pass& pass) {
    // One call can climb several steps. With steps costing 10 and 20, 25 tokens at step 0 reach
    // step 1 and leave 15.
    while (step >= 0 && step < pass.LastStep() && tokens >= pass.steps[step + 1].tokens) {
        ++step;
        tokens -= pass.steps[step].tokens;
    }
}

}
