/*
 * Checks how texts reach the player: loading the table of a language, showing it in labels,
 * choosing a language at the first start and reporting what fails. Start writes the wanted
 * language into the local settings and then runs Localization::Initialize as a routine on a
 * component, so frames have to run until it ends. The settings and the tables are shared by the
 * whole process, which is why the fixture loads the former first and clears the latter at the end.
 */
#include "src/client/session/start/LanguageLoader.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Rectangle.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalFile.h"
#include "src/shared/records/players/Country.h"
#include "tests/ResourceLimit.h"
#include "tests/RunUntil.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/session/Messages.h"
#include "tests/engine/TemporaryContent.h"

namespace Brastel {

namespace {

// Does nothing itself; a routine needs a component to run on.
struct Starter : Component {};

struct LocalizationTest : testing::Test {
    LocalizationTest() { LocalData::Load(); }
    ~LocalizationTest() override {
        // The tables would otherwise still be there for the next test, which could then pass
        // without loading them.
        Localization::Shutdown();
        Localization::SetTables({});
    }
    // Like the program's start, which asks again until the texts are there.
    RoutineHandle Start(Runtime& runtime, Language language) {
        LocalData::Instance().settings.general.language = language;
        return runtime.AddScene("start").Add()->Add<Starter>()->Run(Localization::Initialize());
    }

    TemporaryFolders folders;
};

}

TEST_F(LocalizationTest, ANewLanguageReachesLabelsWhenTheyAreShownAgain) {
    Runtime runtime;
    // The capture starts the routine once, when the lambda is made; the frames after that only ask
    // whether it has ended.
    EXPECT_TRUE(RunUntil(runtime, [loading = Start(runtime, Language::FR)] { return loading.HasEnded(); }));
    ASSERT_TRUE(Localization::IsInitialized());
    EXPECT_EQ(Localization::Get("friends"), "Amis");
    EXPECT_EQ(GetName(Country::DE) + GetName(Country::HK), "AllemagneHong Kong");

    Object* object = runtime.AddScene("view").Add();
    // Hidden until its key is set, so that the label first looks up its text when it is shown.
    object->SetActive(false);
    object->Add<Rectangle>();
    auto* label = object->Add<Label>();
    // Sets the key as a described field. SetText, used further down, sets words that are not
    // looked up.
    for (const FieldAccess& field : label->Type().fields) {
        if (field.name == "text") field.setText(*label, "friends");
    }
    object->SetActive(true);
    EXPECT_EQ(label->Text(), "Amis");

    object->SetActive(false);
    EXPECT_TRUE(RunUntil(runtime, [loading = Start(runtime, Language::DE)] { return loading.HasEnded(); }));
    object->SetActive(true);
    EXPECT_EQ(label->Text(), "Freunde");
    // Words set by code replace the key, so showing the label again must not bring back "Freunde".
    label->SetText("Ada");
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_EQ(label->Text(), "Ada");
}

TEST_F(LocalizationTest, MissingTextsAskThePlayer) {
    TemporaryContent content;
    // There is an empty English table and no Portuguese one, so loading PT has to fail.
    content.AddFile("text", "localization/en.json", "{}");
    Runtime runtime;
    auto* alert = runtime.AddScene("alert").Add()->Add<AlertInTest>();
    RoutineHandle loading = Start(runtime, Language::PT);
    EXPECT_TRUE(RunUntil(runtime, [&] { return !alert->said.empty(); }));
    EXPECT_EQ(alert->said, "There has been an error loading the localization files (PT)||");
    EXPECT_EQ(alert->buttons.at(0).text, "Retry");
    // Retry only ends this routine, with nothing initialized. The next attempt is up to the
    // caller, who has to start Initialize again.
    alert->Press(0);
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
    // Without this mark the language counts as not chosen: the default replaces ES and the mark is
    // set, so that later starts keep it.
    settings.languageSet = false;
    Localization::InitializeSelectedLanguage();
    EXPECT_EQ(settings.language, Localization::GetDefaultLanguage());
    EXPECT_TRUE(settings.languageSet);

    // The first start saves it. On a full disk the player is told so in words, not with the key of a text.
    std::string told;
    // The earlier handler is put back below, because this one refers to a local string that ends
    // with the test.
    const auto before =
        std::exchange(LocalFile::ShowFailure, [&](const std::string& text, auto) { told = text; });
    {
        // Within this block no file that the process writes may grow beyond zero bytes, so saving
        // fails as on a full disk.
        ResourceLimit fullDisk(RLIMIT_FSIZE, 0);
        EXPECT_TRUE(
            RunUntil(runtime, [loading = Start(runtime, Language::EN)] { return loading.HasEnded(); }));
    }
    LocalFile::ShowFailure = before;
    EXPECT_EQ(told, "Your data could not be saved on this device (D)");
}

TEST_F(LocalizationTest, ALabelMayBringItsOwnTexts) {
    // Sets the language before the label is loaded and uses fresh content and a fresh runtime, so
    // no call sees the label of the one before.
    const auto textIn = [](Language language, std::string_view languages) {
        LocalData::Instance().settings.general.language = language;
        TemporaryContent content;
        content.AddFile(
            "template", "label.xml",
            "<Object component=\"Rectangle, Label\" shown=\"old\"><SelfLocalizedText>" +
                std::string(languages) + "</SelfLocalizedText></Object>");
        Runtime runtime;
        auto scene = Content::Current().LoadScene("label");
        RunUntil(runtime, [&] { return scene.IsDone(); });
        return scene.Result()->Root().GetInTree<Label>()->Text();
    };
    const std::string_view english = "<strings key=\"EN\" value=\"Hi\"/>",
                           german = "<strings key=\"DE\" value=\"Hallo\"/>";
    EXPECT_EQ(textIn(Language::DE, std::string(english) + std::string(german)), "Hallo");
    // English is the fallback wherever it stands in the list; here it comes second and is still
    // taken over German.
    EXPECT_EQ(textIn(Language::IT, std::string(german) + std::string(english)), "Hi");
    // With neither Italian nor English there, the label keeps the text from its "shown" attribute.
    EXPECT_EQ(textIn(Language::IT, german), "old");
}

}
