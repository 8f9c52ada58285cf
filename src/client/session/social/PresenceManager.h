// Tells friends and club mates what the player is doing.
//
//     PresenceManager::Instance().SetPresence(PresenceState::QUEUE, Json::Record({{"queueType", queue}}));
//
// What was set last is told again whenever the connection comes back. When it is lost, the server itself says
// that the player is offline. Who hides tells nothing, unless it is forced.
#pragma once

#include <functional>

#include "engine/data/Json.h"
#include "src/client/backend/LiveDatabase.h"
#include "src/shared/core/Singleton.h"
#include "src/shared/records/social/UserPresence.h"

namespace Brastel {

class PresenceManager : public Singleton<PresenceManager> {
public:
    // Calls back when the others know, or can't be told; at once when nobody is to know.
    virtual void SetPresence(
        PresenceState state, const Json& data = {}, bool force = false,
        std::function<void()> callback = nullptr);

    // The player has chosen to hide, or to appear again, and the others see it at once.
    void HidingChanged();

    // What was set last, told or not; null at first.
    const std::optional<UserPresence>& CurrentPresence() const { return currentPresence; }

    void OnStart() override;

private:
    void OnDataInitialized();
    void OnConnectedChanged(bool value);
    bool CanTell() const { return connected && !path.empty(); }
    void Write(const Json& value, std::function<void()> callback = nullptr);

    std::optional<UserPresence> currentPresence;
    LiveDatabaseListener connection;
    std::string path;  // of the player's own presence; empty until they are known
    bool connected = false;
    bool disconnectCallbackSet = false;  // the server knows what to say when the connection is lost
};

}
