/*
 * Draws the id of a new pattern at random; it may be negative.
 */
#include "src/shared/level/objects/RavuPattern.h"

#include "engine/base/Random.h"

namespace Brastel {

RavuPattern::RavuPattern() : id(Random::Int(INT32_MIN, INT32_MAX)) {}

}
