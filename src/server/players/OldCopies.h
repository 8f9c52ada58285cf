// Copies of players and clubs that are for good: in runs, lists of past seasons and entries of contests. Only
// a name that had to go, or a player who has gone, changes them. No list names them, so whole collections are
// read, some records at a time after the call.
#pragma once

#include <string>

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;

// Whose copies are old, and since when: of a player under their id, of a club under an id of its own.
struct OldCopies {
    DateTime date;
    std::string clubId, clubName;  // as it was called
};
DESCRIBE(OldCopies, date, clubId, clubName)
template <>
struct Collection<OldCopies> {
    static constexpr const char* NAME = "oldCopies";
    static Places GetPlaces(const OldCopies& copies) { return {{"oldCopies", "", Moment(copies.date)}}; }
};

// Of somebody who is there or gone. They show it some seconds later.
void RenewOldCopies(Server& server, const std::string& userId);
// Before it gets another name.
void RenewOldCopies(Server& server, const Club& club);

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
