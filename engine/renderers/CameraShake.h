// Shakes cameras: a ShakeReceiver beside a camera lets what it draws tremble, not its object.
//
// A shake reaches all receivers of the runtime that are enabled while it lasts. It takes its settings when it
// starts and goes by scaled time.
#pragma once

#include <cstdint>

#include "engine/object/Object.h"

namespace Brastel {

struct ShakeSettings {
    float strength = 1;
    float roughness = 5;                  // how fast it goes to and fro
    float fadeIn = 0.1f, fadeOut = 0.5f;  // seconds
    Vector2 positionInfluence{1, 1};      // units at strength 1
    float angleInfluence = 0;             // degrees at strength 1
    bool sustained = false;               // goes on until it is stopped; else it fades out once it is full
};
DESCRIBE(ShakeSettings, strength, roughness, fadeIn, fadeOut, positionInfluence, angleInfluence, sustained)

// One shake; harmless once it is over.
class ShakeHandle {
public:
    void Stop(float fadeOut = 0);  // in seconds; at once, also while it fades, without
    bool HasEnded() const;
    bool operator==(const ShakeHandle&) const = default;

private:
    friend ShakeHandle StartShake(const ShakeSettings&);
    uint32_t number = 0;
};
ShakeHandle StartShake(const ShakeSettings& settings);

// The way and angle that all running shakes add up to at this moment.
struct ShakeOffset {
    Vector2 way;
    float angle = 0;
};

class ShakeReceiver final : public Component {
public:
    float factor = 1;
    ShakeOffset Offset() const;
};
DESCRIBE(ShakeReceiver, factor)

}
