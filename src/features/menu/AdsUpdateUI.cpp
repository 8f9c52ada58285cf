#include "src/features/menu/AdsUpdateUI.h"

#include "src/client/backend/calls/InventoryService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(AdsUpdateUI)

constexpr const char* FIRST_VERSION_WITH_ADS = "1.8";

bool AdsUpdateUI::ShouldShow() {
    const DataController& data = DataController::Instance();
    if (data.User->id.empty()) return false;  // without a server
    return !VersionUtils::IsRequiredVersion(FIRST_VERSION_WITH_ADS, data.User->startAppVersion) &&
           !data.UserInventory->adsUpdateRewardClaimed;
}

void AdsUpdateUI::OnClickClaim() {
    if (!IsOpen()) return;
    SpinnerController::Instance().Open();
    DataController& data = DataController::Instance();
    InventoryService::ClaimAdsUpdateReward(
        [this, &data, session = data.SessionId()](InventoryServiceResult result,
                                                  std::shared_ptr<Reward> reward) {
            SpinnerController::Instance().Close();
            if (session != data.SessionId()) return;
            if (result != InventoryServiceResult::SUCCESS || !reward) {
                return AlertController::Instance().Open(
                    GetText(result), {AlertButton::Retry([this] { OnClickClaim(); }), AlertButton::Cancel()});
            }
            data.UserInventory->AddReward(*reward, data);
            data.UserInventory->adsUpdateRewardClaimed = true;
            Close();
            Dialogs::Get<RewardUIBase>().Open(*reward);
            if (auto* menu = Dialogs::FindOpen<MenuUIBase>()) menu->UpdateTopBar();
            if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
        });
}

}
