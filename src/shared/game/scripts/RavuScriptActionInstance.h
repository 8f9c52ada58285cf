// One running action of an object script: the working record that all kinds share.
//
// A kind is a function that starts it and, if it takes time, one that updates it: right after the start, then
// once in every step until it says that it has finished. The kinds stand in tables in the *Actions.cpp files
// beside this one; to add one, add a line to the table where it fits.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "src/shared/game/scripts/RavuScriptContext.h"
#include "src/shared/level/scripts/Easing.h"
#include "src/shared/level/scripts/RavuScriptActions.h"

namespace Brastel {

// What an action does to one object. The first two are also the ways of camera and variables.
struct RavuActionTarget {
    RavuObjectRef* object = nullptr;
    Vector2 startVector, endVector;
    Color startColor, endColor;
    float startRotation = 0, endRotation = 0;              // degrees
    float startObjectRotation = 0, endObjectRotation = 0;  // of the object itself, where it moves on an orbit
    float distance = 0;                                    // from the centre of the orbit
};

class RavuScriptActionInstance;

struct RavuActionKind {
    using Work = void (*)(RavuScriptActionInstance& running);

    RavuScriptActionType type;
    Work start = nullptr;
    Work update = nullptr;  // null: over when it has started
};

class RavuScriptActionInstance {
public:
    RavuScriptActionInstance();
    ~RavuScriptActionInstance();

    using List = std::vector<std::unique_ptr<RavuScriptActionInstance>>;

    // Starts the action of that context; the list gets it if it takes time. Throws a ScriptError when the
    // script does more than it may.
    static void Start(const RavuScriptActionContext& context, List& running);
    static void StepAll(List& running, float dt);
    static void Free(std::unique_ptr<RavuScriptActionInstance> action);  // with all that it has started
    // For what takes time without a start. `work`: as much as so many starts.
    static void CheckTime(const RavuScriptActionContext& context, int32_t work = 1);
    // Disables the script, which would only do the same again, and throws a ScriptError.
    [[noreturn]] static void End(const RavuScriptActionContext& context, const std::string& reason);

    void Initialize(const RavuScriptActionContext& place);
    void Step(float dt);
    void Update() {
        if (kind->update) kind->update(*this);
    }
    void StopScriptInChildren(int32_t scriptId);
    void SkipFinishedCalls();

    Game& GetGame() const { return *context.scriptContext->game; }
    int32_t Load() const { return 1 + int32_t(targets.size()); }
    // Eased, from 0 to 1; 1 without a duration.
    float Progress() const;
    void FinishAfterDuration() { finished = time >= duration; }
    // Takes the objects of a value as targets.
    void FindTargets(const RavuValue& objects);

    RavuScriptActionContext context;
    const RavuActionKind* kind = nullptr;
    float time = 0;  // game seconds since the start
    int32_t frames = 0;
    float duration = 0;
    EasingType easingType{};
    bool finished = false;

    std::vector<RavuActionTarget> targets;

    // Blocks
    List runningSubActions;
    size_t subActionPointer = 0;  // the next one to start in this pass
    int32_t repeatCount = 0, totalRepeatCount = 0;
    bool condition = false;

    // Of single kinds
    int32_t totalFrames = 0;
    int32_t channel = 0;
    float startFloat = 0, endFloat = 0;
    bool global = false, shortestPath = false, rotateTarget = false;
    Vector2 pivot;
    int32_t transitionType = 0;
    std::unique_ptr<RavuScriptInstance> functionInstance;
    RavuVariableInstance* variableInstance = nullptr;
};

// For functions that take the action as well: Kind<StartMove, UpdateMove>(RavuScriptActionType::MOVE).
template <class Action>
using RavuActionWork = void(RavuScriptActionInstance& running, const Action& action);

template <class Action, RavuActionWork<Action>* WORK>
void Perform(RavuScriptActionInstance& running) {
    WORK(running, static_cast<const Action&>(*running.context.action));
}

template <class Action>
constexpr Action ActionOf(RavuActionWork<Action>*);

template <auto* START>
constexpr RavuActionKind Kind(RavuScriptActionType type) {
    return {type, Perform<decltype(ActionOf(START)), START>};
}

template <auto* START, auto* UPDATE>
constexpr RavuActionKind Kind(RavuScriptActionType type) {
    using Action = decltype(ActionOf(START));
    return {type, Perform<Action, START>, Perform<Action, UPDATE>};
}

std::span<const RavuActionKind> FlowActions();       // blocks, waits, functions, variables
std::span<const RavuActionKind> TransformActions();  // where objects are
std::span<const RavuActionKind> ObjectActions();     // what state they are in, and their looks
std::span<const RavuActionKind> ScreenActions();  // camera, sound, texts, transitions, the rules of the game

}
