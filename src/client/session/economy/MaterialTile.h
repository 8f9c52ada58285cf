// A material, how many of it the player has, and how many there is room for.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/rewards/RarityFrame.h"
#include "src/client/ui/rewards/RewardPicture.h"

namespace Brastel {

struct Material;

class MaterialTile final : public Component {
public:
    void Show(const Material& material);

private:
    DESCRIBED_PRIVATELY(MaterialTile)

    Ref<RewardPicture> icon;
    Ref<Label> amountLabel;
    Ref<RarityFrame> rarityFrame;
};
DESCRIBE(MaterialTile, icon, amountLabel, rarityFrame)

// All that the player has ever had, in the order of the catalogue.
std::vector<Material> GetKnownMaterials();

}
