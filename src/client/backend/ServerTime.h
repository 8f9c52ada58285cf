// The servers' clock, as far as this device knows it. Dates in records come from servers, so they are
// compared with this one; the device's own clock may be wrong by minutes or months.
#pragma once

#include "engine/data/DateTime.h"

namespace Brastel::ServerTime {

DateTime Now();  // the device's clock until a server has told its time

void Set(DateTime serverNow);  // what a server has just told

}
