// From the start of the program to its first screen, with a server of its own, after a restart and after a
// logout.
#include "engine/base/Random.h"
#include "engine/files/Base64.h"
#include "engine/net/HttpCall.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/session/DataController.h"
#include "src/client/session/start/LanguageLoader.h"
#include "src/client/session/start/LoadingUI.h"
#include "src/client/session/start/StartController.h"
#include "src/client/session/start/TermsUI.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/server/ServerThread.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

class RestartTest : public ShellFixture {
protected:
    static void SetUpTestSuite() {
        server = std::make_unique<ServerThread>(
            ServerOptions{.folder = testing::TempDir() + "server" + Random::Guid()});
        {
            Runtime runtime;
            SetServer(server->Address(), true);
        }
        ShellFixture::SetUpTestSuite();
    }
    static void TearDownTestSuite() {
        SetServer("");
        ShellFixture::TearDownTestSuite();
        server = nullptr;
    }
    inline static std::unique_ptr<ServerThread> server;

    void WaitUntil(const std::function<bool()>& condition) {
        const auto latest = std::chrono::steady_clock::now() + std::chrono::minutes(5);
        while (!condition() && std::chrono::steady_clock::now() < latest) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            runtime.RunFrame(0.01);
        }
        ASSERT_TRUE(condition());
    }

    // Accepts the terms, and waits for the first screen.
    void GoOn() {
        WaitUntil([] { return Dialogs::FindOpen<TermsUI>() != nullptr; });
        Wait(0.5);
        Tap(*Seen("acceptButton"));
        WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    }

    StartController& start = StartController::Instance();
};

TEST_F(RestartTest, ARestartBringsTheNewLanguage) {
    Screen* menu = Screens::Instance().CurrentScreen();
    EXPECT_FALSE(DataController::Instance().FromCache);
    LocalData::Instance().settings.general.language = Language::FR;
    start.Restart();
    start.Restart();
    EXPECT_FALSE(Screens::Instance().CurrentScreen() || DataController::Instance().Initialized);
    WaitUntil([] { return Dialogs::FindOpen<LoadingUI>() != nullptr; });
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    EXPECT_EQ(Screens::Instance().CurrentScreen(), menu);
    EXPECT_EQ(Localization::GetLanguage(), Language::FR);
    EXPECT_FALSE(Dialogs::FindOpen<LoadingUI>());
}

TEST_F(RestartTest, WhoeverComesNextBeginsAnew) {
    Screen* menu = Screens::Instance().CurrentScreen();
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
}

// Wherever the way to the menu is left, the next one begins at its start.
TEST_F(RestartTest, ALogoutWhileItLoadsIsOne) {
    for (int frames : {0, 4, 30}) {
        SCOPED_TRACE(frames);
        start.Restart();
        WaitUntil([] { return Dialogs::FindOpen<LoadingUI>() != nullptr; });
        for (int n = 0; n < frames; ++n) runtime.RunFrame(0.01);
        start.Logout(true);
        GoOn();
        EXPECT_TRUE(DataController::Instance().Initialized);
        EXPECT_FALSE(Dialogs::FindOpen<LoadingUI>());
    }
}

// After months away, for one.
TEST_F(RestartTest, WhoseSessionIsForgottenIsSignedInAgain) {
    const std::string player = DataController::Instance().User->id;
    const auto forget = [] {
        server->Run([](Server& own) {
            own.store.Commit([&] {
                for (const std::string& id : own.store.List("sessions")) own.store.Remove<Session>(id);
            });
        });
        Auth::Instance().ForgetToken();
    };
    forget();
    start.Restart();
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    EXPECT_EQ(DataController::Instance().User->id, player);
    EXPECT_FALSE(DataController::Instance().FromCache);

    // In the middle of a session too.
    forget();
    const Task<std::string> token = Auth::Instance().GetToken();
    WaitUntil([] { return !DataController::Instance().Initialized; });
    WaitUntil([] { return Screens::Instance().CurrentScreen() != nullptr; });
    EXPECT_EQ(DataController::Instance().User->id, player);
}

TEST_F(RestartTest, ASecondAccountBringsItsOwnData) {
    const auto ask = [&](const char* door, Json body, const std::string& token = "") {
        const HttpCall call({.url = GetServerUrl() + door,
                             .headers = {{"Authorization", "Bearer " + token}},
                             .body = body.ToString()});
        WaitUntil([&] { return call.HasEnded(); });
        return Json::Parse(call.Text());
    };
    const Json other =
        ask("/auth/signIn", Json::Record({{"provider", "anonymous"}, {"device", ToBase64(Bytes(32, 7))}}));
    const std::string otherId = other["userId"].ToText(), first = DataController::Instance().User->id;
    ask("/auth/link",
        Json::Record({{"provider", "password"}, {"email", "ann@example.org"}, {"password", "secret"}}),
        other["accessToken"].ToText());
    ASSERT_NE(first, otherId);
    LocalData::Instance().GetLocalProgress().pendingLevelProgresses["night_walk"][1].medalType =
        MedalType::GOLD;

    const Task<> signIn = Auth::Instance().SignInWithPassword("ann@example.org", "secret");
    WaitUntil([&] { return signIn.HasEnded(); });
    start.Logout(false);
    GoOn();
    const DataController& data = DataController::Instance();
    EXPECT_EQ(data.User->id, otherId);
    EXPECT_EQ(data.GetLevelMedal("night_walk", 1), MedalType::NONE) << "that was the first player's";

    start.Logout(true);
    GoOn();
    EXPECT_EQ(data.User->id, first) << "the device's own account";
}

}
