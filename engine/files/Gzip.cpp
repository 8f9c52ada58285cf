/*
 * Packs and unpacks gzip streams in memory with zlib. Packing knows the largest possible result
 * beforehand and takes one call. Unpacking doesn't, so Inflation holds the state of the stream
 * while Decompress and DecompressStart ask it for piece after piece, each with its own limit.
 */
#include "engine/files/Gzip.h"

#include <zlib.h>

#include <algorithm>

#include "engine/base/Error.h"

namespace Brastel::Gzip {

namespace {

constexpr int GZIP_FORMAT = 16;  // added to the window size

// Unpacks until the stream ends or `unpacked` is full.
class Inflation {
public:
    explicit Inflation(ByteSpan data) {
        stream.next_in = const_cast<Bytef*>(data.data());
        stream.avail_in = uInt(data.size());
        if (inflateInit2(&stream, MAX_WBITS + GZIP_FORMAT) != Z_OK) throw std::bad_alloc();
    }
    ~Inflation() { inflateEnd(&stream); }

    // Adds at most `count` bytes; false once the stream has ended.
    bool Continue(Bytes& unpacked, size_t count) {
        // Makes room for the whole piece, then trims it to what zlib filled, so that `unpacked`
        // holds real output only. The next call goes on where the input stopped.
        size_t before = unpacked.size();
        unpacked.resize(before + count);
        stream.next_out = unpacked.data() + before;
        stream.avail_out = uInt(count);
        int result = inflate(&stream, Z_NO_FLUSH);
        unpacked.resize(unpacked.size() - stream.avail_out);
        if (result == Z_STREAM_END) return false;
        // Empty input ends here as well: zlib can make no progress and reports that as an error.
        if (result != Z_OK) throw InvalidDataError("the data is not a gzip stream, or is damaged");
        // Room is left but the input is used up, and the end of the stream was not seen.
        if (stream.avail_in == 0 && stream.avail_out > 0) {
            throw InvalidDataError("the compressed data is cut off");
        }
        return true;
    }

private:
    z_stream stream{};
};

Bytes Deflate(ByteSpan data, int level) {
    z_stream stream{};
    if (deflateInit2(
            &stream, level, Z_DEFLATED, MAX_WBITS + GZIP_FORMAT, MAX_MEM_LEVEL, Z_DEFAULT_STRATEGY) != Z_OK) {
        throw std::bad_alloc();
    }
    // The bound covers the worst case, so a single call with Z_FINISH completes the stream. Data
    // that doesn't compress grows a little.
    Bytes packed(deflateBound(&stream, data.size()));
    stream.next_in = const_cast<Bytef*>(data.data());
    stream.avail_in = uInt(data.size());
    stream.next_out = packed.data();
    stream.avail_out = uInt(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

}

Bytes Compress(ByteSpan data) { return Deflate(data, Z_DEFAULT_COMPRESSION); }
Bytes CompressQuickly(ByteSpan data) { return Deflate(data, Z_BEST_SPEED); }

Bytes Decompress(ByteSpan data, size_t largest) {
    Inflation inflation(data);
    Bytes unpacked;
    // A first guess at the unpacked size. Each further piece is as large as all before it, so the
    // buffer doubles: 1000 packed bytes get 4096, then 8192, then 16384.
    size_t count = std::max<size_t>(data.size() * 4, 4096);
    // One byte above the limit is allowed in, which tells a stream of exactly `largest` bytes from
    // a longer one. The room is never zero, because larger results have thrown before.
    while (inflation.Continue(unpacked, std::min(count, largest + 1 - unpacked.size()))) {
        if (unpacked.size() > largest) throw InvalidDataError("the unpacked data is too large");
        count = unpacked.size();
    }
    if (unpacked.size() > largest) throw InvalidDataError("the unpacked data is too large");
    return unpacked;
}

Bytes DecompressStart(ByteSpan data, size_t count) {
    Inflation inflation(data);
    Bytes start;
    // Stops at `count` without looking at the rest, so damage further on, or a wrong checksum at
    // the end, goes unnoticed. A count of 0 unpacks nothing.
    while (start.size() < count && inflation.Continue(start, count - start.size())) {
    }
    return start;
}

}
