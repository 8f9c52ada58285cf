/*
 * Lists the lab's upgrades by price and buys them for science points. A tap leads through
 * OnClickBuy, a confirmation, Buy and DoBuy. When the service answers, the item changes the
 * session's inventory itself and then has the LabUI above it draw everything from there. The pool
 * may give an item another record whenever it is filled, so the answer works on a copy of the
 * upgrade that was bought.
 */
#include "src/features/collection/LabUI.h"

#include <algorithm>

#include "src/client/audio/Audio.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/Purchase.h"
#include "src/client/session/economy/PurchaseConfirmationUI.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(ScienceUpgradeItem)
REGISTER_COMPONENT(LabUI)

namespace {

using enum ScienceUpgradeType;

bool IsOwned(ScienceUpgradeType type) { return Contains(Session().UserInventory->scienceUpgrades, type); }

// Where the player finds what the upgrade has opened; empty for skins, which say so themselves.
std::string GetAlertKey(ScienceUpgradeType type) {
    switch (type) {
        case PROFILE_BACKGROUND:
            return "profileBackgrounds_general";
        case ADVANCED_SHOWCASE:
        case SECONDARY_TRAIL:
            return "profileShowcases_general";
        case SCRAPS:
            return "scraps";
        default:
            return "";
    }
}

}

// --- An upgrade

void ScienceUpgradeItem::Initialize(const ScienceUpgrade& data) {
    scienceUpgrade = data;
    nameLabel->SetText(data.GetName());
    descriptionLabel->SetText(data.GetDescription());
    paidDescriptionLabel->object->SetActive(data.HasPaidDescription());
    // The label is hidden rather than emptied for upgrades without such a text, so its old text
    // may stay in it unseen.
    if (data.HasPaidDescription()) paidDescriptionLabel->SetText(data.GetPaidDescription());
    icon->ShowSprite(data.GetSprite());
    const bool isOwned = IsOwned(data.type);
    ownedGo->SetActive(isOwned);
    priceBox->object->SetActive(!isOwned);
    // Changes only the look of the price; the item can still be tapped with too few points.
    const bool canPay = Session().UserInventory->sciencePoints >= data.price;
    priceBox->SetStyle(canPay ? "button" : "quiet button");
    priceLabel->SetText(GetPriceText(data.price, VirtualCurrency::SCIENCE_POINTS));
}

void ScienceUpgradeItem::OnClickBuy() {
    // Asked again at the tap, although the price is hidden for what is owned, because the item
    // itself still takes taps.
    if (IsOwned(scienceUpgrade.type)) return ShowToast("science_upgrade_already_unlocked");
    auto& confirmation = Dialogs::Get<PurchaseConfirmationUI>();
    // The confirmation may outlast this item, so the callback holds a reference that it tests and
    // not the bare pointer.
    const auto buy = [self = Ref(this)] {
        if (self) self->Buy();
    };
    const std::string skin = scienceUpgrade.GetSkin();
    // Only upgrades that bring a skin name one; they get the confirmation made for skins, and the
    // others the general one.
    if (skin.empty()) return confirmation.ConfirmScienceUpgradePurchase(scienceUpgrade, buy);
    confirmation.ConfirmSkinPurchase(skin, scienceUpgrade.price, VirtualCurrency::SCIENCE_POINTS, buy);
}

void ScienceUpgradeItem::Buy() {
    // The skins have to be bought in order: SKIN_2 needs SKIN_1, and SKIN_3 needs SKIN_2. Other
    // upgrades pass. This is tested only after the player has confirmed.
    const bool misses = (scienceUpgrade.type == SKIN_2 && !IsOwned(SKIN_1)) ||
                        (scienceUpgrade.type == SKIN_3 && !IsOwned(SKIN_2));
    if (misses) return ShowToast("previous_skin_required");
    DoBuy();
}

// Apart from Buy so that a repeated call goes straight to the service, without testing the order
// of skins again.
void ScienceUpgradeItem::DoBuy() {
    InventoryService::BuyScienceUpgrade(
        scienceUpgrade.type, WhenAnswered(
                                 [this] { DoBuy(); },
                                 [this, bought = scienceUpgrade](std::shared_ptr<Reward> reward) {
                                     DataController& data = Session();
                                     Spend(bought.price, VirtualCurrency::SCIENCE_POINTS);
                                     data.UserInventory->scienceUpgrades.push_back(bought.type);
                                     // Not every upgrade brings a reward, so the pointer can be
                                     // null here and below.
                                     if (reward) data.UserInventory->AddReward(*reward, data);
                                     // After points, upgrades and reward are entered, as the list,
                                     // the flask and the prices are all drawn from them.
                                     object->GetInParents<LabUI>()->UpdateUI();
                                     const std::string alert = GetAlertKey(bought.type);
                                     if (!alert.empty()) data.SetAlert(alert, 1, true);
                                     Celebrate();
                                     if (reward) Run(RevealLater(*reward));
                                     Analytics::LogEvent(
                                         Analytics::EVENT_BUY_SCIENCE_UPGRADE, {{"type", bought.type}});
                                 }));
}

void ScienceUpgradeItem::Celebrate() {
    scienceUpgradeParticles->Play();
    Audio::PlaySound(scienceUpgradeAudioPreset);
}

// It is the player's already, also when this is cut short.
Routine ScienceUpgradeItem::RevealLater(Reward reward) {
    // The reward was taken by value because the caller's pointer may be gone when the routine goes
    // on after this pause.
    co_await Seconds(1);
    RevealReward(reward);
}

// --- The lab

void LabUI::OnCreate() { scienceUpgradePool.emplace(*scienceUpgradeContainer); }

void LabUI::Open() {
    LabUIBase::Open();
    UpdateUI();
}

void LabUI::UpdateUI() {
    const DataController& data = Session();
    scienceLevelBar->SetValue(data.User->scienceLevel, data.User->scienceXp);
    const int points = data.UserInventory->sciencePoints;
    sciencePointLabel->SetText(
        std::to_string(points) + "<color=#B194FF><size=65%>/" +
        std::to_string(Constants::SCIENCE_POINTS_CAP) + "</size></color>");
    // The height read in the next line has to be the laid-out one, or the liquid would be measured
    // against an old size.
    flask->UpdateLayout();
    // Half of the cap fills half of the flask. The division is done in floats, as whole numbers
    // would give 0 for anything below the cap.
    liquid->SetLength(Axis::Y, flask->Size().y * float(points) / float(Constants::SCIENCE_POINTS_CAP));
    // A copy, since sorting must not change the order in the shared catalogue.
    std::vector<ScienceUpgrade> upgrades = GetCatalogues().scienceUpgrades;
    // Stable, so equal prices keep the catalogue's order: 30, 10, 30 becomes 10, then the first
    // 30, then the second.
    std::ranges::stable_sort(upgrades, {}, &ScienceUpgrade::price);
    scienceUpgradePool->Set(upgrades);
}

}
