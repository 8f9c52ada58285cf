/*
 * Works out the player's medal for a level, and from that the medals of generations, seasons and
 * packs. A level's medal is the best of three sources: the stored progress parts, the wins still
 * pending on this device and the ranked time. SendPendingLevelProgress takes pending wins to the
 * servers and, once they accept, writes them into the progress parts and drops them from the
 * pending list. Ranked lookups go through two indexes of raw pointers into RankedLevels and
 * AllRankedLevelParams, so ListRankedLevels has to run after each replacement of either.
 */
#include "src/client/session/PlayerProgress.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/NumberText.h"
#include "src/client/backend/calls/RankedService.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/session/Assets.h"
#include "src/client/session/DataController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

// Defined here because the header only declares RankedLevelParams, and a vector of it can be built
// and destroyed only where the type is complete.
PlayerProgress::PlayerProgress() = default;
PlayerProgress::~PlayerProgress() = default;

namespace {

// NONE stands both for a level with nothing pending and for one where only other versions are
// pending.
MedalType GetPendingMedal(const std::string& levelId, int32_t levelVersion) {
    const auto* versions = LocalData::Instance().GetLocalProgress().pendingLevelProgresses.Find(levelId);
    const LocalLevelProgress* progress = versions ? versions->Find(levelVersion) : nullptr;
    return progress ? progress->medalType : MedalType::NONE;
}

// Of the newest version that has one.
MedalType GetLatestMedal(const LevelProgress& progress) {
    int32_t latest = 0;
    MedalType medal{};
    for (const auto& [text, version] : progress.levelVersionProgresses) {
        int32_t number = 0;
        // Versions are keyed by text but compared as numbers, so "10" is newer than "9". Text that
        // is no number is skipped, and so is a version of 0 or less, because the search starts at
        // 0.
        if (!TryParseNumber(text, number) || number <= latest) continue;
        latest = number;
        medal = version.medalType;
    }
    return medal;
}

// Whoever has gold has silver and bronze too. A champion's medal belongs to the ranked levels.
void Count(MedalCounters& counters, MedalType medal) {
    if (medal == MedalType::NONE || medal == MedalType::CHAMPION) return;
    ++counters.bronze;
    // Each comparison adds 0 or 1, so GOLD raises bronze, silver and gold by one and leaves author
    // as it is. This relies on the enum listing the medals in rising order.
    counters.silver += medal >= MedalType::SILVER;
    counters.gold += medal >= MedalType::GOLD;
    counters.author += medal >= MedalType::AUTHOR;
}

// A group of levels is worth its weakest one: with AUTHOR as the highest and levels at GOLD,
// SILVER and AUTHOR, the result is SILVER. An empty group gives the highest itself.
template <class Levels>
MedalType GetLowest(const PlayerProgress& data, const Levels& levels, MedalType highest) {
    for (const auto& level : levels) highest = std::min(highest, data.GetLevelMedal(level.id, level.version));
    return highest;
}

// What earlier versions of the game kept aside becomes pending where it is better than what the server has.
void MoveOldProgress(PlayerProgress& data, LocalProgress& progress) {
    if (progress.localLevelProgresses.IsEmpty()) return;
    Log::Info("migrate deprecated local progress data");
    for (const auto& [levelId, versions] : progress.localLevelProgresses) {
        for (const auto& [version, local] : versions) {
            if (local.medalType > data.GetLevelVersionProgress(levelId, version).medalType) {
                progress.pendingLevelProgresses[levelId][version].medalType = local.medalType;
            }
        }
    }
    // With the old list empty the check at the top returns at once, so the move isn't repeated.
    // One save covers both lists.
    progress.localLevelProgresses.Clear();
    progress.Save();
}

}

MedalType PlayerProgress::GetLevelMedal(const std::string& levelId, int32_t levelVersion) const {
    MedalType stored{}, ranked{};
    for (const auto& part : UserProgressParts) {
        const LevelProgress* progress = part->levelProgresses.Find(levelId);
        const LevelVersionProgress* version =
            progress ? progress->levelVersionProgresses.Find(std::to_string(levelVersion)) : nullptr;
        if (version) stored = version->medalType;  // the last part decides
    }
    const RankedLevel* level = TryGetRankedLevel(levelId, levelVersion);
    const UserRankedLevel* result = TryGetUserRankedLevel(levelId, levelVersion);
    // Takes both the level's definition and the player's own time for this very version. The medal
    // is worked out from the time on each call.
    if (level && result) ranked = level->GetMedalType(result->time);
    // A pending GOLD over a stored SILVER counts as GOLD at once, without waiting for the servers.
    return std::max({GetPendingMedal(levelId, levelVersion), stored, ranked});
}

