/*
 * Add folds each number of an object, times a weight, into two of the sums, ToText writes them
 * after a tolerance grown from the squares, and AreSame compares two such texts sum by sum.
 */
#include "src/shared/game/CoursePlaces.h"

#include <cmath>

#include "engine/data/NumberText.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

namespace {

constexpr double ROUNDING = 1e-6;  // of a number that went through some groups, relative to the largest ones

// Between 0.5 and 1, with either sign.
double WeightOf(uint32_t objectId, uint32_t number, uint32_t sum) {
    // The lowest bit picks the sign and the other 31 the size, so neither shapes the other.
    uint32_t mixed = (objectId * 0x9E3779B1u) ^ (number * 0x85EBCA77u) ^ (sum * 0xC2B2AE3Du);
    mixed = (mixed ^ (mixed >> 15)) * 0x2C1B3C6Du;
    mixed = (mixed ^ (mixed >> 12)) * 0x297A2D39u;
    mixed ^= mixed >> 15;
    const double size = 0.5 + double(mixed >> 1) / double(1u << 31) / 2;
    return mixed % 2 == 0 ? size : -size;
}

}

// Object 11 goes to share 3, thus to sums 3 and 11.
void CoursePlaces::Add(int32_t objectId, std::span<const double> numbers) {
    const auto id = uint32_t(objectId);
    for (uint32_t n = 0; n < numbers.size(); ++n) {
        squares += numbers[n] * numbers[n];
        for (uint32_t half : {0u, 1u})
            sums[half * SHARES + id % SHARES] += numbers[n] * WeightOf(id, n, half);
    }
}

// The tolerance, then the sums.
std::string CoursePlaces::ToText() const {
    // With squares of 80000 a share has 10000 of them, the root is 100 and the tolerance 0.0003.
    std::string text = FormatNumber(0.0002 + ROUNDING * std::sqrt(squares / SHARES), "0.0000");
    for (double sum : sums) text += ' ' + FormatNumber(sum, "0.####");
    return text;
}

bool CoursePlaces::AreSame(std::string_view text, std::string_view other) {
    if (text == other) return true;
    const auto numbers = Split(text, ' '), others = Split(other, ' ');
    double tolerance = 0;
    if (numbers.size() != others.size() || !TryParseNumber(numbers.front(), tolerance)) return false;
    // From 1, as the tolerance stands at 0.
    for (size_t n = 1; n < numbers.size(); ++n) {
        double a = 0, b = 0;
        if (!TryParseNumber(numbers[n], a) || !TryParseNumber(others[n], b)) return false;
        if (std::abs(a - b) > tolerance) return false;
    }
    return true;
}

}
