// How far the player has come in the levels.
#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/TextHash.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/NumberText.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/session/Assets.h"
#include "src/client/session/DataController.h"
#include "src/client/session/platform/NotificationController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

namespace {

// Looks up the level first and the version second. A miss at either step gives NONE, so
// GetLevelMedal can put the answer into its maximum without a check of its own.
MedalType GetPendingMedal(const std::string& levelId, int32_t levelVersion) {
    const auto* versions = LocalData::Instance().GetLocalProgress().pendingLevelProgresses.Find(levelId);
    const LocalLevelProgress* progress = versions ? versions->Find(levelVersion) : nullptr;
    return progress ? progress->medalType : MedalType::NONE;
}

// Of the newest version that has one.
MedalType GetLatestMedal(const LevelProgress& progress) {
    // Starting at 0 means that versions of zero or below are never picked. If no key qualifies,
    // the value-initialized medal is returned.
    int32_t latest = 0;
    MedalType medal{};
    for (const auto& [text, version] : progress.levelVersionProgresses) {
        int32_t number = 0;
        // The keys are text, so they are compared as numbers and not in the order of the map. With
        // "9" and "10" the medal of version 10 wins, although "10" sorts before "9" as text. A key
        // that isn't a number is passed over.
        if (!TryParseNumber(text, number) || number <= latest) continue;
        latest = number;
        medal = version.medalType;
    }
    return medal;
}

// Whoever has gold has silver and bronze too. A champion's medal belongs to the ranked levels.
void Count(MedalCounters& counters, MedalType medal) {
    if (medal == MedalType::NONE || medal == MedalType::CHAMPION) return;
    // Each comparison adds 0 or 1. A GOLD medal raises bronze, silver and gold by one and leaves
    // author alone. This relies on the enumerators of MedalType rising with the worth of the
    // medal, as do the minimum and maximum taken elsewhere here.
    ++counters.bronze;
    counters.silver += medal >= MedalType::SILVER;
    counters.gold += medal >= MedalType::GOLD;
    counters.author += medal >= MedalType::AUTHOR;
}

// The weakest medal decides for the whole set. From AUTHOR, levels with gold, silver and author
// give silver, and one level without a medal brings the result down to NONE. The starting value is
// also the upper limit, and it comes back unchanged for an empty list.
template <class Levels>
MedalType GetLowest(const DataController& data, const Levels& levels, MedalType highest) {
    for (const auto& level : levels) highest = std::min(highest, data.GetLevelMedal(level.id, level.version));
    return highest;
}

// What earlier versions of the game kept aside becomes pending where it is better than what the server has.
void MoveOldProgress(DataController& data, LocalProgress& progress) {
    if (progress.localLevelProgresses.IsEmpty()) return;
    Log::Info("migrate deprecated local progress data");
    for (const auto& [levelId, versions] : progress.localLevelProgresses) {
        for (const auto& [version, local] : versions) {
            // GetLevelVersionProgress creates a missing entry, so a level the server knows nothing
            // of is compared with a fresh one here.
            if (local.medalType > data.GetLevelVersionProgress(levelId, version).medalType) {
                progress.pendingLevelProgresses[levelId][version].medalType = local.medalType;
            }
        }
    }
    // The old records are dropped and saved at once, so the next call returns at the first check
    // and nothing is moved twice.
    progress.localLevelProgresses.Clear();
    progress.Save();
}

}

// Takes the best of three sources: medals still waiting to be sent, those in the progress parts,
// and the one that follows from the player's ranked time. A medal just won therefore shows before
// the server has confirmed it.
MedalType DataController::GetLevelMedal(const std::string& levelId, int32_t levelVersion) const {
    MedalType stored{}, ranked{};
    for (const auto& part : UserProgressParts) {
        const LevelProgress* progress = part->levelProgresses.Find(levelId);
        const LevelVersionProgress* version =
            progress ? progress->levelVersionProgresses.Find(std::to_string(levelVersion)) : nullptr;
        if (version) stored = version->medalType;  // the last part decides
    }
    // Both lookups may give null, for a level that isn't ranked or one without a result. Only with
    // both can a medal be worked out from the time, otherwise ranked keeps its initial value.
    const RankedLevel* level = TryGetRankedLevel(levelId, levelVersion);
    const UserRankedLevel* result = TryGetUserRankedLevel(levelId, levelVersion);
    if (level && result) ranked = level->GetMedalType(result->time);
    return std::max({GetPendingMedal(levelId, levelVersion), stored, ranked});
}

// Gives a reference into the part that holds the level, so what the caller writes there changes
// the session's own data. A level found in no part is added to the first one.
LevelProgress& DataController::GetLevelProgress(const std::string& levelId) {
    for (const auto& part : UserProgressParts) {
        if (LevelProgress* progress = part->levelProgresses.Find(levelId)) return *progress;
    }
    // Without a part there would be no front to add the level to.
    if (UserProgressParts.empty()) UserProgressParts.push_back(std::make_shared<UserProgressPart>());
    return UserProgressParts.front()->levelProgresses[levelId];
}

// The versions are keyed by text, so the number has to be converted just as GetLevelMedal does it.
// Asking for a missing version creates it, so this isn't a plain read. Use GetLevelMedal where
// nothing may change.
LevelVersionProgress& DataController::GetLevelVersionProgress(const std::string& levelId,
                                                              int32_t levelVersion) {
    return GetLevelProgress(levelId).levelVersionProgresses[std::to_string(levelVersion)];
}

