// The server as a program of its own, for friends who play together.
//
//     brastel-server [-listen IP:PORT] [-data FOLDER] [-validator PORT] [-grant USER=admin] ...
//
// With a validator (`./play -replay-validator`, which listens on 8000) new best runs are checked before they
// count.
#include <csignal>
#include <iostream>

#include "engine/base/Log.h"
#include "engine/files/Folders.h"
#include "src/server/Doors.h"
#include "src/server/Grants.h"
#include "src/server/Server.h"

using namespace Brastel;

namespace {

Doors* running = nullptr;

void ReadPlace(const std::string& place, DoorOptions& doors) {
    const size_t colon = place.rfind(':');
    size_t end = 0;
    const int port = colon == std::string::npos ? -1 : std::stoi(place.substr(colon + 1), &end);
    if (port < 0 || port > 65535 || colon + 1 + end != place.size())
        throw ArgumentError("no IP:PORT: " + place);
    doors.ip = place.substr(0, colon);
    if (doors.ip.starts_with('[') && doors.ip.ends_with(']'))
        doors.ip = doors.ip.substr(1, doors.ip.size() - 2);
    doors.port = uint16_t(port);
}

}

int main(int argc, char** argv) {
    try {
        ServerOptions options{.folder = Folders::Data() + "/server"};
        DoorOptions doorOptions{.port = 9001};
        for (int n = 1; n < argc; n += 2) {
            const std::string name = argv[n], value = n + 1 < argc ? argv[n + 1] : "";
            if (name == "-listen" && !value.empty()) {
                ReadPlace(value, doorOptions);
            } else if (name == "-data" && !value.empty()) {
                options.folder = value;
            } else if (name == "-validator" && !value.empty()) {
                doorOptions.validatorPort = uint16_t(std::stoi(value));
            } else if (name == "-grant" && !value.empty()) {
                options.grants.push_back(ReadGrant(value));
            } else {
                std::cerr << "brastel-server [-listen IP:PORT] [-data FOLDER] [-validator PORT] [-grant "
                             "USER=RIGHT] ...\n"
                             "RIGHT: admin, moderator, levelReviewer, dailyLevelReviewer or botRunner; USER "
                             "may be *\n";
                return 2;
            }
        }
        doorOptions.keyFolder = options.folder;
        Server server(options);
        Doors doors(server, doorOptions);
        running = &doors;
        for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { running->Stop(); });
        std::cout << "Players join with: ./play -server " << doors.Address() << std::endl;
        doors.Run();
    } catch (...) {
        Log::Error("the server ends: " + Log::CurrentException());
        return 1;
    }
}
