// What the device can do to reach a player who isn't playing: show a notification at a set time, and take the
// messages that the servers push. This needs the library of the device's maker; without it nothing is shown.
#pragma once

#include <functional>
#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "src/client/backend/platform/OutsideService.h"

namespace Brastel {

DESCRIBED_ENUM(
    NotificationPermission, NOT_REQUESTED, REQUEST_PENDING, ALLOWED, DENIED, DENIED_DONT_ASK_AGAIN,
    NOTIFICATIONS_BLOCKED_FOR_APP)

// Players can switch each kind off in the settings of the device.
struct NotificationChannel {
    std::string id, name, description;
    bool isImportant = false;
};

struct LocalNotification {
    int32_t id = 0;  // one with the same id takes its place
    std::string title, text;
    DateTime time;
    std::string channelId;
};

class NotificationService : public OutsideService<NotificationService> {
public:
    virtual bool IsAvailable() const { return false; }
    virtual NotificationPermission GetPermission() const {
        return NotificationPermission::NOTIFICATIONS_BLOCKED_FOR_APP;
    }
    virtual void RequestPermission(std::function<void(NotificationPermission)> callback) {
        callback(GetPermission());
    }
    // Under which the servers reach this device: the present one, and each new one. Empty when there is none.
    virtual void ListenForToken(std::function<void(const std::string& token)>) {}

    virtual bool Initialize() { return false; }
    virtual void Register(const NotificationChannel&) {}
    virtual void Schedule(const LocalNotification&) {}
    virtual void CancelAll() {}
};

}
