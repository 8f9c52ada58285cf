#include "src/client/animation/AutoAnim.h"

namespace Brastel {

REGISTER_COMPONENT(AutoAnim)

void AutoAnim::OnEnable() {
    if (!animController) animController = Get<AnimController>();
    Run(Loop());
}

void AutoAnim::SetAnimation(const std::string& name) {
    animationName = name;
    if (!IsActiveAndEnabled()) return;
    StopRoutines();
    Run(Loop());
}

Routine AutoAnim::Loop() {
    while (animController && !animationName.empty()) {
        animController->PlayAnimation(animationName);
        if (animController->LastAnimation() != animationName) co_return;  // there is none of that name
        // A play may end at once, or never begin.
        do {
            co_await NextFrame();
        } while (animController && animController->IsPlaying());
    }
}

}
