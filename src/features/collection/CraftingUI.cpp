/*
 * Runs the crafting of a trail, from the filling of the slots to the call that spends what lies in
 * them. Entry n of the slots' contents belongs to need n of the blueprint throughout. A tap on
 * something owned picks it and marks the slots that take it; a tap on a marked slot puts it there.
 * The inventory stays untouched until the service answers, and GetAmount subtracts what the slots
 * hold meanwhile. Slots and inventory items ask the dialog for contents and amounts when they are
 * filled, so a change shows only after UpdateUI.
 */
#include "src/features/collection/CraftingUI.h"

#include <algorithm>

#include "src/client/audio/Audio.h"
#include "src/client/backend/calls/InventoryService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/economy/RevealReward.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/features/collection/BlueprintItem.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(CraftingMaterialItem)
REGISTER_COMPONENT(CraftingInventoryItem)
REGISTER_COMPONENT(CraftingUI)

namespace {

bool IsTrail(const CraftingMaterial& content) { return !content.trailId.empty(); }
bool IsEmpty(const CraftingMaterial& content) {
    return content.materialId.empty() && content.trailId.empty();
}
// Both ids have to agree, so two empty contents count as the same.
bool IsSame(const CraftingMaterial& a, const CraftingMaterial& b) {
    return a.materialId == b.materialId && a.trailId == b.trailId;
}

// The reward that looks like it.
ClaimableReward LookOf(const CraftingMaterial& content) {
    if (IsTrail(content)) return {.type = ClaimableRewardType::BLUEPRINT, .subType = content.trailId};
    return {.type = ClaimableRewardType::MATERIAL, .subType = content.materialId};
}

CraftingUI& Dialog() { return Dialogs::Get<CraftingUI>(); }
CollectionPanelBase& Collection() { return MenuTabs::Get<CollectionPanelBase>(); }

}

// --- A slot

void CraftingMaterialItem::Initialize(const CraftingSlot& data) {
    slot = data;
    // Bound to the member and not to the parameter, so the names refer to the item's own copy.
    const auto& [index, needed] = slot;
    const CraftingMaterial& content = Dialog().SlotContent(index);
    const bool isEmpty = IsEmpty(content);
    filledGo->SetActive(!isEmpty);
    emptyGo->SetActive(isEmpty);
    if (isEmpty) {
        // A need without a rarity is treated as common, and common ones get the neutral edge
        // colour instead of a rarity's.
        const Rarity rarity = needed.GetRarity().value_or(Rarity::COMMON);
        emptyEdge->SetColor(rarity == Rarity::COMMON ? PaletteColor("edge") : GetColor(rarity));
        icon->Show(needed);
    } else {
        rarityFrame->Show(LookOf(content).GetRarity());
        icon->Show(LookOf(content));
    }
    infoLabel->SetText(isEmpty ? needed.GetInfoText() : "");
    amountLabel->SetText(std::to_string(needed.amount));
    // Marked as missing only if the slot is empty and nothing the player has could fill it. A
    // filled slot was checked when its content was put in.
    amountLabel->SetStyle(isEmpty && !Dialog().CanFill(index) ? "missing number" : "number");
    // Filling a slot takes its mark away, so marks have to be set after the pool was filled, as
    // Pick does.
    SetSelectable(false);
}

void CraftingMaterialItem::SetSelectable(bool value) {
    isSelectable = value;
    selectGo->SetActive(value);
    pulse->SetEnabled(value);
    // The pulse may be stopped in mid-swing, which would leave the object at an odd size.
    if (!value) pulse->object->SetLocalScale(Vector3{1, 1, 1});
}

void CraftingMaterialItem::OnClick() {
    const auto& [index, needed] = slot;
    // The order matters: a marked slot that is already filled takes the picked thing instead of
    // being emptied. Unmarked, a filled slot is emptied, and an empty one explains what it needs.
    if (isSelectable) return Dialog().SelectSlot(index);
    if (!IsEmpty(Dialog().SlotContent(index))) return Dialog().ResetSlot(index);
    TooltipController::Instance().Open(
        *object, TooltipSide::TOP, false,
        {{.text = needed.GetTooltipText(), .type = TooltipOptionType::TEXT}});
}

