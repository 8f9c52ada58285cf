// Lets clients in: HTTP requests and WebSockets, on one port and one thread.
//
//     HttpServer httpServer(server, {});
//     std::cout << httpServer.Address();      // "http://127.0.0.1:40123"
//     httpServer.Run();                       // until Stop, which any thread may call
//
// Beyond this machine everything is encrypted, with a key that the server makes once. Its address then
// ends in "#" and the hash of that key, by which the clients know the server.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Brastel {

class Server;

struct HttpServerOptions {
    std::string ip = "127.0.0.1";
    uint16_t port = 0;               // a free one
    std::string keyFolder;           // needed beyond this machine
    uint16_t validatorPort = 0;      // of the service that checks runs, on this machine; 0: nobody does
    bool logsRequests = false;       // a line for each: when, which, its status and the player's id
    bool survivesPowerCuts = false;  // answers wait until the disk has what they tell of
};

class HttpServer {
public:
    HttpServer(Server& server, const HttpServerOptions& options);
    ~HttpServer();

    std::string Address() const;
    // One for each address of this machine when it listens at all of them.
    std::vector<std::string> Addresses() const;
    void Run();
    void Stop();
    void Post(std::function<void()> work);  // from any thread: does it on the server's

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}
