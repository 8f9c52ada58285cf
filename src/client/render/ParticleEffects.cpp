/*
 * Drives particle systems and sorting layers from components that work on their own. The emitters
 * read the game clock in Update and hand out particles by a rate or after a random delay; a
 * popcorn burst then runs on as a coroutine, while Update already counts towards the next one.
 * SetParticlesPlay is the shared switch for code that knows in each frame whether particles should
 * be there.
 */
#include "src/client/render/ParticleEffects.h"

#include "engine/base/Random.h"
#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"

namespace Brastel {

REGISTER_COMPONENT(ParticlesAnim)
REGISTER_COMPONENT(ParticleAlternator)
REGISTER_COMPONENT(ParticleEmitterFollowCamera)
REGISTER_COMPONENT(ParticlePopcornEmitter)
REGISTER_COMPONENT(ParticlePreviewBursts)
REGISTER_COMPONENT(SetSortingLayerOnEnable)

void SetParticlesPlay(ParticleSystem& particles, bool play) {
    // Callers may repeat the same wish in each frame: without this check, Play would be called
    // again and again on a running system.
    if (play == particles.IsPlaying()) return;
    if (play) {
        particles.Play();
    } else {
        particles.StopEmitting();
    }
}

void ParticlesAnim::Animate(float progress) {
    // Compared exactly, so at 0.99 the particles are still told to stop.
    if (particles) SetParticlesPlay(*particles, progress == 1);
}

void ParticleAlternator::Update() {
    // Also keeps the division by rate below away from zero.
    if (rate <= 0) return;
    if (!mainParticleSystem->IsEmitting()) {
        lastEmitTime = 0;
        currentCount = 0;
        return;
    }
    double now = GetClock().time;
    // At most one particle comes per frame, and time beyond the interval isn't carried over. With
    // a rate of 10 and frames of 0.06 s, one comes every 0.12 s.
    if (now - lastEmitTime <= 1 / rate) return;
    lastEmitTime = now;
    // With a cycle of 3 the count goes 0, 1, 2: two particles from the main system, then one from
    // the secondary, and it begins again at 0.
    if (currentCount < cycleParticleCount - 1) {
        mainParticleSystem->Emit(1);
        ++currentCount;
    } else {
        secondaryParticleSystem->Emit(1);
        currentCount = 0;
    }
}

void ParticleEmitterFollowCamera::LateUpdate() {
    auto* particles = Get<ParticleSystem>();
    if (particles && cameraRef)
        particles->formPlace = (cameraRef->object->Position() - object->Position()).XY();
}

void ParticlePopcornEmitter::OnStart() {
    lastBurstTime = GetClock().time;
    delay = Random::Float(delayBetweenBurstsMin, delayBetweenBurstsMax);
}

void ParticlePopcornEmitter::Update() {
    if (GetClock().time - lastBurstTime < delay) return;
    // Sets the time and draws a new delay before the burst begins, so the delay runs from start to
    // start and a long burst may overlap the next.
    OnStart();
    if (!bursts.empty()) Run(EmitBurst());
}

const ParticlePopcornEmitterBurst& ParticlePopcornEmitter::PickBurst() const {
    float sum = 0;
    for (const auto& burst : bursts) sum += burst.weight;
    float left = Random::Float(0, sum);
    for (const auto& burst : bursts) {
        // With weights 1 and 3, a draw of 2.5 isn't below 1; 1.5 is left, which is below 3, so the
        // second burst is taken.
        if (left < burst.weight) return burst;
        left -= burst.weight;
    }
    // Reached when rounding or a draw of the full sum leaves no match. The list must not be empty,
    // which Update checks.
    return bursts.front();
}

Routine ParticlePopcornEmitter::EmitBurst() {
    // Copied before the first wait, so the coroutine holds no reference into the list while it
    // sleeps.
    int32_t count = PickBurst().count;
    for (int32_t n = 0; n < count; ++n) {
        particleSystemRef->Emit(1);
        Audio::PlaySound(audioPreset, particleSystemRef->object);
        co_await Seconds(delayBetweenParticles);
    }
}

void SetSortingLayerOnEnable::OnEnable() {
    std::vector<Renderer*> renderers;
    object->CollectInTree(renderers, true);
    for (Renderer* renderer : renderers) {
        renderer->SetSortingLayer(sortingLayer);
        renderer->SetOrder(order);
    }
}

}
