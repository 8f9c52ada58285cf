// Parties: players who queue together.
#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/data/Json.h"
#include "src/shared/records/match/QueueType.h"
#include "src/shared/records/players/Country.h"

namespace Brastel {

DESCRIBED_ENUM(
    GroupEventType, USER_JOINED, USER_LEFT, USER_INVITED, USER_REJECTED_INVITATION, USER_REMOVED,
    LEADER_CHANGED, CHAT)

struct GroupEvent {
    GroupEventType type{};
    DateTime date;
    Json data;  // depends on the type
};
DESCRIBE(GroupEvent, type, date, data)

struct GroupMember {
    std::string id, displayName;
    Country country{};
    std::string clubName, playerIcon, skin;
    bool leader = false;
    bool inQueue = false;
};
DESCRIBE(GroupMember, id, displayName, country, clubName, playerIcon, skin, leader, inQueue)

struct Group {
    std::string id;
    std::vector<GroupMember> members;
    QueueType queueType{};
    std::vector<GroupEvent> lastEvents;
    DateTime creationDate;

    // The leader is looked up by the flag in members on each call. Don't keep the pointer across
    // changes to that vector.
    const GroupMember* GetLeader() const;
    // The given player's own inQueue is ignored. If A is queued and B is not, the answer is true
    // for B but false for A.
    bool AreTeammatesReady(const std::string& ownUserId) const;
};
// Both methods are left out of this list, as their answers follow from members.
DESCRIBE(Group, id, members, queueType, lastEvents, creationDate)
JSON_COMPILED_ONCE(Group)

struct GroupInvitation {
    std::string groupId;
    std::string userId, displayName;  // who invites
    DateTime date;

    // The caller supplies the time, so several invitations can be judged against the same moment.
    bool Active(DateTime now) const;
};
DESCRIBE(GroupInvitation, groupId, userId, displayName, date)

}
