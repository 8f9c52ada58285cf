/*
 * Works out what a finished match brings its players and stores it together with the match's
 * record. StoreRace, StoreTeamDuel and StoreTeamSurvivalRace do this in a single Commit each,
 * while the two cup functions run inside their caller's transaction. Main races and duels are
 * reckoned from values read before any document changes; the outcome then goes both into the
 * documents and into the record. StoreMatch turns the record into JSON as it stands at that
 * moment, so places, rewards and ratings have to be filled in before it is called.
 */
#include "src/server/match/MatchResults.h"

#include <algorithm>
#include <cmath>

#include "engine/data/JsonBinding.h"
#include "engine/data/Text.h"
#include "src/server/Server.h"
#include "src/server/economy/Rewards.h"
#include "src/server/economy/ShopOffers.h"
#include "src/server/events/Events.h"
#include "src/server/levels/Runs.h"
#include "src/server/match/RecordedRun.h"
#include "src/server/matchmaking/Opponents.h"
#include "src/server/players/Badges.h"
#include "src/server/players/OldCopies.h"
#include "src/server/players/PlayerLedger.h"
#include "src/server/players/Players.h"
#include "src/server/store/LevelCollections.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/economy/DailyLimit.h"
#include "src/shared/records/levels/RunTags.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/records/match/RoundsRace.h"
#include "src/shared/records/match/TeamSurvivalRace.h"

namespace Brastel {

namespace {

// Reads a table by place, counted from 0. No place (negative) gives 0, and places beyond the end
// share the last entry: with [8, 4, 2], place 5 gives 2. The list must hold at least one entry.
int AtPlace(const Json& values, int position) {
    const Json::Elements& list = values.GetElements();
    return position < 0 ? 0 : list[std::min(size_t(position), list.size() - 1)].ToInt32();
}

// Has to run within a transaction and after the results are in the record, since ToJson keeps what
// is there now. Empty ids stay in the list but are never looked up.
template <class Record>
void StoreMatch(Server& server, const Record& record, std::vector<std::string> userIds) {
    // Who has deleted their account during the match is nobody in what it leaves.
    for (const std::string& id : userIds) {
        if (!id.empty() && !server.store.Find<User>(id)) RenewOldCopies(server, id);
    }
    server.store.Make<StoredMatch>(
        record.id, {.levelId = record.levelId,
                    .levelVersion = record.levelVersion,
                    .userIds = std::move(userIds),
                    .date = server.clock.Now(),
                    .record = ToJson(record)});
}

// Names that have gone during the match don't come back with what stays of it. So the club's is the one that
// the player has by then.
void RenewNames(Server& server, auto&& players) {
    for (auto& player : players) {
        const User* user = server.store.Find<User>(player.id);
        const auto* ledger = server.store.Find<PlayerLedger>(player.id);
        // A changed name alone is no reason to renew: the old one must also stand in the ledger's
        // resetNames, compared in lower case. Somebody who merely took another name keeps the one
        // they played under.
        const bool isTaken = user && user->displayName != player.displayName && ledger &&
                             ledger->resetNames.Has(ToLower(player.displayName));
        if (isTaken || (!user && !player.id.empty())) RenewOldCopies(server, player.id);
        if (user) player.clubName = user->clubName;
    }
}

std::vector<std::string> UsersOf(const auto& players) {
    std::vector<std::string> userIds;
    for (const auto& player : players) userIds.push_back(player.id);
    return userIds;
}

// What a race in the main queue brings one player. Works on copies: the client will repeat it on its own.
class RaceReward {
public:
    // Copies the stored user and inventory at this point, so the documents must be up to date
    // before and may change only after Make has returned. Race and player are held by reference.
    RaceReward(Server& server, const Race& race, const RacePlayer& player)
        : server(server),
          race(race),
          player(player),
          rules(server.numbers["mainRace"]),
          now(server.clock.Now()),
          user(server.store.Get<User>(player.id)),
          inventory(server.store.Get<UserInventory>(player.id)) {}

