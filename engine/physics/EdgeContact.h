// How edges collide: the physics library's own edges are solid on one side only.
#pragma once

#include <box2d/b2_collision.h>

class b2BlockAllocator;
class b2Fixture;

namespace Brastel {

// From now on chains of the role LOOP are solid on both sides, and smooth at their corners from both.
void UseTwoSidedEdges();

// Where two fixtures touch that the library doesn't compare because neither can be pushed. False: nowhere.
bool FindTouch(
    b2Fixture& a, int childA, b2Fixture& b, int childB, b2BlockAllocator& allocator, b2WorldManifold& touch,
    int& pointCount);

}
