// What other players and the backend change while the game runs.
#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/client/ui/popups/InvitationPopupController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/UserPresence.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

// Limits the chat lists kept in memory, for group, lobby and club each.
constexpr size_t MAX_EVENTS = 50;

// Taken from the account, as the listeners' paths belong to it. It is empty without one, but Load
// starts listening only with an account.
std::string AccountId() {
    const AuthUser* account = Auth::Instance().CurrentUser();
    return account ? account->userId : "";
}

template <class T>
void Trim(std::vector<T>& events) {
    // Drops the oldest, which are at the front: of 53 events the first 3 go. The size is checked
    // first because with fewer than 50 the end of the range would lie before the start of the
    // list.
    if (events.size() > MAX_EVENTS) events.erase(events.begin(), events.end() - MAX_EVENTS);
}

// Adds what is newer than the last one. The first list is taken whole, and isn't news.
template <class T>
bool AddNews(std::vector<T>& events, const std::vector<T>& latest) {
    if (events.empty()) {
        events = latest;
        return false;
    }
    // Copied, since appending can move the elements of the vector. It relies on the newest event
    // being at the end.
    const DateTime last = events.back().date;
    const size_t count = events.size();
    // Each update brings a list that overlaps with the one kept here. With 12:00 as the last date,
    // events of 11:58, 12:00 and 12:03 add only the last one.
    std::ranges::copy_if(latest, std::back_inserter(events),
                         [&](const T& event) { return event.date > last; });
    // Has to be worked out before Trim. With 50 events and 2 new ones, 52 > 50 is news, but after
    // trimming the size would be 50 again.
    const bool hasNews = events.size() > count;
    Trim(events);
    return hasNews;
}

bool IsGroupChatShown() {
    auto* friends = Dialogs::FindOpen<FriendsUIBase>();
    return friends && friends->CurrentTab == FriendsTab::GROUP &&
           friends->CurrentGroupTab == FriendsGroupTab::CHAT;
}

// The lobby's chat can be visible in two dialogs, and either one is enough.
bool IsLobbyChatShown() {
    auto* side = Dialogs::FindOpen<LobbySideUIBase>();
    auto* room = Dialogs::FindOpen<LobbyUIBase>();
    return (side && side->CurrentTab == LobbySideTab::CHAT) || (room && room->CurrentTab == LobbyTab::CHAT);
}

bool IsClubChatShown() {
    auto* club = MenuTabs::FindOpen<ClubPanelBase>();
    return club && club->CurrentTab == ClubTab::CLUB && club->CurrentSubtab == ClubSubtab::CHAT;
}

}

void DataController::ListenOnUserFriendship(std::function<void()> callback) {
    userFriendshipListener =
        LiveDatabase::Instance().Listen("userFriendships/" + AccountId(), [=, this](const Json& value) {
            if (callback) callback();  // the start goes on, even with a value that can't be read
            UserFriendship = FromJson<std::shared_ptr<Brastel::UserFriendship>>(value);
            if (UserFriendship) {
                // Runs on every change of the list. ListenOnPresence skips those it already
                // listens to, so only new friends get a listener.
                for (const auto& [userId, friendship] : UserFriendship->friends) ListenOnPresence(userId);
            }
            OnUserFriendshipChanged.Raise(UserFriendship);
        });
}

void DataController::ListenOnUserRoom(std::function<void()> callback) {
    userRoomListener =
        LiveDatabase::Instance().Listen("userRooms/" + AccountId(), [=, this](const Json& value) {
            if (callback) callback();
            OnUserRoomValueChanged(value);
        });
}

void DataController::OnUserRoomValueChanged(const Json& value) {
    auto room = FromJson<std::shared_ptr<Brastel::UserRoom>>(value);
    // The new room is in place before the steps below, as the methods they call read UserRoom. The
    // previous one is kept to tell what has changed.
    const std::shared_ptr<Brastel::UserRoom> previous = std::exchange(UserRoom, room);
    if (room) RejectInactiveInvitations();

    // A missing room counts as one without ids, so both cases take the same path below.
    const std::string groupId = room ? room->groupId : "",
                      previousGroupId = previous ? previous->groupId : "";
    if (groupId.empty()) {
        StopListeningOnGroup();
        // Going from "g1" to no group clears the badge and raises the event once; staying without
        // a group is silent. StopListeningOnGroup has already emptied what the event hands over.
        if (!previousGroupId.empty()) {
            BadgeController::Instance().ClearAlert("groupEvents");
            OnGroupChanged.Raise(Group, GroupEvents);
        }
    } else {
        // Called on every change of the room, even when the group is the same; it returns at once
        // if it already listens on that one.
        StartListeningOnGroup();
        if (groupId != previousGroupId) SetAlert("groupEvents", 1, false);
    }

    // The same steps for the lobby, independent of the group: one change of the room can affect
    // both.
    const std::string lobbyId = room ? room->lobbyId : "",
                      previousLobbyId = previous ? previous->lobbyId : "";
    if (lobbyId.empty()) {
        StopListeningOnLobby();
        if (!previousLobbyId.empty()) {
            BadgeController::Instance().ClearAlert("lobbyEvents");
            OnLobbyChanged.Raise(Lobby, LobbyEvents);
        }
    } else {
        StartListeningOnLobby();
        if (lobbyId != previousLobbyId) SetAlert("lobbyEvents", 1, false);
    }
    // Raised last, so handlers find the group and the lobby already matching the new room.
    OnUserRoomChanged.Raise(UserRoom);
}

