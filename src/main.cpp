// The game, with the server that it brings along.
#include <malloc.h>

#include <filesystem>
#include <memory>

#include "engine/base/Log.h"
#include "engine/files/Folders.h"
#include "engine/platform/Application.h"
#include "src/App.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/session/platform/ReceivedLinks.h"
#include "src/server/ServerThread.h"
#include "src/server/players/Grants.h"
#include "src/shared/records/Deployment.h"

using namespace Brastel;

namespace {

// A folder of one's own for each player: so several can play on one machine.
void ChooseFolders() {
    const std::string folder = Application::ArgumentAfter("-data");
    if (folder.empty()) return;
    const std::string path = std::filesystem::absolute(folder);
    Folders::SetData(path);
    Folders::SetCache(path + "/cache");
}

// What can't be read is set aside, and the player begins anew.
std::unique_ptr<ServerThread> StartServer(const ServerOptions& options, ServerProblem& problem) {
    try {
        return std::make_unique<ServerThread>(options);
    } catch (const DamagedDataError& error) {
        Log::Error("the data of the server within the game are damaged: " + std::string(error.what()));
        SetDataAside(options.folder);
        problem = {"progress_damaged", error.what()};
        return std::make_unique<ServerThread>(options);
    }
}

// As without a connection.
void GoOnWithoutServer(const char* text, const std::string& reason) {
    Log::Error("the server within the game can't start: " + reason);
    SetServer("", true);
    SetServerProblem({text, reason});
}

// Whoever names no other server has one within the game.
std::unique_ptr<ServerThread> StartOwnServer() {
    if (Application::HasArgument("-replay-validator") || !Application::ArgumentAfter("-server").empty())
        return nullptr;
    if (!GetDeployment().serverUrl.empty()) return nullptr;
    try {
        ServerOptions options{.folder = Folders::Data() + "/server"};
        std::string grant = Application::ArgumentAfter("-grant");
        // Most commands of the developers' console need it.
        if (grant.empty() && Application::HasArgument("-developer")) grant = "*=admin";
        if (!grant.empty()) options.grants.push_back(ReadGrant(grant));
        ServerProblem problem;
        std::unique_ptr<ServerThread> server = StartServer(options, problem);
        SetServer(server->Address(), true);
        SetServerProblem(problem);
        return server;
    } catch (const NewerDataError& error) {
        GoOnWithoutServer("progress_of_newer_version", error.what());
    } catch (...) {
        GoOnWithoutServer("progress_not_available", Log::CurrentException());
    }
    return nullptr;
}

}

int main(int argc, char** argv) {
    // Large blocks, such as unpacked pictures, go back to the system as soon as they are freed. With its own
    // changing limit the C library keeps about 50 MB of them after the start.
    mallopt(M_MMAP_THRESHOLD, 256 << 10);
    Application::SetArguments(argc, argv);
    ChooseFolders();
    if (ReceivedLinks::HandOver()) return 0;
    const std::unique_ptr<ServerThread> ownServer = StartOwnServer();
    App().Run();
}
