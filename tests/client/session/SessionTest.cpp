// The signed-in player's session: how it begins with a server, without one and with a broken one, what others
// change in it, and that nothing of it outlives it.
#include <gmock/gmock.h>

#include "engine/data/JsonBinding.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/LiveDatabase.h"
#include "src/client/local/LocalCache.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/InvitationPopupController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/InitialData.h"
#include "src/shared/records/calls/ServiceResults.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/social/UserPresence.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/backend/ServerInTest.h"
#include "tests/engine/net/NetFixture.h"

namespace Brastel {

using testing::ElementsAre;
using testing::IsEmpty;

// Keeps what the player would be asked.
struct AlertsInTest : AlertController {
    std::string detail;
    std::vector<AlertButton> buttons;

    using AlertController::Open;
    // Shows nothing. A test reads the text from detail and presses a button by calling its
    // callback.
    void Open(
        const std::string&, const std::string& newDetail, std::vector<AlertButton> newButtons) override {
        detail = newDetail;
        buttons = std::move(newButtons);
    }
};

// Calls are answered by the test; live values come over a real connection: Tell has the server say them.
class SessionTest : public NetFixture {
protected:
    // Members are constructed before this body, so the temporary folders are there when LocalData
    // loads. The sign-in runs to its end here, and every test starts with the user U that SignIn
    // names; paths such as userRooms/U rely on that.
    SessionTest() {
        LocalData::Load();
        // A braced list is evaluated from left to right, so Auth is added first and
        // BadgeController last.
        for (Component* component : std::initializer_list<Component*>{
                 managers.Add<Auth>(), managers.Add<LiveDatabase>(), managers.Add<TaskRunner>(),
                 managers.Add<FirebaseManager>(), managers.Add<BadgeController>()}) {
            EXPECT_TRUE(component);
        }
        const Task<> task = Auth::Instance().SignInAnonymously();
        RunUntil([&] { return task.HasEnded(); });
    }
    // The session ends before the connection that it listens on. The frame after Destroy still
    // runs with the server and the folders in place, because members are destroyed only after this
    // body.
    ~SessionTest() override {
        data.Shutdown();
        LiveDatabase::Instance().Destroy();
        runtime.RunFrame(0.01);
    }

    static std::string SignIn(const std::string&, const std::string&) {
        return R"({"userId":"U","accessToken":"T","expiresIn":3600,"refreshToken":"R","providers":[],"email":null})";
    }
    // Says back what is written, as the value of that place.
    static std::string Live(const std::string& text) {
        const Json message = Json::Parse(text);
        const std::string type = message["type"].ToText();
        const bool isWritten = type == "WRITE";
        // Static, so it counts on through all tests of the process. The first write gets version
        // 2, the next 3, while the answer to LISTEN has 0 and is older than any write.
        static int version = 1;
        std::string reply;
        if (isWritten || type == "LISTEN") {
            // VALUE stands on a line before DONE. If DONE came first, the write could end before
            // the value has been handled, and the checks right after Tell would come too early.
            reply = Json::Record({{"type", "VALUE"},
                                  {"path", message["path"]},
                                  {"version", isWritten ? ++version : 0},
                                  {"value", isWritten ? message["value"] : firstValue}})
                        .ToString() +
                    "\n";
        }
        return reply + Json::Record({{"type", "DONE"}, {"id", message["id"]}}).ToString();
    }
    // The client writes the value itself and the server says it back, so it reaches the session
    // the way a change made by others would. Returns once the write has ended.
    void Tell(const std::string& path, const Json& value) {
        const Task<> told = LiveDatabase::Instance().Write(path, value);
        RunUntil([&] { return told.HasEnded(); });
        ASSERT_EQ(told.State(), TaskState::COMPLETED);
    }

