#include "src/server/levels/RunValidator.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

#include "engine/base/Log.h"
#include "src/server/Server.h"
#include "src/server/levels/Runs.h"
#include "src/shared/replay/ReplayValidator.h"

namespace Brastel {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::awaitable;
using asio::use_awaitable;

namespace {

constexpr auto LONGEST_WAIT = std::chrono::seconds(5);

}

awaitable<RunVerdict> RunValidator::Check(const std::string& userId, const std::string& request) {
    if (port == 0) co_return RunVerdict::UNKNOWN;
    try {
        const Json run = Json::Parse(request);
        if (!TakesPlace(userId, run)) co_return RunVerdict::UNKNOWN;
        co_return co_await Ask(run);
    } catch (const JsonError&) {  // the call itself will say so
    } catch (const boost::system::system_error& error) {
        Log::Error(std::string("the validation service doesn't answer: ") + error.what());
    } catch (...) {
        Log::Error("the validation service: " + Log::CurrentException());
    }
    co_return RunVerdict::UNKNOWN;
}

bool RunValidator::TakesPlace(const std::string& userId, const Json& run) const {
    if (run["replayData"].ToText().empty()) return false;
    bool isBest = false;
    server.store.Commit([&] {
        const Run* best = FindBestRun(server, userId, run["levelId"].ToText(), run["levelVersion"].ToInt32());
        isBest = !best || run["time"].ToInt64() < best->time;
    });
    return isBest;
}

awaitable<RunVerdict> RunValidator::Ask(const Json& run) {
    beast::tcp_stream stream(co_await asio::this_coro::executor);
    stream.expires_after(LONGEST_WAIT);
    const asio::ip::tcp::endpoint place(asio::ip::address_v4::loopback(), port);
    co_await stream.async_connect(place, use_awaitable);

    http::request<http::string_body> request(http::verb::post, "/validateReplay", 11);
    request.set(http::field::host, "localhost");
    request.set(http::field::content_type, "application/json");
    const int64_t time = run["time"].ToInt64();
    request.body() = Json::Record({{"run", Json::Record({{"id", run["runId"]},
                                                         {"levelId", run["levelId"]},
                                                         {"levelVersion", run["levelVersion"]},
                                                         {"time", time}})},
                                   {"replayData", run["replayData"]}})
                         .ToString();
    request.prepare_payload();
    co_await http::async_write(stream, request, use_awaitable);

    beast::flat_buffer buffer;
    http::response<http::string_body> response;
    co_await http::async_read(stream, buffer, response, use_awaitable);
    if (response.result() != http::status::ok) {
        Log::Error("the validation service can't check a run: " + response.body());
        co_return RunVerdict::UNKNOWN;
    }
    const auto result = FromJson<ReplayValidationResult>(Json::Parse(response.body()));
    if (result.Confirms(time)) co_return RunVerdict::CONFIRMED;
    Log::Info("run " + run["runId"].ToText() + " isn't what the game makes of it: " + response.body());
    co_return RunVerdict::REFUSED;
}

void RunValidator::NoteConfirmed(const std::string& request) {
    const std::string runId = Json::Parse(request)["runId"].ToText();
    server.store.Commit([&] {
        if (server.store.Find<Run>(runId)) server.store.Edit<Run>(runId).state = RunState::VALID;
    });
}

}
