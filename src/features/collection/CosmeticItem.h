// Something to wear: a skin, a glider or a hook.
#pragma once

#include <optional>

#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/rewards/RarityFrame.h"
#include "src/client/ui/rewards/RewardPicture.h"
#include "src/shared/texts/LocalizedTexts.h"

namespace Brastel {

// One shape for all three kinds, so that a single item class can show them; the type tells them
// apart.
struct Cosmetic {
    ClaimableRewardType type{};
    std::string id;
    LocalizedTexts names;
    // May be absent; the item hands it to the rarity frame as it is, without a default.
    std::optional<Rarity> rarity;
};

class CosmeticItem final : public Component, public IPoolItem<Cosmetic> {
public:
    void Initialize(const Cosmetic& data) override;
    // Redraws only the mark, by asking the panel again, so the rest of the tile needn't be filled
    // anew.
    void ShowSelection();  // after another one was chosen
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(CosmeticItem)

    Ref<RarityFrame> rarityFrame;
    Ref<RewardPicture> picture;
    Ref<Label> nameLabel;
    Ref<Object> selectedGo, newGo;

    Cosmetic cosmetic;
};
DESCRIBE(CosmeticItem, rarityFrame, picture, nameLabel, selectedGo, newGo, OnClickSelect)

}
