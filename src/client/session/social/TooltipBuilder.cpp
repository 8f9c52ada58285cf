/*
 * Builds the menus that hang at players and clubs and carries out what is chosen there. The menu
 * functions add their entries to those the caller brought, and ShowGenericTooltip drops the ones
 * the player has no role for before it opens the rest. Most actions call a service and hand it two
 * functions: one that makes the same call again and one for a good answer. The latter brings the
 * session's own records up to date first and then refreshes what is open, so menus built
 * afterwards offer the right entries without loading anything.
 */
#include "src/client/session/social/TooltipBuilder.h"

#include <algorithm>

#include "engine/platform/Clipboard.h"
#include "src/client/backend/calls/ClubService.h"
#include "src/client/backend/calls/FriendshipService.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/RenewDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/records/social/Friendship.h"

namespace Brastel::TooltipBuilder {

namespace {

using enum TooltipOrder;
using Action = std::function<void()>;

// --- Menus ------------------------------------------------------------------------------------------------

void Add(Options& options, const std::string& key, TooltipOrder order, Action action) {
    options.push_back({.key = key, .callback = std::move(action), .order = int(order)});
}
// The role is only a mark here. Entries are added for everybody, and ShowGenericTooltip takes them
// out again.
void AddForModerators(Options& options, const std::string& key, TooltipOrder order, Action action) {
    options.push_back(
        {.key = key,
         .callback = std::move(action),
         .role = TooltipOptionRole::MODERATOR,
         .order = int(order)});
}

// The backend checks it, too.
bool HasRole(TooltipOptionRole role) {
    using enum TooltipOptionRole;
    if (role == NONE) return true;  // also in editors, without a session
    const User& user = *Session().User;
    // A role not named here falls to the last case and needs an admin, so a newly added one starts
    // out closed to everybody else.
    return role == LEVEL_REVIEWER ? user.dailyLevelReviewer
           : role == MODERATOR    ? user.IsModerator()
                                  : user.admin;
}

// Each tie brings its own way out, and only a player without one of the three can be asked.
// Somebody found in `requests` alone, for instance, gets just "cancel_request".
void AddFriendOptions(Options& options, const std::string& userId, const UserFriendship& friendship) {
    const bool isFriend = friendship.friends.Has(userId), isAsked = friendship.requests.Has(userId),
               hasAsked = friendship.invitations.Has(userId);
    if (isFriend) Add(options, "remove_friend", GLOBAL, [=] { RemoveFriend(userId, true); });
    if (isAsked) Add(options, "cancel_request", GLOBAL, [=] { RemoveFriend(userId, false); });
    if (hasAsked) {
        // Accepting is the same call as asking. AddFriend sees from the answer whether a
        // friendship came of it.
        Add(options, "accept_request", GLOBAL, [=] { AddFriend(userId); });
        Add(options, "reject_request", GLOBAL, [=] { RemoveFriend(userId, false); });
    }
    if (!isFriend && !isAsked && !hasAsked) Add(options, "add_friend", GLOBAL, [=] { AddFriend(userId); });
}

void AddClubOption(Options& options, const std::string& userId) {
    const DataController& data = Session();
    // Inviting takes a loaded club and the permissions of a senior in it.
    if (!data.ClubData || !data.User->club.HasPermissions(ClubRole::SENIOR)) return;
    if (std::ranges::count(data.ClubData->club.memberIds, userId) > 0) return;
    if (FindBy(data.ClubData->userClubRequests, &UserClubRequest::userId, userId)) return;  // who waits there
    // An invited player gets the way back in place of a second invitation. The list is kept up to
    // date by InviteUserToClub and CancelClubInvitation.
    if (FindBy(data.ClubData->userClubInvitations, &UserClubInvitation::userId, userId)) {
        Add(options, "cancel_invitation", GLOBAL, [=] { CancelClubInvitation(userId); });
    } else {
        Add(options, "invite_to_club", GLOBAL, [=] { InviteUserToClub(userId); });
    }
}

// --- Actions ----------------------------------------------------------------------------------------------

void Count(const char* event) { Analytics::LogEvent(event); }

// A player who never had a friend has no record of them yet.
UserFriendship& OwnFriendship() {
    // A reference to the session's own pointer, so that a record made here stays in the session
    // and isn't lost with this call.
    std::shared_ptr<UserFriendship>& own = Session().UserFriendship;
    if (!own) own = std::make_shared<UserFriendship>();
    return *own;
}

// What the player is told once their tie to the other is cut. Asked before, as the live database may empty
// the entries sooner than the answer comes.
std::vector<const char*> GetRemovalTexts(const std::string& userId) {
    const UserFriendship& own = OwnFriendship();
    // One text for each list that holds the player; empty if there was no tie, and then nothing is
    // told.
    std::vector<const char*> texts;
    if (own.friends.Has(userId)) texts.push_back("remove_friend_success");
    if (own.requests.Has(userId)) texts.push_back("cancel_request_success");
    if (own.invitations.Has(userId)) texts.push_back("reject_request_success");
    return texts;
}

// The texts travel along with a repeated call instead of being gathered again, as the entries they
// come from may be gone by then.
void DoRemoveFriend(const std::string& userId, const std::vector<const char*>& texts) {
    FriendshipService::RemoveFriend(
        userId, WhenAnswered(
                    [=] { DoRemoveFriend(userId, texts); },
                    [=] {
                        UserFriendship& own = OwnFriendship();
                        // The service has one call for cutting a tie of whatever kind, so the
                        // player is taken out of all three lists.
                        own.friends.Remove(userId);
                        own.requests.Remove(userId);
                        own.invitations.Remove(userId);
                        for (const char* text : texts) ShowToast(text);
                        Refresh<FriendsUIBase>();
                        Count(Analytics::EVENT_REMOVE_FRIEND);
                    }));
}

// In the lists from which moderators reset one.
void ShowNewName() {
    Renew<RunBrowserUIBase>();
    Renew<LeaderboardUIBase>();
    Renew<ReportsUIBase>();
    // The club panel is looked up among the tabs of the menu and may not be open, unlike the lists
    // above, which are renewed by their type.
    if (auto* clubs = MenuTabs::FindOpen<ClubPanelBase>()) clubs->Renew();
    ShowToast("reset_success");
}

}

void ShowUserTooltip(
    const std::string& userId, const Object& element, Options options,
    const UserTooltipParams& tooltipParams) {
    const DataController& data = Session();
    const bool isOther = userId != data.User->id;
    // Null for the player themselves, whose menu thereby gets neither friend nor block entries.
    const UserFriendship* friendship = isOther ? data.UserFriendship.get() : nullptr;
    Add(options, "view_profile", GLOBAL, [=] { ShowUser(userId); });
    if (friendship) AddFriendOptions(options, userId, *friendship);
    if (isOther) {
        AddClubOption(options, userId);
        // Takes copies of the id and of the parameters, since the entry is chosen after this
        // function has returned and its references may be gone.
        Add(options, "report", GLOBAL, [=] {
            Dialogs::Get<UserReportUIBase>().Open(
                userId, tooltipParams.runId, tooltipParams.raceId, tooltipParams.eventId,
                tooltipParams.messageText);
        });
    }
    // Exactly one of the two is offered when there is a record of friendships.
    if (friendship && friendship->blockedUsers.Has(userId)) {
        Add(options, "unblock", GLOBAL, [=] { UnblockUser(userId); });
    } else if (friendship) {
        Add(options, "block", GLOBAL, [=] { BlockUser(userId); });
    }
    // Added for the player's own row as well; the entries that need another player were settled
    // above.
    AddForModerators(options, "copy_player_id", MOD_COPY_IDS, [=] { Copy(userId); });
    AddForModerators(options, "reset_name", MOD_GLOBAL, [=] { ResetUserDisplayName(userId); });
    AddForModerators(options, "penalties", MOD_GLOBAL, [=] { OpenPenalties(userId); });
    ShowGenericTooltip(element, std::move(options), tooltipParams.side);
}

void ShowClubTooltip(const std::string& clubId, const Object& element, Options options) {
    Add(options, "report", SPECIFIC, [=] { Dialogs::Get<ClubReportUIBase>().Open(clubId); });
    AddForModerators(options, "copy_club_id", MOD_COPY_IDS, [=] { Copy(clubId); });
    AddForModerators(options, "reset_name", MOD_GLOBAL, [=] { ResetClubName(clubId); });
    AddForModerators(options, "reset_description", MOD_GLOBAL, [=] { ResetClubDescription(clubId); });
    ShowGenericTooltip(element, std::move(options), TooltipSide::RIGHT);
}

void ShowGenericTooltip(const Object& element, Options options, TooltipSide side) {
    // Sifted before the check for an empty menu: if a list had only moderators' entries, other
    // players would get no menu at all instead of an empty one.
    std::erase_if(options, [](const TooltipOption& option) { return !HasRole(option.role); });
    if (options.empty()) return;
    TooltipController::Instance().Open(element, side, true, std::move(options));
}

// --- What everybody can do --------------------------------------------------------------------------------

void ShowUser(const std::string& userId) {
    UserService::GetUserProfile(
        userId, WhenAnswered(
                    [=] { ShowUser(userId); },
                    [](std::shared_ptr<UserProfile> profile) {
                        // An answer can be good and still bring no profile, which is told like a
                        // player who wasn't found.
                        if (!profile) return ShowProblem(UserServiceResult::USER_NOT_FOUND);
                        Dialogs::Get<ProfileUIBase>().Open(std::move(profile), false);
                    }));
}

// Of a player it is opened from the profile, which it takes the place of.
void ShowClub(const std::string& clubId) {
    ClubService::GetClub(
        clubId, WhenAnswered(
                    [=] { ShowClub(clubId); },
                    [](std::shared_ptr<Club> club, const std::vector<User>& members) {
                        if (!club) return ShowProblem(ClubServiceResult::CLUB_NOT_FOUND);
                        // Closed only once the club is there, so a failed call leaves the player
                        // on the profile they came from.
                        if (auto* profile = Dialogs::FindOpen<ProfileUIBase>()) {
                            profile->Close();
                        }
                        Dialogs::Get<ClubInfoUIBase>().Open(*club, members);
                    }));
}

void AddFriend(const std::string& userId) {
    FriendshipService::AddFriend(
        userId, WhenAnswered(
                    [=] { AddFriend(userId); },
                    [=](std::shared_ptr<FriendRequest> request, std::shared_ptr<Friendship> friendship) {
                        UserFriendship& own = OwnFriendship();
                        // The answer says what became of the call. A request means that the other
                        // player still has to agree. A friendship means that the tie is complete,
                        // so an invitation of theirs moves over to the friends.
                        if (request) {
                            own.requests.Set(userId, *request);
                            ShowToast("request_sent");
                        } else if (friendship) {
                            own.invitations.Remove(userId);
                            own.friends.Set(userId, *friendship);
                            ShowToast("add_friend_success");
                        }
                        Refresh<FriendsUIBase>();
                        Count(Analytics::EVENT_ADD_FRIEND);
                    }));
}

void RemoveFriend(const std::string& userId, bool confirm) {
    // The texts are gathered when this runs, thus after the player has agreed and not when the
    // question opens. They fit the ties of that moment.
    const auto remove = [=] { DoRemoveFriend(userId, GetRemovalTexts(userId)); };
    // Only ending a friendship asks first in the menu; cancelling and rejecting a request come
    // with false and go ahead at once.
    confirm ? Ask("friend_remove_confirm", remove) : remove();
}

void BlockUser(const std::string& userId) {
    FriendshipService::BlockUser(
        userId, WhenAnswered(
                    [=] { BlockUser(userId); },
                    [=](std::shared_ptr<BlockedUser> blocked) {
                        // Without a record in the answer the list stays as it is, and the menu
                        // goes on offering "block".
                        if (blocked) {
                            OwnFriendship().blockedUsers.Set(userId, *blocked);
                        }
                        ShowToast("block_success");
                        Refresh<FriendsUIBase>();
                        Count(Analytics::EVENT_BLOCK_USER);
                    }));
}

void UnblockUser(const std::string& userId) {
    FriendshipService::UnblockUser(
        userId, WhenAnswered(
                    [=] { UnblockUser(userId); },
                    [=] {
                        // From here on the menu offers "block" again, as it looks in this list.
                        OwnFriendship().blockedUsers.Remove(userId);
                        ShowToast("unlock_success");
                        Refresh<FriendsUIBase>();
                        Count(Analytics::EVENT_UNBLOCK_USER);
                    }));
}

void InviteUserToClub(const std::string& userId) {
    ClubService::InviteUserToClub(
        userId, WhenAnswered(
                    [=] { InviteUserToClub(userId); },
                    [](std::shared_ptr<UserClubInvitation> invitation) {
                        // Fetched when the answer comes, not before: the player may have left the
                        // club meanwhile, and then there is no list to add to.
                        ClubData* clubData = Session().ClubData.get();
                        if (clubData && invitation) clubData->userClubInvitations.push_back(*invitation);
                        Count(Analytics::EVENT_INVITE_USER_TO_CLUB);
                    }));
}

void CancelClubInvitation(const std::string& userId) {
    ClubService::CancelClubInvitation(
        userId, WhenAnswered(
                    [=] { CancelClubInvitation(userId); },
                    [=] {
                        if (ClubData* clubData = Session().ClubData.get()) {
                            // An invited player stands in two lists, once as an invitation and
                            // once as a user. Both must lose them, or the two would no longer
                            // match.
                            std::erase_if(clubData->userClubInvitations, [&](const auto& one) {
                                return one.userId == userId;
                            });
                            std::erase_if(
                                clubData->invitedUsers, [&](const User& user) { return user.id == userId; });
                        }
                        // Drawn only after both lists have changed. A closed panel is left alone.
                        if (auto* panel = MenuTabs::FindOpen<ClubPanelBase>()) panel->UpdateUI();
                        Count(Analytics::EVENT_CANCEL_CLUB_INVITATION);
                    }));
}

void Copy(const std::string& text) {
    Clipboard::Set(text);
    ShowToast("copied");
}

// --- What moderators can do -------------------------------------------------------------------------------

void OpenPenalties(const std::string& userId) {
    // No function to repeat the call is given here, nor in the resets below; the moderator chooses
    // the entry again.
    UserService::GetUser(userId, WhenAnswered(nullptr, [](std::shared_ptr<User> user) {
                             if (!user) return ShowProblem(UserServiceResult::USER_NOT_FOUND);
                             Dialogs::Get<ManagePenaltiesUIBase>().Open(*user);
                         }));
}

void ResetUserDisplayName(const std::string& userId) {
    // The request is made inside the question's callback, so nothing is sent until the moderator
    // agrees.
    Ask("reset_name_confirm",
        [=] { UserService::ResetUserDisplayName(userId, WhenAnswered(nullptr, ShowNewName)); });
}

void ResetClubName(const std::string& clubId) {
    // Shares its ending with the reset of a player's name, so the same open lists are renewed for
    // both.
    Ask("reset_club_name_confirm",
        [=] { ClubService::ResetClubName(clubId, WhenAnswered(nullptr, ShowNewName)); });
}

void ResetClubDescription(const std::string& clubId) {
    Ask("reset_club_description_confirm", [=] {
        // Tells only that it is done; unlike the name resets it renews no open list.
        ClubService::ResetClubDescription(clubId, WhenAnswered(nullptr, [] { ShowToast("reset_success"); }));
    });
}

}
