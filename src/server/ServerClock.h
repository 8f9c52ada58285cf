// The one clock of the server. That of the machine is wrong at times: not set until the net tells the time,
// behind or ahead by hours where another system keeps it, set by somebody who wants tomorrow's reward, ahead
// by weeks for one start. And one that was off for months looks like one that was set.
//
// So the server goes by the machine's clock. When that is set back by up to two days, the server goes at half
// speed until both agree, and no day comes twice; further back the server follows, as the clock was ahead by
// mistake. Only when that would be more than a month before what has been given, the machine's clock isn't
// set, and the server goes on by itself.
//
// What a mistake has begun, and what is missed while the server is off, is in TimeKeeping.cpp.
#pragma once

#include <algorithm>
#include <chrono>
#include <optional>

#include "engine/data/DateTime.h"

namespace Brastel {

class ServerClock {
public:
    explicit ServerClock(TimeSpan offset = {}) : offset(offset) {}

    // In whole milliseconds, as clients read dates.
    DateTime Now() const { return date + (Steady() - looked); }
    // For spans of time: goes on evenly, whatever the machine's clock does.
    DateTime Steady() const {
        const std::chrono::nanoseconds passed = stopped.value_or(std::chrono::steady_clock::now()) - start;
        return Whole(startDate + TimeSpan{passed.count() / 100} + offset);
    }
    // Later than every stamp before, and than the given one: clients tell new events, invitations and
    // requests from old ones by their dates alone.
    DateTime Stamp(DateTime newest = {});

    DateTime Machine() const;  // what the machine's clock says
    void Look();               // at it
    // When it last went on by more than a day at once: the machine was off, or its clock is ahead by mistake.
    DateTime BackSince() const { return back; }

    // Until when players have been given what comes every day: the time in which the server was there, and at
    // most a day of each gap. Later than now only after a mistake.
    DateTime Given() const { return given; }
    void GoOnFrom(DateTime lastNow, DateTime lastGiven) {
        date = lastNow;
        given = lastGiven;
    }

    TimeSpan offset;  // tests travel with it
    TimeSpan error;   // and set the machine's clock
    // For matches whose frames take longer or shorter than what they show: from the first time on, nothing
    // else moves the clock.
    void Turn(TimeSpan time);

private:
    static DateTime Whole(DateTime date) {
        return date - TimeSpan{date.ticks % TimeSpan::TICKS_PER_MILLISECOND};
    }

    const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    std::optional<std::chrono::steady_clock::time_point> stopped;
    const DateTime startDate = Whole(DateTime::Now());
    DateTime looked = Steady(), date = looked;  // the last look by the steady clock, and what it said
    DateTime given = looked;
    DateTime back, last;
};

}
