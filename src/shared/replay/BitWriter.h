// Packs values into a given buffer, each into as many bits as it needs. BitReader takes them out again with
// the same calls in the same order: nothing in the stream says what it holds.
//
//     writer.Clear();
//     writer.Write(direction, -1, 1);
//     writer.WriteCheck();
//     writer.Flush();
//     Send(buffer.first(writer.GetLength()));
//
// The lowest bits come first, in whole words of 32 bits, little-endian. A refused value throws an
// ArgumentError and leaves the stream as it was; after a full buffer it must be cleared.
#pragma once

#include <bit>
#include <concepts>
#include <cstring>
#include <span>
#include <string_view>

#include "src/shared/replay/BitUtils.h"

namespace Brastel {

class BitWriter {
public:
    static constexpr int32_t CHECK = BitUtils::CHECK;

    BitWriter() = default;
    explicit BitWriter(std::span<uint8_t> buffer) : buffer(buffer) {}  // which must outlive the writer

    void Clear() {
        bufferPos = bitsWritten = 0;
        bits = 0;
        currentBitCount = 0;
    }
    void SetBuffer(std::span<uint8_t> newBuffer) {
        buffer = newBuffer;
        Clear();
    }
    size_t GetLength() const { return bufferPos; }  // in bytes; flush first

    void Write(int32_t value, int32_t minValue, int32_t maxValue) {
        if (value < minValue || value > maxValue) RefuseOutside(value, minValue, maxValue);
        const int width = BitUtils::WidthOfRange(minValue, maxValue);
        Put(uint32_t(value) - uint32_t(minValue), width);
    }
    void Write(std::same_as<bool> auto value) { Put(value, 1); }  // no other type slips in as one
    void Write(uint8_t value) { Put(value, 8); }
    // Whole numbers from here on can't be negative, unlike those with a range.
    void Write(int16_t value) { Put(uint32_t(RequirePositive(value, 16)), 16); }
    void Write(int32_t value) { Put(uint32_t(RequirePositive(value, 32)), 32); }
    void Write(int64_t value) {
        RequirePositive(value, 64);
        Put(uint32_t(value >> 32), 32);
        Put(uint32_t(value), 32);
    }
    void Write(float value) { Put(std::bit_cast<uint32_t>(value), 32); }
    void Write(double value) {
        auto pattern = std::bit_cast<uint64_t>(value);
        Put(uint32_t(pattern), 32);
        Put(uint32_t(pattern >> 32), 32);
    }
    // Quantized: comes back as the lower edge of its step.
    void Write(float value, float minValue, float maxValue, float resolution);
    void Write(std::string_view text);  // at most 65535 bytes

    void WriteAlign() {
        if (bitsWritten % 8) Put(0, int(8 - bitsWritten % 8));
    }
    void WriteCheck() {
        WriteAlign();
        Put(CHECK, 32);
    }
    void Flush() {
        if (currentBitCount > 0) StoreWord("Buffer write overflow during flush");
        currentBitCount = 0;
    }

private:
    void Put(uint32_t value, int count) {
        bits |= uint64_t(value) << currentBitCount;
        currentBitCount += count;
        bitsWritten += size_t(count);
        if (currentBitCount < 32) return;
        StoreWord("Buffer write overflow");
        currentBitCount -= 32;
    }
    void StoreWord(const char* overflow) {
        if (buffer.size() - bufferPos < 4) RefuseOverflow(overflow);
        auto word = uint32_t(bits);
        std::memcpy(buffer.data() + bufferPos, &word, 4);
        bufferPos += 4;
        bits >>= 32;
    }
    static int64_t RequirePositive(int64_t value, int width) {
        if (value < 0) RefuseWidth(value, width);
        return value;
    }
    [[noreturn]] static void RefuseOutside(int32_t value, int32_t minValue, int32_t maxValue);
    [[noreturn]] static void RefuseWidth(int64_t value, int width);
    [[noreturn]] static void RefuseOverflow(const char* message);

    std::span<uint8_t> buffer;
    size_t bufferPos = 0;
    uint64_t bits = 0;  // not stored yet, the oldest lowest
    int currentBitCount = 0;
    size_t bitsWritten = 0;
};

}
