/*
 * Fills one paged list from three sources: a filtered search, the player's requests and the
 * player's invitations. Show and Renew both take a new Pages object from GetPages, which holds the
 * function that asks the server and answers with rows. The search goes on page by page from the
 * last known club, while requests and invitations come whole in one answer and are also written to
 * the session.
 */
#include "src/features/clubs/ClubListPage.h"

#include <algorithm>

#include "engine/data/Text.h"
#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/features/clubs/ClubFormUI.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(ClubListPage)

namespace {

// The oldest first. Each club stands where its request or invitation does; one without the other is left out.
template <class Entry>
std::vector<ClubItemData> Pair(const std::vector<Club>& clubs, const std::vector<Entry>& entries) {
    std::vector<ClubItemData> rows;
    // Rows are paired by index, so both lists must be in the same order. Three clubs with two
    // entries give two rows.
    for (size_t n = 0; n < std::min(clubs.size(), entries.size()); ++n) {
        rows.push_back({clubs[n], entries[n].creationDate});
    }
    // The date can be read without a test because each row above got one from its entry. Rows of
    // the same date keep the order they came in.
    std::ranges::stable_sort(rows, {}, [](const ClubItemData& row) { return *row.date; });
    return rows;
}

void MarkAsSeen(const std::vector<UserClubInvitation>& invitations) {
    BadgeController::Instance().ClearAlerts("clubInvitations_");
    std::vector<std::string>& seen = LocalData::Instance().seenClubInvitations;
    const size_t seenBefore = seen.size();
    for (const UserClubInvitation& invitation : invitations) {
        if (!Contains(seen, invitation.id)) seen.push_back(invitation.id);
    }
    // Saves only if an id was added, so opening the tab again with the same invitations writes
    // nothing.
    if (seen.size() > seenBefore) LocalData::Save();
}

void FetchRequests(const std::vector<ClubItemData>&, Pages<ClubItemData>::Answer answer) {
    ClubService::GetRequestedClubs([answer](
                                       ClubServiceResult result, const std::vector<Club>& clubs,
                                       const std::vector<UserClubRequest>& requests) {
        // A failed answer leaves the session's earlier requests in place.
        if (result == ClubServiceResult::SUCCESS) Session().UserClubRequests = requests;
        // The last argument says that the list has ended, as there are no further pages to ask
        // for.
        answer(result, Pair(clubs, requests), true);
    });
}

void FetchInvitations(const std::vector<ClubItemData>&, Pages<ClubItemData>::Answer answer) {
    ClubService::GetInvitedClubs([answer](
                                     ClubServiceResult result, const std::vector<Club>& clubs,
                                     const std::vector<UserClubInvitation>& invitations) {
        if (result == ClubServiceResult::SUCCESS) {
            Session().UserClubInvitations = invitations;
            // Once the list has been fetched its invitations count as seen, and their alerts go.
            MarkAsSeen(invitations);
        }
        answer(result, Pair(clubs, invitations), true);
    });
}

}

void ClubListPage::OnCreate() { clubs.emplace(*clubList); }

void ClubListPage::Show(ClubTab tab) {
    const bool isSearch = tab == ClubTab::CLUB_LIST;
    filters->SetActive(isSearch);
    createGo->SetActive(isSearch && Session().User->club.clubId.empty());
    clubs->Show(GetPages(tab));
}

void ClubListPage::Renew(ClubTab tab) { clubs->Renew(GetPages(tab)); }

std::shared_ptr<ClubListPage::ClubPages> ClubListPage::GetPages(ClubTab tab) const {
    if (tab == ClubTab::CLUB_LIST) return FindClubs();
    // Whatever is neither the search nor the requests gets the invitations.
    return std::make_shared<ClubPages>(tab == ClubTab::REQUESTS ? FetchRequests : FetchInvitations);
}

void ClubListPage::OnChangeFilter() { Show(ClubTab::CLUB_LIST); }
void ClubListPage::OnClickCreateClub() { Dialogs::Get<CreateClubUI>().Open(); }

// Every change of the search is another list, so what comes for an older one is not seen.
std::shared_ptr<ClubListPage::ClubPages> ClubListPage::FindClubs() const {
    const std::string name(Trim(nameInputField->Text()));
    // The filters are copied into the function, so later pages belong to the same search even if
    // the controls have changed since.
    return std::make_shared<ClubPages>([name, openOnly = openOnlyToggle->IsOn(),
                                        hideFull = hideFullToggle->IsOn()](const auto& known, auto answer) {
        // The last known club tells the server where to go on; none asks for the first page.
        const auto last = known.empty() ? std::optional<Club>() : known.back().club;
        ClubService::GetClubs(
            openOnly, hideFull, name, last,
            [=, isFirst = known.empty()](ClubServiceResult result, const std::vector<Club>& page) {
                std::vector<ClubItemData> rows;
                for (const Club& club : page) rows.push_back({club});
                // A page that isn't full is the last one. If the total is an exact multiple of the
                // page size, one more, empty page is asked for before the list ends.
                answer(result, std::move(rows), page.size() < size_t(Constants::CLUB_BROWSER_ENTRY_COUNT));
                // Further pages of a search are not logged as browsing again, nor is a failed one.
                if (!isFirst || result != ClubServiceResult::SUCCESS) return;
                Analytics::LogEvent(
                    Analytics::EVENT_BROWSE_CLUBS,
                    {{"openOnly", openOnly}, {"hideFull", hideFull}, {"searchName", !name.empty()}});
            });
    });
}

}
