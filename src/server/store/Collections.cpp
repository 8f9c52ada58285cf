/*
 * Works out from a record the lists in which the store shows it. Each place names a list, a scope
 * within it, which may be empty, and a value to sort by, which is 0 where the order does not
 * matter. Conditions on the record decide whether it stands in a list at all, so changing a field
 * such as a lobby's state or a room's raceId is enough to move it. Code elsewhere, such as the
 * listing of public lobbies, then reads by list and scope without going through all records.
 */
#include "src/server/store/Collections.h"

namespace Brastel {

namespace {

// Builds scopes of several parts. Calls can be nested: Joined(7, Joined(2, 5)) gives "7.2.5". The
// readers of a list must put the parts in the same order.
std::string Joined(int number, const auto& part) {
    if constexpr (requires { std::to_string(part); }) {
        return std::to_string(number) + "." + std::to_string(part);
    } else {
        return std::to_string(number) + "." + std::string(part);
    }
}

}

Places Collection<Account>::GetPlaces(const Account& account) {
    Places places;
    // Accounts without a device or email stay out, or they would all share the empty scope.
    if (!account.deviceHash.empty()) places.push_back({"accounts.device", account.deviceHash, 0});
    if (!account.email.empty()) places.push_back({"accounts.email", account.email, 0});
    return places;
}

Places Collection<AuthSession>::GetPlaces(const AuthSession& session) {
    return {
        {"sessions.access", session.accessHash, 0},
        {"sessions.user", session.userId, 0},
        {"sessions", "", Moment(session.lastUse)}};
}

Places Collection<KeptAnswer>::GetPlaces(const KeptAnswer& answer) {
    return {{"answers", "", Moment(answer.date)}};
}

Places Collection<User>::GetPlaces(const User& user) {
    Places places{{"users.name", "", user.displayNameSearch}};
    if (user.pendingReports > 0) places.push_back({"users.reports", "", user.pendingReports});
    for (const UserPenalty& penalty : user.penalties) {
        if (penalty.type != PenaltyType::PERMANENT_BAN) continue;
        places.push_back({"users.banned", "", 0});
        // Returns before the rankings, so a banned user leaves them at the next change, but can
        // still be found by name and reports.
        return places;
    }
    if (user.trophiesUpdateDate != DateTime()) {
        // A point weighs more than any date below 2 to the 41st: 301 points come before 300,
        // whatever the dates. With equal points the earlier date ranks higher.
        const int64_t rank = RankOf(user.trophies, user.trophiesUpdateDate);
        places.push_back({"users.trophies", std::to_string(user.season), rank});
        places.push_back({"users.trophies", Joined(user.season, EnumName(user.country)), rank});
    }
    const UserCompetitive1v1Event& duels = user.competitive1v1Event;
    if (duels.eloUpdateDate != DateTime()) {
        // Takes the season of the duels, which is kept apart from that of the trophies.
        places.push_back({"users.elo", std::to_string(duels.season), RankOf(duels.elo, duels.eloUpdateDate)});
    }
    return places;
}

Places Collection<UserPresence>::GetPlaces(const UserPresence& presence) {
    if (presence.state == PresenceState::OFFLINE) return {};
    return {{"userPresences.online", "", 0}};
}

Places Collection<UserRoom>::GetPlaces(const UserRoom& room) {
    // A race goes before the queue: whoever has one is not listed as waiting, even if their
    // queueType is still set.
    if (!room.raceId.empty()) return {{"userRooms.race", "", 0}};
    if (room.queueType == QueueType::NONE) return {};
    return {{"userRooms.queue", std::string(EnumName(room.queueType)), Moment(room.joinedDate)}};
}

Places Collection<Group>::GetPlaces(const Group&) { return {{"groups", "", 0}}; }

Places Collection<StoredLobby>::GetPlaces(const StoredLobby& lobby) {
    Places places{{"lobbies", "", 0}};
    // The same states that JoinLobby lets in. A lobby leaves the public list when a closed game
    // starts and returns when it is over.
    if (!lobby.privateLobby && (lobby.state == LobbyState::MENU || lobby.state == LobbyState::OPEN_GAME)) {
        int trophies = 0;
        // Members with 300, 0 and 150 trophies give 450. These are the numbers noted when each of
        // them entered.
        for (const LobbyMember& member : lobby.members) trophies += member.trophies;
        places.push_back({"lobbies.public", lobby._appVersion, trophies});
    }
    return places;
}

Places Collection<Club>::GetPlaces(const Club& club) {
    // The creation date settles ties, so of two clubs with equal trophies the older one is ahead.
    const int64_t rank = RankOf(club.trophies, club.creationDate);
    const std::string country(EnumName(club.country));
    Places places{
        {"clubs.name", "", club.nameSearch},
        {"clubs.trophies", std::to_string(club.season), rank},
        {"clubs.trophies", Joined(club.season, country), rank}};
    if (club.pendingReports > 0) places.push_back({"clubs.reports", "", club.pendingReports});
    const ClubLeagueData& league = club.league;
    // Stands before the check for taking part, so that past seasons remain listed for clubs that
    // now sit out.
    for (const auto& [season, past] : club.leagueSeasons) {
        places.push_back(
            {"clubs.pastLeague", Joined(season, Joined(past.leagueNum, past.group)),
             Moment(club.creationDate)});
    }
    if (!league.participating) return places;
    // High leagues first, then few points, then short times.
    const int64_t leagueRank =
        (int64_t(league.leagueNum) << 48) - (int64_t(league.points) << 32) - league.totalTime;
    places.push_back({"clubs.participating", "", league.leagueNum});
    places.push_back({"clubs.league", Joined(league.leagueNum, league.group), Moment(club.creationDate)});
    // One league weighs as much as 65536 points, and one point as much as 2 to the 32nd of
    // totalTime. League 3 with 10 points is thus ahead of league 3 with 11, and both are ahead of
    // league 2. This holds while points and times stay below those limits.
    places.push_back({"clubs.leagueRank", "", leagueRank});
    places.push_back({"clubs.leagueRank", country, leagueRank});
    return places;
}

Places Collection<UserClubRequest>::GetPlaces(const UserClubRequest& request) {
    return {
        {"clubRequests.club", request.clubId, Moment(request.creationDate)},
        {"clubRequests.user", request.userId, Moment(request.creationDate)}};
}

Places Collection<UserClubInvitation>::GetPlaces(const UserClubInvitation& invitation) {
    return {
        {"clubInvitations.club", invitation.clubId, Moment(invitation.creationDate)},
        {"clubInvitations.user", invitation.userId, Moment(invitation.creationDate)}};
}

Places Collection<UserClubMaterialRequest>::GetPlaces(const UserClubMaterialRequest& request) {
    // The list without a scope holds the requests of all clubs by age.
    return {
        {"clubMaterialRequests", "", Moment(request.creationDate)},
        {"clubMaterialRequests.club", request.clubId, Moment(request.creationDate)},
        {"clubMaterialRequests.user", request.userId, Moment(request.creationDate)}};
}

Places Collection<StoredClubEvent>::GetPlaces(const StoredClubEvent& event) {
    return {{"clubEvents", event._clubId, Moment(event.date)}};
}

Places Collection<Season>::GetPlaces(const Season& season) { return {{"seasons", "", season.season}}; }

Places Collection<ClubLeagueSeason>::GetPlaces(const ClubLeagueSeason& season) {
    return {{"clubLeagueSeasons", "", season.season}};
}

Places Collection<std::shared_ptr<GameEvent>>::GetPlaces(const std::shared_ptr<GameEvent>& event) {
    return {{"events", "", Moment(event->endDate)}};
}

Places Collection<Report>::GetPlaces(const Report& report) {
    Places places{{"reports", report._targetId, Moment(report.date)}};
    // Once it is no longer pending, a report leaves this list but stays in that of its target.
    if (report._isPending) places.push_back({"reports.pending", report._targetId, 0});
    return places;
}

}
