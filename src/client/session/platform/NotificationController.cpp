/*
 * Plans reminders on the device and passes its push token to the servers. Once the player's data
 * is there and permission is given, Initialize listens for the token and plans the reminders anew.
 * It may run repeatedly, after new data or a granted permission: old reminders are cancelled
 * before new ones are made, and a token that is already known isn't sent again.
 */
#include "src/client/session/platform/NotificationController.h"

#include "engine/base/Log.h"
#include "engine/base/TextHash.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/NotificationService.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(NotificationController)

namespace {

// These name the channels that SetupLocalNotifications registers. DAILY_OFFERS also serves as the
// id of its single reminder.
constexpr const char *DAILY_OFFERS = "daily_offers", *EVENTS = "events", *GROUPS = "groups";

void Schedule(
    const std::string& id, const std::string& title, const std::string& text, DateTime time,
    const char* channelId) {
    // The time is the server's, so the remaining span is measured by the server and then added to
    // the device's clock. If the server says 12:00, the device 12:05 and the reminder is for
    // 13:00, one hour is left and the device is told 13:05. A negative span is skipped, while zero
    // is still scheduled.
    const TimeSpan left = time - ServerTime::Now();
    const bool isLate = left < TimeSpan();
    Log::Info(
        std::string(isLate ? "skip" : "schedule") + " local notification id=" + id + " title=" + title +
        " text=" + text + " time=" + time.ToText());
    if (isLate) return;
    // The device goes by its own clock.
    NotificationService::Instance().Schedule({TextHash(id), title, text, DateTime::Now() + left, channelId});
}

}

bool NotificationController::IsAvailable() const { return NotificationService::Instance().IsAvailable(); }

bool NotificationController::HasPermission() const {
    return NotificationService::Instance().GetPermission() == NotificationPermission::ALLOWED;
}

// A refusal doesn't rule out asking again; with any state besides these two the answer is false.
bool NotificationController::CanAskForPermission() const {
    const NotificationPermission permission = NotificationService::Instance().GetPermission();
    return permission == NotificationPermission::NOT_REQUESTED ||
           permission == NotificationPermission::DENIED;
}

// The callback may switch notifications on, so it comes before they are scheduled.
void NotificationController::RequestPermission(std::function<void(bool)> callback) {
    Log::Info("requesting notification permission");
    // The answer may come after the controller is gone, so self is tested before it is used. The
    // callback runs in either case and hears of a refusal too.
    NotificationService::Instance().RequestPermission(
        [self = Ref(this), callback = std::move(callback)](NotificationPermission permission) {
            Log::Info("request notification permission status=" + std::string(EnumName(permission)));
            const bool isAllowed = permission == NotificationPermission::ALLOWED;
            callback(isAllowed);
            if (isAllowed && self) self->Initialize();
        });
}

void NotificationController::OnStart() {
    DataController& data = Session();
    const auto initialize = [this] {
        if (HasPermission()) Initialize();
    };
    // Data may be ready before or after this start. Listening covers the later case, and the
    // direct call below the earlier one.
    data.OnDataInitialized.Add(this, initialize);
    if (data.Initialized) initialize();
}

void NotificationController::Initialize() {
    Log::Info("notification manager initializing");
    NotificationService::Instance().ListenForToken([self = Ref(this)](const std::string& token) {
        if (self) self->SetToken(token);
    });
    SetupLocalNotifications();
}

// It lets anybody write to this device, so it isn't logged.
void NotificationController::SetToken(const std::string& token) {
    User& user = *Session().User;
    // Without a user id there is no account to attach the token to. Comparing with the stored
    // token keeps repeated reports from causing further calls.
    if (token.empty() || user.id.empty() || token == user.pushToken) return;
    Log::Info("the device has a new push token");
    UserService::SetPushToken(token);
    // Noted without waiting for an answer, so the same token isn't sent twice.
    user.pushToken = token;
}

void NotificationController::CancelScheduledLocalNotifications() {
    Log::Info("cancel scheduled local notifications");
    NotificationService::Instance().CancelAll();
}

// The order matters: the service has to be initialized, then the channels registered, and the old
// reminders removed before new ones are planned. If initializing fails, nothing is changed.
void NotificationController::SetupLocalNotifications() {
    NotificationService& service = NotificationService::Instance();
    if (!service.Initialize()) return Log::Error("could not initialize the notification center");
    service.Register({DAILY_OFFERS, "Daily offers", "Notifications about daily offers"});
    service.Register({EVENTS, "Events", "Notifications about events"});
    service.Register({GROUPS, "Groups", "Notifications from groups", true});  // the servers' own
    // This comes before the settings are read, so that switching reminders off also removes those
    // already planned.
    CancelScheduledLocalNotifications();

    const DataController& data = Session();
    const UserNotificationSettings& settings = data.User->notificationSettings;
    if (!settings.enabled) return;
    if (settings.dailyOffers) {
        Schedule(
            DAILY_OFFERS, "Daily offers", "New daily offers are ready to claim in the shop",
            data.UserInventory->nextDailyOfferRefreshDate, DAILY_OFFERS);
    }
    if (!settings.events) return;
    for (const std::shared_ptr<GameEvent>& event : data.Events) {
        // Events that have begun, or that this player hasn't unlocked, get no reminder. Schedule
        // still drops one whose notification time has passed, even if the event itself is ahead.
        if (!event->IsUpcoming(ServerTime::Now()) || !event->IsUnlocked(*data.UserInventory)) continue;
        Schedule(
            event->id, event->GetNotificationTitle(), event->GetNotificationText(),
            event->GetNotificationTime(), EVENTS);
    }
}

}
