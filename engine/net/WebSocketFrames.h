// The messages of a WebSocket as they go over the wire (RFC 6455), seen from the client.
#pragma once

#include <optional>

#include "engine/files/Bytes.h"

namespace Brastel {

enum class FrameKind : uint8_t { CONTINUED = 0, TEXT = 1, BINARY = 2, CLOSE = 8, PING = 9, PONG = 10 };

// Why a connection ends.
enum CloseCode : uint16_t {
    NORMAL = 1000,
    BREAKS_PROTOCOL = 1002,
    NO_CODE = 1005,
    NO_TEXT = 1007,
    TOO_LARGE = 1009
};

// A whole message in one frame.
Bytes MakeFrame(FrameKind kind, ByteSpan data);

struct Message {
    FrameKind kind;  // never CONTINUED
    Bytes data;
};

class MessageReader {
public:
    struct BrokenPeer {
        CloseCode code;
        const char* why;
    };

    void Add(ByteSpan received);  // pieces of any size
    // The next one that is there as a whole. Throws a BrokenPeer; then nothing more can be read.
    std::optional<Message> Next();

private:
    Bytes received;
    size_t read = 0;
    std::optional<Message> unfinished;  // its last frame is still to come
};

}
