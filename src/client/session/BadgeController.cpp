/*
 * Counts what is new under string keys and adds the counts up for the places above them. Changes
 * go into one map, from which UpdateAlerts() recomputes the sums before it raises OnAlertsChanged.
 * When the session's data is ready, Load() starts from the saved counts, adds what the player
 * hasn't seen yet, and runs Check(), which looks once a second for what changes with time. Dots
 * derived from the lists of seen things aren't saved, since each load works them out again.
 */
#include "src/client/session/BadgeController.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/economy/Offer.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/records/social/Friendship.h"

namespace Brastel {

REGISTER_COMPONENT(BadgeController)

namespace {

// What sums up others: all keys that begin with the prefix, and the named ones, which stand above.
struct Sum {
    const char* key;
    // Empty for a sum that only adds up named keys.
    const char* prefix;  // ends in "_", as no other key does
    std::vector<const char*> keys = {};
};

// The order matters: UpdateAlerts() goes through the list once, so a sum must stand after the sums
// it names. If "play" stood before "friends", it would add the value that "friends" had in the
// previous pass.
const std::vector<Sum>& Sums() {
    static const std::vector<Sum> sums{
        {"playerIcons", "playerIcons_"},
        {"trophyRoadRewards", "trophyRoadRewards_"},
        {"favoriteBadges", "favoriteBadges_"},
        {"nonFavoriteBadges", "nonFavoriteBadges_"},
        {"profileShowcases", "profileShowcases_"},
        {"profileBackgrounds", "profileBackgrounds_"},
        {"profile", "", {"favoriteBadges", "nonFavoriteBadges", "profileShowcases", "profileBackgrounds"}},
        {"friendInvitations", "friendInvitations_"},
        {"friends", "", {"groupEvents", "friendInvitations"}},
        {"play", "", {"playerIcons", "trophyRoadRewards", "profile", "friends"}},
        {"emotes", "emotes_"},
        {"lobby", "", {"lobbyEvents"}},
        {"skins", "skins_"},
        {"gliderSkins", "gliderSkins_"},
        {"hookSkins", "hookSkins_"},
        {"allSkins", "", {"skins", "gliderSkins", "hookSkins"}},
        {"blueprints", "blueprints_"},
        {"materials", "materials_", {"scraps"}},
        {"collection", "", {"allSkins", "blueprints", "materials"}},
        {"offers", "offers_"},
        {"offerGroups", "offerGroups_"},
        {"platinumSkins", "platinumSkins_"},
        {"starSkins", "starSkins_"},
        {"shop", "", {"offers", "offerGroups", "dailyOffers", "skinOffers", "platinumSkins", "starSkins"}},
        {"clubInvitations", "clubInvitations_"},
        {"clubInfo", "", {"clubChannelEvents"}},
        {"club", "", {"newClub", "clubInvitations", "clubInfo"}},
        {"activeEvents", "activeEvents_"},
        {"upcomingEvents", "upcomingEvents_"},
        {"events", "", {"activeEvents", "upcomingEvents"}},
    };
    return sums;
}

}

int BadgeController::GetAlert(std::string_view key) const { return alerts.GetOr(key, 0); }

void BadgeController::SetAlert(const std::string& key, int value, bool persistent) {
    const int* old = alerts.Find(key);
    // An unchanged value is neither saved nor announced. ShowOnly() relies on this, as it sets the
    // same keys to 1 every second.
    if (old && *old == value) return;
    alerts.Set(key, value);
    if (persistent) {
        LocalData::Instance().alerts.Set(key, value);
        LocalData::Save();
    }
    UpdateAlerts();
}

void BadgeController::IncreaseAlert(const std::string& key, int increase, bool persistent) {
    // A persistent increase saves the whole new count: 2 and an increase of 1 save 3, even if the
    // 2 wasn't saved before.
    SetAlert(key, GetAlert(key) + increase, persistent);
}

// Clearing a sum such as "skins" has no effect of its own, since UpdateAlerts() computes it anew;
// what it adds up must be cleared, as with ClearAlerts("skins_").
void BadgeController::ClearAlert(const std::string& key) {
    alerts.Set(key, 0);
    if (LocalData::Instance().alerts.Remove(key)) LocalData::Save();
    UpdateAlerts();
}

void BadgeController::ClearAlerts(std::string_view keyPrefix) {
    bool wasSaved = false;
    // Counts are set to 0 in place, so nothing is inserted into the map during the loop. Saving
    // and announcing wait for the end: ten keys cost at most one save and one event.
    for (auto& [key, count] : alerts) {
        if (!key.starts_with(keyPrefix)) continue;
        count = 0;
        if (LocalData::Instance().alerts.Remove(key)) wasSaved = true;
    }
    if (wasSaved) LocalData::Save();
    UpdateAlerts();
}

// With skins_a, skins_b and gliderSkins_c at 1, "skins" becomes 2, "gliderSkins" 1 and "allSkins"
// 3, and "collection" also 3 if nothing else in it is new.
void BadgeController::UpdateAlerts() {
    for (const Sum& sum : Sums()) {
        int count = 0;
        for (const char* key : sum.keys) count += GetAlert(key);
        if (*sum.prefix) {
            for (const auto& [key, value] : alerts) {
                if (key.starts_with(sum.prefix)) count += value;
            }
        }
        // Stored after the loop over alerts has ended, since the first Set() of a sum adds a key
        // to that map.
        alerts.Set(sum.key, count);
    }
    OnAlertsChanged.Raise();
}

void BadgeController::OnStart() {
    DataController& data = Session();
    data.OnDataInitialized.Add(this, [this] { Load(); });
    // Check() reads the session's data, so it has to stop when that is shut down.
    data.OnDataShutdown.Add(this, [this] { StopRoutines(); });
    // If the data was ready before the subscription, its event has passed and the load must start
    // here.
    if (data.Initialized) Load();
}

void BadgeController::Load() {
    // Without this, a second initialization would leave two Check() loops running.
    StopRoutines();
    // Replaces the whole map, so dots of an earlier session that weren't saved vanish.
    alerts = LocalData::Instance().alerts;
    // LoadFromUserData() may find nothing to set, so the sums of the saved counts are worked out
    // here.
    UpdateAlerts();
    LoadFromUserData();
    Run(Check());
}

void BadgeController::LoadFromUserData() {
    const DataController& data = Session();
    const LocalData& local = LocalData::Instance();
    const UserInventory& inventory = *data.UserInventory;
    const auto show = [&](const std::string& key, const auto& seen, const auto& id) {
        if (!Contains(seen, id)) SetAlert(key, 1, false);
    };

    for (const Offer& offer : data.GetAllActiveSingleOffers()) {
        show("offers_" + offer.id, local.seenOffers, offer.id);
    }
    for (const std::vector<Offer>& offers : data.GetActiveOfferGroups()) {
        // The group's name is read from its first offer, so a group must hold at least one.
        show("offerGroups_" + offers[0].group, local.seenOfferGroups, offers[0].group);
    }
    const bool hasPlatinumShop = inventory.HasPlatinumShop(local.seenPlatinumSkins);
    const bool hasStarShop = inventory.HasStarShop(local.seenStarSkins);
    for (const Skin& skin : GetCatalogues().skins) {
        // Skins that fail the version check or are already owned get no dot for either shop.
        if (!VersionUtils::IsRequiredVersion(skin.requiredAppVersion)) continue;
        if (Contains(inventory.skins, skin.id)) continue;
        if (hasPlatinumShop && skin.platinumShopEnabled) {
            show("platinumSkins_" + skin.id, local.seenPlatinumSkins, skin.id);
        }
        if (hasStarShop && skin.starShopEnabled) show("starSkins_" + skin.id, local.seenStarSkins, skin.id);
    }
    if (Contains(inventory.features, Feature::CLUBS)) {
        // Without a club there is no dot; otherwise the club must differ from the last one noted
        // locally.
        if (data.ClubData && data.ClubData->club.id != local.lastClubId) SetAlert("newClub", 1, false);
        for (const UserClubInvitation& invitation : data.UserClubInvitations) {
            show("clubInvitations_" + invitation.id, local.seenClubInvitations, invitation.id);
        }
    }
    for (const auto& [id, state] : inventory.trophyRoad) {
        // The states are kept as text, hence the comparison with the enum's name.
        if (state == EnumName(TrophyRoadRewardState::UNLOCKED)) {
            show("trophyRoadRewards_" + id, local.seenTrophyRoadRewards, id);
        }
    }
    for (const UserBadge& badge : data.User->badges) {
        const std::string group = badge.favorite ? "favoriteBadges_" : "nonFavoriteBadges_";
        if (!badge.seen) SetAlert(group + badge.id, 1, false);
    }
}

Routine BadgeController::Check() {
    for (;;) {
        CheckRefresh(
            "dailyOffers", Session().UserInventory->nextDailyOfferRefreshDate,
            !Session().UserInventory->dailyOffers.empty(), &LocalData::nextDailyOfferRefreshDate);
        CheckRefresh(
            "skinOffers", Session().UserInventory->nextSkinOfferRefreshDate,
            !Session().UserInventory->skinOffers.empty(), &LocalData::nextSkinOfferRefreshDate);
        CheckEvents();
        co_await RealSeconds(1);
    }
}

// New offers show a dot once, unless the player is looking at them.
void BadgeController::CheckRefresh(
    const char* key, DateTime next, bool hasOffers, DateTime LocalData::* known) {
    DateTime& knownDate = LocalData::Instance().*known;
    if (knownDate == next) return;
    // Noted even if no dot follows: a refresh that comes while the shop is open isn't announced
    // after it closes.
    knownDate = next;
    // With the alert at 1 already, SetAlert() would return without saving, so the new date is
    // saved here. In the other case SetAlert() does the saving.
    if (!hasOffers || MenuTabs::FindOpen<ShopPanelBase>() || GetAlert(key) == 1) return LocalData::Save();
    SetAlert(key, 1, true);
}

void BadgeController::CheckEvents() {
    const DataController& data = Session();
    const LocalData& local = LocalData::Instance();
    std::vector<std::string> active, upcoming, invitations;
    for (const auto& event : data.Events) {
        if (!event->IsUnlocked(*data.UserInventory)) continue;
        if (event->IsActive(ServerTime::Now()) && !Contains(local.seenActiveEventIds, event->id))
            active.push_back(event->id);
        // Seen by type, not by id: two upcoming events of one type share a key, and setting it
        // twice changes nothing.
        if (event->IsUpcoming(ServerTime::Now()) && !Contains(local.seenUpcomingEventTypes, event->type))
            upcoming.emplace_back(EnumName(event->type));
    }
    ShowOnly("activeEvents_", active);
    ShowOnly("upcomingEvents_", upcoming);
    // Without friendship data the list stays empty, and ShowOnly() takes old invitation dots away.
    if (data.UserFriendship) {
        for (const auto& [userId, invitation] : data.UserFriendship->invitations) {
            // Compared by date, so a later invitation from the same player counts as new again.
            if (!Contains(local.seenFriendInvitations, invitation.date)) invitations.push_back(userId);
        }
    }
    ShowOnly("friendInvitations_", invitations);
}

// An event that has ended or an invitation that was withdrawn leaves no dot behind.
void BadgeController::ShowOnly(const std::string& prefix, const std::vector<std::string>& ids) {
    // Collected first, since SetAlert() writes to the map that this loop walks. With
    // "activeEvents_a" and "activeEvents_b" at 1 and only b in ids, a goes to 0 and b is left
    // alone without a further event.
    std::vector<std::string> gone;
    for (const auto& [key, count] : alerts) {
        if (count > 0 && key.starts_with(prefix) && !Contains(ids, key.substr(prefix.size())))
            gone.push_back(key);
    }
    for (const std::string& key : gone) SetAlert(key, 0, false);
    for (const std::string& id : ids) SetAlert(prefix + id, 1, false);
}

}
