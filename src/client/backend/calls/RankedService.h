// Ranked levels: the calls of RankedCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/RankedCalls.h"

namespace Brastel {

class RankedService : public RankedCalls<ServiceOperation> {};

}
