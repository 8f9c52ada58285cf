/*
 * Keeps the player's best runs in four nested maps, so that the servers are asked only for what
 * isn't there. A Fetch method first tries its Get counterpart, then calls the RunService and
 * stores a successful answer before it passes it on. New runs are put in by the Add methods, and
 * deleted ones are searched for by id. An entry can be missing, or be there and hold null; Get
 * returns null for both, but KeepFaster tells them apart.
 */
#include "src/client/session/levels/UserRuns.h"

#include "engine/data/Describe.h"
#include "src/client/backend/calls/RunService.h"
#include "src/shared/records/levels/Run.h"

namespace Brastel {

namespace {

// The value behind a row of keys; an empty one when a key is missing.
template <class Map, class Key, class... Keys>
auto Look(const Map& map, const Key& key, const Keys&... keys) {
    // Goes down one map per key. For the keys "a", 2, 5 it finds the versions of "a", then the
    // seasons of version 2, then the run of season 5. If version 2 is missing, it stops there and
    // returns a null pointer. The maps are const here, so a lookup adds no entries.
    const auto* found = map.Find(key);
    if constexpr (sizeof...(Keys) == 0) {
        return found ? *found : std::remove_cvref_t<decltype(*found)>();
    } else {
        // The decltype only names the type that the deeper call would return and doesn't run it,
        // so a null `found` isn't followed.
        return found ? Look(*found, keys...) : decltype(Look(*found, keys...))();
    }
}

template <class Map>
void RemoveRun(Map& runs, const std::string& runId) {
    for (auto& [key, run] : runs) {
        // An entry can hold null, since Fetch stores whatever came with a success, so the pointer
        // is checked before its id.
        if (run && run->id == runId) runs.Remove(key);
    }
}

// Where the best one isn't known yet, only the servers can tell whether this one is.
template <class Map, class Key>
void KeepFaster(Map& runs, const Key& key, const std::shared_ptr<TeamSurvivalRun>& run) {
    // A missing key stays missing, so that a later Fetch still asks the servers. An entry that
    // holds null is known to have no run, and any run fills it. Otherwise only a shorter time
    // wins: against 90, a run of 80 replaces it, while another 90 doesn't.
    std::shared_ptr<TeamSurvivalRun>* best = runs.Find(key);
    if (best && (!*best || run->time < (*best)->time)) *best = run;
}

}

std::shared_ptr<Run> UserRuns::GetSeasonUserRun(
    const std::string& levelId, int32_t levelVersion, int32_t season) const {
    return Look(seasonRuns, levelId, levelVersion, season);
}

std::shared_ptr<Run> UserRuns::GetGlobalUserRun(const std::string& levelId, int32_t levelVersion) const {
    return Look(globalRuns, levelId, levelVersion);
}

std::shared_ptr<TeamSurvivalRun> UserRuns::GetTagUserTeamSurvivalRun(
    const std::string& levelId, int32_t levelVersion, const std::string& tag) const {
    return Look(tagTeamSurvivalRuns, levelId, levelVersion, tag);
}

std::shared_ptr<TeamSurvivalRun> UserRuns::GetGlobalUserTeamSurvivalRun(
    const std::string& levelId, int32_t levelVersion) const {
    return Look(globalTeamSurvivalRuns, levelId, levelVersion);
}

void UserRuns::FetchSeasonUserRun(
    const std::string& levelId, int32_t levelVersion, int32_t season, RunCallback callback) {
    // A stored null doesn't count as an answer here: the servers are asked again.
    if (auto run = GetSeasonUserRun(levelId, levelVersion, season))
        return callback(RunServiceResult::SUCCESS, run);
    RunService::GetUserBestSeasonRun(
        levelId, levelVersion, season, [=, this](RunServiceResult result, std::shared_ptr<Brastel::Run> run) {
            // After a failure nothing is stored, so the next call tries again. The callback still
            // gets the result, and by then a Get finds the run that was stored.
            if (result == RunServiceResult::SUCCESS) seasonRuns[levelId][levelVersion].Set(season, run);
            callback(result, run);
        });
}

void UserRuns::FetchGlobalUserRun(const std::string& levelId, int32_t levelVersion, RunCallback callback) {
    if (auto run = GetGlobalUserRun(levelId, levelVersion)) return callback(RunServiceResult::SUCCESS, run);
    RunService::GetUserBestGlobalRun(
        levelId, levelVersion, [=, this](RunServiceResult result, std::shared_ptr<Brastel::Run> run) {
            if (result == RunServiceResult::SUCCESS) globalRuns[levelId].Set(levelVersion, run);
            callback(result, run);
        });
}

void UserRuns::FetchTagUserTeamSurvivalRun(
    const std::string& levelId, int32_t levelVersion, const std::string& tag,
    TeamSurvivalRunCallback callback) {
    if (auto run = GetTagUserTeamSurvivalRun(levelId, levelVersion, tag))
        return callback(RunServiceResult::SUCCESS, run);
    RunService::GetUserBestTagTeamSurvivalRun(
        levelId, levelVersion, tag, [=, this](RunServiceResult result, std::shared_ptr<TeamSurvivalRun> run) {
            if (result == RunServiceResult::SUCCESS) tagTeamSurvivalRuns[levelId][levelVersion].Set(tag, run);
            callback(result, run);
        });
}

void UserRuns::FetchGlobalUserTeamSurvivalRun(
    const std::string& levelId, int32_t levelVersion, TeamSurvivalRunCallback callback) {
    if (auto run = GetGlobalUserTeamSurvivalRun(levelId, levelVersion))
        return callback(RunServiceResult::SUCCESS, run);
    RunService::GetUserBestGlobalTeamSurvivalRun(
        levelId, levelVersion, [=, this](RunServiceResult result, std::shared_ptr<TeamSurvivalRun> run) {
            if (result == RunServiceResult::SUCCESS) globalTeamSurvivalRuns[levelId].Set(levelVersion, run);
            callback(result, run);
        });
}

void UserRuns::AddUserRun(std::shared_ptr<Brastel::Run> run) {
    // A season of 0 means none. A run can go into both maps, or into neither. Unlike team runs it
    // isn't compared with what is there but replaces it, so the caller has to pass one that counts
    // as the best.
    if (run->season != 0) seasonRuns[run->levelId][run->levelVersion].Set(run->season, run);
    if (run->global) globalRuns[run->levelId].Set(run->levelVersion, run);
}

void UserRuns::AddUserTeamSurvivalRun(std::shared_ptr<TeamSurvivalRun> run) {
    // Each map is judged by itself: a run can be the best of its tag without being the best of
    // all.
    KeepFaster(tagTeamSurvivalRuns[run->levelId][run->levelVersion], run->tag, run);
    KeepFaster(globalTeamSurvivalRuns[run->levelId], run->levelVersion, run);
}

// The id doesn't tell where a run is kept, and one run may be in both maps, so both are searched
// to the end. With its entry gone, the next Fetch asks the servers for the best one that remains.
void UserRuns::DeleteUserRun(const std::string& runId) {
    for (auto& [levelId, versions] : seasonRuns) {
        for (auto& [version, seasons] : versions) RemoveRun(seasons, runId);
    }
    for (auto& [levelId, versions] : globalRuns) RemoveRun(versions, runId);
}

void UserRuns::DeleteUserTeamSurvivalRun(const std::string& runId) {
    for (auto& [levelId, versions] : tagTeamSurvivalRuns) {
        for (auto& [version, tags] : versions) RemoveRun(tags, runId);
    }
    for (auto& [levelId, versions] : globalTeamSurvivalRuns) RemoveRun(versions, runId);
}

void UserRuns::ForgetRuns() {
    seasonRuns.Clear();
    globalRuns.Clear();
    tagTeamSurvivalRuns.Clear();
    globalTeamSurvivalRuns.Clear();
}

}
