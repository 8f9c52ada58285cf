/*
 * Appends to `data`; the length of a text goes first, seven bits to a byte, lowest bits first.
 */
#include "engine/files/BinaryWriter.h"

namespace Brastel {

void BinaryWriter::WriteString(std::string_view text) {
    uint32_t length = uint32_t(text.size());
    // The high bit says that more follows: 300 becomes 0xAC 0x02.
    for (; length >= 0x80; length >>= 7) WriteByte(uint8_t(length | 0x80));
    WriteByte(uint8_t(length));
    WriteCharacters(text);
}

void BinaryWriter::WriteBytes(ByteSpan bytes) { data.insert(data.end(), bytes.begin(), bytes.end()); }

}
