/*
 * Checks, with times passed in by hand, that a limit of 3 regains 0.5 a second, even after the
 * clock is set back, and which addresses count as one machine.
 */
#include "src/server/net/RateLimits.h"

#include <gtest/gtest.h>

#include "src/server/net/Machine.h"

namespace Brastel {

TEST(RateLimitsTest, MuchAtOnceThenSlowlyAndTheClockMayBeSet) {
    const DateTime now = DateTime::Now();
    RateLimit limit(3, 0.5);
    for (int n = 0; n < 3; ++n) EXPECT_TRUE(limit.Take(now));
    EXPECT_FALSE(limit.Take(now));
    EXPECT_TRUE(limit.Take(now + TimeSpan::FromSeconds(2)));
    EXPECT_FALSE(limit.Take(now - TimeSpan::FromHours(1)));
    EXPECT_TRUE(limit.Take(now - TimeSpan::FromHours(1) + TimeSpan::FromSeconds(2)));
    // The hour has filled it up to 3, and 4 leave -1. Two seconds bring it to 0, too little to
    // take, and four bring it to 1.
    limit.Charge(4, now);
    EXPECT_FALSE(limit.Take(now + TimeSpan::FromSeconds(2))) << "it was more than there was";
    EXPECT_TRUE(limit.Take(now + TimeSpan::FromSeconds(4)));
}

TEST(RateLimitsTest, AMachineIsOneWhateverItsAddresses) {
    const struct {
        const char *address, *machine;
    } CASES[] = {
        {"127.0.0.1", ""},
        {"::1", ""},
        {"::ffff:127.0.0.1", ""},
        {"192.168.1.7", "192.168.1.7"},
        {"::ffff:192.168.1.7", "192.168.1.7"},
        {"2001:db8:1:2::3", "2001:db8:1:2::/64"},
        {"2001:db8:1:2:ffff::", "2001:db8:1:2::/64"}};
    for (const auto& [address, machine] : CASES)
        EXPECT_EQ(MachineOf(boost::asio::ip::make_address(address)), machine) << address;
}

}
