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
#include "src/client/local/LocalData.h"
#include "src/client/ui/ScreenUtils.h"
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

}

void AddMainScene(Runtime& runtime) {
    Theme::Load(*Content::Current().Get<std::string>("theme"));
    LoadTextSprites();
    Content::Current().Get<Template>("views/main")->Instantiate(runtime.AddScene("main").Root());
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
    AddMainScene(runtime);
}

void App::Run() {
    FrameTimer timer;
    timer.targetFrameRate = ScreenUtils::GetMaxRefreshRate();
    while (!Application::Current().HasQuit()) runtime.RunFrame(timer.Next());
}

}
