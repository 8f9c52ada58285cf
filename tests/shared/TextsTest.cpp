// What records say of themselves: names, labels, icons, colours.
#include <gtest/gtest.h>

#include <sstream>

#include "src/shared/records/GameEvent.h"
#include "src/shared/records/players/League.h"
#include "src/shared/records/social/UserPresence.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"
#include "tests/shared/RecordingSession.h"

namespace Brastel {

// A language in which every text is its key, followed by its arguments.
struct TextsTest : testing::Test {
    // Texts that repeat their key show which one was chosen and which arguments it got.
    // "season_x_pass {0}" is stored under season_x_pass, and with 7 it reads "season_x_pass 7".
    TextsTest() {
        LanguageTables tables{.language = Language::FR};
        std::istringstream texts(R"(
            mega_box
            epic_trail
            special_events
            season_x_pass {0}
            league_training
            league_gold_x {0}
            league_gold
            event_name_collection
            event_name_space_race
            event_name_cup {0}
            event_description_event_race {0}
            notification_title_event_cup {0}
            notification_text_event_starts_soon
            notification_text_event_easter
            science_upgrade_special_skin
            science_upgrade_scraps
            presence_offline {0}
            presence_online_race
            duration_abbreviation_d_h {0} {1}
            duration_abbreviation_ago_m_s {0} {1}
            duration_short_abbreviation_d {0}
            duration_short_abbreviation_s {0})");
        // Skipping white space removes the indentation and the empty first line. The key ends at
        // the first space; without one, find returns npos and substr takes the whole line.
        for (std::string text; std::getline(texts >> std::ws, text);) {
            tables.strings.Set(text.substr(0, text.find(' ')), text);
        }
        // PS has only a special short form and PT only the plain code, so the test of names covers
        // both ways of looking up a country.
        tables.countryNames = {{"PS-alt-short", "Palestine"}, {"PT", "Portugal"}};
        Localization::SetTables(tables);
        UseSmallCatalogues();
    }
    // Tables and catalogues are global, so they are emptied again for the tests that follow.
    ~TextsTest() {
        Localization::SetTables({});
        SetCatalogues({});
    }
};

TEST_F(TextsTest, SpeakTheLanguageOrEnglish) {
    // An unknown key is shown in brackets, so that it stands out on the screen, and its arguments
    // are dropped.
    EXPECT_EQ(Localization::Get("no_such_text", 1), "[no_such_text]");
    // The language is French. Without a French text the English one is taken and its placeholder
    // filled, even if there is a German one; with neither, the result is empty.
    EXPECT_EQ(Localization::Get(LocalizedTexts{{"EN", "Hi {0}"}, {"DE", "Hallo"}}, "Ada"), "Hi Ada");
    EXPECT_EQ(Localization::Get(LocalizedTexts{{"EN", "Hi"}, {"FR", "Salut"}}), "Salut");
    EXPECT_EQ(Localization::Get(LocalizedTexts{{"DE", "Hallo"}}), "");
    EXPECT_EQ(GetName(Country::PS) + GetName(Country::PT), "PalestinePortugal");
}

TEST_F(TextsTest, DescribeRewards) {
    // The defaults let each case name only the fields that its type uses.
    auto text = [](ClaimableRewardType type, std::string subType = "", int amount = 0) {
        return ClaimableReward{.type = type, .subType = subType, .amount = amount}.GetText();
    };
    EXPECT_EQ(text(ClaimableRewardType::MEGA_BOX), "mega_box");
    EXPECT_EQ(text(ClaimableRewardType::STARS, "", 25), "<sprite name=\"star_currency\">25");
    EXPECT_EQ(text(ClaimableRewardType::BLUEPRINT, "rainbow"), "Rainbow");
    // Rewards may name things that the catalogues or tables don't know. These give an empty text
    // and not an error, as TIME_TRAVEL does below.
    EXPECT_EQ(text(ClaimableRewardType::BLUEPRINT, "unknown"), "");
    // The key is put together from the rarity in lower case and "_trail".
    EXPECT_EQ(text(ClaimableRewardType::BLUEPRINT_FROM_RARITY, "EPIC"), "epic_trail");
    EXPECT_EQ(text(ClaimableRewardType::FEATURE, "EVENTS"), "special_events");
    EXPECT_EQ(text(ClaimableRewardType::FEATURE, "TIME_TRAVEL"), "");
    // The season's number travels as text in the sub type and fills the placeholder.
    EXPECT_EQ(text(ClaimableRewardType::PASS, "7"), "season_x_pass 7");

    EXPECT_EQ(
        (ClaimableReward{.type = ClaimableRewardType::FEATURE, .subType = "CLUBS"}.GetSprite()),
        "ui/rewards[feature_clubs]");
    // Without a sub type there is no name to build, so the sprite is empty.
    EXPECT_EQ(ClaimableReward{.type = ClaimableRewardType::SKIN}.GetSprite(), "");
    EXPECT_EQ(
        (ClaimableReward{.type = ClaimableRewardType::MATERIAL, .subType = "ruby"}.GetRarity()),
        Rarity::RARE);
    EXPECT_EQ(
        (ClaimableReward{.type = ClaimableRewardType::FEATURE, .subType = "HARD_LEVELS"}
             .GetBackgroundColor()),
        PaletteColor("rewardBlueBackgroundColor"));
    // The same sub type as above, but for coins it has no meaning and the colour stays the normal
    // one.
    EXPECT_EQ(
        (ClaimableReward{.type = ClaimableRewardType::COINS, .subType = "HARD_LEVELS"}.GetBackgroundColor()),
        PaletteColor("rewardNormalBackgroundColor"));
    EXPECT_EQ(GetFontIcon(VirtualCurrency::NONE), "");
    EXPECT_EQ(ScienceUpgrade{.type = ScienceUpgradeType::SKIN_2}.GetName(), "science_upgrade_special_skin");
    EXPECT_EQ(ScienceUpgrade{.type = ScienceUpgradeType::SCRAPS}.GetName(), "science_upgrade_scraps");
}

TEST_F(TextsTest, NameLeagues) {
    // The two are joined to show that the training league has a name but an empty number.
    EXPECT_EQ(League{"training"}.GetName() + League{"training"}.GetNumberString(), "league_training");
    EXPECT_EQ(League{"professional"}.GetNumberString(), "P");
    EXPECT_EQ(League{"professional"}.GetSprite(), "ui/leagues[league_professional]");
    // The number after the underscore is shown in Roman numerals: gold_2 fills {0} with II.
    EXPECT_EQ(League{"gold_2"}.GetName(), "league_gold_x II");
    EXPECT_EQ(GenericLeague{"gold_2"}.GetNameWithoutNumber(), "league_gold");
    // A name without its number, a number above the highest and an unknown metal all count as no
    // league and get an empty name.
    for (const char* unknown : {"", "gold", "gold_4", "cheese_1"})
        EXPECT_EQ(League{unknown}.GetName(), "") << unknown;
    // A GenericLeague doesn't know the training league, which League does name.
    EXPECT_EQ(GenericLeague{"training"}.GetName(), "");
}

TEST_F(TextsTest, DescribeEvents) {
    CupEvent cup;
    // The type is set by hand, because the texts are chosen by it and not by the class of the
    // event.
    cup.type = EventType::CUP;
    cup.ordinal = 7;
    EXPECT_EQ(cup.GetText(), "event_name_cup 7");
    EXPECT_EQ(cup.GetNotificationTitle(), "notification_title_event_cup 7");
    // A cup falls back on the general text, while Easter below has one of its own.
    EXPECT_EQ(cup.GetNotificationText(), "notification_text_event_starts_soon");
    SpaceRaceEvent race;
    race.type = EventType::SPACE_RACE;
    race.teamSize = 3;
    // There is no notification title for the space race in the table, so its plain name serves as
    // the title.
    EXPECT_EQ(race.GetNotificationTitle(), "event_name_space_race");
    EXPECT_EQ(race.GetDescription(), "event_description_event_race 3");
    EasterEvent easter;
    easter.type = EventType::EASTER;
    EXPECT_EQ(easter.GetText(), "event_name_collection");
    EXPECT_EQ(easter.GetNotificationText(), "notification_text_event_easter");
}

TEST_F(TextsTest, TellTimesAndPresence) {
    using enum DurationFormat;
    // 24 hours are one day and 0 hours. A second unit of zero is left out and the short form used,
    // unless the last argument asks for both.
    EXPECT_EQ(
        StringUtils::GetDurationString(TimeSpan::FromHours(24), ABBREVIATION),
        "duration_short_abbreviation_d 1");
    EXPECT_EQ(
        StringUtils::GetDurationString(TimeSpan::FromHours(24), ABBREVIATION, true),
        "duration_abbreviation_d_h 1 0");
    // 61 seconds are split into 1 minute and 1 second, and both are shown.
    EXPECT_EQ(
        StringUtils::GetDurationString(TimeSpan::FromSeconds(61), ABBREVIATION_AGO),
        "duration_abbreviation_ago_m_s 1 1");
    // A time that has already passed counts as 0 seconds instead of showing a minus.
    EXPECT_EQ(
        StringUtils::GetDurationString(TimeSpan::FromSeconds(-90), ABBREVIATION),
        "duration_short_abbreviation_s 0");
    // 7 is no value of the enumeration. It is refused with an error, since there is no text to
    // fall back on.
    EXPECT_THROW(StringUtils::GetShortDurationString({}, DurationFormat(7)), ArgumentError);

    UserPresence presence{.state = PresenceState::OFFLINE};
    // 49 hours are 2 days and 1 hour, and presence shows only the days. The finished duration then
    // fills the placeholder of the offline text.
    EXPECT_EQ(
        presence.GetText(presence.date + TimeSpan::FromHours(49)),
        "presence_offline duration_short_abbreviation_d 2");
    presence.state = PresenceState::ONLINE_RACE;
    // Somebody who is online has no duration to show, so the given time doesn't matter.
    EXPECT_EQ(presence.GetText({}), "presence_online_race");
}

}
