// Crafts a trail: the recipe in the middle, what the player has beside it. Something is picked there, then
// put into one of the slots that take it.
#pragma once

#include <optional>

#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/renderers/ParticleSystem.h"
#include "src/client/animation/FreeMotions.h"
#include "src/client/render/previews/TrailPreview.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/rewards/FlyingIcon.h"
#include "src/client/ui/rewards/LevelBar.h"
#include "src/client/ui/rewards/RarityBadge.h"
#include "src/client/ui/rewards/RarityFrame.h"
#include "src/client/ui/rewards/RewardPicture.h"
#include "src/shared/records/economy/Crafting.h"

namespace Brastel {

// A slot of the recipe. A tap empties it, or tells what it needs.
using CraftingSlot = std::pair<int, BlueprintMaterial>;

class CraftingMaterialItem final : public Component, public IPoolItem<CraftingSlot> {
public:
    void Initialize(const CraftingSlot& data) override;
    void SetSelectable(bool value);  // takes what is picked
    void OnClick();

private:
    DESCRIBED_PRIVATELY(CraftingMaterialItem)

    Ref<RarityFrame> rarityFrame;
    Ref<RewardPicture> icon;
    Ref<Label> infoLabel, amountLabel;
    Ref<Object> filledGo, emptyGo, selectGo;
    Ref<Image> emptyEdge;
    Ref<AnimateScale> pulse;

    CraftingSlot slot;
    bool isSelectable = false;
};
DESCRIBE(
    CraftingMaterialItem, rarityFrame, icon, infoLabel, amountLabel, filledGo, emptyGo, selectGo, emptyEdge,
    pulse, OnClick)

// Something that the player has, and could put in.
class CraftingInventoryItem final : public Component, public IPoolItem<CraftingMaterial> {
public:
    void Initialize(const CraftingMaterial& data) override;
    const CraftingMaterial& Content() const { return content; }
    void Expand() { animController->PlayAnimation("Expand"); }
    void Shrink() { animController->PlayAnimation("Shrink"); }
    void OnClickSelect();

private:
    DESCRIBED_PRIVATELY(CraftingInventoryItem)

    Ref<AnimController> animController;
    Ref<RarityFrame> rarityFrame;
    Ref<RewardPicture> icon;
    Ref<Label> amountLabel;
    CraftingMaterial content;
};
DESCRIBE(CraftingInventoryItem, animController, rarityFrame, icon, amountLabel, OnClickSelect)

DESCRIBED_ENUM(CraftingInventoryTab, MATERIALS, TRAILS)

class CraftingUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/crafting";
    using BaseUI::Open;
    void Open(const Blueprint& newBlueprint);

    // What is left for the slots; what lies in them is taken off.
    int GetAmount(const CraftingMaterial& content) const;
    const CraftingMaterial& SlotContent(int slot) const { return materials[size_t(slot)]; }
    bool CanFill(int slot) const;  // with something that the player has

    void Pick(CraftingInventoryItem& item);
    void SelectSlot(int slot);
    void ResetSlot(int slot);

    void OnChooseInventory(int tab);
    void OnClickCraft();
    void OnClickMissing();  // the same button while slots are empty
    void OnClickUse();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(CraftingUI)
    bool CanCraft() const { return blueprint.id != "default"; }
    void UpdateUI();
    void ShowInventory();
    void EndPick();
    std::vector<CraftingMaterial> ListOwned(CraftingInventoryTab tab) const;
    // A text's key; null when there is enough of it to go there.
    const char* FindObstacle(int slot, const CraftingMaterial& content) const;
    void Craft();
    void ResetUncoveredSlots();
    Routine Celebrate(int prevScienceLevel, int prevScienceXp, int xp);

    Ref<Label> titleLabel, categoryLabel, ownedLabel, xpLabel, craftButtonLabel;
    Ref<RarityBadge> rarityBadge;
    Ref<TrailPreview> trailPreview;
    Ref<LevelBar> scienceLevelBar;
    Ref<FlyingIconAnimator> xpIconAnimator;
    Ref<Object> slotContainer, cannotCraftGo, missingButton;
    Ref<ToggleGroup> inventoryTabs;
    Ref<Object> inventoryContainer;
    Ref<Button> useButton, craftButton;
    std::vector<Ref<ParticleSystem>> craftParticles;  // by rarity
    std::shared_ptr<const AudioPreset> selectionStartAudioPreset, selectionEndAudioPreset,
        slotResetAudioPreset, trailCraftedAudioPreset;

    Blueprint blueprint;
    std::vector<CraftingMaterial> materials;  // in the slots
    std::optional<CraftingMaterial> picked;
    CraftingInventoryTab currentTab{};
    std::optional<ItemPool<CraftingMaterialItem, CraftingSlot>> slotPool;
    std::optional<ItemPool<CraftingInventoryItem, CraftingMaterial>> inventoryPool;
};
DESCRIBE_DERIVED(
    CraftingUI, BaseUI, titleLabel, categoryLabel, ownedLabel, xpLabel, craftButtonLabel, rarityBadge,
    trailPreview, scienceLevelBar, xpIconAnimator, slotContainer, cannotCraftGo, missingButton, inventoryTabs,
    inventoryContainer, useButton, craftButton, craftParticles, selectionStartAudioPreset,
    selectionEndAudioPreset, slotResetAudioPreset, trailCraftedAudioPreset, OnChooseInventory, OnClickCraft,
    OnClickMissing, OnClickUse)

}