// --- What can be put in

void CraftingInventoryItem::Initialize(const CraftingMaterial& data) {
    content = data;
    animController->SetAnimationInitialState("Expand");
    rarityFrame->Show(LookOf(content).GetRarity());
    icon->Show(LookOf(content));
    // What is left after the slots took their share, not what the player owns in all.
    amountLabel->SetText(std::to_string(Dialog().GetAmount(content)));
}

void CraftingInventoryItem::OnClickSelect() { Dialog().Pick(*this); }

// --- The dialog

void CraftingUI::OnCreate() {
    slotPool.emplace(*slotContainer);
    inventoryPool.emplace(*inventoryContainer);
}

void CraftingUI::Open(const Blueprint& newBlueprint) {
    BaseUI::Open();
    blueprint = newBlueprint;
    // Gives one empty entry for each need and drops what an earlier recipe left. It has to come
    // before UpdateUI, since the slots look up their content by index while they are filled.
    materials.assign(blueprint.materials.size(), {});
    picked.reset();
    titleLabel->SetText(Localization::Get(blueprint.names));
    rarityBadge->InitializeTrail(blueprint.rarity);
    categoryLabel->SetText(GetText(blueprint.category));
    trailPreview->Initialize("generic", blueprint.id);
    // The trail with the id "default" can be looked at and used, but not crafted, so its button,
    // experience and the hint for empty slots stay hidden.
    cannotCraftGo->SetActive(!CanCraft());
    craftButton->object->SetActive(CanCraft());
    xpLabel->object->SetActive(CanCraft());
    craftButtonLabel->SetText(
        "<size=75%>" + Localization::Get("craft") + "</size><br>" +
        GetPriceText(Constants::CRAFTING_COST[blueprint.rarity], VirtualCurrency::COINS));
    const User& user = *Session().User;
    scienceLevelBar->SetValue(user.scienceLevel, user.scienceXp);
    UpdateUI();
}

void CraftingUI::UpdateUI() {
    const int owned = GetOwnedTrails(blueprint.id);
    ownedLabel->SetText(Localization::Get("owned_x", owned));
    xpLabel->SetText(
        "<sprite name=\"science_xp\">" + std::to_string(blueprint.GetBaseScienceXp()) + " <color=#B194FF>" +
        Localization::Get("bonus_x", blueprint.GetScienceXpFactor()) + "</color>");
    std::vector<CraftingSlot> slots;
    // The size before the insertion is the index of the new slot: 0 for the first need, 1 for the
    // second.
    for (const BlueprintMaterial& needed : blueprint.materials) slots.emplace_back(int(slots.size()), needed);
    slotPool->Set(slots);
    useButton->SetInteractable(owned > 0);
    // True also for a recipe without needs, as none_of holds for an empty list.
    const bool isFull = std::ranges::none_of(materials, IsEmpty);
    craftButton->SetInteractable(isFull);
    missingButton->SetActive(CanCraft() && !isFull);
    ShowInventory();
}

void CraftingUI::ShowInventory() {
    // A notification would lead to OnChooseInventory, which comes back here through UpdateUI.
    inventoryTabs->ChooseWithoutNotify(int(currentTab));
    inventoryPool->Set(ListOwned(currentTab));
}

std::vector<CraftingMaterial> CraftingUI::ListOwned(CraftingInventoryTab tab) const {
    const UserInventory& inventory = *Session().UserInventory;
    std::vector<CraftingMaterial> list;
    if (tab == CraftingInventoryTab::TRAILS) {
        // Goes through the catalogue and not the inventory, so the list keeps the catalogue's
        // order and an owned id that the catalogue lacks isn't shown.
        for (const Blueprint& trail : GetCatalogues().blueprints) {
            if (inventory.trails.Has(trail.id)) list.push_back({.trailId = trail.id});
        }
    } else {
        for (const Material& material : GetCatalogues().materials) {
            if (inventory.materials.Has(material.id)) list.push_back({.materialId = material.id});
        }
    }
    return list;
}

