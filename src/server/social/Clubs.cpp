/*
 * Moves players in and out of clubs, keeps a club's totals in step, and gathers what its members
 * see. Membership stands in two places, the club's memberIds and the user's own club record;
 * EnterClub and LeaveClub change both and then have CountMembers work out the totals anew. When
 * the last member goes, the club goes too, with its log, events, requests and invitations. Log and
 * chat are both bounded, but the log drops its oldest entries while the chat thins out whoever
 * speaks most.
 */
#include "src/server/social/Clubs.h"

#include <algorithm>
#include <map>

#include "src/server/Server.h"
#include "src/server/events/Seasons.h"
#include "src/server/players/OldCopies.h"
#include "src/server/players/Players.h"
#include "src/server/social/ClubLeagueSeasons.h"
#include "src/server/social/ClubLeagues.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

constexpr size_t LOG_LENGTH = 100;

template <class T>
std::vector<T> GetAll(Store& store, const char* list, const std::string& scope) {
    std::vector<T> records;
    for (const std::string& id : store.List(list, {.scope = scope})) records.push_back(store.Get<T>(id));
    return records;
}

template <class T>
void RemoveAll(Store& store, const char* list, const std::string& scope) {
    for (const std::string& id : store.List(list, {.scope = scope})) store.Remove<T>(id);
}

// Works out size and trophies from memberIds rather than adding or subtracting, so the list must
// be changed before the call. With an empty list both become 0.
void CountMembers(Server& server, Club& club) {
    StartSeasonFor(server, club);  // the past one ends with the members of before
    club.memberCount = int(club.memberIds.size());
    club.isFull = club.memberCount >= Constants::MAX_CLUB_MEMBERS;
    club.trophies = 0;
    for (const std::string& id : club.memberIds) club.trophies += server.store.Get<User>(id).trophies;
}

void DeleteClub(Server& server, const std::string& clubId) {
    const Club& club = server.store.Get<Club>(clubId);
    // A copy, because the club's record is gone by the time the league data is needed at the end.
    // The name has to be kept before the removal for the same reason.
    const ClubLeagueData league = club.league;
    KeepClubName(server, club);
    server.store.Remove<Club>(clubId);
    server.store.Remove<ClubLog>(clubId);
    RemoveAll<StoredClubEvent>(server.store, "clubEvents", clubId);
    RemoveAll<UserClubRequest>(server.store, "clubRequests.club", clubId);
    RemoveAll<UserClubInvitation>(server.store, "clubInvitations.club", clubId);
    RemoveAll<UserClubMaterialRequest>(server.store, "clubMaterialRequests.club", clubId);
    // The group has lost a club, so its points have to be worked out again.
    if (league.participating) ScoreClubLeagueGroupSoon(server, league.leagueNum, league.group);
}

// The users of requests or invitations, in step with them.
template <class T>
Json SendUsers(Store& store, const std::vector<T>& records) {
    Json users = Json::List();
    for (const T& record : records) users.Add(ToSentUser(store.Get<User>(record.userId)));
    return users;
}

std::vector<UserClubMaterialRequest> GetActiveRequests(Server& server, const Club& club) {
    auto requests = GetAll<UserClubMaterialRequest>(server.store, "clubMaterialRequests.club", club.id);
    // A request outlives its author's stay in the club, so those of former members are left out
    // here as well as expired ones. The stored records stay untouched.
    std::erase_if(requests, [&](const UserClubMaterialRequest& request) {
        return !request.IsActive(server.clock.Now()) || !Contains(club.memberIds, request.userId);
    });
    return requests;
}

// Whoever has said most loses a line first: nobody talks the others out of the chat.
std::vector<std::string>::const_iterator FindOldestOfMost(Store& store, const std::vector<std::string>& ids) {
    const auto getSpeaker = [&](const std::string& id) {
        return store.Get<StoredClubEvent>(id).data["userId"].ToText();
    };
    std::map<std::string, int> lines;
    for (const std::string& id : ids) ++lines[getSpeaker(id)];
    // Among equals max_element returns the first, and the ids come oldest first. With speakers A,
    // B, A, B, C both A and B have two lines, so the very first line, A's, is chosen. The list
    // must not be empty, or the result could not be dereferenced.
    return std::ranges::max_element(ids, {}, [&](const std::string& id) { return lines[getSpeaker(id)]; });
}

}

