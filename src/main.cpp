// The game, with the server that it brings along.
#include <malloc.h>

#include <algorithm>
#include <filesystem>
#include <iostream>
#include <memory>
#include <string_view>

#include "engine/files/Folders.h"
#include "engine/platform/Application.h"
#include "src/App.h"
#include "src/OwnServer.h"
#include "src/client/session/platform/ReceivedLinks.h"
#include "src/server/players/Grants.h"
#include "src/shared/records/Deployment.h"

using namespace Brastel;

namespace {

struct Option {
    enum class Need { NONE, MAYBE, ALWAYS };
    std::string_view name, value;
    Need need;  // of a value
    std::string_view help;
};
constexpr Option OPTIONS[] = {
    {"-data", "FOLDER", Option::Need::ALWAYS, "keeps this player's files there"},
    {"-server", "ADDRESS", Option::Need::ALWAYS, "plays with others; brastel-server prints its address"},
    {"-link", "LINK", Option::Need::MAYBE, "opens what somebody has shared"},
    {"-developer", "", Option::Need::NONE, "opens the developers' tools"},
    {"-grant", "USER=RIGHT", Option::Need::ALWAYS, "on the game's own server"},
    {"-trial", "NAME", Option::Need::MAYBE, "opens a scene to try something; without a name it lists them"},
    {"-all", "", Option::Need::NONE, "with -trial performance: all of it, then quits"},
    {"-tour", "SECONDS", Option::Need::ALWAYS, "presses its way through the program"},
    {"-seed", "NUMBER", Option::Need::ALWAYS, "sends the tour on another way"},
    {"-scenario", "NUMBER", Option::Need::ALWAYS,
     "reaches the menu and quits (1), or meets an error there (2, 3)"},
    {"-analytics", "FILE", Option::Need::ALWAYS, "writes there what is counted"},
    {"-replay-validator", "", Option::Need::NONE, "checks runs for a server"}};

// What is wrong with the arguments; empty when nothing is.
std::string FindWrongArgument(int count, char** arguments) try {
    for (int n = 1; n < count; ++n) {
        const auto* option = std::ranges::find(OPTIONS, std::string_view(arguments[n]), &Option::name);
        if (option == std::end(OPTIONS)) return "There is no option " + std::string(arguments[n]) + ".";
        const bool hasValue =
            n + 1 < count && (arguments[n + 1][0] != '-' || option->need == Option::Need::ALWAYS);
        if (option->need == Option::Need::ALWAYS && !hasValue)
            return std::string(option->name) + " lacks its value.";
        if (option->need != Option::Need::NONE && hasValue) ++n;
        if (option->name == "-grant") ReadGrant(arguments[n]);
    }
    return "";
} catch (const ArgumentError& error) {
    return error.what();
}

void ShowOptions(std::ostream& output) {
    output << "brastel [OPTION ...]\n";
    for (const Option& option : OPTIONS) {
        std::string start = "  " + std::string(option.name) + " " + std::string(option.value);
        start.resize(24, ' ');
        output << start << option.help << "\n";
    }
}

// A folder of one's own for each player: so several can play on one machine.
void ChooseFolders() {
    const std::string folder = Application::ArgumentAfter("-data");
    if (folder.empty()) return;
    const std::string path = std::filesystem::absolute(folder);
    Folders::SetData(path);
    Folders::SetCache(path + "/cache");
}

// Whoever names no other server has one within the game. As without a connection when it can't start.
std::unique_ptr<ServerThread> StartServer() {
    if (Application::HasArgument("-replay-validator") || !Application::ArgumentAfter("-server").empty())
        return nullptr;
    if (!GetDeployment().serverUrl.empty()) return nullptr;
    ServerOptions options{.folder = Folders::Data() + "/server"};
    std::string grant = Application::ArgumentAfter("-grant");
    // Most commands of the developers' console need it.
    if (grant.empty() && Application::HasArgument("-developer")) grant = "*=admin";
    if (!grant.empty()) options.grants.push_back(ReadGrant(grant));
    return StartOwnServer(options);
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
    const std::unique_ptr<ServerThread> ownServer = StartServer();
    return App().Run();
}
