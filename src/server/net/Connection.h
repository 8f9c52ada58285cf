// A connection to one client, over which both sides send whole messages until one of them ends it.
//
// All of it happens on the server's thread.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/files/Bytes.h"

namespace Brastel {

class Connection {
public:
    virtual ~Connection() = default;

    std::string host;  // the name and port by which the client reached the server

    // Whoever takes the connection sets them. `onClosed` comes once, whichever side ended it, and nothing
    // after it.
    std::function<void(std::string_view text)> onText;
    std::function<void(ByteSpan data)> onBinary;
    std::function<void()> onClosed;

    // In order, without waiting. What is sent to many connections is shared. Dropped when the connection is
    // closed.
    virtual void SendText(std::shared_ptr<const std::string> text) = 0;
    virtual void SendBinary(std::shared_ptr<const Bytes> data) = 0;
    void SendText(std::string text) { SendText(std::make_shared<const std::string>(std::move(text))); }
    void SendBinary(Bytes data) { SendBinary(std::make_shared<const Bytes>(std::move(data))); }

    // What was sent before still arrives.
    virtual void Close(uint16_t code = 1000) = 0;
};

}
