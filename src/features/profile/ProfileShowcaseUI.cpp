/*
 * Edits one showcase slot: skin, trail and second trail. Open copies the slot into a draft, the
 * cards change only the draft, and the preview and lists are redrawn from it. Saving sends slot 0
 * as the player's own cosmetics and any other as a showcase; the session's user changes only when
 * the answer comes. Closing then copies the user's values into an open profile, so each save
 * handler must update the user before it calls Close.
 */
#include "src/features/profile/ProfileShowcaseUI.h"

#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/profile/ProfileUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ProfileShowcaseUI)

namespace {

bool HasSecondaryTrail() {
    return Contains(Session().UserInventory->scienceUpgrades, ScienceUpgradeType::SECONDARY_TRAIL);
}

}

void ProfileShowcaseUI::Open(int newIndex) {
    BaseUI::Open();
    const User& user = *Session().User;
    index = newIndex;
    // Slot 0 is not among the showcases, so it is put together from what the player wears. Slot 1
    // is showcases[0]; an index beyond the last one makes at() throw.
    draft = index > 0 ? user.showcases.at(size_t(index) - 1)
                      : CosmeticShowcase{true, user.skin, user.trail, user.secondaryTrail};
    currentTab = ProfileShowcaseTab::SKIN;
    UpdateHeaderUI();
    UpdateUI();
}

void ProfileShowcaseUI::Close(std::function<void()> callback) {
    // Runs on closing without saving too: the profile then gets the unchanged values and draws its
    // header again. Once the dialog is closed, another call leaves the profile alone.
    if (IsOpen()) UpdateProfile();
    BaseUI::Close(std::move(callback));
}

// The profile shows a copy of the player.
void ProfileShowcaseUI::UpdateProfile() {
    auto* profile = Dialogs::FindOpen<ProfileUI>();
    if (!profile) return;
    const User& user = *Session().User;
    profile->UserProfile->skin = user.skin;
    profile->UserProfile->trail = user.trail;
    profile->UserProfile->secondaryTrail = user.secondaryTrail;
    profile->UserProfile->showcases = user.showcases;
    profile->UpdateHeaderUI();
}

// --- The choice -------------------------------------------------------------------------------------------

void ProfileShowcaseUI::OnChooseTab(int tab) {
    // The tab stays clickable without the upgrade, so that the click can tell how to unlock it.
    // currentTab is left as it was.
    if (ProfileShowcaseTab(tab) == ProfileShowcaseTab::SECONDARY_TRAIL && !HasSecondaryTrail()) {
        ShowToast("unlock_secondary_trail_in_lab");
    } else {
        currentTab = ProfileShowcaseTab(tab);
    }
    // Needed after a refusal as well: UpdateUI sets the toggles back to currentTab.
    UpdateUI();
}

void ProfileShowcaseUI::UpdateHeaderUI() {
    // Shows the draft, not what is saved, so each choice can be seen at once.
    trailPreview->Initialize(draft.skin, draft.trail, draft.secondaryTrail);
}

void ProfileShowcaseUI::UpdateUI() {
    // Without a notification, as OnChooseTab itself ends in this method.
    tabs->ChooseWithoutNotify(int(currentTab));
    secondaryTrailToggleLabel->SetText(
        (HasSecondaryTrail() ? "" : "<sprite name=\"lock\"> ") +
        Localization::Get("science_upgrade_secondary_trail"));
    // The main slot is what the player wears and can't be put away.
    disableButton->SetInteractable(index > 0);
    // Both trail tabs use the same list; the member pointer says which part of the draft it reads
    // and changes.
    cosmeticPool->Set(
        currentTab == ProfileShowcaseTab::SKIN    ? GetSkins()
        : currentTab == ProfileShowcaseTab::TRAIL ? GetTrails(&CosmeticShowcase::trail)
                                                  : GetTrails(&CosmeticShowcase::secondaryTrail));
}

