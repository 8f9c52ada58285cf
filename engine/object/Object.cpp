/*
 * Runs the life, the tree and the transforms of scene objects. Changes of activity or place set
 * flags first and then reach ApplyActive, which compares them with what each component is doing
 * and calls the hooks. Hooks may change or destroy nearly anything, so lists of components to call
 * are gathered beforehand as Refs and the state is checked again before each call. Transform
 * setters just mark world matrices as stale, and WorldMatrix computes them on the next read.
 * Destroy disables, kills and detaches a tree before handing it to the Runtime.
 */
#include "engine/object/Object.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "engine/base/FixedMath.h"
#include "engine/base/Log.h"
#include "engine/draw/Layers.h"
#include "engine/object/Runtime.h"

namespace Brastel {

namespace {

// An exception ends just the hook that threw it, so the loops that call hooks go on to the next
// component. The component is read again for the message, so its memory has to outlast its own
// hook.
template <class Call>
void Guarded(const char* where, const Component& component, Call&& call) {
    try {
        call();
    } catch (...) {
        Log::Error(
            std::string("unhandled exception in ") + where + " of " + component.Type().name + ": " +
            Log::CurrentException());
    }
}

// Brings an angle into 0 <= angle < 360: -90 becomes 270 and 370 becomes 10.
float WholeTurnsRemoved(float degrees) {
    if (degrees >= 0 && degrees < 360) return degrees;
    float rest = std::fmod(degrees, 360.0f);
    if (rest < 0) rest += 360.0f;
    // A tiny negative rest plus 360 can round to exactly 360, which would break the range.
    return rest >= 360.0f ? 0 : rest;
}

// Vectors are multiplied from the right, so the rightmost factor acts first: z, then x, then y.
// EulerOf undoes exactly this order, and the two have to change together.
Matrix RotationOf(Vector3 euler) {
    auto sinCos = [](float degrees) {
        // x holds the sine and y the cosine. Zero is answered directly, so an unturned axis gives
        // exact zeros and ones.
        if (degrees == 0) return Vector2{0, 1};
        Vector2 both;
        FixedMath::SinCos(degrees * FixedMath::DEGREES_TO_RADIANS, both.x, both.y);
        return both;
    };
    Vector2 z = sinCos(euler.z);
    Matrix aboutZ{{z.y, z.x, 0}, {-z.x, z.y, 0}, {0, 0, 1}, {}};
    if (euler.x == 0 && euler.y == 0) return aboutZ;
    Vector2 x = sinCos(euler.x), y = sinCos(euler.y);
    Matrix aboutX{{1, 0, 0}, {0, x.y, x.x}, {0, -x.x, x.y}, {}};
    Matrix aboutY{{y.y, 0, -y.x}, {0, 1, 0}, {y.x, 0, y.y}, {}};
    return aboutY * aboutX * aboutZ;
}

Vector3 EulerOf(const Matrix& rotation) {
    using namespace FixedMath;
    // In the product built by RotationOf, zAxis.y is minus the sine of x. Rounding can push it
    // slightly past 1, where an arcsine has no answer.
    float sinX = std::clamp(-rotation.zAxis.y, -1.0f, 1.0f);
    Vector3 euler;
    euler.x = Asin(sinX) * RADIANS_TO_DEGREES;
    // Near 90 degrees about x, from about 89.7 on, the cosine of x that scales the other terms
    // almost vanishes, and turns about y and z share one axis. The whole turn is then given to z.
    if (std::abs(sinX) < 0.99999f) {
        euler.y = Atan2(rotation.zAxis.x, rotation.zAxis.z) * RADIANS_TO_DEGREES;
        euler.z = Atan2(rotation.xAxis.y, rotation.yAxis.y) * RADIANS_TO_DEGREES;
    } else {
        euler.z = Atan2(-rotation.yAxis.x, rotation.xAxis.x) * RADIANS_TO_DEGREES;
    }
    return euler;
}

// Tells copied fields where a reference should point. What lies inside the copied tree is replaced
// by its copy; a reference to something outside, or to nothing, is returned as it was.
class Copies : public CopyMap {
public:
    explicit Copies(const std::vector<std::pair<const Tracked*, Tracked*>>& pairs)
        : map(pairs.begin(), pairs.end()) {}
    Ref<Object> Find(const Ref<Object>& source) const override {
        auto found = map.find(source.Get());
        // The cast holds because CloneTree pairs objects with objects and components with
        // components.
        return found == map.end() ? source : Ref<Object>(static_cast<Object*>(found->second));
    }
    Ref<Component> Find(const Ref<Component>& source) const override {
        auto found = map.find(source.Get());
        return found == map.end() ? source : Ref<Component>(static_cast<Component*>(found->second));
    }

private:
    std::unordered_map<const Tracked*, Tracked*> map;
};

}

Object* Object::Make(Object& parent, std::string name) {
    auto* object = new Object(std::move(name));
    object->scene = parent.scene;
    object->parent = &parent;
    object->renderLayer = parent.renderLayer;
    parent.children.push_back(object);
    // There are no components yet, so the flag can be taken over without ApplyActive. The parent
    // hears of the child after that, when it is complete.
    object->activeInTree = parent.activeInTree;
    parent.TellChildrenChanged();
    return object;
}

// Without a parent activeInTree stays false, so components added here run no hooks. The scene
// stays null too, so GetScene must not be called on such an object.
std::unique_ptr<Object> Object::MakeDetached(std::string name) {
    return std::unique_ptr<Object>(new Object(std::move(name)));
}

Object::~Object() {
    // Children are owned through these raw pointers. One that was destroyed by itself has left the
    // list in LeaveParent and isn't deleted here.
    for (Object* child : children) delete child;
}

int Object::ChildIndex() const {
    if (!parent) return 0;
    return static_cast<int>(std::ranges::find(parent->children, this) - parent->children.begin());
}

void Object::SetChildIndex(int index) {
    if (!parent) return;
    auto& siblings = parent->children;
    siblings.erase(std::ranges::find(siblings, this));
    // The index counts places after the object was taken out: with children a, b, c, moving a to 2
    // gives b, c, a.
    siblings.insert(siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size())), this);
    parent->TellChildrenChanged();
}

