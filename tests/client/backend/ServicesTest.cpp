// Calls to the servers: what is sent, what becomes of the answers, and that nothing happens twice.
#include <gmock/gmock.h>

#include <atomic>
#include <set>

#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/CacheManager.h"
#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/local/LocalData.h"
#include "src/shared/records/economy/Reward.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/Club.h"
#include "src/shared/texts/Localization.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/backend/ServerInTest.h"
#include "tests/engine/net/NetFixture.h"

namespace Brastel {

using namespace std::string_literals;
using testing::ElementsAre;

// Puts RequestsInTest in the place of the real RequestController, so the services' static calls
// end up in its list and nothing goes over a network.
class ServicesTest : public testing::Test {
protected:
    Runtime runtime;
    RequestsInTest* requests = runtime.AddScene("test").Root().Add<RequestsInTest>();
};

TEST_F(ServicesTest, SendWhatTheyTakeUnderItsNames) {
    // Compares route and body as one text, so names, order and form of the members are all fixed.
    // The request is then dropped unanswered, which keeps the next one at the front.
    const auto asks = [&](const std::string& request) {
        EXPECT_EQ(requests->Asked(), request);
        requests->open.clear();
    };
    UserService::GetUsers("ann", "", "");
    // The two empty arguments go out as null, not as empty texts.
    asks(R"(user/getUsers {"displayName":"ann","lastUserId":null,"lastDisplayName":null})");
    UserService::AddPenalty("U", PenaltyType::TEMPORARY_BAN, "why", DateTime::Of(2026, 3, 5));
    asks(
        R"(user/addPenalty {"targetUserId":"U","penaltyType":"TEMPORARY_BAN","text":"why","endDate":"2026-03-05T00:00:00Z"})");
    UserService::UpdateUserProgress({{"L", {{3, {MedalType::GOLD}}}}});
    // Keys that are numbers become texts, as JSON has no others: level 3 is sent as "3".
    asks(R"(user/updateUserProgressV2 {"pendingLevelProgresses":{"L":{"3":{"medalType":"GOLD"}}}})");
    InventoryService::CraftTrail("T", {});
    asks(R"(inventory/craftTrail {"trailId":"T","materials":[]})");
    UserService::DeleteUser();
    // A call without arguments has no body at all, not an empty record.
    asks("user/deleteUser");

    Club last;
    last.id = "C";
    ClubService::GetClubs(true, false, "", last);
    // These requests stay in the list, so the index goes up with each call.
    EXPECT_EQ((*requests->open[0].body)["lastClub"]["id"].ToText(), "C");
    ClubService::GetClubs(true, false, "", {});
    // A club without an id means that there is no last one, and the first page is asked for.
    EXPECT_TRUE((*requests->open[1].body)["lastClub"].IsNone());
    ClubService::ResetClubName("C");
    EXPECT_EQ(requests->open[1].timeout, 15);
    // Resetting a name is given 60 seconds, where the ordinary call above gets 15.
    EXPECT_EQ(requests->open[2].timeout, 60);
}

TEST_F(ServicesTest, HandOverWhatIsAnswered) {
    std::string heard;
    // Puts all four arguments of the callback into one text, with "-" for a null pointer, so each
    // check below covers what must be missing as well.
    const auto join = [&] {
        ClubService::JoinClub(
            "C", [&](ClubServiceResult result, bool joined, std::shared_ptr<UserClub> club,
                     std::shared_ptr<UserClubRequest> request) {
                heard = std::string(EnumName(result)) + (joined ? " joined " : " ") +
                        (club ? club->clubId : "-") + (request ? request->id : "-");
            });
    };
    join();
    requests->Answer({{"joined", true}, {"userClub", Json::Record({{"clubId", "C"}})}});
    EXPECT_EQ(heard, "SUCCESS joined C-");
    join();
    requests->Answer({{"joined", false}, {"userClubRequest", Json::Record({{"id", "R"}})}});
    EXPECT_EQ(heard, "SUCCESS -R");
    join();
    // The code is found although it is written in small letters.
    requests->Refuse("club_full");
    EXPECT_EQ(heard, "CLUB_FULL --");
    // What can't be read is a failure, and nothing of it gets through.
    join();
    // The answer says joined but lacks the club that belongs to it. The callback then gets joined
    // as false too, not the half that could be read.
    requests->Answer({{"joined", true}});
    EXPECT_EQ(heard, "UNKNOWN_ERROR --");

    // A member that may be missing, and one that may be null.
    std::vector<bool> gotReward;
    // Only whether there is a reward is kept, so a missing member and a null one both count as
    // false, while an empty record is still a reward.
    const auto keep = [&](InventoryServiceResult result, std::shared_ptr<Reward> reward) {
        EXPECT_EQ(result, InventoryServiceResult::SUCCESS);
        gotReward.push_back(bool(reward));
    };
    InventoryService::BuyScienceUpgrade(ScienceUpgradeType::SCRAPS, keep);
    requests->Answer();
    InventoryService::DismissNotification("N", "", keep);
    requests->Answer({{"reward", nullptr}});
    InventoryService::DismissNotification("N", "", keep);
    requests->Answer({{"reward", Json::Record()}});
    EXPECT_THAT(gotReward, ElementsAre(false, false, true));

    UserService::DravStatsLogin("1", [&](UserServiceResult result, const std::string& text) {
        heard = std::string(EnumName(result)) + " " + text;
    });
    // For this call the callback also gets the text of "error", beside the result that the code
    // stands for.
    requests->End(RequestResult::PROTOCOL_ERROR, R"({"code":"DRAV_STATS_ERROR","error":"no page"})");
    EXPECT_EQ(heard, "DRAV_STATS_ERROR no page");
}

TEST_F(ServicesTest, NameEveryFailure) {
    using enum UserServiceResult;
    // A code counts only if it names a failure in the enum of the called service. CLUB_FULL
    // belongs to clubs and 99 is no name, so both become UNKNOWN_ERROR. So does a refusal with the
    // code SUCCESS, which must not pass for one. Of the failures without an answer, TIMEOUT and
    // UNAUTHENTICATED keep their names.
    const struct {
        RequestResult request;
        const char* text;
        UserServiceResult result;
    } cases[] = {
        {RequestResult::SUCCESS, "", SUCCESS},
        {RequestResult::PROTOCOL_ERROR, R"({"code":"USER_BANNED"})", USER_BANNED},
        {RequestResult::PROTOCOL_ERROR, R"({"code":"CLUB_FULL"})", UNKNOWN_ERROR},
        {RequestResult::PROTOCOL_ERROR, R"({"code":"SUCCESS"})", UNKNOWN_ERROR},
        {RequestResult::PROTOCOL_ERROR, R"({"code":99})", UNKNOWN_ERROR},
        {RequestResult::PROTOCOL_ERROR, "Bad gateway", UNKNOWN_ERROR},
        {RequestResult::TIMEOUT, "", TIMEOUT},
        {RequestResult::UNAUTHENTICATED, "", UNAUTHENTICATED},
        {RequestResult::CONNECTION_ERROR, "", UNKNOWN_ERROR},
    };
    for (const auto& [request, text, result] : cases) {
        // A list, so that a callback that is called twice, or not at all, fails the check too.
        std::vector<UserServiceResult> heard;
        UserService::SetCountry(Country::FR, [&](UserServiceResult value) { heard.push_back(value); });
        requests->End(request, text);
        EXPECT_THAT(heard, ElementsAre(result)) << EnumName(request) << " " << text;
    }
}

// A text that the tables lack shows as its key in brackets.
template <class Result>
void CheckTexts(std::set<std::string_view>& names) {
    for (const auto& [name, value] : ENUM_ENTRIES<Result>) {
        // Names that several enums share go into the set once.
        names.insert(name);
        EXPECT_FALSE(GetText(value).starts_with("[")) << name;
    }
}

TEST_F(ServicesTest, HaveATextForEveryResult) {
    const std::string english = *Content::Current().Get<std::string>("localization/en");
    // The test loads the English table by itself, as GetText would otherwise have nothing to look
    // in.
    Localization::SetTables(
        {.strings = FromJson<OrderedMap<std::string, std::string>>(Json::Parse(english))});
    std::set<std::string_view> names;
    CheckTexts<UserServiceResult>(names);
    CheckTexts<ClubServiceResult>(names);
    CheckTexts<RunServiceResult>(names);
    CheckTexts<ShopServiceResult>(names);
    CheckTexts<InventoryServiceResult>(names);
    CheckTexts<LevelServiceResult>(names);
    CheckTexts<LobbyServiceResult>(names);
    CheckTexts<MatchmakingServiceResult>(names);
    CheckTexts<RankedServiceResult>(names);
    CheckTexts<LeaderboardServiceResult>(names);
    CheckTexts<GroupServiceResult>(names);
    CheckTexts<FriendshipServiceResult>(names);
    CheckTexts<ReportServiceResult>(names);
    CheckTexts<EventServiceResult>(names);
    CheckTexts<EventChristmasServiceResult>(names);
    CheckTexts<EventEasterServiceResult>(names);
    CheckTexts<EventHalloweenServiceResult>(names);
    CheckTexts<EventPirateServiceResult>(names);
    // Counts the different names over all enums above. Whoever adds or removes a result has to
    // change this number, and whoever adds an enum has to add its line.
    EXPECT_EQ(names.size(), 140u);
    // The tables are shared by the whole program, so they are emptied for the tests that follow.
    Localization::SetTables({});
}

TEST_F(ServicesTest, LevelsAreFetchedOnce) {
    // Goes on the same object as the requests, and asks through them for what it doesn't have.
    auto* cache = requests->object->Add<CacheManager>();
    std::vector<size_t> counts;
    const auto get = [&](std::vector<std::string> ids) {
        // 99 stands for a failure, as no request here yields that many levels.
        cache->GetLevels(
            ids, [&](bool isOk, const auto& levels) { counts.push_back(isOk ? levels.size() : 99); });
    };
    get({"a"});
    requests->Answer({{"levels", Json::List({Json::Record({{"id", "a"}})})}});
    get({"a", "b"});
    // Level a is known from the first answer, so only b is asked for, yet the callback gets both.
    EXPECT_EQ(requests->Asked(), R"(level/getSpecificLevels {"levelIds":["b"]})");
    requests->Answer({{"levels", Json::List({Json::Record({{"id", "b"}})})}});
    get({"b", "a"});
    // Both are known by now: the callback has its 2 levels without any request.
    EXPECT_TRUE(requests->open.empty());
    get({"c"});
    requests->Refuse("LEVEL_NOT_FOUND");
    EXPECT_THAT(counts, ElementsAre(1, 2, 2, 99));
}

// With a signed-in player, over real connections.
class ServerTalkTest : public NetFixture {
protected:
    // The temporary folders are members and exist by now, so what is loaded and saved stays within
    // them.
    ServerTalkTest() { LocalData::Load(); }

