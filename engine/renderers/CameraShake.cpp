/*
 * Keeps the running shakes in one list for each runtime and adds them up on demand. StartShake
 * appends a shake with a copy of its settings, and the handle finds it again by number. A receiver
 * stores nothing of its own motion: its offset follows from the clock, each shake's seed and
 * smooth noise, so asking twice at the same moment gives the same answer.
 */
#include "engine/renderers/CameraShake.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/base/Random.h"
#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(ShakeReceiver)

namespace {

struct Shake {
    uint32_t number;
    ShakeSettings settings;
    double start;
    float seed;
    double stop = 0;  // 0: not asked to
    float stopFade = 0;

    // 0..1; below 0 once it is over.
    float Level(double now) const {
        float age = float(now - start);
        // With a fade in of 0.1 and a fade out of 0.5, the level is 0.5 at age 0.05, 1 at 0.1, 0.5
        // again at 0.35, and -1 from 0.6 on.
        float level = settings.fadeIn > 0 ? std::min(age / settings.fadeIn, 1.0f) : 1;
        auto fade = [](float passed, float duration) {
            // A duration of 0 ends here at once, before it could be divided by.
            return passed >= duration ? -1 : 1 - passed / duration;
        };
        if (!settings.sustained && age >= settings.fadeIn) {
            level = std::min(level, fade(age - settings.fadeIn, settings.fadeOut));
        }
        if (stop > 0) level = std::min(level, fade(float(now - stop), stopFade));
        return level;
    }
};

struct Shakes {
    std::vector<Shake> running;  // in the order of their numbers
    uint32_t last = 0;
    double cleaned = -1;  // the moment at which those that were over went

    void Clean() {
        double now = GetClock().time;
        // One sweep for each moment of the clock is enough.
        if (std::exchange(cleaned, now) == now) return;
        std::erase_if(running, [&](const Shake& shake) { return shake.Level(now) < 0; });
    }
    Shake* Find(uint32_t number) {
        Clean();
        auto found = std::ranges::lower_bound(running, number, {}, &Shake::number);
        // The level is checked again because a shake stopped after this moment's sweep is still in
        // the list. Numbers start at 1, so a handle that was never given a shake finds nothing.
        bool isRunning =
            found != running.end() && found->number == number && found->Level(GetClock().time) >= 0;
        return isRunning ? &*found : nullptr;
    }
};

// Value noise in [-1, 1] with smooth steps between whole places; each line is another noise.
float Wander(float place, uint32_t line) {
    auto value = [line](float whole) {
        uint32_t n = uint32_t(int32_t(whole)) * 0x9E3779B1u + line * 0x85EBCA77u;
        n = (n ^ n >> 15) * 0x2C1B3C6Du;
        // The lowest 16 bits map 0 to -1 and 65535 to 1.
        return float((n ^ n >> 12) & 0xFFFF) / 32767.5f - 1;
    };
    float whole = std::floor(place), share = place - whole;
    float from = value(whole), to = value(whole + 1);
    // The weight eases in and out: a share of 0.25 counts as 0.156, and 0.5 as 0.5.
    return from + (to - from) * share * share * (3 - 2 * share);
}

}

ShakeHandle StartShake(const ShakeSettings& settings) {
    Shakes& shakes = Runtime::Current().Service<Shakes>();
    shakes.Clean();
    ShakeHandle handle;
    handle.number = ++shakes.last;
    // The random seed sets each shake at its own place in the noise, so equal shakes don't move in
    // step. Appending keeps the numbers ascending, which the search in Find relies on.
    shakes.running.push_back({handle.number, settings, GetClock().time, Random::Float(0, 1000)});
    return handle;
}

void ShakeHandle::Stop(float fadeOut) {
    if (!Runtime::Exists()) return;
    Shake* shake = Runtime::Current().Service<Shakes>().Find(number);
    if (!shake || (shake->stop > 0 && fadeOut > 0)) return;
    // A stop of 0 means that nobody asked, so a stop at clock time 0 is noted as a tiny bit later.
    shake->stop = std::max(GetClock().time, 1e-9);
    shake->stopFade = fadeOut;
}

bool ShakeHandle::HasEnded() const {
    return !Runtime::Exists() || !Runtime::Current().Service<Shakes>().Find(number);
}

ShakeOffset ShakeReceiver::Offset() const {
    ShakeOffset sum;
    double now = GetClock().time;
    for (const Shake& shake : Runtime::Current().Service<Shakes>().running) {
        float level = shake.Level(now) * shake.settings.strength * factor;
        if (level <= 0) continue;
        // Roughness is the number of noise steps a second; the three lines below keep x, y and
        // angle independent.
        float place = shake.seed + float(now - shake.start) * shake.settings.roughness;
        sum.way += Vector2(Wander(place, 1), Wander(place, 2)) * shake.settings.positionInfluence * level;
        sum.angle += Wander(place, 3) * shake.settings.angleInfluence * level;
    }
    return sum;
}

}