void Object::TellChildrenChanged() {
    // Add raises this flag and CloneTree copies it, which spares most objects the walk through
    // their components.
    if (!childrenWatched) return;
    for (const auto& component : components) {
        if (component->type->childrenChanged && component->IsAlive()) component->OnChildrenChanged();
    }
}

void Object::LeaveParent() {
    if (!parent) return;
    // What leaves is mostly what came last.
    auto& siblings = parent->children;
    auto found = std::find(siblings.rbegin(), siblings.rend(), this);
    // The base of a reverse iterator lies one place behind its element, hence the step before
    // erasing.
    if (found != siblings.rend()) siblings.erase(std::next(found).base());
    parent->TellChildrenChanged();
    parent = nullptr;
}

void Object::SetParent(Object& newParent) {
    // Moving an object into itself or its own descendants would close a loop, and walks up the
    // parents would not end.
    if (!IsAlive() || newParent.IsInside(*this)) return;
    LeaveParent();
    parent = &newParent;
    newParent.children.push_back(this);
    newParent.TellChildrenChanged();
    if (scene != newParent.scene) SetScene(newParent.scene);
    // The new place counts as another one even when the numbers are the same.
    matrixStale = false;
    // MarkMoved returns at once on a stale matrix. With the flag cleared it runs in full, so moves
    // grows and OnMoved is called.
    MarkMoved();
    // Comes last so that the hooks find the new parent, scene and position already in place.
    ApplyActive();
}

// Every object keeps its own scene pointer, so the whole subtree has to be visited.
void Object::SetScene(Scene* newScene) {
    scene = newScene;
    for (Object* child : children) child->SetScene(newScene);
}

bool Object::IsInside(const Object& ancestor) const {
    for (const Object* o = this; o; o = o->parent) {
        if (o == &ancestor) return true;
    }
    return false;
}

Object* Object::FindChild(std::string_view childName) const {
    for (Object* child : children) {
        if (child->name == childName) return child;
    }
    return nullptr;
}

Object* Object::FindInTree(std::string_view wanted) {
    if (name == wanted) return this;
    for (Object* child : children) {
        if (Object* found = child->FindInTree(wanted)) return found;
    }
    return nullptr;
}

