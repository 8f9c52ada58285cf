#include "src/client/ui/rewards/RarityFrame.h"

#include "engine/content/Content.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(RarityFrame)

namespace {

// The light behind the thing, by its rarity.
constexpr Color LIGHTS[] = {{0.73f, 0.55f, 1, 0.4f}, {1, 0.82f, 0.42f, 0.5f}, {1, 0.72f, 1, 0.5f}};

}

void RarityFrame::Show(std::optional<Rarity> value) {
    rarity = value.value_or(Rarity::COMMON);
    Refresh();
}

void RarityFrame::SetFlat(bool value) {
    isFlat = value;
    Refresh();
}

void RarityFrame::Refresh() {
    Get<StyledBox>()->SetStyle(isFlat ? "flat card" : LowerCaseName(rarity) + " " + kind);
    if (!light) return;
    light->object->SetActive(!isFlat);
    light->SetColor(LIGHTS[size_t(rarity)]);
    rays->object->SetActive(!isFlat && rarity == Rarity::EPIC);
    gems->object->SetActive(!isFlat && rarity != Rarity::COMMON);
    if (rarity != Rarity::COMMON)
        gems->SetSprite(Content::Current().Get<Sprite>(UiSprite("rewards", LowerCaseName(rarity) + "_gems")));
}

}
