// Clubs: members by roles, requests and invitations, shared materials, the league and the chat.
#include <algorithm>
#include <cmath>

#include "engine/base/Random.h"
#include "engine/base/Unicode.h"
#include "engine/data/Text.h"
#include "src/server/Call.h"
#include "src/server/players/Names.h"
#include "src/server/players/OldCopies.h"
#include "src/server/players/Players.h"
#include "src/server/players/Reports.h"
#include "src/server/social/ClubLeagues.h"
#include "src/server/social/Clubs.h"
#include "src/server/social/Lobbies.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/ClubCalls.h"

namespace Brastel {

namespace {

using enum ClubServiceResult;

// Serves the calls about clubs, from founding and joining to donations, the league and moderation.
// Handlers for members start with GetOwn and then RequireRole; the ways into a club go through
// RequireNoClub, or check the other player likewise. Membership is held on both sides, in the
// club's memberIds and in the member's User record, so joining and leaving go through EnterClub
// and LeaveClub, which take care of it. Many handlers first look whether the wanted state is
// already there and then simply succeed, so that a client can repeat a call. Changes to members
// and settings are then noted in the club's log.
constexpr size_t PAGE = 20;

// --- who may do what

const Club& GetOwn(const Call& call) {
    // Refuses both a player without a club and one whose club can't be found. The reference points
    // at the stored record.
    const std::string& id = call.GetUser().club.clubId;
    const Club* club = id.empty() ? nullptr : call.store.Find<Club>(id);
    if (!club) throw Refusal(NOT_IN_CLUB);
    return *club;
}

// Call GetOwn first, as the handlers here do: a player without a club then gets NOT_IN_CLUB and
// not a complaint about permissions. A banned player is refused whatever their role.
void RequireRole(const Call& call, ClubRole role) {
    RequireNoBan(call, USER_BANNED);
    if (!call.GetUser().club.HasPermissions(role)) throw Refusal(INSUFFICIENT_PERMISSIONS, 403);
}

bool HasClubs(const Call& call, const std::string& userId) {
    return Contains(call.store.Get<UserInventory>(userId).features, Feature::CLUBS);
}

// What all ways into a club ask of the caller.
void RequireNoClub(const Call& call) {
    // The order decides which error a player sees when several apply: ban, then locked feature,
    // then a club they already have.
    RequireNoBan(call, USER_BANNED);
    if (!HasClubs(call, call.userId)) throw Refusal(YOU_CANT_ACCESS_CLUBS);
    if (!call.GetUser().club.clubId.empty()) throw Refusal(YOU_ALREADY_HAVE_CLUB);
}

// With the id: a name that a moderator takes away goes here, too.
Json Named(const User& user) { return Json::Record({{"id", user.id}, {"displayName", user.displayName}}); }
Json DoneBy(const User& user) { return Json::Record({{"user", Named(user)}}); }
// byUser may be null, for instance when the inviter no longer exists. The entry then has no
// "byUser" at all.
Json DoneTo(const User& user, const User* byUser) {
    Json data = DoneBy(user);
    if (byUser) data.Set("byUser", Named(*byUser));
    return data;
}

// --- reading

Club Sent(const Call& call, const Club& club) {
    // What a club shows depends on who asks: ToSentClub is told whether the caller is a moderator.
    return ToSentClub(club, call.server.HasRight(call.userId, Right::MODERATOR));
}

std::tuple<Club, Json> GetClub(Call& call, const std::string& clubId) {
    const Club* club = call.store.Find<Club>(clubId);
    if (!club) throw Refusal(CLUB_NOT_FOUND);
    return {Sent(call, *club), DescribeMembers(call.store, *club)};
}

std::tuple<Json, ClubLeagueSeason> GetUserClub(Call& call) {
    // Called only for its refusal; the result isn't needed.
    GetOwn(call);
    return {DescribeClub(call.server, call.userId), GetNextClubLeagueSeason(call.server)};
}

// Lists the clubs of the season by trophies, best first, or by name if a search text is given. The
// filters aren't part of the stored lists, so clubs are read in batches and sorted out here until
// a page is full or the list ends.
std::vector<Club> GetClubs(
    Call& call, bool openOnly, bool hideFull, const std::string& wanted, const std::optional<Club>& last) {
    const std::string name = ToLower(Trim(wanted));
    const char* list = name.empty() ? "clubs.trophies" : "clubs.name";
    // Batches are much larger than a page, because the filters may drop most of a batch. The
    // season limits only the ranking; a search by name has no scope.
    ListQuery query{
        .scope = name.empty() ? std::to_string(call.server.SeasonNumber()) : "",
        .limit = 200,
        .descending = name.empty(),
        .prefix = name};
    // Must build the same key by which the chosen list is sorted, or the next batch would start at
    // the wrong place. RankOf joins trophies with the date of founding, and the id separates clubs
    // that are still equal.
    auto placeOf = [&](const Club& club) {
        return std::pair(
            name.empty() ? ListValue(RankOf(club.trophies, club.creationDate)) : club.nameSearch, club.id);
    };
    // The client sends back the whole last club, but only the fields that placeOf reads are used.
    if (last) query.after = placeOf(*last);
    std::vector<Club> clubs;
    while (true) {
        const std::vector<std::string> ids = call.store.List(list, query);
        for (const std::string& id : ids) {
            const auto& club = call.store.Get<Club>(id);
            // Moves on before the filter, for skipped clubs as well. If it moved only for clubs
            // that were taken, a batch of 200 full clubs would be read again and again without
            // end.
            query.after = placeOf(club);
            if ((openOnly && !club.isOpen) || (hideFull && club.isFull)) continue;
            clubs.push_back(Sent(call, club));
            // Leaves the inner loop only; the check below ends the outer one.
            if (clubs.size() == PAGE) break;
        }
        // A batch smaller than the limit was the last. With 200 ids and 5 hits the loop goes on;
        // with 37 ids it stops, however few hits there were.
        if (clubs.size() == PAGE || int(ids.size()) < query.limit) break;
    }
    return clubs;
}

// Gives one club for each record, in the same order, so the client can pair the two lists of the
// answer by position.
template <class T>
std::vector<Club> ClubsOf(const Call& call, const std::vector<T>& records) {
    std::vector<Club> clubs;
    for (const T& record : records) clubs.push_back(Sent(call, call.store.Get<Club>(record.clubId)));
    return clubs;
}

std::tuple<std::vector<Club>, std::vector<UserClubRequest>> GetRequestedClubs(Call& call) {
    const auto requests = GetRequests(call.store, "clubRequests.user", call.userId);
    return {ClubsOf(call, requests), requests};
}

std::tuple<std::vector<Club>, std::vector<UserClubInvitation>> GetInvitedClubs(Call& call) {
    const auto invitations = GetInvitations(call.store, "clubInvitations.user", call.userId);
    return {ClubsOf(call, invitations), invitations};
}

// The clubs go out whole, without the cut that Sent makes for other callers, so this route must
// stay reserved for moderators.
std::vector<Club> GetTopReportedClubs(Call& call, const std::string& lastClubId, int lastPendingReports) {
    ListQuery query{.limit = int(PAGE), .descending = true};
    if (!lastClubId.empty()) query.after = std::pair(ListValue(lastPendingReports), lastClubId);
    std::vector<Club> clubs;
    for (const std::string& id : call.store.List("clubs.reports", query))
        clubs.push_back(call.store.Get<Club>(id));
    return clubs;
}

std::vector<ClubLogEntry> GetClubLog(Call& call) {
    // A club that has no log yet gives an empty list, not an error.
    const ClubLog* log = call.store.Find<ClubLog>(GetOwn(call).id);
    return log ? log->entries : std::vector<ClubLogEntry>();
}

// --- founding and changing

// What the form of a club offers.
struct Settings {
    std::string name, description, clubIcon;
    ClubJoinType joinType;
    int requiredTrophies;
    Country country;
};

// Takes the settings by value and returns the cleaned ones. Callers must store the returned ones,
// since name and description may differ from what was sent.
Settings CheckSettings(Settings settings) {
    using namespace Constants;
    settings.name =
        ReadName(settings.name, MIN_CLUB_NAME_LENGTH, MAX_CLUB_NAME_LENGTH, CheckClubNameCharacters);
    settings.description = Cleaned(settings.description);
    Require(Unicode::Length(settings.description) <= MAX_CLUB_DESCRIPTION_LENGTH);
    Require(FindBy(GetCatalogues().clubIcons, &ClubIcon::id, settings.clubIcon));
    // Only the offered steps are allowed, not any number in between.
    Require(Contains(REQUIRED_TROPHIES, settings.requiredTrophies));
    return settings;
}

// nameSearch and isOpen are derived from name and joinType. GetClubs reads them, so whoever
// changes a club's name or type must keep them in step.
void Apply(const Settings& settings, Club& club) {
    club.name = settings.name;
    club.nameSearch = ToLower(settings.name);
    club.description = settings.description;
    club.clubIcon = settings.clubIcon;
    club.joinType = settings.joinType;
    club.isOpen = settings.joinType == ClubJoinType::OPEN;
    club.requiredTrophies = settings.requiredTrophies;
    club.country = settings.country;
}

// Expects the club to have its new name already. Members who carry that name are skipped, so a
// change of the description alone renews no copies.
void RenameMembers(const Call& call, const Club& club) {
    for (const std::string& id : club.memberIds) {
        User& member = call.store.Edit<User>(id);
        if (member.clubName == club.name) continue;
        member.clubName = club.name;
        RenewCopies(call.server, member);
    }
}

// Checks everything before the coins are taken. EnterClub then makes the caller the first member
// and admin and fills in the UserClub that is returned.
UserClub CreateClub(
    Call& call, const std::string& name, const std::string& description, const std::string& clubIcon,
    ClubJoinType joinType, int requiredTrophies, Country country) {
    const Settings settings =
        CheckSettings({name, description, clubIcon, joinType, requiredTrophies, country});
    RequireNoClub(call);
    if (HasRefusedWord(call.server, settings.name)) throw Refusal(BAD_CLUB_NAME);
    const int price = Constants::CLUB_CREATION_COST;
    if (call.GetInventory().coins < price) throw Refusal(NOT_ENOUGH_COINS);
    call.EditInventory().coins -= price;
    Club club;
    club.id = MakeId();
    club.founderUserId = call.userId;
    club.creationDate = call.now;
    club.season = call.server.SeasonNumber();
    club.league.leagueNum = 1;
    Apply(settings, club);
    // The club must be in the store before anybody can enter it. The log entry follows, for it
    // needs the stored club as well.
    EnterClub(call.server, call.store.Make<Club>(club.id, club), call.userId, ClubRole::ADMIN);
    AddLogEntry(call.server, club.id, ClubLogType::CLUB_CREATED, DoneBy(call.GetUser()));
    return call.GetUser().club;
}

void UpdateClub(
    Call& call, const std::string& name, const std::string& description, const std::string& clubIcon,
    ClubJoinType joinType, int requiredTrophies, Country country) {
    const Settings settings =
        CheckSettings({name, description, clubIcon, joinType, requiredTrophies, country});
    const Club& old = GetOwn(call);
    RequireRole(call, ClubRole::ADMIN);
    if (HasRefusedWord(call.server, settings.name)) throw Refusal(BAD_CLUB_NAME);
    // There is one price for both: changing name and country together costs as much as changing
    // one of them. Other settings are free.
    if (settings.name != old.name || settings.country != old.country) {
        const int price = Constants::CHANGE_CLUB_NAME_OR_COUNTRY_COST;
        if (call.GetInventory().diamonds < price) throw Refusal(NOT_ENOUGH_DIAMONDS);
        call.EditInventory().diamonds -= price;
    }
    // Must happen while the record still has the old name, that is before Apply.
    if (settings.name != old.name) KeepClubName(call.server, old);
    // A copy as text, because old refers to the stored record and may show the new values after
    // Apply.
    const std::string before = ToJson(old).ToString();
    Club& club = call.store.Edit<Club>(old.id);
    Apply(settings, club);
    // Saving the form without a change is no error, but leaves no entry in the log.
    if (ToJson(club).ToString() == before) return;
    RenameMembers(call, club);
    AddLogEntry(call.server, club.id, ClubLogType::CLUB_UPDATED, DoneBy(call.GetUser()));
}

// --- coming and going

// Who can't join at once has asked to.
using ClubOrRequest = std::tuple<bool, const UserClub*, const UserClubRequest*>;

// The answer is either membership or a request, with exactly one of the two pointers set. Being a
// member or having asked before is answered first, so repeating the call makes no second request
// and doesn't fail because the caller now has a club.
ClubOrRequest JoinClub(Call& call, const std::string& clubId) {
    // The id is made from club and player. There can be only one request for each pair, and it is
    // found without a search.
    const std::string requestId = ClubUserId(clubId, call.userId);
    auto joined = [&] { return ClubOrRequest(true, &call.GetUser().club, nullptr); };
    // Hands out the address of its argument, so it must get a record that lives in the store and
    // never a temporary one.
    auto requested = [](const UserClubRequest& request) { return ClubOrRequest(false, nullptr, &request); };
    Require(!clubId.empty());
    if (call.GetUser().club.clubId == clubId) return joined();
    if (const UserClubRequest* old = call.store.Find<UserClubRequest>(requestId)) return requested(*old);
    RequireNoClub(call);
    const Club* club = call.store.Find<Club>(clubId);
    if (!club) throw Refusal(CLUB_NOT_FOUND);
    if (club->joinType == ClubJoinType::CLOSED) throw Refusal(CLUB_CLOSED);
    if (club->isFull) throw Refusal(CLUB_FULL);
    if (call.GetUser().trophies < club->requiredTrophies) throw Refusal(NOT_ENOUGH_TROPHIES);
    // Closed clubs were refused above, so whoever isn't let in here goes on to a request.
    if (club->joinType == ClubJoinType::OPEN) {
        EnterClub(call.server, call.store.Edit<Club>(clubId), call.userId, ClubRole::MEMBER);
        AddLogEntry(call.server, clubId, ClubLogType::USER_JOINED, DoneBy(call.GetUser()));
        return joined();
    }
    // The check comes before the new request is made, so that with >= the number can reach the
    // maximum but not pass it. The limit below does the same for the club's side.
    if (call.store.Count("clubRequests.user", {.scope = call.userId}) >=
        Constants::MAX_REQUESTS_SENT_TO_CLUBS) {
        throw Refusal(YOU_SENT_TOO_MANY_REQUESTS);
    }
    if (call.store.Count("clubRequests.club", {.scope = clubId}) >= Constants::MAX_CLUB_RECEIVED_REQUESTS) {
        throw Refusal(CLUB_RECEIVED_TOO_MANY_REQUESTS);
    }
    return requested(call.store.Make<UserClubRequest>(
        requestId, {requestId, call.userId, clubId, call.server.clock.Stamp()}));
}

void LeaveOwnClub(Call& call) {
    // A copy, because leaving changes the record that it comes from, and the id is needed
    // afterwards.
    const std::string clubId = call.GetUser().club.clubId;
    if (clubId.empty()) return;
    const auto& club = call.store.Get<Club>(clubId);
    // An admin who is banned for ever can't run the club and doesn't count. If an admin shares a
    // club with plain members and such a banned admin, they must name another admin before they
    // can leave.
    const bool hasOtherAdmin = std::ranges::any_of(club.memberIds, [&](const std::string& id) {
        const User& member = call.store.Get<User>(id);
        return id != call.userId && member.club.role == ClubRole::ADMIN && !IsBannedForEver(member);
    });
    // The last member may always go, as nobody is left behind without an admin.
    if (club.memberIds.size() > 1 && !hasOtherAdmin) throw Refusal(NOT_ENOUGH_ADMINS);
    LeaveClub(call.server, call.userId);
    // The club may be dissolved when its last member leaves; then there is no log to write to.
    if (call.store.Find<Club>(clubId)) {
        AddLogEntry(call.server, clubId, ClubLogType::USER_LEFT, DoneBy(call.GetUser()));
    }
}

void CancelClubRequest(Call& call, const std::string& clubId) {
    const std::string id = ClubUserId(clubId, call.userId);
    if (!call.store.Find<UserClubRequest>(id)) throw Refusal(REQUEST_NOT_FOUND);
    call.store.Remove<UserClubRequest>(id);
}

UserClub AcceptClubInvitation(Call& call, const std::string& clubId) {
    Require(!clubId.empty());
    // Whoever is in this club already gets the membership back, even if the invitation is gone.
    if (call.GetUser().club.clubId != clubId) {
        // An invitation stands in for the join type and the required trophies: neither is checked
        // here, so an invited player can enter a closed club. Room in the club is still needed.
        RequireNoClub(call);
        const UserClubInvitation* invitation =
            call.store.Find<UserClubInvitation>(ClubUserId(clubId, call.userId));
        if (!invitation) throw Refusal(INVITATION_NOT_FOUND);
        if (call.store.Get<Club>(clubId).isFull) throw Refusal(CLUB_FULL);
        // The inviter may have deleted their account since. The player still gets in, and the log
        // then shows an ordinary joining.
        const User* inviter = call.store.Find<User>(invitation->inviterUserId);
        EnterClub(call.server, call.store.Edit<Club>(clubId), call.userId, ClubRole::MEMBER);
        AddLogEntry(
            call.server, clubId, inviter ? ClubLogType::USER_JOINED_BY_INVITATION : ClubLogType::USER_JOINED,
            DoneTo(call.GetUser(), inviter));
    }
    return call.GetUser().club;
}

void RejectClubInvitation(Call& call, const std::string& clubId) {
    call.store.Remove<UserClubInvitation>(ClubUserId(clubId, call.userId));
}

UserClubInvitation InviteUserToClub(Call& call, const std::string& otherId) {
    const User* other = call.store.Find<User>(otherId);
    Require(other && otherId != call.userId);
    const Club& club = GetOwn(call);
    const std::string id = ClubUserId(club.id, otherId);
    const UserClubInvitation* invitation = call.store.Find<UserClubInvitation>(id);
    // An invitation that is already there is returned as it is, without any check of role or
    // limits. It may also have come from another member.
    if (!invitation) {
        RequireRole(call, ClubRole::SENIOR);
        // A block gives the same error as a missing role, so the answer doesn't say outright that
        // one was blocked.
        if (call.store.Get<UserFriendship>(otherId).blockedUsers.Has(call.userId)) {
            throw Refusal(INSUFFICIENT_PERMISSIONS, 403);
        }
        if (!other->club.clubId.empty()) throw Refusal(USER_ALREADY_HAS_CLUB);
        if (!HasClubs(call, otherId)) throw Refusal(USER_CANT_ACCESS_CLUBS);
        if (club.isFull) throw Refusal(CLUB_FULL);
        if (call.store.Count("clubInvitations.user", {.scope = otherId}) >=
            Constants::MAX_INVITATIONS_RECEIVED_FROM_CLUBS) {
            throw Refusal(USER_RECEIVED_TOO_MANY_INVITATIONS);
        }
        if (call.store.Count("clubInvitations.club", {.scope = club.id}) >=
            Constants::MAX_CLUB_SENT_INVITATIONS) {
            throw Refusal(CLUB_SENT_TOO_MANY_INVITATIONS);
        }
        invitation = &call.store.Make<UserClubInvitation>(
            id, {id, otherId, club.id, call.server.clock.Stamp(), call.userId});
    }
    return *invitation;
}

void CancelClubInvitation(Call& call, const std::string& invitedUserId) {
    const std::string id = ClubUserId(GetOwn(call).id, invitedUserId);
    RequireRole(call, ClubRole::SENIOR);
    if (!call.store.Find<UserClubInvitation>(id)) throw Refusal(INVITATION_NOT_FOUND);
    call.store.Remove<UserClubInvitation>(id);
}

// The request may be old, so everything that could have changed since is checked again: whether
// the player has found another club, whether there is room and whether the trophies still suffice.
void AcceptClubRequest(Call& call, const std::string& otherId) {
    const User* other = call.store.Find<User>(otherId);
    Require(other);
    const Club& club = GetOwn(call);
    // Another senior may have accepted the player a moment ago. That counts as success.
    if (other->club.clubId == club.id) return;
    RequireRole(call, ClubRole::SENIOR);
    if (!other->club.clubId.empty()) throw Refusal(USER_ALREADY_HAS_CLUB);
    if (!call.store.Find<UserClubRequest>(ClubUserId(club.id, otherId))) throw Refusal(REQUEST_NOT_FOUND);
    if (club.isFull) throw Refusal(CLUB_FULL);
    if (other->trophies < club.requiredTrophies) throw Refusal(USER_DOESNT_HAVE_ENOUGH_TROPHIES);
    EnterClub(call.server, call.store.Edit<Club>(club.id), otherId, ClubRole::MEMBER);
    AddLogEntry(call.server, club.id, ClubLogType::USER_JOINED_BY_REQUEST, DoneTo(*other, &call.GetUser()));
}

void RejectClubRequest(Call& call, const std::string& requestingUserId) {
    const std::string id = ClubUserId(GetOwn(call).id, requestingUserId);
    RequireRole(call, ClubRole::SENIOR);
    if (!call.store.Find<UserClubRequest>(id)) throw Refusal(REQUEST_NOT_FOUND);
    call.store.Remove<UserClubRequest>(id);
}

void SetUserClubRole(Call& call, const std::string& memberId, ClubRole role) {
    // Nobody changes their own role. Since the caller must be an admin, at least that admin
    // remains after the call.
    Require(memberId != call.userId);
    const Club& club = GetOwn(call);
    RequireRole(call, ClubRole::ADMIN);
    if (!Contains(club.memberIds, memberId)) throw Refusal(USER_NOT_IN_CLUB);
    User& member = call.store.Edit<User>(memberId);
    // Setting the same role again is no error and writes no entry.
    if (member.club.role == role) return;
    member.club.role = role;
    Json data = DoneTo(member, &call.GetUser());
    data.Set("role", role);
    AddLogEntry(call.server, club.id, ClubLogType::USER_ROLE_CHANGED, std::move(data));
}

void RemoveUserFromClub(Call& call, const std::string& memberId) {
    const std::string clubId = GetOwn(call).id;
    Require(memberId != call.userId);
    const User* member = call.store.Find<User>(memberId);
    // Somebody who has already left needn't be removed, so this succeeds before any role is asked
    // for.
    if (!member || member->club.clubId != clubId) return;
    RequireRole(call, ClubRole::SENIOR);
    // Seniors can remove plain members only. To remove a senior or an admin takes an admin.
    if (member->club.role != ClubRole::MEMBER) RequireRole(call, ClubRole::ADMIN);
    LeaveClub(call.server, memberId);
    // Open invitations from the removed member go too, or people they chose could still come in.
    for (const UserClubInvitation& invitation : GetInvitations(call.store, "clubInvitations.club", clubId)) {
        if (invitation.inviterUserId == memberId) call.store.Remove<UserClubInvitation>(invitation.id);
    }
    AddLogEntry(call.server, clubId, ClubLogType::USER_REMOVED, DoneTo(*member, &call.GetUser()));
}

// --- materials

// Rare ones count as several common ones.
int WeightOf(const std::string& materialId) {
    // The weight is what a single piece takes from the donation limit.
    return Constants::GetMaterialDonationLimitIncrease(1, materialId);
}
// Whole-number division that rounds up: 40 at weight 3 is (40 + 2) / 3 = 14, where plain division
// would give 13. The weight must be above 0.
int RoundedUp(int amount, int weight) { return (amount + weight - 1) / weight; }

UserClubMaterialRequest CreateClubMaterialRequest(Call& call, const std::string& materialId) {
    const Club& club = GetOwn(call);
    RequireRole(call, ClubRole::MEMBER);
    Require(call.GetInventory().materials.Has(materialId));
    // One active request at a time. The search goes by player and not by club, so an active
    // request from a former club blocks a new one, too.
    for (const std::string& id : call.store.List("clubMaterialRequests.user", {.scope = call.userId})) {
        if (call.store.Get<UserClubMaterialRequest>(id).IsActive(call.now)) {
            throw Refusal(MATERIAL_REQUEST_ALREADY_EXISTS);
        }
    }
    User& user = call.EditUser();
    UserClubMaterialRequest request{MakeId(), user.id, club.id, materialId, call.server.clock.Stamp()};
    // Rare materials are asked for in smaller amounts. A base of 20 at weight 5 gives 4, and
    // rounding up keeps any positive base from turning into 0.
    request.requestedAmount =
        RoundedUp(Constants::GetMaterialRequestBaseAmount(user.league), WeightOf(materialId));
    user.club.requestedMaterials += request.requestedAmount;
    call.store.Make<UserClubMaterialRequest>(request.id, request);
    return request;
}

// How much of the material the giver can hand over now. The first reason for nothing is the error.
int GetDonation(const Call& call, const Club& club, const UserClubMaterialRequest& request, int wanted) {
    const User& giver = call.GetUser();
    const std::string& materialId = request.materialId;
    int amount = wanted;
    // Each step lowers the amount to its own maximum and throws as soon as nothing is left. If 50
    // are wanted, 30 are missing, the giver may add 10 more to this request, the donation limit
    // leaves 4, 7 are in stock and the receiver has room for 9, the result is 4.
    auto limit = [&](int most, ClubServiceResult problem) {
        amount = std::min(amount, most);
        if (amount <= 0) throw Refusal(problem);
    };
    // A request whose author has left the club counts as closed, even if it is still active.
    const bool isOpen = request.IsActive(call.now) && Contains(club.memberIds, request.userId);
    limit(isOpen ? request.requestedAmount - request.GetTotalDonatedAmount() : 0, MATERIAL_REQUEST_CLOSED);
    limit(
        Constants::GetMaterialDonationAmount(giver.league, materialId) -
            request.donatedAmount.GetOr(giver.id, 0),
        MAX_DONATION_ON_REQUEST_REACHED);
    // Rounds down, so that the limit isn't passed: 9 left at weight 5 allow 1 piece, while 4 left
    // allow none and refuse the donation.
    limit(
        (Constants::GetMaterialDonationLimit(giver.league) - giver.club.donationLimitCurrentAmount) /
            WeightOf(materialId),
        MATERIAL_DONATION_LIMIT_REACHED);
    limit(call.GetInventory().materials.GetOr(materialId, 0), NOT_ENOUGH_MATERIALS);
    const Material* material = GetCatalogues().FindMaterial(materialId);
    // A material that the catalogue doesn't have is treated as common.
    const int most = Constants::MATERIAL_LIMITS[material ? material->rarity : Rarity::COMMON];
    limit(
        most - call.store.Get<UserInventory>(request.userId).materials.GetOr(materialId, 0),
        USER_REACHED_MATERIAL_LIMIT);
    return amount;
}

// Hands over as much as GetDonation allows, which can be less than wanted, and rewards the giver
// for it. The answer holds all donations to the request so far, the amount given now, and the xp,
// coins and tokens earned.
std::tuple<OrderedMap<std::string, int>, int, int, int, int> DonateMaterial(
    Call& call, const std::string& requestId, int wanted) {
    Require(wanted >= 1 && wanted <= 500);
    const Club& club = GetOwn(call);
    RequireRole(call, ClubRole::MEMBER);
    const UserClubMaterialRequest* found = call.store.Find<UserClubMaterialRequest>(requestId);
    if (!found || found->clubId != club.id) throw Refusal(MATERIAL_REQUEST_NOT_FOUND);
    Require(found->userId != call.userId);
    User& giver = call.EditUser();
    // Must run before GetDonation, which reads the part of the limit already used and would
    // otherwise work with an outdated number.
    giver.club.UpdateDonationLimit(call.now);
    const int amount = GetDonation(call, club, *found, wanted);

    UserClubMaterialRequest& request = call.store.Edit<UserClubMaterialRequest>(requestId);
    UserInventory& from = call.EditInventory();
    // What the giver loses, the receiver gains, and the request counts the same amount for this
    // giver. The check above that the two are different players keeps anybody from earning rewards
    // with their own request.
    from.materials[request.materialId] -= amount;
    call.store.Edit<UserInventory>(request.userId).materials[request.materialId] += amount;
    request.donatedAmount[call.userId] += amount;
    giver.club.donatedMaterials += amount;
    // Limit and rewards go by weighted worth and not by pieces, so a few rare ones can count as
    // much as many common ones.
    const int worth = Constants::GetMaterialDonationLimitIncrease(amount, request.materialId);
    giver.club.donationLimitCurrentAmount += worth;

    const int xp = worth * Constants::CLUB_MATERIAL_DONATION_XP,
              coins = worth * Constants::CLUB_MATERIAL_DONATION_COINS;
    // Xp can bring tokens. They go into the pass of the running season, whose step has to be
    // updated with them.
    const int tokens = giver.AddXp(xp);
    from.coins += coins;
    UserPass& pass = from.GetUserPass(call.server.SeasonNumber());
    pass.tokens += tokens;
    if (const Pass* steps = GetCatalogues().passes.Find(pass.season)) pass.UpdateStep(*steps);
    return {request.donatedAmount, amount, xp, coins, tokens};
}

// --- league, chat, moderators

void SetParticipation(Call& call, bool participates, ClubServiceResult problem, ClubLogType entry) {
    // Shared by joining and leaving the league, which differ only in the flag, the error and the
    // log entry. If the club already stands as wanted, the call succeeds for any member at any
    // time.
    const Club& club = GetOwn(call);
    if (club.league.participating == participates) return;
    RequireRole(call, ClubRole::ADMIN);
    using enum ClubLeagueSeasonState;
    const ClubLeagueSeasonState state = GetClubLeagueSeason(call.server).state;
    const ClubLeagueSeason next = GetNextClubLeagueSeason(call.server);
    // The next season can still be NOT_STARTED after its start date has come. If it was to start
    // at 12:00, a change at 12:05 is refused, though the state alone would allow it.
    const bool areGroupsFormed = next.state == NOT_STARTED && next.startDate <= call.now;
    if ((state != NOT_STARTED && state != ENDED) || areGroupsFormed) throw Refusal(problem);
    call.store.Edit<Club>(club.id).league.participating = participates;
    AddLogEntry(call.server, club.id, entry, DoneBy(call.GetUser()));
}

void JoinClubLeague(Call& call) {
    SetParticipation(call, true, CLUB_LEAGUE_REGISTRATION_CLOSED, ClubLogType::JOINED_CLUB_LEAGUE);
}
void LeaveClubLeague(Call& call) {
    SetParticipation(call, false, CLUB_LEAGUE_ACTIVE, ClubLogType::LEFT_CLUB_LEAGUE);
}

void SendClubChatMessage(Call& call, const std::string& message) {
    const std::string text = ReadChatMessage(call, message);
    const Club& club = GetOwn(call);
    RequireRole(call, ClubRole::MEMBER);
    AddClubEvent(call.server, club.id, ClubChannelEventType::CHAT, DescribeChat(call.GetUser(), text));
}

Club& EditClub(Call& call, const std::string& id) {
    if (!call.store.Find<Club>(id)) throw Refusal(CLUB_NOT_FOUND);
    return call.store.Edit<Club>(id);
}

// One that was dissolved still stands in lists of past seasons.
void ResetClubName(Call& call, const std::string& clubId) {
    // May be null: for a dissolved club only the names kept elsewhere are taken away, and the call
    // ends there.
    const Club* old = call.store.Find<Club>(clubId);
    // Must come before TakeClubNamesAway, so that the current name is among those it takes away.
    if (old) KeepClubName(call.server, *old);
    if (!TakeClubNamesAway(call.server, clubId)) throw Refusal(CLUB_NOT_FOUND);
    if (!old) return;
    Club& club = call.store.Edit<Club>(clubId);
    club.name = "Club" + std::to_string(Random::Int(10000, 100000));
    club.nameSearch = ToLower(club.name);
    // Members carry the club's name in their own records, so the old one would live on there
    // without this.
    RenameMembers(call, club);
}

void ResetClubDescription(Call& call, const std::string& clubId) {
    EditClub(call, clubId).description.clear();
}

void ResetPendingReports(Call& call, const std::string& clubId) {
    Club& club = EditClub(call, clubId);
    ForgetReports(call.store, club.id, club.pendingReports);
}

}

void AddClubCalls(Routes& routes) {
    using Calls = ClubCalls<Served>;
    // PAYS keeps the answer for calls that would do harm if they ran twice: a repeated donation
    // would give the materials again. UpdateClub also costs diamonds but doesn't need it, because
    // on a repeat name and country are already as wanted and nothing is charged.
    constexpr RouteOptions PAYS{.keepsAnswer = true}, MODERATES{.right = Right::MODERATOR};
    routes.Add(Calls::GetClub, GetClub);
    routes.Add(Calls::GetUserClub, GetUserClub);
    routes.Add(Calls::GetClubs, GetClubs);
    routes.Add(Calls::GetRequestedClubs, GetRequestedClubs);
    routes.Add(Calls::GetInvitedClubs, GetInvitedClubs);
    routes.Add(Calls::GetTopReportedClubs, GetTopReportedClubs, MODERATES);
    routes.Add(Calls::GetClubLog, GetClubLog);
    routes.Add(Calls::CreateClub, CreateClub, PAYS);
    routes.Add(Calls::UpdateClub, UpdateClub);
    routes.Add(Calls::JoinClub, JoinClub);
    routes.Add(Calls::LeaveClub, LeaveOwnClub);
    routes.Add(Calls::CancelClubRequest, CancelClubRequest);
    routes.Add(Calls::AcceptClubInvitation, AcceptClubInvitation);
    routes.Add(Calls::RejectClubInvitation, RejectClubInvitation);
    routes.Add(Calls::InviteUserToClub, InviteUserToClub);
    routes.Add(Calls::CancelClubInvitation, CancelClubInvitation);
    routes.Add(Calls::AcceptClubRequest, AcceptClubRequest);
    routes.Add(Calls::RejectClubRequest, RejectClubRequest);
    routes.Add(Calls::SetUserClubRole, SetUserClubRole);
    routes.Add(Calls::RemoveUserFromClub, RemoveUserFromClub);
    routes.Add(Calls::CreateClubMaterialRequest, CreateClubMaterialRequest, PAYS);
    routes.Add(Calls::DonateMaterial, DonateMaterial, PAYS);
    routes.Add(Calls::JoinClubLeague, JoinClubLeague);
    routes.Add(Calls::LeaveClubLeague, LeaveClubLeague);
    routes.Add(Calls::SendClubChatMessage, SendClubChatMessage);
    routes.Add(Calls::ResetClubName, ResetClubName, MODERATES);
    routes.Add(Calls::ResetClubDescription, ResetClubDescription, MODERATES);
    routes.Add(Calls::ResetPendingReports, ResetPendingReports, MODERATES);
}

}
