// The servers' clock on a device whose own clock may be wrong.
#include "src/client/backend/ServerTime.h"

#include <gtest/gtest.h>

#include "engine/object/Runtime.h"
#include "engine/platform/FrameTimer.h"
#include "src/client/backend/ServerAddress.h"
#include "src/server/ServerThread.h"
#include "tests/TemporaryFolders.h"

namespace Brastel {

TEST(ServerTime, GoesByTheMessagesThatCameFastest) {
    Runtime runtime;
    const DateTime start = DateTime::Of(2031, 5, 1);
    const auto after = [&](double seconds) { return start + TimeSpan::FromSeconds(seconds); };
    EXPECT_NEAR((ServerTime::Now() - DateTime::Now()).TotalSeconds(), 0, 60);
    ServerTime::Set(start);
    runtime.RunFrame(10);
    EXPECT_EQ(ServerTime::Now(), after(10));
    // The clock already stands at 10, and a message that says 8 is taken for a late one and
    // ignored. One that says 11 moves the clock on, while a whole hour back is too much for a
    // delay and is followed.
    ServerTime::Set(after(8));
    EXPECT_EQ(ServerTime::Now(), after(10)) << "this one took 2 seconds";
    ServerTime::Set(after(11));
    EXPECT_EQ(ServerTime::Now(), after(11)) << "the first one took a second";
    ServerTime::Set(after(-3600));
    EXPECT_EQ(ServerTime::Now(), after(-3600)) << "somebody has set the server's clock";
    // Steady counts from the first Set and the frames alone, so neither the step to 11 nor the
    // hour back shows in it.
    EXPECT_EQ(ServerTime::Steady(), after(10)) << "which a running match doesn't notice";
}

TEST(ServerTime, MatchesStandStillWhileTheirServerSleeps) {
    TemporaryFolders folders;
    const ServerThread host({}, {.ip = "0.0.0.0", .keyFolder = Folders::Data()});
    // The first two addresses are this device, whose server sleeps along with it: of 301 seconds,
    // 300 asleep, only 1 counts. A server elsewhere goes on, and all 301 count.
    const std::pair<std::string, double> CASES[] = {
        {"http://127.0.0.1:9001", 1}, {host.Address(), 1}, {"https://203.0.113.1", 301}};
    for (const auto& [address, passed] : CASES) {
        Runtime runtime;
        SetServer(address);
        const DateTime start = ServerTime::Steady();
        ServerTime::Set(start);
        runtime.Service<FrameTimes>().asleep = 300'000'000'000;
        runtime.RunFrame(301);
        EXPECT_EQ((ServerTime::Steady() - start).TotalSeconds(), passed) << address;
        EXPECT_EQ((ServerTime::Now() - start).TotalSeconds(), 301);
    }
    SetServer("");
}

}
