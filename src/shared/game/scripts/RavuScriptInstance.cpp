/*
 * Runs the actions of scripts step by step and keeps count of what they hold. An instance starts
 * its actions in list order until the latest one still running is to be waited for; Step advances
 * the running ones, and Update then starts what may follow. An action can have sub-actions or the
 * instance of a called function, so stepping and freeing go down through both. The bytes that a
 * slot adds to the ScriptLoad must come off when it goes back to its pool. Taking too much ends
 * the script with a ScriptError.
 */
#include "src/shared/game/scripts/RavuScriptInstance.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>

#include "engine/base/Error.h"
#include "src/shared/core/MathUtils.h"
#include "src/shared/core/Pool.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/scripts/RavuScriptActionInstance.h"

namespace Brastel {

namespace {

// The bytes come off before Clear, which lowers what Bytes returns: a slot with a text of 20
// characters counts 520, after Clear 500, and 20 would stay in the sum.
template <class Slot>
void FreeSlot(ScriptLoad& load, std::unique_ptr<Slot> slot) {
    load.heldBytes -= slot->Bytes();
    if (slot->stringValue || !slot->objectRefs.empty()) slot->Clear();
    Pool::Free(std::move(slot));
}

template <class T>
void FreeAll(std::vector<std::unique_ptr<T>>& running) {
    for (std::unique_ptr<T>& one : running) T::Free(std::move(one));
    running.clear();
}

// The table is built and checked at the first call, so a type without a start function shows with
// the first action to run, whatever its type. If that throws, the next call builds again.
const RavuActionKind& KindOf(RavuScriptActionType type) {
    static const auto KINDS = [] {
        std::array<RavuActionKind, EnumCount<RavuScriptActionType>()> kinds{};
        for (std::span<const RavuActionKind> some :
             {FlowActions(), TransformActions(), ObjectActions(), ScreenActions()}) {
            for (const RavuActionKind& kind : some) kinds.at(size_t(kind.type)) = kind;
        }
        for (const auto& [name, type] : ENUM_ENTRIES<RavuScriptActionType>) {
            if (kinds.at(size_t(type)).start) continue;
            throw MissingValueError(
                "script actions of the kind " + std::string(name) +
                " have no line in a table of the *Actions.cpp files");
        }
        return kinds;
    }();
    return KINDS.at(size_t(type));
}

}

// --- Contexts ---------------------------------------------------------------------------------------------

void RavuScriptContext::Reset() {
    game = nullptr;
    script = nullptr;
    scriptInstance = nullptr;
    sourceObjectRef = collidedObjectRef = nullptr;
    collisionPoint = collisionNormal = {};
    damageAmount = 0;
    pointerIndex = 0;
    lastAudioInstanceId = 0;
    root = nullptr;
    callDepth = startedActions = 0;
    updateStart = 0;
}

void RavuScriptContext::SetContextValues(const RavuScriptContext& source) {
    sourceObjectRef = source.sourceObjectRef;
    collidedObjectRef = source.collidedObjectRef;
    collisionPoint = source.collisionPoint;
    collisionNormal = source.collisionNormal;
    damageAmount = source.damageAmount;
    pointerIndex = source.pointerIndex;
}

namespace {

// From level 3, with parents at 2 and 1, a request for level 1 stops at the second parent. A chain
// that ends early gives its outermost context.
const RavuScriptActionContext& ContextAt(const RavuScriptActionContext& from, int32_t level) {
    const RavuScriptActionContext* context = &from;
    while (context->actionLevel > level && context->parentContext) context = context->parentContext;
    return *context;
}

}

int32_t RavuScriptActionContext::GetRepeatCount(int32_t level) const {
    return ContextAt(*this, level).repeatCount;
}

RavuObjectRef* RavuScriptActionContext::GetRepeatObject(int32_t level) const {
    return ContextAt(*this, level).repeatObjectRef;
}

// --- Variables --------------------------------------------------------------------------------------------

namespace {

// The static room sums up the unused entries of the lists set here; the old share comes off before
// the change and the new one goes on after it, so a resize elsewhere would upset the sum. A list
// with space for 1000 that is set to 10 objects adds 990. The objects must not lie in kept itself,
// which assign overwrites.
void SetObjects(std::vector<RavuObjectRef*>& kept, std::span<RavuObjectRef* const> objects) {
    // Small sets keep the memory of large ones for the next, unless all of them together keep too much.
    constexpr int64_t MOST_ROOM = 5'000'000;
    static int64_t room = 0;
    room -= int64_t(kept.capacity() - kept.size());
    kept.assign(objects.begin(), objects.end());
    if (room + int64_t(kept.capacity() - kept.size()) > MOST_ROOM) kept.shrink_to_fit();
    room += int64_t(kept.capacity() - kept.size());
}

}

void RavuSlot::Clear() {
    boolValue = false;
    intValue = 0;
    floatValue = 0;
    stringValue.reset();
    colorValue = Color::Clear();
    vectorValue = {};
    objectRef = nullptr;
    if (!objectRefs.empty()) SetObjects(objectRefs, {});
    layerRef = nullptr;
}

void RavuSlot::Set(
    RavuValueCategory category, const RavuScriptActionContext& context, const RavuValue& value) {
    // Just the difference goes to the load below, so it must already hold these bytes. Categories
    // that return from the switch leave Bytes unchanged; texts and object sets break and are
    // counted.
    const int64_t before = Bytes();
    switch (category) {
        using enum RavuValueCategory;
        case BOOL:
            boolValue = value.GetBool(context);
            return;
        case INT:
            intValue = value.GetInt(context);
            return;
        case FLOAT:
            floatValue = value.GetFloat(context);
            return;
        case STRING:
            stringValue = value.GetString(context);
            break;
        case COLOR:
            colorValue = value.GetColor(context);
            return;
        case VECTOR:
            vectorValue = value.GetVector(context);
            return;
        case SOUND:
            stringValue = value.GetSound(context);
            break;
        case MUSIC:
            stringValue = value.GetMusic(context);
            break;
        case OBJECT:
            objectRef = value.GetObject(context);
            return;
        case OBJECT_SET: {
            // The expression may read this very slot.
            PooledList<RavuObjectRef*> objects;
            value.GetObjectSet(context, *objects);
            SetObjects(objectRefs, *objects);
            break;
        }
        case TRANSITION:
            intValue = value.GetTransition(context);
            return;
        case EASING:
            intValue = int32_t(value.GetEasing(context));
            return;
        case SPRITE:
            stringValue = value.GetSprite(context);
            break;
        case SCRIPT:
            intValue = value.GetScript(context);
            return;
        case LAYER:
            layerRef = value.GetLayer(context);
            return;
    }
    const int64_t held = Bytes();
    if (held == before) return;
    ScriptLoad& load = context.scriptContext->game->scripts->load;
    load.heldBytes += held - before;
    // A slot that shrinks is let through even when the load is full. One that grew is emptied:
    // going from 20 to 300 characters added 280, and Clear takes 300 off, which leaves the 500 of
    // an empty slot. End throws by itself; the last throw is for contexts without a script.
    if (held < before || !load.IsFull()) return;
    Clear();
    load.heldBytes += Bytes() - held;
    constexpr const char* REASON = "too much in variables";
    if (context.scriptContext->script) RavuScriptActionInstance::End(context, REASON);
    throw ScriptError(REASON);
}

// Fixed weights, and sizes rather than capacities, which libraries choose differently: 20
// characters and three objects make 500 + 20 + 30 = 550.
int64_t RavuSlot::Bytes() const {
    constexpr size_t EMPTY = 500, OBJECT = 10;
    return int64_t(EMPTY + (stringValue ? stringValue->size() : 0) + objectRefs.size() * OBJECT);
}

void RavuVariableInstance::Initialize(std::shared_ptr<RavuVariable> declaration) {
    variable = std::move(declaration);
    Clear();
}

void RavuVariableInstance::Reset(const RavuScriptActionContext& context) {
    Set(variable->type, context, *variable->initialValue);
}

// --- Instances --------------------------------------------------------------------------------------------

RavuScriptInstance::RavuScriptInstance() { variableContext.scriptContext = &context; }
RavuScriptInstance::~RavuScriptInstance() = default;

void RavuScriptInstance::Initialize(Game& game, std::shared_ptr<const RavuScript> script) {
    pointer = 0;
    finished = false;

    context.game = &game;
    context.script = std::move(script);
    context.scriptInstance = this;
    for (const std::shared_ptr<RavuVariable>& declaration : context.script->variables) {
        auto variable = Pool::Get<RavuVariableInstance>();
        variable->Initialize(declaration);
        // Counted first, as Reset adds just what goes beyond an empty slot. The variable joins the
        // list after its initial value is known, so FindVariable gives that value the earlier ones
        // but not itself. On an error, those already in the list wait for Free.
        game.scripts->load.heldBytes += variable->Bytes();
        try {
            variable->Reset(variableContext);
        } catch (...) {
            FreeSlot(game.scripts->load, std::move(variable));
            throw;
        }
        variables.push_back(std::move(variable));
    }
}

// Actions go first, as their contexts point into this instance. The context must still have its
// game, as the load is corrected through it.
void RavuScriptInstance::Free(std::unique_ptr<RavuScriptInstance> instance) {
    FreeAll(instance->runningActions);
    ScriptLoad& load = instance->context.game->scripts->load;
    for (auto& variable : instance->variables) FreeSlot(load, std::move(variable));
    instance->variables.clear();
    for (auto& parameter : instance->context.parameterInstances) FreeSlot(load, std::move(parameter));
    instance->context.parameterInstances.clear();
    Pool::Free(std::move(instance));
}

RavuVariableInstance* RavuScriptInstance::FindVariable(int32_t variableId) const {
    // The last one of an id counts.
    for (size_t n = variables.size(); n-- > 0;) {
        if (variables[n]->variable->id == variableId) return variables[n].get();
    }
    return nullptr;
}

// An action that finishes at once does not enter the list, so the next one follows in the same
// call. With A running, B waited for and C after it, pointer stops at 2 and C starts once B has
// gone, even if A still runs. The |= keeps a finished set by StopScriptInChildren.
void RavuScriptInstance::Update() {
    context.startedActions = 0;
    const RavuScriptActionList& actions = context.script->actions;
    while (runningActions.empty() || !runningActions.back()->context.action->wait) {
        if (size_t(pointer) >= actions.size()) {
            finished |= runningActions.empty();
            return;
        }
        RavuScriptActionInstance::Start({actions[size_t(pointer)].get(), &context}, runningActions);
        ++pointer;
    }
}

void RavuScriptInstance::Step(float dt) {
    context.startedActions = 0;
    RavuScriptActionInstance::StepAll(runningActions, dt);
}

// A call is the last if its list has nothing more to start and nothing runs beside it. In a
// condition block the search goes on with the branch taken and the block's own pointer; other
// types end it with null, as they may have more to do.
RavuScriptActionInstance* RavuScriptInstance::FindLastCall() const {
    const std::vector<std::unique_ptr<RavuScriptActionInstance>>* running = &runningActions;
    const RavuScriptActionList* actions = &context.script->actions;
    for (size_t next = size_t(pointer); next >= actions->size() && running->size() == 1;) {
        RavuScriptActionInstance& action = *running->front();
        if (action.functionInstance) return &action;
        if (action.context.action->type != RavuScriptActionType::CONDITION_BLOCK) break;
        const auto& block = static_cast<const ConditionBlockRavuScriptAction&>(*action.context.action);
        actions = action.condition ? &block.actions : &block.elseActions;
        running = &action.runningSubActions;
        next = action.subActionPointer;
    }
    return nullptr;
}

void RavuScriptInstance::StopScriptInChildren(int32_t scriptId) {
    for (const auto& action : runningActions) action->StopScriptInChildren(scriptId);
}

// --- Actions ----------------------------------------------------------------------------------------------

RavuScriptActionInstance::RavuScriptActionInstance() = default;
RavuScriptActionInstance::~RavuScriptActionInstance() = default;

// A script must not freeze the game, whatever it loops over. Most updates are over before the clock is read.
void RavuScriptActionInstance::CheckTime(const RavuScriptActionContext& context, int32_t work) {
    constexpr int32_t WORK_BETWEEN_LOOKS = 16;
    RavuScriptContext& script =
        context.scriptContext->root ? *context.scriptContext->root : *context.scriptContext;
    // The root counts for the functions it calls. The clock is read when the count passes a
    // multiple of 16, so from 15 to 16 but not from 16 to 17, and the first look sets the start,
    // so the time before it does not count.
    int32_t before = script.startedActions;
    script.startedActions += work;
    if (!script.script || before / WORK_BETWEEN_LOOKS == script.startedActions / WORK_BETWEEN_LOOKS) return;
    double now = std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    if (before < WORK_BETWEEN_LOOKS) script.updateStart = now;
    double seconds = now - script.updateStart, most = script.game->scripts->load.mostSeconds;
    // With 2 seconds as the limit and three scripts disabled, the next may take 2 / 8 = 0.25. From
    // ten disabled on, this thousandth is larger than the halved limit and is what remains.
    if (seconds < most / 1000) return;
    // Many slow scripts must not add up: each that had to be stopped leaves the next one half the time.
    auto stopped = std::ranges::count_if(
        script.game->scripts->all, [](const auto& entry) { return entry.value->disabled; });
    if (seconds > std::ldexp(most, -int(stopped))) End(context, "process time too long");
}

// Does not return, which callers count on. Disabling comes before the throw, as unwinding can free
// the action that owns the context.
void RavuScriptActionInstance::End(const RavuScriptActionContext& context, const std::string& reason) {
    context.scriptContext->game->DisableScript(context, reason);
    throw ScriptError(reason);
}

// Room for targets that actions keep in the pool.
static size_t spareTargets = 0;

void RavuScriptActionInstance::Start(const RavuScriptActionContext& context, List& running) {
    CheckTime(context);
    auto action = Pool::Get<RavuScriptActionInstance>();
    // The sum covers actions in the pool, so the room of this one leaves it here and comes back in
    // Free.
    spareTargets -= action->targets.capacity();
    try {
        action->Initialize(context);
        action->Update();
    } catch (...) {
        Free(std::move(action));
        throw;
    }
    if (action->finished) return Free(std::move(action));
    ScriptLoad& load = context.scriptContext->game->scripts->load;
    // An action that lives on is counted here and again in each StepAll it outlasts. It joins the
    // list before the check, so that its owner frees it if End throws.
    load.runningActions += action->Load();
    running.push_back(std::move(action));
    if (load.IsFull()) End(context, "too many actions at once");
}

// After an erase the next action is at the same index, so n stays. The order of starts is kept, as
// Update judges by the last one. An action that throws remains in the list for its owner to free.
void RavuScriptActionInstance::StepAll(List& running, float dt) {
    for (size_t n = 0; n < running.size();) {
        RavuScriptActionInstance& action = *running[n];
        action.Step(dt);
        action.Update();
        if (!action.finished) {
            action.GetGame().scripts->load.runningActions += action.Load();
            ++n;
            continue;
        }
        Free(std::move(running[n]));
        running.erase(running.begin() + std::ptrdiff_t(n));
    }
}

void RavuScriptActionInstance::Free(std::unique_ptr<RavuScriptActionInstance> action) {
    FreeAll(action->runningSubActions);
    if (action->functionInstance) RavuScriptInstance::Free(std::move(action->functionInstance));
    constexpr size_t MOST_SPARE = 500'000;
    if (spareTargets + action->targets.capacity() > MOST_SPARE) {
        action->targets = std::vector<RavuActionTarget>();
    }
    spareTargets += action->targets.capacity();
    Pool::Free(std::move(action));
}

// Pooled actions carry old values, so the fields are set anew before start fills them in.
// Sub-actions and function are not among them, as Free has emptied both. The contexts that place
// points to must outlive the action.
void RavuScriptActionInstance::Initialize(const RavuScriptActionContext& place) {
    context = place;
    kind = &KindOf(context.action->type);
    time = duration = startFloat = endFloat = 0;
    frames = totalFrames = channel = repeatCount = totalRepeatCount = transitionType = 0;
    easingType = EasingType::LINEAR;
    finished = condition = global = shortestPath = rotateTarget = false;
    pivot = {};
    targets.clear();
    subActionPointer = 0;
    variableInstance = nullptr;
    kind->start(*this);
}

void RavuScriptActionInstance::Step(float dt) {
    time += dt;
    ++frames;
    StepAll(runningSubActions, dt);
    if (!functionInstance) return;
    functionInstance->Step(dt);
    functionInstance->Update();
    if (functionInstance->finished) {
        RavuScriptInstance::Free(std::move(functionInstance));
        finished = true;
    } else {
        SkipFinishedCalls();
    }
}

// A function that waits and ends with a call of itself goes on in place of the first call, however often. It
// may call itself through others, each of which has nothing left to do either.
void RavuScriptActionInstance::SkipFinishedCalls() {
    constexpr int MOST_IN_TURNS = 16;
    const RavuScriptInstance* called = functionInstance.get();
    for (int n = 0; n < MOST_IN_TURNS; ++n) {
        RavuScriptActionInstance* last = called->FindLastCall();
        if (!last) return;
        called = last->functionInstance.get();
        if (called->context.script != functionInstance->context.script) continue;
        // With the outer call at depth 1 and the inner one at 3, skipped is 2, so the inner one
        // goes on at 1 and its own last calls move up with it; the depth does not grow with the
        // turns. The inner instance is moved out before the old one is freed, as last is part of
        // that one.
        const int32_t skipped = called->context.callDepth - functionInstance->context.callDepth;
        std::unique_ptr<RavuScriptInstance> next = std::move(last->functionInstance);
        RavuScriptInstance::Free(std::move(functionInstance));
        functionInstance = std::move(next);
        for (RavuScriptInstance* below = functionInstance.get(); below;) {
            below->context.callDepth -= skipped;
            last = below->FindLastCall();
            below = last ? last->functionInstance.get() : nullptr;
        }
        return;
    }
}

void RavuScriptActionInstance::StopScriptInChildren(int32_t scriptId) {
    for (const auto& action : runningSubActions) action->StopScriptInChildren(scriptId);
    if (functionInstance && functionInstance->context.script->id == scriptId)
        functionInstance->finished = true;
}

// A duration of 0 counts as done, which also avoids the division; at time 0.5 of duration 2, Ease
// gets 0.25.
float RavuScriptActionInstance::Progress() const {
    return Ease(easingType, duration > 0 ? MathUtils::Clamp(time / duration, 0.0f, 1.0f) : 1);
}

void RavuScriptActionInstance::FindTargets(const RavuValue& objects) {
    PooledList<RavuObjectRef*> found;
    objects.GetObjectSet(context, *found);
    for (RavuObjectRef* object : found) targets.push_back({object});
}

}
