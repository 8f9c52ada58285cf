#include "src/shared/records/economy/Reward.h"

#include <algorithm>

#include "engine/data/OrderedMap.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

namespace {

template <class T>
std::string NamesOf(const T* entry) {
    return entry ? Localization::Get(entry->names) : "";
}

template <class T>
std::optional<Rarity> RarityOf(const T* entry) {
    return entry ? std::optional(entry->rarity) : std::nullopt;
}

template <DescribedEnum T>
std::optional<T> Parsed(std::string_view name) {
    T value{};
    return TryParseEnum(name, value) ? std::optional(value) : std::nullopt;
}

std::string WithAmount(std::string_view sprite, int amount) {
    return "<sprite name=\"" + std::string(sprite) + "\">" + std::to_string(amount);
}

}

bool IsBox(ClaimableRewardType type) {
    return type >= ClaimableRewardType::BOX && type <= ClaimableRewardType::MEGA_BOX_EPIC;
}

bool ShowInfoButton(ClaimableRewardType type) {
    return IsBox(type) || type == ClaimableRewardType::SKIN || type == ClaimableRewardType::BLUEPRINT;
}

std::string GetText(Feature feature) {
    return Localization::Get(feature == Feature::EVENTS ? "special_events" : LowerCaseName(feature));
}

bool RewardItem::HasAmount() const {
    using enum RewardItemType;
    return type <= PLATINUM_TROPHIES || type == MATERIAL || type == STARS;
}

std::string RewardItem::GetText() const {
    using enum RewardItemType;
    const Catalogues& catalogues = GetCatalogues();
    switch (type) {
        case COINS:
        case CONVERTED_COINS:
            return Localization::Get("coins");
        case DIAMONDS:
        case TOKENS:
        case TOKEN_DOUBLERS:
        case PLATINUM_TROPHIES:
        case PLAYER_ICON:
        case STARS:
        case EMOTE:
            return Localization::Get(LowerCaseName(type));
        case SKIN:
            return NamesOf(catalogues.FindSkin(subType));
        case GLIDER_SKIN:
            return NamesOf(catalogues.FindGliderSkin(subType));
        case HOOK_SKIN:
            return NamesOf(catalogues.FindHookSkin(subType));
        case BLUEPRINT:
            return NamesOf(catalogues.FindBlueprint(subType));
        case MATERIAL: {
            const Material* material = catalogues.FindMaterial(subType);
            return material ? material->GetName() : "";
        }
        case FEATURE: {
            auto feature = Parsed<Feature>(subType);
            return feature ? Brastel::GetText(*feature) : "";
        }
        case PASS:
            return Localization::Get("season_x_pass", subType);
        case SUPPORTER_POINTS:
            break;
    }
    return "";
}

std::string RewardItem::GetAmountText() const {
    if (HasAmount()) return std::to_string(amount);
    if (type == RewardItemType::SUPPORTER_POINTS) return "";
    const bool isPass =
        type == RewardItemType::FEATURE &&
        (subType == EnumName(Feature::SUPPORTER_PASS) || subType == EnumName(Feature::EPIC_SUPPORTER_PASS));
    return Localization::Get(isPass ? ToLower(subType) + "_description" : LowerCaseName(type) + "_unlocked");
}

std::string RewardItem::GetSprite() const {
    using enum RewardItemType;
    switch (type) {
        case COINS:
        case CONVERTED_COINS:
            return UiSprite("rewards", "coins");
        case DIAMONDS:
        case TOKENS:
        case TOKEN_DOUBLERS:
        case PLATINUM_TROPHIES:
        case PASS:
            return UiSprite("rewards", LowerCaseName(type));
        case MATERIAL:
            return UiSprite("materials", subType);
        case FEATURE:
            return UiSprite("rewards", "feature_" + ToLower(subType));
        case STARS:
            return UiSprite("rewards", "star_currency");
        default:
            return "";
    }
}

std::optional<Rarity> RewardItem::GetRarity() const {
    switch (type) {
        case RewardItemType::SKIN:
            return RarityOf(GetCatalogues().FindSkin(subType));
        case RewardItemType::BLUEPRINT:
            return RarityOf(GetCatalogues().FindBlueprint(subType));
        case RewardItemType::MATERIAL:
            return RarityOf(GetCatalogues().FindMaterial(subType));
        default:
            return std::nullopt;
    }
}

std::string RewardItem::GetTopPopupText() const {
    using enum RewardItemType;
    static const OrderedMap<RewardItemType, std::string> SPRITES{
        {COINS, "coin"},
        {DIAMONDS, "diamond"},
        {TOKENS, "token"},
        {TOKEN_DOUBLERS, "token_doubler"},
        {PLATINUM_TROPHIES, "platinum_trophy"},
        {STARS, "star_currency"}};
    const std::string* sprite = SPRITES.Find(type);
    return sprite ? "+" + std::to_string(amount) + "<sprite name=\"" + *sprite + "\">" : "";
}

bool Reward::ShouldShow() const { return std::ranges::any_of(items, &RewardItem::ShouldShow); }

