// A server on a machine whose clock is wrong: nobody loses anything by it, and nobody gains.
#include "src/server/TimeKeeping.h"

#include "src/server/events/Events.h"
#include "src/server/levels/Levels.h"
#include "src/server/net/LiveUpdates.h"
#include "tests/server/PlayersFixture.h"
#include "tests/server/RecordingConnection.h"

namespace Brastel {

TEST(ServerClock, GoesByTheMachineUnlessThatIsWrong) {
    ServerClock clock;
    const DateTime start = clock.Now();
    // Both numbers replace those of the call before: days is the time that has really passed since
    // the start, error is how far the machine's clock is off. The result is how many days the
    // server's clock has moved since the start.
    const auto look = [&](double days, double error) {
        clock.offset = TimeSpan::FromDays(days);
        clock.error = TimeSpan::FromDays(error);
        clock.Look();
        return (clock.Now() - start).TotalDays();
    };
    constexpr double SOON = 0.001;
    EXPECT_NEAR(look(0, -3000), 0, SOON) << "it isn't set";
    EXPECT_NEAR(look(0.5, -3000), 0.5, SOON);
    EXPECT_NEAR(look(0.5, 1), 1.5, SOON) << "somebody wants tomorrow's reward";
    EXPECT_NEAR(look(0.5, 0), 1.5, SOON) << "tomorrow goes on";
    // A real day has passed but the clock moves only from 1.5 to 2, so its lead shrinks from 1 day
    // to 0.5. After one more day it is gone, at 2.5. The lead of 60 days further down is given up
    // at once instead.
    EXPECT_NEAR(look(1.5, 0), 2, SOON) << "at half speed";
    EXPECT_NEAR(look(2.5, 0), 2.5, SOON);
    EXPECT_NEAR(look(2.5, 60), 62.5, SOON) << "as if it had been off";
    EXPECT_NEAR(look(5, 60), 65, SOON);
    EXPECT_NEAR(look(5, 0), 5, SOON) << "it was ahead for days";
}

// Keeps a server with one player and a few levels running while its clock is put wrong and right
// again. Wait lets real time pass, whereas Start changes only the error and then lets ann log in,
// so a test can tell the two apart.
class TimeKeeping : public PlayersFixture {
protected:
    TimeKeeping() {
        AddPlayer("ann", [this](User& user, UserInventory&) {
            user.trophies = 2400;
            user.trophiesUpdateDate = server.clock.Now();
        });
        // There have to be levels to choose from, or no daily level would be found to compare.
        server.store.Commit([&] {
            for (const char* id : {"a", "b", "c", "d"}) {
                StoredLevel level;
                level.id = id;
                level.author.id = "ann";
                level.authorTime = 1000;
                server.store.Make<StoredLevel>(id, level);
            }
        });
        const DateTime now = server.clock.Now();
        // Noon of the next day: at 15:00 this waits 21 hours. Twelve hours then lie before the
        // next midnight, far more than the seconds that each Start takes.
        Wait(now.Date() + TimeSpan::FromHours(36) - now);  // noon: no midnight comes by itself
        Start(0);
    }
    // With a clock that is wrong by so many days.
    void Start(double error) {
        // Replaces the earlier error, so Start(60) twice is still 60 days and Start(0) puts the
        // clock right.
        server.clock.error = TimeSpan::FromDays(error);
        Wait(TimeSpan::FromSeconds(10));
        Wait(TimeSpan::FromSeconds(10));
        Ask("ann", "user/initializeUser",
            Json::Record({{"language", "EN"}, {"appVersion", "1.8.0"}, {"attribution", nullptr}}));
    }
    std::string DailyLevel() {
        std::string id;
        server.store.Commit([&] {
            if (const StoredLevel* level = FindDailyLevel(server)) id = level->id;
        });
        return id;
    }
    // Whole days, with the rest cut off: a week that began a moment ago counts as 6. That is why a
    // new season is compared with its length less one.
    int DaysUntilEnd() { return (server.season.endDate - server.clock.Now()).Days(); }
};

TEST_F(TimeKeeping, AWrongClockEndsNothing) {
    const std::string level = DailyLevel();
    const int days = DaysUntilEnd();
    ASSERT_NE(level, "");
    for (const double error : {-3000.0, 21.0, 0.0, 60.0, 0.0, 3000.0, 0.0, -0.2, 0.0}) {
        Start(error);
        EXPECT_EQ(server.SeasonNumber(), 1) << error;
        EXPECT_EQ(Get<User>("ann").trophies, 2400);
        // While the clock is ahead, the end of the season and the daily level may differ. Once it
        // is right again, both have to be what they were before.
        if (error > 0) continue;
        EXPECT_EQ(DaysUntilEnd(), days);
        EXPECT_EQ(DailyLevel(), level);
        server.store.Commit([&] {
            const auto isNextCup = [&](const StoredEvent& event) {
                return event->type == EventType::CUP &&
                       event->startDate < server.clock.Now() + TimeSpan::FromDays(7);
            };
            // Exactly one, so the wrong dates have neither removed the next cup nor made a second.
            EXPECT_EQ(std::ranges::count_if(GetRunningAndComing(server), isNextCup), 1);
        });
    }
    Start(60);
    EXPECT_EQ(DaysUntilEnd(), 6) << "whoever was away has a week left of it";
    Wait(TimeSpan::FromDays(7));
    Start(60);
    EXPECT_EQ(server.SeasonNumber(), 2);
    EXPECT_EQ(Get<User>("ann").trophies, 1700);
    EXPECT_EQ(DaysUntilEnd(), server.numbers["season"]["days"].ToInt32() - 1);
}

TEST_F(TimeKeeping, WhoIsBestAtTheRealEndOfAnEventWinsIt) {
    std::shared_ptr<RaceEvent> race;
    server.store.Commit([&] {
        for (const StoredEvent& event : GetRunningAndComing(server)) {
            if (event->type == EventType::SPACE_RACE && !race)
                race = std::dynamic_pointer_cast<RaceEvent>(event);
        }
    });
    ASSERT_TRUE(race);
    // Sixty days ahead may lie beyond the end of the race. It must not be decided then, as ann's
    // run is only made afterwards.
    Start(60);
    Start(0);
    server.store.Commit([&] {
        TeamSurvivalRun run{.id = "run", .userIds = {"ann"}, .levelId = race->levelId};
        run.levelVersion = race->levelVersion;
        run.tag = "event";
        run.date = race->startDate + TimeSpan::FromHours(1);
        server.store.Make<TeamSurvivalRun>("run", run);
    });
    Wait(race->endDate - server.clock.Now());
    // The end is given several chances to be handled, and still there may be only one badge.
    for (int n = 0; n < 3; ++n) Start(0);
    EXPECT_EQ(Get<User>("ann").badges.size(), 1u);
}

TEST_F(TimeKeeping, WhatWasCollectedCountsOnceTheClockIsRight) {
    Wait(DateTime::Of(2027, 7, 12, 12) - server.clock.Now());
    const auto findPirates = [&] {
        std::string id;
        server.store.Commit([&] {
            for (const StoredEvent& event : GetRunningAndComing(server)) {
                // The search goes on after a match, so a second pirate event later in the list
                // would show up as another id.
                if (event->type == EventType::PIRATE) id = event->id;
            }
        });
        return id;
    };
    Start(0);
    const std::string pirates = findPirates();
    ASSERT_NE(pirates, "");
    for (const double error : {-5.0, 0.0, -25.0, 0.0, 5.0, 0.0}) {
        Start(error);
        EXPECT_EQ(findPirates(), pirates) << error;
    }
}

TEST_F(TimeKeeping, ACupKeepsItsWinners) {
    auto cup = std::make_shared<CupEvent>();
    cup->id = "cup";
    cup->type = EventType::CUP;
    // The cup ended almost nine days ago. By a machine 25 days behind, it would begin in 16 days,
    // and it must not lose its winners as one that is still to come.
    cup->startDate = server.clock.Now() - TimeSpan::FromDays(9);
    cup->endDate = cup->startDate + TimeSpan::FromHours(1);
    cup->winners.Set(0, {CupPlayer()});
    server.store.Commit([&] { server.store.Make<StoredEvent>("cup", cup); });
    for (const double error : {-25.0, 0.0}) Start(error);
    EXPECT_FALSE(dynamic_cast<CupEvent&>(*Get<StoredEvent>("cup")).winners.IsEmpty());
}

TEST_F(TimeKeeping, AFirstDateThatWasWrongIsForgotten) {
    const DateTime now = server.clock.Now();
    for (const double error : {400.0, -20000.0}) {
        // The season and the clock both start from a wrong date, 400 days ahead or 20000 days
        // back, with the clock one day into the season. Once the machine is right, the clock has
        // to return and the season, still number 1, begins anew with its full length.
        Change<Season>("1", [&](Season& season) { season.startDate = now + TimeSpan::FromDays(error); });
        const DateTime first = now + TimeSpan::FromDays(error + 1);
        server.clock.GoOnFrom(first, first);
        Start(0);
        EXPECT_LT((server.clock.Now() - now).TotalDays(), 1) << error;
        EXPECT_EQ(server.SeasonNumber(), 1);
        EXPECT_EQ(DaysUntilEnd(), server.numbers["season"]["days"].ToInt32() - 1);
    }
}

TEST_F(TimeKeeping, WhoWaitsWhileTheClockIsSetGetsARace) {
    server.live->Connect(std::make_shared<RecordingConnection>(), "ann", "session");
    Start(3);
    Ask("ann", "matchmaking/joinQueue", SearchForRace());
    // Set by hand, because Start would let another 20 seconds pass. ann joined by a clock three
    // days ahead, and 7 seconds after the correction she must have a race.
    server.clock.error = {};
    server.clock.Look();
    Wait(TimeSpan::FromSeconds(7));
    EXPECT_NE(Get<UserRoom>("ann").raceId, "");
}

TEST_F(TimeKeeping, TomorrowsGiftComesOnce) {
    const auto isNew = [&](double error) {
        Start(error);
        bool isNew = false;
        Change<UserInventory>("ann", [&](UserInventory& inventory) {
            // Claims the first offer and tells whether it was still unclaimed, so true means that
            // the offers were renewed since the last claim.
            isNew = !std::exchange(inventory.dailyOffers.at(0).claimed, true);
        });
        return isNew;
    };
    EXPECT_TRUE(isNew(0));
    EXPECT_TRUE(isNew(1));
    EXPECT_FALSE(isNew(0)) << "the clock is right again";
    EXPECT_FALSE(isNew(1)) << "and this is tomorrow";
    EXPECT_TRUE(isNew(2));
    EXPECT_TRUE(isNew(40)) << "as if it had been off";
    EXPECT_FALSE(isNew(2));
    EXPECT_TRUE(isNew(80));
    // The jumps to 40 and 80 each gave a gift before its time. Day 2 has had its own already, and
    // days 3 and 4 pass without one to make up for the two; day 5 gives again.
    for (const double day : {2.0, 3.1, 4.2}) EXPECT_FALSE(isNew(day)) << "two came early";
    EXPECT_TRUE(isNew(5.1));
    EXPECT_TRUE(isNew(6.2));
}

}
