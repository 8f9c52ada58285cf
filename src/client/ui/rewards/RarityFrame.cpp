/*
 * Dresses a frame by two stored values, the rarity and whether it is flat. Either setter calls
 * Refresh, which sets everything anew from both, so their order doesn't matter.
 */
#include "src/client/ui/rewards/RarityFrame.h"

#include "engine/content/Content.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(RarityFrame)

void RarityFrame::Show(std::optional<Rarity> value) {
    rarity = value.value_or(Rarity::COMMON);
    Refresh();
}

void RarityFrame::SetFlat(bool value) {
    isFlat = value;
    Refresh();
}

void RarityFrame::Refresh() {
    Get<StyledBox>()->SetStyle(isFlat ? "flat card" : LowerCaseName(rarity) + " card");
    light->object->SetActive(!isFlat);
    light->SetColor(PaletteColor(LowerCaseName(rarity) + "Color").WithAlpha(0.45f));
    // Flatness beats rarity: a flat EPIC frame shows neither rays nor gems.
    rays->object->SetActive(!isFlat && rarity == Rarity::EPIC);
    gems->object->SetActive(!isFlat && rarity != Rarity::COMMON);
    // The gems are hidden for COMMON, so no sprite is looked up for it.
    if (rarity != Rarity::COMMON)
        gems->SetSprite(Content::Current().Get<Sprite>(UiSprite("rewards", LowerCaseName(rarity) + "_gems")));
}

}
