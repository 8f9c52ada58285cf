// The server as a program of its own, for friends who play together. `brastel-server --help` tells how to
// host.
#include <csignal>
#include <iostream>
#include <thread>

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/files/Folders.h"
#include "src/server/Server.h"
#include "src/server/net/HttpServer.h"
#include "src/server/players/Grants.h"

using namespace Brastel;

namespace {

// Printed as it stands, so it has to be kept in step by hand with the options that main reads.
constexpr const char* HELP =
    R"(brastel-server [-listen IP:PORT] [-data FOLDER] [-validator PORT] [-grant USER=RIGHT] ...

-listen     Where players reach it: 0.0.0.0:9001 for all addresses of this machine. Without it 127.0.0.1:9001,
            for this machine alone. It prints what players add to ./play.
-data       Where it keeps everything. Without it the folder of your own game's server, which then can't start and
            shows you no progress: name another one.
-validator  The port of a game that plays new best runs again before they count. Start one beside the server, with
            the address that this one prints: ./play -replay-validator -server ADDRESS; its port is 8000.
            Without it only what shows at first sight is refused, and cheats win.
-grant      RIGHT is admin, moderator, levelReviewer, dailyLevelReviewer or botRunner. USER is the id at the end of a
            player's settings, or * for everybody.

Friends elsewhere need the address of your router, in place of the one before the #, and a port that it lets through.

Back up server.db, and server.pem, which makes the address that players know. While the server runs, copy the first one
with the line below; the copy is for your eyes only, as it holds addresses and password hashes. To go back, put both
into an empty folder, which -data names.

    (umask 077; sqlite3 server.db "VACUUM INTO 'FILE'")
)";

// Reads into an int, so that 70000 is seen as too large and doesn't wrap round to 4464. 0 passes;
// for the validator it means that there is none.
uint16_t ReadPort(std::string_view text) {
    int port = 0;
    if (!TryParseNumber(text, port) || port < 0 || port > 65535)
        throw ArgumentError("no port: " + std::string(text));
    return uint16_t(port);
}

void ReadPlace(const std::string& place, HttpServerOptions& httpServer) {
    // The last colon, as an IPv6 address has some of its own: [::1]:9001 gives port 9001 and,
    // without its brackets, the address ::1.
    const size_t colon = place.rfind(':');
    if (colon == std::string::npos) throw ArgumentError("no IP:PORT: " + place);
    httpServer.port = ReadPort(std::string_view(place).substr(colon + 1));
    httpServer.ip = place.substr(0, colon);
    if (httpServer.ip.starts_with('[') && httpServer.ip.ends_with(']'))
        httpServer.ip = httpServer.ip.substr(1, httpServer.ip.size() - 2);
}

// A handler of signals may do next to nothing, so a thread waits for them. All others are started later, and
// leave them to it.
sigset_t BlockSignals() {
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    // Sets the mask of the calling thread, which threads started from it inherit. sigwait needs
    // the signals blocked, or they would end the process before it could take them.
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    return signals;
}

}

int main(int argc, char** argv) {
    // Has to stay ahead of the server and everything else that may start threads: one started
    // earlier would not have the signals blocked.
    const sigset_t signals = BlockSignals();
    try {
        ServerOptions options{.folder = Folders::Data() + "/server"};
        HttpServerOptions httpOptions{.port = 9001, .logsRequests = true, .survivesPowerCuts = true};
        // Options come in pairs of name and value. One without its value matches no branch and
        // ends in the help text, with exit code 2. Repeated grants add up, while for the others
        // the last one counts.
        for (int n = 1; n < argc; n += 2) {
            const std::string name = argv[n], value = n + 1 < argc ? argv[n + 1] : "";
            if (name == "-listen" && !value.empty()) {
                ReadPlace(value, httpOptions);
            } else if (name == "-data" && !value.empty()) {
                options.folder = value;
            } else if (name == "-validator" && !value.empty()) {
                httpOptions.validatorPort = ReadPort(value);
            } else if (name == "-grant" && !value.empty()) {
                options.grants.push_back(ReadGrant(value));
            } else {
                const bool isAsked = name == "--help" || name == "-h";
                (isAsked ? std::cout : std::cerr) << HELP;
                if (isAsked) return 0;
                return 2;
            }
        }
        // Only after the loop, when -data has had its say: the key lies in the same folder as the
        // data.
        httpOptions.keyFolder = options.folder;
        Server server(options);
        HttpServer httpServer(server, httpOptions);
        // Waits for a single signal and stops the HTTP server from here, while the main thread is
        // in Run. Detached, as without a signal it would never come back to be joined.
        std::thread([&] {
            int signal = 0;
            sigwait(&signals, &signal);
            httpServer.Stop();
        }).detach();
        for (const std::string& address : httpServer.Addresses())
            std::cout << "Players join with: ./play -server " << address << std::endl;
        httpServer.Run();
    } catch (...) {
        // Also catches what ReadPort, ReadPlace and ReadGrant throw, so a malformed value is
        // logged and ends with 1, not with the help text.
        Log::Error("the server ends: " + Log::CurrentException());
        return 1;
    }
}
