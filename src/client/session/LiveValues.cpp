/*
 * Keeps the session's copy of what changes on the server, through listeners on the live database.
 * The room value leads: the group and lobby ids in it start and stop the listeners for these two,
 * and their handlers then replace the value, merge its latest events into the kept list, set a
 * badge if the chat isn't in view, and raise the event. Friends and club members each get a
 * presence listener, at most one per user. Two routines run beside this: one asks the player to
 * follow the group into a queue, the other keeps a hosted lobby alive.
 */
#include "src/client/session/LiveValues.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/GroupService.h"
#include "src/client/backend/calls/LobbyService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/match/LeaveRace.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/client/ui/popups/InvitationPopupController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/UserPresence.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

constexpr size_t MAX_EVENTS = 50;

// Read anew with each subscription; empty when no account is signed in.
std::string AccountId() {
    const AuthUser* account = Auth::Instance().CurrentUser();
    return account ? account->userId : "";
}

template <class T>
void Trim(std::vector<T>& events) {
    // The oldest stand in front and go first: of 53 events, the first 3 are erased.
    if (events.size() > MAX_EVENTS) events.erase(events.begin(), events.end() - MAX_EVENTS);
}

// In the order of their dates. One that comes again has changed: a moderator has taken a name away.
template <class T>
void Put(std::vector<T>& events, const T& event) {
    // The binary search relies on the list being sorted by date, which inserting at this very
    // place preserves.
    const auto place = std::ranges::lower_bound(events, event.date, {}, &T::date);
    if (place != events.end() && place->date == event.date) {
        *place = event;
    } else {
        events.insert(place, event);
    }
}

// Adds what is newer than the last one. The first list is taken whole, and isn't news.
template <class T>
bool AddNews(std::vector<T>& events, const std::vector<T>& latest) {
    // A list that was cleared on leaving counts as empty too, so the history of the next group or
    // lobby raises no badge.
    if (events.empty()) {
        events = latest;
        return false;
    }
    const DateTime last = events.back().date;
    const size_t count = events.size();
    for (const T& event : latest) {
        // An older event that isn't in the list is passed over, or one that was trimmed away would
        // come back. With 8, 9, 10 kept and 7, 9, 11 arriving, 7 is skipped, 9 replaced and 11
        // added.
        if (event.date > last || FindBy(events, &T::date, event.date)) Put(events, event);
    }
    // Must be counted before trimming: 50 events and 2 new ones make 52, but after Trim it would
    // be 50 again and look like no news.
    const bool hasNews = events.size() > count;
    Trim(events);
    return hasNews;
}

void RejectInactiveInvitations(const UserRoom& room) {
    for (const auto& [id, invitation] : room.groupInvitations) {
        if (!invitation.Active(ServerTime::Now())) GroupService::RejectGroupInvitation(invitation.groupId);
    }
    for (const auto& [id, invitation] : room.lobbyInvitations) {
        if (!invitation.Active(ServerTime::Now())) LobbyService::RejectLobbyInvitation(invitation.lobbyId);
    }
}

bool IsGroupChatShown() {
    auto* friends = Dialogs::FindOpen<FriendsUIBase>();
    return friends && friends->CurrentTab == FriendsTab::GROUP &&
           friends->CurrentGroupTab == FriendsGroupTab::CHAT;
}

// The lobby chat can be in view in two places, beside a game or in the room, and either one is
// enough to hold back the badge.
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

LiveValues::LiveValues() = default;
LiveValues::~LiveValues() = default;

void LiveValues::ListenOnUserFriendship(std::function<void()> callback) {
    userFriendshipListener =
        LiveDatabase::Instance().Listen("userFriendships/" + AccountId(), [=, this](const Json& value) {
            // Runs before the member is replaced, so the callback can't read the new value yet. It
            // is called with later values too and must bear that.
            if (callback) callback();  // the start goes on, even with a value that can't be read
            UserFriendship = FromNewerJson<std::shared_ptr<Brastel::UserFriendship>>(value);
            if (UserFriendship) {
                // Goes through all friends with each value; those already followed are skipped in
                // ListenOnPresence.
                for (const auto& [userId, friendship] : UserFriendship->friends) ListenOnPresence(userId);
            }
            OnUserFriendshipChanged.Raise(UserFriendship);
        });
}

