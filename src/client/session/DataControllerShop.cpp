// What the shop, the club league and the ranked levels ask of the session.
#include <algorithm>

#include "engine/base/Log.h"
#include "src/client/backend/calls/RankedService.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/economy/Offer.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"

namespace Brastel {

// An offer is over at the very moment of its end date, and having it either purchased or received
// rules it out.
static bool IsOffered(const Offer& offer, const UserInventory& inventory) {
    return offer.endDate > DateTime::Now() && !Contains(inventory.purchasedOffers, offer.id) &&
           !Contains(inventory.receivedOffers, offer.id);
}

std::vector<Offer> DataController::GetActiveSpecialOffers() const {
    std::vector<Offer> active;
    for (const Offer& offer : Offers) {
        // Both the app version and the offer id must match. A forced offer is then listed whatever
        // its end date, its group or the player's earlier purchases say.
        const bool isForced = GameSettings->forceAvailableAppVersion == APP_VERSION &&
                              GameSettings->forceAvailableOfferId == offer.id;
        if (isForced || (offer.group.empty() && IsOffered(offer, *UserInventory))) active.push_back(offer);
    }
    return active;
}

std::vector<Offer> DataController::GetAllActiveSingleOffers() const { return GetActiveSpecialOffers(); }

// The counterpart of GetActiveSpecialOffers for offers that carry a group name. A group comes into
// being with its first available offer, so none of the lists returned is empty.
std::vector<std::vector<Offer>> DataController::GetActiveOfferGroups() const {
    OrderedMap<std::string, std::vector<Offer>> groups;
    for (const Offer& offer : Offers) {
        if (!offer.group.empty() && IsOffered(offer, *UserInventory)) groups[offer.group].push_back(offer);
    }
    std::vector<std::vector<Offer>> lists;
    // The map is local and not used again, so the offers can be moved out of it.
    for (auto& [name, offers] : groups) lists.push_back(std::move(offers));
    return lists;
}

// Gets the new daily offers and skins as soon as their time has come. The backend may be a little late.
Routine DataController::CheckShopOffers() {
    // Runs until it is stopped from outside and looks at the dates about once a second. The count
    // of failures lives across the rounds, while time and inventory are read anew in each.
    for (int failures = 0;;) {
        const DateTime now = DateTime::Now();
        const Brastel::UserInventory& own = *UserInventory;
        // Offers and skins have dates of their own, and either can make a check due. An empty list
        // never does, whatever its date.
        const bool isDue = (!own.dailyOffers.empty() && own.nextDailyOfferRefreshDate <= now) ||
                           (!own.skinOffers.empty() && own.nextSkinOfferRefreshDate <= now);
        if (isDue) {
            Log::Info("checking shop offers");
            // Holds nothing until the answer is there, then whether it brought something new. It
            // is shared because the callback and this routine both need it and neither can count
            // on the other still being around.
            auto hasChanged = std::make_shared<std::optional<bool>>();
            UserService::CheckShopOffers(
                InThisSession([=, this](UserServiceResult result, bool areNew,
                                        std::shared_ptr<Brastel::UserInventory> latest) {
                    *hasChanged = result == UserServiceResult::SUCCESS && areNew && latest;
                    // A successful answer without new offers counts as a failure too, so a backend
                    // that is a little late gets asked again.
                    if (!**hasChanged) return;
                    UserInventory->UpdateShopOffers(*latest);
                    if (auto* shop = MenuTabs::FindOpen<ShopPanelBase>()) shop->UpdateUI();
                }));
            Until answered([hasChanged] { return hasChanged->has_value(); });
            co_await std::move(answered);
            if (**hasChanged) {
                Log::Info("shop offers changed");
                failures = 0;
            } else {
                ++failures;
                Log::Info("checking shop offers failed, attempt " + std::to_string(failures));
                // The wait doubles with each failure: 2 seconds after the first, 4 after the
                // second, 8 after the third, and 64 from the sixth on. The limit also keeps the
                // shift small. The second at the end of the round comes on top.
                co_await RealSeconds(1 << std::min(failures, 6));
            }
        }
        co_await RealSeconds(1);
    }
}

bool DataController::IsLevelActiveInClubLeague(const std::string& levelId) const {
    return CurrentClubLeagueSeason &&
           FindBy(CurrentClubLeagueSeason->levels, &ClubLeagueLevel::id, levelId) != nullptr;
}

// The order matters: ClubData is checked before anything is read from it. The level must be in the
// current season, the club must take part, and the player must be allowed to.
bool DataController::IsUserParticipatingInClubLeague(const std::string& levelId) const {
    return IsLevelActiveInClubLeague(levelId) && ClubData && ClubData->club.league.participating &&
           ClubData->canParticipateInClubLeague;
}

void DataController::InitializeRanked() {
    RankedService::InitializeRanked(InThisSession(
        [this](RankedServiceResult result, std::shared_ptr<Brastel::RankedLevels> levels,
               std::vector<RankedLevelParams> params, std::shared_ptr<Brastel::UserRanked> own) {
            // After a failure the earlier ranked data stays in place.
            if (result != RankedServiceResult::SUCCESS) return;
            RankedLevels = std::move(levels);
            AllRankedLevelParams = std::move(params);
            UserRanked = std::move(own);
            // Comes after all three have been replaced, so that it never sees new levels next to
            // old parameters or results.
            ProcessData();
        }));
}

bool DataController::IsRankedLevel(const std::string& levelId) const {
    return TryGetRankedLevel(levelId) != nullptr;
}

bool DataController::IsRankedLevel(const std::string& levelId, int32_t levelVersion) const {
    return TryGetRankedLevel(levelId, levelVersion) != nullptr;
}

// Adds up the packs, and gives 0 while there are no ranked levels.
int DataController::GetRankedLevelCount() const {
    size_t count = 0;
    if (RankedLevels) {
        for (const RankedLevelPack& pack : RankedLevels->packs) count += pack.levels.size();
    }
    return int(count);
}

// Takes the first version in the order of the dictionary. It is read without a check, so a level
// may only be in the dictionary with at least one version.
const RankedLevel* DataController::TryGetRankedLevel(const std::string& levelId) const {
    const auto* versions = rankedLevelDictionary.Find(levelId);
    return versions ? versions->begin()->value : nullptr;
}

// Wants exactly this version. A level that is ranked in another one gives null.
const RankedLevel* DataController::TryGetRankedLevel(const std::string& levelId, int32_t levelVersion) const {
    const auto* versions = rankedLevelDictionary.Find(levelId);
    return versions ? versions->GetOr(levelVersion, nullptr) : nullptr;
}

const RankedLevelParams* DataController::TryGetRankedLevelParams(const std::string& levelId,
                                                                 int32_t levelVersion) const {
    const auto* versions = rankedLevelParamsDictionary.Find(levelId);
    return versions ? versions->GetOr(levelVersion, nullptr) : nullptr;
}

// Null stands for no ranked data yet as well as for no result in this version. The pointer leads
// into UserRanked, so don't keep it beyond the next InitializeRanked.
const UserRankedLevel* DataController::TryGetUserRankedLevel(const std::string& levelId,
                                                             int32_t levelVersion) const {
    const auto* versions = UserRanked ? UserRanked->levels.Find(levelId) : nullptr;
    return versions ? versions->Find(levelVersion) : nullptr;
}

}
