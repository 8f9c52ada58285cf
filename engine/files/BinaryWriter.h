// Writes what BinaryReader reads, into memory.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/files/Bytes.h"

namespace Brastel {

class BinaryWriter {
public:
    void WriteByte(uint8_t value) { data.push_back(value); }
    void WriteBool(bool value) { data.push_back(value); }
    void WriteInt16(int16_t value) { Put(value); }
    void WriteInt32(int32_t value) { Put(value); }
    void WriteInt64(int64_t value) { Put(value); }
    void WriteFloat(float value) { Put(value); }
    void WriteDouble(double value) { Put(value); }
    void WriteString(std::string_view text);                                    // with its length
    void WriteCharacters(std::string_view text) { WriteBytes(AsBytes(text)); }  // without
    void WriteBytes(ByteSpan bytes);

    // What was written so far. Take it, or clear it to use the same memory again.
    Bytes data;

private:
    template <class T>
    void Put(T value) {
        const uint8_t* bytes = reinterpret_cast<const uint8_t*>(&value);
        data.insert(data.end(), bytes, bytes + sizeof value);
    }
};

}
