// The compression of levels, replays and local files: gzip streams.
#pragma once

#include "engine/files/Bytes.h"

namespace Brastel::Gzip {

// Far above the largest level that players make; a few kilobytes of hostile data can't fill the memory.
inline constexpr size_t LARGEST_UNPACKED = 256 << 20;

Bytes Compress(ByteSpan data);
// In a quarter of the time, and a little larger: for what is written again and again.
Bytes CompressQuickly(ByteSpan data);
// Throws InvalidDataError for data that is not a whole gzip stream or unpacks to more than `largest` bytes.
Bytes Decompress(ByteSpan data, size_t largest = LARGEST_UNPACKED);
// The first `count` unpacked bytes, or all when there are fewer. Unpacks no more than that.
Bytes DecompressStart(ByteSpan data, size_t count);

}