    // The answer to a sign-in or refresh. The tests vary user and token to see later which session
    // a call was made with.
    static std::string Session(const std::string& user, const std::string& token) {
        return R"({"userId":")" + user + R"(","accessToken":")" + token +
               R"(","expiresIn":3600,"refreshToken":"R","providers":[],"email":null})";
    }
    // Needs Auth among the managers and a server that answers "/auth/". The runtime has to go on
    // meanwhile, or the answer would never be taken in.
    void SignIn() {
        const Task<> task = Auth::Instance().SignInAnonymously();
        RunUntil([&] { return task.HasEnded(); });
        ASSERT_TRUE(Auth::Instance().CurrentUser());
    }

    TemporaryFolders folders;
    Object& managers = runtime.AddScene("test").Root();
};

TEST_F(ServerTalkTest, ALostAnswerIsAskedForAgainUnderTheSameKey) {
    std::vector<std::string> keys, tokens;
    ServerInTest server([&](const std::string& head, const std::string&) {
        if (head.starts_with("POST /auth/")) return Session("U", "T");
        keys.push_back(ServerInTest::Header(head, "Idempotency-Key"));
        tokens.push_back(ServerInTest::Header(head, "Authorization"));
        // An empty answer cuts the connection, so the first call reaches the server but its result
        // gets lost.
        return keys.size() == 1 ? ""s : "{}"s;
    });
    managers.Add<Auth>();
    managers.Add<RequestController>();
    SignIn();

    std::vector<UserServiceResult> results;
    const auto call = [&](const std::string& skin) {
        // Waits for this call's own result, so that the calls reach the server one after another
        // and the keys stand in that order.
        const size_t before = results.size();
        UserService::SetSkin(skin, [&](UserServiceResult result) { results.push_back(result); });
        RunUntil([&] { return results.size() > before; });
    };
    using enum UserServiceResult;
    call("red");   // the answer is lost
    call("blue");  // another call
    call("red");   // the same again
    call("red");   // a new one: the last one was answered
    EXPECT_THAT(results, ElementsAre(UNKNOWN_ERROR, SUCCESS, SUCCESS, SUCCESS));
    ASSERT_EQ(keys.size(), 4u);
    EXPECT_EQ(keys[0].size(), 22u);
    // The third call repeats the first, whose outcome is unknown, and takes over its key, though
    // another call came between. By this the server can tell that it is the same wish.
    EXPECT_EQ(keys[2], keys[0]);
    // Four calls with one repeated key leave 3. The last "red" has a key of its own, because the
    // one before it was answered and so is settled.
    EXPECT_EQ(std::set(keys.begin(), keys.end()).size(), 3u);
    EXPECT_EQ(tokens[0], "Bearer T");
    EXPECT_EQ(server.Heard().back(), R"(POST /call/user/setSkin {"skin":"red"})");

    // Nobody is signed in: nothing is sent, and the answer comes at once.
    Auth::Instance().SignOut();
    UserService::SetSkin("red", [&](UserServiceResult result) { results.push_back(result); });
    // Checked without running a frame, as the callback is called within SetSkin itself.
    EXPECT_EQ(results.back(), UNAUTHENTICATED);
    EXPECT_EQ(keys.size(), 4u);
}

