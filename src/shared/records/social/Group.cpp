/*
 * Answers from a party's member list who leads and who is ready, and whether an invitation still
 * stands.
 */
#include "src/shared/records/social/Group.h"

#include <algorithm>

#include "engine/data/JsonBinding.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

COMPILE_JSON(Group)

const GroupMember* Group::GetLeader() const { return FindBy(members, &GroupMember::leader, true); }

// Without any other members this is true.
bool Group::AreTeammatesReady(const std::string& ownUserId) const {
    return std::ranges::all_of(members, [&](const GroupMember& m) { return m.inQueue || m.id == ownUserId; });
}

// At exactly the expiration age the invitation is no longer active.
bool GroupInvitation::Active(DateTime now) const {
    return now - date < TimeSpan::FromSeconds(Constants::GROUP_INVITATION_EXPIRATION_SECONDS);
}

}