    // Usable once, as the result is moved out. The order matters: the old values are noted before
    // AddXp changes the copy, GainTokens compares the new highest league that ChangeTrophies has
    // found and needs the tokens of a level-up, and the trophy road opens by the new trophies.
    RacePlayerResult Make() {
        result.prevTrophies = user.trophies;
        result.prevLeague = user.league;
        result.prevLevel = user.level;
        result.prevXp = user.xp;
        result.prevTokenDoublers = inventory.tokenDoublers;
        ChangeTrophies();
        const int levelUpTokens = GainExperience();
        GainTokens(levelUpTokens);
        UnlockTrophyRoad();
        OfferAds();
        return std::move(result);
    }

private:
    // The player's own trophies come from the stored user, those of the others from the race's
    // record. Rewarding one player therefore doesn't shift the average that the next one is
    // measured by.
    void ChangeTrophies() {
        int others = 0, trophies = 0;
        for (const RacePlayer& other : race.players) {
            if (other.playerId == player.playerId) continue;
            ++others;
            trophies += other.trophies;
        }
        const Json& unfair = rules["unfairRace"];
        // The average is a whole number and the margin itself already counts. With 500 trophies,
        // others at 700 and 801, and a margin of 200, the average of 750 reaches 700 and the race
        // is unfair.
        result.unfairRace =
            others > 0 && trophies / others >= user.trophies + unfair["trophiesAboveOwn"].ToInt32();

        // Starts with the first entry and goes over to the one that matches, so a league that the
        // numbers don't know is treated like the first. The list must not be empty.
        const Json* league = nullptr;
        for (const Json& entry : rules["leagues"].GetElements()) {
            if (!league || entry["id"].ToText() == user.league) league = &entry;
        }
        int change = player.position < 0 ? (*league)["unplaced"].ToInt32()
                                         : AtPlace((*league)["byPlace"], player.position);
        // The cast cuts towards zero in the player's favour: a loss of 7 at a share of 0.5 becomes
        // 3. What leaving costs is added afterwards and is therefore never reduced.
        if (result.unfairRace && change < 0) change = int(change * unfair["lossShare"].ToDouble());
        if (player.position < 0 && player.disconnected) change += rules["leavingOnTop"].ToInt32();
        result.trophies = std::max(user.trophies + change, 0);
        // Taken from the clamped value, so that old trophies plus change give the new ones: with 5
        // trophies and a change of -8 the player ends at 0, and the change reads -5.
        result.trophyChange = result.trophies - user.trophies;
        result.trophiesUpdateDate = now;
        result.maxTrophies = std::max(user.maxTrophies, result.trophies);
        // The league depends on the one the player is in as well as on the trophies; the highest
        // league follows from the highest trophies alone.
        result.league = Constants::GetLeagueFromTrophiesAndCurrentLeague(result.trophies, user.league);
        result.maxLeague = Constants::GetLeagueFromTrophies(result.maxTrophies);
    }

    // AddXp raises level and xp of the copy and returns the tokens for levels gained, which
    // GainTokens books as a bonus. The stored user is changed later by ProcessRaceResult.
    int GainExperience() {
        result.xpChange = AtPlace(rules["xpByPlace"], player.position);
        const int tokens = user.AddXp(result.xpChange);
        result.level = user.level;
        result.xp = user.xp;
        return tokens;
    }

