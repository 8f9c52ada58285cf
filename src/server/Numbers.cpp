/*
 * Reads the server's settings and refuses them as a whole when one entry doesn't fit. ReadNumbers
 * parses the file and hands it to TakeNumbers, which strips the notes and then runs each rule of
 * GetRules over the paths it names. Check follows a path down to its values and calls the rule's
 * check on them, which throws for a bad one. On the way back up each level adds its place to the
 * error, and ReadNumbers puts the file's name in front. What is returned is still JSON: the checks
 * drop whatever they convert.
 */
#include "src/server/Numbers.h"

#include <vector>

#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "src/server/events/Events.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/RequiredVersion.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/economy/Offer.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

namespace {

// --- What an entry may be: throws a JsonError for anything else -------------------------------------------

void Require(bool fits, const std::string& kind) {
    // The kind ends a sentence that begins with "must be", so callers pass phrases such as "at
    // least 1".
    if (!fits) throw JsonError("must be " + kind);
}

// What can be read as one. Records may lack members, or have others.
template <class T>
void Any(const Json& json) {
    // Only whether this throws matters; the converted value is dropped.
    FromJson<T>(json);
}

// The bound is a template argument, so that each one gives a plain function that fits the pointer
// in Rule.
template <int LOWEST>
void AtLeast(const Json& json) {
    Require(json.ToInt32() >= LOWEST, "at least " + std::to_string(LOWEST));
}
template <int HIGHEST>
void AtMost(const Json& json) {
    Require(json.ToInt32() <= HIGHEST, "at most " + std::to_string(HIGHEST));
}

constexpr int MOST_DAYS = 1'000'000;  // their end is a date, too
constexpr int MOST_RUNNERS = 255;     // frames name them by a byte
constexpr int MOST_DRAWS = 10'000;    // while somebody opens a box, all others wait

// What is drawn from.
void Filled(const Json& json) { Require(!json.GetElements().empty(), "a list that isn't empty"); }

template <DescribedEnum T>
void Name(const Json& json) {
    try {
        FromJson<T>(json);
    } catch (const JsonError&) {
        // The error of the conversion gives way to one that lists the names to choose from.
        std::string names;
        for (const auto& [name, value] : ENUM_ENTRIES<T>)
            names += (names.empty() ? "" : ", ") + std::string(name);
        Require(false, "one of " + names);
    }
}

// The same for what members are called.
template <DescribedEnum T>
void Names(const Json& json) {
    for (const Json::Member& member : json.GetMembers()) {
        try {
            Name<T>(member.name);
        } catch (...) {
            // The name itself is what is wrong here, so it also serves as the place in the error.
            RethrowInside(member.name);
        }
    }
}

void Day(const Json& json) {
    // 02-29 is refused this way: a yearly event that starts then would have no start in most
    // years.
    constexpr int NO_LEAP_YEAR = 2027;
    try {
        GetDay(NO_LEAP_YEAR, json.ToText());
    } catch (const ArgumentError&) {
        Require(false, "a day of every year such as 10-18, with the month first");
    }
}

void Text(const Json& json) { json.ToText(); }

// The first one also counts for those that are left out, so its name may be any.
void TrophyLeagues(const Json& json) {
    // An empty list passes here, as the loop has nothing to do; the Filled rule for the same entry
    // refuses it.
    for (size_t n = 1; n < json.GetElements().size(); ++n) {
        const std::string& id = json.GetElements()[n]["id"].ToText();
        Require(
            FindBy(Constants::LEAGUES, &League::id, id), "leagues of the game, such as gold_3, not " + id);
    }
}
// Games have shields and names for theirs only.
void ClubLeague(const Json& json) {
    // The check looks for the number among the leagues, while the message takes it that they count
    // from 1 without gaps. Both have to stay true when leagues are added.
    Require(
        FindBy(Constants::CLUB_LEAGUES, &GenericLeague::num, json.ToInt32()),
        "from 1 to " + std::to_string(Constants::CLUB_LEAGUES.size()));
}
void RatingLeagues(const Json& json) {
    const size_t most = Constants::COMPETITIVE_LEAGUES.size();
    Require(json.GetElements().size() <= most, "a list of at most " + std::to_string(most));
}

// What comes as a race or a run ends. There is nobody to ask then, and a reward that can't be made would
// leave them without a result.
void Won(const Json& json) {
    const auto type = FromJson<ClaimableReward>(json).type;
    Require(type != ClaimableRewardType::CHOOSABLE_MATERIAL, "something that needs no choice");
    // For this type the rarity stands in subType. Converting it now makes a wrong one fail at the
    // start rather than when the reward is handed out.
    if (type == ClaimableRewardType::BLUEPRINT_FROM_RARITY) FromJson<Rarity>(json["subType"]);
}

// What a box holds in place of a blueprint, by its rarity. In the end there are coins.
void Replacements(const Json& json) {
    // Follows the replacements from each rarity until COINS. A chain that repeats nothing needs no
    // more steps than there are members, so the loop stops after that many. With two members that
    // name each other, the first leads to the second and back again, the steps are used up, and
    // the circle is refused.
    for (const auto& [rarity, value] : ENUM_ENTRIES<Rarity>) {
        std::string_view instead = rarity;
        for (size_t n = 0; n < json.GetMembers().size() && instead != "COINS"; ++n)
            instead = json[instead].ToText();
        Require(instead == "COINS", "less and less rare, and at last COINS");
    }
}

// One line of a box. What has a rarity is drawn by it, and only blueprints come one by one.
void BoxLine(const Json& json) {
    const auto type = FromJson<RewardItemType>(json["type"]);
    const bool isBlueprint = type == RewardItemType::BLUEPRINT;
    // A blueprint needs a rarity and nothing else, a material needs a rarity as well as "from" and
    // "to", and other types need just these two.
    if (isBlueprint || type == RewardItemType::MATERIAL) FromJson<Rarity>(json["rarity"]);
    if (isBlueprint) return;
    for (const char* end : {"from", "to"}) json[end].ToInt32();
}

// Those that have a shop.
void Events(const Json& json) {
    for (const Json::Member& event : json.GetMembers()) {
        EventType type{};
        // The order matters: type has a meaning only once the name could be parsed.
        if (!TryParseEnum(event.name, type) || IsSpecialEvent(type))
            throw JsonError("must be one of PIRATE, HALLOWEEN, CHRISTMAS, EASTER", event.name);
    }
}

// What an offer in the shop of an event costs: something that whoever takes part in it has. It may name
// nothing, and costs what is found in races.
template <auto EVENT>
void Payable(const Json& json) {
    const auto offer = FromJson<EventShopOffer>(json);
    // A new inventory with just this event's part filled in stands for a player who takes part, so
    // FindPurse is asked about what such a player has. Offers with a price below 1 or without a
    // currency pass before it is asked.
    UserInventory inventory;
    (inventory.*EVENT).emplace();
    Require(
        offer.price < 1 || offer.currency == VirtualCurrency::NONE || FindPurse(inventory, offer.currency),
        "paid with what players have in this event, not " + std::string(EnumName(offer.currency)));
}

void Version(const Json& json) {
    const auto text = FromJson<std::string>(json);
    // A version that is compared with itself can't be too old, so only its form is left to fail.
    Require(MeetsRequiredVersion(text, text), "a version such as 1.8, or empty");
}

// --- The entries ------------------------------------------------------------------------------------------

// "*" is each element of a list, or each member of a record.
struct Rule {
    void (*check)(const Json&);
    // Paths from the top of the file, with dots between the steps. The views point to literals,
    // which outlive the rules.
    std::vector<std::string_view> entries;
    // This holds for each step of a path, not just the last: without events.PIRATE, the rule for
    // events.PIRATE.shop.offers.* passes as well.
    bool mayBeMissing = false;  // as nothing needs it, or as something else says when it is needed
};
constexpr bool MAY_BE_MISSING = true;

// An entry may stand in several rules and has to pass them all: mainRace.runners has to be at
// least 0 and at most 255. The first failure ends the check, so the order decides which error is
// reported. An entry that no rule reaches passes unseen, so a new one needs a row here.
std::vector<Rule> GetRules() {
    return {
        {Events, {"events"}},
        // What something is divided by, or what brings it to an end.
        {AtLeast<1>,
         {"season.days", "mainRace.durationSeconds", "mainRace.largestParty",
          "competitive.COMPETITIVE_1V1.durationSeconds", "competitive.COMPETITIVE_2V2.rounds",
          "competitive.COMPETITIVE_2V2.longestRoundSeconds", "cup.divisionSize",
          "rankedLevels.championMedalPlaces", "shop.dailyOffers.refreshHours", "shop.skinOffers.refreshHours",
          "clubs.league.seasonDays", "clubs.league.groupSize"}},
        {AtLeast<1>, {"cup.eliminationAmounts.*"}, MAY_BE_MISSING},
        {AtLeast<0>, {"mainRace.runners"}},
        {AtMost<MOST_RUNNERS>, {"mainRace.runners"}},
        {AtMost<MOST_DRAWS>, {"boxes.kinds.*.draws"}},
        {AtMost<MOST_DAYS>,
         {"season.days", "secretSkin.days", "events.*.days", "shop.specialOffers.*.shownAfterDays",
          "shop.specialOffers.*.days", "clubs.league.seasonDays", "clubs.league.runningDays"}},
        {Filled,
         {"mainRace.leagues", "mainRace.leagues.*.byPlace", "mainRace.xpByPlace", "mainRace.tokensByPlace",
          "boxes.kinds.*.chances", "ads.offer.chances"}},
        {Any<int>,
         {"season.trophyReset.above", "season.trophyReset.platinumTrophiesForEach", "season.placesWithBadge",
          "mainRace.leagues.*.byPlace.*", "mainRace.leagues.*.unplaced", "mainRace.leavingOnTop",
          "mainRace.xpByPlace.*", "mainRace.tokensByPlace.*", "mainRace.tokensForNewLeague",
          "mainRace.unfairRace.trophiesAboveOwn", "tokens.refillEveryHours"}},
        {Any<int>,
         {"competitive.startRating", "competitive.factor", "competitive.lowest", "competitive.leagueSteps.*",
          "competitive.placesWithBadge", "competitive.COMPETITIVE_1V1.largestParty",
          "competitive.COMPETITIVE_2V2.largestParty", "competitive.COMPETITIVE_2V2.roundEndSeconds",
          "competitive.COMPETITIVE_2V2.pointsByPlace.*"}},
        {Any<int>,
         {"eventRaces.teamSize", "eventRaces.largestParty", "eventRaces.winnerTeamCount",
          "eventRaces.rewardedRacesADay", "secretSkin.players", "cup.qualificationDuration",
          "cup.roundDuration", "cup.winners", "gameSettings.currentGeneration",
          "serverConstants.maxReplaySize", "serverConstants.maxLobbySize",
          "serverConstants.maxLobbyTeamCount", "serverConstants.runLeaderboardCacheEntryCount"}},
        {Any<int>,
         {"competitive.COMPETITIVE_1V1.smallestParty", "competitive.COMPETITIVE_2V2.smallestParty",
          "eventRaces.smallestParty", "cup.qualificationEndDuration", "cup.roundEndDuration",
          "cup.maxPlayers", "cup.eliminationSteps.*", "events.CHRISTMAS.biscuits"},
         MAY_BE_MISSING},
        {Any<int>,
         {"boxes.kinds.BOX.draws", "boxes.kinds.BIG_BOX.draws", "boxes.kinds.MEGA_BOX.draws",
          "boxes.kinds.MEGA_BOX_EPIC.draws", "shop.dailyOffers.slots.*.*.price", "shop.skinOffers.skins",
          "shop.skinOffers.others", "shop.skinOffers.prices.*.*", "ads.offer.afterRaces",
          "ads.offer.hoursBetween", "ads.offer.minutes", "clubs.league.levels", "clubs.league.runsThatCount",
          "clubs.league.missingRunSeconds", "clubs.league.rewards.*.leagues.*"}},
        {Any<double>,
         {"season.trophyReset.share", "mainRace.unfairRace.lossShare", "competitive.resetShare",
          "rankedLevels.maxSpeedPoints", "rankedLevels.slowestOfAuthorTime", "rankedLevels.quadraticConstant",
          "boxes.kinds.*.chances.*.chance", "shop.dailyOffers.slots.*.*.chance",
          "ads.offer.chances.*.chance"}},
        {Any<bool>, {"remoteSettings.has_interstitial_ads", "remoteSettings.force_generation_1_levels"}},
        {Day, {"secretSkin.starts", "events.*.starts"}},
        {Version, {"gameSettings.minAndroidVersion"}, MAY_BE_MISSING},
        {Any<std::string>, {"promoCodes.*.requiredAppVersion"}},
        {Text,
         {"mainRace.leagues.*.id", "eventRaces.levels.HALLOWEEN.*", "eventRaces.levels.CHRISTMAS.*",
          "eventRaces.levels.SPACE.*", "secretSkin.portalLevelId", "secretSkin.levelId", "promoCodes.*.id",
          "refusedWords.*", "emotes.*"}},

        {Name<ClaimableRewardType>, {"ads.duplicateReward.kinds.*", "clubs.league.rewards.*.byPlace.*"}},
        {Name<ClaimableRewardType>,
         {"eventRaces.reward.type", "secretSkin.reward.type", "medals.*.*.type",
          "shop.dailyOffers.slots.*.*.reward.type", "shop.specialOffers.*.rewards.*.type",
          "ads.offer.chances.*.reward.type", "gifts.freeStuff.*.type", "gifts.adsUpdate.type",
          "gifts.preregistrationBesidesTheSkin.*.type", "promoCodes.*.reward.type",
          "events.*.shop.offers.*.claimableRewardType"},
         MAY_BE_MISSING},
        {Won, {"eventRaces.reward", "secretSkin.reward", "medals.*.*"}},
        {Replacements, {"boxes.whenAllBlueprintsOwned"}},
        {Any<ClaimableReward>,
         {"shop.dailyOffers.slots.*.*.reward", "ads.offer.chances.*.reward", "gifts.freeStuff.*",
          "gifts.adsUpdate", "gifts.preregistrationBesidesTheSkin.*", "promoCodes.*.reward"}},
        {Names<ClaimableRewardType>, {"shop.skinOffers.prices"}},
        {Name<RewardItemType>,
         {"boxes.kinds.*.chances.*.type", "boxes.kinds.*.lastDraw.type"},
         MAY_BE_MISSING},
        {Name<Rarity>, {"boxes.kinds.*.chances.*.rarity", "boxes.kinds.*.lastDraw.rarity"}, MAY_BE_MISSING},
        {BoxLine, {"boxes.kinds.*.chances.*"}},
        {BoxLine, {"boxes.kinds.*.lastDraw"}, MAY_BE_MISSING},

        {Any<User>, {"newPlayer"}},
        {Any<UserInventory>, {"newPlayer"}},
        {Any<std::vector<Offer>>, {"shop.specialOffers"}},
        {Any<EventShop>, {"events.*.shop"}},
        {Payable<&UserInventory::pirateEvent>, {"events.PIRATE.shop.offers.*"}, MAY_BE_MISSING},
        {Payable<&UserInventory::halloweenEvent>, {"events.HALLOWEEN.shop.offers.*"}, MAY_BE_MISSING},
        {Payable<&UserInventory::christmasEvent>, {"events.CHRISTMAS.shop.offers.*"}, MAY_BE_MISSING},
        {Payable<&UserInventory::easterEvent>, {"events.EASTER.shop.offers.*"}, MAY_BE_MISSING},
        {Any<std::vector<PromoCode>>, {"promoCodes"}},
        {Any<std::vector<GlobalNotification>>, {"globalNotifications"}},
        {Any<OrderedMap<int, std::vector<int>>>, {"clubs.league.promotionTable"}},
        {TrophyLeagues, {"mainRace.leagues"}},
        {ClubLeague, {"clubs.league.promotionTable.*.*"}},
        {RatingLeagues, {"competitive.leagueSteps"}},
        {Any<LocalizedTexts>, {"clubs.league.notification"}},
        {Any<GameSettings>, {"gameSettings"}},
        {Any<ServerConstants>, {"serverConstants"}},
    };
}

void Check(const Json& json, std::string_view entry, const Rule& rule) {
    // The path is used up, so this is the value that the rule is about.
    if (entry.empty()) return rule.check(json);
    // For "season.days" the dot is at 6, which leaves the name "season" and the rest "days". For
    // "days" there is no dot: end becomes 4, and the rest starts at 4 instead of 5, where substr
    // would throw. It is empty, and the next call runs the check.
    const size_t end = std::min(entry.find('.'), entry.size());
    const std::string_view name = entry.substr(0, end), rest = entry.substr(std::min(end + 1, entry.size()));
    const auto go = [&](const Json& inner, const std::string& place) {
        try {
            Check(inner, rest, rule);
        } catch (...) {
            // Each level adds its own step while the error passes through, so the innermost is
            // added first and the whole path is there at the end.
            RethrowInside(place);
        }
    };
    // An empty list passes even when the rule's entry is required; where it has to hold something,
    // a Filled rule says so.
    if (name == "*" && json.GetKind() == Json::Kind::LIST) {
        int index = 0;
        for (const Json& element : json.GetElements()) go(element, "[" + std::to_string(index++) + "]");
        return;
    }
    // A record without members satisfies "*" in the same way, while a name has to be found.
    bool isThere = name == "*";
    for (const Json::Member& member : json.GetMembers()) {
        if (name != "*" && member.name != name) continue;
        go(member.value, member.name);
        isThere = true;
    }
    // Being allowed to miss excuses absence alone: a value that is there has been checked above
    // like any other.
    if (!isThere && !rule.mayBeMissing) throw JsonError("is missing", std::string(name));
}

void RemoveNotes(Json& json) {
    if (json.GetKind() == Json::Kind::LIST) {
        for (Json& element : json.GetElements()) RemoveNotes(element);
    } else if (json.GetKind() == Json::Kind::RECORD) {
        // This comes before the walk over the members, so nothing inside a note is visited and the
        // list doesn't change during the loop.
        json.Remove("about");
        for (Json::Member& member : json.GetMembers()) RemoveNotes(member.value);
    }
}

}

Json TakeNumbers(Json file) {
    // The notes have to go first, as "*" and some checks take in each member of a record: an
    // "about" in "events" would be refused as an unknown event.
    RemoveNotes(file);
    for (const Rule& rule : GetRules()) {
        for (const std::string_view entry : rule.entries) Check(file, entry, rule);
    }
    return file;
}

Json ReadNumbers() {
    const std::string file = "/server/numbers.json";
    // Parsing is inside as well, so a JsonError from broken syntax gets the file's name just like
    // one from a rule. Other kinds of errors pass through unchanged.
    try {
        return TakeNumbers(Json::Parse(Files::ReadText(Folders::Content() + file)));
    } catch (const JsonError& error) {
        // The build has copied the one that people change.
        throw NumbersError("content" + file + ": " + error.what());
    }
}

}
