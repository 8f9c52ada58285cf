// Turns scraps into a material of the player's choice.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "src/client/session/economy/MaterialTile.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/economy/Crafting.h"

namespace Brastel {

// Carries the selection along with the material, so a row needs to know nothing of the other rows.
struct TransformScrapsMaterialItemData {
    bool selected = false;
    Material material;
};

// Doesn't mark itself when clicked: it reports the id upwards, and the page hands out new data to
// all the rows, which also clears the earlier mark.
class TransformScrapsMaterialItem final : public Component,
                                          public IPoolItem<TransformScrapsMaterialItemData> {
public:
    void Initialize(const TransformScrapsMaterialItemData& newData) override;
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(TransformScrapsMaterialItem)

    Ref<MaterialTile> tile;
    Ref<Object> selectedGo;
    TransformScrapsMaterialItemData data;
};
DESCRIBE(TransformScrapsMaterialItem, tile, selectedGo, OnClickSelect)

class TransformScrapsUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/transform_scraps";

    void Open() override;
    // Expects an id from the catalogue, since the lookup that follows is dereferenced without a
    // check.
    void Select(const std::string& materialId);

    void OnChangeSlider(float value);
    void OnClickTransform();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(TransformScrapsUI)
    void UpdateUI();
    // Call it only with the material of selectedMaterialId: the limits come from the argument, but
    // the labels are filled by OnChangeSlider, which looks the material up by that id.
    void ShowAmounts(const Material& material);
    void Transform(const Material& material, int amount);

    Ref<Label> commonAmountLabel, rareAmountLabel, epicAmountLabel;
    Ref<Object> materialContainer;
    Ref<RewardPicture> materialIcon;
    Ref<Label> scrapsAmountLabel, materialAmountLabel, obstacleLabel;
    Ref<Slider> amountSlider;
    Ref<Button> transformButton;

    std::string selectedMaterialId;  // also the next time
    // Empty until OnCreate, because the pool needs the container. UpdateUI uses it without asking
    // whether it is there.
    std::optional<ItemPool<TransformScrapsMaterialItem, TransformScrapsMaterialItemData>> materialPool;
};
DESCRIBE_DERIVED(
    TransformScrapsUI, BaseUI, commonAmountLabel, rareAmountLabel, epicAmountLabel, materialContainer,
    materialIcon, scrapsAmountLabel, materialAmountLabel, obstacleLabel, amountSlider, transformButton,
    OnChangeSlider, OnClickTransform)

}
