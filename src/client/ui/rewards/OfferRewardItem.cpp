/*
 * Writes the caption under a reward's picture. Initialize shows the picture, takes the words from
 * GetRewardTitle, and then puts the amount before them: with a space for what IsCounted accepts,
 * with a multiplication sign for several boxes.
 */
#include "src/client/ui/rewards/OfferRewardItem.h"

#include "engine/data/Text.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(OfferRewardItem)

using enum ClaimableRewardType;

std::string GetRewardTitle(const ClaimableReward& reward) {
    switch (reward.type) {
        case COINS:
        case DIAMONDS:
        case TOKENS:
        case TOKEN_DOUBLERS:
        case PLATINUM_TROPHIES:
        case STARS:
            return Localization::Get(LowerCaseName(reward.type));
        case MATERIAL: {
            const Material* material = GetCatalogues().FindMaterial(reward.subType);
            // An id that the catalogue doesn't know gives an empty title, so only the amount is
            // left in the caption.
            return material ? material->GetName() : "";
        }
        default:
            return reward.GetText();
    }
}

bool IsCounted(ClaimableRewardType type) {
    // The range relies on the order in which the enum declares its values: one added between COINS
    // and PLATINUM_TROPHIES would be counted too.
    return (type >= COINS && type <= PLATINUM_TROPHIES) || type == STARS || type == MATERIAL;
}

void OfferRewardItem::Initialize(const ClaimableReward& reward) {
    picture->Show(reward);
    std::string title = GetRewardTitle(reward);
    if (IsCounted(reward.type)) {
        // After a number only German has capitals.
        if (Localization::GetLanguage() != Language::DE) title = ToLower(title);
        title = std::to_string(reward.amount) + " " + title;
    } else if (IsBox(reward.type) && reward.amount > 1) {
        // Three boxes titled "Box" read "3 × Box", a single one just "Box".
        title = std::to_string(reward.amount) + " × " + title;
    }
    nameLabel->SetText(title);
}

}
