// The player's best runs, and what finished online games bring.
#include "engine/data/Describe.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/records/match/RaceResult.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

namespace {

// The value behind a row of keys; an empty one when a key is missing.
template <class Map, class Key, class... Keys>
auto Look(const Map& map, const Key& key, const Keys&... keys) {
    // Each call uses up one key and passes the rest on to the map found, so the order of the keys
    // must match the nesting of the maps. The result is returned by value, which for the runs
    // means another shared owner.
    const auto* found = map.Find(key);
    // The last key has to be split off at compile time, because there is no Look without a key and
    // the innermost value isn't a map.
    if constexpr (sizeof...(Keys) == 0) {
        return found ? *found : std::remove_cvref_t<decltype(*found)>();
    } else {
        // The decltype only asks for the type of the final value and looks nothing up, so a null
        // found does no harm there. For the runs the empty value is a null pointer, whichever key
        // was missing.
        return found ? Look(*found, keys...) : decltype(Look(*found, keys...))();
    }
}

template <class Map>
void RemoveRun(Map& runs, const std::string& runId) {
    for (auto& [key, run] : runs) {
        if (run && run->id == runId) runs.Remove(key);
    }
}

}

std::shared_ptr<Run> DataController::GetSeasonUserRun(const std::string& levelId, int32_t levelVersion,
                                                      int32_t season) const {
    return Look(SeasonUserRuns, levelId, levelVersion, season);
}

std::shared_ptr<Run> DataController::GetGlobalUserRun(const std::string& levelId,
                                                      int32_t levelVersion) const {
    return Look(GlobalUserRuns, levelId, levelVersion);
}

std::shared_ptr<TeamSurvivalRun> DataController::GetTagUserTeamSurvivalRun(const std::string& levelId,
                                                                           int32_t levelVersion,
                                                                           const std::string& tag) const {
    return Look(TagUserTeamSurvivalRuns, levelId, levelVersion, tag);
}

std::shared_ptr<TeamSurvivalRun> DataController::GetGlobalUserTeamSurvivalRun(const std::string& levelId,
                                                                              int32_t levelVersion) const {
    return Look(GlobalUserTeamSurvivalRuns, levelId, levelVersion);
}

// A run already held is handed over at once, so the callback may run before this method returns.
// Otherwise it runs when the answer arrives. Callers have to cope with both. The three other Fetch
// methods work the same way.
void DataController::FetchSeasonUserRun(const std::string& levelId, int32_t levelVersion, int32_t season,
                                        RunCallback callback) {
    if (auto run = GetSeasonUserRun(levelId, levelVersion, season))
        return callback(RunServiceResult::SUCCESS, run);
    RunService::GetUserBestSeasonRun(
        levelId, levelVersion, season,
        InThisSession([=, this](RunServiceResult result, std::shared_ptr<Brastel::Run> run) {
            // Missing inner maps are created on the way. A failure stores nothing, so the next
            // call asks the backend again, but the callback hears of it all the same.
            if (result == RunServiceResult::SUCCESS) SeasonUserRuns[levelId][levelVersion].Set(season, run);
            callback(result, run);
        }));
}

void DataController::FetchGlobalUserRun(const std::string& levelId, int32_t levelVersion,
                                        RunCallback callback) {
    if (auto run = GetGlobalUserRun(levelId, levelVersion)) return callback(RunServiceResult::SUCCESS, run);
    RunService::GetUserBestGlobalRun(
        levelId, levelVersion,
        InThisSession([=, this](RunServiceResult result, std::shared_ptr<Brastel::Run> run) {
            // A success without a run stores null, which the getter can't tell from a missing
            // entry. The next call asks again.
            if (result == RunServiceResult::SUCCESS) GlobalUserRuns[levelId].Set(levelVersion, run);
            callback(result, run);
        }));
}