    // The 50 coins serve as a mark: a session that was shut down has 0, so 50 shows that an
    // answer, new or kept, was taken over.
    static InitialData Player(const std::string& userId = "U") {
        InitialData player;
        player.user = std::make_shared<User>();
        player.user->id = userId;
        player.userInventory = std::make_shared<UserInventory>();
        player.userInventory->coins = 50;
        player.currentSeason = std::make_shared<Season>();
        player.gameSettings = std::make_shared<GameSettings>();
        return player;
    }
    void Answer(const InitialData& player) { requests.Answer({{"initialData", ToJson(player)}}); }
    // Begins a session, up to the question to the backend.
    RoutineHandle Begin() {
        // The question goes out within this call, before any frame has run. The handle is for
        // tests in which the loading ends without a session.
        RoutineHandle loading = data.Initialize();
        EXPECT_TRUE(requests.Asked().starts_with("user/initializeUser"));
        return loading;
    }
    // Brings a session all the way up with a good answer. What else it has asked by then is
    // dropped at the end, so that the next Asked or Answer concerns a request of the test itself.
    void Start(const InitialData& player = Player()) {
        Begin();
        Answer(player);
        RunUntil([&] { return data.Initialized; });
        requests.open.clear();
    }

    inline static Json firstValue;  // of every place
    TemporaryFolders folders;
    ServerInTest server{SignIn, Live};
    Object& managers = runtime.AddScene("test").Root();
    RequestsInTest& requests = *managers.Add<RequestsInTest>();
    AlertsInTest& alerts = *managers.Add<AlertsInTest>();
    DataController& data = *managers.Add<DataController>();
};

TEST_F(SessionTest, BeginsWithTheBackendElseWithWhatItSaidLast) {
    Start();
    EXPECT_FALSE(data.FromCache);
    EXPECT_EQ(data.UserInventory->coins, 50);
    // Shutdown empties the records in memory, so the 50 coins further down can only come from what
    // was kept on the device.
    data.Shutdown();
    EXPECT_FALSE(data.Initialized);
    EXPECT_EQ(data.UserInventory->coins, 0);

    // Half an answer is none.
    InitialData broken = Player();
    // The offers are there but the inventory is missing. The answer is refused as a whole: the
    // kept 50 coins return, and the one offer must not slip in.
    broken.offers.resize(1);
    broken.userInventory = nullptr;
    Begin();
    Answer(broken);
    RunUntil([&] { return data.Initialized; });
    EXPECT_TRUE(data.FromCache);
    EXPECT_EQ(data.UserInventory->coins, 50);
    EXPECT_THAT(data.Offers, IsEmpty());

    // The server within the game may not have started: then there is nobody to ask.
    data.Shutdown();
    SetServer("", true);
    // Not by Begin, which expects a question to the backend.
    data.Initialize();
    RunUntil([&] { return data.Initialized; });
    EXPECT_TRUE(data.FromCache);
    EXPECT_EQ(data.UserInventory->coins, 50);
}

TEST_F(SessionTest, ANewerServerHoldsNobodyUp) {
    // Each place that is listened to answers with a text where a record is expected. That has to
    // count as an answer too: a session that waited for a readable value would never begin.
    firstValue = "nothing that this version knows";
    Start();  // fails after 10 seconds
    // The value is static and would otherwise be told to the tests that follow.
    firstValue = {};
    EXPECT_FALSE(data.FromCache || data.UserFriendship || data.UserRoom);
}

TEST_F(SessionTest, LessonsCountThatTheServerHasMissed) {
    // The device has counted 2 lessons and the server 1. The session goes on with 2 and sends that
    // to the server by itself.
    LocalData::Instance().lessonsComplete = 2;
    InitialData player = Player();
    player.user->tutorial.levelsComplete = 1;
    Begin();
    Answer(player);
    RunUntil([&] { return data.Initialized; });
    EXPECT_EQ(data.User->tutorial.levelsComplete, 2);
    EXPECT_THAT(
        requests.Asked(), testing::StartsWith(R"(user/updateTutorial {"tutorial":{"levelsComplete":2,)"));
    requests.open.clear();
    data.Shutdown();

    // Without a connection the session begins from what was kept, again with the device's count,
    // now 3, but this time nothing is sent.
    LocalData::Instance().lessonsComplete = 3;
    Begin();
    requests.End(RequestResult::CONNECTION_ERROR);
    RunUntil([&] { return data.Initialized; });
    EXPECT_EQ(data.User->tutorial.levelsComplete, 3);
    EXPECT_TRUE(requests.open.empty()) << "there is nobody to tell";
}

TEST_F(SessionTest, NobodySeesTheDataOfAnother) {
    // What is kept now belongs to another id than U, who is signed in. The next session must not
    // begin with it and asks the player instead.
    Start(Player("somebody else"));
    data.Shutdown();
    const RoutineHandle loading = Begin();
    requests.End(RequestResult::UNAUTHENTICATED);
    EXPECT_EQ(alerts.detail, Localization::Get("result_unauthenticated"));
    // An assertion, since the lines below index the buttons.
    ASSERT_EQ(alerts.buttons.size(), 2u);
    EXPECT_EQ(alerts.buttons[1].key, "logout");
    // The first button ends the loading without a session. That is why the wait is for the
    // routine's end: waiting for Initialized would not end.
    alerts.buttons[0].callback();
    RunUntil([&] { return loading.HasEnded(); });
    EXPECT_FALSE(data.Initialized);
}

TEST_F(SessionTest, AnswersForAnEarlierSessionChangeNothing) {
    Begin();
    // The session ends while its first question is still open. The late answer is complete and
    // valid, so only the end of the session can be the reason to ignore it.
    data.Shutdown();
    Answer(Player("late"));
    runtime.RunFrame(0.1);
    EXPECT_FALSE(data.Initialized);
    EXPECT_EQ(data.User->id, "");

    Start();
    bool isAnswered = false;
    // Two questions are open when the session ends, and they are answered in the order in which
    // they were asked. Neither may fill the emptied records, and the caller's callback is not
    // called either.
    data.FetchGlobalUserRun("L", 1, [&](auto...) { isAnswered = true; });
    data.InitializeRanked();
    data.Shutdown();
    requests.Answer({{"run", Json::Record({{"id", "R"}})}});
    requests.Answer(
        {{"rankedLevels", Json::Record({{"packs", Json::List()}})},
         {"allRankedLevelParams", Json::List()},
         {"userRanked", nullptr}});
    EXPECT_FALSE(isAnswered || data.GetGlobalUserRun("L", 1) || data.RankedLevels);
}

TEST_F(SessionTest, FollowsFriendsGroupAndChat) {
    Start();
    std::string heard;
    data.OnGroupChanged.Add(&data, [&](std::shared_ptr<Group> group, const std::vector<GroupEvent>& events) {
        // A group G with two events is written as "G2 " and no group as "none0 ", so the text
        // shows the order of the calls as well as their number.
        heard += (group ? group->id : "none") + std::to_string(events.size()) + " ";
    });
    // Builds a group with U as its only member and leader, and with one chat event for each given
    // second; 3 becomes the date 3000.
    const auto group = [](std::initializer_list<int> seconds) {
        Json::Elements events;
        for (int second : seconds) {
            events.push_back(Json::Record({{"type", "CHAT"}, {"date", second * 1000}, {"data", nullptr}}));
        }
        Json members = Json::List({Json::Record({{"id", "U"}, {"leader", true}})});
        return Json::Record({{"id", "G"}, {"members", members}, {"lastEvents", Json::List(events)}});
    };
    const BadgeController& badges = BadgeController::Instance();
    // Making F a friend is what has the session follow F's presence, so this has to come before
    // the next line.
    Tell("userFriendships/U", Json::Record({{"friends", Json::Record({{"F", Json::Record()}})}}));
    Tell("userPresences/F", Json::Record({{"state", "EDITOR"}, {"date", 1000}}));
    EXPECT_EQ(data.UserPresences.At("F").state, PresenceState::EDITOR);
    // The state could be read but the date can't. The value is dropped as a whole, so MENU isn't
    // taken over either.
    Tell("userPresences/F", Json::Record({{"state", "MENU"}, {"date", "never"}}));
    EXPECT_EQ(
        data.UserPresences.At("F").state,
        PresenceState::EDITOR);  // what makes no sense changes nothing

    Tell("userRooms/U", Json::Record({{"groupId", "G"}}));
    EXPECT_EQ(badges.GetAlert("friends"), 1);
    // Starts from zero, so that the checks below see only what the events add.
    BadgeController::Instance().ClearAlert("groupEvents");
    Tell("groups/G", group({1, 3}));
    EXPECT_TRUE(data.IsGroupLeader());
    EXPECT_EQ(badges.GetAlert("groupEvents"), 0);  // what was said before is no news
    Tell("groups/G", group({1, 2, 3}));            // what another group has said meanwhile is no news either
    EXPECT_EQ(badges.GetAlert("groupEvents"), 0);
    // Second 4 is the only one after 3, the latest heard so far, so the dot counts 1 although the
    // list holds four events. Second 2 came late and lay before 3, so it didn't count.
    Tell("groups/G", group({1, 2, 3, 4}));
    EXPECT_EQ(badges.GetAlert("groupEvents"), 1);
    Tell("userRooms/U", Json::Record());
    EXPECT_FALSE(data.Group);
    EXPECT_EQ(badges.GetAlert("friends"), 0);
    EXPECT_EQ(heard, "none0 G2 G2 G3 none0 ");

    // Replaces the whole friendship record, so an invitation that is left out is gone. One and a
    // half seconds pass in three frames before the dot is read, which lets the controllers follow.
    const auto tellInvitations = [&](Json invitations) {
        Tell("userFriendships/U", Json::Record({{"invitations", std::move(invitations)}}));
        for (int n = 0; n < 3; ++n) runtime.RunFrame(0.5);
        return badges.GetAlert("friends");
    };
    EXPECT_EQ(tellInvitations(Json::Record({{"X", Json::Record({{"date", 1000}})}})), 1);
    EXPECT_EQ(tellInvitations(Json::Record()), 0) << "it was withdrawn";
}

struct MenuInTest : MenuScreenBase {
    using Screen::Open;
    // Opens at once and reports back within the call, so a test needs no frames for it. The
    // callback may be empty.
    void Open(std::function<void()> callback) override {
        Screen::Open();
        if (callback) callback();
    }
    void ShowPendingRewards() override {}
};

struct InvitationsInTest : InvitationPopupController {
    // Also says whether the popup is open: Show fills it, and Answer empties it.
    std::function<void(bool)> answer;  // none while nothing is asked

