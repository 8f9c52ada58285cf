// What the evaluation of values looks up in the running game.
#pragma once

#include "src/shared/game/scripts/RavuScriptContext.h"
#include "src/shared/game/scripts/RavuScriptInstance.h"

namespace Brastel {

struct GameInputTouch;

namespace ValueLookup {

// The variable or parameter that the value names; an empty one when there is none.
const RavuSlot& Slot(const RavuValue& value, const RavuScriptActionContext& context);
// 1 and 2 are the fingers, 0 the one that started the script; null for any other.
const GameInputTouch* Pointer(const RavuScriptActionContext& context, int32_t number);
// Level by level what lies below the objects of the list, from that one on.
void AppendDescendants(const Game& game, size_t first, std::vector<RavuObjectRef*>& objects);

void Report(const RavuScriptActionContext& context, std::string_view error);
void ReportWrongType(const RavuValue& value, const RavuScriptActionContext& context, std::string_view asked);

}
}
