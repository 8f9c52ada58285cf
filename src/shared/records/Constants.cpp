/*
 * Holds the tables of leagues and rewards and the rules that are worked out from them. Trophies or
 * elo are turned into a league by walking up its steps, with some tolerance before a player drops.
 * The id of a league leads through its tier to the amounts for club materials, which the drop rate
 * of a material then scales. The rest checks names and builds the addresses and cache paths of
 * pictures.
 */
#include "src/shared/records/Constants.h"

#include <algorithm>
#include <cmath>

#include "engine/files/Folders.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Deployment.h"

namespace Brastel::Constants {

// Must rise from the lowest league to the highest and begin with 0: the search stops at the first
// one that is not reached, and positions in the list are compared as ranks. Each tier also needs a
// row in CLUB_MATERIAL_AMOUNTS.
const std::vector<League> LEAGUES{
    {"training", 0},          {"bronze_3", 500},        {"bronze_2", 600},        {"bronze_1", 750},
    {"silver_3", 1000},       {"silver_2", 1300},       {"silver_1", 1600},       {"gold_3", 2000},
    {"gold_2", 2300},         {"gold_1", 2600},         {"diamond_3", 3000},      {"diamond_2", 3500},
    {"diamond_1", 4000},      {"master_3", 5000},       {"master_2", 6000},       {"master_1", 8000},
    {"grandmaster_3", 10000}, {"grandmaster_2", 12000}, {"grandmaster_1", 15000}, {"professional", 20000}};

const std::vector<GenericLeague> CLUB_LEAGUES{{"bronze_3", 1},   {"bronze_2", 2},   {"bronze_1", 3},
                                              {"silver_3", 4},   {"silver_2", 5},   {"silver_1", 6},
                                              {"gold_3", 7},     {"gold_2", 8},     {"gold_1", 9},
                                              {"diamond_3", 10}, {"diamond_2", 11}, {"diamond_1", 12}};
// A copy, so it has to stay below CLUB_LEAGUES, which must be filled first.
const std::vector<GenericLeague> COMPETITIVE_LEAGUES = CLUB_LEAGUES;

const ClaimableReward PASS_END_REWARD{.type = ClaimableRewardType::BIG_BOX, .amount = 1};

const OrderedMap<RewardItemType, int> CONVERTED_COINS{
    {RewardItemType::PLAYER_ICON, 200}, {RewardItemType::SKIN, 200},      {RewardItemType::GLIDER_SKIN, 200},
    {RewardItemType::HOOK_SKIN, 200},   {RewardItemType::BLUEPRINT, 200}, {RewardItemType::MATERIAL, 2},
    {RewardItemType::EMOTE, 200}};

namespace {

struct ClubMaterialAmounts {
    std::string_view tier;  // what the ids of its leagues begin with
    int request, donation, donationLimit;
};
constexpr ClubMaterialAmounts CLUB_MATERIAL_AMOUNTS[] = {
    {"training", 40, 8, 40},       {"bronze", 50, 16, 80},        {"silver", 60, 24, 120},
    {"gold", 70, 32, 160},         {"diamond", 80, 40, 200},      {"master", 90, 48, 240},
    {"grandmaster", 100, 56, 280}, {"professional", 120, 80, 400}};
// Index 4 is the diamond row; a row put in before it would change this choice.
constexpr const ClubMaterialAmounts& AMOUNTS_OF_UNKNOWN_LEAGUES = CLUB_MATERIAL_AMOUNTS[4];

const ClubMaterialAmounts& AmountsOf(std::string_view league) {
    if (!FindBy(LEAGUES, &League::id, league)) return AMOUNTS_OF_UNKNOWN_LEAGUES;
    // "gold_2" becomes "gold"; "training" has no underscore and stays whole. The result is used
    // unchecked, so every known league must find its tier.
    return *FindBy(CLUB_MATERIAL_AMOUNTS, &ClubMaterialAmounts::tier, league.substr(0, league.find('_')));
}

float DropRateOf(std::string_view materialId) {
    const Material* material = GetCatalogues().FindMaterial(materialId);
    // An unknown material counts with a rate of 1, which leaves amounts as they are.
    return material ? MATERIAL_DROP_RATES[material->rarity] : 1;
}

bool IsAlphanumeric(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
}

// Works on single bytes, so letters outside ASCII, which take several bytes in UTF-8, are refused.
bool IsNameCharacter(char c) {
    return IsAlphanumeric(c) || std::string_view("_ '?!-").find(c) != std::string_view::npos;
}

// Ids come from other players: what is more than letters, digits, "_" and "-" names no file.
bool IsPlainId(std::string_view id) {
    return !id.empty() &&
           std::ranges::all_of(id, [](char c) { return c == '-' || c == '_' || IsAlphanumeric(c); });
}

// As a part of a web address.
std::string PercentEncoded(std::string_view text) {
    std::string encoded;
    for (char c : text) {
        if (IsAlphanumeric(c) || std::string_view("-_.~").find(c) != std::string_view::npos) {
            encoded += c;
        } else {
            static constexpr char DIGITS[] = "0123456789ABCDEF";
            // One byte becomes two hexadecimal digits: a space, 32, gives "%20". The cast matters
            // because char may be signed, and a negative value would give a negative index.
            encoded += {'%', DIGITS[uint8_t(c) >> 4], DIGITS[c & 15]};
        }
    }
    return encoded;
}

int LeagueIndexFromTrophies(int trophies) {
    // 700 trophies pass 500 and 600 but not 750, which gives index 2, "bronze_2". Anything below
    // 500, negative numbers included, stays at 0.
    int index = 0;
    while (index + 1 < int(LEAGUES.size()) && LEAGUES[index + 1].trophies <= trophies) ++index;
    return index;
}

}

int GetNextLevelXp(int currentLevel) {
    // Level 1 costs the start value; each further level adds the increment until the cap holds it.
    return std::min(XP_PER_LEVEL_START_VALUE + XP_PER_LEVEL_INCREMENT * (currentLevel - 1), XP_PER_LEVEL_CAP);
}

int GetNextScienceLevelXp(int currentLevel) {
    return std::min(
        SCIENCE_XP_PER_LEVEL_START_VALUE + SCIENCE_XP_PER_LEVEL_INCREMENT * (currentLevel - 1),
        SCIENCE_XP_PER_LEVEL_CAP);
}

bool CheckDisplayNameCharacters(std::string_view name) {
    return !name.empty() && std::ranges::all_of(name, IsNameCharacter);
}
bool CheckLevelNameCharacters(std::string_view name) { return CheckDisplayNameCharacters(name); }
bool CheckClubNameCharacters(std::string_view name) { return CheckDisplayNameCharacters(name); }
bool CheckLobbyNameCharacters(std::string_view name) { return CheckDisplayNameCharacters(name); }

std::string GetLeagueFromTrophies(int trophies) { return LEAGUES[LeagueIndexFromTrophies(trophies)].id; }

std::string GetLeagueFromTrophiesAndCurrentLeague(int trophies, std::string_view currentLeague) {
    int reached = LeagueIndexFromTrophies(trophies);
    const League* current = FindBy(LEAGUES, &League::id, currentLeague);
    // At most one league above what the trophies reach, however high the current one is.
    bool isBelow = current && current > &LEAGUES[reached];
    // A higher current league exists, so reached + 1 is within the list. A player in "gold_3",
    // which begins at 2000, keeps it while short of that by no more than the safe zone. An unknown
    // current league gives no such grace.
    if (isBelow && trophies >= LEAGUES[reached + 1].trophies - LEAGUE_DEMOTION_SAFE_ZONE) ++reached;
    return LEAGUES[reached].id;
}

int GetLeagueNumFromElo(int elo, const std::vector<int>& leagueSteps) {
    // Leagues count from 1, so leagueSteps[league] is where the next one begins, and the first
    // step is never read. Steps of 0, 100 and 200 put an elo of 150 in league 2.
    int league = 1;
    while (league < int(leagueSteps.size()) && elo >= leagueSteps[league]) ++league;
    return league;
}

int GetLeagueFromEloAndCurrentLeague(int elo, int currentLeagueNum, const std::vector<int>& leagueSteps) {
    int league = GetLeagueNumFromElo(elo, leagueSteps);
    // The backend may know of more leagues than there are steps.
    if (league >= currentLeagueNum || league >= int(leagueSteps.size())) return league;
    // Lifts the result by one league at most, even if the current one is much higher.
    return elo >= leagueSteps[league] - COMPETITIVE_EVENT_LEAGUE_DEMOTION_SAFE_ZONE ? league + 1 : league;
}

int GetMaterialRequestBaseAmount(std::string_view league) { return AmountsOf(league).request; }

int GetMaterialDonationAmount(std::string_view league, std::string_view materialId) {
    // Rounded up, so that a low rate never brings a donation down to nothing: 24 at a rate of 0.1
    // gives 3.
    return int(std::ceil(AmountsOf(league).donation * DropRateOf(materialId)));
}

int GetMaterialDonationLimit(std::string_view league) { return AmountsOf(league).donationLimit; }

int GetMaterialDonationLimitIncrease(int amount, std::string_view materialId) {
    // The reverse of the donation: dividing by the rate makes rarer materials weigh more. 3 pieces
    // at a rate of 0.1 use up 30 of the limit, so rates must be above zero.
    return int(std::ceil(amount / DropRateOf(materialId)));
}

std::string GetRankedLevelPackIconUrl(std::string_view packId) {
    return GetDeployment().storageUrl + "packs/" + PercentEncoded(packId) + ".png";
}

std::string GetRankedLevelPackIconCachePath(std::string_view packId) {
    // An address can encode unusual characters, but a file name is refused instead. Callers have
    // to take an empty path as none.
    if (!IsPlainId(packId)) return "";
    return Folders::Data() + "/packs/" + std::string(packId) + ".png";
}

std::string GetLevelThumbnailUrl(std::string_view levelId, int levelVersion) {
    return GetDeployment().storageUrl + "levels/" + PercentEncoded(levelId) + "-" +
           std::to_string(levelVersion) + ".png";
}

std::string GetLevelThumbnailCachePath(std::string_view levelId, int levelVersion) {
    if (!IsPlainId(levelId)) return "";
    // The version is part of the name, so a new version of a level does not pick up the picture of
    // an older one.
    return LevelDataSerializer::GetDownloadedFolderPath() + "/" + std::string(levelId) + "-" +
           std::to_string(levelVersion) + ".png";
}

}
