// The servers' clock on a device whose own clock may be wrong.
#include "src/client/backend/ServerTime.h"

#include <gtest/gtest.h>

#include "engine/object/Runtime.h"

namespace Brastel {

TEST(ServerTime, GoesByTheMessagesThatCameFastest) {
    Runtime runtime;
    const DateTime start = DateTime::Of(2031, 5, 1);
    const auto after = [&](double seconds) { return start + TimeSpan::FromSeconds(seconds); };
    EXPECT_NEAR((ServerTime::Now() - DateTime::Now()).TotalSeconds(), 0, 60);
    ServerTime::Set(start);
    runtime.RunFrame(10);
    EXPECT_EQ(ServerTime::Now(), after(10));
    ServerTime::Set(after(8));
    EXPECT_EQ(ServerTime::Now(), after(10)) << "this one took 2 seconds";
    ServerTime::Set(after(11));
    EXPECT_EQ(ServerTime::Now(), after(11)) << "the first one took a second";
    ServerTime::Set(after(-3600));
    EXPECT_EQ(ServerTime::Now(), after(-3600)) << "somebody has set the server's clock";
    EXPECT_EQ(ServerTime::Steady(), after(10)) << "which a running match doesn't notice";
}

}