void CraftingUI::OnChooseInventory(int tab) {
    // Before the list changes, because EndPick looks for the picked item among those on show in
    // order to shrink it.
    if (picked) EndPick();
    currentTab = CraftingInventoryTab(tab);
    UpdateUI();
}

int CraftingUI::GetAmount(const CraftingMaterial& content) const {
    const UserInventory& inventory = *Session().UserInventory;
    int amount = IsTrail(content) ? inventory.trails.GetOr(content.trailId, 0)
                                  : inventory.materials.GetOr(content.materialId, 0);
    // With 10 owned and the same material in two slots that need 3 and 4, 3 are left. The result
    // can fall below zero once crafting has lowered the stock; ResetUncoveredSlots relies on that.
    for (size_t n = 0; n < materials.size(); ++n) {
        if (IsSame(materials[n], content)) amount -= blueprint.materials[n].amount;
    }
    return amount;
}

// --- Filling the slots

void CraftingUI::Pick(CraftingInventoryItem& item) {
    if (!CanCraft()) return;
    const CraftingMaterial content = item.Content();
    if (picked) {
        // Compared before EndPick, which clears what was picked. A second tap on the same item
        // thus only puts it down, while a tap on another one goes on to pick that.
        const bool isSame = IsSame(*picked, content);
        EndPick();
        if (isSame) return;
    }
    bool fits = false;
    for (size_t n = 0; n < blueprint.materials.size(); ++n) {
        if (!blueprint.materials[n].IsValidMaterial(content)) continue;
        // The pool was filled in the order of the needs, so its active item n is the slot of need
        // n.
        slotPool->GetActiveItems()[n]->SetSelectable(true);
        fits = true;
    }
    // Nothing has been marked or picked by now, so there is nothing to undo.
    if (!fits) return ShowToast(IsTrail(content) ? "invalid_trail" : "invalid_material");
    picked = content;
    item.Expand();
    Audio::PlaySound(selectionStartAudioPreset);
}

void CraftingUI::EndPick() {
    // Needs something picked, as the loop below reads it; that is why it is cleared last.
    for (const auto& slot : slotPool->GetActiveItems()) slot->SetSelectable(false);
    for (const auto& item : inventoryPool->GetActiveItems()) {
        if (IsSame(item->Content(), *picked)) item->Shrink();
    }
    Audio::PlaySound(slotResetAudioPreset);
    picked.reset();
}

const char* CraftingUI::FindObstacle(int slot, const CraftingMaterial& content) const {
    const int needed = blueprint.materials[size_t(slot)].amount, amount = GetAmount(content);
    if (amount < needed) return IsTrail(content) ? "not_enough_trails" : "not_enough_materials";
    // The last of the worn trail can't be used up. With 3 needed, 3 left of it are refused but 4
    // are enough; a trail that isn't worn may go down to zero.
    const bool isWorn = IsTrail(content) && content.trailId == Collection().SelectedTrail;
    return isWorn && amount == needed ? "cant_use_all_of_equipped_trail" : nullptr;
}

// Tries materials and trails alike, whichever tab is open, so the missing mark doesn't depend on
// what is on show.
bool CraftingUI::CanFill(int slot) const {
    const auto canGoThere = [&](const CraftingMaterial& content) {
        return blueprint.materials[size_t(slot)].IsValidMaterial(content) && !FindObstacle(slot, content);
    };
    return std::ranges::any_of(ListOwned(CraftingInventoryTab::MATERIALS), canGoThere) ||
           std::ranges::any_of(ListOwned(CraftingInventoryTab::TRAILS), canGoThere);
}