MedalType DataController::GetGenerationDifficultyMedal(int32_t generation,
                                                       OfficialLevelDifficulty difficulty) const {
    const OfficialLevels* levels = GetCatalogues().levels.officialLevels.Find(generation);
    return levels ? GetLowest(*this, levels->OfDifficulty(difficulty), MedalType::AUTHOR) : MedalType::NONE;
}

// The easy levels count for everybody, the medium and hard ones only once their feature is in the
// inventory. With gold on easy, silver on medium and no HARD_LEVELS feature the result is silver,
// whatever the hard levels would give. UserInventory must be there.
MedalType DataController::GetGenerationMedal(int32_t generation) const {
    MedalType medal = GetGenerationDifficultyMedal(generation, OfficialLevelDifficulty::EASY);
    for (auto [feature, difficulty] : {std::pair(Feature::MEDIUM_LEVELS, OfficialLevelDifficulty::MEDIUM),
                                       std::pair(Feature::HARD_LEVELS, OfficialLevelDifficulty::HARD)}) {
        if (Contains(UserInventory->features, feature))
            medal = std::min(medal, GetGenerationDifficultyMedal(generation, difficulty));
    }
    return medal;
}

MedalType DataController::GetSeasonMedal(int32_t season) const {
    const std::vector<StockLevel>* levels = GetCatalogues().levels.seasonLevels.Find(season);
    return levels ? GetLowest(*this, *levels, MedalType::AUTHOR) : MedalType::NONE;
}

// Starts from CHAMPION, unlike the generations and seasons, because ranked levels can give that
// medal and AUTHOR would cap it. The result is NONE while RankedLevels isn't set or when no pack
// has this id.
MedalType DataController::GetPackMedal(const std::string& packId) const {
    const RankedLevelPack* pack =
        RankedLevels ? FindBy(RankedLevels->packs, &RankedLevelPack::id, packId) : nullptr;
    return pack ? GetLowest(*this, pack->levels, MedalType::CHAMPION) : MedalType::NONE;
}

// Counts only what is in the progress parts. Pending medals and ranked times are left out, so
// these numbers can lag behind GetLevelMedal until a sending has succeeded.
MedalCountersByType DataController::GetMedalCounters() const {
    const StockLevels& levels = GetCatalogues().levels;
    MedalCountersByType counters;
    for (const auto& part : UserProgressParts) {
        for (const auto& [levelId, progress] : part->levelProgresses) {
            if (Assets::IsEventLevel(levelId)) continue;
            Count(levels.IsSeasonLevel(levelId) ? counters.season
                  : levels.Find(levelId)        ? counters.stock
                                                : counters.uploaded,
                  GetLatestMedal(progress));
        }
    }
    return counters;
}

// Old progress is moved first so that it goes out in the same call. After a failure the pending
// medals stay as they are, and the next call sends them again.
void DataController::SendPendingLevelProgress() {
    LocalProgress& progress = LocalData::Instance().GetLocalProgress();
    MoveOldProgress(*this, progress);
    if (progress.pendingLevelProgresses.IsEmpty()) return;
    Log::Info("update user progress");
    UserService::UpdateUserProgress(
        progress.pendingLevelProgresses,
        InThisSession([this, sent = progress.pendingLevelProgresses](UserServiceResult result) {
            if (result != UserServiceResult::SUCCESS) return;
            // What was won meanwhile stays.
            LocalProgress& progress = LocalData::Instance().GetLocalProgress();
            // Goes through the copy made when sending, not the present list, which may have grown
            // or improved since.
            for (const auto& [levelId, versions] : sent) {
                auto* pending = progress.pendingLevelProgresses.Find(levelId);
                for (const auto& [version, local] : versions) {
                    GetLevelVersionProgress(levelId, version).medalType = local.medalType;
                    const LocalLevelProgress* now = pending ? pending->Find(version) : nullptr;
                    // Only an unchanged medal is done with. If silver was sent and gold was won
                    // before the answer came, silver is entered as the server's and gold stays
                    // pending for the next call.
                    if (now && now->medalType == local.medalType) pending->Remove(version);
                }
                // A level left with no versions would keep the list from being empty, and the next
                // call would send it for nothing.
                if (pending && pending->IsEmpty()) progress.pendingLevelProgresses.Remove(levelId);
            }
            // Has to follow the loop, since the counters are made from the progress it has just
            // updated.
            User->medals = GetMedalCounters();
            progress.Save();
        }));
}

// Needs both User and UserInventory to be set, as they are read without a check.
void DataController::UpdateUserProperties() {
    const AuthUser* account = Auth::Instance().CurrentUser();
    // Without a signed-in account each provider is reported as "false".
    const auto isLinked = [&](const char* provider) {
        return account && account->HasProvider(provider) ? "true" : "false";
    };
    // There may be no controller yet, which is reported like a missing permission.
    const auto* notifications = NotificationController::FindInstance();
    const std::string& campaign = User->attribution.campaign;
    const std::string campaignHash = campaign.empty() ? "" : std::to_string(TextHash(campaign));
    using namespace Analytics;
    // All values are turned into text, numbers included. The campaign goes out under several
    // names, and its hash under two.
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

}
