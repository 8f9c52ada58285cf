// What a player can wear and show, as the catalogues describe it. Trails are crafted: see Crafting.h.
#pragma once

#include <string>
#include <vector>

#include "engine/data/Describe.h"
#include "src/shared/records/economy/Rarity.h"
#include "src/shared/texts/LocalizedTexts.h"

namespace Brastel {

struct Skin {
    std::string id;
    LocalizedTexts names;
    Rarity rarity{};
    bool unique = false;
    bool hasNightMode = false;
    bool shopEnabled = false, platinumShopEnabled = false, starShopEnabled = false;
    std::string requiredAppVersion;
    std::string authorId, authorDisplayName;  // the designer; empty for the game's own
    LocalizedTexts descriptions;
};
DESCRIBE(
    Skin, id, names, rarity, unique, hasNightMode, shopEnabled, platinumShopEnabled, starShopEnabled,
    requiredAppVersion, authorId, authorDisplayName, descriptions)

struct GliderSkin {
    std::string id;
    LocalizedTexts names;
    int price = 0;
    bool shopEnabled = false;
    std::string requiredAppVersion;
};
DESCRIBE(GliderSkin, id, names, price, shopEnabled, requiredAppVersion)

struct HookSkin {
    std::string id;
    LocalizedTexts names;
    int price = 0;
    bool shopEnabled = false;
    std::string requiredAppVersion;
};
DESCRIBE(HookSkin, id, names, price, shopEnabled, requiredAppVersion)

struct PlayerIcon {
    std::string id;
    bool shopEnabled = false;
    std::string requiredAppVersion;
};
DESCRIBE(PlayerIcon, id, shopEnabled, requiredAppVersion)

struct ProfileBackground {
    std::string id;
    LocalizedTexts names;
    int season = 0;  // 0: belongs to none
};
DESCRIBE(ProfileBackground, id, names, season)

struct Emote {
    std::string id;
};
DESCRIBE(Emote, id)

struct SkinInteractionText {
    std::string skin;  // "A": the wearer of skinA speaks, else that of skinB
    std::string text;
    float duration = 0, pause = 0;  // seconds that it stays, and until the next
};
DESCRIBE(SkinInteractionText, skin, text, duration, pause)

// What two characters in these skins say when they meet.
struct SkinInteraction {
    std::string skinA, skinB;
    std::vector<SkinInteractionText> texts;
};
DESCRIBE(SkinInteraction, skinA, skinB, texts)

}
