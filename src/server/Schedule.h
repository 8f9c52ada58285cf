// What the server does later, or again and again, on its own thread.
//
//     server.schedule.After(TimeSpan::FromSeconds(15), [this] { CancelUnlessComplete(); });
//     server.schedule.Every(TimeSpan::FromSeconds(10), [&] { FindLostPlayers(server); });
#pragma once

#include <functional>
#include <map>
#include <optional>

#include "src/server/ServerClock.h"
#include "src/server/net/Notices.h"

namespace Brastel {

class Schedule {
public:
    explicit Schedule(const ServerClock& clock) : clock(clock) {}

    // Work that may come after its owner checks first that the owner is still there.
    void After(TimeSpan delay, std::function<void()> work);
    void Every(TimeSpan interval, std::function<void()> work);
    // Work that may be long, a portion at a time, so that nobody waits for it: while it returns true, the
    // next portion comes soon.
    void InPortions(TimeSpan interval, std::function<bool()> portion);

    // Does the first work that is due. An error in it is logged and stops no other. False when nothing is
    // due.
    bool RunNext();
    // All that is due now. What they add for now waits for the next turn.
    void RunDue();
    std::optional<TimeSpan> UntilNext() const;
    std::function<void()> onEarlier;  // the next work comes earlier than it did

private:
    void Add(DateTime date, std::function<void()> work);
    void AddPortion(TimeSpan delay, TimeSpan interval, std::function<bool()> portion);

    const ServerClock& clock;
    std::multimap<DateTime, std::function<void()>> works;
    Notices failures;
};

}
