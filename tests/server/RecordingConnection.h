// A connection without a socket: keeps what the server sends, and says what a client would.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "src/server/net/Connection.h"

namespace Brastel {

class RecordingConnection : public Connection {
public:
    using Connection::SendBinary;
    using Connection::SendText;
    void SendText(std::shared_ptr<const std::string> text) override {
        messages.push_back(Json::Parse(*text));
    }
    void SendBinary(std::shared_ptr<const Bytes> data) override { frames.push_back(*data); }
    void Close(uint16_t) override {
        isClosed = true;
        if (onClosed) std::exchange(onClosed, nullptr)();
    }

    void Say(const Json& message) { onText(message.ToString()); }
    void Say(const Bytes& frame) { onBinary(frame); }

    // The newest message of that type; none when there is none.
    const Json* FindLast(std::string_view type) const {
        for (auto message = messages.rbegin(); message != messages.rend(); ++message) {
            if ((*message)["type"].ToText() == type) return &*message;
        }
        return nullptr;
    }
    int Count(std::string_view type) const {
        return int(std::ranges::count_if(
            messages, [&](const Json& message) { return message["type"].ToText() == type; }));
    }

    std::vector<Json> messages;
    std::vector<Bytes> frames;
    bool isClosed = false;
};

}
