/*
 * Shows the player's skins, trails and materials on three tabs and lets cosmetics be tried on
 * before they are saved. Open copies the worn cosmetics into the Selected fields, which items and
 * preview read. Select changes only those fields, and SaveChoice sends them when the panel closes
 * or the application pauses. The pages are rebuilt from the catalogues and the inventory whenever
 * UpdateUI runs.
 */
#include "src/features/collection/CollectionPanel.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/platform/Application.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/client/ui/widgets/Countdown.h"
#include "src/features/collection/MaterialInfoUI.h"
#include "src/features/collection/TransformScrapsUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(MaterialItem)
REGISTER_COMPONENT(CollectionPanel)

namespace {

using enum ClaimableRewardType;

const std::string DEFAULT = "default";  // everybody has it

UserInventory& Inventory() { return *Session().UserInventory; }
bool HasScraps() { return Contains(Inventory().scienceUpgrades, ScienceUpgradeType::SCRAPS); }
// Gives the end of a button's text: nothing if open, otherwise a space and the lock, so it can be
// appended as it is.
std::string LockUnless(bool isOpen) { return isOpen ? "" : " <sprite name=\"lock\">"; }

template <class Record>
std::vector<Cosmetic> GetOwned(
    ClaimableRewardType type, const std::vector<Record>& catalogue, const std::vector<std::string>& owned) {
    // Goes through the catalogue, so its order decides and an owned id it doesn't know is left
    // out. A catalogue of default, a, b, c with c and a owned gives default, a, c.
    std::vector<Cosmetic> cosmetics;
    for (const Record& record : catalogue) {
        if (record.id != DEFAULT && !Contains(owned, record.id)) continue;
        Cosmetic& cosmetic = cosmetics.emplace_back(Cosmetic{type, record.id, record.names, {}});
        // Some kinds of record have no rarity, which is settled when compiling. Theirs keeps its
        // initial value.
        if constexpr (requires { record.rarity; }) cosmetic.rarity = record.rarity;
    }
    return cosmetics;
}

// A template because the pools hold different types of items. The items are only marked anew, not
// rebuilt.
template <class Pool>
void ShowSelection(const Pool& pool) {
    for (const auto& item : pool->GetActiveItems()) item->ShowSelection();
}

}

// --- A material

void MaterialItem::Initialize(const Material& data) {
    material = data;
    tile->Show(material);
    newGo->SetActive(BadgeController::Instance().GetAlert("materials_" + material.id) > 0);
}

void MaterialItem::OnClickInfo() { Dialogs::Get<MaterialInfoUI>().Open(material); }

// --- The tab

void CollectionPanel::OnCreate() {
    skinPool.emplace(*skinContainer);
    gliderSkinPool.emplace(*gliderSkinContainer);
    hookSkinPool.emplace(*hookSkinContainer);
    blueprintPool.emplace(*blueprintContainer);
    lockedBlueprintPool.emplace(*lockedBlueprintContainer);
    materialPool.emplace(*materialContainer);
    // A paused application may be ended by the system without Close ever running, so an open panel
    // saves its choice now.
    Application::Current().onPaused.Add(this, [this](bool paused) {
        if (paused && IsOpen()) SaveChoice();
    });
}

void CollectionPanel::Open() {
    CollectionPanelBase::Open();
    const User& user = *Session().User;
    // A user without a choice has an empty id, which matches no item. As default it matches the
    // one that everybody has.
    const auto orDefault = [](const std::string& id) { return id.empty() ? DEFAULT : id; };
    SelectedSkin = orDefault(user.skin);
    SelectedGliderSkin = orDefault(user.gliderSkin);
    SelectedHookSkin = orDefault(user.hookSkin);
    SelectedTrail = orDefault(user.trail);
    // The selection has to be set by now, since each item compares itself with it while the page
    // is filled.
    UpdateUI();
    ShowWorn();
}

void CollectionPanel::Close(std::function<void()> callback) {
    // Asked before the base class closes the panel, as the answer may be different afterwards.
    // Closing a panel that wasn't open saves nothing.
    const bool wasOpen = IsOpen();
    CollectionPanelBase::Close(std::move(callback));
    if (wasOpen) SaveChoice();
}

void CollectionPanel::SaveChoice() {
    User& user = *Session().User;
    const bool isSame = SelectedSkin == user.skin && SelectedGliderSkin == user.gliderSkin &&
                        SelectedHookSkin == user.hookSkin && SelectedTrail == user.trail;
    // Without a difference nothing is sent, so pausing and then closing with the same choice makes
    // one call at most.
    if (isSame) return;
    Log::Info("set cosmetics");
    // The call sets all cosmetics together, so the secondary trail, which can't be chosen here, is
    // passed on unchanged.
    UserService::SetCosmetics(
        SelectedSkin, SelectedGliderSkin, SelectedHookSkin, SelectedTrail, user.secondaryTrail);
    // The user takes over the choice at once, without waiting for an answer. The next comparison
    // above relies on it.
    user.skin = SelectedSkin;
    user.gliderSkin = SelectedGliderSkin;
    user.hookSkin = SelectedHookSkin;
    user.trail = SelectedTrail;
    Analytics::LogEvent(Analytics::EVENT_SET_COSMETICS);
}

void CollectionPanel::OnChooseTab(int tab) {
    CurrentTab = CollectionTab(tab);
    UpdateUI();
}

