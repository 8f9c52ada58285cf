/*
 * Checks that dates survive being written and read, with their zone and down to a single tick, and
 * that they convert to and from timestamps, local time and chosen formats. The fixture sets the
 * zone of the whole process through TZ, so that local results are the same on each machine, and
 * takes it away afterwards.
 */
#include "engine/data/DateTime.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/base/Error.h"

namespace Brastel {

// In a place whose clock changes in summer.
class DateTimeTest : public testing::Test {
protected:
    // A POSIX rule: one hour ahead of UTC, two from the last Sunday of March to the last of
    // October.
    DateTimeTest() { SetZone("CET-1CEST,M3.5.0,M10.5.0/3"); }
    ~DateTimeTest() override { SetZone(nullptr); }
    static void SetZone(const char* zone) {
        zone ? setenv("TZ", zone, 1) : unsetenv("TZ");
        // Makes the C library read the changed TZ.
        tzset();
    }
};

TEST_F(DateTimeTest, IsWrittenWithItsZoneAndReadBack) {
    // The plain text drops zeros at the end, .25, where the round-trip text writes seven digits.
    DateTime date = DateTime::Of(2024, 7, 5, 14, 7, 9) + TimeSpan::FromMilliseconds(250);
    EXPECT_EQ(date.ToText(), "2024-07-05T14:07:09.25Z");
    EXPECT_EQ(date.ToRoundTripText(), "2024-07-05T14:07:09.2500000Z");
    EXPECT_EQ(date.ToLocal().ToText(), "2024-07-05T16:07:09.25+02:00");
    EXPECT_EQ(DateTime::Of(2024, 1, 1, 0, 0, 0, DateTimeKind::LOCAL).ToText(), "2024-01-01T00:00:00+01:00");
    // Made from bare ticks, a date has no known zone and is written without one.
    EXPECT_EQ((DateTime{date.ticks}).ToText(), "2024-07-05T14:07:09.25");
    // One tick more needs the last of the seven digits, and the empty date is the lowest case.
    for (DateTime written : {date, date.ToLocal(), DateTime{date.ticks + 1}, DateTime{}}) {
        for (std::string text : {written.ToText(), written.ToRoundTripText()}) {
            DateTime read = DateTime::Parse(text);
            EXPECT_EQ(read, written) << text;
            EXPECT_EQ(read.kind, written.kind) << text;
        }
    }
    // Five hours behind UTC, so 14:07 there is 19:07 in UTC.
    EXPECT_EQ(DateTime::Parse("2024-07-05T14:07:09-05:00").ToUtc().ToText(), "2024-07-05T19:07:09Z");
    EXPECT_EQ(DateTime::Parse("2024-02-29").ToText(), "2024-02-29T00:00:00");
    // Among them a 29 February outside a leap year, a month of one digit, a point without digits
    // and a space at the end. Reading is strict and forgives none.
    for (const char* bad :
         {"", "2023-02-29", "2024-7-05", "2024-07-05T25:00", "2024-07-05T14:07:09.Z", "2024-07-05Tx",
          "2024-07-05T14:07:09Z ", "-024-07-05", "05/07/2024"}) {
        EXPECT_THROW(DateTime::Parse(bad), FormatError) << bad;
    }
}

TEST_F(DateTimeTest, ConvertsTimestampsAndClocks) {
    // Milliseconds since the start of 1970; the last three digits, 250, become .25. Negative ones
    // lie before it.
    DateTime date = DateTime::FromTimestamp(1720188429250);
    EXPECT_EQ(date.ToText(), "2024-07-05T14:07:09.25Z");
    EXPECT_EQ(date.ToLocal().ToTimestamp(), 1720188429250);
    EXPECT_EQ(DateTime::FromTimestamp(-1).ToText(), "1969-12-31T23:59:59.999Z");
    // Too large for a date, which must be an error and not a number that wraps round.
    EXPECT_THROW(DateTime::FromTimestamp(INT64_MAX), ArgumentError);
    EXPECT_THROW(DateTime::Of(2024, 13, 1), ArgumentError);
    EXPECT_EQ(date.Format("yyyyMMddHHmmss"), "20240705140709");
    // A single letter writes no leading zero, and h counts to twelve: 14 becomes 2 PM.
    EXPECT_EQ(date.Format("M/d/yyyy h:mm tt"), "7/5/2024 2:07 PM");
    DateTime now = DateTime::Now();
    EXPECT_EQ(now.ToLocal().ToUtc(), now);
    EXPECT_GT(now, date);
}

}
