/*
 * Passes each call on to the tweens found on its object at the first use; ones added later are not
 * seen.
 */
#include "src/client/animation/AnimGroup.h"

#include <algorithm>

namespace Brastel {

REGISTER_COMPONENT(AnimGroup)

void AnimGroup::InitializeIfNecessary() {
    if (initialized) return;
    initialized = true;
    for (const auto& component : object->Components()) {
        if (auto* anim = dynamic_cast<Anim*>(component.get())) anims.push_back(anim);
    }
}

const std::vector<Ref<Anim>>& AnimGroup::Anims() {
    InitializeIfNecessary();
    return anims;
}

void AnimGroup::Begin() {
    for (const Ref<Anim>& anim : Anims()) {
        if (anim) anim->Begin();
    }
}

// After 0.1 s, tweens of 0.1 and 0.2 s stand at progress 1 and 0.5; the shorter then stays at its
// end.
void AnimGroup::Tick(float dt) {
    for (const Ref<Anim>& anim : Anims()) {
        if (anim) anim->Tick(dt);
    }
}

void AnimGroup::Animate(float progress) {
    for (const Ref<Anim>& anim : Anims()) {
        if (anim) anim->Animate(progress);
    }
}

// A tween that is gone counts as finished, and so does a group without tweens.
bool AnimGroup::IsFinished() {
    return std::ranges::all_of(Anims(), [](const Ref<Anim>& anim) { return !anim || anim->IsFinished(); });
}

}
