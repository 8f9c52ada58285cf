// How far the player has come: the medals of all levels, and the times of the ranked ones.
//
// A medal may be known to the servers, won on this device and not yet sent, or earned by a ranked time; the
// best one counts. References and pointers hold until the session's data change.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "src/shared/level/MedalType.h"

namespace Brastel {

struct LevelProgress;
struct LevelVersionProgress;
struct MedalCountersByType;
struct RankedLevel;
struct RankedLevelParams;
struct RankedLevels;
struct UserProgressPart;
struct UserRanked;
struct UserRankedLevel;
enum class OfficialLevelDifficulty : int32_t;

class PlayerProgress {
public:
    std::vector<std::shared_ptr<UserProgressPart>> UserProgressParts;
    std::shared_ptr<Brastel::RankedLevels> RankedLevels;
    std::vector<RankedLevelParams> AllRankedLevelParams;
    std::shared_ptr<Brastel::UserRanked> UserRanked;
    int RankedPosition = -1;  // -1 until it is known

    MedalType GetLevelMedal(const std::string& levelId, int32_t levelVersion) const;
    LevelProgress& GetLevelProgress(const std::string& levelId);  // made when it is missing, as the next
    LevelVersionProgress& GetLevelVersionProgress(const std::string& levelId, int32_t levelVersion);
    MedalType GetGenerationDifficultyMedal(int32_t generation, OfficialLevelDifficulty difficulty) const;
    MedalType GetGenerationMedal(int32_t generation) const;
    MedalType GetSeasonMedal(int32_t season) const;
    MedalType GetPackMedal(const std::string& packId) const;
    MedalCountersByType GetMedalCounters() const;
    void SendPendingLevelProgress();

    void InitializeRanked();  // asks the servers for them anew
    bool IsRankedLevel(const std::string& levelId) const;
    bool IsRankedLevel(const std::string& levelId, int32_t levelVersion) const;
    int GetRankedLevelCount() const;
    const RankedLevel* TryGetRankedLevel(const std::string& levelId) const;  // in any version
    const RankedLevel* TryGetRankedLevel(const std::string& levelId, int32_t levelVersion) const;
    const RankedLevelParams* TryGetRankedLevelParams(const std::string& levelId, int32_t levelVersion) const;
    const UserRankedLevel* TryGetUserRankedLevel(const std::string& levelId, int32_t levelVersion) const;

protected:
    PlayerProgress();
    ~PlayerProgress();
    void ListRankedLevels();  // after they were replaced
    void ForgetProgress();

private:
    template <class T>
    using ByVersion = OrderedMap<std::string, OrderedMap<int32_t, T>>;  // by level id, then by version

    ByVersion<const RankedLevel*> rankedLevels;
    ByVersion<const RankedLevelParams*> rankedLevelParams;
};

}
