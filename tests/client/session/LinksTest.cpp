// Links between players: what they say, how they reach the program, and which of them are opened.
#include <gmock/gmock.h>

#include <thread>

#include "engine/files/FolderLock.h"
#include "engine/platform/Application.h"
#include "src/client/backend/HttpUtils.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/session/Screens.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/session/platform/ReceivedLinks.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/shared/records/GameSettings.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/backend/RequestsInTest.h"
#include "tests/client/session/Messages.h"

namespace Brastel {

class LinksTest : public testing::Test {
protected:
    // Runs after the members are initialized, so the data is read from the temporary folders.
    LinksTest() { LocalData::Load(); }

    TemporaryFolders folders;
    Runtime runtime;
    // All components sit on one object here, the root of a single scene.
    Object& managers = runtime.AddScene("test").Root();
    RequestsInTest* requests = managers.Add<RequestsInTest>();
    AlertInTest* alert = managers.Add<AlertInTest>();
    SpinnerInTest* spinner = managers.Add<SpinnerInTest>();
    DataController* data = managers.Add<DataController>();
    Screens* screens = managers.Add<Screens>();
    FirebaseManager* manager = managers.Add<FirebaseManager>();
    LinkController* controller = managers.Add<LinkController>();
};

TEST_F(LinksTest, CarryAnyText) {
    const OrderedMap<std::string, std::string> parameters{
        {"link", "PLAYER"}, {"userId", "a b&c=d%é+"}, {"none", ""}};
    const std::string query = HttpUtils::GetQueryString(parameters);
    // A space becomes a plus, so a real plus has to be written as %2b or it would come back as a
    // space. The é is two bytes in UTF-8 and so takes two escapes. A parameter with an empty value
    // keeps its name.
    EXPECT_EQ(query, "?link=PLAYER&userId=a+b%26c%3dd%25%c3%a9%2b&none=");
    EXPECT_EQ(HttpUtils::ParseQuery("brastel://open" + query), parameters);
    EXPECT_EQ(HttpUtils::GetQueryString({}), "");
    // Broken pieces are passed over without failing: a lone percent sign, a part without a name, a
    // name without a value. What follows the # doesn't belong to the query, so "a" isn't found.
    EXPECT_TRUE(HttpUtils::ParseQuery("https://example.com/?%&=&x#?a=b").GetOr("a", "").empty());
}

TEST_F(LinksTest, ComeFromASecondStartOfTheProgram) {
    const char* arguments[] = {"program", "-link", "brastel://open?link=PLAYER&userId=U"};
    Application::SetArguments(3, arguments);
    // With no other program to take the link, it stays with this one, and Take returns it from the
    // arguments.
    EXPECT_FALSE(ReceivedLinks::HandOver()) << "nobody else is there";
    EXPECT_THAT(ReceivedLinks::Take(), testing::ElementsAre(arguments[2]));

    // Holding the lock on the data folder makes this test the program that is already running.
    const FolderLock running(Folders::Data());
    std::atomic<bool> isTaken = false, hasEnded = false;
    // HandOver waits for the running program to take the link, and that happens in the frames run
    // below. On the same thread it would never see an answer.
    std::jthread second([&] {
        // Set before hasEnded, so the result is there once the loop has stopped.
        isTaken = ReceivedLinks::HandOver();
        hasEnded = true;
    });
    while (!hasEnded) runtime.RunFrame(0.5);
    second.join();
    // Leaves only the program name, so the link is no longer among the arguments for what comes
    // after.
    Application::SetArguments(1, arguments);
    EXPECT_TRUE(isTaken);
    ASSERT_EQ(manager->links.size(), 1u);
    EXPECT_EQ(manager->links[0].type, FirebaseLinkType::PLAYER);
    EXPECT_EQ(manager->links[0].parameters.At("userId"), "U");

    // What names no kind is dropped. The last one again counts only while the servers want it so.
    manager->ProcessDynamicLink("brastel://open?link=player&userId=U");
    manager->ProcessDynamicLink("not an address");
    // Still one: "player" in lower case isn't the kind PLAYER, and a text without any link adds
    // nothing.
    EXPECT_EQ(manager->links.size(), 1u);
    SetGameSettings(std::make_shared<GameSettings>());
    // The first round adds the lobby, which makes two. In the second the same address comes again
    // with the setting on and is ignored, so it stays at two.
    for (bool ignore : {false, true}) {
        GetGameSettings()->ignoreSameDynamicLinkAsPrevious = ignore;
        manager->ProcessDynamicLink("brastel://open?link=LOBBY&lobbyId=L");
    }
    EXPECT_EQ(manager->links.size(), 2u);
}

TEST_F(LinksTest, ABadOneDoesntStandInTheWay) {
    EXPECT_FALSE(controller->ProcessLinks());
    manager->ProcessDynamicLink("brastel://open?link=LEVEL&levelId=L&levelVersion=x");
    manager->ProcessDynamicLink("brastel://open?link=LEVEL&levelId=../L&levelVersion=1");
    manager->ProcessDynamicLink("brastel://open?link=PLAYER&userId=U");
    // The first link has a version that is no number and only raises the alert. The second is
    // followed, and its id goes into the request as it is. The third is dropped, as one request is
    // open and the list is empty.
    EXPECT_TRUE(controller->ProcessLinks());
    EXPECT_EQ(alert->said, "[invalid_link]||ok");
    EXPECT_TRUE(manager->links.empty());
    ASSERT_EQ(requests->open.size(), 1u);
    EXPECT_EQ(requests->Asked(), R"(level/getSpecificLevels {"levelIds":["../L"]})");

    // Only a level that exists may name a file.
    requests->Answer({{"levels", Json::List()}});
    EXPECT_EQ(alert->said, "[result_level_not_found]||ok");

    manager->ProcessDynamicLink("brastel://open?link=LOBBY&lobbyId=L");
    controller->ProcessLinks();
    // Opened while the lobby is asked for. The refusal has to close it again, or the player would
    // be stuck behind it.
    EXPECT_TRUE(spinner->open);
    requests->Refuse("LOBBY_FULL");
    EXPECT_FALSE(spinner->open);
    EXPECT_EQ(alert->said, "[result_lobby_full]||ok");
}

}
