// Has new best runs looked at before they count: by the game, started with -replay-validator, which plays
// them again.
//
// A service that is away or busy stops nobody. The run is stored and takes its places, and is looked at as
// soon as the service has time: what it reaches is paid then, or it is deleted.
#pragma once

#include <boost/asio/awaitable.hpp>
#include <chrono>
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "engine/data/Json.h"
#include "src/shared/records/levels/Run.h"

namespace Brastel {

class Server;

class RunValidator {
public:
    // On this machine; 0 when there is none.
    RunValidator(Server& server, uint16_t port) : server(server), port(port) {}

    // Of what a player sends to run/addRun. VALIDATION_ERROR: there was no answer in time. NOT_VALIDATED:
    // nobody was asked, as the run takes no place, or the service can't load its level.
    boost::asio::awaitable<RunState> Check(const std::string& userId, const std::string& request);

    // Looks at the runs that got no answer, as long as there is a service.
    boost::asio::awaitable<void> CheckLateOnes();

private:
    // Empty when nobody needs to be asked about it.
    std::optional<Json> ReadWorthwhile(const std::string& userId, const std::string& request) const;
    bool IsWorthAsking(const std::string& userId, const Json& run) const;
    // Empty when the service is away.
    using Answer = std::optional<RunState>;
    boost::asio::awaitable<Answer> Ask(Json run, std::chrono::seconds longest) const;
    boost::asio::awaitable<void> CheckAllLateOnes();
    boost::asio::awaitable<Answer> AskAgain(const std::string& runId) const;
    void Settle(const std::string& runId, RunState state);

    Server& server;
    const uint16_t port;
    std::set<std::string> waitingUsers;      // each for one run, so that nobody keeps the service busy alone
    std::map<std::string, int> failedLooks;  // at late runs that it didn't get done with
};

}
