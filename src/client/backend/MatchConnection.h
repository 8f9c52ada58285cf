// The line to the server of a race. It is kept alive by a ping each second, counts as lost when no answer has
// come for three, and is then opened again for as long as the owner wants it.
//
//     connection->onFirstOpen.Add(this, [this] { Run(StartRace()); });
//     connection->onMessage.Add(this, [this](SocketJsonMessageType type, const Json& message) { ... });
//     connection->onFrame.Add(this, [this](const std::shared_ptr<const Bytes>& frame) { ... });
//     connection->shouldReconnect = [this] { return !HasEnded(); };
//     connection->Connect(context.webSocketUrl, context.token);
//
// Messages come from strangers too. What a listener throws is logged, and that message is dropped.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/data/Json.h"
#include "engine/net/WebSocket.h"
#include "engine/object/Object.h"
#include "src/shared/records/match/MatchMessages.h"

namespace Brastel {

class MatchConnection final : public Component {
public:
    static constexpr float TIMEOUT = 3, RECONNECT_DELAY = 3, PING_INTERVAL = 1, METRICS_DELAY = 1;

    Event<> onFirstOpen;  // not when it is opened again
    Event<SocketJsonMessageType, const Json&> onMessage;
    Event<std::shared_ptr<const Bytes>> onFrame;
    std::function<bool()> shouldReconnect;

    void Connect(std::string url, std::string token);  // to a new game
    void Disconnect();
    bool IsConnected() const { return socket && socket->IsOpen(); }

    // Dropped while it isn't open.
    void Send(SocketJsonMessageType type, Json message = Json::Record());
    void SendFrame(ByteSpan frame);

    int64_t Latency() const { return latency; }                     // milliseconds, there and back
    float ReceivedBandwidth() const { return received.kilobytes; }  // of frames, in the last second
    float SentBandwidth() const { return sent.kilobytes; }

    void Update() override;
    void OnDestroy() override { Disconnect(); }

private:
    struct Traffic {
        size_t bytes = 0;
        float kilobytes = 0;
        void Count() { kilobytes = float(std::exchange(bytes, 0)) / 1024; }
    };

    void Open();
    void TakeOpen();
    void TakeText(const std::string& text);
    void Lose();
    Routine CheckHealth();
    Routine OpenLater();

    std::string url, token;
    std::unique_ptr<WebSocket> socket;
    bool firstConnection = false;
    RoutineHandle healthCheck, reconnecting;
    double lastReceivedPongTime = 0, lastMetricsTime = 0;
    int64_t latency = 0;
    Traffic received, sent;
};
DESCRIBE(MatchConnection)

}