void LiveValues::ListenOnUserRoom(std::function<void()> callback) {
    userRoomListener =
        LiveDatabase::Instance().Listen("userRooms/" + AccountId(), [=, this](const Json& value) {
            if (callback) callback();
            OnUserRoomValueChanged(value);
        });
}

void LiveValues::OnUserRoomValueChanged(const Json& value) {
    auto room = FromNewerJson<std::shared_ptr<Brastel::UserRoom>>(value);
    // The new room has to be in place before the calls below, since the start methods read their
    // ids from it. The former one is kept to tell a change from a repeated value.
    const std::shared_ptr<Brastel::UserRoom> previous = std::exchange(UserRoom, room);
    if (room) RejectInactiveInvitations(*room);

    const std::string groupId = room ? room->groupId : "",
                      previousGroupId = previous ? previous->groupId : "";
    if (groupId.empty()) {
        StopListeningOnGroup();
        // Stopping is repeated with each room value that has no group, but the event is raised
        // only on the change from a group to none. By then Group is null and its events are
        // cleared, which is what the handlers receive.
        if (!previousGroupId.empty()) {
            BadgeController::Instance().ClearAlert("groupEvents");
            OnGroupChanged.Raise(Group, GroupEvents);
        }
    } else {
        StartListeningOnGroup();
        // Entering a group, or changing from one to another, sets the badge even before any event
        // has arrived.
        if (groupId != previousGroupId) BadgeController::Instance().SetAlert("groupEvents", 1, false);
    }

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
        if (lobbyId != previousLobbyId) BadgeController::Instance().SetAlert("lobbyEvents", 1, false);
    }
    // Comes last, so that handlers find the group and lobby listeners already matching the new
    // room.
    OnUserRoomChanged.Raise(UserRoom);
}

void LiveValues::StartListeningOnGroup() {
    // Called with each room value that names a group, so a listener that already has this key is
    // left running.
    if (!UserRoom || groupListener.GetKey() == UserRoom->groupId) return;
    Log::Info("start listening on group " + UserRoom->groupId);
    groupListener = LiveDatabase::Instance().Listen(
        "groups/" + UserRoom->groupId, [this](const Json& value) { OnGroupValueChanged(value); });
}

void LiveValues::StopListeningOnGroup() {
    if (groupListener) Log::Info("stop listening on group");
    groupListener.Stop();
    Group = nullptr;
    GroupEvents.clear();
}

void LiveValues::OnGroupValueChanged(const Json& value) {
    auto current = FromNewerJson<std::shared_ptr<Brastel::Group>>(value);
    const std::shared_ptr<Brastel::Group> previous = std::exchange(Group, current);
    if (!current) {
        GroupEvents.clear();
    } else {
        // AddNews has to stand first: it also updates the list, which must happen even while the
        // chat is in view.
        if (AddNews(GroupEvents, current->lastEvents) && !IsGroupChatShown())
            BadgeController::Instance().SetAlert("groupEvents", 1, false);
        const QueueType before = previous ? previous->queueType : QueueType::NONE;
        // Only a change into a queue asks. NONE to a queue, or one queue to another, does; a
        // repeated value doesn't. Without a previous value NONE is assumed, so whoever joins a
        // group that is already waiting is asked as well.
        if (current->queueType != QueueType::NONE && current->queueType != before && !IsGroupLeader()) {
            Session().DeferredCalls::Run(AskToJoinQueue(current->queueType));
        }
    }
    OnGroupChanged.Raise(Group, GroupEvents);
}

