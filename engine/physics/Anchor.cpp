#include "engine/physics/Anchor.h"

#include <box2d/b2_body.h>
#include <box2d/b2_contact.h>

#include <algorithm>

#include "engine/base/FixedMath.h"
#include "engine/base/Log.h"
#include "engine/physics/Units.h"

namespace Brastel {

namespace {

// Frames closer than this are the same one: turning an object leaves tiny errors.
constexpr float TOLERANCE = 1e-5f;

bool AreClose(Vector2 a, Vector2 b) {
    float size = std::max({1.0f, std::abs(a.x), std::abs(a.y)});
    return std::abs(a.x - b.x) <= TOLERANCE * size && std::abs(a.y - b.y) <= TOLERANCE * size;
}

bool IsUsable(const Matrix& place) {
    return IsInWorld(place.origin.XY()) && place.xAxis.IsFinite() && place.yAxis.IsFinite();
}

// Where the x axis points once the upright unit vectors are turned onto these axes. The y axis decides, so
// that an object which is mirrored to face the other way doesn't turn; without one, the x axis does.
Vector2 DirectionOf(Vector2 xAxis, Vector2 yAxis) {
    return yAxis != Vector2() ? Vector2{yAxis.y, -yAxis.x} : xAxis;
}

}

bool Anchor::Follow(const Object& object) {
    const Matrix& place = object.WorldMatrix();
    if (place == seen) {
        lost = false;
        return false;
    }
    bool usable = IsUsable(place);
    if (!usable && !lost) {
        Log::Warning(
            "\"" + object.name + "\" is removed from physics: its position is not finite or too far out");
    }
    lost = !usable;
    if (lost) return false;

    Vector2 x = place.xAxis.XY(), y = place.yAxis.XY();
    float angle = body->GetAngle();
    bool reframed = false;
    if (x != seen.xAxis.XY() || y != seen.yAxis.XY()) {
        Vector2 direction = DirectionOf(x, y);
        angle = FixedMath::Atan2(direction.y, direction.x);
        if (float length = direction.Length(); length > 0) direction = direction / length;
        auto unturned = [direction](Vector2 v) { return Vector2{Dot(direction, v), Cross(direction, v)}; };
        Vector2 frameX = unturned(x), frameY = unturned(y);
        reframed = !AreClose(frame.xAxis.XY(), frameX) || !AreClose(frame.yAxis.XY(), frameY);
        if (reframed) {
            frame.xAxis = Vector3(frameX);
            frame.yAxis = Vector3(frameY);
        }
    }
    body->SetTransform(ToMeters(place.origin.XY()), angle);
    Wake(*body);
    Remember(place);
    return reframed;
}

bool Anchor::Lead(Object& object) {
    const b2Vec2& position = body->GetPosition();
    bool turned = body->GetAngle() != bodyAngle;
    if (!turned && position.x == bodyPosition.x && position.y == bodyPosition.y) return false;

    const Matrix& outer = object.Parent()->WorldMatrix();
    bool free = outer == Matrix{};
    Matrix inner = free ? outer : outer.Inverse();
    if (inner.xAxis == Vector3()) return false;  // a collapsed parent: there is no way to stand elsewhere
    Vector3 world(FromMeters(position), seen.origin.z);
    object.SetLocalPosition(free ? world : inner.Point(world));
    if (turned) {
        const b2Rot& turn = body->GetTransform().q;
        auto local = [&](Vector3 axis, float scale) {
            Vector3 turnedAxis{turn.c * axis.x - turn.s * axis.y, turn.s * axis.x + turn.c * axis.y};
            return inner.Direction(turnedAxis).XY() * (scale < 0 ? -1.0f : 1.0f);
        };
        Vector3 scale = object.LocalScale();
        Vector2 direction = DirectionOf(local(frame.xAxis, scale.x), local(frame.yAxis, scale.y));
        object.SetLocalAngle(FixedMath::Atan2(direction.y, direction.x) * FixedMath::RADIANS_TO_DEGREES);
    }
    // Too far out, it rests until somebody fetches it.
    if (!IsInWorld(world.XY())) body->SetAwake(false);
    Remember(object.WorldMatrix());
    return true;
}

void Anchor::Wake(b2Body& body) {
    if (body.GetType() == b2_dynamicBody) body.SetAwake(true);
    for (b2ContactEdge* edge = body.GetContactList(); edge; edge = edge->next) edge->other->SetAwake(true);
}

void Anchor::Remember(const Matrix& place) {
    seen = place;
    bodyPosition = {body->GetPosition().x, body->GetPosition().y};
    bodyAngle = body->GetAngle();
}

}
