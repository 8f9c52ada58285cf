// The base of all actions of object scripts.
//
// An action is a record: what its author set, and how to find it by name. The kinds stand in
// RavuScriptActions.h; running them is the work of the script runtime.
#pragma once

#include <string_view>

#include "src/shared/level/scripts/RavuValue.h"

namespace Brastel {

// Levels store it by number: new kinds go to the end.
DESCRIBED_ENUM(
    RavuScriptActionType, REPEAT, REPEAT_WHILE, CONDITION_BLOCK, WAIT, WAIT_FRAMES, MOVE, SCALE, ROTATE,
    ROTATE_AROUND, SET_VARIABLE, RESET_VARIABLE, RESET_OBJECT, SET_COLOR, SET_TRANSPARENCY,
    SET_SECONDARY_COLOR, SET_SECONDARY_TRANSPARENCY, SET_BORDER_COLOR, SET_BORDER_TRANSPARENCY, SET_SPRITE,
    SET_TEXT, SET_ENABLED, ACTIVATE, DEACTIVATE, DAMAGE, KILL, GAME_FINISH, CAMERA_PAN, CAMERA_FOLLOW_PLAYER,
    CAMERA_ZOOM, CAMERA_ZOOM_RESET, CAMERA_OFFSET, CAMERA_OFFSET_RESET, CAMERA_SHAKE, PLAY_SOUND, PLAY_MUSIC,
    SET_DIRECTION, SET_GRAVITY, SET_VELOCITY, SET_CINEMATIC, SET_INPUT_ENABLED, SET_TIMER_ENABLED,
    GAME_TEXT_SHOW, DIALOG_SHOW, STOP_SCRIPT, TRANSITION_IN, TRANSITION_OUT, TIME_SCALE, RUN_FUNCTION,
    SET_VARIABLE_OVER_TIME, REPEAT_FOR_EACH_OBJECT, STOP_SOUND, PLAY_PARTICLE_SYSTEM, STOP_PARTICLE_SYSTEM)

using RavuScriptActionPropertySpec = RavuValuePropertySpec;
using RavuScriptActionSpec = RavuValueSpec;

class RavuScriptAction {
public:
    // A value of the action. Each enters itself in the list of its action, so that the order of declaration
    // is the order in the editor and in level files.
    class Property {
    public:
        Property(RavuScriptAction& action, RavuScriptActionPropertySpec spec, int firstVersion);
        Property(const Property&) = delete;

        const RavuValue* operator->() const { return value.get(); }
        const RavuValue& operator*() const { return *value; }

        const std::string_view name;
        const std::vector<RavuValueCategory> categories;
        const int firstVersion;  // level files of older versions don't have it
        RavuValuePtr value;
    };

    virtual ~RavuScriptAction() = default;

    std::shared_ptr<RavuScriptAction> Copy() const;

    // Actions nested in this one, at any depth.
    virtual int GetActionCount() const { return 0; }
    virtual void SetSelectedRecursive(bool value) { selected = value; }
    virtual bool AnyActionSelected() const { return selected; }
    virtual bool AllActionsSelected() const { return selected; }

    // Properties by their exact names. Unknown names give null and change nothing.
    RavuValuePtr GetProperty(std::string_view name) const;
    void SetProperty(std::string_view name, RavuValuePtr value);  // keeps this very tree
    void ResetProperty(std::string_view name);
    RavuScriptActionSpec GetSpec() const;

    const RavuScriptActionType type;
    bool collapsed = false;  // shown folded in the editor
    bool wait = true;        // its list goes on only when this has ended
    bool selected = false;   // in the editor; never stored
    std::vector<Property*> properties;

protected:
    using Type = RavuScriptActionType;
    using Category = RavuValueCategory;

    explicit RavuScriptAction(RavuScriptActionType type) : type(type) {}
    RavuScriptAction(const RavuScriptAction&) = delete;

    // Takes over what isn't a property. The source is of the same kind.
    virtual void CopyContent(const RavuScriptAction&) {}

    // Declarations of properties, with what a new action has there.
    Property Objects(std::string_view name, RavuValuePtr value = RavuValue::ObjectSet({}));
    Property Bool(std::string_view name, bool value, int firstVersion = 1);
    Property Int(std::string_view name, int32_t value);
    Property Float(std::string_view name, float value, int firstVersion = 1);
    Property Text(std::string_view name);
    Property Color(std::string_view name, Brastel::Color value);
    Property Vector(std::string_view name, Vector2 value);
    // Starts as the category's own default.
    Property Value(std::string_view name, RavuValueCategory category);

private:
    Property* FindProperty(std::string_view name) const;
};

// The actions of a script or a block, run in this order.
class RavuScriptActionList : public RecordList<RavuScriptAction> {
public:
    int GetActionCount() const;  // at every depth
    void SetAllActionsSelected(bool selected) const;
    bool AnyActionSelected() const;
    bool AllActionsSelected() const;  // true for an empty list
};

// A new action with its default values. Throws an ArgumentError for a type outside the enumeration.
std::shared_ptr<RavuScriptAction> Create(RavuScriptActionType type);
// Whether the editor offers to wait for the action. The others end in the step in which they start.
bool HasWait(RavuScriptActionType type);

}
