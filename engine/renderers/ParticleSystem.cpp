/*
 * Simulates particles in steps of 1/60 s and turns them into quads. Update collects frame time,
 * and for each whole step Step ages and moves what lives, drops what is over and lets RunCycle
 * bear new ones from bursts and rate. The time left in stepTime is added again when bounds,
 * colours, sizes and quads are worked out, so the picture moves on between steps. Play resets the
 * cycle and the random sequence but leaves living particles alone.
 */
#include "engine/renderers/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/base/FixedMath.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/Geometry.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/SmoothMotion.h"

namespace Brastel {

REGISTER_COMPONENT(ParticleSystem)

namespace {

constexpr float STEP = 1 / 60.0f;
constexpr float GRAVITY = 9.81f;
// After a long pause of the program no more than this is caught up with.
constexpr float MOST_OWED_TIME = 2;
// Triangles come in groups, so that a changing number of particles rarely changes their list.
constexpr size_t GROUP = 16;

template <class Key, class Value>
Value AlongKeys(const std::vector<Key>& keys, Value Key::* value, float at, Value none) {
    if (keys.empty()) return none;
    auto next = std::ranges::find_if(keys, [at](const Key& key) { return key.at >= at; });
    if (next == keys.begin()) return keys.front().*value;
    if (next == keys.end()) return keys.back().*value;
    const Key& last = *(next - 1);
    // The key before `next` lies strictly below `at`, so the divisor is above 0 even when two keys
    // share a place. With keys at 0.2 and 0.6, 0.3 gives a share of 0.25.
    float share = (at - last.at) / (next->at - last.at);
    return last.*value * (1 - share) + (*next).*value * share;
}

}

bool ParseField(std::string_view text, Range& range) {
    Vector2 ends;
    if (!ParseField(text, ends)) return false;
    range = {ends.x, ends.y};
    return true;
}

// --- Control ----------------------------------------------------------------------------------------------

template <class Call>
void ParticleSystem::ForBelow(bool withBelow, Call&& call) {
    if (!withBelow) return call(*this);
    std::vector<ParticleSystem*> systems;
    object->CollectInTree(systems, true);
    for (ParticleSystem* system : systems) call(*system);
}

void ParticleSystem::SetDuration(float seconds) {
    if (duration == seconds) return;
    if (playing) {
        Log::Warning("the duration of a particle system can't change while it plays");
        return;
    }
    duration = seconds;
}

void ParticleSystem::Play(bool withBelow) {
    ForBelow(withBelow, [](ParticleSystem& system) {
        system.playing = true;
        system.cycleOver = false;
        system.cycleTime = -system.delay;
        system.burstTime = 0;
        system.owed = 0;
        // A fixed seed always starts the same sequence, seed 3 at 7 for example.
        system.chance = uint32_t(system.seed ? system.seed : Random::AnyInt()) * 2 + 1;
        // Both matrices start at the present place; otherwise the first births in world space
        // would be spread from where the emitter was when it last ran.
        system.emitter = system.lastEmitter = SmoothMotion::DrawnMatrix(*system.object);
    });
}

void ParticleSystem::StopEmitting(bool withBelow) {
    ForBelow(withBelow, [](ParticleSystem& system) { system.playing = false; });
}

void ParticleSystem::StopAndClear(bool withBelow) {
    StopEmitting(withBelow);
    Clear(withBelow);
}

void ParticleSystem::Clear(bool withBelow) {
    ForBelow(withBelow, [](ParticleSystem& system) {
        system.particles.clear();
        system.MarkChanged();
    });
}

void ParticleSystem::Emit(int count) {
    // Update returns early while nothing plays or lives, so the matrix may be old. The share of 1
    // then puts births at the present place and leaves lastEmitter without effect.
    emitter = SmoothMotion::DrawnMatrix(*object);
    Bear(count, 1);
    MarkChanged();
}

void ParticleSystem::OnEnable() {
    if (autoplay) Play(false);
    Renderer::OnEnable();
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    playing = false;
    particles.clear();
}

// --- Time -------------------------------------------------------------------------------------------------

void ParticleSystem::Update() {
    if (!playing && particles.empty()) return;
    stepTime = std::min(stepTime + GetClock().deltaTime, MOST_OWED_TIME);
    lastEmitter = emitter;
    emitter = SmoothMotion::DrawnMatrix(*object);
    // A frame of 0.04 s takes two steps, at shares 0.5 and 1, and leaves about 0.0067 s for the
    // next frame.
    int steps = int(stepTime / STEP);
    for (int n = 1; n <= steps; ++n) Step(float(n) / float(steps));
    stepTime -= float(steps) * STEP;
    MarkChanged();
}

void ParticleSystem::Step(float frameShare) {
    float shrink = std::clamp(speedDamping, 0.0f, 1.0f);
    Vector2 pull = Vector2(0, -GRAVITY * gravity * STEP);
    if (!worldSpace && gravity != 0) {
        // Down in the world, seen from the object.
        pull = emitter.Inverse().Direction(Vector3(pull)).XY();
    }
    for (Particle& particle : particles) {
        particle.age += STEP;
        particle.velocity += pull;
        float speedNow = particle.velocity.Length();
        if (shrink > 0 && speedNow > speedLimit) {
            // Takes away a share of the excess and keeps the direction: at speed 10, limit 4 and
            // damping 0.5 the speed becomes 7.
            particle.velocity *= (speedNow - (speedNow - speedLimit) * shrink) / speedNow;
        }
        particle.place += particle.velocity * STEP;
        particle.angle += spin * STEP;
    }
    // The dead go before RunCycle, so they free room under the cap, and newborn ones stay at age 0
    // until the next step.
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    if (!playing) return;
    if (!cycleOver) RunCycle(frameShare);
    // After the last cycle the system still counts as playing until its last particle is gone.
    if (cycleOver && particles.empty()) playing = false;
}

void ParticleSystem::RunCycle(float frameShare) {
    cycleTime += STEP;
    if (cycleTime <= 0) return;
    // Beyond the limit a float would stop counting down.
    owed = std::min(owed + std::max(0.0f, rate * rateMultiplier) * STEP, float(LIMIT));
    for (const ParticleBurst& burst : bursts) {
        // The window includes its start and excludes its end, so a burst comes once a cycle, and
        // one at time 0 comes in the first step after the delay. Bursts at or after the duration
        // don't come, but a duration of 0 still lets those at 0 through.
        if (burst.time >= burstTime && burst.time < cycleTime && burst.time < std::max(duration, STEP)) {
            Bear(burst.count, frameShare);
        }
    }
    burstTime = cycleTime;
    // At a rate of 10 a step adds 1/6, so about every sixth step bears one. What is due is taken
    // off even if the cap prevents the birth, so no backlog bursts out later.
    const auto due = int(owed);
    Bear(due, frameShare);
    owed -= float(due);
    if (cycleTime < duration) return;
    burstTime = 0;
    if (loop) {
        // The overshoot is carried over: with a duration of 1, a cycleTime of 1.01 goes on at
        // 0.01. As burstTime is back at 0, the next step still covers bursts in that first bit.
        // Cycles no longer than a step restart at every step.
        cycleTime = duration > STEP ? cycleTime - duration : 0;
    } else {
        cycleOver = true;
    }
}

float ParticleSystem::Chance() {
    // A linear congruential generator that relies on unsigned wrap-around. Its low bits repeat
    // soon, so the high ones are mixed into them. The 24 bits kept fit a float exactly, and both 0
    // and 1 can come out.
    chance = chance * 1664525u + 1013904223u;
    uint32_t mixed = (chance ^ chance >> 16) * 0x45D9F3Bu;
    return float((mixed ^ mixed >> 16) >> 8) / 16777215.0f;
}

float ParticleSystem::Between(Range range) { return range.from + (range.to - range.from) * Chance(); }

void ParticleSystem::Bear(int count, float frameShare) {
    for (int n = std::min({count, cap, LIMIT}); n > 0; --n) BearOne(frameShare);
}

void ParticleSystem::BearOne(float frameShare) {
    // The draws come in the same order for every form, so that a change of settings keeps the rest.
    float first = Chance(), second = Chance();
    Particle particle{};
    Vector2 way{0, 1};
    switch (form) {
        case EmitterForm::CIRCLE: {
            float turn = first * formArc * FixedMath::DEGREES_TO_RADIANS;
            // The root spreads births evenly over the disc: a quarter of them fall within half the
            // radius, which holds a quarter of the area.
            way = {std::cos(turn), std::sin(turn)};
            particle.place = way * (std::sqrt(second) * 0.5f);
            break;
        }
        case EmitterForm::EDGE:
            particle.place = {first - 0.5f, 0};
            break;
        case EmitterForm::RECTANGLE:
            particle.place = {first - 0.5f, second - 0.5f};
            break;
    }
    particle.place = formPlace + particle.place * formScale;
    particle.lifetime = Between(lifetime);
    particle.velocity = way * Between(speed);
    particle.size = Between(size);
    particle.angle = Between(angle);
    particle.color = Lerp(startColor, startColor2, Chance());
    // Checked only after all the draws, so a full system uses up as many as one with room. A
    // lifetime that isn't above 0 is refused because ages are divided by it.
    if (int(particles.size()) >= std::min(cap, LIMIT) || !(particle.lifetime > 0)) return;

    if (worldSpace) {
        // Where the emitter was at that moment of the frame.
        Vector2 now = emitter.Point(particle.place), then = lastEmitter.Point(particle.place);
        particle.place = then + (now - then) * frameShare;
        particle.velocity = emitter.Direction(particle.velocity);
        // The root of the area scale: axes of length 2 and 8 at right angles make a particle 4
        // times as large.
        particle.size *= std::sqrt(std::abs(Cross(emitter.xAxis.XY(), emitter.yAxis.XY())));
        particle.angle += std::atan2(emitter.xAxis.y, emitter.xAxis.x) * FixedMath::RADIANS_TO_DEGREES;
    }
    particles.push_back(particle);
}

// --- Look -------------------------------------------------------------------------------------------------

Color ParticleSystem::ColorOf(const Particle& particle) const {
    // Time not yet stepped can carry a particle past its end before a step removes it, hence the
    // upper bound of 1.
    float at = std::min((particle.age + stepTime) / particle.lifetime, 1.0f);
    Color over = AlongKeys(colorsOverLife, &ColorKey::color, at, Color::White());
    return particle.color * over.WithAlpha(AlongKeys(alphasOverLife, &AlphaKey::alpha, at, 1.0f));
}

float ParticleSystem::SizeOf(const Particle& particle) const {
    float at = std::min((particle.age + stepTime) / particle.lifetime, 1.0f);
    return particle.size * (sizeOverLife.from + (sizeOverLife.to - sizeOverLife.from) * at);
}

Bounds ParticleSystem::LocalBounds() const {
    Bounds bounds;
    for (const Particle& particle : particles) {
        // Half the diagonal, however it is turned.
        float half = std::abs(SizeOf(particle)) * 0.70710678f;
        Vector2 place = particle.place + particle.velocity * stepTime;
        bounds.Add(Vector3(place - Vector2(half, half)));
        bounds.Add(Vector3(place + Vector2(half, half)));
    }
    return bounds;
}

void ParticleSystem::Build(Geometry& geometry) const {
    geometry.SetPaint(MakePaint(texture.get()));
    for (const Particle& particle : particles) {
        // Between the steps particles go straight on.
        Vector2 place = particle.place + particle.velocity * stepTime;
        float turn = (particle.angle + spin * stepTime) * FixedMath::DEGREES_TO_RADIANS;
        float half = SizeOf(particle) * 0.5f;
        // Half the quad's width along its turned side; y is the same vector a quarter turn
        // further.
        Vector2 x = turn == 0 ? Vector2(half, 0) : Vector2(std::cos(turn), std::sin(turn)) * half,
                y{-x.y, x.x};
        geometry.AddQuad(
            {place - x - y, place + x - y, place + x + y, place - x + y}, {0, 0, 1, 1}, ColorOf(particle));
    }
    // Fills up with empty quads: 17 particles make 32 quads, and none make none.
    for (size_t n = particles.size(); n % GROUP; ++n) geometry.AddQuad(Rect{});
}

}
