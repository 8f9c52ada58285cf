// The servers' clock, as far as this device knows it. Dates in records come from servers, so they are
// compared with this one; the device's own clock may be wrong by minutes or months, or be set while the
// program runs.
//
// Servers tell their time at the start of a session, and every few seconds on the line of the live data.
#pragma once

#include "engine/data/DateTime.h"

namespace Brastel::ServerTime {

DateTime Now();  // the device's clock until a server has told its time

void Set(DateTime serverNow);  // what a server has just told

// For the time that is left in a match: goes on evenly, also when somebody sets the server's clock meanwhile.
// Stands still while this machine sleeps if the server is on it, as its matches do.
DateTime Steady();

}
