// The Christmas event: the calls of EventChristmasCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/EventChristmasCalls.h"

namespace Brastel {

class EventChristmasService : public EventChristmasCalls<ServiceOperation> {};

}
