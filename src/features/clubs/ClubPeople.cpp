/*
 * Turns a club's members, requests and invitations into rows for the lists, and carries out what
 * officers choose from the menus of those rows. A row holds its menu as a function, so rights are
 * looked up when the menu is asked for and not when the row is built. A choice goes to the server
 * through ClubService, with one lambda that makes the same call again and one for success. Only
 * the success lambda touches the session's club, through ChangeClub, which then has an open club
 * panel redraw itself from the changed data.
 */
#include "src/features/clubs/ClubPeople.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/texts/DurationText.h"

namespace Brastel::ClubPeople {

namespace {

// What the server has confirmed is repeated on the session's club, as long as there is one.
template <class Change>
void ChangeClub(Change change) {
    // The club is fetched when the answer is there, not when the question was sent, since the
    // player may have no club any more by then. In that case the change is dropped.
    ClubData* clubData = Session().ClubData.get();
    if (!clubData) return;
    change(*clubData);
    // This comes after the change because the panel reads the session's club. With no panel open
    // the change still stands.
    if (auto* panel = MenuTabs::FindOpen<ClubPanelBase>()) panel->UpdateUI();
}

// Pair matches entries and users by their position, so both lists must lose the player together.
// Erasing from one alone would give the later entries the wrong players.
void RemoveRequests(ClubData& clubData, const std::string& userId) {
    std::erase_if(clubData.userClubRequests, [&](const auto& one) { return one.userId == userId; });
    std::erase_if(clubData.requestingUsers, [&](const User& user) { return user.id == userId; });
}
void RemoveInvitations(ClubData& clubData, const std::string& userId) {
    std::erase_if(clubData.userClubInvitations, [&](const auto& one) { return one.userId == userId; });
    std::erase_if(clubData.invitedUsers, [&](const User& user) { return user.id == userId; });
}
// The count and isFull change together here. With a limit of 50, going from 50 to 49 clears isFull
// and going back to 50 sets it.
void SetMemberCount(Club& club, int count) {
    club.memberCount = count;
    club.isFull = count >= Constants::MAX_CLUB_MEMBERS;
}

// --- Members ----------------------------------------------------------------------------------------------

void SetUserClubRole(const std::string& userId, ClubRole role) {
    Ask("set_club_role_confirm", [=] {
        // The lambdas copy userId and role, since the reference passed in may be gone when the
        // answer comes. Making the call again begins with the question once more.
        ClubService::SetUserClubRole(
            userId, role,
            WhenAnswered(
                [=] { SetUserClubRole(userId, role); },
                [=] {
                    ChangeClub([&](ClubData& clubData) {
                        // The member may have left the list in the meantime; then no role is
                        // changed.
                        if (User* member = FindBy(clubData.members, &User::id, userId))
                            member->club.role = role;
                    });
                    Analytics::LogEvent(Analytics::EVENT_SET_USER_CLUB_ROLE, {{"role", role}});
                }));
    });
}

// The question is asked by the menu in GetMemberOptions, so making this call again doesn't ask a
// second time.
void DoKick(const std::string& userId) {
    ClubService::RemoveUserFromClub(
        userId, WhenAnswered(
                    [=] { DoKick(userId); },
                    [=] {
                        ChangeClub([&](ClubData& clubData) {
                            // Everything below depends on the member still being listed. If not,
                            // the count and the trophies stay as they are and nobody is subtracted
                            // twice.
                            const User* member = FindBy(clubData.members, &User::id, userId);
                            if (!member) return;
                            Club& club = clubData.club;
                            SetMemberCount(club, club.memberCount - 1);
                            // The trophies must be taken off before the member is erased, as the
                            // pointer leads into the list that erase_if rearranges. A club with
                            // 9000 trophies that loses a member with 1200 is left with 7800.
                            club.trophies -= member->trophies;
                            std::erase(club.memberIds, userId);
                            std::erase_if(
                                clubData.members, [&](const User& user) { return user.id == userId; });
                            // The donations page lists these requests without looking at the
                            // members, so those of a removed member have to go too.
                            std::erase_if(clubData.activeMaterialRequests, [&](const auto& request) {
                                return request.userId == userId;
                            });
                        });
                        Analytics::LogEvent(Analytics::EVENT_REMOVE_USER_FROM_CLUB);
                    }));
}

// Compares the player's role with the member's as both are now. An admin gets promotion, demotion
// and kick for a senior; a senior gets only kick for a plain member, and nothing for another
// senior.
TooltipBuilder::Options GetMemberOptions(const std::string& userId) {
    const DataController& data = Session();
    const User* member = data.ClubData ? FindBy(data.ClubData->members, &User::id, userId) : nullptr;
    const UserClub& own = data.User->club;
    // There is no menu for the player's own row, nor for someone who is no longer in the session's
    // club.
    if (!member || userId == data.User->id) return {};
    TooltipBuilder::Options options;
    const auto addRole = [&](const char* key, ClubRole role) {
        options.push_back({.key = key, .callback = [=] { SetUserClubRole(userId, role); }});
    };
    const bool isAdmin = own.HasPermissions(ClubRole::ADMIN);
    if (isAdmin && member->club.role == ClubRole::MEMBER) addRole("promote_to_senior", ClubRole::SENIOR);
    if (isAdmin && member->club.role == ClubRole::SENIOR) {
        addRole("promote_to_admin", ClubRole::ADMIN);
        addRole("demote_to_member", ClubRole::MEMBER);
    }
    if (isAdmin && member->club.role == ClubRole::ADMIN) addRole("demote_to_senior", ClubRole::SENIOR);
    // Admins can kick members of any role, other admins included. Seniors can kick only plain
    // members.
    if (isAdmin || (own.HasPermissions(ClubRole::SENIOR) && member->club.role == ClubRole::MEMBER)) {
        options.push_back(
            {.key = "kick",
             .callback = [=] { Ask("kick_club_member_confirm", [=] { DoKick(userId); }); },
             .type = TooltipOptionType::DANGER_BUTTON});
    }
    return options;
}

// --- Requests ---------------------------------------------------------------------------------------------

void AcceptRequest(const User& user) {
    ClubService::AcceptClubRequest(
        user.id, WhenAnswered(
                     [=] { AcceptRequest(user); },
                     [=] {
                         ChangeClub([&](ClubData& clubData) {
                             Club& club = clubData.club;
                             // Count and trophies are kept by hand on both ways in and out: this
                             // adds what DoKick takes off.
                             SetMemberCount(club, club.memberCount + 1);
                             club.trophies += user.trophies;
                             if (!Contains(club.memberIds, user.id)) club.memberIds.push_back(user.id);
                             // The copied user brings along whatever club fields it had, so they
                             // are set anew for a fresh member, with the join date on the server's
                             // clock. The reference holds only until members grows again.
                             User& member = clubData.members.emplace_back(user);
                             member.club.clubId = club.id;
                             member.club.role = ClubRole::MEMBER;
                             member.club.joinDate = ServerTime::Now();
                             member.club.requestedMaterials = member.club.donatedMaterials = 0;
                             // A player can have asked and been invited at once. Both are settled
                             // by joining, so both are removed.
                             RemoveRequests(clubData, user.id);
                             RemoveInvitations(clubData, user.id);
                         });
                         Analytics::LogEvent(Analytics::EVENT_ACCEPT_CLUB_REQUEST);
                     }));
}

void RejectRequest(const std::string& userId) {
    ClubService::RejectClubRequest(
        userId, WhenAnswered(
                    [=] { RejectRequest(userId); },
                    [=] {
                        // Only the request goes; an invitation to the same player stays.
                        ChangeClub([&](ClubData& clubData) { RemoveRequests(clubData, userId); });
                        Analytics::LogEvent(Analytics::EVENT_REJECT_CLUB_REQUEST);
                    }));
}

TooltipBuilder::Options GetRequestOptions(const User& user) {
    if (!Session().User->club.HasPermissions(ClubRole::SENIOR)) return {};
    // Accepting needs the whole user, to add to the members and to the trophies. Rejecting needs
    // just the id.
    return {
        {.key = "accept_club_request", .callback = [=] { AcceptRequest(user); }},
        {.key = "reject_club_request", .callback = [id = user.id] { RejectRequest(id); }}};
}

// --- Rows -------------------------------------------------------------------------------------------------

// Each player stands where the request or invitation does; one without the other is left out.
template <class Entry>
std::vector<PlayerItemData> Pair(
    const std::vector<User>& users, const std::vector<Entry>& entries, bool isRequest) {
    // The pointers lead into the caller's list, which outlives this call, so users are copied only
    // into the rows.
    std::vector<std::pair<DateTime, const User*>> pairs;
    for (size_t n = 0; n < std::min(users.size(), entries.size()); ++n) {
        pairs.emplace_back(entries[n].creationDate, &users[n]);
    }
    // Sorts by date alone, and equal dates keep their order. Users A and B with entries dated 20
    // and 10 come out as B, A.
    std::ranges::stable_sort(pairs, {}, [](const auto& pair) { return pair.first; });
    std::vector<PlayerItemData> rows;
    for (const auto& [date, user] : pairs) {
        PlayerItemData& row = rows.emplace_back();
        row.user = BasicUser(*user);
        row.line = StringUtils::GetAgoString(date, ServerTime::Now());
        row.league = user->league;
        row.trophies = user->trophies;
        // The menu keeps its own copy of the user, because the lists may have changed by the time
        // it opens. Invitations get no menu.
        if (isRequest) row.options = [user = *user] { return GetRequestOptions(user); };
    }
    return rows;
}

}

std::vector<PlayerItemData> GetMembers(const std::vector<User>& members, bool isOwnClub) {
    std::vector<const User*> sorted;
    for (const User& member : members) sorted.push_back(&member);
    // Sorting pointers leaves the caller's list in its order and avoids moving whole users.
    // Trophies of 300, 900 and 300 become 900, then the two with 300 in the order they came.
    std::ranges::stable_sort(sorted, std::greater(), [](const User* member) { return member->trophies; });
    std::vector<PlayerItemData> rows;
    for (const User* member : sorted) {
        PlayerItemData& row = rows.emplace_back();
        row.user = BasicUser(*member);
        row.user.clubName.clear();  // they all have the same
        if (member->club.role != ClubRole::MEMBER) row.tag = GetText(member->club.role);
        row.materials = member->club.donatedMaterials;
        row.league = member->league;
        row.trophies = member->trophies;
        row.showsPresence = isOwnClub;
        // Only the id is kept, so GetMemberOptions finds the member's present role, even after a
        // promotion.
        if (isOwnClub) row.options = [userId = member->id] { return GetMemberOptions(userId); };
    }
    return rows;
}

std::vector<PlayerItemData> GetRequests(const ClubData& clubData) {
    return Pair(clubData.requestingUsers, clubData.userClubRequests, true);
}
std::vector<PlayerItemData> GetInvitations(const ClubData& clubData) {
    return Pair(clubData.invitedUsers, clubData.userClubInvitations, false);
}

}
