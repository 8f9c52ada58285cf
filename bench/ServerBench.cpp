// The server as clients reach it: over real sockets, on a thread of its own. Where the machine has other work
// to do, the delays are longer; the time that the server's thread has worked is not.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cstring>

#include "bench/ThreadTime.h"
#include "engine/files/Base64.h"
#include "engine/net/HttpCall.h"
#include "engine/net/WebSocket.h"
#include "engine/object/Object.h"
#include "engine/object/Runtime.h"
#include "engine/object/Scene.h"
#include "src/server/ServerThread.h"
#include "src/server/match/Matches.h"
#include "src/shared/records/match/GameParams.h"

namespace Brastel {

namespace {

// A real server runs on its own thread while this thread plays all of its clients, through sockets
// in one benchmark and HTTP calls in the other. Two things are measured apart: delays, by this
// steady clock on the client side, and work, by the processor time of the server's thread, which
// becomes the benchmark's time. The clients advance only while runtime.RunFrame is called, so the
// waits are loops around it.
double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// The clock is read inside Run so that it counts the server's thread and not the caller's. Run has
// to finish before it returns, as the result is a local variable.
double GetWork(ServerThread& server) {
    double seconds = 0;
    server.Run([&](Server&) { seconds = ThreadSeconds(); });
    return seconds;
}

// That many hundredths of the values are below it.
double Percentile(std::vector<double>& values, size_t hundredths) {
    if (values.empty()) return 0;
    const auto place = values.begin() + ptrdiff_t(values.size() * hundredths / 100);
    // Only the wanted place is put in order, which shuffles the caller's vector. Of 200 values, 99
    // picks index 198; 100 would point past the end and is held to index 199, the largest.
    std::ranges::nth_element(values, std::min(place, values.end() - 1));
    return *std::min(place, values.end() - 1);
}

// --- races ------------------------------------------------------------------------------------------------

constexpr int RACES = 60, PLAYERS = 8;
constexpr size_t FRAME = 800,
                 SENT_AT = 4;  // bytes: the usual size of 20 snapshots, and where the time stands

// The tokens have the form race.player, such as 3.5 for player 5 of race 3. Racers builds the same
// strings to connect, so the two must change together.
MatchSetup MakeRace(int race) {
    auto params = std::make_shared<RaceGameParams>();
    params->levelId = "night_walk";
    params->levelVersion = 1;
    params->durationSeconds = 900;
    MatchSetup setup{.id = "race" + std::to_string(race), .params = params};
    for (int n = 1; n <= PLAYERS; ++n) {
        MatchMember& member = setup.members.emplace_back();
        member.player.playerId = n;
        member.player.id = "user" + std::to_string(n);
        member.token = std::to_string(race) + "." + std::to_string(n);
    }
    return setup;
}

class Racers {
public:
    explicit Racers(ServerThread& server) {
        // Cutting the first four characters takes off "http" and leaves the rest from "://" on,
        // which makes a ws address.
        const std::string address = "ws" + server.Address().substr(4) + "/match?token=";
        for (int race = 0; race < RACES; ++race) {
            // The race has to be started before its players connect, as their tokens belong to it.
            server.Run(
                [&](Server& made) { made.store.Commit([&] { made.matches->Start(MakeRace(race)); }); });
            for (int n = 1; n <= PLAYERS; ++n) {
                const std::string token = std::to_string(race) + "." + std::to_string(n);
                WebSocket& line = *lines.emplace_back(std::make_unique<WebSocket>(address + token));
                line.onBinary.Add(owner, [this](const std::shared_ptr<const Bytes>& frame) {
                    double sent = 0;
                    // Copied byte by byte because a double at offset 4 may not be aligned.
                    std::memcpy(&sent, frame->data() + SENT_AT, sizeof sent);
                    delays.push_back(Now() - sent);
                });
                line.Open();
            }
        }
        while (!std::ranges::all_of(lines, [](auto& line) { return line->IsOpen(); }))
            runtime.RunFrame(0.001);
    }

    // Everybody tells once where he was, at a moment of his own, and asks whether the line still holds.
    void RaceForASecond() {
        const double start = Now();
        for (size_t n = 0; n < lines.size(); runtime.RunFrame(0.001)) {
            while (n < lines.size() && Now() - start >= double(n) / double(lines.size())) Tell(*lines[n++]);
        }
    }

