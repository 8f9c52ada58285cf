// The one clock of the server.
#pragma once

#include <algorithm>

#include "engine/data/DateTime.h"

namespace Brastel {

class ServerClock {
public:
    // In whole milliseconds, as clients read dates.
    DateTime Now() const {
        const DateTime now = DateTime::Now() + offset;
        return now - TimeSpan{now.ticks % TimeSpan::TICKS_PER_MILLISECOND};
    }
    // Later than every stamp before: clients tell new events, invitations and requests from old ones by their
    // dates alone.
    DateTime Stamp() { return last = std::max(Now(), last + TimeSpan::FromMilliseconds(1)); }

    TimeSpan offset;  // tests travel with it

private:
    DateTime last;
};

}
