// What scripts of levels ask of the camera.
#include <gtest/gtest.h>

#include <cmath>

#include "engine/object/Runtime.h"
#include "engine/renderers/CameraShake.h"
#include "src/client/render/GameCamera.h"
#include "src/shared/game/Game.h"

namespace Brastel {

TEST(GameCameraTest, NoShakeOutlivesItsLevel) {
    Runtime runtime;
    Scene& scene = runtime.AddScene("game");
    auto* camera = scene.Add()->Add<GameCamera>();
    auto* receiver = scene.Add()->Add<ShakeReceiver>();
    const auto tremble = [&] {
        runtime.RunFrame(1 / 60.0);
        return receiver->Offset().way.Length();
    };
    for (float strength : {400.0f, NAN, INFINITY}) {
        camera->Shake(strength, 10, 0, 1e6f, 0.1f);
        for (int n = 0; n < 20; ++n) tremble();
        EXPECT_EQ(tremble() > 0, strength == 400) << strength;
        camera->ClearShakes();
        EXPECT_EQ(tremble(), 0) << strength;
    }
}

// A notch of a wheel is one, also when a touchpad sends it in parts, and to the side there is none.
TEST(GameCameraTest, TouchpadsZoomAsGentlyAsWheels) {
    Runtime runtime;
    Scene& scene = runtime.AddScene("game");
    auto* camera = scene.Add()->Add<GameCamera>();
    camera->camera = scene.Add()->Add<Camera>();
    camera->free.Start(true);
    const float before = camera->camera->HalfHeight();
    PointerEvent scroll;
    scroll.scroll = {3, 0};
    camera->free.OnScroll(scroll);
    EXPECT_EQ(camera->camera->HalfHeight(), before);
    scroll.scroll = {1, 0.1f};
    for (int n = 0; n < 10; ++n) camera->free.OnScroll(scroll);
    EXPECT_NEAR(camera->camera->HalfHeight(), before * 0.9f, 0.01f);
}

}
