/*
 * Turns waiting rooms into matches, queue by queue. RunMatchmaking has GetParties gather who is
 * ready, PlanRaces group them without touching the store, and StartRace carry out each race:
 * level, members, opponents, rooms, groups and at last the match. A player's hold on a match is
 * the raceId in their room; RemindPlayers and ReleasePlayers check it, so they leave alone whoever
 * has gone on to another race. Waiting time is kept in server.queueDates by the steady clock, and
 * the planning compares it with that same clock.
 */
#include "src/server/matchmaking/Matchmaking.h"

#include <algorithm>

#include "src/server/Server.h"
#include "src/server/match/Matches.h"
#include "src/server/matchmaking/Opponents.h"
#include "src/server/net/LiveUpdates.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/players/Looks.h"

namespace Brastel {

namespace {

// The answer of joinQueue makes the client forget every race that it was given before.
constexpr TimeSpan FIRST_ANSWER = TimeSpan::FromSeconds(1);

struct QueueRules {
    QueueType queue;
    TimeSpan patience;     // after which fewer will do
    bool hasRecordedRuns;  // which take the empty places
};
// RulesOf dereferences what it finds, so each queue that is planned needs a row. With 365 days of
// patience a 2v2 in effect waits until it is full.
constexpr QueueRules QUEUES[] = {
    {QueueType::MAIN, TimeSpan::FromSeconds(6), true},
    {QueueType::COMPETITIVE_1V1, TimeSpan::FromSeconds(30), true},
    {QueueType::COMPETITIVE_2V2, TimeSpan::FromDays(365), false},
    {QueueType::HALLOWEEN, TimeSpan::FromSeconds(15), false},
    {QueueType::CHRISTMAS, TimeSpan::FromSeconds(15), false},
    {QueueType::SPACE, TimeSpan::FromSeconds(15), false}};

// How many make a race.
size_t GetPlayerCount(const Server& server, QueueType queue) {
    switch (queue) {
        case QueueType::MAIN:
            return size_t(server.numbers["mainRace"]["runners"].ToInt32());
        case QueueType::COMPETITIVE_1V1:
            return 2;
        case QueueType::COMPETITIVE_2V2:
            return 4;
        default:
            return size_t(server.numbers["eventRaces"]["teamSize"].ToInt32());
    }
}

const QueueRules& RulesOf(QueueType queue) { return *FindBy(QUEUES, &QueueRules::queue, queue); }

// In a group everybody has to be in the queue. Whoever has no line just now wouldn't hear of a race, and
// would lose a duel by that: they wait until they are back.
std::vector<Party> GetParties(Server& server, QueueType queue, DateTime now) {
    std::vector<Party> parties;
    std::vector<std::string> placed;
    for (const std::string& userId :
         server.store.List("userRooms.queue", {.scope = std::string(EnumName(queue))})) {
        const UserRoom& room = server.store.Get<UserRoom>(userId);
        if (Contains(placed, userId)) continue;
        Party party;
        // A group of one queues like somebody alone.
        const Group* group = room.groupId.empty() ? nullptr : server.store.Find<Group>(room.groupId);
        if (group && group->members.size() > 1) {
            for (const GroupMember& member : group->members) {
                const UserRoom* other = server.store.Find<UserRoom>(member.id);
                // One member who isn't ready breaks off the list, and the size check below then
                // drops the whole group for this round.
                if (!member.inQueue || !other || other->queueType != queue || !other->raceId.empty()) break;
                party.members.push_back(*other);
            }
            if (party.members.size() < group->members.size()) continue;
        } else {
            party.members.push_back(room);
        }
        for (const UserRoom& member : party.members) {
            placed.push_back(member.id);
            // Whoever isn't there has waited since before the server started.
            const DateTime joinedDate =
                server.queueDates.try_emplace(member.id, server.live->StartDate()).first->second;
            // The last to join sets the date: members at 10 and 14 seconds make a party that waits
            // since 14.
            party.joinedDate = std::max(party.joinedDate, joinedDate);
        }
        // Taken from the member found first; PlanRaces looks at it only in duels.
        party.rating =
            queue == QueueType::COMPETITIVE_2V2 ? room.competitive2v2TeamElo : room.competitive1v1Elo;
        // A party with a lost line is left out but keeps its queue dates, so once back it stands
        // where it stood.
        const bool isThere = std::ranges::none_of(
            party.members, [&](const UserRoom& member) { return server.live->HasLostLine(member.id); });
        if (isThere && now - party.joinedDate >= FIRST_ANSWER) parties.push_back(std::move(party));
    }
    // PlanRaces serves the front first and relies on this order.
    std::ranges::stable_sort(parties, {}, &Party::joinedDate);
    return parties;
}

MatchMember MemberOf(const UserRoom& room) {
    MatchMember member;
    RacePlayer& player = member.player;
    player.id = room.id;
    CopyLooks(player, room);
    player.competitive1v1Elo = room.competitive1v1Elo;
    player.competitive1v1League = room.competitive1v1LeagueNum;
    player.groupId = room.groupId;
    return member;
}

std::shared_ptr<GameParams> MakeParams(const Server& server, QueueType queue, const StockLevel& level) {
    auto fill = [&](auto params) {
        params->levelId = level.id;
        params->levelVersion = level.version;
        return params;
    };
    const Json& competitive = server.numbers["competitive"];
    if (queue == QueueType::MAIN || queue == QueueType::COMPETITIVE_1V1) {
        const Json& rules =
            queue == QueueType::MAIN ? server.numbers["mainRace"] : competitive["COMPETITIVE_1V1"];
        auto params = fill(std::make_shared<RaceGameParams>());
        params->durationSeconds = rules["durationSeconds"].ToInt32();
        return params;
    }
    if (queue == QueueType::COMPETITIVE_2V2) {
        auto params = fill(std::make_shared<RoundsRaceGameParams>());
        params->roundCount = competitive["COMPETITIVE_2V2"]["rounds"].ToInt32();
        params->maxRoundDurationSeconds = competitive["COMPETITIVE_2V2"]["longestRoundSeconds"].ToInt32();
        return params;
    }
    // TeamSurvivalMatch casts its params to this very type by reference, which throws on another.
    return fill(std::make_shared<TeamSurvivalRaceGameParams>());
}

void StartRace(Server& server, Matches& matches, const QueueRules& rules, const std::vector<Party>& parties) {
    const StockLevel* level = ChooseLevel(server, rules.queue, parties);
    // Nothing is written yet, so the parties just go on waiting.
    if (!level) return;
    MatchSetup setup;
    setup.id = MakeId();
    setup.queueType = rules.queue;
    setup.params = MakeParams(server, rules.queue, *level);
    int team = 0;
    for (const Party& party : parties) {
        // A party is a team: two pairs get the numbers 1, 1, 2, 2.
        ++team;
        for (const UserRoom& room : party.members) {
            MatchMember& member = setup.members.emplace_back(MemberOf(room));
            member.teamId = team;
            member.token = MakeToken();
        }
    }
    if (rules.hasRecordedRuns) {
        AddOpponents(server, *level, GetPlayerCount(server, rules.queue), setup.members);
    }
    // Numbered after the opponents have been added, so they get ids from 1 on like the others.
    int playerId = 0;
    for (MatchMember& member : setup.members) {
        member.player.playerId = ++playerId;
        // An earlier run carries the id of a real user, whose own room mustn't be drawn into this
        // race.
        if (member.run) continue;
        UserRoom& room = server.store.Edit<UserRoom>(member.player.id);
        room.levelId = level->id;
        room.levelVersion = level->version;
        room.playerId = playerId;
        room.token = member.token;
        room.webSocketUrl = MATCH_ADDRESS;
        room.raceId = setup.id;
    }
    // The rooms come first: clients then don't wonder why the group has left the queue.
    for (const Party& party : parties) {
        const std::string& groupId = party.members.front().groupId;
        if (groupId.empty() || !server.store.Find<Group>(groupId)) continue;
        Group& group = server.store.Edit<Group>(groupId);
        group.queueType = QueueType::NONE;
        for (GroupMember& member : group.members) member.inQueue = false;
    }
    // Last, since it takes setup away and the rooms need its id and tokens.
    matches.Start(std::move(setup));
}

}

std::vector<std::vector<Party>> PlanRaces(
    QueueType queue, size_t playerCount, std::vector<Party> parties, DateTime now) {
    // Each turn of the loop takes the front party out, so it ends. With room for 4 and parties of
    // 2, 3, 1 and 1, the first takes both single players; the 3 don't fit and come to the front
    // next.
    const QueueRules& rules = RulesOf(queue);
    std::vector<std::vector<Party>> races;
    while (!parties.empty()) {
        // Whoever has waited longest gets those who fit: in rated queues the nearest first.
        std::vector<Party> race{std::move(parties.front())};
        parties.erase(parties.begin());
        // Sorts indices, as the parties have to stay in place until some are taken. For a rating
        // of 1200 the order 1500, 1150, 1240 becomes 1240, 1150, 1500; at equal distance the
        // longer wait comes first.
        std::vector<size_t> others(parties.size());
        for (size_t n = 0; n < others.size(); ++n) others[n] = n;
        if (IsDuel(queue)) {
            std::ranges::stable_sort(
                others, {}, [&](size_t n) { return std::abs(parties[n].rating - race[0].rating); });
        }
        std::vector<size_t> taken;
        size_t players = race[0].members.size();
        for (size_t n : others) {
            if (players + parties[n].members.size() > playerCount) continue;
            players += parties[n].members.size();
            taken.push_back(n);
        }
        // Too few and too early: this party waits for the next round. Those in taken are still in
        // parties and may race among themselves.
        if (players < playerCount && now - race[0].joinedDate < rules.patience) continue;
        // From the back, so that erasing doesn't shift the indices still to come. Inserting each
        // one behind the first turns them round again: indices 0 and 2 end up in that order.
        std::ranges::sort(taken, std::greater());
        for (size_t n : taken) {
            race.insert(race.begin() + 1, std::move(parties[n]));
            parties.erase(parties.begin() + ptrdiff_t(n));
        }
        races.push_back(std::move(race));
    }
    return races;
}

void RunMatchmaking(Server& server, Matches& matches) {
    const DateTime now = server.clock.Steady();
    for (const QueueRules& rules : QUEUES) {
        // Each race is a transaction of its own: what stops one stops no other.
        std::vector<std::vector<Party>> races;
        server.store.Commit([&] {
            races = PlanRaces(
                rules.queue, GetPlayerCount(server, rules.queue), GetParties(server, rules.queue, now), now);
        });
        for (const std::vector<Party>& race : races) {
            try {
                server.store.Commit([&] { StartRace(server, matches, rules, race); });
            } catch (const std::exception&) {
                server.notices.TellError("no race for " + std::string(EnumName(rules.queue)));
            }
        }
    }
}

void RemindPlayers(Server& server, const Match& match) {
    server.store.Commit([&] {
        for (const MatchMember& member : match.GetMembers()) {
            // Recorded runs and those who have come need no reminder and get a null room.
            const UserRoom* room =
                member.run || member.hasCome ? nullptr : server.store.Find<UserRoom>(member.player.id);
            if (!room || room->raceId != match.id) continue;
            // Only what has changed is sent.
            UserRoom& written = server.store.Edit<UserRoom>(member.player.id);
            // A millisecond is enough to make the room differ. The wait in the queue isn't touched
            // by it, as that counts by queueDates.
            written.joinedDate = written.joinedDate + TimeSpan::FromMilliseconds(1);
        }
    });
}

void ReleasePlayers(Server& server, const Match& match) {
    // Opens no Commit of its own, unlike RemindPlayers.
    for (const MatchMember& member : match.GetMembers()) {
        const UserRoom* room = member.run ? nullptr : server.store.Find<UserRoom>(member.player.id);
        if (!room || room->raceId != match.id) continue;
        UserRoom& written = server.store.Edit<UserRoom>(member.player.id);
        server.queueDates.erase(member.player.id);
        written.queueType = QueueType::NONE;
        written.raceId = written.levelId = written.webSocketUrl = written.token = "";
        written.levelVersion = written.playerId = 0;
    }
}

}
