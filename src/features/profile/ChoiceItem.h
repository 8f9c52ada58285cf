// A thing that the player can choose to wear or show, as a card: icons, backgrounds, skins, trails.
#pragma once

#include <functional>

#include "engine/widgets/Label.h"
#include "src/client/ui/images/ImageLoader.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/rewards/RarityFrame.h"

namespace Brastel {

struct ChoiceItemData {
    std::string picture;  // its address; empty for the choice of none
    std::string name;
    std::optional<Rarity> rarity;
    bool isSelected = false, isNew = false;
    std::string lockText;  // says how to unlock it; it can't be chosen before
    std::function<void()> select;
};

class ChoiceItem final : public Component, public IPoolItem<ChoiceItemData> {
public:
    void Initialize(const ChoiceItemData& data) override;
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(ChoiceItem)

    Ref<ImageLoader> pictureView;
    Ref<Label> nameLabel, lockedLabel;
    Ref<RarityFrame> rarityFrame;
    Ref<Object> noneGo, selectedGo, newGo, lockedGo;

    ChoiceItemData data;
};
DESCRIBE(
    ChoiceItem, pictureView, nameLabel, lockedLabel, rarityFrame, noneGo, selectedGo, newGo, lockedGo,
    OnClickSelect)

using ChoiceItemPool = ItemPool<ChoiceItem, ChoiceItemData>;

}
