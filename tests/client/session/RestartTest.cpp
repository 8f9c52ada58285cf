// From the start of the program to its first screen, with a server of its own, after a restart and after a
// logout.
#include <gmock/gmock.h>

#include "engine/base/Random.h"
#include "engine/controls/Dropdown.h"
#include "engine/files/Base64.h"
#include "engine/net/HttpCall.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/start/LanguageLoader.h"
#include "src/client/session/start/LoadingUI.h"
#include "src/client/session/start/StartController.h"
#include "src/client/session/start/TermsUI.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/server/ServerThread.h"
#include "src/shared/records/GameEvent.h"
#include "tests/DiskCalls.h"
#include "tests/RunUntil.h"
#include "tests/client/backend/ServerInTest.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

// Runs the program against a real server on a thread of its own and leads it through restarts,
// logouts, lost sessions and changes of account. The suite starts the server first, and its tests
// share it with the accounts they make. A test prepares a state, on the server through Run or on
// the device through LocalData, then starts the game over and lets frames pass until a dialog or
// screen appears. After a logout the terms come first, which GoOn accepts. Many tests then check
// whose id and medals the session holds.
class RestartTest : public ShellFixture {
protected:
    static void SetUpTestSuite() {
        server = std::make_unique<ServerThread>(
            ServerOptions{.folder = testing::TempDir() + "server" + Random::Guid()});
        {
            // This runtime lasts just for SetServer and is gone before the base fixture sets up,
            // so that the address is already known by then.
            Runtime runtime;
            SetServer(server->Address(), true);
        }
        ShellFixture::SetUpTestSuite();
    }
    static void TearDownTestSuite() {
        // The server goes last, after the base fixture has ended the game that talks to it.
        SetServer("");
        ShellFixture::TearDownTestSuite();
        server = nullptr;
    }
    inline static std::unique_ptr<ServerThread> server;

    // A failed ASSERT leaves this function but not the test that called it, so the lines after a
    // wait still run.
    void WaitUntil(const std::function<bool()>& condition) { ASSERT_TRUE(RunUntil(runtime, condition)); }

    // Accepts the terms, and waits for the first screen.
    void GoOn() {
        WaitUntil([] { return Dialogs::FindOpen<TermsUI>() != nullptr; });
        Wait(0.5);
        Tap(*Seen("acceptButton"));
        WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    }

    Json Ask(const char* door, Json body, const std::string& token = "") {
        const HttpCall call(
            {.url = GetServerUrl() + door,
             .headers = {{"Authorization", "Bearer " + token}},
             .body = body.ToString()});
        WaitUntil([&] { return call.HasEnded(); });
        return Json::Parse(call.Text());
    }
    // Of somebody who has played on another device. Gives the user's id.
    std::string MakeAccount(const std::string& email) {
        // A random key plays the other device, so the server makes a new account instead of
        // finding this device's own.
        const std::string device = ToBase64(Random::SecureBytes(32));
        const Json user = Ask("/auth/signIn", Json::Record({{"provider", "anonymous"}, {"device", device}}));
        // Linking needs the token just received; from then on e-mail and password open the same
        // account. The server is shared by the suite, so each test takes an address of its own.
        Ask("/auth/link", Json::Record({{"provider", "password"}, {"email", email}, {"password", "secret"}}),
            user["accessToken"].ToText());
        return user["userId"].ToText();
    }
    void SignIn(const std::string& email) {
        const Task<> signIn = Auth::Instance().SignInWithPassword(email, "secret");
        WaitUntil([&] { return signIn.HasEnded(); });
        // With false the sign-in just made is kept, and the game starts over with it; after
        // Logout(true) it goes on without that account.
        start.Logout(false);
        GoOn();
    }
    // The server knows nobody any more, as after months away.
    void EndSessions() {
        server->Run([](Server& own) {
            own.store.Commit([&] {
                for (const std::string& id : own.store.List("sessions")) own.store.Remove<AuthSession>(id);
            });
        });
        // The token in memory is dropped as well, so that the next one has to come from the
        // server, which no longer knows the session.
        Auth::Instance().ForgetToken();
    }
    static void WinGold(const std::string& levelId) {
        // The medal is saved on the device and not sent from here, so a test can follow where it
        // goes when the player changes.
        LocalProgress& progress = LocalData::Instance().GetLocalProgress();
        progress.pendingLevelProgresses[levelId][1].medalType = MedalType::GOLD;
        progress.Save();
    }

