/*
 * Answers what the screens ask of a reward: name, amount, sprite, colour, rarity and whether it is
 * owned. RewardItem and ClaimableReward have separate enumerations, so the shared templates take
 * either and choose by kind, reading subType as a catalogue id, a season or the name of a feature.
 * The methods first settle the kinds that only their own enumeration has, or that need other
 * treatment, and hand the rest to the templates. An id or name that isn't found gives an empty
 * text or no rarity.
 */
#include "src/shared/records/economy/Reward.h"

#include <algorithm>

#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/economy/Shop.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

namespace {

// A null entry, from an id that the catalogue lacks, gives an empty name.
template <class T>
std::string NamesOf(const T* entry) {
    return entry ? Localization::Get(entry->names) : "";
}

// Separate from the overload below, which takes a kind and an id, finds the entry and passes it
// here; null becomes no rarity.
template <class T>
std::optional<Rarity> RarityOf(const T* entry) {
    return entry ? std::optional(entry->rarity) : std::nullopt;
}

// Turns the success flag and output value of TryParseEnum into one optional, so that a name which
// doesn't parse can't pass for the enumeration's first value.
template <DescribedEnum T>
std::optional<T> Parsed(std::string_view name) {
    T value{};
    return TryParseEnum(name, value) ? std::optional(value) : std::nullopt;
}

// Both enumerations of rewards have these kinds, under the same names.

template <class Type>
std::string NameOf(Type type, const std::string& subType) {
    // Each kind named in a case must exist in both enumerations, or the template won't compile for
    // one of them. Kinds that only one has must be handled by the caller.
    const Catalogues& catalogues = GetCatalogues();
    switch (type) {
        case Type::SKIN:
            return NamesOf(catalogues.FindSkin(subType));
        case Type::GLIDER_SKIN:
            return NamesOf(catalogues.FindGliderSkin(subType));
        case Type::HOOK_SKIN:
            return NamesOf(catalogues.FindHookSkin(subType));
        case Type::BLUEPRINT:
            return NamesOf(catalogues.FindBlueprint(subType));
        case Type::FEATURE: {
            auto feature = Parsed<Feature>(subType);
            return feature ? GetText(*feature) : "";
        }
        // Here subType is the season, which goes into the text as its argument.
        case Type::PASS:
            return Localization::Get("season_x_pass", subType);
        case Type::SUPPORTER_POINTS:
            return "";
        // Kinds without an entry to look up are named after the kind itself. Materials would end
        // here too, so both GetText methods deal with them before calling.
        default:
            return Localization::Get(LowerCaseName(type));
    }
}

template <class Type>
std::string SpriteOf(Type type, const std::string& subType) {
    // An empty result means that there is no sprite to load. A kind that isn't listed falls to the
    // default and needs a rewards sprite with its lower-case name.
    switch (type) {
        case Type::PLAYER_ICON:
        case Type::SKIN:
        case Type::GLIDER_SKIN:
        case Type::HOOK_SKIN:
        case Type::BLUEPRINT:
        case Type::EMOTE:
        case Type::SUPPORTER_POINTS:
            return "";
        case Type::MATERIAL:
            return UiSprite("materials", subType);
        case Type::FEATURE:
            return UiSprite("rewards", "feature_" + ToLower(subType));
        // Needs its own case because the sprite isn't named after the kind.
        case Type::STARS:
            return UiSprite("rewards", "star_currency");
        default:
            return UiSprite("rewards", LowerCaseName(type));
    }
}

template <class Type>
std::optional<Rarity> RarityOf(Type type, const std::string& subType) {
    switch (type) {
        case Type::SKIN:
            return RarityOf(GetCatalogues().FindSkin(subType));
        case Type::BLUEPRINT:
            return RarityOf(GetCatalogues().FindBlueprint(subType));
        case Type::MATERIAL:
            return RarityOf(GetCatalogues().FindMaterial(subType));
        // Gliders and hooks also end here and report no rarity.
        default:
            return std::nullopt;
    }
}

// Its sprite in the text font; empty for what isn't counted.
template <class Type>
std::string FontIconOf(Type type) {
    // Tokens and their doublers aren't in VirtualCurrency, so they come first. Other kinds match a
    // currency by the enumerator's name: COINS finds COINS and gives "coin", while SKIN finds
    // nothing and gives an empty text. Renaming a currency in just one of the enumerations breaks
    // the match.
    if (type == Type::TOKENS) return "token";
    if (type == Type::TOKEN_DOUBLERS) return "token_doubler";
    const auto currency = Parsed<VirtualCurrency>(EnumName(type));
    return currency ? GetFontIcon(*currency) : "";
}

std::string SpriteTag(const std::string& name) { return "<sprite name=\"" + name + "\">"; }

}

bool IsBox(ClaimableRewardType type) {
    // Compares positions in the enumeration, so the four boxes must stay next to each other, from
    // BOX to MEGA_BOX_EPIC.
    return type >= ClaimableRewardType::BOX && type <= ClaimableRewardType::MEGA_BOX_EPIC;
}

bool ShowInfoButton(ClaimableRewardType type) {
    return IsBox(type) || type == ClaimableRewardType::SKIN || type == ClaimableRewardType::BLUEPRINT;
}

