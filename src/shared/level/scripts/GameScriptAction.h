// The base of all actions of tile scripts.
//
// An action is a record whose properties have names and text forms: the level file and the editor deal in
// texts only. The kinds stand in GameScriptActions.h.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/base/Color.h"
#include "engine/data/Describe.h"
#include "src/shared/level/scripts/GameScriptValues.h"
#include "src/shared/level/scripts/SerializedGameScript.h"

namespace Brastel {

// Level files store the number, older ones the name: new kinds go to the end.
DESCRIBED_ENUM(
    GameScriptActionType, RUN_SCRIPT, STOP_SCRIPTS, WAIT, WAIT_FRAMES, MOVE, JUMP, SLAM, CHARGE, SCALE,
    ROTATE, ROTATE_AROUND, SET_DIRECTION, ACTIVATE, DEACTIVATE, PLAY_SOUND, PLAY_MUSIC, SET_CINEMATIC,
    SET_INPUT_ENABLED, PAN_CAMERA_TO_OBJECT, CAMERA_FOLLOW_PLAYER, SHOW_GAME_TEXT, SET_VULNERABLE, COLOR,
    DAMAGE, KILL, FINISH, SET_GRAVITY, SET_VELOCITY)

// How a target value applies.
DESCRIBED_ENUM(GameScriptValueType, RELATIVE_TO_CURRENT, RELATIVE_TO_INITIAL, ABSOLUTE)

// How the editor shows a property.
DESCRIBED_ENUM(
    GameScriptActionPropertyType, BOOL, INT, FLOAT, STRING, ENUM, SPRITE, SOUND, MUSIC, SCRIPT, LINK, VECTOR2,
    COLOR)

struct GameScriptActionPropertySpec {
    std::string_view name;
    GameScriptActionPropertyType type{};
    int32_t maxLength = 0;                     // of a text; 0: no limit
    std::vector<std::string_view> enumValues;  // names in order
    int32_t maxLinks = 0;                      // 0: no limit; 1: a single id instead of a list
    bool optional = false;
    int32_t firstVersion = 1;  // level files of older versions don't have it
};

struct GameScriptActionSpec {
    std::vector<GameScriptActionPropertySpec> properties;
};

// The live value of a property: who changes it changes the action. None for an unknown name.
using GameScriptPropertyValue = std::variant<
    std::monostate, bool*, int32_t*, std::string*, std::vector<int32_t>*, GameScriptIntValue*,
    GameScriptFloatValue*, GameScriptVector2Value*, GameScriptValueType*, Color*>;

class GameScriptAction {
public:
    // In links, these stand for no entity of their own; every other id is an entity of the game.
    static constexpr int32_t LINK_SCRIPTED_ENTITY = 0;
    static constexpr int32_t LINK_ENTERING_ENTITY = -1;

    class AnyProperty {
    public:
        AnyProperty(GameScriptAction& action, GameScriptActionPropertySpec spec);
        AnyProperty(const AnyProperty&) = delete;
        virtual ~AnyProperty() = default;

        virtual GameScriptPropertyValue Get() = 0;
        virtual std::string ToText() const = 0;
        virtual void SetText(std::string_view text) = 0;  // throws when the text doesn't fit
        virtual void Reset() = 0;
        virtual void CopyFrom(const AnyProperty& source) = 0;  // of the same type

        const GameScriptActionPropertySpec spec;
    };

    // Each enters itself in the list of its action, so that the order of declaration is the order in the
    // editor and in level files.
    template <class T>
    class Property;

    virtual ~GameScriptAction() = default;

    std::shared_ptr<GameScriptAction> Copy() const;

    // By exact names. Unknown names give none and change nothing.
    GameScriptPropertyValue GetProperty(std::string_view name) const;
    virtual void SetProperty(std::string_view name, std::string_view text);
    void ResetProperty(std::string_view name);
    GameScriptActionSpec GetSpec() const;
    // Every property that level files of that version have, also one at its default.
    SerializedGameScriptAction ToSerialized(int32_t version = INT32_MAX) const;

    const GameScriptActionType type;
    bool wait = true;  // the script goes on only when this has ended
    std::vector<AnyProperty*> properties;

protected:
    using Type = GameScriptActionType;
    using PropertyType = GameScriptActionPropertyType;

    explicit GameScriptAction(GameScriptActionType type) : type(type) {}
    GameScriptAction(const GameScriptAction&) = delete;

private:
    AnyProperty* FindProperty(std::string_view name) const;
};

template <class T>
class GameScriptAction::Property : public AnyProperty {
public:
    Property(GameScriptAction& action, std::string_view name, T startValue = {});
    Property(GameScriptAction& action, GameScriptActionPropertySpec spec, T startValue = {})
        : AnyProperty(action, std::move(spec)), value(startValue), startValue(std::move(startValue)) {}

    const T& operator*() const { return value; }
    const T* operator->() const { return &value; }

    GameScriptPropertyValue Get() override { return &value; }
    std::string ToText() const override;
    void SetText(std::string_view text) override;
    void Reset() override { value = startValue; }
    void CopyFrom(const AnyProperty& source) override { value = static_cast<const Property&>(source).value; }

    T value;

private:
    const T startValue;
};

// A new action with its default values. Throws an ArgumentError for a type outside the enumeration.
std::shared_ptr<GameScriptAction> Create(GameScriptActionType type);
// The same from an old record. Throws when its type or a value can't be read.
std::shared_ptr<GameScriptAction> Create(const SerializedGameScriptAction& record);

}
