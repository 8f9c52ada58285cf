/*
 * Ribbons and particle systems below the object are gathered into lists once, and every switch
 * then walks these lists. StartTrail and StopTrail also start and end the routine that repeats
 * bursts for previews.
 */
#include "src/client/render/character/Trail.h"

#include "src/client/render/ParticleEffects.h"

namespace Brastel {

REGISTER_COMPONENT(Trail)

namespace {

template <class T>
std::vector<Ref<T>> FindBelow(const Object& object) {
    std::vector<T*> found;
    object.CollectInTree(found, true);
    return {found.begin(), found.end()};
}

}

void Trail::TakeParts() {
    trailRenderers = FindBelow<TrailRenderer>(*object);
    particleSystems = FindBelow<ParticleSystem>(*object);
}

void Trail::StartTrail() {
    emitting = true;
    for (const auto& ribbon : trailRenderers) ribbon->SetEmitting(true);
    for (const auto& particles : particleSystems) particles->Play(false);
    // The list is looked at here alone, so SetBurstPreview has to come before StartTrail for the
    // bursts to repeat.
    if (!burstParticleSystems.empty()) Run(RepeatBursts());
}

void Trail::StopTrail() {
    emitting = false;
    for (const auto& ribbon : trailRenderers) ribbon->SetEmitting(false);
    for (const auto& particles : particleSystems) particles->StopEmitting(false);
    StopRoutines();
}

void Trail::Clear() {
    for (const auto& ribbon : trailRenderers) ribbon->Clear();
    for (const auto& particles : particleSystems) particles->Clear(false);
}

void Trail::SetBurstPreview(bool enabled) {
    // A routine that already runs goes on with an empty list until StopTrail.
    if (!enabled) return burstParticleSystems.clear();
    std::vector<ParticlePreviewBursts*> marks;
    object->CollectInTree(marks, true);
    for (auto* mark : marks) burstParticleSystems.push_back(mark->Get<ParticleSystem>());
}

Routine Trail::RepeatBursts() {
    while (true) {
        // The wait comes first, so the first repeat is a second after the start.
        co_await Seconds(1);
        for (const auto& particles : burstParticleSystems) {
            if (particles && !particles->bursts.empty()) particles->Emit(particles->bursts.front().count);
        }
    }
}

}