void DataController::StartListeningOnGroup() {
    if (!UserRoom || groupListener.GetKey() == UserRoom->groupId) return;
    Log::Info("start listening on group " + UserRoom->groupId);
    groupListener = LiveDatabase::Instance().Listen(
        "groups/" + UserRoom->groupId, [this](const Json& value) { OnGroupValueChanged(value); });
}

// May be called when nothing is listened on, as on each change of a room without a group. Just the
// log line depends on a running listener.
void DataController::StopListeningOnGroup() {
    if (groupListener) Log::Info("stop listening on group");
    groupListener.Stop();
    Group = nullptr;
    GroupEvents.clear();
}

void DataController::OnGroupValueChanged(const Json& value) {
    auto current = FromJson<std::shared_ptr<Brastel::Group>>(value);
    const std::shared_ptr<Brastel::Group> previous = std::exchange(Group, current);
    if (!current) {
        // With the list empty, the next one that arrives counts as a first list and sets no badge.
        GroupEvents.clear();
    } else {
        // AddNews stands first because it has to store the events even while the chat is shown.
        // The open chat only keeps the badge away.
        if (AddNews(GroupEvents, current->lastEvents) && !IsGroupChatShown())
            SetAlert("groupEvents", 1, false);
        // Without an earlier value the queue counts as NONE, so a player who finds the group
        // already in a queue is asked too. A change within the same queue doesn't ask again, and
        // the leader isn't asked at all.
        const QueueType before = previous ? previous->queueType : QueueType::NONE;
        if (current->queueType != QueueType::NONE && current->queueType != before && !IsGroupLeader()) {
            DeferredCalls::Run(AskToJoinQueue(current->queueType));
        }
    }
    OnGroupChanged.Raise(Group, GroupEvents);
}

// The leader has put the group into a queue.
Routine DataController::AskToJoinQueue(QueueType queueType) {
    Until ready(
        [] { return Screens::Instance().CurrentScreen() && InvitationPopupController::FindInstance(); });
    co_await std::move(ready);
    // The wait may have been long: the group can be gone or in another queue, and then the
    // question no longer applies.
    if (!Group || Group->queueType != queueType) co_return;
    const GroupMember* leader = Group->GetLeader();
    InvitationPopupController::Instance().Show(
        Localization::Get("game_invite", leader ? leader->displayName : "", GetName(queueType)),
        InThisSession([queueType](bool accepted) {
            if (!accepted) return;
            NavigationController::Instance().CloseAllUIs({Dialogs::FindOpen<FriendsUIBase>()});
            // The panel is opened and the queue joined in the callback, since the menu has to be
            // there first.
            Screens::Instance().OpenMenu([queueType] {
                auto& menu = Dialogs::Get<MenuUIBase>();
                menu.Open(MenuPanel::PLAY);
                menu.JoinQueue(queueType, false);
            });
        }));
}

void DataController::StartListeningOnLobby() {
    if (!UserRoom || lobbyListener.GetKey() == UserRoom->lobbyId) return;
    // PingAsLobbyHost has no end of its own. Without this stop, the routine of the previous lobby
    // would go on beside the new one.
    lobbyHostPing.Stop();
    Log::Info("start listening on lobby " + UserRoom->lobbyId);
    lobbyListener = LiveDatabase::Instance().Listen(
        "lobbies/" + UserRoom->lobbyId, [this](const Json& value) { OnLobbyValueChanged(value); });
    lobbyHostPing = DeferredCalls::Run(PingAsLobbyHost());
}

void DataController::StopListeningOnLobby() {
    if (lobbyListener) Log::Info("stop listening on lobby");
    lobbyListener.Stop();
    lobbyHostPing.Stop();
    Lobby = nullptr;
    LobbyEvents.clear();
}

