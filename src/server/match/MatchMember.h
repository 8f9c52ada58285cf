// Somebody in a match: who it was when the match was made, and the connection to them.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "src/server/match/RecordedRun.h"
#include "src/server/net/Connection.h"
#include "src/shared/records/match/Race.h"

namespace Brastel {

struct MatchMember {
    RacePlayer player;  // its number in the match, name, looks and standing
    int teamId = 0;
    bool spectator = false;
    std::string token;                       // empty: has no place any more, or is a recorded run
    std::shared_ptr<const RecordedRun> run;  // that this one repeats; null for people

    std::shared_ptr<Connection> connection;  // while it is open
    bool hasCome = false;                    // at least once
    DateTime arrivalDate;                    // when it came first
    bool hasQuit = false;                    // said so, and hasn't come back
    bool staysAway = false;                  // has left the queue for it, as too often before
    DateTime connectionDate;                 // since when there is a connection, or none

    // Right now. Phones lose their connection for seconds: Match::HasLeft tells who is gone.
    bool IsConnected() const { return connection && !hasQuit; }

    // The match's own.
    struct SentEvent {
        std::string id;
        std::shared_ptr<const std::string> text;
        DateTime date;
    };
    std::vector<SentEvent> sentEvents;  // that the client hasn't acknowledged
    int64_t second = 0;                 // in which the counters below count
    int textsInSecond = 0, framesInSecond = 0;
};

}
