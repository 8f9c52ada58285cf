/*
 * Looks up texts and league data for clubs, and works out from the stored fields when a material
 * request ends and how much it has received.
 */
#include "src/shared/records/social/Club.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

COMPILE_JSON(Club)

std::string GetText(ClubJoinType type) { return Localization::Get("club_join_" + LowerCaseName(type)); }
// The enumerator's name is part of the text key: ADMIN looks up "club_role_admin", so renaming it
// needs a matching text.
std::string GetText(ClubRole role) { return Localization::Get("club_role_" + LowerCaseName(role)); }
std::string GetText(ClubReportType type) { return Localization::Get("club_report_" + LowerCaseName(type)); }

int Club::GetPosition(const std::vector<ClubLeaderboardClub>* leaderboard) const {
    return PositionOf(id, leaderboard);
}

// A season missing from leagueSeasons, even an unknown one, yields the current league. The
// reference points into this club and must not outlive it.
const ClubLeagueData& Club::GetClubLeagueData(int season) const {
    const ClubLeagueData* past = leagueSeasons.Find(season);
    return past ? *past : league;
}

DateTime UserClubMaterialRequest::EndDate() const {
    return creationDate + TimeSpan::FromSeconds(Constants::CLUB_MATERIAL_REQUEST_DURATION_SECONDS);
}

// With no donations this is 0. Donations of 3 and 5 give 8, which completes a request for 8.
int UserClubMaterialRequest::GetTotalDonatedAmount() const {
    int total = 0;
    for (const auto& [userId, amount] : donatedAmount) total += amount;
    return total;
}

}
