// What friends are told of the player, over a real connection.
#include <gmock/gmock.h>

#include "src/client/backend/Auth.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/session/social/PresenceManager.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/records/players/User.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/backend/ServerInTest.h"
#include "tests/engine/net/NetFixture.h"

namespace Brastel {

using testing::ElementsAre;

// Follows the player's presence from SetPresence over a live connection to the server and back.
// The server in the test answers the sign-in with its first function and live messages with its
// second, which notes each message in told; the callbacks given to SetPresence are counted in
// answers. The test compares the two step by step: before anybody can be told, while the player
// hides, at the sign-out, and for another player on a new connection.
class PresenceTest : public NetFixture {};

TEST_F(PresenceTest, IsToldOnceThereIsAConnection) {
    TemporaryFolders folders;
    LocalData::Load();
    std::vector<std::string> told;
    // Declared before the server, whose second function refers to it, and filled before a message
    // can come: nothing is told until OnDataInitialized.
    DataController* data = nullptr;
    ServerInTest server(
        [](const std::string&, const std::string&) {
            return R"({"userId":"U","accessToken":"T","expiresIn":3600,"refreshToken":"R","providers":[]})";
        },
        [&](const std::string& text) {
            const Json message = Json::Parse(text);
            EXPECT_EQ(message["path"].ToText(), "userPresences/" + data->User->id);
            told.push_back(message["type"].ToText() + " " + message["value"].ToString());
            return Json::Record({{"type", "DONE"}, {"id", message["id"]}}).ToString();
        });
    Object& managers = runtime.AddScene("test").Root();
    managers.Add<TaskRunner>();
    auto* auth = managers.Add<Auth>();
    auto* database = managers.Add<LiveDatabase>();
    data = managers.Add<DataController>();
    auto* presence = managers.Add<PresenceManager>();
    const Task<> signIn = auth->SignInAnonymously();
    RunUntil([&] { return signIn.HasEnded(); });

    int answers = 0;
    const auto set = [&](PresenceState state, bool force = false) {
        presence->SetPresence(state, {}, force, [&] { ++answers; });
    };
    set(PresenceState::MENU);  // nobody can be told yet
    // The callback runs at once although nothing was sent, so the caller isn't left waiting for a
    // connection.
    EXPECT_EQ(answers, 1);
    data->User->id = "U";
    data->OnDataInitialized.Raise();
    // First the server learns what to write if the connection breaks, then comes the state that
    // was set before anybody could be told.
    RunUntil([&] { return told.size() == 2; });
    EXPECT_THAT(
        told,
        ElementsAre(
            R"(ON_DISCONNECT {"state":"OFFLINE","data":null})", R"(WRITE {"state":"MENU","data":null})"));

    // Players who hide tell only that they are gone, until they appear again.
    data->User->hidePresence = true;
    presence->HidingChanged();
    RunUntil([&] { return told.size() == 3; });
    EXPECT_EQ(told.back(), R"(WRITE {"state":"OFFLINE","data":null})");
    set(PresenceState::EDITOR);
    EXPECT_EQ(answers, 2);
    data->User->hidePresence = false;
    presence->HidingChanged();
    // Two more messages follow. The last carries EDITOR, which was set while hidden and not sent
    // then, so the state is remembered.
    RunUntil([&] { return told.size() == 5; });
    EXPECT_EQ(told.back(), R"(WRITE {"state":"EDITOR","data":null})");

    // Whoever signs out is gone, hidden or not.
    data->User->hidePresence = true;
    set(PresenceState::OFFLINE, true);
    RunUntil([&] { return answers == 3; });
    EXPECT_EQ(told.size(), 6u);
    EXPECT_EQ(told.back(), R"(WRITE {"state":"OFFLINE","data":null})");

    // The same player loads all anew on the same connection. The next one's may be there before they are
    // known: it tells nothing of the last one.
    data->Shutdown();
    for (int n = 0; n < 3; ++n) runtime.RunFrame(0.01);
    EXPECT_TRUE(database->IsConnected());
    data->User->id = "V";
    auth->onStateChanged.Raise();
    // The change of user closes the connection and opens another. Both are waited for in turn,
    // since the old connection would already meet the second condition.
    RunUntil([&] { return !database->IsConnected(); });
    RunUntil([&] { return database->IsConnected(); });
    set(PresenceState::MENU);
    EXPECT_EQ(answers, 4);
    EXPECT_EQ(told.size(), 6u);
    data->OnDataInitialized.Raise();
    RunUntil([&] { return told.size() == 8; });
    EXPECT_EQ(told.back(), R"(WRITE {"state":"MENU","data":null})");

    // The runtime belongs to the fixture and outlives told, data and the server, so the connection
    // has to end before they go.
    database->Destroy();
    for (int n = 0; n < 3; ++n) runtime.RunFrame(0.01);
}

}
