// All that the program knows of the signed-in player: what the backend sent at the start, what the live
// databases change, and what screens ask of both. There is one, and every screen reads it:
//
//     DataController& data = DataController::Instance();
//     coinsLabel->SetText(std::to_string(data.UserInventory->coins));
//     data.OnGroupChanged.Add(this, [this](auto...) { UpdateUI(); });
//
// Screens write into the records what the backend has confirmed, so that all others show it at once. Records
// that need to tell or ask something take the session itself: data.UserInventory->AddReward(reward, data).
//
// The user, the inventory, the season, the settings and the constants are never none: without a session they
// are empty. All else is none where there is none.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/OrderedMap.h"
#include "src/client/backend/LiveDatabase.h"
#include "src/shared/core/Singleton.h"
#include "src/shared/level/MedalType.h"
#include "src/shared/records/players/PlayerSession.h"

namespace Brastel {

struct ClubChannelEvent;
struct ClubData;
struct ClubLeagueSeason;
struct CupPlayerResult;
struct GameEvent;
struct GameSettings;
struct GlobalNotification;
struct Group;
struct GroupEvent;
struct InitialData;
struct LevelProgress;
struct LevelVersionProgress;
struct Lobby;
struct LobbyEvent;
struct LocalCache;
struct MedalCountersByType;
struct Offer;
struct RacePlayerCompetitive1v1EventResult;
struct RacePlayerResult;
struct RankedLevel;
struct RankedLevelParams;
struct RankedLevels;
struct Run;
struct Season;
struct ServerConstants;
struct TeamSurvivalRacePlayerResult;
struct TeamSurvivalRun;
struct User;
struct UserClubInvitation;
struct UserClubRequest;
struct UserFriendship;
struct UserInventory;
struct UserPresence;
struct UserProgressPart;
struct UserRanked;
struct UserRankedLevel;
struct UserRoom;
enum class OfficialLevelDifficulty : int32_t;
enum class QueueType : int32_t;
enum class RunServiceResult : int32_t;
enum class UserServiceResult : int32_t;

class DataController final : public Singleton<DataController>, public PlayerSession {
public:
    DataController();
    ~DataController() override;

    bool Initialized = false;
    bool FromCache = false;  // the backend couldn't be reached at the start

    // The player.
    std::shared_ptr<Brastel::User> User;
    std::shared_ptr<Brastel::UserInventory> UserInventory;
    std::vector<std::shared_ptr<UserProgressPart>> UserProgressParts;
    std::shared_ptr<Brastel::UserRanked> UserRanked;
    int RankedPosition = -1;  // -1 until it is known

    // Other people, as the live databases tell.
    std::shared_ptr<Brastel::UserFriendship> UserFriendship;
    std::shared_ptr<Brastel::UserRoom> UserRoom;
    std::shared_ptr<Brastel::Group> Group;
    std::vector<GroupEvent> GroupEvents;  // the last 50, oldest first, as in the two other lists
    std::shared_ptr<Brastel::Lobby> Lobby;
    std::vector<LobbyEvent> LobbyEvents;
    OrderedMap<std::string, UserPresence> UserPresences;  // of friends and club members, by user id

    // The club.
    std::shared_ptr<Brastel::ClubData> ClubData;
    std::vector<UserClubRequest> UserClubRequests;
    std::vector<UserClubInvitation> UserClubInvitations;
    std::vector<ClubChannelEvent> ClubChannelEvents;
    std::shared_ptr<ClubLeagueSeason> CurrentClubLeagueSeason;

    // What is on. From the cache the three lists are empty.
    std::shared_ptr<Season> CurrentSeason;
    std::shared_ptr<Brastel::GameSettings> GameSettings;
    std::shared_ptr<Brastel::ServerConstants> ServerConstants;
    std::vector<Offer> Offers;
    std::vector<std::shared_ptr<GameEvent>> Events;
    std::vector<GlobalNotification> GlobalNotifications;
    std::shared_ptr<Brastel::RankedLevels> RankedLevels;
    std::vector<RankedLevelParams> AllRankedLevelParams;