    std::vector<double> delays;  // seconds from one player to another

private:
    void Tell(WebSocket& line) {
        Bytes frame(FRAME);
        // Sender and receiver share this process and its steady clock, so the receiver can
        // subtract this time directly.
        const double now = Now();
        std::memcpy(frame.data() + SENT_AT, &now, sizeof now);
        line.SendBinary(frame);
        line.SendText(R"({"type":"PING","time":1893456000000})");
    }

    // Members are destroyed in reverse order: the lines go first, while the owner of their
    // callbacks and the runtime still exist.
    Runtime runtime;
    const Ref<Tracked> owner = &runtime.AddScene("bench").Root();
    std::vector<std::unique_ptr<WebSocket>> lines;
};

}

static void RacesOverSockets(benchmark::State& state) {
    ServerThread server{ServerOptions{}};
    Racers racers(server);
    // Read once the lines are open, so connecting is not charged to the first iteration.
    double work = GetWork(server);
    for (auto _ : state) {
        racers.RaceForASecond();
        const double now = GetWork(server);
        // Takes the work since the last reading and keeps the new one: readings of 0.50 and 0.53
        // give 0.03 seconds.
        state.SetIterationTime(now - std::exchange(work, now));
    }
    state.counters["delay_ms"] = Percentile(racers.delays, 50) * 1000;
    state.counters["delay_of_99_ms"] = Percentile(racers.delays, 99) * 1000;
}
BENCHMARK(RacesOverSockets)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(20);

// --- calls ------------------------------------------------------------------------------------------------

static void MixedCallsAtOnce(benchmark::State& state) {
    constexpr int CALLS = 200, CALLERS = 20;
    ServerThread server{ServerOptions{}};
    Runtime runtime;
    const auto send = [&](const std::string& path, const Json& body, const std::string& token = "") {
        return HttpCall(
            {.url = server.Address() + path,
             .headers = {{"Authorization", "Bearer " + token}},
             .body = body.ToString()});
    };
    const auto wait = [&](const HttpCall& call) {
        while (!call.HasEnded()) runtime.RunFrame(0.001);
        return Json::Parse(call.Text());
    };
    const Json start = Json::Record({{"language", "EN"}, {"appVersion", "1.8.0"}, {"attribution", nullptr}});
    std::vector<std::string> tokens;
    for (int n = 0; n < CALLERS; ++n) {
        // The 32 bytes all equal n, so the callers sign in as 20 different devices.
        const Json device =
            Json::Record({{"provider", "anonymous"}, {"device", ToBase64(Bytes(32, uint8_t(n)))}});
        tokens.push_back(wait(send("/auth/signIn", device))["accessToken"].ToText());
        wait(send("/call/user/initializeUser", start, tokens.back()));
    }
    const Json level = Json::Record({{"levelId", "night_walk"}, {"levelVersion", 1}});
    const std::pair<const char*, Json> kinds[] = {
        {"user/initializeUser", start},           {"user/setCountry", Json::Record({{"country", "FR"}})},
        {"run/getBestGlobalWorldRuns", level},    {"leaderboard/getWorldLeaderboard", Json::Record()},
        {"user/checkShopOffers", Json::Record()},
    };
    std::vector<double> delays;
    double work = GetWork(server);
    for (auto _ : state) {
        const double begin = Now();
        std::vector<HttpCall> calls;
        for (int n = 0; n < CALLS; ++n) {
            // The 200 calls make 40 of each kind and 10 for each caller. As 5 divides 20, a caller
            // sends the same kind each time: caller 7 only asks for kind 2.
            const auto& [route, body] = kinds[n % std::size(kinds)];
            calls.push_back(send(std::string("/call/") + route, body, tokens[n % CALLERS]));
        }
        while (!calls.empty()) {
            runtime.RunFrame(0.001);
            // Calls found ended in the same frame share one delay. It counts from the start of the
            // batch, so time spent waiting behind other calls is part of it.
            const size_t ended = std::erase_if(calls, [](const HttpCall& call) { return call.HasEnded(); });
            delays.insert(delays.end(), ended, Now() - begin);
        }
        const double now = GetWork(server);
        state.SetIterationTime(now - std::exchange(work, now));
    }
    state.counters["answer_ms"] = Percentile(delays, 50) * 1000;
    // The hundredth percentile is the slowest answer of all iterations together.
    state.counters["last_answer_ms"] = Percentile(delays, 100) * 1000;
}
BENCHMARK(MixedCallsAtOnce)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(20);

}
