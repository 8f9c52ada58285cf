/*
 * Fills the session with a player's data at the start, keeps a copy of it on the device and
 * empties it at the end. Load drives the start: InitializeUser asks the server, a usable answer
 * goes through Apply, and a failure leads to InitializeFromCache, which takes the local copy, lets
 * the player play alone or asks what to do. These ways of filling the session end in ProcessData,
 * after the new records are in place. The loading callbacks carry one bool: true lets Load go on,
 * false ends it before Initialized is set. Shutdown starts a new session number before it clears
 * anything.
 */
#include "src/client/session/DataController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/TextHash.h"
#include "engine/data/JsonBinding.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/RequestController.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalCache.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/platform/NotificationController.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/client/session/start/StartController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/InitialData.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/RaceResult.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/UserPresence.h"
#include "src/shared/records/social/UserRoom.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(DataController)

namespace {

// The log is for everybody; where messages are sent to, and where a player comes from, is not.
template <class T>
std::string ToLogText(const T& record) {
    Json json = ToJson(record);
    for (Json::Member& member : json.GetMembers()) {
        // Looks at the top level of the record, where both the initial data and the cache keep
        // their user. A null user has nothing to remove.
        if (member.name != "user" || member.value.IsNone()) continue;
        member.value.Remove("pushToken");
        member.value.Remove("attribution");
    }
    return json.ToString();
}

// Without a season or settings the player still plays: those of a session without anything hold.
template <class T>
bool IsWhole(const T& data) {
    // Works for the server's data and for the local cache, as both have these members. The rest of
    // the class dereferences the two pointers without a check, so a null has to be caught here.
    return data.user && data.userInventory;
}

}

// Clearing at construction makes the records non-null from the first moment, before anything is
// loaded.
DataController::DataController() { Clear(); }

// Defined here because the header merely declares records such as GlobalNotification, and
// destroying a vector needs the full type of its elements.
DataController::~DataController() = default;

void DataController::OnStart() {
    Application::Current().onPaused.Add(this, [this](bool paused) {
        // A paused app may be ended by the system without another call, so this can be the last
        // chance to save. Coming back from a pause does nothing here.
        if (paused) UpdateLocalCache();
    });
}

void DataController::OnDestroy() {
    Singleton::OnDestroy();
    Shutdown();
}

// Puts new empty records in place of the old ones instead of resetting them, so whoever still
// holds a pointer from the last session keeps an unchanged object. Initialized, FromCache and
// sessionId are not touched: Shutdown and the loading look after those.
void DataController::Clear() {
    ForgetLiveValues();
    ForgetProgress();
    ForgetRuns();
    // The namespace is spelled out because, inside the class, the member User hides the type of
    // the same name.
    User = std::make_shared<Brastel::User>();
    UserInventory = std::make_shared<Brastel::UserInventory>();
    ClubData = nullptr;
    UserClubRequests.clear();
    UserClubInvitations.clear();
    CurrentClubLeagueSeason = nullptr;
    CurrentSeason = std::make_shared<Season>();
    GameSettings = std::make_shared<Brastel::GameSettings>();
    ServerConstants = std::make_shared<Brastel::ServerConstants>();
    Offers.clear();
    Events.clear();
    GlobalNotifications.clear();
}

RoutineHandle DataController::Initialize() { return DeferredCalls::Run(Load()); }