TEST_F(ServerTalkTest, WhoIsTooQuickAsksOnceMore) {
    int calls = 0;
    ServerInTest server([&](const std::string& head, const std::string& body) {
        // Only the sign-in with a password sends an email, and it leads to another user than the
        // anonymous one.
        if (head.starts_with("POST /auth/"))
            return Session(body.find("email") != std::string::npos ? "V" : "U", "T");
        // Calls 1, 3 and so on are told to slow down, the ones between succeed. So "red" takes two
        // calls, and the player hears of the success alone.
        return ++calls % 2 == 1 ? R"(429 {"code":"INTERNAL_ERROR"})"s : "{}"s;
    });
    managers.Add<Auth>();
    managers.Add<RequestController>();
    SignIn();
    std::vector<UserServiceResult> results;
    UserService::SetSkin("red", [&](UserServiceResult result) { results.push_back(result); });
    RunUntil([&] { return !results.empty(); });
    EXPECT_THAT(results, ElementsAre(UserServiceResult::SUCCESS));

    UserService::SetSkin("blue", [&](UserServiceResult result) { results.push_back(result); });
    // Call 3 has been refused by now, and its repetition is still to come when the account
    // changes.
    RunUntil([&] { return calls == 3; });
    const Task<> other = Auth::Instance().SignInWithPassword("a@b.c", "long enough");
    // The waiting call still gets a result, so its caller isn't left hanging, but there is no call
    // 4.
    RunUntil([&] { return results.size() == 2; });
    EXPECT_EQ(Auth::Instance().CurrentUser()->userId, "V");
    EXPECT_EQ(calls, 3) << "it isn't for the other account";
}

