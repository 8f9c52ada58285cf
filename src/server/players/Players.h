// What several calls do with a player: their rights and queue, and the copies of their name and looks that
// others see.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Json.h"

namespace Brastel {

class Server;
class Store;
struct User;
struct UserRoom;

// From playing, for a time or for ever.
bool IsBanned(const User& user, DateTime now);
bool IsBannedForEver(const User& user);
bool IsOlderVersion(std::string_view version, std::string_view requiredVersion);

// Makes all the records of somebody who starts the game for the first time.
void MakePlayer(Server& server, const std::string& userId, std::string_view language);
// What is due before anybody looks at them: the new season.
void BringUpToDate(Server& server, const std::string& userId);
// All that is theirs, and their places with others. What they have built and run goes some at a time: the
// rest of it soon, by the job of OldCopies.h.
void DeletePlayer(Server& server, const std::string& userId);
// Some of it. Whether there may be more.
bool DeleteLevelsAndRuns(Server& server, const std::string& userId);

// As others get them. Moderators also read penalties and reports.
Json ToSentUser(const User& user, bool forModerators = false);

// Copies of their name and looks are renewed by the call that changes them.
void FillRoom(UserRoom& room, const User& user);
void RenewCopies(Server& server, const User& user);
// Friends read new names at once, and new looks when they start the game themselves.
void RenewOwnFriendship(Server& server, const std::string& userId);
void RenewFriendships(Server& server, const User& user);

// Their trophies count for their club.
void RenewClubOf(Server& server, const User& user);

// Whoever waits in any queue.
std::vector<std::string> ListWaiting(Store& store);
// Only this player leaves the queue; the group stays in it until nobody waits any more.
void LeaveQueue(Server& server, const std::string& userId);
// Who still waits is taken out: the client's screen of the queue closes.
void RemoveFromQueue(Server& server, const std::string& userId);

}
