/*
 * Has the times of runs confirmed by a service on the same machine, which is asked over HTTP.
 * Check serves a run whose player is waiting, and leaves the verdict in the shared RunToCheck,
 * where AddRun picks it up. Runs stored without a verdict are asked about again by the endless
 * loop in CheckLateOnes, and Settle then deletes them or pays their medals. Both ways line up for
 * the same service, and a waiting player breaks off a late look. The store is used only within
 * Commit, and nothing is awaited in there.
 */
#include "src/server/levels/RunValidator.h"

#include <algorithm>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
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
// Also the shortest pause after a failed look.
constexpr auto BETWEEN_LATE_LOOKS = std::chrono::seconds(2);
// Each look that leads to nothing doubles the pause before the next one. Honest players still get what is
// theirs soon after the service is in order again.
constexpr auto LONGEST_PAUSE = std::chrono::minutes(10);
constexpr int LISTED_AT_ONCE = 500;  // as no call is answered meanwhile

// Who comes first. Nobody can have made a level of the game slow.
enum Place { OF_THE_GAME, OF_PLAYERS, LATE };

using Clock = std::chrono::steady_clock;

}

// --- While the player waits -------------------------------------------------------------------------------

awaitable<void> RunValidator::Check(std::shared_ptr<RunToCheck> check) {
    // Set only once: a run that comes back for another pass keeps its deadline, so the player
    // doesn't wait anew each time.
    if (!check->latest) check->latest = Clock::now() + LONGEST_WAIT;
    awaitable<Turn> own = players.Take(check->userId, 0, *check->latest);
    const Turn ownTurn = co_await std::move(own);
    // Another run of this player was in front and may have changed which one is best. The state
    // stays empty, so AddRun decides anew and asks again only if it still has to.
    if (ownTurn.HasWaited()) co_return;
    // Set beforehand, so that every way out from here on leaves a state. With an empty one AddRun
    // would postpone the run once more.
    check->state = RunState::VALIDATION_ERROR;
    if (!ownTurn) co_return;
    // Closing the stream ends the late look's wait and frees the service. The mark keeps this from
    // counting as a failure of that run.
    if (const std::shared_ptr<LateLook> late = lateLook.lock()) {
        late->isInterrupted = true;
        late->stream.close();
    }
    awaitable<Turn> inLine = service.Take("", check->isOfTheGame ? OF_THE_GAME : OF_PLAYERS, *check->latest);
    const Turn turn = co_await std::move(inLine);
    // The wait in line counts too: after 3 of the 5 seconds, the service has 2 left to answer.
    const Clock::duration left = *check->latest - Clock::now();
    if (!turn || left <= Clock::duration::zero()) co_return;
    Stream stream(co_await asio::this_coro::executor);
    const Answer answer = co_await Ask(stream, check->run, check->replay, left);
    if (answer) check->state = *answer;
}

// --- The service ------------------------------------------------------------------------------------------

awaitable<RunValidator::Answer> RunValidator::Ask(
    Stream& stream, const Run& run, const Bytes& replay, Clock::duration longest) const {
    if (port == 0) co_return RunState::NOT_VALIDATED;
    // Empty means that the service couldn't be reached at all, which says nothing about the run.
    // Once connected, a failure is put down to this run. CheckAllLateOnes gives up its round on
    // the first and goes on to the next run after the second.
    Answer withoutAnswer;
    try {
        // Set once, so connecting, sending and reading share this time.
        stream.expires_after(longest);
        const asio::ip::tcp::endpoint place(asio::ip::address_v4::loopback(), port);
        co_await stream.async_connect(place, use_awaitable);
        withoutAnswer = RunState::VALIDATION_ERROR;

        http::request<http::string_body> request(http::verb::post, "/validateReplay", 11);
        request.set(http::field::host, "localhost");
        request.set(http::field::content_type, "application/json");
        request.body() = Json::Record({{"run", Json::Record(
                                                   {{"id", run.id},
                                                    {"levelId", run.levelId},
                                                    {"levelVersion", run.levelVersion},
                                                    {"time", run.time}})},
                                       {"replayData", ToBase64(replay)}})
                             .ToString();
        // Sets the length of the body, so it has to come after the body.
        request.prepare_payload();
        co_await http::async_write(stream, request, use_awaitable);

        beast::flat_buffer buffer;
        http::response<http::string_body> response;
        co_await http::async_read(stream, buffer, response, use_awaitable);
        if (response.result() != http::status::ok) {
            // It has no level, so it may not reach this server: nobody wins by that.
            server.notices.Tell("the validation service can't check run", run.id + ": " + response.body());
            co_return RunState::VALIDATION_ERROR;
        }
        const auto result = FromJson<ReplayValidationResult>(Json::Parse(response.body()));
        // The service's result has to fit the time that the player claimed. An answer that can't
        // be read is no verdict: it ends in the last catch.
        if (result.Confirms(run.time)) co_return RunState::VALID;
        Log::Info("run " + run.id + " isn't what the game makes of it: " + response.body());
        co_return RunState::INVALID;
    } catch (const boost::system::system_error& error) {
        server.notices.Tell(
            "the validation service doesn't answer (" + error.code().message() + "), say on run", run.id);
    } catch (...) {
        Log::Error("the validation service: " + Log::CurrentException());
    }
    co_return withoutAnswer;
}

