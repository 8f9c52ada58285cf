// Where the store keeps each kind of record, and the lists in which they stand.
//
// A record's places are worked out from itself alone, anew with each change. Lists for best ones are read
// descending. Whoever changes in which lists records stand raises `lists` in StoreDefinitions.cpp. What keeps
// names of players or clubs for good also stands in OldCopies.cpp, as they may have to go.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "src/server/store/Store.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/Group.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/records/social/UserPresence.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

// More points first, then who has had them for longer.
inline int64_t RankOf(int points, DateTime since) {
    constexpr int64_t DATES = int64_t(1) << 41;
    return int64_t(points) * DATES + (DATES - 1 - since.ToTimestamp());
}

// A date in a list.
inline int64_t Moment(DateTime date) { return date.ToTimestamp(); }

// How somebody signs in.
struct Account {
    std::string email, passwordHash;  // empty without a password
    std::string deviceHash;
};
DESCRIBE(Account, email, passwordHash, deviceHash)
template <>
struct Collection<Account> {
    static constexpr const char* NAME = "accounts";
    static Places GetPlaces(const Account&);
};

// Under the hash of its refresh token.
struct AuthSession {
    std::string userId;
    std::string accessHash;
    DateTime accessEnd, lastUse;
};
DESCRIBE(AuthSession, userId, accessHash, accessEnd, lastUse)
template <>
struct Collection<AuthSession> {
    static constexpr const char* NAME = "sessions";
    static Places GetPlaces(const AuthSession&);
};

// The answer of a call that pays or stores, under USER.KEY.
struct KeptAnswer {
    std::string route, body;
    DateTime date;
};
DESCRIBE(KeptAnswer, route, body, date)
template <>
struct Collection<KeptAnswer> {
    static constexpr const char* NAME = "answers";
    static Places GetPlaces(const KeptAnswer&);
};

// When a job that must not be missed is due next.
struct JobDate {
    DateTime date;
};
DESCRIBE(JobDate, date)
template <>
struct Collection<JobDate> : WithoutLists<JobDate> {
    static constexpr const char* NAME = "jobs";
};

template <>
struct Collection<User> {
    static constexpr const char* NAME = "users";
    // users.trophies and users.elo by season, the first also by SEASON.COUNTRY; users.name; users.reports.
    // Only those who have raced in the season have a date there, and stand in the first two. Those who are
    // banned for ever stand in users.banned instead.
    static Places GetPlaces(const User&);
};
template <>
struct Collection<UserInventory> : WithoutLists<UserInventory> {
    static constexpr const char* NAME = "userInventories";
};
template <>
struct Collection<UserProgressPart> : WithoutLists<UserProgressPart> {
    static constexpr const char* NAME = "userProgress";
};
template <>
struct Collection<UserFriendship> : WithoutLists<UserFriendship> {
    static constexpr const char* NAME = "userFriendships";
};
template <>
struct Collection<UserPresence> {
    static constexpr const char* NAME = "userPresences";
    static Places GetPlaces(const UserPresence&);  // userPresences.online
};
template <>
struct Collection<UserRoom> {
    static constexpr const char* NAME = "userRooms";
    // userRooms.queue by the queue's name: who waits in it, the first one first. userRooms.race: who has a
    // race.
    static Places GetPlaces(const UserRoom&);
};
template <>
struct Collection<Group> {
    static constexpr const char* NAME = "groups";
    static Places GetPlaces(const Group&);  // groups
};

// A lobby with what only the server knows of it. What begins with "_" is never sent.
struct StoredLobby : Lobby {
    std::string _appVersion;                   // of its members
    std::vector<std::string> _removedUserIds;  // who may only come back when they are invited
};
DESCRIBE_DERIVED(StoredLobby, Lobby, _appVersion, _removedUserIds)
template <>
struct Collection<StoredLobby> {
    static constexpr const char* NAME = "lobbies";
    // lobbies; lobbies.public by the version of the game: those that can be entered, by their trophies
    static Places GetPlaces(const StoredLobby&);
};

template <>
struct Collection<Club> {
    static constexpr const char* NAME = "clubs";
    // clubs.trophies by season and by SEASON.COUNTRY; clubs.name; clubs.reports; clubs.participating;
    // clubs.league by LEAGUE.GROUP, clubs.pastLeague by SEASON.LEAGUE.GROUP;
    // clubs.leagueRank: all that take part, best first, also by country
    static Places GetPlaces(const Club&);
};
// These four under CLUB.USER, or an id of their own; in lists by club and by user.
template <>
struct Collection<UserClubRequest> {
    static constexpr const char* NAME = "clubRequests";
    static Places GetPlaces(const UserClubRequest&);
};
template <>
struct Collection<UserClubInvitation> {
    static constexpr const char* NAME = "clubInvitations";
    static Places GetPlaces(const UserClubInvitation&);
};
template <>
struct Collection<UserClubMaterialRequest> {
    static constexpr const char* NAME = "clubMaterialRequests";
    static Places GetPlaces(const UserClubMaterialRequest&);
};
struct StoredClubEvent : ClubChannelEvent {
    std::string _clubId;
};
DESCRIBE_DERIVED(StoredClubEvent, ClubChannelEvent, _clubId)
template <>
struct Collection<StoredClubEvent> {
    static constexpr const char* NAME = "clubEvents";
    static Places GetPlaces(const StoredClubEvent&);
};
template <>
struct Collection<ClubLog> : WithoutLists<ClubLog> {
    static constexpr const char* NAME = "clubLogs";
};

// Under their numbers; each kind in a list by its end.
template <>
struct Collection<Season> {
    static constexpr const char* NAME = "seasons";
    static Places GetPlaces(const Season&);
};
template <>
struct Collection<ClubLeagueSeason> {
    static constexpr const char* NAME = "clubLeagueSeasons";
    static Places GetPlaces(const ClubLeagueSeason&);
};
template <>
struct Collection<std::shared_ptr<GameEvent>> {
    static constexpr const char* NAME = "events";
    static Places GetPlaces(const std::shared_ptr<GameEvent>&);
};

// Against a player, level or club, under REPORTER.TARGET.TYPE, and the hash of what it quotes.
struct Report : UserReport {
    std::string _targetId, _type;  // of whatever kind
    bool _isPending = true;        // no moderator has looked at it
};
DESCRIBE_DERIVED(Report, UserReport, _targetId, _type, _isPending)
template <>
struct Collection<Report> {
    static constexpr const char* NAME = "reports";
    static Places GetPlaces(const Report&);  // reports by target; reports.pending by target
};

}
