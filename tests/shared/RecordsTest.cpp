// Answers of the backend and the match server become records, and records the same answers again.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/records/social/UserPresence.h"
#include "src/shared/records/social/UserRoom.h"
#include "tests/SourceFolder.h"

namespace Brastel {

using testing::ElementsAre;

namespace {

// Starts from the source folder, so the tests don't depend on the directory they are run in.
Json ReadAnswer(const std::string& name) {
    return Json::Parse(Files::ReadText(SourceFolder() + "/tests/fixtures/answers/" + name + ".json"));
}

// Reads a record, and checks that nothing gets lost when it is written and read again.
template <class T>
T ReadRecord(const Json& json) {
    T record = FromJson<T>(json);
    Json written = ToJson(record);
    // Compares two written forms and not the answer itself, as an answer may leave out fields that
    // the record fills with defaults. Going through text also checks that what is written can be
    // parsed.
    EXPECT_EQ(ToJson(FromJson<T>(Json::Parse(written.ToString()))).ToString(), written.ToString());
    return record;
}

}

TEST(Records, ReadAnAccount) {
    Json answer = ReadAnswer("account");
    auto user = ReadRecord<User>(answer["user"]);
    EXPECT_EQ(user.country, Country::PT);
    // The fraction is written without trailing zeros, as .25 and not .250.
    EXPECT_EQ(user.trophiesUpdateDate.ToText(), "2024-03-05T14:07:09.25Z");
    EXPECT_EQ(user.seasons.At(11).league, "gold_3");
    EXPECT_EQ(user.medals.season.gold, 1);
    EXPECT_EQ(user.club.role, ClubRole::SENIOR);
    EXPECT_EQ(user.badges[0].data["ordinal"].ToInt32(), 7);
    // A kind of badge that this program doesn't know must not make the whole account unreadable,
    // so it becomes UNSUPPORTED.
    EXPECT_EQ(user.badges[1].type, BadgeType::UNSUPPORTED);
    EXPECT_EQ(user.competitive1v1Event.seasons.At(2).leagueNum, 3);
    EXPECT_FALSE(user.rankedStats);
    // Looks at the written form, where this key starts with a capital letter. Reading back with
    // our own code would not notice a changed name.
    EXPECT_TRUE(ToJson(user)["IsModerator"].ToBool());

    auto inventory = ReadRecord<UserInventory>(answer["userInventory"]);
    EXPECT_EQ(inventory.pendingRewards[0].items[1].type, RewardItemType::SUPPORTER_POINTS);
    // Passes are found by the season as text, while the seasons of a user are found by number.
    EXPECT_EQ(inventory.passes.At("12").tokensAvailable, 150);
    EXPECT_EQ(inventory.passes.At("11").tokensAvailable, 200);  // as in a new pass
    EXPECT_THAT(inventory.christmasEvent->foundBiscuits, ElementsAre(true, false, false));
    EXPECT_FALSE(inventory.pirateEvent);
    // Enum values serve as keys on both levels, so their names have to be read from the keys of
    // the answer.
    EXPECT_EQ(inventory.craftingCounts.At(Rarity::RARE).At(TrailCategory::TECH), 1);
    EXPECT_EQ(inventory.nextSkinOfferRefreshDate, UNIX_EPOCH);

    auto progress = ReadRecord<UserProgressPart>(answer["progress"]);
    EXPECT_EQ(progress.levelProgresses.At("l1").levelVersionProgresses.At("3").medalType, MedalType::GOLD);
    EXPECT_EQ(ReadRecord<UserRoom>(answer["room"]).groupInvitations.At("g1").displayName, "Ben");
    EXPECT_EQ(ReadRecord<UserPresence>(answer["presence"]).state, PresenceState::UNSUPPORTED);
    EXPECT_EQ(ReadRecord<UserFriendship>(answer["friendship"]).friends.At("u2").playerIcon, "fox");
}

TEST(Records, ReadGames) {
    Json answer = ReadAnswer("games");
    auto race = ReadRecord<Race>(answer["race"]);
    EXPECT_EQ(race.players[0].result->tokenChange.GetTotalTokens(), 60);
    EXPECT_EQ(race.players[0].lapTimes[1], 31234);
    EXPECT_FALSE(race.players[1].result);
    EXPECT_EQ(race.players[1].emote, "");  // stays on the device that shows it
    // Compares addresses: the result points into the race's own players, so it must not be used
    // after the race is gone or its list has changed.
    EXPECT_THAT(race.GetUnreadyPlayers(), ElementsAre(&race.players[1]));

    auto cup = ReadRecord<Cup>(answer["cup"]);
    EXPECT_EQ(cup.GetWinnerWithId(5, 1)->displayName, "Dee");
    // The same player under another second argument isn't found, so the search doesn't spread to
    // the other winners.
    EXPECT_EQ(cup.GetWinnerWithId(5, 2), nullptr);
    EXPECT_EQ(cup.topPlayers[0].result->badge->type, BadgeType::CUP);

    auto lobby = ReadRecord<Lobby>(answer["lobby"]);
    EXPECT_TRUE(lobby.InGame());
    EXPECT_EQ(lobby.GetHost()->id, "u2");
    EXPECT_EQ(lobby.lastEvents[0].data["text"].ToText(), "go!");
    // The parameters are read as the class that fits the game mode. The cast to a reference throws
    // if another one was made, which fails the test.
    EXPECT_EQ(dynamic_cast<RoundsRaceGameParams&>(*lobby.gameParams).roundCount, 5);
    EXPECT_EQ(lobby.gameParams->GetLevelIdAndVersion(), std::pair(std::string("l1"), 3));
    // Parameters without a single level of their own answer with an empty id and version 0.
    EXPECT_EQ(CupGameParams().GetLevelIdAndVersion(), std::pair(std::string(), 0));
}

TEST(Records, ReadEveryKindOfEvent) {
    using Events = std::vector<std::shared_ptr<GameEvent>>;
    auto events = ReadRecord<Events>(ReadAnswer("events"));
    // Stops here if the number is wrong, as the lines below index into the list. A new event type
    // therefore needs an entry in the fixture, at the place of its enum value.
    ASSERT_EQ(int(events.size()), EnumCount<EventType>());
    for (int n = 0; n < int(events.size()); ++n) EXPECT_EQ(int(events[n]->type), n);
    // The indices are enum values, as the loop has just checked, and each cast proves that the
    // type led to the right class.
    EXPECT_EQ(dynamic_cast<PirateEvent&>(*events[0]).shop.offers[0].currency, VirtualCurrency::PIRATE_KEYS);
    EXPECT_EQ(dynamic_cast<HalloweenRaceEvent&>(*events[2]).winnerTeamCount, 3);
    EXPECT_EQ(dynamic_cast<CupEvent&>(*events[7]).winners.At(1)[0].playerId, 5);
    // Unlike an unknown badge, an unknown event is an error, as its type decides which class to
    // create.
    EXPECT_THROW(FromJson<Events>(Json::Parse(R"([{"type":"VOLCANO"}])")), JsonError);
}

TEST(Records, ReadAClub) {
    auto data = ReadRecord<ClubData>(ReadAnswer("club"));
    EXPECT_EQ(data.club.GetClubLeagueData(5).points, 99);
    EXPECT_EQ(data.club.GetClubLeagueData(6).points, 210);  // the current season
    EXPECT_THAT(data.clubLeagueSeason.promotionTable.At(2), ElementsAre(3, 2, 1));
    EXPECT_TRUE(data.activeMaterialRequests[0].IsComplete());
    // Uses the real clock, so the request in the fixture has to be inactive at whatever time this
    // runs.
    EXPECT_FALSE(data.activeMaterialRequests[0].IsActive(DateTime::Now()));
    EXPECT_EQ(data.GetLeagueClubs()[1].name, "Early Birds");
    std::vector<ClubLeaderboardClub> ranking{{.id = "c7"}, {.id = "c1"}};
    EXPECT_EQ(data.club.GetPosition(&ranking), 1);
    // A ranking without the club and no ranking at all are different answers, so a caller can tell
    // "not listed" from "still loading".
    EXPECT_EQ(data.clubLeagueClubs[0].GetPosition(&ranking), POSITION_MISSING);
    EXPECT_EQ(data.club.GetPosition(nullptr), POSITION_NOT_READY);
}

TEST(Records, ReadLevelsAndRuns) {
    Json answer = ReadAnswer("levels");
    auto level = ReadRecord<Level>(answer["level"]);
    LocalLevel local = level.ToLocalLevel();
    EXPECT_EQ(local.authorDisplayName, "Ben");
    // The local level holds its lap times behind a pointer, so the contents are compared and not
    // the address.
    EXPECT_EQ(*local.authorLapTimes, level.authorLapTimes);
    EXPECT_FALSE(local.UploadWarning());
    auto submission = ReadRecord<LevelSubmission>(answer["submission"]);
    EXPECT_EQ(submission.GetAverageScore(), 3.5f);
    level.UpdateFromLevelSubmission(submission);
    // Checks both at once, after the submission has been applied.
    EXPECT_EQ(level.id + level.name, "l7Drop");

    // Needs the namespace: inside a test, Run alone would find the member function of
    // testing::Test.
    auto runs = ReadRecord<std::vector<Brastel::Run>>(answer["runs"]);
    auto user = FromJson<User>(ReadAnswer("account")["user"]);
    // A different number of trophies doesn't make the user's entry in a run outdated, but a
    // different trail does.
    user.trophies = 1;
    EXPECT_FALSE(runs[0].IsUserInfoOutdated(user));
    user.trail = "smoke";
    EXPECT_TRUE(runs[0].IsUserInfoOutdated(user));
    runs[0].UpdateUserInfo(user);
    EXPECT_EQ(runs[0].user.trail, "smoke");

    auto ranked = ReadRecord<RankedLevels>(answer["ranked"]);
    auto userRanked = ReadRecord<UserRanked>(answer["userRanked"]);
    EXPECT_EQ(userRanked.GetChampionMedalCount(&ranked), 1);
    EXPECT_EQ(userRanked.GetLevelsPlayed(&ranked), 1);
    // The ranked levels may not have arrived yet, and a null pointer then counts as none played.
    EXPECT_EQ(userRanked.GetLevelsPlayed(nullptr), 0);
    const auto& levels = ranked.packs[0].levels;
    EXPECT_EQ(levels[0].GetMedalType(36000), MedalType::GOLD);
    // A slow time still earns bronze.
    EXPECT_EQ(levels[0].GetMedalType(99000), MedalType::BRONZE);
    EXPECT_EQ(levels[1].GetMedalType(0), MedalType::AUTHOR);  // no champion time
    // Goes through a local level and back, and the update date has to survive as the same text.
    RankedLevel copy(levels[0].ToLocalLevel());
    EXPECT_EQ(copy.updateDateStr, levels[0].updateDateStr);
}

}
