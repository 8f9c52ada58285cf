// Draws a subtree between the places of the last two fixed steps, so that what moves in steps looks smooth at
// any frame rate.
//
// Put it on the object that the simulation moves, cameras included. Objects keep their simulated places: only
// drawing shifts. A jump farther than `longestStep` isn't smoothed, nor is a move between the steps; call
// Snap when a step sets something to a new place near by.
#pragma once

#include "engine/base/Matrix.h"
#include "engine/object/Object.h"

namespace Brastel {

class SmoothMotion final : public Component {
public:
    // Before anything moves in a step.
    static constexpr int UPDATE_ORDER = -1000000;

    void Snap();
    // Draws the subtree elsewhere than it is simulated, smoothed ones below it included: moved in the world,
    // and scaled around its own place. Such a subtree is drawn whether a camera sees it or not.
    void SetOffset(Vector2 value, float scaledBy = 1);
    bool IsElsewhere() const { return elsewhere; }

    // From the simulated place in the world to the drawn one, at this moment of the frame.
    Matrix Shift() const;
    // The world matrix by which an object is drawn. What follows a camera on the screen follows this.
    static Matrix DrawnMatrix(const Object& object);

    void OnEnable() override;
    void OnDisable() override;
    void FixedUpdate() override;
    void Update() override;

private:
    DESCRIBED_PRIVATELY(SmoothMotion)

    float longestStep = 5;
    Matrix previous;  // before the last fixed step
    Vector3 reached;  // after it
    bool stepped = false;
    void Displace(Matrix& drawn) const;  // by the offsets from here upwards

    Vector2 offset;
    float scale = 1;
    bool elsewhere = false;
    Ref<SmoothMotion> outer;
};
DESCRIBE(SmoothMotion, longestStep)

}