Routine DataController::Load() {
    const AuthUser* account = Auth::Instance().CurrentUser();
    Log::Info("loading user " + (account ? account->userId : "without an account"));
    // An earlier load may have ended on the cache, and Clear doesn't reset this.
    // InitializeFromCache and PlayAlone set it again when they are used.
    FromCache = false;
    // Empty until the callback has spoken: has_value ends the wait, and the bool inside tells
    // whether to go on. It is shared because the callback may still come when this routine is
    // gone.
    auto answer = std::make_shared<std::optional<bool>>();
    InitializeUser([answer](bool isLoaded) { *answer = isLoaded; });
    Until answered([answer] { return answer->has_value(); });
    co_await std::move(answered);
    // The first star goes through the shared pointer, the second through the optional. Returning
    // here leaves Initialized false, which tells the caller to run the loading again.
    if (!**answer) co_return;

    // The live paths are built from the account's id, so without an account there is nothing to
    // listen on.
    if (account) {
        Routine listening = ListenFirst();
        co_await std::move(listening);
        if (!Auth::Instance().CurrentUser()) co_return;  // the start signs in again
    }
    // Comes before OnDataInitialized, so that its handlers already see the merged tutorial.
    CountLessons();
    // After a start from the cache or without a server, nothing is sent and neither of the two
    // routines is started.
    if (!FromCache) {
        SendPendingLevelProgress();
        UpdateUserProperties();
        // ShowInvitations loops without an end, so it is started beside this routine and not
        // awaited.
        DeferredCalls::Run(ShowInvitations());
        DeferredCalls::Run(CheckShopOffers());
    }
    // Set before the event is raised: a handler that checks the flag finds it true.
    Initialized = true;
    OnDataInitialized.Raise();
}

// Who is with whom is known before the first screen opens, unless the server is silent: that holds nobody up.
Routine DataController::ListenFirst() {
    auto heard = std::make_shared<int>(0);
    const double latest = GetClock().realTime + FirebaseManager::TIMEOUT;
    ListenOnUserFriendship([heard] { ++*heard; });
    ListenOnUserRoom([heard] { ++*heard; });
    // The listeners call back again on later changes and the count goes on rising, hence >= and
    // not ==.
    Until all([=, this] { return *heard >= 2 || FromCache || GetClock().realTime > latest; });
    co_await std::move(all);
    // An empty club id would give a path without a club. The start doesn't wait for what the club
    // listeners bring.
    if (!User->club.clubId.empty()) {
        ListenOnClubChannel();
        ListenOnClubMemberPresences();
    }
}

void DataController::InitializeUser(std::function<void(bool)> callback) {
    // The error given here has no effect: InitializeFromCache passes it on only when there is a
    // server address.
    if (GetServerUrl().empty()) return InitializeFromCache(UserServiceResult::UNKNOWN_ERROR, callback);
    const LocalData& local = LocalData::Instance();
    UserService::InitializeUser(
        local.settings.general.language, std::string(APP_VERSION), local.attribution,
        [=, this](UserServiceResult result, std::shared_ptr<InitialData> data) {
            // This condition also does work: on SUCCESS with data, Apply stores the records right
            // here. If Apply refuses, it has stored nothing, and the changed result sends the code
            // below to the cache.
            if (result == UserServiceResult::SUCCESS && !(data && Apply(*data))) {
                Log::Error("the initial data is not whole");
                result = UserServiceResult::UNKNOWN_ERROR;
            }
            // The server has ended the session: the start signs in again.
            if (!Auth::Instance().CurrentUser()) return callback(false);
            if (result != UserServiceResult::SUCCESS) return InitializeFromCache(result, callback);
            const DateTime login = data->user->lastLoginDate;  // which is now
            // A date that still equals DateTime() means that none was sent; then the clock stays
            // as it is.
            if (login != DateTime()) ServerTime::Set(login);
            RequestController::Instance().ForgetLostAnswers();  // what they were about is in the data
            // Saved at once and not just at the next pause, so a start without a connection has
            // this data even if the game ends before it is paused.
            UpdateLocalCache();
            Log::Info("initial data: " + ToLogText(*data));
            callback(true);
        });
}

// Without any server the player has the levels of the game, and what this device remembers of them.
void DataController::PlayAlone() {
    // Removes what an earlier attempt may have left in the records.
    Clear();
    FromCache = true;
    const std::string culture = Device::Culture();  // "fr-CA"
    // For "fr-CA" the hyphen is at 2, so the view starts at 3 and holds "CA". Without a hyphen,
    // find gives npos, adding 1 wraps around to 0, and the whole text is tried. The named string
    // above has to stay, as the view points into it.
    TryParseEnum(std::string_view(culture).substr(culture.find('-') + 1), User->country);
    ProcessData();
}

