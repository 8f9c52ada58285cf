// Small operations on objects that several rooms share.
#pragma once

#include <string>
#include <vector>

#include "engine/object/Object.h"

namespace Brastel {

// The T of each direct child that has one, in child order, hidden children included.
template <class T>
std::vector<T*> GetComponentsInDirectChildren(const Object& object) {
    std::vector<T*> found;
    for (Object* child : object.Children()) {
        if (T* component = child->Get<T>()) found.push_back(component);
    }
    return found;
}

// Scales the object as seen from a point of its parent's space.
void ScaleAround(Object& object, Vector3 pivot, Vector3 factor);

// Also of everything below it, hidden or not.
void SetTagRecursive(Object& object, const std::string& tag);
void SetLayerRecursive(Object& object, int layer);  // of physics

}