std::string ClaimableReward::GetText() const {
    using enum ClaimableRewardType;
    const Catalogues& catalogues = GetCatalogues();
    switch (type) {
        case BOX:
        case BIG_BOX:
        case MEGA_BOX:
        case MEGA_BOX_EPIC:
        case PLAYER_ICON:
        case EMOTE:
            return Localization::Get(LowerCaseName(type));
        case COINS:
            return WithAmount("coin", amount);
        case DIAMONDS:
            return WithAmount("diamond", amount);
        case TOKENS:
            return WithAmount("token", amount);
        case TOKEN_DOUBLERS:
            return WithAmount("token_doubler", amount);
        case PLATINUM_TROPHIES:
            return WithAmount("platinum_trophy", amount);
        case STARS:
            return WithAmount("star_currency", amount);
        case MATERIAL:
        case CHOOSABLE_MATERIAL:
            return WithAmount("material", amount);
        case SKIN:
            return NamesOf(catalogues.FindSkin(subType));
        case GLIDER_SKIN:
            return NamesOf(catalogues.FindGliderSkin(subType));
        case HOOK_SKIN:
            return NamesOf(catalogues.FindHookSkin(subType));
        case BLUEPRINT:
            return NamesOf(catalogues.FindBlueprint(subType));
        case BLUEPRINT_FROM_RARITY: {
            auto rarity = Parsed<Rarity>(subType);
            return rarity ? GetTrailText(*rarity) : "";
        }
        case FEATURE: {
            auto feature = Parsed<Feature>(subType);
            return feature ? Brastel::GetText(*feature) : "";
        }
        case PASS:
            return Localization::Get("season_x_pass", subType);
        case SUPPORTER_POINTS:
            break;
    }
    return "";
}

std::string ClaimableReward::GetSprite() const {
    using enum ClaimableRewardType;
    switch (type) {
        case BOX:
        case BIG_BOX:
        case MEGA_BOX:
        case MEGA_BOX_EPIC:
        case COINS:
        case DIAMONDS:
        case TOKENS:
        case TOKEN_DOUBLERS:
        case PLATINUM_TROPHIES:
        case CHOOSABLE_MATERIAL:
        case PASS:
            return UiSprite("rewards", LowerCaseName(type));
        case BLUEPRINT_FROM_RARITY:
            return UiSprite("rewards", "generic_trail");
        case MATERIAL:
            return UiSprite("materials", subType);
        case FEATURE:
            return UiSprite("rewards", "feature_" + ToLower(subType));
        case STARS:
            return UiSprite("rewards", "star_currency");
        default:
            return "";
    }
}

Color ClaimableReward::GetSpriteColor() const {
    return type == ClaimableRewardType::BLUEPRINT_FROM_RARITY ? PaletteColor("genericMaterialIconColor")
                                                              : Color::White();
}

Color ClaimableReward::GetBackgroundColor() const {
    auto feature = Parsed<Feature>(subType);
    bool unlocksLevels = type == ClaimableRewardType::FEATURE &&
                         (feature == Feature::MEDIUM_LEVELS || feature == Feature::HARD_LEVELS ||
                          feature == Feature::SEASON_LEVELS);
    return PaletteColor(
        unlocksLevels || type == ClaimableRewardType::BLUEPRINT ? "rewardBlueBackgroundColor"
                                                                : "rewardNormalBackgroundColor");
}

std::optional<Rarity> ClaimableReward::GetRarity() const {
    switch (type) {
        case ClaimableRewardType::SKIN:
            return RarityOf(GetCatalogues().FindSkin(subType));
        case ClaimableRewardType::BLUEPRINT:
            return RarityOf(GetCatalogues().FindBlueprint(subType));
        case ClaimableRewardType::MATERIAL:
            return RarityOf(GetCatalogues().FindMaterial(subType));
        case ClaimableRewardType::BLUEPRINT_FROM_RARITY:
            return Parsed<Rarity>(subType);
        default:
            return std::nullopt;
    }
}

bool ClaimableReward::IsOwned(const UserInventory& inventory) const {
    switch (type) {
        case ClaimableRewardType::PLAYER_ICON:
            return Contains(inventory.playerIcons, subType);
        case ClaimableRewardType::SKIN:
            return Contains(inventory.skins, subType);
        case ClaimableRewardType::GLIDER_SKIN:
            return Contains(inventory.gliderSkins, subType);
        case ClaimableRewardType::HOOK_SKIN:
            return Contains(inventory.hookSkins, subType);
        case ClaimableRewardType::BLUEPRINT:
            return Contains(inventory.blueprints, subType);
        case ClaimableRewardType::EMOTE:
            return Contains(inventory.emotes, subType);
        case ClaimableRewardType::FEATURE: {
            auto feature = Parsed<Feature>(subType);
            return feature && Contains(inventory.features, *feature);
        }
        default:
            return false;
    }
}

bool AdOffer::IsActive(DateTime now) const { return endDate >= now; }

int64_t AdOffer::GetRemainingTimeMillis(DateTime now) const {
    return std::max<int64_t>((endDate - now).ticks / TimeSpan::TICKS_PER_MILLISECOND, 0);
}

}
