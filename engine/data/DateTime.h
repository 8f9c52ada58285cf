// Moments and spans of time, counted in ticks of 100 nanoseconds.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace Brastel {

struct TimeSpan {
    static constexpr int64_t TICKS_PER_MILLISECOND = 10000;
    static constexpr int64_t TICKS_PER_SECOND = 1000 * TICKS_PER_MILLISECOND;
    static constexpr int64_t TICKS_PER_MINUTE = 60 * TICKS_PER_SECOND;
    static constexpr int64_t TICKS_PER_HOUR = 60 * TICKS_PER_MINUTE;
    static constexpr int64_t TICKS_PER_DAY = 24 * TICKS_PER_HOUR;

    int64_t ticks = 0;

    static constexpr TimeSpan FromMilliseconds(int64_t n) { return {n * TICKS_PER_MILLISECOND}; }
    static constexpr TimeSpan FromSeconds(double n) { return {int64_t(n * TICKS_PER_SECOND)}; }
    static constexpr TimeSpan FromMinutes(double n) { return FromSeconds(n * 60); }
    static constexpr TimeSpan FromHours(double n) { return FromSeconds(n * 3600); }
    static constexpr TimeSpan FromDays(double n) { return FromSeconds(n * 86400); }

    // The whole parts, as a clock shows them: 25 hours are 1 day and 1 hour. Negative in a negative span.
    constexpr int Days() const { return int(ticks / TICKS_PER_DAY); }
    constexpr int Hours() const { return int(ticks / TICKS_PER_HOUR % 24); }
    constexpr int Minutes() const { return int(ticks / TICKS_PER_MINUTE % 60); }
    constexpr int Seconds() const { return int(ticks / TICKS_PER_SECOND % 60); }
    constexpr int Milliseconds() const { return int(ticks / TICKS_PER_MILLISECOND % 1000); }

    constexpr double TotalMilliseconds() const { return double(ticks) / TICKS_PER_MILLISECOND; }
    constexpr double TotalSeconds() const { return double(ticks) / TICKS_PER_SECOND; }
    constexpr double TotalMinutes() const { return double(ticks) / TICKS_PER_MINUTE; }
    constexpr double TotalHours() const { return double(ticks) / TICKS_PER_HOUR; }
    constexpr double TotalDays() const { return double(ticks) / TICKS_PER_DAY; }

    constexpr TimeSpan operator+(TimeSpan o) const { return {ticks + o.ticks}; }
    constexpr TimeSpan operator-(TimeSpan o) const { return {ticks - o.ticks}; }
    constexpr TimeSpan operator-() const { return {-ticks}; }
    constexpr auto operator<=>(const TimeSpan&) const = default;
};

enum class DateTimeKind { UNSPECIFIED, UTC, LOCAL };

struct DateTime {
    int64_t ticks = 0;  // since the start of the year 1, on the clock that `kind` names
    DateTimeKind kind = DateTimeKind::UNSPECIFIED;

    static DateTime Now();       // UTC: what dates of the backend are compared with
    static DateTime LocalNow();  // what a clock on the wall shows
    static DateTime Of(
        int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
        DateTimeKind kind = DateTimeKind::UTC);  // ArgumentError when there is no such day
    // Milliseconds since 1970-01-01 in UTC. ArgumentError outside the years 1 to 9999.
    static DateTime FromTimestamp(int64_t milliseconds);
    int64_t ToTimestamp() const;

    // An unspecified date counts as local where it becomes UTC, and as UTC where it becomes local.
    DateTime ToUtc() const;
    DateTime ToLocal() const;

    struct Parts {
        int year, month, day, hour, minute, second, millisecond;
    };
    Parts GetParts() const;
    DateTime Date() const;  // its midnight

    // ISO 8601: "Z" for UTC, the offset for local dates, nothing for unspecified ones. As many decimals of
    // the second as it takes, or always seven.
    std::string ToText() const;
    std::string ToRoundTripText() const;
    static DateTime Parse(std::string_view text);  // both forms, or a date alone; FormatError
    static bool TryParse(std::string_view text, DateTime& result);

    // yyyy, M, MM, d, dd, H, HH, h, hh, mm, ss, fff and tt (AM or PM); everything else stands for itself.
    std::string Format(std::string_view pattern) const;

    DateTime operator+(TimeSpan span) const { return {ticks + span.ticks, kind}; }
    DateTime operator-(TimeSpan span) const { return {ticks - span.ticks, kind}; }
    // Moments are compared by their clocks alone: bring both to UTC first.
    TimeSpan operator-(DateTime other) const { return {ticks - other.ticks}; }
    std::strong_ordering operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
    bool operator==(const DateTime& other) const { return ticks == other.ticks; }
};

inline constexpr int64_t TICKS_UNTIL_1970 = 621355968000000000;
inline constexpr DateTime UNIX_EPOCH{TICKS_UNTIL_1970, DateTimeKind::UTC};

}
