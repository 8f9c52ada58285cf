// The kinds of actions for levels of objects, each with its properties and what a new one holds.
//
// To add a kind: its name at the end of RavuScriptActionType, its record here and in the list of
// RavuScriptActions.cpp, and its work in a table of src/shared/game/scripts (RavuScriptActionInstance.h).
#pragma once

#include "engine/data/OrderedMap.h"
#include "src/shared/level/scripts/RavuScriptAction.h"

namespace Brastel {

// Blocks.

struct ContainerRavuScriptAction : RavuScriptAction {
    // Each block passes its own type, which can't change later: Copy uses it to make the same kind
    // again.
    explicit ContainerRavuScriptAction(Type type) : RavuScriptAction(type) {}

    // These four reach into `actions`. A block with a second list has to override them again, as
    // ConditionBlockRavuScriptAction does.
    int GetActionCount() const override;
    void SetSelectedRecursive(bool value) override;
    bool AnyActionSelected() const override;
    bool AllActionsSelected() const override;

    // Not a property, so GetProperty and GetSpec don't know it and CopyContent has to carry it
    // over.
    RavuScriptActionList actions;

protected:
    void CopyContent(const RavuScriptAction& source) override;
};

// The base is built before the members, so the list of properties already exists when `count`
// enters itself in it. That holds for all kinds below.
struct RepeatRavuScriptAction : ContainerRavuScriptAction {
    RepeatRavuScriptAction() : ContainerRavuScriptAction(Type::REPEAT) {}
    // Accepts the INT category alone and starts with 5 rounds.
    Property count = Int("count", 5);
};

struct RepeatWhileRavuScriptAction : ContainerRavuScriptAction {
    RepeatWhileRavuScriptAction() : ContainerRavuScriptAction(Type::REPEAT_WHILE) {}
    // Holds a value tree instead of a plain bool, so SetProperty can put another tree in its
    // place. A new block has the constant true.
    Property condition = Bool("condition", true);
};

// Its target may be one object or a set and starts as an empty set.
struct RepeatForEachObjectRavuScriptAction : ContainerRavuScriptAction {
    RepeatForEachObjectRavuScriptAction() : ContainerRavuScriptAction(Type::REPEAT_FOR_EACH_OBJECT) {}
    Property targetObjects = Objects("targetObjects");
};

// Has two lists: the inherited `actions` and `elseActions`. Whatever walks through nested actions
// has to visit both, hence the overrides.
struct ConditionBlockRavuScriptAction : ContainerRavuScriptAction {
    ConditionBlockRavuScriptAction() : ContainerRavuScriptAction(Type::CONDITION_BLOCK) {}

    int GetActionCount() const override;
    void SetSelectedRecursive(bool value) override;
    bool AnyActionSelected() const override;
    bool AllActionsSelected() const override;

    // Like `actions` it stands outside the properties, and CopyContent copies it.
    RavuScriptActionList elseActions;
    Property condition = Bool("condition", true);

protected:
    void CopyContent(const RavuScriptAction& source) override;
};

struct WaitRavuScriptAction : RavuScriptAction {
    WaitRavuScriptAction() : RavuScriptAction(Type::WAIT) {}
    // A float, so parts of a unit are possible; WaitFramesRavuScriptAction takes whole numbers.
    Property duration = Float("duration", 1);
};

struct WaitFramesRavuScriptAction : RavuScriptAction {
    WaitFramesRavuScriptAction() : RavuScriptAction(Type::WAIT_FRAMES) {}
    Property frames = Int("frames", 1);
};

// Names its script through a property, so Copy needs no help here, in contrast to
// RunFunctionRavuScriptAction.
struct StopScriptRavuScriptAction : RavuScriptAction {
    StopScriptRavuScriptAction() : RavuScriptAction(Type::STOP_SCRIPT) {}
    // Starts with whatever GetDefaultValue gives for the SCRIPT category.
    Property script = Value("script", Category::SCRIPT);
};

struct RunFunctionRavuScriptAction : RavuScriptAction {
    RunFunctionRavuScriptAction() : RavuScriptAction(Type::RUN_FUNCTION) {}

    // Can't be reached by GetProperty or SetProperty; code that uses it needs the concrete type.
    int32_t scriptId = 0;
    // By the id of the parameter. What has no entry takes the parameter's default.
    OrderedMap<int32_t, RavuValuePtr> parameterValues;

protected:
    // Copies the id and the arguments. A further field that isn't a property has to be added to
    // it.
    void CopyContent(const RavuScriptAction& source) override;
};

// Variables.

struct VariableRavuScriptAction : RavuScriptAction {
    // Takes the type from the derived kind, since setting, setting over time and resetting share
    // this base.
    explicit VariableRavuScriptAction(Type type) : RavuScriptAction(type) {}

