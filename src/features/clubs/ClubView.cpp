/*
 * Writes one club's icon, texts and numbers into the widgets of a view. It keeps nothing of the
 * club, so it has to be called again after a change.
 */
#include "src/features/clubs/ClubView.h"

#include "src/shared/records/Constants.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

REGISTER_COMPONENT(ClubView)

void ClubView::Initialize(const Club& club) {
    const auto showTrophies = [](Label& label, int trophies) {
        label.SetText(std::to_string(trophies) + "<sprite name=\"trophy\">");
    };
    clubIconView->Initialize(club.clubIcon);
    nameLabel->SetText(club.name);
    descriptionLabel->SetText(club.description);
    showTrophies(*trophyLabel, club.trophies);
    memberLabel->SetText(
        std::to_string(club.memberCount) + "/" + std::to_string(Constants::MAX_CLUB_MEMBERS));
    // A club outside the league shows the label and hands the icon 0, whatever leagueNum holds.
    // One that takes part hides the label and hands over its leagueNum.
    clubLeagueLabel->SetActive(!club.league.participating);
    clubLeagueIcon->InitializeClubLeague(club.league.participating ? club.league.leagueNum : 0);
    joinTypeLabel->SetText(GetText(club.joinType));
    showTrophies(*requiredTrophyLabel, club.requiredTrophies);
}

}
