/*
 * Changes an object's transform about a pivot, or passes a tag or layer down its tree, parents
 * first.
 */
#include "src/shared/core/ObjectExtensions.h"

namespace Brastel {

namespace {
Vector3 Multiply(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
}

void ScaleAround(Object& object, Vector3 pivot, Vector3 factor) {
    // The offset from the pivot grows with the factor: pivot 1, position 3, factor 2 gives 5.
    object.SetLocalPosition(pivot + Multiply(factor, object.LocalPosition() - pivot));
    object.SetLocalScale(Multiply(factor, object.LocalScale()));
}

void SetTagRecursive(Object& object, const std::string& tag) {
    object.tag = tag;
    for (Object* child : object.Children()) SetTagRecursive(*child, tag);
}

void SetLayerRecursive(Object& object, int layer) {
    object.SetPhysicsLayer(layer);
    for (Object* child : object.Children()) SetLayerRecursive(*child, layer);
}

}
