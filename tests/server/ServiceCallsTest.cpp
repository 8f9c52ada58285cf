// Clients and the server understand each other: what the services of the client write is answered by the real
// server, and what it says is read by the client.

#include <filesystem>
#include <regex>

#include "engine/files/Files.h"
#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/calls/EventChristmasService.h"
#include "src/client/backend/calls/EventEasterService.h"
#include "src/client/backend/calls/EventHalloweenService.h"
#include "src/client/backend/calls/EventPirateService.h"
#include "src/client/backend/calls/EventService.h"
#include "src/client/backend/calls/FriendshipService.h"
#include "src/client/backend/calls/GroupService.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/calls/LeaderboardService.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/backend/calls/MatchmakingService.h"
#include "src/client/backend/calls/RankedService.h"
#include "src/client/backend/calls/ReportService.h"
#include "src/client/backend/calls/RequestController.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/backend/calls/ShopService.h"
#include "src/client/backend/calls/UserService.h"
#include "src/server/events/Events.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/InitialData.h"
#include "src/shared/records/economy/Crafting.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/players/Leaderboard.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/records/social/Club.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/texts/Language.h"
#include "tests/SourceFolder.h"
#include "tests/server/ServerFixture.h"

namespace Brastel {

namespace {

// Each call passes through both halves in one process: Use writes the arguments as the client
// does, hands the text to the server and reads the answer with the client's reader. Where a test
// looks at nothing further, Use is the check, since it fails on a refusal and on an answer that
// can't be read.
class ServiceCallsTest : public ServerFixture {
protected:
    // The grant names no single player, because the tests read reports and give penalties as
    // whoever is the caller at that point.
    ServiceCallsTest() : ServerFixture({.grants = {{"*", Right::ADMIN}}}) {
        for (const char* id : {"ann", "ben", "cat"}) {
            AddPlayer(id);
            Change<User>(id, [](User& user) { user.trophies = 1000; });
            Change<UserInventory>(id, [](UserInventory& inventory) {
                inventory.features.push_back(Feature::CLUBS);
                inventory.coins = inventory.diamonds = 100000;
                inventory.scraps = 100;
            });
        }
    }

    // What the caller's client gets from a call that succeeds.
    template <class Result, class... Arguments, class... Answers>
    std::tuple<Answers...> Use(
        const ServiceOperation<Result, Takes<Arguments...>, Answers...>& call,
        const std::type_identity_t<Arguments>&... arguments) {
        // The types of the arguments come from the call alone, as type_identity_t keeps them out
        // of deduction. That is why a test can pass {} or a plain literal, and why a wrong number
        // of arguments doesn't compile.
        Json body = Json::Record();
        // The fold below runs from left to right, so the first argument is written under
        // parameters[0], the second under parameters[1] and so on. A call without arguments leaves
        // n unused.
        [[maybe_unused]] size_t n = 0;
        (body.Set(call.parameters[n++], Detail::WriteParameter<Arguments>(arguments)), ...);
        const CallAnswer answer = server.Answer(caller, call.route, body.ToString(), "here:1");
        std::tuple<Answers...> values;
        // Pairs the name of each answer with its slot in the tuple and with the reader for its
        // type. A slot that isn't filled keeps its default value, so the test can go on after a
        // failure.
        const bool isRead = [&]<size_t... N>(std::index_sequence<N...>) {
            int32_t result;
            return Detail::ReadReply(
                Detail::RESULT_TYPE<Result>, RequestResult::SUCCESS, answer.body,
                {{call.answers[N], &std::get<N>(values), Detail::ReadAnswer<Answers>}...}, result);
        }(std::index_sequence_for<Answers...>());
        // This can't be an ASSERT, which returns nothing and so doesn't compile in a function with
        // a result.
        EXPECT_TRUE(answer.status == 200 && isRead) << call.route << ": " << answer.body.substr(0, 1000);
        return values;
    }