    void GainTokens(int levelUpTokens) {
        // A reference into the inventory's copy: the changes below are seen by the steps that
        // follow and reach the result when the pass is copied there. The old values have to be
        // read before that.
        UserPass& pass = inventory.GetUserPass(server.SeasonNumber());
        const auto [available, date] = pass.GetTokensAvailable(now);
        result.prevTokens = pass.tokens;
        result.prevTokensAvailable = available;
        result.prevStep = pass.step;

        RacePlayerTokenChange& tokens = result.tokenChange;
        // Only tokens for the place are limited by what is available; the bonuses for league and
        // level come on top and don't use it up. With 20 for the place and 12 available, 12 are
        // paid and 0 remain.
        tokens.tokensUsed = std::min(AtPlace(rules["tokensByPlace"], player.position), available);
        // Going down and up again pays nothing.
        if (result.maxLeague != user.maxLeague && result.maxTrophies > user.maxTrophies) {
            tokens.newLeagueBonus = rules["tokensForNewLeague"].ToInt32();
        }
        tokens.levelUpBonus = levelUpTokens;
        // Doublers cover the bonuses too, one for each token. With 12 for the place, 10 for a
        // level and 15 doublers, 15 of the 22 tokens use one and none are left.
        tokens.tokenDoublersUsed = std::min(
            tokens.tokensUsed + tokens.newLeagueBonus + tokens.levelUpBonus, inventory.tokenDoublers);
        result.tokenDoublers = inventory.tokenDoublers - tokens.tokenDoublersUsed;

        pass.tokens += tokens.GetTotalTokens();
        if (const Pass* steps = GetCatalogues().passes.Find(pass.season)) pass.UpdateStep(*steps);
        pass.tokensAvailable = available - tokens.tokensUsed;
        // From a full store the hours begin to count only now.
        pass.tokensUpdateDate = available >= Constants::TOKEN_LIMIT ? now : date;
        result.userPass = pass;
    }

    // Parts of the game are opened at once; everything else waits on the road.
    void UnlockTrophyRoad() {
        // UpdateTrophyRoad changes the inventory's copy and reports nothing, so the state before
        // is kept and compared. An entry that was missing counts as LOCKED, and any changed state
        // but CLAIMED is listed as unlocked.
        ServerSession session(server);
        const OrderedMap<std::string, std::string> before = inventory.trophyRoad;
        const std::vector<Reward> pending = inventory.pendingRewards;
        inventory.UpdateTrophyRoad(result.trophies, session);
        for (const auto& [id, state] : inventory.trophyRoad) {
            if (before.GetOr(id, "LOCKED") == state) continue;
            (state == "CLAIMED" ? result.trophyRoadRewardsClaimed : result.trophyRoadRewardsUnlocked)
                .push_back(id);
        }
        // Rewards that were already waiting before the race are told apart by their id, so that
        // the result shows only what this race has added.
        for (const Reward& reward : inventory.pendingRewards) {
            if (!FindBy(pending, &Reward::id, reward.id)) result.rewards.push_back(reward);
        }
    }

    void OfferAds() {
        const DateTime refill = inventory.nextTokenRefillAvailableDate;
        const TimeSpan refillPause =
            TimeSpan::FromHours(server.numbers["tokens"]["refillEveryHours"].ToInt32());
        result.tokenRefillAvailable = inventory.tokenRefillAvailable || IsOver(refill, refillPause, now);
        result.showAd = server.numbers["remoteSettings"]["has_interstitial_ads"].ToBool();
        // Counts on only while ads are switched off, and starts again from 0 once they are on.
        result.adFreeRaceCount = result.showAd ? 0 : inventory.adFreeRaceCount + 1;

        const Json& offer = server.numbers["ads"]["offer"];
        const TimeSpan length = TimeSpan::FromMinutes(offer["minutes"].ToInt32());
        const TimeSpan pause = TimeSpan::FromHours(offer["hoursBetween"].ToInt32());
        result.adOfferRaceCount = inventory.adOfferRaceCount + 1;
        // The end less the length is when the last offer began, and the pause counts from there.
        // An offer of 30 minutes that ended at 12:30 began at 12:00; with 20 hours between, the
        // next is due at 8:00 the following day.
        const bool isDue =
            !inventory.adOffer || IsOver(inventory.adOffer->endDate - length + pause, pause, now);
        // The count of races goes on while no offer is due and returns to 0 only when one is made,
        // so races during the pause count towards the next.
        if (!isDue || result.adOfferRaceCount < offer["afterRaces"].ToInt32()) return;
        result.adOffer = MakeAdOffer(server);
        result.adOfferRaceCount = 0;
    }

