#include "src/server/net/RateLimits.h"

#include <gtest/gtest.h>

namespace Brastel {

TEST(RateLimitsTest, MuchAtOnceThenSlowlyAndTheClockMayBeSet) {
    const DateTime now = DateTime::Now();
    RateLimit limit(3, 0.5);
    for (int n = 0; n < 3; ++n) EXPECT_TRUE(limit.Take(now));
    EXPECT_FALSE(limit.Take(now));
    EXPECT_TRUE(limit.Take(now + TimeSpan::FromSeconds(2)));
    EXPECT_FALSE(limit.Take(now - TimeSpan::FromHours(1)));
    EXPECT_TRUE(limit.Take(now - TimeSpan::FromHours(1) + TimeSpan::FromSeconds(2)));
}

}
