/*
 * Opens a menu beside a point of the screen and keeps it within its bounds. The overload for an
 * element only finds the point; the other wraps the callbacks, sorts the options, fills the pool
 * and then calls Place, which needs the finished content to know the panel's size. Where the panel
 * is shifted to fit, the arrow moves the opposite way along its edge, to keep pointing at the
 * target.
 */
#include "src/client/ui/popups/TooltipController.h"

#include <algorithm>

namespace Brastel {

REGISTER_COMPONENT(TooltipController)

namespace {

constexpr float ARROW_MARGIN = 40;  // from a corner of the panel to the arrow

// How far the span around `center` has to move to lie between the bounds. The side that is named first wins
// when it is too long.
float ShiftInto(float center, float length, float first, float second) {
    // The bounds may also descend, which turns both tests round. A span of 40 around 90 between 0
    // and 100 ends at 110, so the result is -10.
    const float direction = first < second ? 1 : -1;
    const float beyondFirst = first - (center - direction * length / 2);
    if (beyondFirst * direction > 0) return beyondFirst;
    const float beyondSecond = second - (center + direction * length / 2);
    return beyondSecond * direction < 0 ? beyondSecond : 0;
}

float Along(float shift, float length) {
    // A panel of 200 lets the arrow move 60 either way. Below 80 the reach is 0 rather than
    // negative, which std::clamp could not take, and the arrow stays in the middle.
    const float reach = std::max(length / 2 - ARROW_MARGIN, 0.0f);
    return std::clamp(-shift, -reach, reach);
}

}

void TooltipController::OnCreate() {
    SingletonUI::OnCreate();
    optionPool.emplace(*optionContainer);
}

void TooltipController::Open(
    const Object& element, TooltipSide side, bool fromCenter, std::vector<TooltipOption> options) {
    const Rect place = Rectangle::Of(element)->OnScreen();
    Vector2 point = place.Center();
    if (!fromCenter) {
        if (side == TooltipSide::LEFT) point.x = place.x;
        if (side == TooltipSide::RIGHT) point.x = place.Max().x;
        if (side == TooltipSide::TOP) point.y = place.Max().y;
        if (side == TooltipSide::BOTTOM) point.y = place.y;
    }
    Open(point, side, std::move(options));
}

void TooltipController::Open(Vector2 position, TooltipSide side, std::vector<TooltipOption> options) {
    SingletonUI::Open();
    for (TooltipOption& option : options) {
        option.callback = [this, callback = std::move(option.callback)] {
            // A second tap while the menu closes does nothing.
            if (!IsOpen()) return;
            Close();
            if (callback) callback();
        };
    }
    // Options of equal order keep the sequence in which the caller gave them.
    std::ranges::stable_sort(options, {}, &TooltipOption::order);
    optionPool->Set(options);
    Place(position, side);
}

void TooltipController::Place(Vector2 position, TooltipSide side) {
    Rectangle& panel = *panelTransform;
    // The options have just changed, so the size read below needs a new layout.
    panel.UpdateLayout();
    Vector2 place;
    panel.Parent()->FromScreen(position, place);
    const Vector2 size = panel.Size();
    const bool isSideways = side == TooltipSide::LEFT || side == TooltipSide::RIGHT;
    const float direction = side == TooltipSide::RIGHT || side == TooltipSide::TOP ? 1 : -1;
    if (isSideways) {
        place.x += direction * (size.x / 2 + ARROW_OFFSET);
    } else {
        place.y += direction * (size.y / 2 + ARROW_OFFSET);
    }

    Rect bounds = boundsTransform->Local();
    // The bounds have their own local space; the panel is placed in that of its parent.
    const Vector2 corner = panel.Parent()->object->ToLocal(boundsTransform->object->ToWorld(bounds.Min()));
    // Left and top are named first, so they stay in view when the panel is too large.
    const Vector2 shift{
        ShiftInto(place.x, size.x, corner.x, corner.x + bounds.width),
        ShiftInto(place.y, size.y, corner.y + bounds.height, corner.y)};

    // Indexed by TooltipSide: a menu on the LEFT of its target needs the arrow on its right edge.
    Rectangle* const arrows[] = {
        rightArrowTransform.Get(), leftArrowTransform.Get(), bottomArrowTransform.Get(),
        topArrowTransform.Get()};
    for (Rectangle* arrow : arrows) arrow->object->SetActive(arrow == arrows[size_t(side)]);
    Rectangle& arrow = *arrows[size_t(side)];
    arrow.SetPosition(
        isSideways ? Vector2{arrow.Position().x, Along(shift.y, size.y)}
                   : Vector2{Along(shift.x, size.x), arrow.Position().y});
    panel.SetPosition(place + shift);
}

}
