/*
 * Carries the outcome of finished races, duels and cups into a player's record, and answers small
 * questions about it, such as win rates and bans. Levels, trophies and elo arrive as final values
 * and overwrite the old ones, while place counters and streaks are counted up here, so each result
 * must be processed exactly once. Cup badges are the exception, since a badge that is already held
 * is skipped. Experience can also be added directly, which climbs levels by a loop shared by both
 * kinds of level.
 */
#include "src/shared/records/players/User.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/economy/DailyLimit.h"
#include "src/shared/records/match/RaceResult.h"
#include "src/shared/records/players/Leaderboard.h"
#include "src/shared/records/players/PlayerSession.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

COMPILE_JSON(User)

namespace {

// Both kinds of level climb alike. Returns the levels gained.
int LevelUp(int& level, int& xp, int amount, int (*getNextLevelXp)(int)) {
    int oldLevel = level;
    // If every level cost 100, 80 xp plus 250 would make 330, which pays for three levels and
    // leaves 30. Each level is paid at its own price, because the level rises only after its price
    // was looked up. The loop ends only if prices stay above zero.
    xp += amount;
    while (xp >= getNextLevelXp(level)) xp -= getNextLevelXp(level++);
    return level - oldLevel;
}

void CountPosition(std::vector<int>& positions, int position) {
    if (positions.empty()) return;
    // With three counters, places 0 and 1 have their own, while 2, 7 and the -1 of an unfinished
    // game all land in the last.
    bool isListed = position >= 0 && position < int(positions.size());
    ++positions[isListed ? position : positions.size() - 1];
}

}

float UserStats::GetWinRate() const {
    int races = 0;
    for (int count : positions) races += count;
    // The check also covers an empty list, where there is no first counter to read. The cast keeps
    // the fraction: 3 wins in 4 races give 0.75, not 0.
    return races < 1 ? 0 : float(positions[0]) / races;
}

float UserCompetitive1v1EventStats::GetWinRate() const {
    if (positions.size() < 2) return 0;
    int duels = positions[0] + positions[1];
    return duels < 1 ? 0 : float(positions[0]) / duels;
}

void UserClub::UpdateDonationLimit(DateTime now) {
    UpdateDailyLimit(
        donationLimitCurrentAmount, nextDonationLimitRefreshDate,
        Constants::CLUB_MATERIAL_DONATION_LIMIT_REFRESH_SECONDS, now);
}

// A permanent ban ignores endDate; a temporary one is over at the very moment of endDate. Bans
// from uploads or ranked games don't count here.
bool UserPenalty::IsCurrentlyBanned(DateTime now) const {
    return type == PenaltyType::PERMANENT_BAN || (type == PenaltyType::TEMPORARY_BAN && endDate > now);
}

int User::GetPosition(const std::vector<LeaderboardUser>* leaderboard) const {
    return PositionOf(id, leaderboard);
}

int User::GetPosition(const std::vector<Competitive1v1LeaderboardUser>* leaderboard) const {
    return PositionOf(id, leaderboard);
}

// The tokens are only returned, not stored, so the caller has to credit them. An amount that
// completes no level returns 0.
int User::AddXp(int amount) {
    return LevelUp(level, xp, amount, Constants::GetNextLevelXp) * Constants::TOKENS_FOR_LEVEL_UP;
}

int User::AddScienceXp(int amount) {
    return LevelUp(scienceLevel, scienceXp, amount, Constants::GetNextScienceLevelXp) *
           Constants::SCIENCE_POINTS_FOR_LEVEL_UP;
}

void User::ProcessRaceResult(int position, const RacePlayerResult& result) {
    level = result.level;
    xp = result.xp;
    trophies = result.trophies;
    trophiesUpdateDate = result.trophiesUpdateDate;
    league = result.league;
    maxTrophies = result.maxTrophies;
    maxLeague = result.maxLeague;
    CountPosition(stats.positions, position);
    // The second place ends both streaks.
    stats.winStreak = position == 0 ? stats.winStreak + 1 : 0;
    stats.loseStreak = position > 1 || position == -1 ? stats.loseStreak + 1 : 0;
}

void User::ProcessCompetitive1v1RaceResult(int position, const RacePlayerCompetitive1v1EventResult& result) {
    UserCompetitive1v1Event& standing = competitive1v1Event;
    standing.elo = result.elo;
    standing.eloUpdateDate = result.eloUpdateDate;
    standing.leagueNum = result.leagueNum;
    standing.maxElo = result.maxElo;
    standing.maxLeagueNum = result.maxLeagueNum;
    CountPosition(standing.stats.positions, position);
    standing.stats.winStreak = position == 0 ? standing.stats.winStreak + 1 : 0;
    // In a duel the second place is already a defeat, so the streak grows from place 1 on, not
    // from 2 as in a race.
    standing.stats.loseStreak = position > 0 || position == -1 ? standing.stats.loseStreak + 1 : 0;
}

void User::ProcessCupResult(const CupPlayerResult& result, PlayerSession& session) {
    // Leaving here for a badge already held also keeps its alert from being lit again.
    if (!result.badge || FindBy(badges, &UserBadge::id, result.badge->id)) return;
    badges.push_back(*result.badge);
    session.SetAlert(
        (result.badge->favorite ? "favoriteBadges_" : "nonFavoriteBadges_") + result.badge->id, 1, false);
}

BasicUser::BasicUser(const User& user)
    : id(user.id),
      displayName(user.displayName),
      clubName(user.clubName),
      playerIcon(user.playerIcon),
      skin(user.skin) {}

std::string GetText(UserReportType type) { return Localization::Get("user_report_" + LowerCaseName(type)); }

}
