/*
 * Opens a WebSocket, hands its texts and frames on as events, and replaces the socket after a
 * loss. Connect stores address and token, from which Open builds a new socket each time, so a
 * retry needs nothing from the caller. Once open, CheckHealth sends pings, and TakeText notes the
 * pongs. A close, an error and a silence all end in Lose, which asks shouldReconnect and leaves
 * the next Open to OpenLater.
 */
#include "src/client/backend/MatchConnection.h"

#include "engine/base/Log.h"
#include "engine/data/DateTime.h"
#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(MatchConnection)

// --- Open and closed --------------------------------------------------------------------------------------

void MatchConnection::Connect(std::string newUrl, std::string newToken) {
    // Also stops a waiting OpenLater, which would otherwise replace the new socket by a second one
    // soon after.
    Disconnect();
    url = std::move(newUrl);
    token = std::move(newToken);
    firstConnection = true;
    latency = 0;
    received = sent = {};
    Open();
}

void MatchConnection::Open() {
    if (url.empty()) return Log::Error("websocket url is empty");
    Log::Info("connecting socket to " + url);
    socket = std::make_unique<WebSocket>(url + "?token=" + token);
    socket->onOpen.Add(this, [this] { TakeOpen(); });
    socket->onClosed.Add(this, [this](uint16_t code, const std::string& reason) {
        Log::Info("socket close code=" + std::to_string(code) + " message=" + reason);
        Lose();
    });
    socket->onError.Add(this, [this](const std::string& problem, int) {
        Log::Info("socket error message=" + problem);
        Lose();
    });
    socket->onText.Add(this, [this](const std::string& text) { TakeText(text); });
    socket->onBinary.Add(this, [this](const std::shared_ptr<const Bytes>& frame) {
        received.bytes += frame->size();
        onFrame.Raise(frame);
    });
    socket->Open();
}

void MatchConnection::Disconnect() {
    healthCheck.Stop();
    reconnecting.Stop();
    socket = nullptr;
}

void MatchConnection::TakeOpen() {
    Log::Info(firstConnection ? "socket connected (first)" : "socket connected");
    healthCheck = Run(CheckHealth());
    if (std::exchange(firstConnection, false)) onFirstOpen.Raise();
}

void MatchConnection::Lose() {
    Disconnect();
    // An unset shouldReconnect counts as no: the connection then stays closed until Connect.
    if (shouldReconnect && shouldReconnect()) reconnecting = Run(OpenLater());
}

Routine MatchConnection::OpenLater() {
    co_await RealSeconds(RECONNECT_DELAY);
    Open();
}

Routine MatchConnection::CheckHealth() {
    // Silence is counted from the opening. After a reconnect the last pong is at least
    // RECONNECT_DELAY old, and the first check could end the new socket at once.
    lastReceivedPongTime = GetClock().realTime;
    while (IsConnected()) {
        Send(SocketJsonMessageType::PING, Json::Record({{"time", DateTime::Now().ToTimestamp()}}));
        if (GetClock().realTime - lastReceivedPongTime > double(TIMEOUT)) {
            Log::Info("socket timeout");
            Lose();
            co_return;
        }
        co_await RealSeconds(PING_INTERVAL);
    }
}

// --- Messages ---------------------------------------------------------------------------------------------

void MatchConnection::TakeText(const std::string& text) {
    try {
        const Json message = Json::Parse(text);
        SocketJsonMessageType type{};
        if (!TryParseEnum(message["type"].ToText(), type))
            throw InvalidDataError("an unknown type of message");
        if (type == SocketJsonMessageType::PONG) {
            lastReceivedPongTime = GetClock().realTime;
            // The pong carries a time, taken as that of the ping: sent at 5000 and read at 5080
            // gives 80.
            latency = DateTime::Now().ToTimestamp() - message["time"].ToInt64();
        } else {
            onMessage.Raise(type, message);
        }
    } catch (...) {
        Log::Error("can't read a message of the match: " + Log::CurrentException());
    }
}

void MatchConnection::Send(SocketJsonMessageType type, Json message) {
    if (!socket) return;
    message.Set("type", Json(type));
    socket->SendText(message.ToString());
}

void MatchConnection::SendFrame(ByteSpan frame) {
    if (!IsConnected()) return;
    sent.bytes += frame.size();
    socket->SendBinary(frame);
}

void MatchConnection::Update() {
    // Count empties the byte counters, so each figure covers the time since the last count, a
    // little over METRICS_DELAY: 51200 bytes give 50.
    if (GetClock().realTime - lastMetricsTime <= double(METRICS_DELAY)) return;
    lastMetricsTime = GetClock().realTime;
    received.Count();
    sent.Count();
}

}