// Lessons that were finished or skipped on this device count. The backend hears of it as soon as it can be
// reached.
void DataController::CountLessons() {
    const LocalData& local = LocalData::Instance();
    UserTutorial& tutorial = User->tutorial;
    // A copy, because tutorial refers to the record itself and changes below.
    const UserTutorial known = tutorial;
    // The higher count wins: 2 from the server and 5 on the device give 5, which is news. With 5
    // and 2 it stays at 5, and there is nothing to send.
    tutorial.levelsComplete = std::max(tutorial.levelsComplete, local.lessonsComplete);
    const int lessons = int(GetCatalogues().levels.tutorialLevels.size());
    // The check for lessons > 0 matters with an empty catalogue, where 0 >= 0 would finish the
    // tutorial. The |= never takes back a completion that the record already has.
    tutorial.complete |= local.tutorialSkipped || (lessons > 0 && local.lessonsComplete >= lessons);
    const bool isNews =
        tutorial.levelsComplete != known.levelsComplete || tutorial.complete != known.complete;
    // Without a server the merged values stay in the session; the next load compares with the
    // device's count again.
    if (isNews && !FromCache) UserService::UpdateTutorial(tutorial);
}

bool DataController::Apply(const InitialData& data) {
    // Checked before the first assignment, so a refusal leaves the session as it was.
    if (!IsWhole(data)) return false;
    User = data.user;
    UserInventory = data.userInventory;
    UserProgressParts = data.userProgressParts;
    ClubData = data.clubData;
    UserClubRequests = data.userClubRequests;
    UserClubInvitations = data.userClubInvitations;
    // The season, the settings and the constants are replaced only when they came, since they must
    // not become null. The other fields are taken over even when they are empty, so that nothing
    // older remains.
    if (data.currentSeason) CurrentSeason = data.currentSeason;
    CurrentClubLeagueSeason = data.currentClubLeagueSeason;
    if (data.gameSettings) GameSettings = data.gameSettings;
    if (data.serverConstants) ServerConstants = data.serverConstants;
    Offers = data.offers;
    Events = data.events;
    GlobalNotifications = data.globalNotifications;
    RankedLevels = data.rankedLevels;
    AllRankedLevelParams = data.allRankedLevelParams;
    UserRanked = data.userRanked;
    RankedPosition = data.rankedPosition;
    ProcessData();
    return true;
}

void DataController::InitializeFromCache(UserServiceResult result, std::function<void(bool)> callback) {
    std::exception_ptr error;
    const std::unique_ptr<LocalCache> cache = LocalCache::Load(error);
    const AuthUser* account = Auth::Instance().CurrentUser();
    // The order matters: the user's id is read only once the cache is known to be there and whole.
    // A copy saved for account "a" is refused when "b" is signed in.
    if (!cache || !IsWhole(*cache) || !account || cache->user->id != account->userId) {
        // With a server address the player is asked, as a retry may succeed. Without one a retry
        // would end here again, so the game goes on alone.
        if (!GetServerUrl().empty()) return AskWhatToDo(result, std::move(callback));
        PlayAlone();
        return callback(true);
    }
    Log::Info("local cache: " + ToLogText(*cache));
    Apply(*cache);
    FromCache = true;
    callback(true);
}

void DataController::Apply(const LocalCache& cache) {
    User = cache.user;
    UserInventory = cache.userInventory;
    UserProgressParts = cache.userProgressParts;
    // UpdateLocalCache doesn't save these lists, nor the offers, events and notifications below.
    // They are emptied so that none remain from an earlier attempt.
    UserClubRequests.clear();
    UserClubInvitations.clear();
    if (cache.currentSeason) CurrentSeason = cache.currentSeason;
    CurrentClubLeagueSeason = cache.currentClubLeagueSeason;
    if (cache.gameSettings) GameSettings = cache.gameSettings;
    if (cache.serverConstants) ServerConstants = cache.serverConstants;
    Offers.clear();
    Events.clear();
    GlobalNotifications.clear();
    RankedLevels = cache.rankedLevels;
    AllRankedLevelParams = cache.allRankedLevelParams;
    UserRanked = cache.userRanked;
    ProcessData();
}

