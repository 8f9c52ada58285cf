// Hands pointer events of its element to whoever asks for them.
//
//     trigger->AddTrigger(PointerKind::DRAG, this, [this](PointerEvent& event) { Turn(event.movement); });
#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/Widget.h"

namespace Brastel {

class EventTrigger final : public Widget {
public:
    // Earlier ones are kept, also of the same kind. They end with their owner.
    void AddTrigger(PointerKind kind, Ref<Tracked> owner, std::function<void(PointerEvent&)> call);

    bool Takes(PointerKind kind) const override;

    void OnPointerEnter(PointerEvent& event) override { Call(PointerKind::ENTER, event); }
    void OnPointerDown(PointerEvent& event) override { Call(PointerKind::DOWN, event); }
    void OnPotentialDrag(PointerEvent& event) override { Call(PointerKind::POTENTIAL_DRAG, event); }
    void OnBeginDrag(PointerEvent& event) override { Call(PointerKind::BEGIN_DRAG, event); }
    void OnDrag(PointerEvent& event) override { Call(PointerKind::DRAG, event); }
    void OnEndDrag(PointerEvent& event) override { Call(PointerKind::END_DRAG, event); }
    void OnPointerUp(PointerEvent& event) override { Call(PointerKind::UP, event); }
    void OnPointerClick(PointerEvent& event) override { Call(PointerKind::CLICK, event); }
    void OnPointerExit(PointerEvent& event) override { Call(PointerKind::EXIT, event); }
    void OnScroll(PointerEvent& event) override { Call(PointerKind::SCROLL, event); }

private:
    struct Entry {
        PointerKind kind;
        Ref<Tracked> owner;
        std::function<void(PointerEvent&)> call;
    };
    void Call(PointerKind kind, PointerEvent& event);

    std::vector<Entry> entries;
};

}
