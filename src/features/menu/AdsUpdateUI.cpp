/*
 * Offers a reward to players whose first version does not meet FIRST_VERSION_WITH_ADS, until they
 * have claimed it.
 */
#include "src/features/menu/AdsUpdateUI.h"

#include "src/client/backend/calls/InventoryService.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(AdsUpdateUI)

constexpr const char* FIRST_VERSION_WITH_ADS = "1.8";

bool AdsUpdateUI::ShouldShow() {
    const DataController& data = Session();
    if (data.User->id.empty()) return false;  // without a server
    return !VersionUtils::IsRequiredVersion(data.User->startAppVersion, FIRST_VERSION_WITH_ADS) &&
           !data.UserInventory->adsUpdateRewardClaimed;
}

void AdsUpdateUI::OnClickClaim() {
    // The method hands itself on as a callback, so it can run again when the dialog is already
    // closed.
    if (!IsOpen()) return;
    InventoryService::ClaimAdsUpdateReward(WhenAnswered(
        [this] { OnClickClaim(); },
        [this](const std::shared_ptr<Reward>& reward) {
            // Marks the local record too, so that ShouldShow turns false without loading the
            // inventory again.
            Session().UserInventory->adsUpdateRewardClaimed = true;
            Close();
            RevealReward(reward);
        }));
}

}
