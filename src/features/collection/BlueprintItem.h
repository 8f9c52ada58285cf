// A trail: one that can be crafted, and one that is still to be found.
#pragma once

#include <optional>

#include "src/client/session/economy/TrailInfoMaterialItem.h"
#include "src/client/ui/lists/PlaceholderItem.h"

namespace Brastel {

class BlueprintItem final : public Component, public IPoolItem<Blueprint> {
public:
    void Initialize(const Blueprint& data) override;
    void ShowSelection();  // after another one was chosen
    void OnClickCraft();

private:
    DESCRIBED_PRIVATELY(BlueprintItem)

    Ref<RarityFrame> rarityFrame;
    Ref<RewardPicture> picture;
    Ref<Label> nameLabel, categoryLabel, ownedLabel;
    Ref<Object> materialContainer, selectedGo, newGo;

    Blueprint blueprint;
    std::optional<ItemPool<TrailInfoMaterialItem, BlueprintMaterial>> materialPool;
};
DESCRIBE(
    BlueprintItem, rarityFrame, picture, nameLabel, categoryLabel, ownedLabel, materialContainer, selectedGo,
    newGo, OnClickCraft)

class LockedBlueprintItem final : public Component, public IPoolItem<Blueprint> {
public:
    void Initialize(const Blueprint& data) override;
    void OnClickInfo();

private:
    DESCRIBED_PRIVATELY(LockedBlueprintItem)

    Ref<RarityFrame> rarityFrame;
    Ref<Label> nameLabel, categoryLabel;
    Ref<Object> materialContainer;

    Rarity rarity{};
    std::optional<ItemPool<PlaceholderItem, std::any>> materialPool;
};
DESCRIBE(LockedBlueprintItem, rarityFrame, nameLabel, categoryLabel, materialContainer, OnClickInfo)

// How many of a trail the player has. Everybody has the default one, once.
int GetOwnedTrails(const std::string& id);

}
