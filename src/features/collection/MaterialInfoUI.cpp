/*
 * Shows one material and turns a chosen number of it into scraps. ShowScrapping works out how many
 * may go and sets the slider's range by that. The slider's value goes through a confirmation to
 * Scrap, which changes the inventory only once the service has answered, then closes the dialog
 * and refreshes the collection if it is open. The scrap limit is brought up to date by server time
 * before it is used.
 */
#include "src/features/collection/MaterialInfoUI.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(MaterialInfoUI)

void MaterialInfoUI::Open(const Material& newMaterial) {
    BaseUI::Open();
    material = newMaterial;
    ShowPicture(material.GetName()).ShowSprite(material.GetSprite());
    ShowBadge().InitializeMaterial(material.rarity);
    categoryLabel->SetText(GetText(material.category));
    ShowScrapping();
}

// Bounded by what there is, by the room for scraps, and by the daily limit. Where one of them leaves nothing,
// it is told instead.
void MaterialInfoUI::ShowScrapping() {
    UserInventory& inventory = *Session().UserInventory;
    inventory.UpdateScrapLimit(ServerTime::Now());
    const int owned = inventory.materials.GetOr(material.id, 0),
              byCap = CountFor(Constants::SCRAPS_CAP - inventory.scraps),
              byLimit = CountFor(Constants::SCRAP_LIMIT - inventory.scrapLimitCurrentAmount);
    // The first reason that applies is the one told, so a player without the upgrade hears of the
    // lab even when there is none of the material.
    const char* obstacle = !Contains(inventory.scienceUpgrades, ScienceUpgradeType::SCRAPS)
                               ? "unlock_scraps_in_lab"
                           : owned < 1   ? "not_enough_materials"
                           : byCap < 1   ? "result_scraps_cap_reached"
                           : byLimit < 1 ? "result_scrap_limit_reached"
                                         : nullptr;
    lockedGo->SetActive(obstacle);
    if (obstacle) lockedLabel->SetText(Localization::Get(obstacle));
    scrapGo->SetActive(!obstacle);
    scrapButton->object->SetActive(!obstacle);
    scrapSlider->SetValueWithoutNotify(0);
    // The tightest bound wins: with 12 owned, room for 7 and a limit of 9, the slider ends at 7.
    // The outer max keeps the range from turning negative.
    scrapSlider->SetRange(0, float(std::max(std::min({owned, byCap, byLimit}), 0)));
    // Called by hand because the value was set without a notification, and after SetRange because
    // the label shows the new maximum.
    OnChangeScrapSlider(0);
}

// How many of it become so many scraps. In single precision, as the servers count.
int MaterialInfoUI::CountFor(int scraps) const {
    // The cast cuts the fraction off: at a rate of 1.5, room for 5 scraps gives 7.5 and so 7 of
    // the material.
    return int(Constants::MATERIAL_DROP_RATES[material.rarity] * float(scraps));
}

void MaterialInfoUI::OnChangeScrapSlider(float value) {
    materialAmountLabel->SetText(
        std::to_string(int(value)) + "/" + std::to_string(int(scrapSlider->Maximum())));
    scrapsAmountLabel->SetText(std::to_string(GetScraps(material, int(value))));
    scrapButton->SetInteractable(int(value) > 0);
}

void MaterialInfoUI::OnClickScrap() {
    const int amount = int(scrapSlider->Value());
    // With nothing chosen there is nothing to confirm.
    if (amount == 0) return;
    // The amount is captured by value, so the number confirmed is the one sent, also when the call
    // is repeated.
    Ask("scrap_material_confirm", [=, this] { Scrap(amount); });
}

void MaterialInfoUI::Scrap(int amount) {
    InventoryService::ScrapMaterial(
        material.id, amount,
        WhenAnswered(
            [=, this] { Scrap(amount); },
            [=, this, scrapped = material] {
                UserInventory& inventory = *Session().UserInventory;
                inventory.UpdateScrapLimit(ServerTime::Now());  // it may have been renewed meanwhile
                ScrapMaterial(scrapped, amount, inventory);
                Close();
                // The collection may not be the open tab, in which case the pointer is null.
                if (auto* collection = MenuTabs::FindOpen<CollectionPanelBase>()) collection->UpdateUI();
                Analytics::LogEvent(
                    Analytics::EVENT_SCRAP_MATERIAL, {{"material_id", scrapped.id}, {"amount", amount}});
            }));
}

}
