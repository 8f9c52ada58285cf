// The tweens, and who plays them.
#include "engine/widgets/FadeGroup.h"
#include "src/client/animation/AutoAnim.h"
#include "src/client/animation/ColorAnims.h"
#include "src/client/animation/FreeMotions.h"
#include "src/client/animation/RectangleAnims.h"
#include "src/client/animation/TransformAnims.h"
#include "tests/client/ui/Animations.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

// One element inside a page, with a controller and two fades of 0.2 seconds: Open takes alpha from
// 0 to 1 and Close back. The page is there so that tests can hide the element through its parent.
class AnimationTest : public InterfaceFixture {
protected:
    AnimationTest() {
        page = AddElement({0, 0, 100, 100}, "page");
        element = AddElement(*page, {0, 0, 10, 10}, "element");
        controller = element->Add<AnimController>();
        fade = element->Add<FadeGroup>();
        for (std::string name : {"Open", "Close"}) {
            auto* alpha = AddAnimation(*element, name).Add<AlphaAnim>();
            alpha->target = fade;
            alpha->duration = 0.2f;
            // The defaults run from 0 to 1, so swapping them turns the fade around.
            if (name == "Close") std::swap(alpha->from, alpha->to);
        }
    }
    // Whether the element is shown is read when the callback runs, not when it is made, so the
    // notes reveal if hiding came before the report.
    std::function<void()> Note(std::string text) {
        return [this, text] { notes += text + (element->IsActive() ? " shown, " : " hidden, "); };
    }

    Object *page, *element;
    AnimController* controller;
    FadeGroup* fade;
    std::string notes;
};

TEST_F(AnimationTest, PlaysFromTheStartToTheEnd) {
    // Starts hidden, to show that playing activates the element and applies the starting value
    // within the call, before any frame.
    element->SetActive(false);
    controller->PlayAnimation("Open");
    EXPECT_TRUE(element->IsActive());
    EXPECT_EQ(fade->alpha, 0);
    Frame(0.05);
    // 0.05 of 0.2 seconds is a quarter of the way.
    EXPECT_NEAR(fade->alpha, 0.25f, 1e-3f);
    runtime.clock.SetTimeScale(0.5f);  // of the game, not of the interface
    Frame(0.05);
    // At the game's halved speed this would be 0.375; the full 0.05 seconds count.
    EXPECT_NEAR(fade->alpha, 0.5f, 1e-3f);
    Frame(100);  // the program was paused
    // An overlong frame stops at the end value and doesn't overshoot.
    EXPECT_EQ(fade->alpha, 1);
    Frame();
    EXPECT_FALSE(controller->IsPlaying());

    // With true the element is hidden at the end, and the callback comes after that: the note says
    // hidden.
    controller->PlayAnimation("Close", true, Note("closed"));
    Frame(0.3);
    Frame();
    EXPECT_EQ(notes, "closed hidden, ");
}

TEST_F(AnimationTest, WhatIsCutShortNeverReports) {
    controller->PlayAnimation("Close", true, Note("first"));
    Frame(0.1);
    // Takes over at once: alpha jumps from the middle of Close to the start of Open, and the first
    // callback is dropped.
    controller->PlayAnimation("Open", false, Note("second"));
    EXPECT_EQ(fade->alpha, 0);
    Frame(0.1);
    page->SetActive(false);  // ends where the animation would
    EXPECT_FALSE(controller->IsPlaying());
    EXPECT_EQ(fade->alpha, 1);
    EXPECT_TRUE(element->IsActive());
    // Under a hidden page nothing can run, so the end state is there immediately, including the
    // hiding, but still without a report.
    controller->PlayAnimation("Close", true, Note("third"));
    EXPECT_EQ(fade->alpha, 0);
    EXPECT_FALSE(element->IsActive());
    page->SetActive(true);
    // An unknown name changes nothing, not even the name of the last animation.
    controller->PlayAnimation("Nonsense", true, Note("fourth"));
    EXPECT_EQ(controller->LastAnimation(), "Close");
    controller->PlayAnimation("Open", false, Note("fifth"));
    // Ends the running Open as well. Only the values of Close are applied; the element stays
    // shown, because hiding belongs to playing.
    controller->SetAnimationFinalState("Close");
    // Long enough for any callback still waiting to come out.
    for (int n = 0; n < 3; ++n) Frame(1);
    EXPECT_EQ(fade->alpha, 0);
    EXPECT_TRUE(element->IsActive());
    EXPECT_EQ(notes, "");
}

