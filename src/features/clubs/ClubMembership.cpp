/*
 * Keeps the session's records in step with the player's club. Enter and Leave change the records
 * and the club channel but no panel, so ReopenPanel has to follow where the club tab may be open.
 * LookForClub asks the server for a club that the session doesn't know yet and, if there is one,
 * does all of this itself.
 */
#include "src/features/clubs/ClubMembership.h"

#include "src/client/backend/calls/ClubService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/features/clubs/ClubFormUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel::ClubMembership {

void Enter(const UserClub& userClub, const std::string& clubName) {
    DataController& data = Session();
    data.User->club = userClub;
    data.User->clubName = clubName;
    data.UserClubRequests.clear();
    data.UserClubInvitations.clear();
    BadgeController::Instance().ClearAlerts("clubInvitations_");
    data.ListenOnClubChannel();
    LocalData::Instance().lastClubId = userClub.clubId;
    LocalData::Save();
}

void Leave() {
    DataController& data = Session();
    // An empty id is what counts as having no club. The rest of the record stays, including what
    // was used of the donation limit.
    data.User->club.clubId.clear();
    data.User->clubName.clear();
    data.ClubData = nullptr;
    data.StopListeningOnClubChannel();
}

void ReopenPanel() {
    auto* panel = MenuTabs::FindOpen<ClubPanelBase>();
    if (!panel) return;
    panel->Close([] {
        if (auto* open = MenuTabs::FindOpen<ClubPanelBase>()) open->Open();
    });
}

void LookForClub(std::function<void()> otherwise) {
    ClubService::GetUserClub([otherwise = std::move(otherwise)](
                                 ClubServiceResult, const std::shared_ptr<ClubData>& clubData, auto) {
        const User& user = *Session().User;
        const User* own = clubData ? FindBy(clubData->members, &User::id, user.id) : nullptr;
        // Also taken when the answer holds no club, or when the session has got one while the
        // answer was on its way; entering again would repeat the reset.
        if (!own || !user.club.clubId.empty()) {
            if (otherwise) otherwise();
            return;
        }
        Enter(own->club, clubData->club.name);
        // These dialogs may still offer joining or founding a club, which no longer fits.
        for (std::string_view view : {ClubInfoUIBase::VIEW, CreateClubUI::VIEW}) {
            if (BaseUI* dialog = Dialogs::FindMade(view)) dialog->Close();
        }
        ReopenPanel();
        if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
    });
}

}
