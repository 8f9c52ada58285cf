/*
 * Converts between red, green, blue and hue, saturation, value.
 */
#include "engine/base/Hsv.h"

#include <algorithm>
#include <cmath>

namespace Brastel {

Hsv ToHsv(Color color) {
    const float highest = std::max({color.r, color.g, color.b});
    const float range = highest - std::min({color.r, color.g, color.b});
    // Grey has no hue, and for it the divisions below would be by zero.
    if (range <= 0) return {0, 0, highest};

    // The hue in sixths of the circle, counted from the highest channel: red 0, green 2, blue 4.
    // For (1, 0, 0.5) it is -0.5, which wraps to 5.5 and gives about 0.917.
    float sixths = 4 + (color.r - color.g) / range;
    if (highest == color.r) {
        sixths = (color.g - color.b) / range;
    } else if (highest == color.g) {
        sixths = 2 + (color.b - color.r) / range;
    }
    return {(sixths < 0 ? sixths + 6 : sixths) / 6, range / highest, highest};
}

Color ToColor(Hsv hsv, float alpha) {
    // Each channel is full within one sixth of its own hue and fades over the next.
    const auto channel = [&](float ownHue) {
        // The shorter way around the circle, in sixths, so that hue 0.95 is near red at 0.
        const float away = std::fabs(std::remainder(hsv.hue - ownHue, 1.0f)) * 6;
        return hsv.value * (1 - hsv.saturation * std::clamp(away - 1, 0.0f, 1.0f));
    };
    return {channel(0), channel(1 / 3.0f), channel(2 / 3.0f), alpha};
}

}
