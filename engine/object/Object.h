// A node of a scene: a name, a place in space, children and components.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/Matrix.h"
#include "engine/base/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Ref.h"

namespace Brastel {

class Scene;

class Object final : public Tracked {
public:
    // A new object is active and the last child of its parent.
    static Object* Make(Object& parent, std::string name = "");
    // One that belongs to no scene and never runs: what templates are copied from.
    static std::unique_ptr<Object> MakeDetached(std::string name = "");
    ~Object() override;

    std::string name;
    std::string tag;
    int PhysicsLayer() const { return physicsLayer; }
    void SetPhysicsLayer(int layer);
    int RenderLayer() const { return renderLayer; }  // which cameras see it (engine/draw/Layers.h)
    void SetRenderLayer(int layer);
    void SetRenderLayerInTree(int layer);
    bool HearsContacts() const { return hearsContacts; }  // a component here wants OnContact

    // Tree. The order of children is the order of drawing and layout.
    Scene& GetScene() const { return *scene; }
    Object* Parent() const { return parent; }  // null only for the root of a scene
    std::span<Object* const> Children() const { return children; }
    int ChildIndex() const;
    void SetChildIndex(int index);  // beyond the end: last
    // Keeps the local transform; the object becomes the last child.
    void SetParent(Object& newParent);
    bool IsInside(const Object& ancestor) const;     // also true for itself
    Object* FindChild(std::string_view name) const;  // direct children
    Object* FindInTree(std::string_view name);       // itself or below, depth first

    // Acts at once, hooks included.
    void SetActive(bool value);
    bool IsActive() const { return active; }              // its own flag
    bool IsActiveInTree() const { return activeInTree; }  // and that of every ancestor
    // Calls OnCreate, once and for all, of what would run if the object were active now: a hidden dialog can
    // then be used before it is shown.
    void RunCreationHooks();

    // Leaves physics, drawing, sound and routines now; the memory goes at the end of the frame. Twice is
    // harmless.
    void Destroy();

    // A deep copy as the parent's last child, inactive parts included. Listeners and routines start fresh.
    Object* Clone(Object& newParent) const;
    // The same, but left inactive whatever the source is, so that it can be filled before its hooks run.
    Object* CloneInactive(Object& newParent) const;

    // Components
    template <class T>
    T* Add() {
        return static_cast<T*>(Add(ComponentTypeOf<T>()));
    }
    Component* Add(const ComponentType& type);
    std::span<const std::unique_ptr<Component>> Components() const { return components; }
    template <class T>
    T* Get() const {
        for (const auto& component : components) {
            if (T* found = dynamic_cast<T*>(component.get()); found && component->IsAlive()) return found;
        }
        return nullptr;
    }
    template <class T>
    T* GetOrAdd() {
        T* found = Get<T>();
        return found ? found : Add<T>();
    }
    // In itself or the nearest ancestor that has one.
    template <class T>
    T* GetInParents() const {
        for (const Object* o = this; o; o = o->parent) {
            if (T* found = o->Get<T>()) return found;
        }
        return nullptr;
    }
    // First in itself and below, depth first.
    template <class T>
    T* GetInTree(bool withInactive = false) const {
        if (!withInactive && !activeInTree) return nullptr;
        if (T* found = Get<T>()) return found;
        for (Object* child : children) {
            if (T* found = child->GetInTree<T>(withInactive)) return found;
        }
        return nullptr;
    }
    template <class T>
    void CollectInTree(std::vector<T*>& found, bool withInactive = false) const {
        if (!withInactive && !activeInTree) return;
        for (const auto& component : components) {
            if (T* t = dynamic_cast<T*>(component.get()); t && component->IsAlive()) found.push_back(t);
        }
        for (Object* child : children) child->CollectInTree(found, withInactive);
    }

    void StopRoutines();  // of all its components, not of its children

    // Transform. Angles are degrees; Euler angles turn about z, then x, then y.
    Vector3 LocalPosition() const { return localPosition; }
    Vector3 LocalScale() const { return localScale; }
    Vector3 LocalEuler() const { return localEuler; }
    float LocalAngle() const { return localEuler.z; }  // 0 <= angle < 360
    void SetLocalPosition(Vector3 value);
    void SetLocalPosition(Vector2 value) { SetLocalPosition({value.x, value.y, localPosition.z}); }
    void SetLocalScale(Vector3 value);
    void SetLocalScale(Vector2 value) { SetLocalScale({value.x, value.y, localScale.z}); }
    void SetLocalEuler(Vector3 value);
    void SetLocalAngle(float degrees) { SetLocalEuler({localEuler.x, localEuler.y, degrees}); }

    Vector3 Position() const { return WorldMatrix().origin; }
    void SetPosition(Vector3 value);
    void SetPosition(Vector2 value) { SetPosition({value.x, value.y, Position().z}); }
    float Angle() const;  // about z, 0 <= angle < 360
    void SetAngle(float degrees);
    Vector3 Scale() const;  // the product up the tree; the true scale where nothing skews it
    Vector2 Right() const;  // from rotations alone: a mirrored ancestor doesn't flip them
    Vector2 Up() const;
    void TurnAround(Vector3 worldPoint, Vector3 worldAxis, float degrees);

    const Matrix& WorldMatrix() const {  // from local to world space
        if (matrixStale) UpdateMatrix();
        return worldMatrix;
    }
    Matrix LocalMatrix() const;  // from local space to the parent's
    Vector3 ToWorld(Vector3 localPoint) const { return WorldMatrix().Point(localPoint); }
    Vector3 ToLocal(Vector3 worldPoint) const { return WorldMatrix().Inverse().Point(worldPoint); }
    Vector2 ToWorld(Vector2 localPoint) const { return WorldMatrix().Point(localPoint); }
    Vector2 ToLocal(Vector2 worldPoint) const { return ToLocal(Vector3(worldPoint, Position().z)).XY(); }
    // Grows whenever the world matrix becomes another; caches compare it.
    uint32_t Moves() const { return moves; }

private:
    friend class Component;
    friend class Scene;
    friend class Runtime;

    explicit Object(std::string name) : name(std::move(name)) {}
    Object* CloneTree(Object& newParent, std::vector<std::pair<const Tracked*, Tracked*>>& copies) const;
    void MarkMoved();
    void TellMoved();
    void TellChildrenChanged();
    void UpdateMatrix() const;
    Matrix Rotation() const;       // its own
    Matrix WorldRotation() const;  // accumulated
    void SetScene(Scene* newScene);
    void ApplyActive();  // brings the tree below in line with the flags, hooks included
    void LeaveParent();
    void Kill();

    Vector3 localPosition, localScale{1, 1, 1}, localEuler;
    mutable Matrix worldMatrix;
    mutable bool matrixStale = true;
    bool active = true, activeInTree = false;
    bool watched = false;          // a component here wants OnMoved
    bool childrenWatched = false;  // one wants OnChildrenChanged
    bool hearsContacts = false;    // one wants OnContact
    uint32_t moves = 0;
    int physicsLayer = 0, renderLayer = 0;
    Scene* scene = nullptr;
    Object* parent = nullptr;
    std::vector<Object*> children;
    std::vector<std::unique_ptr<Component>> components;
};

template <class T>
T* Component::Get() const {
    return object->Get<T>();
}

}

#include "engine/object/ComponentTypeOf.h"
