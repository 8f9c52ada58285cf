// What players are reminded of when they don't play, and when they are asked whether they want it.
#include <gmock/gmock.h>

#include "src/client/backend/platform/NotificationService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/session/platform/AppReviewController.h"
#include "src/client/session/platform/NotificationController.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "tests/TemporaryFolders.h"
#include "tests/client/backend/RequestsInTest.h"

namespace Brastel {

using testing::ElementsAre;

namespace {

// Checks which reminders are scheduled from the player's settings, events and features, and when a
// rating is asked for. The service here writes each reminder as a line of text into the fixture's
// list and hands out its push token at once. A test fills the session data first, then raises
// OnDataInitialized or calls the controller, and compares the list with what it expects.
struct NotificationsInTest : NotificationService {
    std::vector<std::string>& scheduled;
    std::function<void(const std::string&)> tell;

    explicit NotificationsInTest(std::vector<std::string>& scheduled) : scheduled(scheduled) {}
    NotificationPermission GetPermission() const override { return NotificationPermission::ALLOWED; }
    bool Initialize() override { return true; }
    void ListenForToken(std::function<void(const std::string&)> callback) override { callback("token"); }
    void Schedule(const LocalNotification& notification) override {
        // Whole minutes from now instead of a time of day, so that the expected text is the same
        // whenever the test runs.
        scheduled.push_back(
            notification.channelId + " in " +
            std::to_string((notification.time - DateTime::Now()).Minutes()) + " minutes");
    }
    void CancelAll() override { scheduled.clear(); }
};

std::shared_ptr<GameEvent> MakeEvent(std::shared_ptr<GameEvent> event, EventType type, double minutes) {
    event->type = type;
    // The five seconds make up for the time until Schedule reads the clock: without them, 20
    // minutes could be counted as 19.
    event->startDate = DateTime::Now() + TimeSpan::FromMinutes(minutes) + TimeSpan::FromSeconds(5);
    return event;
}

}

class NotificationsTest : public testing::Test {
protected:
    // The body runs after the members below are made, so the folders are in place before anything
    // is loaded.
    NotificationsTest() { LocalData::Load(); }

    TemporaryFolders folders;
    std::vector<std::string> scheduled;
    Runtime runtime;
    Object& managers = runtime.AddScene("test").Root();
    RequestsInTest* requests = managers.Add<RequestsInTest>();
    DataController* data = managers.Add<DataController>();
};

TEST_F(NotificationsTest, FollowThePlayersSettings) {
    NotificationService::Set(std::make_unique<NotificationsInTest>(scheduled));
    data->User->id = "U";
    UserNotificationSettings& settings = data->User->notificationSettings;
    settings = {true, true, true, true};
    data->UserInventory->nextDailyOfferRefreshDate =
        DateTime::Now() + TimeSpan::FromMinutes(30) + TimeSpan::FromSeconds(5);
    // Cups are announced five minutes ahead, so the one in 10 minutes gives 5, and the one in 3
    // would give -2, which is past. Halloween is announced when it starts.
    data->Events = {
        MakeEvent(std::make_shared<CupEvent>(), EventType::CUP, 3),  // five minutes before: too late
        MakeEvent(std::make_shared<CupEvent>(), EventType::CUP, 10),
        MakeEvent(std::make_shared<HalloweenEvent>(), EventType::HALLOWEEN, 20)};
    auto* controller = managers.Add<NotificationController>();
    runtime.RunFrame(0.01);
    data->OnDataInitialized.Raise();
    // Without the feature, cups are nothing to hear of.
    EXPECT_THAT(scheduled, ElementsAre("daily_offers in 30 minutes", "events in 20 minutes"));
    EXPECT_EQ(requests->Asked(), R"(user/setPushToken {"pushToken":"token"})");
    // The first request is still unanswered; data that are initialized again must not send the
    // same token twice.
    data->OnDataInitialized.Raise();
    EXPECT_EQ(requests->open.size(), 1u);

    data->UserInventory->features.push_back(Feature::EVENTS);
    settings.dailyOffers = false;
    controller->SetupLocalNotifications();
    EXPECT_THAT(scheduled, ElementsAre("events in 5 minutes", "events in 20 minutes"));
    // This outweighs the settings that are still on. The list is emptied by CancelAll, so it also
    // shows that earlier reminders are taken back.
    settings.enabled = false;
    controller->SetupLocalNotifications();
    EXPECT_TRUE(scheduled.empty());
}

TEST_F(NotificationsTest, ARatingIsAskedForOnceAVersion) {
    auto* review = managers.Add<AppReviewController>();
    std::string& asked = LocalData::Instance().lastReviewAppVersion;
    data->GameSettings->reviewRaceCount = 20;
    // 15 + 4 = 19 races are one short of the 20 in the settings; 15 + 5 reach the limit, and
    // reaching it is enough.
    data->User->stats.positions = {15, 4};
    review->Show();
    EXPECT_EQ(asked, "");
    data->User->stats.positions = {15, 5};
    review->Show();
    EXPECT_EQ(asked, APP_VERSION);
}

}