void DataController::AskWhatToDo(UserServiceResult result, std::function<void(bool)> callback) {
    // Wrapped before the buttons are made, so that they all hold the callback that is tied to this
    // session.
    callback = InThisSession(std::move(callback));
    const auto retry = [callback] { callback(false); };
    std::vector<AlertButton> buttons{AlertButton::Retry(retry)};
    // Logging out is offered for this one result. A No in the confirmation counts as a retry:
    // without that call Load would wait for an answer that never comes.
    if (result == UserServiceResult::UNAUTHENTICATED) {
        buttons.push_back({"logout", "", [retry] {
                               AlertController::Instance().Open(
                                   Localization::Get("logout_confirm"),
                                   {AlertButton::Yes([] { StartController::Instance().Logout(true); }),
                                    AlertButton::No(retry)});
                           }});
    }
    AlertController::Instance().Open(
        Localization::Get("load_user_data_error", "nodata"), GetText(result), std::move(buttons));
}

// Has to run after the records are replaced, as it passes on the settings that GameSettings holds
// at that moment. Shutdown takes them back with a null.
void DataController::ProcessData() {
    SetGameSettings(GameSettings);
    ListRankedLevels();
}

void DataController::UpdateLocalCache() {
    // An empty id means a session without a player, as after Clear or in PlayAlone. Saving that
    // would replace the copy of a real player.
    if (User->id.empty()) return;
    Log::Info("update local cache");
    LocalCache cache;
    cache.user = User;
    cache.userInventory = UserInventory;
    cache.userProgressParts = UserProgressParts;
    cache.currentSeason = CurrentSeason;
    cache.currentClubLeagueSeason = CurrentClubLeagueSeason;
    cache.gameSettings = GameSettings;
    cache.serverConstants = ServerConstants;
    cache.rankedLevels = RankedLevels;
    cache.allRankedLevelParams = AllRankedLevelParams;
    cache.userRanked = UserRanked;
    std::exception_ptr error;
    // Save returns true when it worked. A failure is shown to the player, and the session goes on
    // without a new copy.
    if (cache.Save(error)) return;
    ToastController::Instance().Show(Localization::Get("save_local_data_error", "C"), error);
}

void DataController::Shutdown() {
    // Raised first, so whatever the steps below set off already finds the new number.
    ++sessionId;
    if (auto* requests = RequestController::FindInstance()) requests->EndSession();
    // Stopped before Clear, so no routine goes on with records that were emptied under it.
    StopRoutines();
    Initialized = false;
    Clear();
    // Clear makes new settings in the session but doesn't touch the ones that ProcessData passed
    // on, so they are withdrawn here.
    SetGameSettings(nullptr);
    // Raised last: handlers find an empty session whose basic records can still be read.
    OnDataShutdown.Raise();
}

bool DataController::IsLevelActiveInClubLeague(const std::string& levelId) const {
    return CurrentClubLeagueSeason &&
           FindBy(CurrentClubLeagueSeason->levels, &ClubLeagueLevel::id, levelId) != nullptr;
}

bool DataController::IsUserParticipatingInClubLeague(const std::string& levelId) const {
    // An active level isn't enough: the club must take part, and this player must be allowed to.
    // Without a club the answer is false.
    return IsLevelActiveInClubLeague(levelId) && ClubData && ClubData->club.league.participating &&
           ClubData->canParticipateInClubLeague;
}

void DataController::ProcessRaceResult(int position, const RacePlayerResult& result) {
    // The user comes first, because the trophy road below is updated with User->trophies as it
    // stands after this result.
    User->ProcessRaceResult(position, result);
    UserInventory->ProcessRaceResult(result, *this);
    UserInventory->UpdateTrophyRoad(User->trophies, *this);
}

void DataController::ProcessCompetitive1v1RaceResult(
    int position, const RacePlayerCompetitive1v1EventResult& result) {
    User->ProcessCompetitive1v1RaceResult(position, result);
}

