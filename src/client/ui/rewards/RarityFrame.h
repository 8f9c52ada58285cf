// What lies under a thing in a list: plain under common ones, with a coloured edge, gems and more light the
// rarer the thing is.
#pragma once

#include <optional>

#include "engine/widgets/Image.h"
#include "engine/widgets/StyledBox.h"
#include "src/shared/records/economy/Rarity.h"

namespace Brastel {

class RarityFrame final : public Component {
public:
    void Show(std::optional<Rarity> rarity);  // null: plain, as COMMON
    // One that nobody can get any more lies flat.
    void SetFlat(bool value);

private:
    DESCRIBED_PRIVATELY(RarityFrame)
    void Refresh();

    std::string kind = "card";     // of its styles
    Ref<Image> light, rays, gems;  // may be null on small things

    Rarity rarity{};
    bool isFlat = false;
};
DESCRIBE(RarityFrame, kind, light, rays, gems)

}
