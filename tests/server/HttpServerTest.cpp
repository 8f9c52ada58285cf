// The server over real sockets, with the clients that the game has.
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <semaphore>
#include <thread>

#include "engine/base/Log.h"
#include "engine/content/ContentFiles.h"
#include "engine/data/Json.h"
#include "engine/files/Base64.h"
#include "engine/files/Files.h"
#include "engine/files/Gzip.h"
#include "engine/net/HttpCall.h"
#include "engine/net/HttpListener.h"
#include "engine/net/WebSocket.h"
#include "engine/object/Object.h"
#include "src/client/backend/ServerAddress.h"
#include "src/features/replays/ReplayValidatorController.h"
#include "src/server/ServerThread.h"
#include "src/server/match/Matches.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/replay/ReplayFolders.h"
#include "tests/ResourceLimit.h"
#include "tests/TemporaryFolders.h"
#include "tests/engine/net/NetFixture.h"

namespace Brastel {
namespace {

// Send, SignIn and Place read address at the moment they are called, so a test that starts a
// second server only has to assign that member to turn them to it. The member server goes on
// running beside the second one.
class HttpServerTest : public NetFixture {
protected:
    struct Reply {
        int status;
        Json body;
    };
    // Sends one call and waits for its end, so tests read as a plain sequence. Both headers are
    // sent even when token and key are empty. The text is parsed whatever the status is, so
    // refusals can be read by their code as well.
    Reply Send(
        const std::string& path, const Json& body, const std::string& token = "",
        const std::string& key = "") {
        HttpCall call(
            {.url = address + path,
             .headers = {{"Authorization", "Bearer " + token}, {"Idempotency-Key", key}},
             .body = body.ToString()});
        // Status and text are read only after the end, and the call lives until then because it is
        // a local of this method.
        RunUntil([&] { return call.HasEnded(); });
        return {call.Status(), Json::Parse(call.Text())};
    }
    // The first words of the answer to a request without its body.
    std::string SendHead(const std::string& head) const {
        // A plain socket sends the head exactly as given, and no body follows what its
        // Content-Length announces.
        const int caller = socket(AF_INET, SOCK_STREAM, 0);
        const sockaddr_in place = Place();
        connect(caller, reinterpret_cast<const sockaddr*>(&place), sizeof place);
        // Twelve characters are just enough for the version and the status, as in "HTTP/1.1 413".
        // MSG_WAITALL keeps recv from coming back with only some of them; if the connection ends
        // early, the rest stays blank and the comparison fails.
        std::string answer(12, ' ');
        write(caller, head.data(), head.size());
        recv(caller, answer.data(), answer.size(), MSG_WAITALL);
        close(caller);
        return answer;
    }
    sockaddr_in Place() const {
        return {
            .sin_family = AF_INET,
            .sin_port = htons(uint16_t(std::stoi(address.substr(address.rfind(':') + 1)))),
            .sin_addr = {htonl(INADDR_LOOPBACK)}};
    }
    // A device is known by its 32 bytes, here all the same letter, so 'a' twice is one device and
    // 'b' is another. The answer has the userId and both tokens.
    Json SignIn(char device) {
        return Send(
                   "/auth/signIn",
                   Json::Record(
                       {{"provider", "anonymous"}, {"device", ToBase64(Bytes(32, uint8_t(device)))}}))
            .body;
    }
    // What a client says at its first start. The country that the account gets is expected to
    // follow from the language here.
    static Json FirstStart() {
        return Json::Record({{"language", "DE"}, {"appVersion", "1.8.0"}, {"attribution", nullptr}});
    }