    void Show(const std::string&, Callback callback) override { answer = std::move(callback); }
    bool IsOpen() const override { return bool(answer); }
    // The callback is taken out before it is called, so the popup already counts as closed inside
    // it, and a new question asked there would not be wiped out afterwards. Only valid while
    // something is asked, as calling an empty function throws.
    void Answer(bool accepted) { std::exchange(answer, nullptr)(accepted); }
};

TEST_F(SessionTest, OffersInvitationsOneAfterTheOtherOnceAScreenIsOpen) {
    auto& screens = *managers.Add<Screens>();
    auto& popup = *managers.Add<InvitationsInTest>();
    managers.Add<NavigationController>();
    managers.Add<SpinnerController>();
    managers.Add<MenuInTest>();
    // The menu screen is a component of the managers' own object, so that object is what the field
    // has to refer to.
    ComponentTypeOf<Screens>().FindField("menuScreen")->setReference(screens, managers);
    Start();
    // The name of the id differs between groups and lobbies and is passed in. The date is counted
    // back from now, because the age decides whether an invitation is still offered.
    const auto invitation = [](int secondsAgo, const char* name, const char* id) {
        const DateTime date = DateTime::Now() - TimeSpan::FromSeconds(secondsAgo);
        return Json::Record({{name, id}, {"userId", "F"}, {"displayName", "Ann"}, {"date", ToJson(date)}});
    };
    Tell(
        "userRooms/U", Json::Record(
                           {{"groupInvitations", Json::Record(
                                                     {{"old", invitation(301, "groupId", "old")},
                                                      {"G", invitation(10, "groupId", "G")}})},
                            {"lobbyInvitations", Json::Record({{"L", invitation(20, "lobbyId", "L")}})}}));
    // At 301 seconds the invitation is too old and is declined without asking the player. Those of
    // 10 and 20 seconds are kept.
    EXPECT_EQ(requests.Asked(), R"(group/rejectGroupInvitation {"groupId":"old"})");
    requests.Answer();
    for (int n = 0; n < 3; ++n) runtime.RunFrame(1);
    EXPECT_FALSE(popup.IsOpen());  // the player is still on the way to the menu

    screens.OpenMenu([] {});
    for (int n = 0; n < 3; ++n) runtime.RunFrame(1);
    ASSERT_TRUE(popup.IsOpen());
    // This is the group's invitation: it comes before the lobby's, although that one is 10 seconds
    // older.
    popup.Answer(false);
    EXPECT_EQ(requests.Asked(), R"(group/rejectGroupInvitation {"groupId":"G"})");
    requests.Answer();
    // The answer alone removes the invitation here; the live database has said nothing new.
    EXPECT_FALSE(data.UserRoom->groupInvitations.Has("G"));
    for (int n = 0; n < 3; ++n) runtime.RunFrame(1);
    ASSERT_TRUE(popup.IsOpen());
    popup.Answer(true);
    EXPECT_EQ(requests.Asked(), R"(lobby/joinLobby {"lobbyId":"L"})");
    requests.open.clear();
    // One invitation was too old, one declined and one accepted, so nothing is left to ask.
    for (int n = 0; n < 3; ++n) runtime.RunFrame(1);
    EXPECT_FALSE(popup.IsOpen());
}

TEST_F(SessionTest, KnowsTheBestMedalAndSendsWhatIsPending) {
    // Three sources meet in this test: results waiting to be sent, results known only to the
    // device, and the parts from the server. L 2 is GOLD here but SILVER at best there, while S 1
    // is SILVER here and AUTHOR there.
    LocalProgress& local = LocalData::Instance().GetLocalProgress();
    local.pendingLevelProgresses["L"][2].medalType = MedalType::GOLD;
    local.pendingLevelProgresses["S"][1].medalType = MedalType::SILVER;
    local.localLevelProgresses["old"][1].medalType = MedalType::SILVER;
    InitialData player = Player();
    for (MedalType medal : {MedalType::BRONZE, MedalType::SILVER}) {
        auto& part = player.userProgressParts.emplace_back(std::make_shared<UserProgressPart>());
        part->levelProgresses["L"].levelVersionProgresses["2"].medalType = medal;
        part->levelProgresses["L"].levelVersionProgresses["3"].medalType = medal;
    }
    // On another device.
    player.userProgressParts.front()->levelProgresses["S"].levelVersionProgresses["1"].medalType =
        MedalType::AUTHOR;
    RankedLevel ranked;
    ranked.id = "R";
    ranked.version = 1;
    ranked.championMedalTime = 1000;
    player.rankedLevels = std::make_shared<RankedLevels>();
    player.rankedLevels->packs.push_back({"P", {}, 0, {ranked}});
    player.userRanked = std::make_shared<UserRanked>();
    // Exactly the champion time of 1000, so the limit itself still earns the medal.
    player.userRanked->levels["R"][1].time = 1000;

    Begin();
    Answer(player);
    RunUntil([&] { return data.Initialized; });
    EXPECT_EQ(data.GetLevelMedal("L", 2), MedalType::GOLD);
    EXPECT_EQ(data.GetLevelMedal("L", 3), MedalType::SILVER);  // the last part decides
    EXPECT_EQ(data.GetLevelMedal("R", 1), MedalType::CHAMPION);
    // The pack holds the one level R and therefore has its medal. A pack that isn't known gives
    // NONE.
    EXPECT_EQ(data.GetPackMedal("P"), MedalType::CHAMPION);
    EXPECT_EQ(data.GetPackMedal("none"), MedalType::NONE);

    // The local result "old" goes along with the two pending ones in a single request.
    EXPECT_EQ(
        requests.Asked(),
        R"(user/updateUserProgressV2 {"pendingLevelProgresses":{"L":{"2":{"medalType":"GOLD"}},"S":{"1":{"medalType":"SILVER"}},"old":{"1":{"medalType":"SILVER"}}}})");
    // The request carries GOLD and is still open. Its answer may settle only what was sent: GOLD
    // counts as uploaded, while AUTHOR stays pending and isn't lost.
    local.pendingLevelProgresses["L"][2].medalType = MedalType::AUTHOR;  // won meanwhile
    requests.Answer();
    EXPECT_EQ(
        data.UserProgressParts[0]->levelProgresses.At("L").levelVersionProgresses.At("2").medalType,
        MedalType::GOLD);
    EXPECT_EQ(local.pendingLevelProgresses.At("L").At(2).medalType, MedalType::AUTHOR);
    EXPECT_FALSE(local.pendingLevelProgresses.Has("old"));
    // The SILVER that was just sent must not replace the better medal from the other device.
    EXPECT_EQ(data.GetLevelMedal("S", 1), MedalType::AUTHOR);
    // A better medal counts for the lower ones too: L 2, L 3, S 1 and old 1 make four with at
    // least bronze, and S 1 alone has AUTHOR. The ranked level isn't counted.
    EXPECT_EQ(data.User->medals.uploaded.bronze, 4);
    EXPECT_EQ(data.User->medals.uploaded.author, 1);
}

TEST_F(SessionTest, KeepsRunsUntilTheyAreDeleted) {
    Start();
    std::vector<std::string> heard;
    const auto fetch = [&] {
        data.FetchGlobalUserRun("L", 1, [&](RunServiceResult result, std::shared_ptr<Brastel::Run> run) {
            heard.push_back(std::string(EnumName(result)) + (run ? " " + run->id : ""));
        });
    };
    fetch();
    requests.Refuse("RUN_NOT_FOUND");
    // A refusal isn't remembered, so the same question goes out again. Its answer is a success
    // without a run.
    fetch();
    requests.Answer({{"run", nullptr}});
    auto run = std::make_shared<Brastel::Run>();
    run->id = "R";
    run->levelId = "L";
    run->levelVersion = 1;
    run->season = 3;
    run->global = true;
    // One run is filed twice, as the global one and as that of season 3, since both fields are
    // set.
    data.AddUserRun(run);
    // No answer is given after this call: the run is already known, and the callback gets it
    // without a request.
    fetch();
    EXPECT_THAT(heard, ElementsAre("RUN_NOT_FOUND", "SUCCESS", "SUCCESS R"));
    EXPECT_EQ(data.GetSeasonUserRun("L", 1, 3), run);
    // The id is enough to remove the run from both places.
    data.DeleteUserRun("R");
    EXPECT_FALSE(data.GetSeasonUserRun("L", 1, 3) || data.GetGlobalUserRun("L", 1));
}

TEST_F(SessionTest, ASlowerTeamRunChangesNothing) {
    Start();
    const auto run = [](const char* id, int64_t time, const char* tag = "event") {
        return std::make_shared<TeamSurvivalRun>(
            TeamSurvivalRun{.id = id, .levelId = "L", .levelVersion = 1, .tag = tag, .time = time});
    };
    // Gives the best run with the tag "event", then the best with any tag, as in "first alone".
    const auto best = [&] {
        const auto ofTag = data.GetTagUserTeamSurvivalRun("L", 1, "event"),
                   ofAll = data.GetGlobalUserTeamSurvivalRun("L", 1);
        return (ofTag ? ofTag->id : "none") + " " + (ofAll ? ofAll->id : "none");
    };
    // Nothing has been fetched yet, so the session can't tell whether 2000 is the best time and
    // keeps nothing.
    data.AddUserTeamSurvivalRun(run("first", 2000));
    EXPECT_EQ(best(), "none none") << "an earlier one may have been faster";
    data.FetchTagUserTeamSurvivalRun("L", 1, "event", [](auto...) {});
    requests.Answer({{"run", ToJson(*run("first", 2000))}});
    data.FetchGlobalUserTeamSurvivalRun("L", 1, [](auto...) {});
    // The best of all has another tag and the time 1000, so the two records can change
    // independently.
    requests.Answer({{"run", ToJson(*run("alone", 1000, "team_1"))}});
    data.AddUserTeamSurvivalRun(run("slower", 3000));
    EXPECT_EQ(best(), "first alone");
    // 1500 beats the 2000 of its tag but not the 1000 of all, so only the first name changes.
    data.AddUserTeamSurvivalRun(run("faster", 1500));
    EXPECT_EQ(best(), "faster alone");
}

TEST_F(SessionTest, OffersAreThoseThatCanStillBeHad) {
    Start();
    const DateTime later = DateTime::Now() + TimeSpan::FromDays(1);
    const auto add = [&](const std::string& id, DateTime end, const std::string& group = "") {
        Offer& offer = data.Offers.emplace_back();
        offer.id = id;
        offer.endDate = end;
        offer.group = group;
    };
    add("open", later);
    // Ends at this very moment, so it is over by the time the offers are read.
    add("over", DateTime::Now());
    add("bought", later);
    add("a1", later, "a");
    add("b1", later, "b");
    // Added after b1 on purpose: a group is gathered by its name, not by neighbours in the list,
    // and keeps the order of adding.
    add("a2", later, "a");
    data.UserInventory->purchasedOffers = {"bought"};
    const auto ids = [](const std::vector<Offer>& offers) {
        std::vector<std::string> list;
        for (const Offer& offer : offers) list.push_back(offer.id);
        return list;
    };
    // Only "open" remains: "over" has ended, "bought" is owned, and the others belong to groups.
    EXPECT_THAT(ids(data.GetAllActiveSingleOffers()), ElementsAre("open"));
    ASSERT_EQ(data.GetActiveOfferGroups().size(), 2u);
    EXPECT_THAT(ids(data.GetActiveOfferGroups()[0]), ElementsAre("a1", "a2"));
    // With the id and the version both set, the offer is shown although its time is over.
    data.GameSettings->forceAvailableOfferId = "over";
    data.GameSettings->forceAvailableAppVersion = "1.8.0";
    EXPECT_THAT(ids(data.GetActiveSpecialOffers()), ElementsAre("open", "over"));
}

TEST_F(SessionTest, DotsSumUpWhatIsNew) {
    BadgeController& badges = BadgeController::Instance();
    int changes = 0;
    badges.OnAlertsChanged.Add(&badges, [&] { ++changes; });
    badges.SetAlert("skins_a", 1, true);
    // The same value again is no change, so the listeners are told once.
    badges.SetAlert("skins_a", 1, true);
    EXPECT_EQ(changes, 1);
    badges.SetAlert("hookSkins_b", 1, false);
    badges.SetAlert("materials_c", 2, false);
    badges.SetAlert("scraps", 1, false);
    // A sum over names: skins_a and hookSkins_b give 1 + 1 = 2 for all skins; the materials add 2
    // and the scraps 1, which makes 5 for the collection.
    EXPECT_EQ(badges.GetAlert("allSkins"), 2);
    EXPECT_EQ(badges.GetAlert("collection"), 5);
    // Goes by the beginning of the name, so hookSkins_b stays and the sum falls from 5 to 4. The
    // copy in LocalData is cleared as well.
    badges.ClearAlerts("skins_");
    EXPECT_EQ(badges.GetAlert("collection"), 4);
    EXPECT_EQ(LocalData::Instance().alerts.GetOr("skins_a", 0), 0);
}

}
