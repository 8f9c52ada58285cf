// Levels with scripts, written down shortly, for tests and benchmarks.
//
//     ScriptLevel level;
//     int32_t box = level.Put("Square", {10, 0});
//     RavuScript& script = level.AddScript(RavuScriptActivationType::EVERY_FRAME);
//     Add<MoveRavuScriptAction>(script.actions, {{"targetObjects", Objects({box})}});
//     Game& game = level.Start();
#pragma once

#include "tests/shared/game/Runs.h"

namespace Brastel::Scripts {

using enum RavuValueType;
using Trigger = RavuScriptActivationType;

// --- Values

inline RavuValuePtr Bool(bool value) { return RavuValue::Bool(value); }
inline RavuValuePtr Int(int32_t value) { return RavuValue::Int(value); }
inline RavuValuePtr Float(float value) { return RavuValue::Float(value); }
inline RavuValuePtr Text(std::string value) { return RavuValue::String(std::move(value)); }
inline RavuValuePtr Vector(float x, float y) { return RavuValue::Vector({x, y}); }
inline RavuValuePtr Objects(std::vector<int32_t> ids) { return RavuValue::ObjectSet(std::move(ids)); }

inline RavuValuePtr Of(RavuValueType type, std::initializer_list<RavuValuePtr> operands = {}) {
    RavuValuePtr value = Create(type);
    // The operands become the whole list; without any, the value stays as Create made it.
    if (operands.size() > 0) value->subValues.emplace(operands.begin(), operands.end());
    return value;
}

// A constant, variable or parameter that goes by an id or number.
inline RavuValuePtr Id(RavuValueType type, int32_t id) {
    RavuValuePtr value = Create(type);
    value->intValue = id;
    return value;
}
inline RavuValuePtr AnObject(int32_t id) { return Id(OBJECT_CONSTANT, id); }

// --- Actions

template <class Action>
Action& Add(
    RavuScriptActionList& list,
    std::initializer_list<std::pair<std::string_view, RavuValuePtr>> properties = {}, bool wait = true) {
    auto action = std::make_shared<Action>();
    for (const auto& [name, value] : properties) action->SetProperty(name, value);
    action->wait = wait;
    // The list holds the action by a shared pointer, so the returned reference stays good when the
    // list grows.
    list.push_back(action);
    return *action;
}

inline void AddSet(RavuScriptActionList& list, int32_t variable, RavuValuePtr value) {
    auto& action = Add<SetVariableRavuScriptAction>(list);
    action.variableId = variable;
    action.value = std::move(value);
}

// Adds 1 to a whole number.
inline void AddCount(RavuScriptActionList& list, int32_t variable) {
    AddSet(list, variable, Of(INT_ADD, {Id(INT_VARIABLE, variable), Int(1)}));
}

inline void AddWait(RavuScriptActionList& list, float seconds, bool wait = true) {
    Add<WaitRavuScriptAction>(list, {{"duration", Float(seconds)}}, wait);
}

inline void AddCall(RavuScriptActionList& list, int32_t function, bool wait = true) {
    // The id is filled in after the action has joined the list, which works because Add returns
    // the action itself and not a copy.
    Add<RunFunctionRavuScriptAction>(list, {}, wait).scriptId = function;
}

// --- The level

struct ScriptLevel {
    // Sets the physics type even when it is NONE, and returns the id, which scripts use to name
    // their targets.
    int32_t Put(
        std::string_view name, Vector2 position, PhysicsType physics = PhysicsType::NONE,
        int32_t parentId = 0) {
        RavuObjectData& data = Runs::AddObject(*level, nextId++, name, position, parentId);
        data.properties.Set(RavuPrefabPropertyId::PHYSICS_TYPE, RavuPropertyValue::Int(int32_t(physics)));
        return data.id;
    }
    RavuScript& AddScript(Trigger trigger, std::initializer_list<RavuValuePtr> values = {}) {
        // Takes its id and name from AddFunction, so scripts and functions share one row of ids,
        // and then turns the function into a script with a trigger.
        RavuScript& script = AddFunction();
        script.function = false;
        std::shared_ptr<RavuScriptActivation> activation = Create(trigger);
        // Overwrites the first values that Create has laid out for this trigger. There must not be
        // more of them than the trigger has, since the copy doesn't make room.
        std::ranges::copy(values, activation->values.begin());
        script.activations.push_back(activation);
        return script;
    }
    RavuScript& AddFunction() {
        auto script = std::make_shared<RavuScript>();
        script->id = int32_t(level->ravuScripts.Count()) + 1;
        script->name = "script " + std::to_string(script->id);
        script->function = true;
        level->ravuScripts.Set(script->id, script);
        return *script;
    }
    // Of the category of its value.
    int32_t AddVariable(RavuValuePtr initialValue) {
        auto variable = std::make_shared<RavuVariable>();
        variable->id = 100 + int32_t(level->variables.Count());
        // Has to come before the next line, which moves initialValue away and leaves it null.
        variable->type = GetCategory(initialValue->type);
        variable->initialValue = std::move(initialValue);
        level->variables.Set(variable->id, variable);
        return variable->id;
    }
    // Comes after everything has been put into the level, and before Run, which needs the game. A
    // second call loads the same level into another game, and Run then steps that one.
    Game& Start() {
        game = &Runs::Load(runtime, level);
        Runs::Start(*game);
        return *game;
    }
    // Leaves the input alone, unlike Runs::Step, so the character neither jumps nor turns by
    // itself here.
    void Run(int steps) {
        for (int n = 0; n < steps; ++n) game->Step(Game::FIXED_STEP, false);
    }

    // Declared before the level, so that it exists when NewRavuLevel is called and is destroyed
    // after the level pointer is released.
    Runtime runtime;
    std::shared_ptr<LevelData> level = LevelData::NewRavuLevel();
    int32_t nextId = 3;
    Game* game = nullptr;
};

}
