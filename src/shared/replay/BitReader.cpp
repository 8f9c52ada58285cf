/*
 * Reads ranged floats, strings and record ends on top of Take, which fetches the bits and throws
 * when the filled part runs out.
 */
#include "src/shared/replay/BitReader.h"

#include "engine/base/Unicode.h"
#include "engine/data/NumberText.h"

namespace Brastel {

// Call this after Clear or SetBuffer, as both put the length back to 0.
void BitReader::SetLength(size_t length) {
    if (length > buffer.size()) {
        throw ArgumentError(
            std::to_string(length) + " is bigger than actual buffer size of " +
            std::to_string(buffer.size()));
    }
    bufferLength = length;
}

float BitReader::ReadSingle(float minValue, float maxValue, float resolution) {
    if (!(minValue < maxValue)) BitUtils::RefuseRange(NumberText(minValue), NumberText(maxValue));
    // This must match the writer's calculation. For 0 to 1 at 0.25 there are 4 steps in 3 bits, so
    // 5 to 7 are refused and 3 reads as 0.75.
    const int64_t steps = BitUtils::StepOf(maxValue, minValue, resolution);
    const uint32_t step = Take(BitUtils::GetBitsRequired(steps));
    if (step > steps) RefuseValue();
    return float(step) * resolution + minValue;
}

std::string BitReader::ReadString() {
    const size_t length = Take(16);
    // Checked before the string is allocated, so a false length can't claim memory. Bytes already
    // loaded into bits count too.
    if (length > AvailableBytes() + size_t(currentBitCount) / 8) RefuseOverflow();
    std::string text(length, '\0');
    for (char& byte : text) byte = char(Take(8));
    return Unicode::Repaired(std::move(text));
}

// After 13 bits this takes 3 more, which must be zero; on a byte boundary it takes none.
void BitReader::ReadAlign() {
    if (bitsRead % 8 && Take(int(8 - bitsRead % 8)) != 0) throw InvalidDataError("ReadAlign failed");
}

void BitReader::ReadCheck() {
    ReadAlign();
    if (Take(32) != uint32_t(CHECK)) throw InvalidDataError("ReadCheck failed");
}

void BitReader::RefuseOverflow() { throw EndOfStreamError("Buffer read overflow"); }

void BitReader::RefuseValue() { throw InvalidDataError("A value lies outside its range"); }

}
