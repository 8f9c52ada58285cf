// A material. Who knows how can turn it into scraps.
#pragma once

#include "engine/controls/Slider.h"
#include "src/client/session/economy/ItemUI.h"
#include "src/shared/records/economy/Crafting.h"

namespace Brastel {

// The handlers take no material, so what they work on has to come from the field that belongs to
// this page.
class MaterialInfoUI final : public ItemUI {
public:
    static constexpr std::string_view VIEW = "views/material_info";
    using BaseUI::Open;
    // Adds to the inherited Open, which the using declaration above keeps from being hidden by
    // this overload.
    void Open(const Material& newMaterial);

    void OnChangeScrapSlider(float value);
    void OnClickScrap();

private:
    DESCRIBED_PRIVATELY(MaterialInfoUI)
    void ShowScrapping();
    int CountFor(int scraps) const;
    void Scrap(int amount);

    Ref<Label> categoryLabel;
    Ref<Object> lockedGo, scrapGo;
    Ref<Label> lockedLabel, materialAmountLabel, scrapsAmountLabel;
    Ref<Slider> scrapSlider;
    Ref<Button> scrapButton;

    // Held by value, so it doesn't depend on how long the caller's object lives.
    Material material;
};
DESCRIBE_DERIVED(
    MaterialInfoUI, ItemUI, categoryLabel, lockedGo, lockedLabel, scrapGo, materialAmountLabel,
    scrapsAmountLabel, scrapSlider, scrapButton, OnChangeScrapSlider, OnClickScrap)

}
