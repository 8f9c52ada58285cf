// Blocks, waits, functions and variables.
//
// A block starts its actions one after the other, in one go up to the first that it must wait for. Whatever
// an author writes, the game goes on: a script that does too much in one update is disabled.
#include "src/shared/core/Pool.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/scripts/RavuScriptActionInstance.h"
#include "src/shared/game/scripts/RavuScriptInstance.h"
#include "src/shared/game/scripts/SaturatedInt.h"

namespace Brastel {

namespace {

using Running = RavuScriptActionInstance;

// Functions inside functions, with the blocks around the calls: each takes a piece of the stack. A call that
// ends a function doesn't count once the function has waited.
constexpr int32_t DEEPEST_CALL = 1000;

// --- Blocks

bool IsHeld(const Running& block) {
    // Only the last started action is asked. Nothing starts behind one that is waited for, so any
    // earlier one still in the list is one that the block doesn't wait for.
    return !block.runningSubActions.empty() && block.runningSubActions.back()->context.action->wait;
}

// The caller has checked that the pointer is inside the list. The new action gets the block's
// context as its parent, one level deeper, and the number of the pass it belongs to.
void StartNext(Running& block, const RavuScriptActionList& actions, RavuObjectRef* repeatObject = nullptr) {
    const RavuScriptActionContext& own = block.context;
    Running::Start(
        {actions[block.subActionPointer].get(), own.scriptContext, own.actionLevel + 1, &own, nullptr,
         block.repeatCount, repeatObject},
        block.runningSubActions);
    ++block.subActionPointer;
}

void StartNextPass(Running& block) {
    // Passes whose actions end at once follow one another within a single update, so the time is
    // checked at each of them and not just once per update.
    Running::CheckTime(block.context);
    block.subActionPointer = 0;
    ++block.repeatCount;
}

void StartRepeat(Running& block, const RepeatRavuScriptAction& action) {
    // Evaluated once: a variable that the actions change later doesn't alter the number of passes.
    block.totalRepeatCount = action.count->GetInt(block.context);
}

// Runs the actions as often as the block says. `objects`: one pass for each.
void UpdatePasses(Running& block, const RavuScriptActionList& actions, bool withObjects) {
    while (!IsHeld(block)) {
        // With a count of 3, the passes are 0, 1 and 2. At the end of pass 2 the block stays
        // there, with the pointer behind the last action, until it is finished. A count of 0 or
        // less has no pass at all, and an empty list ends at once whatever the count. The
        // subtraction is done in 64 bits, as the lowest int less 1 would overflow.
        bool hasPass = block.repeatCount < block.totalRepeatCount;
        if (hasPass && block.subActionPointer < actions.size()) {
            StartNext(
                block, actions, withObjects ? block.targets[size_t(block.repeatCount)].object : nullptr);
        } else if (actions.empty() || block.repeatCount >= int64_t(block.totalRepeatCount) - 1) {
            // Actions that the block doesn't wait for may still run. The block stays unfinished
            // until they are done and comes back here in the next update.
            block.finished = block.runningSubActions.empty();
            return;
        } else {
            StartNextPass(block);
        }
    }
}

void UpdateRepeat(Running& block, const RepeatRavuScriptAction& action) {
    UpdatePasses(block, action.actions, false);
}

void StartForEachObject(Running& block, const RepeatForEachObjectRavuScriptAction& action) {
    // The objects are gathered once, and pass n belongs to entry n. What the actions do to the set
    // afterwards neither adds nor drops a pass.
    block.FindTargets(*action.targetObjects);
    block.totalRepeatCount = int32_t(block.targets.size());
}

void UpdateForEachObject(Running& block, const RepeatForEachObjectRavuScriptAction& action) {
    UpdatePasses(block, action.actions, true);
}

void StartRepeatWhile(Running& block, const RepeatWhileRavuScriptAction& action) {
    block.condition = action.condition->GetBool(block.context);
}

// The condition is asked between passes, never within one: a pass that has begun is carried
// through even if its first action makes the condition false.
void UpdateRepeatWhile(Running& block, const RepeatWhileRavuScriptAction& action) {
    while (!IsHeld(block)) {
        if (block.condition && block.subActionPointer < action.actions.size()) {
            StartNext(block, action.actions);
            continue;
        }
        if (!action.condition->GetBool(block.context)) {
            // While actions that aren't waited for still run, the block is not finished, so the
            // next update asks the condition again and begins a new pass if it has become true.
            block.finished = block.runningSubActions.empty();
            return;
        }
        // An empty list under a condition that stays true goes round here without starting
        // anything, so the time check in this call matters for it too.
        StartNextPass(block);
        block.condition = true;
    }
}

void StartConditionBlock(Running& block, const ConditionBlockRavuScriptAction& action) {
    // Decided once. Actions that change what the condition looks at don't make the block switch to
    // the other list halfway.
    block.condition = action.condition->GetBool(block.context);
}

void UpdateConditionBlock(Running& block, const ConditionBlockRavuScriptAction& action) {
    const RavuScriptActionList& actions = block.condition ? action.actions : action.elseActions;
    while (!IsHeld(block)) {
        // An empty list, such as a missing else part, is at its end right away, and the block
        // finishes in its first update.
        if (block.subActionPointer >= actions.size()) {
            block.finished = block.runningSubActions.empty();
            return;
        }
        StartNext(block, actions);
    }
}

// --- Waits

void StartWait(Running& running, const WaitRavuScriptAction& action) {
    running.duration = action.duration->GetFloat(running.context);
}

void UpdateWait(Running& running, const WaitRavuScriptAction&) { running.FinishAfterDuration(); }

void StartWaitFrames(Running& running, const WaitFramesRavuScriptAction& action) {
    running.totalFrames = action.frames->GetInt(running.context);
}

void UpdateWaitFrames(Running& running, const WaitFramesRavuScriptAction&) {
    running.finished = running.frames >= running.totalFrames;
}

// --- Other scripts

void StopScript(Running& running, const StopScriptRavuScriptAction& action) {
    running.GetGame().StopScript(action.script->GetScript(running.context));
    running.finished = true;
}

void PassArguments(
    Running& running, const RunFunctionRavuScriptAction& action, const RavuScript& function,
    RavuScriptContext& context) {
    for (const std::shared_ptr<RavuScriptParameter>& parameter : function.parameters) {
        // The function's own list of parameters leads, so each gets a slot in that order. A value
        // given for an id the function doesn't have is ignored, and a parameter without a given
        // value takes its default.
        const RavuValuePtr* given = action.parameterValues.Find(parameter->id);
        context.parameterInstances.push_back(Pool::Get<RavuScriptParameterInstance>());
        RavuScriptParameterInstance& slot = *context.parameterInstances.back();
        // The slot comes from a pool and may hold what an earlier call left in it.
        slot.Clear();
        running.GetGame().scripts->load.heldBytes += slot.Bytes();
        slot.parameterId = parameter->id;
        // Evaluated in the context of the caller, not of the function, so an argument can name the
        // caller's own variables and parameters.
        slot.Set(parameter->type, running.context, given ? **given : *parameter->defaultValue);
    }
}

void RunFunction(Running& running, const RunFunctionRavuScriptAction& action) {
    RavuScriptContext& caller = *running.context.scriptContext;
    // A call at action level 2 of a script with depth 0 gives the function depth 3; a call at
    // level 0 within that function gives depth 4.
    int32_t callDepth = caller.callDepth + running.context.actionLevel + 1;
    if (callDepth > DEEPEST_CALL) Running::End(running.context, "functions call one another too deep");
    const auto* function = running.GetGame().levelData->ravuScripts.Find(action.scriptId);
    if (!function) {
        running.finished = true;
        running.GetGame().LogScriptError(
            running.context, "missing script " + std::to_string(action.scriptId));
        return;
    }
    running.functionInstance = Pool::Get<RavuScriptInstance>();
    RavuScriptInstance& called = *running.functionInstance;
    // Taken from the pool as well, so it is reset before anything is filled in. The arguments must
    // be in place before Initialize and the first Update, where the function may read them.
    called.context.Reset();
    called.context.game = &running.GetGame();
    called.context.SetContextValues(caller);
    // Points to the outermost script through any number of calls: a caller without a root is the
    // outermost itself.
    called.context.root = caller.root ? caller.root : &caller;
    called.context.callDepth = callDepth;
    PassArguments(running, action, **function, called.context);
    called.Initialize(running.GetGame(), *function);
    // The function begins in the same update as the call. If it gets through without waiting, it
    // goes back to the pool at once and the caller's next action can follow; otherwise it stays in
    // functionInstance and this action remains unfinished.
    called.Update();
    if (!called.finished) return;
    RavuScriptInstance::Free(std::move(running.functionInstance));
    running.finished = true;
}

// --- Variables

RavuVariableInstance* FindVariable(const Running& running, int32_t id) {
    // The script's own variable hides a global one with the same id. Null if there is neither.
    if (RavuVariableInstance* local = running.context.scriptContext->scriptInstance->FindVariable(id))
        return local;
    auto* global = running.GetGame().scripts->variables.Find(id);
    return global ? global->get() : nullptr;
}

// Asked only once the variable has been found, so an action that names a missing variable ends
// quietly, even if it has no value either.
const RavuValue& ValueOf(const SetVariableRavuScriptAction& action) {
    if (!action.value) throw ScriptError("a variable is set to no value");
    return *action.value;
}

void SetVariable(Running& running, const SetVariableRavuScriptAction& action) {
    if (RavuVariableInstance* variable = FindVariable(running, action.variableId)) {
        variable->Set(variable->variable->type, running.context, ValueOf(action));
    }
    running.finished = true;
}

void ResetVariable(Running& running, const ResetVariableRavuScriptAction& action) {
    if (RavuVariableInstance* variable = FindVariable(running, action.variableId))
        variable->Reset(running.context);
    running.finished = true;
}

void StartSetVariableOverTime(Running& running, const SetVariableOverTimeRavuScriptAction& action) {
    // The start and end of the way are fixed here. Later changes to what the value is made of
    // don't move the end, except for types that have nothing in between.
    RavuVariableInstance* variable = running.variableInstance = FindVariable(running, action.variableId);
    if (!variable) {
        running.finished = true;
        return;
    }
    RavuActionTarget way;
    switch (variable->variable->type) {
        case RavuValueCategory::INT:
            running.startFloat = float(variable->intValue);
            running.endFloat = float(ValueOf(action).GetInt(running.context));
            break;
        case RavuValueCategory::FLOAT:
            running.startFloat = variable->floatValue;
            running.endFloat = ValueOf(action).GetFloat(running.context);
            break;
        case RavuValueCategory::COLOR:
            way.startColor = variable->colorValue;
            way.endColor = ValueOf(action).GetColor(running.context);
            break;
        case RavuValueCategory::VECTOR:
            way.startVector = variable->vectorValue;
            way.endVector = ValueOf(action).GetVector(running.context);
            break;
        default:
            break;
    }
    // Added for every type, also where the numbers are used instead, because the update takes the
    // first entry without looking.
    running.targets.push_back(way);
    running.duration = action.duration->GetFloat(running.context);
    running.easingType = action.easing->GetEasing(running.context);
}

void UpdateSetVariableOverTime(Running& running, const SetVariableOverTimeRavuScriptAction& action) {
    // Without a variable the start has finished the action and variableInstance is null.
    if (running.finished) return;
    RavuVariableInstance& variable = *running.variableInstance;
    const RavuActionTarget& way = running.targets[0];
    float progress = running.Progress();
    // From 10 to 20 at progress 0.25 this is 12.5. The types other than int and float don't use
    // it.
    float number = running.startFloat + progress * (running.endFloat - running.startFloat);
    switch (variable.variable->type) {
        case RavuValueCategory::INT:
            // Converting a float that is outside the range of int is undefined in C++, hence not a
            // plain cast.
            variable.intValue = SaturatedInt(number);
            break;
        case RavuValueCategory::FLOAT:
            variable.floatValue = number;
            break;
        case RavuValueCategory::COLOR:
            variable.colorValue = Lerp(way.startColor, way.endColor, progress);
            break;
        case RavuValueCategory::VECTOR:
            variable.vectorValue = way.startVector + (way.endVector - way.startVector) * progress;
            break;
        default:
            // Nothing lies between two values of such a type, so the variable has the new value
            // from the first update on. The value is evaluated anew in each update until the time
            // is over.
            variable.Set(variable.variable->type, running.context, ValueOf(action));
            break;
    }
    // Comes after the write, so the update in which the time runs out still sets the variable.
    running.FinishAfterDuration();
}

}

std::span<const RavuActionKind> FlowActions() {
    using enum RavuScriptActionType;
    // Static because the span that is returned only points to the rows. A kind with a single
    // function does its work at the start.
    static constexpr RavuActionKind KINDS[] = {
        Kind<StartRepeat, UpdateRepeat>(REPEAT),
        Kind<StartRepeatWhile, UpdateRepeatWhile>(REPEAT_WHILE),
        Kind<StartForEachObject, UpdateForEachObject>(REPEAT_FOR_EACH_OBJECT),
        Kind<StartConditionBlock, UpdateConditionBlock>(CONDITION_BLOCK),
        Kind<StartWait, UpdateWait>(WAIT),
        Kind<StartWaitFrames, UpdateWaitFrames>(WAIT_FRAMES),
        Kind<StopScript>(STOP_SCRIPT),
        Kind<RunFunction>(RUN_FUNCTION),
        Kind<SetVariable>(SET_VARIABLE),
        Kind<ResetVariable>(RESET_VARIABLE),
        Kind<StartSetVariableOverTime, UpdateSetVariableOverTime>(SET_VARIABLE_OVER_TIME),
    };
    return KINDS;
}

}
