/*
 * Finds a lobby's host by the member flag and tells whether an invitation is still young enough.
 */
#include "src/shared/records/social/Lobby.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

COMPILE_JSON(Lobby)

const LobbyMember* Lobby::GetHost() const { return FindBy(members, &LobbyMember::host, true); }

// An age equal to the limit is already too old.
bool LobbyInvitation::Active(DateTime now) const {
    return now - date < TimeSpan::FromSeconds(Constants::LOBBY_INVITATION_EXPIRATION_SECONDS);
}

}