TEST_F(ServerTalkTest, ARefusedTokenCostsNothing) {
    std::vector<std::string> tokens, keys;
    // The first session's token is T, so the server refuses it until the client has fetched T2
    // through a refresh.
    std::string wanted = "Bearer T2";
    ServerInTest server([&](const std::string& head, const std::string&) {
        if (head.starts_with("POST /auth/refresh")) return Session("U", "T2");
        if (head.starts_with("POST /auth/")) return Session("U", "T");
        keys.push_back(ServerInTest::Header(head, "Idempotency-Key"));
        tokens.push_back(ServerInTest::Header(head, "Authorization"));
        return tokens.back() == wanted ? "{}"s : R"(401 {"code":"UNAUTHENTICATED"})"s;
    });
    managers.Add<Auth>();
    managers.Add<RequestController>();
    SignIn();
    std::optional<UserServiceResult> result;
    const auto call = [&] {
        result.reset();
        // Only the tokens are cleared, so below they count for one call, while keys[0] and keys[1]
        // remain those of the first.
        tokens.clear();
        UserService::SetSkin("red", [&](UserServiceResult answer) { result = answer; });
        RunUntil([&] { return result.has_value(); });
    };
    call();
    EXPECT_EQ(result, UserServiceResult::SUCCESS);
    EXPECT_THAT(tokens, ElementsAre("Bearer T", "Bearer T2"));
    // Both attempts are one call to the server, so the second must not come under a new key.
    EXPECT_EQ(keys[0], keys[1]);

    // No token fits any more. The call is sent, refreshed and sent once again, then it ends with
    // UNAUTHENTICATED.
    wanted = "none";
    call();
    EXPECT_EQ(result, UserServiceResult::UNAUTHENTICATED);
    EXPECT_EQ(tokens.size(), 2u) << "it isn't asked for ever";
}

