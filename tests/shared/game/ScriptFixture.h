// A test around one level with scripts.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "src/shared/game/scripts/RavuScriptInstance.h"
#include "tests/shared/game/ScriptLevel.h"

namespace Brastel::Scripts {

class ScriptFixture : public testing::Test, protected ScriptLevel {
protected:
    using ScriptLevel::Run;
    const RavuVariableInstance& Variable(int32_t id) const { return *game->scripts->variables.At(id); }
    int32_t IntOf(int32_t id) const { return Variable(id).intValue; }
    int32_t Starts(const RavuScript& script) const {
        return game->scripts->all.At(script.id)->activationCount;
    }
    // One step more until the variable has the value; -1 when it never gets it.
    int StepsUntil(int32_t variable, int32_t value, int most = 1000) {
        for (int steps = 0; steps <= most; ++steps) {
            if (IntOf(variable) == value) return steps;
            Run(1);
        }
        return -1;
    }
};

}
