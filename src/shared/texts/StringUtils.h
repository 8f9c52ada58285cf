// The texts that the whole interface shares: race times, sizes, names made readable. DurationText.h has the
// durations in words.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/data/Describe.h"
#include "engine/files/Bytes.h"

namespace Brastel {

DESCRIBED_ENUM(TimerFormat, ALWAYS_SHOW_MINUTES, ALWAYS_SHOW_HOURS, SHOW_NON_ZERO)

namespace StringUtils {

// "1:05.123" for a time in milliseconds. The text lies in one shared buffer, zero-ended, until the next call:
// what a label needs in every frame costs no memory.
std::string_view GetTimerStringNoAlloc(int64_t time, TimerFormat format, bool fillZeros, bool showMillis);
std::string GetTimerString(int64_t time, TimerFormat format, bool fillZeros, bool showMillis);
// The time of a run as players see it everywhere: "5.123", "1:05.123". In the same buffer.
std::string_view GetRunTimeString(int64_t time);
std::string GetTimestampString();  // local time as yyyyMMddHHmmss

std::string FormatByteSize(int64_t bytes);      // "1.5MB", with the decimal mark of the player's language
std::string ByteArrayToString(ByteSpan bytes);  // "{0a, ff, }"

// What people type into number fields: a comma counts as the decimal point. 0 when it isn't a number.
bool TryParse(std::string_view text, float& result);

std::string Capitalize(std::string_view text);
std::string Uncapitalize(std::string_view text);
std::string SlugToCamel(std::string_view slug, bool capitalizeFirstWord);  // player_name: playerName
std::string CamelToSlug(std::string_view text);                            // playerName: player_name
std::string NicifySlug(std::string_view slug);                             // ALWAYS_SHOW: Always show
std::string NicifyCamel(std::string_view text);                            // PlayerName: Player name

// At most that many UTF-16 units; no character is cut in two.
std::string Truncate(std::string_view text, int maxLength);

}
}
