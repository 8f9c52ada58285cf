// The kinds of objects that levels are made of: a row for each in ObjectKinds.cpp, with its entity, its
// properties and what they are where an object stores none, and what touching it does to the character.
#pragma once

#include <span>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "src/shared/game/objects/RavuObjectUpdate.h"
#include "src/shared/level/objects/RavuPrefabType.h"
#include "src/shared/level/objects/RavuPropertyValue.h"

namespace Brastel {

class CharacterEntity;
class Entity;
class Object;
class ObjectSetup;

struct ObjectProperty {
    RavuPrefabPropertyId id;
    RavuPropertyValue standard;                                         // of an object that stores none
    void (*write)(Entity& entity, const ObjectSetup& setup) = nullptr;  // into a field of the entity
};

// What touching a collider with that tag does to the character. Those of one tag stand together.
struct TouchReaction {
    enum Phases : uint8_t { ENTER = 1, STAY = 2, EXIT = 4 };

    std::string_view tag;
    int phases;
    void (*react)(CharacterEntity& character, const Object& touched);
};

struct ObjectKind {
    RavuPrefabType type{};
    const std::type_info* entity = nullptr;  // null: it takes no part in the game's step
    std::vector<ObjectProperty> properties;
    std::vector<TouchReaction> touches;
    // Applies the properties. Null: they go into the fields of the entity, and the visual to its place.
    void (*setUp)(const ObjectSetup& setup, RavuObjectUpdate update) = nullptr;
};

struct ObjectKinds {
    static const ObjectKind& Get(RavuPrefabType type);
    static std::span<const TouchReaction> Touches();  // of all kinds

private:
    static std::vector<ObjectKind> MakeRows();
};

}