void DataController::OnLobbyValueChanged(const Json& value) {
    Lobby = FromJson<std::shared_ptr<Brastel::Lobby>>(value);
    if (!Lobby) {
        LobbyEvents.clear();
    } else if (AddNews(LobbyEvents, Lobby->lastEvents) && !IsLobbyChatShown()) {
        SetAlert("lobbyEvents", 1, false);
    }
    OnLobbyChanged.Raise(Lobby, LobbyEvents);
}

// Without a sign of life from its host for a while, a lobby gets another one.
Routine DataController::PingAsLobbyHost() {
    for (int failures = 0;;) {
        // Asked again in each round, because the host can change while the lobby lasts. Players
        // who aren't the host just check once a second.
        if (IsLobbyHost()) {
            Log::Info("send lobby host ping");
            // Shared with the callback, which may still come after StopListeningOnLobby has ended
            // this routine.
            auto answer = std::make_shared<std::optional<LobbyServiceResult>>();
            LobbyService::HostPing([answer](LobbyServiceResult result) { *answer = result; });
            Until answered([answer] { return answer->has_value(); });
            co_await std::move(answered);
            if (*answer == LobbyServiceResult::SUCCESS) {
                failures = 0;
                // Together with the second at the end of the loop, about 61 seconds pass between
                // an answer and the next ping.
                co_await RealSeconds(60);
            } else {
                ++failures;
                Log::Info("lobby ping failed, attempt " + std::to_string(failures));
                // Waits longer after each failure in a row: 2, 4, 8, 16, 32 and then 64 seconds,
                // plus the second below. The limit of 6 keeps it at 64, and a success starts the
                // count over.
                co_await RealSeconds(1 << std::min(failures, 6));
            }
        }
        co_await RealSeconds(1);
    }
}

void DataController::ListenOnPresence(const std::string& userId) {
    // Friends and club members can be the same people, and the friends list comes again with each
    // change. One listener per player is enough.
    if (userPresenceListeners.Has(userId)) return;
    userPresenceListeners[userId] =
        LiveDatabase::Instance().Listen("userPresences/" + userId, [=, this](const Json& value) {
            // When there is no value, the presence known last is kept.
            if (!value.IsNone()) UserPresences.Set(userId, FromJson<UserPresence>(value));
        });
}

void DataController::ListenOnClubMemberPresences() {
    if (!ClubData) return;
    for (const std::string& userId : ClubData->club.memberIds) ListenOnPresence(userId);
}

// Needs a club id, which ListenFirst checks before it calls this. Unlike the group's and the
// lobby's lists, the events arrive one by one.
void DataController::ListenOnClubChannel() {
    clubChannelListener =
        LiveDatabase::Instance().Listen("clubs/" + User->club.clubId + "/events",
                                        [this](const Json& value) { OnClubChannelChildAdded(value); });
}

void DataController::StopListeningOnClubChannel() {
    clubChannelListener.Stop();
    ClubChannelEvents.clear();
    BadgeController::Instance().ClearAlert("clubChannelEvents");
}

void DataController::OnClubChannelChildAdded(const Json& value) {
    if (value.IsNone()) return;
    ClubChannelEvents.push_back(FromJson<ClubChannelEvent>(value));
    Trim(ClubChannelEvents);
    const DateTime seen = LocalData::Instance().lastSeenClubChannelEventDate;
    // Looks at all kept events, not just the new one. With 12:00 as the date last seen, an event
    // of 11:50 sets no badge by itself, while one of 12:05 does unless the chat is shown.
    if (std::ranges::any_of(ClubChannelEvents, [&](const auto& event) { return event.date > seen; }) &&
        !IsClubChatShown()) {
        SetAlert("clubChannelEvents", 1, false);
    }
    OnClubChannelEventsChanged.Raise(ClubChannelEvents);
}

bool DataController::IsGroupLeader() const {
    // Between a change of the room and the first value of its group, Group may still be null;
    // until then nobody counts as the leader.
    if (!UserRoom || UserRoom->groupId.empty() || !Group) return false;
    const GroupMember* leader = Group->GetLeader();
    return leader && leader->id == User->id;
}

// PingAsLobbyHost relies on this being false while the lobby hasn't arrived or has no host, so
// that no ping is sent then.
bool DataController::IsLobbyHost() const {
    if (!UserRoom || UserRoom->lobbyId.empty() || !Lobby) return false;
    const LobbyMember* host = Lobby->GetHost();
    return host && host->id == User->id;
}

}
