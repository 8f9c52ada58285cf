// What players own: the calls of InventoryCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/InventoryCalls.h"

namespace Brastel {

class InventoryService : public InventoryCalls<ServiceOperation> {};

}
