// The base of everything that gives an element of the interface its look and behaviour.
//
// An element is an object with a Rectangle, which says where it is, and any number of widgets. A widget
// overrides what it needs of the hooks below; which ones it overrides is known by its type, so the others
// cost nothing. A pointer event goes to the nearest element, from the one that was hit upwards, with a widget
// that overrides its hook.
#pragma once

#include "engine/controls/PointerEvent.h"
#include "engine/object/Object.h"

namespace Brastel {

class Painter;
class Rectangle;

enum class Axis : uint8_t { X, Y };

// The lengths that an element asks for. `flexible` is its share of the room that is left over.
struct SizeWish {
    float minimum = 0, preferred = 0, flexible = 0;
};

// How a control and everything on it looks at the moment; the theme has a look for each.
struct ControlState {
    enum Touch : uint8_t { NORMAL, HOVERED, PRESSED, DISABLED } touch = NORMAL;
    bool isOn = false;  // toggles and tabs

    bool operator==(const ControlState&) const = default;
};

class Widget : public Component {
public:
    // --- Look
    // In units of the rectangle, whose pivot is the origin. What is left in force, say a move, holds for the
    // widgets after this one and for all children.
    virtual void Draw(Painter&) {}
    // Whether of the children only what lies inside the rectangle can be seen and touched.
    virtual bool Clips() const { return false; }
    // How far things may hang out of a rectangle that clips, sideways and upright: badges, lips of buttons.
    virtual Vector2 ClipMargin() const { return {}; }
    // Fades the element with all that is in it.
    virtual float Alpha() const { return 1; }
    // The control that this stands on changed its look.
    virtual void OnControlState(ControlState) {}

    // --- Layout: all widths of a canvas are settled before its heights
    virtual SizeWish Measure(Axis) { return {}; }
    virtual void FitSize(Axis) {}          // sets the element's own size
    virtual void ArrangeChildren(Axis) {}  // instead of by their anchors
    virtual void OnResize() {}             // after the layout that changed the size

    // --- Touches
    // Whether the element stops touches, beyond those that its widgets have hooks for.
    virtual bool IsSolid() const { return false; }
    // Whether touches go through the element and all that is in it.
    virtual bool LetsTouchesThrough() const { return false; }
    // Whether the element takes the touches of all that is in it, and does nothing with them. Only asked of
    // widgets that override the hook above.
    virtual bool SwallowsTouches() const { return false; }

    virtual void OnPointerEnter(PointerEvent&) {}
    virtual void OnPointerDown(PointerEvent&) {}
    virtual void OnPotentialDrag(PointerEvent&) {}
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) {}
    virtual void OnEndDrag(PointerEvent&) {}
    virtual void OnPointerUp(PointerEvent&) {}
    virtual void OnPointerClick(PointerEvent&) {}
    virtual void OnPointerExit(PointerEvent&) {}
    virtual void OnScroll(PointerEvent&) {}

    // Whether it has a hook for that kind at the moment.
    virtual bool Takes(PointerKind kind) const { return Type().traits >> int(kind) & 1; }
    void Send(PointerKind kind, PointerEvent& event);

    // The element's place; made when it has none.
    Rectangle& Area() const;
    // What it shows or wants has changed its size.
    void MarkLayout() const;

    // Traits of widget types. The lowest bits are the pointer kinds.
    static constexpr uint32_t FAMILY = 0x57000000, FAMILY_MASK = 0xFF000000, IS_WIDGET = 1 << 10,
                              IS_RECTANGLE = 1 << 11, DRAWS = 1 << 12, FADES = 1 << 13, HEARS_STATE = 1 << 14,
                              MEASURES = 1 << 15, FITS = 1 << 16, ARRANGES = 1 << 17, HEARS_SIZE = 1 << 18,
                              IS_SOLID = 1 << 19, LETS_THROUGH = 1 << 20, CLIPS = 1 << 21,
                              POINTER_KINDS = (1 << 10) - 1;

    template <class T>
    static constexpr uint32_t TraitsOf() {
        uint32_t traits = FAMILY | IS_WIDGET;
#define BRASTEL_TRAIT(hook, trait) \
    if constexpr (!std::is_same_v<decltype(&T::hook), decltype(&Widget::hook)>) traits |= trait;
        BRASTEL_TRAIT(Draw, DRAWS)
        BRASTEL_TRAIT(Alpha, FADES)
        BRASTEL_TRAIT(OnControlState, HEARS_STATE)
        BRASTEL_TRAIT(Measure, MEASURES)
        BRASTEL_TRAIT(FitSize, FITS)
        BRASTEL_TRAIT(ArrangeChildren, ARRANGES)
        BRASTEL_TRAIT(OnResize, HEARS_SIZE)
        BRASTEL_TRAIT(IsSolid, IS_SOLID)
        BRASTEL_TRAIT(LetsTouchesThrough, LETS_THROUGH)
        BRASTEL_TRAIT(Clips, CLIPS)
        BRASTEL_TRAIT(OnPointerEnter, 1u << int(PointerKind::ENTER))
        BRASTEL_TRAIT(OnPointerDown, 1u << int(PointerKind::DOWN))
        BRASTEL_TRAIT(OnPotentialDrag, 1u << int(PointerKind::POTENTIAL_DRAG))
        BRASTEL_TRAIT(OnBeginDrag, 1u << int(PointerKind::BEGIN_DRAG))
        BRASTEL_TRAIT(OnDrag, 1u << int(PointerKind::DRAG))
        BRASTEL_TRAIT(OnEndDrag, 1u << int(PointerKind::END_DRAG))
        BRASTEL_TRAIT(OnPointerUp, 1u << int(PointerKind::UP))
        BRASTEL_TRAIT(OnPointerClick, 1u << int(PointerKind::CLICK))
        BRASTEL_TRAIT(OnPointerExit, 1u << int(PointerKind::EXIT))
        BRASTEL_TRAIT(OnScroll, 1u << int(PointerKind::SCROLL))
#undef BRASTEL_TRAIT
        return traits;
    }
};

// The widgets of an object that are enabled and have one of the traits, in order.
template <class Call>
void ForEachWidget(const Object& object, uint32_t traits, Call&& call) {
    for (const auto& component : object.Components()) {
        uint32_t own = component->Type().traits;
        if ((own & Widget::FAMILY_MASK) != Widget::FAMILY || !(own & traits)) continue;
        if (component->IsAlive() && component->IsEnabled()) call(static_cast<Widget&>(*component));
    }
}

}
