/*
 * Keeps the one server address of the program and what is derived from it. SetServer splits the
 * address, derives the names and sets the server; the getters go through Get, which chooses an
 * address itself when none was set. SetServerProblem writes into the same record, and a new
 * SetServer starts with an empty problem.
 */
#include "src/client/backend/ServerAddress.h"

#include <optional>

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/net/Origin.h"
#include "engine/net/PinnedKeys.h"
#include "engine/platform/Application.h"
#include "src/shared/records/Deployment.h"

namespace Brastel {

namespace {

constexpr std::string_view OWN_NAME = "own";

struct Server {
    std::string url, name, oldName;
    ServerProblem problem;
    bool isHere = false;
};
std::optional<Server> server;

const Server& Get() {
    if (server) return *server;
    const std::string given = Application::ArgumentAfter("-server");
    try {
        SetServer(given.empty() ? GetDeployment().serverUrl : given);
    } catch (const ArgumentError& error) {
        Log::Error("no server can be reached: " + std::string(error.what()));
        // The empty address skips all parsing and fills server, which SetServerProblem needs.
        SetServer("");
        SetServerProblem({"server_address_error", error.what()});
    }
    return *server;
}

}

void SetServer(const std::string& address, bool isWithinProgram) {
    Server chosen;
    if (!address.empty()) {
        const size_t key = address.find('#');
        // Without a '#' the whole text is taken. An address ending in "/#KEY" loses the slash as
        // well, so paths appended later don't get two.
        chosen.url = address.substr(0, key);
        while (chosen.url.ends_with('/')) chosen.url.pop_back();
        const Origin origin = ParseOrigin(chosen.url, "http");
        chosen.isHere = LeadsHere(origin.host);
        PinKey(origin, key == std::string::npos ? "" : address.substr(key + 1));
        // Only an encrypted connection proves whose key it is.
        if (const std::string* pinned = FindPinnedKey(origin)) chosen.name = *pinned;
    }
    chosen.oldName = isWithinProgram ? std::string(OWN_NAME) : chosen.url;
    if (isWithinProgram || chosen.name.empty()) chosen.name = chosen.oldName;
    SetStorageUrl(chosen.url.empty() ? "" : chosen.url + "/files/");
    // Assigned last, so that an error thrown above leaves the former server in place.
    server = std::move(chosen);
}

void SetServerProblem(const ServerProblem& problem) { server->problem = problem; }

const std::string& GetServerUrl() { return Get().url; }
const ServerProblem& GetServerProblem() { return Get().problem; }
const std::string& GetServerName() { return Get().name; }
const std::string& GetOldServerName() { return Get().oldName; }
bool HasOwnServer() { return Get().name == OWN_NAME; }
bool IsServerHere() { return Get().isHere; }

std::string GetServerSocketUrl() {
    const std::string& url = GetServerUrl();
    // Cutting four letters keeps the s: http becomes ws, https becomes wss.
    return url.empty() ? "" : "ws" + url.substr(4);
}

}
