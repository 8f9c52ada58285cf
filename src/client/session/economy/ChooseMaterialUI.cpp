/*
 * Lets the player pick one of the materials they know and hands its id to whoever opened the
 * dialog. Open fills the rows, a row passes its click up to the dialog it lies in, and Select
 * closes that and calls back.
 */
#include "src/client/session/economy/ChooseMaterialUI.h"

#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ChooseMaterialItem)
REGISTER_COMPONENT(ChooseMaterialUI)

void ChooseMaterialItem::Initialize(const Material& data) {
    material = data;
    tile->Show(material);
}

void ChooseMaterialItem::OnClickSelect() { object->GetInParents<ChooseMaterialUI>()->Select(material.id); }

void ChooseMaterialUI::OnCreate() { materialPool.emplace(*materialContainer); }

void ChooseMaterialUI::Open(int amount, std::function<void(const std::string& materialId)> newCallback) {
    BaseUI::Open();
    callback = std::move(newCallback);
    const auto show = [=](Label& label, Rarity rarity) {
        label.SetText(Localization::Get("name_and_value", GetText(rarity), GetChosenAmount(amount, rarity)));
    };
    show(*commonAmountLabel, Rarity::COMMON);
    show(*rareAmountLabel, Rarity::RARE);
    show(*epicAmountLabel, Rarity::EPIC);
    const std::vector<Material> known = GetKnownMaterials();
    materialPool->Set(known);
    // The list is empty for a player without any entry in the inventory; a note then stands in for
    // the rows.
    noMaterialsGo->SetActive(known.empty());
}

void ChooseMaterialUI::Select(const std::string& materialId) {
    // Closed before the callback runs, so that whatever the callback opens comes after this
    // dialog.
    Close();
    callback(materialId);
}

}