    StartController& start = StartController::Instance();
    const DataController& data = Session();
};

TEST_F(RestartTest, ARestartBringsTheNewLanguage) {
    Screen* menu = Screens::Instance().CurrentScreen();
    EXPECT_FALSE(Session().FromCache);
    // Asked before and after the restart: a dialog that has already been filled in English must
    // show its choices in the new language too.
    const auto firstReason = [] {
        auto& report = Dialogs::Get<LevelReportUIBase>();
        report.Open("level");
        return report.object->GetInTree<Dropdown>()->Options().front().text;
    };
    const std::string english = firstReason();
    LocalData::Instance().settings.general.language = Language::FR;
    start.Restart();
    start.Restart();
    EXPECT_FALSE(Screens::Instance().CurrentScreen() || Session().Initialized);
    WaitUntil([] { return Dialogs::FindOpen<LoadingUI>() != nullptr; });
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    // A restart keeps the menu object and opens it again, so its views have to cope with new data
    // and another language.
    EXPECT_EQ(Screens::Instance().CurrentScreen(), menu);
    EXPECT_EQ(Localization::GetLanguage(), Language::FR);
    EXPECT_NE(firstReason(), english);
    EXPECT_FALSE(Dialogs::FindOpen<LoadingUI>());
}

TEST_F(RestartTest, ANewSeasonComesOnTheWayBackToTheMenu) {
    // The end is moved a minute into the past on the device alone. On the way to the menu this
    // makes the game load anew, which brings a season that is still running.
    data.CurrentSeason->endDate = ServerTime::Now() - TimeSpan::FromMinutes(1);
    Screens::Instance().OpenMenu();
    WaitUntil([&] { return !data.Initialized; });
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    EXPECT_GT(data.CurrentSeason->endDate, ServerTime::Now());
}

TEST_F(RestartTest, WhoeverIsBannedMeanwhileLearnsWhy) {
    const auto setPenalties = [&](std::vector<UserPenalty> penalties) {
        server->Run([&](Server& own) {
            own.store.Commit([&] { own.store.Edit<User>(data.User->id).penalties = penalties; });
        });
    };
    setPenalties(
        {{.id = "ban",
          .type = PenaltyType::TEMPORARY_BAN,
          .endDate = ServerTime::Now() + TimeSpan::FromHours(1),
          .text = "You shouted at everybody"}});
    // The game learns of the ban when the queue refuses the player; after the ok, the text of the
    // penalty gives the reason.
    Dialogs::Get<MenuUIBase>().JoinQueue(QueueType::MAIN, true);
    WaitUntil([&] { return CanRead(Localization::Get("result_user_banned")); });
    Wait(0.5);
    TapText(Localization::Get("ok"));
    WaitUntil([&] { return CanRead("You shouted at everybody"); });
    setPenalties({});
    start.Restart();
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
}

TEST_F(RestartTest, WhoeverComesNextBeginsAnew) {
    Screen* menu = Screens::Instance().CurrentScreen();
    const std::string player = data.User->id;
    start.Logout(true);
    start.Logout(true);
    WaitUntil([] { return Dialogs::FindOpen<TermsUI>() != nullptr; });
    EXPECT_FALSE(LocalData::Instance().tutorialSkipped);
    PressBack();
    Wait(0.5);
    ASSERT_TRUE(Dialogs::FindOpen<TermsUI>());
    Tap(*Seen("acceptButton"));
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    EXPECT_NE(Screens::Instance().CurrentScreen(), menu);  // the first lesson
    EXPECT_NE(data.User->id, player);
}

