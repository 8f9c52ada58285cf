// The line to a match server, over a real connection.
#include "src/client/backend/MatchConnection.h"

#include <atomic>

#include "src/client/backend/ServerAddress.h"
#include "tests/client/backend/ServerInTest.h"
#include "tests/engine/net/NetFixture.h"

namespace Brastel {

// Leads one connection through its life: first opening, a cut, a new line, silence, another new
// line, and a cut after the match is over.
TEST_F(NetFixture, AMatchIsReachedAgainUntilItIsOver) {
    std::atomic<int> pings = 0;
    // The test changes these while the server's thread reads them.
    std::atomic<bool> cuts = true, isSilent = false;
    ServerInTest server(
        [](const std::string&, const std::string&) { return std::string(); },
        [&](const std::string& text) -> std::string {
            const Json message = Json::Parse(text);
            // Without a cut the client gets three lines: one that isn't JSON, one without a type,
            // and its own message back.
            if (message["type"].ToText() != "PING") return cuts ? "cut" : "no JSON\n{}\n" + text;
            // Sends nothing but keeps the line open, unlike "cut".
            if (isSilent) return "";
            ++pings;
            return Json::Record({{"type", "PONG"}, {"time", message["time"]}}).ToString();
        });
    auto* connection = runtime.AddScene("match").Add()->Add<MatchConnection>();
    int opened = 0;
    bool isOver = false;
    std::string heard;
    connection->onFirstOpen.Add(connection, [&] { ++opened; });
    connection->onMessage.Add(connection, [&](SocketJsonMessageType type, const Json& message) {
        heard += std::string(EnumName(type)) + message["emote"].ToText();
    });
    connection->shouldReconnect = [&] { return !isOver; };
    connection->Connect(GetServerSocketUrl() + "/live", "T");
    RunUntil([&] { return opened == 1 && pings > 0; });

    connection->Send(SocketJsonMessageType::EMOTE, Json::Record({{"emote", "wave"}}));
    RunUntil([&] { return !connection->IsConnected(); });
    cuts = false;
    // The pause before a new attempt is 3 seconds: after 2.9 there is no line yet, after 3.1 there
    // is.
    runtime.RunFrame(2.9);
    EXPECT_FALSE(connection->IsConnected());
    runtime.RunFrame(0.2);
    RunUntil([&] { return connection->IsConnected(); });
    EXPECT_EQ(opened, 1);

    // What makes no sense is passed over.
    connection->Send(SocketJsonMessageType::EMOTE, Json::Record({{"emote", "wave"}}));
    // The first wave was lost with the cut, so exactly one is heard, and neither of the two
    // senseless lines adds to it.
    RunUntil([&] { return heard == "EMOTEwave"; });

    // A line on which nothing is heard is none.
    isSilent = true;
    // Without any PONG the client gives up the line by itself within 5 seconds.
    for (int n = 0; n < 5 && connection->IsConnected(); ++n) runtime.RunFrame(1);
    EXPECT_FALSE(connection->IsConnected());
    isSilent = false;
    runtime.RunFrame(3.1);
    RunUntil([&] { return connection->IsConnected(); });

    isOver = true;
    cuts = true;
    connection->Send(SocketJsonMessageType::LEAVE);
    RunUntil([&] { return !connection->IsConnected(); });
    // Longer than the pause of 3 seconds, so a new attempt would have been made if shouldReconnect
    // still allowed it.
    runtime.RunFrame(4);
    EXPECT_FALSE(connection->IsConnected());
}

}
