/*
 * Takes values one after another from a span of bytes. Numbers and texts both come down to
 * ReadBytes, which checks what is left and then moves `position`; Seek is the other place that
 * moves it. Both keep `position` at or below the size of the data, so that Left() can't wrap
 * round.
 */
#include "engine/files/BinaryReader.h"

#include <bit>
#include <cstring>

#include "engine/base/Error.h"
#include "engine/base/Unicode.h"

namespace Brastel {

// Take copies the bytes as they lie, so the machine must share the byte order of the format.
static_assert(std::endian::native == std::endian::little);

template <class T>
T BinaryReader::Take() {
    T value;
    std::memcpy(&value, ReadBytes(sizeof value).data(), sizeof value);
    return value;
}
// The body of Take is in this file, so each type that the header reads needs its line here to
// link.
template uint8_t BinaryReader::Take();
template int16_t BinaryReader::Take();
template int32_t BinaryReader::Take();
template int64_t BinaryReader::Take();
template float BinaryReader::Take();
template double BinaryReader::Take();

ByteSpan BinaryReader::ReadBytes(size_t count) {
    // Compared with what is left, since `position + count` could overflow. After a throw the
    // position is unchanged.
    if (count > Left()) {
        throw EndOfStreamError("the data ends " + std::to_string(count - Left()) + " bytes too early");
    }
    ByteSpan bytes = data.subspan(position, count);
    position += count;
    return bytes;
}

std::string BinaryReader::ReadString() {
    uint32_t length = 0;
    for (int shift = 0;; shift += 7) {
        uint8_t part = ReadByte();
        // The fifth byte has room for the top four bits only. A set continuation bit fails here
        // too, so the loop ends after five bytes. 0xAC 0x02 gives 44 + (2 << 7) = 300.
        if (shift == 28 && part > 0x0F) throw FormatError("the length of a text takes more than 32 bits");
        length |= uint32_t(part & 0x7F) << shift;
        if (part < 0x80) break;
    }
    return Unicode::Repaired(ReadCharacters(length));
}

int32_t BinaryReader::ReadCount(size_t smallestElementSize) {
    int32_t count = ReadInt32();
    if (count < 0) throw InvalidDataError("a list has " + std::to_string(count) + " elements");
    // Multiplied in 64 bits: a large count times the size of an element could wrap in 32.
    if (uint64_t(count) * smallestElementSize > Left()) {
        throw EndOfStreamError("a list of " + std::to_string(count) + " elements is longer than the data");
    }
    return count;
}

void BinaryReader::Seek(size_t newPosition) {
    if (newPosition > data.size()) throw EndOfStreamError("a position beyond the end of the data");
    position = newPosition;
}

}
