/*
 * Starts the program, runs its frames and stores the state of the window at the end. The
 * constructor chooses between the replay validator, which has no window, a named trial and the
 * main scene; the last two go through AddScene, which loads the theme and the text sprites before
 * it makes the views. Settings are loaded before the window opens, as its size comes from them.
 * When a start fails the constructor calls Quit, and Run then gives the exit status.
 */
#include "src/App.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Unicode.h"
#include "engine/content/Content.h"
#include "engine/content/SpriteAtlas.h"
#include "engine/content/Template.h"
#include "engine/draw/TextSprite.h"
#include "engine/input/Input.h"
#include "engine/net/HttpCall.h"
#include "engine/opengl/Painter.h"
#include "engine/platform/Application.h"
#include "engine/platform/FrameTimer.h"
#include "engine/widgets/Theme.h"
#include "src/TrialScene.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/start/LanguageLoader.h"
#include "src/client/ui/ScreenUtils.h"
#include "src/features/debug/DeveloperTools.h"
#include "src/features/replays/ReplayValidatorController.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

namespace {

void LoadTextSprites() {
    auto atlas = Content::Current().Get<SpriteAtlas>("ui/text");
    for (const Sprite& sprite : atlas->Sprites()) {
        // The pointer leads to the sprite but owns the whole atlas, which so stays in memory as
        // long as a copy of the pointer is kept. The second value is width over height: an area of
        // 64 by 32 gives 2.
        SetTextSprite(
            sprite.name,
            {std::shared_ptr<const Sprite>(atlas, &sprite), sprite.area.width / sprite.area.height});
    }
}

void AddScene(Runtime& runtime, const std::string& address) {
    Theme::Load(*Content::Current().Get<std::string>("theme"));
    LoadTextSprites();
    Content::Current().Get<Template>(address)->Instantiate(runtime.AddScene("main").Root());
}

constexpr std::string_view TRIALS = "trials/";

void ListTrials(const std::string& missing) {
    std::string names;
    for (const std::string& name : TrialNames()) names += (names.empty() ? "" : ", ") + name;
    // No name, or another option where the name should be, is a plain request for the list and no
    // error.
    if (missing.empty() || missing[0] == '-') return Log::Info("the trials: " + names);
    Log::Error("there is no trial \"" + missing + "\"; there are " + names);
}

// There is no interface to say it with, nor are the texts loaded.
void TellThatNothingCanBeDrawn() {
    if (!Window::HasDisplay()) {
        return Log::Error(
            "There is no display to open a window on. SDL_VIDEODRIVER=offscreen draws to memory only.");
    }
    // The settings must be loaded by now; the constructor does so before it tries to open the
    // window.
    Localization::InitializeSelectedLanguage();
    const std::string language = LowerCaseName(LocalData::Instance().settings.general.language);
    const Json texts = Json::Parse(*Content::Current().Get<std::string>("localization/" + language));
    std::string text;
    std::string_view rest = texts["no_graphics_error"].ToText();
    // The system's own message may have no other apostrophe.
    while (!rest.empty()) {
        const char32_t letter = Unicode::TakeFirst(rest);
        Unicode::Append(text, letter == U'’' ? U'\'' : letter);
    }
    Window::ShowMessage(text);
}

}

void AddMainScene(Runtime& runtime) { AddScene(runtime, "views/main"); }

// What several of them share lies in a folder below.
std::vector<std::string> TrialNames() {
    std::vector<std::string> names;
    for (const std::string& address : Content::Current().Addresses<Template>()) {
        if (!address.starts_with(TRIALS)) continue;
        const std::string name = address.substr(TRIALS.size());
        // "trials/buttons" becomes "buttons" and is listed; "trials/parts/row" leaves "parts/row",
        // whose slash rules it out.
        if (name.find('/') == std::string::npos) names.push_back(name);
    }
    return names;
}
void AddTrialScene(Runtime& runtime, const std::string& name) {
    AddScene(runtime, std::string(TRIALS) + name);
}

App::App() {
    Application::Current();
    // Neither settings nor a window are set up for the validator. Run checks the same argument, so
    // as not to take the absent window for a failure.
    if (Application::HasArgument("-replay-validator")) {
        AddValidatorScene(runtime);
        return;
    }
    LocalData::Load();
    OpenWindow();
    if (!window) {
        Application::Current().Quit();
        TellThatNothingCanBeDrawn();
        return;
    }
    runtime.Service<Painter>().SetBlur(LocalData::Instance().settings.video.useBlur);
    const std::string trial = Application::ArgumentAfter("-trial");
    if (!Application::HasArgument("-trial")) {
        AddMainScene(runtime);
        DeveloperTools::AddWhenAsked();
    } else if (std::ranges::count(TrialNames(), trial) > 0) {
        AddTrialScene(runtime, trial);
    } else {
        ListTrials(trial);
        Application::Current().Quit();
    }
}

void App::OpenWindow() {
    const LocalVideoSettings& video = LocalData::Instance().settings.video;
    window = Window::Open({.size = {video.windowWidth, video.windowHeight}, .fullScreen = video.fullScreen});
    if (!window || window->IsOffScreen()) return;
    window->SetIcon(Content::Current().Get<Sprite>("textures/ui/app_icon")->texture->Read());
    // The work holds `this`, so the App must stay where it is. The runtime is declared after the
    // window and is therefore destroyed before it.
    runtime.AddPhaseWork(FramePhase::POINTERS, [this] {
        if (Input::Current().WentDown(Key::F11)) window->SetFullScreen(!window->IsFullScreen());
    });
}

void App::KeepWindowSize() {
    LocalVideoSettings& video = LocalData::Instance().settings.video;
    video.fullScreen = window->IsFullScreen();
    // The size of a full screen is not stored, so the last windowed size is still there for a
    // later run.
    if (!video.fullScreen) {
        video.windowWidth = window->Size().x;
        video.windowHeight = window->Size().y;
    }
    LocalData::Save();
}

int App::Run() {
    if (!window && !Application::HasArgument("-replay-validator")) return 1;
    FrameTimer timer;
    // At least 60 frames a second: a 50 Hz screen gives 60, a 144 Hz one 144.
    timer.targetFrameRate = std::max(60, ScreenUtils::GetMaxRefreshRate());
    while (!Application::Current().HasQuit()) runtime.RunFrame(timer.Next());
    HttpCall::FinishAll(0.5);
    // The size of an off-screen window must not replace the player's own. The validator has no
    // window and never loaded the settings.
    if (window && !window->IsOffScreen()) KeepWindowSize();
    return 0;
}

}
