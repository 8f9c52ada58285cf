/*
 * Gives a new script a random id and copies scripts member by member, the condition through
 * CopyRecord.
 */
#include "src/shared/level/scripts/RavuScript.h"

#include "engine/base/Random.h"

namespace Brastel {

RavuScript::RavuScript() : id(Random::Int(INT32_MIN, INT32_MAX)) {}

// A new member of RavuScript has to be added here too, or copies start with its default.
RavuScript::RavuScript(const RavuScript& source)
    : id(source.id),
      name(source.name),
      function(source.function),
      maxActivationCount(source.maxActivationCount),
      condition(CopyRecord(source.condition)),
      activations(source.activations),
      parameters(source.parameters),
      variables(source.variables),
      actions(source.actions) {}

}
