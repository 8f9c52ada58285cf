// The pirate event: the calls of EventPirateCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/EventPirateCalls.h"

namespace Brastel {

class EventPirateService : public EventPirateCalls<ServiceOperation> {};

}
