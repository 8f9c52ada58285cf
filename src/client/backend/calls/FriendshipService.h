// Friends: the calls of FriendshipCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/FriendshipCalls.h"

namespace Brastel {

class FriendshipService : public FriendshipCalls<ServiceOperation> {};

}
