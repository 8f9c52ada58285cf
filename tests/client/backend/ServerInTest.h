// A server for one test, reached over a real connection: says what the test has written down.
//
//     ServerInTest server([](const std::string& head, const std::string& body) { return "{}"s; });
//
// An answer is JSON, which may stand behind a status: "401 {...}". An empty one cuts the connection. Who asks
// for "/live" gets a conversation instead, if there is one.
#pragma once

#include <openssl/sha.h>

#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/files/Base64.h"
#include "src/client/backend/ServerAddress.h"
#include "tests/engine/net/Peer.h"

namespace Brastel {

class ServerInTest {
public:
    using Answer = std::function<std::string(const std::string& head, const std::string& body)>;
    // Hears each message; none at the end. What it gives is sent, one message a line.
    using Conversation = std::function<std::string(const std::string& message)>;

    explicit ServerInTest(Answer answer, Conversation conversation = nullptr)
        : answer(std::move(answer)),
          conversation(std::move(conversation)),
          peer([this](Peer::Talk& talk) { Talk(talk); }) {
        SetServer(peer.Address("http"));
    }
    ~ServerInTest() { SetServer(""); }

    // All requests so far, as "POST /call/user/getUser {...}".
    std::vector<std::string> Heard() const {
        std::scoped_lock lock(mutex);
        return heard;
    }
    // The value of a header in the head of a request.
    static std::string Header(const std::string& head, const std::string& name) {
        const size_t start = head.find("\r\n" + name + ": ");
        if (start == std::string::npos) return "";
        const size_t value = start + name.size() + 4;
        return head.substr(value, head.find("\r\n", value) - value);
    }

private:
    void Talk(Peer::Talk& talk) {
        const std::string head = talk.ReadUntil("\r\n\r\n");
        if (head.empty()) return;
        const std::string size = Header(head, "Content-Length");
        const std::string body = size.empty() ? "" : talk.Read(std::stoul(size));
        {
            std::scoped_lock lock(mutex);
            heard.push_back(head.substr(0, head.find(" HTTP")) + (body.empty() ? "" : " " + body));
        }
        if (conversation && head.starts_with("GET /live")) return Converse(talk, head);
        std::string text = answer(head, body);
        if (text.empty()) return;
        const std::string status = text[0] == '{' ? "200" : text.substr(0, 3);
        if (text[0] != '{') text.erase(0, 4);
        talk.Write(
            "HTTP/1.1 " + status + " Said\r\nConnection: close\r\nContent-Length: " +
            std::to_string(text.size()) + "\r\n\r\n" + text);
    }

    void Converse(Peer::Talk& talk, const std::string& head) {
        const std::string key = Header(head, "Sec-WebSocket-Key") + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
        uint8_t digest[SHA_DIGEST_LENGTH];
        SHA1(AsBytes(key).data(), key.size(), digest);
        talk.Write(
            "HTTP/1.1 101 Switching\r\nUpgrade: websocket\r\nSec-WebSocket-Accept: " + ToBase64(digest) +
            "\r\n\r\n");
        for (std::string message; !(message = ReadMessage(talk)).empty();) {
            const std::string reply = conversation(message);
            if (reply == "cut") return;
            for (size_t start = 0; start < reply.size();) {
                const size_t end = std::min(reply.find('\n', start), reply.size());
                WriteMessage(talk, reply.substr(start, end - start));
                start = end + 1;
            }
        }
    }

    static std::string ReadMessage(Peer::Talk& talk) {
        const std::string head = talk.Read(2);
        if (head.size() < 2 || (head[0] & 0x0F) != 1) return "";
        size_t size = uint8_t(head[1]) & 0x7F;
        if (size == 126) {
            const std::string more = talk.Read(2);
            size = size_t(uint8_t(more[0])) << 8 | uint8_t(more[1]);
        }
        const std::string mask = talk.Read(4);
        std::string text = talk.Read(size);
        for (size_t n = 0; n < text.size(); ++n) text[n] = char(text[n] ^ mask[n % 4]);
        return text;
    }
    static void WriteMessage(Peer::Talk& talk, const std::string& text) {
        const char size[] = {char(text.size() >> 8), char(text.size())};
        talk.Write(
            text.size() < 126 ? "\x81" + std::string(1, size[1]) + text
                              : "\x81\x7E" + std::string(size, 2) + text);
    }

    Answer answer;
    Conversation conversation;
    mutable std::mutex mutex;
    std::vector<std::string> heard;
    Peer peer;
};

}