    Server& server;
    const Race& race;
    const RacePlayer& player;
    const Json& rules;
    const DateTime now;
    User user;
    UserInventory inventory;
    RacePlayerResult result;
};

// Fewer than two racers, bots included, bring nobody anything. Otherwise each person who came and
// still has an account is handled alone, and whoever is skipped keeps a record without a result.
void FinishMainRace(Server& server, Race& race) {
    if (race.players.size() < 2) return;
    for (RacePlayer& player : race.players) {
        // Nobody pays for a race that they never saw.
        const bool hasCome = !player.bot && !Contains(race.unreadyPlayerIds, player.id);
        if (!hasCome || !server.store.Find<User>(player.id)) continue;
        BringUpToDate(server, player.id);
        player.result = RaceReward(server, race, player).Make();
        ServerSession session(server);
        // The result was reckoned from copies and is applied to the documents only now. Editing
        // them earlier would put the new values into its prev fields.
        server.store.Edit<User>(player.id).ProcessRaceResult(player.position, *player.result);
        server.store.Edit<UserInventory>(player.id).ProcessRaceResult(*player.result, session);
        RenewCopies(server, server.store.Get<User>(player.id));
        RenewClubOf(server, server.store.Get<User>(player.id));
    }
}

// How much the first side gains; the other one loses the same.
int GetRatingChange(const Server& server, int own, int other, double result) {
    // The chance of winning that the ratings suggest, 0.5 when they are equal. Being 800 ahead
    // makes it 10/11: with a factor of 32, winning then brings 3 and losing costs 29.
    const double expected = 1 / (1 + std::pow(10.0, (other - own) / 800.0));
    return int(std::lround(server.numbers["competitive"]["factor"].ToInt32() * (result - expected)));
}

// Nobody falls below the lowest rating, and nobody gets what the other hasn't lost.
std::pair<int, int> ChangeRatings(const Server& server, int first, int second, double result) {
    int change = GetRatingChange(server, first, second, result);
    const int lowest = server.numbers["competitive"]["lowest"].ToInt32();
    // Both limits are what each side can still lose, and never less than 0, which keeps them in
    // order for clamp even if a rating is already below the lowest. With the lowest at 100, a side
    // at 105 that should lose 16 loses 5, and the other gains just 5.
    change = std::clamp(change, -std::max(first - lowest, 0), std::max(second - lowest, 0));
    return {first + change, second - change};
}

std::vector<int> GetLeagueSteps(const Server& server) {
    return FromJson<std::vector<int>>(server.numbers["competitive"]["leagueSteps"]);
}

// What duels and teams of two know of a rating.
template <class Result>
Result MakeRatingResult(
    const Server& server, int prevElo, int prevLeagueNum, int elo, int maxElo, int maxLeagueNum) {
    // The prev values must be those from before the match, as the change and the new league are
    // derived from them. The highest rating and league can only rise.
    Result result;
    result.prevElo = prevElo;
    result.prevLeagueNum = prevLeagueNum;
    result.elo = elo;
    result.eloChange = elo - prevElo;
    result.eloUpdateDate = server.clock.Now();
    result.leagueNum =
        Constants::GetLeagueFromEloAndCurrentLeague(elo, prevLeagueNum, GetLeagueSteps(server));
    result.maxElo = std::max(maxElo, elo);
    result.maxLeagueNum = std::max(maxLeagueNum, result.leagueNum);
    return result;
}

// 1, 0.5 or 0 for the first of two places.
double GetDuelResult(int first, int second) { return first == second ? 0.5 : first < second ? 1 : 0; }

// Settles the places first, then the ratings. The places are corrected in the race itself, so the
// record that StoreRace keeps afterwards agrees with the ratings.
void FinishDuel(Server& server, Race& race) {
    const bool arePeople = std::ranges::none_of(race.players, &RacePlayer::bot);
    if (race.players.size() != 2 || !arePeople) return;
    RacePlayer &first = race.players[0], &second = race.players[1];
    // The client would book a missing place as a draw.
    if (first.position < 0 && second.position >= 0) first.position = 1;
    // Places count from 0, so 1 is a defeat. If neither has a place, both lines leave them as they
    // are, and the equal values count as a draw unless a rule below decides.
    if (second.position < 0 && first.position >= 0) second.position = 1;
    // Nor is it a draw when one has left before either had a time.
    if (first.position < 0 && first.disconnected != second.disconnected) {
        // The flag serves as the place: whoever left gets 1, the other one 0.
        first.position = first.disconnected;
        second.position = second.disconnected;
    }
    // Staying away spares nobody a defeat.
    if (race.unreadyPlayerIds.size() == 1) {
        // Overrules any place from before: who came gets 0, who is missing gets 1. If both are
        // missing, the list has two entries and this doesn't apply.
        const bool isSecondMissing = race.unreadyPlayerIds.front() == second.id;
        first.position = !isSecondMissing;
        second.position = isSecondMissing;
    }
    for (const RacePlayer& player : race.players) {
        // One deleted account leaves both ratings untouched, also that of the player who remains.
        if (!server.store.Find<User>(player.id)) return;
        BringUpToDate(server, player.id);
    }
    auto standing = [&](const RacePlayer& player) {
        return server.store.Get<User>(player.id).competitive1v1Event;
    };
    // Both new ratings are found before either user is edited. Doing it inside the loop would
    // measure the second player against the first one's new rating.
    const auto [firstElo, secondElo] = ChangeRatings(
        server, standing(first).elo, standing(second).elo, GetDuelResult(first.position, second.position));
    for (RacePlayer* player : {&first, &second}) {
        const UserCompetitive1v1Event old = standing(*player);
        player->competitive1v1EventResult = MakeRatingResult<RacePlayerCompetitive1v1EventResult>(
            server, old.elo, old.leagueNum, player == &first ? firstElo : secondElo, old.maxElo,
            old.maxLeagueNum);
        User& user = server.store.Edit<User>(player->id);
        user.ProcessCompetitive1v1RaceResult(player->position, *player->competitive1v1EventResult);
        user.competitive1v1Event.lastParticipationDate = server.clock.Now();
        RenewCopies(server, user);
    }
}

// Sorting makes the id independent of the order in the team: players "b" and "a" are always team
// "a.b", and so keep one rating.
std::string TeamIdOf(const RoundsRaceTeam& team) {
    std::vector<std::string> userIds = UsersOf(team.players);
    std::ranges::sort(userIds);
    std::string id;
    for (const std::string& userId : userIds) id += (id.empty() ? "" : ".") + userId;
    return id;
}

// Returns a copy. For a team that has never been stored it holds the starting values and exists in
// memory only, until StoreTeamDuel makes the document.
StoredTeam ReadTeam(Server& server, const RoundsRaceTeam& team) {
    const std::string id = TeamIdOf(team);
    if (const StoredTeam* stored = server.store.Find<StoredTeam>(id)) return *stored;
    StoredTeam made;
    made.id = id;
    made.elo = made._maxElo = server.numbers["competitive"]["startRating"].ToInt32();
    made.leagueNum = made._maxLeagueNum = Constants::GetLeagueNumFromElo(made.elo, GetLeagueSteps(server));
    return made;
}

}

void StoreRace(Server& server, Race& race, const RunCutter& runs) {
    // The rewards, the match and its runs are committed together. Queues other than these two
    // change no user here, but their match and runs are kept as well.
    server.store.Commit([&] {
        if (race.queueType == QueueType::MAIN) FinishMainRace(server, race);
        if (race.queueType == QueueType::COMPETITIVE_1V1) FinishDuel(server, race);
        StoreMatch(server, race, UsersOf(race.players));
        KeepRuns(server, race, runs);
    });
}

// Fills the record with the ratings as they are, for use before the match has a result. It creates
// no document for a new team.
void ReadTeamRatings(Server& server, RoundsRace& race) {
    server.store.Commit([&] {
        for (RoundsRaceTeam& team : race.teams) {
            const StoredTeam stored = ReadTeam(server, team);
            team.competitive2v2Elo = stored.elo;
            team.competitive2v2LeagueNum = stored.leagueNum;
        }
    });
}

void StoreTeamDuel(Server& server, RoundsRace& race) {
    // With any other number of teams nothing is stored, not even the match.
    if (race.teams.size() != 2) return;
    server.store.Commit([&] {
        // Copies of both teams from before the match, so that the first pass of the loop can't
        // influence the second.
        StoredTeam teams[] = {ReadTeam(server, race.teams[0]), ReadTeam(server, race.teams[1])};
        const auto [first, second] = ChangeRatings(
            server, teams[0].elo, teams[1].elo,
            GetDuelResult(race.teams[0].position, race.teams[1].position));
        for (int n : {0, 1}) {
            StoredTeam& stored = teams[n];
            RoundsRaceTeam& team = race.teams[n];
            const auto result = MakeRatingResult<RacePlayerCompetitive2v2EventResult>(
                server, stored.elo, stored.leagueNum, n == 0 ? first : second, stored._maxElo,
                stored._maxLeagueNum);
            stored.elo = result.elo;
            stored.leagueNum = result.leagueNum;
            stored._maxElo = result.maxElo;
            stored._maxLeagueNum = result.maxLeagueNum;
            stored._eloUpdateDate = result.eloUpdateDate;
            stored._season = server.SeasonNumber();
            // The members are listed anew from this match, so looks and names follow the latest
            // one. RenewNames then sets the club in these entries, which is why it has to come
            // before Make stores them.
            stored.users.clear();
            for (const RoundsRacePlayer& player : team.players) {
                stored.users.push_back(
                    {player.id, player.displayName, player.clubName, player.country, player.playerIcon,
                     player.skin});
            }
            RenewNames(server, stored.users);
            team.competitive2v2EventResult = result;
            team.competitive2v2Elo = result.elo;
            team.competitive2v2LeagueNum = result.leagueNum;
            server.store.Make<StoredTeam>(stored.id, stored);
        }
        std::vector<std::string> userIds;
        for (const RoundsRaceTeam& team : race.teams) {
            for (const RoundsRacePlayer& player : team.players) userIds.push_back(player.id);
        }
        StoreMatch(server, race, std::move(userIds));
    });
}

void StoreTeamSurvivalRace(
    Server& server, TeamSurvivalRace& race, QueueType queueType, const std::vector<std::string>& rewarded,
    TimeSpan serverTime, bool isBehindPortal) {
    server.store.Commit([&] {
        const bool isEvent = queueType != QueueType::NONE;
        // Rewards and the match are settled before the checks below, which may return early. A run
        // that is too slow or not believed still counts for both.
        if (isBehindPortal) RewardSecretLevel(server, race, rewarded);
        if (isEvent) RewardEventRace(server, race, rewarded);
        StoreMatch(server, race, UsersOf(race.players));
        // Nobody is twice as fast as the clock, which has run since before the level was on their screens.
        constexpr int64_t LONGEST_START = 5000;
        const auto serverMillis = int64_t(serverTime.TotalMilliseconds());
        // Leaves the run out if its time is less than half of what the server measured, after 5
        // seconds' grace. At 60000, up to 125000 on the server is accepted.
        if (race.time * 2 + LONGEST_START < serverMillis) return;
        const std::string tag = isEvent ? std::string(EVENT_TAG) : TeamTag(race.players.size());
        std::vector<std::string> userIds = UsersOf(race.players);
        // Who never got ready has no share in the run. The ids are sorted because stored runs are
        // compared with them as a whole list, and the first one leads the search, so at least one
        // must remain.
        std::erase_if(userIds, [&](const std::string& id) { return Contains(race.unreadyPlayerIds, id); });
        std::ranges::sort(userIds);
        const std::string level = LevelVersion(race.levelId, race.levelVersion);
        // Only runs of this event win its badges: what was faster in an earlier one is no obstacle.
        const auto event = isEvent ? FindEventOf(server, queueType) : nullptr;
        std::vector<std::string> beaten;
        // Looks under one member only, as every run of the same team is among theirs. Runs of that
        // player with others, or with another tag, are passed over in the loop.
        for (const std::string& id :
             server.store.List("teamSurvivalRuns.user", {.scope = level + "." + userIds.front()})) {
            const TeamSurvivalRun& run = server.store.Get<TeamSurvivalRun>(id);
            if (run.tag != tag || run.userIds != userIds) continue;
            // An equal time doesn't replace the older run. One from before the event began neither
            // blocks the new run nor is removed: with 50000 from then and 52000 now, both stay.
            if (run.time <= race.time) {
                if (event && run.date < event->startDate) continue;
                return;
            }
            beaten.push_back(id);
        }
        // Removed only after the whole list has been seen, because a faster run further on would
        // still end this without a new one.
        for (const std::string& id : beaten) RemoveTeamSurvivalRun(server, id);
        race.bestTime = true;
        TeamSurvivalRun run{
            .id = race.id,
            .userIds = userIds,
            .levelId = race.levelId,
            .levelVersion = race.levelVersion,
            .tag = tag,
            .time = race.time,
            .serverTime = serverMillis,
            .date = server.clock.Now()};
        for (const TeamSurvivalRacePlayer& player : race.players) {
            if (!Contains(userIds, player.id)) continue;
            run.users.push_back(
                {player.playerId, player.id, player.displayName, player.clubName, player.country,
                 player.playerIcon, player.skin, player.gliderSkin, player.hookSkin, player.trail,
                 player.secondaryTrail});
        }
        RenewNames(server, run.users);
        server.store.Make<TeamSurvivalRun>(race.id, std::move(run));
    });
}

// Gives each winner a badge with their place, and puts the result both into the user and into the
// caller's list. Winners whose account is gone stay in the list without a result.
void StoreCupDivision(Server& server, const CupEvent& event, int division, std::vector<CupPlayer>& winners) {
    ServerSession session(server);
    for (CupPlayer& player : winners) {
        if (!server.store.Find<User>(player.id)) continue;
        User& user = server.store.Edit<User>(player.id);
        CupPlayerResult result;
        result.badge = MakeBadge(
            server, user, BadgeType::CUP,
            Json::Record(
                {{"ordinal", event.ordinal}, {"division", division}, {"position", player.position}}));
        user.ProcessCupResult(result, session);
        player.result = std::move(result);
    }
}

void StoreCup(Server& server, const CupEvent& event, const OrderedMap<int, std::vector<CupPlayer>>& winners) {
    using Event = std::shared_ptr<GameEvent>;
    // An event that has been removed meanwhile is not brought back, and its author gets no badge.
    if (!server.store.Find<Event>(event.id)) return;
    // Changes go to a copy, so the caller's event keeps its winners and its end as they were.
    auto ended = std::make_shared<CupEvent>(event);
    ended->winners = winners;
    // A cup that nobody has played doesn't go on offering itself.
    if (std::ranges::all_of(winners, [](const auto& entry) { return entry.value.empty(); })) {
        // Also true when there is no division at all. Clearing drops the empty divisions, and the
        // end moves to now.
        ended->winners.Clear();
        ended->endDate = server.clock.Now();
    }
    // The list is made only for this call and thrown away: what counts is that RenewNames has the
    // author's old copies renewed where that is needed.
    RenewNames(server, std::vector<LevelAuthor>{{event.levelAuthorId, event.levelAuthorDisplayName}});
    for (auto& [division, players] : ended->winners) RenewNames(server, players);
    server.store.Make<Event>(event.id, ended);
    if (!server.store.Find<User>(event.levelAuthorId)) return;
    AddBadge(
        server, event.levelAuthorId, BadgeType::CUP_LEVEL_MAKER, Json::Record({{"ordinal", event.ordinal}}));
}

}
