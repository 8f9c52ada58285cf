#include "src/client/session/social/PresenceManager.h"

#include "engine/base/ExceptionText.h"
#include "engine/base/Log.h"
#include "src/client/session/DataController.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/shared/core/TaskRunner.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(PresenceManager)

namespace {

// The date is the server's to set.
Json ToValue(PresenceState state, const Json& data) {
    return Json::Record({{"state", state}, {"data", data}});
}
Json ToValue(const UserPresence& presence) { return ToValue(presence.state, presence.data); }

void LogFailure(std::exception_ptr error) {
    if (error) Log::Error("the presence can't be written: " + ExceptionText(error));
}

}

void PresenceManager::OnStart() {
    DataController& data = Session();
    data.OnDataInitialized.Add(this, [this] { OnDataInitialized(); });
    if (data.Initialized) OnDataInitialized();
    // The next player's connection may be there before they are known.
    data.OnDataShutdown.Add(this, [this] {
        connection.Stop();
        connected = false;
    });
}

void PresenceManager::OnDataInitialized() {
    path = "userPresences/" + Session().User->id;
    connection = LiveDatabase::Instance().Listen(
        ".info/connected", [this](const Json& value) { OnConnectedChanged(value.ToBool()); });
}

void PresenceManager::OnConnectedChanged(bool value) {
    connected = value;
    const User& user = *Session().User;
    if (!connected || user.id.empty() || user.hidePresence) return;
    TaskRunner::Instance().Run<NoResult>(
        LiveDatabase::Instance().WriteOnDisconnect(path, ToValue(PresenceState::OFFLINE, {})),
        FirebaseManager::TIMEOUT, [this](auto, std::exception_ptr error) {
            LogFailure(error);
            disconnectCallbackSet = true;
            if (currentPresence && connected && !Session().User->hidePresence)
                Write(ToValue(*currentPresence));
        });
}

void PresenceManager::HidingChanged() {
    if (!Session().User->hidePresence) return OnConnectedChanged(connected);
    if (connected && disconnectCallbackSet) Write(ToValue(PresenceState::OFFLINE, {}));
}

void PresenceManager::SetPresence(
    PresenceState state, const Json& data, bool force, std::function<void()> callback) {
    currentPresence.emplace();
    currentPresence->state = state;
    currentPresence->data = data;
    const User& user = *Session().User;
    if (connected && disconnectCallbackSet && !user.id.empty() && (force || !user.hidePresence)) {
        Write(ToValue(*currentPresence), std::move(callback));
    } else if (callback) {
        callback();
    }
}

void PresenceManager::Write(const Json& value, std::function<void()> callback) {
    TaskRunner::Instance().Run<NoResult>(
        LiveDatabase::Instance().Write(path, value), FirebaseManager::TIMEOUT,
        [callback = std::move(callback)](auto, std::exception_ptr error) {
            LogFailure(error);
            if (callback) callback();
        });
}

}
