/*
 * Hooks the canvases into the frame: pointers and layout run as phase work, drawing when the
 * painter calls for the interface. Canvases enter and leave the list as they are enabled and
 * disabled. Its order is the order of drawing, so the last one enabled lies on top.
 */
#include "engine/widgets/Interface.h"

#include <algorithm>

#include "engine/controls/Pointers.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/widgets/Canvas.h"

namespace Brastel {

Interface::Interface() {
    Runtime& runtime = Runtime::Current();
    runtime.Service<Input>();
    runtime.AddPhaseWork(FramePhase::POINTERS, [] { Pointers::Current().Run(); });
    runtime.AddPhaseWork(FramePhase::LAYOUT, [this] { UpdateLayout(); });
    runtime.Service<Painter>().onInterface.Add(this, [this](Painter& painter) {
        // Counted by index, as a canvas added during the loop can move the vector's memory;
        // iterators would not survive that.
        for (size_t n = 0; n < canvases.size(); ++n) {
            if (canvases[n]) canvases[n]->DrawAll(painter);
        }
    });
}

Interface& Interface::Current() { return Runtime::Current().Service<Interface>(); }

void Interface::Add(Canvas& canvas) { canvases.push_back(&canvas); }
void Interface::Remove(Canvas& canvas) { std::erase(canvases, Ref<Canvas>(&canvas)); }

void Interface::UpdateLayout() {
    for (size_t n = 0; n < canvases.size(); ++n) {
        if (canvases[n]) canvases[n]->UpdateLayout();
    }
}

Object* Interface::ElementAt(Vector2 screen) const {
    // Backwards, so that the canvas drawn last is asked first.
    for (size_t n = canvases.size(); n-- > 0;) {
        if (!canvases[n]) continue;
        if (Object* found = canvases[n]->ElementAt(screen)) return found;
    }
    return nullptr;
}

}
