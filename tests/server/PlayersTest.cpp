/*
 * Plays through what players and moderators ask of the server: names, looks, seasons, reports,
 * penalties and leaving. A test sends calls by route with Ask or Refused and then reads the stored
 * records with Get; Change puts a record into a state that calls would reach slowly or not at all.
 * The clock moves on by itself only as fast as the test runs, so whatever depends on days or on
 * jobs needs a Wait, which also runs the jobs that are due. One fixture has two plain players, the
 * other an admin, a moderator and a plain player.
 */
#include "engine/data/JsonBinding.h"
#include "src/server/events/Events.h"
#include "src/server/match/MatchResults.h"
#include "src/server/match/Matches.h"
#include "src/server/players/Reports.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/records/calls/ServiceResults.h"
#include "tests/server/RecordingConnection.h"
#include "tests/server/ServerFixture.h"

namespace Brastel {
namespace {

using testing::UnorderedElementsAre;

class PlayersTest : public ServerFixture {
protected:
    // Initialized after the base class, so the server is already there to answer the call that
    // AddPlayer makes. The values are the ids themselves, "ann" and "ben".
    const std::string ann = AddPlayer("ann"), ben = AddPlayer("ben");
};

TEST_F(PlayersTest, ANewPlayerCanPlay) {
    // AddPlayer has already started the game for her in "EN", so this is a second start, in
    // another language, and the country must stay.
    const Json start = Json::Record({{"language", "FR"}, {"appVersion", "1.8.0"}, {"attribution", nullptr}});
    const Json data = Ask(ann, "user/initializeUser", start)["initialData"];
    EXPECT_EQ(data["user"]["country"].ToText(), "GB");  // as it was the first time
    EXPECT_EQ(data["userInventory"]["materials"]["water"].ToInt32(), 15);
    EXPECT_FALSE(data["userInventory"]["dailyOffers"].GetElements().empty());
    EXPECT_EQ(data["currentSeason"]["season"].ToInt32(), 1);
    EXPECT_EQ(data["serverConstants"]["maxQueueGroupSize"]["MAIN"].ToInt32(), 3);
    EXPECT_EQ(data["offers"].GetElements()[0]["id"].ToText(), "starter");
    EXPECT_TRUE(data["clubData"].IsNone());
}

TEST_F(PlayersTest, OlderGamesAreOfferedWhatTheyKnow) {
    const auto countOffers = [&](const char* appVersion) {
        // With the date cleared, the next start draws the skin offers anew for the version that
        // asks. Otherwise the second count could meet the offers made for the first.
        Change<UserInventory>(
            ann, [](UserInventory& inventory) { inventory.nextSkinOfferRefreshDate = DateTime(); });
        const Json start =
            Json::Record({{"language", "EN"}, {"appVersion", appVersion}, {"attribution", nullptr}});
        const Json data = Ask(ann, "user/initializeUser", start)["initialData"];
        return data["userInventory"]["skinOffers"].GetElements().size();
    };
    EXPECT_EQ(countOffers("1.8.0"), 6u);
    EXPECT_EQ(countOffers("0.9"), 0u) << "all that can be worn came with 1.0";
}

TEST_F(PlayersTest, ANameIsFreeOnce) {
    auto name = [](const char* text) { return Json::Record({{"displayName", text}, {"free", false}}); };
    // The spaces around a name are cut off before it is stored.
    Ask(ann, "user/setDisplayName", name(" Anna "));
    EXPECT_EQ(Get<User>(ann).displayName, "Anna");
    Ask(ann, "user/setDisplayName", name("Anna"));  // the one that she has costs nothing
    // What she still has is exactly the price of one change. So Annabel brings her to 0, and the
    // name after that is refused for want of diamonds.
    EXPECT_EQ(Get<UserInventory>(ann).diamonds, Get<UserInventory>(ann).GetNameChangeCost());
    Ask(ann, "user/setDisplayName", name("Annabel"));
    EXPECT_EQ(Get<UserInventory>(ann).diamonds, 0);
    EXPECT_EQ(Refused(ann, "user/setDisplayName", name("Anna")), "NOT_ENOUGH_DIAMONDS");
    // She has no diamonds here either, yet the answer is about the text: the name is checked
    // before the price.
    EXPECT_EQ(Refused(ann, "user/setDisplayName", name("<b>Anna")), "INVALID_DATA");
    // All ten tries are still told that the name is bad. Only then is a harmless name refused too,
    // with a code of its own.
    for (int n = 0; n < 10; ++n)
        EXPECT_EQ(Refused(ben, "user/setDisplayName", name("Idiot")), "BAD_DISPLAY_NAME");
    EXPECT_EQ(Refused(ben, "user/setDisplayName", name("Ben")), "BAD_NAME_THRESHOLD_REACHED");

    const Json search =
        Json::Record({{"displayName", "ANN"}, {"lastUserId", nullptr}, {"lastDisplayName", nullptr}});
    // "ANN" finds Annabel: case doesn't matter, and a part of the name is enough.
    EXPECT_EQ(Ask(ben, "user/getUsers", search)["users"].GetElements()[0]["id"].ToText(), ann);
}

TEST_F(PlayersTest, OneWearsWhatOneOwns) {
    auto looks = [](const char* skin, const char* trail) {
        return Json::Record(
            {{"skin", skin},
             {"gliderSkin", "default"},
             {"hookSkin", "default"},
             {"trail", trail},
             {"secondaryTrail", nullptr}});
    };
    EXPECT_EQ(Refused(ann, "user/setCosmetics", looks("dragon", "default")), "ITEM_NOT_OWNED");
    Change<UserInventory>(ann, [](UserInventory& inventory) {
        inventory.skins = {"dragon"};
        // Skins are a plain list, but trails have an amount, and an amount of 0 is not owning one.
        // Further down the same looks are taken with 0 galaxy trails, because a check of ownership
        // concerns only what is newly put on.
        inventory.trails.Set("galaxy", 1);
    });
    Ask(ann, "user/setCosmetics", looks("dragon", "galaxy"));
    EXPECT_EQ(Get<UserRoom>(ann).skin, "dragon");  // as others see her
    Change<UserInventory>(ann, [](UserInventory& inventory) { inventory.trails.Set("galaxy", 0); });
    Ask(ann, "user/setCosmetics", looks("dragon", "galaxy"));  // what she wears already
}

TEST_F(PlayersTest, ASeasonTakesPartOfTheTrophies) {
    Change<User>(ann, [&](User& user) {
        user.trophies = 3000;
        user.trophiesUpdateDate = server.clock.Now();
    });
    // The length comes from the server's numbers, so the test holds when a season is made longer
    // or shorter.
    Wait(TimeSpan::FromDays(server.numbers["season"]["days"].ToInt32()));
    Wait(TimeSpan::FromSeconds(2));  // nobody has to ask for it
    const auto user = Get<User>(ann);
    EXPECT_EQ(user.season, 2);
    // Of 3000 trophies 1000 are taken and come back as as many platinum trophies, while the record
    // of season 1 keeps the full 3000.
    EXPECT_EQ(user.trophies, 2000);
    EXPECT_EQ(user.seasons.At(1).trophies, 3000);
    EXPECT_EQ(Get<UserInventory>(ann).platinumTrophies, 1000);
    EXPECT_TRUE(Get<UserInventory>(ann).passes.Has("2"));

    // Who comes back after years is told once, and finds a pass.
    for (int n = 0; n < 10; ++n) Wait(TimeSpan::FromDays(server.numbers["season"]["days"].ToInt32()));
    Ask(ann, "user/checkShopOffers");
    const auto inventory = Get<UserInventory>(ann);
    // The first season gave 1000, and the ten that passed without her gave 999 more. All of it
    // stands in one pending reward of 1999, not in one for every season.
    EXPECT_EQ(inventory.platinumTrophies, 1999);
    ASSERT_EQ(inventory.pendingRewards.size(), 1u);
    EXPECT_EQ(inventory.pendingRewards[0].items[0].amount, 1999);
    EXPECT_TRUE(server.catalogues.passes.Has(Get<User>(ann).season));
}

TEST_F(PlayersTest, WhoDeletesHimselfIsGone) {
    Ask(ann, "friendship/addFriend", Json::Record({{"invitedUserId", ben}}));
    Ask(ben, "friendship/addFriend", Json::Record({{"invitedUserId", ann}}));
    server.store.Commit([&] {
        // The run is put into the store directly, since no race is needed: what counts is that it
        // holds a copy of each player's name.
        TeamSurvivalRun run{.id = "race", .userIds = {ann, ben}};
        for (const std::string& id : run.userIds) run.users.push_back({.id = id, .displayName = id});
        server.store.Make<TeamSurvivalRun>("race", run);
    });
    Ask(ann, "user/deleteUser");
    // Copies of her name in other records are replaced by jobs, not by the call itself, so the run
    // may only be looked at after they are through.
    WaitForOldCopies();
    const auto users = Get<TeamSurvivalRun>("race").users;
    EXPECT_EQ(users[0].displayName, "Player") << "the run stays ben's";
    EXPECT_EQ(users[1].displayName, "ben");
    EXPECT_TRUE(Get<UserFriendship>(ben).friends.IsEmpty());
    EXPECT_EQ(Refused(ben, "user/getUserProfile", Json::Record({{"userId", ann}})), "USER_NOT_FOUND");
    // Deleting again still answers 200, so a client can safely repeat the call. Any other call
    // finds no account and is refused.
    Ask(ann, "user/deleteUser");  // its answer may have been lost
    EXPECT_EQ(Refused(ann, "user/checkShopOffers"), "UNAUTHENTICATED");
}

TEST_F(PlayersTest, ABanStopsWhatConcernsOthers) {
    Change<User>(ann, [&](User& user) {
        user.penalties.push_back(
            {.type = PenaltyType::TEMPORARY_BAN, .endDate = server.clock.Now() + TimeSpan::FromDays(1)});
    });
    // One body for both routes: addFriend reads invitedUserId, setDisplayName reads the other two,
    // and neither minds the rest.
    const Json other = Json::Record({{"invitedUserId", ben}, {"displayName", "Anna"}, {"free", false}});
    EXPECT_EQ(Refused(ann, "friendship/addFriend", other), "USER_BANNED");
    EXPECT_EQ(Refused(ann, "user/setDisplayName", other), "USER_BANNED");
    EXPECT_EQ(Refused(ann, "group/createGroup"), "INSUFFICIENT_PERMISSIONS");
    // The ban was for one day, so after two it has run out by its date, without anybody lifting
    // it.
    Wait(TimeSpan::FromDays(2));
    Ask(ann, "friendship/addFriend", other);
}

TEST_F(PlayersTest, NobodyGetsAnybodyUpTheListAlone) {
    auto report = [&](const char* type) {
        return Json::Record(
            {{"reportedUserId", ann},
             {"type", type},
             {"runId", nullptr},
             {"raceId", nullptr},
             {"eventId", nullptr},
             {"messageText", "?"},
             {"text", "Look at this"}});
    };
    // Reports by the same player for the same reason count once, so three make 1. A second reason
    // makes it 2.
    for (int n = 0; n < 3; ++n) Ask(ben, "report/reportUser", report("INAPPROPRIATE_NAME"));
    EXPECT_EQ(Get<User>(ann).pendingReports, 1);
    Ask(ben, "report/reportUser", report("CHEATING"));
    EXPECT_EQ(Get<User>(ann).pendingReports, 2);
    // A moderator has looked at them: the same ones count again.
    server.store.Commit(
        [&] { ForgetReports(server.store, ann, server.store.Edit<User>(ann).pendingReports); });
    for (const char* type : {"CHEATING", "INAPPROPRIATE_NAME"}) Ask(ben, "report/reportUser", report(type));
    EXPECT_EQ(Get<User>(ann).pendingReports, 2);
}

TEST_F(PlayersTest, ReportsQuoteOnlyWhatWasSaid) {
    // Sends a report by ben about ann and gives back the newest one that is stored about her,
    // which may be an earlier one when the new report repeats it.
    const auto report = [&](const char* words, const char* type = "CHEATING") {
        Ask(ben, "report/reportUser",
            Json::Record(
                {{"reportedUserId", ann},
                 {"type", type},
                 {"runId", nullptr},
                 {"raceId", nullptr},
                 {"eventId", nullptr},
                 {"messageText", words},
                 {"text", "Look"}}));
        // Puts a second between two reports, so that the newest is never in doubt.
        Wait(TimeSpan::FromSeconds(1));
        std::string newest;
        server.store.Commit([&] {
            newest = server.store.List("reports", {.scope = ann, .limit = 1, .descending = true}).front();
        });
        return Get<Report>(newest);
    };
    Ask(ben, "group/createGroup");
    Change<Group>(Get<UserRoom>(ben).groupId, [&](Group& group) {
        // Ann never joins this group; what the group's record says she wrote is all that a quote
        // is checked against. The last event has no text, and she has left by then, yet her words
        // can still be quoted.
        group.lastEvents = {
            {GroupEventType::CHAT, server.clock.Now(), Json::Record({{"userId", ann}, {"text", "Boo"}})},
            {GroupEventType::CHAT, server.clock.Now(), Json::Record({{"userId", ann}, {"text", "Bah"}})},
            {GroupEventType::USER_LEFT, server.clock.Now(), Json::Record({{"userId", ann}})}};
    });
    EXPECT_EQ(report("Boo").messageText, "Boo");
    EXPECT_EQ(report("Boo").text, "Look");
    // Nobody wrote "Moo" there, so nothing is quoted as ann's message. The claimed words go in
    // front of ben's own text instead, in quotation marks.
    EXPECT_EQ(report("Moo").messageText, "");
    EXPECT_EQ(report("Moo").text, "\"Moo\"\nLook") << "ben says so";

    // What can change until it is judged stays as it was, and none takes the place of another.
    const std::string name = Get<User>(ann).displayName;
    // A report about a name quotes the name she has, whatever words the client sends.
    EXPECT_EQ(report("Boo", "INAPPROPRIATE_NAME").messageText, name);
    EXPECT_EQ(report("Bah").messageText, "Bah");
    // A multiset, so that a report stored twice would show. Six reports leave four records: the
    // second "Boo" and the second "Moo" add none.
    std::multiset<std::string> kept;
    server.store.Commit([&] {
        for (const std::string& id : server.store.List("reports", {.scope = ann}))
            kept.insert(server.store.Get<Report>(id).messageText);
    });
    EXPECT_THAT(kept, UnorderedElementsAre("", "Boo", "Bah", name));
    // Three of the four records are about cheating and one is about the name, which makes two
    // reasons.
    EXPECT_EQ(Get<User>(ann).pendingReports, 2) << "as many as ben has reasons";
}

class ModeratorsTest : public ServerFixture {
protected:
    // Rights are granted by id when the server is made, so these ids must be the ones that
    // AddPlayer is given below. Ann is in no grant and has no rights.
    ModeratorsTest() : ServerFixture({.grants = {{"boss", Right::ADMIN}, {"mod", Right::MODERATOR}}}) {}

