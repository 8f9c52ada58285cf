// Rankings: the calls of LeaderboardCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/LeaderboardCalls.h"

namespace Brastel {

class LeaderboardService : public LeaderboardCalls<ServiceOperation> {};

}
