/*
 * Plays the life of clubs through the calls that players send to a server, and checks the answers
 * and the records left in its store. The fixture provides three racers, and the tests set up what
 * calls can't easily reach by changing records directly. Much of the server's work, such as the
 * ends of seasons or the renewal of copied names, happens after a call, so the waits belong to the
 * order of each story. The last test does without the fixture: it runs several servers one after
 * the other on the same folder, which carries the state from one to the next.
 */
#include <filesystem>
#include <map>
#include <set>

#include "src/server/events/Rankings.h"
#include "src/server/match/MatchResults.h"
#include "src/server/net/LiveUpdates.h"
#include "src/server/players/Players.h"
#include "src/server/social/ClubLeagues.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/TeamSurvivalRace.h"
#include "tests/server/RecordingConnection.h"
#include "tests/server/ServerFixture.h"

namespace Brastel {
namespace {

// ann and ben have 500 trophies, above the 250 that Settings asks for, and cat has 100, below it.
// The rights belong to the ids "mod" and "boss", so a test that needs them has to add players with
// exactly these ids.
class ClubsTest : public ServerFixture {
protected:
    ClubsTest() : ServerFixture({.grants = {{"mod", Right::MODERATOR}, {"boss", Right::ADMIN}}}) {}

    // Gives the feature, the coins and the diamonds directly in the store. A player from AddPlayer
    // alone lacks the feature and is refused with YOU_CANT_ACCESS_CLUBS, as "new" is in the first
    // test.
    std::string AddRacer(const std::string& id, int trophies = 500) {
        AddPlayer(id);
        Change<User>(id, [&](User& user) { user.trophies = trophies; });
        Change<UserInventory>(id, [](UserInventory& inventory) {
            inventory.features.push_back(Feature::CLUBS);
            inventory.coins = 1000;
            inventory.diamonds = 40;
        });
        return id;
    }
    static Json Settings(const std::string& name, const char* joinType = "OPEN") {
        return Json::Record(
            {{"name", name},
             {"description", "We race."},
             {"clubIcon", GetCatalogues().clubIcons[0].id},
             {"joinType", joinType},
             {"requiredTrophies", 250},
             {"country", "FR"}});
    }
    // Long enough for all portions of a start or an end of the league.
    void LetItWork() {
        // Many short waits and not one of 400 seconds, because the work is done in portions and
        // each needs a turn of its own.
        for (int n = 0; n < 40; ++n) Wait(TimeSpan::FromSeconds(10));
    }
    std::string ClubOf(const std::string& userId) { return Get<User>(userId).club.clubId; }
    // A run in the first level of the running season.
    void RaceForClub(const std::string& userId) {
        // Counting and storing share one commit, so nothing sees a counted run that isn't stored.
        // The season must have its levels already, as at(0) throws without one. All runs made here
        // take the same time, so clubs that race this way are equal, and the id allows one run for
        // each user.
        server.store.Commit([&] {
            const ClubLeagueLevel level = GetClubLeagueSeason(server).levels.at(0);
            Brastel::Run run{
                .id = "run of " + userId, .levelId = level.id, .levelVersion = level.version, .time = 60000};
            run.user.id = userId;
            run.global = true;
            CountInClubLeague(server, run);
            server.store.Make<StoredRun>(run.id, {run});
        });
    }

