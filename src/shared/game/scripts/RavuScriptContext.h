// What a running script knows: why it started, and where in its actions it is.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/level/scripts/RavuScript.h"

namespace Brastel {

class Game;
class RavuScriptInstance;
struct RavuScriptActionContext;
struct RavuLayerRef;
struct RavuObjectRef;

// One evaluated value, in the field of its category.
struct RavuSlot {
    void Clear();
    // Throws a ScriptError, and keeps nothing, when the scripts of the game hold too much already.
    void Set(RavuValueCategory category, const RavuScriptActionContext& context, const RavuValue& value);
    int64_t Bytes() const;  // about as many as it takes, and the same on every machine

    bool boolValue = false;
    int32_t intValue = 0;  // also transitions, easings and scripts
    float floatValue = 0;
    std::optional<std::string> stringValue;  // also sounds, music and sprites
    Color colorValue;
    Vector2 vectorValue;
    RavuObjectRef* objectRef = nullptr;
    std::vector<RavuObjectRef*> objectRefs;
    RavuLayerRef* layerRef = nullptr;
};

// The running value of a variable. Level variables belong to the game, others to an instance of their script.
struct RavuVariableInstance : RavuSlot {
    void Initialize(std::shared_ptr<RavuVariable> declaration);  // without a value
    void Reset(const RavuScriptActionContext& context);          // to its initial value

    std::shared_ptr<RavuVariable> variable;
};

// An argument of a function.
struct RavuScriptParameterInstance : RavuSlot {
    int32_t parameterId = 0;
};

// The data of one activation.
struct RavuScriptContext {
    void Reset();
    void SetContextValues(const RavuScriptContext& source);  // what the trigger told

    Game* game = nullptr;
    std::shared_ptr<const RavuScript> script;
    RavuScriptInstance* scriptInstance = nullptr;

    RavuObjectRef* sourceObjectRef = nullptr;
    RavuObjectRef* collidedObjectRef = nullptr;
    Vector2 collisionPoint, collisionNormal;
    float damageAmount = 0;
    int32_t pointerIndex = 0;  // 1 or 2; 0: none

    std::vector<std::unique_ptr<RavuScriptParameterInstance>> parameterInstances;  // of a function call
    int32_t lastAudioInstanceId = 0;

    // Of a function call: the triggered script that it goes back to, and how many calls and blocks lie above.
    RavuScriptContext* root = nullptr;
    int32_t callDepth = 0;
    // What this update has taken so far, calls included.
    int32_t startedActions = 0;
    double updateStart = 0;  // real time; 0: nobody has asked yet
};

// What values are evaluated against: an activation, and the place of an action in it.
struct RavuScriptActionContext {
    // Of the block whose actions stand at this level, on the way up from here.
    int32_t GetRepeatCount(int32_t level) const;
    RavuObjectRef* GetRepeatObject(int32_t level) const;

    const RavuScriptAction* action = nullptr;
    RavuScriptContext* scriptContext = nullptr;
    int32_t actionLevel = 0;  // 0: in the script's own list
    const RavuScriptActionContext* parentContext = nullptr;
    RavuObjectRef* targetObjectRef = nullptr;  // for which an action is evaluating its values
    int32_t repeatCount = 0;                   // the pass of the block around it
    RavuObjectRef* repeatObjectRef = nullptr;
};

}
