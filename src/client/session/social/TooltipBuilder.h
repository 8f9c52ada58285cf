// The context menus of players and clubs, wherever one is pressed for long: the caller's own options, and
// what everybody, or a moderator, can do with it. That of levels is in LevelMenu.h.
//
//     TooltipBuilder::ShowUserTooltip(user.id, *object, {{.key = "kick", .callback = ...}});
#pragma once

#include <string>
#include <vector>

#include "src/client/ui/popups/TooltipController.h"

namespace Brastel {

// Where options stand, from the top. Options of callers come first.
DESCRIBED_ENUM(
    TooltipOrder, SPECIFIC, GLOBAL, MOD_COPY_IDS, MOD_SPECIFIC, ADMIN_SPECIFIC, MOD_GLOBAL, ADMIN_GLOBAL)

struct UserTooltipParams {
    std::string runId, raceId, eventId, messageText;  // what a report may concern; each may be empty
    TooltipSide side = TooltipSide::RIGHT;
};

namespace TooltipBuilder {

using Options = std::vector<TooltipOption>;

void ShowUserTooltip(
    const std::string& userId, const Object& element, Options options = {},
    const UserTooltipParams& tooltipParams = {});
void ShowClubTooltip(const std::string& clubId, const Object& element, Options options = {});
// The caller's options alone; nothing without any. Here, as in all of them, an option that names a role is
// left out for everybody else.
void ShowGenericTooltip(const Object& element, Options options, TooltipSide side);

// What the options do.
void ShowUser(const std::string& userId);
void ShowClub(const std::string& clubId);
void AddFriend(const std::string& userId);
void RemoveFriend(const std::string& userId, bool confirm);  // also a request, of either side
void BlockUser(const std::string& userId);
void UnblockUser(const std::string& userId);
void InviteUserToClub(const std::string& userId);
void CancelClubInvitation(const std::string& userId);
void Copy(const std::string& text);

// Moderators alone get these; the backend checks it.
void OpenPenalties(const std::string& userId);
void ResetUserDisplayName(const std::string& userId);
void ResetClubName(const std::string& clubId);
void ResetClubDescription(const std::string& clubId);

}
}
