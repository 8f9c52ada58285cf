/*
 * Keeps callbacks by pointer kind and calls the fitting ones in the order in which they were
 * added, skipping those whose owner is gone.
 */
#include "engine/controls/EventTrigger.h"

namespace Brastel {

REGISTER_COMPONENT(EventTrigger)

void EventTrigger::AddTrigger(PointerKind kind, Ref<Tracked> owner, std::function<void(PointerEvent&)> call) {
    entries.push_back({kind, owner, std::move(call)});
}

bool EventTrigger::Takes(PointerKind kind) const {
    for (const Entry& entry : entries) {
        if (entry.kind == kind && !entry.owner.IsDestroyed()) return true;
    }
    return false;
}

void EventTrigger::Call(PointerKind kind, PointerEvent& event) {
    // A handler may add others, or destroy this.
    Ref<EventTrigger> self = this;
    // The count is taken once, so a callback added meanwhile waits for the next event.
    for (size_t n = 0, count = entries.size(); self && n < count; ++n) {
        if (entries[n].kind != kind || entries[n].owner.IsDestroyed()) continue;
        // A copy, as the entry may move or vanish while its function runs.
        auto call = entries[n].call;
        call(event);
    }
}

}
