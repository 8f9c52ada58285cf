/*
 * Fills a card from a copy of its data and runs the callback in that data on a click, unless a
 * lock text is set.
 */
#include "src/features/profile/CosmeticItem.h"

namespace Brastel {

REGISTER_COMPONENT(CosmeticItem)

void CosmeticItem::Initialize(const CosmeticItemData& newData) {
    data = newData;
    pictureView->object->SetActive(!data.picture.empty());
    if (!data.picture.empty()) pictureView->Initialize(data.picture);
    noneGo->SetActive(data.picture.empty());
    nameLabel->object->SetActive(!data.name.empty());
    nameLabel->SetText(data.name);
    // Common things get no frame. The colour is set in either case, so the frame is right whenever
    // it is shown.
    rarityFrame->object->SetActive(data.rarity != Rarity::COMMON);
    rarityFrame->SetColor(GetColor(data.rarity));
    selectedGo->SetActive(data.isSelected);
    newGo->SetActive(data.isNew);
    lockedGo->SetActive(!data.lockText.empty());
    lockedLabel->SetText(data.lockText);
}

void CosmeticItem::OnClickSelect() {
    if (data.lockText.empty() && data.select) data.select();
}

}
