// The whole program with a server of its own: a new player, the next start, and what reaches the server.
#include <gmock/gmock.h>

#include "engine/files/Files.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/LiveDatabase.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/backend/calls/RequestController.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalFile.h"
#include "src/client/session/DataController.h"
#include "src/client/session/social/PresenceManager.h"
#include "src/client/session/start/SignInController.h"
#include "src/server/ServerThread.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/records/InitialData.h"
#include "src/shared/records/social/UserPresence.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/session/Messages.h"
#include "tests/engine/net/NetFixture.h"

namespace Brastel {

// Runs a real server beside the client's managers and follows one account from its anonymous
// sign-in to later starts. A new start is played by destroying Auth, running a frame and adding it
// again over the same folders, so whatever it then knows comes from the device. The server's
// address is set before Auth is added. One test also takes the initial data and a presence through
// the server; the other changes the server's address under a kept account.
class StartTest : public NetFixture {};

TEST_F(StartTest, ANewPlayerIsSignedInAndSeen) {
    TemporaryFolders folders;
    LocalData::Load();
    ServerThread server({.folder = Folders::Data() + "/server"});
    SetServer(server.Address(), true);
    Object& managers = runtime.AddScene("test").Root();
    managers.Add<TaskRunner>();
    auto* auth = managers.Add<Auth>();
    managers.Add<LiveDatabase>();
    managers.Add<RequestController>();

    const Task<> signIn = auth->SignInAnonymously();
    RunUntil([&] { return signIn.HasEnded(); });
    ASSERT_TRUE(auth->CurrentUser());
    // A copy, as it is compared again after this Auth is gone.
    const std::string user = auth->CurrentUser()->userId;

    std::shared_ptr<InitialData> data;
    bool isAnswered = false;
    UserService::InitializeUser(
        Language::FR, "1.0", {}, [&](UserServiceResult result, std::shared_ptr<InitialData> answer) {
            EXPECT_EQ(result, UserServiceResult::SUCCESS);
            data = std::move(answer);
            isAnswered = true;
        });
    // Waits for the flag and not for the data, which a failed answer might leave empty.
    RunUntil([&] { return isAnswered; });
    ASSERT_TRUE(data && data->user && data->userInventory);
    EXPECT_EQ(data->user->id, user);

    std::string presence;
    const LiveDatabaseListener listener = LiveDatabase::Instance().Listen(
        "userPresences/" + user, [&](const Json& value) { presence = value.ToString(); });
    RunUntil([&] { return LiveDatabase::Instance().IsConnected(); });
    const Task<> written =
        LiveDatabase::Instance().Write("userPresences/" + user, Json::Record({{"state", "EDITOR"}}));
    // The end of the write and the value for the listener are separate messages, so both are
    // awaited.
    RunUntil([&] { return written.HasEnded() && presence.find("EDITOR") != std::string::npos; });
    EXPECT_EQ(written.State(), TaskState::COMPLETED);
    // The device still opens the account when the file with its key is lost.
    Files::Write(Folders::Data() + "/accounts.bin", "");
    auth->Destroy();
    runtime.RunFrame(0.01);
    auth = managers.Add<Auth>();
    // The user has to be there as soon as Auth is added, without a frame or a new sign-in.
    ASSERT_TRUE(auth->CurrentUser());
    EXPECT_EQ(auth->CurrentUser()->userId, user);

    // The connection is closed while the server still runs; the server ends with this scope.
    LiveDatabase::Instance().Destroy();
    for (int n = 0; n < 3; ++n) runtime.RunFrame(0.01);
    SetServer("");
}

// Older versions of the game called a server by its address.
struct KeptAccounts {
    int32_t version = 1;
    OrderedMap<std::string, AuthAccount> servers;
};
DESCRIBE(KeptAccounts, version, servers)

void KeepAccountByAddress() {
    static constexpr LocalFileKind KIND{"accounts", "accounts", "A", 1, 1};
    const LocalFile file(KIND, Folders::Data());
    // Needs a file with at least one account, so a game must have been played before.
    KeptAccounts kept = *file.LoadOrMake<KeptAccounts>();
    // Leaves just the first account, now under the old name. The new map is built before the old
    // one is replaced, so reading from it here is fine.
    kept.servers = {{GetOldServerName(), kept.servers.begin()->value}};
    file.SaveOrTell(ToJson(kept));
}

TEST_F(StartTest, AServerWithAKeyIsTheSameAtAnyAddress) {
    TemporaryFolders folders;
    Object& managers = runtime.AddScene("test").Root();
    managers.Add<TaskRunner>();
    // Each time the server has another port. Gives the player's id.
    const auto play = [&](const std::function<void()>& before = [] {}) {
        const std::string folder = Folders::Data() + "/server";
        // The key lies in the server's folder, so each new server finds the one that the first has
        // made.
        ServerThread server({.folder = folder}, {.ip = "0.0.0.0", .keyFolder = folder});
        SetServer(server.Address());
        // After SetServer, because the old name depends on the server that is set, and before
        // Auth, which has to find the changed file.
        before();
        auto* auth = managers.Add<Auth>();
        // An account that isn't found leads to a new sign-in and so to another id, which the
        // comparisons below would show.
        if (!auth->CurrentUser()) {
            const Task<> signIn = auth->SignInAnonymously();
            RunUntil([&] { return signIn.HasEnded(); });
        }
        // The user alone comes from the device; a token shows that the server knows the account
        // too.
        const Task<std::string> token = auth->GetToken();
        RunUntil([&] { return token.HasEnded(); });
        EXPECT_TRUE(token.Result()) << "the server doesn't know them";
        const std::string userId = auth->CurrentUser()->userId;
        auth->Destroy();
        runtime.RunFrame(0.01);
        return userId;
    };
    const std::string player = play();
    EXPECT_EQ(play(), player);
    EXPECT_EQ(play(KeepAccountByAddress), player);
    // Once found under the old name, the account must be found again at yet another port, this
    // time without help.
    EXPECT_EQ(play(), player);
    SetServer("");
}

}
