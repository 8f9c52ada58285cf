// The season pass: steps that tokens climb, each with a free and a paid reward.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/shared/records/economy/Reward.h"
#include "src/shared/texts/LocalizedTexts.h"

namespace Brastel {

struct PassStep {
    int tokens = 0;  // to get here from the step before
    ClaimableReward freeReward, paidReward;
};
DESCRIBE(PassStep, tokens, freeReward, paidReward)

// The pass of one season, from the catalogue.
struct Pass {
    int season = 0;
    LocalizedTexts names;
    int backgroundFromSeason = 0;  // whose background it shows
    float buttonImageOffset = 0;
    std::vector<PassStep> steps;

    int LastStep() const { return static_cast<int>(steps.size()) - 1; }
};
DESCRIBE(Pass, season, names, backgroundFromSeason, buttonImageOffset, steps)

DESCRIBED_ENUM(ClaimablePassRewardType, FREE, PAID, END)

struct ClaimablePassReward {
    int season = 0;
    ClaimablePassRewardType type{};
    int index = 0;  // of the step
    ClaimableReward reward;
};
DESCRIBE(ClaimablePassReward, season, type, index, reward)

// How far a player has come in the pass of one season.
struct UserPass {
    int season = 0;
    DateTime creationDate;
    int tokens = 0;       // collected, not yet spent on steps
    int tokensAvailable;  // that races could still give when it was last updated
    DateTime tokensUpdateDate;
    int step = 0;  // the last one reached
    std::vector<int> freeStepsClaimed;
    std::vector<int> freeStepsRefilled;  // their free reward could be claimed once more
    std::vector<int> paidStepsClaimed;
    int freeSkips;

    UserPass();

    int GetDays(DateTime now) const;  // since it was created
    bool HasUnclaimedRewards(const Pass& pass) const { return HasUnclaimedRewards(pass, step); }
    bool HasUnclaimedRewards(const Pass& pass, int upToStep) const;
    std::vector<ClaimablePassReward> GetUnclaimedRewards(const Pass& pass, int upToStep) const;
    // The tokens that races can give now, and the moment at which that many were reached: below the limit,
    // the next come TOKEN_REFRESH_TIME_SECONDS after it.
    std::pair<int, DateTime> GetTokensAvailable(DateTime now) const;
    // Spends collected tokens on the next steps.
    void UpdateStep(const Pass& pass);
};
DESCRIBE(
    UserPass, season, creationDate, tokens, tokensAvailable, tokensUpdateDate, step, freeStepsClaimed,
    freeStepsRefilled, paidStepsClaimed, freeSkips)

}
