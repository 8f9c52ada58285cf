/*
 * Picks the largest units of a time span and leaves their wording to the language tables, through
 * keys that KeyOf builds. Two-unit texts fall back on the one-unit function when a single unit is
 * enough. Dates become local time first, then take their pattern from the same tables.
 */
#include "src/shared/texts/DurationText.h"

#include "engine/base/Error.h"
#include "src/shared/texts/Localization.h"

namespace Brastel::StringUtils {

namespace {

std::string KeyOf(DurationFormat format, const char* length, const char* units) {
    // A number cast to the enumeration may have no name; it is refused before it can turn into a
    // key.
    if (EnumName(format).empty()) throw ArgumentError("there is no such format of durations");
    const char* ago = format == DurationFormat::ABBREVIATION_AGO ? "ago_" : "";
    // ABBREVIATION_AGO with "short_" and "h" gives "duration_short_abbreviation_ago_h".
    return std::string("duration_") + length + "abbreviation_" + ago + units;
}

}

std::string GetShortDurationString(TimeSpan span, DurationFormat format) {
    auto text = [&](const char* unit, int count) {
        return Localization::Get(KeyOf(format, "short_", unit), count);
    };
    // A date ahead of `now` gives a negative span, which reads as 0 seconds.
    if (span.ticks < 0) return text("s", 0);
    if (span.Days() >= 1) return text("d", span.Days());
    if (span.Hours() >= 1) return text("h", span.Hours());
    if (span.Minutes() >= 1) return text("m", span.Minutes());
    return text("s", span.Seconds());
}

std::string GetDurationString(TimeSpan span, DurationFormat format, bool showZeros) {
    auto text = [&](const char* units, int larger, int smaller) {
        // Only the next unit counts: 1 day, 0 hours and 30 minutes shows the day alone.
        if (smaller == 0 && !showZeros) return GetShortDurationString(span, format);
        return Localization::Get(KeyOf(format, "", units), larger, smaller);
    };
    if (span.ticks >= 0) {
        if (span.Days() >= 1) return text("d_h", span.Days(), span.Hours());
        if (span.Hours() >= 1) return text("h_m", span.Hours(), span.Minutes());
        if (span.Minutes() >= 1) return text("m_s", span.Minutes(), span.Seconds());
    }
    // Spans under a minute and negative ones have no pair of units.
    return GetShortDurationString(span, format);
}

std::string GetAgoString(DateTime date, DateTime now) {
    return GetShortDurationString(now - date, DurationFormat::ABBREVIATION_AGO);
}

std::string GetDateString(DateTime date) { return date.ToLocal().Format(Localization::Get("date_format")); }
std::string GetDateTimeString(DateTime date) {
    return date.ToLocal().Format(Localization::Get("date_time_format"));
}

}
