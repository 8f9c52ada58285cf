#include "src/App.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/content/SpriteAtlas.h"
#include "engine/content/Template.h"
#include "engine/draw/TextSprite.h"
#include "engine/net/HttpCall.h"
#include "engine/opengl/Painter.h"
#include "engine/platform/Application.h"
#include "engine/platform/FrameTimer.h"
#include "engine/widgets/Theme.h"
#include "src/TrialScene.h"
#include "src/client/local/LocalData.h"
#include "src/client/ui/ScreenUtils.h"
#include "src/features/debug/DeveloperTools.h"
#include "src/features/replays/ReplayValidatorController.h"

namespace Brastel {

namespace {

void LoadTextSprites() {
    auto atlas = Content::Current().Get<SpriteAtlas>("ui/text");
    for (const Sprite& sprite : atlas->Sprites()) {
        SetTextSprite(sprite.name, {std::shared_ptr<const Sprite>(atlas, &sprite),
                                    sprite.area.width / sprite.area.height});
    }
}

void AddScene(Runtime& runtime, const std::string& address) {
    Theme::Load(*Content::Current().Get<std::string>("theme"));
    LoadTextSprites();
    Content::Current().Get<Template>(address)->Instantiate(runtime.AddScene("main").Root());
}

constexpr std::string_view TRIALS = "trials/";

void TellTrials(const std::string& missing) {
    std::string names;
    for (const std::string& name : TrialNames()) names += (names.empty() ? "" : ", ") + name;
    Log::Error("there is no trial \"" + missing + "\"; there are " + names);
}

}

void AddMainScene(Runtime& runtime) { AddScene(runtime, "views/main"); }

// What several of them share lies in a folder below.
std::vector<std::string> TrialNames() {
    std::vector<std::string> names;
    for (const std::string& address : Content::Current().Addresses<Template>()) {
        if (!address.starts_with(TRIALS)) continue;
        const std::string name = address.substr(TRIALS.size());
        if (name.find('/') == std::string::npos) names.push_back(name);
    }
    return names;
}
void AddTrialScene(Runtime& runtime, const std::string& name) {
    AddScene(runtime, std::string(TRIALS) + name);
}

App::App() {
    Application::Current();
    if (Application::HasArgument("-replay-validator")) {
        AddValidatorScene(runtime);
        return;
    }
    window = Window::Open({});
    runtime.Service<Painter>();
    LocalData::Load();
    runtime.Service<Painter>().SetBlur(LocalData::Instance().settings.video.useBlur);
    const std::string trial = Application::ArgumentAfter("-trial");
    if (!Application::HasArgument("-trial")) {
        AddMainScene(runtime);
        DeveloperTools::AddWhenAsked();
    } else if (std::ranges::count(TrialNames(), trial) > 0) {
        AddTrialScene(runtime, trial);
    } else {
        TellTrials(trial);
        Application::Current().Quit();
    }
}

void App::Run() {
    FrameTimer timer;
    timer.targetFrameRate = std::max(60, ScreenUtils::GetMaxRefreshRate());
    while (!Application::Current().HasQuit()) runtime.RunFrame(timer.Next());
    HttpCall::FinishAll(0.5);
}

}
