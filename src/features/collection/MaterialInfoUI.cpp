#include "src/features/collection/MaterialInfoUI.h"

#include <algorithm>

#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(MaterialInfoUI)

void MaterialInfoUI::Open(const Material& newMaterial) {
    BaseUI::Open();
    material = newMaterial;
    ShowPicture(material.GetName()).ShowSprite(material.GetSprite());
    ShowBadge().InitializeMaterial(material.rarity);
    categoryLabel->SetText(GetText(material.category));
    const bool canScrap =
        Contains(DataController::Instance().UserInventory->scienceUpgrades, ScienceUpgradeType::SCRAPS);
    lockedGo->SetActive(!canScrap);
    scrapGo->SetActive(canScrap);
    scrapButton->object->SetActive(canScrap);
    scrapSlider->SetValueWithoutNotify(0);
    scrapSlider->SetRange(0, float(FindLargestAmount()));
    OnChangeScrapSlider(0);
}

// Bounded by what there is, by the room for scraps, and by the daily limit. All in single precision, as the
// servers count.
int MaterialInfoUI::FindLargestAmount() const {
    const UserInventory& inventory = *DataController::Instance().UserInventory;
    const float rate = Constants::MATERIAL_DROP_RATES[material.rarity];
    const int byCap = int(rate * float(Constants::SCRAPS_CAP - inventory.scraps));
    const int byLimit = int(rate * float(Constants::SCRAP_LIMIT - inventory.scrapLimitCurrentAmount));
    return std::max(std::min({inventory.materials.GetOr(material.id, 0), byCap, byLimit}), 0);
}

void MaterialInfoUI::OnChangeScrapSlider(float value) {
    materialAmountLabel->SetText(std::to_string(int(value)) + "/" +
                                 std::to_string(int(scrapSlider->Maximum())));
    scrapsAmountLabel->SetText(std::to_string(GetScraps(material, int(value))));
    scrapButton->SetInteractable(int(value) > 0);
}

void MaterialInfoUI::OnClickScrap() {
    const int amount = int(scrapSlider->Value());
    if (amount == 0) return;
    Ask("scrap_material_confirm", [=, this] { Scrap(amount); });
}

void MaterialInfoUI::Scrap(int amount) {
    InventoryService::ScrapMaterial(
        material.id, amount,
        WhenAnswered([=, this] { Scrap(amount); },
                     [=, this, scrapped = material] {
                         ScrapMaterial(scrapped, amount, *DataController::Instance().UserInventory);
                         Close();
                         if (auto* collection = MenuTabs::FindOpen<CollectionPanelBase>())
                             collection->UpdateUI();
                         Analytics::LogEvent(Analytics::EVENT_SCRAP_MATERIAL,
                                             {{"material_id", scrapped.id}, {"amount", amount}});
                     }));
}

}
