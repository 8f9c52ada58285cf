// What others change at any time: friendships, rooms, parties, lobbies, presences, the chat of clubs. Whoever
// listens to a place has its value now and after every change.
//
//     room = LiveDatabase::Instance().Listen("userRooms/" + userId, [this](const Json& value) {
//         userRoom = FromJson<std::shared_ptr<UserRoom>>(value);   // null: there is none
//     });
//
// The listener lives as long as what Listen gives. It is told once at least, and soon: without a connection
// it hears that there is nothing, and the value comes later. An error in it is logged, and changes nothing.
//
// "clubs/C/events" brings one event at a time: first the newest that exist, oldest first, then each new one.
// ".info/connected" is true while there is a connection.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Task.h"
#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class WebSocket;

class LiveDatabaseListener {
public:
    LiveDatabaseListener() = default;

    // The last part of its place: the id of what it listens to. Empty when it listens to nothing.
    std::string GetKey() const;
    void Stop() { place = nullptr; }
    explicit operator bool() const { return bool(place); }

private:
    friend class LiveDatabase;
    struct Place;
    std::shared_ptr<Place> place;
};

class LiveDatabase : public Singleton<LiveDatabase> {
public:
    using Handler = std::function<void(const Json& value)>;

    [[nodiscard]] LiveDatabaseListener Listen(const std::string& path, Handler handler);

    // Both fail when there is no connection, when it is cut before the server has confirmed, and when the
    // server refuses. The second one is done by the server once the player has no connection any more.
    Task<> Write(const std::string& path, const Json& value);
    Task<> WriteOnDisconnect(const std::string& path, const Json& value);

    bool IsConnected() const { return isConnected; }
    // Also after a cut: whoever listens has heard of what others have changed meanwhile.
    bool IsUpToDate() const;
    // The server was reached in another way: the next try to connect need not wait.
    void NoteServer() { isServerNear = true; }

    LiveDatabase();
    ~LiveDatabase() override;
    void OnEnable() override;
    void Update() override;

private:
    using Place = LiveDatabaseListener::Place;
    struct Value {
        int64_t version = 0;
        Json value;
    };

    struct Message {
        TaskSource<> source;
        std::string listenedPath;  // of one that begins to listen
    };

    Routine KeepConnection();
    void Open(const std::string& token);
    void Lose(const std::string& why);
    void SetConnected(bool value);
    bool IsWanted() const;
    std::vector<std::shared_ptr<Place>> PlacesAt(const std::string& path) const;
    void StopUnheard();

    void Receive(const std::string& text);
    void Tell(const std::string& path, const Json& value);
    void Tell(Place& place, const Json& value);
    void SendListen(const std::string& path);
    Task<> Send(const char* type, const std::string& path, const Json& value);
    void Send(const char* type, const std::string& path, Json::Members more, Message message);

    std::vector<std::weak_ptr<Place>> places;
    OrderedMap<std::string, Value> values;  // by path, of all that is listened to
    OrderedMap<int, Message> unconfirmed;
    std::unique_ptr<WebSocket> socket;
    int lastId = 0;
    bool isConnected = false;
    bool isCutOff = false;  // the last try to connect has failed
    bool isServerNear = false;
    double lastHeard = 0;
};

}
