/*
 * Blends an object's drawn matrix from before the last fixed step to now by the clock's
 * stepFraction. FixedUpdate stores the matrix before the step moves anything, and the next Update
 * notes the place reached. Shift combines the blend with the offsets from here upwards.
 */
#include "engine/renderers/SmoothMotion.h"

#include "engine/object/Runtime.h"
#include "engine/renderers/DrawList.h"

namespace Brastel {

REGISTER_COMPONENT(SmoothMotion)

void SmoothMotion::Snap() {
    previous = object->WorldMatrix();
    reached = previous.origin;
}

void SmoothMotion::SetOffset(Vector2 value, float scaledBy) {
    offset = value;
    scale = scaledBy;
    // The list hears only of a switch between elsewhere and not; Shift reads new values by itself.
    bool was = std::exchange(elsewhere, !(value == Vector2()) || scaledBy != 1);
    if (was != elsewhere && IsActiveAndEnabled())
        Runtime::Current().Service<DrawList>().SetMotion(*object, this);
}

void SmoothMotion::Displace(Matrix& drawn) const {
    if (elsewhere) {
        Vector3 place = object->WorldMatrix().origin;
        // With place 10, drawn 9, offset 5 and scale 2 this gives 13.
        drawn.origin = place + Vector3(offset) + (drawn.origin - place) * scale;
        drawn.xAxis = drawn.xAxis * scale;
        drawn.yAxis = drawn.yAxis * scale;
    }
    if (outer) outer->Displace(drawn);
}

void SmoothMotion::OnEnable() {
    outer = object->Parent() ? object->Parent()->GetInParents<SmoothMotion>() : nullptr;
    Snap();
    Runtime::Current().Service<DrawList>().SetMotion(*object, this);
}

void SmoothMotion::OnDisable() { Runtime::Current().Service<DrawList>().SetMotion(*object, nullptr); }

void SmoothMotion::FixedUpdate() {
    previous = object->WorldMatrix();
    stepped = true;
}

void SmoothMotion::Update() {
    if (stepped) reached = object->WorldMatrix().origin;
    stepped = false;
}

Matrix SmoothMotion::Shift() const {
    const Matrix& now = object->WorldMatrix();
    Matrix drawn = now;
    float share = GetClock().stepFraction;
    Vector3 way = now.origin - previous.origin;
    // An origin other than `reached` was set between the steps, so it shows at once. A way of 4
    // units at fraction 0.25 is drawn 1 unit along; depth doesn't count towards longestStep.
    if (now.origin == reached && !(previous == now) &&
        way.XY().LengthSquared() <= longestStep * longestStep) {
        drawn.origin = previous.origin + way * share;
        // What turned over between the steps turns at once.
        if (Dot(now.xAxis.XY(), previous.xAxis.XY()) > 0 && Dot(now.yAxis.XY(), previous.yAxis.XY()) > 0) {
            drawn.xAxis = previous.xAxis + (now.xAxis - previous.xAxis) * share;
            drawn.yAxis = previous.yAxis + (now.yAxis - previous.yAxis) * share;
        }
    }
    Displace(drawn);
    // Multiplied by the world matrix, this gives `drawn` again.
    return drawn == now ? Matrix{} : drawn * now.Inverse();
}

Matrix SmoothMotion::DrawnMatrix(const Object& object) {
    auto* motion = object.GetInParents<SmoothMotion>();
    return motion && motion->IsActiveAndEnabled() ? motion->Shift() * object.WorldMatrix()
                                                  : object.WorldMatrix();
}

}
