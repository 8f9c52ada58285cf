// Icons that pop out of a place and fly to a counter, while a note tells how many.
//
//     flyingIconAnimator->Animate(gain, counter->object->Position().XY(), 5, 0.5f, [] { ... });
#pragma once

#include "src/client/animation/AnimController.h"
#include "src/client/animation/TransformAnims.h"
#include "src/client/ui/popups/StepToast.h"

namespace Brastel {

// One of them. Its animations are "Show", "Move" and "Hide".
class FlyingIcon final : public Component {
public:
    RoutineHandle Animate(float circleRadius, Vector2 dest);
    bool IsPlaying() const { return animController->IsPlaying(); }

private:
    DESCRIBED_PRIVATELY(FlyingIcon)
    Routine Fly(float circleRadius, Vector2 dest);

    Ref<AnimController> animController;
    Ref<PositionAnim> showAnchoredPositionAnim, moveAnchoredPositionAnim;
    Ref<Object> iconTransform;
};
DESCRIBE(FlyingIcon, animController, showAnchoredPositionAnim, moveAnchoredPositionAnim, iconTransform)

class FlyingIconAnimator final : public Component {
public:
    static constexpr float SPAWN_RADIUS = 80;
    static constexpr float SPAWN_DELAY = 0.02f;  // seconds from icon to icon

    // `amountMultiplier` icons for each piece, but at least `minIconCount`. The callback runs when the first
    // one has arrived. The routine ends with the last.
    RoutineHandle Animate(
        int32_t amount, Vector2 dest, int32_t minIconCount, float amountMultiplier,
        std::function<void()> firstIconDoneCallback = nullptr);

    void OnDisable() override;

private:
    DESCRIBED_PRIVATELY(FlyingIconAnimator)
    Routine Burst(int32_t count, Vector2 dest, std::function<void()> firstIconDoneCallback);
    Routine WatchFirst(Ref<FlyingIcon> icon, std::function<void()> callback);
    void DestroyIcons();

    Ref<Object> iconGo;  // the design, hidden
    Ref<StepToast> stepToast;
    std::vector<Ref<Object>> icons;
};
DESCRIBE(FlyingIconAnimator, iconGo, stepToast)

}
