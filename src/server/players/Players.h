// What several calls do with a player: his rights, his queue, and the copies of his name and looks that
// others see.
#pragma once

#include <string>
#include <string_view>

#include "engine/data/DateTime.h"
#include "engine/data/Json.h"

namespace Brastel {

class Server;
struct User;
struct UserRoom;

// From playing, for a time or for ever.
bool IsBanned(const User& user, DateTime now);
bool IsOlderVersion(std::string_view version, std::string_view requiredVersion);

// Makes all the records of somebody who starts the game for the first time.
void MakePlayer(Server& server, const std::string& userId, std::string_view language);
// What is due before anybody looks at him: the new season.
void BringUpToDate(Server& server, const std::string& userId);
// All that is his, and his places with others.
void DeletePlayer(Server& server, const std::string& userId);

// As others get him. Moderators also read his penalties and reports.
Json ToSentUser(const User& user, bool forModerators = false);

// Copies of his name and looks are renewed by the call that changes them.
void FillRoom(UserRoom& room, const User& user);
void RenewCopies(Server& server, const User& user);
// Friends read new names and looks when they start the game themselves, or at once when a name had to go.
void RenewOwnFriendship(Server& server, const std::string& userId);
void RenewFriendships(Server& server, const User& user);
// Runs of teams, lists of past seasons and entries of contests are for good: only a name that had to go, or a
// player who has gone, changes them.
void RenewOldCopies(Server& server, const User& user);

// His trophies count for his club.
void RenewClubOf(Server& server, const User& user);

// The player himself leaves his queue; his group stays in it until nobody waits any more.
void LeaveQueue(Server& server, const std::string& userId);
// Who still waits is taken out: his screen of the queue closes.
void RemoveFromQueue(Server& server, const std::string& userId);

}