// Neither checks for a free place nor takes the user out of an earlier club, so both must be
// settled before the call. The club has to be the editable record, since its member list and
// totals change here.
void EnterClub(Server& server, Club& club, const std::string& userId, ClubRole role) {
    Store& store = server.store;
    User& user = store.Edit<User>(userId);
    const DateTime now = server.clock.Now();
    // What was given today still counts: changing clubs refills nothing.
    const bool isFirst = user.club.nextDonationLimitRefreshDate == DateTime();
    // The right side is built completely before it replaces the old value, which is why the old
    // donation fields can still be read in it. Fields that are not named fall back to their
    // defaults.
    user.club = {
        .clubId = club.id,
        .role = role,
        .joinDate = now,
        .donationLimitCurrentAmount = user.club.donationLimitCurrentAmount,
        .nextDonationLimitRefreshDate =
            isFirst ? now + TimeSpan::FromDays(1) : user.club.nextDonationLimitRefreshDate};
    user.clubName = club.name;
    club.memberIds.push_back(userId);
    CountMembers(server, club);
    // These go for every club, not just this one: a request still open elsewhere could otherwise
    // pull the user out of the new club or into a second one.
    RemoveAll<UserClubRequest>(store, "clubRequests.user", userId);
    RemoveAll<UserClubInvitation>(store, "clubInvitations.user", userId);
    RenewCopies(server, user);
    // An admin who was banned while nobody else was there still leads.
    for (const std::string& id : club.memberIds) {
        if (IsBannedForEver(store.Get<User>(id))) ReplaceBannedAdmin(server, id);
    }
}

void LeaveClub(Server& server, const std::string& userId) {
    User& user = server.store.Edit<User>(userId);
    // Takes the id out and empties the field in one step. The donation amount and its refresh date
    // stay in the user's record, where EnterClub picks them up for the next club.
    const std::string clubId = std::exchange(user.club.clubId, "");
    user.clubName.clear();
    RenewCopies(server, user);
    Club& club = server.store.Edit<Club>(clubId);
    std::erase(club.memberIds, userId);
    CountMembers(server, club);
    if (club.memberIds.empty()) DeleteClub(server, clubId);
}

// Does not test the ban of the given user itself; the caller must have done so. Anyone who isn't
// an admin, or has no club, is left as they are.
void ReplaceBannedAdmin(Server& server, const std::string& userId) {
    Store& store = server.store;
    const UserClub club = store.Get<User>(userId).club;
    if (club.clubId.empty() || club.role != ClubRole::ADMIN) return;
    const User* next = nullptr;
    // The smallest pair wins. The role is negated so that a higher one sorts first: role 2 gives
    // -2 and comes before role 1 with -1. Between equal roles the earlier joinDate decides.
    const auto rankOf = [](const User& user) { return std::pair(-int(user.club.role), user.club.joinDate); };
    for (const std::string& id : store.Get<Club>(club.clubId).memberIds) {
        const User& member = store.Get<User>(id);
        if (IsBannedForEver(member)) continue;
        if (!next || rankOf(member) < rankOf(*next)) next = &member;
    }
    // With nobody fit to lead, the banned admin keeps the role for now. EnterClub tries again as
    // soon as somebody comes in.
    if (!next) return;
    store.Edit<User>(userId).club.role = ClubRole::MEMBER;
    // Another admin who isn't banned ranks first by role, so taking the role from the banned one
    // was enough.
    if (next->club.role == ClubRole::ADMIN) return;
    store.Edit<User>(next->id).club.role = ClubRole::ADMIN;
}

std::vector<UserClubRequest> GetRequests(Store& store, const char* list, const std::string& scope) {
    return GetAll<UserClubRequest>(store, list, scope);
}
std::vector<UserClubInvitation> GetInvitations(Store& store, const char* list, const std::string& scope) {
    return GetAll<UserClubInvitation>(store, list, scope);
}