void Object::SetPhysicsLayer(int layer) {
    if (physicsLayer == layer) return;
    physicsLayer = layer;
    // A change of layer is reported through the same hook as a move, but the matrix and the count
    // in Moves stay as they are.
    TellMoved();
}

void Object::SetRenderLayer(int layer) {
    if (renderLayer == layer) return;
    renderLayer = layer;
    TellMoved();
}

void Object::SetRenderLayerInTree(int layer) {
    SetRenderLayer(layer);
    for (Object* child : children) child->SetRenderLayerInTree(layer);
}

// --- Life -------------------------------------------------------------------------------------------------

void Object::SetActive(bool value) {
    if (active == value || !IsAlive()) return;
    active = value;
    // The parent hears of it while activeInTree still has its old value; the child's own hooks
    // come afterwards.
    if (parent) parent->TellChildrenChanged();
    ApplyActive();
}

// Gathers first and calls later, because an OnCreate may add components or children and upset the
// walk. The object's own active flag is ignored, but inactive children are skipped with all below
// them. Disabled components are created too.
void Object::RunCreationHooks() {
    std::vector<Ref<Component>> waiting;
    auto visit = [&](auto& self, Object& object) -> void {
        for (const auto& component : object.components) {
            if (!component->created) waiting.push_back(component.get());
        }
        for (Object* child : object.children) {
            if (child->active) self(self, *child);
        }
    };
    visit(visit, *this);
    for (const Ref<Component>& ref : waiting) {
        Component* component = ref.Get();
        if (!component || component->created) continue;
        // Set before the call, so that a hook which leads back here doesn't create the component
        // twice.
        component->created = true;
        Guarded("OnCreate", *component, [&] { component->OnCreate(); });
    }
}

void Object::ApplyActive() {
    // The flags of the whole tree first; then the hooks, which may change them again.
    std::vector<Ref<Component>> changed;
    auto visit = [&](auto& self, Object& object, bool parentActive) -> void {
        bool now = object.active && parentActive;
        bool was = object.activeInTree;
        object.activeInTree = now;
        for (const auto& component : object.components) {
            bool shouldRun = now && component->enabled;
            // Picks components that have to start or stop, and those never created on an object
            // that is now active, even when disabled.
            if (shouldRun != component->running || (now && !component->created))
                changed.push_back(component.get());
        }
        // If this object's flag stays the same, nothing below inherits a new one. Add and
        // SetEnabled therefore cost one object, not its tree.
        if (now == was) return;
        for (Object* child : object.children) self(self, *child, now);
    };
    visit(visit, *this, parent ? parent->activeInTree : true);
    if (changed.empty()) return;

    // All OnCreate calls of this batch come before the first OnEnable, so an OnEnable can use its
    // neighbours. An earlier hook may have switched an object off again; its components then wait
    // for the next activation.
    for (const Ref<Component>& ref : changed) {
        Component* component = ref.Get();
        if (!component || component->created || !component->object->activeInTree) continue;
        component->created = true;
        Guarded("OnCreate", *component, [&] { component->OnCreate(); });
    }
    Runtime& runtime = Runtime::Current();
    for (const Ref<Component>& ref : changed) {
        Component* component = ref.Get();
        if (!component || !component->created) continue;
        // Worked out anew instead of remembered from the walk, since a hook may have changed the
        // flags. If a nested ApplyActive has already dealt with the component, running matches and
        // it is skipped.
        bool shouldRun = component->enabled && component->object->activeInTree;
        if (!component->object->activeInTree && component->routineCount > 0) component->StopRoutines();
        if (component->running == shouldRun) continue;
        // Changed before the hook, so that nested calls see the new state and don't repeat it.
        component->running = shouldRun;
        if (shouldRun) {
            runtime.Enlist(*component);
            Guarded("OnEnable", *component, [&] { component->OnEnable(); });
        } else {
            Guarded("OnDisable", *component, [&] { component->OnDisable(); });
        }
    }
}

