/*
 * Checks the helpers that turn values into text and back, and with them versions, the hours of
 * night and the merging of grids. The functions are called directly and compared with fixed
 * results. Several checks join results or conditions, so one line covers more than one case. Only
 * the language tables are shared state, and the test that sets them clears them again.
 */
#include <gtest/gtest.h>

#include "src/shared/core/Grid.h"
#include "src/shared/core/TimeUtils.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

using namespace StringUtils;

TEST(StringUtils, ShowsRaceTimes) {
    struct Case {
        int64_t time;
        TimerFormat format;
        bool fillZeros, showMillis;
        const char* text;
    };
    using enum TimerFormat;
    // Larger units appear as soon as they aren't zero, whatever the format: 3723000 ms are 1 h 2
    // min 3 s. Hours have no upper limit, so 1234567890 ms give 342 of them. Milliseconds are cut
    // off and not rounded, which keeps 35999999 at 9:59:59, and negative times show as 0.
    for (const Case& c : std::initializer_list<Case>{
             {65123, ALWAYS_SHOW_MINUTES, false, true, "1:05.123"},
             {5123, SHOW_NON_ZERO, false, true, "5.123"},
             {5123, SHOW_NON_ZERO, true, true, "05.123"},
             {5123, ALWAYS_SHOW_MINUTES, false, true, "0:05.123"},
             {3723000, ALWAYS_SHOW_MINUTES, false, false, "1:02:03"},
             {65123, ALWAYS_SHOW_HOURS, true, false, "00:01:05"},
             {0, SHOW_NON_ZERO, false, false, "0"},
             {1234567890, ALWAYS_SHOW_MINUTES, false, true, "342:56:07.890"},
             {35999999, ALWAYS_SHOW_MINUTES, false, false, "9:59:59"},
             {36000000, SHOW_NON_ZERO, false, false, "10:00:00"},
             {3603600000, SHOW_NON_ZERO, true, false, "1001:00:00"},
             {INT64_MIN, SHOW_NON_ZERO, false, false, "0"}}) {
        EXPECT_EQ(GetTimerString(c.time, c.format, c.fillZeros, c.showMillis), c.text);
    }
    EXPECT_EQ(GetRunTimeString(65123), "1:05.123");
}

TEST(StringUtils, ChangesTheFormOfNames) {
    EXPECT_EQ(CamelToSlug("playerName2X"), "player_name2x");
    EXPECT_EQ(NicifyCamel("PlayerName"), "Player name");
    EXPECT_EQ(NicifySlug("ALWAYS_SHOW_HOURS"), "Always show hours");
    EXPECT_EQ(SlugToCamel("player_name", false) + SlugToCamel("player_name", true), "playerNamePlayerName");
    EXPECT_EQ(Capitalize("élan") + Uncapitalize("ÉLAN") + Capitalize(""), "ÉlanéLAN");
    // The emoji doesn't fit into what is left of 2, so it is dropped whole and not cut in half.
    EXPECT_EQ(Truncate("a😀b", 2), "a");
    float value = 1;
    EXPECT_TRUE(TryParse("1,5", value) && value == 1.5f);
    // A failed parse also sets the value to 0, so the 1.5 from above must be gone.
    EXPECT_FALSE(TryParse("1.000,5", value) || value != 0);
}

TEST(StringUtils, ShowsSizesAndBytes) {
    EXPECT_EQ(FormatByteSize(0) + FormatByteSize(1023) + FormatByteSize(1536), "0B1023B1.5KB");
    // TB is the largest unit: 2 to the power of 51 bytes stay 2048TB.
    EXPECT_EQ(FormatByteSize(1048576) + FormatByteSize(2LL << 50), "1MB2048TB");
    Localization::SetTables({Language::DE, {}, {}});
    EXPECT_EQ(FormatByteSize(1536), "1,5KB");
    Localization::SetTables({});
    EXPECT_EQ(ByteArrayToString(Bytes{10, 255}), "{0a, ff, }");
}

TEST(VersionUtils, ComparesNumberByNumber) {
    using VersionUtils::IsRequiredVersion;
    // Parts are compared as numbers, so 10 is more than 9, though as text it would come first.
    EXPECT_TRUE(IsRequiredVersion("2.10.0", "2.9.5") && IsRequiredVersion("1.2", "1.2"));
    EXPECT_FALSE(IsRequiredVersion("1.2", "1.2.0"));
    for (const char* bad : {"", "1", "1.2.3.4.5", "1.x", "1.-2", "1..2"}) {
        // A malformed version on either side gives false and no exception.
        EXPECT_FALSE(IsRequiredVersion(bad, "0.1") || IsRequiredVersion("9.9", bad)) << bad;
    }
    EXPECT_TRUE(IsRequiredVersion("1.8"));
}

TEST(TimeUtils, KnowsTheNight) {
    for (int hour = 0; hour < 24; ++hour) {
        // Minute 59 shows that only the hour counts: 6:59 is still night, 18:59 isn't yet.
        EXPECT_EQ(TimeUtils::IsNight(DateTime::Of(2024, 1, 1, hour, 59)), hour >= 19 || hour <= 6) << hour;
    }
}

TEST(MergeGrids, CoversOneWithTheOther) {
    const auto fill = [](int side, int first) {
        Grid grid(side, side);
        // Numbers the cells row by row, so source holds 1 to 4 and dest 11 to 19, and each cell of
        // a result shows where it came from.
        for (int n = 0; n < side * side; ++n) grid.At(n / side, n % side) = first + n;
        return grid;
    };
    const Grid source = fill(2, 1), dest = fill(3, 11);
    const auto merge = [&](int column, int row) {
        // The result grows to hold both grids, also to the left and upwards, with 0 where neither
        // lies. For (1, -1) a row is added on top and source covers columns 1 and 2 of the first
        // two rows.
        return MergeGrids(source, dest, column, row).ToString(" ");
    };
    EXPECT_EQ(merge(0, 0), "1 2 13 \n3 4 16 \n17 18 19 \n");
    EXPECT_EQ(merge(2, 2), "11 12 13 0 \n14 15 16 0 \n17 18 1 2 \n0 0 3 4 \n");
    EXPECT_EQ(merge(-2, -2), "1 2 0 0 0 \n3 4 0 0 0 \n0 0 11 12 13 \n0 0 14 15 16 \n0 0 17 18 19 \n");
    EXPECT_EQ(merge(1, -1), "0 1 2 \n11 3 4 \n14 15 16 \n17 18 19 \n");
    const Grid apart = MergeGrids(source, dest, 5, 5);
    // Source takes up rows and columns 5 and 6, so the result is 7 by 7. Rows and columns 3 and 4
    // belong to neither grid and must be 0.
    EXPECT_EQ(apart.Rows() * 10 + apart.Columns(), 77);
    for (int n = 0; n < 7; ++n)
        EXPECT_EQ(apart.At(n, 3) + apart.At(n, 4) + apart.At(3, n) + apart.At(4, n), 0);
}

}
