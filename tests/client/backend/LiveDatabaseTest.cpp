// Live values over a real connection: each listener is told in time, once for each change, and again after a
// cut.
#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "src/client/backend/Auth.h"
#include "src/client/backend/LiveDatabase.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/local/LocalData.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/backend/ServerInTest.h"
#include "tests/engine/net/NetFixture.h"

namespace Brastel {

using testing::ElementsAre;

// Plays both sides: the static functions build what the server says, and Listen collects in heard
// what reaches the client.
class LiveDatabaseTest : public NetFixture {
protected:
    static std::string SignIn(const std::string&, const std::string&) {
        return R"({"userId":"U","accessToken":"T","expiresIn":3600,"refreshToken":"R","providers":[],"email":null})";
    }
    // Repeats the id of the message it answers. The time lies in 2031, so a test can tell the
    // server's clock from the device's.
    static std::string Done(const Json& message) {
        return Json::Record({{"type", "DONE"},
                             {"id", message["id"]},
                             {"time", DateTime::Of(2031, 5, 1).ToTimestamp()}})
            .ToString();
    }
    // The version is what the client sends back as "after" when it listens again, so that the
    // server can tell what it already has.
    static std::string Value(const std::string& path, int version, const Json& value) {
        return Json::Record({{"type", "VALUE"}, {"path", path}, {"version", version}, {"value", value}})
            .ToString();
    }
    // Waits for the sign-in to end, since the session comes from the server in a later frame.
    // Needs a running ServerInTest.
    LiveDatabase& Start() {
        managers.Add<Auth>();
        auto* database = managers.Add<LiveDatabase>();
        const Task<> task = Auth::Instance().SignInAnonymously();
        RunUntil([&] { return task.HasEnded(); });
        return *database;
    }
    // The server waits for the end of the conversation.
    void HangUp() {
        // Has to come before the test's server goes out of scope, as that is destroyed earlier
        // than the fixture's own objects.
        LiveDatabase::Instance().Destroy();
        for (int n = 0; n < 3; ++n) runtime.RunFrame(0.01);
    }
    // Writes down what the listener hears.
    LiveDatabaseListener Listen(const std::string& path) {
        // The path is copied into the callback, which is still called after this function has
        // returned.
        return LiveDatabase::Instance().Listen(
            path, [=, this](const Json& value) { heard.push_back(path + " " + value.ToString()); });
    }

    TemporaryFolders folders;
    Object& managers = runtime.AddScene("test").Root();
    std::vector<std::string> heard;
};

TEST_F(LiveDatabaseTest, TellsEachValueOnceAndGoesOnAfterACut) {
    std::vector<std::string> asked;
    ServerInTest server(SignIn, [&](const std::string& text) -> std::string {
        asked.push_back(text);
        const Json message = Json::Parse(text);
        const std::string type = message["type"].ToText(), path = message["path"].ToText();
        // Ends the conversation without an answer, which the client sees as a lost connection.
        if (type == "STOP") return "cut";
        if (type != "LISTEN") return Done(message);
        if (path == "groups/G") return Value(path, 0, {}) + "\n" + Done(message);
        // A first LISTEN gets version 7, "one"; one that names an earlier version gets version 8,
        // "two". So the value heard shows which kind of request was made.
        if (!message.Find("after")) return Value(path, 7, "one") + "\n" + Done(message);
        return Value(path, 8, "two") + "\n" + Done(message);
    });
    LiveDatabase& database = Start();
    // Two listeners share a path, and each must be told. The connection's state comes from the
    // client itself: the server here would have answered "one" to that path.
    const LiveDatabaseListener room = Listen("userRooms/U"), second = Listen("userRooms/U"),
                               connection = Listen(".info/connected");
    const LiveDatabaseListener change = database.Listen(".info/connected", [&](const Json&) {
        EXPECT_FALSE(database.IsUpToDate()) << "others may have changed all of it meanwhile";
    });
    LiveDatabaseListener group = Listen("groups/G");
    EXPECT_EQ(group.GetKey(), "G");
    // Two states of the connection, two times "one" for the shared path, and null for the group
    // make 5.
    RunUntil([&] { return heard.size() == 5; });
    EXPECT_THAT(
        heard, testing::UnorderedElementsAre(
                   ".info/connected false", ".info/connected true", "userRooms/U \"one\"",
                   "userRooms/U \"one\"", "groups/G null"));
    const Task<> written = database.Write("userPresences/U", Json::Record({{"state", "MENU"}}));
    RunUntil([&] { return written.HasEnded(); });
    EXPECT_EQ(written.State(), TaskState::COMPLETED);

    heard.clear();
    group.Stop();  // the server cuts the line at that
    // The stopped group is no longer told, which leaves 4: the line going, the line coming back,
    // and the new value for both listeners. This time the order counts too, as values can't come
    // before the connection.
    RunUntil([&] { return heard.size() == 4; });
    EXPECT_THAT(
        heard,
        ElementsAre(
            ".info/connected false", ".info/connected true", "userRooms/U \"two\"", "userRooms/U \"two\""));
    RunUntil([&] { return database.IsUpToDate(); });
    // The last message was the renewed LISTEN, and it named the version received before the cut.
    EXPECT_EQ(Json::Parse(asked.back())["after"].ToInt32(), 7);
    EXPECT_EQ(ServerTime::Now().GetParts().year, 2031) << "the line also tells the server's time";
    HangUp();
}

TEST_F(LiveDatabaseTest, SaysThatThereIsNothingWhenNobodyAnswers) {
    int connections = 0;
    ServerInTest server(SignIn, [&](const std::string&) {
        ++connections;
        return "cut";
    });
    LiveDatabase& database = Start();
    const Task<> written = database.Write("userPresences/U", "x");
    // Checked without a frame in between: a write without a connection fails at once and isn't
    // kept for later.
    EXPECT_EQ(written.State(), TaskState::FAULTED);
    // What one listener does wrong doesn't reach the others.
    const LiveDatabaseListener bad =
        database.Listen("userRooms/U", [](const Json& value) { value["missing"].ToText(); });
    const LiveDatabaseListener room = Listen("userRooms/U");
    // One long frame stands for 16 seconds without a value, after which the listeners are told
    // null instead of waiting on.
    runtime.RunFrame(16);
    runtime.RunFrame(0.01);
    // The bad listener was added first, so room would hear nothing if its error stopped the round.
    EXPECT_THAT(heard, ElementsAre("userRooms/U null"));
    HangUp();
}

TEST_F(LiveDatabaseTest, PausesBeforeAServerThatTurnsItOut) {
    // Each conversation ends at its first message, so this counts connections. It is atomic
    // because the server counts on another thread.
    std::atomic<int> connections = 0;
    ServerInTest server(SignIn, [&](const std::string&) {
        ++connections;
        return "cut";
    });
    Start();
    const LiveDatabaseListener room = Listen("userRooms/U");
    RunUntil([&] { return connections == 2; });  // once more at once, as after any cut
    // Some 0.2 seconds pass on both clocks, the runtime's and the real one, so that a third
    // attempt would have the time to reach the server.
    for (int n = 0; n < 200; ++n) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        runtime.RunFrame(0.001);
    }
    EXPECT_EQ(connections, 2);
    // Another second is longer than the pause, and the third attempt follows.
    runtime.RunFrame(1);
    RunUntil([&] { return connections == 3; });
    HangUp();
}

}
