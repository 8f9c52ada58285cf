#include "src/client/session/economy/PurchaseConfirmationUI.h"

#include "src/client/session/DataController.h"
#include "src/client/session/economy/ChooseMaterialUI.h"
#include "src/client/session/economy/RewardInfo.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(PurchaseConfirmationUI)

namespace {

using enum ClaimableRewardType;

std::string GetTooLittleText(VirtualCurrency currency) {
    // Eggs are called so wherever the player reads of them.
    return Localization::Get(
        currency == VirtualCurrency::EASTER_EGGS ? "not_enough_eggs"
                                                 : "not_enough_" + LowerCaseName(currency));
}

// What its tile says with a picture, the dialog says in words.
std::string GetTitle(const ClaimableReward& reward) {
    switch (reward.type) {
        case COINS:
        case DIAMONDS:
        case TOKENS:
        case TOKEN_DOUBLERS:
        case PLATINUM_TROPHIES:
        case STARS:
            return Localization::Get(LowerCaseName(reward.type));
        case MATERIAL: {
            const Material* material = GetCatalogues().FindMaterial(reward.subType);
            return material ? material->GetName() : "";
        }
        default:
            return reward.GetText();
    }
}

bool IsCounted(ClaimableRewardType type) {
    return (type >= COINS && type <= PLATINUM_TROPHIES) || type == STARS || type == MATERIAL;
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
}

void PurchaseConfirmationUI::ShowAmount(int amount) {
    amountLabel->object->SetActive(true);
    amountLabel->SetText(std::to_string(amount));
}

void PurchaseConfirmationUI::ShowReward(const ClaimableReward& reward) {
    const Skin* skin = reward.type == SKIN ? GetCatalogues().FindSkin(reward.subType) : nullptr;
    if (skin) return ShowSkin(*skin);
    const Blueprint* trail =
        reward.type == BLUEPRINT ? GetCatalogues().FindBlueprint(reward.subType) : nullptr;
    if (trail) return ShowTrail(*trail);

    ShowPicture(GetTitle(reward)).Show(reward);
    if (IsCounted(reward.type)) ShowAmount(reward.amount);
    if (const std::optional<Rarity> rarity = reward.GetRarity()) {
        reward.type == MATERIAL ? ShowBadge().InitializeMaterial(*rarity)
                                : ShowBadge().InitializeTrail(*rarity);
    }
    infoButton->SetActive(IsBox(reward.type));
    if (IsBox(reward.type)) box = reward;
}

void PurchaseConfirmationUI::ConfirmRewardPurchase(
    const ClaimableReward& reward, const std::string& chosenMaterialId, int newPrice,
    VirtualCurrency newCurrency, Callback newCallback) {
    Open(newPrice, newCurrency, std::move(newCallback));
    const Material* chosen = GetCatalogues().FindMaterial(chosenMaterialId);
    if (reward.type != CHOOSABLE_MATERIAL || !chosen) return ShowReward(reward);
    ShowReward(
        {.type = MATERIAL, .subType = chosen->id, .amount = GetChosenAmount(reward.amount, chosen->rarity)});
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
    picture->ShowSprite(UiSprite("shop", spriteName));
}

void PurchaseConfirmationUI::ConfirmTokenDoublersPurchase(
    int amount, int newPrice, VirtualCurrency newCurrency, Callback newCallback) {
    ConfirmRewardPurchase(
        {.type = TOKEN_DOUBLERS, .amount = amount}, "", newPrice, newCurrency, std::move(newCallback));
}

void PurchaseConfirmationUI::ConfirmScienceUpgradePurchase(
    const ScienceUpgrade& upgrade, Callback newCallback) {
    Open(upgrade.price, VirtualCurrency::SCIENCE_POINTS, std::move(newCallback));
    ShowPicture(upgrade.GetName()).ShowSprite(upgrade.GetSprite());
    descriptionLabel->object->SetActive(true);
    descriptionLabel->SetText(upgrade.GetDescription());
}

// --- Buttons

void PurchaseConfirmationUI::OnClickConfirm() {
    const int* purse = FindPurse(*Session().UserInventory, currency);
    if (currency != VirtualCurrency::NONE && (!purse || *purse < price)) {
        return ToastController::Instance().Show(GetTooLittleText(currency));
    }
    Close();
    std::exchange(callback, nullptr)();
}

void PurchaseConfirmationUI::OnClickInfo() { OpenRewardInfo(box); }

}
