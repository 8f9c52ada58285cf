// Emitters of object levels. They are for the eye only and no part of snapshots.
#include <algorithm>
#include <cmath>

#include "engine/renderers/ParticleSystem.h"
#include "src/shared/game/objects/ObjectSetup.h"
#include "src/shared/graphics/GameTextures.h"

namespace Brastel {

using enum RavuPrefabPropertyId;

namespace {

// What levels from strangers may ask for at most.
constexpr float SHORTEST_CYCLE = 0.05f, LONGEST_TIME = 3600, HIGHEST_RATE = 2000;

// NaN and the infinities give the lowest value. std::clamp alone would hand NaN through, because
// each comparison with it is false. Within(5000, 0, 2000) gives 2000, but an infinite rate gives
// 0, not 2000.
float Within(float value, float lowest, float highest) {
    return std::isfinite(value) ? std::clamp(value, lowest, highest) : lowest;
}

}

// Can run again for the same object, so each list is emptied before it is filled. An object
// without an emitter in its tree leaves at once: it is neither placed here nor put on the list
// that ResetParticleSystems walks.
void SetUpParticleSystem(const ObjectSetup& setup) {
    auto* particles = setup.root.GetInTree<ParticleSystem>(true);
    if (!particles) return;
    auto range = [&](RavuPrefabPropertyId from, RavuPrefabPropertyId to) {
        return Range{setup.Float(from), setup.Float(to)};
    };
    auto time = [&](RavuPrefabPropertyId id, float lowest) {
        return Within(setup.Float(id), lowest, LONGEST_TIME);
    };

    float duration = time(DURATION, SHORTEST_CYCLE);
    // Only a real change of duration throws away the living particles. The value compared is the
    // limited one: a level that asks for 0.01 gets 0.05 on the first call, and the second call
    // finds 0.05 and leaves the particles alone.
    if (particles->Duration() != duration) {
        particles->StopAndClear();
        particles->SetDuration(duration);
    }
    particles->delay = time(DELAY, 0);
    particles->loop = setup.Bool(LOOP);
    particles->lifetime = {time(LIFETIME_MIN, 0), time(LIFETIME_MAX, 0)};
    particles->worldSpace = setup.Int(SIMULATION_SPACE) != 0;
    particles->gravity = setup.Float(GRAVITY_MULTIPLIER);

    particles->rate = Within(setup.Float(RATE), 0, HIGHEST_RATE);
    particles->bursts.clear();
    // Limited from above here and from below by the next test, so zero or a negative number means
    // no burst at all.
    int32_t burst = std::min(setup.Int(BURST), ParticleSystem::LIMIT);
    if (burst >= 1) particles->bursts.push_back({0, burst});

    int32_t form = setup.Int(EMITTER_SHAPE);
    // Numbers other than 1 and 2 fall back to the circle.
    particles->form = form == 1   ? EmitterForm::EDGE
                      : form == 2 ? EmitterForm::RECTANGLE
                                  : EmitterForm::CIRCLE;
    particles->formScale = {setup.Float(EMITTER_WIDTH), setup.Float(EMITTER_HEIGHT)};
    particles->formArc = setup.Float(EMITTER_TOTAL_ANGLE);

    particles->size = range(SIZE_MIN, SIZE_MAXIMUM);
    // A range from 1 to 1 leaves the size as it is over the whole life.
    particles->sizeOverLife =
        setup.Bool(SIZE_OVER_LIFETIME) ? range(START_SIZE_MULTIPLIER, END_SIZE_MULTIPLIER) : Range{1, 1};
    // Reads the form that was set above, so it has to stay below it. Rectangles get no speed,
    // whatever the level says.
    particles->speed = particles->form == EmitterForm::RECTANGLE ? Range{0, 0} : range(SPEED_MIN, SPEED_MAX);
    particles->speedLimit = setup.Float(SPEED_LIMIT);
    particles->speedDamping = std::max(setup.Float(SPEED_DAMPEN), 0.0f);
    particles->angle = range(ROTATION_MIN, ROTATION_MAX);
    particles->spin = setup.Float(ROTATION_SPEED);

    particles->startColor = setup.Color(COLOR);
    particles->startColor2 = setup.Color(COLOR_2);
    // Emptied even if the option is off. Otherwise the colors of an earlier call would stay after
    // the option is switched off.
    particles->colorsOverLife.clear();
    particles->alphasOverLife.clear();
    if (setup.Bool(COLOR_OVER_LIFETIME)) {
        Color start = setup.Color(START_COLOR_MULTIPLIER), end = setup.Color(END_COLOR_MULTIPLIER);
        particles->colorsOverLife = {{0, start}, {1, end}};
        particles->alphasOverLife = {{0, start.a}, {1, end.a}};
    }
    particles->SetMaterial(
        GetParticleMaterial(setup.Text(PARTICLE_TEXTURE), setup.Enum<BlendMode>(BLENDING)));
    setup.PlaceVisual();

    std::vector<RavuObjectRef*>& known = setup.game.particleSystemObjects;
    // Added once, however often the object is set up, so that a reset plays each emitter once.
    if (std::ranges::find(known, &setup.object) == known.end()) known.push_back(&setup.object);
}

void Game::ResetParticleSystems() {
    for (RavuObjectRef* object : particleSystemObjects) {
        auto* particles = object->transform ? object->transform->GetInTree<ParticleSystem>(true) : nullptr;
        if (!particles) continue;
        // During a run only scripts start them. Those without an end go on when they are shown again.
        const bool plays = object->GetBoolProperty(AUTOPLAY, *levelData);
        // An emitter that doesn't loop is still played below if AUTOPLAY is set, but doesn't keep
        // the flag.
        particles->autoplay = plays && particles->loop;
        if (plays) {
            particles->Clear();
            particles->Play();
        } else {
            particles->StopAndClear();
        }
    }
}

}
