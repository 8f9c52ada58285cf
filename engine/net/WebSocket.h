// A connection to a server that sends and receives whole messages at any time.
//
//     socket = std::make_unique<WebSocket>(address);
//     socket->onText.Add(this, [this](const std::string& text) { ... });
//     socket->Open();
//
// Events come on the main thread, before the frame's steps. The socket may be closed and destroyed inside its
// own event. No event comes after that, nor after `onClosed` or `onError`, of which exactly one ends a
// connection that wasn't closed from here.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/files/Bytes.h"
#include "engine/object/Event.h"

namespace Brastel {

class WebSocketConnection;

class WebSocket {
public:
    // "wss://…", or "ws://…" for this machine. The address is used exactly as given.
    explicit WebSocket(std::string address);
    ~WebSocket();  // closes
    WebSocket(const WebSocket&) = delete;

    Event<> onOpen;
    Event<uint16_t, std::string> onClosed;  // by the server, with its code and reason
    // Never connected, or cut. With the HTTP status of a server that refuses the connection, else with 0.
    Event<std::string, int> onError;
    static constexpr int UNAUTHORIZED = 401;
    Event<std::string> onText;
    Event<std::shared_ptr<const Bytes>> onBinary;  // can be kept without a copy

    void Open();  // once
    void Close();
    bool IsOpen() const;

    // Copied at once. Dropped without a word while the socket isn't open; delivered when it is closed right
    // after.
    void SendText(std::string_view text);
    void SendBinary(ByteSpan data);

private:
    std::string address;
    std::weak_ptr<WebSocketConnection> connection;  // kept by its work under way
};

}
