// One thing that a trail is crafted from. A tap tells what it is.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/rewards/RarityFrame.h"
#include "src/client/ui/rewards/RewardPicture.h"
#include "src/shared/records/economy/Crafting.h"

namespace Brastel {

// Initialize sets all four widgets, so nothing of an earlier material stays when an item is filled
// again.
class TrailInfoMaterialItem final : public Component, public IPoolItem<BlueprintMaterial> {
public:
    void Initialize(const BlueprintMaterial& data) override;
    void OnClickInfo();

private:
    DESCRIBED_PRIVATELY(TrailInfoMaterialItem)

    Ref<RewardPicture> icon;
    Ref<Label> infoLabel, amountLabel;
    Ref<RarityFrame> rarityFrame;

    // The material shown now. OnClickInfo takes the tooltip's text from it, so Initialize has to
    // come first.
    BlueprintMaterial blueprintMaterial;
};
DESCRIBE(TrailInfoMaterialItem, icon, infoLabel, amountLabel, rarityFrame, OnClickInfo)

}