    Event<> OnDataInitialized, OnDataShutdown;
    Event<std::shared_ptr<Brastel::UserFriendship>> OnUserFriendshipChanged;
    Event<std::shared_ptr<Brastel::UserRoom>> OnUserRoomChanged;
    Event<std::shared_ptr<Brastel::Group>, const std::vector<GroupEvent>&> OnGroupChanged;  // none: left it
    Event<std::shared_ptr<Brastel::Lobby>, const std::vector<LobbyEvent>&> OnLobbyChanged;
    Event<const std::vector<ClubChannelEvent>&> OnClubChannelEventsChanged;

    // Start and end. The routine ends with Initialized false when it has to be run again.
    RoutineHandle Initialize();
    void Shutdown();
    void UpdateLocalCache();  // what the next start without a connection shows
    void ProcessData();       // after ranked levels or settings were replaced
    // Takes over what the backend sent; false when it lacks what no screen can do without.
    bool Apply(const InitialData& data);
    // Counts the sessions. An answer that was asked for in an earlier one belongs to nobody.
    int SessionId() const { return sessionId; }

    // Live.
    void ListenOnUserFriendship(std::function<void()> callback);
    void ListenOnUserRoom(std::function<void()> callback);
    void StartListeningOnGroup();
    void StopListeningOnGroup();
    void StartListeningOnLobby();
    void StopListeningOnLobby();
    void ListenOnClubChannel();
    void StopListeningOnClubChannel();
    void ListenOnClubMemberPresences();
    bool IsGroupLeader() const;
    bool IsLobbyHost() const;

    // Invitations and lobbies.
    bool ShouldBlockInvitations() const;
    void JoinLobby(const std::string& lobbyId);
    void LeaveLobby(std::function<void()> callback = nullptr);  // called back whatever the answer is

    // Medals and progress. References and pointers hold until the session's data changes.
    MedalType GetLevelMedal(const std::string& levelId, int32_t levelVersion) const;
    LevelProgress& GetLevelProgress(const std::string& levelId);  // made when it is missing, as the next
    LevelVersionProgress& GetLevelVersionProgress(const std::string& levelId, int32_t levelVersion);
    MedalType GetGenerationDifficultyMedal(int32_t generation, OfficialLevelDifficulty difficulty) const;
    MedalType GetGenerationMedal(int32_t generation) const;
    MedalType GetSeasonMedal(int32_t season) const;
    MedalType GetPackMedal(const std::string& packId) const;
    MedalCountersByType GetMedalCounters() const;
    void SendPendingLevelProgress();
    void UpdateUserProperties();

    // The player's best runs. Get… looks up what was fetched; Fetch… asks the backend when there is nothing,
    // and calls back at once otherwise.
    using RunCallback = std::function<void(RunServiceResult, std::shared_ptr<Brastel::Run>)>;
    using TeamSurvivalRunCallback = std::function<void(RunServiceResult, std::shared_ptr<TeamSurvivalRun>)>;
    std::shared_ptr<Brastel::Run> GetSeasonUserRun(const std::string& levelId, int32_t levelVersion,
                                                   int32_t season) const;
    std::shared_ptr<Brastel::Run> GetGlobalUserRun(const std::string& levelId, int32_t levelVersion) const;
    std::shared_ptr<TeamSurvivalRun> GetTagUserTeamSurvivalRun(const std::string& levelId,
                                                               int32_t levelVersion,
                                                               const std::string& tag) const;
    std::shared_ptr<TeamSurvivalRun> GetGlobalUserTeamSurvivalRun(const std::string& levelId,
                                                                  int32_t levelVersion) const;
    void FetchSeasonUserRun(const std::string& levelId, int32_t levelVersion, int32_t season,
                            RunCallback callback);
    void FetchGlobalUserRun(const std::string& levelId, int32_t levelVersion, RunCallback callback);
    void FetchTagUserTeamSurvivalRun(const std::string& levelId, int32_t levelVersion, const std::string& tag,
                                     TeamSurvivalRunCallback callback);
    void FetchGlobalUserTeamSurvivalRun(const std::string& levelId, int32_t levelVersion,
                                        TeamSurvivalRunCallback callback);
    void AddUserRun(std::shared_ptr<Brastel::Run> run);  // one that the backend accepted
    void AddUserTeamSurvivalRun(std::shared_ptr<TeamSurvivalRun> run);
    void DeleteUserRun(const std::string& runId);
    void DeleteUserTeamSurvivalRun(const std::string& runId);

