// The player's best runs as the servers keep them: of a season, of all time, and together with a team.
//
// Get… looks up what was fetched. Fetch… asks the servers when there is nothing, and calls back at once
// otherwise.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/data/OrderedMap.h"

namespace Brastel {

struct Run;
struct TeamSurvivalRun;
enum class RunServiceResult : int32_t;

class UserRuns {
public:
    using RunCallback = std::function<void(RunServiceResult, std::shared_ptr<Brastel::Run>)>;
    using TeamSurvivalRunCallback = std::function<void(RunServiceResult, std::shared_ptr<TeamSurvivalRun>)>;

    std::shared_ptr<Brastel::Run> GetSeasonUserRun(
        const std::string& levelId, int32_t levelVersion, int32_t season) const;
    std::shared_ptr<Brastel::Run> GetGlobalUserRun(const std::string& levelId, int32_t levelVersion) const;
    std::shared_ptr<TeamSurvivalRun> GetTagUserTeamSurvivalRun(
        const std::string& levelId, int32_t levelVersion, const std::string& tag) const;
    std::shared_ptr<TeamSurvivalRun> GetGlobalUserTeamSurvivalRun(
        const std::string& levelId, int32_t levelVersion) const;
    void FetchSeasonUserRun(
        const std::string& levelId, int32_t levelVersion, int32_t season, RunCallback callback);
    void FetchGlobalUserRun(const std::string& levelId, int32_t levelVersion, RunCallback callback);
    void FetchTagUserTeamSurvivalRun(
        const std::string& levelId, int32_t levelVersion, const std::string& tag,
        TeamSurvivalRunCallback callback);
    void FetchGlobalUserTeamSurvivalRun(
        const std::string& levelId, int32_t levelVersion, TeamSurvivalRunCallback callback);

    void AddUserRun(std::shared_ptr<Brastel::Run> run);  // one that the servers have accepted
    void AddUserTeamSurvivalRun(std::shared_ptr<TeamSurvivalRun> run);
    void DeleteUserRun(const std::string& runId);
    void DeleteUserTeamSurvivalRun(const std::string& runId);

protected:
    void ForgetRuns();

private:
    template <class T>
    using ByVersion = OrderedMap<std::string, OrderedMap<int32_t, T>>;  // by level id, then by version

    ByVersion<OrderedMap<int32_t, std::shared_ptr<Brastel::Run>>> seasonRuns;
    ByVersion<std::shared_ptr<Brastel::Run>> globalRuns;
    ByVersion<OrderedMap<std::string, std::shared_ptr<TeamSurvivalRun>>> tagTeamSurvivalRuns;
    ByVersion<std::shared_ptr<TeamSurvivalRun>> globalTeamSurvivalRuns;
};

}