    // Every type gets an end one day ahead, even the permanent ones, since the body has the same
    // members for all.
    Json Penalty(const std::string& userId, const char* type) {
        const DateTime end = server.clock.Now() + TimeSpan::FromDays(1);
        return Json::Record(
            {{"targetUserId", userId}, {"penaltyType", type}, {"text", "Enough"}, {"endDate", ToJson(end)}});
    }

    const std::string boss = AddPlayer("boss"), mod = AddPlayer("mod"), ann = AddPlayer("ann");
};

TEST_F(ModeratorsTest, WhoeverIsBannedHasNoRights) {
    // Tries a call that needs the right and looks at the status only. Ask would count a refusal as
    // a failure of the test.
    const auto isModerator = [&] {
        const Json ask = Json::Record({{"lastUserId", nullptr}, {"lastPendingReports", 0}});
        return server.Answer(mod, "user/getTopReportedUsers", ask.ToString()).status == 200;
    };
    ASSERT_TRUE(isModerator());
    // Neither a warning nor a ban from ranked play touches the rights; only a ban from the game
    // does, for as long as it lasts.
    Ask(boss, "user/addPenalty", Penalty(mod, "WARNING"));
    Ask(boss, "user/addPenalty", Penalty(mod, "PERMANENT_RANKED_BAN"));
    EXPECT_TRUE(isModerator());
    Ask(boss, "user/addPenalty", Penalty(mod, "TEMPORARY_BAN"));
    EXPECT_FALSE(isModerator());
    Wait(TimeSpan::FromDays(2));
    EXPECT_TRUE(isModerator());
    // The answer is kept because deletePenalty wants the id that the server gave to this penalty.
    const Json ban = Ask(boss, "user/addPenalty", Penalty(mod, "PERMANENT_BAN"))["penalty"];
    EXPECT_FALSE(isModerator());
    Ask(boss, "user/deletePenalty", Json::Record({{"targetUserId", mod}, {"penaltyId", ban["id"]}}));
    EXPECT_TRUE(isModerator());

    // Nobody can lock the host out.
    EXPECT_EQ(Refused(mod, "user/addPenalty", Penalty(boss, "WARNING")), "INVALID_DATA");
    EXPECT_EQ(Refused(boss, "user/addPenalty", Penalty(boss, "PERMANENT_BAN")), "INVALID_DATA");
    // No call gives an admin a penalty, not even his own, so the ban is written into the record.
    // Even then he counts as an admin, and a moderator can't add to it.
    Change<User>(boss, [](User& user) { user.penalties.push_back({.type = PenaltyType::PERMANENT_BAN}); });
    EXPECT_EQ(Refused(mod, "user/addPenalty", Penalty(boss, "WARNING")), "INVALID_DATA") << "still an admin";
}

TEST_F(ModeratorsTest, WhoeverIsBannedWinsNoCup) {
    CupEvent cup;
    cup.id = "cup";
    cup.startDate = server.clock.Now();
    cup.qualificationDuration = 60;
    cup.maxPlayers = 2;
    // The order matters: the cup must run before anybody can enter it, and entering gives the
    // token with which the connection is let in.
    server.store.Commit([&] { server.matches->StartCup(cup); });
    Player player;
    player.id = ann;
    const auto connection = std::make_shared<RecordingConnection>();
    std::string token;
    server.store.Commit([&] { token = server.matches->EnterCup("cup", player); });
    server.matches->Connect(connection, token);
    // Were the connection closed already, the check after the ban would pass without showing
    // anything.
    ASSERT_FALSE(connection->isClosed);
    Ask(boss, "user/addPenalty", Penalty(ann, "PERMANENT_BAN"));
    EXPECT_TRUE(connection->isClosed);
}

TEST_F(ModeratorsTest, ANameThatWasTakenAwayStaysAwayForAWhile) {
    // Gives the status, because the same call is expected to succeed at one time and to be refused
    // at another.
    const auto call = [&](const std::string& userId, const char* text) {
        return server
            .Answer(
                userId, "user/setDisplayName",
                Json::Record({{"displayName", text}, {"free", false}}).ToString())
            .status;
    };
    // Two players may have the same name, which lets the test show that only ann loses it.
    for (const std::string& id : {ann, mod}) ASSERT_EQ(call(id, "Rude"), 200);
    // Later changes of name cost diamonds. With plenty of them, the 400 below can only be about
    // the name.
    Change<UserInventory>(ann, [](UserInventory& inventory) { inventory.diamonds = 1000; });
    Ask(mod, "user/resetUserDisplayName", Json::Record({{"targetUserId", ann}}));
    // In small letters it is still the name that was taken away.
    EXPECT_EQ(call(ann, "rude"), 400);
    EXPECT_EQ(call(ann, "Kind"), 200);
    EXPECT_EQ(Get<User>(mod).displayName, "Rude") << "nobody else loses it";
    Wait(TimeSpan::FromDays(8));
    EXPECT_EQ(call(ann, "Rude"), 200) << "the moderator may have been wrong";
}

TEST_F(ModeratorsTest, ANameThatWasTakenAwayStaysInNoRecordThatIsForGood) {
    const std::string ben = AddPlayer("ben");
    CupEvent cup;
    cup.id = "cup";
    cup.type = EventType::CUP;
    cup.levelAuthorId = ann;
    cup.levelAuthorDisplayName = "Rude";
    std::vector<CupPlayer> winners(2);
    // Both winners are called "Rude", but they lose the name in different ways: ann when a
    // moderator resets it, ben by deleting himself.
    for (size_t n : {0, 1}) {
        winners[n].id = n == 0 ? ann : ben;
        winners[n].displayName = winners[n].clubName = "Rude";
        winners[n].skin = "pumpkin";
        Change<User>(winners[n].id, [](User& user) {
            // The record is changed directly, so the lower-case form used for searching has to be
            // set along with the name.
            user.displayName = "Rude";
            user.displayNameSearch = "rude";
        });
        // Blocking them puts both into mod's friendship record, one of the three collections that
        // are searched below.
        Ask(mod, "friendship/blockUser", Json::Record({{"blockedUserId", winners[n].id}}));
    }
    server.store.Commit([&] {
        server.store.Make<StoredEvent>("cup", std::make_shared<CupEvent>(cup));
        server.store.Make<ClubLeagueSeason>("old").levels = {{.authorId = ben, .authorDisplayName = "Rude"}};
    });
    // Stores the result from the winners as they were at first, so each call brings the name
    // "Rude" along again. The second call comes after both names have gone, and the server has to
    // replace them while storing.
    const auto endCup = [&] {
        server.store.Commit([&] {
            OrderedMap<int, std::vector<CupPlayer>> divisions;
            divisions.Set(0, winners);
            StoreCup(server, cup, divisions);
        });
    };
    const auto expectNowhere = [&] {
        WaitForOldCopies();
        server.store.Commit([&] {
            // Searches the stored records for the name itself, so a copy in any of their members
            // is found, not only in those that the test has filled.
            for (const char* collection : {"events", "clubLeagueSeasons", "userFriendships"}) {
                std::string last;
                EXPECT_TRUE(server.store.Search(collection, "Rude", last, 100).empty()) << collection;
            }
        });
    };
    endCup();
    Ask(mod, "user/resetUserDisplayName", Json::Record({{"targetUserId", ann}}));
    Ask(ben, "user/deleteUser");
    expectNowhere();
    const auto stored = Get<StoredEvent>("cup");
    // The store keeps events of several types behind one pointer, and the cast to a reference
    // throws if this isn't a cup. The winners are those of division 0, in the order in which they
    // were stored: ann, then ben.
    const auto& shown = dynamic_cast<const CupEvent&>(*stored).winners.At(0);
    EXPECT_EQ(shown[0].skin, "pumpkin") << "as it was won";
    EXPECT_EQ(shown[1].skin, "default") << "nothing stays of who has gone";
    endCup();  // one that went on meanwhile, and knows them as they came
    expectNowhere();
}

// Every call that the server knows, as somebody tries it who may not, or who sends nonsense.
TEST_F(PlayersTest, NoCallGivesStrangersAnythingOrFails) {
    // Ben's record as text, compared again after the last route: nothing that ann sends may change
    // it.
    const std::string before = ToJson(Get<User>(ben)).ToString();
    for (const auto& [name, route] : server.routes.All()) {
        const int status = server.Answer("stranger", name, "{}").status;
        // Deleting oneself is the exception, because it also succeeds for somebody who has no
        // account any more.
        EXPECT_TRUE(status == 401 || status == 403 || name == "user/deleteUser") << name;
        if (route.right != Right::NONE) {
            EXPECT_EQ(server.Answer(ann, name, "{}").status, 403) << name;
        }
        // Ann would be gone after this one, and each later route would refuse her before it looked
        // at the body.
        if (name == "user/deleteUser") continue;
        // An empty record, the wrong kind, JSON that breaks off, and members of wrong kinds, among
        // them 1e99, which fits into no integer. Any refusal will do; only a 500, a failure of the
        // server itself, won't.
        for (const char* body :
             {"{}", "[]", "{", R"({"userId":{},"levelId":[],"index":"x","amount":1e99,"text":7})"}) {
            EXPECT_NE(server.Answer(ann, name, body).status, 500) << name << " " << body;
        }
        Wait(TimeSpan::FromSeconds(1));  // she asks a lot
    }
    EXPECT_EQ(ToJson(Get<User>(ben)).ToString(), before);
}

}
}
