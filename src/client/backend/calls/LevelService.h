// Levels that players share: the calls of LevelCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/LevelCalls.h"

namespace Brastel {

class LevelService : public LevelCalls<ServiceOperation> {};

}
