/*
 * Speaks the client's side of the WebSocket protocol over a connection that libcurl makes.
 * WebSocket::Open creates a WebSocketConnection and gives it to a service, which polls it once a
 * frame; the socket itself keeps just a weak link. When libcurl reports that it is connected,
 * Greet sends the upgrade request, TakeHandshake checks the reply, and from then on Receive feeds
 * the bytes to the MessageReader and raises events on the owner. Frames to send queue up in
 * `unsent`, and Flush passes them on as the system takes them.
 */
#include "engine/net/WebSocket.h"

#include <openssl/sha.h>

#include <algorithm>
#include <array>
#include <deque>
#include <limits>
#include <vector>

#include "engine/base/Error.h"
#include "engine/base/Random.h"
#include "engine/data/NumberText.h"
#include "engine/data/Text.h"
#include "engine/files/Base64.h"
#include "engine/net/Origin.h"
#include "engine/net/Transfer.h"
#include "engine/net/WebSocketFrames.h"
#include "engine/object/Runtime.h"

namespace Brastel {

namespace {

constexpr size_t LARGEST_HANDSHAKE = 16 << 10;
constexpr size_t MOST_IN_A_FRAME = 8 << 20;  // a peer that sends without end must not hold a frame up
// The clock doesn't get past infinity, so an open connection may stay silent for as long as it
// likes.
constexpr double NEVER = std::numeric_limits<double>::infinity();
constexpr double HANDSHAKE_TIMEOUT = 30, CLOSE_TIMEOUT = 5;  // seconds

// What a server answers to `key` when it speaks the protocol.
std::string AcceptKey(const std::string& key) {
    std::string text = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    std::array<uint8_t, SHA_DIGEST_LENGTH> digest;
    SHA1(AsBytes(text).data(), text.size(), digest.data());
    return ToBase64(digest);
}

}

// One connection from its first step to its last. It outlives its socket to deliver what was sent and the
// close frame; `owner` is null then, and no event comes any more.
//
// libcurl connects: unlike Beast, which the servers use, it goes through proxies and knows servers by their
// pinned keys. Debian 12 has it without WebSockets, so their protocol is spoken here.
class WebSocketConnection : public Transfer {
public:
    WebSocketConnection(WebSocket& owner, const std::string& address);

    void Poll();
    bool HasEnded() const { return state == State::ENDED; }
    bool IsOpen() const { return state == State::OPEN; }
    void Send(FrameKind kind, ByteSpan data);
    void Close();

private:
    // HANDSHAKE runs from the request to the server's full reply. CLOSING starts with our close
    // frame and lasts until the server hangs up or the time is over. ENDED connections are removed
    // after the round of polling.
    enum class State { CONNECTING, HANDSHAKE, OPEN, CLOSING, ENDED };

    void End(CURLcode result) override;  // of connecting
    void Greet();
    void Receive();
    void TakeHandshake(ByteSpan piece);
    void TakeMessage(Message message);
    void TakeClose(ByteSpan reason);
    void Flush();
    void SendClose(uint16_t code);
    void Fail(const std::string& why, int status = 0);

    WebSocket* owner;
    State state = State::CONNECTING;
    Origin origin;
    std::string authority;  // host and port as they stand in an address
    std::string problem;    // why there is no connection; reported in the next frame
    std::string key, handshake;
    double deadline = NEVER;
    std::deque<Bytes> unsent;
    size_t sent = 0;  // of the first one
    MessageReader reader;
};

namespace {

struct WebSocketConnections {
    WebSocketConnections() {
        Runtime::Current().AddPhaseWork(FramePhase::CALLBACKS, [this] {
            // Events may open others.
            for (size_t n = 0; n < all.size(); ++n) std::shared_ptr(all[n])->Poll();
            // Waits until the loop is through, because a connection can end while its own Poll is
            // still running.
            std::erase_if(all, [](const auto& connection) { return connection->HasEnded(); });
        });
    }

