// The shop: special offers, what is new today and for some days, and what it always sells.
#pragma once

#include <optional>

#include "engine/controls/ScrollView.h"
#include "engine/controls/TextField.h"
#include "src/client/session/MenuTabs.h"
#include "src/features/shop/OfferGroupUI.h"
#include "src/features/shop/ShopDailyOfferItem.h"
#include "src/features/shop/ShopFixedItem.h"
#include "src/features/shop/ShopSkinItem.h"

namespace Brastel {

// Keeps references to the parts of the page, pools that fill its lists, and the little state that
// the timers need. What it shows is read from the session at each redraw, so a change there
// appears once UpdateUI has run.
class ShopPanel final : public ShopPanelBase {
public:
    void Open() override;
    void UpdateUI() override;
    // Returns before the page has moved: ScrollTo waits for the next frame.
    void ScrollToCoins() override { Run(ScrollTo(coinsScrollAnchor)); }
    void ScrollToDiamonds() override { Run(ScrollTo(diamondsScrollAnchor)); }

    void OnClickStarShop();
    void OnClickPlatinumShop();
    void OnClickClaimPromoCode();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ShopPanel)
    Routine ScrollTo(Ref<Object> anchor);
    // Loops as long as the session is initialized. UpdateUI makes sure that one runs at a time.
    Routine UpdateTimers();
    void ShowSpecialOffers();
    void ShowSkinOffers();
    void ShowSkinShops();
    // Clears the shop's alerts and stores the ids of the special offers locally.
    void MarkAsSeen();
    void ClaimPromoCode(const std::string& code);

    // The references from here to promoCodeInputField are named again in DESCRIBE_DERIVED below,
    // so a renamed one must change there too.
    Ref<ScrollView> scrollRect;
    Ref<Object> coinsScrollAnchor, diamondsScrollAnchor;
    Ref<Object> offerContainer, offerGroupContainer, dailyOfferContainer;
    Ref<Label> dailyOfferRefreshLabel, skinOfferRefreshLabel;
    Ref<Object> skinOfferGo, skinContainer, otherSkinContainer;  // skins first, then what else can be worn
    Ref<ShopTokenDoublerItem> shopTokenDoublerItem;
    Ref<Object> starShopButton, platinumShopButton;
    Ref<Label> starRemainingLabel, platinumRemainingLabel;
    Ref<Object> promoCodeGo;
    Ref<TextField> promoCodeInputField;

    // Optional because a pool needs its container, which OnCreate passes in.
    std::optional<ItemPool<ShopSpecialOfferItem, Offer>> offerPool;
    std::optional<ItemPool<ShopOfferGroupItem, std::vector<Offer>>> offerGroupPool;
    std::optional<ItemPool<ShopDailyOfferItem, IndexedDailyOffer>> dailyOfferPool;
    // Both show the same kind of item. The reward type decides which pool an offer goes to.
    std::optional<ItemPool<ShopSkinItem, IndexedSkinOffer>> skinPool, otherSkinPool;
    // Kept so that UpdateUI can stop the old routine before it starts another.
    RoutineHandle timers;
    size_t specialOfferCount = 0;  // with groups, as they are shown
};
DESCRIBE_DERIVED(
    ShopPanel, Panel, scrollRect, coinsScrollAnchor, diamondsScrollAnchor, offerContainer,
    offerGroupContainer, dailyOfferContainer, dailyOfferRefreshLabel, skinOfferRefreshLabel, skinOfferGo,
    skinContainer, otherSkinContainer, shopTokenDoublerItem, starShopButton, platinumShopButton,
    starRemainingLabel, platinumRemainingLabel, promoCodeGo, promoCodeInputField, OnClickStarShop,
    OnClickPlatinumShop, OnClickClaimPromoCode)

}