    // A plain field as well, carried by CopyContent and not part of GetSpec.
    int32_t variableId = 0;

protected:
    void CopyContent(const RavuScriptAction& source) override;
};

struct SetVariableRavuScriptAction : VariableRavuScriptAction {
    // The default lets the table of makers build this kind without arguments, while
    // SetVariableOverTimeRavuScriptAction passes its own type.
    explicit SetVariableRavuScriptAction(Type type = Type::SET_VARIABLE) : VariableRavuScriptAction(type) {}

    RavuValuePtr value;  // null until the variable is chosen

protected:
    // Copies the value in addition to the inherited id. The kind below uses it unchanged, as its
    // own additions are properties.
    void CopyContent(const RavuScriptAction& source) override;
};

// Inherits the variable and its target value as plain fields and adds the two properties, so a
// copy is filled in both ways: by the loop in Copy and by CopyContent.
struct SetVariableOverTimeRavuScriptAction : SetVariableRavuScriptAction {
    SetVariableOverTimeRavuScriptAction() : SetVariableRavuScriptAction(Type::SET_VARIABLE_OVER_TIME) {}
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Needs the id alone; the inherited CopyContent is enough.
struct ResetVariableRavuScriptAction : VariableRavuScriptAction {
    ResetVariableRavuScriptAction() : VariableRavuScriptAction(Type::RESET_VARIABLE) {}
};

// Where objects are.

// Moves, turns or scales them as they stand in their group, unless `global` says otherwise.
struct TransformRavuScriptAction : RavuScriptAction {
    explicit TransformRavuScriptAction(Type type) : RavuScriptAction(type) {}
    // Declared in the base, so it enters the list first: in a move it has index 0 and `position`
    // has 1. Moving it into the derived kinds could change the order in level files.
    Property targetObjects = Objects("targetObjects");
};

// With the inherited target it has five properties, in the order target, position, global,
// duration, easing.
struct MoveRavuScriptAction : TransformRavuScriptAction {
    MoveRavuScriptAction() : TransformRavuScriptAction(Type::MOVE) {}
    Property position = Vector("position", {0, 0});
    // Starts as false, so a new move works within the group of its objects.
    Property global = Bool("global", false);
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

struct ScaleRavuScriptAction : TransformRavuScriptAction {
    ScaleRavuScriptAction() : TransformRavuScriptAction(Type::SCALE) {}
    // Starts as 1 on both axes, where the position of a move starts as 0. This kind has no
    // `global`.
    Property scale = Vector("scale", {1, 1});
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

struct RotateRavuScriptAction : TransformRavuScriptAction {
    RotateRavuScriptAction() : TransformRavuScriptAction(Type::ROTATE) {}
    // One number, unlike the vectors of moving and scaling.
    Property rotation = Float("rotation", 0);
    // Off in a new action. RotateAroundRavuScriptAction has no such choice.
    Property shortestPath = Bool("shortestPath", false);
    Property global = Bool("global", false);
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Turns about a pivot, so it has a point and `rotateTarget` in addition to the angle.
struct RotateAroundRavuScriptAction : TransformRavuScriptAction {
    RotateAroundRavuScriptAction() : TransformRavuScriptAction(Type::ROTATE_AROUND) {}
    Property pivot = Vector("pivot", {0, 0});
    Property rotation = Float("rotation", 0);
    // Exists from version 15 on, but stands in the middle of the list. Files of version 14
    // therefore hold six properties, with `rotateTarget` right after `rotation`; newer ones hold
    // seven. A reader has to check firstVersion for each property, not just stop early.
    Property global = Bool("global", false, 15);
    Property rotateTarget = Bool("rotateTarget", false);
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

struct SetVelocityRavuScriptAction : RavuScriptAction {
    SetVelocityRavuScriptAction() : RavuScriptAction(Type::SET_VELOCITY) {}
    // Starts with a value of type OBJECT_PLAYER instead of an empty set. The type of the argument
    // picks the Create for values here, not the one for actions.
    Property targetObjects = Objects("targetObjects", Create(RavuValueType::OBJECT_PLAYER));
    // A vector, so both axes are set together.
    Property velocity = Vector("velocity", {0, 0});
};

struct SetDirectionRavuScriptAction : RavuScriptAction {
    SetDirectionRavuScriptAction() : RavuScriptAction(Type::SET_DIRECTION) {}
    Property targetObjects = Objects("targetObjects");
    // A whole number that starts as 1, not a vector as in the velocity and gravity kinds.
    Property direction = Int("direction", 1);
};

struct SetGravityRavuScriptAction : RavuScriptAction {
    SetGravityRavuScriptAction() : RavuScriptAction(Type::SET_GRAVITY) {}
    // The same start as in SetVelocityRavuScriptAction; most kinds with targets begin with an
    // empty set.
    Property targetObjects = Objects("targetObjects", Create(RavuValueType::OBJECT_PLAYER));
    // Direction and strength in one vector: a new action has nothing on x and -75 on y.
    Property gravity = Vector("gravity", {0, -75});
};

// What state objects are in.

struct ActivateRavuScriptAction : RavuScriptAction {
    // Activating and deactivating are two kinds without a flag, while SetEnabledRavuScriptAction
    // does both ways with one.
    ActivateRavuScriptAction() : RavuScriptAction(Type::ACTIVATE) {}
    Property targetObjects = Objects("targetObjects");
};

// Differs from ActivateRavuScriptAction in its type alone, so it is the type that tells the
// runtime what to do.
struct DeactivateRavuScriptAction : RavuScriptAction {
    DeactivateRavuScriptAction() : RavuScriptAction(Type::DEACTIVATE) {}
    Property targetObjects = Objects("targetObjects");
};

struct SetEnabledRavuScriptAction : RavuScriptAction {
    SetEnabledRavuScriptAction() : RavuScriptAction(Type::SET_ENABLED) {}
    Property targetObjects = Objects("targetObjects");
    // A value tree like any other property, so the state can come from something other than a
    // constant.
    Property enabled = Bool("enabled", true);
};

// Takes objects; resetting a variable is ResetVariableRavuScriptAction, which goes by id.
struct ResetObjectRavuScriptAction : RavuScriptAction {
    ResetObjectRavuScriptAction() : RavuScriptAction(Type::RESET_OBJECT) {}
    Property targetObjects = Objects("targetObjects");
};

struct DamageRavuScriptAction : RavuScriptAction {
    DamageRavuScriptAction() : RavuScriptAction(Type::DAMAGE) {}
    Property targetObjects = Objects("targetObjects");
    // A float that starts as 10, so amounts needn't be whole.
    Property damage = Float("damage", 10);
};

// Has no amount, unlike DamageRavuScriptAction.
struct KillRavuScriptAction : RavuScriptAction {
    KillRavuScriptAction() : RavuScriptAction(Type::KILL) {}
    Property targetObjects = Objects("targetObjects");
};

// Finds its particle systems through target objects, just as stopping does.
struct PlayParticleSystemRavuScriptAction : RavuScriptAction {
    PlayParticleSystemRavuScriptAction() : RavuScriptAction(Type::PLAY_PARTICLE_SYSTEM) {}
    Property targetObjects = Objects("targetObjects");
};

struct StopParticleSystemRavuScriptAction : RavuScriptAction {
    StopParticleSystemRavuScriptAction() : RavuScriptAction(Type::STOP_PARTICLE_SYSTEM) {}
    Property targetObjects = Objects("targetObjects");
    // Starts as false. Starting a particle system has no counterpart to it.
    Property clear = Bool("clear", false);
};

// How objects look.

struct SetColorRavuScriptAction : RavuScriptAction {
    SetColorRavuScriptAction() : RavuScriptAction(Type::SET_COLOR) {}
    Property targetObjects = Objects("targetObjects");
    // The name `Color` means the declaring function inside these records, which is why the base
    // class writes the type as Brastel::Color. All four components start as 1.
    Property color = Color("color", {1, 1, 1, 1});
    // Of the color and transparency kinds, this one and SetTransparencyRavuScriptAction have a
    // channel; the secondary and border kinds don't.
    Property channel = Int("channel", 1);
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Parallel to SetColorRavuScriptAction, with one float in place of the color.
struct SetTransparencyRavuScriptAction : RavuScriptAction {
    SetTransparencyRavuScriptAction() : RavuScriptAction(Type::SET_TRANSPARENCY) {}
    Property targetObjects = Objects("targetObjects");
    Property transparency = Float("transparency", 1);
    Property channel = Int("channel", 1);
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Without a channel its duration has index 2, where SetColorRavuScriptAction has it at 3. Go by
// name, not by index, across kinds.
struct SetSecondaryColorRavuScriptAction : RavuScriptAction {
    SetSecondaryColorRavuScriptAction() : RavuScriptAction(Type::SET_SECONDARY_COLOR) {}
    Property targetObjects = Objects("targetObjects");
    Property color = Color("color", {1, 1, 1, 1});
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Has the properties of the border kind below in the same order; the type keeps them apart.
struct SetSecondaryTransparencyRavuScriptAction : RavuScriptAction {
    SetSecondaryTransparencyRavuScriptAction() : RavuScriptAction(Type::SET_SECONDARY_TRANSPARENCY) {}
    Property targetObjects = Objects("targetObjects");
    Property transparency = Float("transparency", 1);
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Starts with the same color as the two other color kinds, so a change of that default belongs in
// three places.
struct SetBorderColorRavuScriptAction : RavuScriptAction {
    SetBorderColorRavuScriptAction() : RavuScriptAction(Type::SET_BORDER_COLOR) {}
    Property targetObjects = Objects("targetObjects");
    Property color = Color("color", {1, 1, 1, 1});
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Takes a single float, so the color itself isn't part of this action.
struct SetBorderTransparencyRavuScriptAction : RavuScriptAction {
    SetBorderTransparencyRavuScriptAction() : RavuScriptAction(Type::SET_BORDER_TRANSPARENCY) {}
    Property targetObjects = Objects("targetObjects");
    Property transparency = Float("transparency", 1);
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

struct SetSpriteRavuScriptAction : RavuScriptAction {
    SetSpriteRavuScriptAction() : RavuScriptAction(Type::SET_SPRITE) {}
    Property targetObjects = Objects("targetObjects");
    // Its start value comes from GetDefaultValue, as there is no constant to write here.
    Property sprite = Value("sprite", Category::SPRITE);
};

struct SetTextRavuScriptAction : RavuScriptAction {
    SetTextRavuScriptAction() : RavuScriptAction(Type::SET_TEXT) {}
    Property targetObjects = Objects("targetObjects");
    // Accepts the STRING category alone; a number has to be turned into text by the value tree.
    Property text = Text("text");
};

// The camera.

struct CameraPanRavuScriptAction : RavuScriptAction {
    CameraPanRavuScriptAction() : RavuScriptAction(Type::CAMERA_PAN) {}
    // A point of its own, not a target object: the pan takes no objects.
    Property position = Vector("position", {0, 0});
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Has no properties, so a copy takes over just the flags of the base class.
struct CameraFollowPlayerRavuScriptAction : RavuScriptAction {
    CameraFollowPlayerRavuScriptAction() : RavuScriptAction(Type::CAMERA_FOLLOW_PLAYER) {}
};

struct CameraZoomRavuScriptAction : RavuScriptAction {
    CameraZoomRavuScriptAction() : RavuScriptAction(Type::CAMERA_ZOOM) {}
    // Gives a size for the view rather than a factor, and starts as 10.
    Property viewportSize = Float("viewportSize", 10);
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Has no size to set, just the time and the easing of the way back.
struct CameraZoomResetRavuScriptAction : RavuScriptAction {
    CameraZoomResetRavuScriptAction() : RavuScriptAction(Type::CAMERA_ZOOM_RESET) {}
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

struct CameraOffsetRavuScriptAction : RavuScriptAction {
    CameraOffsetRavuScriptAction() : RavuScriptAction(Type::CAMERA_OFFSET) {}
    // Starts as no offset on either axis.
    Property offset = Vector("offset", {0, 0});
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// A kind of its own, although a new CameraOffsetRavuScriptAction also has an offset of 0; the type
// tells them apart.
struct CameraOffsetResetRavuScriptAction : RavuScriptAction {
    CameraOffsetResetRavuScriptAction() : RavuScriptAction(Type::CAMERA_OFFSET_RESET) {}
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Shapes its course by two fades instead of an easing.
struct CameraShakeRavuScriptAction : RavuScriptAction {
    CameraShakeRavuScriptAction() : RavuScriptAction(Type::CAMERA_SHAKE) {}
    Property strength = Float("strength", 1);
    Property roughness = Float("roughness", 5);
    // With the defaults each fade is a tenth of the duration: 0.1 against 1.
    Property fadeIn = Float("fadeIn", 0.1f);
    Property fadeOut = Float("fadeOut", 0.1f);
    Property duration = Float("duration", 1);
};

// Sound.

struct PlaySoundRavuScriptAction : RavuScriptAction {
    PlaySoundRavuScriptAction() : RavuScriptAction(Type::PLAY_SOUND) {}
    Property sound = Value("sound", Category::SOUND);
    Property volume = Float("volume", 1);
    Property pitch = Float("pitch", 1);
    // From version 15 on, like `fadeIn`. Both stand at the end, so older files hold the first
    // three properties and newer ones all five.
    Property loop = Bool("loop", false, 15);
    Property fadeIn = Float("fadeIn", 0, 15);
};

struct StopSoundRavuScriptAction : RavuScriptAction {
    StopSoundRavuScriptAction() : RavuScriptAction(Type::STOP_SOUND) {}
    // Refers to a running sound by number, not to a sound of the SOUND category.
    Property soundInstance = Int("soundInstance", 0);
    Property fadeOut = Float("fadeOut", 0);
};

// Has the first three properties of a sound, under the name "music" for the first; looping and
// fading in can't be set here.
struct PlayMusicRavuScriptAction : RavuScriptAction {
    PlayMusicRavuScriptAction() : RavuScriptAction(Type::PLAY_MUSIC) {}
    Property music = Value("music", Category::MUSIC);
    Property volume = Float("volume", 1);
    Property pitch = Float("pitch", 1);
};

// The game and its screen.

struct GameFinishRavuScriptAction : RavuScriptAction {
    GameFinishRavuScriptAction() : RavuScriptAction(Type::GAME_FINISH) {}
};

// Shares the property name "enabled" with the timer, cinematic and object kinds. Names have to be
// unique within one action, not between kinds.
struct SetInputEnabledRavuScriptAction : RavuScriptAction {
    SetInputEnabledRavuScriptAction() : RavuScriptAction(Type::SET_INPUT_ENABLED) {}
    Property enabled = Bool("enabled", true);
};

// Has no target objects: the timer is addressed by the type alone.
struct SetTimerEnabledRavuScriptAction : RavuScriptAction {
    SetTimerEnabledRavuScriptAction() : RavuScriptAction(Type::SET_TIMER_ENABLED) {}
    Property enabled = Bool("enabled", true);
};

struct TimeScaleRavuScriptAction : RavuScriptAction {
    TimeScaleRavuScriptAction() : RavuScriptAction(Type::TIME_SCALE) {}
    // Starts as 1, which as a factor changes nothing.
    Property timeScale = Float("timeScale", 1);
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Switches by a flag without a duration, and HasWait counts it among the kinds that end at once.
struct SetCinematicRavuScriptAction : RavuScriptAction {
    SetCinematicRavuScriptAction() : RavuScriptAction(Type::SET_CINEMATIC) {}
    Property enabled = Bool("enabled", true);
};

struct GameTextShowRavuScriptAction : RavuScriptAction {
    GameTextShowRavuScriptAction() : RavuScriptAction(Type::GAME_TEXT_SHOW) {}
    Property text = Text("text");
    // Goes with the text and has no easing.
    Property duration = Float("duration", 1);
};

// Adds a position and a direction to what GameTextShowRavuScriptAction has; the text stays first
// in both.
struct DialogShowRavuScriptAction : RavuScriptAction {
    DialogShowRavuScriptAction() : RavuScriptAction(Type::DIALOG_SHOW) {}
    Property text = Text("text");
    Property position = Vector("position", {0, 0});
    Property reverseDirection = Bool("reverseDirection", false);
    Property duration = Float("duration", 1);
};

struct TransitionInRavuScriptAction : RavuScriptAction {
    TransitionInRavuScriptAction() : RavuScriptAction(Type::TRANSITION_IN) {}
    // The member can't be called `type`, as the base class uses that name for the kind of action.
    // By name the property is still "type", which is what GetProperty expects.
    Property transitionType = Value("type", Category::TRANSITION);
    Property color = Color("color", {0, 0, 0, 1});
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

// Mirrors TransitionInRavuScriptAction in names, order and defaults. A property added to one
// doesn't reach the other, as they share no base of their own.
struct TransitionOutRavuScriptAction : RavuScriptAction {
    TransitionOutRavuScriptAction() : RavuScriptAction(Type::TRANSITION_OUT) {}
    Property transitionType = Value("type", Category::TRANSITION);
    Property color = Color("color", {0, 0, 0, 1});
    Property duration = Float("duration", 1);
    Property easing = Value("easing", Category::EASING);
};

}
