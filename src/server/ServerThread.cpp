/*
 * Runs a Server and its HttpServer on a thread that creates, serves and destroys both. The
 * constructor waits on a promise until that thread has stored the address or passed on its
 * exception. Work from other threads is posted to the serving loop, and the destructor stops that
 * loop before it joins.
 */
#include "src/server/ServerThread.h"

#include <future>

namespace Brastel {

ServerThread::ServerThread(const ServerOptions& options, const HttpServerOptions& httpOptions) {
    std::promise<void> started;
    thread = std::thread([&, this] {
        std::unique_ptr<Server> ownServer;
        std::unique_ptr<HttpServer> ownHttpServer;
        try {
            ownServer = std::make_unique<Server>(options);
            ownHttpServer = std::make_unique<HttpServer>(*ownServer, httpOptions);
            server = ownServer.get();
            httpServer = ownHttpServer.get();
            address = httpServer->Address();
        } catch (...) {
            // The HTTP server was built on the Server, so it goes first.
            ownHttpServer = nullptr;
            ownServer = nullptr;
            return started.set_exception(std::current_exception());
        }
        started.set_value();  // the caller's variables may be gone from here on
        ownHttpServer->Run();
    });
    try {
        started.get_future().get();
    } catch (...) {
        // Destroying a std::thread that is still joinable would end the program.
        thread.join();
        throw;
    }
}

ServerThread::~ServerThread() {
    httpServer->Stop();
    thread.join();
}

void ServerThread::Run(const std::function<void(Server&)>& work) {
    std::promise<void> done;
    httpServer->Post([&] {
        work(*server);
        done.set_value();
    });
    done.get_future().get();
}

}
