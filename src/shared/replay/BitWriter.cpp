/*
 * Writes ranged floats and strings through Put, and builds the errors for refused values.
 * Arguments are checked before the first Put, so a refusal leaves no half-written value.
 */
#include "src/shared/replay/BitWriter.h"

#include "engine/data/NumberText.h"
#include "src/shared/replay/ReplayErrors.h"

namespace Brastel {

void BitUtils::RefuseRange(const std::string& minValue, const std::string& maxValue) {
    throw ArgumentError(minValue + " should be < " + maxValue);
}

void BitWriter::Write(float value, float minValue, float maxValue, float resolution) {
    // Written as a negation so that NaN, which fails every comparison, is refused too.
    if (!(value >= minValue && value <= maxValue)) {
        throw ArgumentError(
            NumberText(value) + " should be >= " + NumberText(minValue) + " and <= " + NumberText(maxValue));
    }
    if (!(minValue < maxValue)) BitUtils::RefuseRange(NumberText(minValue), NumberText(maxValue));
    // The range alone sets the width, so the reader can work it out again. For 0 to 1 at 0.25 it
    // is 3 bits; 0.6 is stored as step 2 and comes back as 0.5.
    const int width = BitUtils::GetBitsRequired(BitUtils::StepOf(maxValue, minValue, resolution));
    // A resolution coarser than the range gives step 0 and so width 0.
    if (width < 1 || width > 32) throw ArgumentError(std::to_string(width) + " should be >= 1 and <= 32");
    Put(uint32_t(BitUtils::StepOf(value, minValue, resolution)), width);
}

void BitWriter::Write(std::string_view text) {
    if (text.size() > 0xffff) throw ArgumentError("String length should be <= 0xffff");
    Put(uint32_t(text.size()), 16);
    // Without the cast a negative char would be sign-extended, and its upper bits would spill into
    // the values that follow.
    for (char byte : text) Put(uint8_t(byte), 8);
}

void BitWriter::RefuseOutside(int32_t value, int32_t minValue, int32_t maxValue) {
    throw ArgumentError(
        std::to_string(value) + " should be >= " + std::to_string(minValue) +
        " and <= " + std::to_string(maxValue));
}

void BitWriter::RefuseWidth(int64_t value, int width) {
    throw ArgumentError(std::to_string(value) + " out of range for " + std::to_string(width) + " bits");
}

void BitWriter::RefuseOverflow(const char* message) { throw StateError(message); }

}