// --- Later ------------------------------------------------------------------------------------------------

awaitable<void> RunValidator::CheckLateOnes() {
    asio::steady_timer pause(co_await asio::this_coro::executor);
    while (true) {
        // An error ends only this round, not the loop.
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

// Those on levels of the game first: nobody can have made these slow.
std::vector<std::string> RunValidator::ListLateOnes(ListWalk& walk) {
    std::vector<std::string> late;
    server.store.Commit([&] {
        late = walk.Next(server.store, LISTED_AT_ONCE);
        // Runs that are still in their pause are left out. A later round starts a new walk and
        // meets them again.
        std::erase_if(late, [&](const std::string& id) {
            const auto failed = failedLooks.find(id);
            return failed != failedLooks.end() && Clock::now() < failed->second.next;
        });
        // A level that isn't among the stored ones counts as one of the game. Within both groups
        // the order stays.
        std::stable_partition(late.begin(), late.end(), [&](const std::string& id) {
            return !server.store.Find<StoredLevel>(server.store.Get<StoredRun>(id).levelId);
        });
    });
    return late;
}

awaitable<void> RunValidator::CheckAllLateOnes() {
    const auto executor = co_await asio::this_coro::executor;
    for (ListWalk walk("runs.unanswered"); !walk.IsThrough();) {
        for (const std::string& runId : ListLateOnes(walk)) {
            // A new turn for each run, in the last place, so waiting players get in between two
            // late looks.
            awaitable<Turn> inLine = service.Take("", LATE);
            const Turn turn = co_await std::move(inLine);
            const auto look = std::make_shared<LateLook>(LateLook{Stream(executor)});
            lateLook = look;
            const Answer answer = co_await AskAgain(look->stream, runId);
            // The service is away, so asking about the others is of no use. They are met again in
            // the next round.
            if (!answer) co_return;
            if (*answer != RunState::VALIDATION_ERROR) {
                failedLooks.erase(runId);
                Settle(runId, *answer);
            } else if (!look->isInterrupted) {
                // The service may not reach the level for days, or never get done with it.
                FailedLook& last = failedLooks[runId];
                // A first failure doubles nothing and is raised to 2 seconds. Then come 4, 8 and
                // so on up to 512, and after that 10 minutes each time.
                last.pause = std::clamp<Clock::duration>(last.pause * 2, BETWEEN_LATE_LOOKS, LONGEST_PAUSE);
                last.next = Clock::now() + last.pause;
            }
        }
        // Lets other work run between two lists, even if all runs of this one were left out and
        // nothing was awaited.
        co_await asio::post(executor, use_awaitable);
    }
}

awaitable<RunValidator::Answer> RunValidator::AskAgain(Stream& stream, const std::string& runId) const {
    std::optional<Run> run;
    Bytes replay;
    // Run and replay are copied out, as the stored run may change or go while the service is at
    // work.
    server.store.Commit([&] {
        const Run* found = server.store.Find<StoredRun>(runId);
        if (!found) return;
        run = *found;
        replay = server.store.FindFile(ReplayFile(run->levelId, run->levelVersion, runId)).value_or(Bytes());
    });
    if (!run) co_return RunState::NOT_VALIDATED;  // a better one has taken its place
    co_return co_await Ask(stream, *run, replay, LONGEST_LATE_WAIT);
}

void RunValidator::Settle(const std::string& runId, RunState state) {
    server.store.Commit([&] {
        // The run may have been deleted or outdone while the service was asked. Then there is
        // nothing left to settle.
        if (!server.store.Find<StoredRun>(runId)) return;
        if (state == RunState::INVALID) return DeleteRun(server, runId);
        Run& run = server.store.Edit<StoredRun>(runId);
        run.state = state;
        const std::optional<KnownLevel> level = FindLevel(server, run.levelId, run.levelVersion);
        // Paid as of the day of the run, not of the late answer. If the level is gone, the run
        // keeps its new state but pays nothing.
        if (level) PayMedals(server, run.user.id, *level, level->GetMedalType(run.time), run.date);
    });
}

}
