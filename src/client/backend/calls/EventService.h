// Events: the calls of EventCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/EventCalls.h"

namespace Brastel {

class EventService : public EventCalls<ServiceOperation> {};

}
