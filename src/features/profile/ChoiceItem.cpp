/*
 * Fills a card from its data and runs the callback in that data when the card is clicked. Each
 * part is switched both on and off, so a card that is filled again keeps nothing visible from
 * before.
 */
#include "src/features/profile/ChoiceItem.h"

namespace Brastel {

REGISTER_COMPONENT(ChoiceItem)

void ChoiceItem::Initialize(const ChoiceItemData& newData) {
    data = newData;
    pictureView->object->SetActive(!data.picture.empty());
    if (!data.picture.empty()) pictureView->Initialize(data.picture);
    noneGo->SetActive(data.picture.empty());
    nameLabel->object->SetActive(!data.name.empty());
    nameLabel->SetText(data.name);
    rarityFrame->Show(data.rarity);
    selectedGo->SetActive(data.isSelected);
    newGo->SetActive(data.isNew);
    lockedGo->SetActive(!data.lockText.empty());
    lockedLabel->SetText(data.lockText);
}

void ChoiceItem::OnClickSelect() {
    // It may fill this row anew.
    const auto select = data.select;
    // A lock text alone makes a card locked: the click is then ignored, even with a callback set.
    if (data.lockText.empty() && select) select();
}

}
