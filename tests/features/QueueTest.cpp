// What a player sees who waits for a race, whatever the backend says or doesn't say.
#include "src/features/match/queue/QueueUI.h"

#include "src/client/session/DataController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/Group.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

// Each test plays the backend itself: it changes the room that it shares with the session, raises
// the event and lets time pass.
class QueueTest : public ShellFixture {
protected:
    QueueTest() {
        data.User->id = "me";
        data.UserRoom = room;
        room->queueType = QueueType::MAIN;
    }
    // The session isn't the test's own, so user, room and group are taken out of it again.
    ~QueueTest() override {
        data.User->id.clear();
        data.UserRoom = nullptr;
        data.Group = nullptr;
    }
    void TellRoom() { data.OnUserRoomChanged.Raise(room); }
    void TellGroup(bool isMiraReady) {
        data.Group = std::make_shared<Group>();
        data.Group->members = {
            {.id = "me", .displayName = "Me"}, {.id = "mira", .displayName = "Mira", .inQueue = isMiraReady}};
        data.OnGroupChanged.Raise(data.Group, {});
    }

    DataController& data = Session();
    std::shared_ptr<UserRoom> room = std::make_shared<UserRoom>();
    QueueUI& queue = Dialogs::Get<QueueUI>();
    AlertController& alert = AlertController::Instance();
};

TEST_F(QueueTest, ShowsForWhomItWaits) {
    room->groupId = "party";
    TellGroup(false);
    queue.Open();
    EXPECT_TRUE(CanRead(Localization::Get("waiting_for_teammates")));
    EXPECT_TRUE(CanRead("<color=#8E7CC3><sprite name=\"clock\" tint=1></color> Mira"));
    // These five seconds of waiting for Mira must not count: a clock that ran since Open() would
    // show 0:05 below.
    Wait(5);
    TellGroup(true);
    EXPECT_TRUE(CanRead(Localization::Get("searching_for_players")));
    EXPECT_TRUE(CanRead("0:00")) << "the search begins with the last one";
    Wait(3);
    EXPECT_FALSE(CanRead("0:00"));
    // The back button must not close the queue.
    PressBack();
    EXPECT_TRUE(queue.IsOpen());
}

TEST_F(QueueTest, TellsWhenThereIsNoRace) {
    queue.Open();
    room->queueType = QueueType::NONE;
    TellRoom();
    Wait(10);
    room->queueType = QueueType::MAIN;  // it was only late
    TellRoom();
    // By now 20 seconds have passed since the race went away, more than the 15.5 that bring the
    // alert below, so the return to MAIN must have called it off.
    Wait(10);
    EXPECT_FALSE(alert.IsOpen());
    room->queueType = QueueType::NONE;
    TellRoom();
    Wait(15.5);
    EXPECT_TRUE(alert.IsOpen());
}

TEST_F(QueueTest, LetsGoOfAPlayerWhomNoMatchAnswers) {
    queue.Open();
    EXPECT_TRUE(Seen("cancelButton"));
    room->raceId = "race";
    // A race is named but no match follows: the button goes at once and has to come back within
    // 15.5 seconds, or the player would be stuck.
    room->levelId = "nowhere";
    TellRoom();
    EXPECT_FALSE(Seen("cancelButton"));
    Wait(15.5);
    Object* cancel = Seen("cancelButton");
    ASSERT_TRUE(cancel);
    queue.OnClickCancel();
    EXPECT_FALSE(queue.IsOpen());
}

}