void CraftingUI::SelectSlot(int slot) {
    // Something is picked whenever a slot is marked, which is the state in which OnClick calls
    // this. When there is too little, the pick ends and the slot keeps what it had.
    if (const char* obstacle = FindObstacle(slot, *picked)) {
        ShowToast(obstacle);
        return EndPick();
    }
    Audio::PlaySound(selectionEndAudioPreset);
    // Copied into the slot before EndPick empties it.
    materials[size_t(slot)] = *picked;
    EndPick();
    UpdateUI();
}

void CraftingUI::ResetSlot(int slot) {
    Audio::PlaySound(slotResetAudioPreset);
    materials[size_t(slot)] = {};
    UpdateUI();
}

// The last ones first: what they give back may be enough for those before them.
void CraftingUI::ResetUncoveredSlots() {
    // The test comes before the decrement, so the unsigned index runs from the last slot down to 0
    // and then stops.
    for (size_t n = materials.size(); n-- > 0;) {
        if (IsEmpty(materials[n])) continue;
        // Counted anew each round, as every slot emptied gives its share back. With 5 owned and
        // two slots of 3, the last sees -1 and is emptied; the first then sees 2 and stays.
        const int amount = GetAmount(materials[n]);
        const bool isWorn = IsTrail(materials[n]) && materials[n].trailId == Collection().SelectedTrail;
        if (amount < 0 || (amount == 0 && isWorn)) materials[n] = {};
    }
}

// --- Crafting

void CraftingUI::OnClickCraft() {
    // Having exactly the price is enough.
    if (Session().UserInventory->coins < Constants::CRAFTING_COST[blueprint.rarity])
        return ShowToast("not_enough_coins");
    Ask("craft_trail_confirm", [this] { Craft(); });
}

void CraftingUI::OnClickMissing() {
    // One empty slot that nothing can fill decides the message; if there is none, the player only
    // has to fill the rest.
    for (size_t n = 0; n < materials.size(); ++n) {
        if (IsEmpty(materials[n]) && !CanFill(int(n))) return ShowToast("result_not_enough_materials");
    }
    ShowToast("fill_slots_to_craft");
}

void CraftingUI::Craft() {
    // The first function starts the call over, with the recipe and slots as they are then. The
    // second works on copies taken now, since the dialog may show another trail when the answer
    // comes.
    InventoryService::CraftTrail(
        blueprint.id, materials,
        WhenAnswered(
            [this] { Craft(); },
            [this, crafted = blueprint, used = materials] {
                DataController& data = Session();
                // Read before CraftTrail is given the user to change, because the level bar is
                // animated from these old values.
                const int level = data.User->scienceLevel, xp = data.User->scienceXp;
                const int gained = CraftTrail(crafted, used, *data.User, *data.UserInventory);
                // Needs the lowered inventory. What is still covered stays in its slot, ready for
                // the next crafting.
                ResetUncoveredSlots();
                craftButton->SetInteractable(false);  // until the slots are shown anew
                RefreshMenu();
                Collection().UpdateUI();
                Run(Celebrate(level, xp, gained));
                Analytics::LogEvent(
                    Analytics::EVENT_CRAFT_TRAIL,
                    {{"cosmetic_id", crafted.id}, {"amount", GetOwnedTrails(crafted.id)}});
            }));
}

// The new numbers come with the first of the icons that fly to them.
Routine CraftingUI::Celebrate(int prevScienceLevel, int prevScienceXp, int xp) {
    craftParticles[size_t(blueprint.rarity)]->Play();
    Audio::PlaySound(trailCraftedAudioPreset);
    co_await Seconds(1);
    // The callback has its own copies of the old values, since it may run after this routine has
    // ended and its frame is gone.
    xpIconAnimator->Animate(xp, scienceLevelBar->object->Position().XY(), 10, 0.01f, [=, this] {
        const User& user = *Session().User;
        scienceLevelBar->Animate(prevScienceLevel, prevScienceXp, user.scienceLevel, user.scienceXp);
        // Ended first, since refilling the slots would take the marks away but leave the pick
        // standing.
        if (picked) EndPick();
        UpdateUI();
    });
}

void CraftingUI::OnClickUse() {
    Collection().SetSelectedTrail(blueprint.id);
    Close();
}

}
