// All that the program knows of the signed-in player. There is one session, and every screen reads it:
//
//     coinsLabel->SetText(std::to_string(Session().UserInventory->coins));
//     Session().OnGroupChanged.Add(this, [this](auto...) { UpdateUI(); });
//
// What it consists of stands in the headers of its bases: what others change live, invitations, progress,
// runs, offers. Screens write into the records what the servers have confirmed, so that all others show it at
// once. Records that need to tell or ask something take the session itself:
// Session().UserInventory->AddReward(reward, Session()).
//
// The user, the inventory, the season, the settings and the constants are never null: without a session they
// are empty. All else is null where there is none.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "src/client/session/LiveValues.h"
#include "src/client/session/PlayerProgress.h"
#include "src/client/session/economy/SpecialOffers.h"
#include "src/client/session/levels/UserRuns.h"
#include "src/client/session/social/Invitations.h"
#include "src/shared/core/Singleton.h"
#include "src/shared/records/players/PlayerSession.h"

namespace Brastel {

struct ClubData;
struct ClubLeagueSeason;
struct CupPlayerResult;
struct GameEvent;
struct GameSettings;
struct GlobalNotification;
struct InitialData;
struct LocalCache;
struct RacePlayerCompetitive1v1EventResult;
struct RacePlayerResult;
struct Season;
struct ServerConstants;
struct TeamSurvivalRacePlayerResult;
struct User;
struct UserClubInvitation;
struct UserClubRequest;
struct UserInventory;
enum class UserServiceResult : int32_t;

class DataController final : public Singleton<DataController>,
                             public PlayerSession,
                             public LiveValues,
                             public Invitations,
                             public PlayerProgress,
                             public UserRuns,
                             public SpecialOffers {
public:
    DataController();
    ~DataController() override;

    bool Initialized = false;
    bool FromCache = false;  // the servers couldn't be reached at the start

    std::shared_ptr<Brastel::User> User;
    std::shared_ptr<Brastel::UserInventory> UserInventory;

    // The club.
    std::shared_ptr<Brastel::ClubData> ClubData;
    std::vector<UserClubRequest> UserClubRequests;
    std::vector<UserClubInvitation> UserClubInvitations;
    std::shared_ptr<ClubLeagueSeason> CurrentClubLeagueSeason;
    bool IsLevelActiveInClubLeague(const std::string& levelId) const;
    bool IsUserParticipatingInClubLeague(const std::string& levelId) const;

    // What is on. From the cache both lists are empty.
    std::shared_ptr<Season> CurrentSeason;
    std::shared_ptr<Brastel::GameSettings> GameSettings;
    std::shared_ptr<Brastel::ServerConstants> ServerConstants;
    std::vector<std::shared_ptr<GameEvent>> Events;
    std::vector<GlobalNotification> GlobalNotifications;

    Event<> OnDataInitialized, OnDataShutdown;

    // Start and end. The routine ends with Initialized false when it has to be run again.
    RoutineHandle Initialize();
    void Shutdown();
    void UpdateLocalCache();  // what the next start without a connection shows
    // Takes over what the servers sent; false when it lacks what no screen can do without.
    bool Apply(const InitialData& data);
    // Counts the sessions: what was begun in an earlier one belongs to nobody.
    int SessionId() const { return sessionId; }

    // Results of online games. Position 0 is the first place, -1 a game that the player didn't finish.
    void ProcessRaceResult(int position, const RacePlayerResult& result);
    void ProcessCompetitive1v1RaceResult(int position, const RacePlayerCompetitive1v1EventResult& result);
    void ProcessTeamSurvivalRaceResult(const TeamSurvivalRacePlayerResult& result);
    void ProcessCupResult(const CupPlayerResult& result);

    // For the records.
    int SeasonNumber() const override;
    DateTime Now() const override;
    std::string GetStringRemoteConfig(const std::string& key) const override;
    void SetAlert(const std::string& key, int value, bool persistent) override;
    void LogEvent(
        const std::string& name, const std::vector<std::pair<std::string, int>>& parameters) override;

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
    void ProcessData();
    void UpdateUserProperties();

    int sessionId = 0;
};

inline DataController& Session() { return DataController::Instance(); }

}
