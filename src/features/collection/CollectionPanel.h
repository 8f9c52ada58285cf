// What the player owns: things to wear, trails, and the materials that trails are made of. What is chosen
// here is worn once the tab or the program is left.
#pragma once

#include <optional>

#include "engine/controls/Toggle.h"
#include "src/client/render/previews/TrailPreview.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/economy/MaterialTile.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/rewards/LevelBar.h"
#include "src/features/collection/BlueprintItem.h"
#include "src/features/collection/CosmeticItem.h"

namespace Brastel {

// One material in a pooled list. The record is held by value, so the item doesn't depend on the
// list it was filled from.
class MaterialItem final : public Component, public IPoolItem<Material> {
public:
    void Initialize(const Material& data) override;
    void OnClickInfo();

private:
    DESCRIBED_PRIVATELY(MaterialItem)

    Ref<MaterialTile> tile;
    Ref<Object> newGo;
    Material material;
};
DESCRIBE(MaterialItem, tile, newGo, OnClickInfo)

class CollectionPanel final : public CollectionPanelBase {
public:
    void Open() override;
    // The callback is empty by default, and calling an empty std::function throws, so it has to be
    // tested before use.
    void Close(std::function<void()> callback = nullptr) override;
    void UpdateUI() override;

    // Skins, gliders, hooks and trails (BLUEPRINT).
    bool IsSelected(ClaimableRewardType type, const std::string& id) { return Selected(type) == id; }
    // CosmeticItem comes here directly for gliders and hooks. For skins and trails there are also
    // the two overrides below, which only fix the type.
    void Select(ClaimableRewardType type, const std::string& id);
    void SetSelectedSkin(const std::string& id) override { Select(ClaimableRewardType::SKIN, id); }
    // Reached through the base class too: CraftingUI::OnClickUse holds only a CollectionPanelBase
    // and chooses the trail that it shows this way.
    void SetSelectedTrail(const std::string& id) override { Select(ClaimableRewardType::BLUEPRINT, id); }

    void OnChooseTab(int tab);
    void OnClickLab();
    void OnClickTransform();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(CollectionPanel)
    std::string& Selected(ClaimableRewardType type);
    void UpdateSkinsUI();
    void UpdateTrailsUI();
    void UpdateMaterialsUI();
    void ShowWorn();
    void SaveChoice();

    Ref<ToggleGroup> tabs;
    std::vector<Ref<Object>> pages;  // by CollectionTab
    Ref<TrailPreview> wornPreview;
    Ref<HookSkinView> wornHookView;
    // Cosmetics
    Ref<Object> skinContainer, gliderSkinContainer, hookSkinContainer;
    // Trails
    Ref<LevelBar> scienceLevelBar;
    Ref<Label> labButtonLabel;
    Ref<Object> blueprintContainer, lockedGo, lockedBlueprintContainer;
    // Materials
    Ref<Label> scrapsLabel, scrapLimitLabel, scrapLimitRefreshLabel, transformButtonLabel;
    Ref<Object> scrapLimitGo, materialContainer;

    // Three of the four choices. The trail's is not among them: SelectedTrail is reached through
    // CollectionPanelBase, where the crafting dialog reads it to keep the worn trail from being
    // used up.
    std::string SelectedSkin, SelectedGliderSkin, SelectedHookSkin;
    // Optional, so that the panel can exist before its lists do. Each pool holds nothing until it
    // is emplaced, and reaching into one before that is undefined behaviour.
    std::optional<ItemPool<CosmeticItem, Cosmetic>> skinPool, gliderSkinPool, hookSkinPool;
    std::optional<ItemPool<BlueprintItem, Blueprint>> blueprintPool;
    std::optional<ItemPool<LockedBlueprintItem, Blueprint>> lockedBlueprintPool;
    std::optional<ItemPool<MaterialItem, Material>> materialPool;
};
DESCRIBE_DERIVED(
    CollectionPanel, Panel, tabs, pages, wornPreview, wornHookView, skinContainer, gliderSkinContainer,
    hookSkinContainer, scienceLevelBar, labButtonLabel, blueprintContainer, lockedGo,
    lockedBlueprintContainer, scrapsLabel, scrapLimitLabel, scrapLimitRefreshLabel, transformButtonLabel,
    scrapLimitGo, materialContainer, OnChooseTab, OnClickLab, OnClickTransform)

}
