/*
 * Runs particle systems frame by frame and checks how many particles live and where they are. The
 * fixture's Add makes a system that emits nothing by itself and has a fixed seed; each test then
 * sets what it needs and starts it with Play or Emit. Time passes only in Run, so counts and
 * bounds can be worked out from rate, lifetime and speed.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/object/Runtime.h"
#include "engine/renderers/ParticleSystem.h"

namespace Brastel {

class ParticleTest : public testing::Test {
protected:
    Runtime runtime;
    Scene& scene = runtime.AddScene("test");

    ParticleSystem* Add(Object& parent) {
        auto* system = Object::Make(parent)->Add<ParticleSystem>();
        // A system plays by itself once it is shown, so it is stopped and emptied before the
        // settings change.
        system->StopAndClear();
        system->seed = 5;
        system->rate = 0;
        system->speed = {0, 0};
        return system;
    }
    ParticleSystem* Add() { return Add(scene.Root()); }
    // Without a number of frames it runs 60 a second and at least one, so Run(0.45) makes 27
    // frames.
    void Run(double seconds, int frames = 0) {
        if (frames == 0) frames = std::max(int(seconds * 60), 1);
        for (int n = 0; n < frames; ++n) runtime.RunFrame(seconds / frames);
    }
};

TEST_F(ParticleTest, CyclesBurstsAndRates) {
    auto* system = Add();
    system->bursts = {{0, 3}};
    system->rate = 10;
    system->SetDuration(1);
    system->lifetime = {10, 10};
    system->delay = 0.5f;
    system->Play();
    Run(0.45);
    EXPECT_EQ(system->Count(), 0);
    Run(0.15);
    EXPECT_GE(system->Count(), 3);
    Run(1);  // into the second cycle
    // 1.6 seconds have passed, 0.5 of them as delay. In the other 1.1 came a burst of 3, the 10 of
    // the first cycle, the second burst of 3, and 1 from the new cycle: 17. With a lifetime of 10
    // none has died.
    EXPECT_NEAR(system->Count(), 3 + 10 + 3 + 1, 1);

    system->SetDuration(7);  // refused while it plays
    EXPECT_EQ(system->Duration(), 1);
    system->StopEmitting();
    EXPECT_FALSE(system->IsPlaying());
    int alive = system->Count();
    Run(1);
    // The particles live for 10 seconds, so stopping the emission takes none away.
    EXPECT_EQ(system->Count(), alive);
    system->StopAndClear();
    EXPECT_EQ(system->Count(), 0);

    // Without repetition it is over when the last particle is.
    system->loop = false;
    system->delay = 0;
    system->lifetime = {0.5f, 0.5f};
    system->Play();
    Run(1.2);
    // The cycle ended after 1 second, but particles from its end live until about 1.5. At 1.7 the
    // last is gone.
    EXPECT_FALSE(system->IsEmitting());
    EXPECT_TRUE(system->IsPlaying());
    Run(0.5);
    EXPECT_FALSE(system->IsPlaying());
    EXPECT_EQ(system->Count(), 0);
}

TEST_F(ParticleTest, ARateBeyondAllBoundsIsBounded) {
    auto* system = Add();
    for (float rate : {1e10f, std::numeric_limits<float>::infinity()}) {
        system->rate = rate;
        system->Play();
        Run(0.1);
        EXPECT_EQ(system->Count(), system->cap);
    }
    // The wish added to the number already alive would exceed an int.
    system->Emit(std::numeric_limits<int>::max());
    EXPECT_EQ(system->Count(), system->cap);
    system->StopAndClear();
    system->rate = std::numeric_limits<float>::quiet_NaN();
    system->Play();
    Run(0.1);
    // The frames without a usable rate must leave nothing behind in the system: half a second at
    // 60 still gives 30.
    system->rate = 60;
    Run(0.5);
    EXPECT_NEAR(system->Count(), 30, 1);
}

TEST_F(ParticleTest, CapsAndSystemsBelow) {
    auto* system = Add();
    auto* below = Add(system->GetObject());
    system->cap = 20;
    // Emit works on a system that doesn't play and doesn't start it. The cap lets 20 of the 50
    // through.
    system->Emit(50);
    EXPECT_EQ(system->Count(), 20);
    EXPECT_FALSE(system->IsPlaying());
    system->Play(false);
    EXPECT_FALSE(below->IsPlaying());
    system->Play();
    EXPECT_TRUE(below->IsPlaying());
    below->Emit(3);
    // Clearing reaches the system below as well but leaves it playing.
    system->Clear();
    EXPECT_EQ(below->Count(), 0);
    EXPECT_TRUE(below->IsPlaying());
    system->GetObject().SetActive(false);
    system->GetObject().SetActive(true);
    EXPECT_TRUE(below->IsPlaying());  // by itself, whenever it is shown
}

TEST_F(ParticleTest, TheFrameRateChangesNothing) {
    Bounds seen[2];
    for (int run = 0; run < 2; ++run) {
        auto* system = Add();
        system->rate = 60;
        system->speed = {1, 4};
        system->gravity = 1;
        system->size = {0.1f, 2};
        system->speedDamping = 0.1f;
        system->speedLimit = 2;
        system->spin = 90;
        system->Play();
        // Two seconds as 288 frames or as 120, which is 144 or 60 a second. The seed is the same,
        // so a difference can only come from the length of the steps.
        Run(2, run ? 288 : 120);
        seen[run] = system->WorldBounds();
    }
    EXPECT_NEAR(seen[0].min.y, seen[1].min.y, 0.02f);
    EXPECT_NEAR(seen[0].max.x, seen[1].max.x, 0.02f);
    // Makes sure that gravity really moved them; bounds that stayed at the start would agree as
    // well.
    EXPECT_LT(seen[0].min.y, -2);
    // Stands still with the time of the game.
    runtime.clock.SetTimeScale(0);
    auto* system = Add();
    system->rate = 60;
    system->Play();
    Run(1);
    EXPECT_EQ(system->Count(), 0);
}

TEST_F(ParticleTest, WorldSpaceLeavesThemBehind) {
    for (bool worldSpace : {false, true}) {
        auto* system = Add();
        system->worldSpace = worldSpace;
        system->formScale = {0, 0};
        system->Play();
        system->Emit(1);
        // Moved after the emission: in world space the particle stays at 0, otherwise it follows
        // to 100. The form has no extent, so it starts exactly at the object.
        system->GetObject().SetPosition(Vector2(100, 0));
        Run(0.1);
        EXPECT_NEAR(system->WorldBounds().Center().x, worldSpace ? 0 : 100, 0.01f);
    }
}

TEST_F(ParticleTest, FormsAndSpeeds) {
    auto* system = Add();
    system->form = EmitterForm::EDGE;
    system->formScale = {10, 1};
    // Without a size the bounds are those of the centres. At speed 5 for 1 second they all stand
    // at a height of 5, spread along the 10 units of the edge.
    system->size = {0, 0};
    system->speed = {5, 5};
    system->Emit(200);
    Run(1);
    EXPECT_NEAR(system->WorldBounds().min.y, 5, 0.01f);
    EXPECT_NEAR(system->WorldBounds().max.y, 5, 0.01f);
    EXPECT_NEAR(system->WorldBounds().Size().x, 10, 0.5f);

    system->Clear();
    system->form = EmitterForm::CIRCLE;
    // A scale of 4 is the diameter, so the radius is 2. The arc of 90 degrees covers the quarter
    // to the upper right, where x isn't negative.
    system->formScale = {4, 4};
    system->formArc = 90;
    system->speed = {0, 0};
    system->Emit(500);
    EXPECT_GE(system->WorldBounds().min.x, -1e-4f);
    EXPECT_NEAR(system->WorldBounds().max.y, 2, 0.1f);
}

}
