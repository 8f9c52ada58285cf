// The root of an interface tree: covers the screen and sets the scale.
//
// One unit inside a canvas is a fraction of the screen's height, so that an interface drawn for the reference
// resolution looks the same on every screen; tablets show half as much again. Where that would cut its width,
// in a square window or a tall one, the width decides. Outside it, as for pointers and cameras, a unit is one
// pixel.
#pragma once

#include "engine/widgets/Widget.h"

namespace Brastel {

// What lies over what, from back to front.
enum class Band { PAGES, DIALOGS, CONTEXT_MENU, GUIDE, ALERT, SPINNER, TOASTS };
DESCRIBE_ENUM(Band, PAGES, DIALOGS, CONTEXT_MENU, GUIDE, ALERT, SPINNER, TOASTS)

class Canvas final : public Widget {
public:
    // The parent for the elements of a band; the last child lies on top.
    Object& GetBand(Band band);
    // The band that an element is in, or the canvas: its last child lies over everything around the element.
    static Object& FloorOf(const Object& element);

    // Pixels for a unit, on a screen of that size.
    static float ScaleFor(Vector2 screen, Vector2 referenceResolution);
    float Scale() const { return object->LocalScale().x; }

    void UpdateLayout();
    void DrawAll(Painter& painter) const;
    Object* ElementAt(Vector2 screen) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    DESCRIBED_PRIVATELY(Canvas)

    Vector2 referenceResolution{1280, 720};
};
DESCRIBE(Canvas, referenceResolution)

}