void Object::Destroy() {
    if (!IsAlive()) return;
    // Disables the tree while it is still whole and in its place, so OnDisable can reach parent,
    // children and neighbours.
    if (active) SetActive(false);
    if (!IsAlive()) return;  // a hook did it
    // Who is destroyed by a hook while its tree is being disabled hasn't heard of it everywhere yet.
    auto disableAll = [](auto& self, Object& object) -> void {
        // Counted by index because a hook may add components, which would invalidate iterators.
        // Example: an object's first component destroys it from OnDisable; active is already
        // false, so this walk disables the components that the interrupted ApplyActive hasn't
        // reached.
        for (size_t n = 0; n < object.components.size(); ++n) {
            Component& component = *object.components[n];
            // Clearing the flag first keeps OnDisable from being called a second time by the outer
            // loop.
            if (std::exchange(component.running, false)) {
                Guarded("OnDisable", component, [&] { component.OnDisable(); });
            }
        }
        for (size_t n = 0; n < object.children.size();) {
            Object* child = object.children[n];
            self(self, *child);
            if (n < object.children.size() && object.children[n] == child) ++n;  // else a hook took it away
        }
    };
    disableAll(disableAll, *this);
    if (!IsAlive()) return;
    // Kill runs before LeaveParent, so OnDestroy still finds the parent.
    Kill();
    LeaveParent();
    // Just the top object is handed over; what lies below goes with it through the destructor. It
    // has left its parent by now, so the parent won't delete it as well.
    Runtime::Current().Bury(*this);
}

void Object::Kill() {
    for (size_t n = 0; n < components.size(); ++n) {
        Component& component = *components[n];
        if (!component.IsAlive()) continue;
        // OnDestroy is the counterpart of OnCreate: a component that was never created gets
        // neither. It runs before Forget, while the component still counts as alive.
        if (component.created) Guarded("OnDestroy", component, [&] { component.OnDestroy(); });
        component.StopRoutines();
        component.Forget();
    }
    for (size_t n = 0; n < children.size(); ++n) children[n]->Kill();
    Forget();
}

Component* Object::Add(const ComponentType& type) {
    components.push_back(type.make());
    Component* component = components.back().get();
    // Object and type have to be set before ApplyActive, which reads both.
    component->object = this;
    component->type = &type;
    watched |= type.moved;
    childrenWatched |= type.childrenChanged;
    hearsContacts |= type.contacts;
    // On an active object OnCreate and OnEnable run before Add returns. Whoever must set fields
    // ahead of the hooks adds to an inactive object.
    if (activeInTree && IsAlive()) ApplyActive();
    return component;
}

void Object::StopRoutines() {
    for (const auto& component : components) component->StopRoutines();
}

// --- Copies -----------------------------------------------------------------------------------------------

Object* Object::CloneTree(Object& newParent, std::vector<std::pair<const Tracked*, Tracked*>>& copies) const {
    // Builds the bare tree and notes each source with its copy; the fields follow in
    // CloneInactive, once all pairs are known. activeInTree stays false, so nothing runs yet.
    auto* copy = new Object(name);
    copy->parent = &newParent;
    copy->scene = newParent.scene;
    copy->tag = tag;
    // A default layer gives way to that of the new parent, a chosen one is kept. Children get the
    // copy as their parent, so a layer taken over at the top passes down through default ones.
    copy->renderLayer = renderLayer == DEFAULT_RENDER_LAYER ? newParent.renderLayer : renderLayer;
    copy->physicsLayer = physicsLayer;
    copy->active = active;
    copy->localPosition = localPosition;
    copy->localScale = localScale;
    copy->localEuler = localEuler;
    copy->watched = watched;
    copy->childrenWatched = childrenWatched;
    copy->hearsContacts = hearsContacts;
    copies.push_back({this, copy});
    for (const auto& component : components) {
        // A dead component gets no copy and no pair.
        if (!component->IsAlive()) continue;
        copy->components.push_back(component->type->make());
        Component& copied = *copy->components.back();
        copied.object = copy;
        copied.type = component->type;
        copied.enabled = component->enabled;
        copies.push_back({component.get(), &copied});
    }
    for (Object* child : children) copy->children.push_back(child->CloneTree(*copy, copies));
    return copy;
}

