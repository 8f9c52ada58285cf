// Copies of players and clubs that are for good: in runs, cups, past seasons and entries of contests. Only a
// name that had to go, or a player who has gone, changes them. No list names them, so whole collections are
// read, some records at a time after the call.
#pragma once

#include <string>

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;

// Whose copies are old, and since when: of a player under their id, of a club under an id of its own.
struct OldCopies {
    DateTime date;                 // none while a club's older name stays where it stands
    std::string clubId, clubName;  // as it was called
};
DESCRIBE(OldCopies, date, clubId, clubName)
template <>
struct Collection<OldCopies> {
    static constexpr const char* NAME = "oldCopies";
    // oldCopies.club: the names that stay, by club
    static Places GetPlaces(const OldCopies& copies) {
        if (copies.date == DateTime()) return {{"oldCopies.club", copies.clubId, copies.clubName}};
        return {{"oldCopies", "", Moment(copies.date)}};
    }
};

// Of somebody who is there or gone. They show it some seconds later.
void RenewOldCopies(Server& server, const std::string& userId);
// Before a club gets another name or is dissolved. Its copies stay as they are: to look for them each time
// would keep a large server busy.
void KeepClubName(Server& server, const Club& club);
// For moderators: all that were kept go from the copies. False when there is none.
bool TakeClubNamesAway(Server& server, const std::string& clubId);

class OldCopiesJob {
public:
    bool GoOn(Server& server);  // false once nothing is left

private:
    std::string copiesId;  // empty between two
    DateTime date;
    size_t step = 0;  // through the kinds of records
    std::string last;
};

}
