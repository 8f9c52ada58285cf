// Has new best runs looked at before they count: by the game, started with -replay-validator, which plays
// them again.
//
// A service that is away or busy stops nobody. The run is stored and takes its places, and is looked at as
// soon as the service has time: what it reaches is paid then, or it is deleted.
#pragma once

#include <boost/asio/awaitable.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <chrono>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "src/server/levels/Runs.h"
#include "src/server/net/Turns.h"

namespace Brastel {

class Server;

class RunValidator {
public:
    // On this machine; 0 when there is none.
    RunValidator(Server& server, uint16_t port) : server(server), port(port) {}

    // Of what a player has just sent. VALIDATION_ERROR: there was no answer in time, or the service can't
    // load the level. Without a state the call has to say once more whether it is worth asking: the player's
    // run before it may have been the same, sent again as its answer got lost.
    boost::asio::awaitable<void> Check(std::shared_ptr<RunToCheck> run);

    // Looks at the runs that got no answer, as long as there is a service.
    boost::asio::awaitable<void> CheckLateOnes();

private:
    using Stream = boost::beast::tcp_stream;
    // Empty when the service is away.
    using Answer = std::optional<RunState>;
    boost::asio::awaitable<Answer> Ask(
        Stream& stream, const Run& run, const Bytes& replay,
        std::chrono::steady_clock::duration longest) const;
    boost::asio::awaitable<void> CheckAllLateOnes();
    std::vector<std::string> ListLateOnes(ListWalk& walk);
    boost::asio::awaitable<Answer> AskAgain(Stream& stream, const std::string& runId) const;
    void Settle(const std::string& runId, RunState state);

    Server& server;
    const uint16_t port;
    Turns players{1};  // each for one run, so that nobody keeps the service busy alone
    Turns service{1};  // it does one thing after the other
    struct LateLook {
        Stream stream;
        bool isInterrupted = false;
    };
    std::weak_ptr<LateLook> lateLook;  // while there is one; it gives way to players
    struct FailedLook {
        std::chrono::steady_clock::duration pause{};
        std::chrono::steady_clock::time_point next;
    };
    std::map<std::string, FailedLook> failedLooks;  // at late runs that it didn't get done with
};

}
