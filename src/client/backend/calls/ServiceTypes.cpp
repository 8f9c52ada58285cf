// All that calls take and answer, so that only this file has to know how it is written and read. What is
// missing here, the linker names.

#include "engine/data/JsonBinding.h"
#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/records/InitialData.h"
#include "src/shared/records/economy/Crafting.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/players/Leaderboard.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/records/social/Club.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/records/social/Friendship.h"
#include "src/shared/records/social/Lobby.h"
#include "src/shared/texts/Language.h"

namespace Brastel::Detail {

// ServiceOperation::operator() calls this once for each argument, in the order of the parameter
// names. The header only declares it, so callers link against the instantiations listed below.
template <class T>
Json WriteParameter(const T& value) {
    // It must be decided at compile time, since bool or int32_t has no empty() and wouldn't
    // compile. Only these two types are treated so: an empty std::vector<int64_t> goes through
    // ToJson.
    if constexpr (std::same_as<T, std::string> || std::same_as<T, std::vector<uint8_t>>) {
        // An empty text or byte array is sent as a default Json, not as what ToJson would make of
        // it.
        if (value.empty()) return {};
    }
    return ToJson(value);
}

// The pointer must point to a T. ServiceOperation::Answer makes sure of it by taking the address
// of the Nth value and the reader of the Nth type together. If reading throws, the assignment
// doesn't happen and the value stays as it was.
template <class T>
void ReadAnswer(const Json& json, void* value) {
    *static_cast<T*>(value) = FromNewerJson<T>(json);
}

// Reached through ResultType::read. ReadError catches the JsonError thrown here and takes the
// service's unknownError instead.
template <class Result>
int32_t ReadResult(const Json& json) {
    const auto result = FromJson<Result>(json);
    // The enum's underlying int32_t can hold numbers that no enumerator has, so the type alone
    // proves nothing. The missing name gives such a number away.
    if (EnumName(result).empty()) throw JsonError("this result has no name");
    return int32_t(result);
}

// Takes any number of arguments because the preprocessor splits at commas: OrderedMap<std::string,
// OrderedMap<...>> would otherwise count as several. TAKEN(bool) becomes "template Json
// WriteParameter<bool>(const bool&);".
#define TAKEN(...) template Json WriteParameter<__VA_ARGS__>(const __VA_ARGS__&);

// From here on stand the types of parameters, then of answers, then the results. Each must be
// listed exactly as a call uses it: ONE(Run) serves std::shared_ptr<Run> and MANY(Run) serves
// std::vector<Run>, and neither covers the other. RESULT(User) joins its argument into
// UserServiceResult.
TAKEN(bool)
TAKEN(int32_t)
TAKEN(int64_t)
TAKEN(float)
TAKEN(double)
TAKEN(std::string)
TAKEN(DateTime)
TAKEN(std::vector<uint8_t>)
TAKEN(std::vector<int64_t>)
TAKEN(std::vector<std::string>)
TAKEN(BotRunDifficulty)
TAKEN(ClubJoinType)
TAKEN(ClubReportType)
TAKEN(ClubRole)
TAKEN(Country)
TAKEN(DailyLevelSubmissionState)
TAKEN(Language)
TAKEN(LevelReportType)
TAKEN(MedalType)
TAKEN(PenaltyType)
TAKEN(QueueType)
TAKEN(ScienceUpgradeType)
TAKEN(UserReportType)
TAKEN(CosmeticShowcase)
TAKEN(LocalLevel)
TAKEN(OrderedMap<std::string, OrderedMap<int32_t, LocalLevelProgress>>)
TAKEN(UserAttribution)
TAKEN(UserNotificationSettings)
TAKEN(UserTutorial)
TAKEN(std::optional<int32_t>)
TAKEN(std::optional<Club>)
TAKEN(std::optional<Level>)
TAKEN(std::shared_ptr<GameParams>)
TAKEN(std::vector<CraftingMaterial>)

#define ANSWERED(...) template void ReadAnswer<__VA_ARGS__>(const Json&, void*);
#define ONE(Type) ANSWERED(std::shared_ptr<Type>)
#define MANY(Type) ANSWERED(std::vector<Type>)

ANSWERED(bool)
ANSWERED(int32_t)
ANSWERED(std::string)
ANSWERED(std::vector<uint8_t>)
ANSWERED(MedalType)
ANSWERED(OrderedMap<std::string, int32_t>)
ONE(BlockedUser)
ONE(Club)
ONE(ClubData)
ONE(ClubLeaderboard)
ONE(ClubLeagueSeason)
ONE(Competitive1v1Leaderboard)
ONE(Competitive2v2Leaderboard)
ONE(FriendRequest)
ONE(Friendship)
ONE(GameEvent)
ONE(InitialData)
ONE(Leaderboard)
ONE(LevelSubmissionReview)
ONE(RankedLeaderboard)
ONE(RankedLevels)
ONE(Reward)
ONE(Run)
ONE(TeamSurvivalRun)
ONE(User)
ONE(UserChristmasEvent)
ONE(UserClub)
ONE(UserClubInvitation)
ONE(UserClubMaterialRequest)
ONE(UserClubRequest)
ONE(UserEasterEvent)
ONE(UserHalloweenEvent)
ONE(UserInventory)
ONE(UserPenalty)
ONE(UserPirateEvent)
ONE(UserProfile)
ONE(UserRanked)
ONE(UserRankedLevel)
MANY(BotRun)
MANY(Club)
MANY(ClubLeaderboardClub)
MANY(ClubLogEntry)
MANY(DailyLevelSubmission)
MANY(LeaderboardUser)
MANY(Level)
MANY(LevelSubmission)
MANY(LobbyInfo)
MANY(RankedLevelParams)
MANY(Reward)
MANY(Run)
MANY(SearchUser)
MANY(TeamSurvivalRun)
MANY(User)
MANY(UserClubInvitation)
MANY(UserClubRequest)
MANY(UserReport)
MANY(std::shared_ptr<GameEvent>)

#define RESULT(Service) template int32_t ReadResult<Service##ServiceResult>(const Json&);

RESULT(User)
RESULT(Club)
RESULT(Run)
RESULT(Shop)
RESULT(Inventory)
RESULT(Level)
RESULT(Lobby)
RESULT(Matchmaking)
RESULT(Ranked)
RESULT(Leaderboard)
RESULT(Group)
RESULT(Friendship)
RESULT(Report)
RESULT(Event)
RESULT(EventChristmas)
RESULT(EventEaster)
RESULT(EventHalloween)
RESULT(EventPirate)

}
