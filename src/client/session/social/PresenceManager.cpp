/*
 * Writes the player's state to their own place in the live database. Once the player is known and
 * the connection stands, the server is first given the offline state to write on a loss; only
 * after that is answered does the current state follow. SetPresence keeps what it is given even if
 * it can't be written yet, so that a later connection or the end of hiding can tell it.
 */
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
    // The data may have been loaded before this handler was added, and then no event would follow
    // for it.
    if (data.Initialized) OnDataInitialized();
    // The next player's connection may be there before they are known. It stays open meanwhile, for the same
    // player often loads all anew.
    data.OnDataShutdown.Add(this, [this] { path.clear(); });
}

void PresenceManager::OnDataInitialized() {
    const std::string& userId = Session().User->id;
    // Set before listening starts, because OnConnectedChanged does nothing while the path is
    // empty.
    path = userId.empty() ? "" : "userPresences/" + userId;
    connection = LiveDatabase::Instance().Listen(
        ".info/connected", [this](const Json& value) { OnConnectedChanged(value.ToBool()); });
}

void PresenceManager::OnConnectedChanged(bool value) {
    // Kept even when nothing is told, as HidingChanged later repeats this step with the kept
    // value.
    connected = value;
    if (!CanTell() || Session().User->hidePresence) return;
    TaskRunner::Instance().Run<NoResult>(
        LiveDatabase::Instance().WriteOnDisconnect(path, ToValue(PresenceState::OFFLINE, {})),
        FirebaseManager::TIMEOUT, [this](auto, std::exception_ptr error) {
            LogFailure(error);
            disconnectCallbackSet = true;
            // Checked again, since the player may have hidden, or the session ended, while the
            // server was answering.
            if (currentPresence && CanTell() && !Session().User->hidePresence)
                Write(ToValue(*currentPresence));
        });
}

void PresenceManager::HidingChanged() {
    // Appearing again takes the whole way of a new connection. Hiding writes the offline state but
    // leaves `currentPresence` alone, so there is something to tell afterwards.
    if (!Session().User->hidePresence) return OnConnectedChanged(connected);
    if (CanTell() && disconnectCallbackSet) Write(ToValue(PresenceState::OFFLINE, {}));
}

void PresenceManager::SetPresence(
    PresenceState state, const Json& data, bool force, std::function<void()> callback) {
    currentPresence.emplace();
    currentPresence->state = state;
    currentPresence->data = data;
    if (CanTell() && disconnectCallbackSet && (force || !Session().User->hidePresence)) {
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
            // Runs after a failure or a timeout too, so whoever waits for it goes on.
            if (callback) callback();
        });
}

}
