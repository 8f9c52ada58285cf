// A thing that the player can choose to wear or show, as a card: icons, backgrounds, skins, trails.
#pragma once

#include <functional>

#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/ui/ItemPool.h"
#include "src/client/ui/images/ImageLoader.h"
#include "src/shared/records/Rarity.h"

namespace Brastel {

struct CosmeticItemData {
    std::string picture;  // its address; empty for the choice of none
    std::string name;
    Rarity rarity{};
    bool isSelected = false, isNew = false;
    std::string lockText;  // says how to unlock it; it can't be chosen before
    std::function<void()> select;
};

class CosmeticItem final : public Component, public IPoolItem<CosmeticItemData> {
public:
    void Initialize(const CosmeticItemData& data) override;
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(CosmeticItem)

    Ref<ImageLoader> pictureView;
    Ref<Label> nameLabel, lockedLabel;
    Ref<StyledBox> rarityFrame;
    Ref<Object> noneGo, selectedGo, newGo, lockedGo;

    CosmeticItemData data;
};
DESCRIBE(CosmeticItem, pictureView, nameLabel, lockedLabel, rarityFrame, noneGo, selectedGo, newGo, lockedGo,
         OnClickSelect)

using CosmeticItemPool = ItemPool<CosmeticItem, CosmeticItemData>;

}
