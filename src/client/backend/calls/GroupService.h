// Parties: the calls of GroupCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/GroupCalls.h"

namespace Brastel {

class GroupService : public GroupCalls<ServiceOperation> {};

}
