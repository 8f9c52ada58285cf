// The tag that says how rare a skin, a trail or a material is, or who has designed a skin.
#pragma once

#include <string>

#include "engine/widgets/Label.h"
#include "src/shared/records/economy/Rarity.h"

namespace Brastel {

class RarityBadge final : public Component {
public:
    void Initialize(Rarity rarity) { Show(rarity, GetText(rarity)); }
    void InitializeTrail(Rarity rarity) { Show(rarity, GetTrailText(rarity)); }
    void InitializeMaterial(Rarity rarity) { Show(rarity, GetMaterialText(rarity)); }
    // The author is empty for the game's own skins.
    void InitializeSkin(Rarity rarity, bool unique, const std::string& authorDisplayName);

private:
    DESCRIBED_PRIVATELY(RarityBadge)
    void Show(Rarity rarity, const std::string& text);

    Ref<Label> label, noColorLabel, authorDisplayNameLabel;
};
DESCRIBE(RarityBadge, label, noColorLabel, authorDisplayNameLabel)

}
