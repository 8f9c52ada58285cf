// Many short-lived pictures: sparks, dust, smoke, confetti.
//
// The fields may be changed at any time and hold for what comes after. Everything goes by scaled time in
// steps of its own, so the same seed gives the same picture at any frame rate. A Renderer's colour tints them
// all.
#pragma once

#include <vector>

#include "engine/renderers/Renderer.h"

namespace Brastel {

// A value that is drawn anew between two ends for each particle.
struct Range {
    float from = 0, to = 0;
};
bool ParseField(std::string_view text, Range& range);  // "2" or "1 3"

enum class EmitterForm : int32_t {
    CIRCLE,    // of diameter 1; particles fly away from the centre
    EDGE,      // of length 1 along x; they fly to its upper side
    RECTANGLE  // 1 × 1; they fly upwards
};
DESCRIBE_ENUM(EmitterForm, CIRCLE, EDGE, RECTANGLE)

struct ParticleBurst {
    float time = 0;  // in the cycle, in seconds
    int32_t count = 0;
};
DESCRIBE(ParticleBurst, time, count)

struct ColorKey {
    float at = 0;                  // share of the life
    Color color = Color::White();  // its alpha doesn't count
};
DESCRIBE(ColorKey, at, color)

struct AlphaKey {
    float at = 0;
    float alpha = 1;
};
DESCRIBE(AlphaKey, at, alpha)

class ParticleSystem final : public Renderer {
public:
    static constexpr int LIMIT = 10000;  // no system holds more at a time

    std::shared_ptr<Texture> texture;  // the picture of a particle; null: the material's

    // Emission
    float delay = 0;  // seconds from Play to the first cycle
    bool loop = true;
    bool autoplay = true;  // plays whenever the object is shown
    float rate = 10;       // a second
    float rateMultiplier = 1;
    std::vector<ParticleBurst> bursts;
    int32_t cap = 1000;
    int32_t seed = 0;  // 0: another one at each Play

    // Where particles are born
    EmitterForm form = EmitterForm::CIRCLE;
    Vector2 formPlace, formScale{1, 1};
    float formArc = 360;      // degrees, from the right, counter-clockwise
    bool worldSpace = false;  // born ones stay behind when the object moves

    // At birth
    Range lifetime{5, 5}, speed{5, 5}, size{1, 1}, angle;  // seconds, units a second, units, degrees
    Color startColor = Color::White(), startColor2 = Color::White();

    // In flight
    float gravity = 0;                     // share of 9.81 units/s²
    Range sizeOverLife{1, 1};              // factor at birth and at the end
    std::vector<ColorKey> colorsOverLife;  // empty: white; in the order of `at`
    std::vector<AlphaKey> alphasOverLife;  // empty: 1
    float speedLimit = 0;
    float speedDamping = 0;  // share of what exceeds the limit that goes in each 1/60 s; 0: no limit
    float spin = 0;          // degrees a second

    float Duration() const { return duration; }  // of a cycle
    void SetDuration(float seconds);             // only while stopped; else it stays, with a line in the log

    // With all systems below the object, or only this one.
    void Play(bool withBelow = true);          // from the start; what is alive lives on
    void StopEmitting(bool withBelow = true);  // what is alive lives on
    void StopAndClear(bool withBelow = true);
    void Clear(bool withBelow = true);  // goes on playing
    void Emit(int count);               // now, also while stopped

    bool IsPlaying() const { return playing; }  // until it is stopped, or all is over
    bool IsEmitting() const { return playing && !cycleOver; }
    int Count() const { return static_cast<int>(particles.size()); }

    Bounds LocalBounds() const override;
    void Build(Geometry& geometry) const override;
    bool IsInWorldSpace() const override { return worldSpace; }

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    DESCRIBED_PRIVATELY(ParticleSystem)
    struct Particle {
        Vector2 place, velocity;
        float age, lifetime, size, angle;
        Color color;
    };

    template <class Call>
    void ForBelow(bool withBelow, Call&& call);
    void Step(float frameShare);  // 0..1: its moment between the last frame and this one
    void RunCycle(float frameShare);
    void Bear(int count, float frameShare);  // no more than may live at a time
    void BearOne(float frameShare);
    float Between(Range range);
    float Chance();  // 0..1
    Color ColorOf(const Particle& particle) const;
    float SizeOf(const Particle& particle) const;

    float duration = 5;
    std::vector<Particle> particles;
    bool playing = false, cycleOver = true;
    float cycleTime = 0;  // below 0 during the delay
    float burstTime = 0;  // up to where bursts have come
    float owed = 0;       // parts of a particle from the rate
    float stepTime = 0;   // scaled time that no step has taken yet
    uint32_t chance = 1;
    Matrix emitter, lastEmitter;  // where the object is drawn, in this frame and the last
};
DESCRIBE_DERIVED(
    ParticleSystem, Renderer, texture, delay, loop, autoplay, rate, rateMultiplier, bursts, cap, seed, form,
    formPlace, formScale, formArc, worldSpace, lifetime, speed, size, angle, startColor, startColor2, gravity,
    sizeOverLife, colorsOverLife, alphasOverLife, speedLimit, speedDamping, spin, duration)

}
