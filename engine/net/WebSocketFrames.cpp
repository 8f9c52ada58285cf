/*
 * Packs a message into one masked frame for the server and cuts the received bytes back into
 * messages. One piece may complete several messages or none, so after an Add, Next can be asked
 * until it returns nothing. Fragments gather in `unfinished` across calls, while control frames
 * between them are returned at once.
 */
#include "engine/net/WebSocketFrames.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/base/Unicode.h"

namespace Brastel {

namespace {

constexpr size_t LARGEST_MESSAGE = 64 << 20;
constexpr uint8_t IS_LAST = 0x80, RESERVED = 0x70, KIND = 0x0F;          // of a frame's first byte
constexpr uint8_t IS_MASKED = 0x80, TWO_BYTES = 126, EIGHT_BYTES = 127;  // of its second, which has the size

}

Bytes MakeFrame(FrameKind kind, ByteSpan data) {
    // Sizes up to 125 stand in the second byte itself; 126 or 127 there announces two or eight
    // size bytes, highest first. A size of 300 gives 126, then 1 and 44.
    const int sizeBytes = data.size() < TWO_BYTES ? 0 : data.size() <= UINT16_MAX ? 2 : 8;
    const size_t size = sizeBytes == 0 ? data.size() : sizeBytes == 2 ? TWO_BYTES : EIGHT_BYTES;
    Bytes frame = {uint8_t(IS_LAST | uint8_t(kind)), uint8_t(IS_MASKED | size)};
    frame.reserve(frame.size() + 12 + data.size());
    for (int n = sizeBytes - 1; n >= 0; --n) frame.push_back(uint8_t(uint64_t(data.size()) >> n * 8));

    // Clients scramble what they send, so that nobody can make them say something that a proxy understands.
    const Bytes mask = Random::SecureBytes(4);
    frame.insert(frame.end(), mask.begin(), mask.end());
    for (size_t n = 0; n < data.size(); ++n) frame.push_back(data[n] ^ mask[n % 4]);
    return frame;
}

void MessageReader::Add(ByteSpan piece) {
    // Next only moves `read` forward; the used bytes are dropped here, once for each piece instead
    // of once for each message.
    received.erase(received.begin(), received.begin() + std::ptrdiff_t(read));
    read = 0;
    received.insert(received.end(), piece.begin(), piece.end());
}

std::optional<Message> MessageReader::Next() {
    while (true) {
        ByteSpan data = ByteSpan(received).subspan(read);
        if (data.size() < 2) return {};
        const bool isLast = data[0] & IS_LAST;
        const FrameKind kind = FrameKind(data[0] & KIND);
        const bool isControl = kind >= FrameKind::CLOSE;
        const bool isKnown = kind <= FrameKind::BINARY || (isControl && kind <= FrameKind::PONG);
        // A continuation needs an unfinished message, and a text or binary frame must not come
        // while there is one.
        const bool isMisplaced = !isControl && (kind == FrameKind::CONTINUED) != unfinished.has_value();
        if (!isKnown || isMisplaced || (data[0] & RESERVED) || (data[1] & IS_MASKED) ||
            (isControl && (!isLast || data[1] >= TWO_BYTES))) {
            throw BrokenPeer{BREAKS_PROTOCOL, "the server breaks the protocol"};
        }

        const size_t sizeBytes = data[1] == TWO_BYTES ? 2 : data[1] == EIGHT_BYTES ? 8 : 0;
        // `read` hasn't moved yet, so the next call parses this header again from its start.
        if (data.size() < 2 + sizeBytes) return {};
        uint64_t size = sizeBytes == 0 ? data[1] : 0;
        for (size_t n = 0; n < sizeBytes; ++n) size = size << 8 | data[2 + n];
        // `unfinished` never exceeds the limit, so the subtraction can't wrap. An oversized frame
        // is refused by its header, before its data is gathered.
        if (size > LARGEST_MESSAGE - (unfinished ? unfinished->data.size() : 0)) {
            throw BrokenPeer{TOO_LARGE, "the server sends a message that is too large"};
        }
        if (data.size() - 2 - sizeBytes < size) return {};
        data = data.subspan(2 + sizeBytes, size);
        read += 2 + sizeBytes + size;

        if (isControl) return Message{kind, Bytes(data.begin(), data.end())};
        if (!unfinished) unfinished = Message{kind, {}};
        unfinished->data.insert(unfinished->data.end(), data.begin(), data.end());
        if (!isLast) continue;
        // Checked on the joined message, since a character may be split between two frames.
        if (unfinished->kind == FrameKind::TEXT && !Unicode::IsValid(AsText(unfinished->data))) {
            throw BrokenPeer{NO_TEXT, "the server sends a text that isn't UTF-8"};
        }
        // A moved-from optional would still hold a value, and the next message would then count as
        // misplaced.
        return std::exchange(unfinished, std::nullopt);
    }
}

}
