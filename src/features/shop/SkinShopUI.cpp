/*
 * Runs two skin shops with the same code; a SkinShop record holds what differs, such as currency,
 * prices and server call. Each item finds its record through the dialog it sits in. A purchase
 * goes from the item through the confirmation to Buy, whose successful answer pays, reveals the
 * skin and redraws. Drawing a shop also marks its skins as seen.
 */
#include "src/features/shop/SkinShopUI.h"

#include "src/client/backend/calls/ShopService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/Purchase.h"
#include "src/client/session/economy/PurchaseConfirmationUI.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(SkinShopItem)
REGISTER_COMPONENT(StarShopUI)
REGISTER_COMPONENT(PlatinumShopUI)

using BuyCall = decltype(ShopService::BuyStarSkin);

// How the two differ.
struct SkinShop {
    // A pointer to a member: it picks which flag of a skin this shop reads, just as seenSkins
    // picks a list in LocalData.
    bool Skin::* isSold;
    VirtualCurrency currency;
    const Constants::ByRarity<int>& prices;
    std::vector<std::string> LocalData::* seenSkins;
    const char* alertPrefix;
    const BuyCall& buy;
    const char* analyticsEvent;
};

namespace {

const SkinShop STAR_SHOP{
    &Skin::starShopEnabled,        VirtualCurrency::STARS, Constants::SHOP_SKIN_STAR_PRICES,
    &LocalData::seenStarSkins,     "starSkins_",           ShopService::BuyStarSkin,
    Analytics::EVENT_BUY_STAR_SKIN};
const SkinShop PLATINUM_SHOP{
    &Skin::platinumShopEnabled,
    VirtualCurrency::PLATINUM_TROPHIES,
    Constants::SHOP_SKIN_PLATINUM_PRICES,
    &LocalData::seenPlatinumSkins,
    "platinumSkins_",
    ShopService::BuyPlatinumSkin,
    Analytics::EVENT_BUY_PLATINUM_SKIN};

bool IsOwned(const Skin& skin) { return Contains(Session().UserInventory->skins, skin.id); }

void Buy(const SkinShop& shop, const Skin& skin) {
    // The skin is copied for the later answer, while the shop stays a reference: STAR_SHOP and
    // PLATINUM_SHOP live as long as the program. The first callback simply calls Buy again.
    shop.buy(
        skin.id, WhenAnswered(
                     [=, &shop] { Buy(shop, skin); },
                     [=, &shop](std::shared_ptr<Reward> reward) {
                         Spend(shop.prices[skin.rarity], shop.currency);
                         RevealReward(reward);
                         RefreshShop();
                         // Whichever shop is open by now gets redrawn, for its balance and its
                         // owned marks; it may have been closed before the answer came.
                         if (auto* stars = Dialogs::FindOpen<StarShopUI>()) stars->UpdateUI();
                         if (auto* platinum = Dialogs::FindOpen<PlatinumShopUI>()) platinum->UpdateUI();
                         Analytics::LogEvent(shop.analyticsEvent, {{"cosmetic_id", skin.id}});
                     }));
}

}

std::string GetOwnedText(int count, VirtualCurrency currency) {
    return Localization::Get(
        "you_have_x", TaggedText{"<color=#00FF66>" + GetPriceText(count, currency) + "</color>"});
}

// --- Skins

void SkinShopItem::Initialize(const Skin& data) {
    skin = data;
    // The item must sit inside a SkinShopUI, as the result is used without a test.
    const SkinShop& shop = object->GetInParents<SkinShopUI>()->Shop();
    tile->Show(
        {.type = ClaimableRewardType::SKIN, .subType = skin.id, .amount = 1}, shop.prices[skin.rarity],
        shop.currency);
    if (IsOwned(skin)) tile->ShowDone(Localization::Get("owned"));
    tile->ShowNew(BadgeController::Instance().GetAlert(shop.alertPrefix + skin.id) > 0);
}

void SkinShopItem::OnClickBuy() {
    if (IsOwned(skin)) return ShowToast("item_already_owned");
    const SkinShop& shop = object->GetInParents<SkinShopUI>()->Shop();
    Dialogs::Get<PurchaseConfirmationUI>().ConfirmSkinPurchase(
        skin.id, shop.prices[skin.rarity], shop.currency, [&shop, skin = skin] { Buy(shop, skin); });
}

// --- The shops

StarShopUI::StarShopUI() : SkinShopUI(STAR_SHOP) {}
PlatinumShopUI::PlatinumShopUI() : SkinShopUI(PLATINUM_SHOP) {}

void SkinShopUI::OnCreate() { skinPool.emplace(*skinContainer); }

void SkinShopUI::Open() {
    BaseUI::Open();
    UpdateUI();
}

void SkinShopUI::UpdateUI() {
    remainingLabel->SetText(GetOwnedText(*FindPurse(*Session().UserInventory, shop.currency), shop.currency));
    std::vector<Skin> skins;
    for (const Skin& skin : GetCatalogues().skins) {
        // Reads as skin.*(shop.isSold), the flag chosen by the shop. Skins that need another
        // version of the app are left out.
        if (skin.*shop.isSold && VersionUtils::IsRequiredVersion(skin.requiredAppVersion))
            skins.push_back(skin);
    }
    skinPool->Set(skins);

    // Cleared only after the pool is filled, because the items read these alerts for their new
    // marks.
    BadgeController::Instance().ClearAlerts(shop.alertPrefix);
    std::vector<std::string>& seen = LocalData::Instance().*shop.seenSkins;
    // The list only grows here, so comparing sizes tells whether to save: from 5 to 7 writes the
    // file, a second opening with the same skins doesn't.
    const size_t count = seen.size();
    for (const Skin& skin : skins) {
        if (!Contains(seen, skin.id)) seen.push_back(skin.id);
    }
    if (seen.size() > count) LocalData::Save();
}

}
