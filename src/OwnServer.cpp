/*
 * Starts the server inside the program and tells the client side its address or what went wrong.
 * It waits for the server's folder to be free, then starts, with a second try once damaged data is
 * set aside. Exceptions of these steps end in StartOwnServer, which turns them into a
 * ServerProblem.
 */
#include "src/OwnServer.h"

#include <chrono>
#include <thread>

#include "engine/base/Log.h"
#include "engine/files/FolderLock.h"
#include "engine/files/Folders.h"
#include "src/client/backend/ServerAddress.h"
#include "src/server/Numbers.h"

namespace Brastel {

namespace {

constexpr std::chrono::milliseconds LONGEST_WAIT{3000}, PAUSE{20};

// The game that was closed a moment ago may still be putting its data away. For one that goes on nobody
// waits.
void WaitForFolder(const std::string& folder) {
    // Taken outside the loop: when another game holds the data folder, this throws at once,
    // without the wait below.
    const FolderLock game(Folders::Data());
    const auto end = std::chrono::steady_clock::now() + LONGEST_WAIT;
    for (;;) {
        try {
            // Only a test: the lock is a temporary and is released again at once.
            return void(FolderLock(folder));
        } catch (const FolderInUseError&) {
            if (std::chrono::steady_clock::now() > end) throw;
        }
        std::this_thread::sleep_for(PAUSE);
    }
}

std::unique_ptr<ServerThread> Start(const ServerOptions& options, ServerProblem& problem) {
    try {
        return std::make_unique<ServerThread>(options);
    } catch (const DamagedDataError& error) {
        // Filled before the second try, so a server that begins anew is returned together with a
        // problem. If that try throws, the caller's handlers put their own in its place.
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
        WaitForFolder(options.folder);
        server = Start(options, problem);
    } catch (const FolderInUseError& error) {
        problem = {"progress_in_use", error.what()};
    } catch (const NewerDataError& error) {
        problem = {"progress_of_newer_version", error.what()};
    } catch (const NumbersError& error) {
        problem = {"server_numbers_error", error.what()};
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
