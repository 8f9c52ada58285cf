// The Easter event: the calls of EventEasterCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/EventEasterCalls.h"

namespace Brastel {

class EventEasterService : public EventEasterCalls<ServiceOperation> {};

}
