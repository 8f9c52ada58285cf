/*
 * Sends a burst of cloned icons to a destination while a note shows the amount. Burst spawns them
 * at short intervals, and each runs its own Fly routine through its three animations. The last
 * animation deactivates the icon; once none is active, Burst destroys the clones. Disabling the
 * component destroys them early.
 */
#include "src/client/ui/rewards/FlyingIcon.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/Random.h"

namespace Brastel {

REGISTER_COMPONENT(FlyingIcon)
REGISTER_COMPONENT(FlyingIconAnimator)

namespace {

Vector3 AnyPointOfDisc(float radius) {
    const float angle = Random::Float(0, 2 * std::numbers::pi_v<float>);
    // The root spreads the points evenly over the area; a plain random distance would crowd them
    // in the middle. A draw of 0.25 gives half the radius.
    const float distance = radius * std::sqrt(Random::Float(0, 1));
    return {distance * std::cos(angle), distance * std::sin(angle), 0};
}

// The arguments are held by value because the routine outlives the call. The wait also ends when
// the controller is gone.
Routine PlayToEnd(Ref<AnimController> controller, std::string name, bool disableOnFinish = false) {
    controller->PlayAnimation(name, disableOnFinish);
    while (controller && controller->IsPlaying()) co_await NextFrame();
}

}

RoutineHandle FlyingIcon::Animate(float circleRadius, Vector2 dest) { return Run(Fly(circleRadius, dest)); }

Routine FlyingIcon::Fly(float circleRadius, Vector2 dest) {
    const float scale = Random::Float(0.9f, 1.1f);
    iconTransform->SetLocalScale(Vector3{scale, scale, scale});

    showAnchoredPositionAnim->from = object->Position();
    showAnchoredPositionAnim->to = object->Position() + AnyPointOfDisc(circleRadius);
    Routine show = PlayToEnd(animController, "Show");
    co_await std::move(show);

    // Read only after "Show" has ended, so the flight starts from the random point and not from
    // the place of origin.
    moveAnchoredPositionAnim->from = object->Position();
    moveAnchoredPositionAnim->to = {dest.x, dest.y, 0};
    Routine move = PlayToEnd(animController, "Move");
    co_await std::move(move);

    // Disabling the icon at the end is what lets Burst finish.
    Routine hide = PlayToEnd(animController, "Hide", true);
    co_await std::move(hide);
}

RoutineHandle FlyingIconAnimator::Animate(
    int32_t amount, Vector2 dest, int32_t minIconCount, float amountMultiplier,
    std::function<void()> firstIconDoneCallback) {
    stepToast->Show("+" + std::to_string(amount));
    // With a multiplier of 0.5 and a minimum of 5, an amount of 30 gives 15 icons and an amount of
    // 4 gives 5. Fractions are cut off.
    const int32_t count = int32_t(std::max(amountMultiplier * float(amount), float(minIconCount)));
    return Run(Burst(count, dest, std::move(firstIconDoneCallback)));
}

Routine FlyingIconAnimator::Burst(int32_t count, Vector2 dest, std::function<void()> firstIconDoneCallback) {
    for (int32_t n = 0; n < count; ++n) {
        Object* icon = iconGo->Clone(*iconGo->Parent());
        icon->SetActive(true);
        icon->SetChildIndex(0);  // behind the earlier ones
        auto* flyingIcon = icon->Get<FlyingIcon>();
        flyingIcon->Animate(SPAWN_RADIUS, dest);
        icons.push_back(icon);
        if (n == 0 && firstIconDoneCallback) Run(WatchFirst(flyingIcon, firstIconDoneCallback));
        co_await RealSeconds(SPAWN_DELAY);
    }
    // The list is shared, so overlapping bursts wait for each other's icons before any are
    // destroyed.
    while (
        std::ranges::any_of(icons, [](const Ref<Object>& icon) { return icon && icon->IsActiveInTree(); })) {
        co_await NextFrame();
    }
    DestroyIcons();
}

// Between two of the icon's animations it plays none only within one frame, which routines of earlier icons
// don't see.
Routine FlyingIconAnimator::WatchFirst(Ref<FlyingIcon> icon, std::function<void()> callback) {
    while (icon && icon->IsPlaying()) co_await NextFrame();
    callback();
}

void FlyingIconAnimator::DestroyIcons() {
    for (const Ref<Object>& icon : icons) {
        // An icon may already be gone, which leaves its reference empty.
        if (icon) icon->Destroy();
    }
    icons.clear();
}

void FlyingIconAnimator::OnDisable() {
    DestroyIcons();
    // The note may have been destroyed before this component is disabled.
    if (stepToast) stepToast->Clear();
}

}
