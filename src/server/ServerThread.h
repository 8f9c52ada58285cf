// A whole server within this program, on a thread of its own: what a player uses who has named no other.
//
//     ServerThread server({.folder = Folders::Data() + "/server"});
//     Connect(server.Address());
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <thread>

#include "src/server/Server.h"
#include "src/server/net/HttpServer.h"

namespace Brastel {

class ServerThread {
public:
    // Returns once clients can connect. Throws when the server can't start.
    explicit ServerThread(const ServerOptions& options, const HttpServerOptions& httpServer = {});
    ~ServerThread();  // ends it; everything that it has answered is kept
    ServerThread(const ServerThread&) = delete;

    const std::string& Address() const { return address; }

    // Does the work on the server's thread, and waits for it. For tests.
    void Run(const std::function<void(Server&)>& work);

private:
    std::string address;
    Server* server = nullptr;
    HttpServer* httpServer = nullptr;
    std::thread thread;
};

}
