/*
 * Lists the known materials, lets one be selected and exchanges scraps for a chosen amount of it.
 * Every change of selection goes through UpdateUI, which rebuilds the rows and then sets the
 * slider's limits, and the slider's handler fills the labels. The button takes the amount from the
 * slider, passes through a rewarded advertisement and ends in a request to the server. The local
 * scraps are reduced only once that request has succeeded. selectedMaterialId is what ties these
 * steps together and must name a material in the catalogue.
 */
#include "src/features/collection/TransformScrapsUI.h"

#include <algorithm>

#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/session/platform/AdController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(TransformScrapsMaterialItem)
REGISTER_COMPONENT(TransformScrapsUI)

void TransformScrapsMaterialItem::Initialize(const TransformScrapsMaterialItemData& newData) {
    // Kept because a later click has nothing else to tell which material this row stands for.
    data = newData;
    tile->Show(data.material);
    selectedGo->SetActive(data.selected);
}

void TransformScrapsMaterialItem::OnClickSelect() {
    // The parent isn't checked, so a row has to sit somewhere below a TransformScrapsUI.
    object->GetInParents<TransformScrapsUI>()->Select(data.material.id);
}

void TransformScrapsUI::OnCreate() { materialPool.emplace(*materialContainer); }

void TransformScrapsUI::Open() {
    const std::vector<Material> known = GetKnownMaterials();
    // With nothing to choose from, the page doesn't open at all.
    if (known.empty()) return;
    // An earlier choice survives closing and reopening; the first material takes its place only
    // when that id isn't among the known ones.
    if (!FindBy(known, &Material::id, selectedMaterialId)) selectedMaterialId = known.front().id;
    BaseUI::Open();
    UpdateUI();
}

void TransformScrapsUI::Select(const std::string& materialId) {
    selectedMaterialId = materialId;
    UpdateUI();
}

// Bounded by the scraps and by the room for the material. Where one of them leaves nothing, it is told
// instead.
void TransformScrapsUI::ShowAmounts(const Material& material) {
    const UserInventory& inventory = *Session().UserInventory;
    const int room = Constants::MATERIAL_LIMITS[material.rarity] - inventory.materials.GetOr(material.id, 0);
    // With 250 scraps, a price of 100 and room for 5, this is min(2, 5) = 2. The outer max turns a
    // negative room, from holding more than the limit, into 0. The price must not be 0, as it
    // divides.
    const int largest = std::max(std::min(inventory.scraps / GetScraps(material, 1), room), 0);
    obstacleLabel->object->SetActive(largest == 0);
    // When both room and scraps are lacking, the limit is the reason given.
    obstacleLabel->SetText(
        Localization::Get(room < 1 ? "result_material_limit_reached" : "result_not_enough_scraps"));
    amountSlider->object->SetActive(largest > 0);
    amountSlider->SetValueWithoutNotify(0);
    amountSlider->SetRange(0, float(largest));
    // The value was set silently, so the labels and the button are brought up to date by hand.
    // This has to follow SetRange, because the handler reads the slider's maximum.
    OnChangeSlider(0);
}

void TransformScrapsUI::UpdateUI() {
    const auto showRate = [](Label& label, Rarity rarity) {
        // Only the rarity of this makeshift material is filled in, so the rate shown is right as
        // long as GetScraps looks at nothing else.
        label.SetText(Localization::Get("name_and_value", GetText(rarity), GetScraps({.rarity = rarity}, 1)));
    };
    showRate(*commonAmountLabel, Rarity::COMMON);
    showRate(*rareAmountLabel, Rarity::RARE);
    showRate(*epicAmountLabel, Rarity::EPIC);
    std::vector<TransformScrapsMaterialItemData> rows;
    for (const Material& material : GetKnownMaterials())
        rows.push_back({material.id == selectedMaterialId, material});
    materialPool->Set(rows);
    const Material& selected = *GetCatalogues().FindMaterial(selectedMaterialId);
    materialIcon->ShowSprite(selected.GetSprite());
    ShowAmounts(selected);
}

void TransformScrapsUI::OnChangeSlider(float value) {
    const Material& selected = *GetCatalogues().FindMaterial(selectedMaterialId);
    scrapsAmountLabel->SetText(
        std::to_string(GetScraps(selected, int(value))) + "/" +
        std::to_string(GetScraps(selected, int(amountSlider->Maximum()))));
    materialAmountLabel->SetText(std::to_string(int(value)));
    // Fractions are cut off as in the labels: at 0.9 the amount is still 0 and the button stays
    // off.
    transformButton->SetInteractable(int(value) > 0);
}

void TransformScrapsUI::OnClickTransform() {
    const int amount = int(amountSlider->Value());
    if (amount < 1) return;
    AdController::Instance().WatchFor(
        RewardedAdContext::BUY_MATERIAL_WITH_SCRAPS,
        [=, this, material = *GetCatalogues().FindMaterial(selectedMaterialId)] {
            Transform(material, amount);
        });
}

void TransformScrapsUI::Transform(const Material& material, int amount) {
    InventoryService::BuyMaterialWithScraps(
        material.id, amount,
        WhenAnswered(
            [=, this] { Transform(material, amount); },
            [=, this](std::shared_ptr<Reward> reward) {
                // Comes before the collection is redrawn below, so that it finds the reduced
                // number.
                Session().UserInventory->scraps -= GetScraps(material, amount);
                Close();
                RevealReward(reward);
                if (auto* collection = MenuTabs::FindOpen<CollectionPanelBase>()) collection->UpdateUI();
                AdController::Instance().ConfirmAdReward(RewardedAdContext::BUY_MATERIAL_WITH_SCRAPS);
                Analytics::LogEvent(
                    Analytics::EVENT_BUY_MATERIAL_WITH_SCRAPS,
                    {{"material_id", material.id}, {"amount", amount}});
            }));
}

}
