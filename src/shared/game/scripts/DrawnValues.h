// Which variables of a level start with something that is drawn by chance.
//
// First values may name variables further down, which hold what they had in the last attempt. That must not
// be what was drawn there: the check of a run can't know it. So those are reset in an order of their own.
//
// Variables that name themselves, if only through others, are left alone: levels count attempts that way.
#pragma once

#include <memory>
#include <vector>

#include "engine/data/OrderedMap.h"
#include "src/shared/game/scripts/RavuScriptContext.h"

namespace Brastel {

class DrawnValues {
public:
    explicit DrawnValues(const OrderedMap<int32_t, std::unique_ptr<RavuVariableInstance>>& variables);

    // Each behind those that it names.
    std::vector<RavuVariableInstance*> all;   // that hang on chance
    std::vector<RavuVariableInstance*> late;  // of them, those that hang on one further down

private:
    struct Variable {
        RavuVariableInstance* instance = nullptr;
        size_t place = 0;
        bool isKnown = false, isDrawn = false, isLate = false;
        int open = -1;             // while it is visited: how deep
        Variable* back = nullptr;  // the outermost open one that it leads back to
    };

    void Visit(Variable& variable, int depth);
    void Read(Variable& variable, const RavuValue& value, int depth);
    void ReadNamed(Variable& variable, Variable& named, int depth);

    OrderedMap<int32_t, Variable> known;
};

}
