// Stands in for the servers: keeps what was asked of them, and answers when the test says so.
//
//     screen->OnClickBuy();
//     EXPECT_EQ(requests->Asked(), R"(shop/buyBox {"index":1})");
//     requests->Answer({{"reward", ToJson(reward)}});
#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "src/client/backend/calls/RequestController.h"

namespace Brastel {

struct RequestsInTest : RequestController {
    struct Request {
        std::string route;
        std::optional<Json> body;
        float timeout;
        Callback callback;
    };
    std::vector<Request> open;  // not yet answered, oldest first

    void Run(const std::string& route, const std::optional<Json>& body, float timeout, Callback callback)
        override {
        open.push_back({route, body, timeout, std::move(callback)});
    }

    // The oldest one; empty when nothing is asked.
    std::string Asked() const {
        if (open.empty()) return "";
        return open[0].route + (open[0].body ? " " + open[0].body->ToString() : "");
    }
    void Answer(std::initializer_list<std::pair<std::string_view, Json>> members = {}) {
        End(RequestResult::SUCCESS, Json::Record(members).ToString());
    }
    void Refuse(const std::string& code) {
        End(RequestResult::PROTOCOL_ERROR, Json::Record({{"code", code}}).ToString());
    }
    void End(RequestResult result, const std::string& text = "") {
        const Callback callback = open.at(0).callback;
        open.erase(open.begin());
        callback(result, text);
    }
};

}
