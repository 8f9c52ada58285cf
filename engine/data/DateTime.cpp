/*
 * Turns ticks into calendar dates and back, moves dates between UTC and the local clock, and
 * writes and reads them as text. The calendar comes from <chrono>, the local offset from the C
 * library; the offset depends on the date, so each conversion asks for it anew. Writing starts
 * from GetParts, which splits the ticks as they are, whatever their kind. Reading takes piece
 * after piece off the front of one view, so its steps must follow the order of the text.
 */
#include "engine/data/DateTime.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <ctime>

#include "engine/base/Error.h"

namespace Brastel {

namespace {

constexpr int64_t LAST_TICK = 3155378975999999999;  // of the year 9999

// Expects ticks from 0 on: the division drops the time of day by rounding towards zero.
std::chrono::sys_days DayOf(int64_t ticks) {
    constexpr int64_t DAYS_UNTIL_1970 = TICKS_UNTIL_1970 / TimeSpan::TICKS_PER_DAY;
    return std::chrono::sys_days(std::chrono::days(ticks / TimeSpan::TICKS_PER_DAY - DAYS_UNTIL_1970));
}

int64_t UnixSeconds(int64_t ticks) {
    // Each part is divided by itself so that moments before 1970 round down too: half a second
    // before it gives -1, where dividing the difference would give 0.
    return ticks / TimeSpan::TICKS_PER_SECOND - TICKS_UNTIL_1970 / TimeSpan::TICKS_PER_SECOND;
}

// How far the local clock is ahead of UTC at that moment.
TimeSpan LocalOffset(int64_t utcTicks) {
    time_t seconds = UnixSeconds(utcTicks);
    tm local{};
    localtime_r(&seconds, &local);
    return {local.tm_gmtoff * TimeSpan::TICKS_PER_SECOND};
}

int64_t Clamped(int64_t ticks) { return std::clamp<int64_t>(ticks, 0, LAST_TICK); }

// A local date's own offset; an hour that the clock skips or repeats counts as the system sees it.
TimeSpan OffsetOfLocal(const DateTime& local) {
    DateTime::Parts parts = local.GetParts();
    tm clock{};
    clock.tm_year = parts.year - 1900;
    clock.tm_mon = parts.month - 1;
    clock.tm_mday = parts.day;
    clock.tm_hour = parts.hour;
    clock.tm_min = parts.minute;
    clock.tm_sec = parts.second;
    // Leaves it to the system to find out whether summer time holds on that date.
    clock.tm_isdst = -1;
    // Called for what it writes into `clock`: tm_gmtoff is only known afterwards.
    mktime(&clock);
    return {clock.tm_gmtoff * TimeSpan::TICKS_PER_SECOND};
}

std::string ClockText(const DateTime& date) {
    DateTime::Parts p = date.GetParts();
    char text[32];
    std::snprintf(
        text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d", p.year, p.month, p.day, p.hour, p.minute,
        p.second);
    return text;
}

std::string Fraction(const DateTime& date) {
    char text[16];
    std::snprintf(text, sizeof text, ".%07d", int(date.ticks % TimeSpan::TICKS_PER_SECOND));
    return text;
}

std::string ZoneText(const DateTime& date) {
    if (date.kind == DateTimeKind::UNSPECIFIED) return "";
    if (date.kind == DateTimeKind::UTC) return "Z";
    // The sign is taken from the whole number of minutes, so half an hour behind UTC keeps its
    // minus: -30 becomes "-00:30".
    int minutes = int(OffsetOfLocal(date).TotalMinutes());
    char text[16];
    std::snprintf(
        text, sizeof text, "%c%02d:%02d", minutes < 0 ? '-' : '+', std::abs(minutes) / 60,
        std::abs(minutes) % 60);
    return text;
}

// Takes exactly `digits` digits off the text.
bool TakeNumber(std::string_view& text, size_t digits, int& number) {
    if (text.size() < digits) return false;
    const char* end = text.data() + digits;
    number = 0;
    // from_chars would accept a minus and stop early at another character; both are refused. The
    // text moves on only after success, so a caller can try something else at the same place.
    if (text[0] == '-' || std::from_chars(text.data(), end, number).ptr != end) return false;
    text.remove_prefix(digits);
    return true;
}

bool Take(std::string_view& text, char character) {
    if (!text.starts_with(character)) return false;
    text.remove_prefix(1);
    return true;
}

bool IsDay(int year, int month, int day) {
    // The range of years is what the ticks are meant to cover; ok() knows the lengths of months
    // and leap years, so 2023-02-29 fails.
    return year >= 1 && year <= 9999 &&
           std::chrono::year_month_day(
               std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day)))
               .ok();
}

}

