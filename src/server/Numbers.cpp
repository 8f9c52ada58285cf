#include "src/server/Numbers.h"

#include <vector>

#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "src/server/events/Events.h"
#include "src/shared/core/RequiredVersion.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/economy/Offer.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

namespace {

// --- What an entry may be: throws a JsonError for anything else -------------------------------------------

void Require(bool fits, const std::string& kind) {
    if (!fits) throw JsonError("must be " + kind);
}

// What can be read as one. Records may lack members, or have others.
template <class T>
void Any(const Json& json) {
    FromJson<T>(json);
}

// What something is divided by, or what brings it to an end.
void AtLeastOne(const Json& json) { Require(json.ToInt32() >= 1, "at least 1"); }

// What is drawn from.
void Filled(const Json& json) { Require(!json.GetElements().empty(), "a list that isn't empty"); }

template <DescribedEnum T>
void Name(const Json& json) {
    try {
        FromJson<T>(json);
    } catch (const JsonError&) {
        std::string names;
        for (const auto& [name, value] : ENUM_ENTRIES<T>)
            names += (names.empty() ? "" : ", ") + std::string(name);
        Require(false, "one of " + names);
    }
}

void Day(const Json& json) {
    constexpr int NO_LEAP_YEAR = 2027;
    try {
        GetDay(NO_LEAP_YEAR, json.ToText());
    } catch (const ArgumentError&) {
        Require(false, "a day of every year such as 10-18, with the month first");
    }
}

void Version(const Json& json) {
    const auto text = FromJson<std::string>(json);
    Require(MeetsRequiredVersion(text, text), "a version such as 1.8, or empty");
}

// --- The entries ------------------------------------------------------------------------------------------

// "*" is each element of a list, or each member of a record but for "about", which is for people. What is
// missing is told by what needs it.
struct Rule {
    void (*check)(const Json&);
    std::vector<std::string_view> entries;
};

std::vector<Rule> GetRules() {
    return {
        {AtLeastOne,
         {"season.days", "mainRace.durationSeconds", "competitive.COMPETITIVE_1V1.durationSeconds",
          "competitive.COMPETITIVE_2V2.rounds", "competitive.COMPETITIVE_2V2.longestRoundSeconds",
          "cup.divisionSize", "cup.eliminationAmounts.*", "rankedLevels.championMedalPlaces",
          "shop.dailyOffers.refreshHours", "shop.skinOffers.refreshHours", "clubs.league.seasonDays",
          "clubs.league.groupSize"}},
        {Filled,
         {"mainRace.leagues", "mainRace.leagues.*.byPlace", "mainRace.xpByPlace", "mainRace.tokensByPlace",
          "boxes.kinds.*.chances", "ads.offer.chances"}},
        {Any<int>,
         {"season.trophyReset.above", "season.trophyReset.platinumTrophiesForEach", "season.placesWithBadge",
          "mainRace.runners", "mainRace.largestParty", "mainRace.leagues.*.byPlace.*",
          "mainRace.leagues.*.unplaced", "mainRace.leavingOnTop", "mainRace.xpByPlace.*",
          "mainRace.tokensByPlace.*", "mainRace.tokensForNewLeague", "mainRace.unfairRace.trophiesAboveOwn",
          "tokens.refillEveryHours"}},
        {Any<int>,
         {"competitive.startRating", "competitive.factor", "competitive.lowest", "competitive.leagueSteps.*",
          "competitive.placesWithBadge", "competitive.COMPETITIVE_1V1.smallestParty",
          "competitive.COMPETITIVE_1V1.largestParty", "competitive.COMPETITIVE_2V2.smallestParty",
          "competitive.COMPETITIVE_2V2.largestParty", "competitive.COMPETITIVE_2V2.roundEndSeconds",
          "competitive.COMPETITIVE_2V2.pointsByPlace.*"}},
        {Any<int>,
         {"eventRaces.teamSize", "eventRaces.smallestParty", "eventRaces.largestParty",
          "eventRaces.winnerTeamCount", "eventRaces.rewardedRacesADay", "secretSkin.days",
          "secretSkin.players", "cup.qualificationDuration", "cup.qualificationEndDuration",
          "cup.roundDuration", "cup.roundEndDuration", "cup.maxPlayers", "cup.eliminationSteps.*",
          "cup.winners", "events.*.days", "events.CHRISTMAS.biscuits"}},
        {Any<int>,
         {"boxes.kinds.*.draws", "boxes.kinds.*.chances.*.from", "boxes.kinds.*.chances.*.to",
          "shop.dailyOffers.slots.*.*.price", "shop.skinOffers.skins", "shop.skinOffers.others",
          "shop.skinOffers.prices.*.*", "shop.specialOffers.*.shownAfterDays", "shop.specialOffers.*.days",
          "ads.offer.afterRaces", "ads.offer.hoursBetween", "ads.offer.minutes", "clubs.league.runningDays",
          "clubs.league.levels", "clubs.league.runsThatCount", "clubs.league.missingRunSeconds",
          "clubs.league.rewards.*.leagues.*"}},
        {Any<double>,
         {"season.trophyReset.share", "mainRace.unfairRace.lossShare", "competitive.resetShare",
          "rankedLevels.maxSpeedPoints", "rankedLevels.slowestOfAuthorTime", "rankedLevels.quadraticConstant",
          "boxes.kinds.*.chances.*.chance", "shop.dailyOffers.slots.*.*.chance",
          "ads.offer.chances.*.chance"}},
        {Any<bool>, {"remoteSettings.has_interstitial_ads", "remoteSettings.force_generation_1_levels"}},
        {Day, {"secretSkin.starts", "events.*.starts"}},
        {Version, {"gameSettings.minAndroidVersion"}},

        {Name<ClaimableRewardType>,
         {"eventRaces.reward.type", "secretSkin.reward.type", "medals.*.*.type",
          "shop.dailyOffers.slots.*.*.reward.type", "shop.specialOffers.*.rewards.*.type",
          "ads.offer.chances.*.reward.type", "ads.duplicateReward.kinds.*", "gifts.freeStuff.*.type",
          "gifts.adsUpdate.type", "gifts.preregistrationBesidesTheSkin.*.type", "promoCodes.*.reward.type",
          "clubs.league.rewards.*.byPlace.*", "events.*.shop.offers.*.claimableRewardType"}},
        {Any<ClaimableReward>,
         {"eventRaces.reward", "secretSkin.reward", "medals.*.*", "shop.dailyOffers.slots.*.*.reward",
          "ads.offer.chances.*.reward", "gifts.freeStuff.*", "gifts.adsUpdate",
          "gifts.preregistrationBesidesTheSkin.*"}},
        {Name<RewardItemType>, {"boxes.kinds.*.chances.*.type", "boxes.kinds.*.lastDraw.type"}},
        {Name<Rarity>, {"boxes.kinds.*.chances.*.rarity", "boxes.kinds.*.lastDraw.rarity"}},

        {Any<User>, {"newPlayer"}},
        {Any<UserInventory>, {"newPlayer"}},
        {Any<std::vector<Offer>>, {"shop.specialOffers"}},
        {Any<EventShop>, {"events.*.shop"}},
        {Any<std::vector<PromoCode>>, {"promoCodes"}},
        {Any<std::vector<GlobalNotification>>, {"globalNotifications"}},
        {Any<OrderedMap<int, std::vector<int>>>, {"clubs.league.promotionTable"}},
        {Any<GameSettings>, {"gameSettings"}},
        {Any<ServerConstants>, {"serverConstants"}},
    };
}

void Check(const Json& json, std::string_view entry, const Rule& rule) {
    if (entry.empty()) return rule.check(json);
    const size_t end = std::min(entry.find('.'), entry.size());
    const std::string_view name = entry.substr(0, end), rest = entry.substr(std::min(end + 1, entry.size()));
    const auto go = [&](const Json& inner, const std::string& place) {
        try {
            Check(inner, rest, rule);
        } catch (...) {
            RethrowInside(place);
        }
    };
    if (name == "*" && json.GetKind() == Json::Kind::LIST) {
        int index = 0;
        for (const Json& element : json.GetElements()) go(element, "[" + std::to_string(index++) + "]");
        return;
    }
    for (const Json::Member& member : json.GetMembers()) {
        if (name == "*" ? member.name != "about" : member.name == name) go(member.value, member.name);
    }
}

}

void CheckNumbers(const Json& numbers) {
    for (const Rule& rule : GetRules()) {
        for (const std::string_view entry : rule.entries) Check(numbers, entry, rule);
    }
}

Json ReadNumbers() {
    const std::string file = "/server/numbers.json";
    try {
        Json numbers = Json::Parse(Files::ReadText(Folders::Content() + file));
        CheckNumbers(numbers);
        return numbers;
    } catch (const JsonError& error) {
        // The build has copied the one that people change.
        throw NumbersError("content" + file + ": " + error.what());
    }
}

}
