/*
 * Sells one cosmetic for diamonds. The tile and the tap both go by whether the player owns the
 * item, however it was obtained, and not by the offer's claimed mark. After the confirmation, Buy
 * checks that the offer is still listed, asks the server, and on success books the price, marks
 * the offer and reveals the reward.
 */
#include "src/features/shop/ShopSkinItem.h"

#include "src/client/backend/calls/ShopService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/Purchase.h"
#include "src/client/session/economy/PurchaseConfirmationUI.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ShopSkinItem)

namespace {

// Gives the inventory's own entry, so writing to it changes the session. Null if the offer is no
// longer listed.
ShopSkinOffer* FindSkinOffer(const ListedOffer& listed) {
    UserInventory& inventory = *Session().UserInventory;
    return listed.Find(inventory.skinOffers, inventory.nextSkinOfferRefreshDate);
}

void Buy(const ListedOffer& listed) {
    // The dialog may have stood open past a refresh, so this is checked before the request, and
    // again when Buy is repeated.
    if (!FindSkinOffer(listed)) {
        RefreshShop();
        return ToastController::Instance().Show(GetText(ShopServiceResult::OFFER_INACTIVE));
    }
    // Copied, as the entry may be gone when the answer arrives.
    const ShopSkinOffer offer = *FindSkinOffer(listed);
    ShopService::BuySkinOffer(
        listed.Index(), listed.RefreshDate(),
        WhenAnswered(
            [=] { Buy(listed); },
            [=](std::shared_ptr<Reward> reward) {
                Spend(offer.price, VirtualCurrency::DIAMONDS);
                // Searched for again: an entry from before the call may no longer exist.
                if (ShopSkinOffer* own = FindSkinOffer(listed)) own->claimed = true;
                RevealReward(reward);
                RefreshShop();
                Analytics::LogEvent(
                    Analytics::EVENT_BUY_SKIN_OFFER,
                    {{"claimable_reward_type", offer.reward.type}, {"cosmetic_id", offer.reward.subType}});
            }));
}

}

void ShopSkinItem::Initialize(const IndexedSkinOffer& data) {
    entry = data;
    const ShopSkinOffer& offer = entry.second;
    tile->Show(offer.reward, offer.price, VirtualCurrency::DIAMONDS);
    if (offer.reward.IsOwned(*Session().UserInventory)) tile->ShowDone(Localization::Get("owned"));
}

void ShopSkinItem::OnClickBuy() {
    const auto& [index, offer] = entry;
    const UserInventory& inventory = *Session().UserInventory;
    if (offer.reward.IsOwned(inventory)) return ShowToast("item_already_owned");
    // Place and date are fixed before the dialog opens, so the purchase names the offer that was
    // tapped.
    const ListedOffer listed(index, inventory.nextSkinOfferRefreshDate);
    Dialogs::Get<PurchaseConfirmationUI>().ConfirmRewardPurchase(
        offer.reward, "", offer.price, VirtualCurrency::DIAMONDS, [=] { Buy(listed); });
}

}
