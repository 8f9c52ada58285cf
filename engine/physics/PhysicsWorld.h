// A plane in which bodies move and collide. Every game has its own; bodies and colliders belong to the
// nearest one above them.
//
// Only its owner steps it. A step takes over what was made, moved, reshaped or removed since the last one,
// moves the bodies, writes them back to their objects and then tells the contacts.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/object/Object.h"

namespace Brastel {

class Body;
class Collider;
struct PhysicsState;

class PhysicsWorld final : public Component {
public:
    PhysicsWorld();
    ~PhysicsWorld() override;

    // With 0 seconds nothing moves, but contacts are told. Nothing is allocated once the scene has settled.
    void Step(float seconds);

    // Forgets all that earlier steps left behind, contacts included; the next step builds everything anew.
    // Called at the start of every run, the first included, it makes them give the same bits whatever ran
    // before.
    void Reset();

    // The objects whose lines are around a place, as those of a room are, where the last step left them. Only
    // still ones and kinematic ones that the layer meets.
    void FindAround(Vector2 place, int layer, std::vector<Ref<Object>>& found) const;

    // What pulls on dynamic bodies, each by its gravity scale.
    Vector2 Gravity() const { return gravity; }
    void SetGravity(Vector2 value);

    // Which physics layers collide; at first all do. Set it before the first step.
    static constexpr int LAYER_COUNT = 32;
    void SetLayersMeet(int layer, int otherLayer, bool meet);
    bool DoLayersMeet(int layer, int otherLayer) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Body;
    friend class Collider;
    friend struct PhysicsState;

    Vector2 gravity{0, -9.81f};
    std::array<uint32_t, LAYER_COUNT> layers;  // a bit for each layer that the one of this index meets
    std::unique_ptr<PhysicsState> state;
};

}
