// What scripts remember, and what functions are given.
#pragma once

#include <string>

#include "src/shared/level/scripts/RavuValue.h"

namespace Brastel {

// A variable of the level or of one script. Its id is random; a copy keeps the id of its source.
struct RavuVariable {
    RavuVariable();
    RavuVariable(const RavuVariable& source);

    int32_t id;
    std::string name;
    RavuValueCategory type = RavuValueCategory::BOOL;
    RavuValuePtr initialValue = RavuValue::Bool(false);
};

struct RavuScriptParameter {
    RavuScriptParameter();
    RavuScriptParameter(const RavuScriptParameter& source);

    int32_t id;
    std::string name;
    RavuValueCategory type = RavuValueCategory::BOOL;
    RavuValuePtr defaultValue = RavuValue::Bool(false);  // for calls that don't give one
};

}
