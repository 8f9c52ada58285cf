// What other players and the servers change while the game runs: friends and who of them is online, the room
// with its invitations, the group, the lobby, and the chat of the club. Each value is replaced as it comes;
// the events tell.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "engine/object/Event.h"
#include "engine/object/Routine.h"
#include "src/client/backend/LiveDatabase.h"

namespace Brastel {

struct ClubChannelEvent;
struct Group;
struct GroupEvent;
struct Lobby;
struct LobbyEvent;
struct UserFriendship;
struct UserPresence;
struct UserRoom;
enum class QueueType : int32_t;

class LiveValues {
public:
    LiveValues();
    ~LiveValues();

    std::shared_ptr<Brastel::UserFriendship> UserFriendship;
    std::shared_ptr<Brastel::UserRoom> UserRoom;
    std::shared_ptr<Brastel::Group> Group;
    std::vector<GroupEvent> GroupEvents;  // the last 50, oldest first, as in the two other lists
    std::shared_ptr<Brastel::Lobby> Lobby;
    std::vector<LobbyEvent> LobbyEvents;
    std::vector<ClubChannelEvent> ClubChannelEvents;
    OrderedMap<std::string, UserPresence> UserPresences;  // of friends and club members, by user id

    Event<std::shared_ptr<Brastel::UserFriendship>> OnUserFriendshipChanged;
    Event<std::shared_ptr<Brastel::UserRoom>> OnUserRoomChanged;
    Event<std::shared_ptr<Brastel::Group>, const std::vector<GroupEvent>&> OnGroupChanged;  // null: left it
    Event<std::shared_ptr<Brastel::Lobby>, const std::vector<LobbyEvent>&> OnLobbyChanged;
    Event<const std::vector<ClubChannelEvent>&> OnClubChannelEventsChanged;

    // The callback comes with the first value. Groups and lobbies are followed as the room names them.
    void ListenOnUserFriendship(std::function<void()> callback);
    void ListenOnUserRoom(std::function<void()> callback);
    void ListenOnClubChannel();
    void StopListeningOnClubChannel();
    void ListenOnClubMemberPresences();
    void StopListeningOnLobby();

    bool IsGroupLeader() const;
    bool IsLobbyHost() const;

protected:
    void ForgetLiveValues();

private:
    void StartListeningOnGroup();
    void StopListeningOnGroup();
    void StartListeningOnLobby();
    void ListenOnPresence(const std::string& userId);

    // Null when there is nothing.
    void OnUserRoomValueChanged(const Json& value);
    void OnGroupValueChanged(const Json& value);
    void OnLobbyValueChanged(const Json& value);
    void OnClubChannelChildAdded(const Json& value);
    Routine PingAsLobbyHost();
    Routine AskToJoinQueue(QueueType queueType);

    LiveDatabaseListener userFriendshipListener, userRoomListener, groupListener, lobbyListener,
        clubChannelListener;
    OrderedMap<std::string, LiveDatabaseListener> userPresenceListeners;  // by user id
    RoutineHandle lobbyHostPing;
};

}
