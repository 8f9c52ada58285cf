/*
 * Runs the account dialog with its two pages: logging out and deleting the account on one, links
 * to other services on the other. Destructive steps ask for confirmation first. Calls to the
 * server report back through callbacks that may come after the dialog is gone, so those that touch
 * its fields hold a Ref to it and check that first.
 */
#include "src/features/account/ManageAccountUI.h"

#include "engine/data/Text.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/backend/platform/Attribution.h"
#include "src/client/local/PlayerFiles.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/start/StartController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(ManageAccountUI)

namespace {

// The files on the device go only after the server's answer, not before the call, so that a player
// whose request didn't get through keeps them.
void DeleteAccount() {
    UserService::DeleteUser(WhenAnswered(DeleteAccount, [] {
        Analytics::LogEvent(Analytics::EVENT_DELETE_ACCOUNT);  // nothing is counted after signing out
        PlayerFiles::Delete();
        StartController::Instance().Logout(true);
        Attribution::Instance().ForgetDevice();
    }));
}

}

// Codes from an earlier visit are cleared, while the tab chosen last stays, as currentTab isn't
// reset.
void ManageAccountUI::Open() {
    ManageAccountUIBase::Open();
    otherDiscordCodeInputField->SetText("");
    otherDravStatsCodeInputField->SetText("");
    UpdateUI();
}

void ManageAccountUI::OnChooseTab(int index) {
    // The index is cast as it is, so the order of the tabs must match the values of
    // ManageAccountTab.
    currentTab = ManageAccountTab(index);
    UpdateUI();
}

void ManageAccountUI::UpdateUI() {
    // Without notifying, since OnChooseTab calls this method and would otherwise be set off again.
    tabs->ChooseWithoutNotify(int(currentTab));
    accountPage->SetActive(currentTab == ManageAccountTab::ACCOUNT);
    otherPage->SetActive(currentTab == ManageAccountTab::OTHER);
}

void ManageAccountUI::OnClickAccountLogout() {
    Ask("logout_confirm", [] { StartController::Instance().Logout(true); });
}

void ManageAccountUI::OnClickAccountDeleteAccount() {
    // A member has to leave the club first; an empty id means there is none.
    if (!Session().User->club.clubId.empty()) {
        return ShowAlert("leave_club_before_delete_account");
    }
    // The second question opens only once the first is confirmed, and deletion follows the second.
    Ask("delete_account_confirm", [] { Ask("delete_account_confirm_2", DeleteAccount); });
}

void ManageAccountUI::OnClickOtherLinkDiscord() {
    const std::string code(Trim(otherDiscordCodeInputField->Text()));
    // A code of nothing but blanks counts as empty and sends nothing.
    if (code.empty()) return;
    UserService::LinkDiscord(code, WhenAnswered(nullptr, [self = Ref(this)] {
                                 // The toast appears even if the dialog is gone; only the field
                                 // needs it.
                                 if (self) self->otherDiscordCodeInputField->SetText("");
                                 ShowToast("link_success");
                             }));
}

void ManageAccountUI::OnClickOtherUnlinkDiscord() {
    UserService::UnlinkDiscord(WhenAnswered(nullptr, [] { ShowToast("unlink_success"); }));
}

// The statistics page says itself why it refuses.
void ManageAccountUI::OnClickOtherDravStatsLogin() {
    const std::string code(Trim(otherDravStatsCodeInputField->Text()));
    if (code.empty()) return;
    UserService::DravStatsLogin(
        code, WhileCovered([self = Ref(this)](UserServiceResult result, const std::string& message) {
            auto& toast = ToastController::Instance();
            // This one result brings its own text, which is shown with the message. Other failures
            // get the general report, and the code stays in the field for another try.
            if (result == UserServiceResult::DRAV_STATS_ERROR) return toast.Show(GetText(result), message);
            if (result != UserServiceResult::SUCCESS) return ShowProblem(result);
            if (self) self->otherDravStatsCodeInputField->SetText("");
            toast.Show(message);
        }));
}

}
