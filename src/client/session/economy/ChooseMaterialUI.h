// Asks which material a reward shall be: one of those that the player has had.
#pragma once

#include <optional>

#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/economy/MaterialTile.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/economy/Crafting.h"

namespace Brastel {

// One row of the list. It keeps its material because the click has to tell the dialog which one
// was meant.
class ChooseMaterialItem final : public Component, public IPoolItem<Material> {
public:
    void Initialize(const Material& data) override;
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(ChooseMaterialItem)

    Ref<MaterialTile> tile;
    // A copy, since the list that Open gives to the pool is gone once Open returns.
    Material material;
};
DESCRIBE(ChooseMaterialItem, tile, OnClickSelect)

class ChooseMaterialUI final : public ChooseMaterialUIBase {
public:
    using BaseUI::Open;
    // The amount is that of the reward before the choice; what the player gets of it depends on
    // the rarity they pick.
    void Open(int amount, std::function<void(const std::string& materialId)> callback) override;
    void Select(const std::string& materialId);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ChooseMaterialUI)

    Ref<Label> commonAmountLabel, rareAmountLabel, epicAmountLabel;
    Ref<Object> materialContainer, noMaterialsGo;

    // Empty until OnCreate builds it on its container. Open uses it without a check.
    std::optional<ItemPool<ChooseMaterialItem, Material>> materialPool;
    // Set anew by each Open; only Select calls it.
    std::function<void(const std::string&)> callback;
};
DESCRIBE_DERIVED(
    ChooseMaterialUI, BaseUI, commonAmountLabel, rareAmountLabel, epicAmountLabel, materialContainer,
    noMaterialsGo)

}
