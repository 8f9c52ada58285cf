// Asks before anything is paid: what it is, large, and its price on the button. Who can't pay is told so, and
// nothing happens.
//
//     Dialogs::Get<PurchaseConfirmationUI>().ConfirmBoxPurchase(ClaimableRewardType::BOX, 10,
//                                                               VirtualCurrency::DIAMONDS, [=] { Buy(); });
#pragma once

#include <functional>
#include <optional>

#include "src/client/session/economy/ItemUI.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/rewards/OfferRewardItem.h"
#include "src/shared/records/economy/Shop.h"

namespace Brastel {

struct ScienceUpgrade;

class PurchaseConfirmationUI final : public ItemUI {
public:
    static constexpr std::string_view VIEW = "views/purchase_confirmation";
    using Callback = std::function<void()>;

    // Any reward. The material is the one that was picked where the reward leaves the choice.
    void ConfirmRewardPurchase(
        const ClaimableReward& reward, const std::string& chosenMaterialId, int price,
        VirtualCurrency currency, Callback callback);
    // Several things for one price: the first one large, the others small.
    void ConfirmPackPurchase(
        const std::string& name, const std::vector<ClaimableReward>& rewards, int price,
        VirtualCurrency currency, Callback callback);
    void ConfirmBoxPurchase(ClaimableRewardType type, int price, VirtualCurrency currency, Callback callback);
    void ConfirmSkinPurchase(
        const std::string& skinId, int price, VirtualCurrency currency, Callback callback);
    // The sprite is one of the shop's piles of coins.
    void ConfirmCoinsPurchase(
        const std::string& spriteName, int amount, int price, VirtualCurrency currency, Callback callback);
    void ConfirmTokenDoublersPurchase(int amount, int price, VirtualCurrency currency, Callback callback);
    void ConfirmScienceUpgradePurchase(const ScienceUpgrade& upgrade, Callback callback);

    void OnClickConfirm();
    void OnClickInfo();

private:
    DESCRIBED_PRIVATELY(PurchaseConfirmationUI)
    using ItemUI::Open;
    void Open(int price, VirtualCurrency currency, Callback callback);
    void ShowReward(const ClaimableReward& reward);
    void ShowAmount(int amount);

    Ref<Label> amountLabel;
    Ref<Object> infoButton, otherRewardContainer;
    Ref<Label> confirmButtonLabel;

    std::optional<ItemPool<OfferRewardItem, ClaimableReward>> otherRewards;
    ClaimableReward box;  // that the info is about
    int price = 0;
    VirtualCurrency currency{};
    Callback callback;
};
DESCRIBE_DERIVED(
    PurchaseConfirmationUI, ItemUI, amountLabel, infoButton, otherRewardContainer, confirmButtonLabel,
    OnClickConfirm, OnClickInfo)

}
