// The game, with the server that it brings along.
#include <malloc.h>

#include <algorithm>
#include <filesystem>
#include <iostream>
#include <memory>
#include <string_view>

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

struct Option {
    enum class Value { NONE, MAYBE, NEEDED };
    std::string_view name;
    Value value;
    std::string_view help;
};
constexpr Option OPTIONS[] = {
    {"-data", Option::Value::NEEDED, "FOLDER     keeps this player's files there"},
    {"-server", Option::Value::NEEDED, "ADDRESS  plays with others: brastel-server prints its address"},
    {"-link", Option::Value::MAYBE, "LINK       opens what somebody has shared"},
    {"-developer", Option::Value::NONE, "           opens the developers' tools"},
    {"-grant", Option::Value::NEEDED, "USER=RIGHT  on the game's own server"},
    {"-trial", Option::Value::MAYBE,
     "NAME      opens a scene to try something by itself; without a name lists them"},
    {"-all", Option::Value::NONE, "                 with -trial performance: all of it, then quits"},
    {"-tour", Option::Value::NEEDED, "SECONDS    presses its way through the program"},
    {"-seed", Option::Value::NEEDED, "NUMBER     of the tour: on another way"},
    {"-scenario", Option::Value::NEEDED,
     "NUMBER reaches the menu and quits (1), or meets an error there (2, 3)"},
    {"-analytics", Option::Value::NEEDED, "FILE  writes what is measured there"},
    {"-replay-validator", Option::Value::NONE, "    checks runs for a server"}};

// What is wrong with the arguments; empty when nothing is.
std::string FindWrongArgument(int count, char** arguments) {
    for (int n = 1; n < count; ++n) {
        const auto* option = std::ranges::find(OPTIONS, std::string_view(arguments[n]), &Option::name);
        if (option == std::end(OPTIONS)) return "There is no option " + std::string(arguments[n]) + ".";
        const bool hasValue =
            n + 1 < count && (arguments[n + 1][0] != '-' || option->value == Option::Value::NEEDED);
        if (option->value == Option::Value::NEEDED && !hasValue)
            return std::string(option->name) + " lacks its value.";
        if (option->value != Option::Value::NONE && hasValue) ++n;
    }
    return "";
}

void ShowOptions(std::ostream& output) {
    output << "brastel [OPTION ...]\n";
    for (const Option& option : OPTIONS) output << "  " << option.name << " " << option.help << "\n";
}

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
    if (argc > 1 && (std::string_view(argv[1]) == "--help" || std::string_view(argv[1]) == "-help")) {
        ShowOptions(std::cout);
        return 0;
    }
    if (const std::string problem = FindWrongArgument(argc, argv); !problem.empty()) {
        std::cerr << problem << "\n";
        ShowOptions(std::cerr);
        return 2;
    }
    Application::SetArguments(argc, argv);
    ChooseFolders();
    if (ReceivedLinks::HandOver()) return 0;
    const std::unique_ptr<ServerThread> ownServer = StartOwnServer();
    return App().Run();
}
