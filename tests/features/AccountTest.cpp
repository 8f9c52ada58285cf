// Tying an account to an e-mail address, as a player does it.
#include <gmock/gmock.h>

#include "engine/controls/TextField.h"
#include "src/client/backend/Auth.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/texts/Localization.h"
#include "tests/RunUntil.h"
#include "tests/client/backend/ServerInTest.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

// Plays the dialogs against a server in the test, whose replies decide what the account looks
// like.
class AccountTest : public ShellFixture {
protected:
    // The providers are pasted into a JSON array as they are, so names must bring their own
    // quotes. An empty string makes an account that is tied to nothing.
    static std::string Session(const std::string& providers) {
        return R"({"userId":"U","accessToken":"T","expiresIn":3600,"refreshToken":"R","email":"a@b.c","providers":[)" +
               providers + "]}";
    }
    void WaitFor(const std::function<bool()>& condition) { EXPECT_TRUE(RunUntil(runtime, condition)); }
    // Starts where the "email" button can be seen, and gives the form half a second to open before
    // filling it.
    void Enter(const std::string& password) {
        Tap(*Seen("email"));
        Wait(0.5);
        Seen("emailInputField")->Get<TextField>()->SetText("a@b.c");
        Seen("passwordInputField")->Get<TextField>()->SetText(password);
        Tap(*Seen("loginButton"));
    }
};

TEST_F(AccountTest, CanBeLinkedWithAnAddress) {
    bool isTaken = true;
    // Holds isTaken by reference, so the test can change the replies midway. Only linking can fail
    // here, and other requests are answered with a session.
    ServerInTest server([&](const std::string& head, const std::string&) -> std::string {
        if (head.starts_with("POST /auth/link"))
            return isTaken ? R"(400 {"code":10})" : Session(R"("password")");
        return Session(isTaken ? "" : R"("password")");
    });
    const Task<> signIn = Auth::Instance().SignInAnonymously();
    WaitFor([&] { return signIn.HasEnded(); });
    Dialogs::Get<LinkUIBase>().Open();
    Wait(0.5);
    // An anonymous session lists no provider, so nothing is shown as linked yet.
    EXPECT_FALSE(Seen("linkedGo"));

    Enter("short");
    EXPECT_TRUE(Seen("loginButton"));  // asks for a longer one
    // Leaves the form, because Enter begins with the button in front of it.
    PressBack();
    Wait(0.5);
    Enter("long enough");
    WaitFor([&] { return CanRead(Localization::Get("link_already_used")); });
    AlertController::Instance().Close();
    Wait(0.5);

    isTaken = false;
    Enter("long enough");
    // The reply to the link now lists "password", which is what marks the account as linked.
    WaitFor([&] { return Seen("linkedGo"); });
    EXPECT_TRUE(Auth::Instance().CurrentUser()->HasProvider("password"));

    // On another device the address is the only way to the account. It goes when the next one is there.
    Auth::Instance().SignOut();
    const Task<> signInElsewhere = Auth::Instance().SignInWithPassword("a@b.c", "long enough");
    WaitFor([&] { return signInElsewhere.HasEnded(); });
    Wait(0.5);
    Tap(*Seen("email"));
    Wait(0.5);
    EXPECT_TRUE(CanRead(Localization::Get("replace_address_confirm")));
    // The button is found by its translated text among all labels of the canvas. A tap on the
    // label is enough, as the click goes up to the nearest handler.
    std::vector<Label*> labels;
    Interface::Current().Canvases().front()->object->CollectInTree(labels);
    const auto yes = std::ranges::find(labels, Localization::Get("yes"), &Label::Text);
    ASSERT_NE(yes, labels.end());
    Tap(*(*yes)->object);
    Wait(0.5);
    // The address is already filled in, and only the password is asked for.
    EXPECT_EQ(Seen("emailInputField")->Get<TextField>()->Text(), "a@b.c");
    EXPECT_TRUE(CanRead(Localization::Get("login"))) << "whoever has the device may not be the owner";
    Seen("passwordInputField")->Get<TextField>()->SetText("long enough");
    Tap(*Seen("loginButton"));
    // Only after this login does the form turn to linking the next address.
    WaitFor([&] { return CanRead(Localization::Get("link_account")); });
    // Auth is shared by all tests in the process, so the session must not outlive this one.
    Auth::Instance().SignOut();
}

}
