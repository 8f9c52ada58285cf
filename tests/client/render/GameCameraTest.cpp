// What scripts of levels ask of the camera.
#include <gtest/gtest.h>

#include <cmath>

#include "engine/draw/Display.h"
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
    // Runs one frame and gives how far the receiver is moved by the shake in it.
    const auto tremble = [&] {
        runtime.RunFrame(1 / 60.0);
        return receiver->Offset().way.Length();
    };
    // Strengths that are no finite numbers have to be ignored, as they would otherwise spread into
    // the place of the camera.
    for (float strength : {400.0f, NAN, INFINITY}) {
        camera->Shake(strength, 10, 0, 1e6f, 0.1f);
        for (int n = 0; n < 20; ++n) tremble();
        EXPECT_EQ(tremble() > 0, strength == 400) << strength;
        // The shake of 400 still moves the receiver after twenty frames, so the stillness that
        // follows comes from clearing. A NaN left in the offset would fail here too, since it
        // equals nothing.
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
    // Ten parts of 0.1 make one notch, which takes a tenth off the height. Were each event a whole
    // notch, about 0.35 of it would be left. The sideways part is still there and must not count.
    scroll.scroll = {1, 0.1f};
    for (int n = 0; n < 10; ++n) camera->free.OnScroll(scroll);
    EXPECT_NEAR(camera->camera->HalfHeight(), before * 0.9f, 0.01f);
}

TEST(GameCameraTest, APinchGoesOnFromWhereItIsWithANewFinger) {
    Display::SetSize({1280, 720});
    Runtime runtime;
    auto* camera = runtime.AddScene("game").Add()->Add<GameCamera>();
    camera->camera = camera->object->Add<Camera>();
    FreeCamera& free = camera->free;
    free.Start(true);
    const auto finger = [](int id, float x) { return PointerEvent{.pointer = id, .position = {x, 300}}; };
    free.OnPointerDown(finger(0, 600));
    free.OnPointerDown(finger(1, 700));
    // The fingers go from 100 to 200 apart, which sets the size that has to last.
    free.OnDrag(finger(1, 800));
    const float size = camera->camera->HalfHeight();
    free.OnPointerUp(finger(0, 600));
    // The finger returns to the same place, so the pinch has to start anew from a distance of 200.
    // Measured from the old 100, the drag without any movement would zoom a second time.
    free.OnPointerDown(finger(0, 600));
    free.OnDrag(finger(0, 600));
    EXPECT_NEAR(camera->camera->HalfHeight(), size, 0.01f);
}

}
