// What a host may write into content/server/numbers.json, and what the server names at the start.
#include "src/server/Numbers.h"

#include <gtest/gtest.h>

#include <functional>

namespace Brastel {

namespace {

// Gives the message of the JsonError that TakeNumbers throws, or an empty text when the numbers
// are taken. An exception of another type passes through and fails the test.
std::string FindProblem(const Json& numbers) {
    try {
        TakeNumbers(numbers);
        return "";
    } catch (const JsonError& error) {
        return error.what();
    }
}

// One edit of the numbers. The value is JSON, so a text needs quotes of its own: "56" is a number,
// "\"56\"" a text.
struct Change {
    std::string_view entry;  // "season.days"
    const char* value;       // null: without it
};

// Goes down the path one name at a time: "season.days" takes the record "season", calls itself
// with "days", and puts the result back. Only records can be entered this way, so a change within
// a list replaces the whole list.
void Make(const Change& change, Json& json) {
    const size_t end = change.entry.find('.');
    const std::string_view name = change.entry.substr(0, end);
    if (end != std::string_view::npos) {
        Json inner = json[name];
        // This changes only the local record, so without the Set that follows the change would be
        // lost.
        Make({change.entry.substr(end + 1), change.value}, inner);
        json.Set(name, inner);
    } else if (change.value) {
        json.Set(name, Json::Parse(change.value));
    } else {
        json.Remove(name);
    }
}

std::string FindProblem(const Change& change) {
    // Read anew for every change, so that no case sees what an earlier one did.
    Json numbers = ReadNumbers();
    Make(change, numbers);
    return FindProblem(numbers);
}

}

TEST(Numbers, WhatCantBeMeantIsNamed) {
    // The path in a message names the innermost place that is wrong, with list elements counted
    // from 0: in [3, 0] it is the second element, hence eliminationAmounts[1].
    const std::pair<Change, const char*> CASES[] = {
        {{"season.days", "0"}, "season.days: must be at least 1"},
        {{"season.days", "27.5"}, "season.days: expected a whole number"},
        {{"season.days", "\"56\""}, "season.days: expected a number, found a text"},
        {{"season", "56"}, "season: expected a record, found a number"},
        {{"cup.eliminationAmounts", "[3, 0]"}, "cup.eliminationAmounts[1]: must be at least 1"},
        {{"boxes.kinds.BOX.chances", "[]"}, "boxes.kinds.BOX.chances: must be a list that isn't empty"},
        {{"medals.daily.GOLD.type", "\"STAR\""}, "medals.daily.GOLD.type: must be one of BOX, BIG_BOX, "},
        {{"events.PIRATE.starts", "\"2-14\""}, "events.PIRATE.starts: must be a day of every year"},
        {{"events.PIRATE.starts", "\"02-29\""}, "events.PIRATE.starts: must be a day of every year"},
        {{"gameSettings.minAndroidVersion", "\"2\""}, "gameSettings.minAndroidVersion: must be a version"},
        {{"mainRace.runners", "-1"}, "mainRace.runners: must be at least 0"},
        {{"mainRace.leagues",
          R"([{"id": "all", "byPlace": [1], "unplaced": 0}, {"id": "glod_3", "byPlace": [1], "unplaced": 0}])"},
         "mainRace.leagues: must be leagues of the game, such as gold_3, not glod_3"},
        {{"secretSkin.days", "99999999"}, "secretSkin.days: must be at most 1000000"},
        {{"eventRaces.reward.type", "\"CHOOSABLE_MATERIAL\""}, "eventRaces.reward: must be something that"},
        {{"medals.daily.GOLD", R"({"type": "BLUEPRINT_FROM_RARITY", "rarity": "RARE"})"},
         "medals.daily.GOLD.subType: the member is missing"},
        {{"boxes.whenAllBlueprintsOwned.RARE", "\"EPIC\""}, "boxes.whenAllBlueprintsOwned: must be less"},
        {{"clubs.league.notification", nullptr}, "clubs.league.notification: is missing"},
        {{"clubs.league.promotionTable", R"({"12": [13]})"},
         "clubs.league.promotionTable.12[0]: must be from"},
        {{"shop.dailyOffers.refreshHours", nullptr}, "shop.dailyOffers.refreshHours: is missing"},
        {{"secretSkin", nullptr}, "secretSkin: is missing"},
        {{"events.PIRATES", "{}"}, "events.PIRATES: must be one of PIRATE, "},
        {{"events.PIRATE.shop.offers", R"([{"price": 4, "currency": "CHRISTMAS_BISCUITS"}])"},
         "events.PIRATE.shop.offers[0]: must be paid with what"},
        {{"boxes.kinds.BOX.chances", R"([{"chance": 1, "type": "BLUEPRINT"}])"},
         "boxes.kinds.BOX.chances[0].rarity: the member is missing"}};
    for (const auto& [change, problem] : CASES) {
        const std::string found = FindProblem(change);
        // Only the beginning is compared, so the names after "must be one of" may grow without a
        // change here. A change that is taken gives an empty text and fails, since no expected
        // message is empty.
        EXPECT_TRUE(found.starts_with(problem)) << problem << ", not " << found;
    }
}

TEST(Numbers, WhatAHostMayWantIsTaken) {
    // The limits from the other side: 28.0 is whole although 27.5 isn't, and "about" may stand
    // among the events where PIRATES may not. A nullptr removes the entry, while the text "null"
    // leaves it there with null as its value.
    const Change CHANGES[] = {
        {"season.days", "28.0"},
        {"rankedLevels.slowestOfAuthorTime", "1.5"},
        {"mainRace.runners", "1"},
        {"mainRace.smallestParty", "2"},
        {"mainRace.leagues", R"([{"id": "all", "byPlace": [30], "unplaced": 0}])"},
        {"cup.maxPlayers", "0"},
        {"cup.eliminationSteps", "[]"},
        {"shop.dailyOffers.slots", "[]"},
        {"shop.skinOffers.prices", "{}"},
        {"ads.offer.hoursBetween", "99999999"},
        {"events.about", "\"for our guests\""},
        {"shop.skinOffers.prices.SKIN.about", "\"cheap\""},
        {"medals.daily", nullptr},
        {"events.PIRATE", nullptr},
        {"events.HALLOWEEN", nullptr},
        {"cup.eliminationAmounts", nullptr},
        {"events.EASTER.days", "0"},
        {"events.EASTER.shop.offers", R"([{"price": 4, "currency": "STARS"}, {"price": 4}, {"price": 0}])"},
        {"events.EASTER.starts", "\"03/22\""},
        {"eventRaces.levels.HALLOWEEN", "[]"},
        {"gameSettings.minAndroidVersion", "null"},
        {"newPlayer.coins", nullptr},
        {"secretSkin.days", "0"},
        {"ourNotes", "[1, \"two\"]"}};
    for (const Change& change : CHANGES) EXPECT_EQ(FindProblem(change), "") << change.entry;
}

// So that whoever adds an entry says what it must be.
TEST(Numbers, NoneIsLeftOut) {
    Json numbers = ReadNumbers();
    // A std::function, because the lambda has to call itself by name.
    const std::function<void(Json&, const std::string&)> tryAll = [&](Json& json, const std::string& place) {
        if (json.GetKind() == Json::Kind::LIST) {
            // Elements and members are taken by reference, so a change deep inside is a change of
            // numbers itself, which is then checked as a whole.
            for (Json& element : json.GetElements()) tryAll(element, place + "[]");
        } else if (json.GetKind() == Json::Kind::RECORD) {
            for (Json::Member& member : json.GetMembers()) tryAll(member.value, place + "." + member.name);
        } else if (json.GetKind() != Json::Kind::TEXT) {
            // Only one value at a time is a text where none belongs, and it is put back before the
            // next. An entry that nobody checks lets "x" through, and the failure names its place,
            // such as ".season.days". Texts are passed over, since "x" would be of the right kind
            // there.
            const Json old = std::exchange(json, "x");
            EXPECT_NE(FindProblem(numbers), "") << place;
            json = old;
        }
    };
    tryAll(numbers, "");
}

}