// Searches all parts before it makes anything, so a level kept in a later part doesn't get a
// second entry in the first. With no parts at all one is created, since the reference must have
// something to refer to.
LevelProgress& PlayerProgress::GetLevelProgress(const std::string& levelId) {
    for (const auto& part : UserProgressParts) {
        if (LevelProgress* progress = part->levelProgresses.Find(levelId)) return *progress;
    }
    if (UserProgressParts.empty()) UserProgressParts.push_back(std::make_shared<UserProgressPart>());
    return UserProgressParts.front()->levelProgresses[levelId];
}

LevelVersionProgress& PlayerProgress::GetLevelVersionProgress(
    const std::string& levelId, int32_t levelVersion) {
    return GetLevelProgress(levelId).levelVersionProgresses[std::to_string(levelVersion)];
}

// A generation that the catalogue doesn't have gives NONE rather than the AUTHOR that an empty
// group would.
MedalType PlayerProgress::GetGenerationDifficultyMedal(
    int32_t generation, OfficialLevelDifficulty difficulty) const {
    const OfficialLevels* levels = GetCatalogues().levels.officialLevels.Find(generation);
    return levels ? GetLowest(*this, levels->OfDifficulty(difficulty), MedalType::AUTHOR) : MedalType::NONE;
}

MedalType PlayerProgress::GetGenerationMedal(int32_t generation) const {
    MedalType medal = GetGenerationDifficultyMedal(generation, OfficialLevelDifficulty::EASY);
    for (auto [feature, difficulty] :
         {std::pair(Feature::MEDIUM_LEVELS, OfficialLevelDifficulty::MEDIUM),
          std::pair(Feature::HARD_LEVELS, OfficialLevelDifficulty::HARD)}) {
        // Medium and hard levels count only when the player has their feature. With easy at AUTHOR
        // and medium at SILVER, the generation shows AUTHOR without MEDIUM_LEVELS and SILVER with
        // it. The session's inventory has to be there by now.
        if (Contains(Session().UserInventory->features, feature))
            medal = std::min(medal, GetGenerationDifficultyMedal(generation, difficulty));
    }
    return medal;
}

MedalType PlayerProgress::GetSeasonMedal(int32_t season) const {
    const std::vector<StockLevel>* levels = GetCatalogues().levels.seasonLevels.Find(season);
    return levels ? GetLowest(*this, *levels, MedalType::AUTHOR) : MedalType::NONE;
}

MedalType PlayerProgress::GetPackMedal(const std::string& packId) const {
    // RankedLevels is null until the servers have answered and again after ForgetProgress; the
    // pack then counts as unknown.
    const RankedLevelPack* pack =
        RankedLevels ? FindBy(RankedLevels->packs, &RankedLevelPack::id, packId) : nullptr;
    return pack ? GetLowest(*this, pack->levels, MedalType::CHAMPION) : MedalType::NONE;
}

// Counts stored progress only, one medal for each level entry. Pending wins and ranked times are
// left out until they are part of it.
MedalCountersByType PlayerProgress::GetMedalCounters() const {
    const StockLevels& levels = GetCatalogues().levels;
    MedalCountersByType counters;
    for (const auto& part : UserProgressParts) {
        for (const auto& [levelId, progress] : part->levelProgresses) {
            if (Assets::IsEventLevel(levelId)) continue;
            Count(
                levels.IsSeasonLevel(levelId) ? counters.season
                : levels.Find(levelId)        ? counters.stock
                                              : counters.uploaded,
                GetLatestMedal(progress));
        }
    }
    return counters;
}

