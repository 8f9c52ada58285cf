// What lies behind the screens that show no game of their own.
#pragma once

#include <string_view>

#include "engine/renderers/SpriteRenderer.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class BackgroundController final : public Singleton<BackgroundController> {
public:
    void HideAll();
    void ShowMenu();
    // The colour counts for "custom"; an unknown theme shows nothing.
    void ShowGame(std::string_view theme, Color backgroundColor);
    void ShowEditor(Color backgroundColor);

private:
    DESCRIBED_PRIVATELY(BackgroundController)

    Ref<Object> mountainsBackgroundGo, halloweenBackgroundGo, christmasBackgroundGo;
    Ref<Object> customBackgroundGo, plainBackgroundGo;
    Ref<SpriteRenderer> customBackgroundSpriteRenderer, plainBackgroundSpriteRenderer;
};
DESCRIBE(
    BackgroundController, mountainsBackgroundGo, halloweenBackgroundGo, christmasBackgroundGo,
    customBackgroundGo, plainBackgroundGo, customBackgroundSpriteRenderer, plainBackgroundSpriteRenderer)

}
