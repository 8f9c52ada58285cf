// Runs and replays: the calls of RunCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/RunCalls.h"

namespace Brastel {

class RunService : public RunCalls<ServiceOperation> {};

}
