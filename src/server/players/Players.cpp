/*
 * Makes players, brings them into the current season, keeps the copies of them in other records
 * alike, and deletes them. The User record is the source: rooms, groups, lobbies and friendships
 * hold copies of its looks, which the Renew functions write again after a change. Leaving a queue
 * and deleting an account touch several of these records, so the order of steps matters there.
 * Levels and runs go in batches, which OldCopiesJob continues after the call.
 */
#include "src/server/players/Players.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/data/Text.h"
#include "src/server/Call.h"
#include "src/server/Server.h"
#include "src/server/events/Seasons.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/Runs.h"
#include "src/server/match/Matches.h"
#include "src/server/players/OldCopies.h"
#include "src/server/players/PlayerLedger.h"
#include "src/server/social/Lobbies.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/RequiredVersion.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/Looks.h"

namespace Brastel {

namespace {

constexpr int PLACES_IN_RACES = 5, PLACES_IN_DUELS = 3;  // with those that weren't reached
constexpr int SHOWCASES = 3;

Country CountryOf(std::string_view language) {
    // Stays when the language matches no country code.
    Country country = Country::GB;
    TryParseEnum(language, country);  // but for English the codes are the same
    return country;
}

// A friend, request or invitation: all have the same copies.
template <class T>
void Renew(OrderedMap<std::string, T>& copies, const User& user) {
    T* copy = copies.Find(user.id);
    if (!copy) return;
    copy->displayName = user.displayName;
    copy->clubName = user.clubName;
    copy->playerIcon = user.playerIcon;
    copy->skin = user.skin;
}

void Renew(UserFriendship& friendship, const User& user) {
    Renew(friendship.friends, user);
    Renew(friendship.requests, user);
    Renew(friendship.invitations, user);
    // Whoever is blocked is kept by name alone, so there are no looks to renew.
    if (BlockedUser* blocked = friendship.blockedUsers.Find(user.id)) blocked->displayName = user.displayName;
}

// A list of its own, so that callers can change friendships while they go through it. Blocked
// players are left out, and an id that stands in two of the maps comes twice.
std::vector<std::string> IdsIn(const UserFriendship& friendship) {
    std::vector<std::string> ids;
    for (const auto& [id, copy] : friendship.friends) ids.push_back(id);
    for (const auto& [id, copy] : friendship.requests) ids.push_back(id);
    for (const auto& [id, copy] : friendship.invitations) ids.push_back(id);
    return ids;
}

}

bool IsBanned(const User& user, DateTime now) {
    return std::ranges::any_of(user.penalties, [&](auto& penalty) { return penalty.IsCurrentlyBanned(now); });
}

// Goes by the type of the penalty alone and needs no time, unlike IsBanned.
bool IsBannedForEver(const User& user) {
    return FindBy(user.penalties, &UserPenalty::type, PenaltyType::PERMANENT_BAN);
}

// The namespace is needed: inside the member its own name hides the free function. The time is
// that of the call, not of the clock.
bool Call::IsBanned() const { return Brastel::IsBanned(GetUser(), now); }

bool IsOlderVersion(std::string_view version, std::string_view requiredVersion) {
    // The two versions change places here: MeetsRequiredVersion takes the required one first.
    return !MeetsRequiredVersion(requiredVersion, version);
}

// Builds all records in memory and stores them at the end. User and UserInventory are both read
// from the same newPlayer numbers.
void MakePlayer(Server& server, const std::string& userId, std::string_view language) {
    const Json& start = server.numbers["newPlayer"];
    const Json& duels = server.numbers["competitive"];
    const DateTime now = server.clock.Now();
    const int season = server.SeasonNumber();

    auto user = FromJson<User>(start);
    user.id = userId;
    user.displayName = "Player" + std::to_string(Random::Int(10000, 100000));
    user.displayNameSearch = ToLower(user.displayName);
    user.country = CountryOf(language);
    user.playerIcon = user.skin = user.gliderSkin = user.hookSkin = user.trail = "default";
    user.season = season;
    user.league = user.maxLeague = Constants::GetLeagueFromTrophies(0);
    user.creationDate = now;
    user.stats.positions.assign(PLACES_IN_RACES, 0);
    user.showcases.assign(SHOWCASES, {false, "default", "default", ""});
    user.notificationSettings = {true, true, true, true};
    UserCompetitive1v1Event& duel = user.competitive1v1Event;
    duel.season = season;
    duel.elo = duel.maxElo = duels["startRating"].ToInt32();
    // Derived from the rating, so that a new startRating or new leagueSteps can't leave the two at
    // odds.
    duel.leagueNum = duel.maxLeagueNum =
        Constants::GetLeagueNumFromElo(duel.elo, FromJson<std::vector<int>>(duels["leagueSteps"]));
    duel.stats.positions.assign(PLACES_IN_DUELS, 0);

    auto inventory = FromJson<UserInventory>(start);
    inventory.id = userId;
    inventory.GetUserPass(season).creationDate = now;
    inventory.nextScrapLimitRefreshDate = inventory.nextTokenRefillAvailableDate = now;
    UserRoom room;
    room.id = userId;
    // Needs the finished user, and must come before the user is moved into the store below.
    FillRoom(room, user);

    server.store.Make<User>(userId, std::move(user));
    server.store.Make<UserInventory>(userId, std::move(inventory));
    server.store.Make<UserProgressPart>(userId, {.id = userId});
    server.store.Make<UserFriendship>(userId, {.id = userId});
    server.store.Make<UserRoom>(userId, std::move(room));
}

void BringUpToDate(Server& server, const std::string& userId) {
    // Whoever entered a club while the clock was ahead by mistake would run in no league of it until then.
    const DateTime now = server.clock.Now();
    // A join date up to a day ahead is left alone; one further ahead becomes now.
    if (server.store.Get<User>(userId).club.joinDate > now + TimeSpan::FromDays(1))
        server.store.Edit<User>(userId).club.joinDate = now;
    // Further on come only players whose season isn't the server's. The first check stands above
    // this, as it concerns players of the current season, too.
    if (server.store.Get<User>(userId).season == server.SeasonNumber()) return;
    User& user = server.store.Edit<User>(userId);
    // Kept from before the season starts, as the club gets only the difference: a player who goes
    // from 1200 to 1000 takes 200 from its sum.
    const int trophies = user.trophies;
    StartSeasonFor(server, user, server.store.Edit<UserInventory>(userId));
    RenewCopies(server, user);
    if (user.club.clubId.empty() || !server.store.Find<Club>(user.club.clubId)) return;
    // Counting all members anew for each of them would take most of a season's end.
    Club& club = server.store.Edit<Club>(user.club.clubId);
    StartSeasonFor(server, club);  // the past one ends with the trophies of before
    club.trophies += user.trophies - trophies;
}

// Works on a JSON copy, so the stored user keeps what is removed here. Penalties and pending
// reports stay in only for moderators.
Json ToSentUser(const User& user, bool forModerators) {
    Json sent = ToJson(user);
    for (const char* name : {"pushToken", "attribution", "notificationSettings"}) sent.Remove(name);
    if (!forModerators) {
        for (const char* name : {"penalties", "pendingReports"}) sent.Remove(name);
    }
    return sent;
}

// Used for a new room as well as an old one, so a field added here reaches both.
void FillRoom(UserRoom& room, const User& user) {
    CopyLooks(room, user);
    room.appVersion = user.appVersion;
    room.stats = user.stats;
    room.competitive1v1Elo = user.competitive1v1Event.elo;
    room.competitive1v1LeagueNum = user.competitive1v1Event.leagueNum;
}

void RenewCopies(Server& server, const User& user) {
    UserRoom& room = server.store.Edit<UserRoom>(user.id);
    FillRoom(room, user);
    // The room may name a group that is gone, or one whose members no longer include the player,
    // so both are checked. The lobby below is treated alike.
    if (!room.groupId.empty() && server.store.Find<Group>(room.groupId)) {
        GroupMember* member =
            FindBy(server.store.Edit<Group>(room.groupId).members, &GroupMember::id, user.id);
        if (member) CopyLooks(*member, user);
    }
    if (!room.lobbyId.empty() && server.store.Find<StoredLobby>(room.lobbyId)) {
        LobbyMember* member =
            FindBy(server.store.Edit<StoredLobby>(room.lobbyId).members, &LobbyMember::id, user.id);
        if (member) CopyLooks(*member, user);
    }
}

// Brings the others' present looks into this player's lists. RenewFriendships goes the other way
// and writes this player's looks into the lists of the others. An id without a User keeps its old
// copy.
void RenewOwnFriendship(Server& server, const std::string& userId) {
    UserFriendship& friendship = server.store.Edit<UserFriendship>(userId);
    for (const std::string& id : IdsIn(friendship)) {
        if (const User* other = server.store.Find<User>(id)) Renew(friendship, *other);
    }
}

void RenewFriendships(Server& server, const User& user) {
    for (const std::string& id : IdsIn(server.store.Get<UserFriendship>(user.id))) {
        if (server.store.Find<UserFriendship>(id)) Renew(server.store.Edit<UserFriendship>(id), user);
    }
}

void RenewClubOf(Server& server, const User& user) {
    if (user.club.clubId.empty() || !server.store.Find<Club>(user.club.clubId)) return;
    Club& club = server.store.Edit<Club>(user.club.clubId);
    StartSeasonFor(server, club);  // the past one ends with the trophies of before
    // Added up from nothing, which puts right any drift of the sum but reads every member.
    // BringUpToDate adds a difference instead.
    club.trophies = 0;
    for (const std::string& id : club.memberIds) club.trophies += server.store.Get<User>(id).trophies;
}

// Takes the player out of matchmaking, the room, queueDates and the group, which each keep a note
// of the queue. The group comes last, since a player without one is done before it.
void LeaveQueue(Server& server, const std::string& userId) {
    UserRoom& room = server.store.Edit<UserRoom>(userId);
    if (server.matches) server.matches->Withdraw(userId);
    // The room's joinedDate is handed back to it, so leaving a queue doesn't change it.
    room.SetInQueue(QueueType::NONE, room.joinedDate);
    server.queueDates.erase(userId);
    if (room.groupId.empty() || !server.store.Find<Group>(room.groupId)) return;
    Group& group = server.store.Edit<Group>(room.groupId);
    if (GroupMember* member = FindBy(group.members, &GroupMember::id, userId)) member->inQueue = false;
    // The group's queue ends only when no member waits any more, so the player's own flag has to
    // be cleared first.
    if (!FindBy(group.members, &GroupMember::inQueue, true)) group.queueType = QueueType::NONE;
}

// Sorted by queue first: who waits in one queue comes before all of the next, however long they
// have waited.
std::vector<std::string> ListWaiting(Store& store) {
    std::vector<std::string> userIds;
    for (const auto& [name, queue] : ENUM_ENTRIES<QueueType>) {
        for (std::string& userId : store.List("userRooms.queue", {.scope = std::string(name)}))
            userIds.push_back(std::move(userId));
    }
    return userIds;
}

void RemoveFromQueue(Server& server, const std::string& userId) {
    const UserRoom& room = server.store.Get<UserRoom>(userId);
    // Whoever has a race already is past waiting and stays untouched.
    if (room.queueType == QueueType::NONE || !room.raceId.empty()) return;
    LeaveQueue(server, userId);
    // Set only here, so leaving by LeaveQueue alone doesn't raise it.
    server.store.Edit<UserRoom>(userId).removedFromQueue = true;
}

namespace {

// Whatever stands between a player and their friends, on the friends' side.
void ForgetFriend(Store& store, const std::string& userId) {
    // Reads the player's own friendship to learn whose lists to change, so it must run before that
    // record is removed.
    for (const std::string& id : IdsIn(store.Get<UserFriendship>(userId))) {
        if (!store.Find<UserFriendship>(id)) continue;
        UserFriendship& friendship = store.Edit<UserFriendship>(id);
        friendship.friends.Remove(userId);
        friendship.requests.Remove(userId);
        friendship.invitations.Remove(userId);
    }
}

template <class T>
void RemoveListed(Store& store, const char* list, const std::string& userId) {
    for (const std::string& id : store.List(list, {.scope = userId})) store.Remove<T>(id);
}

}

// Takes up to ten levels and ten runs a time and returns true while there may be more. With
// exactly ten levels it returns true, and the next call finds none and returns false.
bool DeleteLevelsAndRuns(Server& server, const std::string& userId) {
    constexpr int AT_ONCE = 10;
    Store& store = server.store;
    const std::vector<std::string> levels = store.List("levels.own", {.scope = userId, .limit = AT_ONCE});
    for (const std::string& id : levels) {
        // A level still in use loses only its author. That has to take it out of levels.own, or
        // the next batch would meet it again.
        if (IsNeeded(server, store.Get<StoredLevel>(id))) {
            store.Edit<StoredLevel>(id).author = {};  // it stays for those who play it now
        } else {
            DeleteLevel(server, id);
        }
    }
    const std::vector<std::string> runs = store.List("runs.user", {.scope = userId, .limit = AT_ONCE});
    for (const std::string& id : runs) DeleteRun(server, id);
    return levels.size() == AT_ONCE || runs.size() == AT_ONCE;
}

// First undoes the player's ties to others, which needs their records, and then removes the
// records themselves.
void DeletePlayer(Server& server, const std::string& userId) {
    Store& store = server.store;
    if (store.Find<User>(userId)) {
        LeaveLobby(server, userId);
        LeaveGroup(server, userId);
        LeaveQueue(server, userId);
        ForgetFriend(store, userId);
        // The result can be ignored: OldCopiesJob finds the id without a User and calls this again
        // until nothing is left.
        DeleteLevelsAndRuns(server, userId);
        RemoveListed<UserClubRequest>(store, "clubRequests.user", userId);
        RemoveListed<UserClubInvitation>(store, "clubInvitations.user", userId);
        RemoveListed<UserClubMaterialRequest>(store, "clubMaterialRequests.user", userId);
        RemoveListed<Report>(store, "reports", userId);
        // Only notes that the copies are old. By the time the job reads the note the User is gone,
        // so the copies get the looks of nobody.
        RenewOldCopies(server, userId);
    }
    // From here on outside the condition, so that records are removed even when there is no User
    // beside them.
    store.Remove<User>(userId);
    store.Remove<UserInventory>(userId);
    store.Remove<UserProgressPart>(userId);
    store.Remove<UserFriendship>(userId);
    store.Remove<UserRoom>(userId);
    store.Remove<UserPresence>(userId);
    store.Remove<StoredRanked>(userId);
    store.Remove<PlayerLedger>(userId);
    store.Remove<Account>(userId);
    // The old access tokens still open a repeat of this call, as long as they last.
    for (const std::string& id : store.List("sessions.user", {.scope = userId})) {
        store.Edit<AuthSession>(id).lastUse = {};
    }
}

}
