// Lobbies: the calls of LobbyCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/LobbyCalls.h"

namespace Brastel {

class LobbyService : public LobbyCalls<ServiceOperation> {};

}
