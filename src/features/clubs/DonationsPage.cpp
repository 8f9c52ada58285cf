/*
 * Shows the player's donation limit and the club's open material requests, with the player's own
 * apart from the others. UpdateUI rebuilds all of it from the session, and a newly created request
 * gets there by being added to the session's club first, after which the open club panel is
 * updated.
 */
#include "src/features/clubs/DonationsPage.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/widgets/Countdown.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(DonationsPage)

namespace {

void CreateMaterialRequest(const std::string& materialId) {
    ClubService::CreateClubMaterialRequest(
        materialId, WhenAnswered(
                        [=] { CreateMaterialRequest(materialId); },
                        [](std::shared_ptr<UserClubMaterialRequest> request) {
                            ClubData* clubData = Session().ClubData.get();
                            // The club may be gone when the answer arrives, or the answer may
                            // carry no request; then nothing is added.
                            if (clubData && request) clubData->activeMaterialRequests.push_back(*request);
                            if (auto* panel = MenuTabs::FindOpen<ClubPanelBase>()) panel->UpdateUI();
                            Analytics::LogEvent(Analytics::EVENT_CREATE_MATERIAL_REQUEST);
                        }));
}

}

void DonationsPage::UpdateUI() {
    const DataController& data = Session();
    User& user = *data.User;
    // This has to come before the amount and the refresh date are read below. The countdown's
    // callback runs UpdateUI again, and so passes through here with a later time.
    user.club.UpdateDonationLimit(ServerTime::Now());
    limitLabel->SetText(Localization::Get(
        "limit_x_y", user.club.donationLimitCurrentAmount, Constants::GetMaterialDonationLimit(user.league)));
    Countdown::Show(
        *refreshLabel, user.club.nextDonationLimitRefreshDate, "refreshes_in_x", [this] { UpdateUI(); });

    // A copy, since it is filtered and sorted below while the session's list must stay whole. The
    // session must have a club here.
    std::vector<UserClubMaterialRequest> others = data.ClubData->activeMaterialRequests;
    const auto own = std::ranges::find(others, user.id, &UserClubMaterialRequest::userId);
    const bool hasOwn = own != others.end();
    newRequestGo->SetActive(!hasOwn);
    ownRequestItem->object->SetActive(hasOwn);
    // The request is copied out before erase_if, which would leave the iterator invalid.
    if (hasOwn) ownRequestItem->Initialize(UserClubMaterialRequest(*own));
    std::erase_if(others, [&](const auto& request) { return request.userId == user.id; });
    std::ranges::stable_sort(others, {}, &UserClubMaterialRequest::creationDate);
    requestPool->Set(others);
    // Shown only if nobody asks for anything. With just the player's own request, the list is
    // empty but the note stays hidden.
    noRequestsGo->SetActive(!hasOwn && others.empty());
}

void DonationsPage::OnClickCreateMaterialRequest() {
    const int amount = Constants::GetMaterialRequestBaseAmount(Session().User->league);
    Dialogs::Get<ChooseMaterialUIBase>().Open(amount, CreateMaterialRequest);
}

}