Club ToSentClub(const Club& club, bool forModerators) {
    Club sent = club;
    if (!forModerators) sent.pendingReports = 0;
    return sent;
}

Json DescribeMembers(Store& store, const Club& club) {
    std::vector<const User*> members;
    for (const std::string& id : club.memberIds) members.push_back(&store.Get<User>(id));
    // The sort is stable: members with the same joinDate keep their order in memberIds.
    std::ranges::stable_sort(members, {}, [](const User* user) { return user->club.joinDate; });
    Json sent = Json::List();
    for (const User* member : members) sent.Add(ToSentUser(*member));
    return sent;
}

Json DescribeClub(Server& server, const std::string& userId) {
    Store& store = server.store;
    const User& user = store.Get<User>(userId);
    // Find rather than Get, so an id whose club no longer exists gives the same answer as no club.
    const Club* club = user.club.clubId.empty() ? nullptr : store.Find<Club>(user.club.clubId);
    if (!club) return {};
    const auto requests = GetRequests(store, "clubRequests.club", club->id);
    const auto invitations = GetInvitations(store, "clubInvitations.club", club->id);
    // Read once and used for the rivals, the right to take part and the season sent, so that the
    // three agree with one another.
    const ClubLeagueSeason season = GetClubLeagueSeason(server);
    const bool forModerators = server.HasRight(userId, Right::MODERATOR);
    std::vector<Club> rivals = GetRivals(server, *club, season);
    for (Club& rival : rivals) rival = ToSentClub(rival, forModerators);
    return Json::Record(
        {{"club", ToJson(ToSentClub(*club, forModerators))},
         {"members", DescribeMembers(store, *club)},
         {"userClubRequests", ToJson(requests)},
         {"requestingUsers", SendUsers(store, requests)},
         {"userClubInvitations", ToJson(invitations)},
         {"invitedUsers", SendUsers(store, invitations)},
         {"activeMaterialRequests", ToJson(GetActiveRequests(server, *club))},
         {"clubLeagueSeason", ToJson(season)},
         {"clubLeagueClubs", ToJson(rivals)},
         {"canParticipateInClubLeague", CanParticipate(user, *club, season)}});
}

void AddLogEntry(Server& server, const std::string& clubId, ClubLogType type, Json data) {
    Store& store = server.store;
    ClubLog& log =
        store.Find<ClubLog>(clubId) ? store.Edit<ClubLog>(clubId) : store.Make<ClubLog>(clubId, {clubId});
    // Newest first, so cutting the end drops the oldest: the 101st entry pushes out the one that
    // was last.
    log.entries.insert(log.entries.begin(), {type, server.clock.Stamp(), std::move(data)});
    if (log.entries.size() > LOG_LENGTH) log.entries.resize(LOG_LENGTH);
}

void AddClubEvent(Server& server, const std::string& clubId, ClubChannelEventType type, Json data) {
    StoredClubEvent event;
    event.type = type;
    const std::vector<std::string> last =
        server.store.List("clubEvents", {.scope = clubId, .limit = 1, .descending = true});
    event.date =
        server.clock.Stamp(last.empty() ? DateTime() : server.store.Get<StoredClubEvent>(last[0]).date);
    event.data = std::move(data);
    event._clubId = clubId;
    server.store.Make<StoredClubEvent>(MakeId(), event);
    // Listed after the new event is stored, so its speaker's count already includes it.
    std::vector<std::string> ids = server.store.List("clubEvents", {.scope = clubId});
    // Lines are counted afresh on each round, because a removal can change who has most. The id
    // must leave this list too, or the loop would pick the same event again and not end.
    while (ids.size() > Constants::CLUB_CHANNEL_MAX_EVENT_COUNT) {
        const auto oldest = FindOldestOfMost(server.store, ids);
        server.store.Remove<StoredClubEvent>(*oldest);
        ids.erase(oldest);
    }
}

}
