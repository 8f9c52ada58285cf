#include "src/App.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/content/SpriteAtlas.h"
#include "engine/content/Template.h"
#include "engine/draw/Painter.h"
#include "engine/platform/Application.h"
#include "engine/platform/FrameTimer.h"
#include "engine/text/TextSprite.h"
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

}

void AddMainScene(Runtime& runtime) { AddScene(runtime, "views/main"); }
void AddTrialScene(Runtime& runtime, const std::string& name) { AddScene(runtime, "trials/" + name); }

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
    if (trial.empty()) {
        AddMainScene(runtime);
        DeveloperTools::AddWhenAsked();
    } else {
        AddTrialScene(runtime, trial);
    }
}

void App::Run() {
    FrameTimer timer;
    timer.targetFrameRate = std::max(60, ScreenUtils::GetMaxRefreshRate());
    while (!Application::Current().HasQuit()) runtime.RunFrame(timer.Next());
}

}
