// One request to a web server and its answer.
//
//     HttpCall call({.url = url, .headers = {{"Authorization", "Bearer " + token}}, .body = json});
//     if (!co_await Ended(call, 15)) return ShowTimeout();
//     if (call.State() == HttpState::SUCCESS) Read(call.Text());
//
// Servers must prove who they are; plain http goes to this machine only. A redirect to another origin loses
// the "Authorization" header. Nothing is tried again by itself. Any number may run at once. Main thread only.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/files/Bytes.h"

namespace Brastel {

struct HttpRequest {
    std::string url;
    std::vector<std::pair<std::string, std::string>> headers{};
    std::optional<std::string> body{};  // makes it a POST, also an empty one
    std::string file{};                 // takes the answer's body of a success once all of it is there
    double timeout = 0;                 // seconds of real time; 0: none
    size_t maxSize = 64 << 20;          // bytes of the answer's body, unpacked
};

enum class HttpState {
    IN_PROGRESS,
    SUCCESS,           // a status below 400 and the whole body
    HTTP_ERROR,        // 400 or above; the body can be read
    CONNECTION_ERROR,  // no connection, a cut or an untrusted one, or too late
    DATA_ERROR         // the body is damaged or larger than allowed, or its file can't be written
};

class HttpCall {
public:
    HttpCall() = default;                    // null: it has ended in a connection error
    explicit HttpCall(HttpRequest request);  // sends it
    HttpCall(HttpCall&&) noexcept;
    HttpCall& operator=(HttpCall&&) noexcept;
    ~HttpCall();  // gives it up when it is still in progress
    // Gives it up so that it doesn't arrive any more. The system would still send it long after a cut.
    void Withdraw();

    HttpState State() const;
    bool HasEnded() const { return State() != HttpState::IN_PROGRESS; }
    int Status() const;         // of HTTP; 0 without an answer
    const Bytes& Body() const;  // empty when it went into a file
    std::string_view Text() const { return AsText(Body()); }
    const std::string& Problem() const;  // what went wrong, for the log

    // For the end of the program: goes on with all calls without frames, for at most so many seconds. What
    // was asked for in the last frame would never leave otherwise.
    static void FinishAll(double seconds);

private:
    std::shared_ptr<class HttpTransfer> transfer;
};

}