DateTime DateTime::Now() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::TICKS_PER_SECOND>>;
    // The system clock counts from 1970 in a unit of its own, hence the cast to ticks.
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return {TICKS_UNTIL_1970 + std::chrono::duration_cast<Ticks>(now).count(), DateTimeKind::UTC};
}

DateTime DateTime::LocalNow() { return Now().ToLocal(); }

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second, DateTimeKind kind) {
    if (!IsDay(year, month, day) || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 ||
        second > 59) {
        throw ArgumentError("there is no such date or time");
    }
    std::chrono::sys_days days = std::chrono::year_month_day(
        std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day)));
    int64_t seconds = (hour * 60 + minute) * 60 + second;
    // Days before 1970 are negative here and shorten the ticks until 1970.
    return {
        TICKS_UNTIL_1970 + days.time_since_epoch().count() * TimeSpan::TICKS_PER_DAY +
            seconds * TimeSpan::TICKS_PER_SECOND,
        kind};
}

DateTime DateTime::FromTimestamp(int64_t milliseconds) {
    constexpr int64_t FIRST = -TICKS_UNTIL_1970 / TimeSpan::TICKS_PER_MILLISECOND;
    constexpr int64_t LAST = (LAST_TICK - TICKS_UNTIL_1970) / TimeSpan::TICKS_PER_MILLISECOND;
    // Checked before the multiplication into ticks, which a huge number would overflow.
    if (milliseconds < FIRST || milliseconds > LAST) {
        throw ArgumentError("the timestamp " + std::to_string(milliseconds) + " is not a date");
    }
    return UNIX_EPOCH + TimeSpan::FromMilliseconds(milliseconds);
}

int64_t DateTime::ToTimestamp() const {
    return (ToUtc().ticks - TICKS_UNTIL_1970) / TimeSpan::TICKS_PER_MILLISECOND;
}

DateTime DateTime::ToUtc() const {
    if (kind == DateTimeKind::UTC) return *this;
    // Near the ends of the calendar the offset could lead out of it: midnight of the first day,
    // two hours ahead of UTC, would fall below 0 and stays at 0.
    return {Clamped(ticks - OffsetOfLocal(*this).ticks), DateTimeKind::UTC};
}

DateTime DateTime::ToLocal() const {
    if (kind == DateTimeKind::LOCAL) return *this;
    return {Clamped(ticks + LocalOffset(ticks).ticks), DateTimeKind::LOCAL};
}

DateTime::Parts DateTime::GetParts() const {
    std::chrono::year_month_day day(DayOf(ticks));
    TimeSpan time{ticks % TimeSpan::TICKS_PER_DAY};
    return {
        int(day.year()), int(unsigned(day.month())), int(unsigned(day.day())), time.Hours(), time.Minutes(),
        time.Seconds(),  time.Milliseconds()};
}

DateTime DateTime::Date() const { return {ticks - ticks % TimeSpan::TICKS_PER_DAY, kind}; }

std::string DateTime::ToText() const {
    // ".5000000" shrinks to ".5"; a whole second leaves only the point, which is dropped below.
    std::string fraction = Fraction(*this);
    while (fraction.ends_with('0')) fraction.pop_back();
    return ClockText(*this) + (fraction == "." ? "" : fraction) + ZoneText(*this);
}

std::string DateTime::ToRoundTripText() const { return ClockText(*this) + Fraction(*this) + ZoneText(*this); }

DateTime DateTime::Parse(std::string_view text) {
    DateTime date;
    if (!TryParse(text, date)) throw FormatError("\"" + std::string(text) + "\" is not a date");
    return date;
}

