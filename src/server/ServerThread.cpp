#include "src/server/ServerThread.h"

#include <future>

namespace Brastel {

ServerThread::ServerThread(const ServerOptions& options, const DoorOptions& doorOptions) {
    std::promise<void> started;
    thread = std::thread([&, this] {
        std::unique_ptr<Server> ownServer;
        std::unique_ptr<Doors> ownDoors;
        try {
            ownServer = std::make_unique<Server>(options);
            ownDoors = std::make_unique<Doors>(*ownServer, doorOptions);
            server = ownServer.get();
            doors = ownDoors.get();
            address = doors->Address();
        } catch (...) {
            ownDoors = nullptr;
            ownServer = nullptr;
            return started.set_exception(std::current_exception());
        }
        started.set_value();  // the caller's variables may be gone from here on
        ownDoors->Run();
    });
    try {
        started.get_future().get();
    } catch (...) {
        thread.join();
        throw;
    }
}

ServerThread::~ServerThread() {
    doors->Stop();
    thread.join();
}

void ServerThread::Run(const std::function<void(Server&)>& work) {
    std::promise<void> done;
    doors->Post([&] {
        work(*server);
        done.set_value();
    });
    done.get_future().get();
}

}
