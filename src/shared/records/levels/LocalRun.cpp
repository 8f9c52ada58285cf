/*
 * Gives every default-constructed run its own random id.
 */
#include "src/shared/records/levels/LocalRun.h"

#include "engine/base/Random.h"

namespace Brastel {

LocalRun::LocalRun() : id(Random::Guid()) {}

}
