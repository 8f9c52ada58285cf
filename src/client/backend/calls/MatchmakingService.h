// Queues for races: the calls of MatchmakingCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/MatchmakingCalls.h"

namespace Brastel {

class MatchmakingService : public MatchmakingCalls<ServiceOperation> {};

}
