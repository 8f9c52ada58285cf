// Takes out of a buffer what BitWriter has packed into it. The bytes may come from strangers: whatever is in
// them, reading ends in an EndOfStreamError or an InvalidDataError, never beyond them. After an error the
// reader must be cleared.
//
// A copy reads on from the same place.
#pragma once

#include <bit>
#include <cstring>
#include <string>

#include "engine/files/Bytes.h"
#include "src/shared/replay/BitUtils.h"

namespace Brastel {

class BitReader {
public:
    static constexpr int32_t CHECK = BitUtils::CHECK;

    BitReader() = default;
    explicit BitReader(ByteSpan buffer) : buffer(buffer) {}  // which must outlive the reader

    void Clear() {
        bufferLength = bufferPos = bitsRead = 0;
        bits = 0;
        currentBitCount = 0;
    }
    void SetBuffer(ByteSpan newBuffer) {
        buffer = newBuffer;
        Clear();
    }
    // How much of the buffer is filled. Nothing can be read before.
    void SetLength(size_t length);
    size_t AvailableBytes() const { return bufferLength - bufferPos; }  // that no read has touched yet
    size_t GetPosition() const { return bitsRead / 8; }                 // in whole bytes that were read

    int32_t ReadBits(int32_t minValue, int32_t maxValue) {
        const uint32_t value = Take(BitUtils::WidthOfRange(minValue, maxValue));
        if (value > uint32_t(maxValue) - uint32_t(minValue)) RefuseValue();
        return int32_t(uint32_t(minValue) + value);
    }
    bool ReadBoolean() { return Take(1) != 0; }
    uint8_t ReadByte() { return uint8_t(Take(8)); }
    int16_t ReadShort() { return int16_t(Take(16)); }
    int32_t ReadInt() { return int32_t(Take(32)); }
    int64_t ReadLong() {
        const uint64_t upper = Take(32);
        return int64_t(upper << 32 | Take(32));
    }
    float ReadSingle() { return std::bit_cast<float>(Take(32)); }
    double ReadDouble() {
        const uint64_t lower = Take(32);
        return std::bit_cast<double>(lower | uint64_t(Take(32)) << 32);
    }
    float ReadSingle(float minValue, float maxValue, float resolution);
    std::string ReadString();  // invalid UTF-8 in it is replaced

    void ReadAlign();
    void ReadCheck();

private:
    uint32_t Take(int count) {
        if (currentBitCount < count) LoadWord();
        const auto value = uint32_t(bits & ((uint64_t(1) << count) - 1));
        bits >>= count;
        currentBitCount -= count;
        bitsRead += size_t(count);
        return value;
    }
    void LoadWord() {
        if (AvailableBytes() < 4) RefuseOverflow();
        uint32_t word;
        std::memcpy(&word, buffer.data() + bufferPos, 4);
        bits |= uint64_t(word) << currentBitCount;
        bufferPos += 4;
        currentBitCount += 32;
    }
    [[noreturn]] static void RefuseOverflow();
    [[noreturn]] static void RefuseValue();

    ByteSpan buffer;
    size_t bufferLength = 0, bufferPos = 0;
    uint64_t bits = 0;  // loaded but not read yet, the next one lowest
    int currentBitCount = 0;
    size_t bitsRead = 0;
};

}