// Wherever the way to the menu is left, the next one begins at its start.
TEST_F(RestartTest, AGameThatIsTooOldLearnsItBeforeItSignsIn) {
    {
        // Takes the place of the suite's server for this block, which is why the address is set
        // back afterwards. It demands at least version 1000.0 and answers all other requests with
        // an error.
        ServerInTest newer([](const std::string& head, const std::string&) {
            return head.starts_with("GET /settings") ? R"({"min_version":"1000.0"})" : "500 {}";
        });
        start.Restart();
        WaitUntil([&] { return CanRead(Localization::Get("required_app_update")); });
        EXPECT_TRUE(CanRead(Localization::Get("update_without_store")));
        // Nothing under /auth/ was asked for, so the version is checked before the sign-in.
        EXPECT_THAT(newer.Heard(), testing::Not(testing::Contains(testing::HasSubstr("/auth/"))));
    }
    SetServer(server->Address(), true);
    start.Restart();
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    EXPECT_FALSE(CanRead(Localization::Get("required_app_update")));
}

TEST_F(RestartTest, ALogoutWhileItLoadsIsOne) {
    // Frames take 0.01 s, so the logout comes 0, 0.04 and 0.3 s after the loading screen appears
    // and can meet different steps of the loading. Each time the terms must follow, not the menu.
    for (int frames : {0, 4, 30}) {
        SCOPED_TRACE(frames);
        start.Restart();
        WaitUntil([] { return Dialogs::FindOpen<LoadingUI>() != nullptr; });
        for (int n = 0; n < frames; ++n) runtime.RunFrame(0.01);
        start.Logout(true);
        GoOn();
        EXPECT_TRUE(Session().Initialized);
        EXPECT_FALSE(Dialogs::FindOpen<LoadingUI>());
    }
}

TEST_F(RestartTest, WhoseSessionIsForgottenIsSignedInAgain) {
    const std::string player = data.User->id;
    EndSessions();
    start.Restart();
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    // The device's key still opens the account, so the same player comes back, with data from the
    // server and not from the cache.
    EXPECT_EQ(data.User->id, player);
    EXPECT_FALSE(data.FromCache);

    // In the middle of a session too.
    EndSessions();
    // Asking for a token is what brings to light that the session has ended; the game then starts
    // over by itself.
    const Task<std::string> token = Auth::Instance().GetToken();
    WaitUntil([&] { return !data.Initialized; });
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    EXPECT_EQ(data.User->id, player);
}

// The data of a server were damaged, for one.
TEST_F(RestartTest, WhoseAccountIsLostKeepsWhatTheDeviceHas) {
    const std::string player = data.User->id;
    EndSessions();
    // Without the account, the device is given a new one. The medal, still pending on the device,
    // goes over to it.
    server->Run([&](Server& own) { own.store.Commit([&] { own.store.Remove<Account>(player); }); });
    WinGold("night_walk");
    start.Restart();
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    EXPECT_NE(data.User->id, player);
    EXPECT_EQ(data.GetLevelMedal("night_walk", 1), MedalType::GOLD);
}

TEST_F(RestartTest, EachAccountHasItsOwnData) {
    const std::string first = data.User->id, other = MakeAccount("ann@example.org");
    ASSERT_NE(first, other);
    WinGold("first_steps");
    SignIn("ann@example.org");
    EXPECT_EQ(data.User->id, other);
    EXPECT_EQ(data.GetLevelMedal("first_steps", 1), MedalType::NONE) << "that was the first player's";

    start.Logout(true);
    GoOn();
    EXPECT_EQ(data.User->id, first) << "the device's own account";
    EXPECT_EQ(data.GetLevelMedal("first_steps", 1), MedalType::GOLD);
}

