// Lays out every view in every language and finds the texts that don't fit.
#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/controls/ScrollView.h"
#include "src/client/session/start/LanguageLoader.h"
#include "src/client/ui/dialogs/Panel.h"
#include "src/client/ui/popups/AlertController.h"
#include "tests/client/session/ShellFixture.h"
#include "tests/engine/OffScreen.h"

namespace Brastel {

namespace {

// Builds each view from its template in the dialogs' band, lays it out and measures its labels.
// Speak switches the language by a routine that needs frames, CheckAll picks the templates, Check
// shows one of them and its hidden panels, and CheckLabels adds to `problems` what is too long.
// Speak has to come before CheckAll, which doesn't change the language itself. Other tests fill
// dialogs with very long texts and look at the buttons and the scrolling.
constexpr float ROW_WIDTH = 832;      // in a dialog of the usual width
constexpr float SMALLEST_FIT = 0.9f;  // letters a little smaller are seen by nobody

// Problems are gathered and not reported at once, so that one run lists the misfits of all
// languages together.
struct ViewTexts : ShellFixture {
    void Speak(Language language) {
        LocalData::Instance().settings.general.language = language;
        // Loading is a routine and moves on only with frames, so they are run until it has ended.
        // The check after it keeps views from being measured in another language unnoticed.
        const RoutineHandle loading = NavigationController::Instance().Run(Localization::Initialize());
        while (!loading.HasEnded()) runtime.RunFrame(0.001);
        ASSERT_EQ(Localization::GetLanguage(), language);
    }

    void CheckAll(Language language) {
        for (const std::string& address : Content::Current().Addresses<Template>()) {
            const bool isView = address.starts_with("views/") || address.starts_with("rows/");
            // The program itself is there already; another one shows nothing.
            const bool isProgram = address == "views/main" || address == "views/game_screen" ||
                                   address == "views/replay_validator_service";
            if (isView && !isProgram) Check(address, language);
        }
    }

    void Check(const std::string& address, Language language) {
        Object& band = Interface::Current().Canvases().front()->GetBand(Band::DIALOGS);
        const auto design = Content::Current().Get<Template>(address);
        if (!Rectangle::Of(design->Source())) return;  // stands in the world
        Object* view = design->Instantiate(band);
        // A row alone has no list around it to give it a width, so it gets that of a dialog.
        if (address.starts_with("rows/")) Rectangle::Of(*view)->SetLength(Axis::X, ROW_WIDTH);
        view->SetActive(true);
        const std::string name = address + " in " + std::string(EnumName(language));
        CheckLabels(name, *view);
        // Those that wait for their turn get their texts when they open.
        std::vector<Panel*> panels;
        // The flag brings in hidden panels too, which are the very ones the loop is after.
        view->CollectInTree(panels, true);
        for (Panel* panel : panels) {
            if (panel->object->IsActive()) continue;
            panel->object->SetActive(true);
            CheckLabels(name, *panel->object);
            // Hidden again, so that the next panel is measured without this one beside it.
            panel->object->SetActive(false);
        }
        // The only frame that passes while the view exists. AreDrawn depends on it, for without it
        // nothing would be drawn.
        runtime.RunFrame(0.001);
        view->Destroy();
    }

    void CheckLabels(const std::string& name, const Object& shown) {
        // No frame has run since the texts were set, so the layout must be brought up to date
        // before Fit is read.
        Rectangle::Of(shown)->UpdateLayout();
        std::vector<Label*> labels;
        shown.CollectInTree(labels);
        for (Label* label : labels) {
            if (label->Text().empty() || label->Fit() >= SMALLEST_FIT) continue;
            // Fit is the share to which the letters shrink: at 0.5 the text needs 100 / 0.5 = 200
            // % of its room.
            problems.push_back(
                name + ": \"" + label->Text() + "\" needs " + std::to_string(int(100 / label->Fit())) +
                " % of its room");
        }
    }

    std::vector<std::string> problems;
};

}

TEST_F(ViewTexts, FitInEveryLanguage) {
    for (auto [name, language] : ENUM_ENTRIES<Language>) {
        Speak(language);
        CheckAll(language);
    }
    // The language is kept outside this fixture, so it is set back to English.
    Speak(Language::EN);
    EXPECT_THAT(problems, testing::IsEmpty());
}

// What others have written, and nothing but a button closes.
TEST_F(ViewTexts, LeaveTheButtonsInReachHoweverLongTheyAre) {
    std::string text;
    while (text.size() < 5000) text += "one more line ";
    const auto isInReach = [](const Object& button) {
        const Rect screen{0, 0, float(Display::Size().x), float(Display::Size().y)};
        // The centre is enough: a button partly over the edge can still be pressed.
        return screen.Contains(Rectangle::Of(button)->OnScreen().Center());
    };
    for (const char* address : {"views/global_notification", "views/notification", "views/penalty"}) {
        Object& band = Interface::Current().Canvases().front()->GetBand(Band::DIALOGS);
        Object* view = Content::Current().Get<Template>(address)->Instantiate(band);
        view->SetActive(true);
        view->FindInTree("textLabel")->Get<Label>()->SetText(text);
        Rectangle::Of(*view)->UpdateLayout();
        for (const char* name : {"dismissButton", "logoutButton"}) {
            const Object* button = view->FindInTree(name);
            // Not each of these views has both buttons, and one that isn't there passes.
            EXPECT_TRUE(!button || isInReach(*button)) << address;
        }
        view->Destroy();
    }
    AlertController::Instance().Open(text, {AlertButton::Ok()});
    Wait(0.5);
    EXPECT_TRUE(isInReach(*Seen("buttonContainer")));
    AlertController::Instance().Close();
}

TEST_F(ViewTexts, ScrollOnlyWhereTheScreenIsTooLow) {
    std::string text;
    // The number of lines lies between the two screens: too many for a height of 180, few enough
    // for 240.
    for (int line = 0; line < 28; ++line) text += "one more line\n";
    AlertController& alert = AlertController::Instance();
    // The alert isn't open yet, so its list is looked for among hidden objects too.
    const auto& list = *alert.object->GetInTree<ScrollView>(true);
    alert.Open(text, {AlertButton::Ok()});
    Wait(0.5);
    EXPECT_LT(list.ViewSize().y, list.ContentSize().y);
    Display::SetSize({320, 240});  // a tablet
    Wait(0.5);
    // Exactly equal: the list takes the height of its content, and nothing is left to scroll.
    EXPECT_EQ(list.ViewSize().y, list.ContentSize().y);
    Display::SetSize({320, 180});
    alert.Close();
}

TEST_F(ViewTexts, AreDrawn) {
    if (!OffScreenWindow()) GTEST_SKIP() << "there are no graphics";
    // A quarter of the usual pixels in the same shape makes for quicker pictures.
    Display::SetSize({160, 90});
    // The language only goes into the messages here, and `problems` isn't looked at: the test is
    // that drawing gets through.
    CheckAll(Language::EN);
    Display::SetSize({320, 180});
}

}
