// Small helpers that make particles livelier. None of them feeds back into the game.
#pragma once

#include <vector>

#include "engine/renderers/Camera.h"
#include "engine/renderers/ParticleSystem.h"
#include "src/client/animation/Anim.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

// Starts it unless it plays, or lets it run out.
void SetParticlesPlay(ParticleSystem& particles, bool play);

// A step of an animation: the particles play from its end on.
class ParticlesAnim final : public Anim {
public:
    void Animate(float progress) override;

private:
    DESCRIBED_PRIVATELY(ParticlesAnim)
    Ref<ParticleSystem> particles;  // optional
};
DESCRIBE_DERIVED(ParticlesAnim, Anim, particles)

// Emits from two systems in turn while the main one plays: every n-th particle is the secondary one's.
class ParticleAlternator final : public Component {
public:
    void Update() override;

private:
    DESCRIBED_PRIVATELY(ParticleAlternator)
    Ref<ParticleSystem> mainParticleSystem, secondaryParticleSystem;
    float rate = 10;  // particles a second
    int32_t cycleParticleCount = 2;

    double lastEmitTime = 0;
    int32_t currentCount = 0;
};
DESCRIBE(ParticleAlternator, mainParticleSystem, secondaryParticleSystem, rate, cycleParticleCount)

// Lets the particles of its own object be born around what a camera sees, wherever the object stands.
class ParticleEmitterFollowCamera final : public Component {
public:
    void OnEnable() override { LateUpdate(); }
    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(ParticleEmitterFollowCamera)
    Ref<Camera> cameraRef;
};
DESCRIBE(ParticleEmitterFollowCamera, cameraRef)

struct ParticlePopcornEmitterBurst {
    int32_t count = 1;
    float weight = 1;  // its chance, compared with the other bursts
};
DESCRIBE(ParticlePopcornEmitterBurst, count, weight)

// Lets particles pop one after another, at times that nobody can tell before.
class ParticlePopcornEmitter final : public Component {
public:
    void OnStart() override;
    void Update() override;

private:
    DESCRIBED_PRIVATELY(ParticlePopcornEmitter)
    const ParticlePopcornEmitterBurst& PickBurst() const;
    Routine EmitBurst();

    Ref<ParticleSystem> particleSystemRef;
    float delayBetweenBurstsMin = 1, delayBetweenBurstsMax = 2, delayBetweenParticles = 0.1f;  // seconds
    std::vector<ParticlePopcornEmitterBurst> bursts;
    std::shared_ptr<const AudioPreset> audioPreset;

    double lastBurstTime = 0;
    float delay = 0;
};
DESCRIBE(
    ParticlePopcornEmitter, particleSystemRef, delayBetweenBurstsMin, delayBetweenBurstsMax,
    delayBetweenParticles, bursts, audioPreset)

// Marks particles that previews of a trail show as bursts.
class ParticlePreviewBursts final : public Component {};
DESCRIBE(ParticlePreviewBursts)

// Puts all that its object shows on one layer of the picture.
class SetSortingLayerOnEnable final : public Component {
public:
    void OnEnable() override;

private:
    DESCRIBED_PRIVATELY(SetSortingLayerOnEnable)
    SortingLayer sortingLayer;
    int32_t order = 0;
};
DESCRIBE(SetSortingLayerOnEnable, sortingLayer, order)

}
