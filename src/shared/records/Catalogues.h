// The catalogues of the shipped content: all that exists to be owned, crafted, won and played.
//
// They are read once, while the program starts, and stay as they are; records look their ids up here.
#pragma once

#include <string_view>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "src/shared/records/economy/Cosmetics.h"
#include "src/shared/records/economy/Crafting.h"
#include "src/shared/records/economy/Pass.h"
#include "src/shared/records/economy/ScienceUpgrade.h"
#include "src/shared/records/economy/TrophyRoad.h"
#include "src/shared/records/levels/StockLevels.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

struct Catalogues {
    StockLevels levels;
    std::vector<Blueprint> blueprints;  // those kept by rarity come common first
    std::vector<Material> materials;
    std::vector<PlayerIcon> playerIcons;
    std::vector<Skin> skins;
    std::vector<GliderSkin> gliderSkins;
    std::vector<HookSkin> hookSkins;
    TrophyRoad trophyRoad;
    OrderedMap<int, Pass> passes;  // by season
    std::vector<ClubIcon> clubIcons;
    std::vector<ScienceUpgrade> scienceUpgrades;
    std::vector<ProfileBackground> profileBackgrounds;
    std::vector<SkinInteraction> skinInteractions;

    // Where the content holds them, in the order in which they are read.
    static std::vector<std::string> Addresses();
    // Takes in the text that was found at one of the addresses. Throws when it lacks something.
    void Read(std::string_view address, std::string_view text);

    // Null for an unknown id.
    const Blueprint* FindBlueprint(std::string_view id) const;
    const Material* FindMaterial(std::string_view id) const;
    const Skin* FindSkin(std::string_view id) const;
    const GliderSkin* FindGliderSkin(std::string_view id) const;
    const HookSkin* FindHookSkin(std::string_view id) const;
};

// The ones in use.
const Catalogues& GetCatalogues();
void SetCatalogues(Catalogues catalogues);

// Makes GetCatalogues give others on this thread, as long as it lives: a server within the game has its own.
class CataloguesInUse {
public:
    explicit CataloguesInUse(const Catalogues& catalogues);
    ~CataloguesInUse();
    CataloguesInUse(const CataloguesInUse&) = delete;

private:
    const Catalogues* previous;
};

}
