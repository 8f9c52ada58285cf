/*
 * Filters the offers that the servers have sent down to those the player can still get, and swaps
 * in new daily offers and skins when their refresh date has passed. The lists are worked out at
 * each call from Offers, the session's inventory and the server's clock, so none of them is kept.
 * Offers with a group come out apart from those without one. The routine writes to the session's
 * inventory and then has an open shop redraw itself.
 */
#include "src/client/session/economy/SpecialOffers.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/economy/Offer.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

namespace {

// The comparison is strict, so an offer is already gone at the very moment of its endDate.
bool IsOffered(const Offer& offer, const UserInventory& inventory) {
    return offer.endDate > ServerTime::Now() && !Contains(inventory.purchasedOffers, offer.id) &&
           !Contains(inventory.receivedOffers, offer.id);
}

}

SpecialOffers::SpecialOffers() = default;
SpecialOffers::~SpecialOffers() = default;

std::vector<Offer> SpecialOffers::GetActiveSpecialOffers() const {
    std::vector<Offer> active;
    for (const Offer& offer : Offers) {
        // The settings can force one offer upon one app version. It is then listed even when it
        // has expired, was bought or belongs to a group.
        const bool isForced = Session().GameSettings->forceAvailableAppVersion == APP_VERSION &&
                              Session().GameSettings->forceAvailableOfferId == offer.id;
        if (isForced || (offer.group.empty() && IsOffered(offer, *Session().UserInventory)))
            active.push_back(offer);
    }
    return active;
}

std::vector<Offer> SpecialOffers::GetAllActiveSingleOffers() const { return GetActiveSpecialOffers(); }

std::vector<std::vector<Offer>> SpecialOffers::GetActiveOfferGroups() const {
    // A group gets its entry with its first offer that can still be had, so none of the returned
    // lists is empty. The names serve only for gathering and are dropped.
    OrderedMap<std::string, std::vector<Offer>> groups;
    for (const Offer& offer : Offers) {
        if (!offer.group.empty() && IsOffered(offer, *Session().UserInventory))
            groups[offer.group].push_back(offer);
    }
    std::vector<std::vector<Offer>> lists;
    for (auto& [name, offers] : groups) lists.push_back(std::move(offers));
    return lists;
}

// The servers may be a little late.
Routine SpecialOffers::CheckShopOffers() {
    for (int failures = 0;;) {
        const DateTime now = ServerTime::Now();
        const UserInventory& own = *Session().UserInventory;
        // An empty list is never due, whatever its date says.
        const bool isDue = (!own.dailyOffers.empty() && own.nextDailyOfferRefreshDate <= now) ||
                           (!own.skinOffers.empty() && own.nextSkinOfferRefreshDate <= now);
        if (isDue) {
            Log::Info("checking shop offers");
            // Shared with the callback, as the answer comes later. Empty: no answer yet; false: a
            // failure or nothing new; true: the inventory has been updated.
            auto hasChanged = std::make_shared<std::optional<bool>>();
            UserService::CheckShopOffers(
                [hasChanged](UserServiceResult result, bool areNew, std::shared_ptr<UserInventory> latest) {
                    *hasChanged = result == UserServiceResult::SUCCESS && areNew && latest;
                    if (!**hasChanged) return;
                    Session().UserInventory->UpdateShopOffers(*latest);
                    if (auto* shop = MenuTabs::FindOpen<ShopPanelBase>()) shop->UpdateUI();
                });
            Until answered([hasChanged] { return hasChanged->has_value(); });
            co_await std::move(answered);
            if (**hasChanged) {
                Log::Info("shop offers changed");
                failures = 0;
            } else {
                ++failures;
                Log::Info("checking shop offers failed, attempt " + std::to_string(failures));
                // Waits longer after each attempt without new offers: 2 seconds after the first, 4
                // after the second, and 64 from the sixth on. The second below comes on top.
                co_await RealSeconds(1 << std::min(failures, 6));
            }
        }
        co_await RealSeconds(1);
    }
}

}
