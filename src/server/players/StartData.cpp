/*
 * Gathers what a client needs when the game starts and returns it as one Json record.
 * MakeInitialData copies the player's own records first, because the offers and the ranked part
 * are worked out from them, then adds season, settings, constants, events and notifications. Most
 * rules come from server.numbers, and what depends on time is worked out anew at each call from
 * the server's clock.
 */
#include "src/server/players/StartData.h"

#include <tuple>

#include "src/server/Server.h"
#include "src/server/economy/ShopOffers.h"
#include "src/server/events/Events.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/players/Players.h"
#include "src/server/social/ClubLeagues.h"
#include "src/server/social/Clubs.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/InitialData.h"

namespace Brastel {

namespace {

// When the menu looks like that season: as long as its collection event lasts, if there is one.
void SetTheme(const Server& server, const char* event, DateTime& start, DateTime& end) {
    // Without rules for that event, both dates keep what they had from the gameSettings numbers.
    if (const Json* rules = server.numbers["events"].Find(event))
        std::tie(start, end) = GetNextTime(server.clock.Now(), *rules);
}

void SetSecretSkin(const Server& server, GameSettings& settings) {
    // Fetched once, so that start and end belong to the same week.
    const SecretSkinWeek week = GetSecretSkinWeek(server, server.clock.Now());
    settings.secretSkinEnabled = true;
    settings.secretSkinStartDate = week.startDate;
    settings.secretSkinEndDate = week.endDate;
    settings.secretSkinPortalLevelId = server.numbers["secretSkin"]["portalLevelId"].ToText();
}

GameSettings MakeSettings(const Server& server) {
    // The plain numbers come first and what is calculated is written over them; in another order
    // it could be lost.
    auto settings = FromJson<GameSettings>(server.numbers["gameSettings"]);
    FromJson(server.numbers["competitive"]["leagueSteps"], settings.competitive1v1EventLeagueSteps);
    // Both kinds of duel share one list of steps, so a change in the numbers applies to both.
    settings.competitive2v2EventLeagueSteps = settings.competitive1v1EventLeagueSteps;
    SetTheme(server, "HALLOWEEN", settings.halloweenMenuStartDate, settings.halloweenMenuEndDate);
    SetTheme(server, "CHRISTMAS", settings.christmasMenuStartDate, settings.christmasMenuEndDate);
    SetSecretSkin(server, settings);
    return settings;
}

ServerConstants MakeConstants(const Server& server) {
    auto constants = FromJson<ServerConstants>(server.numbers["serverConstants"]);
    const Json& competitive = server.numbers["competitive"];
    for (const auto& [name, queue] : ENUM_ENTRIES<QueueType>) {
        // Stands for no queue, so there are no rules to look up.
        if (queue == QueueType::NONE) continue;
        // The main race and the events have one set of rules each, while a duel has its own under
        // the name of its queue. Any queue that is neither MAIN nor a duel gets the rules of event
        // races.
        const Json& rules = queue == QueueType::MAIN ? server.numbers["mainRace"]
                            : IsDuel(queue)          ? competitive[name]
                                                     : server.numbers["eventRaces"];
        const Json* smallest = rules.Find("smallestParty");
        // smallestParty may be left out of the numbers and is then sent as 0; largestParty is read
        // without such a fallback.
        constants.minQueueGroupSize.Set(queue, smallest ? smallest->ToInt32() : 0);
        constants.maxQueueGroupSize.Set(queue, rules["largestParty"].ToInt32());
    }
    const Json& secret = server.numbers["secretSkin"];
    // The three lists belong together and get one entry each. If the catalogue doesn't have the
    // level, they stay as the serverConstants numbers have them.
    if (const StockLevel* level = GetCatalogues().levels.Find(secret["levelId"].ToText())) {
        constants.secretSkinLevelIds = {level->id};
        constants.secretSkinLevelVersions = {level->version};
        constants.secretSkinRequiredPlayers = {secret["players"].ToInt32()};
    }
    return constants;
}

std::vector<StoredEvent> GetEvents(Server& server, const std::string& appVersion) {
    std::vector<StoredEvent> events;
    const DateTime last = server.clock.Now() + EVENTS_SEEN_AHEAD;
    for (const StoredEvent& event : GetRunningAndComing(server)) {
        // Running events have begun, so the limit only holds back those to come. One that starts
        // exactly at the limit is still sent.
        if (event->startDate <= last) events.push_back(ToSentEvent(server, event));
    }
    const std::vector<StoredEvent> past = GetPastEvents(server, server.clock.Now(), appVersion);
    // Past events follow the running and coming ones; only for them does the version of the app
    // matter here.
    events.insert(events.end(), past.begin(), past.end());
    return events;
}

void AddRanked(Server& server, InitialData& data) {
    // Needs data.user, so it has to be called after that is filled.
    RankedStanding standing = GetRankedStanding(server, data.user->id);
    data.rankedPosition = standing.position;
    // No results means that the player doesn't have the feature: the ranked records stay null and
    // the list of parameters empty.
    if (!standing.results) return;
    data.userRanked = std::make_shared<UserRanked>(std::move(*standing.results));
    data.rankedLevels = std::make_shared<RankedLevels>(GetRankedLevels(server));
    for (const RankedLevelPack& pack : data.rankedLevels->packs) {
        for (const RankedLevel& level : pack.levels) {
            // One flat list in the order of the packs and their levels: packs of three and two
            // levels give five entries.
            data.allRankedLevelParams.push_back(GetRankedLevelParams(server, level));
        }
    }
}

}

RankedStanding GetRankedStanding(Server& server, const std::string& userId) {
    // Tells two cases apart: without the feature there are no results at all, while somebody who
    // has it but hasn't got a record yet gets an empty UserRanked, so that AddRanked still sends
    // the levels.
    if (!Contains(server.store.Get<UserInventory>(userId).features, Feature::RANKED_LEVELS)) return {};
    const StoredRanked* results = server.store.Find<StoredRanked>(userId);
    return {results ? UserRanked(*results) : UserRanked(), GetRankedPosition(server, userId)};
}

Json MakeInitialData(Server& server, const std::string& userId, const std::string& appVersion) {
    Store& store = server.store;
    InitialData data;
    data.user = std::make_shared<User>(store.Get<User>(userId));
    data.userInventory = std::make_shared<UserInventory>(store.Get<UserInventory>(userId));
    data.userProgressParts = {std::make_shared<UserProgressPart>(store.Get<UserProgressPart>(userId))};
    data.userClubRequests = GetRequests(store, "clubRequests.user", userId);
    data.userClubInvitations = GetInvitations(store, "clubInvitations.user", userId);
    data.currentSeason = std::make_shared<Season>(server.season);
    data.currentClubLeagueSeason = std::make_shared<ClubLeagueSeason>(GetNextClubLeagueSeason(server));
    data.gameSettings = std::make_shared<GameSettings>(MakeSettings(server));
    data.serverConstants = std::make_shared<ServerConstants>(MakeConstants(server));
    for (Offer& offer : GetSpecialOffers(server, *data.user, *data.userInventory)) {
        // An offer that needs a newer app is left out: with 1.2 required, a client of 1.1 doesn't
        // get it, and one of 1.2 does.
        if (!IsOlderVersion(appVersion, offer.requiredAppVersion)) data.offers.push_back(std::move(offer));
    }
    data.events = GetEvents(server, appVersion);
    for (const Json& entry : server.numbers["globalNotifications"].GetElements()) {
        auto notification = FromJson<GlobalNotification>(entry);
        // Only those that are over are dropped; the moment of the end itself still counts.
        if (notification.endDate >= server.clock.Now()) data.globalNotifications.push_back(notification);
    }
    AddRanked(server, data);
    Json sent = ToJson(data);
    // Added to the finished record, so it must come after ToJson.
    sent.Set("clubData", DescribeClub(server, userId));
    return sent;
}

}
