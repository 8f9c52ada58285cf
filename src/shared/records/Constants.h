// The limits, prices and tables of the whole game that no backend changes. Durations are in seconds.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/economy/Rarity.h"
#include "src/shared/records/economy/Reward.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/players/League.h"

namespace Brastel::Constants {

template <class T>
struct ByRarity {
    T common, rare, epic;

    constexpr T operator[](Rarity rarity) const {
        return rarity == Rarity::EPIC ? epic : rarity == Rarity::RARE ? rare : common;
    }
};

// Identifiers
inline constexpr const char* AUTHOR_RUN_ID = "author";  // the run of a level's author
inline constexpr const char* LEVEL_TAG_RACE = "race";   // of levels fit for races
using Brastel::POSITION_MISSING;
using Brastel::POSITION_NOT_READY;

// Sign-in providers, as the sign-in service calls them
inline constexpr const char* PASSWORD_PROVIDER_ID = "password";
inline constexpr const char* GOOGLE_PLAY_PROVIDER_ID = "playgames.google.com";
inline constexpr const char* GOOGLE_PROVIDER_ID = "google.com";
inline constexpr const char* APPLE_PROVIDER_ID = "apple.com";
inline constexpr const char* STORE = "GooglePlay";

// Display and paging
inline constexpr float ENDING_TIMESCALE = 0.2f;  // while a run ends: the last moment is worth a look
inline constexpr int RUN_BROWSER_ENTRY_COUNT = 100, LEADERBOARD_ENTRY_COUNT = 100;
inline constexpr int LEVEL_BROWSER_ENTRY_COUNT = 20, USER_ENTRY_COUNT = 20, CLUB_BROWSER_ENTRY_COUNT = 20;
inline constexpr int THUMBNAIL_WIDTH = 201, THUMBNAIL_HEIGHT = 134;
inline constexpr int PAST_EVENTS_LOAD_MORE_COUNT = 5;
inline constexpr int MAX_FAVORITE_BADGES = 3;
inline constexpr int CUP_TOP_PLAYERS = 5;
inline constexpr int MAX_EMOTES_IN_CUP = 12, MAX_EMOTE_SHORTCUTS = 4;

// Lengths of texts
inline constexpr int MIN_DISPLAY_NAME_LENGTH = 2, MAX_DISPLAY_NAME_LENGTH = 15;
inline constexpr int MIN_LEVEL_NAME_LENGTH = 2, MAX_LEVEL_NAME_LENGTH = 25;
inline constexpr int MIN_CLUB_NAME_LENGTH = 2, MAX_CLUB_NAME_LENGTH = 20;
inline constexpr int MIN_LOBBY_NAME_LENGTH = 2, MAX_LOBBY_NAME_LENGTH = 25;
inline constexpr int MIN_PASSWORD_LENGTH = 6;
inline constexpr int MAX_CLUB_DESCRIPTION_LENGTH = 220;
inline constexpr int MAX_CHAT_MESSAGE_LENGTH = 256;
inline constexpr int MAX_LAYER_NAME_LENGTH = 64;

// Leagues, lowest first
extern const std::vector<League> LEAGUES;
extern const std::vector<GenericLeague> CLUB_LEAGUES, COMPETITIVE_LEAGUES;
inline constexpr int LEAGUE_DEMOTION_SAFE_ZONE = 50;                     // trophies
inline constexpr int COMPETITIVE_EVENT_LEAGUE_DEMOTION_SAFE_ZONE = 100;  // rating

// Experience
inline constexpr int XP_PER_LEVEL_START_VALUE = 50, XP_PER_LEVEL_INCREMENT = 10, XP_PER_LEVEL_CAP = 1000;
inline constexpr int SCIENCE_XP_PER_LEVEL_START_VALUE = 100, SCIENCE_XP_PER_LEVEL_INCREMENT = 100;
inline constexpr int SCIENCE_XP_PER_LEVEL_CAP = 1000;
inline constexpr float SCIENCE_XP_PER_MATERIAL = 0.5f;
inline constexpr ByRarity<float> SCIENCE_XP_BONUS{1, 1.25f, 1.5f};
inline constexpr int SCIENCE_POINTS_FOR_LEVEL_UP = 10, SCIENCE_POINTS_CAP = 200;

// Season pass
inline constexpr int TOKENS_FOR_LEVEL_UP = 20, TOKEN_LIMIT = 200;
inline constexpr int TOKEN_REFRESH_TIME_SECONDS = 7200, TOKEN_REFRESH_AMOUNT = 20;
inline constexpr int PASS_END_REWARD_TOKENS = 300;
extern const ClaimableReward PASS_END_REWARD;
inline constexpr int PASS_REWARD_REFILL_DURATION_SECONDS = 180,
                     PASS_REWARD_REFILL_MAX_CHOOSABLE_MATERIALS = 50;
inline constexpr int SKIP_PASS_STEP_FREE_COUNT = 3, SKIP_PASS_STEP_COST = 25;

// Materials and crafting
extern const OrderedMap<RewardItemType, int> CONVERTED_COINS;         // for an item that can't be kept
inline constexpr ByRarity<float> MATERIAL_DROP_RATES{1, 0.2f, 0.1f};  // compared with a common one
inline constexpr ByRarity<int> MATERIAL_LIMITS{500, 350, 250};        // of one kind
inline constexpr ByRarity<int> REFERENCE_TRAIL_MATERIAL_COSTS{25, 350, 2000};
inline constexpr ByRarity<int> CRAFTING_COST{100, 500, 3000};  // coins
inline constexpr int SCRAP_LIMIT = 150, SCRAP_LIMIT_REFRESH_SECONDS = 86400;
inline constexpr int SCRAPS_CAP = 500;

// Prices
inline constexpr ByRarity<int> SHOP_SKIN_PLATINUM_PRICES{50, 500, 5000};  // platinum trophies
inline constexpr ByRarity<int> SHOP_SKIN_STAR_PRICES{100, 500, 2000};     // stars
inline constexpr std::array SHOP_BOX_PRICES{10, 30, 80};                  // diamonds, from here on
inline constexpr std::array SHOP_COIN_PRICES{25, 110, 240};
inline constexpr std::array SHOP_COIN_AMOUNTS{200, 1000, 2500};
inline constexpr int SHOP_TOKEN_DOUBLER_PRICE = 20, SHOP_TOKEN_DOUBLER_AMOUNT = 500;
inline constexpr int CHANGE_NAME_COST = 10;
inline constexpr int CLUB_CREATION_COST = 400, CHANGE_CLUB_NAME_OR_COUNTRY_COST = 30;

// Clubs
inline constexpr int MAX_CLUB_MEMBERS = 15;
inline constexpr int MAX_CLUB_RECEIVED_REQUESTS = 10, MAX_CLUB_SENT_INVITATIONS = 10;
inline constexpr int MAX_REQUESTS_SENT_TO_CLUBS = 10, MAX_INVITATIONS_RECEIVED_FROM_CLUBS = 10;
inline constexpr int CLUB_MATERIAL_REQUEST_DURATION_SECONDS = 86400;
inline constexpr int CLUB_MATERIAL_DONATION_LIMIT_REFRESH_SECONDS = 86400;
inline constexpr int CLUB_MATERIAL_DONATION_XP = 1, CLUB_MATERIAL_DONATION_COINS = 1;
inline constexpr int CLUB_CHANNEL_MAX_EVENT_COUNT = 50;
inline constexpr std::array REQUIRED_TROPHIES{0,    250,  500,  750,  1000, 1250, 1500, 1750,
                                              2000, 2500, 3000, 3500, 4000, 5000, 6000, 7000};

// Parties and lobbies
inline constexpr int MAX_GROUP_INVITATIONS = 10, GROUP_INVITATION_EXPIRATION_SECONDS = 300;
inline constexpr int GROUP_LAST_EVENT_COUNT = 10;
inline constexpr int MAX_LOBBY_INVITATIONS = 10, LOBBY_INVITATION_EXPIRATION_SECONDS = 300;
inline constexpr int LOBBY_LAST_EVENT_COUNT = 10;
inline constexpr std::array GAME_MODES{
    GameMode::PRACTICE, GameMode::RACE, GameMode::TEAM_RACE, GameMode::TEAM_SURVIVAL_RACE,
    GameMode::ROUNDS_RACE};
inline constexpr std::array RACE_DURATIONS_SECONDS{30, 60, 90, 120, 180, 240, 300, 600, 900};
inline constexpr std::array ROUNDS_RACE_ROUND_COUNTS{1, 2, 3, 4, 5, 10, 15, 20, 25};
inline constexpr std::array ROUNDS_RACE_MAX_ROUND_DURATIONS_SECONDS{15,  30,  60,  90,  120,
                                                                    180, 240, 300, 600, 900};

// Content
inline constexpr std::array LEVEL_THEMES{"mountains", "halloween", "christmas", "custom"};
inline constexpr std::array PATTERN_SIZES{128, 256, 512};  // pixels
inline constexpr std::array FREE_STUFF_CODES{"tiktok", "youtube", "twitch", "twitter"};

int GetNextLevelXp(int currentLevel);  // to pass that level
int GetNextScienceLevelXp(int currentLevel);

// Whether every character may stand in a name, and there is one. Callers check the length.
bool CheckDisplayNameCharacters(std::string_view name);
bool CheckLevelNameCharacters(std::string_view name);
bool CheckClubNameCharacters(std::string_view name);
bool CheckLobbyNameCharacters(std::string_view name);

// The league that so many trophies reach; the second keeps a player who falls a little below the current one.
std::string GetLeagueFromTrophies(int trophies);
std::string GetLeagueFromTrophiesAndCurrentLeague(int trophies, std::string_view currentLeague);
// The same for ratings. The steps are where each league begins; the leagues count from 1.
int GetLeagueNumFromElo(int elo, const std::vector<int>& leagueSteps);
int GetLeagueFromEloAndCurrentLeague(int elo, int currentLeagueNum, const std::vector<int>& leagueSteps);

// What club members ask for and give, by their trophy league.
int GetMaterialRequestBaseAmount(std::string_view league);
int GetMaterialDonationAmount(std::string_view league, std::string_view materialId);
int GetMaterialDonationLimit(std::string_view league);
int GetMaterialDonationLimitIncrease(int amount, std::string_view materialId);

// Pictures in the storage of the backend, and where the device keeps them. An id that can't be the name of a
// file has no such place: the path is empty.
std::string GetRankedLevelPackIconUrl(std::string_view packId);
std::string GetRankedLevelPackIconCachePath(std::string_view packId);
std::string GetLevelThumbnailUrl(std::string_view levelId, int levelVersion);
std::string GetLevelThumbnailCachePath(std::string_view levelId, int levelVersion);

}
