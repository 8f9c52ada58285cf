// Clubs: members, requests, invitations, shared materials, the log and the chat.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/records/players/Country.h"

namespace Brastel {

struct ClubLeaderboardClub;

DESCRIBED_ENUM(ClubJoinType, OPEN, INVITE_ONLY, CLOSED)

// A higher role may do all that a lower one may.
DESCRIBED_ENUM(ClubRole, MEMBER, SENIOR, ADMIN)

DESCRIBED_ENUM(ClubReportType, INAPPROPRIATE_INFO)

std::string GetText(ClubJoinType type);
std::string GetText(ClubRole role);
std::string GetText(ClubReportType type);

// The result of a past season.
struct ClubSeason {
    int memberCount = 0;
    int trophies = 0;
};
DESCRIBE(ClubSeason, memberCount, trophies)

// A club's part in one season of the club league.
struct ClubLeagueData {
    bool participating = false;
    int leagueNum = 0;
    int group = 0;
    bool fillPromotion = false;
    int ownLeagueNum = 0;  // of whoever fills up a higher one
    int points = 0;
    OrderedMap<std::string, int> pointsByLevel;  // by level id
    int totalTime = 0;
    OrderedMap<std::string, int> totalTimeByLevel;
};
DESCRIBE(
    ClubLeagueData, participating, leagueNum, group, fillPromotion, ownLeagueNum, points, pointsByLevel,
    totalTime, totalTimeByLevel)

struct Club {
    std::string id;
    std::string founderUserId;
    std::string name, nameSearch;
    std::string description;
    std::string clubIcon;
    ClubJoinType joinType{};
    int requiredTrophies = 0;
    Country country{};
    DateTime creationDate;
    int memberCount = 0;
    std::vector<std::string> memberIds;
    bool isOpen = false, isFull = false;
    int season = 0;
    int trophies = 0;
    OrderedMap<int, ClubSeason> seasons;
    int pendingReports = 0;
    ClubLeagueData league;                          // the current season of the club league
    OrderedMap<int, ClubLeagueData> leagueSeasons;  // the past ones

    int GetPosition(const std::vector<ClubLeaderboardClub>* leaderboard) const;
    const ClubLeagueData& GetClubLeagueData(int season) const;
};
DESCRIBE(
    Club, id, founderUserId, name, nameSearch, description, clubIcon, joinType, requiredTrophies, country,
    creationDate, memberCount, memberIds, isOpen, isFull, season, trophies, seasons, pendingReports, league,
    leagueSeasons)
JSON_COMPILED_ONCE(Club)

struct ClubIcon {
    std::string id;
};
DESCRIBE(ClubIcon, id)

// A player asks to join.
struct UserClubRequest {
    std::string id, userId, clubId;
    DateTime creationDate;
};
DESCRIBE(UserClubRequest, id, userId, clubId, creationDate)

// A club invites a player.
struct UserClubInvitation {
    std::string id, userId, clubId;
    DateTime creationDate;
    std::string inviterUserId;
};
DESCRIBE(UserClubInvitation, id, userId, clubId, creationDate, inviterUserId)

// A member asks the others for materials.
struct UserClubMaterialRequest {
    std::string id, userId, clubId, materialId;
    DateTime creationDate;
    int requestedAmount = 0;
    OrderedMap<std::string, int> donatedAmount;  // by user id

    DateTime EndDate() const;
    bool IsActive(DateTime now) const { return EndDate() > now; }
    int GetTotalDonatedAmount() const;
    bool IsComplete() const { return GetTotalDonatedAmount() >= requestedAmount; }
};
DESCRIBE(
    UserClubMaterialRequest, id, userId, clubId, materialId, creationDate, requestedAmount, donatedAmount,
    EndDate, IsComplete)

DESCRIBED_ENUM(
    ClubLogType, CLUB_CREATED, CLUB_UPDATED, USER_JOINED, USER_JOINED_BY_REQUEST, USER_JOINED_BY_INVITATION,
    USER_LEFT, USER_REMOVED, USER_ROLE_CHANGED, JOINED_CLUB_LEAGUE, LEFT_CLUB_LEAGUE)

struct ClubLogEntry {
    ClubLogType type{};
    DateTime date;
    Json data;  // depends on the type
};
DESCRIBE(ClubLogEntry, type, date, data)

struct ClubLog {
    std::string id;
    std::vector<ClubLogEntry> entries;
};
DESCRIBE(ClubLog, id, entries)

DESCRIBED_ENUM(ClubChannelEventType, CHAT)

struct ClubChannelEvent {
    ClubChannelEventType type{};
    DateTime date;
    Json data;
};
DESCRIBE(ClubChannelEvent, type, date, data)

// The club's chat.
struct ClubChannel {
    std::string id;
    OrderedMap<std::string, ClubChannelEvent> events;
};
DESCRIBE(ClubChannel, id, events)

}