// The leader has put the group into a queue. The question stands while the group waits there.
Routine LiveValues::AskToJoinQueue(QueueType queueType) {
    const auto isWaiting = [this, queueType] { return Group && Group->queueType == queueType; };
    Until ready(
        [] { return Screens::Instance().CurrentScreen() && InvitationPopupController::FindInstance(); });
    co_await std::move(ready);
    // The wait for a screen and the popup may have been long, and the group may have left the
    // queue or be gone.
    if (!isWaiting()) co_return;
    const GroupMember* leader = Group->GetLeader();
    auto question = std::make_shared<char>();
    // The popup's callback takes over the strong reference and this routine keeps only a weak one.
    // Once the popup lets go of the callback, the weak one expires, which is how the routine
    // learns that its question is gone.
    const std::weak_ptr<char> asked = question;  // until it is answered, or another question takes its place
    InvitationPopupController& popup = InvitationPopupController::Instance();
    popup.Show(
        Localization::Get("game_invite", leader ? leader->displayName : "", GetName(queueType)),
        InThisSession([queueType, isWaiting, question = std::move(question)](bool accepted) {
            if (!accepted || !isWaiting()) return;
            AskToLeaveRace([queueType, isWaiting] {
                // Checked again, because the question about leaving a race can stay open while the
                // group moves on.
                if (!isWaiting()) return;
                NavigationController::Instance().CloseAllUIs({Dialogs::FindOpen<FriendsUIBase>()});
                Screens::Instance().OpenMenu([queueType] {
                    auto& menu = Dialogs::Get<MenuUIBase>();
                    menu.Open(MenuPanel::PLAY);
                    menu.JoinQueue(queueType, false);
                });
            });
        }));
    Until over([=] { return asked.expired() || !isWaiting(); });
    co_await std::move(over);
    // If the reference has expired, the popup may already show another question, which must not be
    // hidden.
    if (!asked.expired()) popup.Hide();
}

void LiveValues::StartListeningOnLobby() {
    if (!UserRoom || lobbyListener.GetKey() == UserRoom->lobbyId) return;
    lobbyHostPing.Stop();
    Log::Info("start listening on lobby " + UserRoom->lobbyId);
    lobbyListener = LiveDatabase::Instance().Listen(
        "lobbies/" + UserRoom->lobbyId, [this](const Json& value) { OnLobbyValueChanged(value); });
    // Runs for members who aren't the host too, since the host can change; the routine itself
    // checks who it is.
    lobbyHostPing = Session().DeferredCalls::Run(PingAsLobbyHost());
}

void LiveValues::StopListeningOnLobby() {
    if (lobbyListener) Log::Info("stop listening on lobby");
    lobbyListener.Stop();
    lobbyHostPing.Stop();
    Lobby = nullptr;
    LobbyEvents.clear();
}

void LiveValues::OnLobbyValueChanged(const Json& value) {
    Lobby = FromNewerJson<std::shared_ptr<Brastel::Lobby>>(value);
    if (!Lobby) {
        LobbyEvents.clear();
    } else if (AddNews(LobbyEvents, Lobby->lastEvents) && !IsLobbyChatShown()) {
        BadgeController::Instance().SetAlert("lobbyEvents", 1, false);
    }
    OnLobbyChanged.Raise(Lobby, LobbyEvents);
}

// Without a sign of life from its host for a while, a lobby gets another one.
Routine LiveValues::PingAsLobbyHost() {
    // Runs until its handle is stopped. The count of failures survives the turns of the loop, and
    // only a success resets it.
    for (int failures = 0;;) {
        if (IsLobbyHost()) {
            Log::Info("send lobby host ping");
            // Shared with the callback, so an answer that comes after the routine was stopped
            // still has a place to be written to.
            auto answer = std::make_shared<std::optional<LobbyServiceResult>>();
            LobbyService::HostPing([answer](LobbyServiceResult result) { *answer = result; });
            Until answered([answer] { return answer->has_value(); });
            co_await std::move(answered);
            if (*answer == LobbyServiceResult::SUCCESS) {
                failures = 0;
                co_await RealSeconds(60);
            } else {
                ++failures;
                Log::Info("lobby ping failed, attempt " + std::to_string(failures));
                // The wait doubles with each failure: 2, 4, 8 seconds and so on, up to 64 from the
                // sixth on. The limit also keeps the shift in range.
                co_await RealSeconds(1 << std::min(failures, 6));
            }
        }
        // Every turn ends here, so a new host starts pinging within about a second, and successful
        // pings are 61 seconds apart plus the time for the answer.
        co_await RealSeconds(1);
    }
}

