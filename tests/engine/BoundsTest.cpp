// What drawing knows without a display: bounds, places on the screen, lines.
#include <gtest/gtest.h>

#include <cmath>

#include "engine/draw/BatchPlan.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/Camera.h"
#include "engine/renderers/CameraShake.h"
#include "engine/renderers/LineRenderer.h"
#include "engine/renderers/MeshRenderer.h"
#include "engine/renderers/SpriteRenderer.h"

namespace Brastel {

class BoundsTest : public testing::Test {
protected:
    // Declared before the scene, which is made by it and refers into it.
    Runtime runtime;
    Scene& scene = runtime.AddScene("test");
};

TEST_F(BoundsTest, RenderersKnowTheirBoundsInTheWorld) {
    // 200 × 100 pixels make 2 × 1 units, as the outline below shows. With the pivot at its corner,
    // the sprite reaches from (0, 0) to (2, 1).
    auto sprite = std::make_shared<Sprite>(*Sprite::Whole(std::make_shared<Texture>(200, 100)));
    sprite->pivot = {0, 0};
    Object* object = scene.Add();
    // Bounds are asked for while the object is inactive, and must be right all the same.
    object->SetActive(false);
    auto* renderer = object->Add<SpriteRenderer>();
    EXPECT_TRUE(renderer->WorldBounds().empty);
    renderer->SetSprite(sprite);
    object->SetPosition(Vector3(10, 0, 3));
    object->SetAngle(90);
    object->SetLocalScale(Vector2(2, 1));
    // The scale makes 4 × 1 of it, the quarter turn lays that over x from -1 to 0 and y from 0 to
    // 4, and the position moves x to 9 to 10.
    Bounds bounds = renderer->WorldBounds();
    EXPECT_NEAR(bounds.min.x, 9, 1e-4f);
    EXPECT_NEAR(bounds.max.x, 10, 1e-4f);
    EXPECT_NEAR(bounds.max.y, 4, 1e-4f);
    EXPECT_EQ(bounds.min.z, 3);
    // Flipping mirrors around the pivot, so the long side now runs from -4 to 0.
    renderer->SetFlip(true, false);
    EXPECT_NEAR(renderer->WorldBounds().min.y, -4, 1e-4f);
    // The sprite's own outline stays as it was; scale and flip belong to the renderer and its
    // object.
    EXPECT_EQ(sprite->Outlines()[0][2], Vector2(2, 1));

    auto* mesh = scene.Add()->Add<MeshRenderer>();
    mesh->GetOrMakeMesh().Set(
        std::vector<Vector3>{{0, 0}, {1, 0}, {0, 5}}, {}, {}, std::vector<int32_t>{0, 1, 2});
    EXPECT_EQ(mesh->WorldBounds().max, Vector3(1, 5, 0));
    // A copy has a mesh of its own.
    auto* copy = mesh->GetObject().Clone(scene.Root())->Get<MeshRenderer>();
    copy->GetMesh()->Clear();
    EXPECT_TRUE(copy->WorldBounds().empty);
    EXPECT_FALSE(mesh->WorldBounds().empty);

    auto* line = scene.Add()->Add<LineRenderer>();
    line->SetWidth(2);
    line->SetPoints(std::vector<Vector2>{{0, 0}, {10, 0}});
    // Half the width of 2 is added on each side, beyond the ends too.
    EXPECT_EQ(line->WorldBounds().min, Vector3(-1, -1, 0));
    runtime.RunFrame(0.1);
}

TEST_F(BoundsTest, CamerasConvertPlacesAtOnceAndNeverFail) {
    auto* camera = scene.Add()->Add<Camera>();
    // 36 units on 720 pixels are 20 pixels for each unit, so the view is 64 units wide.
    camera->SetHalfHeight(18);
    EXPECT_FLOAT_EQ(camera->Aspect(), 1280 / 720.0f);
    camera->GetObject().SetPosition(Vector3(100, 50, 0));
    // The top of the screen, in the middle: y grows upwards, and 50 + 18 is 68.
    EXPECT_EQ(camera->ScreenToWorld({640, 720}), Vector2(100, 68));
    EXPECT_EQ(camera->WorldToScreen({100 - 32, 50}), Vector2(0, 360));
    EXPECT_EQ(camera->WorldToViewport({100, 50}), Vector2(0.5f, 0.5f));
    // The right half of the screen has its middle at three quarters of 1280, which is 960.
    camera->viewport = {0.5f, 0, 0.5f, 1};
    EXPECT_EQ(camera->WorldToScreen({100, 50}), Vector2(960, 360));
    // Sizes that a division or a product would turn into infinity or NaN must still give finite
    // places, both ways.
    for (float size : {0.0f, -5.0f, NAN, INFINITY}) {
        camera->SetHalfHeight(size);
        EXPECT_TRUE(camera->ScreenToWorld({3, 4}).IsFinite()) << size;
        EXPECT_TRUE(camera->WorldToScreen({3, 4}).IsFinite()) << size;
    }
    runtime.RunFrame(0.1);
}

TEST_F(BoundsTest, LinesLoseThePointsThatSayNothing) {
    auto* line = scene.Add()->Add<LineRenderer>();
    std::vector<Vector2> points;
    // Flat up to x = 50, then rising by 1 for each unit. Of the 101 points, just the two ends and
    // the bend at (50, 0) matter.
    for (int n = 0; n <= 100; ++n) points.push_back({float(n), n <= 50 ? 0.0f : float(n - 50)});
    line->SetPoints(points);
    line->Simplify(0.01f);
    ASSERT_EQ(line->Points().size(), 3u);
    EXPECT_EQ(line->Points()[1], Vector2(50, 0));
}

TEST_F(BoundsTest, ShakesFadeWhenTheyAreStopped) {
    auto* receiver = scene.Add()->Add<ShakeReceiver>();
    // Gives the longest offset within so many frames. A shake swings through small offsets too, so
    // a single frame would prove little.
    auto strongest = [&](int frames) {
        float most = 0;
        for (int n = 0; n < frames; ++n) {
            runtime.RunFrame(1 / 60.0);
            most = std::max(most, receiver->Offset().way.Length());
        }
        return most;
    };
    ShakeSettings settings{.strength = 2, .roughness = 20, .fadeIn = 0, .sustained = true};
    ShakeHandle handle = StartShake(settings);
    EXPECT_GT(strongest(60), 0.5f);
    handle.Stop(0.5f);
    // Ten frames are a sixth of a second, well within the fade of half a second, so the shake must
    // still be felt.
    EXPECT_GT(strongest(10), 0);
    EXPECT_FALSE(handle.HasEnded());
    // Forty frames since the stop are two thirds of a second, more than the fade takes.
    strongest(30);
    EXPECT_TRUE(handle.HasEnded());
    EXPECT_EQ(strongest(10), 0);
    // Stopping a shake that has already ended must do no harm.
    handle.Stop();

    // One that isn't sustained ends by itself: 20 frames are 0.33 seconds, the fade takes 0.2.
    settings.sustained = false;
    settings.fadeOut = 0.2f;
    handle = StartShake(settings);
    strongest(20);
    EXPECT_TRUE(handle.HasEnded());
}

TEST(BatchPlanTest, OverlappingThingsKeepTheirOrder) {
    BatchPlan plan;
    plan.Begin({0, 0, 64, 36});
    BatchState normal{1, 0, 0}, other{1, 2, 0};
    // In each of ten places one thing of the other kind lies between two normal ones.
    std::vector<uint32_t> source, indices;
    for (uint32_t place = 0; place < 10; ++place) {
        for (BatchState state : {normal, other, normal}) {
            // Places are 6 apart and things 2 wide, so things of different places don't overlap,
            // while the three of one place lie on each other.
            Vector2 corner{float(place) * 6, 3};
            plan.Add(state, corner, corner + Vector2(2, 2), uint32_t(source.size()), 1);
            // Each thing has one index, equal to its own number, so the finished indices tell
            // which thing went where.
            source.push_back(uint32_t(source.size()));
        }
    }
    plan.Finish(source, indices);
    // Things that don't overlap may change their order, so the ten lowest share a batch, then the
    // ten in the middle, then the ten on top. The indices become 0, 3 … 27, then 1, 4 … 28, then
    // 2, 5 … 29.
    ASSERT_EQ(plan.Batches().size(), 3u);
    EXPECT_EQ(plan.Batches()[1].state, other);
    EXPECT_EQ(indices[0], 0u);
    EXPECT_EQ(indices[9], 27u);
    EXPECT_EQ(indices[10], 1u);
    EXPECT_EQ(indices[29], 29u);
}

}
