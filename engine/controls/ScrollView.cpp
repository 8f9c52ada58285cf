/*
 * Keeps one offset for everything that scrolls, and MoveTo turns it into the content's position
 * and the bar's anchors. While a finger drags, OnDrag moves the content at once and measures its
 * speed. Afterwards LateUpdate carries that speed on, plays out what is left of the wheel and
 * springs back from beyond the ends. A drag in a direction without range is handed to the next
 * view further out, and the rest of that drag follows it through `outer`.
 */
#include "engine/controls/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Runtime.h"

namespace Brastel {

REGISTER_COMPONENT(ScrollView)

namespace {

constexpr float WHEEL_STEP = 90;       // units for a notch
constexpr float WHEEL_HASTE = 18;      // how soon it is done, a second
constexpr float FRICTION = 2.2f;       // of a flick, a second
constexpr float SPRING = 14;           // back from beyond the ends, a second
constexpr float SLOWEST = 8;           // units a second, below which a flick rests
constexpr float STRETCH = 0.45f;       // how much of a pull beyond the ends is followed
constexpr float SHORTEST_BAR = 0.12f;  // of the view's height

// What is left after some time of something that goes by itself.
float Left(float haste, float seconds) { return std::exp(-haste * seconds); }

// Negative before the start, positive past the end, 0 between them: with a range of 100, -5 gives
// -5, 130 gives 30 and 60 gives 0.
float Beyond(float value, float range) { return value < 0 ? value : std::max(value - range, 0.0f); }

}

Vector2 ScrollView::ContentSize() const { return content ? content->Size() : Vector2(); }

// A direction that is switched off, or in which the content fits, has a range of 0. PassOn, OnDrag
// and OnScroll take that as "doesn't scroll this way".
Vector2 ScrollView::Range() const {
    Vector2 size = ContentSize() - ViewSize();
    return {horizontal ? std::max(size.x, 0.0f) : 0, vertical ? std::max(size.y, 0.0f) : 0};
}

Vector2 ScrollView::ClipMargin() const {
    const bool isHigher = vertical && (!isText || Range().y >= 1);
    return {horizontal ? 0 : OVERHANG, isHigher ? 0 : OVERHANG};
}

// Doesn't limit the value, because a pulled or springing content stands beyond the ends for a
// while. Callers that want it inside clamp first.
void ScrollView::MoveTo(Vector2 value) {
    offset = value;
    if (!content) return;
    content->SetPosition({-offset.x, offset.y});
    if (!bar) return;
    float height = ContentSize().y, seen = ViewSize().y, range = height - seen;
    // Content of 1000 in a view of 250 gives a length of 0.25. At an offset of 375 out of 750 the
    // bar then reaches from 0.375 to 0.625.
    float length = range > 0 ? std::max(seen / height, SHORTEST_BAR) : 0;
    Anchors place = bar->Place();
    place.max.y = range > 0 ? 1 - std::clamp(offset.y / range, 0.0f, 1.0f) * (1 - length) : 1;
    place.min.y = place.max.y - length;
    bar->SetPlace(place);
}

void ScrollView::SetOffset(Vector2 value) {
    if (content) content->UpdateLayout();  // rows that were added just now count
    // What remains of a flick or the wheel would carry the content away from the new place in the
    // next LateUpdate.
    speed = wheel = {};
    Vector2 range = Range();
    MoveTo({std::clamp(value.x, 0.0f, range.x), std::clamp(value.y, 0.0f, range.y)});
}

float ScrollView::VerticalPosition() const {
    float range = Range().y;
    return range > 0 ? 1 - offset.y / range : 1;
}

void ScrollView::SetVerticalPosition(float value) {
    // Range is read here before SetOffset brings the layout up to date, so it has to be done
    // first.
    if (content) content->UpdateLayout();
    SetOffset({offset.x, (1 - value) * Range().y});
}

void ScrollView::SetHorizontalPosition(float value) {
    if (content) content->UpdateLayout();
    SetOffset({value * Range().x, offset.y});
}

// --- Fingers and wheel ------------------------------------------------------------------------------------

ScrollView* ScrollView::MeantBy(const PointerEvent& drag, const Object& control) {
    const Vector2 way = drag.position - drag.pressPosition;
    return std::abs(way.y) > std::abs(way.x) ? control.GetInParents<ScrollView>() : nullptr;
}

void ScrollView::OnPotentialDrag(PointerEvent&) { speed = wheel = {}; }

bool ScrollView::PassOn(const PointerEvent& event) {
    Vector2 way = event.position - event.pressPosition, range = Range();
    bool isSideways = std::abs(way.x) > std::abs(way.y);
    if ((isSideways ? range.x : range.y) > 0 || !object->Parent()) return false;
    outer = object->Parent()->GetInParents<ScrollView>();
    return outer ? true : false;
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    outer = nullptr;
    // The outer view asks PassOn as well, so a drag can travel outwards through several views.
    if (PassOn(event)) return outer->OnBeginDrag(event);
    isDragged = true;
    pulled = offset;
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (outer) return outer->OnDrag(event);
    Vector2 now, before;
    if (!isDragged || !Area().FromScreen(event.position, now) ||
        !Area().FromScreen(event.position - event.movement, before)) {
        return;
    }
    // The offset grows as the content goes left and up: a finger that moves 10 to the left gives a
    // step.x of 10.
    Vector2 range = Range(), step{before.x - now.x, now.y - before.y};
    if (!(range.x > 0)) step.x = 0;
    if (!(range.y > 0)) step.y = 0;
    // `pulled` sums up the steps without the stretch, so pulling back goes the same way in
    // reverse. With a range of 500, a `pulled` of 600 shows an offset of 545.
    pulled += step;
    Vector2 beyond{Beyond(pulled.x, range.x), Beyond(pulled.y, range.y)};
    MoveTo(pulled - beyond * (1 - STRETCH));
    // The lower bound keeps a very short or zero frame from giving a huge speed.
    float seconds = std::max(GetClock().unscaledDeltaTime, 0.004f);
    speed = speed * 0.5f + step / seconds * 0.5f;
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (outer) return std::exchange(outer, nullptr)->OnEndDrag(event);
    isDragged = false;
}

void ScrollView::OnScroll(PointerEvent& event) {
    Vector2 range = Range();
    wheel += Vector2{event.scroll.x, -event.scroll.y} * WHEEL_STEP;
    // A view that scrolls only sideways follows an ordinary wheel too.
    if (!(range.y > 0) && range.x > 0) wheel.x -= event.scroll.y * WHEEL_STEP;
}

void ScrollView::LateUpdate() {
    float seconds = GetClock().unscaledDeltaTime;
    if (isDragged) {
        speed *= Left(12, seconds);  // a finger that rests before it leaves doesn't flick
        return;
    }
    Vector2 range = Range(), wanted = offset;
    wanted += speed * seconds;
    speed *= Left(FRICTION, seconds);
    if (speed.Length() < SLOWEST) speed = {};
    // Takes the same share in the same time at any frame rate: in a sixtieth of a second about 23
    // of 90 units.
    Vector2 turned = wheel * (1 - Left(WHEEL_HASTE, seconds));
    wheel -= turned;
    wanted += turned;
    auto settle = [&](float& value, float end, float& ownSpeed, float& ownWheel) {
        float beyond = Beyond(value, end);
        if (beyond == 0) return;
        ownSpeed *= Left(SPRING, seconds);
        ownWheel = 0;
        // From 100 units beyond, about 79 are left after a sixtieth of a second. Under half a unit
        // it lands exactly on the end, so the spring comes to rest.
        float rest = beyond * Left(SPRING, seconds);
        value += (std::abs(rest) < 0.5f ? 0 : rest) - beyond;
    };
    settle(wanted.x, range.x, speed.x, wheel.x);
    settle(wanted.y, range.y, speed.y, wheel.y);
    // The bar also depends on the content's height, which can change while the offset stays.
    if (wanted != offset || bar) MoveTo(wanted);
}

}
