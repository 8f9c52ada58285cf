/*
 * Converts between window pixels, viewport fractions and world places, with the object's right and
 * up as the axes of the view. Results are worked out from the current fields and the display size
 * on each call; nothing is cached. Quotients by zero or without a finite value become 0, so they
 * don't spread through the conversions.
 */
#include "engine/renderers/Camera.h"

#include <cmath>

#include "engine/draw/Display.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/DrawList.h"

namespace Brastel {

REGISTER_COMPONENT(Camera)

namespace {
float FiniteOr0(float value) { return std::isfinite(value) ? value : 0; }
float Quotient(float value, float by) { return by == 0 ? 0 : FiniteOr0(value / by); }
}

// The list keeps a bare pointer, so OnDisable has to take it out again.
void Camera::OnEnable() { Runtime::Current().Service<DrawList>().Add(*this); }
void Camera::OnDisable() { Runtime::Current().Service<DrawList>().Remove(*this); }

Rect Camera::ViewportInPixels() const {
    Vector2Int screen = Display::Size();
    return {
        viewport.x * float(screen.x), viewport.y * float(screen.y), viewport.width * float(screen.x),
        viewport.height * float(screen.y)};
}

float Camera::Aspect() const {
    if (aspect > 0 && std::isfinite(aspect)) return aspect;
    Rect pixels = ViewportInPixels();
    float own = Quotient(pixels.width, pixels.height);
    // While the viewport has no size in pixels, the view counts as square.
    return own > 0 ? own : 1;
}

Vector2 Camera::ScreenToWorld(Vector2 screen) const {
    Rect pixels = ViewportInPixels();
    float half = FiniteOr0(halfHeight);
    // In a full window of 1920 by 1080 with a half height of 18, pixel 1920 gives (1 * 2 - 1) * 18
    // * 16/9 = 32 units along the right axis.
    float x = (Quotient(screen.x - pixels.x, pixels.width) * 2 - 1) * half * Aspect();
    float y = (Quotient(screen.y - pixels.y, pixels.height) * 2 - 1) * half;
    return object->Position().XY() + object->Right() * x + object->Up() * y;
}

Vector2 Camera::WorldToViewport(Vector2 world) const {
    Vector2 offset = world - object->Position().XY();
    float half = FiniteOr0(halfHeight);
    return {
        Quotient(Dot(offset, object->Right()), half * Aspect()) * 0.5f + 0.5f,
        Quotient(Dot(offset, object->Up()), half) * 0.5f + 0.5f};
}

Vector2 Camera::WorldToScreen(Vector2 world) const {
    Rect pixels = ViewportInPixels();
    return pixels.Min() + WorldToViewport(world) * pixels.Size();
}

Bounds Camera::View() const {
    Vector2 right = object->Right() * (halfHeight * Aspect()), up = object->Up() * halfHeight;
    // A turned view needs a larger upright box: at 45 degrees, half sizes of 32 and 18 give about
    // 35.4 each way.
    Vector2 half{std::abs(right.x) + std::abs(up.x), std::abs(right.y) + std::abs(up.y)};
    Vector2 center = object->Position().XY();
    return {Vector3(center - half), Vector3(center + half)};
}

}
