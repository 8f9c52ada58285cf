// Players: what they see when the game starts, how they look and what they set, and what moderators do about
// them.
#include <algorithm>

#include "engine/base/Random.h"
#include "engine/base/Unicode.h"
#include "engine/data/Text.h"
#include "src/server/Call.h"
#include "src/server/economy/Rewards.h"
#include "src/server/economy/ShopOffers.h"
#include "src/server/levels/BannedRuns.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/match/Matches.h"
#include "src/server/net/LiveUpdates.h"
#include "src/server/players/Names.h"
#include "src/server/players/OldCopies.h"
#include "src/server/players/PlayerLedger.h"
#include "src/server/players/Players.h"
#include "src/server/players/Reports.h"
#include "src/server/players/StartData.h"
#include "src/server/social/Clubs.h"
#include "src/server/social/Lobbies.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/calls/UserCalls.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/texts/Language.h"

namespace Brastel {

namespace {

using enum UserServiceResult;

// Serves the calls about a single player's record, from the first start of the game to a
// moderator's penalty. AddUserCalls binds the handlers to their routes, some with a right that the
// caller must hold. A handler reads and edits User and UserInventory records in call.store and
// throws a Refusal to stop with an error code. Looks, names and trophies are also copied into
// other records, so the handlers that change them finish with RenewCopies. InitializeUser brings
// the record up to date before MakeInitialData builds the answer from it.
constexpr int PAGE = 20, MOST_AT_ONCE = 100;
constexpr int LONGEST_TOKEN = 4096, LONGEST_PENALTY_TEXT = 500;
// Both ends are allowed: RequireAmount lets 0 and 1'000'000 through and refuses -1 and 1'000'001.
constexpr int MOST_FOR_ADMINS = 1'000'000;
constexpr const char* DEFAULT = "default";  // of each kind of looks: everybody's

// The reference points at the stored record, not at a copy. Ids that come from a client go through
// here, so an unknown one becomes USER_NOT_FOUND.
const User& FindUser(const Call& call, const std::string& id) {
    const User* user = call.store.Find<User>(id);
    if (!user) throw Refusal(USER_NOT_FOUND);
    return *user;
}
// Looks the player up first, so that an unknown id is refused before the store is asked for an
// editable record.
User& EditUser(const Call& call, const std::string& id) {
    return call.store.Edit<User>(FindUser(call, id).id);
}

// What the science lab sells.
void RequireUpgrade(const UserInventory& inventory, ScienceUpgradeType upgrade) {
    if (!Contains(inventory.scienceUpgrades, upgrade)) throw Refusal(FEATURE_LOCKED);
}

// --- reading

Json GetUser(Call& call, const std::string& id) { return ToSentUser(FindUser(call, id), true); }

// Finds players whose lowercased name starts with the lowercased search text, one page at a time.
// For the next page the client sends back the name and id of the last player it got. An empty
// lastUserId asks for the first page.
std::vector<SearchUser> GetUsers(
    Call& call, const std::string& displayName, const std::string& lastUserId,
    const std::string& lastDisplayName) {
    const std::string name = ToLower(Trim(displayName));
    std::vector<SearchUser> users;
    // An empty prefix would match everybody, so a search for nothing but spaces ends here.
    if (name.empty()) return users;
    ListQuery query{.limit = PAGE, .prefix = name};
    // The place in the list is the lowercased name plus the id. The id tells players of the same
    // name apart, so that a page can end between two of them.
    if (!lastUserId.empty()) query.after = std::pair(ListValue(ToLower(lastDisplayName)), lastUserId);
    for (const std::string& id : call.store.List("users.name", query)) {
        const auto& user = call.store.Get<User>(id);
        users.push_back(
            {user.id, user.displayName, user.clubName, user.country, user.playerIcon, user.skin,
             user.trophies, user.league});
    }
    return users;
}

// Ids that aren't found are left out without an error. The answer can be shorter than the
// question, so match its entries by id and not by position.
Json GetSpecificUsers(Call& call, const std::vector<std::string>& ids) {
    Require(ids.size() <= MOST_AT_ONCE);
    Json users = Json::List();
    for (const std::string& id : ids) {
        if (const User* user = call.store.Find<User>(id)) users.Add(ToSentUser(*user, true));
    }
    return users;
}

UserProfile GetUserProfile(Call& call, const std::string& userId) {
    const User& user = FindUser(call, userId);
    const auto& inventory = call.store.Get<UserInventory>(user.id);
    const RankedStanding ranked = GetRankedStanding(call.server, user.id);
    return UserProfile(user, inventory, ranked.results, ranked.position);
}

// Admins can ask this for somebody else. Unlike InitializeUser it renews nothing first and shows
// the records as they stand.
Json GetUserInitialData(Call& call, const std::string& userId, const std::string& appVersion) {
    return MakeInitialData(call.server, FindUser(call, userId).id, appVersion);
}

// Most reports first. The next page starts after the pair of report count and id of the last
// player shown, so both must come from the same entry.
Json GetTopReportedUsers(Call& call, const std::string& lastUserId, int lastPendingReports) {
    ListQuery query{.limit = PAGE, .descending = true};
    if (!lastUserId.empty()) query.after = std::pair(ListValue(lastPendingReports), lastUserId);
    Json users = Json::List();
    for (const std::string& id : call.store.List("users.reports", query)) {
        users.Add(ToSentUser(call.store.Get<User>(id), true));
    }
    return users;
}

// --- the start of the game

// Another service says how somebody has found the game, as long as it likes: nobody stays out for that.
constexpr RouteOptions WITH_ATTRIBUTION{.longestText = RouteOptions().largestBody};

// Keeps the beginning of the text, up to the length that an ordinary route would accept. The route
// of InitializeUser lets far longer texts in, so they have to be cut before they are stored.
std::string Cut(std::string_view text) {
    return std::string(Unicode::Part(text, 0, int(RouteOptions().longestText)));
}

// Runs at each start of the game: makes the player if there is none yet, notes version and date,
// copies the rights, renews what may be out of date and answers with the result. The renewals must
// stay ahead of MakeInitialData, or the client would start with old data.
Json InitializeUser(
    Call& call, Language language, const std::string& appVersion, const UserAttribution& attribution) {
    // WITH_ATTRIBUTION raises the limit for all texts of this route, so the version needs its
    // usual limit back.
    Require(appVersion.size() <= RouteOptions().longestText);
    // Must be asked before MakePlayer: afterwards the record exists in either case, and the first
    // version could no longer be told from later ones.
    const bool isNew = !call.store.Find<User>(call.userId);
    if (isNew) MakePlayer(call.server, call.userId, EnumName(language));
    User& user = call.EditUser();
    if (isNew) user.startAppVersion = appVersion;
    user.appVersion = appVersion;
    user.lastLoginDate = call.now;
    // The first attribution that isn't empty stays. If the first start brought none, a later start
    // can still fill it in, but it can't replace one that is there.
    if (user.attribution.json.empty()) user.attribution = {Cut(attribution.json), Cut(attribution.campaign)};
    // These flags are copies, renewed at each start. The checks in this file ask HasRight instead,
    // so a right that changes in the middle of a session counts there at once, even while the flag
    // is still old.
    user.admin = call.server.HasRight(user.id, Right::ADMIN);
    user.moderator = call.server.HasRight(user.id, Right::MODERATOR);
    user.levelReviewer = call.server.HasRight(user.id, Right::LEVEL_REVIEWER);
    user.dailyLevelReviewer = call.server.HasRight(user.id, Right::DAILY_LEVEL_REVIEWER);
    user.botRunner = call.server.HasRight(user.id, Right::BOT_RUNNER);
    RenewShopLists(call.server, appVersion, call.EditInventory());
    RenewRankedBan(call.server, user.id);  // it may have ended
    RenewCopies(call.server, user);
    RenewOwnFriendship(call.server, user.id);
    return MakeInitialData(call.server, user.id, appVersion);
}

// Progress only grows, so a late or repeated call can't undo anything: with 5 levels stored, a
// call with 3 leaves 5, and complete doesn't go back to false.
void UpdateTutorial(Call& call, const UserTutorial& tutorial) {
    UserTutorial& own = call.EditUser().tutorial;
    own.levelsComplete = std::max(own.levelsComplete, tutorial.levelsComplete);
    own.complete |= tutorial.complete;
}

// Medals that were won while the server couldn't be reached. They pay nothing.
void UpdateUserProgress(
    Call& call, const OrderedMap<std::string, OrderedMap<int32_t, LocalLevelProgress>>& medals) {
    UserProgressPart& own = call.store.Edit<UserProgressPart>(call.userId);
    for (const auto& [levelId, versions] : medals) {
        for (const auto& [version, progress] : versions) {
            // An unknown level or version is skipped and the rest still counts. The check comes
            // before the lookup below, because operator[] would make an empty entry for it.
            if (!FindLevel(call.server, levelId, version)) continue;
            MedalType& best =
                own.levelProgresses[levelId].levelVersionProgresses[std::to_string(version)].medalType;
            // A medal above AUTHOR counts as AUTHOR, and a lesser medal than the stored one
            // changes nothing.
            best = std::max(best, std::min(progress.medalType, MedalType::AUTHOR));
        }
    }
    // Counted anew from all progress instead of added up, so medals that are sent twice count
    // once.
    call.EditUser().medals = CountMedals(own);
}

// --- name and looks

void Rename(const Call& call, User& user, const std::string& name) {
    // Both forms of the name must change together. The lowercased one is also the key under which
    // a name that was taken away is remembered.
    user.displayName = name;
    user.displayNameSearch = ToLower(name);
    RenewCopies(call.server, user);
    RenewFriendships(call.server, user);
}

// By a moderator, who may have been wrong.
bool WasTakenAway(const Call& call, const std::string& name) {
    // The ledger is keyed by the lowercased name, so after "Bob" was reset, "BOB" is refused for
    // seven days, too. A name without an entry gets the default DateTime, which lies much further
    // back and doesn't block it.
    constexpr TimeSpan FOR = TimeSpan::FromDays(7);
    const PlayerLedger* ledger = call.store.Find<PlayerLedger>(call.userId);
    return ledger && call.now - ledger->resetNames.GetOr(ToLower(name), DateTime()) < FOR;
}

// Checks from cheap to costly and pays last: form of the name, right to a free change, ban, spent
// tries, refused words, price. Nothing is taken from the inventory until the name itself has
// passed.
void SetDisplayName(Call& call, const std::string& wanted, bool isFree) {
    using namespace Constants;
    const std::string name =
        ReadName(wanted, MIN_DISPLAY_NAME_LENGTH, MAX_DISPLAY_NAME_LENGTH, CheckDisplayNameCharacters);
    // The client itself says that the change is free, so that is believed of admins only.
    if (isFree && !call.server.HasRight(call.userId, Right::ADMIN)) throw Refusal(INVALID_DATA, 403);
    // The name one already has costs nothing. A client that repeats the call after a lost answer
    // therefore doesn't pay twice.
    if (name == call.GetUser().displayName) return;
    RequireNoBan(call, USER_BANNED);
    RateLimits& refused = call.server.refusedNames;
    // Once the tries are spent, a good name is refused as well, until the limit allows a new try.
    if (refused.IsSpent(call.userId, call.now)) throw Refusal(BAD_NAME_THRESHOLD_REACHED);
    if (HasRefusedWord(call.server, name) || WasTakenAway(call, name)) {
        // Only refused names use up a try, and both reasons draw on the same limit.
        refused.Take(call.userId, call.now);
        throw Refusal(BAD_DISPLAY_NAME);
    }
    if (!isFree) {
        const int price = Constants::CHANGE_NAME_COST;
        // A free change is used before any diamonds: with one in hand, a player with 0 diamonds
        // can rename and still has 0 afterwards. Without it, the full price must be there.
        const bool isGift = call.GetInventory().hasFreeNameChange;
        if (!isGift && call.GetInventory().diamonds < price) throw Refusal(NOT_ENOUGH_DIAMONDS);
        UserInventory& inventory = call.EditInventory();
        inventory.hasFreeNameChange = false;
        if (!isGift) inventory.diamonds -= price;
    }
    Rename(call, call.EditUser(), name);
}

void SetCountry(Call& call, Country country) {
    User& user = call.EditUser();
    user.country = country;
    RenewCopies(call.server, user);
}

// An empty id takes the background off and needs no upgrade. Otherwise the id must be in the
// catalogue, for admins too; they are only spared the upgrade.
void SetProfileBackground(Call& call, const std::string& background) {
    if (!background.empty()) {
        Require(FindBy(GetCatalogues().profileBackgrounds, &ProfileBackground::id, background));
        if (!call.server.HasRight(call.userId, Right::ADMIN))
            RequireUpgrade(call.GetInventory(), ScienceUpgradeType::PROFILE_BACKGROUND);
    }
    call.EditUser().profileBackground = background;
}

// What one wears already passes: its last copy may have been crafted away.
void RequireOwned(const std::vector<std::string>& owned, const std::string& id, const std::string& worn) {
    if (id != worn && id != DEFAULT && !Contains(owned, id)) throw Refusal(ITEM_NOT_OWNED);
}
// Trails are kept as amounts, unlike the other looks. An entry with 0 left counts as not owned.
void RequireTrail(const UserInventory& inventory, const std::string& id, const std::string& worn) {
    if (id != worn && id != DEFAULT && inventory.trails.GetOr(id, 0) < 1) throw Refusal(ITEM_NOT_OWNED);
}

// Replaces all five looks together. Each wish is compared with what the player wears now, so the
// assignments must stay below the last check: setting user.trail earlier, for example, would make
// any trail look like the worn one.
void SetCosmetics(
    Call& call, const std::string& skin, const std::string& glider, const std::string& hook,
    const std::string& trail, const std::string& secondTrail) {
    // Only the second trail may be empty, which means wearing none. The others fall back to
    // DEFAULT, not to nothing.
    Require(!skin.empty() && !glider.empty() && !hook.empty() && !trail.empty());
    const UserInventory& inventory = call.GetInventory();
    User& user = call.EditUser();
    RequireOwned(inventory.skins, skin, user.skin);
    RequireOwned(inventory.gliderSkins, glider, user.gliderSkin);
    RequireOwned(inventory.hookSkins, hook, user.hookSkin);
    RequireTrail(inventory, trail, user.trail);
    // A second trail that is already worn passes without the upgrade, and so does taking it off.
    // Only a new one must be both owned and unlocked.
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
}

void SetPlayerIcon(Call& call, const std::string& icon) {
    User& user = call.EditUser();
    // Admins choose from the whole catalogue; others need to own the icon, wear it already or
    // choose DEFAULT.
    if (call.server.HasRight(user.id, Right::ADMIN)) {
        Require(FindBy(GetCatalogues().playerIcons, &PlayerIcon::id, icon));
    } else {
        RequireOwned(call.GetInventory().playerIcons, icon, user.playerIcon);
    }
    user.playerIcon = icon;
    RenewCopies(call.server, user);
}

// For admins: any that exists, owned or not.
template <std::string User::* looks, auto find>
void Wear(Call& call, const std::string& id) {
    // The template gets the field to set and the catalogue function that knows its ids, and the
    // two must belong together. The empty id passes for the second trail alone.
    Require(id == DEFAULT || (GetCatalogues().*find)(id) || (id.empty() && looks == &User::secondaryTrail));
    User& user = call.EditUser();
    user.*looks = id;
    RenewCopies(call.server, user);
}

// --- amounts, for admins

void RequireAmount(int amount) { Require(amount >= 0 && amount <= MOST_FOR_ADMINS); }

// Also sets what follows from the number: league, records, trophy road, the copies and the club.
// The league comes first, since maxLeague is taken from it.
void SetTrophies(Call& call, int trophies) {
    RequireAmount(trophies);
    User& user = call.EditUser();
    user.trophies = trophies;
    user.trophiesUpdateDate = call.now;
    user.league = Constants::GetLeagueFromTrophies(user.trophies);
    // The records only rise. With a maximum of 1000, setting 800 leaves 1000 and its league, while
    // 1200 raises both.
    if (user.trophies > user.maxTrophies) {
        user.maxTrophies = user.trophies;
        user.maxLeague = user.league;
    }
    ServerSession session(call.server);
    call.EditInventory().UpdateTrophyRoad(user.trophies, session);
    RenewCopies(call.server, user);
    RenewClubOf(call.server, user);
}

void SetTokens(Call& call, int tokens) {
    RequireAmount(tokens);
    // Tokens belong to the pass of the running season. The step depends on them and must be
    // updated too; a season that the catalogue doesn't have keeps its step.
    UserPass& pass = call.EditInventory().GetUserPass(call.server.SeasonNumber());
    pass.tokens = tokens;
    if (const Pass* steps = GetCatalogues().passes.Find(pass.season)) pass.UpdateStep(*steps);
}

void SetPlatinumTrophies(Call& call, int trophies) {
    RequireAmount(trophies);
    call.EditInventory().platinumTrophies = trophies;
}

void SetSciencePoints(Call& call, int points) {
    RequireAmount(points);
    call.EditInventory().sciencePoints = points;
}

// --- the account

void DeleteUser(Call& call) {
    // A member must leave the club first, where it is checked that another admin remains. A player
    // who is already gone isn't refused here, so the call can be repeated.
    const User* user = call.store.Find<User>(call.userId);
    if (user && !user->club.clubId.empty()) throw Refusal(USER_IN_CLUB);
    DeletePlayer(call.server, call.userId);
    // The live connection ends only once the deletion is committed. The id is captured by value,
    // because the lambda runs later than this function and must not depend on the call.
    call.store.AfterCommit([&live = *call.server.live, userId = call.userId] { live.EndUser(userId); });
}

// No accounts elsewhere are connected to this server.
void LinkDiscord(Call&, const std::string&) { throw Refusal(CODE_NOT_FOUND); }
void UnlinkDiscord(Call&) { throw Refusal(USER_NOT_LINKED); }
std::string DravStatsLogin(Call&, const std::string&) {
    throw Refusal(DRAV_STATS_ERROR, 400, "No statistics page is connected");
}

// --- settings and showcases

void UpdateBadge(Call& call, const std::string& badgeId, bool isFavorite, bool isSeen) {
    std::vector<UserBadge>& badges = call.EditUser().badges;
    UserBadge* badge = FindBy(badges, &UserBadge::id, badgeId);
    if (!badge) throw Refusal(BADGE_NOT_FOUND);
    // The favorites are counted after the change, and at least one must remain: taking the mark
    // from the only one leaves 0 and is refused, as is going above MAX_FAVORITE_BADGES. This
    // relies on a refused call leaving no edits behind.
    if (badge->favorite != isFavorite) {
        badge->favorite = isFavorite;
        const auto favorites = std::ranges::count(badges, true, &UserBadge::favorite);
        Require(favorites >= 1 && favorites <= Constants::MAX_FAVORITE_BADGES);
    }
    // Once seen, a badge stays seen, whatever a later call says.
    badge->seen |= isSeen;
}

void UpdateShowcase(Call& call, int index, const CosmeticShowcase& showcase) {
    std::vector<CosmeticShowcase>& showcases = call.EditUser().showcases;
    // The call changes showcases that exist already and can't add one.
    Require(index >= 0 && index < int(showcases.size()));
    CosmeticShowcase& own = showcases[index];
    // Switching off needs neither ownership nor upgrade, and leaves the chosen looks in place. The
    // rest of what was sent is ignored.
    if (!showcase.enabled) {
        own.enabled = false;
        return;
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
}

void UpdateSettings(
    Call& call, bool hidePresence, bool blockGroupInvitations, bool blockGroupInvitationsInDravcup) {
    User& user = call.EditUser();
    user.hidePresence = hidePresence;
    user.blockGroupInvitations = blockGroupInvitations;
    user.blockGroupInvitationsInDravcup = blockGroupInvitationsInDravcup;
}

void UpdateNotificationSettings(Call& call, const UserNotificationSettings& notificationSettings) {
    call.EditUser().notificationSettings = notificationSettings;
}

void SetPushToken(Call& call, const std::string& token) {
    Require(token.size() <= LONGEST_TOKEN);
    call.EditUser().pushToken = token;
}

// Uses the version noted by InitializeUser. When nothing was renewed the answer is false with a
// null pointer; otherwise the pointer leads to the stored inventory, which the caller doesn't own.
std::tuple<bool, const UserInventory*> CheckShopOffers(Call& call) {
    if (!RenewShopLists(call.server, call.GetUser().appVersion, call.EditInventory()))
        return {false, nullptr};
    return {true, &call.GetInventory()};
}

// --- moderators

// Of a group or lobby.
template <class T>
void RenameInChat(Store& store, const std::string& roomId, const User& user) {
    if (!store.Find<T>(roomId)) return;
    for (auto& event : store.Edit<T>(roomId).lastEvents) {
        const Json* userId = event.data.Find("userId");
        // Compares ids, not names, so that messages of somebody else with the same name stay as
        // they are.
        if (userId && *userId == Json(user.id)) event.data.Set("displayName", user.displayName);
    }
}

// Gives the player a neutral name and replaces the old one where it was copied: rooms, older
// copies and stored runs.
void ResetUserDisplayName(Call& call, const std::string& userId) {
    User& user = EditUser(call, userId);
    // Must come before Rename, which overwrites displayNameSearch. The other way round, the new
    // name would be blocked and the old one could be taken again at once.
    EditLedger(call.store, user.id).resetNames.Set(user.displayNameSearch, call.now);
    Rename(call, user, "Player" + std::to_string(Random::Int(10000, 100000)));
    // At once where the moderator reads it, too. Whoever is named there may have left.
    for (const std::string& memberId : {user.id, call.userId}) {
        // The player and the moderator may sit in the same room; then the second pass just sets
        // the same name again.
        const UserRoom& room = call.store.Get<UserRoom>(memberId);
        RenameInChat<Group>(call.store, room.groupId, user);
        RenameInChat<StoredLobby>(call.store, room.lobbyId, user);
    }
    RenewOldCopies(call.server, user.id);
    for (const std::string& id : call.store.List("runs.user", {.scope = user.id})) {
        call.store.Edit<StoredRun>(id).user.displayName = user.displayName;
    }
}

// No moderator judges an admin, not even a banned one, or lets themselves off.
void RequireJudge(const Call& call, const std::string& userId) {
    // Judging oneself counts like judging an admin: only an admin may. AddPenalty adds that not
    // even an admin can ban themselves.
    const bool isAbove = call.server.IsGranted(userId, Right::ADMIN) || userId == call.userId;
    if (isAbove && !call.server.HasRight(call.userId, Right::ADMIN)) throw Refusal(INVALID_DATA, 403);
}

// The others needn't wait for somebody who may not play.
void RemoveFromPlay(Server& server, const std::string& userId) {
    RemoveFromQueue(server, userId);
    LeaveGroup(server, userId, GroupEventType::USER_REMOVED);
    LeaveLobby(server, userId, LobbyEventType::USER_REMOVED);
    // The server can run without matches, so the pointer may be null.
    if (server.matches) server.matches->Disqualify(userId);
}

// Returns the penalty that now stands, which may be one from a moment ago. A new one is stored
// first; then runs, admin rights of clubs and current play are adjusted to it.
UserPenalty AddPenalty(
    Call& call, const std::string& userId, PenaltyType type, const std::string& reason, DateTime end) {
    RequireJudge(call, userId);
    const std::string text = Cleaned(reason);
    const DateTime endDate = end.ToUtc();
    Require(Unicode::Length(text) <= LONGEST_PENALTY_TEXT);
    std::vector<UserPenalty>& penalties = EditUser(call, userId).penalties;
    // After a lost answer the moderator presses once more, and the client counts the days from then.
    constexpr TimeSpan SOON = TimeSpan::FromMinutes(10);
    for (const UserPenalty& old : penalties) {
        const bool isNew = call.now - old.creationDate < SOON;
        // The difference has a sign, so both directions are checked. A ban given at 12:00 for one
        // day and sent again at 12:03 ends three minutes later than the first; with the same type
        // and text, the first is returned and none is added.
        const bool endsTogether = endDate - old.endDate < SOON && old.endDate - endDate < SOON;
        if (isNew && endsTogether && old.type == type && old.text == text) return old;
    }
    // Below the loop on purpose: the repeat of a very short penalty still gets its old answer,
    // even if the end has passed by then.
    Require(endDate > call.now);
    const UserPenalty penalty{MakeId(), type, call.now, endDate, text};
    // An admin would lose the right to lift it.
    Require(userId != call.userId || !penalty.IsCurrentlyBanned(call.now));
    penalties.push_back(penalty);
    // Gets only the id, so the new penalty must already be in the record when the runs are judged.
    JudgeRuns(call.server, userId);
    if (type == PenaltyType::PERMANENT_BAN) ReplaceBannedAdmin(call.server, userId);
    // Penalties that don't ban the player now leave them in queue, group, lobby and match.
    if (penalty.IsCurrentlyBanned(call.now)) RemoveFromPlay(call.server, userId);
    return penalty;
}

void DeletePenalty(Call& call, const std::string& userId, const std::string& id) {
    RequireJudge(call, userId);
    // An id that isn't there removes nothing and is no error. The runs are judged again below by
    // the penalties that are left.
    std::erase_if(
        EditUser(call, userId).penalties, [&](const UserPenalty& penalty) { return penalty.id == id; });
    JudgeRuns(call.server, userId);
}

void ResetPendingReports(Call& call, const std::string& userId) {
    User& user = EditUser(call, userId);
    ForgetReports(call.store, user.id, user.pendingReports);
}

}

void AddUserCalls(Routes& routes) {
    using Calls = UserCalls<Served>;
    constexpr RouteOptions ADMINISTERS{.right = Right::ADMIN}, MODERATES{.right = Right::MODERATOR};
    routes.Add(Calls::GetUser, GetUser, MODERATES);
    routes.Add(Calls::GetUsers, GetUsers);
    routes.Add(Calls::GetSpecificUsers, GetSpecificUsers, ADMINISTERS);
    routes.Add(Calls::GetUserProfile, GetUserProfile);
    routes.Add(Calls::GetUserInitialData, GetUserInitialData, ADMINISTERS);
    routes.Add(Calls::GetTopReportedUsers, GetTopReportedUsers, MODERATES);
    routes.Add(Calls::InitializeUser, InitializeUser, WITH_ATTRIBUTION);
    routes.Add(Calls::UpdateTutorial, UpdateTutorial);
    routes.Add(Calls::UpdateUserProgress, UpdateUserProgress);
    routes.Add(Calls::SetDisplayName, SetDisplayName);
    routes.Add(Calls::SetCountry, SetCountry);
    routes.Add(Calls::SetProfileBackground, SetProfileBackground);
    routes.Add(Calls::SetCosmetics, SetCosmetics);
    routes.Add(Calls::SetPlayerIcon, SetPlayerIcon);
    // This and the next four routes share Wear. Trails are looked up among the blueprints.
    routes.Add(Calls::SetSkin, Wear<&User::skin, &Catalogues::FindSkin>, ADMINISTERS);
    routes.Add(Calls::SetGliderSkin, Wear<&User::gliderSkin, &Catalogues::FindGliderSkin>, ADMINISTERS);
    routes.Add(Calls::SetHookSkin, Wear<&User::hookSkin, &Catalogues::FindHookSkin>, ADMINISTERS);
    routes.Add(Calls::SetTrail, Wear<&User::trail, &Catalogues::FindBlueprint>, ADMINISTERS);
    routes.Add(
        Calls::SetSecondaryTrail, Wear<&User::secondaryTrail, &Catalogues::FindBlueprint>, ADMINISTERS);
    routes.Add(Calls::SetTrophies, SetTrophies, ADMINISTERS);
    routes.Add(Calls::SetTokens, SetTokens, ADMINISTERS);
    routes.Add(Calls::SetPlatinumTrophies, SetPlatinumTrophies, ADMINISTERS);
    routes.Add(Calls::SetSciencePoints, SetSciencePoints, ADMINISTERS);
    routes.Add(Calls::DeleteUser, DeleteUser);
    routes.Add(Calls::LinkDiscord, LinkDiscord);
    routes.Add(Calls::UnlinkDiscord, UnlinkDiscord);
    routes.Add(Calls::DravStatsLogin, DravStatsLogin);
    routes.Add(Calls::UpdateBadge, UpdateBadge);
    routes.Add(Calls::UpdateShowcase, UpdateShowcase);
    routes.Add(Calls::UpdateSettings, UpdateSettings);
    routes.Add(Calls::UpdateNotificationSettings, UpdateNotificationSettings);
    routes.Add(Calls::SetPushToken, SetPushToken);
    routes.Add(Calls::ResetUserDisplayName, ResetUserDisplayName, MODERATES);
    routes.Add(Calls::AddPenalty, AddPenalty, MODERATES);
    routes.Add(Calls::DeletePenalty, DeletePenalty, MODERATES);
    routes.Add(Calls::ResetPendingReports, ResetPendingReports, MODERATES);
    // The answer is kept because a repeated call may find nothing left to renew and would then say
    // false, though the client never got the new inventory.
    routes.Add(Calls::CheckShopOffers, CheckShopOffers, {.keepsAnswer = true});
}

}
