/*
 * Lists and counts the badges of the profile that is open, and doesn't open at all without one.
 * They are marked as seen only if that profile was opened with FromHome set.
 */
#include "src/features/profile/BadgeUI.h"

#include "src/features/profile/ProfileUI.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(BadgeUI)

void BadgeUI::Open() {
    auto* profile = Dialogs::FindOpen<ProfileUI>();
    if (!profile) return;
    BaseUI::Open();
    const std::vector<UserBadge>& badges = profile->UserProfile->badges;
    countLabel->SetText(Localization::Get("x_total", badges.size()));
    badgePool->Set(badges);
    if (profile->FromHome) UserBadges::MarkAsSeen(*profile->UserProfile, false);
}

}
