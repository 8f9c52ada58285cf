// Reminds players who aren't playing of new daily offers and of events, as they have set it, and tells the
// servers how to reach this device.
#pragma once

#include <functional>

#include "src/shared/core/Singleton.h"

namespace Brastel {

class NotificationController : public Singleton<NotificationController> {
public:
    bool IsAvailable() const;  // whether this device can show any
    bool HasPermission() const;
    bool CanAskForPermission() const;  // the device would show its question
    void RequestPermission(std::function<void(bool allowed)> callback);

    // After every change of the player's settings.
    void SetupLocalNotifications();
    void CancelScheduledLocalNotifications();

    void OnStart() override;

private:
    void Initialize();
    void SetToken(const std::string& token);
};

}
