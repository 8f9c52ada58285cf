/*
 * Draws the id of a new template from the int32_t range, negative numbers included.
 */
#include "src/shared/level/objects/RavuUserPrefab.h"

#include "engine/base/Random.h"

namespace Brastel {

RavuUserPrefab::RavuUserPrefab() : id(Random::Int(INT32_MIN, INT32_MAX)) {}

}
