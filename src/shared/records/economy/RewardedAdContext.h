// What an advertisement that was watched to its end pays for.
#pragma once

#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(
    RewardedAdContext, DAILY_OFFER, DUPLICATE_REWARD, REFILL_TOKENS, AD_OFFER, BUY_MATERIAL_WITH_SCRAPS,
    REFILL_PASS_REWARD, SKIP_PASS_STEP_FREE)

}
