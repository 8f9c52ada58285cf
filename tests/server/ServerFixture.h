// A server in memory, asked directly: no sockets, and time goes on when the test says so.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>

#include "src/server/Server.h"

namespace Brastel {

// Its clock always begins on the same day: tests travel to dates with the weekdays and events that they need.
inline ServerOptions OnFirstDay(ServerOptions options = {}) {
    options.ahead = DateTime::Of(2026, 3, 2, 12) - DateTime::Now();
    return options;
}

class ServerFixture : public testing::Test {
protected:
    explicit ServerFixture(const ServerOptions& options = {}) : server(OnFirstDay(options)) {}

    // Somebody who has started the game once.
    std::string AddPlayer(const std::string& id) {
        server.store.Commit([&] { server.store.Make<Account>(id, {.deviceHash = id}); });
        Ask(id, "user/initializeUser",
            Json::Record({{"language", "EN"}, {"appVersion", "1.8.0"}, {"attribution", nullptr}}));
        return id;
    }

    // The answer to a call that succeeds.
    Json Ask(const std::string& userId, const std::string& route, const Json& body = Json::Record()) {
        const CallAnswer answer = server.Answer(userId, route, body.ToString(), "here:1");
        EXPECT_EQ(answer.status, 200) << route << ": " << answer.body;
        return Json::Parse(answer.body);
    }
    // The code of one that is refused.
    std::string Refused(
        const std::string& userId, const std::string& route, const Json& body = Json::Record()) {
        const CallAnswer answer = server.Answer(userId, route, body.ToString(), "here:1");
        EXPECT_GE(answer.status, 400) << route << ": " << answer.body;
        const Json json = Json::Parse(answer.body);
        return json.Find("code") ? json["code"].ToText() : "";
    }

    template <class T>
    T Get(const std::string& id) {
        T copy;
        server.store.Commit([&] { copy = server.store.Get<T>(id); });
        return copy;
    }
    // Changes a record behind the calls' backs.
    template <class T>
    void Change(const std::string& id, const std::function<void(T&)>& change) {
        server.store.Commit([&] { change(server.store.Edit<T>(id)); });
    }

    void Wait(TimeSpan time) {
        server.clock.offset = server.clock.offset + time;
        server.schedule.RunDue();
    }
    // Until names that had to go, and players who have gone, stand in no record that is for good.
    void WaitForOldCopies() {
        const auto areLeft = [&] {
            std::vector<std::string> left;
            server.store.Commit([&] { left = server.store.List("oldCopies", {.limit = 1}); });
            return !left.empty();
        };
        for (int seconds = 0; areLeft(); ++seconds) {
            ASSERT_LT(seconds, 1000);
            Wait(TimeSpan::FromSeconds(1));
        }
    }

    Server server;
};

}
