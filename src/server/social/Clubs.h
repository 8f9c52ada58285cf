// Clubs: who is in them, what they remember, and what their members see.
#pragma once

#include <string>

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;

// Into a club, in one of the four ways: founding, joining, an accepted invitation, an accepted request.
void EnterClub(Server& server, Club& club, const std::string& userId, ClubRole role);
// With the last member the club goes.
void LeaveClub(Server& server, const std::string& userId);
// An admin who is banned for ever can't lead any more, nor go. Without another one the longest senior leads,
// else the longest member.
void ReplaceBannedAdmin(Server& server, const std::string& userId);

// As others get it. Moderators also read how many reports wait.
Club ToSentClub(const Club& club, bool forModerators);
Json DescribeMembers(Store& store, const Club& club);  // who has been there longest comes first
// All about the player's own club; null without one.
Json DescribeClub(Server& server, const std::string& userId);

void AddLogEntry(Server& server, const std::string& clubId, ClubLogType type, Json data);
void AddClubEvent(Server& server, const std::string& clubId, ClubChannelEventType type, Json data);

std::vector<UserClubRequest> GetRequests(Store& store, const char* list, const std::string& scope);
std::vector<UserClubInvitation> GetInvitations(Store& store, const char* list, const std::string& scope);
inline std::string ClubUserId(const std::string& clubId, const std::string& userId) {
    return clubId + "." + userId;
}

}
