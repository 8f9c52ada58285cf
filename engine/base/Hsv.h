// Colours as hue, saturation and value, each from 0 to 1.
#pragma once

#include "engine/base/Color.h"

namespace Brastel {

struct Hsv {
    float hue = 0, saturation = 0, value = 0;
};

Hsv ToHsv(Color color);
Color ToColor(Hsv hsv, float alpha = 1);  // no channel is clamped

}
