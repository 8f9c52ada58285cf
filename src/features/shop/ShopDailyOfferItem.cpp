/*
 * Sells one daily offer, from the tap on its tile to the reward on screen. A tap on an unclaimed
 * offer leads through an ad or a confirmation dialog, depending on the price, and both end in the
 * same Buy. Buy looks the offer up again, asks the server, and books the price and the claim
 * locally once that has succeeded. In between, the offer travels as its place and refresh date,
 * because the inventory can change during the wait.
 */
#include "src/features/shop/ShopDailyOfferItem.h"

#include "src/client/backend/calls/ShopService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/Purchase.h"
#include "src/client/session/economy/PurchaseConfirmationUI.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/session/platform/AdController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/economy/RewardedAdContext.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ShopDailyOfferItem)

namespace {

// The pointer leads into the inventory itself, so look it up again after a wait instead of keeping
// it. Null means that the listed offer is gone.
ShopDailyOffer* FindDailyOffer(const ListedOffer& listed) {
    UserInventory& inventory = *Session().UserInventory;
    return listed.Find(inventory.dailyOffers, inventory.nextDailyOfferRefreshDate);
}

// `bought` hears of a success once the reward is being shown.
void Buy(const ListedOffer& listed, std::function<void()> bought) {
    if (!FindDailyOffer(listed)) {
        RefreshShop();
        return ToastController::Instance().Show(GetText(ShopServiceResult::OFFER_INACTIVE));
    }
    // A copy, since the answer comes later and still needs the price and the reward type then.
    const ShopDailyOffer offer = *FindDailyOffer(listed);
    ShopService::BuyDailyOffer(
        listed.Index(), listed.RefreshDate(),
        WhenAnswered(
            [=] { Buy(listed, bought); },
            [=](std::shared_ptr<Reward> reward) {
                Spend(offer.price, offer.GetCurrency());
                // The list may have been renewed during the call. Then there is nothing to mark,
                // but the reward is still shown.
                if (ShopDailyOffer* own = FindDailyOffer(listed)) own->claimed = true;
                RevealReward(reward);
                RefreshShop();
                // Gifts are the offers that came by way of an ad, see OnClickBuy.
                if (offer.price < 1) AdController::Instance().ConfirmAdReward(RewardedAdContext::DAILY_OFFER);
                Analytics::LogEvent(
                    Analytics::EVENT_BUY_DAILY_OFFER,
                    {{"claimable_reward_type", offer.reward.type}, {"sub_type", offer.reward.subType}});
                if (bought) bought();
            }));
}

}

void ShopDailyOfferItem::Initialize(const IndexedDailyOffer& data) {
    entry = data;
    const ShopDailyOffer& offer = entry.second;
    tile->Show(offer.reward, offer.price, offer.GetCurrency());
    if (offer.price < 1) tile->ShowGift();
    if (offer.claimed) tile->ShowDone(Localization::Get("claimed"));
}

void ShopDailyOfferItem::OnClickBuy() {
    const auto& [index, offer] = entry;
    if (offer.claimed) return ShowToast("offer_already_claimed");
    // The date is read at the tap: after a refresh, place 2 alone would name another offer.
    const ListedOffer listed(index, Session().UserInventory->nextDailyOfferRefreshDate);
    const auto buy = [listed, self = Ref(this)] {
        Buy(listed, [self] {
            if (self && Dialogs::Exists(EnableNotificationsUIBase::VIEW) &&
                Dialogs::Get<EnableNotificationsUIBase>().ShouldShowAfterClaimDailyOffer())
                self->Run(self->AskForNotifications());
        });
    };
    // A price of 0 goes to the ad, a price of 30 to the dialog.
    if (offer.price < 1) return AdController::Instance().WatchFor(RewardedAdContext::DAILY_OFFER, buy);
    Dialogs::Get<PurchaseConfirmationUI>().ConfirmRewardPurchase(
        offer.reward, "", offer.price, offer.GetCurrency(), buy);
}

Routine ShopDailyOfferItem::AskForNotifications() {
    // Relies on Buy calling back after RevealReward. Any earlier, no reward dialog might be open
    // yet and the wait would end at once.
    Until seen([] { return !Dialogs::FindOpen<RewardUIBase>(); });
    co_await std::move(seen);
    Dialogs::Get<EnableNotificationsUIBase>().Open();
}

}
