/*
 * Hands a pointer event to the hook for its kind, and gives widgets access to the Rectangle of
 * their object. A kind that the widget doesn't override ends in the empty hook of the base.
 */
#include "engine/widgets/Widget.h"

#include "engine/widgets/Rectangle.h"

namespace Brastel {

void Widget::Send(PointerKind kind, PointerEvent& event) {
    switch (kind) {
        case PointerKind::ENTER:
            return OnPointerEnter(event);
        case PointerKind::DOWN:
            return OnPointerDown(event);
        case PointerKind::POTENTIAL_DRAG:
            return OnPotentialDrag(event);
        case PointerKind::BEGIN_DRAG:
            return OnBeginDrag(event);
        case PointerKind::DRAG:
            return OnDrag(event);
        case PointerKind::END_DRAG:
            return OnEndDrag(event);
        case PointerKind::UP:
            return OnPointerUp(event);
        case PointerKind::CLICK:
            return OnPointerClick(event);
        case PointerKind::EXIT:
            return OnPointerExit(event);
        case PointerKind::SCROLL:
            return OnScroll(event);
    }
}

// Const for the widget, yet the object gains a component when it had no Rectangle.
Rectangle& Widget::Area() const {
    Rectangle* area = Rectangle::Of(*object);
    return area ? *area : *object->Add<Rectangle>();
}

// Unlike Area, this adds no Rectangle: without one the call does nothing.
void Widget::MarkLayout() const {
    if (Rectangle* area = Rectangle::Of(*object)) area->MarkLayout();
}

}
