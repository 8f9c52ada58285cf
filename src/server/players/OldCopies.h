// Copies of players that are for good: in runs of teams, lists of past seasons and entries of contests. Only
// a name that had to go, or a player who has gone, changes them. No list names them, so whole collections are
// read, some records at a time after the call.
#pragma once

#include <string>

#include "src/server/store/Collections.h"

namespace Brastel {

class Server;

// Whose copies are old, and since when, under their id.
struct OldCopies {
    DateTime date;
};
DESCRIBE(OldCopies, date)
template <>
struct Collection<OldCopies> {
    static constexpr const char* NAME = "oldCopies";
    static Places GetPlaces(const OldCopies& copies) { return {{"oldCopies", "", Moment(copies.date)}}; }
};

// Of somebody who is there or gone. They show it some seconds later.
void RenewOldCopies(Server& server, const std::string& userId);

class OldCopiesJob {
public:
    bool GoOn(Server& server);  // false once nothing is left

private:
    std::string userId;  // empty between two players
    DateTime date;
    size_t kind = 0;  // of the records that are read
    std::string last;
};

}