void DataController::ProcessTeamSurvivalRaceResult(const TeamSurvivalRacePlayerResult& result) {
    UserInventory->ProcessTeamSurvivalRaceResult(result, *this);
}

void DataController::ProcessCupResult(const CupPlayerResult& result) {
    User->ProcessCupResult(result, *this);
}

void DataController::UpdateUserProperties() {
    const AuthUser* account = Auth::Instance().CurrentUser();
    const auto isLinked = [&](const char* provider) {
        return account && account->HasProvider(provider) ? "true" : "false";
    };
    // The controller may not exist; then the property is reported as "false".
    const auto* notifications = NotificationController::FindInstance();
    const std::string& campaign = User->attribution.campaign;
    // No campaign gives an empty text and not the hash of an empty one, so a missing campaign can
    // be told from a real hash.
    const std::string campaignHash = campaign.empty() ? "" : std::to_string(TextHash(campaign));
    using namespace Analytics;
    // The campaign goes out under three names and its hash under two. Numbers become text, as a
    // property's value is a string. Without an account the three linked properties are "false".
    const std::pair<const char*, std::string> properties[] = {
        {USER_PROPERTY_COUNTRY, std::string(EnumName(User->country))},
        {USER_PROPERTY_LANGUAGE, std::string(EnumName(LocalData::Instance().settings.general.language))},
        {USER_PROPERTY_LEVEL, std::to_string(User->level)},
        {USER_PROPERTY_TROPHIES, std::to_string(User->trophies)},
        {USER_PROPERTY_MAX_TROPHIES, std::to_string(User->maxTrophies)},
        {USER_PROPERTY_LEAGUE, User->league},
        {USER_PROPERTY_COINS, std::to_string(UserInventory->coins)},
        {USER_PROPERTY_DIAMONDS, std::to_string(UserInventory->diamonds)},
        {USER_PROPERTY_PLATINUM_TROPHIES, std::to_string(UserInventory->platinumTrophies)},
        {USER_PROPERTY_APP_VERSION, User->appVersion},
        {USER_PROPERTY_START_APP_VERSION, User->startAppVersion},
        {USER_PROPERTY_LINKED_WITH_GOOGLE_PLAY, isLinked(Constants::GOOGLE_PLAY_PROVIDER_ID)},
        {USER_PROPERTY_LINKED_WITH_APPLE, isLinked(Constants::APPLE_PROVIDER_ID)},
        {USER_PROPERTY_LINKED_WITH_EMAIL, isLinked(Constants::PASSWORD_PROVIDER_ID)},
        {USER_PROPERTY_ATTRIBUTION_CAMPAIGN, campaign},
        {USER_PROPERTY_ATTRIBUTION_CAMPAIGN_ALT, campaign},
        {USER_PROPERTY_ATTRIBUTION_CAMPAIGN_ALT_HASH, campaignHash},
        {USER_PROPERTY_ATTRIBUTION_CAMPAIGN_HIDDEN, campaign},
        {USER_PROPERTY_ATTRIBUTION_CAMPAIGN_HIDDEN_HASH, campaignHash},
        {USER_PROPERTY_STORE, Constants::STORE},
        {USER_PROPERTY_NOTIFICATIONS_ENABLED,
         notifications && notifications->HasPermission() ? "true" : "false"},
    };
    for (const auto& [name, value] : properties) Analytics::SetUserProperty(name, value);
}

// Needs no null check, since Clear creates a season and both forms of Apply replace it only with
// one that exists.
int DataController::SeasonNumber() const { return CurrentSeason->season; }
DateTime DataController::Now() const { return ServerTime::Now(); }

std::string DataController::GetStringRemoteConfig(const std::string& key) const {
    return FirebaseManager::Instance().remoteConfig.GetString(key);
}

void DataController::SetAlert(const std::string& key, int value, bool persistent) {
    BadgeController::Instance().SetAlert(key, value, persistent);
}

void DataController::LogEvent(
    const std::string& name, const std::vector<std::pair<std::string, int>>& parameters) {
    Analytics::LogEvent(name, {parameters.begin(), parameters.end()});
}

}
