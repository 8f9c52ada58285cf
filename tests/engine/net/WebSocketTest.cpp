/*
 * Checks the WebSocket client against peers that answer the handshake and then write frames as raw
 * bytes. Open registers handlers that note events in `happened`, binary data in `kept` and the
 * error text in `problem`, and the tests run frames until the expected number of events is there.
 * Variables filled by a peer belong to its thread, so they are waited for separately from the
 * client's events. Covered are whole conversations, sockets destroyed inside their own handlers,
 * and failures, each of which must be reported once.
 */
#include "engine/net/WebSocket.h"

#include <openssl/sha.h>

#include "engine/files/Base64.h"
#include "engine/net/WebSocketFrames.h"
#include "engine/object/Object.h"
#include "tests/engine/net/NetFixture.h"
#include "tests/engine/net/Peer.h"

namespace Brastel {

using namespace std::string_literals;
using testing::ElementsAre;

namespace {

// Takes the client's key from the request and returns the digest that the WebSocket standard
// demands. The 19 is the length of "Sec-WebSocket-Key: ".
std::string AcceptHandshake(Peer::Talk& talk) {
    std::string handshake = talk.ReadUntil("\r\n\r\n");
    if (handshake.empty()) return "";  // the client has thought better of it
    size_t start = handshake.find("Sec-WebSocket-Key: ") + 19;
    std::string key = handshake.substr(start, handshake.find("\r\n", start) - start);
    key += "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    uint8_t digest[SHA_DIGEST_LENGTH];
    SHA1(AsBytes(key).data(), key.size(), digest);
    // The lower-case name without a space after its colon is valid HTTP, and the client has to
    // recognise it.
    talk.Write(
        "HTTP/1.1 101 Switching\r\nUpgrade: websocket\r\nsec-websocket-accept:" + ToBase64(digest) +
        "\r\n\r\n");
    return handshake;
}

// What the client has sent: its kind, then its text.
std::string ReadFrame(Peer::Talk& talk) {
    std::string head = talk.Read(2);
    if (head.size() < 2) return "cut";
    // The low seven bits hold the length, unless they are 126 or 127, which announce 2 or 8
    // further bytes. For 300 characters these are 01 2C, and 1 << 8 | 0x2C gives 300.
    size_t size = uint8_t(head[1]) & 0x7F, sizeBytes = size == 126 ? 2 : size == 127 ? 8 : 0;
    if (sizeBytes) size = 0;
    for (char byte : talk.Read(sizeBytes)) size = size << 8 | uint8_t(byte);
    std::string mask = talk.Read(4), text = talk.Read(size);
    // Frames from a client are masked with four repeating bytes, and the same XOR removes the
    // mask.
    for (size_t n = 0; n < size; ++n) text[n] = char(text[n] ^ mask[n % 4]);
    // Opcode and text are joined: a text frame "one" becomes "1one", a close frame begins with "8"
    // and a pong with "10".
    return std::to_string(head[0] & 0x0F) + text;
}

}

class WebSocketTest : public NetFixture {
protected:
    // Writes down what happens to the socket.
    void Open(const std::string& address) {
        socket = std::make_unique<WebSocket>(address);
        Ref<Tracked> owner = &scene.Root();
        socket->onOpen.Add(owner, [this] { happened.push_back("open"); });
        socket->onClosed.Add(owner, [this](uint16_t code, const std::string& reason) {
            happened.push_back("closed " + std::to_string(code) + reason);
        });
        socket->onError.Add(
            owner, [this](const std::string& why, int) { happened.push_back("error"), problem = why; });
        socket->onText.Add(owner, [this](const std::string& text) { happened.push_back("text " + text); });
        // Binary messages go to `kept` and not to `happened`, so waits that count events do not
        // include them. The shared pointer keeps the data after the event is over.
        socket->onBinary.Add(owner, [this](std::shared_ptr<const Bytes> data) { kept.push_back(data); });
        socket->Open();
    }

