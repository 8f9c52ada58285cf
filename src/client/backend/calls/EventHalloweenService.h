// The Halloween event: the calls of EventHalloweenCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/EventHalloweenCalls.h"

namespace Brastel {

class EventHalloweenService : public EventHalloweenCalls<ServiceOperation> {};

}
