/*
 * Checks what match and event records work out from their fields: time left, best and average
 * times, who is playing, and which event items appear. The current time is passed in where it
 * matters, so the results don't depend on when the tests run. Most tests change one field of a
 * record and ask again, so each answer rests on the state left by the lines before it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "src/shared/records/GameEvent.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamRace.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

TEST(RaceRecords, CountDownTheCurrentPhase) {
    DateTime start = DateTime::Of(2024, 3, 5, 12), now = start + TimeSpan::FromMilliseconds(60500);
    Race race{.startDate = start, .durationSeconds = 180};
    // Before the race runs, its full duration is left, however long ago the start date was.
    EXPECT_EQ(race.GetRemainingTimeMillis(0, now), 180000);
    race.state = RaceState::RUNNING;
    // 180000 - 60500 = 119500.
    EXPECT_EQ(race.GetRemainingTimeMillis(0, now), 119500);
    // The first argument is in seconds and comes off the time left: 119500 - 2000 = 117500.
    EXPECT_EQ(race.GetRemainingTimeMillis(2, now), 117500);
    // Long after the end the result stays at 0 and doesn't turn negative.
    EXPECT_EQ(race.GetRemainingTimeMillis(0, start + TimeSpan::FromHours(1)), 0);
    race.state = RaceState::ENDED;
    EXPECT_EQ(race.GetRemainingTimeMillis(0, now), 0);

    // Other modes count from the last change of state, with the duration of the phase they are in:
    // 61000 - 60500 = 500.
    RoundsRace rounds{
        .state = RoundsRaceState::ROUND_END, .stateChangeDate = start, .roundEndDurationSeconds = 61};
    EXPECT_EQ(rounds.GetRemainingTimeMillis(0, now), 500);
    CupGameParams params;
    params.roundDuration = 62;
    Cup cup{.state = CupState::ROUND, .stateChangeDate = start};
    // A cup doesn't hold its durations itself, so the parameters must come along: 62000 - 60500 =
    // 1500.
    EXPECT_EQ(cup.GetRemainingTimeMillis(params, 0, now), 1500);
}

TEST(RaceRecords, SumUpPlayersAndTeams) {
    auto player = [](int id, int position, int64_t time) {
        TeamRacePlayer player;
        player.playerId = id;
        player.position = position;
        player.time = time;
        return player;
    };
    // Position -1 with time 0 stands for a player who didn't finish, so the second team has no
    // finisher at all.
    TeamRace race{
        .teams = {
            {.id = 1, .players = {player(1, 0, 50000), player(2, -1, 0)}},
            {.id = 2, .players = {player(3, -1, 0)}},
            {.id = 3, .players = {player(4, 1, 59000)}}}};
    // The zeros of those who didn't finish must not win as the smallest time.
    EXPECT_EQ(race.GetBestTime(), 50000);
    // Averages over finishers: 50000 / 1, not 50000 / 2.
    EXPECT_EQ(race.teams[0].GetAverageTimeMillis(), 50000);
    EXPECT_EQ(race.teams[1].GetAverageTimeMillis(), 0);
    EXPECT_EQ(race.teams[0].GetDnfCount(), 1);
    EXPECT_EQ(race.GetPlayerWithId(4)->GetSortValue(), 1);
    // Sorting by the bare position would put -1 in front of the winner, so those who didn't finish
    // get a value beyond any real place.
    EXPECT_GT(race.GetPlayerWithId(3)->GetSortValue(), 1000);
    EXPECT_EQ(race.GetPlayerWithId(5), nullptr);
    race.teams.resize(0);
    EXPECT_EQ(race.GetBestTime(), 0);
}

TEST(RaceRecords, EndADivisionWithItsLastPlayer) {
    // With one player left, the end of a round ends the division, but the end of the qualification
    // doesn't.
    Cup cup{.state = CupState::ROUND_END, .playerCount = 1};
    EXPECT_TRUE(cup.IsDivisionEnded());
    cup.state = CupState::QUALIFICATION_END;
    EXPECT_FALSE(cup.IsDivisionEnded());
    cup.playerId = 1;
    EXPECT_TRUE(cup.IsPlaying());
    cup.spectating = true;
    EXPECT_FALSE(cup.IsPlaying());
    // Spectating takes the player out of the game but not out of the cup.
    EXPECT_TRUE(cup.IsPlayingOrSpectating());
}

TEST(RaceRecords, HideTheItemOfTheRunningEvent) {
    const DateTime now = DateTime::Of(2024, 3, 5);
    auto pirates = std::make_shared<PirateEvent>();
    pirates->type = EventType::PIRATE;
    pirates->startDate = now - TimeSpan::FromHours(1);
    pirates->endDate = now + TimeSpan::FromHours(1);
    // The list may hold empty entries, which have to be skipped.
    Race::Events events{nullptr, pirates};
    UserInventory inventory;
    Race race{.creationDate = DateTime::FromTimestamp(1709647629250)};
    // The event is running, but the inventory has no part for it yet, so there is no key.
    EXPECT_FALSE(race.SpawnPirateKey(events, inventory, now));
    inventory.pirateEvent.emplace();
    inventory.easterEvent.emplace();
    EXPECT_TRUE(race.SpawnPirateKey(events, inventory, now));
    // The inventory is ready for this one, but no such event is in the list.
    EXPECT_FALSE(race.SpawnEasterEgg(events, inventory, now));
    // One millisecond later the answer is different: it follows from the race's creation date and
    // not from a fresh draw, so asking again gives the same result.
    race.creationDate = DateTime::FromTimestamp(1709647629251);
    EXPECT_FALSE(race.SpawnPirateKey(events, inventory, now));
}

TEST(GameEvent, BeginsAfterItsStartAndEndsAfterItsEnd) {
    CupEvent cup;
    cup.startDate = DateTime::Of(2024, 3, 5, 18);
    cup.endDate = DateTime::Of(2024, 3, 5, 20);
    // The start itself still counts as upcoming, and the end itself still as active, so no moment
    // is both or neither.
    EXPECT_TRUE(cup.IsUpcoming(cup.startDate) && !cup.IsActive(cup.startDate));
    EXPECT_TRUE(cup.IsActive(cup.endDate) && !cup.IsPast(cup.endDate));
    // Five minutes before the start.
    EXPECT_EQ(cup.GetNotificationTime(), DateTime::Of(2024, 3, 5, 17, 55));
}

}
