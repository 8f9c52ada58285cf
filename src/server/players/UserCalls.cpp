// Players: what they see when the game starts, how they look and what they set, and what moderators do about
// them.
#include <algorithm>

#include "engine/base/Random.h"
#include "engine/base/Unicode.h"
#include "engine/data/Text.h"
#include "src/server/Call.h"
#include "src/server/economy/Rewards.h"
#include "src/server/economy/ShopOffers.h"
#include "src/server/levels/Levels.h"
#include "src/server/net/LiveUpdates.h"
#include "src/server/players/Names.h"
#include "src/server/players/Players.h"
#include "src/server/players/Reports.h"
#include "src/server/players/StartData.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/ServiceResults.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/texts/Language.h"

namespace Brastel {

namespace {

using enum UserServiceResult;

constexpr int PAGE = 20, MOST_AT_ONCE = 100;
constexpr int LONGEST_TOKEN = 4096, LONGEST_PENALTY_TEXT = 500;
constexpr int MOST_FOR_ADMINS = 1'000'000;
constexpr const char* DEFAULT = "default";  // of each kind of looks: everybody's

const User& FindUser(const Call& call, std::string_view member) {
    const User* user = call.store.Find<User>(call.Text(member));
    if (!user) throw Refusal(USER_NOT_FOUND);
    return *user;
}
User& EditTarget(const Call& call) { return call.store.Edit<User>(FindUser(call, "targetUserId").id); }

// What the science lab sells.
void RequireUpgrade(const UserInventory& inventory, ScienceUpgradeType upgrade) {
    if (!Contains(inventory.scienceUpgrades, upgrade)) throw Refusal(FEATURE_LOCKED);
}

// --- reading

Json GetUser(Call& call) { return Json::Record({{"user", ToSentUser(FindUser(call, "userId"), true)}}); }

Json GetUsers(Call& call) {
    const std::string name = ToLower(Trim(call.Text("displayName"))), last = call.Text("lastUserId");
    std::vector<SearchUser> users;
    ListQuery query{.limit = PAGE, .prefix = name};
    if (!last.empty())
        query.after = std::pair<ListValue, std::string>(ToLower(call.Text("lastDisplayName")), last);
    if (name.empty()) query.limit = 0;
    for (const std::string& id : call.store.List("users.name", query)) {
        const auto& user = call.store.Get<User>(id);
        users.push_back({user.id, user.displayName, user.clubName, user.country, user.playerIcon, user.skin,
                         user.trophies, user.league});
    }
    return Json::Record({{"users", ToJson(users)}});
}

Json GetSpecificUsers(Call& call) {
    const auto ids = call.Get<std::vector<std::string>>("userIds");
    Require(ids.size() <= MOST_AT_ONCE);
    Json users = Json::List();
    for (const std::string& id : ids) {
        if (const User* user = call.store.Find<User>(id)) users.Add(ToSentUser(*user, true));
    }
    return Json::Record({{"users", users}});
}

Json GetUserProfile(Call& call) {
    const User& user = FindUser(call, "userId");
    const auto& inventory = call.store.Get<UserInventory>(user.id);
    const RankedStanding ranked = GetRankedStanding(call.server, user.id);
    return Json::Record(
        {{"userProfile", ToJson(UserProfile(user, inventory, ranked.results, ranked.position))}});
}

Json GetUserInitialData(Call& call) {
    const User& user = FindUser(call, "userId");
    return Json::Record({{"initialData", MakeInitialData(call.server, user.id, call.Text("appVersion"))}});
}

Json GetTopReportedUsers(Call& call) {
    ListQuery query{.limit = PAGE, .descending = true};
    const std::string last = call.Text("lastUserId");
    if (!last.empty())
        query.after = std::pair<ListValue, std::string>(call.Get<int64_t>("lastPendingReports"), last);
    Json users = Json::List();
    for (const std::string& id : call.store.List("users.reports", query)) {
        users.Add(ToSentUser(call.store.Get<User>(id), true));
    }
    return Json::Record({{"users", users}});
}

// --- the start of the game

Json InitializeUser(Call& call) {
    const std::string language(EnumName(call.Get<Language>("language"))),
        appVersion = call.Text("appVersion");
    const bool isNew = !call.store.Find<User>(call.userId);
    if (isNew) MakePlayer(call.server, call.userId, language);
    User& user = call.EditUser();
    if (isNew) user.startAppVersion = appVersion;
    user.appVersion = appVersion;
    user.lastLoginDate = call.now;
    if (user.attribution.json.empty()) user.attribution = call.Get<UserAttribution>("attribution");
    user.admin = call.server.HasRight(user.id, Right::ADMIN);
    user.moderator = call.server.HasRight(user.id, Right::MODERATOR);
    user.levelReviewer = call.server.HasRight(user.id, Right::LEVEL_REVIEWER);
    user.dailyLevelReviewer = call.server.HasRight(user.id, Right::DAILY_LEVEL_REVIEWER);
    user.botRunner = call.server.HasRight(user.id, Right::BOT_RUNNER);
    RenewShopLists(call.server, call.EditInventory());
    RenewCopies(call.server, user);
    RenewOwnFriendship(call.server, user.id);
    return Json::Record({{"initialData", MakeInitialData(call.server, user.id, appVersion)}});
}

Json UpdateTutorial(Call& call) {
    const auto tutorial = call.Get<UserTutorial>("tutorial");
    UserTutorial& own = call.EditUser().tutorial;
    own.levelsComplete = std::max(own.levelsComplete, tutorial.levelsComplete);
    own.complete |= tutorial.complete;
    return Json::Record();
}

// Medals that were won while the server couldn't be reached. They pay nothing.
Json UpdateUserProgress(Call& call) {
    const auto medals =
        call.Get<OrderedMap<std::string, OrderedMap<int, LocalLevelProgress>>>("pendingLevelProgresses");
    UserProgressPart& own = call.store.Edit<UserProgressPart>(call.userId);
    for (const auto& [levelId, versions] : medals) {
        for (const auto& [version, progress] : versions) {
            if (!FindLevel(call.server, levelId, version)) continue;
            MedalType& best =
                own.levelProgresses[levelId].levelVersionProgresses[std::to_string(version)].medalType;
            best = std::max(best, std::min(progress.medalType, MedalType::AUTHOR));
        }
    }
    call.EditUser().medals = CountMedals(own);
    return Json::Record();
}

// --- name and looks

void Rename(User& user, const std::string& name) {
    user.displayName = name;
    user.displayNameSearch = ToLower(name);
}

Json SetDisplayName(Call& call) {
    using namespace Constants;
    const std::string name = ReadName(call, "displayName", MIN_DISPLAY_NAME_LENGTH, MAX_DISPLAY_NAME_LENGTH,
                                      CheckDisplayNameCharacters);
    const bool isFree = call.Get<bool>("free");
    if (isFree && !call.server.HasRight(call.userId, Right::ADMIN)) throw Refusal(INVALID_DATA, 403);
    if (name == call.GetUser().displayName) return Json::Record();
    if (IsBanned(call.GetUser(), call.now)) throw Refusal(USER_BANNED);
    RateLimits& refused = call.server.refusedNames;
    if (refused.IsSpent(call.userId, call.now)) throw Refusal(BAD_NAME_THRESHOLD_REACHED);
    if (HasRefusedWord(call.server, name)) {
        refused.Take(call.userId, call.now);
        throw Refusal(BAD_DISPLAY_NAME);
    }
    if (!isFree) {
        const int price = call.server.numbers["shop"]["nameChange"].ToInt32();
        const bool isGift = call.GetInventory().hasFreeNameChange;
        if (!isGift && call.GetInventory().diamonds < price) throw Refusal(NOT_ENOUGH_DIAMONDS);
        UserInventory& inventory = call.EditInventory();
        inventory.hasFreeNameChange = false;
        if (!isGift) inventory.diamonds -= price;
    }
    User& user = call.EditUser();
    Rename(user, name);
    RenewCopies(call.server, user);
    return Json::Record();
}

Json SetCountry(Call& call) {
    User& user = call.EditUser();
    user.country = call.Get<Country>("country");
    RenewCopies(call.server, user);
    return Json::Record();
}

Json SetProfileBackground(Call& call) {
    const std::string background = call.Text("profileBackground");
    if (!background.empty()) {
        Require(FindBy(GetCatalogues().profileBackgrounds, &ProfileBackground::id, background));
        RequireUpgrade(call.GetInventory(), ScienceUpgradeType::PROFILE_BACKGROUND);
    }
    call.EditUser().profileBackground = background;
    return Json::Record();
}

// What one wears already passes: its last copy may have been crafted away.
void RequireOwned(const std::vector<std::string>& owned, const std::string& id, const std::string& worn) {
    if (id != worn && id != DEFAULT && !Contains(owned, id)) throw Refusal(ITEM_NOT_OWNED);
}
void RequireTrail(const UserInventory& inventory, const std::string& id, const std::string& worn) {
    if (id != worn && id != DEFAULT && inventory.trails.GetOr(id, 0) < 1) throw Refusal(ITEM_NOT_OWNED);
}

Json SetCosmetics(Call& call) {
    const std::string skin = call.Text("skin"), glider = call.Text("gliderSkin"),
                      hook = call.Text("hookSkin"), trail = call.Text("trail"),
                      secondTrail = call.Text("secondaryTrail");
    Require(!skin.empty() && !glider.empty() && !hook.empty() && !trail.empty());
    const UserInventory& inventory = call.GetInventory();
    User& user = call.EditUser();
    RequireOwned(inventory.skins, skin, user.skin);
    RequireOwned(inventory.gliderSkins, glider, user.gliderSkin);
    RequireOwned(inventory.hookSkins, hook, user.hookSkin);
    RequireTrail(inventory, trail, user.trail);
    if (!secondTrail.empty() && secondTrail != user.secondaryTrail) {
        RequireTrail(inventory, secondTrail, user.secondaryTrail);
        RequireUpgrade(inventory, ScienceUpgradeType::SECONDARY_TRAIL);
    }
    user.skin = skin;
    user.gliderSkin = glider;
    user.hookSkin = hook;
    user.trail = trail;
    user.secondaryTrail = secondTrail;
    RenewCopies(call.server, user);
    return Json::Record();
}

Json SetPlayerIcon(Call& call) {
    const std::string icon = call.Text("playerIcon");
    User& user = call.EditUser();
    RequireOwned(call.GetInventory().playerIcons, icon, user.playerIcon);
    user.playerIcon = icon;
    RenewCopies(call.server, user);
    return Json::Record();
}

// For admins: any that exists, owned or not.
template <std::string User::*looks, auto find>
Json Wear(Call& call, const char* member) {
    const std::string id = call.Text(member);
    Require(id == DEFAULT || (GetCatalogues().*find)(id) || (id.empty() && looks == &User::secondaryTrail));
    User& user = call.EditUser();
    user.*looks = id;
    RenewCopies(call.server, user);
    return Json::Record();
}
Json SetSkin(Call& call) { return Wear<&User::skin, &Catalogues::FindSkin>(call, "skin"); }
Json SetGliderSkin(Call& call) {
    return Wear<&User::gliderSkin, &Catalogues::FindGliderSkin>(call, "gliderSkin");
}
Json SetHookSkin(Call& call) { return Wear<&User::hookSkin, &Catalogues::FindHookSkin>(call, "hookSkin"); }
Json SetTrail(Call& call) { return Wear<&User::trail, &Catalogues::FindBlueprint>(call, "trail"); }
Json SetSecondaryTrail(Call& call) {
    return Wear<&User::secondaryTrail, &Catalogues::FindBlueprint>(call, "secondaryTrail");
}

// --- amounts, for admins

int ReadAmount(const Call& call, std::string_view member) {
    const int amount = call.Get<int>(member);
    Require(amount >= 0 && amount <= MOST_FOR_ADMINS);
    return amount;
}

Json SetTrophies(Call& call) {
    User& user = call.EditUser();
    user.trophies = ReadAmount(call, "trophies");
    user.trophiesUpdateDate = call.now;
    user.league = Constants::GetLeagueFromTrophies(user.trophies);
    if (user.trophies > user.maxTrophies) {
        user.maxTrophies = user.trophies;
        user.maxLeague = user.league;
    }
    ServerSession session(call.server.SeasonNumber());
    call.EditInventory().UpdateTrophyRoad(user.trophies, session);
    RenewCopies(call.server, user);
    RenewClubOf(call.server, user);
    return Json::Record();
}

Json SetTokens(Call& call) {
    UserPass& pass = call.EditInventory().GetUserPass(call.server.SeasonNumber());
    pass.tokens = ReadAmount(call, "tokens");
    if (const Pass* steps = GetCatalogues().passes.Find(pass.season)) pass.UpdateStep(*steps);
    return Json::Record();
}

Json SetPlatinumTrophies(Call& call) {
    call.EditInventory().platinumTrophies = ReadAmount(call, "platinumTrophies");
    return Json::Record();
}

Json SetSciencePoints(Call& call) {
    call.EditInventory().sciencePoints = ReadAmount(call, "sciencePoints");
    return Json::Record();
}

// --- the account

Json DeleteUser(Call& call) {
    const User* user = call.store.Find<User>(call.userId);
    if (user && !user->club.clubId.empty()) throw Refusal(USER_IN_CLUB);
    DeletePlayer(call.server, call.userId);
    call.store.AfterCommit([&live = *call.server.live, userId = call.userId] { live.EndUser(userId); });
    return Json::Record();
}

// No accounts elsewhere are connected to this server.
Json LinkDiscord(Call&) { throw Refusal(CODE_NOT_FOUND); }
Json UnlinkDiscord(Call&) { throw Refusal(USER_NOT_LINKED); }
Json DravStatsLogin(Call&) { throw Refusal(DRAV_STATS_ERROR, 400, "No statistics page is connected"); }

// --- settings and showcases

Json UpdateBadge(Call& call) {
    const bool isFavorite = call.Get<bool>("favorite"), isSeen = call.Get<bool>("seen");
    std::vector<UserBadge>& badges = call.EditUser().badges;
    UserBadge* badge = FindBy(badges, &UserBadge::id, call.Text("badgeId"));
    if (!badge) throw Refusal(BADGE_NOT_FOUND);
    if (badge->favorite != isFavorite) {
        badge->favorite = isFavorite;
        const auto favorites = std::ranges::count(badges, true, &UserBadge::favorite);
        Require(favorites >= 1 && favorites <= Constants::MAX_FAVORITE_BADGES);
    }
    badge->seen |= isSeen;
    return Json::Record();
}

Json UpdateShowcase(Call& call) {
    const int index = call.Get<int>("index");
    const auto showcase = call.Get<CosmeticShowcase>("showcase");
    std::vector<CosmeticShowcase>& showcases = call.EditUser().showcases;
    Require(index >= 0 && index < int(showcases.size()));
    CosmeticShowcase& own = showcases[index];
    if (!showcase.enabled) {
        own.enabled = false;
        return Json::Record();
    }
    const UserInventory& inventory = call.GetInventory();
    RequireUpgrade(inventory, ScienceUpgradeType::ADVANCED_SHOWCASE);
    RequireOwned(inventory.skins, showcase.skin, own.skin);
    RequireTrail(inventory, showcase.trail, own.trail);
    if (!showcase.secondaryTrail.empty() && showcase.secondaryTrail != own.secondaryTrail) {
        RequireTrail(inventory, showcase.secondaryTrail, own.secondaryTrail);
        RequireUpgrade(inventory, ScienceUpgradeType::SECONDARY_TRAIL);
    }
    own = showcase;
    return Json::Record();
}

Json UpdateSettings(Call& call) {
    User& user = call.EditUser();
    user.hidePresence = call.Get<bool>("hidePresence");
    user.blockGroupInvitations = call.Get<bool>("blockGroupInvitations");
    user.blockGroupInvitationsInDravcup = call.Get<bool>("blockGroupInvitationsInDravcup");
    return Json::Record();
}

Json UpdateNotificationSettings(Call& call) {
    call.EditUser().notificationSettings = call.Get<UserNotificationSettings>("notificationSettings");
    return Json::Record();
}

Json SetPushToken(Call& call) {
    const std::string token = call.Text("pushToken");
    Require(token.size() <= LONGEST_TOKEN);
    call.EditUser().pushToken = token;
    return Json::Record();
}

Json CheckShopOffers(Call& call) {
    if (!RenewShopLists(call.server, call.EditInventory())) return Json::Record({{"offersChanged", false}});
    return Json::Record({{"offersChanged", true}, {"userInventory", ToJson(call.GetInventory())}});
}

// --- moderators

Json ResetUserDisplayName(Call& call) {
    User& user = EditTarget(call);
    Rename(user, "Player" + std::to_string(Random::Int(10000, 100000)));
    RenewCopies(call.server, user);
    RenewFriendships(call.server, user);
    RenewOldCopies(call.server, user);
    for (const std::string& id : call.store.List("runs.user", {.scope = user.id})) {
        call.store.Edit<Run>(id).user.displayName = user.displayName;
    }
    return Json::Record();
}

Json AddPenalty(Call& call) {
    const auto type = call.Get<PenaltyType>("penaltyType");
    const std::string text = Cleaned(call.Text("text"));
    const auto endDate = call.Get<DateTime>("endDate").ToUtc();
    Require(Unicode::Length(text) <= LONGEST_PENALTY_TEXT);
    std::vector<UserPenalty>& penalties = EditTarget(call).penalties;
    // After a lost answer the moderator presses once more, and the client counts the days from then.
    constexpr TimeSpan SOON = TimeSpan::FromMinutes(10);
    for (const UserPenalty& old : penalties) {
        const bool isNew = call.now - old.creationDate < SOON;
        const bool endsTogether = endDate - old.endDate < SOON && old.endDate - endDate < SOON;
        if (isNew && endsTogether && old.type == type && old.text == text)
            return Json::Record({{"penalty", ToJson(old)}});
    }
    Require(endDate > call.now);
    penalties.push_back({MakeId(), type, call.now, endDate, text});
    return Json::Record({{"penalty", ToJson(penalties.back())}});
}

Json DeletePenalty(Call& call) {
    const std::string id = call.Text("penaltyId");
    std::erase_if(EditTarget(call).penalties, [&](const UserPenalty& penalty) { return penalty.id == id; });
    return Json::Record();
}

Json ResetPendingReports(Call& call) {
    User& user = EditTarget(call);
    ForgetReports(call.store, user.id, user.pendingReports);
    return Json::Record();
}

}

void AddUserCalls(Routes& routes) {
    constexpr RouteOptions ADMINISTERS{.right = Right::ADMIN}, MODERATES{.right = Right::MODERATOR};
    routes.Add("user/getUser", GetUser, MODERATES);
    routes.Add("user/getUsers", GetUsers);
    routes.Add("user/getSpecificUsers", GetSpecificUsers, ADMINISTERS);
    routes.Add("user/getUserProfile", GetUserProfile);
    routes.Add("user/getUserInitialData", GetUserInitialData, ADMINISTERS);
    routes.Add("user/getTopReportedUsers", GetTopReportedUsers, MODERATES);
    routes.Add("user/initializeUser", InitializeUser);
    routes.Add("user/updateTutorial", UpdateTutorial);
    routes.Add("user/updateUserProgressV2", UpdateUserProgress);
    routes.Add("user/setDisplayName", SetDisplayName);
    routes.Add("user/setCountry", SetCountry);
    routes.Add("user/setProfileBackground", SetProfileBackground);
    routes.Add("user/setCosmetics", SetCosmetics);
    routes.Add("user/setPlayerIcon", SetPlayerIcon);
    routes.Add("user/setSkin", SetSkin, ADMINISTERS);
    routes.Add("user/setGliderSkin", SetGliderSkin, ADMINISTERS);
    routes.Add("user/setHookSkin", SetHookSkin, ADMINISTERS);
    routes.Add("user/setTrail", SetTrail, ADMINISTERS);
    routes.Add("user/setSecondaryTrail", SetSecondaryTrail, ADMINISTERS);
    routes.Add("user/setTrophies", SetTrophies, ADMINISTERS);
    routes.Add("user/setTokens", SetTokens, ADMINISTERS);
    routes.Add("user/setPlatinumTrophies", SetPlatinumTrophies, ADMINISTERS);
    routes.Add("user/setSciencePoints", SetSciencePoints, ADMINISTERS);
    routes.Add("user/deleteUser", DeleteUser);
    routes.Add("user/linkDiscord", LinkDiscord);
    routes.Add("user/unlinkDiscord", UnlinkDiscord);
    routes.Add("user/dravStatsLogin", DravStatsLogin);
    routes.Add("user/updateBadge", UpdateBadge);
    routes.Add("user/updateShowcase", UpdateShowcase);
    routes.Add("user/updateSettings", UpdateSettings);
    routes.Add("user/updateNotificationSettings", UpdateNotificationSettings);
    routes.Add("user/setPushToken", SetPushToken);
    routes.Add("user/resetUserDisplayName", ResetUserDisplayName, MODERATES);
    routes.Add("user/addPenalty", AddPenalty, MODERATES);
    routes.Add("user/deletePenalty", DeletePenalty, MODERATES);
    routes.Add("user/resetPendingReports", ResetPendingReports, MODERATES);
    routes.Add("user/checkShopOffers", CheckShopOffers, {.keepsAnswer = true});
}

}
