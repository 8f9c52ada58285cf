// Answers HTTP requests of programs on this machine.
//
//     HttpListener listener(8000);
//     Task<std::shared_ptr<HttpExchange>> next = listener.Accept();
//     co_await Ended(next);
//     (*next.Result())->Answer(200, "text/plain", "");
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/Task.h"

namespace Brastel {

// One request that waits for its answer. Dropped without one, its connection is cut.
class HttpExchange {
public:
    virtual ~HttpExchange() = default;

    std::string method;       // "GET"
    std::string target;       // path and query as they were sent
    std::string contentType;  // as it was sent; empty without one
    bool hasBody = false;
    std::string body;

    // The body as UTF-8, from the character set that the content type names. A FormatError for unknown ones
    // and for a body that isn't in it.
    std::string Text() const;

    virtual void Answer(int status, const std::string& contentType, std::string body) = 0;
    // False once the client has closed the connection.
    virtual bool IsAwaited() const = 0;
};

class HttpListener {
public:
    // Listens for "localhost" and "127.0.0.1" only. A NetworkError when the port is taken; 0 takes a free
    // one.
    explicit HttpListener(uint16_t port);
    ~HttpListener();  // cancels what waits
    HttpListener(const HttpListener&) = delete;

    uint16_t Port() const;

    // The next request. Others wait in line meanwhile. Fails when nothing can be received any more.
    Task<std::shared_ptr<HttpExchange>> Accept();

private:
    std::shared_ptr<class HttpQueue> queue;
};

}
