// The curves by which timed actions of scripts go from start to end.
#pragma once

#include "engine/data/Describe.h"

namespace Brastel {

// Levels store it by number: new kinds go to the end.
DESCRIBED_ENUM(
    EasingType, LINEAR, EASE_IN_OUT, EASE_IN, EASE_OUT, SINE_IN_OUT, SINE_IN, SINE_OUT, EXPO_IN_OUT, EXPO_IN,
    EXPO_OUT, BACK_IN_OUT, BACK_IN, BACK_OUT, ELASTIC_IN_OUT, ELASTIC_IN, ELASTIC_OUT, BOUNCE_IN_OUT,
    BOUNCE_IN, BOUNCE_OUT)

// For a progress of 0 to 1. Those that swing leave that range on the way. An unknown number is LINEAR.
float Ease(EasingType type, float progress);

}
