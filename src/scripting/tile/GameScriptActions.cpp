/*
 * Makes the actions of tile scripts from their type numbers, and reads the "object" property for
 * those that handle it themselves. Create takes the number as an index into a table of makers,
 * built from the list of classes in AllKinds. Every property but "object" goes on to the base
 * class.
 */
#include "src/scripting/tile/GameScriptActions.h"

#include "engine/base/Error.h"
#include "src/core/ValueText.h"

namespace Brastel {

// In the order of their numbers.
template <class... Kinds>
struct KindList {
    using Maker = std::shared_ptr<GameScriptAction> (*)();
    static constexpr Maker MAKERS[] = {
        []() -> std::shared_ptr<GameScriptAction> { return std::make_shared<Kinds>(); }...};
    // Only the count is checked here, not the order: a new class has to stand in AllKinds at the
    // place of its number.
    static_assert(std::size(MAKERS) == EnumCount<GameScriptActionType>());
};
using AllKinds =
    KindList<RunScriptGameScriptAction, StopScriptsGameScriptAction, WaitGameScriptAction,
             WaitFramesGameScriptAction, MoveGameScriptAction, JumpGameScriptAction, SlamGameScriptAction,
             ChargeGameScriptAction, ScaleGameScriptAction, RotateGameScriptAction,
             RotateAroundGameScriptAction, SetDirectionGameScriptAction, ActivateGameScriptAction,
             DeactivateGameScriptAction, PlaySoundGameScriptAction, PlayMusicGameScriptAction,
             SetCinematicGameScriptAction, SetInputEnabledGameScriptAction, PanCameraToObjectGameScriptAction,
             CameraFollowPlayerGameScriptAction, ShowGameTextGameScriptAction, SetVulnerableGameScriptAction,
             ColorGameScriptAction, DamageGameScriptAction, KillGameScriptAction, FinishGameScriptAction,
             SetGravityGameScriptAction, SetVelocityGameScriptAction>;

std::shared_ptr<GameScriptAction> Create(GameScriptActionType type) {
    // A negative number would become a huge one here, so the single comparison below refuses it
    // too.
    const size_t index = static_cast<size_t>(type);
    if (index >= std::size(AllKinds::MAKERS)) {
        throw ArgumentError("Unknown tile script action type " + std::to_string(static_cast<int>(type)));
    }
    return AllKinds::MAKERS[index]();
}

void TargetedGameScriptAction::SetObject(std::string_view text) {
    // A second call replaces the target instead of adding one. "7" leaves a list with just 7, and
    // "0" leaves it empty.
    targetEntityIds.value.clear();
    if (text != "0") targetEntityIds.value.push_back(Parse<int32_t>(text));
}

void RunScriptGameScriptAction::SetProperty(std::string_view name, std::string_view text) {
    name == "object" ? SetObject(text) : GameScriptAction::SetProperty(name, text);
}

void ActivateGameScriptAction::SetProperty(std::string_view name, std::string_view text) {
    name == "object" ? SetObject(text) : GameScriptAction::SetProperty(name, text);
}

}
