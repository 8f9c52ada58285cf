// Keeps a body of the physics library and an object in the same place, whichever of the two moves.
//
// The library knows only positions and angles. What else an object's place holds (scale, mirroring, skew) is
// the anchor's frame: the colliders' shapes are built through it.
#pragma once

#include "engine/object/Object.h"

class b2Body;

namespace Brastel {

class Anchor {
public:
    // Puts the body where the object stands. True: the frame became another one.
    bool Follow(const Object& object);
    // Puts the object where the body went. False: it didn't move.
    bool Lead(Object& object);
    // The object's place is not finite or too far out; the body stays where it was.
    bool IsLost() const { return lost; }

    // What rests on a body that changes has to notice.
    static void Wake(b2Body& body);

    b2Body* body = nullptr;
    Matrix frame;

private:
    void Remember(const Matrix& place);

    Matrix seen;           // the object's place, as last read or written
    Vector2 bodyPosition;  // the body's at that time
    float bodyAngle = 0;
    bool lost = false;
};

}
