/*
 * Builds a flat profile of one player from the user record, the inventory and the ranked standing
 * that the caller hands in. The constructor does all of it in its initialiser list, so there is no
 * later step to call. Nested records are reduced on the way: the club gives only its id, and the
 * duel event leaves out its season and its past seasons. The inventory adds just the platinum
 * trophies, and the ranked standing may be empty.
 */
#include "src/shared/records/players/UserProfile.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

COMPILE_JSON(UserProfile)

UserProfile::UserProfile(
    const User& user, const UserInventory& inventory, std::optional<UserRanked> userRanked,
    int rankedPosition)
    : id(user.id),
      displayName(user.displayName),
      clubName(user.clubName),
      level(user.level),
      xp(user.xp),
      scienceLevel(user.scienceLevel),
      scienceXp(user.scienceXp),
      profileBackground(user.profileBackground),
      playerIcon(user.playerIcon),
      skin(user.skin),
      gliderSkin(user.gliderSkin),
      hookSkin(user.hookSkin),
      trail(user.trail),
      secondaryTrail(user.secondaryTrail),
      trophies(user.trophies),
      league(user.league),
      maxTrophies(user.maxTrophies),
      maxLeague(user.maxLeague),
      medals(user.medals),
      stats(user.stats),
      clubId(user.club.clubId),
      badges(user.badges),
      showcases(user.showcases),
      competitive1v1Elo(user.competitive1v1Event.elo),
      competitive1v1LeagueNum(user.competitive1v1Event.leagueNum),
      competitive1v1MaxElo(user.competitive1v1Event.maxElo),
      competitive1v1MaxLeagueNum(user.competitive1v1Event.maxLeagueNum),
      competitive1v1LastParticipationDate(user.competitive1v1Event.lastParticipationDate),
      competitive1v1Stats(user.competitive1v1Event.stats),
      rankedStats(user.rankedStats),
      platinumTrophies(inventory.platinumTrophies),
      userRanked(std::move(userRanked)),
      rankedPosition(rankedPosition) {}

}
