/*
 * Lets the player change the display name, free once and for diamonds after that. OnClickConfirm
 * checks the name and the balance locally and asks for confirmation; ChangeDisplayName then sends
 * it. Only after success are the local user and inventory changed and the open views that show the
 * name updated.
 */
#include "src/features/profile/ChangeDisplayNameUI.h"

#include "engine/base/Unicode.h"
#include "engine/data/Text.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/profile/ProfileUI.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ChangeDisplayNameUI)

void ChangeDisplayNameUI::Open() {
    BaseUI::Open();
    const DataController& data = Session();
    const bool isFree = data.UserInventory->hasFreeNameChange;
    const int cost = data.UserInventory->GetNameChangeCost();
    descriptionLabel->SetText(Localization::Get(isFree ? "free_name_change" : "free_name_change_used", cost));
    confirmButtonLabel->SetText(
        isFree ? Localization::Get("confirm") : "<sprite name=\"diamond\">" + std::to_string(cost));
    displayNameInputField->SetText(data.User->displayName);
    // A free change starts with the whole name selected, so that typing replaces it.
    displayNameInputField->selectsAll = isFree;  // it was made up
}

void ChangeDisplayNameUI::OnChangeName() {
    displayNameInputField->selectsAll = false;  // from now on it is the player's own
}

void ChangeDisplayNameUI::OnClickConfirm() {
    using namespace Constants;
    const DataController& data = Session();
    // Spaces around the name are dropped first, so they count neither for the length nor as a
    // change.
    const std::string name(Trim(displayNameInputField->Text()));
    // The length is counted in UTF-16 units, not in bytes or visible characters: "é" as a single
    // code point counts 1, though it takes two bytes in UTF-8, and most emoji count 2.
    const int length = int(Unicode::ToUtf16(name).size());
    const auto refuse = [](const std::string& text) { ToastController::Instance().Show(text); };
    // An unchanged name ends here without a message, before it could cost anything.
    if (name == data.User->displayName) return;
    if (length < MIN_DISPLAY_NAME_LENGTH || length > MAX_DISPLAY_NAME_LENGTH) {
        return refuse(
            Localization::Get("invalid_name_length", MIN_DISPLAY_NAME_LENGTH, MAX_DISPLAY_NAME_LENGTH));
    }
    if (!CheckDisplayNameCharacters(name)) return refuse(Localization::Get("invalid_name_characters"));
    const UserInventory& inventory = *data.UserInventory;
    // The price matters only when the free change is gone. The same cost is shown on the button by
    // Open.
    if (!inventory.hasFreeNameChange && inventory.diamonds < inventory.GetNameChangeCost()) {
        return refuse(Localization::Get("not_enough_diamonds"));
    }
    Ask("change_name_confirm", [=, this] { ChangeDisplayName(name); }, name);
}

// The server knows whether the player still has a free change.
void ChangeDisplayNameUI::ChangeDisplayName(const std::string& displayName) {
    UserService::SetDisplayName(
        displayName, false, WhileCovered([=, this](UserServiceResult result) {
            // The same name would be refused again, so these two results are shown without a way
            // to retry. Other failures below offer to send it once more.
            if (result == UserServiceResult::BAD_NAME_THRESHOLD_REACHED ||
                result == UserServiceResult::BAD_DISPLAY_NAME) {
                return ShowProblem(result);
            }
            if (result != UserServiceResult::SUCCESS) {
                return ShowProblem(result, [=, this] { ChangeDisplayName(displayName); });
            }
            DataController& data = Session();
            // Reads the flag and clears it in one step: the old value decides whether diamonds are
            // taken and is logged, while the next change will have to be paid for.
            const bool wasFree = std::exchange(data.UserInventory->hasFreeNameChange, false);
            if (!wasFree) data.UserInventory->diamonds -= data.UserInventory->GetNameChangeCost();
            data.User->displayName = displayName;
            Close();
            // Each of these views may or may not be open, so each is looked up and updated only if
            // found.
            if (auto* menu = Dialogs::FindOpen<MenuUIBase>()) menu->UpdateTopBar();
            if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
            if (auto* profile = Dialogs::FindOpen<ProfileUI>()) {
                // The profile draws from its own record, so the name has to be set there too
                // before it is redrawn.
                profile->UserProfile->displayName = displayName;
                profile->UpdateUserInfoUI();
            }
            Analytics::LogEvent(Analytics::EVENT_SET_DISPLAY_NAME, {{"free", wasFree}});
        }));
}

}
