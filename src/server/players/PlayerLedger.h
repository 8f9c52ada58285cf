// What the server remembers of a player beside the records that the client has.
#pragma once

#include <string>
#include <vector>

#include "src/server/store/Collections.h"

namespace Brastel {

// A cup's match is lost when the server is killed, but not what its players have qualified with.
struct CupQualification {
    std::string cupId;
    int64_t time = 0;
    DateTime finishDate;
};
DESCRIBE(CupQualification, cupId, time, finishDate)

struct PlayerLedger {
    OrderedMap<std::string, DateTime> freeClaims;  // of free pass rewards, by SEASON.STEP
    std::vector<std::string> promoCodes;           // that were used
    DateTime duplicateDate;                        // when a reward was last doubled
    DateTime eventRaceDate;                        // the day on which the races below were paid
    int eventRaces = 0;
    OrderedMap<std::string, std::string> pickedUp;  // the race of the last item, by kind of event
    OrderedMap<std::string, std::string> biscuits;  // the race in which each was found, by its number
    std::string queueKey;                           // of the last call that has led into a queue
    OrderedMap<std::string, DateTime> resetNames;   // that moderators have taken away, in lower case
    std::vector<std::string> deletedRuns;  // by moderators: they don't count when they are sent again
    CupQualification qualification;        // the best of the last cup
};
DESCRIBE(
    PlayerLedger, freeClaims, promoCodes, duplicateDate, eventRaceDate, eventRaces, pickedUp, biscuits,
    queueKey, resetNames, deletedRuns, qualification)
template <>
struct Collection<PlayerLedger> : WithoutLists<PlayerLedger> {
    static constexpr const char* NAME = "playerLedgers";
};

// Made when it is first needed.
inline PlayerLedger& EditLedger(Store& store, const std::string& userId) {
    return store.Find<PlayerLedger>(userId) ? store.Edit<PlayerLedger>(userId)
                                            : store.Make<PlayerLedger>(userId);
}

}
