// The runner: the player's own character, and one for every opponent and ghost.
//
// One button drives it. On the ground it stands still until a press makes it jump where it faces; what lies
// around decides what else a press does. Gravity may point anywhere, so the rules are written in a frame in
// which it points straight down: see alignedVelocity.
//
// A step reads the button, works out the velocity and hands it to the physics; what the body then touches
// comes back through OnContact and decides the next step. CharacterEntity.cpp has the step and the ground,
// CharacterAbilities.cpp what the button and the pads do, CharacterLife.cpp death, revival and the finish.
#pragma once

#include <string>
#include <typeinfo>
#include <vector>

#include "engine/base/Matrix.h"
#include "engine/object/Event.h"
#include "src/shared/game/entities/CharacterState.h"
#include "src/shared/game/entities/Entity.h"
#include "src/shared/game/entities/EntityInterfaces.h"

namespace Brastel {

class Body;
class Collider;
class EndFlagEntity;
class HookAnchorEntity;
class RevivePadEntity;
class TriggerEntity;
class UnitEntity;

class CharacterEntity final : public Entity,
                              public CharacterState,
                              public IDamageableEntity,
                              public IDirectionableEntity,
                              public IVelocityEntity {
public:
    static constexpr float MAX_ROTATION = 15;  // tilt of the picture away from gravity
    // Ground is what faces up by more than this.
    static constexpr float MIN_NORMAL_Y = 0.6f, ICE_MIN_NORMAL_Y = 0.05f;
    static constexpr float JUMP_IMPULSE = 25, CANCEL_JUMP_FACTOR = 0.75f, CANCEL_JUMP_VELOCITY = 5;
    static constexpr float DIE_DURATION = 1;
    static constexpr float FARTHEST_OUTSIDE = 50;  // of the level; who falls on from there dies
    static constexpr float MIN_AIR_SPEED = 5, AIR_ACCEL = 15;
    static constexpr float MAX_AIR_SPEED = 23, AIR_FRICTION = 0.99f;
    static constexpr float NO_GROUND_TIMER = 0.04f;
    static constexpr float MAX_GRABBER_FALL_SPEED = 2;
    static constexpr float BOOSTER_SPEED = 25, BOOST_ACCEL = 150;
    static constexpr float FAN_SPEED = 23;
    static constexpr float DASH_MIN_SPEED = 15, DASH_MAX_SPEED = 50, DASH_DURATION = 0.25f;
    static constexpr float MAX_FLOATING_ZONE_SPEED = 30, FLOATING_ZONE_FRICTION = 0.95f;
    static constexpr float FLOATING_ZONE_VELOCITY_ROTATION_FACTOR = 0.1f;
    static constexpr float FLOATING_ZONE_VELOCITY_LENGTH_FACTOR = 0.5f;
    static constexpr float FLOATING_ZONE_MOVE_ANGLE = 60, FLOATING_ZONE_UP_SPEED = 22;
    static constexpr float BASE_DAMAGE = 10, INVULNERABLE_TO_UNITS_TIMER = 0.4f;
    static constexpr float ICE_FRICTION = 1;

    CharacterEntity();
    void OnCreate() override;
    void OnContact(const Contact& contact) override;

    void Initialize(Game& game) override;
    std::unique_ptr<EntityState> MakeState() const override;
    void ResetState() override;
    void SaveState(EntityState& state) const override;
    void LoadState(const EntityState& state) override;  // leaves gravity as it is
    void Interpolate(const EntityState& state, float t) override;
    void Prepare() override;
    void Step(float dt) override;
    void PostStep(float dt) override;
    void SynchronizeTransform() override;
    void SynchronizeEntity() override;

    void SetGravity(Vector2 value);
    void SetAlignedVelocityFromVelocity();
    void SetVelocityFromAlignedVelocity();

    int32_t GetDirection() const override { return direction; }
    void SetDirection(int32_t value) override { direction = value; }
    Vector2 GetVelocity() const override { return velocity; }
    Vector2 GetInitialVelocity() const override { return {}; }
    void SetVelocity(Vector2 value) override;

    bool IsDead() const override;
    void Damage(float amount) override;  // any damage kills
    void Kill() override { Die(); }
    void Die();

    void ReadyToRevive();  // goes back to its last ground, or else to the start, and waits there
    // These do nothing while there is no place to revive at.
    void Revive();
    void ReviveAtRevivePad(const RevivePadEntity* pad);
    void ReviveAtCheckpoint();

    // Of exactly this kind, by the distance of the objects; the first in the game's list among equals.
    template <class T>
    T* GetClosestEntity() const {
        return static_cast<T*>(FindClosestEntity(typeid(T)));
    }

    Event<TriggerEntity&> OnGameTriggerEnter, OnGameTriggerStay, OnGameTriggerExit;
    Event<Entity&> OnActivate;  // a button or trigger that this character has activated
    Event<RevivePadEntity&> OnReviveAll;
    Event<UnitEntity&, float> OnDamage;  // this character has damaged a unit

    std::string displayName;
    std::vector<int64_t> lapTimes;  // milliseconds of game time

    Ref<Body> body;
    Ref<Collider> mainCollider;

    // Set by SetGravity.
    Vector2 gravity, gravityDir;
    Vector2 gravityNormal;  // along the ground, to where direction 1 faces
    float gravityAngle = 0;
    Matrix gravityTransform, inverseGravityTransform;  // between the world and the frame of gravity
    Vector2 alignedVelocity;                           // in that frame: x along the ground, y against gravity

    int32_t initialDirection = 1;
    std::vector<Ref<HookAnchorEntity>> hookAnchors;  // all of the level

private:
    friend struct ObjectKinds;  // says what each kind of object does to it

    // Drawn ground whose line is around it, as that of a cave is.
    using Caves = std::vector<Ref<Object>>;

    // How the character stood somewhere, to go on from there.
    struct Footing {
        int32_t direction = 1;
        bool onGround = false;
        Vector2 groundNormal;
        float groundFriction = 0;
        Vector2 gravity;
        std::shared_ptr<const Caves> caves;  // null: not known
    };

    // Step
    void ApplyAirControl(float dt);
    void ApplyBooster(float dt);
    void ApplyDash(float dt);
    void ApplyGravity(float dt);
    void ClearContacts();
    float TargetSpriteRotation() const;
    float TiltTowards(Vector2 heading) const;

    // Contacts
    void HitSolid(const Contact& contact);
    void TouchTrigger(const Contact& contact);
    void DetectGround(const Contact& contact);

    // The button
    void UpdateInput(float dt);
    void UpdateJump();
    void UpdateFloatingZone();
    void UpdateHook();
    void UpdateFan();
    void UpdateSlingshot(float dt);
    bool CanJump() const;
    void Jump(float impulseFactor, bool swingJump);
    void Bounce();  // off a unit or button
    void Dash();
    void UseFan();
    HookAnchorEntity* GetBestHookAnchor() const;
    void FaceTowards(Vector2 heading);

    // Pads and zones that need what only the character knows; what others do stands beside them
    void CollideWithBumper(const Object& bumper);
    void CollideWithSwitcher(const Object& switcher);
    void CollideWithSwitcherEnterOrStay(const Object& switcher);
    void CollideWithBooster(const Object& booster);
    void CollideWithFan(const Object& fan);
    void CollideWithDasher(const Object& dasher);
    void CollideWithSlingshot(const Object& slingshot);
    void CollideWithFloatingZone(const Object&);
    void CollideWithFloatingZoneExit(const Object&);
    void CollideWithGravityPortal(const Object& portal);

    // What changes its life or the run
    void CollideWithUnit(const Object& unit);
    void CollideWithButton(const Object& button);
    void CollideWithTriggerEnter(const Object& trigger);
    void CollideWithTriggerStay(const Object& trigger);
    void CollideWithTriggerExit(const Object& trigger);
    void CollideWithCheckpoint(const Object& checkpoint);
    void ReachCheckpoint(const Entity& checkpoint);
    void CollideWithEndFlag(const Object& flag);
    void FinishLap(const EndFlagEntity& line);
    void FinishLevel(const EndFlagEntity& flag);
    bool IsFallingAway() const;
    bool IsCaught();
    std::shared_ptr<const Caves> FindCaves();
    Footing CurrentFooting() const {
        return {direction, onGround, groundNormal, groundFriction, gravity, caves};
    }
    void StandAgain(Vector2 place, const Footing& footing, CharacterLogicState state);

    Entity* FindClosestEntity(const std::type_info& type) const;

    bool prevInFloatingZone = false;
    Vector2 prevBoosterDirection;

    bool lastGroundSet = false;
    Vector2 lastGroundPos;
    Footing lastGround;
    Vector2 lastCheckpointVelocity;
    Footing lastCheckpoint;
    bool isPutOnLine = false;  // since the last step; nobody has run a lap by that

    std::shared_ptr<const Caves> caves;  // null after somebody has put it elsewhere
    Vector2 cavesPos;                    // where it was in them
    Caves foundCaves;                    // keeps its memory
};

}