TEST_F(ServerTalkTest, AnUnansweredCallTimesOut) {
    ServerInTest server([&](const std::string& head, const std::string&) {
        if (head.starts_with("POST /auth/")) return Session("U", "T");
        // This delay is real time, while the timeout goes by the runtime's frames. The frames
        // below run through at once, so the answer can't come before the timeout.
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        return "{}"s;
    });
    managers.Add<Auth>();
    managers.Add<RequestController>();
    SignIn();
    std::vector<RequestResult> results;
    RequestController::Instance().Run(
        "user/getUser", {}, 0.05f,
        [&](RequestResult result, const std::string&) { results.push_back(result); });
    runtime.RunFrame(0.01);
    EXPECT_TRUE(results.empty());
    // With the frame before it that makes 0.11 seconds, past the limit of 0.05.
    runtime.RunFrame(0.1);
    runtime.RunFrame(0.01);
    EXPECT_THAT(results, ElementsAre(RequestResult::TIMEOUT));

    // What is large may be on its way for longer.
    results.clear();
    // The same limit of 0.05 with 100,000 characters to send: after 0.12 seconds the call is still
    // open, and 2 seconds more end it. The time allowed grows with the size of the body, but not
    // without end.
    RequestController::Instance().Run(
        "run/addRun", Json(std::string(100'000, 'r')), 0.05f,
        [&](RequestResult result, const std::string&) { results.push_back(result); });
    runtime.RunFrame(0.01);
    runtime.RunFrame(0.1);
    runtime.RunFrame(0.01);
    EXPECT_TRUE(results.empty());
    runtime.RunFrame(2);
    runtime.RunFrame(0.01);
    EXPECT_THAT(results, ElementsAre(RequestResult::TIMEOUT));
}

TEST_F(ServerTalkTest, WhoHasLeftInATunnelDoesNotLeaveAgainLater) {
    // isBusy tells the test that the server has a request in hand; isFree holds the server there
    // until the test lets go.
    std::atomic<bool> isBusy = false, isFree = false;
    ServerInTest server([&](const std::string& head, const std::string&) {
        if (head.starts_with("POST /auth/")) return Session("U", "T");
        isBusy = true;
        // Blocks while the value is false. Once it is true, later requests pass straight through,
        // as "next" does.
        isFree.wait(false);
        return "{}"s;
    });
    managers.Add<Auth>();
    managers.Add<RequestController>();
    SignIn();
    std::vector<RequestResult> results;
    const auto call = [&](const std::string& body) {
        RequestController::Instance().Run(
            "lobby/leaveLobby", Json(body), 15,
            [&](RequestResult result, const std::string&) { results.push_back(result); });
    };
    call("first");
    RunUntil([&] { return isBusy.load(); });
    const std::string large(300'000, 'r');  // more than the system takes in for a server that is busy
    call(large);
    // Gives the large request some frames to get under way, so that it is given up in the middle
    // of sending.
    for (int frame = 0; frame < 50; ++frame) runtime.RunFrame(0.001);
    // Twice the 15 seconds that the calls were given, so both time out while the server still
    // stands still.
    runtime.RunFrame(30);
    RunUntil([&] { return results.size() == 2; });
    EXPECT_THAT(results, testing::Each(RequestResult::TIMEOUT));
    isFree = true;
    // Without this the server's thread could sleep on, as changing the value alone doesn't wake
    // it.
    isFree.notify_all();
    call("next");
    RunUntil([&] { return results.size() == 3; });
    EXPECT_EQ(results.back(), RequestResult::SUCCESS);
    // No request arrived with the whole large body: what had timed out wasn't sent to its end once
    // the server was free.
    for (const std::string& heard : server.Heard()) EXPECT_LT(heard.size(), large.size());
}

TEST_F(ServerTalkTest, ThePlayerStaysSignedInUntilTheServerForgetsHim) {
    // Empty while refreshing works; otherwise the answer that each refresh gets.
    std::string refused;
    ServerInTest server([&](const std::string& head, const std::string& body) {
        if (head.starts_with("POST /auth/refresh")) return refused.empty() ? Session("U", "T2") : refused;
        const std::string device = Json::Parse(body)["device"].ToText();
        // The user is made from the device's id, so signing in anonymously gives the same user
        // only if the device still sends the same id.
        return Session("user of " + device, "T");
    });
    auto* auth = managers.Add<Auth>();
    SignIn();
    const std::string user = auth->CurrentUser()->userId;

    // The next start: they are there at once, and get a new token.
    const auto restart = [&] {
        // The frame lets the destruction take effect before a new Auth takes the old one's place,
        // which then has only what was stored.
        auth->Destroy();
        runtime.RunFrame(0.01);
        auth = managers.Add<Auth>();
    };
    restart();
    // No frame has run since the restart, so the player comes from the device and not from the
    // server.
    ASSERT_TRUE(auth->CurrentUser());
    EXPECT_EQ(auth->CurrentUser()->userId, user);
    Task<std::string> token = auth->GetToken();
    RunUntil([&] { return token.HasEnded(); });
    // The stored session gets a fresh token from the server instead of going on with T.
    EXPECT_EQ(token.Result(), "T2");

    // A server in trouble costs nothing but this call.
    refused = R"(500 {"code":"INTERNAL_ERROR"})";
    restart();
    token = auth->GetToken();
    RunUntil([&] { return token.HasEnded(); });
    // The token's task fails, but an error 500 says nothing about the session, so the player
    // stays.
    EXPECT_EQ(token.State(), TaskState::FAULTED);
    EXPECT_TRUE(auth->CurrentUser());

    refused = R"(400 {"code":4})";
    int changes = 0;
    // Added after the last restart, so it counts only what the refusal below brings about.
    auth->onStateChanged.Add(&managers, [&] { ++changes; });
    token = auth->GetToken();
    RunUntil([&] { return token.HasEnded(); });
    AuthError code{};
    EXPECT_TRUE(TryGetAuthError(token.Error(), code));
    // The code 4 in a 400 is read as INVALID_CREDENTIAL. This is the server's word that the
    // session is gone, so here the player is signed out, and listeners are told once.
    EXPECT_EQ(code, AuthError::INVALID_CREDENTIAL);
    EXPECT_FALSE(auth->CurrentUser());
    EXPECT_EQ(changes, 1);

    // The device has the same account again.
    SignIn();
    // The device's id has outlived the sign-out, or the server would have made up another user.
    EXPECT_EQ(auth->CurrentUser()->userId, user);
}

}
