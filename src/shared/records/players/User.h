// A player as the backend knows them: name, looks, progress, standing, rights and settings.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/records/players/Country.h"
#include "src/shared/records/players/UserBadge.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

struct Competitive1v1LeaderboardUser;
struct CupPlayerResult;
struct LeaderboardUser;
class PlayerSession;
struct RacePlayerCompetitive1v1EventResult;
struct RacePlayerResult;

struct UserSeason {
    int trophies = 0;
    std::string league;
};
DESCRIBE(UserSeason, trophies, league)

struct MedalCounters {
    int bronze = 0, silver = 0, gold = 0, author = 0;
};
DESCRIBE(MedalCounters, bronze, silver, gold, author)

struct MedalCountersByType {
    MedalCounters stock, season, uploaded;
};
DESCRIBE(MedalCountersByType, stock, season, uploaded)

// How often a player finished at which place. The last counter also takes every place beyond the list.
struct UserStats {
    std::vector<int> positions;
    int winStreak = 0, loseStreak = 0;

    float GetWinRate() const;
};
DESCRIBE(UserStats, positions, winStreak, loseStreak)

struct UserTutorial {
    int levelsComplete = 0;
    bool complete = false;
};
DESCRIBE(UserTutorial, levelsComplete, complete)

struct UserClub {
    std::string clubId;  // empty without a club
    ClubRole role{};
    DateTime joinDate;
    int requestedMaterials = 0, donatedMaterials = 0;
    int donationLimitCurrentAmount = 0;  // given since the last daily reset
    DateTime nextDonationLimitRefreshDate;

    bool HasPermissions(ClubRole required) const { return role >= required; }
    void UpdateDonationLimit(DateTime now);
};
DESCRIBE(
    UserClub, clubId, role, joinDate, requestedMaterials, donatedMaterials, donationLimitCurrentAmount,
    nextDonationLimitRefreshDate)

DESCRIBED_ENUM(
    PenaltyType, WARNING, TEMPORARY_BAN, PERMANENT_BAN, TEMPORARY_LEVEL_UPLOAD_BAN,
    PERMANENT_LEVEL_UPLOAD_BAN, TEMPORARY_RANKED_BAN, PERMANENT_RANKED_BAN)

struct UserPenalty {
    std::string id;
    PenaltyType type{};
    DateTime creationDate, endDate;
    std::string text;
    bool seen = false;

    bool IsCurrentlyBanned(DateTime now) const;  // from playing
};
DESCRIBE(UserPenalty, id, type, creationDate, endDate, text, seen)

struct CosmeticShowcase {
    bool enabled = false;
    std::string skin, trail, secondaryTrail;
};
DESCRIBE(CosmeticShowcase, enabled, skin, trail, secondaryTrail)

// Where the player heard of the game.
struct UserAttribution {
    std::string json;
    std::string campaign;
};
DESCRIBE(UserAttribution, json, campaign)

struct UserNotificationSettings {
    bool enabled = false;
    bool dailyOffers = false, events = false, groupInvitations = false;
};
DESCRIBE(UserNotificationSettings, enabled, dailyOffers, events, groupInvitations)

struct UserCompetitive1v1EventSeason {
    int elo = 0;
    int leagueNum = 0;
};
DESCRIBE(UserCompetitive1v1EventSeason, elo, leagueNum)

// As UserStats, of duels: the first counter holds those won, the second those lost.
struct UserCompetitive1v1EventStats {
    std::vector<int> positions;
    int winStreak = 0, loseStreak = 0;

    float GetWinRate() const;
};
DESCRIBE(UserCompetitive1v1EventStats, positions, winStreak, loseStreak)

struct UserCompetitive1v1Event {
    int season = 0;
    int elo = 0;
    DateTime eloUpdateDate;
    int leagueNum = 0;
    int maxElo = 0, maxLeagueNum = 0;
    DateTime lastParticipationDate;
    OrderedMap<int, UserCompetitive1v1EventSeason> seasons;
    UserCompetitive1v1EventStats stats;
};
DESCRIBE(
    UserCompetitive1v1Event, season, elo, eloUpdateDate, leagueNum, maxElo, maxLeagueNum,
    lastParticipationDate, seasons, stats)

struct UserRankedStatsTimelinePoint {
    DateTime date;
    float speedPoints = 0;
    int position = 0;
};
DESCRIBE(UserRankedStatsTimelinePoint, date, speedPoints, position)