Object* Object::CloneInactive(Object& newParent) const {
    std::vector<std::pair<const Tracked*, Tracked*>> copies;
    Object* copy = CloneTree(newParent, copies);
    // Only the top is switched off; objects below keep their own flags and wake with it.
    copy->active = false;
    newParent.children.push_back(copy);
    newParent.TellChildrenChanged();
    Copies map(copies);
    auto asComponents = [](std::pair<const Tracked*, Tracked*> pair) {
        return std::pair(dynamic_cast<const Component*>(pair.first), dynamic_cast<Component*>(pair.second));
    };
    // Fields are copied once the whole tree exists, so a field can refer to a component that comes
    // later in it. Pairs of objects give null in the cast and are passed over.
    for (const auto& pair : copies) {
        auto [source, target] = asComponents(pair);
        if (target && target->type->copyFields) target->type->copyFields(*source, *target, map);
    }
    // A pass of its own, so that OnCopied finds the fields of the whole copy filled. Handlers are
    // bound component by component, so at that point those of later components are still missing.
    for (const auto& pair : copies) {
        Component* target = asComponents(pair).second;
        if (!target) continue;
        for (const FieldAccess& field : target->type->fields) {
            if (!field.event) continue;
            EventBase& event = field.event(*target);
            for (const EventBase::Binding& binding : event.bindings) {
                const HandlerAccess* handler =
                    binding.target ? binding.target->type->FindHandler(binding.handler) : nullptr;
                // A binding without a target, or with a handler name its type doesn't know, stays
                // unbound.
                if (handler) handler->bind(*binding.target, event, binding);
            }
        }
        Guarded("OnCopied", *target, [&] { target->OnCopied(); });
    }
    return copy;
}

Object* Object::Clone(Object& newParent) const {
    Object* copy = CloneInactive(newParent);
    // Hooks first run here, on a finished copy. The source's own flag counts, not that of its
    // ancestors; for an inactive source the call changes nothing.
    copy->SetActive(active);
    return copy;
}

// --- Transform --------------------------------------------------------------------------------------------

void Object::MarkMoved() {
    if (matrixStale) return;  // then everything below is stale too, and knows it
    // Raised before TellMoved, so that a hook reading WorldMatrix gets the new one. Until someone
    // reads it, further changes stop at the check above: two new positions in a row add one to
    // moves and call OnMoved once.
    matrixStale = true;
    ++moves;
    TellMoved();
    for (Object* child : children) child->MarkMoved();
}

void Object::TellMoved() {
    if (!watched) return;
    for (const auto& component : components) {
        if (component->type->moved && component->IsAlive()) component->OnMoved();
    }
}

void Object::SetLocalPosition(Vector3 value) {
    if (localPosition == value) return;
    localPosition = value;
    MarkMoved();
}

void Object::SetLocalScale(Vector3 value) {
    if (localScale == value) return;
    localScale = value;
    MarkMoved();
}

void Object::SetLocalEuler(Vector3 value) {
    // Reduced before comparing, so setting 370 where 10 stands is no move.
    value = {WholeTurnsRemoved(value.x), WholeTurnsRemoved(value.y), WholeTurnsRemoved(value.z)};
    if (localEuler == value) return;
    localEuler = value;
    MarkMoved();
}

Matrix Object::Rotation() const { return RotationOf(localEuler); }

Matrix Object::LocalMatrix() const {
    Matrix matrix = RotationOf(localEuler);
    // Scaling the finished axes means that a point is scaled first, then turned, then shifted.
    matrix.xAxis = matrix.xAxis * localScale.x;
    matrix.yAxis = matrix.yAxis * localScale.y;
    matrix.zAxis = matrix.zAxis * localScale.z;
    matrix.origin = localPosition;
    return matrix;
}

void Object::UpdateMatrix() const {
    // Asking the parent first refreshes the whole chain above, so a fresh matrix doesn't sit below
    // a stale one. MarkMoved relies on this when it stops at a stale object.
    worldMatrix = parent ? parent->WorldMatrix() * LocalMatrix() : LocalMatrix();
    matrixStale = false;
}

