/*
 * Asks whether the player wants to buy something, and runs the caller's callback once they confirm
 * and can pay. Most purchases are described as a reward and go through ConfirmRewardPurchase;
 * science upgrades aren't rewards and fill the dialog themselves. Open has to come first, as it
 * stores price, currency and callback and hides the optional parts that later steps switch on.
 * Nothing is spent here: that is left to the callback.
 */
#include "src/client/session/economy/PurchaseConfirmationUI.h"

#include "src/client/session/DataController.h"
#include "src/client/session/economy/RewardInfo.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/economy/Crafting.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(PurchaseConfirmationUI)

namespace {

using enum ClaimableRewardType;

// The key comes from the currency's name, so DIAMONDS gives not_enough_diamonds.
std::string GetTooLittleText(VirtualCurrency currency) {
    // Eggs are called so wherever the player reads of them.
    return Localization::Get(
        currency == VirtualCurrency::EASTER_EGGS ? "not_enough_eggs"
                                                 : "not_enough_" + LowerCaseName(currency));
}

}

// --- What is bought

void PurchaseConfirmationUI::Open(int newPrice, VirtualCurrency newCurrency, Callback newCallback) {
    BaseUI::Open();
    price = newPrice;
    currency = newCurrency;
    callback = std::move(newCallback);
    confirmButtonLabel->SetText(GetPriceText(price, currency));
    amountLabel->object->SetActive(false);
    infoButton->SetActive(false);
    // Built at the first opening and kept from then on. Rows of an earlier pack stay in it, hidden
    // with their container, until the next pack replaces them.
    if (!otherRewards) otherRewards.emplace(*otherRewardContainer);
    otherRewardContainer->SetActive(false);
}

void PurchaseConfirmationUI::ShowAmount(int amount) {
    amountLabel->object->SetActive(true);
    amountLabel->SetText(std::to_string(amount));
}

// Skins and trails that the catalogue knows are seen on a character, and the method ends there,
// with amount and info button hidden as Open left them. An id that the catalogue lacks falls
// through to the picture.
void PurchaseConfirmationUI::ShowReward(const ClaimableReward& reward) {
    const Skin* skin = reward.type == SKIN ? GetCatalogues().FindSkin(reward.subType) : nullptr;
    if (skin) return ShowSkin(*skin);
    const Blueprint* trail =
        reward.type == BLUEPRINT ? GetCatalogues().FindBlueprint(reward.subType) : nullptr;
    if (trail) return ShowTrail(*trail);

    ShowPicture(GetRewardTitle(reward)).Show(reward);
    // Counted kinds show their number even if it is 1, boxes only from 2 on.
    if (IsCounted(reward.type) || (IsBox(reward.type) && reward.amount > 1)) ShowAmount(reward.amount);
    // A reward without a rarity gets no badge; ShowPicture has already hidden the one before.
    if (const std::optional<Rarity> rarity = reward.GetRarity()) {
        reward.type == MATERIAL ? ShowBadge().InitializeMaterial(*rarity)
                                : ShowBadge().InitializeTrail(*rarity);
    }
    infoButton->SetActive(IsBox(reward.type));
    // Kept for OnClickInfo, whose button is seen only with a box.
    if (IsBox(reward.type)) box = reward;
}

void PurchaseConfirmationUI::ConfirmRewardPurchase(
    const ClaimableReward& reward, const std::string& chosenMaterialId, int newPrice,
    VirtualCurrency newCurrency, Callback newCallback) {
    Open(newPrice, newCurrency, std::move(newCallback));
    const Material* chosen = GetCatalogues().FindMaterial(chosenMaterialId);
    // A choosable material becomes the chosen one, in the amount that its rarity gives. If the id
    // leads to no material, the reward is shown as it is, with the choice still open.
    if (reward.type != CHOOSABLE_MATERIAL || !chosen) return ShowReward(reward);
    ShowReward(
        {.type = MATERIAL, .subType = chosen->id, .amount = GetChosenAmount(reward.amount, chosen->rarity)});
}

