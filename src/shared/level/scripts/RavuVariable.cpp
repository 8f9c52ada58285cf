/*
 * Gives each new variable and parameter a random id from the whole range of int32_t; copies keep
 * the id and take their value through CopyRecord instead of sharing the pointer.
 */
#include "src/shared/level/scripts/RavuVariable.h"

#include "engine/base/Random.h"

namespace Brastel {

RavuVariable::RavuVariable() : id(Random::Int(INT32_MIN, INT32_MAX)) {}
RavuVariable::RavuVariable(const RavuVariable& source)
    : id(source.id), name(source.name), type(source.type), initialValue(CopyRecord(source.initialValue)) {}

RavuScriptParameter::RavuScriptParameter() : id(Random::Int(INT32_MIN, INT32_MAX)) {}
RavuScriptParameter::RavuScriptParameter(const RavuScriptParameter& source)
    : id(source.id), name(source.name), type(source.type), defaultValue(CopyRecord(source.defaultValue)) {}

}