    Scene& scene = runtime.AddScene("test");
    std::unique_ptr<WebSocket> socket;
    std::vector<std::string> happened;
    std::vector<std::shared_ptr<const Bytes>> kept;
    std::string problem;
};

TEST_F(WebSocketTest, TalksInWholeMessages) {
    const std::string large(1500000, 'z');
    std::vector<std::string> heard;
    std::string handshake;
    Peer peer([&](Peer::Talk& talk) {
        handshake = AcceptHandshake(talk);
        for (int n = 0; n < 3; ++n) heard.push_back(ReadFrame(talk));
        // A text in two pieces with a ping between them, then a large message.
        talk.Write("\x01\x03Hel\x89\x01p\x80\x02lo"s);
        // 7F announces an eight-byte length, here 0x16E360, which is 1,500,000. The suffix s is
        // needed because the literal contains zero bytes.
        talk.Write("\x82\x7F\0\0\0\0\0\x16\xE3\x60"s + large);
        heard.push_back(ReadFrame(talk));
        // A close frame with five bytes: the code 0x0FA1, which is 4001, and the reason. The
        // literal is split because the b of "bye" would otherwise count as a hexadecimal digit.
        talk.Write(
            "\x88\x05\x0F\xA1"
            "bye"s);
        heard.push_back(ReadFrame(talk));
    });
    Open(peer.Address("ws") + "?token=a+b%20");
    // Dropped, not queued: the first frame that the peer hears is "one".
    socket->SendText("too early");
    RunUntil([&] { return socket->IsOpen(); });
    socket->SendText("one");
    socket->SendText(std::string(300, 'y'));
    socket->SendBinary(AsBytes(large));
    RunUntil([&] { return happened.size() == 3; });
    EXPECT_THAT(happened, ElementsAre("open", "text Hello", "closed 4001bye"));
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_TRUE(AsText(*kept[0]) == large);
    EXPECT_FALSE(socket->IsOpen());
    // The client may finish before the peer has read the closing reply, so this needs a wait of
    // its own.
    RunUntil([&] { return heard.size() == 5; });
    EXPECT_THAT(handshake, testing::StartsWith("GET /?token=a+b%20 HTTP/1.1\r\n"));
    EXPECT_EQ(heard[0], "1one");
    EXPECT_EQ(heard[1], "1" + std::string(300, 'y'));
    EXPECT_TRUE(heard[2] == "2" + large);
    // The expected text is "10p": a pong, opcode 10, that repeats the ping's "p".
    EXPECT_EQ(heard[3], "\x0Ap"s.replace(0, 1, "10"));
    // 0x03E8 is 1000, the normal closing code; the client does not send back the peer's 4001.
    EXPECT_EQ(heard[4], "8\x03\xE8");
}

TEST_F(WebSocketTest, CanBeDestroyedInItsOwnEvents) {
    std::atomic<int> closeFrames = 0;
    Peer peer([&](Peer::Talk& talk) {
        AcceptHandshake(talk);
        // Both messages may arrive together. A socket destroyed while it handles "a" must not
        // deliver "b".
        talk.Write(
            "\x81\x01"
            "a"
            "\x81\x01"
            "b"s);
        // What was sent just before the destruction still has to go out, followed by a proper
        // close frame.
        if (ReadFrame(talk) == "1last words" && ReadFrame(talk) == "8\x03\xE8") ++closeFrames;
    });
    for (bool atOpen : {true, false}) {
        Open(peer.Address("ws"));
        auto leave = [&] {
            socket->SendText("last words");
            socket = nullptr;
        };
        if (atOpen) {
            // Added after Open has registered the fixture's handler, so "open" is noted before the
            // socket is destroyed.
            socket->onOpen.Add(&scene.Root(), leave, "leave");
        } else {
            socket->onText.Add(&scene.Root(), [=](const std::string&) { leave(); }, "leave");
        }
        RunUntil([&] { return closeFrames == (atOpen ? 1 : 2); });
        // A few frames more, in which an event from the destroyed socket would show up.
        for (int n = 0; n < 5; ++n) runtime.RunFrame(0.01);
    }
    EXPECT_THAT(happened, ElementsAre("open", "open", "text a"));

    Open(peer.Address("ws"));  // while it connects
    socket = nullptr;
    Open("ws://127.0.0.1:1");
    socket->onError.Add(&scene.Root(), [&](const std::string&, int) { socket = nullptr; }, "leave");
    RunUntil([&] { return !socket; });
    EXPECT_THAT(happened, ElementsAre("open", "open", "text a", "error"));
}

TEST_F(WebSocketTest, SaysOnceWhatFailed) {
    auto peerThatSends = [](std::string data) {
        return std::make_unique<Peer>([data](Peer::Talk& talk) {
            AcceptHandshake(talk);
            talk.Write(data);
            // Holds the connection until the client leaves, so that the bad data is what fails.
            // With nothing to send, the peer hangs up at once and the client must say "cut".
            if (!data.empty()) talk.Read(1);
        });
    };
    // In order: nothing at all, a length of 1 << 32, the reserved opcode 3, a continuation with
    // nothing to continue, a ping of 256 bytes where 125 is the limit, and a byte that is not
    // UTF-8.
    const struct {
        std::string sent, problem;
    } BROKEN[] = {
        {"", "cut"},
        {"\x81\x7F\0\0\0\1\0\0\0\0"s, "too large"},
        {"\x83\x01x", "protocol"},
        {"\x80\x01x", "protocol"},
        {"\x89\x7E\x01\x00", "protocol"},
        {"\x81\x01\xFF", "UTF-8"}};
    for (const auto& [sent, expected] : BROKEN) {
        auto peer = peerThatSends(sent);
        happened.clear();
        Open(peer->Address("ws"));
        RunUntil([&] { return happened.size() == 2; });
        // The error must stay the last event, with neither a second one nor a "closed" after it.
        for (int n = 0; n < 3; ++n) runtime.RunFrame(0.01);
        EXPECT_THAT(happened, ElementsAre("open", "error"));
        EXPECT_THAT(problem, testing::HasSubstr(expected));
    }

    Peer refusing([](Peer::Talk& talk) {
        talk.ReadUntil("\r\n\r\n");
        talk.Write("HTTP/1.1 403 Forbidden\r\n\r\n");
    });
    Peer untrusted([](Peer::Talk& talk) { AcceptHandshake(talk); }, true);
    for (const std::string& address :
         {refusing.Address("ws"), untrusted.Address("wss"), "ws://example.com/"s, "http://localhost/"s,
          refusing.Address("ws") + "/a b"}) {
        SCOPED_TRACE(address);
        happened.clear();
        Open(address);
        // Even an address that can be rejected at once is reported from a later frame and not
        // inside Open, so a handler added right after Open still hears it.
        EXPECT_THAT(happened, ElementsAre());
        RunUntil([&] { return !happened.empty(); });
        EXPECT_THAT(happened, ElementsAre("error"));
    }
}

}
