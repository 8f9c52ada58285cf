/*
 * Checks how the engine deals with the machine around it: pausing and focus, arguments, language,
 * frame pacing and the desktop's helper programs. The application tests push SDL events, run
 * frames and compare the callbacks they recorded. The desktop tests point PATH at a temporary
 * folder of shell scripts, so each result depends on the scripts installed before it. Environment
 * and arguments belong to the whole process, so changes to them last no longer than a test.
 */
#include <SDL2/SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/files/Files.h"
#include "engine/object/Object.h"
#include "engine/object/Runtime.h"
#include "engine/platform/Application.h"
#include "engine/platform/Desktop.h"
#include "engine/platform/Device.h"
#include "engine/platform/FilePicker.h"
#include "engine/platform/FrameTimer.h"
#include "tests/TemporaryFolders.h"

namespace Brastel {

using testing::ElementsAre;

namespace {

// Sets an environment variable for as long as the object lives. Only the pointer to the name is
// kept, so the name must outlive the object, as string literals do.
class Variable {
public:
    Variable(const char* name, const std::string& value) : name(name) {
        if (const char* set = std::getenv(name)) old = set;
        setenv(name, value.c_str(), 1);
    }
    ~Variable() { setenv(name, old.c_str(), 1); }

private:
    const char* name;
    std::string old;
};

}

class ApplicationTest : public testing::Test {
protected:
    ApplicationTest() {
        SDL_Init(SDL_INIT_EVENTS);
        Object* listener = &runtime.AddScene("test").Root();
        application.onPaused.Add(listener, [this](bool paused) {
            happened.push_back(
                (paused ? "paused at " : "back at ") + std::to_string(int(runtime.clock.realTime)));
        });
        application.onFocus.Add(
            listener, [this](bool focus) { happened.push_back(focus ? "focus" : "no focus"); });
    }
    ~ApplicationTest() override { SDL_QuitSubSystem(SDL_INIT_EVENTS); }

    // Runs one frame of one second per event, so the times in happened count the reports: the
    // second one is heard at 2.
    void Report(uint32_t type, SDL_WindowEventID change = SDL_WINDOWEVENT_NONE) {
        SDL_Event event{};
        event.type = type;
        event.window.event = uint8_t(change);
        SDL_PushEvent(&event);
        runtime.RunFrame(1);
    }