    // Must be declared before address, since members are initialized in that order and address
    // asks the server for its own.
    ServerThread server{ServerOptions{}, {.survivesPowerCuts = true}};
    std::string address = server.Address();
};

TEST_F(HttpServerTest, ADeviceKeepsItsAccount) {
    const Json first = SignIn('a'), again = SignIn('a'), other = SignIn('b');
    EXPECT_EQ(first["userId"], again["userId"]);
    EXPECT_NE(first["userId"], other["userId"]);

    const std::string token = first["accessToken"].ToText();
    const Reply start = Send("/call/user/initializeUser", FirstStart(), token);
    EXPECT_EQ(start.body["initialData"]["user"]["id"], first["userId"]);
    EXPECT_EQ(start.body["initialData"]["user"]["country"].ToText(), "DE");

    // The server never gave out this token, so the call is refused before anything is read from or
    // written to an account.
    const Reply stranger = Send("/call/user/initializeUser", FirstStart(), "guess");
    EXPECT_EQ(stranger.status, 401);
    EXPECT_EQ(stranger.body["code"].ToText(), "UNAUTHENTICATED");
    EXPECT_EQ(Send("/call/user/nothing", FirstStart(), token).status, 404);
    // The same body of a little more than 1,048,576 characters is sent twice and only the token
    // differs: 401 for the unknown one, 400 for the known one. So the token is judged before the
    // content.
    const Json large = Json::Record({{"levelData", std::string(1 << 20, 'x')}});
    EXPECT_EQ(Send("/call/level/uploadLevel", large, "guess").status, 401) << "nobody keeps what they say";
    EXPECT_EQ(Send("/call/level/uploadLevel", large, token).status, 400);
    EXPECT_EQ(Send("/call/user/setCountry", Json::Record(), token, std::string(65, 'k')).status, 400);
    // A million bytes are announced and none are sent, so the answer has to come from the head
    // alone. A server that waited for the body first would leave recv waiting too.
    EXPECT_EQ(
        SendHead("PUT /call/level/uploadLevel HTTP/1.1\r\nHost: x\r\nContent-Length: 1000000\r\n\r\n"),
        "HTTP/1.1 413")
        << "nor what is no call";

    // A refresh gives an access token that works for calls, while the refresh token stays the same
    // one. That is why this record can be used again for signing out, and once more afterwards to
    // show that the session has ended.
    const Json refresh = Json::Record({{"refreshToken", first["refreshToken"]}});
    const Reply renewed = Send("/auth/refresh", refresh);
    EXPECT_EQ(renewed.body["refreshToken"], first["refreshToken"]);
    EXPECT_EQ(
        Send("/call/user/initializeUser", FirstStart(), renewed.body["accessToken"].ToText()).status, 200);
    Send("/auth/signOut", refresh);
    EXPECT_EQ(Send("/auth/refresh", refresh).body["code"].ToInt32(), 4);
}

TEST_F(HttpServerTest, APasswordOpensTheAccountElsewhere) {
    const Json device = SignIn('a');
    auto password = [](const char* email, const char* text) {
        return Json::Record({{"provider", "password"}, {"email", email}, {"password", text}});
    };
    // Linking adds a way into an existing account, so it needs a session of that account. Without
    // one it is refused, and the same request with the device's token then passes.
    EXPECT_EQ(Send("/auth/link", password("Ann@Example.org", "secret"), "guess").status, 401);
    const Reply linked =
        Send("/auth/link", password("Ann@Example.org", "secret"), device["accessToken"].ToText());
    EXPECT_EQ(linked.body["providers"].ToString(), R"(["password"])");
    EXPECT_EQ(Send("/auth/signIn", password("ann@example.org", "secret")).body["userId"], device["userId"]);
    // A wrong password and an unknown address are answered with the same code, so the answer
    // doesn't tell which addresses have an account.
    EXPECT_EQ(Send("/auth/signIn", password("ann@example.org", "wrong!")).body["code"].ToInt32(), 4);
    EXPECT_EQ(Send("/auth/signIn", password("nobody@example.org", "secret")).body["code"].ToInt32(), 4);
    // The second device has a valid session, but the address already belongs to the first account,
    // which is another refusal than a failed sign-in: 10 instead of 4.
    EXPECT_EQ(
        Send("/auth/link", password("ann@example.org", "secret"), SignIn('b')["accessToken"].ToText())
            .body["code"]
            .ToInt32(),
        10);

    // Whoever had one of its sessions once can't take the account away.
    server.Run([](Server& own) { own.clock.offset = TimeSpan::FromMinutes(6); });
    // The clock of the server has moved on by six minutes, and this session is from before. It is
    // too old now for link and unlink, which both want a recent sign-in.
    const std::string lent = linked.body["accessToken"].ToText();
    EXPECT_EQ(Send("/auth/link", password("eve@example.org", "secret"), lent).status, 401);
    EXPECT_EQ(Send("/auth/unlink", Json::Record({{"provider", "password"}}), lent).status, 401);
    // The same device signs in again after the jump, so this session is young enough to change the
    // password.
    const Json owner = SignIn('a');
    const Reply changed =
        Send("/auth/link", password("ann@example.org", "better"), owner["accessToken"].ToText());
    // Only the status counts here: 200 while the session is open, 400 once it has been ended.
    const auto refresh = [&](const Json& session) {
        return Send("/auth/refresh", Json::Record({{"refreshToken", session["refreshToken"]}})).status;
    };
    // Three sessions are told apart after the change: the older one has ended, the one that asked
    // for the change goes on, and so does the one that came with the answer.
    EXPECT_EQ(refresh(linked.body), 400) << "a new password ends what was open elsewhere";
    EXPECT_EQ(refresh(owner), 200) << "it asks until the answer is there";
    EXPECT_EQ(refresh(changed.body), 200);
    // Opened with the new password before the unlinking, so there is a session that unlinking has
    // to end.
    const Json elsewhere = Send("/auth/signIn", password("ann@example.org", "better")).body;
    const std::string own = SignIn('a')["accessToken"].ToText();
    EXPECT_EQ(Send("/auth/unlink", Json::Record({{"provider", "password"}}), own).status, 200);
    EXPECT_EQ(refresh(elsewhere), 400) << "nor does it stay open without one";
    // Without the password the device still leads to the same account, nothing else of it is lost.
    EXPECT_EQ(SignIn('a')["userId"], device["userId"]);
}

TEST_F(HttpServerTest, ClientsHearOfTheirRecords) {
    const Json session = SignIn('a');
    const std::string userId = session["userId"].ToText(), token = session["accessToken"].ToText();
    Send("/call/user/initializeUser", FirstStart(), token);

    WebSocket connection("ws" + server.Address().substr(4) + "/live?token=" + token);
    std::vector<Json> messages;
    const Ref<Tracked> owner = &runtime.AddScene("test").Root();
    // Added before Open, since the server speaks first and its greeting could otherwise be missed.
    connection.onText.Add(owner, [&](const std::string& text) { messages.push_back(Json::Parse(text)); });
    connection.Open();
    // This message comes without being asked for and carries the server's time, which may differ
    // from the local one by up to 5000.
    RunUntil([&] { return !messages.empty(); });
    EXPECT_NEAR(double(messages[0]["time"].ToInt64()), double(DateTime::Now().ToTimestamp()), 5000);
    // Sends one message and waits until that many have come back, then returns a copy, so an
    // earlier result survives the next clearing. With a count that is too low, a late message
    // would be lost or mixed into the next answer; with one too high, the wait has nothing to end
    // it.
    auto say = [&](Json message, size_t answers) {
        messages.clear();
        connection.SendText(message.ToString());
        RunUntil([&] { return messages.size() >= answers; });
        return messages;
    };

    const std::string room = "userRooms/" + userId, presence = "userPresences/" + userId;
    // A LISTEN is answered twice: first with the value and its version, then with DONE and the id
    // of the request.
    auto heard = say(Json::Record({{"type", "LISTEN"}, {"id", 1}, {"path", room}}), 2);
    EXPECT_EQ(heard[0]["value"]["id"].ToText(), userId);
    EXPECT_EQ(heard[1].ToString(), R"({"type":"DONE","id":1})");
    const Json version = heard[0]["version"];
    // Who names the version that it already has is spared the value, so DONE is the only message.
    heard = say(Json::Record({{"type", "LISTEN"}, {"id", 2}, {"path", room}, {"after", version}}), 1);
    EXPECT_EQ(heard[0]["type"].ToText(), "DONE");  // nothing new

    // Somebody else's record reads as none.
    heard = say(Json::Record({{"type", "LISTEN"}, {"id", 3}, {"path", "userRooms/other"}}), 2);
    EXPECT_TRUE(heard[0]["value"].IsNone());

    // Listening comes before the WRITE below, which is why that one brings two messages: the
    // changed value for the listener first, then the answer to the write.
    say(Json::Record({{"type", "LISTEN"}, {"id", 4}, {"path", presence}}), 2);
    const Json menu = Json::Record({{"state", "MENU"}});
    heard = say(Json::Record({{"type", "WRITE"}, {"id", 5}, {"path", presence}, {"value", menu}}), 2);
    EXPECT_EQ(heard[0]["value"]["state"].ToText(), "MENU");
    // A user can hear of the own room but not write to it. A refused write changes no value, so a
    // single message comes back.
    heard = say(Json::Record({{"type", "WRITE"}, {"id", 6}, {"path", room}, {"value", menu}}), 1);
    EXPECT_EQ(heard[0]["code"].ToText(), "DENIED");

    // Who has many friends asks for all of them at once.
    messages.clear();
    // These go out without waiting for each other, so say isn't used: it would clear the list
    // every time. Each LISTEN brings two messages, 300 in all, and the wait ends at exactly that
    // number.
    constexpr size_t FRIENDS = 150;
    for (size_t n = 0; n < FRIENDS; ++n) {
        const std::string path = "userPresences/friend" + std::to_string(n);
        connection.SendText(Json::Record({{"type", "LISTEN"}, {"id", int(n)}, {"path", path}}).ToString());
    }
    RunUntil([&] { return messages.size() == 2 * FRIENDS; });

    // The size is checked when the write is asked for, while the client is still there to hear of
    // the refusal, and not when it is carried out.
    const Json tooMuch = Json::Record({{"state", "OFFLINE"}, {"data", std::string(2000, 'x')}});
    heard =
        say(Json::Record({{"type", "ON_DISCONNECT"}, {"id", 7}, {"path", presence}, {"value", tooMuch}}), 1);
    EXPECT_EQ(heard[0]["code"].ToText(), "INVALID_DATA");

    // What it asked for in advance is written once it is gone.
    say(Json::Record(
            {{"type", "ON_DISCONNECT"},
             {"id", 7},
             {"path", presence},
             {"value", Json::Record({{"state", "OFFLINE"}})}}),
        1);
    // The answer was awaited first, so the server surely knows what to write before the connection
    // ends.
    connection.Close();
    // No connection is left that could tell of the write, so the store itself is asked again and
    // again. It is read within Run and Commit, as the store belongs to the server.
    RunUntil([&] {
        PresenceState state{};
        server.Run([&](Server& there) {
            there.store.Commit([&] { state = there.store.Get<UserPresence>(userId).state; });
        });
        return state == PresenceState::OFFLINE;
    });
}

TEST_F(HttpServerTest, OtherMachinesAreServedEncrypted) {
    // Declared before the server that keeps its key there. Locals are destroyed in reverse order,
    // so the folders outlive it.
    TemporaryFolders folders;
    ServerThread distant({}, {.ip = "0.0.0.0", .keyFolder = Folders::Data()});
    std::string given = distant.Address();  // one that others can reach, not "0.0.0.0"
    // GetServerUrl and GetServerSocketUrl depend on what was set here, so both are asked only
    // afterwards.
    SetServer(given);
    address = GetServerUrl();
    const std::string token = SignIn('a')["accessToken"].ToText();
    WebSocket connection(GetServerSocketUrl() + "/live?token=" + token);
    connection.Open();
    RunUntil([&] { return connection.IsOpen(); });

    // Whoever has another key isn't that server.
    char& letter = given.back();
    // An 'A' becomes an 'E' and everything else an 'A', so the letter differs in every case and
    // the address stays well formed.
    letter = letter == 'A' ? 'E' : 'A';
    SetServer(given);
    // The URL was taken before the change, so the call still goes to the same server. It ends as a
    // failed connection, without any answer over HTTP.
    const HttpCall call({.url = address + "/settings"});
    RunUntil([&] { return call.HasEnded(); });
    EXPECT_EQ(call.State(), HttpState::CONNECTION_ERROR);
    SetServer("");
}

// --- when the machine is at its end -----------------------------------------------------------------------

TEST_F(HttpServerTest, AFullDiskUndoesNothing) {
    TemporaryFolders folders;
    // This server has a folder, so its changes have to reach a file before they count.
    ServerThread stored({.folder = Folders::Data()});
    address = stored.Address();
    const std::string token = SignIn('a')["accessToken"].ToText();
    Send("/call/user/initializeUser", FirstStart(), token);
    const auto setCountry = [&](const char* country) {
        return Send("/call/user/setCountry", Json::Record({{"country", country}}), token).status;
    };
    EXPECT_EQ(setCountry("FR"), 200);
    {
        // No file can be written beyond 4096 bytes while this object lives. The limit holds for
        // the whole process, and thus for the server in it; the braces end it before the account
        // is read again.
        const ResourceLimit full(RLIMIT_FSIZE, 4096);
        EXPECT_EQ(setCountry("IT"), 500);
    }
    // "FR" shows that the failed change isn't left in memory either. The same change then works,
    // so the server has recovered without a new start.
    const Reply start = Send("/call/user/initializeUser", FirstStart(), token);
    EXPECT_EQ(start.body["initialData"]["user"]["country"].ToText(), "FR");
    EXPECT_EQ(setCountry("IT"), 200);
}

TEST_F(HttpServerTest, DamagedDataIsKeptBesideANewBeginning) {
    TemporaryFolders folders;
    const ServerOptions options{.folder = Folders::Data()};
    // 5000 question marks are no database, so opening the file has to fail.
    const std::string damaged(5000, '?');
    Files::Write(Folders::Data() + "/server.db", damaged);
    // The server doesn't replace such a file by itself: it throws, and only SetDataAside makes
    // room. Without that step the second server would meet the same file and throw again.
    EXPECT_THROW(ServerThread{options}, DamagedDataError);
    SetDataAside(Folders::Data());
    ServerThread anew(options);
    address = anew.Address();
    EXPECT_FALSE(SignIn('a')["userId"].ToText().empty());
    EXPECT_EQ(Files::ReadText(Folders::Data() + "/server.db.damaged"), damaged);
}

TEST_F(HttpServerTest, WithoutFreeSocketsOthersComeInLater) {
    SignIn('a');  // the sanitizers take a free descriptor for each type that they meet for the first time
    const sockaddr_in place = Place();
    // POSIX hands out the lowest free descriptor, so every number below this one is taken. That
    // makes the limit below exact.
    const int caller = socket(AF_INET, SOCK_STREAM, 0);  // the lowest number that was free
    std::counting_semaphore refusals(0);
    // The test thread sleeps in try_acquire_for meanwhile, so the line is logged from another
    // thread and reaches it through the semaphore.
    Log::SetListener([&](LogLevel, std::string_view line) {
        if (line.starts_with("somebody can't be let in")) refusals.release();
    });
    {
        // If the caller is 40, the limit is 41: only 0 to 40 are allowed, and all of them are in
        // use. Connecting needs no new descriptor here, but accepting does, so the server can't
        // let the caller in.
        const ResourceLimit none(RLIMIT_NOFILE, rlim_t(caller) + 1);
        ASSERT_EQ(connect(caller, reinterpret_cast<const sockaddr*>(&place), sizeof place), 0);
        EXPECT_TRUE(refusals.try_acquire_for(std::chrono::seconds(20)));
    }
    // The listener refers to the local semaphore, so it has to go before that does.
    Log::SetListener({});
    // With the limit gone a newcomer is served, although the first caller still holds its
    // connection.
    EXPECT_TRUE(SignIn('b').Find("userId"));
    close(caller);
}

TEST_F(HttpServerTest, ARaceDoesNotKeepTheServer) {
    // Held by a pointer so that the test can end the server in the middle of the race.
    auto own = std::make_unique<ServerThread>(ServerOptions{});
    own->Run([](Server& made) {
        auto params = std::make_shared<RaceGameParams>();
        params->levelId = "made_by_somebody";
        MatchSetup setup{.id = "match", .params = params};
        // The only member of the match. The WebSocket below names the same token to be let in as
        // this member.
        setup.members.emplace_back().token = "t";
        made.store.Commit([&] { made.matches->Start(setup); });
    });
    WebSocket connection("ws" + own->Address().substr(4) + "/match?token=t");
    const Ref<Tracked> owner = &runtime.AddScene("test").Root();
    bool hasHeard = false;
    connection.onText.Add(owner, [&](const std::string&) { hasHeard = true; });
    connection.Open();
    // The first message proves that the connection has reached the match. Without this wait the
    // server could end before anybody took part.
    RunUntil([&] { return hasHeard; });
    // The destructor has to come back although the race isn't over; if it waited for the finish,
    // the test would hang here. The client then sees its connection close.
    own = nullptr;
    RunUntil([&] { return !connection.IsOpen(); });
}

// New best runs count once the game itself has played them again.
TEST_F(HttpServerTest, RunsAreCheckedBeforeTheyCount) {
    // Comes first, because the server is told the port of the validator when it is made.
    AddValidatorScene(runtime, 0);
    ServerThread strict{ServerOptions{}, {.validatorPort = ReplayValidatorController::Instance().Port()}};
    address = strict.Address();
    const Json account = SignIn('a');
    const std::string token = account["accessToken"].ToText(), userId = account["userId"].ToText();
    Send("/call/user/initializeUser", FirstStart(), token);

    // Whoever runs here does so exactly as the authors did. That is their copy, unless they were slower.
    strict.Run([](Server&) {
        // Only the server's list is raised, not the one that the test reads. If an author took
        // 30000, the server now holds 31000, and the copied run with its 30000 is faster and earns
        // the AUTHOR medal.
        for (const StockLevel* level : GetCatalogues().levels.GetAll())
            const_cast<StockLevel*>(level)->authorTime += 1000;  // of this server's own list
    });
    // Who forges takes a run on another level.
    const auto make = [&](const char* id, const char* levelId, const char* playedId = nullptr) {
        // levelId is what the run claims, playedId is where the replay and the time come from.
        // Without playedId both are the same level and the run is honest.
        const StockLevel& level = *GetCatalogues().levels.Find(levelId);
        const StockLevel& played = playedId ? *GetCatalogues().levels.Find(playedId) : level;
        const auto replay = ReadContentFile(
            "bytes", ReplayFolders::GetStockFilePath(played.id, played.version, played.group));
        const int64_t time = played.authorTime;
        return Json::Record(
            {{"runId", id},
             {"levelId", level.id},
             {"levelVersion", level.version},
             {"season", 1},
             {"global", true},
             {"raceId", nullptr},
             {"clubLeague", false},
             {"time", time},
             {"lapTimes", Json::List({time})},
             {"medalType", "NONE"},
             {"replayData", ToBase64(Gzip::Compress(*replay))}});
    };
    const auto send = [&](const char* id, const char* levelId, const char* playedId = nullptr) {
        return Send("/call/run/addRun", make(id, levelId, playedId), token);
    };
    // Does its work within the server and a Commit. The helpers below fill a local by reference
    // and return it right after, so they rely on Run coming back only when the work is done.
    const auto look = [&](auto&& work) {
        strict.Run([&](Server& made) { made.store.Commit([&] { work(made.store); }); });
    };
    // "gone" stands for a run that the store doesn't have, which is how a forged one ends.
    const auto stateOf = [&](const char* runId) {
        std::string state = "gone";
        look([&](Store& store) {
            if (const auto* found = store.Find<StoredRun>(runId)) state = EnumName(found->state);
        });
        return state;
    };
    const auto coins = [&] {
        int32_t owned = 0;
        look([&](Store& store) { owned = store.Get<UserInventory>(userId).coins; });
        return owned;
    };
    // The replay of "hook_line" doesn't fit "night_walk". With the validator at hand this is found
    // out during the call, which is refused.
    EXPECT_EQ(send("wish", "night_walk", "hook_line").body["code"].ToText(), "INVALID_REQUEST");
    const Json run = send("run", "night_walk").body;
    EXPECT_EQ(run["run"]["id"].ToText(), "run");
    EXPECT_EQ(run["rewardedMedalType"].ToText(), "AUTHOR");
    EXPECT_EQ(stateOf("run"), "VALID");

    // Two at once, say from two devices, are looked at one after the other.
    const auto start = [&](const char* id, const char* levelId) {
        // Unlike send, this doesn't wait for the end, so several calls can be under way. The
        // caller has to keep the pointer until its call has ended.
        return std::make_unique<HttpCall>(HttpRequest{
            .url = address + "/call/run/addRun",
            .headers = {{"Authorization", "Bearer " + token}},
            .body = make(id, levelId).ToString()});
    };
    const auto one = start("one", "cold_feet"), other = start("other", "needle_eye");
    RunUntil([&] { return one->HasEnded() && other->HasEnded(); });
    for (const HttpCall* call : {one.get(), other.get()}) {
        EXPECT_EQ(Json::Parse(call->Text())["rewardedMedalType"].ToText(), "AUTHOR");
    }

    // Who is away stops nobody, and looks at it later.
    auto& service = ReplayValidatorController::Instance();
    const uint16_t port = service.Port();
    service.StopValidator();
    {
        // One that can't load the level may have the wrong address of this server.
        HttpListener lost(port);
        // Accepting starts before the run is sent, so the server's question finds somebody. The
        // run can't end until that question has been answered, hence the order of the two waits.
        const Task<std::shared_ptr<HttpExchange>> question = lost.Accept();
        const auto run = start("unseen", "lost_lanterns");
        RunUntil([&] { return question.HasEnded(); });
        (*question.Result())->Answer(500, "application/json", "{}");
        RunUntil([&] { return run->HasEnded(); });
        // A validator that fails says nothing about the run, so it is neither refused nor rewarded
        // but kept for later.
        EXPECT_EQ(Json::Parse(run->Text())["rewardedMedalType"].ToText(), "NONE");
        EXPECT_EQ(stateOf("unseen"), "VALIDATION_ERROR");
    }
    // Nobody listens on the port any more, as the listener ended with its block. An honest run and
    // a forged one can't be told apart now, so both are accepted without a medal.
    for (const auto& [id, levelId, playedId] :
         {std::tuple("late", "hook_line", "hook_line"), std::tuple("forged", "soft_landing", "hook_line")}) {
        const Reply reply = send(id, levelId, playedId);
        EXPECT_EQ(reply.status, 200);
        EXPECT_EQ(reply.body["rewardedMedalType"].ToText(), "NONE");
        EXPECT_EQ(stateOf(id), "VALIDATION_ERROR");
    }
    // Counted before the validator is back, since the rewards for the waiting runs may be booked
    // from then on.
    const int32_t before = coins();
    service.StartValidator(port);
    // Waits for the first and the last of the three waiting runs: the forged one is removed, the
    // honest one becomes valid, without the client sending either again.
    RunUntil([&] { return stateOf("forged") == "gone" && stateOf("unseen") == "VALID"; });
    EXPECT_EQ(stateOf("late"), "VALID");
    EXPECT_GT(coins(), before);
}

}
}
