/*
 * Fills the parts that the dialogs about a single item share. ShowSkin, ShowTrail and ShowPicture
 * first hide everything optional through Clear and then switch on what their kind of item needs,
 * so nothing of the item before stays visible. ShowSkin also remembers the author, whose profile a
 * click on the button loads.
 */
#include "src/client/session/economy/ItemUI.h"

#include "src/client/backend/calls/UserService.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/shared/records/economy/Cosmetics.h"
#include "src/shared/records/economy/Crafting.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

// Leaves the title alone, as its three callers set it right afterwards.
void ItemUI::Clear() {
    rarityBadge->object->SetActive(false);
    authorButton->SetInteractable(false);
    picture->object->SetActive(false);
    skinPreview->object->SetActive(false);
    trailPreview->object->SetActive(false);
    nightLabel->SetActive(false);
    descriptionLabel->object->SetActive(false);
}

RarityBadge& ItemUI::ShowBadge() {
    rarityBadge->object->SetActive(true);
    return *rarityBadge;
}

void ItemUI::ShowSkin(const Skin& skin) {
    Clear();
    titleLabel->SetText(Localization::Get(skin.names));
    ShowBadge().InitializeSkin(skin.rarity, skin.unique, skin.authorDisplayName);
    authorId = skin.authorId;
    // Without an author's id the button can't be pressed, so a click has an id to ask for.
    authorButton->SetInteractable(!authorId.empty());
    skinPreview->object->SetActive(true);
    skinPreview->Initialize(skin.id);
    nightLabel->SetActive(skin.hasNightMode);
    // The night label goes before the description: a skin with a night mode shows only the label,
    // even if it has a description.
    descriptionLabel->object->SetActive(!skin.hasNightMode && !skin.descriptions.IsEmpty());
    descriptionLabel->SetText(skin.descriptions.IsEmpty() ? "" : Localization::Get(skin.descriptions));
}

void ItemUI::ShowTrail(const Blueprint& blueprint) {
    Clear();
    titleLabel->SetText(Localization::Get(blueprint.names));
    ShowBadge().InitializeTrail(blueprint.rarity);
    trailPreview->object->SetActive(true);
    trailPreview->Initialize("generic", blueprint.id);
}

// Returns the picture for the caller to fill. A description has to be set after this call, which
// hides it.
RewardPicture& ItemUI::ShowPicture(const std::string& title) {
    Clear();
    titleLabel->SetText(title);
    return *picture;
}

void ItemUI::OnClickAuthorInfo() {
    UserService::GetUserProfile(
        authorId, WhenAnswered(
                      [self = Ref(this)] {
                          // The dialog may be gone by the time the player tries again, hence the
                          // test.
                          if (self) self->OnClickAuthorInfo();
                      },
                      [self = Ref(this)](std::shared_ptr<UserProfile> profile) {
                          if (!self) return;
                          // The profile opens from the callback of Close, not beside this dialog.
                          self->Close([profile] { Dialogs::Get<ProfileUIBase>().Open(profile, false); });
                      }));
}

}
