// What is told of a club wherever it is shown whole: its shield, what it says of itself, and its numbers.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/LeagueIcon.h"

namespace Brastel {

struct Club;

class ClubView final : public Component {
public:
    void Initialize(const Club& club);

private:
    DESCRIBED_PRIVATELY(ClubView)

    Ref<ClubIconView> clubIconView;
    Ref<Label> nameLabel, descriptionLabel, trophyLabel, memberLabel, joinTypeLabel, requiredTrophyLabel;
    Ref<LeagueIcon> clubLeagueIcon;
    Ref<Object> clubLeagueLabel;  // in place of the icon: it doesn't take part
};
DESCRIBE(
    ClubView, clubIconView, nameLabel, descriptionLabel, trophyLabel, memberLabel, joinTypeLabel,
    requiredTrophyLabel, clubLeagueIcon, clubLeagueLabel)

}
