/*
 * Joins a club with the rest of its league group.
 */
#include "src/shared/records/social/ClubLeague.h"

#include "engine/data/JsonBinding.h"

namespace Brastel {

COMPILE_JSON(ClubLeagueSeason)
COMPILE_JSON(ClubData)

std::vector<Club> ClubData::GetLeagueClubs() const {
    // These are copies: changing them leaves ClubData untouched.
    std::vector<Club> clubs{club};
    clubs.insert(clubs.end(), clubLeagueClubs.begin(), clubLeagueClubs.end());
    return clubs;
}

}
