/*
 * Colours the tag by rarity and shows one of its three labels. All entry points go through Show,
 * which leaves the plain label visible; InitializeSkin then picks the label again for unique skins
 * and those with an author.
 */
#include "src/client/ui/rewards/RarityBadge.h"

#include "engine/widgets/StyledBox.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(RarityBadge)

void RarityBadge::Show(Rarity rarity, const std::string& text) {
    Get<StyledBox>()->SetColor(GetColor(rarity));
    label->SetStyle(rarity == Rarity::COMMON ? "dark item" : "item");
    label->SetText(text);
    label->object->SetActive(true);
    noColorLabel->object->SetActive(false);
    authorDisplayNameLabel->object->SetActive(false);
}

void RarityBadge::InitializeSkin(Rarity rarity, bool unique, const std::string& authorDisplayName) {
    Show(rarity, GetSkinText(rarity));
    const bool hasAuthor = !authorDisplayName.empty();
    // An author goes before uniqueness: a unique skin that has one shows only the name.
    label->object->SetActive(!unique && !hasAuthor);
    noColorLabel->object->SetActive(unique && !hasAuthor);
    noColorLabel->SetText(Localization::Get("unique_skin"));
    authorDisplayNameLabel->object->SetActive(hasAuthor);
    authorDisplayNameLabel->SetText(authorDisplayName);
}

}
