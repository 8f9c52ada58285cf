/*
 * Shows a message and sees it through to its end once the button is clicked. A choosable reward
 * first asks for a material; then Dismiss has the derived class tell the servers, and their answer
 * leads to End, to a reveal of the reward or to another try. Show has to come first, since the
 * later steps read the reward it stores.
 */
#include "src/features/menu/MessageUI.h"

#include "src/client/backend/calls/InventoryService.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/MaterialTile.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/shared/records/economy/Crafting.h"

namespace Brastel {

void MessageUI::Show(const LocalizedTexts& texts, const std::optional<ClaimableReward>& newReward) {
    reward = newReward;
    textLabel->SetText(Localization::Get(texts));
    rewardContainerGo->SetActive(reward.has_value());
    dismissButtonLabel->SetText(Localization::Get(reward ? "claim" : "dismiss"));
    if (reward) claimableRewardItem->Initialize(*reward, false, false, false);
}

void MessageUI::OnClickDismiss() {
    if (!reward || reward->type != ClaimableRewardType::CHOOSABLE_MATERIAL) return Dismiss("");
    // Without a known material there is nothing to choose from, so the message ends with the
    // servers untold.
    if (GetKnownMaterials().empty()) {
        ShowToast("no_materials");
        return End();
    }
    Dialogs::Get<ChooseMaterialUIBase>().Open(
        reward->amount, [this](const std::string& materialId) { Dismiss(materialId); });
}

void MessageUI::Dismiss(const std::string& chosenMaterialId) {
    TellServers(
        chosenMaterialId,
        WhileCovered([=, this](InventoryServiceResult result, const std::shared_ptr<Reward>& answer) {
            // A retry sends the same material again; cancelling ends the message here only.
            if (result != InventoryServiceResult::SUCCESS) {
                return AlertController::Instance().Open(
                    GetText(result), {AlertButton::Retry([=, this] { Dismiss(chosenMaterialId); }),
                                      AlertButton::Cancel([this] { End(); })});
            }
            if (!answer) return End();
            // At once: whoever leaves the menu during the reveal isn't asked again.
            RememberAsSeen();
            RevealReward(*answer);
            // The message stays open during the reveal and closes once no reward dialog is open.
            Run(CloseWhenRewardIsSeen());
        }));
}

void MessageUI::End() {
    RememberAsSeen();
    Close();
}

Routine MessageUI::CloseWhenRewardIsSeen() {
    Until seen([] { return !Dialogs::FindOpen<RewardUIBase>(); });
    co_await std::move(seen);
    Close();
}

}
