/*
 * Fills a club's row from its data and, by the id kept from the last filling, opens the club on a
 * tap or its menu on a long press.
 */
#include "src/client/session/social/ClubItem.h"

#include "src/client/backend/ServerTime.h"
#include "src/shared/records/Constants.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ClubItem)

void ClubItem::Initialize(const ClubItemData& newData) {
    // Kept before anything is shown: `club` refers to this copy, and both handlers read it later.
    data = newData;
    const Club& club = data.club;
    clubIconView->Initialize(club.clubIcon);
    nameLabel->SetText(club.name);
    joinTypeLabel->SetText(GetText(club.joinType));
    memberLabel->SetText(
        std::to_string(club.memberCount) + "/" + std::to_string(Constants::MAX_CLUB_MEMBERS));
    trophyLabel->SetText(std::to_string(club.trophies));
    requiredTrophyLabel->SetText(Localization::Get("required_x", club.requiredTrophies));
    // Switched either way, since a row that is filled again may have shown a date for the club
    // before.
    dateLabel->object->SetActive(data.date.has_value());
    if (data.date) {
        dateLabel->SetText(StringUtils::GetAgoString(*data.date, ServerTime::Now()));
    }
    reportsGo->SetActive(data.reports.has_value());
    reportLabel->SetText(std::to_string(data.reports.value_or(0)));
}

void ClubItem::OnClickSelect() { TooltipBuilder::ShowClub(data.club.id); }

void ClubItem::OnLongPressTooltip() {
    TooltipBuilder::ShowClubTooltip(
        data.club.id, *object, data.options ? data.options() : TooltipBuilder::Options{});
}

}