// The callback of an empty group comes inside the call that plays it.
TEST_F(AnimationTest, OnePlayMayStartTheNext) {
    AddAnimation(*element, "Nothing");
    // The inner play begins before the outer call has returned, which must not clear it away on
    // its way out.
    controller->PlayAnimation(
        "Nothing", false, [this] { controller->PlayAnimation("Close", true, Note("closed")); });
    Frame(0.1);
    EXPECT_TRUE(controller->IsPlaying());
    // Stopping leaves alpha where it was, 0.1 of 0.2 seconds in, and drops the callback.
    controller->Stop();
    Frame(1);
    EXPECT_EQ(notes, "");
    EXPECT_NEAR(fade->alpha, 0.5f, 1e-3f);
}

TEST_F(AnimationTest, RepeatsWithoutHoldingUpTheFrame) {
    AddAnimation(*element, "Nothing");
    auto* automatic = element->Add<AutoAnim>();
    // Nothing takes no time and Nonsense names no group; repeating either until the frame's time
    // is used up would never end. Open then gets 0.1 seconds and is half done.
    for (const char* name : {"Nothing", "", "Nonsense", "Open"}) {
        automatic->SetAnimation(name);
        Frame(0.1);
    }
    EXPECT_NEAR(fade->alpha, 0.5f, 1e-3f);
    Frame(0.1);
    // The frame before completes the 0.2 seconds. This one begins the next round at 0 and carries
    // no time over.
    Frame(0.1);
    EXPECT_EQ(fade->alpha, 0);  // again from the start
    Frame(0.1);
    EXPECT_NEAR(fade->alpha, 0.5f, 1e-3f);
}

TEST_F(AnimationTest, KindsMoveTheirTargets) {
    Object* target = AddElement(*page, {30, 30, 10, 10}, "target");
    auto* area = Rectangle::Of(*target);
    Object& group = AddAnimation(*element, "Move");
    auto* across = group.Add<AnchoredPositionXAnim>();
    across->target = area;
    across->from = 10;
    across->to = 20;
    across->curve = Curve{{{0, 0, 0, 0}, {1, 2, 0, 0}}};  // goes beyond the end
    auto* size = group.Add<SizeAnim>();
    size->target = area;
    size->to = {40, 50};
    auto* noise = group.Add<PositionNoiseAnim>();
    noise->target = Object::Make(*target);
    noise->to = 5;
    auto* shown = group.Add<SetActiveAnim>();
    shown->target = Object::Make(*target);

    controller->SetAnimationFinalState("Move");
    // The curve ends at 2, so x is 10 + 2 * (20 - 10) = 30, while y keeps its 30.
    EXPECT_EQ(area->Position(), Vector2(30, 30));
    Frame();
    EXPECT_EQ(area->Size(), Vector2(40, 50));
    EXPECT_NE(noise->target->LocalPosition(), Vector3());
    EXPECT_TRUE(shown->target->IsActive());
    // Going back from the final state shows that each kind also restores its start: the noise
    // returns to the origin and the object is hidden again.
    controller->SetAnimationInitialState("Move");
    EXPECT_EQ(area->Position(), Vector2(10, 30));
    EXPECT_EQ(noise->target->LocalPosition(), Vector3());
    EXPECT_FALSE(shown->target->IsActive());
}

TEST_F(AnimationTest, FreeMotionsKeepTheirTimeLine) {
    auto* motion = element->Add<AnimatePosition>();
    motion->offset = {100, 0, 0};
    motion->curve.after = CurveEnd::SWING;
    motion->resetOnDisable = true;
    element->SetLocalPosition(Vector2(5, 0));
    Frame(0.5);  // its first frame
    Frame(0.25);
    // The first frame only starts the motion and its half second doesn't count: 5 + 0.25 * 100 =
    // 30.
    EXPECT_NEAR(element->LocalPosition().x, 30, 1e-3f);
    // Because of resetOnDisable the object returns to where the motion found it.
    element->SetActive(false);
    EXPECT_EQ(element->LocalPosition().x, 5);
    Frame(1);
    element->SetActive(true);
    Frame(0.25);
    // Half of the offset, 5 + 50. A motion that started over when shown again would be at 5 or 30
    // here.
    EXPECT_NEAR(element->LocalPosition().x, 55, 1e-3f);
}

}
