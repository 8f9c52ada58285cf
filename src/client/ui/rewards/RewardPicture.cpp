/*
 * Finds the address and colour of a picture for rewards, reward items and crafting ingredients.
 * Cosmetics get an address made from their type and id, the rest ask the record for its sprite;
 * every path ends in ShowSprite, which loads it.
 */
#include "src/client/ui/rewards/RewardPicture.h"

#include "engine/data/OrderedMap.h"
#include "src/shared/records/economy/Crafting.h"

namespace Brastel {

REGISTER_COMPONENT(RewardPicture)

namespace {

// A template, so that it takes any enum that has these names. An empty result means that the type
// is no cosmetic.
template <class Type>
std::string CosmeticAddress(Type type, const std::string& id) {
    static const OrderedMap<Type, std::string> FOLDERS{
        {Type::PLAYER_ICON, "playerIcons"}, {Type::SKIN, "skins"},       {Type::GLIDER_SKIN, "gliderSkins"},
        {Type::HOOK_SKIN, "hookSkins"},     {Type::BLUEPRINT, "trails"}, {Type::EMOTE, "emotes"}};
    const std::string* folder = FOLDERS.Find(type);
    // A BLUEPRINT with the id "x" gives "textures/ui/trails/x".
    return folder ? "textures/ui/" + *folder + "/" + id : "";
}

}

void RewardPicture::Show(const ClaimableReward& reward) {
    const std::string cosmetic = CosmeticAddress(reward.type, reward.subType);
    ShowSprite(cosmetic.empty() ? reward.GetSprite() : cosmetic, reward.GetSpriteColor());
}

void RewardPicture::Show(const RewardItem& item) {
    const std::string cosmetic = CosmeticAddress(item.type, item.subType);
    ShowSprite(cosmetic.empty() ? item.GetSprite() : cosmetic);
}

void RewardPicture::Show(const BlueprintMaterial& ingredient) {
    if (ingredient.type == BlueprintMaterialType::SPECIFIC_TRAIL) {
        return ShowSprite(CosmeticAddress(ClaimableRewardType::BLUEPRINT, ingredient.trailId));
    }
    ShowSprite(ingredient.GetSprite(), ingredient.GetSpriteColor());
}

void RewardPicture::ShowSprite(const std::string& spriteAddress, Color color) {
    // Setting the colour with each picture also ends an earlier Fade.
    image->SetColor(color);
    Initialize(spriteAddress);
}

// The alpha is replaced, not multiplied, so fading twice looks the same as once.
void RewardPicture::Fade() { image->SetColor(image->GetColor().WithAlpha(0.45f)); }

}
