// All canvases together: the one interface of the program.
//
// Once a frame it hands out pointer events, settles the layout and draws. It starts by itself with the first
// canvas.
#pragma once

#include <vector>

#include "engine/widgets/Widget.h"

namespace Brastel {

class Canvas;

class Interface : public Tracked {
public:
    Interface();
    static Interface& Current();

    // The topmost element under a point of the screen that touches can't pass, or null. Allocates nothing.
    Object* ElementAt(Vector2 screen) const;

    void UpdateLayout();

    void Add(Canvas& canvas);
    void Remove(Canvas& canvas);
    const std::vector<Ref<Canvas>>& Canvases() const { return canvases; }  // from back to front

private:
    std::vector<Ref<Canvas>> canvases;
};

}
