// Takes a collider's shape apart into fixtures of the physics library.
//
// The library trips over what is not finite, has no area or has corners too close together. All that is kept
// from it here, in the one place through which shapes go.
#pragma once

#include <span>
#include <vector>

#include "engine/base/Matrix.h"
#include "engine/geometry/ConvexShape.h"

class b2Body;
class b2Fixture;
class b2Shape;
struct b2Vec2;

namespace Brastel {

class Collider;

// What a fixture is to its collider; it decides which fixtures of others it meets.
enum class FixtureRole : uint16_t {
    WHOLE = 1,  // a convex solid, or a piece of a trigger; also what the library takes by itself
    INSIDE,     // a piece of a solid that isn't convex: meets outlines and loops only
    OUTLINE,    // the edge of such a solid, which its pieces would let others catch on; one-sided
    LOOP,       // a closed edge with nothing inside; two-sided
};

class ShapeBuilder {
public:
    // Points go through the matrix into the body's space. Fixtures that are there already take over the new
    // shapes where these are of the same kind: it allocates nothing, and what touches goes on touching.
    ShapeBuilder(
        Collider& collider, b2Body& body, const Matrix& toBody, std::vector<b2Fixture*>& fixtures,
        std::vector<b2Vec2>& scratch);

    float Scale() const;  // of the longer axis

    void AddCircle(Vector2 center, float radius);  // scaled by the longer axis
    void AddConvex(std::span<const Vector2> corners, FixtureRole role = FixtureRole::WHOLE);  // at most 8
    void AddEdge(std::span<const Vector2> points, FixtureRole role);
    void AddShape(const ConvexShape& shape);

    void Finish();  // after the last one

    // Why there is no shape, or none. Something without any points, or scaled to nothing, may have none.
    const char* Problem() const;

private:
    // Fills `points` with metres in the body's space, without corners too close to their neighbours.
    void Transform(std::span<const Vector2> source);
    void DropFineCorners();  // from `points`, as far as the library can't tell
    void Add(const b2Shape& shape, FixtureRole role);
    void Cut(size_t count);  // drops the fixtures beyond

    Collider& collider;
    b2Body& body;
    Matrix toBody;
    std::vector<b2Fixture*>& fixtures;
    std::vector<b2Vec2>& points;
    size_t used = 0;  // fixtures that hold a shape of now
    bool wasReshaped = false;
    bool isOutOfRange = false, wasAsked = false;
};

}
