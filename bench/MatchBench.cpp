// A second of 60 races with 8 players each: every player sends where he was and asks whether the connection
// still holds. One core has to do it in far less than a second, beside everything else.
#include <benchmark/benchmark.h>

#include "engine/data/JsonBinding.h"
#include "src/server/Server.h"
#include "src/server/match/Match.h"

namespace Brastel {

namespace {

// Plays seconds of many races against a server in the same process, without a network. MakeRace()
// sets up a match with numbered tokens, and the benchmark connects a counting connection for each
// of them. A round moves the server's clock by a second, delivers one binary and one text message
// per player, then advances all matches 20 times.
constexpr int RACES = 60, PLAYERS = 8;

class CountingConnection : public Connection {
public:
    // Messages are counted and dropped, so the cost of sending them over a network isn't in the
    // result.
    void SendText(std::shared_ptr<const std::string>) override { ++sent; }
    void SendBinary(std::shared_ptr<const Bytes>) override { ++sent; }
    void Close(uint16_t) override {}
    int64_t sent = 0;
};

std::unique_ptr<Match> MakeRace(Server& server, int number) {
    auto params = std::make_shared<RaceGameParams>();
    params->levelId = "night_walk";
    params->levelVersion = 1;
    params->durationSeconds = 900;
    MatchSetup setup{.id = "race" + std::to_string(number), .params = params};
    for (int n = 1; n <= PLAYERS; ++n) {
        MatchMember& member = setup.members.emplace_back();
        member.player.playerId = n;
        member.player.id = "user" + std::to_string(n);
        member.token = "token" + std::to_string(n);
    }
    return MakeMatch(server, setup);
}

}

static void SecondOfRaces(benchmark::State& state) {
    Server server({});
    // Declared after the server, so the matches are destroyed before it.
    std::vector<std::unique_ptr<Match>> races;
    std::vector<std::shared_ptr<CountingConnection>> connections;
    for (int number = 0; number < RACES; ++number) {
        Match& race = *races.emplace_back(MakeRace(server, number));
        for (int n = 1; n <= PLAYERS; ++n) {
            connections.push_back(std::make_shared<CountingConnection>());
            // The token must be spelled as in MakeRace(), since the result is used without a
            // check.
            race.Connect(*race.FindToken("token" + std::to_string(n)), connections.back());
        }
        race.Advance();
    }
    const Bytes frame(800);  // the usual size of 20 snapshots
    const std::string ping = R"({"type":"PING","time":1893456000000})";
    for (auto _ : state) {
        // Time is moved by hand, so a round needn't wait for its second to pass.
        server.clock.offset = server.clock.offset + TimeSpan::FromSeconds(1);
        for (const auto& connection : connections) {
            // 480 players make 960 incoming messages a round.
            connection->onBinary(frame);
            connection->onText(ping);
        }
        for (int step = 0; step < 20; ++step) {
            for (const auto& race : races) race->Advance();
        }
    }
    int64_t sent = 0;
    for (const auto& connection : connections) sent += connection->sent;
    // Includes what was sent while the players joined, spread over all rounds.
    state.counters["messages"] = double(sent) / double(state.iterations());
}
// 200 rounds are 200 seconds of play, well within the 900 a race lasts.
BENCHMARK(SecondOfRaces)->Unit(benchmark::kMillisecond)->Iterations(200);

}