std::vector<ChoiceItemData> ProfileShowcaseUI::GetSkins() {
    std::vector<ChoiceItemData> items;
    for (const Skin& skin : GetCatalogues().skins) {
        // The default skin is offered even if the inventory doesn't have it.
        if (skin.id != "default" && !Contains(Session().UserInventory->skins, skin.id)) continue;
        items.push_back(
            {.picture = "textures/ui/skins/" + skin.id,
             .name = Localization::Get(skin.names),
             .rarity = skin.rarity,
             .isSelected = skin.id == draft.skin,
             .select = [this, id = skin.id] { Choose(&CosmeticShowcase::skin, id); }});
    }
    return items;
}

// The second one may be empty.
std::vector<ChoiceItemData> ProfileShowcaseUI::GetTrails(std::string CosmeticShowcase::* part) {
    const std::string& chosen = draft.*part;
    std::vector<ChoiceItemData> items;
    if (part == &CosmeticShowcase::secondaryTrail) {
        // Only the second trail gets a card for none. It stores an empty id, which is also how the
        // draft says that there is no second trail.
        items.push_back(
            {.name = "--", .isSelected = chosen.empty(), .select = [=, this] { Choose(part, ""); }});
    }
    for (const Blueprint& trail : GetCatalogues().blueprints) {
        // Trails are held as counts, unlike skins: a missing entry counts as 0, and one is enough
        // to own it.
        const bool isOwned = Session().UserInventory->trails.GetOr(trail.id, 0) > 0;
        if (trail.id != "default" && !isOwned) continue;
        items.push_back(
            {.picture = "textures/ui/trails/" + trail.id,
             .name = Localization::Get(trail.names),
             .rarity = trail.rarity,
             .isSelected = trail.id == chosen,
             .select = [=, this, id = trail.id] { Choose(part, id); }});
    }
    return items;
}

void ProfileShowcaseUI::Choose(std::string CosmeticShowcase::* part, const std::string& id) {
    // Nothing is sent here. The redraw makes new cards from the changed draft, which moves the
    // selection mark to the chosen one.
    draft.*part = id;
    UpdateHeaderUI();
    UpdateUI();
}

// --- Saving -----------------------------------------------------------------------------------------------

void ProfileShowcaseUI::OnClickSave() { index == 0 ? SaveCosmetics() : SaveShowcase(true); }
void ProfileShowcaseUI::OnClickDisable() {
    // Slot 0 must not get through, as SaveShowcase takes 1 from the index to find the place.
    if (index > 0) SaveShowcase(false);
}

void ProfileShowcaseUI::SaveCosmetics() {
    const User& user = *Session().User;
    // The call takes the whole outfit, so the glider and hook skins are passed on as the user has
    // them.
    UserService::SetCosmetics(
        draft.skin, user.gliderSkin, user.hookSkin, draft.trail, draft.secondaryTrail,
        WhenAnswered(
            [this] { SaveCosmetics(); },
            [this, saved = draft] {
                User& own = *Session().User;
                own.skin = saved.skin;
                own.trail = saved.trail;
                own.secondaryTrail = saved.secondaryTrail;
                // Comes after the three lines above, because Close copies these values from the
                // user into the profile.
                Close();
                if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
                Analytics::LogEvent(Analytics::EVENT_SET_COSMETICS);
            }));
}

// Who puts one away finds it later as it was.
void ProfileShowcaseUI::SaveShowcase(bool enabled) {
    // Slot 2 is place 1 in the showcases. Index 0 would wrap round to a huge place, so callers
    // keep it out.
    const size_t place = size_t(index) - 1;
    // Putting a slot away starts from the stored showcase, so unsaved choices in the draft are
    // dropped and only the enabled mark changes.
    CosmeticShowcase saved = enabled ? draft : Session().User->showcases.at(place);
    saved.enabled = enabled;
    UserService::UpdateShowcase(
        index - 1, saved,
        WhenAnswered(
            [=, this] { SaveShowcase(enabled); },
            [=, this] {
                // Stored before Close for the same reason as in SaveCosmetics. The handler works
                // on its own copies of place and saved, not on the dialog's index and draft.
                Session().User->showcases.at(place) = saved;
                Close();
                if (enabled) Analytics::LogEvent(Analytics::EVENT_UPDATE_SHOWCASE);
            }));
}

}