// Writes the result only at the very end, so a refused text leaves it as it was.
bool DateTime::TryParse(std::string_view text, DateTime& result) {
    int year, month, day, hour = 0, minute = 0, second = 0;
    if (!TakeNumber(text, 4, year) || !Take(text, '-') || !TakeNumber(text, 2, month) || !Take(text, '-') ||
        !TakeNumber(text, 2, day) || !IsDay(year, month, day)) {
        return false;
    }
    int64_t fraction = 0;
    // The time may be missing, and so may its seconds; what is missing counts as 0.
    if (Take(text, 'T') || Take(text, ' ')) {
        if (!TakeNumber(text, 2, hour) || !Take(text, ':') || !TakeNumber(text, 2, minute)) return false;
        if (Take(text, ':') && !TakeNumber(text, 2, second)) return false;
        // Of throws for such values, while this method must answer false.
        if (hour > 23 || minute > 59 || second > 59) return false;
        if (Take(text, '.')) {
            int digit;
            int64_t unit = TimeSpan::TICKS_PER_SECOND / 10;
            if (!TakeNumber(text, 1, digit)) return false;
            // The unit shrinks from 1000000 to 1 with the seventh digit and is 0 after that:
            // ".123456789" gives 1234567 ticks, and further digits are read but add nothing.
            do {
                fraction += digit * unit;
                unit /= 10;
            } while (TakeNumber(text, 1, digit));
        }
    }
    DateTime date = Of(year, month, day, hour, minute, second, DateTimeKind::UNSPECIFIED);
    date.ticks += fraction;
    if (Take(text, 'Z')) {
        date.kind = DateTimeKind::UTC;
    } else if (text.starts_with('+') || text.starts_with('-')) {
        int sign = text[0] == '-' ? -1 : 1, hours, minutes;
        text.remove_prefix(1);
        // The comma operator makes the colon optional: "+02:00" and "+0200" are the same, but the
        // minutes must be there.
        if (!TakeNumber(text, 2, hours) || (Take(text, ':'), !TakeNumber(text, 2, minutes))) return false;
        int64_t offset = sign * (hours * TimeSpan::TICKS_PER_HOUR + minutes * TimeSpan::TICKS_PER_MINUTE);
        // The offset itself isn't kept: "12:00+02:00" becomes 10:00 UTC and then the local time of
        // this device.
        date = DateTime{Clamped(date.ticks - offset), DateTimeKind::UTC}.ToLocal();
    }
    // Anything left behind the date makes the whole text invalid.
    if (!text.empty()) return false;
    result = date;
    return true;
}

// Goes through the pattern in runs of one repeated character. The letter chooses the value, the
// length of the run its least number of digits.
std::string DateTime::Format(std::string_view pattern) const {
    Parts p = GetParts();
    // Hours 0 and 12 both show as 12, and 15 as 3.
    int twelve = p.hour % 12 == 0 ? 12 : p.hour % 12;
    std::string text;
    while (!pattern.empty()) {
        // In the last run nothing else is found, and min turns npos into the rest of the pattern.
        size_t length = std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
        auto number = [&](int value) {
            char digits[16];
            // The width pads but never cuts: 5 gives "05" for MM, while 2024 stays "2024" for yy.
            std::snprintf(digits, sizeof digits, "%0*d", int(length), value);
            text += digits;
        };
        switch (pattern[0]) {
            case 'y':
                number(p.year);
                break;
            case 'M':
                number(p.month);
                break;
            case 'd':
                number(p.day);
                break;
            case 'H':
                number(p.hour);
                break;
            case 'h':
                number(twelve);
                break;
            case 'm':
                number(p.minute);
                break;
            case 's':
                number(p.second);
                break;
            case 'f':
                // Skips the point and cuts without rounding: "fff" makes "129" of .1299999. More
                // than seven letters still give seven digits.
                text += Fraction(*this).substr(1, length);
                break;
            case 't':
                text += p.hour < 12 ? "AM" : "PM";
                break;
            default:
                // The whole run is copied, so separators such as "--" keep their length.
                text += pattern.substr(0, length);
        }
        pattern.remove_prefix(length);
    }
    return text;
}

}
