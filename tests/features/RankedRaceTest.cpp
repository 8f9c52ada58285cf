// From the menu into a ranked race and back, as a new player has it: with the server within the game, against
// runs that it has recorded.
#include "src/client/backend/ServerAddress.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchGhosts.h"
#include "src/features/match/online/MatchSession.h"
#include "src/features/match/queue/QueueUI.h"
#include "src/server/ServerThread.h"
#include "src/shared/game/Game.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/players/User.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

class RankedRaceTest : public ShellFixture {
protected:
    static void SetUpTestSuite() {
        // The shell must find the address when it starts, and it must be gone before the server
        // is: the tear-down goes the other way round.
        server = std::make_unique<ServerThread>(ServerOptions{});
        SetServer(server->Address(), true);
        ShellFixture::SetUpTestSuite();
    }
    static void TearDownTestSuite() {
        ShellFixture::TearDownTestSuite();
        SetServer("");
        server = nullptr;
    }

    // Client and server go on by as much, whatever the real time is.
    bool WaitUntil(const std::function<bool()>& condition, double seconds) {
        // Thirty steps make a second, the server first in each, so 60 seconds are about 1800 steps
        // at most. The condition is asked before a step and once more after the loop, since the
        // last step may have fulfilled it.
        for (; seconds > 0 && !condition(); seconds -= 1 / 30.0) {
            server->Run([&](Server& own) {
                own.clock.Turn(TimeSpan::FromSeconds(1 / 30.0));
                own.schedule.RunDue();
            });
            runtime.RunFrame(1 / 30.0);
        }
        return condition();
    }

    // Static, because the set-up of the suite fills it before there is any test object.
    inline static std::unique_ptr<ServerThread> server;
};

TEST_F(RankedRaceTest, LeadsFromTheMenuToAResult) {
    // Held by reference, so the trophies and positions at the end are read as the race has left
    // them.
    const User& user = *Session().User;
    ASSERT_FALSE(user.id.empty());
    ASSERT_TRUE(Dialogs::Get<MenuUIBase>().JoinQueue(QueueType::MAIN, true));
    GameScreen& screen = GameScreen::Instance();
    ASSERT_TRUE(WaitUntil([&] { return screen.Running; }, 60));
    EXPECT_EQ(Context::Instance()->origin, ContextOrigin::RANKED);
    EXPECT_TRUE(WaitUntil([&] { return screen.match->ghosts->All.size() == 3; }, 5)) << "nobody runs alone";

    // Nobody steers the player, so the race has to end by itself within 150 seconds of game time.
    ASSERT_TRUE(WaitUntil([&] { return !screen.Running; }, 150));
    ASSERT_TRUE(WaitUntil([&] { return !screen.game->levelData; }, 20));
    const RacePlayer* own = Context::Instance()->race->GetPlayerWithId(Context::Instance()->playerId);
    // An assertion, not an expectation: the next line goes through both pointers.
    ASSERT_TRUE(own && own->result);
    EXPECT_EQ(user.trophies, own->result->trophies);
    EXPECT_EQ(user.stats.positions.back(), 1) << "one race without a finish";
}

}
