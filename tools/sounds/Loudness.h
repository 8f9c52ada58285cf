// How loud samples are to the ear.
#pragma once

#include "tools/sounds/Synthesizer.h"

namespace Brastel {

struct Measure {
    double loudness = 0;  // decibels below the loudest possible, of hearing's own weight
    double peak = 0;      // 1: the loudest possible
};

// Of music the average without its silences, of an effect its loudest moment.
Measure MeasureLoudness(const Samples& samples, bool isMusic);

// Brings a piece to the loudness, and rounds off what would stand out above the rest.
void SetLoudness(Samples& samples, bool isMusic, double loudness);

}
