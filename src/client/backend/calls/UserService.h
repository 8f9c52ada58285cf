// Players' accounts: the calls of UserCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/UserCalls.h"

namespace Brastel {

class UserService : public UserCalls<ServiceOperation> {};

}