    Runtime runtime;
    Application& application = Application::Current();
    std::vector<std::string> happened;
};

TEST_F(ApplicationTest, TellsWhenThePlayerLeavesAndComesBack) {
    Report(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_FALSE(application.IsPaused());
    Report(SDL_WINDOWEVENT, SDL_WINDOWEVENT_MINIMIZED);
    // Already paused by the minimizing, so this adds no entry for 3.
    Report(SDL_WINDOWEVENT, SDL_WINDOWEVENT_HIDDEN);
    EXPECT_TRUE(application.IsPaused());
    Report(SDL_WINDOWEVENT, SDL_WINDOWEVENT_RESTORED);
    Report(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_GAINED);
    EXPECT_THAT(happened, ElementsAre("no focus", "paused at 2", "back at 4", "focus"));

    // Asleep for an hour.
    happened.clear();
    // Five frames have run, so the pause carries the time before the sleep, 5, and the return
    // comes at 5 + 3600 = 3605.
    application.NoteSleep();
    runtime.RunFrame(3600);
    EXPECT_THAT(happened, ElementsAre("paused at 5", "back at 3605"));
}

TEST_F(ApplicationTest, PausesOnceMoreBeforeItEnds) {
    Report(SDL_QUIT);
    EXPECT_TRUE(application.HasQuit());
    EXPECT_THAT(happened, ElementsAre("paused at 1"));
}

TEST(PlatformTest, ArgumentsAreComparedWhole) {
    const char* arguments[] = {"-program", "-replay-validator", "x"};
    Application::SetArguments(3, arguments);
    EXPECT_TRUE(Application::HasArgument("-replay-validator"));
    EXPECT_FALSE(Application::HasArgument("-replay"));
    EXPECT_FALSE(Application::HasArgument("-program"));
    Application::SetArguments(0, nullptr);
}

TEST(PlatformTest, TheDeviceSpeaksALanguage) {
    const struct {
        const char *set, *language, *culture;
    } CASES[] = {
        {"fr_CA.UTF-8", "fr", "fr-CA"}, {"de", "de", "de"}, {"C.UTF-8", "en", "en"}, {"", "en", "en"}};
    // Emptied so that the last case, where LC_ALL is empty too, can't pick up the machine's own
    // language.
    Variable messages("LC_MESSAGES", ""), usual("LANG", "");
    for (const auto& [set, language, culture] : CASES) {
        Variable all("LC_ALL", set);
        EXPECT_EQ(Device::Language(), language);
        EXPECT_EQ(Device::Culture(), culture);
    }
}

TEST(PlatformTest, FramesKeepTheirPace) {
    Runtime runtime;
    FrameTimer timer;
    timer.targetFrameRate = 200;
    double sum = 0;
    for (int n = 0; n < 20; ++n) sum += timer.Next();
    // At 200 frames a second a frame lasts 5 ms, so 20 take about 0.1 s; the bound leaves a little
    // slack.
    EXPECT_GT(sum, 0.09);
    const FrameTimes& worked = runtime.Service<FrameTimes>();
    EXPECT_EQ(worked.count, 20);
    EXPECT_GT(worked.times[19], 0);
    EXPECT_LT(worked.times[19], 5'000'000);
    EXPECT_GT(Device::UsedMemory(), 1 << 20);
}

// With programs of its own in place of the desktop's.
class DesktopTest : public testing::Test {
protected:
    void Install(const std::string& name, const std::string& script) {
        Files::Write(programs + name, "#!/bin/sh\n" + script);
        std::filesystem::permissions(programs + name, std::filesystem::perms::owner_all);
    }
    std::string PickFile(const std::vector<std::string>& types) {
        Task<std::string> pick = FilePicker::Pick(types);
        while (!pick.HasEnded()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return pick.Result().value_or("none");
    }

    // The order of these members matters: programs is built from the folders' path, and PATH is
    // restored before the folders go.
    TemporaryFolders folders;
    const std::string programs = Folders::Data() + "/programs/";
    Variable path{"PATH", programs};
};

TEST_F(DesktopTest, OpensWebPagesAndNothingElse) {
    const std::string opened = Folders::Data() + "/opened";
    EXPECT_FALSE(Desktop::OpenWebAddress("https://example.com"));
    // Moving the finished file into place keeps the wait below from reading it half written. mv
    // needs its full path because PATH holds only the test's programs.
    Install("xdg-open", "echo \"$1\" >" + opened + ".new; /bin/mv " + opened + ".new " + opened);
    EXPECT_FALSE(Desktop::OpenWebAddress("file:///etc/passwd"));
    EXPECT_FALSE(Desktop::OpenWebAddress("--help"));
    EXPECT_TRUE(Desktop::OpenWebAddress("https://example.com/$(id)?a=b&c"));
    while (!Files::Exists(opened)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(Files::ReadText(opened), "https://example.com/$(id)?a=b&c\n");
}

TEST_F(DesktopTest, PicksAFileWithTheDialogThatIsThere) {
    EXPECT_EQ(PickFile({"image/png"}), "none");
    // Prints the argument count followed by the fourth argument. The octet-stream type gives 2 and
    // two image types give 3, so both images share a single extra argument.
    Install("kdialog", "echo \"/home/a b/$#$4.png\"");
    EXPECT_EQ(PickFile({"application/octet-stream"}), "/home/a b/2.png");
    EXPECT_EQ(PickFile({"image/png", "image/webp"}), "/home/a b/3.png");
    // With both dialogs installed, zenity is the one used. Its failing exit code gives an empty
    // string whatever it printed, while "none" stands for a pick without a result.
    Install("zenity", "echo ignored; exit 1");
    EXPECT_EQ(PickFile({"image/png"}), "");
}

}
