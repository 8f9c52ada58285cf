// Clubs: the calls of ClubCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/ClubCalls.h"

namespace Brastel {

class ClubService : public ClubCalls<ServiceOperation> {};

}
