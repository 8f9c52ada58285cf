// Everything is worked out in 64 bits with plain additions, multiplications and divisions, which every
// processor rounds alike, and rounded once at the end.
#include "engine/base/FixedMath.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <limits>
#include <utility>

namespace Brastel::FixedMath {

namespace {

constexpr double PI_64 = 3.14159265358979323846;
constexpr double HALF_PI = PI_64 / 2;
constexpr double LN_2 = 0.693147180559945309417;
constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();

// The Taylor series up to r^13 / 13!, worked from the inside out. It is meant for angles within an
// eighth of a turn, where the first term left out is about 2e-14, far below what a float can show.
double SinCore(double r) {
    double s = r * r;
    return r * (1 + s * (-1.0 / 6 +
                         s * (1.0 / 120 +
                              s * (-1.0 / 5040 +
                                   s * (1.0 / 362880 + s * (-1.0 / 39916800 + s * (1.0 / 6227020800.0)))))));
}

// The same for the cosine, up to r^14 / 14!.
double CosCore(double r) {
    double s = r * r;
    return 1 + s * (-0.5 + s * (1.0 / 24 + s * (-1.0 / 720 +
                                                s * (1.0 / 40320 + s * (-1.0 / 3628800 +
                                                                        s * (1.0 / 479001600.0 +
                                                                             s * (-1.0 / 87178291200.0)))))));
}

// The sine and cosine of an angle, brought down to a quarter turn around 0.
void SinCosOf(double radians, float& sine, float& cosine) {
    if (!std::isfinite(radians)) {
        sine = cosine = NOT_A_NUMBER;
        return;
    }
    // Large angles lose their full turns first. Without this, the number of quarters could be too
    // big for the int64_t below.
    double turned = std::abs(radians) > 1e5 ? std::fmod(radians, 2 * PI_64) : radians;
    // The nearest whole number of quarter turns; what is left lies within an eighth of a turn. For
    // 2 radians that is 1 quarter and a rest of 0.4292.
    double quarters = std::floor(turned / HALF_PI + 0.5);
    double rest = turned - quarters * HALF_PI;
    float s = static_cast<float>(SinCore(rest)), c = static_cast<float>(CosCore(rest));
    // The mask also works for negative turns: -1 becomes 3.
    int quarter = static_cast<int>(static_cast<int64_t>(quarters) & 3);
    // An odd quarter swaps the two, and the lines below set the signs. For 2 radians, quarter 1,
    // the cosine of the rest gives the sine 0.9093, and its sine gives the cosine -0.4161.
    if (quarter & 1) std::swap(s, c);
    sine = quarter & 2 ? -s : s;
    cosine = quarter == 1 || quarter == 2 ? -c : c;
}

double Atan64(double v) {
    // Above 1 the reciprocal is used, and the angle is taken from a quarter turn at the end. An
    // infinite v becomes 0 here and so ends at exactly that quarter.
    bool inverted = std::abs(v) > 1;
    double x = inverted ? 1 / v : v;
    // Two halvings bring the argument below 0.2, where the series is short.
    x = x / (1 + std::sqrt(1 + x * x));
    x = x / (1 + std::sqrt(1 + x * x));
    double s = x * x, sum = 0;
    // The series 1 - s/3 + s²/5 …, from its smallest term up to 1.
    for (int n = 21; n >= 1; n -= 2) sum = 1.0 / n - s * sum;
    // Times 4 undoes the two halvings. For v = 1, x has come down to about 0.1989, the tangent of
    // a sixteenth of π.
    double angle = 4 * x * sum;
    if (!inverted) return angle;
    return v > 0 ? HALF_PI - angle : -HALF_PI - angle;
}

double Log2Of(double v) {
    int exponent = 0;
    double mantissa = std::frexp(v, &exponent);
    // Moves the mantissa from 0.5..1 to about 0.707..1.414, around 1, so that t stays below 0.172
    // and the series is short. For 8, frexp gives 0.5 and 4, which become 1 and 3: the result is
    // exactly 3.
    if (mantissa < 0.70710678118654752) {
        mantissa *= 2;
        --exponent;
    }
    double t = (mantissa - 1) / (mantissa + 1), s = t * t, sum = 0;
    // The logarithm of the mantissa is 2 (t + t³/3 + t⁵/5 …); this loop sums what stands behind t.
    for (int n = 21; n >= 1; n -= 2) sum = 1.0 / n + s * sum;
    return exponent + 2 * t * sum / LN_2;
}

double Exp2Of(double v) {
    // Beyond what a double can hold either way. The two limits also keep the cast to int below in
    // range.
    if (v > 1100) return std::numeric_limits<double>::infinity();
    if (v < -1100) return 0;
    // Splits the power into 2^whole and e^x, with x at most about 0.35 in size. For 3.3 that is 8
    // times e^0.2079, about 9.849.
    double whole = std::floor(v + 0.5), x = (v - whole) * LN_2, sum = 1;
    for (int n = 14; n >= 1; --n) sum = 1 + x / n * sum;
    return std::ldexp(sum, static_cast<int>(whole));
}

}

// Most are asked for again and again: every body turns its shapes several times a step.
void SinCos(float radians, float& sine, float& cosine) {
    // An unused place is already right: angle 0 has the sine 0 and the cosine 1.
    struct Known {
        uint32_t angle = 0;
        float sine = 0, cosine = 1;
    };
    // Each thread has its own table, so no lock is needed.
    constinit thread_local static std::array<Known, 256> known{};
    const auto angle = std::bit_cast<uint32_t>(radians);
    // The top eight bits pick one of 256 places. Two angles that share one push each other out,
    // which costs time but never changes a result.
    Known& place = known[(angle * 2654435769u) >> 24];  // multiplied, as many angles end in zeros
    // Compares bits, not values: -0 stays apart from 0, and a NaN finds itself again.
    if (place.angle != angle) {
        SinCosOf(radians, place.sine, place.cosine);
        place.angle = angle;
    }
    sine = place.sine;
    cosine = place.cosine;
}

// Uses the same SinCosOf as SinCos, without the table, so both give the same bits.
float Sin(float radians) {
    float sine, cosine;
    SinCosOf(radians, sine, cosine);
    return sine;
}

float Cos(float radians) {
    float sine, cosine;
    SinCosOf(radians, sine, cosine);
    return cosine;
}

// Divides two floats that are already rounded. Dividing in 64 bits would change last bits.
float Tan(float radians) { return Sin(radians) / Cos(radians); }

float Atan(float value) { return std::isnan(value) ? value : static_cast<float>(Atan64(value)); }

float Atan2(float y, float x) {
    if (std::isnan(x) || std::isnan(y)) return NOT_A_NUMBER;
    // With both zero the signs decide: y itself for x = +0, and π with the sign of y for x = -0.
    if (x == 0 && y == 0) return std::signbit(x) ? std::copysign(PI, y) : y;
    // Infinity divided by infinity would be NaN, so the four diagonals are answered here.
    if (std::isinf(x) && std::isinf(y)) {
        return std::copysign(static_cast<float>(x > 0 ? PI_64 / 4 : 3 * PI_64 / 4), y);
    }
    if (x == 0) return std::copysign(static_cast<float>(HALF_PI), y);
    double angle = Atan64(static_cast<double>(y) / x);
    // Atan64 knows only the right half plane, so the left one is turned by π. For y = 1, x = -1 it
    // gives -π/4, which becomes 3π/4. signbit rather than y < 0 lets y = -0 end at -π.
    if (x < 0) angle += std::signbit(y) ? -PI_64 : PI_64;
    return static_cast<float>(angle);
}

float Asin(float value) {
    // Written as a negation so that NaN, which fails every comparison, ends here too.
    if (!(value >= -1 && value <= 1)) return NOT_A_NUMBER;
    double v = value;
    // At the two ends the root below is 0 and would be divided by.
    if (v == 1 || v == -1) return static_cast<float>(v * HALF_PI);
    return static_cast<float>(Atan64(v / std::sqrt((1 - v) * (1 + v))));
}

float Acos(float value) {
    if (!(value >= -1 && value <= 1)) return NOT_A_NUMBER;
    double v = value;
    if (v == -1) return PI;
    // The half-angle form. For v = 0 it is twice the arc tangent of 1, a quarter turn.
    return static_cast<float>(2 * Atan64(std::sqrt((1 - v) / (1 + v))));
}

float Exp2(float value) { return std::isnan(value) ? value : static_cast<float>(Exp2Of(value)); }

float Log(float value) {
    if (std::isnan(value) || value < 0) return NOT_A_NUMBER;
    if (value == 0) return -std::numeric_limits<float>::infinity();
    // Infinity is passed through, as frexp gives no defined exponent for it.
    return std::isinf(value) ? value : static_cast<float>(Log2Of(value) * LN_2);
}

float Pow(float base, float exponent) {
    // Comes before the test for NaN: as in the C library, these two cases give 1 even if the other
    // argument is NaN.
    if (exponent == 0 || base == 1) return 1;
    if (std::isnan(base) || std::isnan(exponent)) return NOT_A_NUMBER;
    bool whole = std::floor(exponent) == exponent;
    // Decides only the sign for a negative base. From 2^24 on every float is even, and the limit
    // also keeps the cast in range.
    bool odd = whole && std::abs(exponent) < 16777216.0f && (static_cast<int64_t>(exponent) & 1);
    // A negative base has no real result for a broken exponent, except for infinity, which grows
    // or vanishes by size.
    if (base < 0 && !whole) return std::isinf(base) ? (exponent > 0 ? -base : 0.0f) : NOT_A_NUMBER;
    double size = std::abs(static_cast<double>(base)), result;
    if (size == 0) {
        result = exponent > 0 ? 0 : std::numeric_limits<double>::infinity();
    } else if (std::isinf(size)) {
        result = exponent > 0 ? size : 0;
    } else if (std::isinf(exponent)) {
        // Grows without end if the base is above 1 and the exponent positive, or if both are the
        // other way round; otherwise it vanishes.
        result = size == 1 ? 1 : ((size > 1) == (exponent > 0) ? std::numeric_limits<double>::infinity() : 0);
    } else if (whole && std::abs(exponent) <= 64) {
        // Small whole powers are multiplied out, so that squares and cubes are exact.
        result = 1;
        for (int n = static_cast<int>(std::abs(exponent)); n > 0; --n) result *= size;
        if (exponent < 0) result = 1 / result;
    } else {
        result = Exp2Of(exponent * Log2Of(size));
    }
    // The size was worked out without a sign. signbit also sees -0, so -0 to the power of -3 is
    // minus infinity.
    return static_cast<float>(odd && std::signbit(base) ? -result : result);
}

}
