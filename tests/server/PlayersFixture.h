// Players whose records a test sets up as it needs them: at first they own nothing.
#pragma once

#include <functional>
#include <string>

#include "engine/data/JsonBinding.h"
#include "tests/server/ServerFixture.h"

namespace Brastel {

class PlayersFixture : public ServerFixture {
protected:
    using ServerFixture::ServerFixture;

    void AddPlayer(const std::string& id, const std::function<void(User&, UserInventory&)>& change = {}) {
        ServerFixture::AddPlayer(id);
        server.store.Commit([&] {
            User& user = server.store.Edit<User>(id);
            user.displayName = id;
            UserInventory& inventory = server.store.Make<UserInventory>(id);
            inventory.id = id;
            if (change) change(user, inventory);
        });
    }
    // The code of a refusal; empty when the call succeeds.
    std::string Code(const std::string& userId, const std::string& route, const Json& body = Json::Record()) {
        const Json answer = Json::Parse(server.Answer(userId, route, body.ToString()).body);
        const Json* code = answer.Find("code");
        return code ? code->ToText() : "";
    }
    // What the client sends with "Play".
    static Json SearchForRace() {
        return Json::Record(
            {{"queueType", "MAIN"},
             {"mediumLevels", false},
             {"hardLevels", false},
             {"seasonLevels", false},
             {"groupId", nullptr},
             {"skippedResult", false},
             {"forceGeneration1Levels", false}});
    }
    // Time goes on, and no job notices.
    void Skip(TimeSpan time) { server.clock.offset = server.clock.offset + time; }
};

}
