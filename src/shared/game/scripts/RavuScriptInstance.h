// One running activation of an object script, or one call of a function.
//
// Instances and their actions come from pools and keep their lists, so that scripts allocate nothing once a
// level has warmed up. Errors of a script are thrown as ScriptError; the game ends the instance then.
#pragma once

#include <memory>
#include <vector>

#include "src/shared/game/scripts/RavuScriptContext.h"
#include "src/shared/level/scripts/ScriptError.h"

namespace Brastel {

class RavuScriptActionInstance;

class RavuScriptInstance {
public:
    RavuScriptInstance();
    ~RavuScriptInstance();

    // The context has been reset and holds what the trigger told.
    void Initialize(Game& game, std::shared_ptr<const RavuScript> script);
    void Update();        // starts actions up to the next one that is waited for
    void Step(float dt);  // advances those that run
    void StopScriptInChildren(int32_t scriptId);
    // The running call of a function after which nothing is left to do.
    RavuScriptActionInstance* FindLastCall() const;
    RavuVariableInstance* FindVariable(int32_t variableId) const;  // a local one
    // Gives it back to the pool, with all that it has called and what they hold.
    static void Free(std::unique_ptr<RavuScriptInstance> instance);

    RavuScriptContext context;
    RavuScriptActionContext variableContext;  // local variables start with values evaluated in it
    std::vector<std::unique_ptr<RavuVariableInstance>> variables;
    std::vector<std::unique_ptr<RavuScriptActionInstance>> runningActions;  // in the order of their starts
    int32_t pointer = 0;                                                    // the next action to start
    bool finished = false;
};

}