    // Initialized after the base class, so the server is there already. The values are the ids
    // themselves, which is why tests can compare an answer with ben directly.
    const std::string ann = AddRacer("ann"), ben = AddRacer("ben"), cat = AddRacer("cat", 100);
};

TEST_F(ClubsTest, AClubIsFoundedOnceWhateverGetsLost) {
    const std::string body = Settings("Racers").ToString();
    // The same body with the same key is a client that lost the answer and asks again. It must get
    // the first answer once more, not YOU_ALREADY_HAVE_CLUB, and pay once: 1000 coins become 600,
    // where a second payment of 400 would leave 200.
    const CallAnswer first = server.Answer(ann, "club/createClub", body, "", "key");
    const CallAnswer again = server.Answer(ann, "club/createClub", body, "", "key");
    EXPECT_EQ(first.status, 200);
    EXPECT_EQ(again.body, first.body);
    EXPECT_EQ(Get<UserInventory>(ann).coins, 600);
    EXPECT_EQ(Refused(ann, "club/createClub", Settings("Second")), "YOU_ALREADY_HAVE_CLUB");
    EXPECT_EQ(Refused(AddPlayer("new"), "club/createClub", Settings("Early")), "YOU_CANT_ACCESS_CLUBS");

    // The 40 diamonds pay for one change of name but not for a second. The new name must also
    // reach the copy that is kept in the member's own record.
    Ask(ann, "club/updateClub", Settings("Runners"));
    EXPECT_EQ(Get<User>(ann).clubName, "Runners");
    EXPECT_EQ(Refused(ann, "club/updateClub", Settings("Racers")), "NOT_ENOUGH_DIAMONDS");
}

TEST_F(ClubsTest, AClubHasTheTrophiesOfItsMembers) {
    for (const auto& [id, trophies] : {std::pair(ann, 3000), std::pair(ben, 2000)}) {
        Change<User>(id, [&](User& user) {
            user.trophies = trophies;
            user.trophiesUpdateDate = server.clock.Now();
        });
    }
    Ask(ann, "club/createClub", Settings("Racers"));
    Ask(ben, "club/joinClub", Json::Record({{"clubId", ClubOf(ann)}}));
    Wait(TimeSpan::FromDays(server.numbers["season"]["days"].ToInt32()));
    for (int n = 0; n < 5; ++n) Wait(TimeSpan::FromSeconds(1));  // first it ends for clubs, then for players
    // The result of the season keeps the sum from before the players' own end, 3000 + 2000 = 5000.
    // The current trophies of the club follow its members, whose trophies have been cut since, so
    // they lie below that.
    const Club club = Get<Club>(ClubOf(ann));
    EXPECT_EQ(club.seasons.At(1).trophies, 5000);
    EXPECT_EQ(club.trophies, Get<User>(ann).trophies + Get<User>(ben).trophies);
    EXPECT_LT(club.trophies, 5000);
}

TEST_F(ClubsTest, ThereAreFourWaysIn) {
    Ask(ann, "club/createClub", Settings("Racers"));
    const Json club = Json::Record({{"clubId", ClubOf(ann)}});
    EXPECT_EQ(Refused(cat, "club/joinClub", club), "NOT_ENOUGH_TROPHIES");
    EXPECT_TRUE(Ask(ben, "club/joinClub", club)["joined"].ToBool());
    EXPECT_EQ(Get<Club>(ClubOf(ann)).trophies, 1000);
    Ask(ben, "club/leaveClub");

    // With INVITE_ONLY the call that let ben in before succeeds too, but answers that he hasn't
    // joined and leaves a request for the admin.
    Ask(ann, "club/updateClub", Settings("Racers", "INVITE_ONLY"));
    EXPECT_FALSE(Ask(ben, "club/joinClub", club)["joined"].ToBool());
    const Json data = Ask(ann, "club/getUserClub")["clubData"];
    EXPECT_EQ(data["requestingUsers"].GetElements()[0]["id"].ToText(), ben);
    // The list goes to another player, so it must not contain this private field of the user.
    EXPECT_FALSE(data["requestingUsers"].GetElements()[0].Find("pushToken"));
    Ask(ann, "club/acceptClubRequest", Json::Record({{"requestingUserId", ben}}));

    // An invitation is enough, whatever the trophies.
    Ask(ann, "club/inviteUserToClub", Json::Record({{"invitedUserId", cat}}));
    Ask(cat, "club/acceptClubInvitation", club);
    // The newest entry comes first, so element 0 is cat's arrival.
    const Json log = Ask(cat, "club/getClubLog")["entries"];
    EXPECT_EQ(log.GetElements()[0]["type"].ToText(), "USER_JOINED_BY_INVITATION");
    EXPECT_EQ(log.GetElements()[0]["data"]["byUser"]["displayName"].ToText(), Get<User>(ann).displayName);

    // ann is the only admin and others would stay behind, so she has to hand on the role before
    // she can go.
    EXPECT_EQ(Refused(ann, "club/leaveClub"), "NOT_ENOUGH_ADMINS");
    Ask(ann, "club/setUserClubRole", Json::Record({{"memberUserId", ben}, {"role", "ADMIN"}}));
    Ask(ann, "club/leaveClub");
    // With two admins ben may leave, and cat may then leave as the last member, for whom the rule
    // about admins no longer holds.
    for (const std::string& id : {ben, cat})
        Change<User>(id, [](User& user) { user.club.role = ClubRole::ADMIN; });
    Ask(ben, "club/leaveClub");
    // Read before cat leaves, because ClubOf takes the id from the user's own record.
    const std::string clubId = ClubOf(cat);
    Ask(cat, "club/leaveClub");  // the last one turns off the light
    EXPECT_EQ(Refused(ann, "club/getClub", Json::Record({{"clubId", clubId}})), "CLUB_NOT_FOUND");
}

TEST_F(ClubsTest, PlainMembersChangeNothingOfOthers) {
    Ask(ann, "club/createClub", Settings("Racers"));
    Ask(ben, "club/joinClub", Json::Record({{"clubId", ClubOf(ann)}}));
    // One body has the fields for all the routes below, and each takes those that it needs.
    const Json other = Json::Record(
        {{"invitedUserId", cat}, {"requestingUserId", cat}, {"memberUserId", ann}, {"role", "MEMBER"}});
    for (const auto& [route, body] :
         {std::pair("club/updateClub", Settings("Mine")), std::pair("club/inviteUserToClub", other),
          std::pair("club/cancelClubInvitation", other), std::pair("club/acceptClubRequest", other),
          std::pair("club/rejectClubRequest", other), std::pair("club/setUserClubRole", other),
          std::pair("club/removeUserFromClub", other), std::pair("club/joinClubLeague", Json::Record())}) {
        EXPECT_EQ(Refused(ben, route, body), "INSUFFICIENT_PERMISSIONS") << route;
        // The route is a const char*, so the string_view is needed to compare the text and not the
        // addresses. The invitation is left out for cat, who would be inviting cat with this body.
        if (route == std::string_view("club/inviteUserToClub")) continue;
        EXPECT_EQ(Refused(cat, route, body), "NOT_IN_CLUB") << route;
    }
}

TEST_F(ClubsTest, WhoIsThrownOutLeavesNothingBehind) {
    Json unknown = Settings("Racers");
    // A number that stands for no way of joining must be refused before anything is founded: ann
    // can still found her club right after it.
    unknown.Set("joinType", 77);
    EXPECT_EQ(Refused(ann, "club/createClub", unknown), "INVALID_DATA");
    Ask(ann, "club/createClub", Settings("Racers"));
    Ask(ben, "club/joinClub", Json::Record({{"clubId", ClubOf(ann)}}));
    const std::string clubId = ClubOf(ann);
    const Json club = Json::Record({{"clubId", clubId}}), member = Json::Record({{"memberUserId", ben}});
    // As a senior ben may invite cat. The invitation is made here so that it can be seen to vanish
    // with him.
    Ask(ann, "club/setUserClubRole", Json::Record({{"memberUserId", ben}, {"role", "SENIOR"}}));
    Ask(ben, "club/inviteUserToClub", Json::Record({{"invitedUserId", cat}}));

    const auto say = [&](const std::string& userId, const char* text) {
        Ask(userId, "club/sendClubChatMessage", Json::Record({{"text", text}}));
        Wait(TimeSpan::FromSeconds(2));
    };
    say(ann, "Sunday at eight");
    // Of the 61 messages 50 are kept, and ann's, the oldest, must be one of them: whoever floods
    // the chat pushes out their own lines and not those of others.
    for (int n = 0; n < 60; ++n) say(ben, ".");
    std::vector<std::string> texts;
    server.store.Commit([&] {
        for (const std::string& id : server.store.List("clubEvents", {.scope = clubId}))
            texts.push_back(server.store.Get<StoredClubEvent>(id).data["text"].ToText());
    });
    EXPECT_EQ(texts.size(), 50u);
    EXPECT_EQ(texts.front(), "Sunday at eight");

    // All that ann's phone doesn't know yet, after it was without a connection.
    int64_t known = -1;
    // Connects a new phone each time, which asks for what came after the version in known, and
    // counts the values that it gets. The last value moves known forward, so a second call right
    // away hears 0; without a value known stays as it is. The first call asks with -1 and gets all
    // 50.
    const auto hear = [&] {
        const auto phone = std::make_shared<RecordingConnection>();
        server.live->Connect(phone, ann, "session");
        phone->Say(Json::Record(
            {{"type", "LISTEN"}, {"id", 1}, {"path", "clubs/" + clubId + "/events"}, {"after", known}}));
        if (const Json* last = phone->FindLast("VALUE")) known = (*last)["version"].ToInt64();
        return phone->Count("VALUE");
    };
    EXPECT_EQ(hear(), 50);
    EXPECT_EQ(hear(), 0);

    // Removing ben must also take back what he started, so cat's invitation is gone although cat
    // did nothing.
    Ask(ann, "club/removeUserFromClub", member);
    EXPECT_EQ(Refused(cat, "club/acceptClubInvitation", club), "INVITATION_NOT_FOUND");
    const std::string moderator = AddRacer("mod");
    Ask(moderator, "user/resetUserDisplayName", Json::Record({{"targetUserId", ben}}));
    // The names copied into the log and the chat are renewed after the call, not within it, so
    // they can't be checked before this.
    WaitForOldCopies();
    const Json entry = Ask(ann, "club/getClubLog")["entries"].GetElements()[0];
    const Json name(Get<User>(ben).displayName);
    EXPECT_EQ(entry["data"]["user"]["displayName"], name);
    server.store.Commit([&] {
        for (const std::string& id : server.store.List("clubEvents", {.scope = clubId})) {
            const Json& line = server.store.Get<StoredClubEvent>(id).data;
            // Says that if a line is ben's, it has the new name; lines of others pass by the first
            // half.
            EXPECT_TRUE(line["userId"] != Json(ben) || line["displayName"] == name);
        }
    });
    // Of the 50 lines one is ann's and unchanged. The 49 of ben have a new name, so they must be
    // sent again to a phone that knew them with the old one.
    EXPECT_EQ(hear(), 49);  // also that the name has gone
    EXPECT_EQ(hear(), 0);
}

TEST_F(ClubsTest, NoModeratorJudgesAnAdminOrThemselves) {
    const std::string moderator = AddRacer("mod"), boss = AddRacer("boss");
    const auto penalty = [&](const std::string& id) {
        return Json::Record(
            {{"targetUserId", id},
             {"penaltyType", "TEMPORARY_BAN"},
             {"text", "Cheats"},
             {"endDate", ToJson(server.clock.Now() + TimeSpan::FromDays(1))}});
    };
    EXPECT_EQ(Refused(moderator, "user/addPenalty", penalty(boss)), "INVALID_DATA");
    const Json ban = Ask(boss, "user/addPenalty", penalty(moderator))["penalty"];
    // Uses the id of the real ban, and boss succeeds with the same body below. So the refusal is
    // due to who asks, not to a penalty that can't be found.
    const Json own = Json::Record({{"targetUserId", moderator}, {"penaltyId", ban["id"]}});
    EXPECT_EQ(Refused(moderator, "user/deletePenalty", own), "INVALID_DATA");
    Ask(boss, "user/deletePenalty", own);
    EXPECT_TRUE(Get<User>(moderator).penalties.empty());
}

TEST_F(ClubsTest, AClubGoesOnWithoutABannedAdmin) {
    Ask(ann, "club/createClub", Settings("Racers"));
    const std::string dan = AddRacer("dan"), eve = AddRacer("eve"), moderator = AddRacer("mod");
    // The second between the calls gives them different join dates: ben has been there longest,
    // then dan, then eve. The choice of the next admin depends on this order.
    for (const std::string& id : {ben, dan, eve}) {
        Wait(TimeSpan::FromSeconds(1));
        Ask(id, "club/joinClub", Json::Record({{"clubId", ClubOf(ann)}}));
    }
    const auto ban = [&](const std::string& id) {
        Ask(moderator, "user/addPenalty",
            Json::Record(
                {{"targetUserId", id},
                 {"penaltyType", "PERMANENT_BAN"},
                 {"text", "Cheats"},
                 {"endDate", ToJson(server.clock.Now() + TimeSpan::FromDays(1))}}));
    };
    for (const std::string& id : {dan, eve})
        Change<User>(id, [](User& user) { user.club.role = ClubRole::SENIOR; });
    // The role counts before the time: ben joined first but is a plain member, so of the two
    // seniors dan, who came before eve, takes over.
    ban(ann);
    EXPECT_EQ(Get<User>(dan).club.role, ClubRole::ADMIN) << "the longest senior";
    Ask(ann, "club/leaveClub");
    // Leaves no senior for the ban of dan, so now the join date decides between the members ben
    // and eve.
    Change<User>(eve, [](User& user) { user.club.role = ClubRole::MEMBER; });
    ban(dan);
    EXPECT_EQ(Get<User>(ben).club.role, ClubRole::ADMIN) << "the longest member";
    EXPECT_EQ(Get<User>(eve).club.role, ClubRole::MEMBER);
    // The role can be given to dan, but a banned admin doesn't count as one who could lead the
    // club, so ben still has to stay.
    Ask(ben, "club/setUserClubRole", Json::Record({{"memberUserId", dan}, {"role", "ADMIN"}}));
    EXPECT_EQ(Refused(ben, "club/leaveClub"), "NOT_ENOUGH_ADMINS") << "dan can't lead it";

    const std::string fay = AddRacer("fay"), gus = AddRacer("gus");
    Ask(fay, "club/createClub", Settings("Alone"));
    // Nobody is there to take over, so fay keeps the role despite the ban. The first to join
    // afterwards must become admin at once, or the club would have nobody to run it.
    ban(fay);
    EXPECT_EQ(Get<User>(fay).club.role, ClubRole::ADMIN);
    Ask(gus, "club/joinClub", Json::Record({{"clubId", ClubOf(fay)}}));
    EXPECT_EQ(Get<User>(gus).club.role, ClubRole::ADMIN);
}

TEST_F(ClubsTest, ANameThatWasTakenAwayStandsNowhere) {
    const std::string moderator = AddRacer("mod");
    Ask(ann, "club/createClub", Settings("Older"));
    Ask(ben, "club/createClub", Settings("Rude"));
    const int season = server.SeasonNumber();
    // The final list is written while ann's club is still "Older". Only then does she take the
    // name "Rude", which gives two clubs the same name, of which one will lose it.
    server.store.Commit([&] { EndRankings(server, season); });
    Ask(ann, "club/updateClub", Settings("Rude"));
    constexpr int RUNS = 60;  // more than are renewed at once
    const auto runOf = [](const std::string& userId, int n) { return userId + std::to_string(n); };
    server.store.Commit([&] {
        for (const std::string& userId : {ann, ben}) {
            for (int n = 0; n < RUNS; ++n) {
                StoredRun run;
                run.user.id = userId;
                // ann's first run still has the older name. So the renewal can't look for the text
                // "Rude" alone: it would miss this run, and it would hit those of ben.
                run.user.clubName = userId == ann && n == 0 ? "Older" : "Rude";
                run.clubLeagueClubName = "Rude";
                run.clubLeagueClubId = server.store.Get<User>(userId).club.clubId;
                server.store.Make<StoredRun>(runOf(userId, n), run);
            }
        }
    });
    Ask(moderator, "club/resetClubName", Json::Record({{"clubId", ClubOf(ann)}}));
    // Nobody saves it by taking it once more meanwhile.
    Change<UserInventory>(ann, [](UserInventory& inventory) { inventory.diamonds = 60; });
    // While copies are still being renewed, ann takes the name back and then another one. The 60
    // diamonds pay for both changes, and in the end all copies must agree on the last name,
    // "Kind".
    for (const char* name : {"Rude", "Kind"}) Ask(ann, "club/updateClub", Settings(name));
    WaitForOldCopies();
    EXPECT_EQ(Get<User>(ben).clubName, "Rude") << "nobody else loses it";
    for (const std::string& userId : {ann, ben}) {
        const std::string name = Get<Club>(ClubOf(userId)).name;
        // Goes through all 60 runs and not just the first, since a renewal that stopped after one
        // portion would leave the rest with the old name.
        for (int n = 0; n < RUNS; ++n) {
            const StoredRun run = Get<StoredRun>(runOf(userId, n));
            ASSERT_EQ(run.user.clubName, name);
            ASSERT_EQ(run.clubLeagueClubName, name);
        }
    }
    const Json past = Get<FinalList>(FinalListId("clubs", season)).leaderboard["clubs"];
    ASSERT_EQ(past.GetElements().size(), 2u);
    // The entries are compared with the present names of the clubs: ann's must have gone from
    // "Older" to "Kind", and ben's is still "Rude".
    for (const Json& club : past.GetElements())
        EXPECT_EQ(club["name"].ToText(), Get<Club>(club["id"].ToText()).name);

    // Nor does a race bring it back that went on meanwhile, not even for somebody who has left since.
    TeamSurvivalRace race{.id = "race", .levelId = "race", .time = 30000};
    // Both players bring the name from when the race began. Storing must take the present one from
    // their records instead: "Kind" for ann and nothing for the moderator, who is in no club.
    for (const std::string& userId : {ann, moderator}) {
        TeamSurvivalRacePlayer& player = race.players.emplace_back();
        player.id = userId;
        player.clubName = "Rude";
    }
    StoreTeamSurvivalRace(server, race, QueueType::NONE, {}, TimeSpan::FromSeconds(31));
    const auto racers = Get<TeamSurvivalRun>("race").users;
    EXPECT_EQ(racers[0].clubName, "Kind");
    EXPECT_EQ(racers[1].clubName, "");

    // A club that was dissolved loses it, too.
    const Json bens = Json::Record({{"clubId", ClubOf(ben)}});
    // ben is the only member, so this dissolves the club. Its id was taken before, as ben's record
    // no longer leads to it.
    Ask(ben, "club/leaveClub");
    Ask(moderator, "club/resetClubName", bens);
    WaitForOldCopies();
    EXPECT_EQ(Get<StoredRun>(runOf(ben, 0)).user.clubName, "");
    // Searches the whole list as text, so the name is found in whatever field it may have stayed.
    // By now ann's entry says "Kind", so nothing in it may contain "Rude".
    const std::string left = ToJson(Get<FinalList>(FinalListId("clubs", season))).ToString();
    EXPECT_EQ(left.find("Rude"), std::string::npos);
}

TEST_F(ClubsTest, SomeThingsAreNotForEverybody) {
    Ask(ann, "club/createClub", Settings("Racers"));
    const std::string moderator = AddRacer("mod");
    Change<Club>(ClubOf(ann), [](Club& club) { club.pendingReports = 3; });
    const Json club = Json::Record({{"clubId", ClubOf(ann)}});
    // The number of reports is for moderators. Others get 0 in its place, even ann, who is the
    // admin of the club, and by either of the two routes.
    EXPECT_EQ(Ask(moderator, "club/getClub", club)["club"]["pendingReports"].ToInt32(), 3);
    EXPECT_EQ(Ask(ben, "club/getClub", club)["club"]["pendingReports"].ToInt32(), 0);
    EXPECT_EQ(Ask(ann, "club/getUserClub")["clubData"]["club"]["pendingReports"].ToInt32(), 0);

    // Whoever is blocked can't write to them in this way either.
    Ask(ben, "friendship/blockUser", Json::Record({{"blockedUserId", ann}}));
    EXPECT_EQ(
        Refused(ann, "club/inviteUserToClub", Json::Record({{"invitedUserId", ben}})),
        "INSUFFICIENT_PERMISSIONS");
}

TEST_F(ClubsTest, MembersShareMaterials) {
    Ask(ann, "club/createClub", Settings("Racers"));
    Ask(ben, "club/joinClub", Json::Record({{"clubId", ClubOf(ann)}}));
    const Json water = Json::Record({{"materialId", "water"}});
    const std::string request =
        Ask(ann, "club/createClubMaterialRequest", water)["materialRequest"]["id"].ToText();
    EXPECT_EQ(Refused(ann, "club/createClubMaterialRequest", water), "MATERIAL_REQUEST_ALREADY_EXISTS");
    const Json gift = Json::Record({{"requestId", request}, {"amount", 100}});
    // A newcomer gives 8 of a kind to one request, and has 15.
    EXPECT_EQ(Ask(ben, "club/donateMaterial", gift)["finalAmount"].ToInt32(), 8);
    // The 100 that ben offers are cut to 8 and not refused: ann has 15 + 8 = 23 and ben 15 - 8 =
    // 7. With the share used up, the same call is refused next.
    EXPECT_EQ(Get<UserInventory>(ann).materials.At("water"), 23);
    EXPECT_EQ(Get<UserInventory>(ben).materials.At("water"), 7);
    EXPECT_EQ(Refused(ben, "club/donateMaterial", gift), "MAX_DONATION_ON_REQUEST_REACHED");
    // After two days the request has run out. It takes no more gifts, and it no longer keeps ann
    // from making a new one.
    Wait(TimeSpan::FromDays(2));
    EXPECT_EQ(Refused(ben, "club/donateMaterial", gift), "MATERIAL_REQUEST_NOT_FOUND");
    Ask(ann, "club/createClubMaterialRequest", water);
}

TEST_F(ClubsTest, WhatAClockThatWasAheadHasDatedIsOver) {
    // Sets how far the server's clock is wrong, and then waits so that the server works with the
    // new time. A later call replaces the error and doesn't add to it, so 0 puts the clock right.
    const auto setClock = [&](double days) {
        server.clock.error = TimeSpan::FromDays(days);
        Wait(TimeSpan::FromSeconds(10));
    };
    const Json water = Json::Record({{"materialId", "water"}}),
               other = Json::Record({{"invitedUserId", ben}});
    const auto ask = [&](const char* text) {
        Ask(ann, "club/createClubMaterialRequest", water);
        Ask(ann, "club/sendClubChatMessage", Json::Record({{"text", text}}));
        Ask(ann, "group/inviteUserToGroup", other);
    };
    Ask(ann, "friendship/addFriend", other);
    Ask(ben, "friendship/addFriend", Json::Record({{"invitedUserId", ann}}));
    Ask(ann, "group/createGroup");
    // From here the clock is 40 days ahead, so the club, the join date, the request, the message
    // and the invitation get dates in the future.
    setClock(40);
    Ask(ann, "club/createClub", Settings("Racers"));
    const std::string group = Get<UserRoom>(ann).groupId, club = ClubOf(ann);
    ask("early");
    setClock(0);
    // The same three calls must work again with the right clock: the early request seems to come
    // from the future and must not block the new one. The refusal below shows that the late one
    // does count.
    ask("late");
    EXPECT_EQ(Refused(ann, "club/createClubMaterialRequest", water), "MATERIAL_REQUEST_ALREADY_EXISTS");
    EXPECT_EQ(Ask(ann, "club/getUserClub")["clubData"]["activeMaterialRequests"].GetElements().size(), 1u);
    EXPECT_LE(Get<User>(ann).club.joinDate, server.clock.Now()) << "the next league is hers, too";
    Ask(ben, "group/joinGroup", Json::Record({{"groupId", group}}));

    // Clients take no line that seems older than the last one.
    const std::vector<GroupEvent> events = Get<Group>(group).lastEvents;
    // The events of the group were written under both clocks, yet their dates must not go
    // backwards.
    EXPECT_TRUE(std::ranges::is_sorted(events, {}, &GroupEvent::date));
    server.store.Commit([&] {
        // The list must end with the message that was sent last, even though the clock showed a
        // later date when "early" was sent.
        const std::string last = server.store.List("clubEvents", {.scope = club}).back();
        EXPECT_EQ(server.store.Get<StoredClubEvent>(last).data["text"].ToText(), "late");
    });
    // Now the right time has reached the date of the early request. It must not come to life and
    // stand in the way of a new one.
    Wait(TimeSpan::FromDays(40));
    Ask(ann, "club/createClubMaterialRequest", water);
}

TEST_F(ClubsTest, TheLeagueRunsByItself) {
    Ask(ann, "club/createClub", Settings("Racers"));
    Ask(ben, "club/createClub", Settings("Runners"));
    for (const std::string& id : {ann, ben}) Ask(id, "club/joinClubLeague");
    const Json& rules = server.numbers["clubs"]["league"];
    // A season is a pause followed by the running days, so the difference of the two numbers leads
    // to the start of the races.
    Wait(TimeSpan::FromDays(rules["seasonDays"].ToInt32() - rules["runningDays"].ToInt32()));
    Json data = Ask(ann, "club/getUserClub")["clubData"];
    EXPECT_EQ(data["clubLeagueSeason"]["state"].ToText(), "RUNNING");
    EXPECT_EQ(data["clubLeagueSeason"]["levels"].GetElements().size(), size_t(rules["levels"].ToInt32()));
    EXPECT_EQ(data["clubLeagueClubs"].GetElements().size(), 1u);
    EXPECT_TRUE(data["canParticipateInClubLeague"].ToBool());
    EXPECT_EQ(Refused(ann, "club/leaveClubLeague"), "CLUB_LEAGUE_ACTIVE");

    // One run in one level puts the club ahead there; in the others both are equal.
    RaceForClub(ann);
    Wait(TimeSpan::FromSeconds(2));
    // Fewer points are better. Both clubs are equal in the levels without runs, and in the first
    // level ben's is one place behind, so it has 6 where ann's has 5.
    EXPECT_EQ(Get<Club>(ClubOf(ann)).league.points, 5);
    EXPECT_EQ(Get<Club>(ClubOf(ben)).league.points, 6);
    // It doesn't count while its runner is banned for ever.
    AddPlayer("boss");
    const Json ban =
        Ask("boss", "user/addPenalty",
            Json::Record(
                {{"targetUserId", ann},
                 {"penaltyType", "PERMANENT_BAN"},
                 {"text", ""},
                 {"endDate", ToJson(server.clock.Now() + TimeSpan::FromDays(1))}}))["penalty"]["id"];
    // The runs are counted again after the call, which takes some turns. Without ann's run both
    // clubs are equal, so ben's goes from 6 to 5, and it goes back once the ban is deleted.
    for (int n = 0; n < 4; ++n) Wait(TimeSpan::FromSeconds(1));
    EXPECT_EQ(Get<Club>(ClubOf(ben)).league.points, 5);
    Ask("boss", "user/deletePenalty", Json::Record({{"targetUserId", ann}, {"penaltyId", ban}}));
    for (int n = 0; n < 4; ++n) Wait(TimeSpan::FromSeconds(1));
    EXPECT_EQ(Get<Club>(ClubOf(ben)).league.points, 6);

    Wait(TimeSpan::FromDays(rules["runningDays"].ToInt32()));
    for (int n = 0; n < 5; ++n) Wait(TimeSpan::FromMinutes(1));
    EXPECT_EQ(Ask(ann, "club/getUserClub")["clubData"]["clubLeagueSeason"]["state"].ToText(), "ENDED");
    EXPECT_EQ(Get<Club>(ClubOf(ann)).league.leagueNum, 2);
    EXPECT_EQ(Get<UserInventory>(ann).notifications.size(), 1u);
    // His club has no run.
    EXPECT_TRUE(Get<UserInventory>(ben).notifications.empty());
    EXPECT_EQ(Get<Club>(ClubOf(ben)).league.leagueNum, 1);
    // Puts ann's club alone into a higher league, so that the next season has to fill up its group
    // with ben's from league 1.
    Change<Club>(ClubOf(ann), [](Club& club) { club.league.leagueNum = 4; });

    // The next season has other levels, so nobody has won it already, however many were shipped since.
    const StockLevels& stock = GetCatalogues().levels;
    // Adds the levels of all stock seasons to those of season 1, as if they had been used. Season
    // 2 must then find its levels elsewhere.
    Change<ClubLeagueSeason>("1", [&](ClubLeagueSeason& season) {
        for (const auto& [number, levels] : stock.seasonLevels) {
            for (const StockLevel& level : levels) season.levels.push_back({level.id});
        }
    });
    Wait(TimeSpan::FromDays(rules["seasonDays"].ToInt32() - rules["runningDays"].ToInt32()));
    for (int n = 0; n < 5; ++n) Wait(TimeSpan::FromMinutes(1));
    // Nobody has a run in the new levels, so the points must be equal; a level with an old run of
    // ann would put her club ahead.
    EXPECT_EQ(Get<Club>(ClubOf(ann)).league.points, Get<Club>(ClubOf(ben)).league.points);
    for (const ClubLeagueLevel& level : Get<ClubLeagueSeason>("2").levels)
        EXPECT_FALSE(stock.IsSeasonLevel(level.id));

    // To fill up a group of a higher league is no promotion.
    EXPECT_TRUE(Get<Club>(ClubOf(ben)).league.fillPromotion);
    Wait(TimeSpan::FromDays(rules["runningDays"].ToInt32()));
    for (int n = 0; n < 5; ++n) Wait(TimeSpan::FromMinutes(1));
    // ben's club raced in the group of a higher league but goes back to its own, 1, because it was
    // there to fill a place.
    EXPECT_EQ(Get<Club>(ClubOf(ben)).league.leagueNum, 1);
}

// Clubs change their leagues while other groups still wait for their ends.
TEST_F(ClubsTest, EachGroupEndsByItself) {
    const Json& rules = server.numbers["clubs"]["league"];
    // Every second club goes to league 2, so each of the two leagues has 2 * groupSize clubs,
    // which makes two full groups: four in all.
    const int groupSize = rules["groupSize"].ToInt32(), clubs = 4 * groupSize;
    const auto idOf = [](int n) { return "racer" + std::to_string(n); };
    for (int n = 0; n < clubs; ++n) {
        AddRacer(idOf(n));
        Ask(idOf(n), "club/createClub", Settings("Club " + std::to_string(n)));
        Ask(idOf(n), "club/joinClubLeague");
        Change<Club>(ClubOf(idOf(n)), [&](Club& club) { club.league.leagueNum = 1 + n % 2; });
    }
    Wait(TimeSpan::FromDays(rules["seasonDays"].ToInt32() - rules["runningDays"].ToInt32()));
    LetItWork();
    std::map<std::string, ClubLeagueData> before;
    for (int n = 0; n < clubs; ++n) {
        // Keeps a copy from before the end, since league and group in the club's record change
        // with the next season. The reference is to the entry in the map, which stays in place
        // while others are added.
        const ClubLeagueData& league = before[idOf(n)] = Get<Club>(ClubOf(idOf(n))).league;
        EXPECT_EQ(league.leagueNum, 1 + n % 2);
        EXPECT_FALSE(league.pointsByLevel.IsEmpty());
        RaceForClub(idOf(n));
    }
    Wait(TimeSpan::FromDays(rules["runningDays"].ToInt32()));
    LetItWork();

    std::map<std::pair<int, int>, std::multiset<int>> reached;
    for (int n = 0; n < clubs; ++n) {
        const Club club = Get<Club>(ClubOf(idOf(n)));
        // The result of season 1 must name the league and the group in which the club raced, not
        // those it has moved to.
        const ClubLeagueData& past = club.leagueSeasons.At(1);
        EXPECT_EQ(past.leagueNum, before[idOf(n)].leagueNum);
        EXPECT_EQ(past.group, before[idOf(n)].group);
        reached[{past.leagueNum, past.group}].insert(club.league.leagueNum);
    }
    EXPECT_EQ(reached.size(), 4u);
    for (const auto& [group, leagues] : reached) {
        const auto next = FromJson<std::vector<int>>(rules["promotionTable"][std::to_string(group.first)]);
        // All runs took the same time, so it is left open which club gets which place. Compared is
        // how many clubs of a group reach each league, whatever their order, with the row of the
        // promotion table for their league.
        EXPECT_EQ(leagues, std::multiset<int>(next.begin(), next.end()));
    }
}

// The season starts and ends in portions, between which the server may be killed.
TEST(ClubLeagueTest, AStopInBetweenChangesNothing) {
    const std::string folder = testing::TempDir() + "/league";
    // The servers read what the folder has, so a store left by an earlier run of the tests would
    // spoil the first one.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    double day = 0;
    // One life of the server: it opens the folder, gets as many turns of the schedule as asked
    // for, ten seconds apart, and lets look check or change the store in a commit. It is destroyed
    // at the end, so the next one knows what the folder kept and nothing else. The day is captured
    // by reference, so setting it before a call moves that server's clock.
    const auto run = [&](
                         int portions, const std::function<void(Server&)>& look = [](Server&) {}) {
        Server server({.folder = folder});
        server.clock.offset = TimeSpan::FromDays(day);
        for (int n = 0; n < portions; ++n) {
            server.clock.offset = server.clock.offset + TimeSpan::FromSeconds(10);
            server.schedule.RunDue();
        }
        server.store.Commit([&] {
            look(server);
            // The next server begins on the first day, and travels.
            server.store.Make<JobDate>("clock", {DateTime::Now()});
        });
    };
    constexpr int CLUBS = 24, IN_SECOND_LEAGUE = 8;  // which fills up with 4 of the first one
    const auto idOf = [](int n) { return "club" + std::to_string(n); };
    // No turns here: this server just writes the clubs, so that the schedule first meets them on
    // day 14.
    run(0, [&](Server& server) {
        for (int n = 0; n < CLUBS; ++n) {
            MakePlayer(server, idOf(n), "EN");
            server.store.Edit<User>(idOf(n)).club.clubId = idOf(n);
            Club club;
            club.id = idOf(n);
            club.memberIds = {idOf(n)};
            club.season = 1;
            club.league = {.participating = true, .leagueNum = n < IN_SECOND_LEAGUE ? 2 : 1};
            server.store.Make<Club>(idOf(n), club);
        }
    });
    const auto count = [&](Server& server, const std::function<bool(const Club&)>& fits) {
        int number = 0;
        for (int n = 0; n < CLUBS; ++n) number += fits(server.store.Get<Club>(idOf(n)));
        return number;
    };

    day = 14;
    // A single turn stops the start halfway: the 4 clubs are already chosen to fill up league 2,
    // but the season hasn't started.
    run(1, [&](Server& server) {
        EXPECT_EQ(count(server, [](const Club& club) { return club.league.fillPromotion; }), 4);
        EXPECT_EQ(GetClubLeagueSeason(server).state, ClubLeagueSeasonState::NOT_STARTED);
    });
    // The next server must go on from there and not choose again: still 4 clubs to fill up, and 8
    // + 4 = 12 in league 2. A second choice would give more.
    run(40, [&](Server& server) {
        EXPECT_EQ(count(server, [](const Club& club) { return club.league.fillPromotion; }), 4);
        EXPECT_EQ(count(server, [](const Club& club) { return club.league.leagueNum == 2; }), 12);
        for (int n = 0; n < CLUBS; ++n) {
            const ClubLeagueLevel level = GetClubLeagueSeason(server).levels[0];
            // The times differ by n, so no two clubs are equal and each group gets one clear
            // winner.
            Brastel::Run best{
                .id = idOf(n), .levelId = level.id, .levelVersion = level.version, .time = 60000 + n};
            best.user.id = idOf(n);
            best.global = true;
            CountInClubLeague(server, best);
            server.store.Make<StoredRun>(best.id, {best});
        }
    });
    run(40, [&](Server& server) {  // their groups were waiting when it stopped
        // A winner has 5 points, as in the test above. Four of them for 24 clubs mean that the
        // four groups were counted after the restart, although their runs came in before it.
        EXPECT_EQ(count(server, [](const Club& club) { return club.league.points == 5; }), 4);
    });

    day = 28;
    // The three turns must end the season for some clubs but not for all, or the stop wouldn't
    // fall in between and the check below would prove nothing. If the size of the portions
    // changes, this number has to follow.
    run(3, [&](Server& server) {
        const int ended = count(server, [](const Club& club) { return club.leagueSeasons.Has(1); });
        EXPECT_TRUE(ended > 0 && ended < CLUBS) << ended;
    });
    run(40, [&](Server& server) {
        EXPECT_EQ(GetClubLeagueSeason(server).state, ClubLeagueSeasonState::ENDED);
        for (int n = 0; n < CLUBS; ++n) {
            // Exactly one notification for each player: with none the second server would have
            // passed over a club, and with two it would have ended the season again for one that
            // was done.
            EXPECT_EQ(server.store.Get<UserInventory>(idOf(n)).notifications.size(), 1u) << n;
        }
    });
}

}
}
