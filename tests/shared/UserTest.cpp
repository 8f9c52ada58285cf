/*
 * Checks the rules that player and group records apply to themselves: experience that turns into
 * levels, race results that turn into counters and streaks, bans, and the readiness of a group.
 * The tests build their records on the stack, call the methods directly and compare fields or
 * return values. Bans and invitations get the moment to judge as an argument, so their limits are
 * met to the second.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "src/shared/records/match/RaceResult.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Group.h"
#include "tests/shared/RecordingSession.h"

namespace Brastel {

using testing::ElementsAre;

TEST(User, LevelsUpAsFarAsTheExperienceReaches) {
    User user;
    user.level = 5;
    user.xp = 60;
    EXPECT_EQ(user.AddXp(0), 0);
    // 60 + 45 = 105 pays the 90 that level 5 asks for and leaves 15. One level returns 20, two at
    // once return 40.
    EXPECT_EQ(user.AddXp(45), 20);
    EXPECT_EQ(std::pair(user.level, user.xp), std::pair(6, 15));
    // Level 6 asks for 100, of which 15 are there, and level 7 for 110, so 1 is left over.
    EXPECT_EQ(user.AddXp(100 - 15 + 110 + 1), 40);
    EXPECT_EQ(std::pair(user.level, user.xp), std::pair(8, 1));
    EXPECT_EQ(user.AddScienceXp(0), 10);  // science level 0 asks for nothing
    EXPECT_EQ(user.scienceLevel, 1);
}

TEST(User, CountsPlacesAndStreaks) {
    User user;
    user.stats.positions = {3, 1, 0, 5};
    user.stats.loseStreak = 2;
    auto race = [&](int position) {
        user.ProcessRaceResult(position, {});
        return std::pair(user.stats.winStreak, user.stats.loseStreak);
    };
    // Position -1 counts in the last slot, as does 9 below, which lies past the end. The win rate
    // is then 3 of 3 + 1 + 0 + 6 races.
    EXPECT_EQ(race(-1), std::pair(0, 3));
    EXPECT_FLOAT_EQ(user.stats.GetWinRate(), 0.3f);
    EXPECT_EQ(race(0), std::pair(1, 0));
    EXPECT_EQ(race(0), std::pair(2, 0));
    // Second place ends the win streak without starting a lose streak.
    EXPECT_EQ(race(1), std::pair(0, 0));
    EXPECT_EQ(race(9), std::pair(0, 1));
    EXPECT_THAT(user.stats.positions, ElementsAre(5, 2, 0, 7));

    UserCompetitive1v1EventStats& duels = user.competitive1v1Event.stats;
    user.ProcessCompetitive1v1RaceResult(1, {.elo = 990});  // no counters yet
    EXPECT_EQ(duels.GetWinRate(), 0);
    duels.positions = {3, 0};
    user.ProcessCompetitive1v1RaceResult(1, {.elo = 980});
    // The race without counters still counted for the streak.
    EXPECT_EQ(duels.loseStreak, 2);
    EXPECT_EQ(duels.GetWinRate(), 0.75f);
    EXPECT_EQ(user.competitive1v1Event.elo, 980);
}

TEST(User, GetsACupBadgeOnce) {
    User user;
    RecordingSession session;
    CupPlayerResult result{.badge = UserBadge{.id = "cup7", .type = BadgeType::CUP, .favorite = true}};
    user.ProcessCupResult(result, session);
    user.ProcessCupResult(result, session);
    user.ProcessCupResult({}, session);
    EXPECT_EQ(user.badges.size(), 1u);
    EXPECT_THAT(session.alerts, ElementsAre("favoriteBadges_cup7"));
}

TEST(User, IsBannedFromPlaying) {
    DateTime now = DateTime::Now();
    auto isBanned = [&](PenaltyType type, int seconds) {
        return UserPenalty{.type = type, .endDate = now + TimeSpan::FromSeconds(seconds)}.IsCurrentlyBanned(
            now);
    };
    // A temporary ban ends at its end date exactly, while a permanent one ignores the date.
    EXPECT_TRUE(isBanned(PenaltyType::TEMPORARY_BAN, 1));
    EXPECT_FALSE(isBanned(PenaltyType::TEMPORARY_BAN, 0));
    EXPECT_TRUE(isBanned(PenaltyType::PERMANENT_BAN, -1));
    EXPECT_FALSE(isBanned(PenaltyType::PERMANENT_RANKED_BAN, 1));
}

TEST(Group, IsReadyWhenTheOthersAre) {
    Group group{.members = {{.id = "me"}}};
    EXPECT_TRUE(group.AreTeammatesReady("me"));
    group.members.push_back({.id = "ben", .leader = true});
    EXPECT_FALSE(group.AreTeammatesReady("me"));
    // Only the others are asked: "me" is not in the queue either.
    group.members[1].inQueue = true;
    EXPECT_TRUE(group.AreTeammatesReady("me"));
    EXPECT_EQ(group.GetLeader()->id, "ben");

    auto invited = [](int secondsAgo) {
        const DateTime date = DateTime::Of(2024, 3, 5);
        return GroupInvitation{.date = date}.Active(date + TimeSpan::FromSeconds(secondsAgo));
    };
    EXPECT_TRUE(invited(299));
    EXPECT_FALSE(invited(300));
}

}