void LiveValues::ListenOnPresence(const std::string& userId) {
    // A friend can also be a club member, and both lists are gone through repeatedly.
    if (userPresenceListeners.Has(userId)) return;
    userPresenceListeners[userId] =
        LiveDatabase::Instance().Listen("userPresences/" + userId, [=, this](const Json& value) {
            // Without a value, the last known presence stays.
            if (!value.IsNone()) UserPresences.Set(userId, FromNewerJson<UserPresence>(value));
        });
}

void LiveValues::ListenOnClubMemberPresences() {
    const std::shared_ptr<ClubData>& club = Session().ClubData;
    if (!club) return;
    for (const std::string& userId : club->club.memberIds) ListenOnPresence(userId);
}

void LiveValues::ListenOnClubChannel() {
    // Needs the session's user to be loaded, as the club id is taken from it at this moment. Each
    // value that arrives is read as a single event, not as a list.
    clubChannelListener = LiveDatabase::Instance().Listen(
        "clubs/" + Session().User->club.clubId + "/events",
        [this](const Json& value) { OnClubChannelChildAdded(value); });
}

void LiveValues::StopListeningOnClubChannel() {
    clubChannelListener.Stop();
    ClubChannelEvents.clear();
    BadgeController::Instance().ClearAlert("clubChannelEvents");
}

void LiveValues::OnClubChannelChildAdded(const Json& value) {
    if (value.IsNone()) return;
    Put(ClubChannelEvents, FromNewerJson<ClubChannelEvent>(value));
    Trim(ClubChannelEvents);
    // Unlike in the group and the lobby, the badge depends on a date that is kept locally. With 10
    // as the date last seen, events of 8 and 9 set none, but one of 11 does, even if it came while
    // the game was closed.
    const DateTime seen = LocalData::Instance().lastSeenClubChannelEventDate;
    if (std::ranges::any_of(ClubChannelEvents, [&](const auto& event) { return event.date > seen; }) &&
        !IsClubChatShown()) {
        BadgeController::Instance().SetAlert("clubChannelEvents", 1, false);
    }
    OnClubChannelEventsChanged.Raise(ClubChannelEvents);
}

bool LiveValues::IsGroupLeader() const {
    // The room and the group arrive through separate listeners, so the room can name a group whose
    // value isn't here yet. Until it is, nobody counts as leader.
    if (!UserRoom || UserRoom->groupId.empty() || !Group) return false;
    const GroupMember* leader = Group->GetLeader();
    return leader && leader->id == Session().User->id;
}

bool LiveValues::IsLobbyHost() const {
    if (!UserRoom || UserRoom->lobbyId.empty() || !Lobby) return false;
    const LobbyMember* host = Lobby->GetHost();
    return host && host->id == Session().User->id;
}

// Listeners and the ping stop first, then the values go. No change event is raised here, so
// whoever shows these values isn't told.
void LiveValues::ForgetLiveValues() {
    userFriendshipListener.Stop();
    userRoomListener.Stop();
    groupListener.Stop();
    lobbyListener.Stop();
    clubChannelListener.Stop();
    userPresenceListeners.Clear();
    lobbyHostPing.Stop();
    UserFriendship = nullptr;
    UserRoom = nullptr;
    Group = nullptr;
    GroupEvents.clear();
    Lobby = nullptr;
    LobbyEvents.clear();
    ClubChannelEvents.clear();
    UserPresences.Clear();
}

}
