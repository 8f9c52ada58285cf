// Has new best runs looked at before they count: by the game, started with -replay-validator, which plays
// them again.
#pragma once

#include <boost/asio/awaitable.hpp>
#include <cstdint>
#include <string>

#include "engine/data/Json.h"

namespace Brastel {

class Server;

enum class RunVerdict { UNKNOWN, CONFIRMED, REFUSED };

class RunValidator {
public:
    // On this machine; 0 when there is none.
    RunValidator(Server& server, uint16_t port) : server(server), port(port) {}

    // Of what a player sends to run/addRun. Unknown when the run takes no place, or when the service is away
    // or busy: that stops nobody.
    boost::asio::awaitable<RunVerdict> Check(const std::string& userId, const std::string& request);
    // Notes at the stored run that it was confirmed.
    void NoteConfirmed(const std::string& request);

private:
    bool TakesPlace(const std::string& userId, const Json& run) const;
    boost::asio::awaitable<RunVerdict> Ask(const Json& run);

    Server& server;
    uint16_t port;
};

}