void CollectionPanel::UpdateUI() {
    // The toggle is set without notifying, because OnChooseTab calls this method and would
    // otherwise be called back.
    tabs->ChooseWithoutNotify(int(CurrentTab));
    for (size_t n = 0; n < pages.size(); ++n) pages[n]->SetActive(int(n) == int(CurrentTab));
    switch (CurrentTab) {
        case CollectionTab::SKINS:
            return UpdateSkinsUI();
        case CollectionTab::TRAILS:
            return UpdateTrailsUI();
        case CollectionTab::MATERIALS:
            return UpdateMaterialsUI();
    }
}

// --- What is worn

std::string& CollectionPanel::Selected(ClaimableRewardType type) {
    // Returns the field itself, so that Select can write to it. Every type other than the three
    // skins means the trail, blueprints included.
    return type == SKIN          ? SelectedSkin
           : type == GLIDER_SKIN ? SelectedGliderSkin
           : type == HOOK_SKIN   ? SelectedHookSkin
                                 : SelectedTrail;
}

void CollectionPanel::Select(ClaimableRewardType type, const std::string& id) {
    Selected(type) = id;
    // All four lists are marked anew, whichever type was chosen, so the item chosen before loses
    // its mark.
    ShowSelection(skinPool);
    ShowSelection(gliderSkinPool);
    ShowSelection(hookSkinPool);
    ShowSelection(blueprintPool);
    ShowWorn();
}

void CollectionPanel::ShowWorn() {
    wornPreview->Initialize(SelectedSkin, SelectedTrail);
    wornPreview->SetGliderSkin(SelectedGliderSkin);
    wornHookView->Initialize(SelectedHookSkin);
}

// --- The pages. What is new says so once.

void CollectionPanel::UpdateSkinsUI() {
    // The lists are filled before the alerts are cleared, or the items would no longer find out
    // that they are new. The same order holds on the other two pages.
    skinPool->Set(GetOwned(SKIN, GetCatalogues().skins, Inventory().skins));
    gliderSkinPool->Set(GetOwned(GLIDER_SKIN, GetCatalogues().gliderSkins, Inventory().gliderSkins));
    hookSkinPool->Set(GetOwned(HOOK_SKIN, GetCatalogues().hookSkins, Inventory().hookSkins));
    for (const char* prefix : {"skins_", "gliderSkins_", "hookSkins_"})
        BadgeController::Instance().ClearAlerts(prefix);
}

void CollectionPanel::UpdateTrailsUI() {
    const User& user = *Session().User;
    scienceLevelBar->SetValue(user.scienceLevel, user.scienceXp);
    labButtonLabel->SetText(
        Localization::Get("science_lab") + LockUnless(Contains(Inventory().features, Feature::SCIENCE_LAB)));
    std::vector<Blueprint> owned, locked;
    for (const Blueprint& blueprint : GetCatalogues().blueprints) {
        // Sorts each blueprint into owned, locked or not shown. One that isn't owned appears as
        // locked if it is common or boxEnabled; a rare one without boxEnabled is left out, so the
        // list doesn't promise it.
        if (blueprint.id == DEFAULT || Contains(Inventory().blueprints, blueprint.id)) {
            owned.push_back(blueprint);
        } else if (blueprint.rarity == Rarity::COMMON || blueprint.boxEnabled) {
            locked.push_back(blueprint);
        }
    }
    blueprintPool->Set(owned);
    lockedBlueprintPool->Set(locked);
    lockedGo->SetActive(!locked.empty());
    BadgeController::Instance().ClearAlerts("blueprints_");
}

void CollectionPanel::UpdateMaterialsUI() {
    UserInventory& inventory = Inventory();
    // Comes before the amount and the refresh date are read, so that both fit the server's time.
    // The countdown's callback enters here again and sets the next countdown.
    inventory.UpdateScrapLimit(ServerTime::Now());
    // The limit is hidden until the scraps upgrade is there, though its texts are filled either
    // way.
    scrapLimitGo->SetActive(HasScraps());
    scrapLimitLabel->SetText(
        Localization::Get("limit_x_y", inventory.scrapLimitCurrentAmount, Constants::SCRAP_LIMIT));
    Countdown::Show(*scrapLimitRefreshLabel, inventory.nextScrapLimitRefreshDate, "refreshes_in_x", [this] {
        UpdateMaterialsUI();
    });
    scrapsLabel->SetText(std::to_string(inventory.scraps) + "/" + std::to_string(Constants::SCRAPS_CAP));
    transformButtonLabel->SetText(Localization::Get("transform") + LockUnless(HasScraps()));
    materialPool->Set(GetKnownMaterials());
    for (const char* prefix : {"materials_", "scraps"}) BadgeController::Instance().ClearAlerts(prefix);
}

// --- The lab

void CollectionPanel::OnClickLab() {
    if (Contains(Inventory().features, Feature::SCIENCE_LAB)) return Dialogs::Get<LabUIBase>().Open();
    // Looks for the step of the trophy road that gives the lab, to name the trophies it takes. The
    // first match ends the search; if the road has none, the click does nothing.
    for (const TrophyRoadReward& step : GetCatalogues().trophyRoad.rewards) {
        if (step.reward.type == FEATURE && step.reward.subType == EnumName(Feature::SCIENCE_LAB))
            return ShowToast("reach_x_trophies_for_lab", step.trophies);
    }
}

void CollectionPanel::OnClickTransform() {
    // The checks go from the upgrade to the materials to the scraps, and the first that fails
    // gives the hint. A player without the upgrade is thus sent to the lab, even if materials are
    // missing too.
    if (!HasScraps()) return ShowToast("unlock_scraps_in_lab");
    if (GetKnownMaterials().empty()) return ShowToast("no_materials");
    if (Inventory().totalScrapCount == 0) return ShowToast("tap_on_material_to_get_scraps");
    Dialogs::Get<TransformScrapsUI>().Open();
}

}
