// A server for one connection after another, whose side of the talk is written out in the test.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <thread>

namespace Brastel {

class Peer {
public:
    class Talk {
    public:
        virtual ~Talk() = default;
        virtual void Write(std::string_view data) = 0;
        virtual std::string Read(size_t count) = 0;  // less at the end of the connection
        std::string ReadUntil(std::string_view end);
    };

    // `talk` runs on a thread of its own, once for each connection, which is closed after it. An encrypted
    // peer shows a certificate that nobody has signed.
    explicit Peer(std::function<void(Talk&)> talk, bool isEncrypted = false);
    ~Peer();

    std::string Address(const std::string& scheme) const;  // "http://127.0.0.1:40123"

private:
    int acceptor;
    std::atomic<int> current = -1;  // the socket that it talks through
    std::atomic<bool> isEnding = false;
    uint16_t port;
    std::jthread thread;
};

}
