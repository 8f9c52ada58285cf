/*
 * Lists the record's own club first, then those in clubLeagueClubs.
 */
#include "src/core/records/ClubLeague.h"

namespace Brastel {

std::vector<Club> ClubData::GetLeagueClubs() const {
    std::vector<Club> clubs{club};
    clubs.insert(clubs.end(), clubLeagueClubs.begin(), clubLeagueClubs.end());
    return clubs;
}

}