void DataController::FetchTagUserTeamSurvivalRun(const std::string& levelId, int32_t levelVersion,
                                                 const std::string& tag, TeamSurvivalRunCallback callback) {
    if (auto run = GetTagUserTeamSurvivalRun(levelId, levelVersion, tag))
        return callback(RunServiceResult::SUCCESS, run);
    RunService::GetUserBestTagTeamSurvivalRun(
        levelId, levelVersion, tag,
        InThisSession([=, this](RunServiceResult result, std::shared_ptr<TeamSurvivalRun> run) {
            // The tag is the innermost key here, in the place the season has for ordinary runs.
            if (result == RunServiceResult::SUCCESS)
                TagUserTeamSurvivalRuns[levelId][levelVersion].Set(tag, run);
            callback(result, run);
        }));
}

void DataController::FetchGlobalUserTeamSurvivalRun(const std::string& levelId, int32_t levelVersion,
                                                    TeamSurvivalRunCallback callback) {
    if (auto run = GetGlobalUserTeamSurvivalRun(levelId, levelVersion))
        return callback(RunServiceResult::SUCCESS, run);
    RunService::GetUserBestGlobalTeamSurvivalRun(
        levelId, levelVersion,
        InThisSession([=, this](RunServiceResult result, std::shared_ptr<TeamSurvivalRun> run) {
            if (result == RunServiceResult::SUCCESS)
                GlobalUserTeamSurvivalRuns[levelId].Set(levelVersion, run);
            callback(result, run);
        }));
}

// A run can go into both maps, into one or into neither. With season 0 and global set it is kept
// only as the global one. Nothing here compares it with the run already held, so the caller must
// pass only one that deserves the place.
void DataController::AddUserRun(std::shared_ptr<Brastel::Run> run) {
    if (run->season != 0) SeasonUserRuns[run->levelId][run->levelVersion].Set(run->season, run);
    if (run->global) GlobalUserRuns[run->levelId].Set(run->levelVersion, run);
}

// Unlike an ordinary run this one goes into both maps without a condition, so it must be the best
// for its tag and also the best overall.
void DataController::AddUserTeamSurvivalRun(std::shared_ptr<TeamSurvivalRun> run) {
    TagUserTeamSurvivalRuns[run->levelId][run->levelVersion].Set(run->tag, run);
    GlobalUserTeamSurvivalRuns[run->levelId].Set(run->levelVersion, run);
}

// The id says nothing about level, version or season, so the maps are searched from end to end.
// Both are needed because AddUserRun may have put the same run into each.
void DataController::DeleteUserRun(const std::string& runId) {
    for (auto& [levelId, versions] : SeasonUserRuns) {
        for (auto& [version, seasons] : versions) RemoveRun(seasons, runId);
    }
    for (auto& [levelId, versions] : GlobalUserRuns) RemoveRun(versions, runId);
}

void DataController::DeleteUserTeamSurvivalRun(const std::string& runId) {
    for (auto& [levelId, versions] : TagUserTeamSurvivalRuns) {
        for (auto& [version, tags] : versions) RemoveRun(tags, runId);
    }
    for (auto& [levelId, versions] : GlobalUserTeamSurvivalRuns) RemoveRun(versions, runId);
}

// The trophy road comes last because it reads User->trophies. Before the User has taken in the
// result it would work with the number from before the race.
void DataController::ProcessRaceResult(int position, const RacePlayerResult& result) {
    User->ProcessRaceResult(position, result);
    UserInventory->ProcessRaceResult(result, *this);
    UserInventory->UpdateTrophyRoad(User->trophies, *this);
}

// Touches only the User, the inventory isn't told of these races.
void DataController::ProcessCompetitive1v1RaceResult(int position,
                                                     const RacePlayerCompetitive1v1EventResult& result) {
    User->ProcessCompetitive1v1RaceResult(position, result);
}

// The other way round here: only the inventory takes in the result.
void DataController::ProcessTeamSurvivalRaceResult(const TeamSurvivalRacePlayerResult& result) {
    UserInventory->ProcessTeamSurvivalRaceResult(result, *this);
}

void DataController::ProcessCupResult(const CupPlayerResult& result) {
    User->ProcessCupResult(result, *this);
}

}