void Object::SetPosition(Vector3 value) {
    if (!parent) return SetLocalPosition(value);
    const Matrix& outer = parent->WorldMatrix();
    // Under an untransformed parent the value is taken exactly, without rounding from an inverse.
    if (outer == Matrix{}) return SetLocalPosition(value);
    SetLocalPosition(outer.Inverse().Point(value));
}

Matrix Object::WorldRotation() const { return parent ? parent->WorldRotation() * Rotation() : Rotation(); }

// When the whole chain turns about z alone, the angles simply add up: 350 and 20 make 370,
// returned as 10. A tilt anywhere needs the combined rotation, from which z is then read.
float Object::Angle() const {
    bool flat = true;
    float sum = 0;
    for (const Object* o = this; o; o = o->parent) {
        flat &= o->localEuler.x == 0 && o->localEuler.y == 0;
        sum += o->localEuler.z;
    }
    return WholeTurnsRemoved(flat ? sum : EulerOf(WorldRotation()).z);
}

// For 30 under a parent at 350 the local angle is -320, stored as 40; together they give 390,
// which is 30 again.
void Object::SetAngle(float degrees) { SetLocalAngle(degrees - (parent ? parent->Angle() : 0)); }

Vector3 Object::Scale() const {
    Vector3 scale = localScale;
    for (const Object* o = parent; o; o = o->parent) {
        scale = {scale.x * o->localScale.x, scale.y * o->localScale.y, scale.z * o->localScale.z};
    }
    return scale;
}

Vector2 Object::Right() const { return WorldRotation().xAxis.XY(); }
Vector2 Object::Up() const { return WorldRotation().yAxis.XY(); }

void Object::TurnAround(Vector3 worldPoint, Vector3 worldAxis, float degrees) {
    float length = worldAxis.Length();
    // Written this way round, the test also refuses a length that is not a number.
    if (!(length > 0)) return;
    Vector3 a = worldAxis * (1 / length);
    float radians = degrees * FixedMath::DEGREES_TO_RADIANS;
    float s = FixedMath::Sin(radians), c = FixedMath::Cos(radians), t = 1 - c;
    Matrix turn{
        {t * a.x * a.x + c, t * a.x * a.y + s * a.z, t * a.x * a.z - s * a.y},
        {t * a.x * a.y - s * a.z, t * a.y * a.y + c, t * a.y * a.z + s * a.x},
        {t * a.x * a.z + s * a.y, t * a.y * a.z - s * a.x, t * a.z * a.z + c},
        {}};
    // The offset from the point is turned and added back. An object at (1, 0, 0) turned by 90
    // degrees about z around the origin lands at (0, 1, 0).
    Vector3 position = worldPoint + turn.Direction(Position() - worldPoint);
    if (a.x == 0 && a.y == 0) {
        // The axis has length 1 here, so a.z just gives the sign, and the angle is changed without
        // a detour through matrices.
        SetLocalAngle(localEuler.z + degrees * a.z);
    } else {
        Matrix outer = parent ? parent->WorldRotation() : Matrix{};
        // The turn is applied in world space, and the parent's inverse brings the result back to a
        // local rotation.
        SetLocalEuler(EulerOf(outer.Inverse() * turn * WorldRotation()));
    }
    SetPosition(position);
}

// --- Component --------------------------------------------------------------------------------------------

bool Component::IsActiveAndEnabled() const { return IsAlive() && enabled && object->activeInTree; }

void Component::SetEnabled(bool value) {
    if (enabled == value || !IsAlive()) return;
    enabled = value;
    // On an inactive object the flag alone changes; the next activation takes it into account.
    if (object->activeInTree) object->ApplyActive();
}

void Component::Destroy() {
    if (!IsAlive()) return;
    SetEnabled(false);
    if (!IsAlive()) return;
    // While the object is being switched off, SetEnabled changes just the flag, because
    // activeInTree is already false. If another component's OnDisable destroys this one then, it
    // is still running and gets its own OnDisable here.
    if (std::exchange(running, false)) Guarded("OnDisable", *this, [&] { OnDisable(); });
    if (!IsAlive()) return;
    if (created) Guarded("OnDestroy", *this, [&] { OnDestroy(); });
    StopRoutines();
    Forget();
    Runtime::Current().Bury(*this);
}

}
