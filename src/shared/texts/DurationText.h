// How long something takes or took, in words, and when it was.
#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"

namespace Brastel {

DESCRIBED_ENUM(DurationFormat, ABBREVIATION, ABBREVIATION_AGO)

namespace StringUtils {

// The two largest units; the smaller one is left out when it is 0, unless showZeros is set.
std::string GetDurationString(TimeSpan span, DurationFormat format, bool showZeros = false);
// The largest unit alone.
std::string GetShortDurationString(TimeSpan span, DurationFormat format);
std::string GetAgoString(DateTime date, DateTime now);  // how long ago it was, as "2h ago"

// As the player's language writes it, on the clock of the device.
std::string GetDateString(DateTime date);
std::string GetDateTimeString(DateTime date);

}
}