    // Results of online games. Position 0 is the first place, -1 a game that the player didn't finish.
    void ProcessRaceResult(int position, const RacePlayerResult& result);
    void ProcessCompetitive1v1RaceResult(int position, const RacePlayerCompetitive1v1EventResult& result);
    void ProcessTeamSurvivalRaceResult(const TeamSurvivalRacePlayerResult& result);
    void ProcessCupResult(const CupPlayerResult& result);

    // Shop, club league, ranked levels.
    std::vector<Offer> GetActiveSpecialOffers() const;
    std::vector<Offer> GetAllActiveSingleOffers() const;
    std::vector<std::vector<Offer>> GetActiveOfferGroups() const;
    bool IsLevelActiveInClubLeague(const std::string& levelId) const;
    bool IsUserParticipatingInClubLeague(const std::string& levelId) const;
    void InitializeRanked();  // asks the backend for them anew
    bool IsRankedLevel(const std::string& levelId) const;
    bool IsRankedLevel(const std::string& levelId, int32_t levelVersion) const;
    int GetRankedLevelCount() const;
    const RankedLevel* TryGetRankedLevel(const std::string& levelId) const;  // in any version
    const RankedLevel* TryGetRankedLevel(const std::string& levelId, int32_t levelVersion) const;
    const RankedLevelParams* TryGetRankedLevelParams(const std::string& levelId, int32_t levelVersion) const;
    const UserRankedLevel* TryGetUserRankedLevel(const std::string& levelId, int32_t levelVersion) const;

    // For the records.
    int SeasonNumber() const override;
    std::string GetStringRemoteConfig(const std::string& key) const override;
    void SetAlert(const std::string& key, int value, bool persistent) override;
    void LogEvent(const std::string& name,
                  const std::vector<std::pair<std::string, int>>& parameters) override;

    void OnStart() override;
    void OnDestroy() override;

private:
    void Clear();  // to a session without anything

    // Loading. The callbacks get false when all is to be tried again.
    Routine Load();
    Routine ListenFirst();
    void InitializeUser(std::function<void(bool)> callback);
    void InitializeFromCache(UserServiceResult result, std::function<void(bool)> callback);
    void Apply(const LocalCache& cache);
    void PlayAlone();
    void CountLessons();
    void AskWhatToDo(UserServiceResult result, std::function<void(bool)> callback);

    // What the live databases tell; none when there is nothing.
    void OnUserRoomValueChanged(const Json& value);
    void OnGroupValueChanged(const Json& value);
    void OnLobbyValueChanged(const Json& value);
    void OnClubChannelChildAdded(const Json& value);
    void ListenOnPresence(const std::string& userId);
    Routine PingAsLobbyHost();

    Routine AskToJoinQueue(QueueType queueType);
    Routine ShowInvitations();
    bool ShowGroupInvitation();
    bool ShowLobbyInvitation();
    void RejectInactiveInvitations();

    Routine CheckShopOffers();

    // The callback, which does nothing once this session has ended.
    template <class Callback>
    auto InThisSession(Callback callback) {
        return [self = Ref(this), id = sessionId, callback = std::move(callback)](auto... arguments) {
            if (self && self->sessionId == id) callback(std::move(arguments)...);
        };
    }

    template <class T>
    using ByVersion = OrderedMap<std::string, OrderedMap<int32_t, T>>;  // by level id, then by version

    ByVersion<OrderedMap<int32_t, std::shared_ptr<Brastel::Run>>> SeasonUserRuns;
    ByVersion<std::shared_ptr<Brastel::Run>> GlobalUserRuns;
    ByVersion<OrderedMap<std::string, std::shared_ptr<TeamSurvivalRun>>> TagUserTeamSurvivalRuns;
    ByVersion<std::shared_ptr<TeamSurvivalRun>> GlobalUserTeamSurvivalRuns;
    ByVersion<const RankedLevel*> rankedLevelDictionary;
    ByVersion<const RankedLevelParams*> rankedLevelParamsDictionary;

    LiveDatabaseListener userFriendshipListener, userRoomListener, groupListener, lobbyListener,
        clubChannelListener;
    OrderedMap<std::string, LiveDatabaseListener> userPresenceListeners;  // by user id
    RoutineHandle lobbyHostPing;

    // Those that were offered; they are known by their dates alone.
    std::vector<DateTime> seenGroupInvitations, seenLobbyInvitations;
    int sessionId = 0;
};

}