void PlayerProgress::SendPendingLevelProgress() {
    LocalProgress& progress = LocalData::Instance().GetLocalProgress();
    // Comes before the check for emptiness, so that old wins go out with the same request.
    MoveOldProgress(*this, progress);
    if (progress.pendingLevelProgresses.IsEmpty()) return;
    Log::Info("update user progress");
    UserService::UpdateUserProgress(
        progress.pendingLevelProgresses,
        [this, sent = progress.pendingLevelProgresses](UserServiceResult result) {
            // After a failure the entries stay pending, and the next call sends them again.
            if (result != UserServiceResult::SUCCESS) return;
            // What was won meanwhile stays.
            LocalProgress& progress = LocalData::Instance().GetLocalProgress();
            for (const auto& [levelId, versions] : sent) {
                auto* pending = progress.pendingLevelProgresses.Find(levelId);
                for (const auto& [version, local] : versions) {
                    MedalType& known = GetLevelVersionProgress(levelId, version).medalType;
                    known = std::max(known, local.medalType);  // another device may have done better
                    const LocalLevelProgress* now = pending ? pending->Find(version) : nullptr;
                    // If SILVER was sent and GOLD was won before the answer, the two differ and
                    // GOLD stays for the next call. If it is still SILVER, the entry is done with.
                    if (now && now->medalType == local.medalType) pending->Remove(version);
                }
                if (pending && pending->IsEmpty()) progress.pendingLevelProgresses.Remove(levelId);
            }
            // Has to follow the loop, since the counters read the progress that the loop has just
            // raised.
            Session().User->medals = GetMedalCounters();
            progress.Save();
        });
}

void PlayerProgress::InitializeRanked() {
    RankedService::InitializeRanked(
        [this](
            RankedServiceResult result, std::shared_ptr<Brastel::RankedLevels> levels,
            std::vector<RankedLevelParams> params, std::shared_ptr<Brastel::UserRanked> own) {
            // A failed request leaves the earlier ranked data and their indexes as they were.
            if (result != RankedServiceResult::SUCCESS) return;
            RankedLevels = std::move(levels);
            AllRankedLevelParams = std::move(params);
            UserRanked = std::move(own);
            // The indexes still point into the data just replaced, so they are rebuilt before
            // anything can look a level up.
            ListRankedLevels();
        });
}

bool PlayerProgress::IsRankedLevel(const std::string& levelId) const {
    return TryGetRankedLevel(levelId) != nullptr;
}

bool PlayerProgress::IsRankedLevel(const std::string& levelId, int32_t levelVersion) const {
    return TryGetRankedLevel(levelId, levelVersion) != nullptr;
}

int PlayerProgress::GetRankedLevelCount() const {
    size_t count = 0;
    if (RankedLevels) {
        for (const RankedLevelPack& pack : RankedLevels->packs) count += pack.levels.size();
    }
    return int(count);
}

const RankedLevel* PlayerProgress::TryGetRankedLevel(const std::string& levelId) const {
    const auto* versions = rankedLevels.Find(levelId);
    // Takes the first version in the map. There is one, because ListRankedLevels makes an inner
    // map only to put a version into it.
    return versions ? versions->begin()->value : nullptr;
}

const RankedLevel* PlayerProgress::TryGetRankedLevel(const std::string& levelId, int32_t levelVersion) const {
    const auto* versions = rankedLevels.Find(levelId);
    return versions ? versions->GetOr(levelVersion, nullptr) : nullptr;
}

const RankedLevelParams* PlayerProgress::TryGetRankedLevelParams(
    const std::string& levelId, int32_t levelVersion) const {
    const auto* versions = rankedLevelParams.Find(levelId);
    return versions ? versions->GetOr(levelVersion, nullptr) : nullptr;
}

const UserRankedLevel* PlayerProgress::TryGetUserRankedLevel(
    const std::string& levelId, int32_t levelVersion) const {
    const auto* versions = UserRanked ? UserRanked->levels.Find(levelId) : nullptr;
    return versions ? versions->Find(levelVersion) : nullptr;
}

// The pointers lead straight into the packs and the params vector, so adding to or replacing those
// calls for another run. Without RankedLevels the level index just ends up empty.
void PlayerProgress::ListRankedLevels() {
    rankedLevels.Clear();
    if (RankedLevels) {
        for (const RankedLevelPack& pack : RankedLevels->packs) {
            for (const RankedLevel& level : pack.levels) rankedLevels[level.id].Set(level.version, &level);
        }
    }
    rankedLevelParams.Clear();
    for (const RankedLevelParams& params : AllRankedLevelParams) {
        rankedLevelParams[params.id].Set(params.version, &params);
    }
}

void PlayerProgress::ForgetProgress() {
    UserProgressParts.clear();
    UserRanked = nullptr;
    RankedLevels = nullptr;
    AllRankedLevelParams.clear();
    // With its sources gone this only empties the indexes, which would otherwise keep pointers to
    // freed levels.
    ListRankedLevels();
}

}
