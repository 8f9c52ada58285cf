#include "src/server/levels/RunValidator.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

#include "engine/base/Log.h"
#include "engine/files/Base64.h"
#include "src/server/Call.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/Runs.h"
#include "src/shared/replay/ReplayValidator.h"

namespace Brastel {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::awaitable;
using asio::use_awaitable;

namespace {

// The player waits for the first one. The longest replays are checked within the second.
constexpr auto LONGEST_WAIT = std::chrono::seconds(5), LONGEST_LATE_WAIT = std::chrono::seconds(60);
constexpr auto BETWEEN_LATE_LOOKS = std::chrono::seconds(2);
constexpr auto BETWEEN_TURNS = std::chrono::milliseconds(50);
constexpr int MOST_LATE_LOOKS = 3;  // the service may have been restarted during one

}

// --- While the player waits -------------------------------------------------------------------------------

awaitable<RunState> RunValidator::Check(const std::string& userId, const std::string& request) {
    if (port == 0) co_return RunState::NOT_VALIDATED;
    const auto latest = std::chrono::steady_clock::now() + LONGEST_WAIT;
    asio::steady_timer pause(co_await asio::this_coro::executor);
    std::optional<Json> run = ReadWorthwhile(userId, request);
    while (run && !waitingUsers.insert(userId).second) {
        if (std::chrono::steady_clock::now() >= latest) co_return RunState::VALIDATION_ERROR;
        pause.expires_after(BETWEEN_TURNS);
        co_await pause.async_wait(use_awaitable);
        // The one before may have been the same, sent again as its answer got lost.
        if (!waitingUsers.contains(userId)) run = ReadWorthwhile(userId, request);
    }
    if (!run) co_return RunState::NOT_VALIDATED;
    const Answer answer = co_await Ask(std::move(*run), LONGEST_WAIT);
    waitingUsers.erase(userId);
    co_return answer.value_or(RunState::VALIDATION_ERROR);
}

std::optional<Json> RunValidator::ReadWorthwhile(
    const std::string& userId, const std::string& request) const {
    try {
        Json run = Json::Parse(request);
        if (IsWorthAsking(userId, run)) return run;
    } catch (const Error&) {
        // The call itself will say why.
    }
    return std::nullopt;
}

// Whatever the call refuses anyway doesn't get there, so that only honest looking runs can keep it busy. A
// best run that it hasn't seen yet is none.
bool RunValidator::IsWorthAsking(const std::string& userId, const Json& run) const {
    const std::string levelId = run["levelId"].ToText(), replay = run["replayData"].ToText();
    const int levelVersion = run["levelVersion"].ToInt32();
    const int64_t time = run["time"].ToInt64();
    if (replay.empty()) return false;
    bool isWorth = false;
    server.store.Commit([&] {
        const auto isBetter = [&](const Run* best) {
            return !best || time < best->time || best->state == RunState::VALIDATION_ERROR;
        };
        if (!isBetter(FindBestRun(server, userId, levelId, levelVersion)) &&
            !isBetter(FindBestRun(server, userId, levelId, levelVersion, server.SeasonNumber()))) {
            return;
        }
        const std::optional<KnownLevel> level = FindLevel(server, levelId, levelVersion);
        if (!level) return;
        RequireHonestRun(server, *level, userId, time, FromBase64(replay));
        isWorth = true;
    });
    return isWorth;
}

// --- The service ------------------------------------------------------------------------------------------

awaitable<RunValidator::Answer> RunValidator::Ask(Json run, std::chrono::seconds longest) const {
    if (port == 0) co_return RunState::NOT_VALIDATED;
    Answer withoutAnswer;
    try {
        beast::tcp_stream stream(co_await asio::this_coro::executor);
        stream.expires_after(longest);
        const asio::ip::tcp::endpoint place(asio::ip::address_v4::loopback(), port);
        co_await stream.async_connect(place, use_awaitable);
        withoutAnswer = RunState::VALIDATION_ERROR;

        http::request<http::string_body> request(http::verb::post, "/validateReplay", 11);
        request.set(http::field::host, "localhost");
        request.set(http::field::content_type, "application/json");
        const int64_t time = run["time"].ToInt64();
        request.body() = Json::Record({{"run", Json::Record(
                                                   {{"id", run["runId"]},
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
            co_return RunState::NOT_VALIDATED;
        }
        const auto result = FromJson<ReplayValidationResult>(Json::Parse(response.body()));
        if (result.Confirms(time)) co_return RunState::VALID;
        Log::Info("run " + run["runId"].ToText() + " isn't what the game makes of it: " + response.body());
        co_return RunState::INVALID;
    } catch (const boost::system::system_error& error) {
        Log::Error(std::string("the validation service doesn't answer: ") + error.what());
    } catch (...) {
        Log::Error("the validation service: " + Log::CurrentException());
    }
    co_return withoutAnswer;
}

// --- Later ------------------------------------------------------------------------------------------------

awaitable<void> RunValidator::CheckLateOnes() {
    asio::steady_timer pause(co_await asio::this_coro::executor);
    while (true) {
        try {
            co_await CheckAllLateOnes();
        } catch (...) {
            Log::Error("runs that got no answer: " + Log::CurrentException());
        }
        if (port == 0) co_return;  // those of a service that there was once
        pause.expires_after(BETWEEN_LATE_LOOKS);
        co_await pause.async_wait(use_awaitable);
    }
}

awaitable<void> RunValidator::CheckAllLateOnes() {
    std::vector<std::string> late;
    server.store.Commit([&] { late = server.store.List("runs.unanswered"); });
    for (const std::string& runId : late) {
        int& looks = failedLooks[runId];
        if (looks == MOST_LATE_LOOKS) continue;
        const Answer answer = co_await AskAgain(runId);
        if (!answer) co_return;
        if (*answer != RunState::VALIDATION_ERROR) {
            failedLooks.erase(runId);
            Settle(runId, *answer);
        } else if (++looks == MOST_LATE_LOOKS) {
            Log::Error("run " + runId + " can't be checked: it stays, and pays nothing");
        }
    }
}

awaitable<RunValidator::Answer> RunValidator::AskAgain(const std::string& runId) const {
    Json asked;
    server.store.Commit([&] {
        const Run* run = server.store.Find<Run>(runId);
        if (!run) return;
        const auto replay = server.store.FindFile(ReplayFile(run->levelId, run->levelVersion, runId));
        asked = Json::Record(
            {{"runId", runId},
             {"levelId", run->levelId},
             {"levelVersion", run->levelVersion},
             {"time", run->time},
             {"replayData", ToBase64(replay.value_or(Bytes()))}});
    });
    if (asked.IsNone()) co_return RunState::NOT_VALIDATED;  // a better one has taken its place
    co_return co_await Ask(std::move(asked), LONGEST_LATE_WAIT);
}

void RunValidator::Settle(const std::string& runId, RunState state) {
    server.store.Commit([&] {
        if (!server.store.Find<Run>(runId)) return;
        if (state == RunState::INVALID) return DeleteRun(server, runId);
        Run& run = server.store.Edit<Run>(runId);
        run.state = state;
        const std::optional<KnownLevel> level = FindLevel(server, run.levelId, run.levelVersion);
        if (level) PayMedals(server, run.user.id, *level, level->GetMedalType(run.time), run.date);
    });
}

}
