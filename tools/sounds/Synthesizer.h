// Turns a piece into samples.
#pragma once

#include <vector>

#include "tools/sounds/Piece.h"

namespace Brastel {

inline constexpr int SAMPLE_RATE = 44100;

struct Samples {
    std::vector<float> left, right;
    size_t Count() const { return left.size(); }
};

// What rings on after the end of a loop is heard at its start, so that it repeats without a seam.
Samples Play(const Piece& piece);

}
