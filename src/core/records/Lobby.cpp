/*
 * Finds the member marked as host, and counts an invitation as active until its age reaches the
 * expiration time.
 */
#include "src/core/records/Lobby.h"

#include "engine/data/JsonBinding.h"
#include "src/core/Constants.h"
#include "src/core/records/Find.h"

namespace Brastel {

COMPILE_JSON(Lobby)

const LobbyMember* Lobby::GetHost() const { return FindBy(members, &LobbyMember::host, true); }

bool LobbyInvitation::Active() const {
    return DateTime::Now() - date < TimeSpan::FromSeconds(Constants::LOBBY_INVITATION_EXPIRATION_SECONDS);
}

}
