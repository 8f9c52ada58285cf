#include "src/OwnServer.h"

#include "engine/base/Log.h"
#include "src/client/backend/ServerAddress.h"

namespace Brastel {

namespace {

std::unique_ptr<ServerThread> Start(const ServerOptions& options, ServerProblem& problem) {
    try {
        return std::make_unique<ServerThread>(options);
    } catch (const DamagedDataError& error) {
        problem = {"progress_damaged", error.what()};
        SetDataAside(options.folder);
        return std::make_unique<ServerThread>(options);
    }
}

}

std::unique_ptr<ServerThread> StartOwnServer(const ServerOptions& options) {
    std::unique_ptr<ServerThread> server;
    ServerProblem problem;
    try {
        server = Start(options, problem);
    } catch (const NewerDataError& error) {
        problem = {"progress_of_newer_version", error.what()};
    } catch (...) {
        problem = {"progress_not_available", Log::CurrentException()};
    }
    if (!problem.text.empty())
        Log::Error("the server within the game, " + problem.text + ": " + problem.detail);
    SetServer(server ? server->Address() : "", true);
    SetServerProblem(problem);
    return server;
}

}
