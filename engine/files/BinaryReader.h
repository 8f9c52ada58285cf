// Reads binary formats, little-endian. Every read is checked against the bytes that are left: whatever is in
// the data, it ends in an EndOfStreamError or an InvalidDataError, never beyond the data.
#pragma once

#include <cstdint>
#include <string>

#include "engine/files/Bytes.h"

namespace Brastel {

class BinaryReader {
public:
    // Looks at the data, which must outlive the reader.
    explicit BinaryReader(ByteSpan data) : data(data) {}

    uint8_t ReadByte() { return Take<uint8_t>(); }
    bool ReadBool() { return Take<uint8_t>() != 0; }
    int16_t ReadInt16() { return Take<int16_t>(); }
    int32_t ReadInt32() { return Take<int32_t>(); }
    int64_t ReadInt64() { return Take<int64_t>(); }
    float ReadFloat() { return Take<float>(); }
    double ReadDouble() { return Take<double>(); }
    // Its length in bytes comes first, seven bits to a byte.
    std::string ReadString();
    // Without a length, such as the four characters at the start of a file.
    std::string ReadCharacters(size_t count) { return std::string(AsText(ReadBytes(count))); }
    ByteSpan ReadBytes(size_t count);

    // The length of a list whose elements take at least `smallestElementSize` bytes each. One that the data
    // can't hold is refused here, before anybody makes room for it.
    int32_t ReadCount(size_t smallestElementSize);

    size_t Position() const { return position; }
    size_t Left() const { return data.size() - position; }
    bool IsAtEnd() const { return Left() == 0; }
    void Seek(size_t newPosition);

private:
    template <class T>
    T Take();

    ByteSpan data;
    size_t position = 0;
};

}