std::string GetText(Feature feature) {
    // EVENTS has a text key that differs from its name.
    return Localization::Get(feature == Feature::EVENTS ? "special_events" : LowerCaseName(feature));
}

bool RewardItem::HasAmount() const {
    using enum RewardItemType;
    // The first test relies on declaration order: it takes in COINS up to PLATINUM_TROPHIES. A
    // counted kind declared after those must be named here, as MATERIAL and STARS are.
    return type <= PLATINUM_TROPHIES || type == MATERIAL || type == STARS;
}

std::string RewardItem::GetText() const {
    // Converted coins look like ordinary ones to the player; GetSprite makes the same swap.
    if (type == RewardItemType::CONVERTED_COINS) return Localization::Get("coins");
    if (type != RewardItemType::MATERIAL) return NameOf(type, subType);
    const Material* material = GetCatalogues().FindMaterial(subType);
    return material ? material->GetName() : "";
}

// Counted kinds give the bare number. Others give an "unlocked" text for their kind, except the
// two supporter passes, which are features but show a description of their own.
std::string RewardItem::GetAmountText() const {
    if (HasAmount()) return std::to_string(amount);
    if (type == RewardItemType::SUPPORTER_POINTS) return "";
    const bool isPass =
        type == RewardItemType::FEATURE &&
        (subType == EnumName(Feature::SUPPORTER_PASS) || subType == EnumName(Feature::EPIC_SUPPORTER_PASS));
    return Localization::Get(isPass ? ToLower(subType) + "_description" : LowerCaseName(type) + "_unlocked");
}

std::string RewardItem::GetSprite() const {
    return SpriteOf(type == RewardItemType::CONVERTED_COINS ? RewardItemType::COINS : type, subType);
}

std::optional<Rarity> RewardItem::GetRarity() const { return RarityOf(type, subType); }

// Depends on the font icon and not on HasAmount: 25 TOKENS give "+25" and the token's tag, while a
// MATERIAL has an amount but no icon and gives an empty text.
std::string RewardItem::GetTopPopupText() const {
    const std::string icon = FontIconOf(type);
    return icon.empty() ? "" : "+" + std::to_string(amount) + SpriteTag(icon);
}

// False for a reward without items, and for one that holds nothing but supporter points.
bool Reward::ShouldShow() const { return std::ranges::any_of(items, &RewardItem::ShouldShow); }

std::string ClaimableReward::GetText() const {
    using enum ClaimableRewardType;
    // For this kind subType holds the name of a rarity instead of an id, so it must not reach the
    // catalogue lookups. GetRarity parses it in the same way.
    if (type == BLUEPRINT_FROM_RARITY) {
        auto rarity = Parsed<Rarity>(subType);
        return rarity ? GetTrailText(*rarity) : "";
    }
    const bool isMaterial = type == MATERIAL || type == CHOOSABLE_MATERIAL;
    // Materials share one generic icon, which FontIconOf doesn't know since they aren't a
    // currency. Whatever has an icon shows it before the amount; the rest show their name.
    const std::string icon = isMaterial ? "material" : FontIconOf(type);
    return icon.empty() ? NameOf(type, subType) : SpriteTag(icon) + std::to_string(amount);
}

std::string ClaimableReward::GetSprite() const {
    const bool isAnyTrail = type == ClaimableRewardType::BLUEPRINT_FROM_RARITY;
    return isAnyTrail ? UiSprite("rewards", "generic_trail") : SpriteOf(type, subType);
}

Color ClaimableReward::GetSpriteColor() const {
    return type == ClaimableRewardType::BLUEPRINT_FROM_RARITY ? PaletteColor("genericMaterialIconColor")
                                                              : Color::White();
}

Color ClaimableReward::GetBackgroundColor() const {
    // Parsed for every type, but used only when the type is FEATURE. A subType that doesn't parse
    // equals none of the features and leaves the normal background.
    auto feature = Parsed<Feature>(subType);
    bool unlocksLevels = type == ClaimableRewardType::FEATURE &&
                         (feature == Feature::MEDIUM_LEVELS || feature == Feature::HARD_LEVELS ||
                          feature == Feature::SEASON_LEVELS);
    return PaletteColor(
        unlocksLevels || type == ClaimableRewardType::BLUEPRINT ? "rewardBlueBackgroundColor"
                                                                : "rewardNormalBackgroundColor");
}

// A trail known only by its rarity has no catalogue entry to ask.
std::optional<Rarity> ClaimableReward::GetRarity() const {
    return type == ClaimableRewardType::BLUEPRINT_FROM_RARITY ? Parsed<Rarity>(subType)
                                                              : RarityOf(type, subType);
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
            // An unknown feature name counts as not owned.
            return feature && Contains(inventory.features, *feature);
        }
        // Boxes, currencies, materials and other kinds without a case can be received again and
        // are never owned.
        default:
            return false;
    }
}

// The end date itself still counts as active. Whether the offer was claimed isn't considered here.
bool AdOffer::IsActive(DateTime now) const { return endDate >= now; }

int64_t AdOffer::GetRemainingTimeMillis(DateTime now) const {
    // Drops fractions of a millisecond and stops at zero once the offer has ended, so it can be
    // zero while IsActive is still true.
    return std::max<int64_t>((endDate - now).ticks / TimeSpan::TICKS_PER_MILLISECOND, 0);
}

}