    // Stays as a test sets it, so every Use after a change speaks for the new player.
    std::string caller = "ann";
};

}

// A row alone makes a call that every server refuses, and no compiler tells.
TEST_F(ServiceCallsTest, EachRowHasItsFunction) {
    // Finds quoted names of two words with one slash, such as "user/initializeUser", and captures
    // them without the quotes; the longer path of an include doesn't match. The raw string has a
    // delimiter of its own because the pattern contains a bracket followed by a quote.
    const std::regex route(R"re("(\w+/\w+)")re");
    for (const auto& file :
         std::filesystem::directory_iterator(SourceFolder() + "/src/shared/records/calls")) {
        // The iterator below points into this string, so it has to live as long as the loop.
        const std::string text = Files::ReadText(file.path());
        for (std::sregex_iterator found(text.begin(), text.end(), route), end; found != end; ++found) {
            EXPECT_TRUE(server.routes.Find((*found)[1]))
                << "no Add…Calls of src/server names " << (*found)[1];
        }
    }
}

TEST_F(ServiceCallsTest, Players) {
    Use(UserService::InitializeUser, Language::EN, "1.8.0", {});
    Use(UserService::GetUserInitialData, "ann", "1.8.0");
    Use(UserService::GetUser, "ben");
    Use(UserService::GetUsers, Get<User>("ben").displayName, "", "");
    EXPECT_EQ(std::get<0>(Use(UserService::GetSpecificUsers, {"ann", "ben"})).size(), 2u);
    Use(UserService::GetUserProfile, "ben");
    Use(UserService::CheckShopOffers);
    Use(UserService::UpdateTutorial, {});
    Use(UserService::UpdateUserProgress, {});
    Use(UserService::UpdateSettings, true, false, false);
    Use(UserService::UpdateNotificationSettings, {});

    // The same call answers in two ways: ann's request, the first between the two, fills the first
    // answer, and ben's in return fills the second.
    EXPECT_TRUE(std::get<0>(Use(FriendshipService::AddFriend, "ben")));
    caller = "ben";
    EXPECT_TRUE(std::get<1>(Use(FriendshipService::AddFriend, "ann")));
    Use(FriendshipService::BlockUser, "cat");
    Use(ReportService::ReportUser, "cat", UserReportType::INAPPROPRIATE_NAME, "", "", "", "", "Rude");
    // The report may carry the same millisecond as Now(), so the date asked for lies one
    // millisecond later.
    const DateTime later = server.clock.Now() + TimeSpan::FromMilliseconds(1);
    EXPECT_EQ(std::get<0>(Use(ReportService::GetUserReports, "cat", later)).size(), 1u);
    EXPECT_EQ(std::get<0>(Use(UserService::GetTopReportedUsers, "", 0)).size(), 1u);
    Use(UserService::AddPenalty, "cat", PenaltyType::TEMPORARY_BAN, "Rude",
        server.clock.Now() + TimeSpan::FromMinutes(60));
}

TEST_F(ServiceCallsTest, Rooms) {
    // ann leaves each room before she enters the next: the group before the queue, the queue
    // before the lobby. The message has to be sent while she still has a group.
    Use(GroupService::CreateGroup);
    Use(GroupService::SendGroupChatMessage, "Hello");
    Use(GroupService::LeaveGroup);
    Use(MatchmakingService::JoinQueue, QueueType::MAIN, false, false, false, "", false, false);
    Use(MatchmakingService::LeaveQueue, "");

    const StockLevel& level = GetCatalogues().levels.officialLevels.begin()->value.easyLevels[0];
    auto params = std::make_shared<RaceGameParams>();
    params->levelId = level.id;
    params->levelVersion = level.version;
    params->durationSeconds = 60;
    Use(LobbyService::CreateLobby, "Hello", false, 4, params);
    EXPECT_EQ(std::get<0>(Use(LobbyService::GetLobbies, "1.8.0")).size(), 1u);
}

// ann founds a club for invited players only. ben is invited and accepts, while cat only asks to
// join, so the second answer of GetClub has two entries and cat is left with one open request.
TEST_F(ServiceCallsTest, Clubs) {
    Use(ClubService::CreateClub, "Racers", "We race.", GetCatalogues().clubIcons[0].id,
        ClubJoinType::INVITE_ONLY, 250, Country::FR);
    const std::string club = Get<User>("ann").club.clubId;
    Use(ClubService::InviteUserToClub, "ben");
    caller = "cat";
    EXPECT_TRUE(std::get<2>(Use(ClubService::JoinClub, club)));
    EXPECT_EQ(std::get<0>(Use(ClubService::GetRequestedClubs)).size(), 1u);
    caller = "ben";
    EXPECT_EQ(std::get<0>(Use(ClubService::GetInvitedClubs)).size(), 1u);
    Use(ClubService::AcceptClubInvitation, club);
    EXPECT_EQ(std::get<1>(Use(ClubService::GetClub, club)).size(), 2u);
    EXPECT_EQ(std::get<0>(Use(ClubService::GetClubs, false, false, "", std::nullopt)).size(), 1u);
    Use(ClubService::GetUserClub);
    Use(ClubService::GetClubLog);
    Use(ClubService::GetTopReportedClubs, "", 0);
    // ben donates water below, so his own stock is filled first.
    Use(InventoryService::FillMaterials);
    caller = "ann";
    const auto [request] = Use(ClubService::CreateClubMaterialRequest, "water");
    caller = "ben";
    // If the request failed, Use has already reported it; without this check the test would then
    // read the id of nothing.
    if (request) Use(ClubService::DonateMaterial, request->id, 1);
}

TEST_F(ServiceCallsTest, LevelsAndRuns) {
    LevelData data;
    data.id = "mine";
    data.version = data.laps = 1;
    LocalLevel level;
    level.id = "mine";
    level.version = 1;
    level.name = "Mine";
    // The times rise in milliseconds: 10000 for the author, 13000 for gold, 18000 for silver.
    // ben's run of 14000 below misses gold by a second and lies within silver, which is the medal
    // he sends.
    level.authorTime = 10000;
    level.goldMedalTime = 13000;
    level.silverMedalTime = 18000;
    Use(LevelService::UploadLevel, level, LevelDataSerializer::ToBytes(data), {}, false);
    EXPECT_EQ(std::get<0>(Use(LevelService::GetUserLevels, std::nullopt)).size(), 1u);
    Use(LevelService::GetLevels, "creationDate", "desc", "", std::nullopt);
    Use(LevelService::GetAuthorLevels, "ann", "creationDate", "desc", std::nullopt);
    Use(LevelService::GetSpecificLevels, {"mine"});
    Use(LevelService::GetTopReportedLevels, "", 0);
    Use(LevelService::GetLevelData, "mine", 1);
    Use(LevelService::CreateDailyLevelSubmissionFromLevel, "mine", {}, 1);
    Use(LevelService::GetDailyLevelSubmissions, DailyLevelSubmissionState::PENDING, "desc", UNIX_EPOCH);
    Use(LevelService::GetDailyLevelSubmissionStats);

    caller = "ben";
    // Added before the runs are asked for, so that there is one on this level and version. Which
    // runs come back isn't compared, only that the client can read them.
    Use(RunService::AddRun, "run", "mine", 1, 1, true, "", false, 14000, {14000}, MedalType::SILVER, {});
    Use(RunService::GetUserBestGlobalRun, "mine", 1);
    Use(RunService::GetUserBestSeasonRun, "mine", 1, 1);
    Use(RunService::GetUserBestTagTeamSurvivalRun, "mine", 1, "team_1");
    Use(RunService::GetUserBestGlobalTeamSurvivalRun, "mine", 1);
    Use(RunService::GetBestGlobalWorldRuns, "mine", 1);
    Use(RunService::GetBestGlobalRegionRuns, "mine", 1, Country::FR);
    Use(RunService::GetBestSeasonWorldRuns, "mine", 1, 1);
    Use(RunService::GetBestSeasonRegionRuns, "mine", 1, 1, Country::FR);
    Use(RunService::GetBestTeamSurvivalRuns, "mine", 1, "team_1");
    Use(RunService::GetBotRuns, "mine", 1);
}

TEST_F(ServiceCallsTest, Rankings) {
    Use(RankedService::InitializeRanked);
    Use(RankedService::GetRankedLeaderboard);
    Use(LeaderboardService::GetWorldLeaderboard);
    Use(LeaderboardService::GetRegionLeaderboard, Country::FR);
    Use(LeaderboardService::GetCompetitive1v1Leaderboard);
    Use(LeaderboardService::GetCompetitive2v2Leaderboard);
    Use(LeaderboardService::GetWorldClubLeaderboard);
    Use(LeaderboardService::GetRegionClubLeaderboard, Country::FR);
    Use(LeaderboardService::GetWorldClubLeagueLeaderboard);
    Use(LeaderboardService::GetRegionClubLeagueLeaderboard, Country::FR);
}

TEST_F(ServiceCallsTest, Purchases) {
    Use(ShopService::BuyBox, 0);
    Use(ShopService::BuyCoins, 0);
    Use(ShopService::BuyTokenDoublers);
    Use(ShopService::TrackAdRevenue, "rewarded", 0.01);
    Use(ShopService::ForceOfferRefresh);
    // The date is read after the forced refresh, so it belongs to the offers that are there now.
    Use(ShopService::BuyDailyOffer, 0, Get<UserInventory>("ann").nextDailyOfferRefreshDate);
    Use(InventoryService::FillMaterials);
    // No call in this test earns the upgrade, so it is put straight into the stored inventory
    // before anything is scrapped.
    Change<UserInventory>("ann", [](UserInventory& inventory) {
        inventory.scienceUpgrades.push_back(ScienceUpgradeType::SCRAPS);
    });
    Use(InventoryService::ScrapMaterial, "water", 1);
    Use(InventoryService::BuyMaterialWithScraps, "water", 1);
}

TEST_F(ServiceCallsTest, Events) {
    // Sets the server's clock to noon of a day in 2027, lets the calendar run and initializes the
    // active event of this type for the caller. The offset is counted from the machine's clock and
    // replaces the last one, so the days of several starts don't add up.
    auto start = [&](EventType type, int month, int day, const auto& initialize) {
        server.clock.offset = DateTime::Of(2027, month, day, 12) - DateTime::Now();
        RunCalendar(server);
        std::string id;
        server.store.Commit([&] {
            if (const StoredEvent event = FindActive(server, type)) id = event->id;
        });
        EXPECT_TRUE(std::get<0>(Use(initialize, id))) << EnumName(type);
        return id;
    };
    // The starts go forward through the year, from March to December, so that at the end there are
    // events in the past for GetPastEvents to return.
    start(EventType::EASTER, 3, 28, EventEasterService::InitializeEvent);
    const std::string pirates = start(EventType::PIRATE, 7, 12, EventPirateService::InitializeEvent);
    EXPECT_TRUE(std::get<0>(Use(EventService::GetEvent, pirates)));
    // pirateEvent is dereferenced here, so this has to come after the event was initialized for
    // ann. The keys are given to her instead of being collected.
    Change<UserInventory>("ann", [](UserInventory& inventory) { inventory.pirateEvent->keys = 1000; });
    Use(InventoryService::FillMaterials);
    EXPECT_TRUE(std::get<0>(Use(EventPirateService::BuyOffer, 0, "water")));
    start(EventType::HALLOWEEN, 10, 30, EventHalloweenService::InitializeEvent);
    start(EventType::CHRISTMAS, 12, 24, EventChristmasService::InitializeEvent);
    EXPECT_FALSE(std::get<0>(Use(EventService::GetPastEvents, "1.8.0", server.clock.Now())).empty());
}

}
