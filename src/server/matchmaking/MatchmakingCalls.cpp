// Into the queues and out of them.
#include <algorithm>

#include "src/server/Call.h"
#include "src/server/events/Events.h"
#include "src/server/match/Matches.h"
#include "src/server/players/PlayerLedger.h"
#include "src/server/players/Players.h"
#include "src/server/social/Lobbies.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/calls/MatchmakingCalls.h"
#include "src/shared/records/players/Looks.h"

namespace Brastel {

namespace {

using enum MatchmakingServiceResult;

// Parties that are too small or too large are told before anything changes.
void CheckSize(const Call& call, QueueType queue, int size) {
    // The main race and the events have one set of sizes each, a duel has one by the name of its
    // queue. The lower bound may be missing, the upper one is read in each case.
    const Json& competitive = call.server.numbers["competitive"];
    const Json& rules = queue == QueueType::MAIN ? call.server.numbers["mainRace"]
                        : IsDuel(queue)          ? competitive[EnumName(queue)]
                                                 : call.server.numbers["eventRaces"];
    const Json* smallest = rules.Find("smallestParty");
    // A party of one counts as none.
    if (smallest && smallest->ToInt32() > 1 && size < smallest->ToInt32()) throw Refusal(GROUP_TOO_SMALL);
    if (size > rules["largestParty"].ToInt32()) throw Refusal(GROUP_TOO_BIG);
}

// A call that was stuck on the line arrives when its repetition has led into a race already.
bool IsLate(const Call& call) {
    const PlayerLedger* ledger = call.store.Find<PlayerLedger>(call.userId);
    // The same key in the ledger means that this call has been carried out before. It is late only
    // if the player has also come to the race; otherwise it is simply done again. An empty key
    // never matches.
    if (call.key.empty() || !ledger || ledger->queueKey != call.key) return false;
    Match* race = call.server.matches->Find(call.GetRoom().raceId);
    const MatchMember* own = race ? race->FindUser(call.userId) : nullptr;
    return own && own->hasCome;
}

void JoinQueue(
    Call& call, QueueType queue, bool, bool, bool, const std::string& groupId, bool skippedResult, bool) {
    // Whatever can refuse here stands before the first write to the ledger, so a refused player
    // keeps their place, their lobby and their group as they were.
    const User& user = call.GetUser();
    RequireNoBan(call, USER_BANNED);
    const auto settings = FromJson<GameSettings>(call.server.numbers["gameSettings"]);
    if (IsOlderVersion(user.appVersion, settings.minAndroidVersion)) throw Refusal(NEED_UPDATE);
    Require(queue != QueueType::NONE);
    const std::vector<Feature>& features = call.GetInventory().features;
    if (queue != QueueType::MAIN) {
        if (!FindEventOf(call.server, queue)) throw Refusal(EVENT_INACTIVE);
        if (!Contains(features, Feature::EVENTS)) throw Refusal(FEATURE_LOCKED);
    }
    const Group* group = groupId.empty() ? nullptr : call.store.Find<Group>(groupId);
    if (!groupId.empty() && !group) throw Refusal(GROUP_NOT_FOUND);
    // Also holds for an empty id: whoever is in a group can't queue as if alone.
    if (groupId != call.GetRoom().groupId) throw Refusal(NOT_IN_GROUP);
    CheckSize(call, queue, group ? int(group->members.size()) : 1);
    if (group) {
        const GroupMember* own = FindBy(group->members, &GroupMember::id, call.userId);
        if (!own) throw Refusal(NOT_IN_GROUP);
        // Only the leader picks a queue; the others can join just the one that the group is in.
        Require(own->leader || group->queueType == queue);
    }

    // Has to come before the key is written, which would make every call with a key look repeated,
    // and before the withdrawal, which would take the player out of the race they are in.
    if (IsLate(call)) return;
    EditLedger(call.store, call.userId).queueKey = call.key;
    call.server.matches->WithdrawFromAll(call.userId);
    LeaveLobby(call.server, call.userId);  // whose games would wait for them
    UserRoom& room = call.EditRoom();
    FillRoom(room, user);
    room.SetInQueue(queue, call.now);
    // PlanRaces measures the wait from this date, so joining again starts it anew.
    call.server.queueDates[call.userId] = call.server.clock.Steady();
    room.removedFromQueue = false;
    // What the client says about levels may be old.
    room.mediumLevels = Contains(features, Feature::MEDIUM_LEVELS);
    room.hardLevels = Contains(features, Feature::HARD_LEVELS);
    room.seasonLevels = Contains(features, Feature::SEASON_LEVELS);
    // Season levels outweigh the setting. One player with this flag is enough for ChooseLevel to
    // take generation 1 for the whole race.
    room.forceGeneration1Levels =
        !room.seasonLevels && call.server.numbers["remoteSettings"]["force_generation_1_levels"].ToBool();
    if (skippedResult) ++room.skippedResultCount;
    if (group) {
        Group& edited = call.store.Edit<Group>(groupId);
        GroupMember& own = *FindBy(edited.members, &GroupMember::id, call.userId);
        // Those who still wait in the old queue are out of it.
        if (own.leader && edited.queueType != queue) {
            for (GroupMember& member : edited.members) {
                // The caller is left out, as their room has just been put into the new queue.
                if (member.inQueue && member.id != call.userId) RemoveFromQueue(call.server, member.id);
                member.inQueue = false;
            }
            edited.queueType = queue;
        }
        // After the loop, which has cleared this flag for the caller too.
        own.inQueue = true;
    }
}

std::string GetEventToken(Call& call, const std::string& eventId) {
    const User& user = call.GetUser();
    RequireNoBan(call, USER_BANNED);
    const StoredEvent* event = call.store.Find<StoredEvent>(eventId);
    const auto* cup = event ? dynamic_cast<const CupEvent*>(event->get()) : nullptr;
    // Null for an unknown id and for an event of another kind alike.
    if (!cup) throw Refusal(EVENT_NOT_FOUND);
    // A cup with winners is closed even while IsActive still holds.
    if (!cup->IsActive(call.now) || !cup->winners.IsEmpty()) throw Refusal(EVENT_INACTIVE);
    if (!Contains(call.GetInventory().features, Feature::EVENTS)) throw Refusal(FEATURE_LOCKED);
    if (IsOlderVersion(user.appVersion, cup->requiredAppVersion)) throw Refusal(NEED_UPDATE);
    Player player;
    player.id = user.id;
    CopyLooks(player, user);
    const std::string token = call.server.matches->EnterCup(cup->id, player);
    // EnterCup can still say no, by an empty token.
    if (token.empty()) throw Refusal(EVENT_INACTIVE);
    return token;
}

}

void AddMatchmakingCalls(Routes& routes) {
    using Calls = MatchmakingCalls<Served>;
    routes.Add(Calls::JoinQueue, JoinQueue);
    routes.Add(
        Calls::LeaveQueue, [](Call& call, const std::string&) { LeaveQueue(call.server, call.userId); });
    routes.Add(Calls::GetEventToken, GetEventToken);
}

}