void PurchaseConfirmationUI::ConfirmPackPurchase(
    const std::string& name, const std::vector<ClaimableReward>& rewards, int newPrice,
    VirtualCurrency newCurrency, Callback newCallback) {
    // Takes the first reward without a check, so the list must not be empty.
    ConfirmRewardPurchase(rewards.front(), "", newPrice, newCurrency, std::move(newCallback));
    if (rewards.size() < 2) return;
    // Comes after ConfirmRewardPurchase, which has set the title to that of the first reward. A
    // pack of one keeps that title, whatever its name.
    if (!name.empty()) titleLabel->SetText(name);
    otherRewardContainer->SetActive(true);
    // The first reward is already shown large, so of three rewards the last two go here.
    otherRewards->Set({rewards.begin() + 1, rewards.end()});
}

void PurchaseConfirmationUI::ConfirmBoxPurchase(
    ClaimableRewardType type, int newPrice, VirtualCurrency newCurrency, Callback newCallback) {
    ConfirmRewardPurchase({.type = type, .amount = 1}, "", newPrice, newCurrency, std::move(newCallback));
}

void PurchaseConfirmationUI::ConfirmSkinPurchase(
    const std::string& skinId, int newPrice, VirtualCurrency newCurrency, Callback newCallback) {
    ConfirmRewardPurchase(
        {.type = SKIN, .subType = skinId, .amount = 1}, "", newPrice, newCurrency, std::move(newCallback));
}

void PurchaseConfirmationUI::ConfirmCoinsPurchase(
    const std::string& spriteName, int amount, int newPrice, VirtualCurrency newCurrency,
    Callback newCallback) {
    ConfirmRewardPurchase(
        {.type = COINS, .amount = amount}, "", newPrice, newCurrency, std::move(newCallback));
    // Replaces the picture that was chosen for the reward, and so has to come after the call
    // above.
    picture->ShowSprite(UiSprite("shop", spriteName));
}

void PurchaseConfirmationUI::ConfirmTokenDoublersPurchase(
    int amount, int newPrice, VirtualCurrency newCurrency, Callback newCallback) {
    ConfirmRewardPurchase(
        {.type = TOKEN_DOUBLERS, .amount = amount}, "", newPrice, newCurrency, std::move(newCallback));
}

void PurchaseConfirmationUI::ConfirmScienceUpgradePurchase(
    const ScienceUpgrade& upgrade, Callback newCallback) {
    // Does by hand what ShowReward does for rewards. The price is in science points, whatever the
    // upgrade.
    Open(upgrade.price, VirtualCurrency::SCIENCE_POINTS, std::move(newCallback));
    ShowPicture(upgrade.GetName()).ShowSprite(upgrade.GetSprite());
    // Switched on only now, since ShowPicture hides the description.
    descriptionLabel->object->SetActive(true);
    descriptionLabel->SetText(upgrade.GetDescription());
}

// --- Buttons

void PurchaseConfirmationUI::OnClickConfirm() {
    // NONE is let through without a look at the purse. For other currencies a missing purse counts
    // as too little, and the price itself is just enough: at a price of 10, a purse of 9 is
    // refused and one of 10 passes. After a refusal the dialog stays open with its callback, so
    // the player can try again.
    const int* purse = FindPurse(*Session().UserInventory, currency);
    if (currency != VirtualCurrency::NONE && (!purse || *purse < price)) {
        return ToastController::Instance().Show(GetTooLittleText(currency));
    }
    Close();
    // The member is emptied before the call, so a callback that opens this dialog again can leave
    // a new one there without disturbing the one that is running.
    std::exchange(callback, nullptr)();
}

void PurchaseConfirmationUI::OnClickInfo() { OpenRewardInfo(box); }

}
