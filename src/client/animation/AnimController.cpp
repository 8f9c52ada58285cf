/*
 * Plays one animation group at a time, in a routine that ticks it every frame by the real time
 * that has passed. The groups are collected by object name at the first use. A new play or a jump
 * stops the running routine first. While isPlaying is set, OnDisable knows that a play was cut
 * short and puts the group into its end state.
 */
#include "src/client/animation/AnimController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(AnimController)

void AnimController::InitializeIfNecessary() {
    if (initialized) return;
    initialized = true;
    std::vector<AnimGroup*> groups;
    (animationContainer ? *animationContainer : *object).CollectInTree(groups, true);
    for (AnimGroup* group : groups) animations.Set(group->object->name, group);
}

const OrderedMap<std::string, Ref<AnimGroup>>& AnimController::Animations() {
    InitializeIfNecessary();
    return animations;
}

AnimGroup* AnimController::Find(const std::string& name) {
    AnimGroup* group = Animations().GetOr(name, nullptr).Get();
    if (!group) Log::Error("Animation " + name + " does not exist");
    return group;
}

void AnimController::PlayAnimation(const std::string& name, bool disable, std::function<void()> callback) {
    AnimGroup* group = Find(name);
    if (!group) return;
    Stop();
    lastAnimation = name;
    disableOnFinish = disable;
    if (object->Parent() && !object->Parent()->IsActiveInTree()) {
        group->Animate(1);
        if (disableOnFinish) object->SetActive(false);
        return;
    }
    isPlaying = true;
    object->SetActive(true);
    Run(Play(group, std::move(callback)));
}

Routine AnimController::Play(Ref<AnimGroup> group, std::function<void()> callback) {
    group->Begin();
    if (group->IsFinished()) group->Animate(1);  // no tween takes any time
    const Clock& clock = GetClock();
    // No time has passed at the first tick, so it shows the start state. With frames of 0.06 s, a
    // tween of 0.15 s then stands at 0.06, 0.12 and, cut to its duration, 0.15: progress 0.4, 0.8
    // and 1.
    double last = clock.realTime;
    while (group && !group->IsFinished()) {
        double dt = (clock.realTime - last) * (useTimeScale ? std::max(clock.timeScale, 0.0f) : 1);
        last = clock.realTime;
        group->Tick(float(dt));
        co_await NextFrame();
    }
    // Cleared before the object is hidden, or OnDisable would take this for a play cut short.
    isPlaying = false;
    if (disableOnFinish) object->SetActive(false);
    if (callback) callback();
}

void AnimController::Jump(const std::string& name, float progress) {
    AnimGroup* group = Find(name);
    if (!group) return;
    Stop();
    lastAnimation = name;
    group->Animate(progress);
    object->SetActive(true);
}

void AnimController::Stop() {
    isPlaying = false;
    StopRoutines();
}

void AnimController::OnDisable() {
    if (!isPlaying) return;
    Stop();
    if (AnimGroup* group = Find(lastAnimation)) group->Animate(1);
    // When only a parent was hidden, this hides the object itself too, so that it doesn't come
    // back with the parent.
    if (disableOnFinish) object->SetActive(false);
}

}
