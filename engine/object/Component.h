// What gives an object its behaviour.
//
// Hooks are called only where a component overrides them, so a still component costs nothing a frame. All
// hooks are public, so that the type table sees which of them a type overrides.
#pragma once

#include "engine/object/ComponentType.h"
#include "engine/object/Ref.h"
#include "engine/object/Routine.h"

namespace Brastel {

class Object;
class Scene;
struct Contact;

class Component : public Tracked {
public:
    ~Component() override = default;

    // Once, inside the call that first makes the object active; everything that was made with it exists by
    // then.
    virtual void OnCreate() {}
    // At every change of "object active in its tree, and this component enabled".
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    // Once, before the first frame in which this is enabled.
    virtual void OnStart() {}
    // Only when OnCreate ran.
    virtual void OnDestroy() {}

    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void LateUpdate() {}

    // A collider of this object, or of the body on it, touches another (engine/physics/Contact.h).
    virtual void OnContact(const Contact&) {}

    // The object moved, turned, was scaled or came to another layer, itself or through an ancestor. Called
    // once until somebody reads its world matrix again: note that something changed, don't work here.
    virtual void OnMoved() {}

    // A child of this object came, left, was shown or hidden, or took another place among its siblings. Note
    // it, don't work here.
    virtual void OnChildrenChanged() {}

    // After a copy: the described fields hold the source's values, references inside the copied tree point
    // into the copy. Build here what derives from them.
    virtual void OnCopied() {}

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    bool IsActiveAndEnabled() const;
    void Destroy();

    // Runs a routine to its first wait. It belongs to this component and ends with it, or when the object is
    // deactivated. On an inactive object nothing runs, and the handle is an ended one.
    RoutineHandle Run(Routine routine);
    void StopRoutines();

    Object& GetObject() const { return *object; }
    const ComponentType& Type() const { return *type; }

    // The component T on the same object, or null.
    template <class T>
    T* Get() const;

    Object* object = nullptr;  // the owner; set before any hook runs

private:
    friend class Object;
    friend class Runtime;
    friend struct RoutineState;

    const ComponentType* type = nullptr;
    int routineCount = 0;
    bool enabled = true, created = false, started = false,
         running = false;  // running: enabled as far as hooks know
    bool listed[3] = {};   // whether it stands in the lists of FixedUpdate, Update and LateUpdate
};

}