struct UserRankedStats {
    float speedPoints = 0, maxSpeedPoints = 0;
    int position = 0, bestPosition = 0;
    std::vector<UserRankedStatsTimelinePoint> timeline;
};
DESCRIBE(UserRankedStats, speedPoints, maxSpeedPoints, position, bestPosition, timeline)

struct User {
    std::string id;
    std::string displayName, displayNameSearch;
    std::string clubName;
    Country country{};
    int level = 0, xp = 0;                // xp: within the level
    int scienceLevel = 0, scienceXp = 0;  // in the science lab
    std::string profileBackground;
    std::string playerIcon, skin, gliderSkin, hookSkin, trail, secondaryTrail;
    int season = 0;
    int trophies = 0;
    DateTime trophiesUpdateDate;
    std::string league;
    int maxTrophies = 0;
    std::string maxLeague;
    OrderedMap<int, UserSeason> seasons;  // the past ones
    DateTime creationDate, lastLoginDate;
    std::string appVersion;       // at the last sign-in
    std::string startAppVersion;  // with which the account was made
    bool moderator = false, admin = false;
    bool shadowRacer = false;
    bool botRunner = false;  // records runs for bots
    MedalCountersByType medals;
    UserStats stats;
    UserTutorial tutorial;
    UserClub club;
    std::vector<UserPenalty> penalties;
    int pendingReports = 0;
    std::vector<UserBadge> badges;
    std::vector<CosmeticShowcase> showcases;
    bool hidePresence = false;
    bool blockGroupInvitations = false;
    bool blockGroupInvitationsInDravcup = false;
    bool levelReviewer = false;
    std::string levelReviewerForceSubmission;
    UserAttribution attribution;
    UserNotificationSettings notificationSettings;
    std::string pushToken;
    bool dailyLevelReviewer = false;
    UserCompetitive1v1Event competitive1v1Event;
    std::optional<UserRankedStats> rankedStats;
    bool betaTester = false;

    bool IsModerator() const { return admin || moderator; }
    // In a leaderboard, which may be null while it loads.
    int GetPosition(const std::vector<LeaderboardUser>* leaderboard) const;
    int GetPosition(const std::vector<Competitive1v1LeaderboardUser>* leaderboard) const;

    // Both level up as far as the experience reaches, and return what the player gets for that: tokens for a
    // player level, science points for a science level.
    int AddXp(int amount);
    int AddScienceXp(int amount);

    // Positions count from 0; -1 is a game that the player didn't finish.
    void ProcessRaceResult(int position, const RacePlayerResult& result);
    void ProcessCompetitive1v1RaceResult(int position, const RacePlayerCompetitive1v1EventResult& result);
    void ProcessCupResult(const CupPlayerResult& result, PlayerSession& session);
};
DESCRIBE(
    User, id, displayName, displayNameSearch, clubName, country, level, xp, scienceLevel, scienceXp,
    profileBackground, playerIcon, skin, gliderSkin, hookSkin, trail, secondaryTrail, season, trophies,
    trophiesUpdateDate, league, maxTrophies, maxLeague, seasons, creationDate, lastLoginDate, appVersion,
    startAppVersion, moderator, admin, shadowRacer, botRunner, medals, stats, tutorial, club, penalties,
    pendingReports, badges, showcases, hidePresence, blockGroupInvitations, blockGroupInvitationsInDravcup,
    levelReviewer, levelReviewerForceSubmission, attribution, notificationSettings, pushToken,
    dailyLevelReviewer, competitive1v1Event, rankedStats, betaTester, IsModerator)
JSON_COMPILED_ONCE(User)

// The short forms of lists and searches.
struct BasicUser {
    std::string id;
    std::string displayName, clubName;
    std::string playerIcon, skin;

    BasicUser() = default;
    explicit BasicUser(const User& user);
};
DESCRIBE(BasicUser, id, displayName, clubName, playerIcon, skin)

struct SearchUser {
    std::string id;
    std::string displayName, clubName;
    Country country{};
    std::string playerIcon, skin;
    int trophies = 0;
    std::string league;
};
DESCRIBE(SearchUser, id, displayName, clubName, country, playerIcon, skin, trophies, league)

DESCRIBED_ENUM(UserReportType, CHEATING, INAPPROPRIATE_NAME, INAPPROPRIATE_CHAT_MESSAGE)

std::string GetText(UserReportType type);

struct UserReport {
    std::string userId, reporterUserId;
    UserReportType type{};
    std::string runId, raceId, eventId;
    std::string messageText;  // what was reported
    DateTime date;
    std::string text;  // the reporter's comment
};
DESCRIBE(UserReport, userId, reporterUserId, type, runId, raceId, eventId, messageText, date, text)

}
