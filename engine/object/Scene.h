// A tree of objects that is loaded and removed as a whole.
#pragma once

#include <string>

#include "engine/object/Ref.h"

namespace Brastel {

class Object;

class Scene : public Tracked {
public:
    explicit Scene(std::string name);
    ~Scene() override;

    const std::string name;
    Object& Root() const { return *root; }  // the scene's top objects are its children

    // A new active object under the root.
    Object* Add(std::string name = "");

private:
    Object* root;
};

}