// The device has an account of its own, with which the game goes on. It gets nothing of the other one.
TEST_F(RestartTest, WhatASignedOutPlayerHasWonWaitsForThem) {
    const std::string first = data.User->id, other = MakeAccount("bob@example.org");
    SignIn("bob@example.org");
    ASSERT_EQ(data.User->id, other);
    EndSessions();
    WinGold("tree_house");
    start.Restart();
    // The device's key doesn't open an account entered by password, so the player is asked to sign
    // in again; after a no, the device's own account takes over.
    WaitUntil([&] { return CanRead(Localization::Get("sign_in_again_confirm")); });
    Wait(0.5);
    Tap(*Seen("buttonContainer")->Children()[1]);  // no
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    EXPECT_EQ(data.User->id, first);
    EXPECT_EQ(data.GetLevelMedal("tree_house", 1), MedalType::NONE);

    SignIn("bob@example.org");
    EXPECT_EQ(data.User->id, other);
    // Won after the session had ended, the medal waited on the device until its owner signed in
    // again.
    EXPECT_EQ(data.GetLevelMedal("tree_house", 1), MedalType::GOLD);

    // The server hasn't told yet that the session has ended.
    EndSessions();
    WinGold("night_walk");
    start.Logout(true);
    GoOn();
    EXPECT_EQ(data.User->id, first) << "the device keeps its key";
    SignIn("bob@example.org");
    EXPECT_EQ(data.GetLevelMedal("night_walk", 1), MedalType::GOLD);
}

TEST_F(RestartTest, AFullDiskHoldsUpWhoeverIsNext) {
    MakeAccount("cem@example.org");
    WinGold("first_steps");
    // The steps of SignIn one by one, because the disk has to be full just between the terms and
    // the first screen.
    const Task<> signIn = Auth::Instance().SignInWithPassword("cem@example.org", "secret");
    WaitUntil([&] { return signIn.HasEnded(); });
    start.Logout(false);
    WaitUntil([] { return Dialogs::FindOpen<TermsUI>() != nullptr; });
    Wait(0.5);
    // With no renames left, the change to the new player's data can't be saved. The game has to
    // stop and say so, instead of going on with what belongs to the first player.
    renamesLeft = 0;
    Tap(*Seen("acceptButton"));
    WaitUntil([&] { return CanRead(Localization::Get("save_local_data_error", "U")); });
    renamesLeft = INT_MAX;
    Wait(0.5);
    Tap(*Seen("buttonContainer")->Children()[0]);
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    EXPECT_EQ(LocalData::Instance().userId, data.User->id);
    EXPECT_EQ(data.GetLevelMedal("first_steps", 1), MedalType::NONE);
}

TEST_F(RestartTest, OfADeletedAccountNothingStays) {
    // Static, because the methods of a local struct can't use the function's ordinary variables.
    static std::vector<std::string> events;
    struct Recorder : AnalyticsService {
        void LogEvent(const std::string& name, const Parameters&) override { events.push_back(name); }
    };
    AnalyticsService::Set(std::make_unique<Recorder>());
    LocalData::Instance().tutorialSkipped = true;  // else it starts with a lesson
    start.Restart();
    WaitUntil([] { return Dialogs::FindOpen<MenuUIBase>() != nullptr; });
    Wait(0.5);
    const std::string player = data.User->id;
    WinGold("tree_house");
    Dialogs::Get<ManageAccountUIBase>().Open();
    Wait(0.5);
    Tap(*Seen("deleteAccountButton"));
    for (const char* question : {"delete_account_confirm", "delete_account_confirm_2"}) {
        Wait(0.5);
        ASSERT_TRUE(CanRead(Localization::Get(question)));
        Tap(*Seen("buttonContainer")->Children()[0]);
    }
    GoOn();
    AnalyticsService::Set(std::make_unique<AnalyticsService>());
    EXPECT_THAT(events, testing::Contains("delete_account"));
    EXPECT_NE(data.User->id, player);
    EXPECT_EQ(data.GetLevelMedal("tree_house", 1), MedalType::NONE);
    // A deleted account isn't one whose session has ended, so there is nobody left to be asked to
    // sign in again.
    EXPECT_EQ(Auth::Instance().EndedUser(), nullptr);
}

}
