/*
 * Lists the backgrounds on offer, with a card for none in front, and saves the one that is
 * clicked. Open builds the cards; their callbacks lead to Select, which asks the server first.
 * Only the answer's handler changes the session's user, closes the dialog and redraws the header
 * of an open profile, so until then the old background stays.
 */
#include "src/features/profile/ProfileBackgroundUI.h"

#include <algorithm>

#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/features/profile/ProfileUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ProfileBackgroundUI)

namespace {

// Those of seasons come with a pass that has them.
bool IsOffered(const ProfileBackground& background) {
    // Season 0 needs no pass. One of season 3 is offered only if some pass in the catalogue has
    // backgroundFromSeason 3.
    return background.season == 0 || std::ranges::any_of(GetCatalogues().passes, [&](const auto& pass) {
               return pass.value.backgroundFromSeason == background.season;
           });
}

}

void ProfileBackgroundUI::Open() {
    BaseUI::Open();
    const DataController& data = Session();
    auto& badges = BadgeController::Instance();
    const std::string& current = data.User->profileBackground;
    // One upgrade unlocks them all, so the same lock text goes on each background. The card for
    // none gets no lock text and can be chosen without the upgrade.
    const bool isLocked =
        !Contains(data.UserInventory->scienceUpgrades, ScienceUpgradeType::PROFILE_BACKGROUND);
    std::vector<ChoiceItemData> items{
        {.name = Localization::Get("no_background"), .isSelected = current.empty(), .select = [this] {
             Select("");
         }}};
    for (const ProfileBackground& background : GetCatalogues().profileBackgrounds) {
        if (!IsOffered(background)) continue;
        items.push_back(
            {.picture = "textures/ui/backgrounds/" + background.id,
             .name = Localization::Get(background.names),
             .isSelected = background.id == current,
             .isNew = badges.GetAlert("profileBackgrounds_" + background.id) > 0,
             .lockText = isLocked ? Localization::Get("unlock_profile_backgrounds_in_lab") : "",
             .select = [this, id = background.id] { Select(id); }});
    }
    profileBackgroundPool->Set(items);
    badges.ClearAlerts("profileBackgrounds_");  // this time they still have their dots
}

void ProfileBackgroundUI::Select(const std::string& profileBackground) {
    // The repeat below comes through here too, so nothing is sent again once the dialog is closed.
    if (!IsOpen()) return;
    // The first handler repeats the whole choice, the second applies it. Both capture the id by
    // value, because the parameter is a reference that need not outlive this call.
    UserService::SetProfileBackground(
        profileBackground, WhenAnswered(
                               [=, this] { Select(profileBackground); },
                               [=, this] {
                                   Session().User->profileBackground = profileBackground;
                                   Close();
                                   if (auto* profile = Dialogs::FindOpen<ProfileUI>()) {
                                       profile->UserProfile->profileBackground = profileBackground;
                                       profile->UpdateHeaderUI();
                                   }
                                   // Taking the background off is saved and shown like any other
                                   // choice, but not logged.
                                   if (profileBackground.empty()) return;
                                   Analytics::LogEvent(
                                       Analytics::EVENT_SET_PROFILE_BACKGROUND,
                                       {{"cosmetic_id", profileBackground}});
                               }));
}

}
