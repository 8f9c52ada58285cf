/*
 * Makes actions from their type through a table with one maker per kind, generated from
 * AllGameScriptActions. A kind's place in that list is its number; the static_assert compares the
 * sizes, not the order. The kinds that accept the old name "object" have it turned into a list of
 * links here.
 */
#include "src/shared/level/scripts/GameScriptActions.h"

#include <array>

#include "engine/base/Error.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

template <class... Kinds>
static constexpr auto MakersOf(GameScriptActionKinds<Kinds...>) {
    using Maker = std::shared_ptr<GameScriptAction> (*)();
    return std::array<Maker, sizeof...(Kinds)>{
        []() -> std::shared_ptr<GameScriptAction> { return std::make_shared<Kinds>(); }...};
}

std::shared_ptr<GameScriptAction> Create(GameScriptActionType type) {
    static constexpr auto MAKERS = MakersOf(AllGameScriptActions());
    static_assert(
        int(MAKERS.size()) == EnumCount<GameScriptActionType>(),
        "each name in GameScriptActionType needs its record in AllGameScriptActions, at the same place");
    // The cast makes a negative number huge, so one comparison covers both ends.
    const size_t index = static_cast<size_t>(type);
    if (index >= MAKERS.size()) {
        throw ArgumentError("Unknown tile script action type " + std::to_string(static_cast<int>(type)));
    }
    return MAKERS[index]();
}

void TargetedGameScriptAction::SetObject(std::string_view text) {
    // Replaces the links: "17" gives {17}, while "0" gives an empty list, which stands for the
    // entity that runs the script.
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
