/*
 * Turns linear progress into eased progress. Ease picks the curve by type and computes the short
 * ones in place; curves with several pieces or fixed ends have helpers above it. Sines, cosines
 * and powers come from FixedMath.
 */
#include "src/shared/level/scripts/Easing.h"

#include "engine/base/FixedMath.h"

namespace Brastel {

using FixedMath::Cos;
using FixedMath::Exp2;
using FixedMath::PI;
using FixedMath::Sin;

namespace {

// Four parabolas of the same steepness that meet at 1. At x = 0.36363637 the first gives 7.5625 *
// 0.1322 = 1, and the second begins with 7.5625 * 0.0331 + 0.75 = 1. The added numbers are the low
// points between the bounces.
float Bounce(float x) {
    if (x < 0.36363637f) return 7.5625f * x * x;
    if (x < 0.72727275f) return 7.5625f * (x - 0.54545456f) * (x - 0.54545456f) + 0.75f;
    if (x < 0.90909094f) return 7.5625f * (x - 0.8181818f) * (x - 0.8181818f) + 0.9375f;
    return 7.5625f * (x - 0.95454544f) * (x - 0.95454544f) + 0.984375f;
}

// Dips to about -0.1 at x = 0.25; both halves give 0.5 in the middle.
float BackInOut(float x) {
    if (x < 0.5f) return 2 * x * (2 * x) * (7.189819f * x - 2.5949094f) / 2;
    float u = 2 * x - 2;
    return (u * u * (3.5949094f * u + 2.5949094f) + 2) / 2;
}

float ElasticInOut(float x) {
    if (x == 0 || x == 1) return x;
    float s = 20 * x, w = (s - 11.125f) * 1.3962635f;
    return x < 0.5f ? -Exp2(s - 10) * Sin(w) / 2 : Exp2(10 - s) * Sin(w) / 2 + 1;
}

float ElasticIn(float x) {
    // The formula misses the ends by a little: at x = 0 it would give 2^-10 * -0.5, about -0.0005,
    // so a curve would not start exactly at its start.
    if (x == 0 || x == 1) return x;
    float c = 10 * x;
    return Exp2(c - 10) * Sin((c - 10.75f) * -2.0943952f);
}

float ElasticOut(float x) {
    if (x == 0 || x == 1) return x;
    return Exp2(-10 * x) * Sin((10 * x - 0.75f) * 2.0943952f) + 1;
}

float ExpoInOut(float x) {
    if (x == 0 || x == 1) return x;
    return x < 0.5f ? Exp2(20 * x - 10) / 2 : (2 - Exp2(10 - 20 * x)) / 2;
}

}

float Ease(EasingType type, float x) {
    switch (type) {
        using enum EasingType;
        case LINEAR:
            return x;
        case EASE_IN_OUT:
            return x < 0.5f ? 2 * x * x : 1 - (2 - 2 * x) * (2 - 2 * x) / 2;
        case EASE_IN:
            return x * x;
        case EASE_OUT:
            return 1 - (1 - x) * (1 - x);
        case SINE_IN_OUT:
            return -(Cos(PI * x) - 1) / 2;
        case SINE_IN:
            return 1 - Cos(PI * x / 2);
        case SINE_OUT:
            return Sin(PI * x / 2);
        case EXPO_IN_OUT:
            return ExpoInOut(x);
        case EXPO_IN:
            // Exp2(-10) is about 0.001, not 0, hence the exact case; EXPO_OUT has the same at its
            // end.
            return x == 0 ? 0 : Exp2(10 * x - 10);
        case EXPO_OUT:
            return x == 1 ? 1 : 1 - Exp2(-10 * x);
        case BACK_IN_OUT:
            return BackInOut(x);
        case BACK_IN:
            return 2.70158f * x * x * x - 1.70158f * x * x;
        case BACK_OUT:
            return 1 + 2.70158f * (x - 1) * (x - 1) * (x - 1) + 1.70158f * (x - 1) * (x - 1);
        case ELASTIC_IN_OUT:
            return ElasticInOut(x);
        case ELASTIC_IN:
            return ElasticIn(x);
        case ELASTIC_OUT:
            return ElasticOut(x);
        case BOUNCE_IN_OUT:
            // One half is the other turned around. For x = 0.25, Bounce(0.5) is 0.765625, which
            // gives (1 - 0.765625) / 2 = 0.1171875.
            return x < 0.5f ? (1 - Bounce(1 - 2 * x)) / 2 : (1 + Bounce(2 * x - 1)) / 2;
        case BOUNCE_IN:
            return 1 - Bounce(1 - x);
        case BOUNCE_OUT:
            return Bounce(x);
    }
    return x;
}

}
