/*
 * Makes actions from their type numbers and supplies the methods of those kinds that hold more
 * than properties. Create looks up a maker in a table with one entry for each type, and Copy and
 * ResetProperty of the base class build on it. The blocks pass counting, selecting and copying on
 * to their lists, which call back into each nested action. Each CopyContent calls the one of its
 * parent first where that one has something to copy.
 */
#include "src/shared/level/scripts/RavuScriptActions.h"

#include <algorithm>

#include "engine/base/Error.h"

namespace Brastel {

namespace {

// In the order of their numbers.
template <class... Kinds>
struct KindList {
    using Maker = std::shared_ptr<RavuScriptAction> (*)();
    // One function for each kind, placed at the index that equals its type number.
    static constexpr Maker MAKERS[] = {
        []() -> std::shared_ptr<RavuScriptAction> { return std::make_shared<Kinds>(); }...};
    // This compares the counts. It can't see the order, so two swapped kinds would compile and
    // Create would return the wrong record.
    static_assert(
        std::size(MAKERS) == EnumCount<RavuScriptActionType>(),
        "each name in RavuScriptActionType needs its record in the list below, at the same place");
};
using AllKinds = KindList<
    RepeatRavuScriptAction, RepeatWhileRavuScriptAction, ConditionBlockRavuScriptAction, WaitRavuScriptAction,
    WaitFramesRavuScriptAction, MoveRavuScriptAction, ScaleRavuScriptAction, RotateRavuScriptAction,
    RotateAroundRavuScriptAction, SetVariableRavuScriptAction, ResetVariableRavuScriptAction,
    ResetObjectRavuScriptAction, SetColorRavuScriptAction, SetTransparencyRavuScriptAction,
    SetSecondaryColorRavuScriptAction, SetSecondaryTransparencyRavuScriptAction,
    SetBorderColorRavuScriptAction, SetBorderTransparencyRavuScriptAction, SetSpriteRavuScriptAction,
    SetTextRavuScriptAction, SetEnabledRavuScriptAction, ActivateRavuScriptAction, DeactivateRavuScriptAction,
    DamageRavuScriptAction, KillRavuScriptAction, GameFinishRavuScriptAction, CameraPanRavuScriptAction,
    CameraFollowPlayerRavuScriptAction, CameraZoomRavuScriptAction, CameraZoomResetRavuScriptAction,
    CameraOffsetRavuScriptAction, CameraOffsetResetRavuScriptAction, CameraShakeRavuScriptAction,
    PlaySoundRavuScriptAction, PlayMusicRavuScriptAction, SetDirectionRavuScriptAction,
    SetGravityRavuScriptAction, SetVelocityRavuScriptAction, SetCinematicRavuScriptAction,
    SetInputEnabledRavuScriptAction, SetTimerEnabledRavuScriptAction, GameTextShowRavuScriptAction,
    DialogShowRavuScriptAction, StopScriptRavuScriptAction, TransitionInRavuScriptAction,
    TransitionOutRavuScriptAction, TimeScaleRavuScriptAction, RunFunctionRavuScriptAction,
    SetVariableOverTimeRavuScriptAction, RepeatForEachObjectRavuScriptAction, StopSoundRavuScriptAction,
    PlayParticleSystemRavuScriptAction, StopParticleSystemRavuScriptAction>;

}

std::shared_ptr<RavuScriptAction> Create(RavuScriptActionType type) {
    // A negative number turns into a huge size_t here, so the one comparison below catches values
    // under and over the range.
    const size_t index = static_cast<size_t>(type);
    if (index >= std::size(AllKinds::MAKERS)) {
        throw ArgumentError("Unknown script action type " + std::to_string(static_cast<int>(type)));
    }
    return AllKinds::MAKERS[index]();
}

// Lists the kinds without a wait, so a new kind offers waiting until it is added to INSTANT.
bool HasWait(RavuScriptActionType type) {
    using enum RavuScriptActionType;
    static constexpr RavuScriptActionType INSTANT[] = {
        SET_VARIABLE,  RESET_VARIABLE,    RESET_OBJECT,         SET_TEXT,
        SET_ENABLED,   ACTIVATE,          DEACTIVATE,           DAMAGE,
        KILL,          GAME_FINISH,       CAMERA_FOLLOW_PLAYER, PLAY_SOUND,
        PLAY_MUSIC,    SET_DIRECTION,     SET_GRAVITY,          SET_VELOCITY,
        SET_CINEMATIC, SET_INPUT_ENABLED, SET_TIMER_ENABLED,    STOP_SCRIPT,
        STOP_SOUND};
    return std::ranges::find(INSTANT, type) == std::end(INSTANT);
}

// Leaves out the block itself, which the list that holds it counts.
int ContainerRavuScriptAction::GetActionCount() const { return actions.GetActionCount(); }
void ContainerRavuScriptAction::SetSelectedRecursive(bool value) {
    // The block's own flag is set too, as AllActionsSelected asks for it along with the nested
    // ones.
    selected = value;
    actions.SetAllActionsSelected(value);
}
// True as soon as something at any depth is selected, even when the block itself isn't.
bool ContainerRavuScriptAction::AnyActionSelected() const { return selected || actions.AnyActionSelected(); }
// For a block without actions this is just its own flag, since an empty list counts as fully
// selected.
bool ContainerRavuScriptAction::AllActionsSelected() const {
    return selected && actions.AllActionsSelected();
}
void ContainerRavuScriptAction::CopyContent(const RavuScriptAction& source) {
    // The cast is unchecked. It holds because Copy creates the target from the type of the source.
    actions = static_cast<const ContainerRavuScriptAction&>(source).actions;
}

// With one action in the first list and two in the else list this gives 3; the block is again left
// out.
int ConditionBlockRavuScriptAction::GetActionCount() const {
    return ContainerRavuScriptAction::GetActionCount() + elseActions.GetActionCount();
}
// The parent sets the flag of the block and the first list, which leaves the else list.
void ConditionBlockRavuScriptAction::SetSelectedRecursive(bool value) {
    ContainerRavuScriptAction::SetSelectedRecursive(value);
    elseActions.SetAllActionsSelected(value);
}
bool ConditionBlockRavuScriptAction::AnyActionSelected() const {
    return ContainerRavuScriptAction::AnyActionSelected() || elseActions.AnyActionSelected();
}
// Both branches have to be selected in full; an empty else list doesn't stand in the way.
bool ConditionBlockRavuScriptAction::AllActionsSelected() const {
    return ContainerRavuScriptAction::AllActionsSelected() && elseActions.AllActionsSelected();
}
void ConditionBlockRavuScriptAction::CopyContent(const RavuScriptAction& source) {
    // Without this call the copy would have its else actions but an empty first list.
    ContainerRavuScriptAction::CopyContent(source);
    elseActions = static_cast<const ConditionBlockRavuScriptAction&>(source).elseActions;
}

// The function's id and its arguments are plain fields, so the loop over properties in Copy passes
// them by.
void RunFunctionRavuScriptAction::CopyContent(const RavuScriptAction& source) {
    const auto& call = static_cast<const RunFunctionRavuScriptAction&>(source);
    scriptId = call.scriptId;
    parameterValues.Clear();
    // Each value goes through CopyRecord, as property values do in Copy. Entries keep their
    // parameter ids, and a parameter without an entry has none in the copy either.
    for (const auto& [id, value] : call.parameterValues) parameterValues.Set(id, CopyRecord(value));
}

// Serves the kinds that set or reset a variable, which all inherit the id.
void VariableRavuScriptAction::CopyContent(const RavuScriptAction& source) {
    variableId = static_cast<const VariableRavuScriptAction&>(source).variableId;
}
void SetVariableRavuScriptAction::CopyContent(const RavuScriptAction& source) {
    // Copies the id first; a value without its variable would have no target.
    VariableRavuScriptAction::CopyContent(source);
    value = CopyRecord(static_cast<const SetVariableRavuScriptAction&>(source).value);
}

}
