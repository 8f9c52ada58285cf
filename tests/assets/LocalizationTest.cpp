/*
 * Checks how the player's language is chosen, loaded and brought to labels. The loading tests
 * write a language into the local settings, start Localization::Initialize as a routine in a scene
 * and run frames until it ends. Settings and tables are shared by the whole process, so the
 * fixture loads the first from an empty folder and empties the second afterwards.
 */
#include "src/ui/Localization.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/object/Runtime.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Rectangle.h"
#include "src/core/local/LocalData.h"
#include "src/core/records/Country.h"
#include "src/ui/AlertController.h"
#include "tests/TemporaryFolders.h"
#include "tests/content/TemporaryContent.h"

namespace Brastel {

namespace {

// Keeps the last alert instead of drawing it, so that a test can read the text and press a button
// through its callback.
struct AlertInTest : AlertController {
    std::string said;
    std::vector<AlertButton> buttons;
    void Open(const std::string& text, const std::string&, std::vector<AlertButton> newButtons) override {
        said = text;
        buttons = std::move(newButtons);
    }
};

struct Starter : Component {};

// The folders are a member, so they are in place before the constructor's body loads the local
// data, and still there while the destructor's body shuts localization down.
struct LocalizationTest : testing::Test {
    LocalizationTest() { LocalData::Load(); }
    ~LocalizationTest() override {
        Localization::Shutdown();
        Localization::SetTables({});
    }
    // Like the program's start, which asks again until the texts are there.
    RoutineHandle Start(Runtime& runtime, Language language) {
        LocalData::Instance().settings.general.language = language;
        return runtime.AddScene("start").Add()->Add<Starter>()->Run(Localization::Initialize());
    }
    // At least five seconds of patience, as 5000 frames each sleep a millisecond. A condition that
    // stays false fails the test but doesn't end it.
    static void RunUntil(Runtime& runtime, const std::function<bool()>& condition) {
        for (int frame = 0; frame < 5000 && !condition(); ++frame) {
            runtime.RunFrame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(condition());
    }

    TemporaryFolders folders;
};

}

TEST_F(LocalizationTest, ANewLanguageReachesLabelsWhenTheyAreShownAgain) {
    Runtime runtime;
    // Start is called once, when the lambda is made; each frame just asks the handle.
    RunUntil(runtime, [loading = Start(runtime, Language::FR)] { return loading.HasEnded(); });
    ASSERT_TRUE(Localization::IsInitialized());
    EXPECT_EQ(Localization::Get("friends"), "Amis");
    EXPECT_EQ(GetName(Country::DE) + GetName(Country::HK), "AllemagneHong Kong");

    Object* object = runtime.AddScene("view").Add();
    object->SetActive(false);
    object->Add<Rectangle>();
    auto* label = object->Add<Label>();
    // Writes the field itself, which leaves "friends" a key to be looked up when the label is
    // shown. SetText would make it a final text, as "Ada" below, which no longer changes.
    for (const FieldAccess& field : label->Type().fields) {
        if (field.name == "text") field.setText(*label, "friends");
    }
    object->SetActive(true);
    EXPECT_EQ(label->Text(), "Amis");

    object->SetActive(false);
    RunUntil(runtime, [loading = Start(runtime, Language::DE)] { return loading.HasEnded(); });
    object->SetActive(true);
    EXPECT_EQ(label->Text(), "Freunde");
    label->SetText("Ada");
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_EQ(label->Text(), "Ada");
}

TEST_F(LocalizationTest, MissingTextsAskThePlayer) {
    TemporaryContent content;
    // An English file without texts, and none added for PT.
    content.AddFile("text", "localization/en.json", "{}");
    Runtime runtime;
    auto* alert = runtime.AddScene("alert").Add()->Add<AlertInTest>();
    RoutineHandle loading = Start(runtime, Language::PT);
    RunUntil(runtime, [&] { return !alert->said.empty(); });
    EXPECT_EQ(alert->said, "There has been an error loading the localization files (PT)");
    EXPECT_EQ(alert->buttons.at(0).text, "Retry");
    // Retry ends this routine without texts; to load again is up to the caller, who sees that
    // IsInitialized is still false.
    alert->buttons[0].callback();
    runtime.RunFrame(0.01);
    EXPECT_TRUE(loading.HasEnded());
    EXPECT_FALSE(Localization::IsInitialized());
}

TEST_F(LocalizationTest, ThePlayersChoiceStays) {
    Runtime runtime;
    LocalGeneralSettings& settings = LocalData::Instance().settings.general;
    settings = {.languageSet = true, .language = Language::ES};
    Localization::InitializeSelectedLanguage();
    EXPECT_EQ(settings.language, Language::ES);
    // Without the flag the language counts as not chosen: ES gives way to the default, and the
    // flag is set so that the next start keeps it.
    settings.languageSet = false;
    Localization::InitializeSelectedLanguage();
    EXPECT_EQ(settings.language, Localization::GetDefaultLanguage());
    EXPECT_TRUE(settings.languageSet);
}

}
