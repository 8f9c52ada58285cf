// What scripts and buttons can do to some kinds of entities. Ask with a dynamic_cast.
#pragma once

#include <cstdint>

#include "engine/base/Color.h"
#include "engine/base/Vector.h"

namespace Brastel {

class Entity;

// Entity doesn't derive from this, so a dynamic_cast from Entity* goes across to another base of
// the same object and gives null for kinds that lack it.
class IActivatableEntity {
public:
    virtual ~IActivatableEntity() = default;
    virtual bool IsActivated() const = 0;
    // The source is the entity that set it off. A button hands itself to what it links to, and its
    // own source to its script.
    virtual void Activate(Entity* source) = 0;
    // Button, door and trigger all ignore the source here.
    virtual void Deactivate(Entity* source) = 0;
};

class IDamageableEntity {
public:
    virtual ~IDamageableEntity() = default;
    virtual bool IsDead() const = 0;
    virtual void Damage(float amount) = 0;
    virtual void Kill() = 0;
};

class IColorableEntity {
public:
    virtual ~IColorableEntity() = default;
    virtual Color GetColor() const = 0;
    virtual Color GetInitialColor() const = 0;
    virtual void SetColor(Color value) = 0;
};

class IDirectionableEntity {
public:
    virtual ~IDirectionableEntity() = default;
    virtual int32_t GetDirection() const = 0;  // -1 or 1
    // Callers pass -1 or 1, the values that GetDirection may return.
    virtual void SetDirection(int32_t value) = 0;
};

class IVelocityEntity {
public:
    virtual ~IVelocityEntity() = default;
    virtual Vector2 GetVelocity() const = 0;
    virtual Vector2 GetInitialVelocity() const = 0;
    virtual void SetVelocity(Vector2 value) = 0;
};

}