    std::vector<std::shared_ptr<WebSocketConnection>> all;
};

}

WebSocketConnection::WebSocketConnection(WebSocket& owner, const std::string& address) : owner(&owner) {
    try {
        origin = ParseOrigin(address, "ws");
    } catch (const ArgumentError& error) {
        // Kept for Poll to report, so that Open raises no event before it has returned.
        problem = error.what();
        return;
    }
    // An IPv6 host gets back the brackets that ParseOrigin took off, or its colons would run into
    // the port: "::1" and "80" give "[::1]:80".
    authority = origin.host.find(':') == std::string::npos ? origin.host : "[" + origin.host + "]";
    authority += ":" + origin.port;
    Set(CURLOPT_URL, ((origin.isSecure ? "https://" : "http://") + authority).c_str());
    // libcurl stops once the connection stands, with TLS if the address asks for it. The bytes
    // after that go through curl_easy_send and curl_easy_recv.
    Set(CURLOPT_CONNECT_ONLY, 1L);
    // The Upgrade header belongs to HTTP/1.1, so the server must not be offered HTTP/2.
    Set(CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
    Set(CURLOPT_CONNECTTIMEOUT, long(HANDSHAKE_TIMEOUT));
    if (!origin.isSecure) Set(CURLOPT_PROXY, "");  // it leads to this machine
    UsePinnedKey(origin);
    Start();
}

void WebSocketConnection::End(CURLcode result) {
    if (result != CURLE_OK) {
        problem = Reason(result);
    } else if (!HasEnded()) {
        Greet();
    }
}

void WebSocketConnection::Greet() {
    state = State::HANDSHAKE;
    deadline = GetClock().realTime + HANDSHAKE_TIMEOUT;
    key = ToBase64(Random::SecureBytes(16));
    const bool isUsualPort = origin.port == (origin.isSecure ? "443" : "80");
    // The scheme's own port is left out, so "example.com:443" becomes "example.com" for wss. The
    // authority ends with a port in any case, so the last colon is the right one even after IPv6
    // brackets.
    const std::string host = isUsualPort ? authority.substr(0, authority.rfind(':')) : authority;
    const std::string text = "GET " + origin.target + " HTTP/1.1\r\nHost: " + host +
                             "\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Key: " + key +
                             "\r\nSec-WebSocket-Version: 13\r\nUser-Agent: Brastel\r\n\r\n";
    unsent.emplace_back(text.begin(), text.end());
    Flush();
}

void WebSocketConnection::Poll() {
    if (!problem.empty()) return Fail(problem);
    // While it is connecting, libcurl moves it on, and there is nothing to read or send yet.
    if (state == State::CONNECTING || HasEnded()) return;
    try {
        Receive();
    } catch (const MessageReader::BrokenPeer& broken) {
        // Tells the server the reason first, as Fail ends the connection and nothing is sent after
        // it.
        SendClose(broken.code);
        Fail(broken.why);
    }
    if (HasEnded()) return;
    Flush();
    if (GetClock().realTime > deadline) Fail("the server doesn't answer");
}

void WebSocketConnection::Receive() {
    std::array<uint8_t, 64 << 10> piece;
    for (size_t total = 0; total < MOST_IN_A_FRAME;) {
        size_t count = 0;
        CURLcode result = curl_easy_recv(handle, piece.data(), piece.size(), &count);
        if (result == CURLE_AGAIN) return;
        // This is also how a closing connection ends normally, when the server hangs up. Its owner
        // is null by then, so no error is raised.
        if (result != CURLE_OK || count == 0) return Fail("the connection was cut");
        total += count;
        if (state == State::HANDSHAKE) {
            TakeHandshake(ByteSpan(piece).first(count));
        } else {
            reader.Add(ByteSpan(piece).first(count));
        }
        // One piece can hold several messages, or the end of the handshake and the first of them.
        // The state is checked each time, since handling a message may end the connection.
        while (!HasEnded() && state != State::HANDSHAKE) {
            std::optional<Message> message = reader.Next();
            if (!message) break;
            TakeMessage(std::move(*message));
        }
        if (HasEnded()) return;
    }
}

void WebSocketConnection::TakeHandshake(ByteSpan piece) {
    handshake += AsText(piece);
    const size_t end = handshake.find("\r\n\r\n");
    if (end == std::string::npos) {
        if (handshake.size() > LARGEST_HANDSHAKE) Fail("the server speaks another protocol");
        return;
    }
    // Keeps the last line break, so that the final header line ends like the others.
    const std::string_view head = std::string_view(handshake).substr(0, end + 2);
    // Header names may come in any case, but the key must match exactly. So the place is found in
    // the lowercase copy and the value cut from the original.
    const size_t line = ToLower(head).find("\r\nsec-websocket-accept:");
    std::string_view acceptKey;
    if (line != std::string::npos) acceptKey = head.substr(head.find(':', line) + 1);
    if (!head.starts_with("HTTP/1.1 101") ||
        Trim(acceptKey.substr(0, acceptKey.find('\r'))) != AcceptKey(key)) {
        int status = 0;
        // From "HTTP/1.1 403 Forbidden" it takes the three characters after the first space,
        // "403". Without a space, npos + 1 is 0 and it tries the start of the line.
        TryParseNumber(head.substr(std::min(head.find(' ') + 1, head.size()), 3), status);
        return Fail("the server refuses: " + std::string(head.substr(0, head.find('\r'))), status);
    }
    // What follows the blank line already belongs to the first frames and would be lost otherwise.
    reader.Add(AsBytes(handshake).subspan(end + 4));
    // Set before the event, so that a handler of onOpen can send at once.
    state = State::OPEN;
    deadline = NEVER;
    if (owner) owner->onOpen.Raise();
}

void WebSocketConnection::TakeMessage(Message message) {
    switch (message.kind) {
        case FrameKind::TEXT:
            if (owner) owner->onText.Raise(std::string(AsText(message.data)));
            break;
        case FrameKind::BINARY:
            if (owner) owner->onBinary.Raise(std::make_shared<const Bytes>(std::move(message.data)));
            break;
        case FrameKind::PING:
            Send(FrameKind::PONG, message.data);
            break;
        case FrameKind::CLOSE:
            TakeClose(message.data);
            break;
        default:
            break;
    }
}

void WebSocketConnection::TakeClose(ByteSpan reason) {
    // The code stands in the first two bytes, high one first: 0x03 0xE8 is 1000. The text follows
    // them; a shorter body has neither.
    uint16_t code = reason.size() < 2 ? uint16_t(NO_CODE) : uint16_t(reason[0] << 8 | reason[1]);
    if (IsOpen()) SendClose(NORMAL);  // it is then for the server to hang up
    if (!owner) return;
    std::string text(AsText(reason.subspan(std::min<size_t>(reason.size(), 2))));
    // The owner is let go before the event, so a handler may close or destroy its socket, and no
    // second event follows.
    std::exchange(owner, nullptr)->onClosed.Raise(code, text);
}

// Outside OPEN the data is dropped without a word. That also keeps anything from following the
// close frame.
void WebSocketConnection::Send(FrameKind kind, ByteSpan data) {
    if (!IsOpen()) return;
    unsent.push_back(MakeFrame(kind, data));
    Flush();
}

// Sends as much as the system takes now. What is left over is offered again exactly as it was.
void WebSocketConnection::Flush() {
    while (!unsent.empty()) {
        size_t count = 0;
        const Bytes& frame = unsent.front();
        CURLcode result = curl_easy_send(handle, frame.data() + sent, frame.size() - sent, &count);
        if (result != CURLE_OK) return;  // full for now; or cut, which the next reading tells
        // Of a frame of 1000 bytes the system may take 600; the next attempt then offers the 400
        // from there on.
        sent += count;
        if (sent < frame.size()) continue;
        unsent.pop_front();
        sent = 0;
    }
}

void WebSocketConnection::SendClose(uint16_t code) {
    // Has to come before the change of state, because Send takes nothing once the connection is
    // CLOSING.
    Send(FrameKind::CLOSE, Bytes{uint8_t(code >> 8), uint8_t(code)});
    state = State::CLOSING;
    deadline = GetClock().realTime + CLOSE_TIMEOUT;
}

// An open connection says goodbye and lives on in the service until that is done. One that is
// still connecting or shaking hands ends at once, and one that is closing already is left to
// finish.
void WebSocketConnection::Close() {
    owner = nullptr;
    if (IsOpen()) {
        SendClose(NORMAL);
    } else if (state != State::CLOSING) {
        state = State::ENDED;
    }
}

// Clears the owner like TakeClose does, so a connection raises at most one of onClosed and
// onError.
void WebSocketConnection::Fail(const std::string& why, int status) {
    state = State::ENDED;
    if (owner) std::exchange(owner, nullptr)->onError.Raise(why, status);
}

WebSocket::WebSocket(std::string address) : address(std::move(address)) {}
// The connection holds a plain pointer to this socket and may outlive it. Close clears that
// pointer.
WebSocket::~WebSocket() { Close(); }

void WebSocket::Open() {
    auto made = std::make_shared<WebSocketConnection>(*this, address);
    Runtime::Current().Service<WebSocketConnections>().all.push_back(made);
    connection = made;
}

void WebSocket::Close() {
    if (auto open = connection.lock()) open->Close();
    connection.reset();
}

bool WebSocket::IsOpen() const {
    auto open = connection.lock();
    return open && open->IsOpen();
}

void WebSocket::SendText(std::string_view text) {
    if (auto open = connection.lock()) open->Send(FrameKind::TEXT, AsBytes(text));
}

void WebSocket::SendBinary(ByteSpan data) {
    if (auto open = connection.lock()) open->Send(FrameKind::BINARY, data);
}

}
