// The shop: the calls of ShopCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/ShopCalls.h"

namespace Brastel {

class ShopService : public ShopCalls<ServiceOperation> {};

}
