// One node of a value expression. Everything that a script's author can set is such a tree: constants,
// variables and queries of the game at its leaves, operators above them.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Vector.h"
#include "src/shared/core/RecordList.h"
#include "src/shared/level/scripts/Easing.h"
#include "src/shared/level/scripts/RavuValueType.h"

namespace Brastel {

struct RavuObjectRef;
struct RavuScriptActionContext;

struct RavuLayerRef;
using RavuValuePtr = std::shared_ptr<RavuValue>;

// A place for a value: an operand of a node, or a property of a trigger or an action.
struct RavuValuePropertySpec {
    std::string_view name;
    std::vector<RavuValueCategory> categories;  // what it accepts
    RavuValuePtr startValue;                    // copied into everything new
};

struct RavuValueSpec {
    std::vector<RavuValuePropertySpec> properties;

    RecordList<RavuValue> CreateValues() const;
};

// Fields that the type doesn't use are stored and copied all the same.
struct RavuValue {
    RavuValueType type = RavuValueType::BOOL_CONSTANT;
    bool boolValue = false;
    int32_t intValue = 0;  // also ids of objects, scripts, layers, variables and parameters (0: none chosen)
    float floatValue = 0;
    std::optional<std::string> stringValue;
    Brastel::Color colorValue;
    Vector2 vectorValue;
    std::optional<std::vector<int32_t>> intListValue;  // ids of objects
    // The operands, in the order of the spec. A node owns them alone: trees never share nodes.
    std::optional<RecordList<RavuValue>> subValues;

    // Constants.
    static RavuValuePtr Bool(bool value);
    static RavuValuePtr Int(int32_t value);
    static RavuValuePtr Float(float value);
    static RavuValuePtr String(std::string value);
    static RavuValuePtr Color(Brastel::Color value);
    static RavuValuePtr Vector(Vector2 value);
    static RavuValuePtr ObjectSet(std::vector<int32_t> ids);

    // What it evaluates to in the running game. A node of another category gives nothing, and the script
    // error log a line. Throws a ScriptError for what can't be evaluated at all. (RavuValueNumbers.cpp,
    // RavuValueObjects.cpp)
    using Context = RavuScriptActionContext;
    bool GetBool(const Context& context) const;
    int32_t GetInt(const Context& context) const;
    float GetFloat(const Context& context) const;  // of whole numbers too
    std::optional<std::string> GetString(const Context& context) const;
    Brastel::Color GetColor(const Context& context) const;
    Vector2 GetVector(const Context& context) const;
    std::optional<std::string> GetSound(const Context& context) const;
    std::optional<std::string> GetMusic(const Context& context) const;
    std::optional<std::string> GetSprite(const Context& context) const;
    RavuObjectRef* GetObject(const Context& context) const;
    // Appends; a single object is a set of one.
    void GetObjectSet(const Context& context, std::vector<RavuObjectRef*>& objects) const;
    RavuLayerRef* GetLayer(const Context& context) const;
    int32_t GetTransition(const Context& context) const;
    EasingType GetEasing(const Context& context) const;
    int32_t GetScript(const Context& context) const;
    // As a filter of objects: whether it stands for any object, or for a set that has this one.
    bool IsValidObject(const Context& context, const RavuObjectRef* object) const;

    // The operands that this type has. Throws an ArgumentError for constants, variables and parameters.
    const RavuValueSpec& GetSpec() const;
    // Levels from strangers may lack operands: throws a ScriptError then.
    const RavuValue& Operand(size_t index) const;
};

}
