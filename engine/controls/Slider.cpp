/*
 * Translates a pointer's place on the track into a value, and a value into the anchors of fill and
 * handle. Outside a list a press holds the slider at once; inside one it waits for the direction
 * of a drag or for a click. From then on either Follow sets the value or `list` gets the drag
 * events.
 */
#include "engine/controls/Slider.h"

#include <algorithm>

#include "engine/controls/ScrollView.h"
#include "engine/data/NumberText.h"

namespace Brastel {

REGISTER_COMPONENT(Slider)

float Slider::Fitting(float wanted) const {
    float fitting = std::max(minimum, std::min(wanted, maximum));
    // Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
    return wholeNumbers ? RoundHalfEven(fitting) : fitting;
}

void Slider::SetValueWithoutNotify(float newValue) {
    value = Fitting(newValue);
    ShowValue();
}

void Slider::SetValue(float newValue) {
    float old = value;
    SetValueWithoutNotify(newValue);
    if (value != old) onChange.Raise(value);
}

void Slider::SetRange(float newMinimum, float newMaximum) {
    minimum = newMinimum;
    maximum = newMaximum;
    SetValueWithoutNotify(value);
}

void Slider::OnEnable() {
    Selectable::OnEnable();
    SetValueWithoutNotify(value);
}

void Slider::ShowValue() {
    // Equal ends give 0 here instead of a division by zero.
    float share = maximum > minimum ? (value - minimum) / (maximum - minimum) : 0;
    if (fill) {
        Anchors place = fill->Place();
        place.max.x = share;
        fill->SetPlace(place);
    }
    if (handle) {
        Anchors place = handle->Place();
        place.min.x = place.max.x = share;
        handle->SetPlace(place);
    }
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!event.IsPrimary() || !IsInteractable()) return;
    Vector2 local;
    const bool isOnHandle =
        handle && handle->FromScreen(event.position, local) && handle->Local().Contains(local);
    // Keeps the handle from jumping under a finger that took it off its middle.
    grip = isOnHandle ? local.x : 0;
    isWaiting = object->GetInParents<ScrollView>() != nullptr;
    isHeld = !isWaiting;
    if (isHeld && !isOnHandle) Follow(event);
}

void Slider::OnPotentialDrag(PointerEvent& event) {
    // A held slider follows the smallest movement; a waiting one needs the threshold to tell a
    // drag from a click.
    event.useDragThreshold = !isHeld;
    if (auto* around = object->GetInParents<ScrollView>()) around->OnPotentialDrag(event);  // it stands still
}

void Slider::OnBeginDrag(PointerEvent& event) {
    if (isHeld) return;
    // If it is neither held nor waiting, as after a press on a disabled slider, the list gets the
    // drag in any direction.
    list = isWaiting ? ScrollView::MeantBy(event, *object) : object->GetInParents<ScrollView>();
    isHeld = std::exchange(isWaiting, false) && !list;
    if (list) list->OnBeginDrag(event);
}

void Slider::OnDrag(PointerEvent& event) {
    if (list) list->OnDrag(event);
    if (isHeld) Follow(event);
}

void Slider::OnEndDrag(PointerEvent& event) {
    if (list) std::exchange(list, nullptr)->OnEndDrag(event);
}

void Slider::Follow(const PointerEvent& event) {
    const Rectangle* track = handle ? handle->Parent() : &Area();
    Vector2 local;
    if (!track || !(track->Size().x > 0) || !track->FromScreen(event.position, local)) return;
    // On a track from -100 with a width of 200, a finger at 50 without grip gives 0.75, which is
    // 7.5 in a range from 0 to 10.
    float share = std::clamp((local.x - grip - track->Local().x) / track->Size().x, 0.0f, 1.0f);
    SetValue(minimum + share * (maximum - minimum));
}

void Slider::OnPointerUp(PointerEvent& event) {
    Selectable::OnPointerUp(event);
    // Nobody dragged, so the click itself sets the value, and onRelease follows as after a drag.
    if (std::exchange(isWaiting, false) && event.mayClick) {
        isHeld = true;
        Follow(event);
    }
    if (std::exchange(isHeld, false)) onRelease.Raise(value);
}

}
