// The kinds of actions for levels of tiles, each with its properties and what a new one holds.
//
// To add a kind: its name at the end of GameScriptActionType, its record and its place in the list here, and
// what it does in GameScriptRunner.cpp.
#pragma once

#include "src/shared/level/scripts/GameScriptAction.h"

namespace Brastel {

// Acts on the linked entities; without links on the one that runs the script.
struct TargetedGameScriptAction : GameScriptAction {
    explicit TargetedGameScriptAction(Type type) : GameScriptAction(type) {}
    // Members of a base are constructed before those of the kinds, so "target" comes first in the
    // editor and in level files for each kind derived from this. It starts empty.
    Property<std::vector<int32_t>> targetEntityIds{*this, "target"};

protected:
    // Old levels link one entity under the name "object".
    void SetObject(std::string_view text);
};

// The flow of scripts.

struct RunScriptGameScriptAction : TargetedGameScriptAction {
    RunScriptGameScriptAction() : TargetedGameScriptAction(Type::RUN_SCRIPT) {}
    // The inherited SetProperty would find no property named "object" and drop the link, so this
    // catches the name first and passes all others on.
    void SetProperty(std::string_view name, std::string_view text) override;

    // Given as a full spec, because from a std::string alone SpecOf would make a plain STRING. The
    // value is still held as text.
    Property<std::string> scriptId{*this, {.name = "script", .type = PropertyType::SCRIPT}};
    // Without a start value a property holds T{}, here false.
    Property<bool> runIndefinitely{*this, "runIndefinitely"};
    // A full spec bypasses SpecOf, so the type has to be named along with the optional flag. The 1
    // after it is the start value, to which Reset returns.
    Property<GameScriptIntValue> runCount{
        *this, {.name = "runCount", .type = PropertyType::INT, .optional = true}, 1};
};

// Holds no script id, unlike RUN_SCRIPT: its record has just the targets.
struct StopScriptsGameScriptAction : TargetedGameScriptAction {
    StopScriptsGameScriptAction() : TargetedGameScriptAction(Type::STOP_SCRIPTS) {}
};

// Derived from GameScriptAction directly, so it has no "target" in the editor or in level files.
struct WaitGameScriptAction : GameScriptAction {
    WaitGameScriptAction() : GameScriptAction(Type::WAIT) {}
    Property<GameScriptFloatValue> duration{*this, "duration", 1};
};

struct WaitFramesGameScriptAction : GameScriptAction {
    WaitFramesGameScriptAction() : GameScriptAction(Type::WAIT_FRAMES) {}
    // A whole number, where the duration of WAIT may have a fraction.
    Property<GameScriptIntValue> frames{*this, "frames", 1};
};

// Where entities are.

struct MoveGameScriptAction : TargetedGameScriptAction {
    MoveGameScriptAction() : TargetedGameScriptAction(Type::MOVE) {}
    // Records find a property by this name, not by the name of the field. A field can be renamed
    // freely, but another text here makes old records lose their value.
    Property<GameScriptVector2Value> pos{*this, "pos"};
    // Starts at the first name of the enumeration, RELATIVE_TO_CURRENT. SpecOf fills in the names
    // that the editor offers.
    Property<GameScriptValueType> valueType{*this, "valueType"};
    Property<GameScriptFloatValue> duration{*this, "duration", 1};
    Property<bool> setDirection{*this, "setDirection"};
};

struct JumpGameScriptAction : TargetedGameScriptAction {
    JumpGameScriptAction() : TargetedGameScriptAction(Type::JUMP) {}
    Property<GameScriptVector2Value> pos{*this, "pos"};
    // Stands between "pos" and "valueType" in level files too, since the order of declaration is
    // the order in the list. Moving a field moves it there as well.
    Property<GameScriptFloatValue> height{*this, "height"};
    Property<GameScriptValueType> valueType{*this, "valueType"};
    Property<GameScriptFloatValue> duration{*this, "duration", 1};
    Property<bool> setDirection{*this, "setDirection"};
};

struct SlamGameScriptAction : TargetedGameScriptAction {
    SlamGameScriptAction() : TargetedGameScriptAction(Type::SLAM) {}
    Property<GameScriptVector2Value> pos{*this, "pos"};
    Property<GameScriptFloatValue> height{*this, "height"};
    Property<GameScriptValueType> valueType{*this, "valueType"};
    // This kind has two durations and none named plain "duration", so a text under that name
    // changes nothing here.
    Property<GameScriptFloatValue> flyDuration{*this, "flyDuration", 1};
    Property<GameScriptFloatValue> pauseDuration{*this, "pauseDuration", 1};
    Property<bool> setDirection{*this, "setDirection"};
};

// Has the properties of MOVE except "setDirection".
struct ChargeGameScriptAction : TargetedGameScriptAction {
    ChargeGameScriptAction() : TargetedGameScriptAction(Type::CHARGE) {}
    Property<GameScriptVector2Value> pos{*this, "pos"};
    Property<GameScriptValueType> valueType{*this, "valueType"};
    Property<GameScriptFloatValue> duration{*this, "duration", 1};
};

struct ScaleGameScriptAction : TargetedGameScriptAction {
    ScaleGameScriptAction() : TargetedGameScriptAction(Type::SCALE) {}
    // A vector, where ROTATE takes a single number.
    Property<GameScriptVector2Value> scale{*this, "scale"};
    Property<GameScriptValueType> valueType{*this, "valueType"};
    Property<GameScriptFloatValue> duration{*this, "duration", 1};
};

struct RotateGameScriptAction : TargetedGameScriptAction {
    RotateGameScriptAction() : TargetedGameScriptAction(Type::ROTATE) {}
    Property<GameScriptFloatValue> rotation{*this, "rotation"};
    Property<GameScriptValueType> valueType{*this, "valueType"};
    Property<GameScriptFloatValue> duration{*this, "duration", 1};
};

struct RotateAroundGameScriptAction : TargetedGameScriptAction {
    RotateAroundGameScriptAction() : TargetedGameScriptAction(Type::ROTATE_AROUND) {}
    Property<GameScriptFloatValue> rotation{*this, "rotation"};
    // Both distances start as Automatic() and not as the T{} of other properties, so Reset brings
    // Automatic() back as well.
    Property<GameScriptFloatValue> startDistance{*this, "startDistance", GameScriptFloatValue::Automatic()};
    Property<GameScriptFloatValue> endDistance{*this, "endDistance", GameScriptFloatValue::Automatic()};
    Property<GameScriptValueType> valueType{*this, "valueType"};
    Property<GameScriptFloatValue> duration{*this, "duration", 1};
    // Here "object" is a property of its own, a single id next to the list in "target". This kind
    // must therefore not treat the name as RUN_SCRIPT does, or the id would end up in
    // targetEntityIds. It starts at 0, which is LINK_SCRIPTED_ENTITY.
    Property<int32_t> entityId{*this, "object"};
    Property<bool> rotateTarget{*this, "rotateTarget"};
};

struct SetDirectionGameScriptAction : TargetedGameScriptAction {
    SetDirectionGameScriptAction() : TargetedGameScriptAction(Type::SET_DIRECTION) {}
    // Starts at 1, since the T{} of a property without a start value would not say so.
    Property<GameScriptIntValue> direction{*this, "direction", 1};
};

// Stands here with its relatives, although its number is the last. The order of the structs has no
// effect on the numbers; the list at the end of this file has to follow the enumeration.
struct SetVelocityGameScriptAction : TargetedGameScriptAction {
    SetVelocityGameScriptAction() : TargetedGameScriptAction(Type::SET_VELOCITY) {}
    Property<GameScriptVector2Value> velocity{*this, "velocity"};
    Property<GameScriptValueType> valueType{*this, "valueType"};
};

// What state entities are in.

struct ActivateGameScriptAction : TargetedGameScriptAction {
    ActivateGameScriptAction() : TargetedGameScriptAction(Type::ACTIVATE) {}
    // Takes the old name "object" for its target, as RUN_SCRIPT does, through the same SetObject.
    void SetProperty(std::string_view name, std::string_view text) override;
};

struct DeactivateGameScriptAction : TargetedGameScriptAction {
    DeactivateGameScriptAction() : TargetedGameScriptAction(Type::DEACTIVATE) {}
};

struct SetVulnerableGameScriptAction : TargetedGameScriptAction {
    SetVulnerableGameScriptAction() : TargetedGameScriptAction(Type::SET_VULNERABLE) {}
    // Starts false, so a new action has to be given true explicitly.
    Property<bool> enabled{*this, "enabled"};
};

struct DamageGameScriptAction : TargetedGameScriptAction {
    DamageGameScriptAction() : TargetedGameScriptAction(Type::DAMAGE) {}
    Property<GameScriptFloatValue> amount{*this, "amount", 10};
};

// Nothing beyond the inherited links: there is no amount as in DAMAGE.
struct KillGameScriptAction : TargetedGameScriptAction {
    KillGameScriptAction() : TargetedGameScriptAction(Type::KILL) {}
};

struct ColorGameScriptAction : TargetedGameScriptAction {
    ColorGameScriptAction() : TargetedGameScriptAction(Type::COLOR) {}
    // White is both the start value and what SetText falls back to when it can't read a colour.
    Property<Color> color{*this, "color", Color::White()};
    Property<GameScriptValueType> valueType{*this, "valueType"};
    Property<GameScriptFloatValue> duration{*this, "duration", 1};
};

// The game and its screen.

struct PlaySoundGameScriptAction : GameScriptAction {
    PlaySoundGameScriptAction() : GameScriptAction(Type::PLAY_SOUND) {}
    // The SOUND type tells the editor what the text refers to. The id itself starts empty.
    Property<std::string> soundId{*this, {.name = "sound", .type = PropertyType::SOUND}};
};

struct PlayMusicGameScriptAction : GameScriptAction {
    PlayMusicGameScriptAction() : GameScriptAction(Type::PLAY_MUSIC) {}
    // Starts as the text "_none" and not as an empty id, so code that reads a new or reset action
    // meets that text.
    Property<std::string> musicId{*this, {.name = "musicTrack", .type = PropertyType::MUSIC}, "_none"};
};

struct SetCinematicGameScriptAction : GameScriptAction {
    SetCinematicGameScriptAction() : GameScriptAction(Type::SET_CINEMATIC) {}
    // Starts false, as does the property of the same name in SET_INPUT_ENABLED.
    Property<bool> enabled{*this, "enabled"};
};

struct SetInputEnabledGameScriptAction : GameScriptAction {
    SetInputEnabledGameScriptAction() : GameScriptAction(Type::SET_INPUT_ENABLED) {}
    Property<bool> enabled{*this, "enabled"};
};

struct PanCameraToObjectGameScriptAction : GameScriptAction {
    PanCameraToObjectGameScriptAction() : GameScriptAction(Type::PAN_CAMERA_TO_OBJECT) {}
    // One id, for which SpecOf gives a LINK with maxLinks 1. This kind has no target list, so
    // "object" is its real name here and not an old one. The start value 0 is
    // LINK_SCRIPTED_ENTITY.
    Property<int32_t> entityId{*this, "object"};
    Property<GameScriptFloatValue> duration{*this, "duration", 1};
};

// Has no properties at all, so its record consists of the type, the wait flag and an empty list.
struct CameraFollowPlayerGameScriptAction : GameScriptAction {
    CameraFollowPlayerGameScriptAction() : GameScriptAction(Type::CAMERA_FOLLOW_PLAYER) {}
};

struct ShowGameTextGameScriptAction : GameScriptAction {
    ShowGameTextGameScriptAction() : GameScriptAction(Type::SHOW_GAME_TEXT) {}
    // The maximum length is part of the spec, which GetSpec hands on; that is why this string
    // needs more than a name.
    Property<std::string> text{*this, {.name = "text", .type = PropertyType::STRING, .maxLength = 255}};
    Property<GameScriptFloatValue> duration{*this, "duration", 1};
};

struct SetGravityGameScriptAction : GameScriptAction {
    SetGravityGameScriptAction() : GameScriptAction(Type::SET_GRAVITY) {}
    // The Vector2 is converted to a GameScriptVector2Value, the type that the property holds.
    Property<GameScriptVector2Value> gravity{*this, "gravity", Vector2(0, -75)};
};

// Declared last, but its number comes before those of SET_GRAVITY and SET_VELOCITY, and so does
// its place in the list below.
struct FinishGameScriptAction : GameScriptAction {
    FinishGameScriptAction() : GameScriptAction(Type::FINISH) {}
};

// All of them, in the order of their numbers.
template <class... Kinds>
struct GameScriptActionKinds {};
using AllGameScriptActions = GameScriptActionKinds<
    RunScriptGameScriptAction, StopScriptsGameScriptAction, WaitGameScriptAction, WaitFramesGameScriptAction,
    MoveGameScriptAction, JumpGameScriptAction, SlamGameScriptAction, ChargeGameScriptAction,
    ScaleGameScriptAction, RotateGameScriptAction, RotateAroundGameScriptAction, SetDirectionGameScriptAction,
    ActivateGameScriptAction, DeactivateGameScriptAction, PlaySoundGameScriptAction,
    PlayMusicGameScriptAction, SetCinematicGameScriptAction, SetInputEnabledGameScriptAction,
    PanCameraToObjectGameScriptAction, CameraFollowPlayerGameScriptAction, ShowGameTextGameScriptAction,
    SetVulnerableGameScriptAction, ColorGameScriptAction, DamageGameScriptAction, KillGameScriptAction,
    FinishGameScriptAction, SetGravityGameScriptAction, SetVelocityGameScriptAction>;

}
